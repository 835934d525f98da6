/*
 * Checks what ObjectPhysicsInfo gathers about an object and its children: bodies, masses, groups
 * held together by joints, collider bounds and the gap to another object. Bounds can be read from
 * a cache that follows movement only with the next frame. Distances can be had at once or through
 * a routine, which needs a component to run it; Host serves for that.
 */
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "engine/physics/Joint.h"
#include "engine/rendering/DebugLines.h"
#include "tests/engine/physics/PhysicsGame.h"

using namespace framework;

namespace {

/// Lends its routines to the test.
class Host : public Component
{
    DESCRIBE(Host, Component, ())
};

}

TEST(PhysicsInfo, KnowsBodiesAndTheirJoints)
{
    PhysicsGame game(R"(
- name: man
  children:
  - {name: chest, id: chest, components: [Rigidbody: {mass: 3, useGravity: false}]}
  - {name: arm, components: [Rigidbody: {useGravity: false}, FixedJoint: {connectedBody: $chest/Rigidbody}]}
  - {name: hat, components: [Rigidbody: {useGravity: false}]}
  - {name: hidden, active: false, components: [Rigidbody, BoxCollider]}
- {name: nothing, position: [1, 2, 3]})");
    ObjectPhysicsInfo man(game.Find("man")->transform);
    // The hidden body counts, but its collider does not. The mass is 3 for the chest and 1 for
    // each of the other three.
    EXPECT_EQ(man.Rigidbodies().size(), 4u);
    EXPECT_EQ(man.Colliders().size(), 0u);
    EXPECT_EQ(man.TotalMass(), 6);
    auto* chest = game.Get<Rigidbody>("chest");
    EXPECT_EQ(man.GetRigidbodyWithMaxMass(), chest);
    // Only bodies linked by a joint form a group. The hat stands alone and gets none, not a group
    // of one.
    ASSERT_EQ(man.ConnectedRigidbodyGroups().size(), 1u);
    EXPECT_EQ(man.GetConnectedRigidbodyGroupFor(chest)->ToString(),
        "Connected [arm (Rigidbody), chest (Rigidbody)]");
    EXPECT_FALSE(man.GetConnectedRigidbodyGroupFor(game.Get<Rigidbody>("hat")));

    game.Get<Rigidbody>("hat")->Velocity({0, 3, 0});
    // The hat moves at exactly 3. The limit itself still counts as motionless, while 2.9 is
    // exceeded.
    EXPECT_TRUE(man.IsMotionless(3, 1));
    EXPECT_FALSE(man.IsMotionless(2.9f, 1));
    // The speed of 3 is 0.75 of the limit 4, halfway between 1 and the third argument 0.5, hence
    // 0.5. With a third argument of 1 no span is left, and the result is 0.
    EXPECT_FLOAT_EQ(man.GetMotionlessProgress(4, 1, 0.5f), 0.5f);
    EXPECT_EQ(man.GetMotionlessProgress(4, 1, 1), 0);

    // Without bodies and colliders the answers are still usable: motionless even at limits of 0,
    // no heaviest body, and bounds of no size at the object's own position.
    ObjectPhysicsInfo nothing(game.Find("nothing")->transform);
    EXPECT_TRUE(nothing.IsMotionless(0, 0));
    EXPECT_FALSE(nothing.GetRigidbodyWithMaxMass());
    EXPECT_EQ(nothing.GetColliderBounds(false), (Bounds{{1, 2, 3}, {}}));
}

