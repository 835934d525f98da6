/*
 * Checks components that take their position, rotation, scale or place among siblings from
 * something else, by building a scene from text, letting frames pass and comparing transforms.
 * Some results are read before any frame has run, which shows that they are worked out as the
 * scene starts; others are read after a source has moved, which shows whether the link goes on.
 * Place and ExpectNear do the looking up and comparing, and Send calls methods by name as a scene
 * would.
 */
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Camera.h"
#include "framework/motion/following/CopyTransformValues.h"
#include "framework/motion/following/LookAt.h"
#include "framework/values/NumberBehaviour.h"

using namespace framework;

namespace {

// The position in the world, not below the parent. The name must be in the running scene, as the
// result of Find is used unchecked.
Vec3 Place(const char* name) { return TestGame::Find(name)->transform->Position(); }

// A failure is reported at the line in here and not at the caller's, so the two printed vectors
// are the clue to which check it was.
void ExpectNear(Vec3 a, Vec3 b, float tolerance = 0.001f)
{
    EXPECT_LT(Distance(a, b), tolerance) << ToText(a) << " is not " << ToText(b);
}

}

TEST(CopyTransformValues, TakesObjectsAndBodiesAlong)
{
    TestGame game(R"(
- {name: Leader, id: leader, position: [1, 2, 3], rotation: [0, 90, 0], scale: [2, 2, 2]}
- {name: Ghost, components: [CopyTransformValues: {target: $leader, copyScale: true}]}
- {name: Soft, id: soft, components: [CopyTransformValues: {target: $leader, smoothPosition: {followSmoothTime: 1}}]}
- {name: Solid, components: [Rigidbody: {kinematic: true}, CopyTransformValues: {target: $leader}]}
)");
    game.Frames(4);
    ExpectNear(Place("Ghost"), {1, 2, 3});
    // A yaw of 90 degrees turns the right side from +X to -Z, so this proves that the rotation
    // came along too.
    ExpectNear(game.Find("Ghost")->transform->Right(), {0, 0, -1});
    ExpectNear(game.Find("Ghost")->transform->LocalScale(), {2, 2, 2});
    ExpectNear(Place("Solid"), {1, 2, 3});
    // The leader is 3.7 away. With a smoothing time of one second, four frames may cover only a
    // small part of that.
    EXPECT_LT(Place("Soft").Length(), 1);
    game.Get<CopyTransformValues>("Soft")->CopyInstantly();
    game.Frames(2);
    ExpectNear(Place("Soft"), {1, 2, 3});
}

TEST(LookAt, TurnsOnlyAsFarAsItMay)
{
    TestGame game(R"(
- {name: Bird, id: bird, position: [5, 0, -5]}
- {name: Head, components: [LookAt: {target: $bird, yawAngleRange: {min: -30, max: 30}, instantLookOnEnable: true}]}
- {name: Owl, components: [LookAt: {target: $bird, smoothRotation: {followSmoothTime: 0.1}}]}
)");
    const Transform& head = *game.Find("Head")->transform;
    // Read before any frame: the bird is at a yaw of 135 degrees, and the instant look stops at
    // the limit of 30. The Owl has no limit and gets to 135.
    EXPECT_NEAR(head.Eulers().y, 30, 0.01f);
    game.Frames(60);
    EXPECT_NEAR(game.Find("Owl")->transform->Eulers().y, 135, 1);
    game.Find("Bird")->transform->Position({-5, 0, -5});
    game.Frames(400);
    // The bird is now at -135 degrees, so the head stops at -30, which reads as 330.
    EXPECT_NEAR(head.Eulers().y, 330, 1);
}

TEST(SmoothFollowBehind, EndsBehindItsTarget)
{
    TestGame game(R"(
- {name: Cart, id: cart, position: [0, 1, 0], components: [ConstantVelocity: {velocity: [1, 0, 0], isLocal: false}]}
- {name: Behind, components: [SmoothFollowBehind: {target: $cart}]}
- {name: Chaser, components: [SmoothFollowBehind: {target: $cart, followMoveDir: true}]}
)");
    game.Frames(400);
    // The cart faces +Z but moves along +X. Behind keeps 3 metres back from where it faces, Chaser
    // 3 metres back from where it moves; both stay 2 metres above.
    ExpectNear(Place("Behind") - Place("Cart"), {0, 2, -3}, 0.05f);
    ExpectNear(Place("Chaser") - Place("Cart"), {-3, 2, 0}, 0.05f);
    const Vec3 sight = game.Find("Chaser")->transform->Forward();
    EXPECT_GT(Dot(sight, (Place("Cart") - Place("Chaser")).Normalized()), 0.999f);
}

