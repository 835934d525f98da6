// The cards of the aunt's and the attic's story, each judged by its real mission.
#include "engine/ui/graphics/UiText.h"
#include "framework/scene/WaitCommands.h"
#include "game/bosses/Boss.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/buttons/ButtonHashtagFunc.h"
#include "game/house/HouseTreasureSpawner.h"
#include "game/house/layout/HousePreset.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "game/stories/records/StoryPlayRecord.h"
#include "game/stories/records/StoryPlayRecordStorage.h"
#include "tests/play/StoryPilot.h"

using namespace game;

namespace {

// Plays the story cards as the man himself would and checks that each is won by its deed and not
// by waiting. Tenant loads a house and steers him, the table of ways holds a deed for each card
// tried, and the parameterised test begins the card, repeats the deed while needed, skips the
// dreams and reads the texts and the log. Two more tests use Tenant without the deeds, for whether
// cards can be played and for the points along fixed runs. The room values go to RoomStorage as
// indices, so their order must stay that of the house.
enum Rooms
{
    Bedroom,
    Lounge,
    Kitchen,
    Attic
};

class Tenant : public StoryPilot
{
public:
    // Any story but "aunt" starts the attic's, so a misspelt name would quietly test the wrong
    // one. The preset indexes newHousePresets without a check; the tests here pass 0 to 2.
    explicit Tenant(const std::string& story, int preset = 0) : StoryPilot(story == "aunt" ? "Aunt" : "Attic")
    {
        Frames(2);
        Tale().MarkHasPlayedDeco();
        Tap(PadButton::East);
        Until(In(Phase::Deco), 10);
        // An empty layout is not loaded, and the house then stays as it was when decorating began.
        if (const HouseSaver::HouseData& layout = Tale().newHousePresets[preset]->Layout(); !layout.IsEmpty())
            HouseSaver::Instance()->LoadHouseFromData(&layout, {.excludeNotPlaceable = true});
        Wait(1);
    }

    static Story& Tale() { return *TempGameData::CurrentStory(); }
    // Dereferences the mission in the scene, so it may be called only while there is one. The
    // conditions below ask the phase or IsDone first for this reason.
    static StoryMission& Task() { return *GameMissionController::MissionInScene(); }
    static Ref<GameEntity> Key(int index = 0) { return Task().KeyAchieverAt(index); }
    static Vec3 Where(GameEntity* prop) { return At(prop)(); }
    static Vec3 Fixture(const std::string& name) { return Where(Prop("fixture_" + name)); }
    // The phase is asked first: once it has left DoMission, the short circuit keeps Task from
    // being reached. Leaving the phase counts as over, whatever the outcome was.
    static bool IsOver() { return !In(Phase::DoMission)() || Task().HasCompleted(); }
    // The index is captured by value, since the condition is polled long after this call has
    // returned. IsDone comes first, so a wait for one child also ends when the whole mission is
    // done.
    static Condition Child(int index)
    {
        return [index] { return IsDone() || Task().Missions()[index]->HasCompleted(); };
    }
    // Asks for a progress of 1 and not for completion, for deeds that go on from a state that has
    // been reached, as "arm" does when it pushes on after Held(0).
    static Condition Held(int index)
    {
        return [index] { return IsDone() || Task().Missions()[index]->OverrideProgress() >= 1; };
    }

