#pragma once
#include "framework/languages/Localization.h"
#include "framework/wiring/Events.h"
#include "game/Game.h"

namespace framework {
class BoolBehaviour;
class TemplateSpawner;
class TransitionManager;
}

namespace game {

class StoryMission;
class StoryMissionActing;
class StoryMissionAction;

/// The line that tells of one action.
class StoryMissionActionDisplayer : public LanguageChangeAwareBehavior
{
public:
    bool formatTextParams = false; ///< Props and hashtags get their colour.
    StringEvent onDescriptionChanged;

    TransitionManager* Transition() const;
    void Display(
        StoryMission* mission, std::shared_ptr<StoryMissionAction> action, std::string actionTextFormat);
    /// Shows it at once.
    void Continue();

    void ResponseToLanguage(LocalizationLanguageTypes) override;
    void OnDisable() override;

private:
    std::string Description() const;

    Ref<StoryMission> displayingStoryMission;
    std::shared_ptr<StoryMissionAction> displayingAction;
    std::string displayingActionTextFormat;

    DESCRIBE(StoryMissionActionDisplayer, LanguageChangeAwareBehavior,
        (formatTextParams, onDescriptionChanged), (Continue, Transition))
};

/// The sheet on which an acting is told: its story, and a line for each action as it happens. The lines take
/// their places at once, so that nothing moves when they come.
class StoryMissionActingDisplayer : public Component
{
public:
    StringEvent onStoryChanged;
    Ref<TransitionManager> actionsRootTransition; ///< In while there are lines, or will be.
    Ref<TemplateSpawner> actionDisplayerSpawner;
    Ref<BoolBehaviour> readyToContinue;
    bool skipWaitByContinue = false;

    TransitionManager* Transition() const;
    bool ReadyToContinue() const;
    void ReadyToContinue(bool value);

    void DisplayStory(StoryMission* mission, std::shared_ptr<StoryMissionActing> acting);
    void DisplayAction(StoryMission* mission, const std::shared_ptr<StoryMissionAction>& action);
    /// Goes on to the next acting, or hurries this one. Whoever sees all of its lines needn't press again.
    void Continue();
    void OnFrame() override;

private:
    StoryMissionActionDisplayer* WriteLine(size_t index, const std::shared_ptr<StoryMissionAction>& action);
    void UpdateActionsRoot() const;

    std::vector<Ref<StoryMissionActionDisplayer>> actionDisplayers; ///< Those told, and then those to come.
    size_t toldActions = 0;
    Ref<StoryMission> displayingMission;
    std::shared_ptr<StoryMissionActing> displayingActing;
    bool isHurried = false;
    bool goesOnWhenReady = false; ///< No line has come since he pressed.

    DESCRIBE(StoryMissionActingDisplayer, Component,
        (onStoryChanged, actionsRootTransition, actionDisplayerSpawner, readyToContinue, skipWaitByContinue),
        (Continue, Transition))
};

}
