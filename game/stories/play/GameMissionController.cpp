/*
 * Takes a chosen card through a play. The card makes a mission, whose completion starts a routine
 * that waits for the bosses and then concludes the result. A win adds a record to the card's
 * history and may mark the story's ending as played; giving up marks the props that the mission
 * made, so that they can be found and removed later. `KeepWin` shortens the wait where the bosses
 * allow it and settles what the win still owes before it is saved.
 */
#include "game/stories/play/GameMissionController.h"
#include "engine/rendering/Texture.h"
#include "framework/saves/SavableAssets.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityDataSaver.h"
#include "game/entities/GameEntityDynamicHashtagsSaveData.h"
#include "game/entities/identity/GameEntityIdentifier.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/flow/GameSceneController.h"
#include "game/flow/TempGameData.h"
#include "game/flow/home/HomeSceneController.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/stories/Story.h"
#include "game/stories/actings/StoryMissionActingsController.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignPlayHistory.h"
#include "game/stories/designs/StoryMissionDesignPlayRecord.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "game/stories/photos/GamePhotoStorage.h"
#include "game/stories/play/BossPlayer.h"
#include "game/stories/play/StoryMission.h"
#include "game/stories/play/StoryMissionPointsGiver.h"
#include "game/stories/records/StoryPlayRecordStorage.h"

