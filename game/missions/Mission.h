#pragma once
#include "framework/languages/LocalizedText.h"
#include "game/missions/objectives/GameEntityObjective.h"

namespace game {

class MissionDisplayer;
class MissionPlaceObjectDestination;
class Player;

/// Counts how long a mission has been held complete without a break.
class MissionCompleteCountDown
{
public:
    bool enabled = false;
    float countDownTime = 5; ///< Seconds; with 0 it never ends.

    float Progress() const { return countDownTime == 0 ? 0 : Clamp01(timeElapsed / countDownTime); }
    bool HasCompleted() const { return Progress() >= 1; }
    float CountDownTime() const { return countDownTime; }
    float TimeElapsed() const { return timeElapsed; }
    void TimeElapsed(float value) { timeElapsed = Clamp(value, 0, countDownTime); }
    bool IsCountingDown() const { return isCountingDown; }
    void IsCountingDown(bool value) { isCountingDown = value; }

    void Update(bool countDownActive);

    DESCRIBE(MissionCompleteCountDown, void, (enabled, countDownTime),
        (Progress, HasCompleted, (float() const)TimeElapsed, (bool() const)IsCountingDown))

private:
    float timeElapsed = 0;
    bool isCountingDown = false;
};

/// Asks the player to do one physical thing, and measures in every frame how far he has got.
class Mission : public Component, public ILocalizedTextsSource
{
public:
    using List = std::vector<Ref<Mission>>;

    Ref<MissionDisplayer> displayerTemplate; ///< None: the one that its composite's display has for all.
    /// Where it is enabled, a mission that was held complete for its time stays so for good.
    MissionCompleteCountDown overrideCompleteCountDown;
    LocalizedText stillMissing; ///< What helps where it is nearly done, such as "closer".
    LocalizedText keepsItDone;  ///< Such as "don't let go"; none where it is enough to leave it so.
    BoundEvent<Player*> onComplete;

    /// Raised again whenever a mission that had been lost is completed anew.
    Event<Mission*> Completed;

    virtual bool AutoCompleteByProgress() const { return true; }
    /// Whether its progress can only grow.
    virtual bool IsAccumulativeProgress() const = 0;
    virtual bool CanConflictWithOtherMissions() const;
    virtual std::string Description() const = 0;
    /// Changes when the description does, and allocates nothing.
    size_t DescriptionDigest() const;

    float Progress() const { return progress; }
    void Progress(float value) { progress = Clamp01(value); }
    /// Stands in for what the kind measures, unless it is below 0.
    float OverrideProgress() const { return overrideProgress; }
    void OverrideProgress(float value) { overrideProgress = std::min(value, 1.0f); }
    void ClearOverrideProgress() { overrideProgress = -1; }
    bool HasCompleted() const { return hasCompleted; }
    void HasCompleted(bool value);
    bool CanHideIfCompleted() const { return IsAccumulativeProgress() || overrideCompleteCountDown.enabled; }

    /// The props that it is about, the main one first.
    const GameEntityObjectives& Objectives() const;
    void RefreshObjectives() { objectives.reset(); }
    /// The ring that shows where the prop is to be, or none.
    virtual MissionPlaceObjectDestination* Destination() const { return nullptr; }

    void UpdateProgress();
    /// Enables the count-down when it cannot be complete at the same time as one of the earlier missions.
    void CheckAndResolveConfliction(const List& prevMissions);
    void ForceComplete();
    /// Forgets how far it had got, so that one test of a design tells the next nothing.
    virtual void ResetProgress();
    void LogInfo() const;

    void OnFrame() override { UpdateProgress(); }

protected:
    /// Need not lie between 0 and 1.
    virtual float CalculateMissionCompleteProgress() = 0;
    virtual GameEntityObjectives GetObjectives() const = 0;
    /// The `Digest` of what its description tells besides the names of its objectives.
    virtual size_t DigestOfDetails() const { return 0; }
    virtual bool CheckConfliction(const List&) { return false; }

private:
    mutable std::optional<GameEntityObjectives> objectives;
    float progress = 0;
    float overrideProgress = -1;
    bool hasCompleted = false;

    DESCRIBE(Mission, Component,
        (displayerTemplate, overrideCompleteCountDown, stillMissing, keepsItDone, onComplete),
        ((void(float))OverrideProgress, ClearOverrideProgress, ForceComplete, LogInfo, AutoCompleteByProgress,
            IsAccumulativeProgress, CanConflictWithOtherMissions, Description, (float() const)Progress,
            (bool() const)HasCompleted, CanHideIfCompleted, Objectives))
};

}
