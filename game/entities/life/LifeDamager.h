#pragma once
#include "game/entities/life/Life.h"

namespace game {

/// The gate through which the components beside it deal damage.
class LifeDamager : public Component
{
public:
    /// Damagers that hurt each life once between them, like the bullets of one shot.
    struct Group
    {
        std::vector<Ref<Life>> damagedLifes;
    };

    Ref<LifeAlliance> alliance;
    std::vector<Life::ObjectTypes> effectiveObjectTypes{Life::ObjectTypes::Default};

    /// With the life, the amount and whether it counted. Not for lives of other types or that the group has
    /// hurt.
    Event<LifeDamager*, Life*, float, bool> DamageApplied;

    static std::shared_ptr<Group> GroupLifeDamagers(std::span<LifeDamager* const> damagers);
    bool ApplyDamageTo(Life* life, float amount, Vec3 worldDirection);

private:
    std::shared_ptr<Group> group;

    DESCRIBE(LifeDamager, Component, (alliance, effectiveObjectTypes))
};

/// Whether a list of lives holds that one.
inline bool Holds(const std::vector<Ref<Life>>& lifes, const Life* life)
{
    return std::ranges::count(lifes, life, &Ref<Life>::Get) > 0;
}

}