namespace game {

namespace {

// The limit when no setting is given: a play with up to 999 photos of a category keeps them all.
constexpr int allPhotos = 999;
constexpr float bossPollInterval = 0.1f;

int CurrentRoomIndex()
{
    // 0 may therefore also mean that there are no rooms.
    const RoomStorage* rooms = RoomStorage::Instance();
    return rooms ? rooms->CurrentRoomIndex() : 0;
}

std::shared_ptr<framework::SavableString> LeftBehindBy(GameEntity& prop)
{
    return prop.DataSaver().Root().GetChildString("left_behind_by");
}

/// Of that very prop, not of a copy.
std::string StateLeftBy(const StoryMissionDesign& card, GameEntity& prop)
{
    // Card "A", prop id "7" and the hashtags "x" and "y" give "A 7 x y". The order of the hashtags
    // counts as well.
    std::string state = Strings::Format("{0} {1}", card.Name(), prop.PropId());
    for (const auto& hashtag : prop.DynamicHashtagsSaveData().hashtagSaveDatas)
        state += " " + hashtag.name;
    return state;
}

}

GameMissionController* GameMissionController::Instance()
{
    const GameSceneController* scene = GameSceneController::Instance();
    return scene ? scene->MissionController() : nullptr;
}

StoryMission* GameMissionController::MissionInScene()
{
    const GameMissionController* controller = Instance();
    return controller ? controller->CurrentMission() : nullptr;
}

StoryMissionDesign* GameMissionController::DesignInScene()
{
    const GameMissionController* controller = Instance();
    return controller ? controller->CurrentStoryMissionDesign() : nullptr;
}

void GameMissionController::SetupStoryMissionDesign(StoryMissionDesign* storyMissionDesign)
{
    // Choosing the same card again raises no event, but still clears the last result and the
    // photos, so that a repeated play starts without them.
    if (storyMissionDesign != currentStoryMissionDesign) {
        currentStoryMissionDesign = storyMissionDesign;
        CurrentStoryMissionDesignChanged.Raise(this, storyMissionDesign);
    }
    win = isFinished = false;
    if (photoStorage)
        photoStorage->Clear();
}

void GameMissionController::PlayCurrentStoryMissionDesign()
{
    if (!currentStoryMissionDesign)
        return Log::Warning(this, "CurrentStoryMissionDesign is null! Play failed!");
    // The cast is unchecked, so a card here must make story missions only. If it makes none, the
    // current mission stays.
    if (Mission* mission = currentStoryMissionDesign->CreateMission(object))
        StartMission(static_cast<StoryMission&>(*mission));
}

bool GameMissionController::IsLeftBehind(GameEntity& prop, const StoryMissionDesign& card)
{
    // The state is worked out afresh and compared with the stored one, so a mark goes stale by
    // itself once the hashtags change, and nobody has to erase it.
    return LeftBehindBy(prop)->Value() == StateLeftBy(card, prop);
}

bool GameMissionController::ClearLeftBehind()
{
    bool isAny = false;
    GameEntityStorage::MarkInactiveRoomsDirty();
    // Goes through a copy of the list, as destroying a prop may change the storage's own.
    for (GameEntity* prop : std::vector(GameEntityStorage::All()))
        if (prop && currentStoryMissionDesign && IsLeftBehind(*prop, *currentStoryMissionDesign)) {
            Destroy(prop->object);
            isAny = true;
        }
    return isAny;
}

void GameMissionController::StartMission(StoryMission& storyMission)
{
    // Noted at the start, so that a story which comes to need its ending only through this win
    // doesn't take this mission for the ending.
    isPlayingEndingStoryMission = TempGameData::CurrentStory()->NeedToPlayEnding();
    startRoomIndex = CurrentRoomIndex();
    // Equal times tell `PlayTime` that the play is still running.
    startTime = endTime = Time::Now();
    storyMission.object->Active(true);
    CurrentMission(&storyMission);
    if (logInfo)
        Log::Info(this, "Start mission: {0}", storyMission);
}

// Each change of mission goes through here, so that the subscriptions and the old object are dealt
// with together. Null only clears.
void GameMissionController::CurrentMission(StoryMission* value)
{
    if (value == currentMission)
        return;
    if (StoryMission* old = currentMission) {
        // Unsubscribed first, so that an old mission which is kept can't conclude the play of the
        // new one.
        old->Completed.Remove(this, &GameMissionController::HandleCurrentMissionCompleted);
        old->ActingsController()->Completed.Remove(
            this, &GameMissionController::HandleStoryMissionActingsCompleted);
        // A mission that wasn't completed is destroyed in any case; a completed one stays if the
        // flag says so.
        if (!dontDestroyCompletedMission || !old->HasCompleted())
            Destroy(old->object);
    }
    currentMission = value;
    if (value) {
        value->Completed.Add(this, &GameMissionController::HandleCurrentMissionCompleted);
        value->ActingsController()->Completed.Add(
            this, &GameMissionController::HandleStoryMissionActingsCompleted);
    }
    // Raised last, so that listeners who ask for the current mission get the new one.
    CurrentMissionChanged.Raise(this, value);
}

void GameMissionController::CompleteCurrentMission()
{
    if (currentMission)
        currentMission->Complete();
    else
        Log::Warning(this, "CurrentMission is null!");
}

float GameMissionController::PlayTime() const
{
    if (startTime <= 0)
        return 0;
    // Started at 10 and ended at 70, this gives 60; at time 25, with no end yet, it gives 15.
    return (endTime > startTime ? endTime : Time::Now()) - startTime;
}

void GameMissionController::HandleCurrentMissionCompleted(Mission*)
{
    // `KeepWin` looks for the routine under this name to tell whether the result is still pending.
    RestartRoutine("FinishMission", FinishMission());
}

Routine GameMissionController::FinishMission()
{
    // Looks again every 0.1 seconds. If the mission is cleared meanwhile, the wait ends and the
    // play concludes without a win.
    while (currentMission && !currentMission->BossPlayer()->HasFinished())
        co_await Seconds(bossPollInterval);
    Conclude();
}

void GameMissionController::Conclude()
{
    endRoomIndex = CurrentRoomIndex();
    endTime = Time::Now();
    win = currentMission && !currentMission->HasGivenUp();
    if (win && currentStoryMissionDesign) {
        RecordPlay();
        MarkEndingIfPlayed();
    } else if (currentMission && currentStoryMissionDesign) {
        NoteLeftBehind();
    }
    // Set after the record and the ending, so that whoever waits for it finds both done.
    isFinished = true;
    // Each result starts out unsaved, so `KeepWin` acts on a win until `MarkWinSaved` is called.
    isWinSaved = false;
}

void GameMissionController::KeepWin()
{
    // The record is written only a moment after the win.
    if (IsRunning("FinishMission") && currentMission && currentMission->BossPlayer()->TryToFinishAtOnce()) {
        // Stopped before concluding here, or the routine would conclude once more and add a second
        // record.
        StopRoutine("FinishMission");
        Conclude();
    }
    // Ends here without a win, or when the scene has saved it already, so that nothing is paid
    // again after that.
    if (!win || isWinSaved)
        return;
    if (currentMission) {
        // The remaining acts and points come before `onWinKept`, since its listeners save and
        // would otherwise miss them.
        currentMission->ActingsController()->FinishMissionCompleteActings();
        if (const StoryMissionPointsGiver* giver = currentMission->Get<StoryMissionPointsGiver>())
            giver->onGiveAll.Raise();
    }
    onWinKept.Raise();
}

// The reward comes later, from the scene: the book works the numbers after a play out from those before it.
void GameMissionController::RecordPlay()
{
    Story* story = TempGameData::CurrentStory();
    const auto record = currentStoryMissionDesign->PlayHistoryOfCurrentStory()->AddNewRecord();
    record->PhotoTexture(nullptr); // An erased play of the card may have left its photo under this name.
    record->StartEnergyPoints(story->Points().Energy());
    record->StartGoalPoints(story->Points().Goal());
    record->StartTimePoints(story->Points().Time());
    // The achievers as they are now; `HandleStoryMissionActingsCompleted` updates them once the
    // closing acts are through.
    record->SaveKeyObjectiveAchievers(currentMission->KeyObjectives());
    story->PlayRecordStorage().RecordPlay(currentStoryMissionDesign);
    if (photoStorage) {
        SavePhotoRecords(PhotoCategory::Treasure, *record);
        SavePhotoRecords(PhotoCategory::Free, *record);
    }
}

void GameMissionController::NoteLeftBehind()
{
    for (const Ref<GameEntity>& prop : currentMission->ActingsController()->Made())
        if (prop && prop->CanBeSaved()) {
            // The id is part of the state, so it has to be valid before the mark is written, or
            // the later comparison could fail.
            GameEntityIdentifierManager::ValidatePropId(prop);
            LeftBehindBy(*prop)->Value(StateLeftBy(*currentStoryMissionDesign, *prop));
        }
}

void GameMissionController::SavePhotoRecords(
    PhotoCategory photoCategory, StoryMissionDesignPlayRecord& record) const
{
    const GamePhotoStorage::Photos& photos = photoStorage->GetPhotoRecordsByCategory(photoCategory);
    const int most =
        photoCategory == PhotoCategory::Free ? MaxSavedFreePhotosCount() : MaxSavedTreasurePhotosCount();
    // Keeps the last ones: with 10 photos and a limit of 4 it saves indexes 6 to 9. With 3 photos
    // the difference is -1, which is raised to 0, so all 3 are saved.
    for (auto i = std::max<ptrdiff_t>(std::ssize(photos) - most, 0); i < std::ssize(photos); ++i)
        record.AddPhotoByCategory(photos[i].get(), photoCategory);
}

void GameMissionController::MarkEndingIfPlayed()
{
    Story* story = TempGameData::CurrentStory();
    if (!story->NeedToPlayEnding())
        return;
    if (const StoryMissionDesignStorage* deck = story->MissionDesignStorage();
        deck && !deck->HasEndingMissionDesign())
    {
        // With no ending card in the deck, any card that is won while the ending is due counts as
        // the ending, even if it wasn't due at the start.
        isPlayingEndingStoryMission = true;
        if (logInfo)
            Log::Info(this,
                "Need to play ending, but has no ending mission. Set isPlayingEndingStoryMission = true.");
    }
    if (!isPlayingEndingStoryMission)
        return;
    story->HasPlayedEnding(true);
    story->EndingIsUntold(true);
    // A static flag, so it needs no home scene to exist yet and is still set when one starts.
    HomeSceneController::gotoStoriesOnStart = true;
    if (logInfo)
        Log::Info(this, "{0}.HasPlayedEnding = true", story);
}

void GameMissionController::HandleStoryMissionActingsCompleted(
    StoryMissionActingsController* actings, const StoryMissionPlayList& playList)
{
    const StoryMission* mission = actings->MyMission();
    // A mission that was given up has no record: the last one is that of an earlier play.
    if (playList.theme != StoryMissionPlayList::Theme::MissionComplete || !mission || mission->HasGivenUp())
        return;
    const auto record = LastMissionPlayRecord();
    if (!record)
        return;
    record->UpdateKeyObjectiveAchievers(mission->KeyObjectives());
    if (logInfo)
        Log::Info(this, "SaveKeyObjectiveAchievers after actings completed. Key objectives = {0}",
            mission->KeyObjectives());
}

std::shared_ptr<StoryMissionDesignPlayRecord> GameMissionController::LastMissionPlayRecord() const
{
    return currentStoryMissionDesign ? currentStoryMissionDesign->PlayHistoryOfCurrentStory()->LastRecord()
                                     : nullptr;
}

void GameMissionController::SavePhotoToLastMissionPlayRecord(Texture2D* photoTexture)
{
    // Without a record the photo isn't developed or kept.
    if (const auto record = LastMissionPlayRecord())
        record->PhotoTexture(DevelopPhoto(photoTexture));
}

int GameMissionController::MaxSavedTreasurePhotosCount() const
{
    return SavableIntAsset::Get(maxSavedTreasurePhotosCount, allPhotos);
}

int GameMissionController::MaxSavedFreePhotosCount() const
{
    return SavableIntAsset::Get(maxSavedFreePhotosCount, allPhotos);
}

}
