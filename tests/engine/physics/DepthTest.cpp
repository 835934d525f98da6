/*
 * Measures how deep bodies sink into each other and into the level while they are thrown, wedged
 * or pressed, and keeps the worst value seen. Most cases place a body where its nearest way out is
 * blocked or wrong, let the solver work for some steps and then demand that little or no overlap
 * is left. Several also limit the speed, since a body thrown out violently would pass a check of
 * depth alone. Random poses and pushes look for bad angles that a hand-picked pose would miss.
 */
#include "engine/maths/Random.h"
#include "tests/engine/physics/PhysicsGame.h"
#include "tests/engine/physics/Ragdoll.h"

using namespace engine;

namespace {

float Depth(const Rigidbody& body, const Collider& other)
{
    // The gap is negative where shapes overlap, so the depth is positive inside and negative when
    // apart. It looks at the first collider of the body, which must have one.
    return -body.Colliders().front()->WorldShape().Gap(other.WorldShape()).distance;
}

}

// Limbs go where the rest of the body takes them, not where they were going by themselves.
TEST(Depth, ManPulledAboutStaysOutOfTheWalls)
{
    PhysicsGame game;
    std::vector<const Collider*> walls;
    // Six cubes of 4 m, centred 3 m from the point (0, 1, 0), leave a closed room of 2 m: each
    // inner face is 3 - 2 = 1 m away.
    for (const Vec3 side : {Vec3::Left, Vec3::Right, Vec3::Down, Vec3::Up, Vec3::Back, Vec3::Forward})
        walls.push_back(game.Wall(Vec3::Up + side * 3, Vec3::One * 4));
    Ragdoll man;
    float deepest = 0;
    for (int step = 0; step < 1000; ++step) {
        // Every 20 steps, or 0.4 s, five limbs get a kick of 4 m/s each in its own direction,
        // whatever they weigh.
        if (step % 20 == 0)
            for (const int limb : {3, 6, 9, 12, 15})
                man.bodies[limb]->AddForce(Random::OnUnitSphere() * 4, PushMode::VelocityChange);
        game.Frames();
        for (const Rigidbody* limb : man.bodies)
            for (const Collider* wall : walls)
                deepest = std::max(deepest, Depth(*limb, *wall));
    }
    EXPECT_LT(deepest, 0.01f);
}

// Also near its edge, where a step aside would be the shorter way out for something thicker.
TEST(Depth, NothingSinksIntoARug)
{
    PhysicsGame game(
        "- {name: Rug, position: [0, 0.015, 0], scale: [2.6, 0.03, 2.6], components: [MeshCollider: "
        "{mesh: common/shapes/drum, convex: true}]}\n");
    game.Wall({0, -0.5f, 0}, {10, 1, 10});
    const Collider* rug = game.Get<Collider>("Rug");
    // At 1.25 the box reaches from 1.17 to 1.33 and so overhangs 1.3, half the rug's scale.
    for (const float place : {0.0f, 0.6f, 0.9f, 1.1f, 1.25f}) {
        Rigidbody* box = game.Box("box", {place, 0.2f, 0}, {0.16f, 0.11f, 0.26f});
        box->UseGravity(true);
        float deepest = 0;
        for (int step = 0; step < 100; ++step) {
            game.Frames();
            deepest = std::max(deepest, Depth(*box, *rug));
        }
        EXPECT_LT(deepest, 0.003f) << place;
        // It must come to lie where it fell and not be pushed out sideways.
        EXPECT_NEAR(box->Position().x, place, 0.02f);
        // Gone at once, or the next box would land on it.
        DestroyNow(box->object);
    }
}

// A plate's shortest way out of a stove is the one into the floor.
TEST(Depth, NothingIsPressedIntoTheFloorByWhatStandsOnIt)
{
    // Slow plates start the given depth inside the hob. Fast ones start 0.1 m in front of it and
    // fly in at 60 times that number: 0.2 gives 12 m/s, or 0.24 m in one step.
    for (const bool isFast : {false, true})
        for (const float inside : {0.03f, 0.1f, 0.2f}) {
            PhysicsGame game("- {name: Plate, scale: [0.53, 0.05, 0.53], components: [MeshCollider: {mesh: "
                             "common/shapes/drum, convex: true}, Rigidbody: {mass: 14}]}\n");
            const Collider* floor = game.Wall({0, -1.1f, 0}, {10, 2.2f, 8});
            Rigidbody* hob = game.Box("hob", {0, 0.5f, 0}, {1.4f, 1, 0.9f});
            hob->Kinematic(true);
            auto* plate = game.Get<Rigidbody>("Plate");
            // The hob's front is at z = -0.45, and 0.265 is half the plate's 0.53. With 0.1
            // inside, the plate's centre is at -0.615.
            plate->Position({0.2f, 0.03f, -0.45f - 0.265f + (isFast ? -0.1f : inside)});
            if (isFast)
                plate->Velocity({0, 0, inside * 60});
            float fastest = 0;
            for (int step = 0; step < 150; ++step) {
                game.Frames();
                fastest = std::max(fastest, plate->Velocity().Length());
            }
            SCOPED_TRACE(
                Strings::Format("{0} {1}, at most {2:f1} m/s", isFast ? "at" : "by", inside, fastest));
            // Checked after the last step, so the plate has 3 s to get out.
            EXPECT_LT(Depth(*plate, *floor), 0.01f);
            EXPECT_LT(Depth(*plate, *hob->Colliders().front()), 0.01f);
            // The fastest plate starts at 12 m/s, so 13 leaves little for being thrown; one that
            // starts at rest may reach no more than 4.
            EXPECT_LT(fastest, isFast ? 13 : 4);
        }
}

