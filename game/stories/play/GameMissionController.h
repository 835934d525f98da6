#pragma once
#include "game/Game.h"

namespace engine {
class Texture2D;
}

namespace framework {
class SavableIntAsset;
}

namespace game {

class GameEntity;
class GamePhotoStorage;
class Mission;
class StoryMission;
class StoryMissionActingsController;
class StoryMissionDesign;
class StoryMissionDesignPlayRecord;
struct StoryMissionPlayList;
enum class PhotoCategory;

/// Owns the one story mission that is being played: makes it from the chosen card, and records it when it is
/// won.
class GameMissionController : public Component
{
public:
    Ref<StoryMissionDesign> currentStoryMissionDesign;
    Ref<GamePhotoStorage> photoStorage;
    /// How many of the play's photos its record keeps; none for all.
    Ref<SavableIntAsset> maxSavedTreasurePhotosCount, maxSavedFreePhotosCount;
    bool dontDestroyCompletedMission = true;
    bool logInfo = false;

    BoundEvent<> onWinKept; ///< The time to save.

    Event<GameMissionController*, StoryMission*> CurrentMissionChanged;
    Event<GameMissionController*, StoryMissionDesign*> CurrentStoryMissionDesignChanged;

    /// That of the scene's controller, or none.
    static GameMissionController* Instance();
    /// Of the scene's controller; none without one.
    static StoryMission* MissionInScene();
    static StoryMissionDesign* DesignInScene();

    StoryMissionDesign* CurrentStoryMissionDesign() const { return currentStoryMissionDesign; }
    StoryMission* CurrentMission() const { return currentMission; }

    /// Chooses the card to play next; the current mission stays.
    void SetupStoryMissionDesign(StoryMissionDesign* storyMissionDesign);
    void PlayCurrentStoryMissionDesign();
    /// Whether the card brought it and was given up, and nothing has been stuck on it or taken off it since.
    static bool IsLeftBehind(GameEntity& prop, const StoryMissionDesign& card);
    /// Takes that out of the house, as the card brings it again. Gives whether there was anything.
    bool ClearLeftBehind();
    /// Wins at full progress, else gives up.
    void CompleteCurrentMission();
    void ClearCurrentMission() { CurrentMission(nullptr); }
    /// For who leaves before the result is told to its end: a card that is won does and pays all it still
    /// owes.
    void KeepWin();
    /// The scene says so whenever it saves.
    void MarkWinSaved() { isWinSaved = true; }

    // Of the last completed mission. `IsFinished` comes after its bosses, and once its record is written.
    bool Win() const { return win; }
    bool IsFinished() const { return isFinished; }
    bool IsPlayingEndingStoryMission() const { return isPlayingEndingStoryMission; }
    int StartRoomIndex() const { return startRoomIndex; }
    int EndRoomIndex() const { return endRoomIndex; }
    /// In seconds of game time.
    float PlayTime() const;

    /// The latest of the current design in the current story, or none.
    std::shared_ptr<StoryMissionDesignPlayRecord> LastMissionPlayRecord() const;
    void SavePhotoToLastMissionPlayRecord(Texture2D* photoTexture);
    int MaxSavedTreasurePhotosCount() const;
    int MaxSavedFreePhotosCount() const;

private:
    void CurrentMission(StoryMission* value);
    void StartMission(StoryMission& storyMission);
    void HandleCurrentMissionCompleted(Mission*);
    void HandleStoryMissionActingsCompleted(StoryMissionActingsController*, const StoryMissionPlayList&);
    Routine FinishMission();
    void Conclude();
    void RecordPlay();
    void NoteLeftBehind();
    void SavePhotoRecords(PhotoCategory photoCategory, StoryMissionDesignPlayRecord& record) const;
    void MarkEndingIfPlayed();

    Ref<StoryMission> currentMission;
    bool isPlayingEndingStoryMission = false;
    int startRoomIndex = 0, endRoomIndex = 0;
    float startTime = 0, endTime = 0;
    bool win = false, isFinished = false, isWinSaved = false;

    DESCRIBE(GameMissionController, Component,
        (currentStoryMissionDesign, photoStorage, maxSavedTreasurePhotosCount, maxSavedFreePhotosCount,
            dontDestroyCompletedMission, logInfo, onWinKept),
        (SetupStoryMissionDesign, PlayCurrentStoryMissionDesign, CompleteCurrentMission, ClearCurrentMission,
            KeepWin, MarkWinSaved, SavePhotoToLastMissionPlayRecord, (void(StoryMission*))CurrentMission, Win,
            IsFinished, IsPlayingEndingStoryMission, StartRoomIndex, EndRoomIndex, PlayTime,
            LastMissionPlayRecord))
};

}
