// Long play through all stories: it never breaks, never shuts him in, and doesn't eat memory.
#include "game/stories/StoryStorage.h"
#include "tests/pilots/Dreamer.h"
#include "tests/pilots/StagedPilot.h"
#include <filesystem>
#include <malloc.h>

using namespace game;

namespace {

using Phase = GameDirectorStateType;

double MegabytesInUse()
{
    const struct mallinfo2 heap = mallinfo2();
    return static_cast<double>(heap.uordblks + heap.hblkhd) / (1 << 20);
}

/// Presses anything for a while, and then comes to his senses.
class Fidget : public StagedPilot
{
public:
    using StagedPilot::Roll;

    explicit Fidget(const StartUp& startUp) : StagedPilot("Home", startUp)
    {
        for (Story* story :
            Assets::Find("stories/common/all", TypeOf<StoryStorage>())->As<StoryStorage>()->stories)
            story->settings.lockStory = nullptr;
    }

    static std::string Whereabouts()
    {
        return Scenes::Active().Name() +
            (GameDirector::Instance() ? " " + ToText(GameDirector::InstanceCurrentStateType()) : "");
    }

    void PressAnything(float seconds)
    {
        using enum PadButton;
        const PadButton buttons[] = {South, South, South, South, East, West, North, Left, Right, Up, Down,
            LeftShoulder, RightShoulder, RightStick, Back};
        for (const float end = Now() + seconds; Now() < end;) {
            const bool isPaused = Time::Scale() == 0;
            PadButton button = Roll(isPaused ? 10 : 60) == 0 ? Start : buttons[Roll(std::size(buttons))];
            if (IsFocusIn("Quit"))
                button = Up;
            Push(Roll(2) == 0 && !isPaused ? Direction(static_cast<float>(Roll(63)) / 10) : Vec2());
            Axis(PadAxis::RightTrigger, Roll(15) == 0);
            Axis(PadAxis::RightX, Roll(15) == 0 ? static_cast<float>(Roll(3) - 1) : 0);
            Hold(button);
            Wait(0.02f * static_cast<float>(1 + Roll(Roll(8) == 0 ? 80 : 12)));
            Hold(button, false);
            Wait(0.02f * static_cast<float>(1 + Roll(12)));
        }
        Push({});
        Axis(PadAxis::RightTrigger, 0);
        Axis(PadAxis::RightX, 0);
    }

    /// Whether he finds the way on from wherever he is.
    bool GetOn(const std::string& favourite)
    {
        const std::string from = Whereabouts();
        const Condition hasGotOn = [&] { return Whereabouts() != from; };
        for (int tries = 0; tries < 8 && !Until(hasGotOn, 1); ++tries) {
            CloseMenus();
            if (InScene("Home")()) {
                OpenBox(favourite);
            } else if (In(Phase::GameStart)()) {
                MoveIn(static_cast<House>(Roll(3)));
            } else if (In(Phase::Deco)()) {
                SpendAll();
            } else if (In(Phase::DoMission)()) {
                WinOrGiveUp();
            } else {
                Tap(PadButton::Right);
                TapUntil(PadButton::South, hasGotOn, 20);
            }
        }
        if (!hasGotOn())
            Picture("dead_end");
        return hasGotOn();
    }

    void CloseMenus()
    {
        Tap(PadButton::East);
        for (int i = 0; i < 6 && Time::Scale() == 0; ++i)
            Tap(i % 2 ? PadButton::Start : PadButton::East);
    }

private:
    /// From any tool and any place on the shelf.
    void SpendAll()
    {
        const bool isSpent = Points().Prop() == 0;
        for (int i = 0; i < 40 && In(Phase::Deco)() && !IsFocusIn("Done"); ++i)
            Tap(isSpent ? PadButton::Right : PadButton::Left);
        if (!Shop())
            Tap(PadButton::Up);
    }

    void WinOrGiveUp()
    {
        const std::string card = GameMissionController::DesignInScene()->Name();
        if (!Solve(150))
            Say("can't win " + card + ":\n" + Lines());
        else if (!In(Phase::DoMission)() || !Card().HasBoss() || Card().HasGivenUp() ||
            Dreamer(*this).Win(100))
            return void(Until(std::not_fn(In(Phase::DoMission)), 20));
        GiveUp();
    }
};

}