// One side of them may be free, but not if it leads into the other.
TEST(Depth, WhatIsWedgedBetweenTwoFittingsStaysOnTheFloor)
{
    RandomGenerator chance(1);
    float deepest = 0;
    for (int i = 0; i < 60; ++i) {
        PhysicsGame game("- {name: Bottle, scale: [0.23, 0.36, 0.23], components: [MeshCollider: {mesh: "
                         "common/shapes/drum, convex: true}, Rigidbody: {mass: 23}]}\n");
        const Collider* floor = game.Wall({0, -1.1f, 0}, {10, 2.2f, 8});
        // The inner faces are at 0.81 - 0.7 = 0.11 on either side. That leaves 0.22 for a bottle
        // scaled to 0.23, so it cannot stand between them without touching.
        for (const float side : {-1.0f, 1.0f})
            game.Box("fitting", {side * 0.81f, 0.5f, 0}, {1.4f, 1, 0.9f})->Kinematic(true);
        auto* bottle = game.Get<Rigidbody>("Bottle");
        bottle->Rotation(Quat::Euler(chance.Range(0.0f, 360.0f), chance.Range(0.0f, 360.0f), 0));
        bottle->Position({0, 0.2f, chance.Range(-0.4f, 0.0f)});
        game.Frames(100);
        deepest = std::max(deepest, Depth(*bottle, *floor));
    }
    EXPECT_LT(deepest, 0.02f);
}

// Kicked against a wardrobe, a teddy got behind it, through a gap that is far too narrow, and stayed there.
TEST(Depth, NothingStaysInWhatStandsNearAWall)
{
    // size is a radius: the ball is 0.3 across, the gap behind the wardrobe 0.08.
    constexpr float gap = 0.08f, size = 0.15f;
    for (const bool isInCorner : {false, true})
        for (const float inside : {0.02f, 0.1f, 0.2f, 0.4f, 0.7f, 1.1f, 1.4f}) {
            PhysicsGame game;
            const Collider* floor = game.Wall({0, -1.1f, 0}, {10, 2.2f, 8});
            const Collider* wall = game.Wall({0, 2, 3.5f}, {10, 6, 1});
            // In the corner this wall's face is at x = 0.9, just 0.15 from the wardrobe's side at
            // 0.75, so that way out is too narrow as well.
            const Collider* side = game.Wall({isInCorner ? 1.4f : 4.5f, 2, 0}, {1, 6, 6});
            Rigidbody* wardrobe = game.Box("wardrobe", {0, 1.05f, 3 - gap - 0.36f}, {1.5f, 2.1f, 0.72f});
            wardrobe->Kinematic(true);
            SceneObject* made = SceneObject::Make("teddy");
            made->Add<SphereCollider>()->Radius(size);
            auto* teddy = made->Add<Rigidbody>();
            // The ball touches the wall at z = 3, and its centre at 2.85 is already past the
            // wardrobe's back at 2.92. inside is how far the centre lies from the left side.
            teddy->Position({-0.75f + inside, size, 3 - size});
            float fastest = 0;
            for (int step = 0; step < 150; ++step) {
                game.Frames();
                fastest = std::max(fastest, teddy->Velocity().Length());
            }
            SCOPED_TRACE(Strings::Format("by {0}{1}, now at {2}", inside, isInCorner ? " in a corner" : "",
                ToText(teddy->Position())));
            EXPECT_LT(Depth(*teddy, *wardrobe->Colliders().front()), 0.01f);
            for (const Collider* solid : {floor, wall, side})
                EXPECT_LT(Depth(*teddy, *solid), 0.01f);
            EXPECT_LT(fastest, 4);
        }
}

// It lies along a whole side, not on one point that it would rock about.
TEST(Depth, WhatIsPressedAgainstAPostLiesStill)
{
    PhysicsGame game;
    SceneObject* post = SceneObject::Make("post");
    auto* rod = post->Add<CapsuleCollider>();
    rod->Radius(0.06f);
    rod->Height(0.8f);
    Rigidbody* hand = game.Box("hand", {0.12f, 0.05f, 0}, {0.09f, 0.22f, 0.17f});
    hand->MaxAngularSpeed(15);
    hand->Freeze(Freeze::PositionZ | Freeze::RotationY); // Or it would slip off the round post.
    float deepest = 0, spin = 0;
    for (int step = 0; step < 150; ++step) {
        // A push of 100 N towards the post, 1 cm above the centre, so that it also tries to tip
        // the hand.
        hand->AddForceAt({-100, 0, 0}, hand->Position() + Vec3{0, 0.01f, 0});
        game.Frames();
        deepest = std::max(deepest, Depth(*hand, *rod));
        // The first 50 steps, one second, are for settling and do not count.
        spin = step < 50 ? 0 : std::max(spin, hand->AngularVelocity().Length());
    }
    EXPECT_LT(spin, 0.1f);
    EXPECT_LT(deepest, 0.005f);
}
