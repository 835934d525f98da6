/*
 * Chooses the folders for the running platform from a settings asset, and logs the choices that it
 * holds.
 */
#include "game/stories/photos/LocalStorageSettings.h"
#include "framework/wiring/Loaders.h"

namespace game {

std::string LocalStorageSettings::PathSettingOfPlatform::ToString() const
{
    return FullPath() + ". Platforms = " + ToText(platforms);
}

std::string LocalStorageSettings::PlatformDependentPathSetting::FullPath() const
{
    // The order of the entries matters: a platform listed in two of them gets the earlier, one
    // listed in none the default.
    for (const PathSettingOfPlatform& setting : pathSettingOfPlatforms)
        if (std::ranges::count(setting.platforms, Device::RunningPlatform()))
            return setting.FullPath();
    return defaultPathSetting.FullPath();
}

void LocalStorageSettings::PlatformDependentPathSetting::LogInfo() const
{
    Log::Info(defaultPathSetting.FullPath());
    for (const PathSettingOfPlatform& setting : pathSettingOfPlatforms)
        Log::Info(setting.ToString());
}

LocalStorageSettings& LocalStorageSettings::Instance()
{
    // Made on the first call and shared by all later ones; the asset must exist, as it is
    // dereferenced at once.
    static DataAssetResourcesLoader<LocalStorageSettings> loader{"local_storage_settings"};
    return *loader.Object();
}

void LocalStorageSettings::WarnSavePhotoNotEnabled(std::string_view savePhotoMethodName)
{
    // This only logs, so the caller itself has to skip the work.
    Log::Warning({}, "SavePhoto is not enabled. {0} will do nothing.", savePhotoMethodName);
}

void LocalStorageSettings::LogInfo() const
{
    photoPath.LogInfo();
    ugcPath.LogInfo();
}

}