TEST(PhysicsInfo, BoundsAreThoseOfTheLastStep)
{
    PhysicsGame game(R"(
- name: thing
  components: [BoxCollider]
  children: [{name: zone, position: [0, 4, 0], components: [BoxCollider: {isTrigger: true}]}])");
    SceneObject* thing = game.Find("thing");
    ObjectPhysicsInfo info(thing->transform);
    EXPECT_EQ(info.GetCachedColliderBounds(true), (Bounds{{}, {0.5f, 0.5f, 0.5f}}));
    // The flag leaves triggers out. With the zone included, the boxes reach from -0.5 to 4.5 in y,
    // which makes the centre 2 and the extent 2.5.
    EXPECT_EQ(info.GetCachedColliderBounds(false), (Bounds{{0, 2, 0}, {0.5f, 2.5f, 0.5f}}));
    thing->transform->Position({5, 0, 0});
    // Moving the object does not touch the cached bounds; they follow with the next frame.
    EXPECT_EQ(info.GetCachedColliderBounds(true).center, Vec3::Zero);
    game.Frames();
    EXPECT_EQ(info.GetCachedColliderBounds(true).center, Vec3(5, 0, 0));
}

TEST(PhysicsInfo, MeasuresTheGapToOthers)
{
    PhysicsGame game(R"(
- name: rack
  children:
  - {name: far, position: [-9, 0, 0], components: [BoxCollider]}
  - {name: near, components: [BoxCollider]}
- name: pole
  children:
  - {name: off, position: [1, 0, 0], components: [SphereCollider: {enabled: false}]}
  - {name: ball, position: [4, 0, 0], components: [SphereCollider]}
  - {name: high, position: [4, 9, 0], components: [SphereCollider]}
- {name: host, components: [Host]})");
    ObjectPhysicsInfo rack(game.Find("rack")->transform);
    // Held by pointer so that it can be destroyed below while a routine is still at work on it.
    auto pole = std::make_unique<ObjectPhysicsInfo>(game.Find("pole")->transform);
    EXPECT_EQ(rack.DistanceCalculator().GetSqrDistanceTo(&rack), 0);
    // No other object means the greatest possible distance, so it never wins a search for the
    // nearest.
    EXPECT_EQ(rack.DistanceCalculator().GetSqrDistanceTo(nullptr), std::numeric_limits<float>::max());

    std::optional<ObjectDistance> found;
    // The near box ends at x = 0.5 and the ball begins at 4 - 0.5 = 3.5, which makes a gap of 3
    // and a square of 9. The sphere at x = 1 would be closer but is disabled. A failed ASSERT
    // leaves only this lambda, before found is read.
    auto check = [&] {
        ASSERT_TRUE(found);
        EXPECT_NEAR(found->sqrDistance, 9, 0.01f);
        EXPECT_EQ(found->selfCollider->Name(), "near");
        EXPECT_EQ(found->otherCollider->Name(), "ball");
        EXPECT_EQ(found->selfPoint, Vec3(0.5f, 0, 0));
    };
    DebugLines::areShown = true;
    found = rack.DistanceCalculator().GetDistanceInfoTo(pole.get(), true);
    check();
    ASSERT_EQ(DebugLines::Strokes().size(), 1u);
    EXPECT_EQ(DebugLines::Strokes()[0].to, found->otherPoint);

    auto* host = game.Get<Host>("host");
    auto keep = [&](const ObjectDistance& distance) { found = distance; };
    found.reset();
    // With a delay of 0 the result is there as soon as StartRoutine returns, without a frame in
    // between.
    host->StartRoutine("now", rack.DistanceCalculator().DelayGetDistanceInfoTo(pole.get(), keep, 0));
    check();
    found.reset();
    ObjectPhysicsInfo freshRack(game.Find("rack")->transform);
    host->StartRoutine("later", freshRack.DistanceCalculator().DelayGetDistanceInfoTo(pole.get(), keep, 10));
    // The routine has been started but has not reported yet. It must still finish with the same
    // result after the object it measures against is gone.
    pole.reset();
    EXPECT_FALSE(found);
    game.Frames(5);
    check();
    found.reset();
    host->StartRoutine("self", rack.DistanceCalculator().DelayGetDistanceInfoTo(&rack, keep, 10));
    // The distance to itself is known at once, so no frame is needed in spite of the delay.
    EXPECT_EQ(found->sqrDistance, 0);
}
