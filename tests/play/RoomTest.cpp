/*
 * Checks that the playground's props lie still when left alone, and that they stay in the room and
 * come to rest after being thrown about.
 */
#include "engine/maths/Random.h"
#include "tests/pilots/PlayGame.h"

using namespace engine;

TEST(Room, PropsRestWhereTheyStand)
{
    PlayGame game("playground");
    ASSERT_TRUE(game.hasBegun);
    const std::vector<Rigidbody*> bodies = PlayGame::Props();
    // Guards the loops below, which would pass without checking anything if no props were found.
    ASSERT_GE(bodies.size(), 40u);
    std::vector<Vec3> places;
    for (const Rigidbody* body : bodies)
        places.push_back(body->Position());
    game.Seconds(10);
    for (size_t i = 0; i < bodies.size(); ++i) {
        SCOPED_TRACE(bodies[i]->object->Name());
        EXPECT_LT(bodies[i]->Velocity().Length(), 0.01f);
        // Leaves 12 cm for settling from where the scene puts them.
        EXPECT_LT(Distance(bodies[i]->Position(), places[i]), 0.12f);
    }
}

TEST(Room, ThrownPropsStayInsideAndCalmDown)
{
    PlayGame game("playground");
    const std::vector<Rigidbody*> bodies = PlayGame::Props();
    for (int round = 0; round < 10; ++round) {
        for (Rigidbody* body : bodies)
            if (!body->Kinematic())
                body->Velocity(Random::OnUnitSphere() * 15);
        game.Seconds(2);
    }
    game.Seconds(40);
    for (const Rigidbody* body : bodies) {
        SCOPED_TRACE(body->object->Name());
        const Vec3 at = body->WorldCentreOfMass();
        EXPECT_TRUE(game.IsInTheRoom(at)) << at.x << " " << at.y << " " << at.z;
        EXPECT_LT(body->Velocity().Length(), 0.05f);
    }
}
