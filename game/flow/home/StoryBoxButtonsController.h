#pragma once
#include "framework/wiring/Getters.h"
#include "framework/wiring/TransitionManager.h"
#include "game/flow/home/StoryBoxButton.h"

namespace framework {
class TreeTransitionElement;
}

namespace game {

/// Runs the menu of stories: knows which box has the focus, begins at the most fitting one, and shows once
/// that a story was completed or unlocked.
class StoryBoxButtonsController : public Component
{
public:
    Ref<TreeTransitionElement> buttonsRoot;
    /// A click on a box only focuses it, and the confirm button chooses.
    Ref<BoolBehaviour> confirmButtonEnabled;
    Ref<GenericButton> confirmButton;
    float cutsceneStartDelay = 1, cutsceneFinishDelay = 1;
    StoryBoxEvent onFocusedStoryBoxChanged;
    StoryAssetEvent onStoryChosen; ///< Before the story has become the current one.
    Ref<BoolBehaviour> isPlayingCutscene, syncHasFocusedButton;
    bool logInfo = false;

    const std::vector<Ref<StoryBoxButton>>& ChildButtons();
    StoryBoxButton* FocusedButton() const { return focusedButton; }
    void FocusedButton(StoryBoxButton* value);
    bool ConfirmButtonEnabled() const { return BoolBehaviour::Get(confirmButtonEnabled, false); }
    void ConfirmButtonEnabled(bool value) { BoolBehaviour::Set(confirmButtonEnabled, value); }
    bool IsPlayingCutscene() const { return BoolBehaviour::Get(isPlayingCutscene, false); }
    void IsPlayingCutscene(bool value) { BoolBehaviour::Set(isPlayingCutscene, value); }

    void OnStart() override;
    void OnFrame() override;

private:
    using Buttons = std::vector<Ref<StoryBoxButton>>;

    void Preselect();
    Buttons FirstButtonsOf(bool (*isWanted)(Story&));
    Routine PlayCutscenes();
    void OnMenuComing(TransitionManager*, bool, TransitionManager::StateTypes);
    void OnMenuGoing(TransitionManager*, bool, TransitionManager::StateTypes);
    void OnChosen(StoryBoxButton* button);
    void OnConfirmed(GenericButton*);

    ComponentsGetter<StoryBoxButton> childButtonsGetter;
    Ref<StoryBoxButton> focusedButton, chosenButton;

    DESCRIBE(StoryBoxButtonsController, Component,
        (buttonsRoot, confirmButtonEnabled, confirmButton, cutsceneStartDelay, cutsceneFinishDelay,
            onFocusedStoryBoxChanged, onStoryChosen, isPlayingCutscene, syncHasFocusedButton, logInfo),
        ((void(StoryBoxButton*))FocusedButton, (void(bool))ConfirmButtonEnabled,
            (void(bool))IsPlayingCutscene))
};

}
