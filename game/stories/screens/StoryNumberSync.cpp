/*
 * Turns facts about a story, its clock, its content, its endings and its timed events into single
 * floats for displays. In each class numberType picks the fact, SyncValue reads it and
 * MaxValueAsFloat gives the top of its scale, so both have to agree on what a type means. Flags
 * become 0 or 1 with a maximum of 1. Some classes read from their actor, while the clock goes
 * straight to the current story. Those for content and events also call ReadSource themselves when
 * their actor changes, and the one for events does so on story and director changes as well.
 */
#include "game/stories/screens/StoryNumberSync.h"
#include "game/flow/GameDirector.h"
#include "game/shop/MerchandiseShopAsset.h"
#include "game/stories/StoryEnding.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"

namespace game {

// Energy is the one value whose scale may start elsewhere than at 0.
float StoryNumberSync::MinValueAsFloat() const
{
    return numberType == NumberType::EnergyPoints ? Actor()->Points().MinEnergy() : 0;
}

float StoryNumberSync::MaxValueAsFloat() const
{
    switch (numberType) {
    case NumberType::TimePoints:
        return Actor()->Settings().MaxTimePoints();
    case NumberType::EnergyPoints:
        return Actor()->Points().MaxEnergy();
    case NumberType::GoalPoints:
        return Actor()->Settings().maxGoalPoints;
    case NumberType::MaxEnergyPenalty:
        // The penalty's scale is the whole span that the ceiling could fall through: with a
        // default maximum of 10 and a minimum of -5 it ends at 15.
        return StoryGlobalSettings::Instance()->defaultMaxEnergyPoints - Actor()->Points().MinEnergy();
    // Progress values and flags run from 0 to 1. A new type that counts higher needs a case of its
    // own above.
    default:
        return 1;
    }
}

// Boolean results convert to 0 or 1 on return. The switch has no default, which lets a compiler
// warn when a new type has no case here.
float StoryNumberSync::SyncValue() const
{
    Story& story = *Actor();
    switch (numberType) {
    case NumberType::TimePoints:
        return story.Points().Time();
    case NumberType::HasPlayedEnding:
        return story.HasPlayedEnding();
    case NumberType::NeedToPlayEnding:
        return story.NeedToPlayEnding();
    case NumberType::IsNewGame:
        return story.IsNewGame();
    case NumberType::TimeProgress:
        return story.Points().TimeProgress();
    case NumberType::EnergyPoints:
        return story.Points().Energy();
    case NumberType::GoalPoints:
        return story.Points().Goal();
    case NumberType::IsCompleted:
        return story.IsCompleted();
    case NumberType::MaxEnergyPenalty:
        return story.Points().MaxEnergyPenalty();
    case NumberType::IsUnlocked:
        return story.IsUnlocked();
    case NumberType::ClockProgress:
        return story.Clock().Progress();
    case NumberType::ReadyToEnd:
        return story.ReadyToEnd();
    case NumberType::LooksUnlocked:
        return story.LooksUnlocked();
    case NumberType::LooksCompleted:
        return story.LooksCompleted();
    case NumberType::AutoQuitAfterEnding:
        return story.Settings().autoQuitAfterEnding;
    case NumberType::HasPlayedManualDeco:
        return story.HasPlayedManualDeco();
    case NumberType::EndingIsUntold:
        return story.EndingIsUntold();
    }
    // Reached only when numberType holds a number outside the enum.
    return 0;
}

/// What the current story's clock shows.
class StoryClockNumberSync : public NumberBehaviourSyncBase
{
public:
    enum class NumberType
    {
        StartHourInClockProgress = 0,
        EndHourInClockProgress = 1,
        CurrentHourInClockProgress = 2,
        CurrentHourAsInt = 3,
        CurrentMinuteAsInt = 4,
        ElapsedHours = 10,
        HoursLeft = 11,
        Progress = 12
    };

    NumberType numberType = NumberType::StartHourInClockProgress;

