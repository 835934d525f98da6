// Whatever the player presses, and whenever he leaves, there is a way on and nothing is lost.
#include "engine/physics/Physics.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/events/EventSystem.h"
#include "framework/scene/GlobalScreenTransition.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/entities/GameEntityTeleporter.h"
#include "game/flow/tips/DynamicTip.h"
#include "game/player/PlayerTeleporter.h"
#include "game/props/BoundaryManager.h"
#include "game/props/EmFx.h"
#include "game/stories/records/StoryPlayRecordStorage.h"
#include "tests/pilots/Fidget.h"
#include "tests/pilots/HisPlayer.h"
#include "tests/pilots/Insister.h"
#include "tests/pilots/MedalHunter.h"
#include "tests/pilots/Stagehand.h"
#include "tests/pilots/Visitor.h"
#include <filesystem>
#include <set>

using namespace game;

namespace {

using Phase = GameDirectorStateType;

/// What must agree in a story.
struct Standing
{
    // The first four are read from the story's points. records counts the story's play records,
    // and props the things in the scene that can be both saved and placed.
    int time, goal, energy, propPoints, records, props;

    // Compares every field, so a field added here joins all the checks below without further work.
    bool operator==(const Standing&) const = default;
    // GoogleTest prints through this when two standings differ, so a failure shows named numbers
    // instead of raw bytes.
    friend std::ostream& operator<<(std::ostream& out, const Standing& s)
    {
        return out << Strings::Format("time {0}, goal {1}, energy {2}, {3} to spend, {4} records, {5} props",
                   s.time, s.goal, s.energy, s.propPoints, s.records, s.props);
    }
    // Reads whatever game is running at the moment, so a story must be current and its scene
    // loaded. The result is a snapshot that doesn't change as play goes on.
    static Standing Now()
    {
        const StoryPoints& points = StoryPilot::Points();
        // Values are given by position, so their order must follow the fields above. Empty slots
        // in the entity storage are skipped.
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
    // Takes all copies away at once, so the object has to outlive every game started on one of
    // them. The tests declare it outside their blocks for that reason.
    ~PowerCuts() { std::filesystem::remove_all(root); }

    std::string Cut()
    {
        // Each cut gets a folder of its own, 1, 2, 3 and so on, so later cuts leave the earlier
        // ones as they were.
        const std::string copy = root + "/" + std::to_string(++count);
        std::filesystem::create_directories(copy);
        // The game is still running here, so the copy holds what has reached the disk by now and
        // nothing that is only in memory.
        std::filesystem::copy(Files::DataFolder(), copy, std::filesystem::copy_options::recursive);
        return copy;
    }

private:
    // The process id keeps test runs that go on side by side out of each other's folders.
    const std::string root = testing::TempDir() + "quillmoor-cuts-" + std::to_string(getpid());
    int count = 0;
};

// Needs a mission in the scene, as the pointer is used unchecked. It returns at once after the
// win, so callers wait for the next phase themselves.
void ForceWin(StoryPilot& he)
{
    he.Wait(1);
    GameMissionController::MissionInScene()->ForceComplete();
}

/// What is in hand, wherever it fits.
bool PutDown(StoryPilot& he)
{
    // Tries up to 20 times to place the thing, and moves it a little between tries. With nothing
    // in hand the loop is skipped and the result is true.
    for (int i = 0; i < 20 && PropPlacer::Instance()->IsWorking(); ++i) {
        he.Tap(PadButton::South);
        // The number steered by is another one each time (1.2, 3.6, 6.0 and so on), so a spot that
        // was refused isn't simply tried again.
        he.Push(Pilot::Direction(1.2f + static_cast<float>(i) * 2.4f));
        he.Wait(0.35f);
        he.Push({});
    }
    he.Wait(0.5f);
    // Asked again after the wait, because the loop also ends when its tries run out with the thing
    // still in hand.
    return !PropPlacer::Instance()->IsWorking();
}

/// Of a later story, up to its first shop or hand of cards.
bool MoveIn(StoryPilot& he, int house)
{
    if (!he.TapUntil(PadButton::South, Visitor::Sees("Move in"), 20))
        return false;
    he.Wait(1);
    // house counts steps to the right from the one selected first, so 2 means two taps.
    for (int i = 0; i < house; ++i)
        he.Tap(PadButton::Right), he.Wait(1);
    he.Tap(PadButton::South);
    return he.Until(StoryPilot::In(Phase::Deco), 10);
}

/// By the pause menu.
void LeaveForHome(StoryPilot& he)
{
    he.Tap(PadButton::Start);
    he.Wait(0.4f);
    // Stops on the entry by its name, so the order of the menu may change. After 8 taps without
    // finding it South is pressed all the same, and the check below then reports that Home wasn't
    // reached.
    for (int i = 0; i < 8 && EventSystem::Current()->Selected()->Name() != "Home"; ++i)
        he.Tap(PadButton::Down);
    he.Tap(PadButton::South);
    EXPECT_TRUE(he.Until(StoryPilot::InScene("Home"), 5));
}

// Gathers the messages of every kind but Info, five at most to keep a failure readable. The tests
// compare the result with an empty list rather than a count, so that the messages themselves get
// printed.
std::vector<std::string> Complaints(const LogRecorder& log)
{
    std::vector<std::string> found;
    for (const LogLine& line : log.Lines())
        if (line.kind != LogKind::Info && found.size() < 5)
            found.push_back(line.message + " [" + line.context + "]");
    return found;
}

}

// Plays one story and copies the data folder at chosen moments, each copy paired with the standing
// a restart must show. Then it starts a new game on every copy and compares.
TEST(Flow, APowerCutAtAnyMomentGoesBackToTheLastFinishedCardOrShopping)
{
    LogRecorder log;
    PowerCuts disk;
    std::vector<std::pair<std::string, Standing>> cuts;
    {
        // The block ends this game before the copies are played, so only one game runs at a time.
        StoryPilot he("Home");
        ASSERT_TRUE(he.Enter());
        const Standing start = Standing::Now();
        ASSERT_TRUE(he.Begin("alarm"));
        StoryPilot::Points().DreamCoin(3); // They make a second point.
        // The card has only begun, so a restart must be back where the story stood before it.
        cuts.emplace_back(disk.Cut(), start);
        ForceWin(he);
        he.Wait(6);
        // Opens and closes the pause menu, which must not save the half-finished card either.
        he.Tap(PadButton::Start), he.Wait(0.5f), he.Tap(PadButton::Start);
        // The card is won but the screens after it aren't done, so the standing is still the one
        // from the start. Leaving by the pause menu at this point keeps the win instead, as a
        // later test shows.
        cuts.emplace_back(disk.Cut(), start);

        ASSERT_TRUE(he.TapUntil(PadButton::South, StoryPilot::In(Phase::Deco), 60));
        he.Wait(2);
        const Standing afterCard = Standing::Now();
        // In order: time 1, goal 3, energy 0, two points to spend, one record and one thing more
        // than at the start. One of the two points is the card's own, the other comes from the
        // three dream coins.
        EXPECT_EQ(afterCard, (Standing{1, 3, 0, 2, 1, start.props + 1}));
        he.Tap(PadButton::South); // Paid for, but not yet put down.
        EXPECT_LT(StoryPilot::Points().Prop(), 2);
        // The price is already taken in memory, but a restart must give both points back, since
        // the thing never got its place.
        cuts.emplace_back(disk.Cut(), afterCard);

        ASSERT_TRUE(PutDown(he));
        const Standing afterOne = Standing::Now();
        EXPECT_EQ(afterOne.props, afterCard.props + 1);
        // Putting a thing down finishes that piece of shopping, so from here on a restart must
        // keep it.
        cuts.emplace_back(disk.Cut(), afterOne);
        he.Tap(PadButton::South); // The last point.
        ASSERT_EQ(StoryPilot::Points().Prop(), 0);
        he.Wait(1);
        // Spending the last point is no exception: until the thing stands, the standing after the
        // first one holds.
        cuts.emplace_back(disk.Cut(), afterOne);
        ASSERT_TRUE(PutDown(he));
        cuts.emplace_back(disk.Cut(), Standing::Now());
    }
    for (const auto& [folder, standing] : cuts) {
        StartUp again = StartUp::Headless();
        again.dataFolder = folder;
        StoryPilot he("Home", again);
        ASSERT_TRUE(he.Enter()) << folder;
        EXPECT_EQ(Standing::Now(), standing) << folder;
    }
    // The recorder was made before the first game, so this covers the restarts too.
    EXPECT_EQ(Complaints(log), std::vector<std::string>());
}

TEST(Flow, AHouseFurnishedByHandIsKeptFromItsFirstThingOn)
{
    PowerCuts disk;
    std::vector<std::pair<std::string, Standing>> cuts;
    {
        StoryPilot he("Aunt");
        ASSERT_TRUE(MoveIn(he, 2));
        he.Wait(2);
        ASSERT_EQ(StoryPilot::Points().Prop(), 8);
        // The first round buys with the full 8 points. The second sets them to 1, so that what it
        // buys is the last thing he can pay for.
        for (const int left : {8, 1}) {
            StoryPilot::Points().Prop(left);
            he.Tap(PadButton::South), he.Wait(1);
            // Taken with the thing still in hand, so it must equal the cut before it. The very
            // first has none before it and gets an empty standing that is never compared. In the
            // second round the points set by hand don't count either, as they were never kept.
            cuts.emplace_back(disk.Cut(), cuts.empty() ? Standing{} : cuts.back().second);
            ASSERT_TRUE(PutDown(he));
            cuts.emplace_back(disk.Cut(), Standing::Now());
        }
    }
    for (const auto& [folder, kept] : cuts) {
        StartUp again = StartUp::Headless();
        again.dataFolder = folder;
        StoryPilot he("Aunt", again);
        he.Wait(4);
        // Only the first copy was made before anything had been put down, so it alone must open as
        // a new game.
        const bool isNothingKept = folder == cuts.front().first;
        ASSERT_EQ(TempGameData::CurrentStory()->IsNewGame(), isNothingKept);
        if (!isNothingKept) {
            EXPECT_EQ(Standing::Now(), kept);
        }
    }
}

TEST(Flow, LeavingAtTheFirstOrTheLastWordsLosesNeitherBeginningNorEnding)
{
    LogRecorder log;
    StoryPilot he("Home");
    ASSERT_TRUE(he.TapUntil(PadButton::South, StoryPilot::In(Phase::GameStart), 20));
    ASSERT_TRUE(he.Until(Visitor::Sees("Pillow"), 10));
    // He leaves before any card was played, so the story must still count as new and begin with
    // its first words next time.
    LeaveForHome(he);
    EXPECT_TRUE(TempGameData::CurrentStory()->IsNewGame());

    ASSERT_TRUE(he.Enter());
    for (int day = 0; day < 5; ++day) {
        ASSERT_TRUE(he.TapUntil(PadButton::South, StoryPilot::In(Phase::DoMission), 60));
        // Days 0 to 3 lead on to the shop. The fifth win, day 4, leads to the ending.
        ASSERT_TRUE(he.Win([&] { ForceWin(he); }, day < 4 ? Phase::Deco : Phase::Ending));
        // There is no shop after the last card, so Shop isn't called on day 4.
        ASSERT_TRUE(day == 4 || he.Shop());
    }
    const Standing end = Standing::Now();
    // Kept to make sure below that it is this story he comes back to, and not another one.
    const Ref<Story> morning = TempGameData::CurrentStory();
    LeaveForHome(he);
    he.Wait(8);
    EXPECT_TRUE(morning->LooksCompleted());

    // One step to the left leads back to the finished story. The check of the current story below
    // fails if it doesn't.
    he.Tap(PadButton::Left);
    ASSERT_TRUE(he.Enter());
    ASSERT_EQ(TempGameData::CurrentStory(), morning);
    EXPECT_EQ(Standing::Now(), end);
    // The ending isn't a dead end: pressing on after it opens the shop again.
    EXPECT_TRUE(he.TapUntil(PadButton::South, StoryPilot::In(Phase::Deco), 10));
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
    // Takes a thing from the shop, so that the first round leaves with it unplaced.
    he.Tap(PadButton::South);

    for (const Phase phase :
        {Phase::Deco, Phase::MissionSelect, Phase::PrepareMission, Phase::DoMission, Phase::MissionComplete})
    {
        SCOPED_TRACE(ToText(phase));
        // Shopping changes points and things, so what must be kept is read anew after it.
        // MissionSelect needs nothing further, as Shop ends there.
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
        // Makes sure the round really leaves from the phase it is about, or the comparison after
        // it would prove nothing.
        ASSERT_TRUE(StoryPilot::In(phase)());
        LeaveForHome(he);
        // The pause menu stops time, and it must not stay stopped once he is home.
        EXPECT_EQ(Time::Scale(), 1);
        ASSERT_TRUE(he.Enter());
        if (phase == Phase::MissionComplete) { // The card is won.
            // Winning changes other numbers as well, so only the record is compared here.
            EXPECT_EQ(Standing::Now().records, kept.records + 1);
        } else {
            EXPECT_EQ(Standing::Now(), kept);
        }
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
    // Other tests wait two seconds at this point. Half a second lets him buy while the coins are
    // still on their way.
    he.Wait(0.5f);
    const Standing opened = Standing::Now();
    ASSERT_EQ(opened.propPoints, 2);
    he.Tap(PadButton::South);
    ASSERT_EQ(StoryPilot::Points().Prop(), 1);
    // Time for the coins to arrive while the thing is in hand. Their arrival must not save the
    // lower sum without the thing.
    he.Wait(4);
    LeaveForHome(he);
    ASSERT_TRUE(he.Enter());
    // The thing was never put down, so both points must be there again.
    EXPECT_EQ(Standing::Now(), opened);
}

// RANDOM_MINUTES=60 makes it last an hour of his time, RANDOM_SEED another one.
TEST(Flow, PressingAtRandomFindsNoErrorAndNoDeadEnd)
{
    const char* minutes = std::getenv("RANDOM_MINUTES");
    constexpr int sittings = 3; // Each with another device.
    std::set<Phase> seen;
    StartUp startUp = Pilot::Seeded();
    // The seed goes up by one each sitting, so no two of them press the same things. All of them
    // add to the same set of phases.
    for (int sitting = 0; sitting < sittings; ++sitting, ++*startUp.seed) {
        const LogRecorder log;
        Housekeeper housekeeper;
        Fidget he(startUp, housekeeper);
        SCOPED_TRACE(ToText(he.gear));
        float uncoveredAt = 0, pausedAt = 0;
        // The minutes are shared among the sittings: 9 by default makes 540 seconds, 180 for each
        // of the three.
        while (he.Now() < 60 * (minutes ? std::atof(minutes) : 9) / sittings) {
            he.PressAnything(0.5f);
            // Chance would never win a card.
            if (StoryPilot::In(Phase::DoMission)() && !StoryPilot::IsDone() && he.Roll(20) == 0)
                GameMissionController::MissionInScene()->ForceComplete();
            // There is no director in every scene, so it is asked for first.
            if (GameDirector::Instance())
                seen.insert(GameDirector::InstanceCurrentStateType());
            // Remembers when the screen was last uncovered. While the cover is up the value stands
            // still, so its distance from now is how long the cover has lasted: last clear at 50
            // s, it fails at 60 s.
            uncoveredAt = GlobalScreenTransition::Instance().IsStateOut() ? he.Now() : uncoveredAt;
            // The same for the pause: the moment moves along as long as time runs and stands still
            // at scale 0.
            pausedAt = Time::Scale() == 0 ? pausedAt : he.Now();
            ASSERT_LT(he.Now() - uncoveredAt, 10) << "the cover stays";
            ASSERT_LT(he.Now() - pausedAt, 40) << "the pause stays";
            ASSERT_EQ(he.Complaints(log), "") << "after " << he.Now() << " s";
            ASSERT_EQ(housekeeper.Complaints(), "") << "after " << he.Now() << " s";
        }
    }
    // Without this a run that never got past the menus would pass. One sitting reaching a phase is
    // enough.
    for (const Phase phase :
        {Phase::Deco, Phase::MissionSelect, Phase::PrepareMission, Phase::DoMission, Phase::MissionComplete})
        EXPECT_TRUE(seen.contains(phase)) << ToText(phase);
}

TEST(Flow, TheWayToTheFirstCardIsOpenToKeysMouseAndFingers)
{
    using Press = std::function<std::string(const char* object)>;
    const auto place = [](const char* name) {
        // Where to press when nothing shown has the name: the middle of the width, at 9 percent of
        // the height.
        Vec2 at(Screen::Width() / 2.0f, Screen::Height() * 0.09f);
        for (const RectTransform* shown : Scenes::FindAll<RectTransform>())
            if (shown->Name() == name)
                at = ScreenRectOf(*shown).Center();
        return Strings::Format("[{0}, {1}]", at.x, at.y);
    };
    // Each device turns the name of an object into a script of input. The keys ignore the name, as
    // Return works on whatever is selected.
    const std::pair<const char*, Press> devices[] = {
        {"keys", [](const char*) { return "- {frame: 1, key: Return}"; }},
        {"mouse",
            [&](const char* name) {
                // The pointer arrives at frame 1 and clicks only at frame 20, so it has rested on
                // the object for a while.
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
        // press is a structured binding, which not every compiler lets a plain [&] capture, so it
        // is captured by name. The condition is asked before each press, so nothing is pressed
        // once the goal is reached.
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
        ASSERT_TRUE(pressUntil({"Pillow", ""}, StoryPilot::In(Phase::DoMission)));
        if (!isPhone)
            continue;
        const Vec3 before = Pilot::Head();
        // The finger goes down, moves 100 to the right and is never lifted, so he keeps walking
        // while the buttons are tried below.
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
            // Lifts the second finger before putting it down elsewhere, so a new button lets go of
            // the one before. Touch 0 is left alone, and the doubled braces come out of Format as
            // single ones.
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

TEST(Flow, GivingUpEveryCardIsFreeAndStillLeadsToAnEnding)
{
    LogRecorder log;
    StoryPilot he("Home");
    ASSERT_TRUE(he.Enter());
    for (int turn = 0; turn < 12 && !StoryPilot::In(Phase::Ending)(); ++turn) {
        SCOPED_TRACE(turn);
        const Standing before = Standing::Now();
        // Even turns give up and odd ones win, so twelve turns leave room for six wins.
        const bool givesUp = turn % 2 == 0;
        ASSERT_TRUE(he.TapUntil(PadButton::South, StoryPilot::In(Phase::DoMission), 60));
        he.Wait(3);
        if (givesUp) {
            he.Tap(PadButton::Back), he.Wait(0.5f);
            // Back only brings up the question. Right moves to the answer that gives up, and South
            // confirms it.
            he.Tap(PadButton::Right), he.Tap(PadButton::South);
        } else {
            ForceWin(he);
        }
        ASSERT_TRUE(he.Until(StoryPilot::In(Phase::MissionComplete), 5));
        ASSERT_TRUE(he.TapUntil(PadButton::South, std::not_fn(StoryPilot::In(Phase::MissionComplete)), 60));
        if (givesUp) {
            Standing after = Standing::Now();
            // The number of things is left out of the comparison. Time, goal, energy, points and
            // records must all be as before.
            after.props = before.props;
            EXPECT_EQ(after, before);
        }
        if (!StoryPilot::In(Phase::Deco)())
            continue;
        ASSERT_TRUE(he.Shop());
    }
    EXPECT_TRUE(StoryPilot::In(Phase::Ending)());
    EXPECT_TRUE(he.TapUntil(PadButton::South, StoryPilot::InScene("Home"), 60));
    EXPECT_EQ(Complaints(log), std::vector<std::string>());
}

TEST(Flow, WhatFallsOutOfTheHouseComesBackIntoTheRoom)
{
    StoryPilot he("Home");
    ASSERT_TRUE(he.Enter());
    ASSERT_TRUE(he.Begin("alarm"));
    he.Wait(2);
    const auto isInside = [](Vec3 place) {
        // The box reaches from -4.1 to 4.1 in x, -0.1 to 4.1 in y and -3.1 to 3.1 in z, so a point
        // at {0, -2, 9} is outside in both y and z.
        return Bounds::FromSize({0, 2, 0}, {8.2f, 4.2f, 6.2f}).Contains(place);
    };

    const Ref<GameEntity> alarm = Pilot::Prop("card_alarm");
    GameEntityTeleporter::Instance()->TeleportGameEntity(alarm, {0, -2, 9}, TeleportReason::OutOfBounds);
    // He or the thing must first be seen outside, or the check that follows would pass without
    // anything having come back.
    ASSERT_TRUE(he.Until([&] { return !isInside(Pilot::At(alarm)()); }, 0.1f));
    EXPECT_TRUE(he.Until([&] { return isInside(Pilot::At(alarm)()); }, 3));

    Pilot::Man().Teleporter()->TeleportTo({0, -1, 9}, Quat());
    ASSERT_TRUE(he.Until([&] { return !isInside(Pilot::Head()); }, 2));
    EXPECT_TRUE(he.Until([&] { return isInside(Pilot::Head()); }, 3));

    // The net below needs no rounds of the manager, and sends a thing of several colliders back once.
    int trips = 0;
    const EventToken counting = BoundaryManager::Instance()->onPropTeleported.Add([&trips] { ++trips; });
    // With the manager off, only the net can bring the stool back.
    BoundaryManager::Instance()->Enabled(false);
    Stagehand::Move(Pilot::Prop("1_stool"), {0, -2, 9});
    he.Wait(2);
    EXPECT_TRUE(isInside(Pilot::At(Pilot::Prop("1_stool"))()));
    EXPECT_EQ(trips, 1);
}

TEST(Flow, ATipGoesOnceItIsLearnt)
{
    StoryPilot he("Home");
    ASSERT_TRUE(he.Enter());
    ASSERT_TRUE(he.Begin("alarm"));
    const DynamicTip* tip = TestGame::Find("Tips")->GetAllBelow<DynamicTipByPressInputButton>(true).front();
    he.Wait(8);
    EXPECT_TRUE(tip->IsAvailable());
    // Pushing the stick is what this tip teaches. It isn't let go afterwards, so he still holds it
    // when he faints below.
    he.Push({1, 0});
    he.Wait(8);
    EXPECT_FALSE(tip->IsAvailable());

    // Who holds the stick while he faints must be told that holding it is not enough.
    const DynamicTip* wake = TestGame::Find("Wake")->Get<DynamicTip>();
    he.Hold(PadButton::South);
    ASSERT_TRUE(he.Until([] { return Pilot::Man().IsFainted(); }, 20));
    he.Hold(PadButton::South, false);
    he.Wait(1);
    EXPECT_TRUE(wake->IsAvailable());
    // Real crawling, unlike the mere holding of the stick, must make the tip go.
    EXPECT_TRUE(he.Crawl(
        Pilot::At({0, 0, 0}), [&] { return !wake->IsAvailable(); }, 10));
}

TEST(Flow, WhoHasComeCloserIsToldOnceToLookAround)
{
    StoryPilot he("Home");
    ASSERT_TRUE(he.Enter());
    ASSERT_TRUE(he.Begin("alarm"));
    const std::vector<DynamicTip*> tips = TestGame::Find("Tips")->GetAllBelow<DynamicTip>(true);
    // The result is used unchecked, so a tip named Look must be among them.
    const DynamicTip* look = *std::ranges::find(tips, "Look", [](DynamicTip* tip) { return tip->Name(); });
    he.Push({1, 0}), he.Wait(10), he.Push({});
    // Moving about alone doesn't call for this tip. It has to come only after the Up button below.
    EXPECT_FALSE(look->IsAvailable());
    he.Hold(PadButton::Up);
    EXPECT_TRUE(he.Until([&] { return look->transition->IsStateIn(); }, 6));
    he.Wait(10);
    EXPECT_FALSE(look->IsAvailable());
}

TEST(Flow, WhoHoldsHisBreakfastOverTheBedIsToldToLetGoUntilHeHasDoneSo)
{
    for (const Controls controls : {Controls::Pad, Controls::Keys, Controls::Mouse}) {
        SCOPED_TRACE(testing::PrintToString(controls));
        Insister he("Morning");
        ASSERT_TRUE(he.MoveIn(Insister::House::LivedIn) && he.Choose("breakfast"));
        he.Card().Missions()[1]->OverrideProgress(0); // He isn't in bed himself.
        HisPlayer player(controls);
        player.Steer({}); // Connects a pad.
        const TransitionManager* tip = TestGame::Find("Drop")->Get<DynamicTip>()->transition;
        // Puts him and the apple in place, fastens the apple to his right hand and says whether
        // the tip shows within 4 seconds. With isSteered the button stays down meanwhile, without
        // it the button is let go first. Either way the button is up at the end.
        const auto isToldWith = [&](bool isSteered) {
            he.Man().Get<PlayerTeleporter>()->TeleportTo({-2.6f, 1, 2.1f}, Quat::Euler(0, 90, 0));
            he.Wait(1);
            Rigidbody& apple = Stagehand::Body(he.Card().KeyAchieverAt(0));
            apple.Position(player.Hand() + Vec3::Up * 0.2f);
            he.Wait(0.1f);
            // Attached directly, so the test doesn't depend on his aim when he grabs.
            player.PickerOf(player.Right).attacher->Attach(&apple);
            player.Press(player.Right);
            he.Wait(0.6f);
            if (!isSteered)
                player.Release(player.Right);
            const bool isTold = he.Until([&] { return tip->IsStateIn(); }, 4);
            player.Release(player.Right);
            return isTold;
        };
        EXPECT_TRUE(isToldWith(true));
        EXPECT_TRUE(isToldWith(false));
        // The apple stays in his hand although the button was let go, which is why he needs
        // telling.
        EXPECT_TRUE(he.Holds(he.Card().KeyAchieverAt(0)));
        player.Hold(player.Right, 0.1f);
        EXPECT_TRUE(he.Until([&] { return !he.Holds(he.Card().KeyAchieverAt(0)); }, 4));
        EXPECT_TRUE(he.Until([&] { return tip->IsStateOut(); }, 1));
        // He has let go by himself once, so the same situation must not bring the tip back.
        EXPECT_FALSE(isToldWith(false));
    }
}

TEST(Flow, AnEffectFollowsWhatItIsGivenAndGoesWithItsPlayer)
{
    StoryPilot he("Home");
    ASSERT_TRUE(he.Enter());
    // Loaded on top of the story, because the apple and the man in it are needed as targets below.
    Scenes::Load(TestGame::Write("hearts",
                     "- {name: Hearts, tag: Hearts, components: [EmFxDesignFx: {fxDesign: {fxId: Heart}}]}"),
        LoadMode::Additive);
    he.Step();
    SceneObject* player = Scenes::WithTag("Hearts").front();
    // Played twice in a row, yet only one effect may exist below the player.
    Send(player, "Play"), Send(player, "Play");
    ASSERT_EQ(player->ChildCount(), 1);
    const Ref<EmFx> effect = player->GetBelow<EmFx>();

    Send(player, "SetTargetByComponent", static_cast<Component*>(Pilot::Prop("0_apple")));
    EXPECT_LT(Distance(effect->GetTargetBounds().center, Pilot::At(Pilot::Prop("0_apple"))()), 0.2f);
    Send(player, "SetTargetByComponent", static_cast<Component*>(&Pilot::Man()));
    EXPECT_EQ(effect->Actor(Of<Player>()), &Pilot::Man());
    player->Active(false);
    // The effect is gone only after a step, and the reference then tests as false.
    he.Step();
    EXPECT_FALSE(effect);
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

    // The keys work only with this object in the scene, as the check above has shown.
    Instantiate(Assets::Find("flow/cheats", TypeOf<SceneObject>())->As<SceneObject>());
    press("F1");
    EXPECT_EQ(Standing::Now().propPoints, before.propPoints + 5);
    press("F2");
    // Every point must have become a thing: with 1 point before and 5 from F1, that makes 6 more.
    EXPECT_EQ(Standing::Now().props, before.props + before.propPoints + 5);

    ASSERT_TRUE(he.Shop());
    ASSERT_TRUE(he.Begin("eyes"));
    Pilot::Man().Teleporter()->TeleportTo({3, 0, -2}, Quat());
    he.Wait(1);
    press("F4"), press("F5"), press("F7");
    EXPECT_GT(Distance(Pilot::Head(), Vec3(3, 0, -2)), 1.5f);
    EXPECT_TRUE(Assets::Find("stories/attic/story", TypeOf<Story>())->As<Story>()->IsUnlocked());
    // The boundaries must be there first, or finding none after F6 would mean nothing.
    ASSERT_FALSE(Scenes::WithTag("Boundary").empty());
    press("F6");
    EXPECT_TRUE(Scenes::WithTag("Boundary").empty());
    // With the boundaries gone the walls must still stop him, so a ray to either side has to hit
    // something within 5.
    for (const Vec3 side : {Vec3::Left, Vec3::Right})
        EXPECT_TRUE(Physics::Raycast({0, 1, 2}, side, 5)) << "he would fall out of the room";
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
    // Refusing comes first, as agreeing wipes out the progress that the refusal must leave alone.
    for (const bool agrees : {false, true}) {
        LeaveForHome(he);
        he.Wait(3);
        he.Tap(PadButton::North), he.Wait(0.5f);
        if (agrees)
            he.Tap(PadButton::Right);
        // Without the step to the right, South takes the answer that leaves the story as it is.
        he.Tap(PadButton::South), he.Wait(2);
        ASSERT_TRUE(he.Enter());
        EXPECT_EQ(Standing::Now(), agrees ? start : later);
    }
    EXPECT_EQ(Complaints(log), std::vector<std::string>());
}

TEST(Flow, TheShopWaitsOnlyForWhoCanSpendOrSetsHisHouseRight)
{
    // The rows are played one after the other in the same game. coins are the dream coins given
    // during the card, and points is what there must be to spend after it.
    const struct
    {
        const char *what, *card;
        bool wins;
        int coins, points;
        bool isShopOpen;
    } cases[] = {{"a chore", "alarm", true, 0, 1, true}, {"a rest", "exercise", true, 0, 0, false},
        {"a rest full of dreams", "eyes", true, 3, 1, true}, {"a rest given up", "eyes", false, 0, 0, true}};
    MedalHunter he("Morning");
    for (const auto& [what, card, wins, coins, points, isShopOpen] : cases) {
        SCOPED_TRACE(what);
        ASSERT_TRUE(he.Start(card));
        he.Points().DreamCoin(coins);
        ASSERT_TRUE(wins ? he.Wins() : he.GiveUp());
        he.Wait(2);
        EXPECT_EQ(he.Points().Prop(), points);
        // The last row opens the shop with 0 points, so points alone don't decide: after giving up
        // it opens all the same. Where it stays shut, he must be choosing the next card already.
        EXPECT_EQ(he.In(Phase::Deco)(), isShopOpen);
        EXPECT_EQ(he.In(Phase::MissionSelect)(), !isShopOpen);
    }
}
