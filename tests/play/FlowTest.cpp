// Whatever the player presses, and whenever he leaves, there is a way on and nothing is lost.
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/events/EventSystem.h"
#include "framework/scene/GlobalScreenTransition.h"
#include "game/entities/GameEntityTeleporter.h"
#include "game/flow/tips/DynamicTip.h"
#include "game/player/PlayerTeleporter.h"
#include "game/stories/records/StoryPlayRecordStorage.h"
#include "tests/play/StoryPilot.h"
#include <filesystem>
#include <random>
#include <set>

using namespace game;

namespace {

using Phase = GameDirectorStateType;

/// What must agree in a story.
struct Standing
{
    int time, goal, energy, propPoints, records, props;

    bool operator==(const Standing&) const = default;
    friend std::ostream& operator<<(std::ostream& out, const Standing& s)
    {
        return out << Strings::Format("time {0}, goal {1}, energy {2}, {3} to spend, {4} records, {5} props",
                   s.time, s.goal, s.energy, s.propPoints, s.records, s.props);
    }
    static Standing Now()
    {
        const StoryPoints& points = StoryPilot::Points();
        return {points.Time(), points.Goal(), points.Energy(), points.Prop(),
            static_cast<int>(TempGameData::CurrentStory()->PlayRecordStorage().Records().size()),
            static_cast<int>(std::ranges::count_if(GameEntityStorage::All(),
                [](GameEntity* prop) { return prop && prop->CanBeSaved() && prop->isPlaceable; }))};
    }
};

/// Copies of the data folder, as a power cut would leave it.
class PowerCuts
{
public:
    ~PowerCuts() { std::filesystem::remove_all(root); }

    std::string Cut()
    {
        const std::string copy = root + "/" + std::to_string(++count);
        std::filesystem::create_directories(copy);
        std::filesystem::copy(Files::DataFolder(), copy, std::filesystem::copy_options::recursive);
        return copy;
    }

private:
    const std::string root = testing::TempDir() + "quillmoor-cuts-" + std::to_string(getpid());
    int count = 0;
};

void ForceWin(StoryPilot& he)
{
    he.Wait(1);
    GameMissionController::MissionInScene()->ForceComplete();
}

/// By the pause menu.
void LeaveForHome(StoryPilot& he)
{
    he.Tap(PadButton::Start);
    he.Wait(0.4f);
    for (int i = 0; i < 8 && EventSystem::Current()->Selected()->Name() != "Home"; ++i)
        he.Tap(PadButton::Down);
    he.Tap(PadButton::South);
    EXPECT_TRUE(he.Until(StoryPilot::InScene("Home"), 5));
}

std::vector<std::string> Complaints(const LogRecorder& log)
{
    std::vector<std::string> found;
    for (const LogLine& line : log.Lines())
        if (line.kind != LogKind::Info && found.size() < 5)
            found.push_back(line.message + " [" + line.context + "]");
    return found;
}

}

TEST(Flow, APowerCutAtAnyMomentGoesBackToTheLastFinishedCardOrShopping)
{
    LogRecorder log;
    PowerCuts disk;
    std::vector<std::pair<std::string, Standing>> cuts;
    {
        StoryPilot he("Home");
        ASSERT_TRUE(he.Enter());
        const Standing start = Standing::Now();
        ASSERT_TRUE(he.Begin("alarm"));
        cuts.emplace_back(disk.Cut(), start);
        ForceWin(he);
        he.Wait(6);
        he.Tap(PadButton::Start), he.Wait(0.5f), he.Tap(PadButton::Start);
        cuts.emplace_back(disk.Cut(), start);

        ASSERT_TRUE(he.TapUntil(PadButton::South, StoryPilot::In(Phase::Deco), 60));
        he.Wait(2);
        const Standing afterCard = Standing::Now();
        EXPECT_EQ(afterCard, (Standing{1, 3, 0, 2, 1, start.props + 1}));
        he.Tap(PadButton::South); // Paid for, but not yet put down.
        EXPECT_LT(StoryPilot::Points().Prop(), 2);
        cuts.emplace_back(disk.Cut(), afterCard);

        ASSERT_TRUE(he.Shop());
        he.Wait(1);
        cuts.emplace_back(disk.Cut(), Standing::Now());
        EXPECT_GT(Standing::Now().props, afterCard.props);
    }
    for (const auto& [folder, standing] : cuts) {
        StartUp again = StartUp::Headless();
        again.dataFolder = folder;
        StoryPilot he("Home", again);
        ASSERT_TRUE(he.Enter()) << folder;
        EXPECT_EQ(Standing::Now(), standing) << folder;
    }
    EXPECT_EQ(Complaints(log), std::vector<std::string>());
}