    // Elapsed and remaining hours share the clock's full duration as their top, so after 3 of 12
    // hours a gauge of the first stands at a quarter.
    float MaxValueAsFloat() const override
    {
        if (numberType == NumberType::ElapsedHours || numberType == NumberType::HoursLeft)
            return TempGameData::CurrentStory()->Clock().DurationHours();
        // Everything else but whole hours and minutes is a fraction and ends at 1.
        return numberType == NumberType::CurrentHourAsInt  ? 24
            : numberType == NumberType::CurrentMinuteAsInt ? 60
                                                           : 1;
    }

protected:
    // Looks up the current story at each reading, so it needs no actor and follows when another
    // story becomes the current one.
    float SyncValue() const override
    {
        const StoryClock& clock = TempGameData::CurrentStory()->Clock();
        switch (numberType) {
        case NumberType::StartHourInClockProgress:
            return StoryClock::HourToClockPanelProgress(clock.StartHour());
        case NumberType::EndHourInClockProgress:
            return StoryClock::HourToClockPanelProgress(clock.EndHour());
        case NumberType::CurrentHourInClockProgress:
            return StoryClock::HourToClockPanelProgress(clock.CurrentHour());
        // The whole hour and the whole minute are both taken from the same CurrentHour, so two
        // texts side by side split one reading.
        case NumberType::CurrentHourAsInt:
            return StoryClock::WholeHour(clock.CurrentHour());
        case NumberType::CurrentMinuteAsInt:
            return StoryClock::WholeMinute(clock.CurrentHour());
        case NumberType::ElapsedHours:
            return clock.ElapsedHours();
        case NumberType::HoursLeft:
            return clock.HoursLeft();
        case NumberType::Progress:
            return clock.Progress();
        }
        return 0;
    }

    DESCRIBE(StoryClockNumberSync, NumberBehaviourSyncBase, (numberType))
};
DESCRIBE_ENUM(StoryClockNumberSync::NumberType, StartHourInClockProgress, EndHourInClockProgress,
    CurrentHourInClockProgress, CurrentHourAsInt, CurrentMinuteAsInt, ElapsedHours, HoursLeft, Progress)

/// Toolbox: How much there is to a story. It isn't read in every frame.
class StoryContentNumberSync : public AgentOfStory<AgentNumberSyncBase<Story>>
{
public:
    enum class NumberType
    {
        PropShopMerchCount = 0,
        NormalMissionsCount = 10,
        AllMissionsCount = 11
    };

    NumberType numberType = NumberType::PropShopMerchCount;

    // One fixed top for all three counts, whatever the story holds.
    float MaxValueAsFloat() const override { return 9999; }
    using Component::OnFrame;

protected:
    float SyncValue() const override
    {
        if (numberType == NumberType::PropShopMerchCount)
            return Actor()->PropShopMerchStorage()->Merchandises().size();
        // Only the mission counts get this far, so a story needs a design storage for them but not
        // for the count of merchandise.
        StoryMissionDesignStorage& deck = *Actor()->MissionDesignStorage();
        return (numberType == NumberType::NormalMissionsCount ? deck.missionDesigns
                                                              : deck.AllStoryMissionDesigns())
            .size();
    }
    // The base handles the change first; the reading after it then goes by the new story.
    void OnActorChanged(Ref<Story> previous) override
    {
        AgentOfStory::OnActorChanged(previous);
        ReadSource();
    }

    DESCRIBE(StoryContentNumberSync, AgentOfStory, (numberType))
};
DESCRIBE_ENUM(StoryContentNumberSync::NumberType, PropShopMerchCount, NormalMissionsCount, AllMissionsCount)

/// What an ending takes, and how near it is.
class StoryEndingNumberSync : public AgentNumberSyncBase<std::shared_ptr<StoryEnding>>
{
public:
    enum class NumberType
    {
        GoalPointsCompareMethod = 0,
        TargetGoalPoints = 1,
        UnlockProgressForCurrentStory = 2,
        UnlockProgressForSpecificStory = 3
    };

    NumberType numberType = NumberType::GoalPointsCompareMethod;
    // Used by UnlockProgressForSpecificStory alone.
    Ref<Story> specificStory;

