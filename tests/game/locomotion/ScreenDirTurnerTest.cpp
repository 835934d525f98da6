#include "game/locomotion/StickyWalkerScreenDirTurner.h"
#include "tests/support/TestGame.h"

using namespace game;

namespace {

/// A walker that stays where it is put, and a camera 5 m before it that looks along Z.
struct Pointing
{
    TestGame game{R"(
- {name: camera, tag: Main Camera, position: [0, 0, -5], components: [Camera: {}]}
- name: walker
  components:
  - StickyWalker: {turnSpeed: 360}
  - RayCrawler: {}
  - StickyWalkerScreenDirTurner: {}
)"};
    StickyWalkerScreenDirTurner& turner =
        (game.Frames(), *TestGame::Get<StickyWalkerScreenDirTurner>("walker"));
    Crawler& crawler = *TestGame::Get<Crawler>("walker");

    void StandOn(Vec3 normal, Vec3 forward)
    {
        crawler.GroundNormal(normal);
        crawler.DirForward(forward);
    }
};

}

TEST(StickyWalkerScreenDirTurner, GoesWhereTheScreenSays)
{
    Pointing pointing;
    // All surfaces that lie in front of the walker or behind it: floor, wall, ceiling and what leans.
    for (int tilt = 0; tilt < 360; tilt += 15) {
        const Vec3 normal = Quat::Euler(static_cast<float>(tilt), 0, 0) * Vec3::Up;
        for (int turn = 0; turn < 360; turn += 45) {
            const float angle = static_cast<float>(turn) * Radians;
            const Vec2 input{std::sin(angle), std::cos(angle)};
            pointing.StandOn(normal, Vec3::Right);
            pointing.turner.ScreenDirInput(input);
            pointing.game.Frames(40);
            const Vec3 forward = pointing.crawler.DirForward();
            EXPECT_NEAR(forward.x, input.x, 0.01f) << tilt << " " << turn;
            // Seen nearly from its edge, a surface has no clear up; there it means away from the camera.
            if (std::abs(normal.z) > 0.3f)
                EXPECT_NEAR(forward.y, input.y * std::abs(normal.z), 0.01f) << tilt << " " << turn;
            else
                EXPECT_GE(forward.z * input.y * Sign(normal.y), -0.01f) << tilt << " " << turn;
            pointing.turner.ScreenDirInput({});
            pointing.game.Frames(2);
        }
    }
}