TEST(Flow, LeavingForHomeInAnyPhaseForgetsOnlyWhatWasHalfDone)
{
    LogRecorder log;
    StoryPilot he("Home");
    ASSERT_TRUE(he.Enter());
    ASSERT_TRUE(he.Begin("alarm"));
    ASSERT_TRUE(he.Win([&] { ForceWin(he); }));
    he.Wait(2);
    Standing kept = Standing::Now();
    he.Tap(PadButton::South);

    for (const Phase phase :
        {Phase::Deco, Phase::MissionSelect, Phase::PrepareMission, Phase::DoMission, Phase::MissionComplete})
    {
        SCOPED_TRACE(ToText(phase));
        if (phase != Phase::Deco) {
            ASSERT_TRUE(he.Shop());
            kept = Standing::Now();
        }
        if (phase == Phase::PrepareMission) {
            ASSERT_TRUE(he.LookAt("breakfast"));
            ASSERT_TRUE(he.TapUntil(PadButton::South, StoryPilot::In(phase), 10));
            he.Wait(2);
        } else if (phase == Phase::DoMission || phase == Phase::MissionComplete) {
            ASSERT_TRUE(he.Begin("exercise"));
        }
        if (phase == Phase::MissionComplete) {
            ForceWin(he);
            he.Wait(5);
        }
        ASSERT_TRUE(StoryPilot::In(phase)());
        LeaveForHome(he);
        EXPECT_EQ(Time::Scale(), 1);
        ASSERT_TRUE(he.Enter());
        EXPECT_EQ(Standing::Now(), kept);
    }
    EXPECT_EQ(Complaints(log), std::vector<std::string>());
}

TEST(Flow, WhatIsBoughtWhileDreamCoinsFlyIsNeverPaidForAndLost)
{
    StoryPilot he("Home");
    ASSERT_TRUE(he.Enter());
    ASSERT_TRUE(he.Begin("alarm"));
    StoryPilot::Points().DreamCoin(3);
    ASSERT_TRUE(he.Win([&] { ForceWin(he); }));
    he.Wait(0.5f);
    const Standing opened = Standing::Now();
    ASSERT_EQ(opened.propPoints, 3);
    he.Tap(PadButton::South);
    ASSERT_EQ(StoryPilot::Points().Prop(), 2);
    he.Wait(4);
    LeaveForHome(he);
    ASSERT_TRUE(he.Enter());
    EXPECT_EQ(Standing::Now(), opened);
}

