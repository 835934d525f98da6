/*
 * Saves, loads and deletes save files on PS4 and Switch, turning the save string into bytes on the
 * way out and back again on the way in. Each request ends in the matching completion method with
 * the file and its success, and a null file counts as a failure. The PS4 engine can read and write
 * asynchronously through its proxy, while the Switch engine finishes within the call.
 */
#include "framework/scene/stores/ConsoleSaveEngines.h"
#include "engine/system/Device.h"
#include "framework/scene/stores/PS4SaveDataProxy.h"

namespace framework {

using Bytes = ConsoleSaveData::Bytes;

bool PS4SaveEngine::Available() const { return Device::RunningPlatform() == Platform::PS4; }

void PS4SaveEngine::DoInstall()
{
    PS4SaveDataProxy::Instance()->logInfo = logInfo;
    OnInstallationCompleted(true);
}

void PS4SaveEngine::Save(SaveFile* saveFile, const std::string& saveDataString)
{
    // An asynchronous write may end after the engine is gone, so the callback holds references and
    // drops the result if the engine no longer exists.
    auto end = [engine = Ref(this), file = Ref(saveFile)](bool success) {
        if (engine)
            engine->OnSaveCompleted({file, success, ""});
    };
    Bytes bytes = SaveDataUtils::DataStringToBytes(saveDataString);
    if (!saveFile)
        end(false);
    else if (asyncReadWrite)
        PS4SaveDataProxy::Instance()->WriteFileAsync(saveFile->Name(), std::move(bytes), end);
    else
        end(PS4SaveDataProxy::Instance()->WriteFile(saveFile->Name(), bytes));
}

void PS4SaveEngine::Load(SaveFile* saveFile)
{
    auto end = [engine = Ref(this), file = Ref(saveFile)](bool success, const Bytes& bytes) {
        if (engine)
            engine->OnLoadCompleted({file, success, ""}, SaveDataUtils::BytesToDataString(bytes));
    };
    if (!saveFile) {
        end(false, {});
    } else if (asyncReadWrite) {
        PS4SaveDataProxy::Instance()->ReadFileAsync(saveFile->Name(), end);
    } else {
        // No value means that the read failed. The completion then gets false and the string made
        // from no bytes.
        const std::optional<Bytes> bytes = PS4SaveDataProxy::Instance()->ReadFile(saveFile->Name());
        end(bytes.has_value(), bytes.value_or(Bytes()));
    }
}

void PS4SaveEngine::Delete(SaveFile* saveFile)
{
    // The null test comes first, so the name is not read from a missing file. Deleting ends within
    // the call even when asyncReadWrite is set.
    OnDeleteCompleted({saveFile, saveFile && PS4SaveDataProxy::Instance()->DeleteFile(saveFile->Name()), ""});
}

bool NsSaveEngine::Available() const { return Device::RunningPlatform() == Platform::Switch; }

// Reads the name without a test, so callers must rule out null first.
static std::string PathOf(const SaveFile* saveFile)
{
    return NsSaveEngine::FileNameToMountFilePath(saveFile->Name(), "save");
}

void NsSaveEngine::Save(SaveFile* saveFile, const std::string& saveDataString)
{
    const Bytes bytes = SaveDataUtils::DataStringToBytes(saveDataString);
    OnSaveCompleted(
        {saveFile, saveFile && ConsoleSaveData::Instance().Write("", PathOf(saveFile), bytes), ""});
}

void NsSaveEngine::Load(SaveFile* saveFile)
{
    const auto bytes = saveFile ? ConsoleSaveData::Instance().Read("", PathOf(saveFile)) : std::nullopt;
    OnLoadCompleted(
        {saveFile, bytes.has_value(), ""}, SaveDataUtils::BytesToDataString(bytes.value_or(Bytes())));
}

void NsSaveEngine::Delete(SaveFile* saveFile)
{
    OnDeleteCompleted({saveFile, saveFile && ConsoleSaveData::Instance().Delete("", PathOf(saveFile)), ""});
}

}
