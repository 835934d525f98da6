/*
 * Writes each save to the preferences first and then to an archive at the store, and on loading
 * takes whichever of the two was saved later. Answers of the store go through MainThread::Post
 * before the engine acts on them. LoadByPreferences leaves a mark in the preferences when the game
 * goes on without having read an archive. While that mark stands, Save reads the archive before
 * writing, and Release puts a copy of its content on the disk before it may be replaced. In the
 * editor, and until the store has started successfully, only the preferences are used.
 */
#include "framework/platforms/HaoYouSaveEngine.h"
#include "engine/system/App.h"
#include "engine/system/Files.h"
#include "engine/system/MainThread.h"
#include "engine/system/Preferences.h"
#include "framework/saves/SaveSeal.h"

namespace framework {

using SdkState = StoreSdk::SdkStateType;

namespace {

/// Toolbox: Tells the engine when the store has started.
class InstallProgressWatcher : public Component
{
public:
    // The engine may be gone before the store has started; OnFrame then ends without telling
    // anyone.
    Ref<HaoYouSaveEngine> haoYouSaveEngine;

    // Polls until the state is Fail or Success, which relies on the unfinished states being
    // ordered before Fail. It then removes its own object, so that the engine is told once.
    void OnFrame() override
    {
        if (StoreSdk::CurrentSdkState < SdkState::Fail)
            return;
        const bool success = StoreSdk::CurrentSdkState == SdkState::Success;
        Destroy(object);
        if (!haoYouSaveEngine)
            return;
        Log::Info(this, "Haoyou save engine install waiting finished. Install success = {0}", success);
        haoYouSaveEngine->OnInstallationCompleted(success);
    }

