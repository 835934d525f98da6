/*
 * Passes damage on to a life if its type fits and no damager of the same group has hurt it yet,
 * then reports the outcome.
 */
#include "game/entities/life/LifeDamager.h"

namespace game {

std::shared_ptr<LifeDamager::Group> LifeDamager::GroupLifeDamagers(std::span<LifeDamager* const> damagers)
{
    const auto group = std::make_shared<Group>();
    for (LifeDamager* damager : damagers)
        if (damager)
            damager->group = group;
    return group;
}

bool LifeDamager::ApplyDamageTo(Life* life, float amount, Vec3 worldDirection)
{
    if (!life || std::ranges::count(effectiveObjectTypes, life->objectType) == 0)
        return false;
    if (group && Holds(group->damagedLifes, life))
        return false;
    const bool applied = life->ApplyDamage(amount, worldDirection, alliance, object);
    // Only damage that counted closes the life to the group, so after a refusal another member may
    // still hurt it.
    if (applied && group)
        group->damagedLifes.push_back(life);
    DamageApplied.Raise(this, life, amount, applied);
    return applied;
}

}
