#include "game/props/puzzles/PuzzleLock.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "game/player/Player.h"
#include "game/player/hands/PlayerObjectsPicker.h"

namespace game {

void PuzzleLock::IsUnlocked(bool value)
{
    if (std::exchange(isUnlocked, value) == value)
        return;
    (value ? onUnlock : onLock).Raise();
    OnConditionChanged();
}

/// Opens the locks of its code that its trigger touches.
class PuzzleLockKey : public Component
{
public:
    std::string code = "door";
    bool disableCollidersOnUse = true; ///< Its triggers only.
    bool usableOnPicked = true;        ///< Else it has to be dropped or thrown into the lock.
    BoundEvent<> onUse;

    /// Only others set it.
    bool HasUsed() const { return hasUsed; }
    void HasUsed(bool value) { hasUsed = value; }

    void OnEnable() override
    {
        myRigidbody = GetAbove<Rigidbody>();
        myCollider = Get<Collider>();
    }
    void OnFrame() override
    {
        if (!usableOnPicked && !isSpent && myCollider && myRigidbody)
            myCollider->Enabled(!IsHeld());
    }
    void OnTriggerEnter(Collider* other) override
    {
        PuzzleLock* lock = other->Get<PuzzleLock>();
        if (!lock && other->Body())
            lock = other->Body()->Get<PuzzleLock>();
        if (!hasUsed && lock && !lock->IsUnlocked() && lock->code == code)
            Unlock(*lock);
    }

private:
    bool IsHeld() const
    {
        const Player* player = Player::Instance();
        return player && player->ObjectsPicker() && player->ObjectsPicker()->HasPicked(myRigidbody.Get());
    }
    void Unlock(PuzzleLock& lock)
    {
        onUse.Raise();
        lock.IsUnlocked(true);
        if (!disableCollidersOnUse)
            return;
        isSpent = true;
        for (Collider* collider : GetAllBelow<Collider>())
            if (collider->IsTrigger())
                collider->Enabled(false);
    }

    Ref<Rigidbody> myRigidbody;
    Ref<Collider> myCollider;
    bool hasUsed = false;
    bool isSpent = false; ///< Its triggers are off for good, held or not.

    DESCRIBE(
        PuzzleLockKey, Component, (code, disableCollidersOnUse, usableOnPicked, onUse), ((void(bool))HasUsed))
};

}
