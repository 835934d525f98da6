#pragma once
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "framework/wiring/time/Easing.h"

namespace framework {

/// Loads a scene in place of the others, behind a covered screen if wanted.
class LoadSceneCommand : public RoutineCommandBehavior
{
public:
    enum class TargetSceneTypes
    {
        SceneName,
        BuildIndexOffset, ///< So many places further in the project's list than the active scene.
        BuildIndex
    };
    enum class LoadSceneMethod
    {
        LoadScene,      ///< At once, in one step.
        AsyncOnExecute, ///< In the background, from when the command executes.
        AsyncOnAwake    ///< In the background, from when the component starts.
    };

    /// How the screen is covered, and uncovered when the scene is there. Times and eases count where their
    /// override is on.
    struct SceneTransition
    {
        bool enabled = false;
        bool overrideDurationIn = false;
        float durationIn = 0.5f;
        bool overrideEaseIn = false;
        EaseType easeIn = EaseType::easeOutSine;
        bool overrideDurationOut = false;
        float durationOut = 0.5f;
        bool overrideEaseOut = false;
        EaseType easeOut = EaseType::easeInSine;
        bool fadeAudioListener = true;

        DESCRIBE(SceneTransition, void,
            (enabled, overrideDurationIn, durationIn, overrideEaseIn, easeIn, overrideDurationOut,
                durationOut, overrideEaseOut, easeOut, fadeAudioListener))
    };

    TargetSceneTypes targetSceneType = TargetSceneTypes::SceneName;
    std::string sceneName = "Home";
    int buildIndex = 1;
    LoadSceneMethod loadSceneMethod = LoadSceneMethod::LoadScene;
    /// Else a scene loaded in the background waits for `ActivateAsyncLoadedScene`.
    bool allowSceneActivation = false;
    SceneTransition sceneTransition;

    const std::string& SceneName() const { return sceneName; }
    void SceneName(const std::string& value) { sceneName = value; }
    void SetScreenTransitionDurationIn(float value) { sceneTransition.durationIn = value; }
    void SetScreenTransitionDurationOut(float value) { sceneTransition.durationOut = value; }

    void CreateLoadSceneAsyncOperation();
    void ActivateAsyncLoadedScene();

    void OnStart() override;

protected:
    Routine RoutineCommand() override;
    void OnStopped() override;

private:
    std::shared_ptr<SceneLoad> Load();
    Routine CoverScreen();

    std::shared_ptr<SceneLoad> loadOperation;
    bool isCovering = false; ///< And nobody else will uncover the screen yet.

    DESCRIBE(LoadSceneCommand, RoutineCommandBehavior,
        (targetSceneType, sceneName, buildIndex, loadSceneMethod, allowSceneActivation, sceneTransition),
        ((void(const std::string&))SceneName, SetScreenTransitionDurationIn, SetScreenTransitionDurationOut,
            CreateLoadSceneAsyncOperation, ActivateAsyncLoadedScene))
};
DESCRIBE_ENUM(LoadSceneCommand::TargetSceneTypes, SceneName, BuildIndexOffset, BuildIndex)
DESCRIBE_ENUM(LoadSceneCommand::LoadSceneMethod, LoadScene, AsyncOnExecute, AsyncOnAwake)

}