TEST(ConstantMotion, MovesTurnsAndHolds)
{
    TestGame game(R"(
- {name: Slide, scale: [2, 2, 2], components: [ConstantVelocity]}
- {name: Wheel, components: [ConstantRotation: {rotationSpeed: 90}]}
- {name: Rocket, components: [Rigidbody: {mass: 50, useGravity: false}, ConstantAcceleration: {relativeAcceleration: [0, 2, 0]}], rotation: [90, 0, 0]}
- name: Large
  scale: [2, 4, 0]
  children:
  - {name: Small, components: [KeepLossyScale, KeepRotation]}
)");
    game.Frames(61);
    // The measured time is used in place of a flat second, so the expected values fit the frames
    // that really passed.
    const float second = Time::Now();
    EXPECT_NEAR(Place("Slide").z, 2 * second, 0.05f);
    EXPECT_NEAR(game.Find("Wheel")->transform->Eulers().y, 90 * second, 2);
    // Pitched by 90 degrees, the rocket's own up is the world's +Z. Its speed is 2 a second for
    // each second, whatever its mass of 50.
    EXPECT_NEAR(game.Get<Rigidbody>("Rocket")->Velocity().z, 2 * second, 0.1f);
    // To look unscaled, the child takes 1 / 2 and 1 / 4. The parent's Z scale is 0, which cannot
    // be divided by, and there the child keeps 1.
    ExpectNear(game.Find("Small")->transform->LocalScale(), {0.5f, 0.25f, 1});
    game.Find("Large")->transform->Rotation(Quat::Euler({0, 50, 0}));
    game.Frames();
    EXPECT_NEAR(game.Find("Small")->transform->Eulers().y, 0, 0.01f);
}

TEST(TransformAgents, AreBoundByScenes)
{
    TestGame game(R"(
- name: Player
  tag: Player
  children: [{name: body, children: [{name: head}]}]
- {name: Finder, components: [TransformFinder: {onFind: [{target: $hat/CopyTransformValues, call: Target, pass: true}]}]}
- {name: Hat, id: hat, components: [CopyTransformValues]}
- name: Row
  children:
  - {name: A, components: [TransformAgent, TransformNumberSync: {valueType: SiblingIndex}]}
  - {name: B}
  - {name: C}
)");
    // The head is a grandchild of the player, so the search has to go deeper than the direct
    // children.
    EXPECT_EQ(game.Get<CopyTransformValues>("Hat")->Target(), game.Find("head")->transform);
    SceneObject* a = game.Find("A");
    auto* index = game.Get<NumberBehaviour>("A");
    EXPECT_EQ(index->MaxValueAsFloat(), 2);
    // The steps build on one another: A B C becomes B A C, then B C A, then B A C, then A B C. The
    // last entry asks for the place A already has, and nothing may move.
    for (const auto& [call, other, place] : {std::tuple{"SetSiblingIndexAfter", "B", 1},
             {"SetSiblingIndexAfter", "C", 2}, {"SetSiblingIndexBefore", "C", 1},
             {"SetSiblingIndexBefore", "B", 0}, {"SetSiblingIndexBefore", "B", 0}})
    {
        Send(a, call, game.Find(other)->transform);
        EXPECT_EQ(a->SiblingIndex(), place) << call << " " << other;
        EXPECT_EQ(index->ValueAsFloat(), place);
    }
    LogRecorder log;
    // The head has another parent, so there is no common row to move in. The call after it would
    // make A its own child; both are refused with a message.
    Send(a, "SetSiblingIndexBefore", game.Find("head")->transform);
    EXPECT_TRUE(log.Contains("don't have same parent"));
    Send(a, "ChildrenSetParent", a->transform);
    EXPECT_TRUE(log.Contains("can't take its children"));
}

