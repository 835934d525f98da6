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
            body->Mass(3 * std::pow(10.0f, Random::Range(0.0f, 2.8f)));
            body->AngularDamping(0.5f);
            bodies.push_back(body);
        }
        game.Frames(60 * 20);
        for (Rigidbody* body : bodies) {
            EXPECT_LT(body->Velocity().Length(), 0.05f) << "pile " << pile << ", " << body->Name();
            EXPECT_LT(body->Position().Length(), 8) << "pile " << pile << ", " << body->Name();
            EXPECT_GT(body->Position().y, 0) << "pile " << pile << ", " << body->Name();
        }
    }
}

TEST(Piles, OfBallsFallAsleepThoughSomeStillSpinInTheirGaps)
{
    PhysicsGame game;
    for (const Vec3 side : {Vec3::Left, Vec3::Right, Vec3::Back, Vec3::Forward, Vec3::Down})
        game.Wall(side * 3.2f, Vec3::One * 4);
    std::vector<Rigidbody*> balls;
    for (int i = 0; i < 250; ++i) {
        SceneObject* ball = SceneObject::Make("ball");
        const Vec3 place{float(i % 7), float(i / 49), float(i / 7 % 7)};
        ball->transform->Position(place * 0.33f - Vec3::One + Random::InsideUnitSphere() * 0.01f);
        ball->Add<SphereCollider>()->Radius(0.15f);
        balls.push_back(ball->Add<Rigidbody>());
        balls.back()->AngularDamping(0.5f);
    }
    game.Frames(10 * 50);
    EXPECT_EQ(std::ranges::count(balls, false, &Rigidbody::IsSleeping), 0);
}
