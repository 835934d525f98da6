#pragma once
#include "framework/values/NumberStack.h"
#include "game/entities/life/LifeDamager.h"

namespace game {

/// Hurts each life once that comes into its trigger, and again after it has left.
class LifeDamageTrigger : public Component
{
public:
    using Requires = Classes<LifeDamager>;

    Vec3 direction = Vec3::Forward; ///< Local.
    float damage = 1;
    NumberScaler damageScale;

    float Damage() const { return damage; }
    void Damage(float value) { damage = value; }

    void OnTriggerEnter(Collider* other) override { OnTriggerStay(other); }
    void OnTriggerStay(Collider* other) override;
    void OnTriggerExit(Collider* other) override;
    void OnDisable() override;

private:
    std::vector<Ref<Life>> damagedLifes;
    std::vector<Ref<Collider>> collidersInside; ///< A life has left with the last of its own.

    DESCRIBE(LifeDamageTrigger, Component, (direction, damage, damageScale), ((void(float))Damage))
};

}