TEST(ConstraintPropertyExposure, LetsScenesChooseWhatIsFollowed)
{
    TestGame game(R"(
- {name: Tree, id: tree, position: [2, 0, 0]}
- {name: Roof, id: roof, position: [0, 4, 0], components: [BoxCollider]}
- name: Kite
  components: [PositionConstraint: {sources: [{transform: $tree}, {transform: $tree}]}, ConstraintPropertyExposure]
)");
    SceneObject* kite = game.Find("Kite");
    // A component is given here and a scene object further down, and both lead to a transform. The
    // casts make Send pass the common base type. With equal weights the kite hangs midway between
    // tree and roof, at (1, 2, 0).
    Send(kite, "SetSource1Transform", static_cast<EngineObject*>(game.Find("Roof")->Components().back()));
    game.Frames();
    ExpectNear(Place("Kite"), {1, 2, 0});
    // The 1.5 picks source 1, the roof, which then counts alone.
    Send(kite, "MaxSourceWeightAndClearOthers", 1.5f);
    Send(kite, "MaxSourceWeight", 2.0f); // There is none.
    game.Frames();
    ExpectNear(Place("Kite"), {0, 4, 0});
    Send(kite, "SetSource1Transform", static_cast<EngineObject*>(game.Find("Tree")));
    Send(kite, "SetPositionOffsetY", 3.0f);
    game.Frames();
    ExpectNear(Place("Kite"), {2, 3, 0});
}

TEST(AuthoredCopies, AreWorkedOutWhenASceneIsRead)
{
    TestGame game(R"(
- name: Doors
  children:
  - {name: Left, id: left, position: [-2, 1, 0]}
  - {name: Right, components: [MirrorTransform]}
- {name: Mill, position: [7, 0, 7], components: [LocalPositionCopier: {source: $left, axisY: Opposite, offset: [0, 2, 0]}]}
- name: Sorted
  components: [ChildSiblingIndexByName]
  children: [{name: b}, {name: a, tag: One}, {name: a}]
)");
    ExpectNear(Place("Right"), {2, 1, 0});
    // Only Y is taken over: -1 + 2 = 1. After Left has moved to 5 it is -5 + 2 = -3, while the
    // mirrored Right stays, as it was worked out just once.
    ExpectNear(Place("Mill"), {7, 1, 7});
    std::string order;
    for (SceneObject* child : game.Find("Sorted")->Children())
        order += child->Name() + child->Tag() + " ";
    // Of the two children called a, the tagged one was listed first and must stay first.
    EXPECT_EQ(order.substr(0, 5), "aOne ");
    // The text ends in b, its tag and a space, so the name is found by counting back over those
    // two.
    EXPECT_EQ(order[order.size() - 2 - game.Find("b")->Tag().size()], 'b');
    game.Find("Left")->transform->LocalPosition({0, 5, 0});
    game.Frames();
    ExpectNear(Place("Right"), {2, 1, 0});
    ExpectNear(Place("Mill"), {7, -3, 7});
}

TEST(LookAtCamera, FacesEachCameraThatLooksAtIt)
{
    TestGame game(R"(
- {name: Eye, tag: Main Camera, position: [0, 0, -5], components: [Camera]}
- {name: Second, position: [5, 0, 0], rotation: [0, -90, 0], components: [Camera: {order: 1}]}
- {name: Sign, components: [TextMesh: {text: Z}, LookAtCamera: {supportMultiCameras: true}]}
)");
    int draws = 0;
    const Transform& sign = *game.Find("Sign")->transform;
    // Checked inside the drawing, because the sign turns anew for each camera and afterwards only
    // the last turn could be seen. Both cameras are 5 from the sign, so dividing by 5 gives the
    // unit direction towards them.
    const EventToken token = Camera::AfterDrawing.Add([&](Camera* camera) {
        ++draws;
        ExpectNear(sign.Forward(), camera->transform->Position() / 5);
    });
    game.Frames(2);
    // Two cameras over two frames. Without this count the checks above could pass by never
    // running.
    EXPECT_EQ(draws, 4);

    game.Find("Sign")->transform->Position({0, 0, 99});
    game.Find("Second")->Active(false);
    // The only camera left now looks away from the sign.
    game.Find("Eye")->transform->Eulers({0, 180, 0});
    draws = -99;
    game.Frames();
    EXPECT_FALSE(game.Find("Sign")->Components().back()->Enabled()) << "nobody looks";
}
