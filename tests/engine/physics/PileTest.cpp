/*
 * Drops things on one another and waits for them to calm down. The first test fills a closed shaft
 * with boxes and balls of very different weights and wants them slow and still inside it; the
 * second wants a box to sleep under a ball that keeps moving.
 */
#include "engine/maths/Random.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "tests/engine/physics/PhysicsGame.h"

using namespace engine;

// Things of any weight fall on a heap in a narrow shaft, light ones under heavy ones, and must come to rest
// there.
TEST(Piles, OfAnyWeightsComeToRest)
{
    for (int pile = 0; pile < 12; ++pile) {
        TestGame game(R"(
- {name: Floor, position: [0, -0.5, 0], components: [{BoxCollider: {size: [20, 1, 20]}}]}
- {name: Left, position: [-2, 5, 0], components: [{BoxCollider: {size: [1, 10, 5]}}]}
- {name: Right, position: [2, 5, 0], components: [{BoxCollider: {size: [1, 10, 5]}}]}
- {name: Back, position: [0, 5, 2], components: [{BoxCollider: {size: [5, 10, 1]}}]}
- {name: Front, position: [0, 5, -2], components: [{BoxCollider: {size: [5, 10, 1]}}]})");
        // Seeded by the pile's number, so the pile named in a failure can be built again.
        Random::Seed(100 + pile);
        std::vector<Rigidbody*> bodies;
        for (int i = 0; i < 12; ++i) {
            SceneObject* thing = SceneObject::Make("thing " + std::to_string(i));
            thing->transform->Position(
                {Random::Range(-0.5f, 0.5f), 0.5f + 0.8f * float(i), Random::Range(-0.5f, 0.5f)});
            thing->transform->LocalEulers({Random::Range(0.0f, 90.0f), Random::Range(0.0f, 90.0f), 0});
            if (i % 4 == 3)
                thing->Add<SphereCollider>()->Radius(Random::Range(0.15f, 0.3f));
            else
                thing->Add<BoxCollider>()->Size(
                    {Random::Range(0.2f, 0.7f), Random::Range(0.2f, 0.7f), Random::Range(0.2f, 0.7f)});
            Rigidbody* body = thing->Add<Rigidbody>();
            // The exponent is what is drawn evenly, so light and heavy are equally likely: from 3
            // kg up to 3 * 10^2.8, about 1900 kg.
            body->Mass(3 * std::pow(10.0f, Random::Range(0.0f, 2.8f)));
            body->AngularDamping(0.5f);
            bodies.push_back(body);
        }
        game.Frames(60 * 20);
        for (Rigidbody* body : bodies) {
            EXPECT_LT(body->Velocity().Length(), 0.05f) << "pile " << pile << ", " << body->Name();
            // With the height below, this tells whether a thing was squeezed out through the walls
            // or the floor.
            EXPECT_LT(body->Position().Length(), 8) << "pile " << pile << ", " << body->Name();
            EXPECT_GT(body->Position().y, 0) << "pile " << pile << ", " << body->Name();
        }
    }
}

// In a heap of balls some always do, and would keep all others awake.
TEST(Piles, FallAsleepThoughABallOnThemSpinsOrCreeps)
{
    // The second ball rolls without slipping: 0.2 rad/s on a radius of 0.15 is 0.03 m/s. In 4 s it
    // gets 0.12 m at most and stays on the box.
    for (const auto& [velocity, spin] :
        {std::pair{Vec3::Zero, Vec3::Up * 5}, {Vec3::Right * 0.03f, Vec3::Back * 0.2f}})
    {
        PhysicsGame game;
        game.Wall({0, -0.5f, 0}, {20, 1, 20});
        Rigidbody* box = game.Box("box", {0, 0.5f, 0});
        box->UseGravity(true);
        SceneObject* object = SceneObject::Make("ball");
        // The box's top is at 1, so a ball of radius 0.15 starts just touching it.
        object->transform->Position({0, 1.15f, 0});
        object->Add<SphereCollider>()->Radius(0.15f);
        auto* ball = object->Add<Rigidbody>();
        ball->Velocity(velocity);
        ball->AngularVelocity(spin);
        game.Frames(4 * 50);
        // Whether the ball itself sleeps is left open.
        EXPECT_TRUE(box->IsSleeping()) << ToText(spin);
    }
}
