/*
 * Passes reading, writing, checking and deleting of files on to ConsoleSaveData, after turning the
 * folder's name into that of a known folder. GetByDirName looks up the settings for the name and
 * keeps one mounter for each folder in a shared map. The asynchronous versions wait for the next
 * frame and then make the same blocking call.
 */
#include "framework/platforms/PS4SaveDataProxy.h"
#include "engine/system/Reset.h"
#include "framework/wiring/Loaders.h"

namespace framework {

static std::map<std::string, Ref<PS4SaveDataMounter>> mounterByDirNameDict;
// Drops the mounters of an earlier run, so that they are made anew on demand.
static const ResetAtStart forgetProxy{[] { mounterByDirNameDict.clear(); }};

PS4SaveDataProxySettings& PS4SaveDataProxySettings::Instance()
{
    static DataAssetResourcesLoader<PS4SaveDataProxySettings> instanceLoader("ps4_save_data_proxy_settings");
    return *instanceLoader.Object();
}

// The first entry with the name wins. An empty name skips the list, so it gives the default even
// if an entry was left without a name.
const PS4SaveDataMounter::Settings& PS4SaveDataProxySettings::GetMounterSettings(
    const std::string& dirName) const
{
    for (const PS4SaveDataMounter::Settings& settings : otherMounterSettings)
        if (!dirName.empty() && settings.dirName == dirName)
            return settings;
    return defaultMounterSettings;
}

PS4SaveDataMounter* PS4SaveDataMounter::GetByDirName(const std::string& dirName)
{
    const Settings& settings = PS4SaveDataProxySettings::Instance().GetMounterSettings(dirName);
    // The map is keyed by the name in the settings, not by the one asked for. If the default
    // folder is Main, then an empty name, Main and an unknown name all share the mounter under
    // Main.
    Ref<PS4SaveDataMounter>& mounter = mounterByDirNameDict[settings.dirName];
    if (!mounter)
        mounter = CreateInstance(settings);
    return mounter;
}

PS4SaveDataMounter* PS4SaveDataMounter::CreateInstance(const Settings& settings)
{
    SceneObject* object = SceneObject::Make("PS4SaveDataMounter " + settings.dirName);
    // The map hands out the same mounter throughout the run, so its object must survive a change
    // of scene.
    KeepAcrossLoads(object);
    auto* mounter = object->Add<PS4SaveDataMounter>();
    mounter->settings = settings;
    return mounter;
}

void PS4SaveDataProxy::Initialize()
{
    if (hasInitialized)
        Log::Warning(this, "Has initialized SaveData lib before.");
    hasInitialized = true;
}

// Can be called repeatedly without the warning that a second Initialize gives.
void PS4SaveDataProxy::InitializeIfNotYet()
{
    if (!hasInitialized)
        Initialize();
}

std::optional<PS4SaveDataProxy::Bytes> PS4SaveDataProxy::ReadFile(
    const std::string& mountDirName, const std::string& fileName)
{
    return ConsoleSaveData::Instance().Read(
        PS4SaveDataMounter::GetByDirName(mountDirName)->DirName(), fileName);
}

bool PS4SaveDataProxy::WriteFile(
    const std::string& mountDirName, const std::string& fileName, const Bytes& bytes)
{
    return ConsoleSaveData::Instance().Write(
        PS4SaveDataMounter::GetByDirName(mountDirName)->DirName(), fileName, bytes);
}

bool PS4SaveDataProxy::FileExists(const std::string& mountDirName, const std::string& fileName)
{
    return ConsoleSaveData::Instance().Exists(
        PS4SaveDataMounter::GetByDirName(mountDirName)->DirName(), fileName);
}

bool PS4SaveDataProxy::DeleteFile(const std::string& mountDirName, const std::string& fileName)
{
    return ConsoleSaveData::Instance().Delete(
        PS4SaveDataMounter::GetByDirName(mountDirName)->DirName(), fileName);
}

void PS4SaveDataProxy::ReadFileAsync(
    const std::string& mountDirName, const std::string& fileName, FileReadCompletedHandler handler)
{
    StartRoutine("Read", Read(mountDirName, fileName, std::move(handler)));
}

void PS4SaveDataProxy::WriteFileAsync(const std::string& mountDirName, const std::string& fileName,
    Bytes bytes, FileWriteCompletedHandler handler)
{
    StartRoutine("Write", Write(mountDirName, fileName, std::move(bytes), std::move(handler)));
}

// The parameters are values because the routine goes on after the caller has returned; references
// to the caller's strings could dangle by then.
Routine PS4SaveDataProxy::Read(
    std::string mountDirName, std::string fileName, FileReadCompletedHandler handler)
{
    co_await NextFrame();
    const std::optional<Bytes> bytes = ReadFile(mountDirName, fileName);
    // A failed read also hands over empty bytes, so only the flag tells it from an empty file.
    handler(bytes.has_value(), bytes.value_or(Bytes()));
}

Routine PS4SaveDataProxy::Write(
    std::string mountDirName, std::string fileName, Bytes bytes, FileWriteCompletedHandler handler)
{
    co_await NextFrame();
    // The handler is called without a test, so it must not be an empty function.
    handler(WriteFile(mountDirName, fileName, bytes));
}

}