    // The goal is measured against the current story's maximum, even when specificStory names
    // another one.
    float MaxValueAsFloat() const override
    {
        if (numberType == NumberType::TargetGoalPoints)
            return TempGameData::CurrentStory()->Settings().maxGoalPoints;
        // The compare method is shown as the number of its enumerator, on a scale up to 2.
        return numberType == NumberType::GoalPointsCompareMethod ? 2 : 1;
    }

protected:
    float SyncValue() const override
    {
        // Without an ending the reading is 0, which a display can't tell from a real 0, such as a
        // progress that hasn't begun.
        if (!actor)
            return 0;
        switch (numberType) {
        case NumberType::GoalPointsCompareMethod:
            return static_cast<int>(actor->goalPointsCompareMethod);
        case NumberType::TargetGoalPoints:
            return actor->targetGoalPoints;
        case NumberType::UnlockProgressForCurrentStory:
            return actor->UnlockProgressForCurrentStory();
        case NumberType::UnlockProgressForSpecificStory:
            return actor->GetUnlockProgressForStory(specificStory);
        }
        return 0;
    }

    DESCRIBE(StoryEndingNumberSync, AgentBehaviour, (numberType, specificStory))
};
DESCRIBE_ENUM(StoryEndingNumberSync::NumberType, GoalPointsCompareMethod, TargetGoalPoints,
    UnlockProgressForCurrentStory, UnlockProgressForSpecificStory)

/// When a timed event comes, and whether it does. Testing its card costs time, so it isn't read in every
/// frame.
class StoryEventNumberSync : public AgentNumberSyncBase<std::shared_ptr<StoryEvent>>
{
public:
    enum class NumberType
    {
        IsUnlockedForCurrentStory = 0,
        MissionIsUnlockedAndPlayable = 1,
        TriggerTimePoints = 2,
        IsVisibleInTimeline = 3
    };

    NumberType numberType = NumberType::IsUnlockedForCurrentStory;
    /// It is read anew when one of these begins, and when the story changes.
    std::vector<GameDirectorStateType> syncDirectorStates{GameDirectorStateType::MissionSelect};

    // With the story's length as the top, a trigger time can be placed along a time bar: 30 of 120
    // points lies at a quarter.
    float MaxValueAsFloat() const override
    {
        return numberType == NumberType::TriggerTimePoints
            ? TempGameData::CurrentStory()->Settings().MaxTimePoints()
            : 1;
    }

    void OnEnable() override
    {
        AgentBehaviour::OnEnable();
        // Listens to the story that is current at this moment. The handlers capture this
        // component, which is why OnDisable drops both tokens.
        storyChanges = TempGameData::CurrentStory()->Changed.Add([this](Story*) { ReadSource(); });
        // Without a director only the reading at phase changes is missing; changes of the story
        // and of the actor still cause one.
        if (GameDirector* director = GameDirector::Instance())
            phaseChanges = director->FiniteStateMachine().StateChange.Add([this](int, int) {
                // The numbers handed to the handler are ignored; what counts is the director's
                // current state type. An empty list turns this trigger off.
                if (std::ranges::count(syncDirectorStates, GameDirector::InstanceCurrentStateType()))
                    ReadSource();
            });
    }
    using Component::OnFrame;
    void OnDisable() override { storyChanges = phaseChanges = nullptr; }

protected:
    float SyncValue() const override
    {
        // No event reads as 0, so each of the flags then shows as false.
        if (!actor)
            return 0;
        switch (numberType) {
        case NumberType::IsUnlockedForCurrentStory:
            return actor->IsUnlockedForCurrentStory();
        case NumberType::MissionIsUnlockedAndPlayable:
            return actor->MissionIsUnlockedAndPlayable();
        case NumberType::TriggerTimePoints:
            return actor->triggerTimePoints;
        case NumberType::IsVisibleInTimeline:
            return actor->IsVisibleInTimeline();
        }
        return 0;
    }
    // Needed because the other triggers may not come for a while: without this reading the number
    // would still belong to the previous event.
    void OnActorChanged(std::shared_ptr<StoryEvent> previous) override
    {
        AgentBehaviour::OnActorChanged(std::move(previous));
        ReadSource();
    }

private:
    // Held only between OnEnable and OnDisable.
    EventToken storyChanges, phaseChanges;

    DESCRIBE(StoryEventNumberSync, AgentBehaviour, (numberType, syncDirectorStates))
};
DESCRIBE_ENUM(StoryEventNumberSync::NumberType, IsUnlockedForCurrentStory, MissionIsUnlockedAndPlayable,
    TriggerTimePoints, IsVisibleInTimeline)

}
