/*
 * Lets things fall, lie, slide and push each other on a level floor, and checks that they end at
 * the height their sizes give, fall asleep and don't jump. The shapes of the first test come from
 * AddShape, while the other tests use the boxes of PhysicsGame, which take part in gravity only
 * once it is switched on. A frame of that game is one physics step of 0.02 s, so 250 frames are 5
 * s.
 */
#include "engine/meshes/Mesh.h"
#include "tests/engine/physics/PhysicsGame.h"

using namespace engine;

namespace {

// Each kind that can fall is 1 m high as it lies, so one resting height fits all of them. Any name
// but those tested here ends up as the flat mesh.
Collider* AddShape(SceneObject* object, const std::string& kind)
{
    if (kind == "box")
        return object->Add<BoxCollider>();
    if (kind == "ball")
        return object->Add<SphereCollider>();
    if (kind == "rod") {
        auto* rod = object->Add<CapsuleCollider>();
        // Lying along X it rests on its side, with its centre one radius of 0.5 m above the
        // ground.
        rod->Direction(CapsuleCollider::Axis::X);
        return rod;
    }
    auto* mesh = object->Add<MeshCollider>();
    mesh->SharedMesh(Mesh::BuiltIn(kind == "hull" ? "cube" : "plane"));
    mesh->Convex(kind == "hull");
    return mesh;
}

}

// Whatever falls on whatever lies still at the right height, and slides without a tremble.
TEST(Rest, EveryShapeOnEveryFloor)
{
    for (const char* floorKind : {"box", "hull", "mesh"})
        for (const char* kind : {"box", "ball", "rod", "hull"}) {
            SCOPED_TRACE(std::string(kind) + " on " + floorKind);
            PhysicsGame game;
            SceneObject* floor = SceneObject::Make("floor");
            const bool isMesh = floorKind == std::string("mesh");
            const auto* ground = AddShape(floor, floorKind);
            floor->transform->LocalScale(isMesh ? Vec3{20, 1, 20} : Vec3{100, 1, 100});
            // Read from the bounds after scaling, because a box has its top half a metre above its
            // centre and a flat mesh has not.
            const float top = ground->Bounds().Max().y;
            SceneObject* thing = SceneObject::Make("thing");
            // Slightly tilted, so that it lands on an edge or corner and has to settle by itself.
            thing->transform->PositionAndRotation({0.3f, top + 1.2f, 0.2f}, Quat::Euler(3, 20, 2));
            AddShape(thing, kind);
            auto* body = thing->Add<Rigidbody>();
            body->AngularDamping(2); // Balls would roll on.
            game.Frames(250);
            EXPECT_TRUE(body->IsSleeping());
            EXPECT_NEAR(body->Position().y, top + 0.5f, 0.003f);
            // These would roll, so the loss of speed below holds only for box and hull.
            if (kind == std::string("ball") || kind == std::string("rod"))
                continue;

            body->Velocity({3, 0, 0});
            float last = 3;
            for (int i = 0; i < 20; ++i) {
                game.Frames();
                // Friction of 0.6 takes 0.6 * 9.81 * 0.02 = 0.118 m/s per step. After 20 steps
                // about 0.65 of the 3 m/s is left, so the thing still slides at the last check.
                EXPECT_NEAR(last - body->Velocity().x, 0.6f * 9.81f * 0.02f, 0.02f);
                last = body->Velocity().x;
            }
        }
}