// RANDOM_MINUTES=60 makes it last an hour of his time, RANDOM_SEED another one.
TEST(Flow, PressingAtRandomFindsNoErrorAndNoDeadEnd)
{
    const char *minutes = std::getenv("RANDOM_MINUTES"), *seed = std::getenv("RANDOM_SEED");
    std::mt19937 dice(seed ? std::atoi(seed) : 1);
    const auto roll = [&dice](int sides) { return static_cast<int>(dice() % sides); };
    const PadButton buttons[] = {PadButton::South, PadButton::South, PadButton::South, PadButton::South,
        PadButton::South, PadButton::East, PadButton::West, PadButton::North, PadButton::Left,
        PadButton::Right, PadButton::Up, PadButton::Down, PadButton::LeftShoulder, PadButton::RightShoulder,
        PadButton::RightTrigger, PadButton::Back};
    LogRecorder log;
    StoryPilot he("Home");
    std::set<Phase> seen;
    float uncoveredAt = 0, pausedAt = 0;
    while (he.Now() < 60 * (minutes ? std::atof(minutes) : 6)) {
        const bool isPaused = Time::Scale() == 0;
        const SceneObject* selected = EventSystem::Current()->Selected();
        PadButton button =
            roll(isPaused ? 6 : 70) == 0 ? PadButton::Start : buttons[roll(std::size(buttons))];
        if (selected && selected->Name() == "Quit")
            button = PadButton::Up;
        he.Push(roll(3) == 0 && !isPaused ? Pilot::Direction(static_cast<float>(roll(63)) / 10) : Vec2());
        he.Hold(button);
        he.Wait(0.02f * static_cast<float>(1 + roll(12)));
        he.Hold(button, false);
        he.Wait(0.02f * static_cast<float>(1 + roll(12)));

        // Chance would never win a card.
        if (StoryPilot::In(Phase::DoMission)() && !StoryPilot::IsDone() && roll(25) == 0)
            GameMissionController::MissionInScene()->ForceComplete();
        if (GameDirector::Instance())
            seen.insert(GameDirector::InstanceCurrentStateType());
        uncoveredAt = GlobalScreenTransition::Instance().IsStateOut() ? he.Now() : uncoveredAt;
        pausedAt = isPaused ? pausedAt : he.Now();
        ASSERT_LT(he.Now() - uncoveredAt, 10) << "the cover stays";
        ASSERT_LT(he.Now() - pausedAt, 40) << "the pause stays";
        ASSERT_EQ(Complaints(log), std::vector<std::string>()) << "after " << he.Now() << " s";
    }
    for (const Phase phase :
        {Phase::Deco, Phase::MissionSelect, Phase::PrepareMission, Phase::DoMission, Phase::MissionComplete})
        EXPECT_TRUE(seen.contains(phase)) << ToText(phase);
}

TEST(Flow, TheWayToTheFirstCardIsOpenToKeysMouseAndFingers)
{
    using Press = std::function<std::string(const char* object)>;
    const auto place = [](const char* name) {
        const SceneObject* object = name[0] ? TestGame::Find(name) : nullptr;
        const Vec2 at = object ? ScreenRectOf(*object->Get<RectTransform>()).Center()
                               : Vec2(Screen::Width() / 2.0f, Screen::Height() * 0.09f);
        return Strings::Format("[{0}, {1}]", at.x, at.y);
    };
    const std::pair<const char*, Press> devices[] = {
        {"keys", [](const char*) { return "- {frame: 1, key: Return}"; }},
        {"mouse",
            [&](const char* name) {
                return "- {frame: 1, move: " + place(name) + "}\n- {frame: 20, mouse: 0}";
            }},
        {"fingers", [&](const char* name) {
             return "- {frame: 1, touch: 0, phase: Began, pos: " + place(name) +
                 "}\n- {frame: 4, touch: 0, phase: Ended}";
         }}};
    for (const auto& [device, press] : devices) {
        SCOPED_TRACE(device);
        const bool isPhone = std::string_view(device) == "fingers";
        StartUp start = StartUp::Headless();
        if (isPhone) {
            start.device->kind = DeviceKind::Handheld;
            start.device->platform = Platform::Android;
        }
        PlayGame game("Home", start);
        const auto pressUntil = [&, &press = press](std::initializer_list<const char*> names,
                                    const Pilot::Condition& condition) {
            for (int round = 0; round < 4; ++round)
                for (const char* name : names) {
                    game.Seconds(2);
                    if (condition())
                        return true;
                    game.Play(press(name));
                }
            return false;
        };
        ASSERT_TRUE(pressUntil({"Morning", "Open"}, [] { return !StoryPilot::InScene("Home")(); }));
        ASSERT_TRUE(pressUntil({""}, StoryPilot::In(Phase::DoMission)));
        if (!isPhone)
            continue;
        const Vec3 before = Pilot::Head();
        game.Play("- {frame: 1, touch: 0, phase: Began, pos: [200, 200]}\n- {frame: 5, touch: 0, phase: "
                  "Moved, pos: [300, 200]}");
        game.Seconds(4);
        EXPECT_GT(Pilot::Head().x - before.x, 1);

        // A second finger works the buttons.
        const auto hold = [&](const char* button) {
            Vec2 at;
            TestGame::Find("Touch controls")->EachBelow<RectTransform>([&](RectTransform& rect) {
                at = rect.Name() == button ? ScreenRectOf(rect).Center() : at;
            });
            game.Play(Strings::Format("- {{frame: 1, touch: 1, phase: Ended}}\n- {{frame: 5, touch: 1, "
                                      "phase: Began, pos: [{0}, {1}]}}",
                at.x, at.y));
            game.Seconds(1.5f);
        };
        hold("Grab");
        EXPECT_TRUE(Pilot::Man().IsUsingHandsOrFeet());
        hold("Sleep");
        EXPECT_TRUE(Pilot::Man().IsExhausted());
    }
}

