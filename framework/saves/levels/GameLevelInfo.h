#pragma once
#include "framework/saves/SavablesRoot.h"
#include "framework/wiring/agents/Agent.h"

namespace framework {

/// One playable level. All that is saved of it lies in a document of its own inside the save, so that it can
/// be cleared as a whole.
class GameLevelInfoBase : public DataAsset
{
public:
    bool active = true; ///< Others are in no list of levels.

    virtual bool Active() const { return active; }
    virtual int WorldNumber() const = 0;
    virtual int LevelNumber() const = 0;
    virtual std::string SceneName() const { return Name(); }
    virtual bool IsUnlocked() = 0;
    virtual bool IsCompleted() = 0;
    virtual void IsCompleted(bool value) = 0;
    virtual void DeleteSaveData() { LevelSaveData()->Clear(); }

    /// Hands out the level's saved values, those of the save in use.
    SavablesRoot& Saver();
    /// Those of another save.
    SavablesRoot SaverIn(const std::shared_ptr<SaveData>& save) const;
    /// 9 May 1985 until it is played.
    DateTime LastPlayDateTime() { return LastPlay().DateTime(); }
    void LastPlayDateTime(const DateTime& value) { LastPlay().DateTime(value); }
    void UpdateLastPlayDateTime() { LastPlayDateTime(DateTime::Now()); }

private:
    std::string SaveKey() const { return "lv_" + Name(); }
    std::shared_ptr<SaveData> LevelSaveData();
    SavableDateTime LastPlay() { return SavableDateTime("last_play_date_time", "", LevelSaveData()); }

    static constexpr const char* rootKey = "root";
    SavablesRoot savablesRoot{rootKey};
    std::optional<SavableJsonObject<SaveData>> saveDataSaver;

    DESCRIBE(GameLevelInfoBase, DataAsset, (active),
        (DeleteSaveData, UpdateLastPlayDateTime, WorldNumber, LevelNumber, SceneName))
};

/// Lets scenes do what can be done with a level.
template<class T>
class GameLevelInfoBaseAgent : public AgentBehaviour<T>
{
public:
    void DeleteSaveData()
    {
        if (T* level = this->Actor())
            level->DeleteSaveData();
    }
    void SetIsCompleted(bool isCompleted)
    {
        if (T* level = this->Actor())
            level->IsCompleted(isCompleted);
    }
    void UpdateLastPlayDateTime()
    {
        if (T* level = this->Actor())
            level->UpdateLastPlayDateTime();
    }

private:
    DESCRIBE(GameLevelInfoBaseAgent, AgentBehaviour<T>, (),
        (DeleteSaveData, SetIsCompleted, UpdateLastPlayDateTime))
};

}
