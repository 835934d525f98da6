#include "engine/maths/Random.h"
#include "tests/play/PlayGame.h"
#include <cstdlib>

using namespace engine;

// RANDOM_MINUTES=60 plays for an hour of the game's time.
TEST(RandomPlay, NothingLeavesTheRoomWhateverIsPressed)
{
    const char* asked = std::getenv("RANDOM_MINUTES");
    const float minutes = asked ? std::strtof(asked, nullptr) : 3;
    PlayGame game("playground");
    std::vector<const Rigidbody*> bodies;
    for (SceneObject* root : Scenes::Active().Roots())
        for (const Rigidbody* body : root->GetAllBelow<Rigidbody>())
            bodies.push_back(body);
    const Transform* chest = game.Find("Chest")->transform;
    float way = 0, longestStop = 0, stop = 0;
    Vec3 last = chest->Position();
    for (float time = 0; time < minutes * 60;) {
        const float angle = Random::Range(0.0f, 2 * Pi);
        game.Stick(Vec2{std::sin(angle), std::cos(angle)} * std::min(Random::Range(0.0f, 1.6f), 1.0f));
        const float seconds = Random::Range(0.1f, 5.0f);
        game.Seconds(seconds);
        time += seconds;
        for (const Rigidbody* body : bodies) {
            const Vec3 at = body->WorldCentreOfMass();
            ASSERT_TRUE(std::abs(at.x) < 4 && at.y > 0 && at.y < 4 && std::abs(at.z) < 3)
                << body->object->Name() << " at " << at.x << " " << at.y << " " << at.z << " after " << time
                << " s";
            ASSERT_LT(body->Velocity().Length(), 20) << body->object->Name() << " after " << time << " s";
        }
        const float moved = Distance(chest->Position(), last);
        last = chest->Position();
        way += moved;
        stop = moved > 0.2f ? 0 : stop + seconds;
        longestStop = std::max(longestStop, stop);
    }
    EXPECT_GT(way, 8 * minutes);
    EXPECT_LT(longestStop, 90);
    if (asked)
        std::cout << "way " << way << " m, longest stop " << longestStop << " s\n";
}