    // Stops the waiting command of the shop directly, so that the flow goes on without anything
    // being bought.
    void SkipShopping()
    {
        Wait(0.5f);
        Find("Until he is done")->Get<HangOnCommand>()->StopHangOn();
    }
    /// Bosses have their own test. Gives what their list said.
    std::string SkipDreaming()
    {
        std::string said;
        // The wait ends either with a boss that is ready or with the mission left, and the second
        // question tells the two apart. The body thus runs once for each boss that follows, and
        // the loop ends when the phase changes or 20 seconds bring none.
        while (Until(
                   [] {
                       return !In(Phase::DoMission)() ||
                           (Boss::Instance() && Boss::Instance()->ReadyToPlay());
                   },
                   20) &&
            In(Phase::DoMission)())
        {
            Wait(1);
            // The list is read before the boss is completed, while it is still on the screen.
            for (const UiText* text : Find("Announce")->Parent()->GetAllBelow<UiText>())
                said += text->Text() + "\n";
            Boss::Instance()->ForceComplete();
            // Without this wait, the next round could meet the same boss again and count its lines
            // twice.
            Until([] { return !Boss::Instance(); }, 20);
        }
        return said;
    }
    /// Whether it is dealt or not.
    bool BeginAnyway(const std::string& name)
    {
        SkipShopping();
        Until(In(Phase::MissionSelect), 5);
        // Searches all designs of the story and not just a hand of cards. A name that no design
        // has sets up nothing, so names must match exactly.
        for (StoryMissionDesign* card : Tale().MissionDesignStorage()->AllStoryMissionDesigns())
            if (card->Name() == name)
                GameMissionController::Instance()->SetupStoryMissionDesign(card);
        // No card is clicked here, so the selection event and the change of phase are brought
        // about by hand, after the design has been set up.
        MissionWishList::Instance()->OnSelect.Raise();
        GameDirector::Instance()->GotoState(Phase::PrepareMission);
        return TapUntil(PadButton::South, In(Phase::DoMission), 40);
    }

    // What takes a player long, and is no part of the judging.
    void Go(Rooms room, GameEntity* with = nullptr)
    {
        RoomStorage& house = *RoomStorage::Instance();
        if (house.CurrentRoomIndex() != room)
            house.StartRoom(room);
        // The room must have finished changing before the prop is handed to CurrentRoom.
        Until([&] { return !house.IsChangingRoom(); }, 10);
        if (with) {
            with->MoveToRoom(house.CurrentRoom());
            // He is laid down at x 0 facing right, so a prop at x 1.2 and nearly the same z lies
            // just before him.
            Move(with, {1.2f, 0.5f, -1.9f});
        }
        Lie({0, 0, -2});
    }
    // The lift of 0.05 goes along his own up. With Down and a height of 4, he therefore starts at
    // 3.95, upside down and just clear of the ceiling.
    void Lie(Vec3 place, Vec3 forward = Vec3::Right, Vec3 up = Vec3::Up)
    {
        PutMan(place + up * 0.05f, forward, up);
        Wait(1.5f);
    }
    // Shifts the prop by the gap between where its middle is and where it should be, so the offset
    // of its pivot is kept. It needs a Rigidbody somewhere below it.
    static void Move(GameEntity* prop, Vec3 middle)
    {
        Rigidbody& body = *prop->GetBelow<Rigidbody>();
        prop->transform->Position(prop->transform->Position() + middle - Where(prop));
        // The body gets the position that the transform has just taken, and loses its speed and
        // spin, or it would fly on from the new place with its old motion.
        body.Position(prop->transform->Position());
        body.Velocity({});
        body.AngularVelocity({});
    }
    /// As his hand would.
    void Keep(GameEntity* prop, Vec3 middle, const Condition& isDone, float seconds = 5)
    {
        // The move is part of the polled condition, so the prop is put back before each question
        // and gravity can't carry it off in between.
        Until(
            [&] {
                Move(prop, middle);
                return isDone();
            },
            seconds);
    }

