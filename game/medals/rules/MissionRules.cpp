/*
 * Judges won cards by their kind, energy, rooms and time, and the props cast in their roles.
 * CheckKindOf is the filter that two rules share: one asks it about the card just won, the other
 * about record after record, back from the newest. The rule for cast props builds its verdict over
 * several calls instead, so OnMissionPrepareStarted must come before the choices of each card, or
 * the verdict on the card before would carry over.
 */
#include "game/medals/rules/MissionRules.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/NoteHashtag.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/records/StoryPlayRecord.h"
#include "game/stories/records/StoryPlayRecordStorage.h"

namespace game {

bool MissionFilterMedalUpdater::CheckKindOf(const StoryPlayRecord* record) const
{
    // A null record or one without a design fails, even where all three lists are empty.
    const StoryMissionDesign* design = record ? record->MissionDesign() : nullptr;
    return design && CheckCurrentStory(storyNames) &&
        CheckValueInList(triggerTypes, design->TriggerType(), "triggerTypes") &&
        CheckValueInList(eventTypes, design->EventType(), "eventTypes");
}

void CompleteMissionMedalUpdater::OnMissionWinResultShown(const StoryPlayRecord* playRecord)
{
    if (!HasLockedMedal())
        return;
    // Drops the number of the card before, so that HasNumberUsedAsPoints below speaks of this one.
    ResetNumberUsedAsPoints();
    // CheckKindOf must stay first: it proves that the record and its design exist, and the
    // conditions after it use both without asking.
    if (!CheckKindOf(playRecord) ||
        !CheckValueInList(
            storyMissionDesignNames, playRecord->MissionDesign()->Name(), "storyMissionDesignNames") ||
        !CheckEnergyOf(*playRecord) || !CheckRoomsAndTime())
        return;
    if (logInfo)
        Log::Info({}, "Met all requirements");
    if (HasNumberUsedAsPoints())
        MedalsSetProgressPointsKeepMax(NumberUsedAsPoints());
    else
        MedalsChangeProgressPointsBy(1);
}

bool CompleteMissionMedalUpdater::CheckEnergyOf(const StoryPlayRecord& record)
{
    // The change is end minus start, so a loss is negative. Going from -1 to 2 passes the default
    // start range of -2 to 2 and gives a change of 3, which becomes the points under AsPoints. If
    // the start fails, no number is stored.
    const int start = record.StartEnergyPoints();
    return CheckValueInRange(checkStartEnergy, startEnergyRange, start, "startEnergy") &&
        CheckAndUseNumber(
            energyChangeUsage, energyChangeRange, record.EndEnergyPoints() - start, "energyChange");
}

bool CompleteMissionMedalUpdater::CheckRoomsAndTime() const
{
    const GameMissionController* played = GameMissionController::Instance();
    // Without a controller the rooms and the time count as passed, whereas a missing record fails
    // the card.
    return !played ||
        (CheckValueInRange(checkStartRoom, startRoomIndexRange, played->StartRoomIndex(), "startRoom") &&
            CheckValueInRange(checkEndRoom, endRoomIndexRange, played->EndRoomIndex(), "endRoom") &&
            CheckValueInRange(checkPlayTime, playTimeRange, played->PlayTime(), "playTime"));
}

void MissionRecordsMedalUpdater::OnMissionWinResultShown(StoryPlayRecordStorage* playRecordStorage)
{
    if (!playRecordStorage || !HasLockedMedal())
        return;
    const StoryPlayRecordStorage::List& records = playRecordStorage->Records();
    int run = 0;
    // The newest record is the last in the list, and the first one that fails ends the run. For a
    // rule that wants kind A, the records A, B, A, A give 2, not 3.
    for (int i = static_cast<int>(records.size()) - 1; i >= 0; --i) {
        if (!CheckKindOf(records[i].get())) {
            if (logInfo)
                Log::Info({}, "Record at {0} failed check, break.", i);
            break;
        }
        ++run;
        if (logInfo)
            Log::Info({}, "Record at {0} met all requirements, valid count++: {1}", i, run);
    }
    // A broken run takes nothing away: after a best of 4, a new run shows only from its fifth card
    // on.
    MedalsSetProgressPointsKeepMax(run);
}

void MissionPropChoiceMedalUpdater::OnMissionPrepareStarted()
{
    // If this stayed true, the guard in OnMissionPrepareChoiceChosen would turn away the choices
    // of the next card.
    hasMetRequirement = false;
    maxNumberUsedAsPoints = 0;
    ResetNumberUsedAsPoints();
}

void MissionPropChoiceMedalUpdater::OnMissionPrepareChoiceChosen(
    const GameMissionPreparer::StoryHashtagPrepareInfo* prepareInfo)
{
    // After one fitting choice the later ones are ignored, which keeps a preparation to one point.
    // AsPoints has to hear them all, since a later prop may bring a higher number.
    if (!prepareInfo || !HasLockedMedal() ||
        (hasMetRequirement && uniqueNotesCountUsage != NumberUsage::AsPoints))
        return;
    // Under AsPoints a later choice can set this back to false. The highest number so far still
    // counts, as UpdateMedals looks at the number before it looks at this flag.
    hasMetRequirement =
        CheckFlagRequirement(moreFreedomEnabled, prepareInfo->MoreFreedomEnabled, "moreFreedomEnabled") &&
        CheckFlagRequirement(choiceIsStandardCandidate, prepareInfo->ChosenEntityIsStandardCandidate,
            "choiceIsStandardCandidate") &&
        (uniqueNotesCountUsage == NumberUsage::Disabled ||
            CheckAndUseNumber(uniqueNotesCountUsage, uniqueNotesCountRange,
                CountUniqueNotes(prepareInfo->ChosenEntity), "uniqueNotesCount"));
    if (!hasMetRequirement)
        return;
    // Choices with 2, 4 and then 3 notes leave 4.
    if (HasNumberUsedAsPoints())
        maxNumberUsedAsPoints = std::max(maxNumberUsedAsPoints, NumberUsedAsPoints());
    if (updateMedalTiming == UpdateMedalTiming::PrepareChoiceChosen)
        UpdateMedals();
}

// A null entity gives 0, which can still pass: the default range runs from 0 to 1.
int MissionPropChoiceMedalUpdater::CountUniqueNotes(GameEntity* entity) const
{
    if (!entity) {
        Log::Warning("Chosen entity is null! Cannot count uniqueNotesCount");
        return 0;
    }
    int count = 0;
    for (const Ref<Hashtag>& hashtag : entity->HashtagContainer()->GetUniqueHashtags())
        if (hashtag && hashtag->As<NoteHashtag>()) {
            if (logInfo)
                Log::Info({}, "Unique note: {0}", hashtag);
            ++count;
        }
    return count;
}

void MissionPropChoiceMedalUpdater::OnMissionWin()
{
    // With the other timing the points were already given at the choice, so a win must not add
    // more.
    if (HasLockedMedal() && updateMedalTiming == UpdateMedalTiming::MissionWin)
        UpdateMedals();
}

void MissionPropChoiceMedalUpdater::UpdateMedals()
{
    // This branch can be repeated, since it sets a maximum. The one below adds a point with each
    // call, so it relies on its callers to come once for each preparation.
    if (HasNumberUsedAsPoints()) {
        if (logInfo)
            Log::Info({}, "{0} {1}: points (max) = {2}", "UpdateMedals", "HasNumberUsedAsPoints",
                maxNumberUsedAsPoints);
        MedalsSetProgressPointsKeepMax(maxNumberUsedAsPoints);
        return;
    }
    if (logInfo)
        Log::Info({}, "{0} by {1} = {2}", "UpdateMedals", "hasMetRequirement", hasMetRequirement);
    if (hasMetRequirement)
        MedalsChangeProgressPointsBy(1);
}

}