// RANDOM_MINUTES=60 makes it last an hour of his time, RANDOM_SEED another one.
TEST(Endurance, RandomPlayWithQuitsAndRestartsFindsNoErrorAndNoDeadEnd)
{
    const char* asked = std::getenv("RANDOM_MINUTES");
    const float total = 60 * (asked ? std::strtof(asked, nullptr) : 15);
    StartUp startUp = Pilot::Seeded();
    startUp.dataFolder = testing::TempDir() + "endurance_" + ToText(getpid());

    const LogRecorder log;
    std::map<std::string, float> secondsIn{{"Morning", 0}, {"Aunt", 0}, {"Marrow", 0}, {"Attic", 0}};
    const auto leastPlayed = [&] {
        return *std::ranges::min_element(secondsIn, {}, [](const auto& story) { return story.second; });
    };
    for (float played = 0; played < total || leastPlayed().second == 0; *startUp.seed += 7919) {
        ASSERT_LT(played, 2 * total + 900) << leastPlayed().first << " is never reached";
        Fidget he(startUp);
        const float sitting =
            Clamp(total * static_cast<float>(1 + he.Roll(5)) / 12, 60, std::max(total - played, 60.0f));
        for (float leaveAt = 0; he.Now() < sitting;) {
            if (he.InScene("Home")()) {
                leaveAt = he.Now() + total / 10;
                if (asked)
                    he.Say(Strings::Format("is home after {0:f0} minutes with {1:f1} MB",
                        (played + he.Now()) / 60, MegabytesInUse()));
            }
            if (he.Roll(he.InScene("Home")() ? 5 : 2) == 0)
                he.PressAnything(static_cast<float>(1 + he.Roll(20)));
            const std::string where = he.Whereabouts();
            const std::string scene = Scenes::Active().Name();
            const float start = he.Now();
            ASSERT_TRUE(he.GetOn(leastPlayed().first))
                << "a dead end in " << where << " after " << played + he.Now() << " s";
            ASSERT_EQ(he.Complaints(log), "") << "in " << where << " after " << played + he.Now() << " s";
            if (secondsIn.contains(scene))
                secondsIn[scene] += he.Now() - start;
            if (he.Now() > leaveAt && GameDirector::Instance())
                he.CloseMenus(), he.LeaveForHome();
        }
        played += he.Now();
    }
    std::filesystem::remove_all(startUp.dataFolder);
    EXPECT_EQ(CardPilot::Complaints(log), "");
}

TEST(Endurance, PlayingTheSameAgainTakesNoMoreMemory)
{
    StagedPilot he("Home");
    Story& aunt = *Assets::Find("stories/aunt/story", TypeOf<Story>())->As<Story>();
    aunt.settings.lockStory = nullptr;
    std::vector<double> megabytes;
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
        megabytes.push_back(MegabytesInUse() - static_cast<double>(he.Script().capacity()) / (1 << 20));
    }

    EXPECT_LT(megabytes.back() - megabytes[1], 1) << ToText(megabytes);
}

TEST(Endurance, SqueezedThroughAWallHeComesBack)
{
    StagedPilot he("Morning");
    ASSERT_TRUE(he.MoveIn(CardPilot::House::LivedIn) && he.Choose("alarm"));
    for (const auto& [place, up] : {std::pair{Vec3(-5.05f, 2, 2), Vec3::Left}, {{5.05f, 2, 2}, Vec3::Right},
             {{0, 2, 4.05f}, Vec3::Forward}, {{-2, 5.05f, 0}, Vec3::Up}})
    {
        he.PutMan(place, up == Vec3::Up ? Vec3::Right : Vec3::Up, up);
        ASSERT_TRUE(he.Until([&] { return !he.IsInTheRoom(he.Head()); }, 1));
        EXPECT_TRUE(he.Until([&] { return he.IsInTheRoom(he.Head()); }, 3)) << ToText(place);
    }
}
