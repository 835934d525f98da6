/*
 * Measures a mission in every frame and turns the result into completion. UpdateProgress takes the
 * override or the measure of the kind, with auto-completion lets that set or clear the completed
 * state, and then feeds the optional count-down, which can fix the override at 1. The completion
 * setter raises events only on the change to true. ResetProgress puts progress, override and held
 * time back together.
 */
#include "game/missions/Mission.h"
#include "framework/values/NumberSync.h"
#include "game/missions/Wording.h"
#include "game/player/Player.h"

namespace game {

void MissionCompleteCountDown::Update(bool countDownActive)
{
    const bool runs = countDownActive && enabled;
    // A frame without full progress drops the held time to 0, so 3 of 5 seconds count for nothing
    // after one slip.
    TimeElapsed(runs ? timeElapsed + Time::Delta() : 0);
    isCountingDown = runs && !HasCompleted();
}

bool Mission::CanConflictWithOtherMissions() const
{
    return overrideProgress < 1 && !overrideCompleteCountDown.enabled;
}

void Mission::HasCompleted(bool value)
{
    if (value == hasCompleted)
        return;
    // Stored before the events, so that their listeners already read the new state.
    hasCompleted = value;
    if (!value)
        return;
    Completed.Raise(this);
    onComplete.Raise(Player::Instance());
}

const GameEntityObjectives& Mission::Objectives() const
{
    if (!objectives)
        objectives = GetObjectives();
    return *objectives;
}

size_t Mission::DescriptionDigest() const
{
    size_t digest = Digest(Localization::CurrentLanguage(), DigestOfDetails());
    for (const auto& objective : Objectives())
        if (objective)
            digest = Digest(digest, objective->AchieverEntity(), objective->HasPicked());
    return digest;
}

void Mission::UpdateProgress()
{
    Progress(overrideProgress >= 0 ? overrideProgress : CalculateMissionCompleteProgress());
    if (AutoCompleteByProgress())
        HasCompleted(progress >= 1);
    if (!overrideCompleteCountDown.enabled || overrideProgress == 1)
        return;
    overrideCompleteCountDown.Update(progress >= 1);
    // The override is read at the top, so the pin works from the next frame on, and this
    // count-down is then skipped.
    if (overrideCompleteCountDown.HasCompleted())
        overrideProgress = 1;
}

void Mission::CheckAndResolveConfliction(const List& prevMissions)
{
    List rivals = prevMissions;
    std::erase_if(rivals, [](const Mission* prev) { return !prev || !prev->CanConflictWithOtherMissions(); });
    if (!rivals.empty() && CheckConfliction(rivals))
        overrideCompleteCountDown.enabled = true;
}

void Mission::ForceComplete()
{
    // The override must be set too, or the next UpdateProgress would measure again and could undo
    // the completion.
    progress = overrideProgress = 1;
    HasCompleted(true);
}

void Mission::ResetProgress()
{
    progress = 0;
    hasCompleted = false;
    ClearOverrideProgress();
    overrideCompleteCountDown.Update(false);
    RefreshObjectives();
}

void Mission::LogInfo() const { Log::Info(this, "Progress = {0:p1}", progress); }

/// How far a mission has got, for bars and switches.
class MissionNumberSync : public AgentNumberSyncBase<Mission>
{
public:
    enum class NumberType
    {
        Progress = 0,
        HasCompleted = 1
    };

    NumberType numberType = NumberType::Progress;

protected:
    float SyncValue() const override
    {
        const Mission* mission = Actor();
        return !mission                          ? 0
            : numberType == NumberType::Progress ? mission->Progress()
                                                 : mission->HasCompleted();
    }

    DESCRIBE(MissionNumberSync, AgentNumberSyncBase<Mission>, (numberType))
};
DESCRIBE_ENUM(MissionNumberSync::NumberType, Progress, HasCompleted)

}