    DESCRIBE(InstallProgressWatcher, Component, ())
};

/// When a text was saved; very long ago if it doesn't say.
DateTime SavedAt(const std::string& text)
{
    SaveData data;
    // Damaged text must not stop a load, so the error is swallowed and the text is compared as an
    // old one.
    try {
        data.Json(text);
    } catch (const JsonError&) {
    }
    return SaveFile::GetMetaDataFromSaveData(&data).LastSaveUtcDateTime();
}

/// Set from when the game went on without an archive until that was read. It outlives the run, as the local
/// backup does that would otherwise replace the archive.
std::string UnreadKey(int archiveId) { return Strings::Format("unread_archive_{0}", archiveId); }

/// Whether an archive may be replaced: one that the game never loaded only when a copy of it is on the disk.
bool Release(int archiveId, const std::string& content)
{
    // Without the mark no copy is asked for, and an empty archive has nothing worth keeping.
    if (Preferences::Has(UnreadKey(archiveId)) && !content.empty()) {
        // The checksum gives differing contents files of their own, so a later copy does not
        // normally overwrite an earlier one, while the same content lands in the same file again.
        const std::string path =
            Strings::Format("Saves/archive-{0}.unread-{1}.dat", archiveId, SaveSeal::ChecksumOf(content));
        // When the copy fails the mark stays, so the archive remains protected and the next Save
        // tries again.
        if (!Files::WriteText(path, content))
            return false;
        Log::Warning({}, "The save in the cloud could not be loaded before and is kept as {0}", path);
    }
    // The mark may go only now that the copy is written or not needed.
    Preferences::Delete(UnreadKey(archiveId));
    return true;
}

/// The answer comes on the main thread.
void ReadArchive(int id, std::function<void(const StoreSdk::Answer&, const HykbV2GameArchives&)> listener)
{
    StoreSdk::Instance().ReadArchive(
        id, [listener](const StoreSdk::Answer& answer, const HykbV2GameArchives& archive) {
            if (answer.success)
                Log::Info({}, "Read success (UI thread): bean = {0}", archive.id);
            else
                Log::Info({}, "Read failed (UI thread): msg = {0}", answer.message);
            // The copies taken by [=] matter: answer and archive are references that belong to the
            // store's call, which can be over before the posted function runs.
            MainThread::Post([=] {
                Log::Info({}, "Invoke read completed event in main thread: success = {0}", answer.success);
                listener(answer, archive);
            });
        });
}

}

// Puts the player's id in front, so that two players on one device don't share a backup: user 42
// and a file named slot give 42-slot. Without a user, or before the store has started, the key is
// just slot, so it can change during a run. A null file counts as one with an empty name.
std::string HaoYouSaveEngine::SaveFileToPreferencesKey(const SaveFile* saveFile)
{
    const std::string name = saveFile ? saveFile->Name() : "";
    const auto user =
        StoreSdk::CurrentSdkState == SdkState::Success ? StoreSdk::Instance().GetUser() : std::nullopt;
    return user ? user->userId + "-" + name : name;
}

int HaoYouSaveEngine::SaveFileToArchivesId(SaveFile* saveFile) const
{
    return archivesIdBySaveFileDict.Get(saveFile, defaultArchivesId);
}

bool HaoYouSaveEngine::CheckSdkIsReady()
{
    const bool isReady = StoreSdk::CurrentSdkState == SdkState::Success;
    if (!isReady)
        Log::Warning(
            {}, "Haoyou sdk is not initialized ({0}), cannot call archives api.", StoreSdk::CurrentSdkState);
    return isReady;
}

// When the store has already finished starting, the installation completes within this call;
// otherwise the watcher completes it in a later frame.
void HaoYouSaveEngine::DoInstall()
{
    if (StoreSdk::CurrentSdkState >= SdkState::Fail) {
        OnInstallationCompleted(StoreSdk::CurrentSdkState == SdkState::Success);
        return;
    }
    Log::Info(this, "Install haoyou save engine while sdk state = {0}. Wait for sdk initialization.",
        StoreSdk::CurrentSdkState);
    SceneObject* watcher = SceneObject::Make("HaoYouSaveEngine install progress watcher");
    // The watcher has to outlive a change of scene, or a store that starts late would leave the
    // installation waiting for good.
    KeepAcrossLoads(watcher);
    watcher->Add<InstallProgressWatcher>()->haoYouSaveEngine = this;
}

// The backup is written before the store is asked, so the text is kept even if the store fails or
// doesn't answer. OnSaveCompleted follows within the call or after the store's answer, depending
// on the branch.
void HaoYouSaveEngine::Save(SaveFile* saveFile, const std::string& saveDataString)
{
    OnSaveStarted();
    const std::string key = SaveFileToPreferencesKey(saveFile);
    Log::Info(this, "Save to preferences as local backup: key = {0}", key);
    PreferencesSave(key, saveDataString);
    if (App::IsEditor()) {
        Log::Info(this, "Editor skip HaoYou archives save to avoid error.");
        OnSaveCompleted({saveFile, true, ""});
    } else if (!CheckSdkIsReady()) {
        // Reported as failed although the backup was written, because the archive did not get the
        // text.
        OnSaveCompleted({saveFile, false, ""});
    } else if (const int id = SaveFileToArchivesId(saveFile); !Preferences::Has(UnreadKey(id))) {
        SaveByHaoYouArchives(saveFile, saveDataString, Event::SaveCompleted);
    } else {
        // An earlier load passed this archive over, so its content is read and kept before it is
        // replaced. If either step fails, the save counts as failed, the mark stays and the next
        // Save comes here again. The key is captured so that the backup read later is the one
        // under which this call wrote.
        ReadArchive(id,
            [engine = Ref(this), file = Ref(saveFile), id, key](
                const StoreSdk::Answer& answer, const HykbV2GameArchives& archive) {
                if (!engine)
                    return;
                // The backup is the newest text, whatever was saved or deleted meanwhile.
                if (answer.success && Release(id, archive.content))
                    engine->SaveByHaoYouArchives(
                        file, PreferencesLoad(key).value_or(""), Event::SaveCompleted);
                else
                    engine->OnSaveCompleted({file, false, ""});
            });
    }
}

void HaoYouSaveEngine::Delete(SaveFile* saveFile)
{
    const std::string key = SaveFileToPreferencesKey(saveFile);
    Log::Info(this, "Delete local backup from preferences: key = {0}", key);
    PreferencesDelete(key);
    if (App::IsEditor()) {
        Log::Info(this, "Editor skip HaoYou archives delete to avoid error.");
        OnDeleteCompleted({saveFile, true, ""});
    } else if (CheckSdkIsReady()) {
        // The archive is not removed but overwritten with an empty text; the event type makes the
        // answer raise the delete event instead of the save event.
        SaveByHaoYouArchives(saveFile, "", Event::DeleteCompleted);
    } else {
        OnDeleteCompleted({saveFile, false, ""});
    }
}

// The store answers on a thread of its own.
void HaoYouSaveEngine::SaveByHaoYouArchives(
    SaveFile* saveFile, const std::string& text, Event invokeEventType)
{
    const HykbV2GameArchives archive{SaveFileToArchivesId(saveFile), archivesTitle, text};
    Log::Info(
        this, "Save by archives: id = {0}, invokeEvent = {1}", archive.id, static_cast<int>(invokeEventType));
    // The engine or the file can be destroyed before the answer comes, hence the Refs. The engine
    // is tested inside the posted function, right before it is used.
    StoreSdk::Instance().SaveArchive(
        archive, [engine = Ref(this), file = Ref(saveFile), invokeEventType](const StoreSdk::Answer& answer) {
            if (answer.success)
                Log::Info({}, "Save archives success (UI thread)");
            else
                Log::Warning({}, "Save archives failed (UI thread): code = {0}, msg = {1}", answer.code,
                    answer.message);
            MainThread::Post([=] {
                Log::Info({}, "Invoke save completed event in main thread: success = {0}", answer.success);
                if (engine)
                    engine->OnArchiveSaved(file, invokeEventType, answer.success);
            });
        });
}

// Event::None matches neither case, so an upload that a load began on its own raises no event.
void HaoYouSaveEngine::OnArchiveSaved(SaveFile* saveFile, Event invokeEventType, bool success)
{
    if (invokeEventType == Event::SaveCompleted)
        OnSaveCompleted({saveFile, success, ""});
    if (invokeEventType == Event::DeleteCompleted)
        OnDeleteCompleted({saveFile, success, ""});
}

void HaoYouSaveEngine::Load(SaveFile* saveFile)
{
    if (App::IsEditor() || !CheckSdkIsReady()) {
        Log::Info(this,
            App::IsEditor() ? "Editor skip HaoYou archives load. Load from preferences."
                            : "Cannot read archives now. Load from preferences.");
        LoadByPreferences(saveFile);
        return;
    }
    ReadArchive(SaveFileToArchivesId(saveFile),
        [engine = Ref(this), file = Ref(saveFile)](
            const StoreSdk::Answer& answer, const HykbV2GameArchives& archive) {
            if (engine)
                engine->OnArchiveRead(file, answer, archive);
        });
}

// Offers the backup without asking the store. The result is true only if there is a backup and
// take accepts it; without one, take is not called.
bool HaoYouSaveEngine::GoBack(SaveFile* saveFile, const std::function<bool(const std::string& text)>& take)
{
    const auto backup = PreferencesLoad(SaveFileToPreferencesKey(saveFile));
    return backup && take(*backup);
}

void HaoYouSaveEngine::LoadByPreferences(SaveFile* saveFile)
{
    const std::string key = SaveFileToPreferencesKey(saveFile);
    // Set even if no backup is found: the game then starts without knowing the archive, and its
    // next save must not replace that unseen.
    Preferences::SetInt(UnreadKey(SaveFileToArchivesId(saveFile)), 1);
    const auto text = PreferencesLoad(key);
    Log::Info(this, "Load from preferences: key = {0}, result = {1}", key, text ? "Success" : "Fail");
    OnLoadCompleted({saveFile, text.has_value(), text ? "" : "Preferences loading faild. Key = " + key},
        text.value_or(""));
}

void HaoYouSaveEngine::OnArchiveRead(
    SaveFile* saveFile, const StoreSdk::Answer& answer, const HykbV2GameArchives& archive)
{
    if (!answer.success) {
        Log::Warning(this,
            "Read archives failed (code = {0}, msg = {1})! Load backup data from local preferences",
            answer.code, answer.message);
        LoadByPreferences(saveFile);
        return;
    }
    Log::Info(this, "Read archives success: id = {0}, title = {1}, updateTime = {2}", archive.id,
        archive.title, archive.updateTime);
    const auto backup = PreferencesLoad(SaveFileToPreferencesKey(saveFile));
    const DateTime backupTime = backup ? SavedAt(*backup) : DateTime();
    Log::Info(this, "Read the backup to compare the last save times: key = {0}, result = {1}",
        SaveFileToPreferencesKey(saveFile), backup ? "Success" : "Fail");
    const DateTime cloudTime = SavedAt(archive.content);
    // Only a strictly later backup wins. One from 12:05 beats an archive from 12:00, but if both
    // are from 12:00 the archive is loaded.
    const bool backupIsLater = backup && backupTime > cloudTime;
    const int id = SaveFileToArchivesId(saveFile);
    if (!backupIsLater) {
        // The game is about to get the archive's own content, so nothing unread is left to
        // protect.
        Preferences::Delete(UnreadKey(id));
    } else if (Release(id, archive.content)) {
        Log::Warning(this,
            "The local backup ({0}) is later than the save in the cloud ({1}). It is used, and "
            "saved to the cloud.",
            backupTime.ToLocal(), cloudTime.ToLocal());
        // The load below doesn't wait for this upload. If it fails, the backup is still the later
        // one, and the next load that compares the two sends it again.
        SaveByHaoYouArchives(saveFile, *backup, Event::None);
    }
    // If Release failed, the backup is used all the same, but the archive is left as it is and
    // stays marked.
    OnLoadCompleted({saveFile, true, ""}, backupIsLater ? *backup : archive.content);
}

}
