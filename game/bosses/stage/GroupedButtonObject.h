#pragma once
#include "engine/core/Component.h"
#include "game/Game.h"

namespace game {

/// One of several buttons that lie together, and tell when all are pressed.
class GroupedButtonObject : public Component
{
public:
    using List = std::vector<Ref<GroupedButtonObject>>;

    int groupDepth = 1; ///< The group is all below its so-manieth ancestor.
    bool isPressed = false, isLocked = false;

    Event<GroupedButtonObject*> StateChanged, AllPressed;

    bool IsPressed() const { return isPressed; }
    /// Ignored while it is locked.
    void IsPressed(bool value);
    bool IsLocked() const { return isLocked; }
    void IsLocked(bool value);
    void LockButton() { IsLocked(true); }
    bool IsAllPressed() { return std::ranges::all_of(AllButtonObjects(), IsNoHindrance); }
    /// Also the locked ones, and nobody is told.
    void IsAllPressed(bool value);
    float PressProgress();
    /// Those that were active at the first question.
    const List& AllButtonObjects();

    void OnEnable() override;
    void OnDisable() override;

private:
    static bool IsNoHindrance(const GroupedButtonObject* member) { return !member || member->isPressed; }
    void HandleStateChanged(GroupedButtonObject*);

    std::optional<List> allButtonObjects;

    DESCRIBE(GroupedButtonObject, Component, (groupDepth, isPressed, isLocked),
        ((void(bool))IsPressed, (void(bool))IsLocked, LockButton, (void(bool))IsAllPressed, PressProgress))
};

}
