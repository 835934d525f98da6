// Long play through all stories: it never breaks, never shuts him in, loses nothing of his, and doesn't eat
// memory.
#include "tests/pilots/Fidget.h"
#include <filesystem>
#include <malloc.h>

using namespace game;

namespace {

// Adds the heap bytes in use to the blocks malloc maps separately, since uordblks leaves those
// large ones out.
double MegabytesInUse()
{
    const struct mallinfo2 heap = mallinfo2();
    return static_cast<double>(heap.uordblks + heap.hblkhd) / (1 << 20);
}

}

// RANDOM_MINUTES=60 makes it last an hour of his time, RANDOM_SEED another one.
TEST(Endurance, RandomPlayWithQuitsAndRestartsFindsNoErrorAndNoDeadEnd)
{
    const char* asked = std::getenv("RANDOM_MINUTES");
    const float total = 60 * (asked ? std::strtof(asked, nullptr) : 25);
    StartUp startUp = Pilot::Seeded();
    startUp.dataFolder = testing::TempDir() + "endurance_" + ToText(getpid());

    const LogRecorder log;
    Housekeeper housekeeper;
    std::map<std::string, float> secondsIn{{"Morning", 0}, {"Aunt", 0}, {"Marrow", 0}, {"Attic", 0}};
    // On a tie the first name in map order wins, so with all four at zero this is Attic.
    const auto leastPlayed = [&] {
        return *std::ranges::min_element(secondsIn, {}, [](const auto& story) { return story.second; });
    };
    // Runs on past the total until each of the four stories has some time. The seed moves by a
    // fixed step, so sittings differ but follow from the first seed.
    for (float played = 0; played < total || leastPlayed().second == 0; *startUp.seed += 7919) {
        ASSERT_LT(played, 2 * total + 900) << leastPlayed().first << " is never reached";
        Fidget he(startUp, housekeeper);
        // With the default 1500 s, a roll of 2 gives 1500 * 3 / 12 = 375 s. The inner max keeps
        // the upper bound from falling below 60 when little or no time is left.
        const float sitting =
            Clamp(total * static_cast<float>(1 + he.Roll(5)) / 12, 60, std::max(total - played, 60.0f));
        // Starting at 0 lets him be sent home on the first pass; each pass that finds him at home
        // then grants another tenth of the total, 150 s by default.
        for (float leaveAt = 0; he.Now() < sitting;) {
            if (he.InScene("Home")()) {
                leaveAt = he.Now() + total / 10;
                if (asked)
                    he.Say(Strings::Format("is home after {0:f0} minutes with {1:f1} MB",
                        (played + he.Now()) / 60, MegabytesInUse()));
            }
            if (he.Roll(he.InScene("Home")() ? 5 : 2) == 0)
                he.PressAnything(static_cast<float>(1 + he.Roll(20)));
            for (int i = he.Roll(16); i > 0 && he.In(Fidget::Phase::Deco)(); --i)
                he.Rearrange();
            if (secondsIn.contains(Scenes::Active().Name()) && he.In(Fidget::Phase::DoMission)() &&
                he.Roll(2)) {
                ASSERT_EQ(he.StruggleInVain(), "") << "after " << played + he.Now() << " s";
            }
            // Taken before GetOn, which can change the scene, so that messages and playing time go
            // to the place where the step began.
            const std::string where = he.Whereabouts();
            const std::string scene = Scenes::Active().Name();
            const float start = he.Now();
            ASSERT_TRUE(he.GetOn(leastPlayed().first))
                << "a dead end in " << where << " after " << played + he.Now() << " s";
            ASSERT_EQ(he.Complaints(log), "") << "in " << where << " after " << played + he.Now() << " s";
            ASSERT_EQ(housekeeper.Complaints(), "")
                << "in " << where << " after " << played + he.Now() << " s";
            if (secondsIn.contains(scene))
                secondsIn[scene] += he.Now() - start;
            if (he.Now() > leaveAt && GameDirector::Instance())
                he.CloseMenus(), he.LeaveForHome();
        }
        played += he.Now();
    }
    // A failed ASSERT returns earlier, which leaves the folder in place.
    std::filesystem::remove_all(startUp.dataFolder);
    EXPECT_EQ(CardPilot::Complaints(log), "");
}

TEST(Endurance, PlayingTheSameAgainTakesNoMoreMemory)
{
    StagedPilot he("Home");
    Story& aunt = *Assets::Find("stories/aunt/story", TypeOf<Story>())->As<Story>();
    aunt.settings.lockStory = nullptr;
    std::vector<double> megabytes;
    // Each round plays the same stretch and then starts the story anew, so the readings are taken
    // at the same point.
    for (int round = 0; round < 4; ++round) {
        ASSERT_TRUE(he.OpenBox("Aunt") && he.MoveIn(CardPilot::House::LivedIn));
        ASSERT_TRUE(he.Plays("dust"));
        ASSERT_TRUE(he.LeaveForHome() && he.LookAtBox("Aunt"));
        ASSERT_TRUE(he.TapUntil(
            PadButton::North, [&] { return he.IsFocusIn("Anew?"); }, 10));
        he.Tap(PadButton::Right);
        he.Tap(PadButton::South);
        he.Wait(2);
        ASSERT_TRUE(aunt.IsNewGame());
        // The pilot's own script grows with each round, so its buffer is taken off.
        megabytes.push_back(MegabytesInUse() - static_cast<double>(he.Script().capacity()) / (1 << 20));
    }

    // Compares the fourth round with the second; what the first one loads for good doesn't count
    // as growth.
    EXPECT_LT(megabytes.back() - megabytes[1], 1) << ToText(megabytes);
}

TEST(Endurance, SqueezedThroughAWallHeComesBack)
{
    StagedPilot he("Morning");
    ASSERT_TRUE(he.MoveIn(CardPilot::House::LivedIn) && he.Choose("alarm"));
    // Each pair is a spot beyond a wall or the ceiling and the direction that leads outwards
    // there.
    for (const auto& [place, up] : {std::pair{Vec3(-5.05f, 2, 2), Vec3::Left}, {{5.05f, 2, 2}, Vec3::Right},
             {{0, 2, 4.05f}, Vec3::Forward}, {{-2, 5.05f, 0}, Vec3::Up}})
    {
        // The ceiling case swaps in Right, as the two directions would otherwise be the same.
        he.PutMan(place, up == Vec3::Up ? Vec3::Right : Vec3::Up, up);
        // His head must be seen outside first, or the next wait could pass without him having
        // left.
        ASSERT_TRUE(he.Until([&] { return !he.IsInTheRoom(he.Head()); }, 1));
        EXPECT_TRUE(he.Until([&] { return he.IsInTheRoom(he.Head()); }, 3)) << ToText(place);
    }
}
