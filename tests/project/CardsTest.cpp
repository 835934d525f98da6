/*
 * Reads the story cards from the content and reports those that can't be played, that puzzle a
 * newcomer or that no deck deals. AllCards collects them by path, and FaultsOf and RiddlesOf turn
 * one card into a list of sentences, which the tests compare with an empty list so that a failure
 * prints them. Both lists look up a prop through FixedThing. Each test first makes a game with the
 * shared resources, before it asks for assets.
 */
#include "game/missions/objectives/GameEntityObjectiveDesign.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/Story.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "tests/support/TestGame.h"
#include <gtest/gtest.h>

using namespace game;

namespace {

/// By their paths.
std::map<std::string, StoryMissionDesign*> AllCards()
{
    std::map<std::string, StoryMissionDesign*> cards;
    for (const std::string& path : Assets::Paths())
        if (path.find("/cards/") != path.npos && path.starts_with("stories/"))
            if (EngineObject* card = Assets::Find(path, TypeOf<StoryMissionDesign>()))
                cards[path] = card->As<StoryMissionDesign>();
    return cards;
}

/// The one thing that is always meant, such as his head or a fixture.
Merchandise* FixedThing(StoryMissionDesign& card, int child, int objective)
{
    // Null means that no single thing is certain: the objective has no override, its source isn't
    // found, or it allows several things or none. A source is followed for one step only, which
    // suffices because FaultsOf forbids a source that points at another.
    const auto& designs = card.designsGroups[child].overrideObjectiveDesigns;
    auto design = objective < std::ssize(designs) ? designs[objective] : nullptr;
    if (design && design->IsSourceMissionDesign())
        design = design->FindSourceMissionObjectiveDesignIn(&card, child);
    const bool isOne = design && design->merchChoices.merchandises.size() == 1;
    return isOne ? design->merchChoices.merchandises.front().Get() : nullptr;
}

/// Nobody is cast for a hashtag that is no role, and a house may have nothing with it.
bool MayBeAboutTheHook(const GameEntityObjectiveDesign& objective)
{
    // The first level must be a hashtag that is no role, and the last level, the final resort,
    // must admit the hook or the peg. The check for empty comes first, because front() and back()
    // need at least one level.
    const auto& levels = objective.DesignsByPriority();
    return !levels.empty() &&
        levels.front().designType == GameEntityObjectiveSingleDesign::DesignType::Hashtag &&
        !objective.SoleRequiredStoryHashtag() &&
        std::ranges::any_of(
            levels.back().merchDesign.merchRequirement.Merchandises(), [](Merchandise* thing) {
                return thing->Name() == "fixture_hook" || thing->Name() == "fixture_peg";
            });
}

/// What would make the card unplayable, which empties the hand for good, or leave a blank in its texts.
std::vector<std::string> FaultsOf(StoryMissionDesign& card)
{
    std::vector<std::string> faults;
    std::set<std::string> named;
    for (int i = 0; i < std::ssize(card.designsGroups); ++i) {
        const auto& group = card.designsGroups[i];
        if (!group.TemplateDesign())
            faults.push_back("a child has no design");
        else if (group.overrideObjectiveDesigns.empty() &&
            !group.TemplateDesign()->ObjectiveDesigns().empty() && !named.insert("nothing").second)
            faults.push_back("two children are about his whole body, or lack their objectives");
        if (group.TemplateDesign() && group.TemplateDesign()->Name() == "wave")
            if (const Merchandise* thing = FixedThing(card, i, 0); !thing || thing->Name() != "hand_right")
                faults.push_back("only player/parts/hand_right can wave, not a prop");
        for (const auto& objective : group.overrideObjectiveDesigns) {
            if (objective->IsSourceMissionDesign()) {
                const auto source = objective->FindSourceMissionObjectiveDesignIn(&card, i);
                if (!source)
                    faults.push_back(Strings::Format("nothing is where a source of line {0} points", i + 1));
                else if (source->IsSourceMissionDesign())
                    faults.push_back(Strings::Format(
                        "a source of line {0} points at another: let it point where that one does", i + 1));
            } else if (MayBeAboutTheHook(*objective)) {
                faults.push_back(Strings::Format("line {0} may be about the hook, which he can't carry: let "
                                                 "a fixture that he can use be its last resort",
                    i + 1));
            } else if (const auto& things = objective->merchChoices.merchandises; things.size() == 1) {
                if (!named.insert(things.front()->Name()).second)
                    faults.push_back(things.front()->Name() + " is named again, but not by a source");
            }
        }
    }
    // Fewer objectives than indexes means that at least one index found nothing to point at.
    if (card.StaticKeyObjectiveDesigns().size() < card.keyMissionObjectiveIndexes.size())
        faults.push_back("a key index names no objective");
    if (card.tail.tailObjectiveDesigns.size() > 1)
        faults.push_back("its tail could never be finished once one of its props is binned");
    return faults;
}

/// What would leave a stranger wondering what to do, or where.
std::vector<std::string> RiddlesOf(StoryMissionDesign& card, bool hasBedroomOnly)
{
    static const std::map<std::string, std::string> roomsOfFixtures{{"fixture_bed", "bedroom"},
        {"fixture_chandelier", "lounge"}, {"fixture_frame", "lounge"}, {"fixture_phone", "lounge"},
        {"fixture_sink", "kitchen"}, {"fixture_marrow", "kitchen"}, {"fixture_tank", "attic"}};
    std::vector<std::string> riddles;
    std::string lines;
    std::set<std::string> rooms;
    for (int child = 0; child < std::ssize(card.designsGroups); ++child) {
        const auto& group = card.designsGroups[child];
        const std::string line = group.Design()->DescriptionFormat().ToString();
        lines += line + "\n";
        if (group.TemplateDesign()->Name() == "swat" && line.find('{') != line.npos)
            riddles.push_back("loses its noun with what he eats: " + line);
        for (int i = 0; i < std::ssize(group.overrideObjectiveDesigns); ++i) {
            const Merchandise* thing = FixedThing(card, child, i);
            if (!thing)
                continue;
            if (const auto room = roomsOfFixtures.find(thing->Name()); room != roomsOfFixtures.end())
                rooms.insert(room->second);
            // Doubled braces stand for plain ones, so for i = 0 the pattern is "{0}", the place
            // where the name of objective 0 goes. The thing is a part of him if the asset of that
            // name among the parts is the very same object.
            if (Assets::Find("player/parts/" + thing->Name(), TypeOf<Merchandise>()) == thing &&
                line.find(Strings::Format("{{{0}}}", i)) != line.npos)
                riddles.push_back("speaks of a part of him as of a thing: " + line);
        }
    }
    // The rooms come from a set, so two fixtures in the lounge give one complaint. The search is
    // for the bare word anywhere in the lines of the card, in any child.
    for (const std::string& room : rooms)
        if (hasBedroomOnly && room != "bedroom")
            riddles.push_back("its story has only the bedroom, no " + room);
        else if (!hasBedroomOnly && lines.find(room) == lines.npos)
            riddles.push_back("no line names the " + room);
    return riddles;
}

}

