// Each medal is earned by what it says, and nothing else is earned by that: those for cards and for the shop.
#include "game/decoration/placer/PropPlacer.h"
#include "game/medals/MedalsUpdaterInGame.h"
#include "tests/pilots/MedalHunter.h"

using namespace game;

namespace {

// Starts, wins and gives up cards, furnishes the house, and after each step compares the whole
// list of earned medals with what it should be. As the list is compared as a whole, a medal earned
// by mistake fails a test just as a lacking one does. The card tests use the plain MedalHunter;
// this pilot adds buying, pointing and the move tool for tests in the shop, all through the one
// PropPlacer. A new pilot starts with no medals, and where one is kept for several rounds, the
// medals are cleared or the counts run on.
class Collector : public MedalHunter
{
public:
    using MedalHunter::MedalHunter;

    static PropPlacer& Placer() { return *PropPlacer::Instance(); }

    bool Buy(std::string_view prop, Vec3 place)
    {
        // The merchandise has to be set before pointing, and the short wait lets the placer take
        // it up.
        Placer().Target().Merchandise(PropGame::MerchandiseOf(prop));
        Wait(0.2f);
        PointAt(place);
        // Tapping goes on until the placer has stopped working, which is the sign that the thing
        // is down. False means that it never was.
        return TapUntil(
            PadButton::South, [] { return !Placer().IsWorking(); }, 3);
    }
    void PointAt(Vec3 place)
    {
        // The placer works in screen coordinates, so the place goes through the main camera. It
        // must therefore be in view.
        Placer().MoveToScreenPosition(Camera::Main()->WorldToScreen(place).XY());
        Wait(0.5f);
    }
    void TakeTheMoveTool()
    {
        Tap(PadButton::Down);
        Tap(PadButton::Down);
    }
};

}

TEST(MedalsForCards, EachGoodEndingHasItsOwnWhereverAndHoweverHeIs)
{
    // The last row is the control: a bad ending, won in the same way, earns nothing.
    const std::tuple<const char*, const char*, const char*> endings[] = {
        {"Morning", "good", "technically_up!"}, {"Aunt", "good", "favourite_nephew!"},
        {"Marrow", "good", "best_in_show!"}, {"Attic", "good", "sound_sleeper!"}, {"Morning", "bad", ""}};
    for (const auto& [story, card, earned] : endings) {
        SCOPED_TRACE(story);
        MedalHunter he(story);
        // High energy and the last room of the house show that neither matters to an ending.
        he.Points().Energy(3);
        he.GoTo(static_cast<int>(HouseGame::Rooms().Rooms().size()) - 1);
        ASSERT_TRUE(he.Wins(card));
        EXPECT_EQ(he.Earned(), earned);
    }
}

TEST(MedalsForCards, ACardThatIsGivenUpEarnsNothing)
{
    MedalHunter he("Morning");
    ASSERT_TRUE(he.Start("good") && he.GiveUp());
    // This is the energy at which a won chore would earn running_on_crumbs, so only the giving up
    // keeps it away.
    he.Points().Energy(-2);
    ASSERT_TRUE(he.Start("alarm") && he.GiveUp());
    EXPECT_EQ(he.Earned(), "");
}

TEST(MedalsForCards, CrumbsAreForAChoreAtTheLowestEnergy)
{
    MedalHunter he("Morning");
    // Set again before each card, because winning one changes the energy.
    he.Points().Energy(-1);
    ASSERT_TRUE(he.Wins("alarm"));
    he.Points().Energy(-2);
    ASSERT_TRUE(he.Wins("eyes"));
    // Won at -2 and still no crumbs, since this card counts as a rest; dress, the chore at the
    // same energy, earns them.
    EXPECT_EQ(he.Earned(), "a_full_day:1");
    he.Points().Energy(-2);
    ASSERT_TRUE(he.Wins("dress"));
    EXPECT_EQ(he.Earned(), "running_on_crumbs! a_full_day:1 versatile:1");
}

TEST(MedalsForCards, AFullDayIsThreeRestsWithNoEventAmongThem)
{
    MedalHunter he("Attic");
    // The event gives energy too.
    ASSERT_TRUE(he.Wins("snack") && he.Wins("covers") && he.Wins("hush") && he.Wins("snack"));
    // Two rests, then hush, the event, then one more rest: 2 stands as the best run. Without the
    // break it would be three in a row and the medal would be complete.
    EXPECT_EQ(he.Earned(), "a_full_day:2");
    // Together with the last snack these make three rests in a row.
    ASSERT_TRUE(he.Wins("covers") && he.Wins("snack"));
    EXPECT_EQ(he.Earned(), "a_full_day!");
}

