/*
 * Splits the cards of one deal into two piles, by whether they give goal points, and hands them
 * out one at a time. Adding a card also updates the lowest play count and whether any card is
 * playable or unlocked, across both piles. Filtering depends on these totals, so all cards must be
 * added before Prepare, and Prepare must run before the first Pop.
 */
#include "game/stories/designs/StoryMissionDesignsChooser.h"
#include "game/flow/TempGameData.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"

namespace game {

bool StoryMissionDesignsChooser::PriorityDesign::ComesBefore(const PriorityDesign& other) const
{
    // False sorts before true, so the negations put playable and unlocked cards first. Then the
    // lower priority wins, then fewer plays, and the random id settles ties.
    const auto rank = [](const PriorityDesign& card) {
        return std::tuple(!card.isPlayable, !card.isUnlocked, card.priority, card.playTimes, card.randomGuid);
    };
    return rank(*this) < rank(other);
}

void StoryMissionDesignsChooser::AddDesign(StoryMissionDesign* storyDesign)
{
    if (!storyDesign)
        return;
    // The card that an author tries out is dealt first anyway, and must not change the others' turns.
    const bool isTested = storyDesign == StoryMissionDesignStorage::OfCurrentStory()->EditorTestDesign();
    const PriorityDesign card{.design = storyDesign,
        .priority = isTested ? 99 : 0,
        .randomGuid = Random::NewId(),
        .isPlayable = storyDesign->Playable(),
        .isUnlocked = storyDesign->locker.GetIsUnlockedInStory(TempGameData::CurrentStory()),
        .playTimes = storyDesign->PlayHistoryOfCurrentStory()->Count()};
    (storyDesign->baseGoalPoints >= 1 ? goalPriorityDesigns : notGoalPriorityDesigns).push_back(card);
    hasPlayableDesign |= card.isPlayable;
    hasUnlockedDesign |= card.isUnlocked;
    minMissionPlayTimes = std::min(minMissionPlayTimes, card.playTimes);
}

void StoryMissionDesignsChooser::Prepare()
{
    // Filters against the totals of both piles, then sorts, since Pop simply takes the front.
    for (std::vector<PriorityDesign>* cards : {&goalPriorityDesigns, &notGoalPriorityDesigns}) {
        std::erase_if(
            *cards, [this](const PriorityDesign& card) { return !IsPriorityDesignAvailable(card); });
        std::ranges::sort(*cards, &PriorityDesign::ComesBefore);
    }
}

bool StoryMissionDesignsChooser::IsPriorityDesignAvailable(const PriorityDesign& card) const
{
    const auto refuse = [&](std::string_view reason) {
        if (logInfo)
            Log::Info({}, reason, card.design, card.playTimes, minMissionPlayTimes);
        return false;
    };
    if (!card.design)
        return false;
    // Being unplayable or locked rules a card out only if some other card is better off; if none
    // is playable, this test lets them all stay.
    if (hasPlayableDesign && !card.isPlayable)
        return refuse("{0} not available for it's not playable.");
    if (hasUnlockedDesign && !card.isUnlocked)
        return refuse("{0} not available for it's locked.");
    // With a minimum of 1, a card played once stays and one played twice waits.
    if (excludeMissionsWithMorePlayTimes && card.playTimes > minMissionPlayTimes)
        return refuse("{0} not available for it has more play times ({1} v.s. {2}).");
    return true;
}

int StoryMissionDesignsChooser::AvailableDesignsCount() const
{
    return static_cast<int>(goalPriorityDesigns.size() + notGoalPriorityDesigns.size());
}

float StoryMissionDesignsChooser::GoalDeisignsPercentage() const
{
    // A share from 0 to 1: 3 goal cards among 12 give 0.25. The lower bound of 1 makes it 0 when
    // no cards are left. It changes with each card popped.
    return static_cast<float>(goalPriorityDesigns.size()) /
        static_cast<float>(std::max(AvailableDesignsCount(), 1));
}

StoryMissionDesign* StoryMissionDesignsChooser::Pop(std::vector<PriorityDesign>& designs)
{
    if (designs.empty())
        return nullptr;
    StoryMissionDesign* first = designs.front().design;
    designs.erase(designs.begin());
    return first;
}

}
