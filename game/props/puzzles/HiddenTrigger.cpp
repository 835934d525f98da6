/*
 * Keeps a list of the hidden triggers it touches and passes its own reveal on to them, each with a
 * delay that grows from one to the next. A delay above 0 also serves as the mark that a reveal is
 * pending. Such a trigger can't be revealed by the player or by the wave again, which is what
 * makes the wave end. The waiting itself is a routine that is started again when the object comes
 * back.
 */
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "game/player/PlayerTrigger.h"

namespace game {

/// A secret that is revealed once, by the player's touch or by a call. Those that touch it follow in a wave.
class HiddenTrigger : public PlayerTrigger
{
public:
    bool revealConnectedHiddens = true;
    bool autoDestruct = true;
    Curve connectDistanceToRevealDelay{{0, 0}, {1, 1}};
    BoundEvent<> onReveal;

    bool CanByRevealed() const { return !hasRevealed && !IsDelayRevealing(); }
    bool IsDelayRevealing() const { return revealDelay > 0; }
    bool HasRevealed() const { return hasRevealed; }
    void HasRevealed(bool value) { hasRevealed = value; }

    /// Also one that has been revealed before.
    void Reveal() { RevealDelayed(0); }
    void RevealDelayed(float delay)
    {
        // A negative delay counts as none, since only values above 0 mean that a reveal is
        // pending.
        revealDelay = std::max(delay, 0.0f);
        if (IsDelayRevealing())
            WaitForReveal();
        else
            RevealSelf();
        // Comes after its own state is set, so that neighbours passing the wave on don't come back
        // to this one.
        if (revealConnectedHiddens)
            RevealConnected();
    }

    void OnEnable() override
    {
        if (IsDelayRevealing() && !IsRunning("Reveal"))
            WaitForReveal();
    }
    // The wave stands still while the room is off, and goes on where it was.
    void OnDeactivated() override
    {
        connectedHiddenTriggers.clear();
        // Keeps what is left of the wait: due at 10 and switched off at 8.5 leaves 1.5 seconds. If
        // it is already due, one physics step remains, as 0 would mean that nothing is pending and
        // the reveal would be lost.
        if (IsDelayRevealing())
            revealDelay = std::max(revealTime - Time::Now(), Time::PhysicsStep());
    }
    void OnTriggerEnter(Collider* other) override
    {
        if (HiddenTrigger* neighbour = Of(*other))
            connectedHiddenTriggers.push_back(neighbour);
        PlayerTrigger::OnTriggerEnter(other);
    }
    void OnTriggerExit(Collider* other) override
    {
        // Without a collider, null is looked for, which removes an entry whose trigger is gone.
        // Only one entry goes for each exit, to match the one added for each entry.
        const auto listed = std::ranges::find(
            connectedHiddenTriggers, other ? Of(*other) : nullptr, &Ref<HiddenTrigger>::Get);
        if (listed != connectedHiddenTriggers.end())
            connectedHiddenTriggers.erase(listed);
        PlayerTrigger::OnTriggerExit(other);
    }

protected:
    void OnPlayerEntered(Player*) override
    {
        if (CanByRevealed())
            Reveal();
    }

private:
    static HiddenTrigger* Of(const Collider& collider)
    {
        // A trigger on the collider's own object comes before one on its body.
        HiddenTrigger* own = collider.Get<HiddenTrigger>();
        return own || !collider.Body() ? own : collider.Body()->Get<HiddenTrigger>().Get();
    }

    void WaitForReveal()
    {
        revealTime = Time::Now() + revealDelay;
        // An inactive object only notes the time here, and OnEnable starts the routine.
        if (object->ActiveInHierarchy())
            RestartRoutine("Reveal", RevealLater());
    }
    Routine RevealLater()
    {
        co_await Seconds(revealDelay);
        // Reveal may have been called during the wait. It sets the delay to 0, and so the secret
        // isn't revealed twice.
        if (IsDelayRevealing())
            RevealSelf();
    }
    void RevealSelf()
    {
        onReveal.Raise();
        revealDelay = 0;
        hasRevealed = true;
        if (autoDestruct)
            Destroy(object);
    }
    void RevealConnected()
    {
        // A copy, because revealing a neighbour can change the list while it is being gone
        // through.
        for (HiddenTrigger* neighbour : std::vector(connectedHiddenTriggers))
            if (neighbour && neighbour->CanByRevealed()) {
                const float distance = Distance(transform->Position(), neighbour->transform->Position());
                // Delays add up along the chain. With the default curve, a neighbour at distance 1
                // waits 1 second, and one at distance 1 beyond it waits 1 + 1 = 2.
                neighbour->RevealDelayed(connectDistanceToRevealDelay.Evaluate(distance) + revealDelay);
            }
    }

    float revealDelay = 0, revealTime = 0;
    bool hasRevealed = false;
    std::vector<Ref<HiddenTrigger>> connectedHiddenTriggers; ///< Once for each pair of colliders.

    DESCRIBE(HiddenTrigger, PlayerTrigger,
        (revealConnectedHiddens, autoDestruct, connectDistanceToRevealDelay, onReveal),
        (CanByRevealed, IsDelayRevealing, (void(bool))HasRevealed, Reveal, RevealDelayed))
};

}