TEST(Flow, GivingUpIsFreeAndAnEmptiedRoomStillLeadsToAnEnding)
{
    LogRecorder log;
    StoryPilot he("Home");
    ASSERT_TRUE(he.Enter());
    for (int turn = 0; turn < 12 && !StoryPilot::In(Phase::Ending)(); ++turn) {
        SCOPED_TRACE(turn);
        const Standing before = Standing::Now();
        const bool givesUp = turn % 2 == 0;
        ASSERT_TRUE(he.TapUntil(PadButton::South, StoryPilot::In(Phase::DoMission), 60));
        he.Wait(3);
        if (givesUp) {
            he.Tap(PadButton::Back), he.Wait(0.5f);
            he.Tap(PadButton::Right), he.Tap(PadButton::South);
        } else {
            ForceWin(he);
        }
        ASSERT_TRUE(he.Until(StoryPilot::In(Phase::MissionComplete), 5));
        ASSERT_TRUE(he.TapUntil(PadButton::South, std::not_fn(StoryPilot::In(Phase::MissionComplete)), 60));
        if (givesUp) {
            Standing after = Standing::Now();
            after.props = before.props;
            EXPECT_EQ(after, before);
        }
        if (!StoryPilot::In(Phase::Deco)())
            continue;
        for (GameEntity* prop : std::vector(GameEntityStorage::All()))
            if (prop && prop->CanBeSaved() && prop->isPlaceable)
                Destroy(prop->object);
        ASSERT_TRUE(he.Shop());
    }
    EXPECT_TRUE(StoryPilot::In(Phase::Ending)());
    EXPECT_TRUE(he.TapUntil(PadButton::South, StoryPilot::InScene("Home"), 60));
    for (const std::string& complaint : Complaints(log))
        EXPECT_TRUE(complaint.starts_with("No prop can take")) << complaint;
}

TEST(Flow, WhatFallsOutOfTheHouseComesBackIntoTheRoom)
{
    StoryPilot he("Home");
    ASSERT_TRUE(he.Enter());
    ASSERT_TRUE(he.Begin("alarm"));
    he.Wait(2);
    const auto isInside = [](Vec3 place) {
        return Bounds::FromSize({0, 2, 0}, {8.2f, 4.2f, 6.2f}).Contains(place);
    };

    const Ref<GameEntity> alarm = Pilot::Prop("card_alarm");
    GameEntityTeleporter::Instance()->TeleportGameEntity(alarm, {0, -2, 9}, TeleportReason::OutOfBounds);
    he.Wait(0.1f);
    ASSERT_FALSE(isInside(Pilot::At(alarm)()));
    EXPECT_TRUE(he.Until([&] { return isInside(Pilot::At(alarm)()); }, 3));

    Pilot::Man().Teleporter()->TeleportTo({0, -6, 9}, Quat());
    ASSERT_TRUE(he.Until([&] { return !isInside(Pilot::Head()); }, 2));
    EXPECT_TRUE(he.Until([&] { return isInside(Pilot::Head()); }, 3));
}

