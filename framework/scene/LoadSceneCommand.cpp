/*
 * Loads a scene, if wanted behind a covered screen. The load can begin on start or on execution,
 * and is then held back until the cover is closed and activation is allowed. Since this command
 * may vanish with its scene, uncovering is left to a SceneTransitionFinisher that is kept across
 * loads.
 */
#include "framework/scene/LoadSceneCommand.h"
#include "engine/audio/Audio.h"
#include "engine/system/Reset.h"
#include "framework/scene/GlobalScreenTransition.h"

namespace framework {

namespace {

/// Outlives a load, to uncover the screen when the new scene is there.
class SceneTransitionFinisher : public Component
{
public:
    static void CreateInstance(
        const LoadSceneCommand::SceneTransition& sceneTransition, std::shared_ptr<SceneLoad> loadOperation)
    {
        // A finisher still at work is replaced, so that two of them don't steer the same cover.
        if (instance)
            Destroy(instance->object);
        SceneObject* host = SceneObject::Make("SceneTransitionFinisher");
        KeepAcrossLoads(host);
        instance = host->Add<SceneTransitionFinisher>();
        instance->sceneTransition = sceneTransition;
        instance->loadOperation = std::move(loadOperation);
    }

    void OnStart() override { StartRoutine("Finish", Finish()); }

private:
    Routine Finish()
    {
        // Without an operation there is nothing to wait for, and uncovering starts at once.
        co_await While([this] { return loadOperation && !loadOperation->IsDone(); });
        Ref<GlobalScreenTransition> screen = &GlobalScreenTransition::Instance();
        screen->TransitionOut();
        if (sceneTransition.fadeAudioListener) {
            co_await NextFrame();
            Audio::ListenerVolume(1);
        }
        co_await While([&] { return screen && !screen->IsStateOut(); });
        // Only now, because the way out still needs the duration and easing that CoverScreen may
        // have overridden.
        GlobalScreenTransition::RestoreDefaultTransitionProperties();
        Destroy(object);
    }

    static inline Ref<SceneTransitionFinisher> instance;
    static inline ResetAtStart reset{[] { instance = nullptr; }};
    LoadSceneCommand::SceneTransition sceneTransition;
    std::shared_ptr<SceneLoad> loadOperation;

    DESCRIBE(SceneTransitionFinisher, Component, ())
};

}

void LoadSceneCommand::CreateLoadSceneAsyncOperation()
{
    // An unfinished load is kept and goes on being used; one that is done may be replaced.
    if (loadOperation && !loadOperation->IsDone()) {
        Log::Warning(this, "Load Operation {0} is not null, cannot create another one!", sceneName);
        return;
    }
    loadOperation = Load();
    loadOperation->AllowActivation(false);
}

void LoadSceneCommand::ActivateAsyncLoadedScene()
{
    // Remembered as well as applied, so a call that comes before the routine reaches its end still
    // counts there.
    allowSceneActivation = true;
    if (loadOperation)
        loadOperation->AllowActivation(true);
}

void LoadSceneCommand::OnStart()
{
    if (loadSceneMethod == LoadSceneMethod::AsyncOnAwake)
        CreateLoadSceneAsyncOperation();
    RoutineCommandBehavior::OnStart();
}

Routine LoadSceneCommand::RoutineCommand()
{
    if (loadSceneMethod == LoadSceneMethod::AsyncOnExecute)
        CreateLoadSceneAsyncOperation();
    if (sceneTransition.enabled)
        co_await CoverScreen();
    // Waits for progress and not for IsDone, since activation may still be held back here and is
    // granted only further down.
    co_await While([this] { return loadOperation && loadOperation->Progress() < 0.9f; });

    if (std::exchange(isCovering, false))
        SceneTransitionFinisher::CreateInstance(sceneTransition, loadOperation);
    if (!loadOperation)
        Load();
    else if (allowSceneActivation)
        loadOperation->AllowActivation(true);
}

void LoadSceneCommand::OnStopped()
{
    // Stopped while covering, the command would leave the screen dark, so a finisher without a
    // load opens it again. The exchange makes sure that this happens once per cover.
    if (std::exchange(isCovering, false))
        SceneTransitionFinisher::CreateInstance(sceneTransition, nullptr);
}

std::shared_ptr<SceneLoad> LoadSceneCommand::Load()
{
    if (targetSceneType == TargetSceneTypes::SceneName)
        return Scenes::LoadAsync(sceneName);
    // With scene 3 active, a buildIndex of 1 loads scene 4 as an offset, but scene 1 as a plain
    // index.
    const int offset = targetSceneType == TargetSceneTypes::BuildIndexOffset ? Scenes::Active().Index() : 0;
    return Scenes::LoadAsync(offset + buildIndex);
}

Routine LoadSceneCommand::CoverScreen()
{
    GlobalScreenTransition& screen = GlobalScreenTransition::Instance();
    if (sceneTransition.overrideDurationIn)
        screen.DurationIn(sceneTransition.durationIn);
    if (sceneTransition.overrideEaseIn)
        screen.EaseIn(sceneTransition.easeIn);
    if (sceneTransition.overrideDurationOut)
        screen.DurationOut(sceneTransition.durationOut);
    if (sceneTransition.overrideEaseOut)
        screen.EaseOut(sceneTransition.easeOut);

    // Set before the cover starts to close, so that OnStopped can undo it from the first wait on.
    isCovering = true;
    // A cover that never closes must not keep the player from the next scene.
    const double latest = Time::ExactRealTime() + screen.DurationIn() + 1;
    screen.TransitionIn();
    Tweener volume(Audio::ListenerVolume(), 0, sceneTransition.durationIn, EaseType::easeOutCubic);
    while (!screen.IsStateIn() && Time::ExactRealTime() < latest) {
        co_await NextFrame();
        volume.TimeElapsed(volume.TimeElapsed() + Time::UnscaledDelta());
        if (sceneTransition.fadeAudioListener)
            Audio::ListenerVolume(volume.Value());
    }
}

}
