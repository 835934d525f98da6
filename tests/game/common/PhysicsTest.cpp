/*
 * Checks physics helpers by letting small scenes run for a counted number of frames and reading
 * bodies, joints and counters afterwards. Every test builds its own scene from text, so nothing
 * carries over from one to the next. Where a component reports through events, the scene wires
 * them to an IntBehaviour that adds them up. Speeds and durations follow from 60 frames a second.
 */
#include "engine/core/Watch.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "framework/values/StoredNumbers.h"
#include "game/common/physics/RigidbodyPropertyStacker.h"
#include "game/common/physics/TransformMotionVector.h"
#include "tests/support/TestGame.h"

using namespace game;

TEST(RigidbodyPropertyStacker, NobodyUndoesAnothersWish)
{
    TestGame game("- {name: cup, components: [Rigidbody]}\n- {name: a}\n- {name: b}");
    Rigidbody* cup = game.Get<Rigidbody>("cup");
    SceneObject *a = game.Find("a"), *b = game.Find("b");
    // This stacker is on its way out when the wishes come.
    RigidbodyPropertyStacker::SetUseGravityFor(cup, true, a);
    // The first setter asks twice, yet taking its wish back once has to be enough: after a single
    // false from each of the two, the rotation is free.
    for (SceneObject* setter : {a, a, b})
        RigidbodyPropertyStacker::SetFreezeRotationFor(cup, true, setter);
    game.Frames();
    RigidbodyPropertyStacker::SetFreezeRotationFor(cup, false, a);
    EXPECT_TRUE(cup->FreezeRotation());
    RigidbodyPropertyStacker::SetFreezeRotationFor(cup, false, b);
    EXPECT_FALSE(cup->FreezeRotation());
    // The component removes itself once no wish is left, but needs a frame for it.
    game.Frames();
    EXPECT_FALSE(cup->Get<RigidbodyPropertyStacker>());
}

TEST(CollisionEventTrigger, TellsOnceOfEachContactThatMeetsItsConditions)
{
    // Each text is paired with the number of contacts it should let through. A check that is
    // switched on without anything to compare with accepts nothing. The box falls one metre and
    // lands at about 4.4 a second, too slow for a minimum of 9.
    for (const auto& [conditions, count] :
        {std::pair{"", 1}, {"minRelativeVelocityToCheck: 9", 0}, {"checkByTag: true, targetTag: Floor", 1},
            {"checkByTag: true", 0}, {"checkByLayer: true, validLayerMask: [Default]", 1},
            {"checkByLayer: true", 0}, {"checkByExcludeMaterial: true", 0},
            {"checkByTargetMaterials: true", 0}, {"checkByEntityMerchandise: true", 0}})
    {
        SCOPED_TRACE(conditions);
        // The doubled braces come out of Format as single ones. Only {0} is filled in.
        const std::string trigger =
            Strings::Format("CollisionEventTrigger: {{getRigidbodyFromEntity: false, onCollisionEnter: "
                            "[{{target: $count/IntBehaviour, call: Add, value: 1}}], {0}}}",
                conditions);
        TestGame game(Strings::Format(R"(
- {{name: floor, id: count, tag: Floor, components: [BoxCollider, IntBehaviour: {{maxValue: 9}}]}}
- {{name: box, position: [0, 2, 0], components: [Rigidbody, BoxCollider, {0}], children: [{{name: ear, components: [{0}]}}]}}
)",
            trigger));
        // The fall takes less than half a second. The rest of the 90 frames would show a trigger
        // that reports a resting contact again.
        game.Frames(90);
        // The trigger sits on the box and also on its child, which has neither body nor collider.
        // Both add to the counter on the floor, hence twice the count.
        EXPECT_EQ(game.Get<IntBehaviour>("floor")->Value(), 2 * count);
        EXPECT_EQ(ReadPath("box/CollisionEventTrigger.InvokedTimes"), ToText(count));
    }
}

TEST(ForceFieldSphere, PushesLessTowardItsSurfaceAndOnlyWhatItsFiltersAccept)
{
    TestGame game(R"(
- name: field
  components: [SphereCollider: {radius: 4}, ForceFieldSphere: {fallOffEnd: 0.5, explosionForce: 0.01}, SceneObjectTagFilter: {inverseResult: true}]
- {name: near, position: [1, 0, 0], components: [Rigidbody: {useGravity: false}, SphereCollider: {radius: 0.1}]}
- {name: far, position: [0, 0, 3], components: [Rigidbody: {useGravity: false}, SphereCollider: {radius: 0.1}]}
- {name: man, tag: Player, position: [-1, 0, 0], components: [Rigidbody: {useGravity: false}, SphereCollider: {radius: 0.1}]}
)");
    game.Frames(20);
    const float near = game.Get<Rigidbody>("near")->Velocity().x;
    // A push of 0.01 for 20 frames, a third of a second, gives a mass of 1 about 0.0033.
    EXPECT_NEAR(near, 0.003f, 0.0005f);
    // The half fits a push that is full up to 0.5 of the radius, at 2, and then sinks evenly to
    // nothing at 4: far stands at 3, midway between them.
    EXPECT_NEAR(game.Get<Rigidbody>("far")->Velocity().z / near, 0.5f, 0.01f);
    // He stands as close as near does, so it is the inverted tag filter that spares him.
    EXPECT_EQ(game.Get<Rigidbody>("man")->Velocity(), Vec3::Zero);
}

