#pragma once
#include "engine/text/DateTime.h"
#include "framework/saves/SaveFileValuesProtector.h"
#include "framework/saves/engines/SaveEngine.h"
#include <deque>

namespace framework {

/// A player's save: a document, which may hold further ones as slots, and how long it has been played.
class SaveFile : public DataAsset
{
public:
    struct MetaData
    {
        std::string lastSaveUtcDateTimeBinaryString;
        int playTimeInSeconds = 0;

        DateTime LastSaveUtcDateTime() const;
        void LastSaveUtcDateTime(const DateTime& value)
        {
            lastSaveUtcDateTimeBinaryString = value.ToBinaryText();
        }
        std::string ToString() const;

        DESCRIBE(MetaData, void, (lastSaveUtcDateTimeBinaryString, playTimeInSeconds))
    };

    static constexpr const char* MessageDataCleared = "save_slot_data_cleared";
    static constexpr const char* MessageSaveSlotChanged = "save_slot_changed";
    static constexpr const char* MetaDataSaveKey = "meta_data";

    bool isDefault = false;
    SaveFileValuesProtector valuesProtector;
    bool logInfo = false;

    /// With success and, if there is one, a message.
    Event<SaveFile*, bool, const std::string&> LoadCompleted, SaveCompleted, DeleteCompleted;

    /// The document in use: that of the active slot, or the root without one.
    std::shared_ptr<SaveData> Data() { return activeSlotName.empty() ? rootData : Slot(activeSlotKey); }
    const std::shared_ptr<SaveData>& RootData() const { return rootData; }
    std::shared_ptr<SaveData> GetSaveDataAtSlot(std::string_view slotName) { return Slot(KeyOf(slotName)); }
    const std::string& ActiveSlotName() const { return activeSlotName; }
    void ActiveSlotName(const std::string& value);

    MetaData RootMetaData() const { return GetMetaDataFromSaveData(rootData.get()); }
    static MetaData GetMetaDataFromSaveData(SaveData* data);
    /// Finished ones, whatever came of them.
    int LoadedTimes() const { return loadedTimes; }
    float PlayTimeSinceLastSave() const { return Time::UnscaledNow() - lastSaveUnscaledTime; }
    void ResetPlayTimeCounter() { lastSaveUnscaledTime = Time::UnscaledNow(); }

    /// Without a save to load it begins anew.
    void Load();
    /// Forgets what was changed since the last save, and takes over what another game has saved since. What
    /// could not be written, or can't be read now, stays as it was last saved. True if it found another save.
    bool Reload();
    void Save();
    /// For the middle of play: only the text is made within the call, and `SaveCompleted` may come frames
    /// later.
    void SaveInBackground();
    /// Saves one change and nothing else: it is made to the document in use as that was last saved or loaded.
    /// The living document stays as it is. It is written in the background.
    void Amend(const std::function<void(const std::shared_ptr<SaveData>& saved)>& change);
    /// Does this once the document as it is now has been saved, such as deleting a file that earlier saves
    /// name. If that never comes, because the change is forgotten, neither does this.
    void OnceSaved(std::function<void()> work) { whenSaved.push_back(std::move(work)); }
    /// The last save could not be written, and lies only in memory.
    bool IsUnwritten() const { return isUnwritten; }
    /// Tries that once more, in the background.
    void WriteAgain();
    /// Only what was stored; the document stays as it is.
    void Delete();
    void Clear();
    void ClearAndSave();
    void RevertUnsavedChanges();
    void SetRootDataJson(const std::string& json);

    // For developers.
    void LoadFromTextAsset(TextFile* textAsset);
    void CopyToClipboard();
    void PasteFromClipboard();

private:
    using Result = SaveEngine::Result;
    using Works = std::vector<std::function<void()>>;

    static std::string KeyOf(std::string_view slotName) { return "slot-" + std::string(slotName); }
    /// Made when there is none; it is saved as a part of the root.
    std::shared_ptr<SaveData> Slot(const std::string& key) { return SlotOf(*rootData, key); }
    static std::shared_ptr<SaveData> SlotOf(SaveData& root, const std::string& key);
    void NoteTimes();
    /// What to go on with when the last save can't be had whole.
    enum class Fallback
    {
        Memory,
        WhatIsLeft ///< An earlier save, a damaged one, or else a new game.
    };
    void LoadOr(Fallback wanted);
    /// A stand-in must not replace the save that could not be read when the game began. Tries to read that
    /// once more; if it can be read now, the game goes back to it, the stand-in is gone, and this gives true.
    bool ReturnToUnread();
    /// Makes `lastJson` of a document, and listens to the engine that is to save it.
    SaveEngine& PrepareToStore(SaveData& root, Works then = {});
    void OnEngineLoaded(SaveEngine* engine, const Result& result, const std::string& text);
    void OnEngineSaved(SaveEngine* engine, const Result& result);
    void OnEngineDeleted(SaveEngine* engine, const Result& result);
    void LogEnd(const char* operation, const Result& result) const;
    /// The text, or an earlier one if it is damaged and the engine has one.
    bool ReadBest(SaveEngine& engine, const std::string& text, std::string& problem);
    bool ReadIfWhole(const std::string& text, std::string& problem);
    bool Read(const std::string& text, std::string& problem);
    void KeepCopy(const std::string& reason, const std::string& text) const;
    void Tell(const char* message, const AnyValue& data) const;
    std::shared_ptr<SaveData> rootData = std::make_shared<SaveData>();
    std::string activeSlotName;
    std::string activeSlotKey;
    std::string lastJson; ///< The root as it was last saved, loaded, cleared or reverted.
    int loadedTimes = 0;
    float lastSaveUnscaledTime = 0;
    int loading = 0, saving = 0, deleting = 0; ///< Operations that the engine hasn't answered yet.
    Works whenSaved;
    std::deque<Works> whenEachSaved;          ///< Those of the saves on their way.
    Fallback fallback = Fallback::WhatIsLeft; ///< Of the load on its way.
    bool isStandIn = false; ///< There is a later save that could not be read, and this was begun without it.
    bool isUnwritten = false;

    DESCRIBE(SaveFile, DataAsset, (isDefault, valuesProtector, logInfo),
        (Load, Save, Delete, Clear, ClearAndSave, RevertUnsavedChanges, ResetPlayTimeCounter,
            LoadFromTextAsset, CopyToClipboard, PasteFromClipboard, (void(const std::string&))ActiveSlotName,
            LoadedTimes, RootData, PlayTimeSinceLastSave))
};

/// All save files there are, and the one that everything is saved to.
class SaveFileStorage
{
public:
    static const std::vector<Ref<SaveFile>>& All();
    static SaveFile& Active();
    static void Active(SaveFile* value) { active = value; }
    static SaveFile* GetSaveFile(std::string_view fileName);

private:
    static inline std::vector<Ref<SaveFile>> all;
    static inline Ref<SaveFile> active;
};

}
