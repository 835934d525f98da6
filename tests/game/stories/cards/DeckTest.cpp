/*
 * Tests which cards the deck offers, and in which order, as energy, plays, locks, time and goal
 * change. The helpers write cards and decks as lines of YAML for a CardTable. A test then sets
 * points or wins cards and compares the names in Deal, or just their kinds where the order within
 * a kind doesn't matter. Wins are forced, so a card can also be played while the deck holds it
 * back.
 */
#include "tests/game/stories/cards/CardTable.h"
#include <gtest/gtest.h>

using namespace game;

namespace {

/// A line for a card that asks for nothing.
std::string CardLine(const std::string& name, const std::string& fields)
{
    // The two spaces put the card under `$assets`. Empty fields leave a comma before the closing
    // brace, which YAML allows.
    return "  " + name +
        ": {keyMissionObjectiveIndexes: [], designsGroups: [templateDesign: children/wait], " + fields +
        "}\n";
}

std::string DeckLine(const std::string& fields)
{
    return "  deck: {$type: StoryMissionDesignStorage, " + fields + "}\n";
}

/// C for a chore, R for anything else.
std::string Kinds(const std::string& deal)
{
    // There is one letter per card, so the length of the result also counts the cards.
    std::string kinds;
    for (const std::string& name : Strings::Split(deal, " "))
        kinds += name.starts_with("chore") ? "C" : "R";
    return kinds;
}

const std::string five = CardLine("chore1", "baseGoalPoints: 2") + CardLine("chore2", "baseGoalPoints: 2") +
    CardLine("chore3", "baseGoalPoints: 2") + CardLine("rest1", "energyPoints: 1") +
    CardLine("rest2", "energyPoints: 1") +
    DeckLine("missionDesigns: [cards/chore1, cards/chore2, cards/chore3, cards/rest1, cards/rest2]");

}

TEST(Deck, HisEnergyLeadsTheDealAndThenChoresAndRestsTakeTurns)
{
    CardTable table(five);
    // The distance of the energy from 0 says how many cards of one kind lead: chores above 0,
    // rests below. The kinds then alternate, starting with the other one, until one runs out. At 2
    // that is CC and then RCR; at -2 it is RR and only chores are left.
    for (const auto& [energy, kinds] :
        {std::pair{3, "CCCRR"}, {2, "CCRCR"}, {1, "CRCRC"}, {0, "CRCRC"}, {-1, "RCRCC"}, {-2, "RRCCC"}})
    {
        table.Tale().Points().Energy(energy);
        EXPECT_EQ(Kinds(table.Deal()), kinds) << "energy " << energy;
        // Energy is added to what a chore earns, so 2 becomes 5 at energy 3 and 0 at -2. A card
        // without goal points stays at 0 whatever the energy.
        EXPECT_EQ(table.Card("chore1")->FinalGoalPoints(), 2 + energy);
        EXPECT_EQ(table.Card("rest1")->FinalGoalPoints(), 0);
    }
}

TEST(Deck, NoCardComesBackUntilAllWerePlayedUnlessTheStoryIsOver)
{
    CardTable table(five);
    for (const char* name : {"chore1", "chore2", "rest1", "rest2"})
        table.Win(name);
    EXPECT_EQ(table.Deal(), "chore3");
    // After the ending, played cards come back at once, though the round isn't complete.
    table.Tale().HasPlayedEnding(true);
    EXPECT_EQ(Kinds(table.Deal()).size(), 5u);
    EXPECT_TRUE(table.Deal().starts_with("chore3")) << "the least played first";

    table.Tale().HasPlayedEnding(false);
    // The fifth win completes the round, so the next deal starts again with the whole deck.
    table.Win("chore3");
    EXPECT_EQ(Kinds(table.Deal()).size(), 5u);
}

TEST(Deck, ACardWaitsForAllOfItsLocksAndForTheirs)
{
    CardTable table(CardLine("first", "") + CardLine("second", "locker: {lockDesigns: [cards/first]}") +
        CardLine("third", "locker: {lockDesigns: [cards/second]}") +
        DeckLine("missionDesigns: [cards/third, cards/second, cards/first]"));
    // "second" is played while it is still locked. That alone doesn't free "third", because the
    // lock of "second" is itself still closed. Playing "first" opens both, and as the other two
    // have been played, "third" is left.
    table.Win("second");
    EXPECT_EQ(table.Deal(), "first");
    table.Win("first");
    EXPECT_EQ(table.Deal(), "third");
}

TEST(Deck, CardsThatLockEachOtherStayLocked)
{
    CardTable table(CardLine("hen", "locker: {lockDesigns: [cards/egg]}") +
        CardLine("egg", "locker: {lockDesigns: [cards/hen]}") + CardLine("free", "") +
        DeckLine("missionDesigns: [cards/hen, cards/egg, cards/free]"));
    const LogRecorder log;
    // Following the locks from hen to egg leads back to hen, so the search must notice that and
    // stop. Both cards stay out of the deal and the circle is logged.
    EXPECT_EQ(table.Deal(), "free");
    EXPECT_TRUE(log.Contains("circle"));
}

TEST(Deck, ADueEventOrEndingIsTheOnlyCardAndTheEndingCompletesTheStory)
{
    CardTable table(CardLine("chore", "") + CardLine("visit", "") + CardLine("good", "") +
        CardLine("bad", "") + DeckLine(R"(
      missionDesigns: [cards/chore], events: [{missionDesign: cards/visit, triggerTimePoints: 3}],
      endings: [{missionDesign: cards/good, targetGoalPoints: 7},
        {missionDesign: cards/bad, targetGoalPoints: 6, goalPointsCompareMethod: LessOrEqual}])"));
    StoryPoints& points = table.Tale().Points();
    // At hour 2 a goal of 9 is enough for the good ending, but time isn't up. The event is offered
    // at hour 3 and is gone by hour 6, though nobody played it. At hour 10 the goal decides: 7
    // gives the good ending, 6 the bad one.
    for (const auto& [time, goal, deal] :
        {std::tuple{2, 9, "chore"}, {3, 0, "visit"}, {6, 0, "chore"}, {10, 7, "good"}, {10, 6, "bad"}})
    {
        points.Time(time);
        points.Goal(goal);
        EXPECT_EQ(table.Deal(), deal) << time << " " << goal;
    }
    EXPECT_EQ(table.Card("visit")->TriggerType(), StoryMissionDesignTriggerType::Event);
    EXPECT_EQ(table.Card("bad")->TriggerType(), StoryMissionDesignTriggerType::Ending);

    // Complete without force leaves the child mission at half progress, so the card counts as
    // given up and the story goes on. The forced win below is what ends it.
    table.Start("bad").Complete();
    table.Wait(0.3f);
    EXPECT_FALSE(table.Tale().IsCompleted()) << "given up";
    table.Win("bad");
    EXPECT_TRUE(table.Tale().IsCompleted());
    EXPECT_EQ(table.Deal(), "chore");
    // By default only normal cards are dealt once the story is over. With this setting the event
    // and the ending that was played join them, but not the other ending.
    StoryGlobalSettings::Instance()->FreeModeCanPlaySpecialCards(true);
    EXPECT_EQ(table.Deal(), "chore visit bad");
}

TEST(Deck, AStoryWithoutAnEndingCardEndsWithTheNextWin)
{
    CardTable table(five);
    table.Tale().Points().Time(10);
    // This deck has no endings, so at the last hour an ordinary card takes the part of the ending.
    table.Win("rest1");
    EXPECT_TRUE(table.Controller().IsPlayingEndingStoryMission());
    EXPECT_TRUE(table.Tale().IsCompleted());
}
