#pragma once
#include "framework/wiring/Events.h"
#include "framework/wiring/time/Easing.h"
#include "game/Game.h"

namespace engine {
class Button;
}

namespace framework {
class BoolBehaviour;
class RotateTransitionWidget;
class RoutineCommandBehavior;
class TransitionManager;
}

namespace game {

class StoryMissionDesign;

/// One card of the hand. It follows its placeholder in the row until it is chosen and flies away.
class MissionElement : public Component
{
public:
    Ref<Button> button;
    Ref<BoolBehaviour> isActiveElement;   ///< The player is looking at it.
    Ref<BoolBehaviour> isSelectedElement; ///< He has chosen it.
    Ref<RotateTransitionWidget> selectedRotateWidget;
    Ref<TransitionManager> dealTransition; ///< Brings it onto the table.
    EaseType easeType = EaseType::easeInOutCubic;
    float moveSpeed = 1;      ///< Thousands of units a second.
    FloatEvent OnElementMove; ///< With the seconds that the flight takes.
    Ref<Transform> buffPopupTarget;
    Ref<RoutineCommandBehavior> initBuffShowCommand, buffShowCommand;
    Ref<game::StoryMissionDesign> storyMissionDesign;

    game::StoryMissionDesign* StoryMissionDesign() const { return storyMissionDesign; }
    void StoryMissionDesign(game::StoryMissionDesign* value);
    /// His energy changes what it wins.
    bool IsModifiedByEnergy() const;
    void UpdateDisplay();

    bool IsActiveElement() const;
    void IsActiveElement(bool value);
    bool IsSelectedElement() const;
    void IsSelectedElement(bool value);
    // These two ask the hand.
    void SetAsActive();
    void SetAsSelected();

    Transform* PlaceHolder() const { return placeHolder; }
    void PlaceHolder(Transform* value);
    void UpdateSiblingIndexByIsActive();
    void SetSelectedRotateAngle(float angle);
    void Enter(float delay);
    /// Leaves the row.
    void Detach();
    /// Ends as the waypoint's child.
    Routine MoveElementTo(Ref<Transform> waypoint);

    bool BuffShowEnabled() const { return buffShowEnabled; }
    void BuffShowEnabled(bool value) { buffShowEnabled = value; }
    void DisplayBuffPerformance();

    void OnEnable() override { UpdateDisplay(); }
    void OnStart() override;

private:
    Ref<Transform> placeHolder;
    bool buffShowEnabled = false;

    DESCRIBE(MissionElement, Component,
        (button, isActiveElement, isSelectedElement, selectedRotateWidget, dealTransition, easeType,
            moveSpeed, OnElementMove, buffPopupTarget, initBuffShowCommand, buffShowCommand,
            storyMissionDesign),
        ((void(game::StoryMissionDesign*))StoryMissionDesign, SetAsActive, SetAsSelected,
            DisplayBuffPerformance, IsModifiedByEnergy, (void(Transform*))PlaceHolder,
            (bool() const)BuffShowEnabled))
};

}
