/*
 * Stands in front of one active engine and passes installing, saving, loading and deleting on to
 * it. At start-up the shared instance is loaded or made, a setting is selected, and the switch to
 * it installs its engine if the setting asks for that. Answers come back through the events that
 * ListenTo subscribes to, and the state here follows that of the active engine. Once the engine is
 * installed, the save in use is loaded, unless loadsWhenInstalled was cleared to skip that once.
 */
#include "framework/saves/engines/HybridSaveEngine.h"
#include "engine/system/BackgroundWork.h"
#include "engine/system/Reset.h"
#include "framework/saves/SaveFile.h"
#include "framework/saves/engines/SimpleSaveEngines.h"

namespace framework {

static Ref<HybridSaveEngine> instance;
static const ResetAtStart forget{[] { instance = nullptr; }};
static const StartUpWork chooseEngine{StartUpWork::BeforeFirstScene, HybridSaveEngine::Initialize};

bool HybridSaveEngine::SaveEngineSetting::IsValidChoice() const
{
    return engine && engine->Available() &&
        std::find(platforms.begin(), platforms.end(), Device::RunningPlatform()) != platforms.end();
}

HybridSaveEngine& HybridSaveEngine::Instance()
{
    if (instance)
        return *instance;
    instance = Resources::Load<HybridSaveEngine>("Save/hybrid_save_engine");
    if (instance) {
        if (instance->logInfo)
            Log::Info(instance, "Hybrid save engine loaded");
        return *instance;
    }
    instance = Create<HybridSaveEngine>("hybrid_save_engine", [](HybridSaveEngine& hybrid) {
        // This setting names no platform and so is no valid choice anywhere; it is selected as the
        // front of the list.
        hybrid.engineSettings.push_back(std::make_shared<SaveEngineSetting>(SaveEngineSetting{
            Create<PreferencesSaveEngine>("preferences_save_engine (created automatically)"), {}}));
    });
    Log::Warning("Cannot load hybrid save engine, a default hybrid save engine created");
    return *instance;
}

void HybridSaveEngine::Initialize()
{
    HybridSaveEngine& hybrid = Instance();
    hybrid.ActiveSaveEngineSetting(hybrid.AutoSelectSaveEngineSetting());
}

HybridSaveEngine::Setting HybridSaveEngine::AutoSelectSaveEngineSetting()
{
    if (logInfo)
        Log::Info(this, "{0} auto select SaveEngine.", *this);
    // The order of the list decides: with A for one platform and B for that one and a second, the
    // second gets B, the first gets A, and a third falls back to A.
    const auto fitting = std::find_if(engineSettings.begin(), engineSettings.end(),
        [](const Setting& setting) { return setting && setting->IsValidChoice(); });
    Setting chosen = fitting != engineSettings.end() ? *fitting
        : engineSettings.empty()                     ? nullptr
                                                     : engineSettings.front();
    // Reached with an empty list, or if the first setting is null or has no engine. The result
    // always has an engine, which the switch dereferences.
    if (!chosen || !chosen->engine) {
        chosen = std::make_shared<SaveEngineSetting>(
            SaveEngineSetting{Create<TempSaveEngine>("TempSaveEngine"), {}});
        Log::Warning(this, "Failed to select any SaveEngine from engineSettings, auto create TempSaveEngine");
    }
    if (logInfo)
        Log::Info(this, "Auto selected SaveEngine: {0}", chosen->engine);
    return chosen;
}

void HybridSaveEngine::ActiveSaveEngineSetting(const Setting& value)
{
    if (!value || value == activeEngineSetting)
        return;
    BackgroundWork::Finish(); // Or the old engine's answers would not be heard.
    if (const Ref<SaveEngine> old = ActiveSaveEngine()) {
        // Unsubscribing comes before uninstalling, so that the old engine's last state changes
        // don't reach the state kept here.
        ListenTo(*old, false);
        if (old->State() == StateTypes::Installed) {
            if (logInfo)
                Log::Info(this,
                    "Change activeSaveEngine while old engine not uninstalled. Uninstall old engine: {0}",
                    old);
            old->Uninstall();
        }
    }
    activeEngineSetting = value;
    SaveEngine& engine = *value->engine;
    State(engine.State());
    ListenTo(engine, true);
    if (logInfo)
        Log::Info(this, "Active engine changed to: {0}", engine);
    // Nothing is installed on this path, so no state change would start the load. On the other
    // path OnEngineStateChanged starts it.
    if (State() == StateTypes::Installed) {
        LoadIfWanted("switching to installed engine");
    } else if (value->autoInstallAndLoad) {
        if (logInfo)
            Log::Info(this, "{0} auto install.", *this);
        Install();
    }
}

void HybridSaveEngine::InstallWithoutLoading()
{
    // Cleared before Install, since an engine may complete its installation within that call.
    loadsWhenInstalled = false;
    if (State() == StateTypes::NotInstalled)
        Install();
}

void HybridSaveEngine::Save(SaveFile* saveFile, const std::string& saveDataString)
{
    // ListenTo doesn't subscribe to the start of a save, so it is told here, and first, as the
    // engine may complete within the call.
    OnSaveStarted();
    ActiveSaveEngine()->Save(saveFile, saveDataString);
}

void HybridSaveEngine::SaveInBackground(SaveFile* saveFile, const std::string& saveDataString)
{
    OnSaveStarted();
    ActiveSaveEngine()->SaveInBackground(saveFile, saveDataString);
}

void HybridSaveEngine::LogInfo() const
{
    for (const Setting& setting : engineSettings)
        Log::Info(this, "{0} platforms = {1}", setting->engine, setting->platforms);
}

void HybridSaveEngine::ListenTo(SaveEngine& engine, bool listens)
{
    auto change = [&](auto& event, auto handler) {
        listens ? event.Add(this, handler) : event.Remove(this, handler);
    };
    change(engine.StateChanged, &HybridSaveEngine::OnEngineStateChanged);
    change(engine.SaveCompleted, &HybridSaveEngine::OnEngineSaveCompleted);
    change(engine.LoadCompleted, &HybridSaveEngine::OnEngineLoadCompleted);
    change(engine.DeleteCompleted, &HybridSaveEngine::OnEngineDeleteCompleted);
}

void HybridSaveEngine::LoadIfWanted(std::string_view occasion)
{
    // Reading the flag also sets it again, so a skip counts once. It stands first in the condition
    // and is used up even where the setting doesn't load by itself.
    if (!std::exchange(loadsWhenInstalled, true) || !activeEngineSetting->autoInstallAndLoad)
        return;
    if (logInfo)
        Log::Info(this, "{0} auto load after {1} {2}", *this, occasion, ActiveSaveEngine());
    SaveFileStorage::Active().Load();
}

void HybridSaveEngine::OnEngineStateChanged(SaveEngine*, StateTypes currentState, StateTypes prevState)
{
    // The state that was left tells which operation ended, and the new one whether it succeeded:
    // Installing to NotInstalled is a failed installation.
    if (prevState == StateTypes::Uninstalling)
        OnUninstallationCompleted(currentState == StateTypes::NotInstalled);
    if (prevState == StateTypes::Installing)
        OnInstallationCompleted(currentState == StateTypes::Installed);
    State(currentState);
    // A skip that was asked for doesn't outlive a failed installation, so the next one loads
    // again.
    if (currentState == StateTypes::NotInstalled)
        loadsWhenInstalled = true;
    // An engine that could not be uninstalled has nothing new to tell, and the game may have gone on since.
    if (State() == StateTypes::Installed && prevState != StateTypes::Uninstalling)
        LoadIfWanted("installed");
}

}
