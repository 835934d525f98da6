/*
 * Hurts lives inside a trigger through the damager beside it, remembering which lives were hit and
 * which colliders are inside. Entering and staying take the same path, and leaving forgets a life
 * once none of its colliders remains.
 */
#include "game/entities/life/LifeDamageTrigger.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"

namespace game {

// Looks on the collider's object, then on its body, then upward; a trigger or a disabled life
// gives none.
static Life* LifeOf(const Collider* collider)
{
    if (!collider || collider->IsTrigger())
        return nullptr;
    Life* life = collider->Get<Life>();
    if (!life && collider->Body())
        life = collider->Body()->Get<Life>();
    if (!life)
        life = collider->GetAbove<Life>();
    return life && life->Enabled() ? life : nullptr;
}

void LifeDamageTrigger::OnTriggerStay(Collider* other)
{
    Life* life = EnabledAndActive() ? LifeOf(other) : nullptr;
    if (!life)
        return;
    // Noted even for a life already hurt, since OnTriggerExit() needs all its colliders.
    if (std::ranges::count(collidersInside, other, &Ref<Collider>::Get) == 0)
        collidersInside.push_back(other);
    if (Holds(damagedLifes, life))
        return;
    // Without damage the life is not marked, so it is hit as soon as the scale rises.
    const float amount = damage * damageScale.Value();
    if (amount <= 0)
        return;
    const bool applied =
        Get<LifeDamager>()->ApplyDamageTo(life, amount, transform->DirectionToWorld(direction));
    // A listener may have disabled this, and the cleared list must stay empty. Immortal lives
    // count as hit; others that refused are tried again at the next stay.
    if (EnabledAndActive() && (applied || life->Immortal()))
        damagedLifes.push_back(life);
}

void LifeDamageTrigger::OnTriggerExit(Collider* other)
{
    std::erase_if(collidersInside, [other](const Collider* inside) { return !inside || inside == other; });
    std::erase_if(damagedLifes,
        [this](const Life* life) { return !life || std::ranges::count(collidersInside, life, LifeOf) == 0; });
}

void LifeDamageTrigger::OnDisable()
{
    damagedLifes.clear();
    collidersInside.clear();
}

}