TEST(Rest, WhatLandsFlatNeitherLeapsNorTumbles)
{
    for (const std::string kind : {"cube", "bottle", "stool"})
        for (int i = 0; i < 20; ++i) {
            SCOPED_TRACE(kind + " " + std::to_string(i));
            PhysicsGame game;
            game.Wall({0, -0.5f, 0}, {20, 1, 20});
            const Vec3 size = kind == "cube" ? Vec3::One * 0.3f
                : kind == "bottle"           ? Vec3{0.2f, 0.6f, 0.2f}
                                             : Vec3{0.45f, 0.15f, 0.45f};
            // Twenty heights from 1 to 2.71 m, so that the landing falls at different moments
            // within a step.
            Rigidbody* body = game.Box("prop", {0, 1 + 0.09f * i, 0}, size);
            for (int leg = 0; leg < 4 && kind == "stool"; ++leg) {
                auto* box = body->object->Add<BoxCollider>();
                box->Size({0.07f, 0.46f, 0.07f});
                // The two bits of leg choose the corner: 0 to 3 give the four combinations of
                // sides. A leg ends at -0.27 - 0.23 = -0.5 m below the seat's centre.
                box->Centre({leg % 2 ? 0.15f : -0.15f, -0.27f, leg / 2 ? 0.15f : -0.15f});
            }
            body->UseGravity(true);
            float rise = 0, tilt = 0;
            for (int step = 0; step < 80; ++step) {
                game.Frames();
                // Only upward speed counts, so the fall itself doesn't matter but a bounce does.
                rise = std::max(rise, body->Velocity().y);
                tilt = std::max(tilt, Angle(body->Rotation() * Vec3::Up, Vec3::Up));
            }
            EXPECT_LT(rise, 0.6f);
            EXPECT_LT(tilt, 10);
        }
}

// Toys and wardrobes lie in the same pile.
TEST(Rest, HeavyOnLight)
{
    for (const float mass : {30, 300, 2000})
        for (const float fall : {0.0f, 0.5f})
            for (const auto& [size, count] : {std::pair{1.0f, 1}, {0.3f, 1}, {0.5f, 2}}) {
                SCOPED_TRACE(
                    testing::Message() << mass << " kg from " << fall << " on " << count << " of " << size);
                PhysicsGame game;
                game.Wall({0, -0.5f, 0}, {20, 1, 20});
                for (int i = 0; i < count; ++i)
                    game.Box("light", {0, size * (i + 0.5f), 0}, Vec3::One * size, 3)->UseGravity(true);
                // A heavy thing that falls finds the light ones settled for a second; one that is
                // put down comes at once with them.
                game.Frames(fall > 0 ? 50 : 0);
                // Where the heavy centre must end: for two boxes of 0.5 m it is 1 + 0.5 = 1.5 m.
                // Ending lower would mean that the light ones are pressed into the floor or each
                // other.
                const float height = size * count + 0.5f;
                Rigidbody* heavy = game.Box("heavy", {0, height + fall, 0}, Vec3::One, mass);
                heavy->UseGravity(true);
                game.Frames(250);
                EXPECT_TRUE(heavy->IsSleeping());
                EXPECT_NEAR(heavy->Position().y, height, 0.01f);
            }
}

// A wardrobe counts as lighter only for a toy that can't give way.
TEST(Rest, HeavyOneIsHardlyMovedByALightOne)
{
    PhysicsGame game;
    game.Wall({0, -0.5f, 0}, {20, 1, 20});
    Rigidbody* heavy = game.Box("heavy", {0, 0.5f, 0}, Vec3::One, 2000);
    // Starts with a gap of 0.25 m to the heavy one, so it strikes first and then goes on pushing.
    Rigidbody* light = game.Box("light", {-1, 0.25f, 0}, Vec3::One * 0.5f, 3);
    heavy->UseGravity(true);
    light->UseGravity(true);
    for (int step = 0; step < 100; ++step) {
        // A force acts for one step only, so it is given anew before every frame. With friction of
        // 0.6 the heavy one could resist about 11,800 N, far more than these 1000.
        light->AddForce({1000, 0, 0});
        game.Frames();
    }
    EXPECT_LT(heavy->Position().x, 0.005f);
}

// Who holds a thing up never sleeps, and so keeps it awake.
TEST(Rest, WhatLayOnAHandFallsWhenThatDrawsBack)
{
    PhysicsGame game;
    Rigidbody* hand = game.Box("hand", {0, 5, 0}, Vec3::One, 100);
    Rigidbody* block = game.Box("block", {0, 6, 0});
    block->UseGravity(true);
    for (int step = 0; step < 200; ++step) {
        hand->AddForce({0, 9.81f, 0});
        game.Frames();
    }
    // In half a second the hand sinks by 2.5 m, and a free block falls by about 1.2 m to 4.8. A
    // block that slept on would still be at 6.
    hand->Velocity(Vec3::Down * 5);
    game.Frames(25);
    EXPECT_LT(block->Position().y, 5.2f);
}
