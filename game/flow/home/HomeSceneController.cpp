/*
 * Chooses the home scene's opening menu by a static flag that survives a scene load. GotoStories
 * sets it and loads the scene again if the save was reloaded; in the new scene OnStart raises its
 * event by the flag, and GotoInitialMenu uses it up.
 */
#include "game/flow/home/HomeSceneController.h"
#include "engine/system/Reset.h"
#include "framework/saves/SaveFile.h"
#include "framework/ui/menus/Selection.h"
#include "framework/ui/menus/TreeTransitionElement.h"
#include "framework/wiring/TransitionManager.h"

namespace game {

static ResetAtStart reset{[] { HomeSceneController::gotoStoriesOnStart = false; }};

void HomeSceneController::OnStart()
{
    if (gotoStoriesOnStart)
        onStartAtStories.Raise();
}

void HomeSceneController::GotoInitialMenu()
{
    // Cleared even when menuStories is not set, so that a request counts for one visit only.
    const bool wantsStories = std::exchange(gotoStoriesOnStart, false);
    const Ref<TreeTransitionElement> menu = wantsStories && menuStories ? menuStories : defaultInitialMenu;
    if (!menu)
        return;
    menu->Goto();
    if (menu == defaultInitialMenu || !menu->Transition())
        return;
    menu->Transition()->TransitionIn(true);
    if (!menu->GotoBackSelectedDisabled()) // Else whoever keeps something selected there comes first.
        Select(menu->GotoSelected(), true);
}

void HomeSceneController::GotoStories()
{
    if (SaveFileStorage::Active().Reload()) {
        // Set before the load, so that the new scene finds it.
        gotoStoriesOnStart = true;
        Scenes::Load(Scenes::Active().Name());
    } else if (menuStories) {
        menuStories->Goto();
    }
}

/// Lets a scene ask for the stories to be shown at the next visit home.
class HomeSceneControllerAgent : public Component
{
public:
    void SetGotoStoriesOnStart(bool value) { HomeSceneController::gotoStoriesOnStart = value; }

    DESCRIBE(HomeSceneControllerAgent, Component, (), (SetGotoStoriesOnStart))
};

}