    void ToAndFro(const Condition& isDone)
    {
        // Even laps go to x -2 and odd ones to 2. Eight laps of at most 4 seconds end this after
        // some 32 seconds, whether or not the condition came true.
        for (int lap = 0; lap < 8 && !isDone(); ++lap)
            Crawl(At({lap % 2 ? 2.0f : -2.0f, 0, -2}), isDone, 4);
    }
    void Flail(const Condition& isDone)
    {
        if (isDone()) // A short press would drop what he holds.
            return;
        Hold(PadButton::RightShoulder);
        // The direction advances by 0.5 with each tenth of a second, so the stick goes round and
        // round. After 300 steps, or 30 seconds, he gives up.
        for (int i = 0; i < 300 && !isDone(); ++i) {
            Push(Direction(static_cast<float>(i) * 0.5f));
            Wait(0.1f);
        }
        Push({});
        Hold(PadButton::RightShoulder, false);
    }
    void Doze(const Condition& isDone, float seconds = 10)
    {
        Hold(PadButton::North);
        Until(isDone, seconds);
        Hold(PadButton::North, false);
    }
    void Wake()
    {
        Wait(1);
        Tap(PadButton::South);
        Wait(1);
    }
    // Taken as a Ref, so that the loop notices when the food has been eaten up and is gone. It
    // watches the first child mission, which must therefore be the eating one. Each second the
    // food is dropped again from 0.9 above his head.
    void Eat(Ref<GameEntity> food)
    {
        for (int bites = 0; bites < 30 && food && !Child(0)(); ++bites) {
            Move(food, Head() + Vec3::Up * 0.9f);
            Wait(1);
        }
    }
    void Dream(const Condition& isDone)
    {
        const auto* twinkle = Assets::Find("hashtags/twinkle", TypeOf<Hashtag>())->As<Hashtag>();
        for (const auto props = HouseTreasureSpawner::Instance()->GetAllTargetEntities();
             GameEntity * prop : props) {
            // Once the condition holds, the remaining props are passed over here rather than by
            // leaving the loop. Null entries and props without the twinkle tag are passed over
            // too.
            if (isDone() || !prop || !prop->HashtagContainer()->GetTagAmount(twinkle))
                continue;
            Lie({0, 0, -2});
            Hold(PadButton::North);
            Wait(1.5f);
            // Half the height of the prop is added, so its underside hangs 0.2 above his head
            // whatever its size: with an extent of 0.3, its middle is kept 0.5 above.
            Keep(prop, Head() + Vec3::Up * (0.2f + prop->GetBoundsSafely().extents.y), isDone, 1);
            Hold(PadButton::North, false);
            // Put aside before he wakes, so it doesn't drop on him or lie in his way.
            Move(prop, {-2.5f, 1, 0});
            Wake();
            // The coin is carried to his head until it is gone. The Ref turns null then, which is
            // why it is tested both before the move and for the result.
            if (const Ref<SceneObject> coin = Find("Dream coin (copy)"))
                Until(
                    [&] {
                        if (coin)
                            coin->transform->Position(Head());
                        return !coin;
                    },
                    5);
        }
    }
    void HideInTheCorner(GameEntity* prop)
    {
        Go(Bedroom, prop);
        Move(prop, {3.7f, 0.35f, -2.7f});
        Crawl(At(prop), IsDone, 15);
    }
};

// The deed is a plain function pointer, so the lambdas in the table can't capture anything and get
// all they need through the tenant.
struct Way
{
    std::string story, card;
    void (*deed)(Tenant&);
};

// GoogleTest builds the names of the tests from this, such as aunt_dust. Both stories have a
// "good" and a "bad", so without the story in front the names would clash.
void PrintTo(const Way& way, std::ostream* out) { *out << way.story << "_" << way.card; }

// A deed may be run up to six times on the same mission, so each must be able to start again from
// whatever the last try left behind.
const Way ways[] = {
    {"aunt", "dust",
        [](Tenant& he) {
            he.Go(Lounge, he.Key());
            he.Grab(he.Key(), 30);
            he.ToAndFro(he.Child(0));
            he.Wait(2.5f);
            // He clings to the ceiling near the chandelier, and the thing is thrown at it from 1.1
            // to its right, once a second, until the mission is done or eight throws are spent.
            he.Lie({-2.6f, 4, 0}, Vec3::Right, Vec3::Down);
            for (int hits = 0; hits < 8 && !he.IsDone(); ++hits) {
                he.Move(he.Key(), he.Fixture("chandelier") + Vec3(1.1f, 0, 0));
                he.Key()->GetBelow<Rigidbody>()->Velocity({-3, 1, 0});
                he.Wait(1);
            }
        }},
    {"aunt", "tea",
        [](Tenant& he) {
            he.Go(Kitchen, he.Key(0));
            he.Move(he.Key(0), {0.4f, 0.3f, 1.6f});
            // The second Go changes no room, as he is there already. It brings in the other thing,
            // which is then let fall from half a unit above the first.
            he.Go(Kitchen, he.Key(1));
            he.Move(he.Key(1), he.Where(he.Key(0)) + Vec3::Up * 0.5f);
        }},
    {"aunt", "tidy", [](Tenant& he) { he.HideInTheCorner(he.Key()); }},
    {"aunt", "picture",
        [](Tenant& he) {
            he.Go(Lounge, he.Key());
            he.Hold(PadButton::Up);
            // Up stays pressed all the while the thing is kept 0.15 before the frame, and is
            // released afterwards even if the time ran out.
            he.Keep(he.Key(), he.Fixture("frame") + Vec3::Back * 0.15f, he.IsOver, 8);
            he.Hold(PadButton::Up, false);
        }},
    {"aunt", "talk",
        [](Tenant& he) {
            he.Go(Lounge, he.Key(1));
            he.Move(he.Key(1), {1.5f, 0.4f, 0});
            he.Go(Lounge, he.Key(0));
            he.Move(he.Key(0), he.Where(he.Key(1)) + Vec3::Up * 0.7f);
            he.Wait(3);
            he.Flail(he.IsDone);
        }},
    {"aunt", "biscuits",
        [](Tenant& he) {
            he.Go(Kitchen);
            he.Eat(he.Key());
            he.Until(he.IsDone, 10);
        }},
    {"aunt", "change",
        [](Tenant& he) {
            he.Dream(he.Child(0));
            he.Until(he.IsDone, 10);
        }},
    {"aunt", "low",
        [](Tenant& he) {
            he.Go(Lounge);
            const auto* button = he.Prop("fixture_switch")->TryGetHashtagFunction<ButtonHashtagFunc>();
            he.Crawl(
                he.At(he.Fixture("switch")), [&] { return !button->IsTurningOn(); }, 30);
            // Only with the switch off does he go up to the ceiling and crawl to the chandelier.
            he.Lie({0.3f, 4, 0}, Vec3::Left, Vec3::Down);
            he.Crawl(he.At(he.Fixture("chandelier")), he.Child(0), 10);
            he.Until(he.IsDone, 12);
        }},
    {"aunt", "dog",
        [](Tenant& he) {
            he.Go(Lounge);
            he.Grab(he.Key(), 60);
            he.Crawl(he.At({5, 0.5f, -0.6f}), he.IsDone, 40);
        }},
    {"aunt", "good",
        [](Tenant& he) {
            he.Go(Lounge);
            he.Crawl(he.At(he.Key()), he.Child(0), 20);
            he.Wait(2.5f);
            he.Flail(he.IsDone);
        }},
    {"aunt", "bad",
        [](Tenant& he) {
            he.Lie({0, 4, -1.5f}, Vec3::Left, Vec3::Down);
            he.Until(he.IsDone, 12);
        }},
    {"attic", "arm",
        [](Tenant& he) {
            he.Go(Lounge, he.Key());
            he.Grab(he.Key(), 30);
            he.Flail(he.Held(0));
            // Does no lap if the flailing was enough, since the same condition is asked before the
            // first one.
            he.ToAndFro(he.Held(0));
            he.Hold(PadButton::RightShoulder);
            he.Push({0, 1});
            he.Until(he.IsOver, 5);
            he.Push({});
            he.Hold(PadButton::RightShoulder, false);
        }},
    {"attic", "trap",
        [](Tenant& he) {
            he.Go(Kitchen, he.Key(1));
            he.Key(1)->GetBelow<Rigidbody>()->Rotation(Quat::AngleAxis(180, Vec3::Right));
            he.Wait(1);
            // The trap was turned upside down and given a second to settle, so its place is read
            // now and not before. The other thing comes in without Go, which would lay him down
            // anew.
            const Vec3 trap = he.Where(he.Key(1));
            he.Key(0)->MoveToRoom(RoomStorage::Instance()->CurrentRoom());
            he.Move(he.Key(0), trap + Vec3::Up * 0.5f);
        }},
    {"attic", "up",
        [](Tenant& he) {
            he.Go(Attic, he.Key());
            he.Wait(2);
            he.Grab(he.Key(), 30);
            he.Crawl(he.At(he.Fixture("tank")), he.IsDone, 30);
        }},
    {"attic", "neighbours",
        [](Tenant& he) {
            he.Go(Lounge);
            he.Crawl(he.At(he.Fixture("phone")), he.Child(0), 30);
            he.Until(he.IsDone, 4);
        }},
    {"attic", "seance",
        [](Tenant& he) {
            he.Go(Kitchen, he.Key());
            he.Grab(he.Key(), 30);
            he.Flail(he.IsDone);
        }},
    {"attic", "light",
        [](Tenant& he) {
            he.Go(Bedroom, he.Key());
            he.Move(he.Key(), {-2.5f, 0.4f, 0.9f});
            he.Lie({-1.2f, 0, 0.6f}, Vec3::Left);
            he.Crawl(he.At(he.Key()), he.Child(1), 20);
            he.Until(he.IsDone, 10);
        }},
    {"attic", "snack",
        [](Tenant& he) {
            he.Go(Kitchen);
            he.Eat(he.Key());
            he.Dream(he.Child(1));
            he.Until(he.IsDone, 10);
        }},
    {"attic", "covers", [](Tenant& he) { he.HideInTheCorner(he.Key()); }},
    {"attic", "bump",
        [](Tenant& he) {
            he.Crawl(he.At(he.Key()), he.Held(0), 20);
            he.Lie({2.5f, 0, -1.5f});
            if (!he.IsOver())
                he.Keep(he.Key(), {-3.3f, 0.8f, 0.5f}, he.IsOver);
        }},
    {"attic", "hush",
        [](Tenant& he) {
            he.Go(Kitchen);
            he.Lie({-2, 4, 1}, Vec3::Left, Vec3::Down);
            // Hanging in the wrong room must not count. As part of the deed, this is checked again
            // on each try.
            EXPECT_FALSE(he.Until(he.IsDone, 4)) << "the bed is not in here";
            he.Go(Bedroom);
            he.Lie({-2, 4, 1}, Vec3::Left, Vec3::Down);
            he.Until(he.IsDone, 10);
        }},
    {"attic", "good",
        [](Tenant& he) {
            he.Go(Attic);
            he.Crawl(he.At(he.Fixture("tank")), he.Child(0), 30);
            he.Until(he.Held(0), 3);
            he.Lie({1, 3, -1.5f}, Vec3::Left, Vec3::Down);
            he.Doze(he.IsDone);
        }},
    {"attic", "bad", [](Tenant& he) { he.Go(Kitchen); }},
};

class Card : public testing::TestWithParam<Way>
{
};

}

