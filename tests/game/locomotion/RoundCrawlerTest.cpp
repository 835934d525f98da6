#include "game/locomotion/crawlers/RoundCrawler.h"
#include "tests/game/locomotion/Drive.h"

using namespace game;

namespace {

Vec3 MiddleOf(const Drive& drive)
{
    return drive.crawler.GroundPoint() + drive.crawler.GroundNormal() * 0.3f;
}

}

TEST(RoundCrawler, GoesOnlyWhereItFits)
{
    struct Case
    {
        float gap;
        std::vector<std::string> way;
    };
    for (const Case& one : {Case{0.5f, {"floor", "cupboard", "right", "ceiling"}},
             Case{0.8f, {"floor", "cupboard", "floor", "right"}}})
    {
        SCOPED_TRACE(one.gap);
        Drive drive(room + Box("cupboard", {3.5f - one.gap, 1, 0}, {1, 2, 2}), "RoundCrawler");
        drive.From({1, 0, 0}, Vec3::Right);
        for (int i = 0; i < 600 && drive.way.size() < 4; ++i) {
            const Vec3 before = MiddleOf(drive);
            drive.Go(1, 0.02f);
            EXPECT_NEAR(Distance(before, MiddleOf(drive)), 0.02f, 0.012f) << "its middle jumps or stays";
            EXPECT_FALSE(Physics::AnyInSphere(MiddleOf(drive), 0.28f));
        }
        EXPECT_EQ(drive.way, one.way);
    }
}

TEST(RoundCrawler, SlidesAlongWhatCannotBeClimbed)
{
    Drive drive(room + Box("fence", {2, 1, 0}, {0.1f, 2, 6}, {}, "tag: Unclimbable,"), "RoundCrawler");
    drive.From({1, 0, -2}, Vec3{1, 0, 1});
    drive.Go(100);
    EXPECT_NEAR(MiddleOf(drive).x, 1.63f, 0.02f);
    EXPECT_GT(MiddleOf(drive).z, 0.7f);
    EXPECT_EQ(drive.way, std::vector<std::string>{"floor"});
}

TEST(RoundCrawler, ComesOutOfASlotThatItWasPutIntoAndStaysWhereThereIsNoGround)
{
    Drive drive(room + Box("bed", {0, 0.7f, 0}, {2, 0.6f, 2}), "RoundCrawler");
    drive.From({0, 0, 0}, Vec3::Right);
    drive.Go(60);
    EXPECT_FALSE(Physics::AnyInSphere(MiddleOf(drive), 0.28f));
    EXPECT_EQ(drive.falls, 0);

    drive.From({-2, 2, 0}, Vec3::Right);
    drive.Go(5);
    EXPECT_FALSE(drive.crawler.IsGrounded());
    EXPECT_LT(Distance(drive.crawler.GroundPoint(), Vec3{-2, 2, 0}), 0.001f);
}
