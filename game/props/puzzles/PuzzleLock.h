#pragma once
#include "framework/wiring/switches/SwitchCondition.h"
#include "game/Game.h"

namespace game {

/// A condition that is met once a key of the same code has touched it.
class PuzzleLock : public SwitchCondition
{
public:
    std::string code = "door";
    BoundEvent<> onLock, onUnlock;

    bool IsUnlocked() const { return isUnlocked; }
    void IsUnlocked(bool value);

    bool HasMetCondition() const override { return isUnlocked; }
    std::string ConditionDescription() const override { return "解锁时"; }

private:
    bool isUnlocked = false;

    DESCRIBE(PuzzleLock, SwitchCondition, (code, onLock, onUnlock, isUnlocked), ((void(bool))IsUnlocked))
};

}