TEST(Flow, ATipGoesOnceItIsLearnt)
{
    StoryPilot he("Home");
    ASSERT_TRUE(he.Enter());
    ASSERT_TRUE(he.Begin("alarm"));
    const DynamicTip* tip = TestGame::Find("Tips")->GetAllBelow<DynamicTipByPressInputButton>(true).front();
    he.Wait(8);
    EXPECT_TRUE(tip->IsAvailable());
    he.Push({1, 0});
    he.Wait(8);
    EXPECT_FALSE(tip->IsAvailable());

    // Who holds the stick while he faints must be told that holding it is not enough.
    const DynamicTip* wake = TestGame::Find("Tips")->GetAllBelow<DynamicTipByPressInputButton>(true)[1];
    he.Hold(PadButton::South);
    ASSERT_TRUE(he.Until([] { return Pilot::Man().IsFainted(); }, 20));
    he.Hold(PadButton::South, false);
    he.Wait(1);
    EXPECT_TRUE(wake->IsAvailable());
    EXPECT_TRUE(he.Crawl(
        Pilot::At({0, 0, 0}), [&] { return !wake->IsAvailable(); }, 10));
}

TEST(Flow, TheDevelopersKeysPayFurnishAndClearTheScreen)
{
    LogRecorder log;
    StoryPilot he("Home");
    ASSERT_TRUE(he.Enter());
    const auto press = [&he](const std::string& key) {
        PlayGame::Play("- {frame: 1, key: " + key + "}");
        he.Wait(0.5f);
    };
    ASSERT_TRUE(he.Begin("alarm"));
    ASSERT_TRUE(he.Win([&] { ForceWin(he); }));
    he.Wait(2);
    const Standing before = Standing::Now();
    press("F1");
    EXPECT_EQ(Standing::Now(), before) << "a player has no cheats";

    Instantiate(Assets::Find("flow/cheats", TypeOf<SceneObject>())->As<SceneObject>());
    press("F1");
    EXPECT_EQ(Standing::Now().propPoints, before.propPoints + 5);
    press("F2");
    EXPECT_EQ(Standing::Now().props, before.props + before.propPoints + 5);

    ASSERT_TRUE(he.Shop());
    ASSERT_TRUE(he.Begin("eyes"));
    ASSERT_FALSE(Scenes::WithTag("Boundary").empty());
    press("F6");
    EXPECT_TRUE(Scenes::WithTag("Boundary").empty());
    EXPECT_EQ(Complaints(log), std::vector<std::string>());
}

TEST(Flow, AStoryBeginsAnewOnlyAfterAsking)
{
    LogRecorder log;
    StoryPilot he("Home");
    ASSERT_TRUE(he.Enter());
    const Standing start = Standing::Now();
    ASSERT_TRUE(he.Begin("alarm"));
    ASSERT_TRUE(he.Win([&] { ForceWin(he); }));
    he.Wait(2);
    const Standing later = Standing::Now();
    for (const bool agrees : {false, true}) {
        LeaveForHome(he);
        he.Wait(3);
        he.Tap(PadButton::North), he.Wait(0.5f);
        if (agrees)
            he.Tap(PadButton::Right);
        he.Tap(PadButton::South), he.Wait(2);
        ASSERT_TRUE(he.Enter());
        EXPECT_EQ(Standing::Now(), agrees ? start : later);
    }
    EXPECT_EQ(Complaints(log), std::vector<std::string>());
}
