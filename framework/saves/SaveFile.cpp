/*
 * Holds a game's save document in memory and exchanges it with the store through HybridSaveEngine,
 * which answers by events. Saving notes the play time, seals the document into lastJson and hands
 * that text over; loading checks the seal and can fall back to an earlier save, the document in
 * memory or a cleared one. Amend, Reload and RevertUnsavedChanges all start from lastJson, which
 * may be ahead of the store until a save has succeeded. SaveFileStorage finds the save file assets
 * and picks the active one.
 */
#include "framework/saves/SaveFile.h"
#include "engine/system/App.h"
#include "engine/system/BackgroundWork.h"
#include "engine/system/Files.h"
#include "engine/system/Reset.h"
#include "framework/saves/SaveSeal.h"
#include "framework/saves/engines/HybridSaveEngine.h"
#include "framework/wiring/Messenger.h"
#include <cassert>

namespace framework {

DateTime SaveFile::MetaData::LastSaveUtcDateTime() const
{
    // Text that yields no date gives 9 May 1985 instead, so callers needn't handle a missing one.
    return DateTime::FromBinaryText(lastSaveUtcDateTimeBinaryString).value_or(DateTime(1985, 5, 9));
}

std::string SaveFile::MetaData::ToString() const
{
    // The cast keeps the fraction of the hours: 5400 seconds show as 1.500h, where whole numbers
    // would give 1.
    return Strings::Format("(lastSaveLocalTime = {0}, playTime = {1}s / {2:0.000}h)",
        LastSaveUtcDateTime().ToLocal(), playTimeInSeconds, static_cast<float>(playTimeInSeconds) / 3600);
}

SaveFile::MetaData SaveFile::GetMetaDataFromSaveData(SaveData* data)
{
    // The result is a copy, so a changed record has to be put back with SetJsonObject, as
    // NoteTimes does.
    const auto found = data ? data->GetJsonObject<MetaData>(MetaDataSaveKey) : nullptr;
    return found ? *found : MetaData();
}

std::shared_ptr<SaveData> SaveFile::SlotOf(SaveData& root, const std::string& key)
{
    std::shared_ptr<SaveData> slot = root.GetJsonObject<SaveData>(key);
    if (!slot)
        root.SetJsonObject(key, slot = std::make_shared<SaveData>());
    return slot;
}

void SaveFile::ActiveSlotName(const std::string& value)
{
    if (value == activeSlotName)
        return;
    activeSlotName = value;
    // Set before the broadcast, so that a listener asking for Data() already gets the new slot.
    activeSlotKey = KeyOf(value);
    Tell(MessageSaveSlotChanged, {});
    if (logInfo)
        Log::Info(this, "ActiveSlotName changed to {0}.", value);
}

void SaveFile::NoteTimes()
{
    auto meta = std::make_shared<MetaData>(RootMetaData());
    meta->LastSaveUtcDateTime(DateTime::UtcNow());
    // With 100 seconds on record and 12.6 since the last save, 12.6 is rounded to 13 and 113 is
    // stored. A negative sum is stored as 0.
    meta->playTimeInSeconds =
        std::max(0, TruncateToInt(meta->playTimeInSeconds + Round(double(PlayTimeSinceLastSave()))));
    // Without this the next save would count the same seconds again.
    ResetPlayTimeCounter();
    rootData->SetJsonObject(MetaDataSaveKey, meta);
    if (logInfo)
        Log::Info(this, "Save SaveFile: <{0}>, meta = {1}, ", Name(), *meta);
}

void SaveFile::Save()
{
    // True means that the document has just been replaced by the save found again, so there is
    // nothing left to store.
    if (ReturnToUnread())
        return;
    NoteTimes();
    // The exchange leaves whenSaved empty, so work added from now on waits for the next save.
    // PrepareToStore runs before the argument lastJson is read, so the engine gets the new text.
    PrepareToStore(*rootData, std::exchange(whenSaved, {})).Save(this, lastJson);
}

void SaveFile::SaveInBackground()
{
    if (ReturnToUnread())
        return;
    NoteTimes();
    PrepareToStore(*rootData, std::exchange(whenSaved, {})).SaveInBackground(this, lastJson);
}

void SaveFile::Amend(const std::function<void(const std::shared_ptr<SaveData>& saved)>& change)
{
    if (lastJson.empty()) {
        Log::Warning(this, "A save that was never loaded or saved can't be amended.");
        return;
    }
    if (isStandIn)
        return; // Nothing worth keeping has been done yet, and there is a save that is.
    // A separate document is built from the last text, which keeps unsaved changes of rootData out
    // of this save.
    const auto saved = std::make_shared<SaveData>(lastJson);
    change(activeSlotName.empty() ? saved : SlotOf(*saved, activeSlotKey));
    auto meta = std::make_shared<MetaData>(GetMetaDataFromSaveData(saved.get()));
    // Only the date is renewed. The seconds played since the last save stay with the living
    // counter, and the next full save adds them.
    meta->LastSaveUtcDateTime(DateTime::UtcNow());
    saved->SetJsonObject(MetaDataSaveKey, meta);
    // No work is handed over: what waits in whenSaved belongs to the living document, which isn't
    // being saved here. The next full save writes rootData, so a change meant to last must be made
    // there too.
    PrepareToStore(*saved).SaveInBackground(this, lastJson);
}

SaveEngine& SaveFile::PrepareToStore(SaveData& root, Works then)
{
    // From here on lastJson holds the new text, although nothing is written yet. If writing fails,
    // it is the copy that WriteAgain sends.
    lastJson = SaveSeal::Close(root);
    assert(SaveSeal::IsWhole(lastJson));
    // Pushed even when empty, because OnEngineSaved takes one entry off the front for each answer.
    whenEachSaved.push_back(std::move(then));
    HybridSaveEngine& engine = HybridSaveEngine::Instance();
    // Only the first save under way adds the handler, and the last answer removes it; a second one
    // would handle each answer twice.
    if (saving++ == 0)
        engine.SaveCompleted.Add(this, &SaveFile::OnEngineSaved);
    return engine;
}

void SaveFile::WriteAgain()
{
    // The empty change sends lastJson again with a new date and seal. While a save is under way
    // its own answer will settle isUnwritten, so nothing is sent.
    if (isUnwritten && saving == 0)
        Amend([](const std::shared_ptr<SaveData>&) {});
}

bool SaveFile::ReturnToUnread()
{
    if (!isStandIn)
        return false;
    isStandIn = false;
    const std::string before = lastJson;
    LoadOr(Fallback::Memory);
    const bool isStillUnread = lastJson == before;
    if (isStillUnread)
        return false;
    Log::Warning(
        this, "The save can be read again, and takes the place of the game that was begun without it.");
    // Reported as failed because the save that was asked for isn't made. OnEngineLoaded has
    // already raised LoadCompleted.
    SaveCompleted.Raise(this, false, "The save was found again.");
    if (!App::IsQuitting())
        Scenes::Load(Scenes::Active().Name());
    return true;
}

void SaveFile::Load() { LoadOr(Fallback::WhatIsLeft); }

bool SaveFile::Reload()
{
    BackgroundWork::Finish(); // Only then is it known how the last save went.
    const std::string before = lastJson;
    // Nothing in memory is worth keeping yet, so a full load with all its fallbacks is right here.
    if (loadedTimes == 0 || isStandIn) {
        Load();
        return lastJson != before;
    }
    RevertUnsavedChanges();
    // The newest save is in memory or still on its way, and reading the store now could bring back
    // an older one. The load is therefore counted and announced without asking the engine.
    if (isUnwritten || saving > 0) {
        WriteAgain();
        ++loadedTimes;
        LoadCompleted.Raise(this, true, "");
        return false;
    }
    const std::string reverted = lastJson;
    LoadOr(Fallback::Memory);
    // Reverting puts the protected values back and so may change lastJson by itself. Equal to
    // before means that the store had the same save; equal to reverted means that nothing was
    // taken from it.
    return lastJson != before && lastJson != reverted;
}

void SaveFile::LoadOr(Fallback wanted)
{
    if (logInfo)
        Log::Info(this, "Load SaveFile: <{0}>", Name());
    fallback = wanted;
    HybridSaveEngine& engine = HybridSaveEngine::Instance();
    if (loading++ == 0)
        engine.LoadCompleted.Add(this, &SaveFile::OnEngineLoaded);
    engine.Load(this);
}

void SaveFile::Delete()
{
    if (logInfo)
        Log::Info(this, "Delete SaveFile: <{0}>", Name());
    HybridSaveEngine& engine = HybridSaveEngine::Instance();
    if (deleting++ == 0)
        engine.DeleteCompleted.Add(this, &SaveFile::OnEngineDeleted);
    // Neither rootData nor lastJson is touched, so a later Save stores the game again.
    engine.Delete(this);
}

void SaveFile::OnEngineSaved(SaveEngine* engine, const Result& result)
{
    // The engine is shared by the save files, so answers meant for others arrive here too.
    if (result.saveFile != this)
        return;
    assert(std::ssize(whenEachSaved) == saving); // Each save is answered once, in order.
    if (--saving == 0)
        engine->SaveCompleted.Remove(this, &SaveFile::OnEngineSaved);
    isUnwritten = !result.success;
    LogEnd("save", result);
    // Taken off the queue before any of it runs, since such work may itself start another save and
    // add to the queue.
    Works then = std::move(whenEachSaved.front());
    whenEachSaved.pop_front();
    // After a failure the work goes back in front of what was added since, so the next full save
    // takes it up in the old order.
    if (isUnwritten)
        whenSaved.insert(whenSaved.begin(), then.begin(), then.end());
    else
        for (const auto& work : then)
            work();
    SaveCompleted.Raise(this, result.success, result.message);
}

void SaveFile::OnEngineDeleted(SaveEngine* engine, const Result& result)
{
    if (result.saveFile != this)
        return;
    if (--deleting == 0)
        engine->DeleteCompleted.Remove(this, &SaveFile::OnEngineDeleted);
    LogEnd("delete", result);
    DeleteCompleted.Raise(this, result.success, result.message);
}

void SaveFile::OnEngineLoaded(SaveEngine* engine, const Result& result, const std::string& text)
{
    if (result.saveFile != this)
        return;
    // A copy, so that success and message can be changed below to tell how reading the text went.
    auto [file, success, message, isBehind] = result;
    const bool keeps = std::exchange(fallback, Fallback::WhatIsLeft) == Fallback::Memory;
    // When memory is to be kept, only a whole and current save may replace it. Otherwise ReadBest
    // also settles for an earlier or a damaged one.
    if (keeps)
        success = success && !isBehind && ReadIfWhole(text, message);
    else if (success && !text.empty())
        success = ReadBest(*engine, text, message);
    if (--loading == 0)
        engine->LoadCompleted.Remove(this, &SaveFile::OnEngineLoaded);
    ++loadedTimes;
    isStandIn = isBehind && !keeps;
    // There are four ends: memory stays as it is, the text was read, the store was empty, or
    // loading failed and the document is cleared.
    if (keeps && !success) {
        if (logInfo)
            Log::Info(this, "SaveFile <{0}> stays as it is in memory.", Name());
    } else if (success && !text.empty()) {
        if (logInfo)
            Log::Info(this, "SaveFile <{0}> updated with successfully loaded save data string. meta = {1}",
                Name(), RootMetaData());
        // A save made by another version is copied aside, since the next save will carry this
        // version's seal.
        if (const std::string version = SaveSeal::VersionOf(*rootData);
            !version.empty() && version != App::Version())
            KeepCopy("version-" + version, lastJson);
    } else if (success) {
        lastJson = rootData->Json(); // The store has nothing yet, so the game goes on with what it has.
    } else {
        if (logInfo)
            Log::Info(this, "Clear SaveFile <{0}> because loading failed.", Name());
        Clear();
    }
    LoadCompleted.Raise(this, success, message);
}

/// A piece torn out of a text can take the seal with it and still leave JSON, but hardly a value for each
/// key.
static bool HasValueForEachKey(const SaveData& data)
{
    // Keys and values stand in two lists of the same order, so three keys with two values show
    // that a piece is gone.
    auto isEven = [](const auto& table) { return table.keys.size() == table.values.size(); };
    return isEven(data.ints) && isEven(data.floats) && isEven(data.strings) && isEven(data.jsonStrings);
}

bool SaveFile::ReadBest(SaveEngine& engine, const std::string& text, std::string& problem)
{
    const bool isReadable = Read(text, problem);
    // IsWhole also accepts a text without any seal, so the tables are checked as well.
    if (isReadable && SaveSeal::IsWhole(text) && HasValueForEachKey(*rootData))
        return true;
    // A damaged save that can be read is better than an earlier one that is damaged too.
    auto take = [&](const std::string& earlier) {
        // An unreadable save gives way to any earlier one that can be read, but a readable one
        // only to an earlier one that is whole.
        return !earlier.empty() && (!isReadable || SaveSeal::IsWhole(earlier)) && Read(earlier, problem);
    };
    if (engine.GoBack(this, take)) {
        problem.clear();
        return true;
    }
    // The checksum in the name sends the same damaged text to the same path each time, and
    // different texts to different ones.
    KeepCopy("damaged-" + SaveSeal::ChecksumOf(text), text);
    // A damaged but readable text stays in use; false makes OnEngineLoaded clear the document.
    return isReadable;
}

bool SaveFile::ReadIfWhole(const std::string& text, std::string& problem)
{
    if (text.empty() || !SaveSeal::IsWhole(text))
        return false;
    // The tables can be checked only once the text is in rootData, so the former text is kept to
    // be read back in on failure.
    const std::string before = lastJson;
    if (Read(text, problem) && HasValueForEachKey(*rootData))
        return true;
    SetRootDataJson(before);
    return false;
}

bool SaveFile::Read(const std::string& text, std::string& problem)
{
    try {
        // Parsing comes first in SetRootDataJson, so when it throws, lastJson and whenSaved are
        // still the old ones.
        SetRootDataJson(text);
        return true;
    } catch (const JsonError& error) {
        problem = error.what();
        return false;
    }
}

void SaveFile::KeepCopy(const std::string& reason, const std::string& text) const
{
    // The version comes from the save and may be anything.
    const std::string name = Files::IsPlainName(reason) && reason.size() < 64 ? reason : "copy";
    const std::string path = Strings::Format("Saves/{0}.{1}.dat", Name(), name);
    // A copy that can't be written is only logged, and the load goes on.
    const FileResult written = Files::WriteText(path, text);
    if (written)
        Log::Warning(this, "A copy of the loaded save is kept as {0}", path);
    else
        Log::Warning(this, "No copy of the loaded save could be kept. {0}", written.message);
}

void SaveFile::LogEnd(const char* operation, const Result& result) const
{
    const std::string line = Strings::Format("SaveFile <{0}> {1} completed. Success = {2}{3}", Name(),
        operation, result.success, result.message.empty() ? "" : ", Message = " + result.message);
    // Failures are logged even when logInfo is off.
    if (!result.success)
        Log::Warning(this, line);
    else if (logInfo)
        Log::Info(this, "{0}", line);
}

// Whoever fails to hear it must not keep a load from its end.
void SaveFile::Tell(const char* message, const AnyValue& data) const
{
    try {
        Messenger::Broadcast(message, data, MessengerMode::DONT_REQUIRE_LISTENER);
    } catch (...) {
        Log::CaughtException(this);
    }
}

void SaveFile::Clear()
{
    if (logInfo)
        Log::Info(this, "Clear SaveFile: <{0}>", Name());
    // Must come before the document is emptied, or there would be nothing left to restore.
    valuesProtector.SaveProtectedValues();
    whenSaved.clear();
    rootData->Clear();
    valuesProtector.RestoreProtectedValues();
    // Reverting after this leads back to the cleared document, not to the stored save, which stays
    // until the next Save.
    lastJson = rootData->Json();
    ResetPlayTimeCounter();
    Tell(MessageDataCleared, this);
}

void SaveFile::ClearAndSave()
{
    Clear();
    Save();
}

void SaveFile::RevertUnsavedChanges()
{
    if (lastJson.empty()) {
        if (logInfo)
            Log::Info(this, "Cannot revert unsaved changes, lastJson is empty.");
        return;
    }
    if (logInfo)
        Log::Info(this, "SaveFile <{0}> RevertUnsavedChanges", Name());
    valuesProtector.SaveProtectedValues();
    whenSaved.clear();
    rootData->Json(lastJson);
    valuesProtector.RestoreProtectedValues();
    // Taken anew because the restored values may differ from those in the old text.
    lastJson = rootData->Json();
}

void SaveFile::SetRootDataJson(const std::string& json)
{
    rootData->Json(json);
    // This work waited for a document that has now been replaced, so it is dropped.
    whenSaved.clear();
    lastJson = json;
}

void SaveFile::LoadFromTextAsset(TextFile* textAsset)
{
    if (!textAsset)
        return;
    // Unlike Read, this lets a JsonError through, before anything is announced or saved.
    SetRootDataJson(textAsset->text);
    LoadCompleted.Raise(this, true, "");
    SaveFileStorage::Active().Save();
    Scenes::Load(Scenes::Active().Name());
}

void SaveFile::CopyToClipboard()
{
    // Text edited outside would no longer match its checksum, while text without a seal passes as
    // whole. The next save adds a new seal.
    SaveSeal::Remove(*rootData);
    const std::string json = rootData->Json();
    App::ClipboardText(json);
    Log::Info(this, "SaveFile <{0}> json data copied to clipboard. Size = {1:0.00} KB", Name(),
        static_cast<float>(json.size()) / 1024);
}

void SaveFile::PasteFromClipboard()
{
    // The pasted text also becomes lastJson, so reverting returns to it, but it isn't stored until
    // the next save.
    SetRootDataJson(App::ClipboardText());
    LoadCompleted.Raise(this, true, "");
}

static constexpr const char* folder = "Save/Files";
static constexpr const char* formerFolder = "Save/Slots";

// The list is kept until its first entry turns null, and is then loaded again. It is never
// returned empty, which Active relies on.
const std::vector<Ref<SaveFile>>& SaveFileStorage::All()
{
    // Assets end with the run of the game.
    if (!all.empty() && all.front())
        return all;
    all = Resources::LoadAll<SaveFile>(folder);
    if (all.empty()) {
        all = Resources::LoadAll<SaveFile>(formerFolder);
        if (!all.empty())
            Log::Warning({}, "SaveFile loaded from legacy Resources path: {0}. Please use the new path: {1}.",
                formerFolder, folder);
    }
    if (all.empty()) {
        Log::Warning({},
            "Failed to load any SaveSlots at Resources path: {0}. A [default] slot will be created.", folder);
        // Marked as default so that Active finds it by the usual search.
        all.push_back(Create<SaveFile>("default", [](SaveFile& file) { file.isDefault = true; }));
        Log::Warning({}, "Default SaveFile created: {0}", all.front()->Name());
    }
    return all;
}

SaveFile& SaveFileStorage::Active()
{
    if (active)
        return *active;
    const auto& files = All();
    // If several are marked, the first one wins.
    const auto marked =
        std::find_if(files.begin(), files.end(), [](const auto& file) { return file->isDefault; });
    active = marked != files.end() ? *marked : files.front();
    if (marked == files.end())
        Log::Warning(
            {}, "No SaveFile is marked as isDefault. The 1st one:{0} will be picked", active->Name());
    return *active;
}

SaveFile* SaveFileStorage::GetSaveFile(std::string_view fileName)
{
    for (const Ref<SaveFile>& file : All())
        if (file->Name() == fileName)
            return file;
    return nullptr;
}

}
