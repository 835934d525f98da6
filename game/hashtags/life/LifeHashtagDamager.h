#pragma once
#include "framework/wiring/agents/Agent.h"
#include "game/hashtags/life/LifeHashtagFunc.h"

namespace game {

/// Base of the ways in which a prop loses hit points. Its function keeps only one of them active.
class LifeHashtagDamager : public AgentBehaviour<LifeHashtagFunc>
{
public:
    /// Whether what hurts is happening now, whatever the cool-down.
    virtual bool IsDamaging() const = 0;

    GameEntity* KilerEntity() const { return actor ? actor->KillerEntity() : nullptr; }
    GameEntity* MyEntity() const { return actor ? actor->MyEntity() : nullptr; }
    const LifeHashtagDamageSettings* DamageSettings() const
    {
        return actor && actor->MainLifeHashtag() ? &actor->MainLifeHashtag()->damageSettings : nullptr;
    }
    bool DamageCoolDownCompleted() const
    {
        return !DamageSettings() || DamageSettings()->minDamageInterval <= Time::Now() - lastHitTime;
    }
    void ApplyDamage();

protected:
    bool CanHit() const { return actor && actor->LifeProgress() > 0 && DamageCoolDownCompleted(); }

private:
    float lastHitTime = -99;

    DESCRIBE(LifeHashtagDamager, AgentBehaviour<LifeHashtagFunc>, (),
        (ApplyDamage, IsDamaging, KilerEntity, DamageCoolDownCompleted))
};

}
