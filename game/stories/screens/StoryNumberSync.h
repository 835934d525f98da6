/*
 * Declares a component that offers one value of a story as a float, together with the range it
 * lies in. The type chosen in numberType decides both, so value and range always belong together.
 */
#pragma once
#include "framework/values/NumberSync.h"
#include "game/stories/screens/StoryAgent.h"

namespace game {

/// One number or flag of a story, for bars, texts and switches.
class StoryNumberSync : public AgentOfStory<AgentNumberSyncBase<Story>>
{
public:
    // A new entry also needs a case in SyncValue and its name in DESCRIBE_ENUM; without one in
    // MaxValueAsFloat its maximum is 1.
    enum class NumberType
    {
        TimePoints = 0,
        HasPlayedEnding = 1,
        NeedToPlayEnding = 2,
        IsNewGame = 3,
        TimeProgress = 4,
        EnergyPoints = 5,
        GoalPoints = 6,
        IsCompleted = 7,
        MaxEnergyPenalty = 8,
        IsUnlocked = 9,
        ClockProgress = 10,
        ReadyToEnd = 11,
        LooksUnlocked = 12,
        LooksCompleted = 13,
        AutoQuitAfterEnding = 14,
        HasPlayedManualDeco = 15,
        EndingIsUntold = 16
    };

    NumberType numberType = NumberType::TimePoints;

    using NumberBehaviourSyncBase::MaxValueAsFloat, NumberBehaviourSyncBase::MinValueAsFloat;
    // Without the using line above, these two would hide the base's other overloads of the same
    // names.
    float MinValueAsFloat() const override;
    float MaxValueAsFloat() const override;

protected:
    float SyncValue() const override;

    DESCRIBE(StoryNumberSync, AgentOfStory, (numberType))
};
DESCRIBE_ENUM(StoryNumberSync::NumberType, TimePoints, HasPlayedEnding, NeedToPlayEnding, IsNewGame,
    TimeProgress, EnergyPoints, GoalPoints, IsCompleted, MaxEnergyPenalty, IsUnlocked, ClockProgress,
    ReadyToEnd, LooksUnlocked, LooksCompleted, AutoQuitAfterEnding, HasPlayedManualDeco, EndingIsUntold)

}
