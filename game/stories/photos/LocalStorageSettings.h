#pragma once
#include "framework/saves/engines/LocalFileSaveEngine.h"
#include "framework/wiring/MachineNames.h"
#include "game/Game.h"

namespace game {

/// Whether photos are kept at all, and in which folders they and the player's skins lie.
class LocalStorageSettings : public DataAsset
{
public:
    struct PathSettingOfPlatform : LocalFilePathConfigure
    {
        std::vector<Platform> platforms;

        std::string ToString() const;

        DESCRIBE(PathSettingOfPlatform, LocalFilePathConfigure, (platforms))
    };

    struct PlatformDependentPathSetting
    {
        LocalFilePathConfigure defaultPathSetting;
        std::vector<PathSettingOfPlatform> pathSettingOfPlatforms; ///< The first that fits counts.

        std::string FullPath() const;
        void LogInfo() const;

        DESCRIBE(PlatformDependentPathSetting, void, (defaultPathSetting, pathSettingOfPlatforms))
    };

    bool savePhotoEnabled = true; ///< Off: no photo file is written, read or looked for.
    PlatformDependentPathSetting photoPath, ugcPath;

    static LocalStorageSettings& Instance();
    static bool SavePhotoEnabled() { return Instance().savePhotoEnabled; }
    static std::string PhotoPath() { return Instance().photoPath.FullPath(); }
    static std::string UgcPath() { return Instance().ugcPath.FullPath(); }
    static void WarnSavePhotoNotEnabled(std::string_view savePhotoMethodName);

    void LogInfo() const;

private:
    DESCRIBE(LocalStorageSettings, DataAsset, (savePhotoEnabled, photoPath, ugcPath), (LogInfo))
};

}
