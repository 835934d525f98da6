/*
 * Each frame settles on one entity to highlight: what the hand holds, else what it aims at, else
 * what it aimed at a moment ago. Show then compares that with what is on display and switches
 * effects only on a change. The see-through effect is set and removed under the picker's name, so
 * that name must stay the same while an entity is shown.
 */
#include "game/common/effects/BonusMaterialFxController.h"
#include "game/common/graphics/SeeThroughEffect.h"
#include "game/entities/GameEntity.h"
#include "game/player/Player.h"
#include "game/player/hands/PlayerObjectPicker.h"
#include "game/player/hands/RigidbodyAttacherAttachTrigger.h"
#include "game/player/limbs/PlayerRigidbodyAttractToDirInput.h"

namespace game {

/// While he is steered, lets what a hand is about to take glow, also behind whatever hides it, and flash once
/// it has it.
class PlayerHandGlow : public Component
{
public:
    Ref<PlayerObjectPicker> objectPicker;
    Ref<PlayerRigidbodyAttractToDirInput> handInput;
    Ref<BonusMaterialFxController> aimedGlow, heldGlow;
    float lingerTime = 0.2f; ///< The hand may lose sight of its thing for a moment.

    void OnAfterFrame() override
    {
        const Ref<Player> man = GetAbove<Player>();
        const bool isSteered = !man || man->Controllable();
        GameEntity* held = objectPicker->PickedGameEntity();
        if (GameEntity* aimed = held || !isSteered ? nullptr : AimedAt()) {
            lastAimed = aimed;
            lastAimedTime = Time::Now();
        } else if (held || !isSteered || Time::Now() - lastAimedTime > lingerTime) {
            // Holding something or losing control ends the lingering at once; otherwise a gap of
            // up to lingerTime is bridged.
            lastAimed = nullptr;
        }
        Show(held ? held : lastAimed.Get(), held, isSteered);
    }
    void OnDisable() override { Show(nullptr, false, false); }

private:
    // What is out of reach comes first, then what is pointed at if the sensor finds it nearby, and
    // last the first body that the trigger allows.
    GameEntity* AimedAt() const
    {
        if (GameEntity* thing = handInput->OutOfReach())
            return thing;
        if (GameEntity* pointed = handInput->PointedGameEntity();
            pointed && handInput->senseGameEntity->IsGameEntityNearby(pointed))
            return pointed;
        const auto* allowed = objectPicker->AttachTrigger()->AllowedRigidbodies();
        return allowed && !allowed->empty() ? GameEntity::GetFrom(allowed->front()) : nullptr;
    }
    void Show(GameEntity* entity, bool isHeld, bool glows)
    {
        if (shown == entity && isShownAsHeld == isHeld && isGlowing == glows)
            return;
        // The old entity must lose the effect before shown is overwritten. This also runs when an
        // aimed entity becomes held, as its kind of effect changes.
        if (shown)
            shown->SeeThroughEffect()->RemoveEffect(objectPicker->Name());
        aimedGlow->StopFxsInstantly();
        heldGlow->StopFxsInstantly();
        shown = entity;
        isShownAsHeld = isHeld;
        isGlowing = glows;
        if (!entity)
            return;
        // What he holds isn't of glass: he mustn't show through it.
        entity->SeeThroughEffect()->SetEffect(objectPicker->Name(),
            isHeld ? SeeThroughEffect::EffectType::Shadow : SeeThroughEffect::EffectType::Transparent);
        // While he isn't steered, what he holds still gets its see-through effect, but no glow.
        if (glows)
            (isHeld ? heldGlow : aimedGlow)->AddFxTo(entity);
    }

    Ref<GameEntity> shown, lastAimed;
    float lastAimedTime = 0;
    bool isShownAsHeld = false, isGlowing = false;

    DESCRIBE(PlayerHandGlow, Component, (objectPicker, handInput, aimedGlow, heldGlow, lingerTime))
};

}
