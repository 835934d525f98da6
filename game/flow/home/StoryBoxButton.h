#pragma once
#include "game/flow/home/StoryBox.h"

namespace framework {
class GenericButton;
class UiIsPressingNumberSync;
class UiIsSelectedNumberSync;
}

namespace game {

class RectMatchWorldBounds;
class StoryBoxButtonsController;

/// The button that lies over a story's box, and by which the story is chosen.
class StoryBoxButton : public AgentBehaviour<Story>
{
public:
    struct ButtonInfo
    {
        Ref<GenericButton> button;
        Ref<UiIsSelectedNumberSync> isSelected;
        Ref<UiIsPressingNumberSync> isPressing;

        DESCRIBE(ButtonInfo, void, (button, isSelected, isPressing))
    };

    Ref<StoryBox> storyBox;
    ButtonInfo boxButtonInfo;
    Ref<BoolBehaviour> isFocused, syncHasChosen;
    Ref<RectMatchWorldBounds> rectMatchWorldBounds;
    int cheatOpenClickTimes = 10; ///< So many clicks in a row open a locked story, for developers.

    /// Before the story has become the current one.
    Event<StoryBoxButton*> Chosen;

    StoryBox* Box() const { return storyBox; }
    StoryBoxButtonsController* Controller() const { return controller; }
    void Controller(StoryBoxButtonsController* value);
    bool IsFoucesd() const { return BoolBehaviour::Get(isFocused, false); }
    void IsFoucesd(bool value) { BoolBehaviour::Set(isFocused, value); }
    bool IsSelected() const;
    bool IsPressing() const;
    bool ConfirmButtonEnabled() const;
    bool CheatOpenEnabled() const { return cheatOpenEnabled; }
    void CheatOpenEnabled(bool value) { cheatOpenEnabled = value; }

    /// Makes an unlocked story the current one and the preloader's target. Loading the preloader is up to the
    /// scene.
    void Choose();
    void OverrideBoxIsPressing(bool value);

    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override { HandOnStory(); }
    void OnFrame() override;
    void OnDisable() override { StopListening(); }

private:
    void OnActorChanged(Ref<Story> previous) override;
    void HandOnStory();
    void OnClicked(GenericButton*);
    void StopListening();

    Ref<StoryBoxButtonsController> controller;
    bool cheatOpenEnabled = false;
    int cheatOpenClickCounter = 0;

    DESCRIBE(StoryBoxButton, AgentBehaviour<Story>,
        (storyBox, boxButtonInfo, isFocused, syncHasChosen, rectMatchWorldBounds, cheatOpenClickTimes),
        (Choose, OverrideBoxIsPressing, (void(bool))CheatOpenEnabled, Box,
            (void(StoryBoxButtonsController*))Controller, (bool() const)IsFoucesd, IsSelected, IsPressing,
            ConfirmButtonEnabled))
};

}