TEST(MedalsForCards, VersatileCountsTheDifferentRolesOfOneProp)
{
    MedalHunter he("Aunt");
    // With only two props in the house, the cards have to cast these and the roles gather on them.
    he.EmptyTheHouse();
    HouseGame::Prop("teddy", {0, 0, -1});
    HouseGame::Prop("apple", {1, 0, -1});
    // Only the first entry names std::pair, and the others take its type. The second talk adds
    // nothing, as a role counts once, and the third different role of one prop completes the
    // medal.
    for (const auto& [card, earned] : {std::pair("talk", "versatile:1"), {"talk", "versatile:1"},
             {"picture", "versatile:1"}, {"tidy", "versatile:2"}, {"dust", "versatile!"}})
    {
        // Starting is enough: roles count when the card is cast, not when it is won.
        ASSERT_TRUE(he.Start(card) && he.GiveUp()) << card;
        EXPECT_EQ(he.Earned(), earned) << card;
    }
}

TEST(MedalsForTheHouse, OnlyMovingDayIsAllHisOwnWork)
{
    {
        MedalHunter he("Aunt", MedalHunter::MovingDay);
        EXPECT_EQ(he.Earned(), "") << "not before he is done";
        // Spends the last of the prop points without pressing Done.
        he.Points().Prop(0);
        he.Wait(1);
        // It is known also after a crash between the last thing and Done.
        SaveFileStorage::Active().Load();
        // Save file and scene are both loaded again, so the medal can only come from what was
        // saved.
        Scenes::Load("Aunt");
        he.Wait(4);
        ASSERT_TRUE(he.LeaveTheShop());
        EXPECT_EQ(he.Earned(), "all_his_own_work!");
    }
    for (const char* story : {"Morning", "Aunt"}) {
        // Dream coins can give him something to spend before any time has passed.
        MedalHunter he(story);
        // The points are given in the middle of a card and the card is then given up, so he comes
        // into the shop with something to spend in a house that was furnished already.
        ASSERT_TRUE(he.Start("bad"));
        he.Points().Prop(1);
        ASSERT_TRUE(he.GiveUp());
        he.Wait(1);
        ASSERT_TRUE(he.LeaveTheShop());
        EXPECT_EQ(he.Earned(), "") << story;
    }
}

TEST(MedalsForTheHouse, ThingsAreCountedInAllFourRoomsWhenOneIsPutDown)
{
    struct Collection
    {
        std::vector<const char*> props;
        int count;
        std::string medal;
    };
    Collector he("Aunt", MedalHunter::MovingDay);
    for (const auto& [props, count, medal] :
        std::initializer_list<Collection>{{{"duck", "block_red", "ball", "teddy"}, 12, "toy_shop"},
            {{"globe", "gnome", "clock"}, 6, "good_taste"},
            {{"mug", "bottle", "apple", "plate", "ladle"}, 12, "well_stocked"},
            {{"sun", "lamp", "television"}, 6, "visible_from_space"}})
    {
        he.EmptyTheHouse();
        // Each collection starts from nothing, so that only its own medal shows up.
        ForEachMedal(he.Medals(), &Medal::Clear);
        // Ends in room 0, where the buying is done.
        for (int room = 3; room >= 0; --room) {
            he.GoTo(room);
            // Shares out count - 2 things among four rooms. For a count of 12, room 3 gets numbers
            // 0, 4 and 8, room 2 gets 1, 5 and 9, room 1 gets 2 and 6, and room 0 gets 3 and 7:
            // ten in all.
            for (int i = 3 - room; i < count - 2; i += 4)
                HouseGame::Prop(props[i % props.size()], {static_cast<float>(i) * 0.25f, 0, 1});
        }
        he.Wait(1);
        // The sock belongs to none of the collections. Ten things and the first real purchase make
        // 11 of 12, so a counted sock would show as a finished medal.
        ASSERT_TRUE(he.Buy("sock", {-1, 0, -1}) && he.Buy(props[0], {0, 0, -1})) << medal;
        EXPECT_EQ(he.Earned(), medal + ":" + ToText(count - 1));
        ASSERT_TRUE(he.Buy(props[0], {1.5f, 0, -1})) << medal;
        EXPECT_EQ(he.Earned(), medal + "!");
    }
}