// Runs once for each entry of the table, with a new game each time.
TEST_P(Card, IsWonByDoingItAndNotBefore)
{
    const Way& way = GetParam();
    // Made before the tenant, so that warnings from the loading of the story and the house are
    // counted as well.
    const LogRecorder log(LogRecorder::Loud);
    Tenant he(way.story);
    ASSERT_TRUE(he.BeginAnyway(way.card));
    EXPECT_FALSE(he.Until(he.IsDone, 2)) << "he has done nothing yet";

    // Collected before the deed, because the missions may no longer be in the scene once it is
    // won.
    std::string texts;
    for (Mission* child : he.Task().Missions())
        texts += child->Description() + "\n";
    // The first look has no patience, so the deed starts at once. Before each later try, the last
    // one gets 4 seconds to take effect.
    for (int tries = 0; tries < 6 && !he.Until(he.IsOver, tries ? 4 : 0); ++tries)
        way.deed(he);
    if (!he.Until(he.IsOver, 4))
        for (Mission* child : he.Task().Missions())
            ADD_FAILURE() << child->Description() << ": " << child->Progress() << ", he at "
                          << ToText(he.Head());
    texts += he.SkipDreaming();
    // Ending cards lead to the ending and the others back to decorating, so either will do.
    ASSERT_TRUE(he.TapUntil(
        PadButton::South, [&] { return he.In(Tenant::Phase::Deco)() || he.In(Tenant::Phase::Ending)(); },
        60));

    texts += he.Tale().PlayRecordStorage().LastRecord()->MissionStory();
    // These are what a text shows when a placeholder in it was not filled in.
    for (const char* blank : {"{", "___", "???"})
        EXPECT_EQ(texts.find(blank), texts.npos) << texts;
    EXPECT_EQ(log.Count(LogKind::Warning) + log.Count(LogKind::Error), 0);
}

