// Fewer rooms and wider limits than ./bench has for the same trials.
#include "tests/pilots/FurnishedRoom.h"
#include <gtest/gtest.h>

TEST(GettingAbout, HeIsHardlyEverStuckAndNeverFloats)
{
    float stopped = 0;
    // Nine rooms. The longest stop and the floating are judged room by room, while the seconds
    // stopped add up over all of them.
    for (int seed = 100; seed < 109; ++seed) {
        const FurnishedRoom::Stops stops = FurnishedRoom(seed).PushAtRandom(80);
        stopped += stops.seconds;
        EXPECT_LT(stops.longest, 8) << seed;
        EXPECT_EQ(stops.floating, 0) << seed;
    }
    EXPECT_LT(stopped, 16);
}

TEST(GettingAbout, HeGetsWhereHeIsSteered)
{
    using enum FurnishedRoom::Spot;
    for (const FurnishedRoom::Spot spot : {Floor, Wall, Shelf, Ceiling, TableTop}) {
        int reached = 0;
        for (int seed = 100; seed < 106; ++seed)
            reached += FurnishedRoom(seed).Reach(spot, 40);
        EXPECT_GE(reached, 5) << static_cast<int>(spot);
    }
    EXPECT_GE(TablesClimbed(), 18);
    EXPECT_LT(SecondsPastWardrobe(0.45f), 12);
}

TEST(GettingAbout, HeAnswersTheStickAtOnceAndByItsStrength)
{
    EXPECT_LT(SecondsToTurn({0, 1}), 1.1f);
    EXPECT_LT(SecondsToTurn({-1, 0}), 1.6f);
    float slower = 0;
    for (const float strength : {0.3f, 0.5f, 0.7f, 1.0f}) {
        const float speed = SpeedAtStick(strength);
        // The exchange stores this speed and hands back the previous one, so each stronger push
        // must add 0.10 to 0.24. The first, at 0.3, is compared with standing still.
        EXPECT_NEAR(speed - std::exchange(slower, speed), 0.17f, 0.07f) << strength;
    }
}

TEST(GettingAbout, HeComesDownFromARugThatHangsInTheAir)
{
    for (const float height : {0.1f, 0.4f, 0.6f, 0.68f})
        for (const engine::Vec2 stick : {engine::Vec2{-1, 0}, {1, 0}}) {
            TrialRoom room;
            room.Put("props/large/rug", {0, height, 0});
            room.Enter({0, height + 0.03f, 0}, 0);
            room.Push(stick);
            // Multiplying by the stick makes one test of both ways: pushed left, his chest has to
            // get below x = -2.2, which is well clear of where he started at 0.
            EXPECT_LT(room.SecondsUntil([&] { return room.Chest().x * stick.x > 2.2f; }, 10), 10)
                << height << " " << stick.x;
        }
}
