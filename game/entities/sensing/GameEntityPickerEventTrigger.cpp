/*
 * Passes the pick events of a prop on to events that scenes can bind. While enabled, it keeps
 * three handlers on the player interactions of its actor: Listen adds them, StopListening takes
 * them off, and a change of actor moves them from the old prop to the new one.
 */
#include "framework/wiring/Events.h"
#include "framework/wiring/agents/Agent.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/player/hands/PlayerObjectPicker.h"

namespace game {

/// Lets scenes hear when a prop is picked up and dropped.
class GameEntityPickerEventTrigger : public AgentBehaviour<GameEntity>
{
public:
    TransformEvent onPicked, onDropped;       ///< With the hand, once for each.
    BoundEvent<> onHasPicked, onHasNotPicked; ///< After the first hand, and after the last.

    void OnAuthored() override { actor = GetAbove<GameEntity>(); }
    void OnEnable() override { Listen(actor); }
    void OnDisable() override { StopListening(actor); }

private:
    void OnActorChanged(Ref<GameEntity> previous) override
    {
        AgentBehaviour::OnActorChanged(previous);
        // Until enabling is done there is nothing to move, and OnEnable listens to the actor of
        // that moment. Listening here as well would register the handlers a second time.
        if (!EnableDone())
            return;
        StopListening(previous);
        Listen(actor);
    }

    void Listen(GameEntity* entity)
    {
        if (!entity)
            return;
        entity->PlayerInteractions().Picked.Add(this, &GameEntityPickerEventTrigger::OnPicked);
        entity->PlayerInteractions().Dropped.Add(this, &GameEntityPickerEventTrigger::OnDropped);
        entity->PlayerInteractions().PickStateChanged.Add(
            this, &GameEntityPickerEventTrigger::OnPickStateChanged);
    }
    // Must mirror Listen: a handler added there but not removed here would still be called after
    // disabling.
    void StopListening(GameEntity* entity)
    {
        if (!entity)
            return;
        entity->PlayerInteractions().Picked.Remove(this, &GameEntityPickerEventTrigger::OnPicked);
        entity->PlayerInteractions().Dropped.Remove(this, &GameEntityPickerEventTrigger::OnDropped);
        entity->PlayerInteractions().PickStateChanged.Remove(
            this, &GameEntityPickerEventTrigger::OnPickStateChanged);
    }

    // Without a hand the event is still raised, with a null transform.
    void OnPicked(GameEntity*, PlayerObjectPicker* hand) { onPicked.Raise(hand ? hand->transform : nullptr); }
    void OnDropped(GameEntity*, PlayerObjectPicker* hand)
    {
        onDropped.Raise(hand ? hand->transform : nullptr);
    }
    // Reads the state from the prop at the time of the call; no prop counts as not held.
    void OnPickStateChanged(GameEntity* entity)
    {
        (entity && entity->PlayerInteractions().HasPicked() ? onHasPicked : onHasNotPicked).Raise();
    }

    DESCRIBE(GameEntityPickerEventTrigger, AgentBehaviour<GameEntity>,
        (onPicked, onDropped, onHasPicked, onHasNotPicked))
};

}