INSTANTIATE_TEST_SUITE_P(Decks, Card, testing::ValuesIn(ways), testing::PrintToStringParamName());

TEST(Decks, EveryCardCanBePlayedInEveryHouse)
{
    for (const char* story : {"aunt", "attic"})
        for (int preset = 0; preset < 3; ++preset) {
            Tenant he(story, preset);
            for (StoryMissionDesign* card : he.Tale().MissionDesignStorage()->AllStoryMissionDesigns())
                EXPECT_TRUE(card->Playable()) << story << " " << card->Name() << " in house " << preset;
        }
}

TEST(Decks, GiveTheNumbersThatTheStoriesAreBalancedFor)
{
    // Goals and energies are one entry shorter than the cards, since the last card is the ending
    // and nothing is recorded after it: 8 cards go with 7 numbers.
    const struct
    {
        const char* story;
        int preset;
        std::vector<std::string> cards;
        std::vector<int> goals, energies;
    } runs[] = {
        {"aunt", 0, {"tidy", "biscuits", "dust", "dog", "change", "tea", "picture", "good"},
            {4, 4, 11, 11, 11, 17, 19}, {0, 2, 0, -1, 1, -1, -2}},
        {"aunt", 2, {"dust", "tea", "dog", "tidy", "picture", "talk", "biscuits", "bad"},
            {6, 10, 10, 11, 12, 12, 12}, {-1, -2, -2, -2, -2, -2, 0}},
        {"attic", 1, {"arm", "snack", "trap", "bump", "light", "neighbours", "covers", "hush", "up", "good"},
            {4, 4, 9, 9, 9, 15, 15, 15, 21}, {0, 2, 1, 0, 1, -1, 1, 1, -1}},
        {"attic", 2, {"neighbours", "arm", "bump", "up", "trap", "seance", "hush", "light", "snack", "bad"},
            {6, 8, 8, 11, 12, 12, 12, 12, 12}, {-1, -2, -2, -2, -2, -2, -1, 1, 1}},
    };
    for (const auto& run : runs) {
        // One tenant plays the whole run, so the points carry over from card to card and the order
        // of the cards matters.
        Tenant he(run.story, run.preset);
        std::vector<int> goals, energies;
        for (const std::string& card : run.cards) {
            SCOPED_TRACE(run.story + (" " + card));
            const bool isEnding = card == run.cards.back();
            he.SkipShopping();
            ASSERT_TRUE(he.Begin(card));
            ASSERT_TRUE(he.Win(
                [&] {
                    for (Mission* child : he.Task().Missions())
                        child->ForceComplete();
                    he.SkipDreaming();
                },
                isEnding ? Tenant::Phase::Ending : Tenant::Phase::Deco));
            if (!isEnding) {
                // Read once he is back at decorating, when the mission has been settled. In the
                // first run, "tidy" leaves a goal of 4 and energy 0, and "biscuits" then leaves 4
                // and 2.
                goals.push_back(he.Points().Goal());
                energies.push_back(he.Points().Energy());
            }
        }
        EXPECT_EQ(goals, run.goals);
        EXPECT_EQ(energies, run.energies);
    }
}
