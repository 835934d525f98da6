/*
 * Loads the scene that was named beforehand and swaps to it behind a screen transition. The name
 * is one static string, so it outlives the scene that set it; it has to be set before the
 * preloader starts, because OnStart runs Load at once. The agent at the end gives scenes methods
 * that only pass their wishes on to the static setters.
 */
#include "game/flow/PreloaderSceneController.h"
#include "engine/system/App.h"
#include "engine/system/Reset.h"
#include "framework/scene/GlobalScreenTransition.h"
#include "game/flow/TempGameData.h"
#include "game/stories/Story.h"

namespace game {

static std::string sceneName = "Home";
static ResetAtStart reset{PreloaderSceneController::SetPreloadSceneNameToHome};

const std::string& PreloaderSceneController::SceneName() { return sceneName; }

void PreloaderSceneController::SceneName(std::string value) { sceneName = std::move(value); }

void PreloaderSceneController::SetPreloadSceneNameForStory(Story* story)
{
    if (story)
        sceneName = story->SceneName();
}

Routine PreloaderSceneController::Load()
{
    const std::shared_ptr<SceneLoad> load = Scenes::LoadAsync(sceneName);
    // Holds the new scene back until the transition in is done; line order matters, as the read
    // already goes on behind the transition out.
    load->AllowActivation(false);
    co_await GlobalScreenTransition::Instance().TransitionOutRoutine();
    const float beginning = Time::Now();
    // A progress of 0.9 counts as read. Failure must end the wait too, or it could last forever.
    co_await While([&load] { return load->Progress() < 0.9f && !load->Failed(); });
    // Home is excluded, or a Home that fails would call Load again without end.
    if (load->Failed() && sceneName != "Home") {
        Log::Error(this, "The scene {0} can't be loaded: going home instead.", sceneName);
        SetPreloadSceneNameToHome();
        co_await Load();
        // The nested Load has done the whole change, so the failed load must not be activated.
        co_return;
    }
    co_await While(
        [this, beginning] { return App::IsEditor() && Time::Now() - beginning < editorMinWaitTime; });
    co_await GlobalScreenTransition::Instance().TransitionInRoutine();
    load->AllowActivation(true);
}

/// Lets scenes say where the preloader is to lead.
class PreloaderSceneAgent : public Component
{
public:
    void SetPreloadSceneName(const std::string& name) { PreloaderSceneController::SceneName(name); }
    void SetPreloadSceneNameForStory(Story* story)
    {
        PreloaderSceneController::SetPreloadSceneNameForStory(story);
    }
    void SetPreloadSceneNameForLevel(Story* story) { SetPreloadSceneNameForStory(story); }
    void SetPreloadSceneNameForCurrentStory() { SetPreloadSceneNameForStory(TempGameData::CurrentStory()); }
    void SetPreloadSceneNameForCurrentLevel() { SetPreloadSceneNameForCurrentStory(); }

    DESCRIBE(PreloaderSceneAgent, Component, (),
        (SetPreloadSceneName, SetPreloadSceneNameForStory, SetPreloadSceneNameForLevel,
            SetPreloadSceneNameForCurrentStory, SetPreloadSceneNameForCurrentLevel))
};

}
