/*
 * Gives a number display the energy that would be lost above the maximum if the given card, or
 * else the active card of the hand, were played now.
 */
#include "framework/values/NumberSync.h"
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"
#include "game/stories/cards/MissionElement.h"
#include "game/stories/cards/MissionWishList.h"
#include "game/stories/designs/StoryMissionDesign.h"

namespace game {

/// How much of the energy that a card promises is more than he can hold when it is done.
class CardWastedEnergyNumberSync : public NumberBehaviourSyncBase
{
public:
    Ref<MissionElement> ofCard; ///< None: the one looked at.

    float MaxValueAsFloat() const override { return 99; }

protected:
    float SyncValue() const override
    {
        const MissionWishList* hand = MissionWishList::Instance();
        const MissionElement* card = ofCard ? ofCard.Get() : hand ? hand->ActiveMissionElement() : nullptr;
        const StoryMissionDesign* design = card ? card->StoryMissionDesign() : nullptr;
        // A card that gives no energy, or takes some, wastes nothing.
        if (!design || design->energyPoints <= 0)
            return 0;
        Story& story = *TempGameData::CurrentStory();
        // The maximum is that of the moment when the card is done, so its difficulty is added to
        // the time first. With energy 8, a card of 5 and a maximum of 10, the result is 3; with
        // energy 3 the sum stays below and the result is 0.
        const int ceiling = StoryGlobalSettings::Instance()->GetMaxEnergyPoints(
            story.Clock().TimePointsToProgress(story.Points().Time() + design->difficulty));
        return static_cast<float>(std::max(story.Points().Energy() + design->energyPoints - ceiling, 0));
    }

    DESCRIBE(CardWastedEnergyNumberSync, NumberBehaviourSyncBase, (ofCard))
};

}
