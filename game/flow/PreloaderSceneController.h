#pragma once
#include "game/Game.h"

namespace game {

class Story;

/// Shows the loading screen while the next scene is read. Whoever changes scenes names that one here, then
/// loads "Preloader".
class PreloaderSceneController : public Component
{
public:
    float editorMinWaitTime = 3; ///< In an editor the screen stays so long, so that one can look at it.

    static const std::string& SceneName();
    static void SceneName(std::string value);
    /// No story changes nothing.
    static void SetPreloadSceneNameForStory(Story* story);
    static void SetPreloadSceneNameToHome() { SceneName("Home"); }

    void OnStart() override { StartRoutine("Load", Load()); }

private:
    Routine Load();

    DESCRIBE(PreloaderSceneController, Component, (editorMinWaitTime))
};

}
