/*
 * Answers the calls to store clouds without any cloud behind them. The storage proxy refuses
 * direct calls, while its asynchronous saver and the mobile engine still raise their completion
 * events, so that callers are not left waiting. The last two functions find the engine in use
 * through HybridSaveEngine.
 */
#include "framework/platforms/StoreSaveEngines.h"
#include "framework/platforms/ConsoleSaveData.h"
#include "framework/saves/SaveFile.h"
#include "framework/saves/engines/HybridSaveEngine.h"

namespace framework {

bool SteamCloudStorageProxy::Save(const std::string&, const std::string&) { return false; }
std::optional<std::string> SteamCloudStorageProxy::Load(const std::string&) { return {}; }
bool SteamCloudStorageProxy::Delete(const std::string&) { return false; }

SteamCloudStorageAsyncSaver* SteamCloudStorageProxy::SaveAsync(SaveFile* saveFile, const std::string& text)
{
    auto* saver =
        SceneObject::Make(Strings::Format("Cloud save {0}", saveFile))->Add<SteamCloudStorageAsyncSaver>();
    saver->saveFile = saveFile;
    saver->byteDatas = SaveDataUtils::DataStringToBytes(text);
    return saver;
}

void SteamCloudStorageAsyncSaver::Finish()
{
    // Raised before the object and the bytes go, so listeners can still read both from the saver.
    Completed.Raise(this);
    Destroy(object);
    byteDatas.clear();
}

// Nothing is ever written to the cloud, so nothing comes back from it either.
void MobileCloudSaveEngine::Save(SaveFile* saveFile, const std::string&)
{
    OnSaveStarted();
    OnSaveCompleted({saveFile, saveFile != nullptr, ""});
}

void MobileCloudSaveEngine::Load(SaveFile* saveFile) { OnLoadCompleted({saveFile, false, ""}, ""); }

void MobileCloudSaveEngine::Delete(SaveFile* saveFile)
{
    OnDeleteCompleted({saveFile, saveFile != nullptr, ""});
}

Routine MobileCloudSaveEngine::Installer::Install()
{
    // Keeps a change of scene from removing the object before the routine does so itself.
    KeepAcrossLoads(object);
    co_await FrameEnd();
    Destroy(object);
}

HuaWeiSaveEngine* HuaWeiSaveEngine::Instance()
{
    SaveEngine* engine = HybridSaveEngine::Instance().ActiveSaveEngine();
    return engine ? engine->As<HuaWeiSaveEngine>() : nullptr;
}

std::string HuaWeiSaveEngine::InstanceSaveDataJavaClassName()
{
    const HuaWeiSaveEngine* engine = Instance();
    // The class name depends on the package set in the engine in use, so without such an engine it
    // is empty.
    return engine ? engine->SaveDataJavaClassName() : "";
}

}
