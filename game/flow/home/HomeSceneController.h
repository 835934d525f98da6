#pragma once
#include "game/Game.h"

namespace framework {
class TreeTransitionElement;
}

namespace game {

/// Decides with which menu the home scene opens: the title, or the stories for somebody who comes from one.
class HomeSceneController : public Component
{
public:
    /// Outlives the scenes, until `GotoInitialMenu` has heeded it.
    static inline bool gotoStoriesOnStart = false;

    Ref<TreeTransitionElement> defaultInitialMenu, menuStories;
    BoundEvent<> onStartAtStories;

    void GotoInitialMenu();
    /// As they are now: another game may have been played meanwhile, or the save can be read again.
    void GotoStories();

    void OnStart() override;

    DESCRIBE(HomeSceneController, Component, (defaultInitialMenu, menuStories, onStartAtStories),
        (GotoInitialMenu, GotoStories))
};

}
