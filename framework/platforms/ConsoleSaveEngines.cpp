/*
 * Saves, loads and deletes files in the save data of two consoles and reports the outcomes through
 * the engines' completion methods. Loads tell a guard how they went, and saves ask it for leave
 * first, so that a save which is there but could not be loaded is copied aside before it is
 * overwritten. For this, Load and Save must name a file to the guard in the same way.
 */
#include "framework/platforms/ConsoleSaveEngines.h"
#include "engine/system/Device.h"
#include "framework/platforms/PS4SaveDataProxy.h"
#include "framework/saves/SaveSeal.h"

namespace framework {

using Bytes = ConsoleSaveData::Bytes;

// Gives leave to overwrite a file: at once if it is known or isn't there, otherwise only after its
// content was written under another name.
bool UnreadSaveGuard::Release(const std::string& folder, const std::string& file)
{
    if (isKnown[file])
        return true;
    ConsoleSaveData& console = ConsoleSaveData::Instance();
    const std::optional<Bytes> bytes = console.Read(folder, file);
    // Failing to read isn't enough, as a file may exist and still be unreadable; such a file must
    // not be overwritten.
    if (!bytes && !console.Exists(folder, file))
        return isKnown[file] = true;
    // With the checksum in the name, trying again with the same content doesn't add another copy.
    const std::string kept =
        file + ".unread-" + SaveSeal::ChecksumOf(SaveDataUtils::BytesToDataString(bytes.value_or(Bytes())));
    const bool isKept = bytes && console.Write(folder, kept, *bytes);
    if (isKept)
        Log::Warning({}, "The save could not be loaded before and is kept as {0}", kept);
    else
        Log::Warning({}, "Nothing is saved, as {0} can be neither loaded nor kept", file);
    // A refusal isn't final: the entry stays false, so the next save tries again.
    return isKnown[file] = isKept;
}

bool PS4SaveEngine::Available() const { return Device::RunningPlatform() == Platform::PS4; }

void PS4SaveEngine::DoInstall()
{
    PS4SaveDataProxy::Instance()->logInfo = logInfo;
    OnInstallationCompleted(true);
}

void PS4SaveEngine::Save(SaveFile* saveFile, const std::string& saveDataString)
{
    // Refs, as an asynchronous write may end after the engine or the file is gone.
    auto end = [engine = Ref(this), file = Ref(saveFile)](bool success) {
        if (engine)
            engine->OnSaveCompleted({file, success, ""});
    };
    Bytes bytes = SaveDataUtils::DataStringToBytes(saveDataString);
    if (!saveFile || !guard.Release(PS4SaveDataMounter::GetByDirName("")->DirName(), saveFile->Name()))
        end(false);
    else if (asyncReadWrite)
        PS4SaveDataProxy::Instance()->WriteFileAsync(saveFile->Name(), std::move(bytes), end);
    else
        end(PS4SaveDataProxy::Instance()->WriteFile(saveFile->Name(), bytes));
}

void PS4SaveEngine::Load(SaveFile* saveFile)
{
    auto end = [engine = Ref(this), file = Ref(saveFile)](bool success, const Bytes& bytes) {
        if (!engine)
            return;
        // Comes before OnLoadCompleted, so that a save made in answer to it finds the guard up to
        // date.
        if (file)
            engine->guard.NoteLoad(file->Name(), success);
        engine->OnLoadCompleted({file, success, ""}, SaveDataUtils::BytesToDataString(bytes));
    };
    if (!saveFile) {
        end(false, {});
    } else if (asyncReadWrite) {
        PS4SaveDataProxy::Instance()->ReadFileAsync(saveFile->Name(), end);
    } else {
        const std::optional<Bytes> bytes = PS4SaveDataProxy::Instance()->ReadFile(saveFile->Name());
        end(bytes.has_value(), bytes.value_or(Bytes()));
    }
}

void PS4SaveEngine::Delete(SaveFile* saveFile)
{
    OnDeleteCompleted({saveFile, saveFile && PS4SaveDataProxy::Instance()->DeleteFile(saveFile->Name()), ""});
}

bool NsSaveEngine::Available() const { return Device::RunningPlatform() == Platform::Switch; }

// Dereferences its argument, so callers check for null first.
static std::string PathOf(const SaveFile* saveFile)
{
    return NsSaveEngine::FileNameToMountFilePath(saveFile->Name(), "save");
}

void NsSaveEngine::Save(SaveFile* saveFile, const std::string& saveDataString)
{
    const Bytes bytes = SaveDataUtils::DataStringToBytes(saveDataString);
    // The order counts: a null file stops before PathOf, and a refusal by the guard before Write.
    const bool success = saveFile && guard.Release("", PathOf(saveFile)) &&
        ConsoleSaveData::Instance().Write("", PathOf(saveFile), bytes);
    OnSaveCompleted({saveFile, success, ""});
}

void NsSaveEngine::Load(SaveFile* saveFile)
{
    const auto bytes = saveFile ? ConsoleSaveData::Instance().Read("", PathOf(saveFile)) : std::nullopt;
    if (saveFile)
        guard.NoteLoad(PathOf(saveFile), bytes.has_value());
    OnLoadCompleted(
        {saveFile, bytes.has_value(), ""}, SaveDataUtils::BytesToDataString(bytes.value_or(Bytes())));
}

void NsSaveEngine::Delete(SaveFile* saveFile)
{
    OnDeleteCompleted({saveFile, saveFile && ConsoleSaveData::Instance().Delete("", PathOf(saveFile)), ""});
}

}
