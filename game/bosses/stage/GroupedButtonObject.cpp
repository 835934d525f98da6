/*
 * Keeps the pressed and locked state of buttons and finds out when a whole group is pressed. While
 * enabled, a button listens to the members of its group, so a change in one makes each listener
 * check them all and raise its own AllPressed. The group is gathered once and kept. A trigger
 * component passes the events of one button on to the scene.
 */
#include "game/bosses/stage/GroupedButtonObject.h"

namespace game {

void GroupedButtonObject::IsPressed(bool value)
{
    // A locked button never reaches the exchange and keeps its state. Setting the same value twice
    // raises one event.
    if (!isLocked && std::exchange(isPressed, value) != value)
        StateChanged.Raise(this);
}

void GroupedButtonObject::IsLocked(bool value)
{
    // Unlocking raises the event too, not just locking.
    if (std::exchange(isLocked, value) != value)
        StateChanged.Raise(this);
}

void GroupedButtonObject::IsAllPressed(bool value)
{
    for (GroupedButtonObject* member : AllButtonObjects())
        if (member)
            member->isPressed = value;
}

float GroupedButtonObject::PressProgress()
{
    const List& members = AllButtonObjects();
    // Members that are gone count as pressed: of four, with one gone and one pressed, the progress
    // is 0.5.
    const auto pressed = static_cast<float>(std::ranges::count_if(members, IsNoHindrance));
    return members.empty() ? 0 : pressed / static_cast<float>(members.size());
}

const GroupedButtonObject::List& GroupedButtonObject::AllButtonObjects()
{
    // Gathered once, so OnDisable stops listening to the same members that OnEnable began with.
    if (!allButtonObjects) {
        const SceneObject* root = object;
        // Depth 0 is the object itself and 1 its parent; the climb ends early at an object without
        // a parent.
        for (int i = 0; i < groupDepth && root->Parent(); ++i)
            root = root->Parent();
        const auto members = root->GetAllBelow<GroupedButtonObject>();
        allButtonObjects.emplace(members.begin(), members.end());
    }
    return *allButtonObjects;
}

void GroupedButtonObject::HandleStateChanged(GroupedButtonObject*)
{
    // Asked on each change, so locking a button in a fully pressed group raises AllPressed again.
    if (IsAllPressed())
        AllPressed.Raise(this);
}

void GroupedButtonObject::OnEnable()
{
    for (GroupedButtonObject* member : AllButtonObjects())
        if (member)
            member->StateChanged.Add(this, &GroupedButtonObject::HandleStateChanged);
}

void GroupedButtonObject::OnDisable()
{
    for (GroupedButtonObject* member : AllButtonObjects())
        if (member)
            member->StateChanged.Remove(this, &GroupedButtonObject::HandleStateChanged);
}

/// Tells scenes what happens to a grouped button.
class GroupedButtonObjectEventTrigger : public Component
{
public:
    Ref<GroupedButtonObject> buttonObject; ///< None: the one on or above its object.
    BoundEvent<> onPress, onLock, onRelease, onAllPress;

    void OnEnable() override
    {
        // The button found is kept, so OnDisable removes the listeners from the same one.
        if (!buttonObject && !(buttonObject = GetAbove<GroupedButtonObject>()))
            return;
        buttonObject->StateChanged.Add(this, &GroupedButtonObjectEventTrigger::TellState);
        buttonObject->AllPressed.Add(this, &GroupedButtonObjectEventTrigger::TellAllPressed);
    }
    void OnDisable() override
    {
        if (!buttonObject)
            return;
        buttonObject->StateChanged.Remove(this, &GroupedButtonObjectEventTrigger::TellState);
        buttonObject->AllPressed.Remove(this, &GroupedButtonObjectEventTrigger::TellAllPressed);
    }

private:
    // A lock outweighs a press: locking a pressed button tells onLock, and unlocking it tells
    // onPress, as it is still pressed.
    void TellState(GroupedButtonObject* button)
    {
        (button->IsLocked() ? onLock : button->IsPressed() ? onPress : onRelease).Raise();
    }
    void TellAllPressed(GroupedButtonObject*) { onAllPress.Raise(); }

    DESCRIBE(
        GroupedButtonObjectEventTrigger, Component, (buttonObject, onPress, onLock, onRelease, onAllPress))
};

}
