/*
 * Plays the playground with random pushes of the stick and fails as soon as a body is outside the
 * room or too fast. Along the way it adds up how far the chest gets and how long it stands still
 * although he is pushed, and judges both at the end.
 */
#include "engine/maths/Random.h"
#include "tests/pilots/PlayGame.h"
#include <cstdlib>

using namespace engine;

// RANDOM_MINUTES=60 plays for an hour of the game's time, RANDOM_SEED=2 in another way.
TEST(RandomPlay, NothingLeavesTheRoomWhateverIsPressed)
{
    const char* asked = std::getenv("RANDOM_MINUTES");
    const float minutes = asked ? std::strtof(asked, nullptr) : 10;
    PlayGame game("playground", PlayGame::Seeded());
    const std::vector<Rigidbody*> bodies = PlayGame::Bodies();
    const Transform* chest = game.Find("Chest")->transform;
    float way = 0, longestStop = 0, stopped = 0;
    for (float time = 0; time < minutes * 60;) {
        // Everything above 1 is cut to 1, so 0.6 of 1.6, over a third of the pushes, are at full
        // strength.
        const float angle = Random::Range(0.0f, 2 * Pi), strength = std::min(Random::Range(0.0f, 1.6f), 1.0f);
        game.Stick(game.Direction(angle) * strength);
        const Vec3 start = chest->Position();
        Vec3 stand = start;
        float stop = 0;
        // Counts stops of more than 2 s into the sum and zeroes them, so that one stop isn't added
        // twice.
        const auto endStop = [&] {
            longestStop = std::max(longestStop, stop);
            stopped += stop > 2 ? std::exchange(stop, 0.0f) : 0;
        };
        for (float left = Random::Range(0.1f, 8.0f); left > 0; left -= 0.1f) {
            game.Seconds(0.1f);
            time += 0.1f;
            const bool isAtOpenSide = chest->Position().z < -2.1f;
            // A weak push or a place at the open side starts the count anew, as standing still
            // there is no sign of being caught.
            stop = strength > 0.5f && !isAtOpenSide ? stop + 0.1f : 0;
            if (Distance(chest->Position(), stand) > 0.25f) {
                endStop();
                stand = chest->Position();
                stop = 0;
            }
        }
        endStop();
        way += Distance(chest->Position(), start);
        for (const Rigidbody* body : bodies) {
            const Vec3 at = body->WorldCentreOfMass();
            ASSERT_TRUE(game.IsInTheRoom(at)) << body->object->Name() << " at " << at.x << " " << at.y << " "
                                              << at.z << " after " << time << " s";
            ASSERT_LT(body->Velocity().Length(), 20) << body->object->Name() << " after " << time << " s";
        }
    }
    EXPECT_GT(way, 14 * minutes);
    if (!asked) {
        EXPECT_LT(longestStop, 5);
        EXPECT_LT(stopped, minutes);
    } else // In some hours he gets caught for longer here and there.
        std::cout << "way " << way << " m, longest stop " << longestStop << " s, stopped for " << stopped
                  << " s\n";
}
