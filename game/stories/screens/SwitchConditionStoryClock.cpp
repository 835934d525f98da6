/*
 * Compares the current hour of the played story with a span of hours and reports a change from
 * OnFrame() only when the answer differs from the one kept from the last check.
 */
#include "framework/wiring/switches/SwitchCondition.h"
#include "game/flow/GameSceneController.h"
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"

namespace game {

/// Met while the clock of the story that is played stands between two hours, also past midnight.
class SwitchConditionStoryClock : public SwitchCondition
{
public:
    float fromHour = 20, toHour = 6;

    bool HasMetCondition() const override
    {
        Story* story = GameSceneController::Instance() ? TempGameData::CurrentStory() : nullptr;
        if (!story)
            return false;
        const float hour = story->Clock().CurrentHour();
        const bool isPastFrom = hour >= fromHour, isBeforeTo = hour < toHour;
        // A span past midnight needs only one side: with 20 to 6, hour 23 passes the first test,
        // hour 3 the second and hour 12 neither. Equal bounds are never met.
        return fromHour <= toHour ? isPastFrom && isBeforeTo : isPastFrom || isBeforeTo;
    }

    void OnFrame() override
    {
        if (const bool isMet = HasMetCondition(); std::exchange(wasMet, isMet) != isMet)
            OnConditionChanged();
    }

private:
    bool wasMet = false;

    DESCRIBE(SwitchConditionStoryClock, SwitchCondition, (fromHour, toHour))
};

}
