/*
 * Lets physics run for some frames and checks where bodies end up after an explosion, after a
 * collision is ignored, and after the centre of mass is moved.
 */
#include "engine/core/Send.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "tests/support/TestGame.h"

using namespace engine;

TEST(PhysicalExploder, ThrowsThePiecesApart)
{
    // The two boxes touch at x = 0 and are kinematic, so they stay put until the explosion frees
    // them. Their colliders are off for the first half second: still off after 10 frames, on again
    // after 40.
    TestGame game(R"(
- name: Vase
  components: [PhysicalExploder: {explosionForce: 5, enableCollidersDelay: 0.5}]
  children:
  - {name: Left, position: [-0.1, 0, 0], components: [Rigidbody: {kinematic: true}, BoxCollider: {size: [0.2, 0.2, 0.2]}]}
  - {name: Right, position: [0.1, 0, 0], components: [Rigidbody: {kinematic: true}, BoxCollider: {size: [0.2, 0.2, 0.2]}]}
)");
    Send(game.Find("Vase"), "Explode");
    game.Frames(10);
    EXPECT_LT(game.Find("Left")->transform->Position().x, -0.3f);
    EXPECT_GT(game.Find("Right")->transform->Position().x, 0.3f);
    EXPECT_FALSE(game.Get<Collider>("Left")->Enabled());
    game.Frames(30);
    EXPECT_TRUE(game.Get<Collider>("Left")->Enabled());
}

TEST(IgnoreCollision, LetsThingsFallThrough)
{
    TestGame game(R"(
- {name: Floor, id: floor, position: [0, -1, 0], components: [BoxCollider: {size: [9, 1, 9]}]}
- name: Ball
  components: [Rigidbody, SphereCollider, IgnoreCollision: {otherColliders: [$floor/BoxCollider]}]
- {name: Stone, position: [3, 0, 0], components: [Rigidbody, SphereCollider, ResetCenterOfMass: {centerOfMass: [0, -0.3, 0]}]}
)");
    game.Frames(60);
    // The floor's top lies at -0.5. The stone, which ignores nothing, rests on it and shows that
    // the floor does hold; the ball passes through.
    EXPECT_LT(game.Find("Ball")->transform->Position().y, -2);
    EXPECT_NEAR(game.Find("Stone")->transform->Position().y, 0, 0.05f);
    EXPECT_EQ(game.Get<Rigidbody>("Stone")->CentreOfMass(), Vec3(0, -0.3f, 0));
}
