#pragma once
#include "framework/saves/engines/SaveEngine.h"
#include "framework/wiring/MachineNames.h"

namespace framework {

/// The engine that the game saves with. It chooses one of several for the running platform before the first
/// scene is loaded, hands everything on to it, and tells what that one tells.
class HybridSaveEngine : public SaveEngine
{
public:
    struct SaveEngineSetting
    {
        Ref<SaveEngine> engine;
        std::vector<Platform> platforms;
        bool autoInstallAndLoad = true;

        bool IsValidChoice() const;

        DESCRIBE(SaveEngineSetting, void, (engine, platforms, autoInstallAndLoad), (IsValidChoice))
    };
    using Setting = std::shared_ptr<SaveEngineSetting>;

    std::vector<Setting> engineSettings; ///< The first one serves where none fits.

    static HybridSaveEngine& Instance();
    /// Chooses an engine and installs it; then the save in use is loaded.
    static void Initialize();
    Setting AutoSelectSaveEngineSetting();

    const Setting& ActiveSaveEngineSetting() const { return activeEngineSetting; }
    void ActiveSaveEngineSetting(const Setting& value);
    Ref<SaveEngine> ActiveSaveEngine() const
    {
        return activeEngineSetting ? activeEngineSetting->engine : nullptr;
    }
    /// For those who have something in memory that must not be replaced by what was saved before.
    void InstallWithoutLoading();

    bool Available() const override { return true; }
    void Save(SaveFile* saveFile, const std::string& saveDataString) override;
    void SaveInBackground(SaveFile* saveFile, const std::string& saveDataString) override;
    void Load(SaveFile* saveFile) override { ActiveSaveEngine()->Load(saveFile); }
    void Delete(SaveFile* saveFile) override { ActiveSaveEngine()->Delete(saveFile); }
    bool GoBack(SaveFile* saveFile, const std::function<bool(const std::string& text)>& take) override
    {
        return ActiveSaveEngine()->GoBack(saveFile, take);
    }

    void LogInfo() const;

protected:
    void DoInstall() override { ActiveSaveEngine()->Install(); }
    void DoUninstall() override { ActiveSaveEngine()->Uninstall(); }

private:
    void ListenTo(SaveEngine& engine, bool listens);
    void LoadIfWanted(std::string_view occasion);
    void OnEngineStateChanged(SaveEngine* engine, StateTypes currentState, StateTypes prevState);
    void OnEngineSaveCompleted(SaveEngine*, const Result& result) { OnSaveCompleted(result); }
    void OnEngineDeleteCompleted(SaveEngine*, const Result& result) { OnDeleteCompleted(result); }
    void OnEngineLoadCompleted(SaveEngine*, const Result& result, const std::string& text)
    {
        OnLoadCompleted(result, text);
    }

    Setting activeEngineSetting;
    bool loadsWhenInstalled = true;

    DESCRIBE(HybridSaveEngine, SaveEngine, (engineSettings), (LogInfo, ActiveSaveEngine))
};

}