TEST(HingeJointReInitializer, ALidThatComesBackOpenStillClosesWhereItWasAuthored)
{
    TestGame game(R"(
- {name: box, id: box, components: [Rigidbody: {kinematic: true}]}
- name: lid
  position: [0, 1, 0]
  rotation: [10, 0, 0]
  components:
  - Rigidbody: {useGravity: false}
  - BoxCollider
  - HingeJoint: {connectedBody: $box/Rigidbody, useSpring: true, stiffness: 5, damping: 2}
  - HingeJointReInitializer
)");
    SceneObject* lid = game.Find("lid");
    game.Frames(5);
    // A joint that took its rest from the pose at activation would regard 70 degrees as closed and
    // never come back to 10.
    lid->Active(false);
    lid->transform->Eulers({70, 0, 0});
    lid->Active(true);
    // Switching on must not make the lid jump. Only the spring may bring it back, and it has four
    // seconds for that.
    EXPECT_NEAR(lid->transform->Eulers().x, 70, 0.01f);
    game.Frames(240);
    EXPECT_NEAR(lid->transform->Eulers().x, 10, 2);
    EXPECT_LT(Distance(lid->transform->Position(), Vec3::Up), 0.01f);
}

TEST(HingeJointReInitializer, AHingeThatComesLaterKeepsItsAnchor)
{
    TestGame game(R"(
- {name: box, components: [Rigidbody: {kinematic: true}]}
- {name: lid, position: [0, 1, 0], components: [Rigidbody, HingeJointReInitializer]}
)");
    SceneObject* lid = game.Find("lid");
    // The hinge is added after the component that looks after hinges, so its anchor was not there
    // to be recorded at the start. Going off and on must not overwrite it with something older.
    auto* hinge = lid->Add<HingeJoint>();
    hinge->Anchor(Vec3::Back);
    hinge->ConnectedBody(game.Get<Rigidbody>("box"));
    lid->Active(false);
    lid->Active(true);
    EXPECT_EQ(hinge->Anchor(), Vec3::Back);
    EXPECT_LT(Distance(hinge->AnchorWorld(), hinge->ConnectedAnchorWorld()), 0.001f);
}

TEST(PhysicMaterialTweener, GoesOnFromWhereItIs)
{
    TestGame game(
        "- {name: ice, id: ice, components: [BoxCollider, PhysicMaterialTweener: {colliderRoots: [$ice]}]}");
    // Fetched once before the tweens, so the friction has to change in this very material.
    const PhysicsMaterial* material = game.Get<Collider>("ice")->Material();
    // Half a second is half the tween. The first goes from 0.6 towards 0 and stands at 0.3. The
    // second sets out from there, so its middle is (0.3 + 1) / 2 = 0.65, whereas a start from 0.6
    // would give 0.8.
    for (const auto& [target, halfWay] : {std::pair{0.0f, 0.3f}, {1.0f, 0.65f}}) {
        Send(game.Find("ice"), "TargetPhysicMaterial",
            Create<PhysicsMaterial>(
                "", [target = target](PhysicsMaterial& made) { made.dynamicFriction = target; }));
        game.Frames(30);
        EXPECT_NEAR(material->dynamicFriction, halfWay, 0.03f);
    }
    // Together with the 30 frames before, this is more than the whole second, so the value must be
    // exactly 1.
    game.Frames(35);
    EXPECT_EQ(material->dynamicFriction, 1);
}

TEST(TransformMotionVector, GrowsOnTheWayStaysAtRestAndIsForgottenByAJump)
{
    TestGame game("- {name: man, components: [TransformMotionVector]}");
    const TransformMotionVector& motion = *game.Get<TransformMotionVector>("man");
    // Moves the man at a speed per second, one step before each frame, and returns the strength
    // along x that this leaves.
    const auto go = [&](float speed, int frames) {
        for (int i = 0; i < frames; ++i, game.Frames())
            motion.transform->Position(motion.transform->Position() + Vec3::Right * (speed / 60));
        return motion.StrengthVector().x;
    };
    go(0, 10);
    EXPECT_NEAR(go(1, 60), 2 / 3.0f, 0.1f);
    EXPECT_NEAR(go(0, 300), 2 / 3.0f, 0.05f);
    // One step of a whole metre within a single frame is a jump, not a walk, and wipes out what
    // the walk had built up.
    go(60, 1);
    EXPECT_EQ(go(0, 10), 0);
}

TEST(CastWaypointChecker, TellsOfHitsOnly)
{
    TestGame game(R"(
- {name: floor, components: [BoxCollider]}
- {name: mark, id: mark, components: [IntBehaviour: {maxValue: 9}]}
- {name: lamp, components: [CastWaypointChecker: {currentWaypoint: $mark, onCastHit: [{target: $mark/IntBehaviour, call: Add, value: 1}]}]}
)");
    // From 3 the cast reaches the floor, from 9 it finds nothing. The miss neither counts nor
    // moves the mark, which stays on top of the floor at 0.5.
    for (const float height : {3.0f, 9.0f}) {
        game.Find("lamp")->transform->Position({0, height, 0});
        Send(game.Find("lamp"), "TryToCast");
    }
    EXPECT_EQ(game.Get<IntBehaviour>("mark")->Value(), 1);
    EXPECT_NEAR(game.Find("mark")->transform->Position().y, 0.5f, 0.001f);
}
