#include "game/locomotion/RayCrawler.h"
#include "game/locomotion/StickyWalker.h"
#include "tests/support/TestGame.h"

using namespace game;

namespace {

constexpr const char* walker = R"(
- name: walker
  components:
  - StickyWalker: {}
  - RayCrawler: {}
)";

std::string Box(const std::string& name, Vec3 centre, Vec3 size, const std::string& more = "")
{
    return Strings::Format("- {{name: {0}, position: [{1}, {2}, {3}], scale: [{4}, {5}, {6}], {7} "
                           "components: [BoxCollider: {{}}]}}\n",
        name, centre.x, centre.y, centre.z, size.x, size.y, size.z, more);
}

}

TEST(RayCrawler, WalksOnFlatGround)
{
    TestGame game(walker + Box("floor", {0, -0.5f, 0}, {10, 1, 10}));
    game.Frames(2);
    TestGame::Get<StickyWalker>("walker")->ForwardStrength(1);
    const Crawler& crawler = *TestGame::Get<Crawler>("walker");
    const float before = crawler.GroundPoint().z;
    const int step = Time::StepCount();
    game.Frames(20);
    EXPECT_TRUE(crawler.IsGrounded());
    EXPECT_NEAR(crawler.GroundPoint().z - before, 0.04f * (Time::StepCount() - step), 1e-4f);
    EXPECT_NEAR(crawler.GroundPoint().y, 0, 1e-6f);
}
