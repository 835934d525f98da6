#include "game/missions/objectives/GameEntityObjectiveDesign.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/Story.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "tests/support/TestGame.h"
#include <gtest/gtest.h>

using namespace game;

namespace {

std::vector<StoryMissionDesign*> AllCards()
{
    std::vector<StoryMissionDesign*> cards;
    for (const std::string& path : Assets::Paths())
        if (path.find("/cards/") != path.npos && path.starts_with("stories/"))
            if (EngineObject* card = Assets::Find(path, TypeOf<StoryMissionDesign>()))
                cards.push_back(card->As<StoryMissionDesign>());
    return cards;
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
        for (const auto& objective : group.overrideObjectiveDesigns) {
            if (objective->IsSourceMissionDesign()) {
                const auto source = objective->FindSourceMissionObjectiveDesignIn(&card, i);
                if (!source || source->IsSourceMissionDesign())
                    faults.push_back("a source doesn't point straight at a first naming");
            } else if (const auto& things = objective->merchChoices.merchandises; things.size() == 1) {
                if (!named.insert(things.front()->Name()).second)
                    faults.push_back(things.front()->Name() + " is named again, but not by a source");
            }
        }
    }
    if (card.StaticKeyObjectiveDesigns().size() < card.keyMissionObjectiveIndexes.size())
        faults.push_back("a key index names no objective");
    if (card.tail.tailObjectiveDesigns.size() > 1)
        faults.push_back("its tail could never be finished once one of its props is binned");
    return faults;
}

}

TEST(Cards, NoneFallsIntoAKnownTrap)
{
    TestGame game("- {template: flow/resources}");
    const std::vector<StoryMissionDesign*> cards = AllCards();
    ASSERT_FALSE(cards.empty());
    for (StoryMissionDesign* card : cards) {
        EXPECT_EQ(FaultsOf(*card), std::vector<std::string>()) << card->Name();
        const LogRecorder log;
        card->locker.GetIsLockedInStory(Create<Story>("any"));
        EXPECT_FALSE(log.Contains("circle")) << card->Name();
    }
}
