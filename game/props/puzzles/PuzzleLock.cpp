/*
 * A key whose trigger meets a lock of its own code, on the collider or its body, raises onUse and
 * unlocks it. The lock then raises its own event and reports the changed condition.
 */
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

void PuzzleLockKey::OnEnable()
{
    myRigidbody = GetAbove<Rigidbody>();
    myCollider = Get<Collider>();
}

void PuzzleLockKey::OnFrame()
{
    // Off while held, so such a key can touch a lock only after it is let go. A spent key is left
    // out, or this would switch its trigger on again.
    if (!usableOnPicked && !isSpent && myCollider && myRigidbody)
        myCollider->Enabled(!IsHeld());
}

void PuzzleLockKey::OnTriggerEnter(Collider* other)
{
    PuzzleLock* lock = other->Get<PuzzleLock>();
    if (!lock && other->Body())
        lock = other->Body()->Get<PuzzleLock>();
    // A lock that is already open doesn't use up the key.
    if (!hasUsed && lock && !lock->IsUnlocked() && lock->code == code)
        Unlock(*lock);
}

bool PuzzleLockKey::IsHeld() const
{
    const Player* player = Player::Instance();
    return player && player->ObjectsPicker() && player->ObjectsPicker()->HasPicked(myRigidbody.Get());
}

void PuzzleLockKey::Unlock(PuzzleLock& lock)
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

}