TEST(MedalsForTheHouse, PokingCountsEachKindOfThingThatAnswers)
{
    Collector he("Aunt", MedalHunter::MovingDay);
    he.TakeTheMoveTool();
    int poked = 0;
    // The flag says whether this poke should add a point. The second duck doesn't, being of a kind
    // already poked, nor does the sock, which doesn't answer. Eight flags are true, so the alarm
    // completes the medal.
    for (const auto& [name, counts] :
        {std::pair("duck", true), {"duck", false}, {"sock", false}, {"lamp", true}, {"radio", true},
            {"television", true}, {"trumpet", true}, {"teddy", true}, {"dog", true}, {"alarm", true}})
    {
        he.EmptyTheHouse();
        GameEntity* prop = HouseGame::Prop(name, {0, 0, 0});
        // Aims again each time at where the thing is now.
        for (int look = 0; look < 4; ++look) // Some topple, and some walk off.
            he.PointAt(he.At(prop)());
        he.Tap(PadButton::West);
        poked += counts;
        EXPECT_EQ(he.Earned(), "what_does_this_do" + (poked < 8 ? ":" + ToText(poked) : "!")) << name;
    }
}

TEST(MedalsForTheHouse, SteadyNowTakesFourOnTopOfWhatIsMoved)
{
    Collector he("Aunt", MedalHunter::MovingDay);
    he.EmptyTheHouse();
    he.TakeTheMoveTool();
    HouseGame::Prop("table", {0, 0, 0});
    // Adds slippers to those already on the table, so the second call has the three from the first
    // and one more, which makes four.
    const auto moveWith = [&](std::initializer_list<float> places) {
        for (const float x : places)
            HouseGame::Prop("slipper", {x, 0.95f, 0.2f});
        he.Wait(1.5f);
        // A spot on the table in front of the slippers, so that the table is picked and not one of
        // them.
        he.PointAt({0.7f, 0.93f, -0.3f});
        he.Tap(PadButton::South);
        he.Tap(PadButton::East);
        return he.Earned();
    };
    EXPECT_EQ(moveWith({-0.8f, -0.4f, 0}), "steady_now:3");
    EXPECT_EQ(moveWith({0.4f}), "steady_now!");
}

TEST(MedalRules, FiltersThatNoMedalOfOursUsesWorkToo)
{
    Collector he("Aunt");
    // They add to medals that nothing else here earns.
    Scenes::Load(he.Write("rules", R"(
- name: Other rules
  components:
  - MedalsUpdaterInGame:
      missionWinResultShownMessage: medals/messages/win_result_shown
      completeMissionMedalUpdaters:
      - {medals: [medals/all/sticky_fingers]}
      - {medals: [medals/all/nothing_personal], energyChangeUsage: AsPoints, checkStartRoom: false, checkEndRoom: false}
      - {medals: [medals/all/removals], playTimeRange: {min: 500, max: 600}}
      missionPropChoiceMedalUpdaters:
      - {medals: [medals/all/money_for_nothing], choiceIsStandardCandidate: "True"}
      - {medals: [medals/all/what_does_this_do], updateMedalTiming: MissionWin}
      - {medals: [medals/all/one_trip], moreFreedomEnabled: "True"}
      messageCountMedalUpdaters:
      - {medals: [medals/all/restless], messageAsset: medals/messages/room_in, activeDirectorStates: [Deco]}
      propPlacedCountMedalUpdaters:
      - {medals: [medals/all/steady_now], validMerchGroupId: Drink, invalidMerchGroupId: Cup})"),
        LoadMode::Additive);
    // Reads one medal by name, since by now several rules add points at the same time.
    const auto points = [&](const char* medal) { return he.Named(medal).ProgressPoints(); };
    he.Wait(0.5f);
    ASSERT_TRUE(he.Start("tea") && he.GiveUp());
    EXPECT_EQ(he.Earned(), "versatile:1 money_for_nothing:1")
        << "one point for a card, though it has two roles";

    // Set so that there is room for the cards to give energy.
    he.Points().Energy(-1);
    ASSERT_TRUE(he.Wins("biscuits"));
    he.GoTo(0);
    ASSERT_TRUE(he.Wins("talk"));
    EXPECT_EQ(points("nothing_personal"), 2) << "the most energy that a card has given";
    // Only counts on a win, so the tea that was given up has added nothing.
    EXPECT_EQ(points("what_does_this_do"), 1);
    EXPECT_EQ(points("removals") + points("one_trip"), 0);

    // Remembered here, because the next checks are about what is added from now on.
    const int cards = points("sticky_fingers"), doors = points("restless");
    EXPECT_GT(cards, 0);
    he.GoTo(3);
    ASSERT_TRUE(he.Wins("low"));
    EXPECT_EQ(points("sticky_fingers"), cards) << "unless told otherwise, only the first two rooms count";
    he.GoTo(0);
    EXPECT_EQ(points("restless"), doors + 1) << "after a rest the cards come at once, without the shop";

    he.EmptyTheHouse();
    he.Wait(1);
    ASSERT_TRUE(he.Buy("teapot", {0, 0, -1}) && he.Buy("can", {1.5f, 0, -1}));
    // Two things are bought and one point comes of it: the pair of group filters lets just one of
    // them through.
    EXPECT_EQ(points("steady_now"), 1);
}
