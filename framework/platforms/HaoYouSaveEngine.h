/*
 * Adds an archive at the store to the saving among the preferences. The overridden operations work
 * on the local backup and, once the store is ready, on the archive, whose answers come back
 * through OnArchiveRead and OnArchiveSaved.
 */
#pragma once
#include "framework/platforms/StoreSdk.h"
#include "framework/saves/SaveFile.h"
#include "framework/saves/engines/SimpleSaveEngines.h"

namespace framework {

/// Toolbox: Keeps saves in the player's cloud at the store, and a copy of each among the preferences. When
/// both differ, the one that was saved later counts.
class HaoYouSaveEngine : public PreferencesSaveEngine
{
public:
    struct ArchivesIdBySaveFileDict : SerializableDictionary<Ref<SaveFile>, int>
    {
        DESCRIBE(ArchivesIdBySaveFileDict, SerializableDictionary, ())
    };

    int defaultArchivesId = 1; ///< From 1.
    // Files without an entry use defaultArchivesId, so files that are to be kept apart need
    // entries with different ids.
    ArchivesIdBySaveFileDict archivesIdBySaveFileDict;
    std::string archivesTitle;

    void Save(SaveFile* saveFile, const std::string& saveDataString) override;
    void Load(SaveFile* saveFile) override;
    void Delete(SaveFile* saveFile) override;
    bool GoBack(SaveFile* saveFile, const std::function<bool(const std::string& text)>& take) override;

protected:
    void DoInstall() override;

private:
    enum class Event
    {
        // For the upload of a later backup during a load, which the game did not ask for and is
        // not told about.
        None,
        SaveCompleted,
        DeleteCompleted
    };

    // Depends on the signed-in player as well as on the file's name.
    static std::string SaveFileToPreferencesKey(const SaveFile* saveFile);
    static bool CheckSdkIsReady();
    int SaveFileToArchivesId(SaveFile* saveFile) const;
    void SaveByHaoYouArchives(SaveFile* saveFile, const std::string& text, Event invokeEventType);
    void LoadByPreferences(SaveFile* saveFile);
    void OnArchiveSaved(SaveFile* saveFile, Event invokeEventType, bool success);
    void OnArchiveRead(SaveFile* saveFile, const StoreSdk::Answer& answer, const HykbV2GameArchives& archive);

    DESCRIBE(
        HaoYouSaveEngine, PreferencesSaveEngine, (defaultArchivesId, archivesIdBySaveFileDict, archivesTitle))
};

}
