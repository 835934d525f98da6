#pragma once
#include "framework/wiring/switches/SwitchCondition.h"
#include "game/Game.h"

namespace engine {
class Collider;
class Rigidbody;
}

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

/// Opens the locks of its code that its trigger touches.
class PuzzleLockKey : public Component
{
public:
    std::string code = "door";
    bool disableCollidersOnUse = true; ///< Its triggers only.
    bool usableOnPicked = true;        ///< Else it has to be dropped or thrown into the lock.
    std::string roomBehind;            ///< To which the lock bars the way, if to any.
    BoundEvent<> onUse;

    /// Only others set it.
    bool HasUsed() const { return hasUsed; }
    void HasUsed(bool value) { hasUsed = value; }

    void OnEnable() override;
    void OnFrame() override;
    void OnTriggerEnter(Collider* other) override;

private:
    bool IsHeld() const;
    void Unlock(PuzzleLock& lock);

    Ref<Rigidbody> myRigidbody;
    Ref<Collider> myCollider;
    bool hasUsed = false;
    bool isSpent = false; ///< Its triggers are off for good, held or not.

    DESCRIBE(PuzzleLockKey, Component, (code, disableCollidersOnUse, usableOnPicked, roomBehind, onUse),
        ((void(bool))HasUsed))
};

}