TEST(Cards, TellAStrangerWhatToDoAndWhere)
{
    TestGame game("- {template: flow/resources}");
    for (const auto& [path, card] : AllCards())
        EXPECT_EQ(RiddlesOf(*card, path.starts_with("stories/morning/")), std::vector<std::string>()) << path;
}

TEST(Cards, NoneFallsIntoAKnownTrap)
{
    TestGame game("- {template: flow/resources}");
    const auto cards = AllCards();
    // With no cards found the loop would check nothing and the test would pass, so an empty
    // collection fails here.
    ASSERT_FALSE(cards.empty());
    for (const auto& [path, card] : cards) {
        EXPECT_EQ(FaultsOf(*card), std::vector<std::string>()) << path;
        // A new recorder for each card keeps one card's log from being blamed on the next. The
        // answer of the locker is of no interest: asking makes it go through its conditions, and a
        // message with "circle" is what fails.
        const LogRecorder log;
        card->locker.GetIsLockedInStory(Create<Story>("any"));
        EXPECT_FALSE(log.Contains("circle")) << path;
    }
}

TEST(Cards, EachIsDealtSomewhere)
{
    TestGame game("- {template: flow/resources}");
    // The decks are gathered from all paths first and the cards compared afterwards, by identity.
    // A card passes if any one deck holds it, whichever story that belongs to.
    std::set<const StoryMissionDesign*> dealt;
    for (const std::string& path : Assets::Paths())
        if (EngineObject* deck = Assets::Find(path, TypeOf<StoryMissionDesignStorage>()))
            for (const Ref<StoryMissionDesign>& card :
                deck->As<StoryMissionDesignStorage>()->AllStoryMissionDesigns())
                dealt.insert(card);
    for (const auto& [path, card] : AllCards())
        EXPECT_TRUE(dealt.contains(card))
            << path << " is in no deck: list it in the cards/all.yaml of its story";
}
