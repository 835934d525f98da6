#pragma once
#include "framework/values/StoredNumbers.h"
#include "game/Game.h"

namespace game {

/// A side in a fight: says whose damage counts for its lives.
class LifeAlliance : public DataAsset
{
public:
    std::vector<Ref<LifeAlliance>> harmfulAlliances; ///< Its own only if it names itself.

    bool CanTakeDamageFrom(const LifeAlliance* alliance) const
    {
        return std::ranges::count(harmfulAlliances, alliance, &Ref<LifeAlliance>::Get) > 0;
    }

    DESCRIBE(LifeAlliance, DataAsset, (harmfulAlliances))
};

/// Hit points that can be damaged, healed and killed.
class Life : public Component
{
public:
    // Their data is the record: `data.As<Life::ApplyDamageInfo>()`.
    static constexpr const char* MessageDamageApplied = "msg_life_dmg_applied";
    static constexpr const char* MessageHealApplied = "msg_life_heal_applied";

    /// What damagers choose by.
    enum class ObjectTypes
    {
        Default = 0,
        FlatSurface = 1,
        Floated = 2
    };
    struct ApplyDamageInfo
    {
        Ref<Life> targetLife;
        Ref<SceneObject> damager;
        bool success = false;
        float amount = 0; ///< As asked for, whatever was left to take.
        Vec3 worldDirection;

        DESCRIBE(ApplyDamageInfo, void, (targetLife, damager, success, amount, worldDirection))
    };
    struct ApplyHealInfo
    {
        Ref<Life> targetLife;
        float amount = 0;

        DESCRIBE(ApplyHealInfo, void, (targetLife, amount))
    };

    bool immortal = false;
    float maxHitPoints = 10;
    Ref<LifeAlliance> alliance; ///< None: everybody may hurt it.
    ObjectTypes objectType = ObjectTypes::Default;
    bool destroyOnKill = false;
    float destroyDelay = 0;
    float lifeBarDelayOutTime = -1; ///< Seconds that its bar stays; 0 or less leaves it to the bar.
    BoundEvent<> onKill;
    Ref<FloatBehaviour> hitPoints; ///< None: it makes one.

    // While it is enabled, and before the damage is reported.
    Event<Life*> Killed;
    Event<Life*, float> HitPointsChanged;
    /// Also when it was refused.
    Event<const ApplyDamageInfo&> DamageApplied;
    Event<const ApplyHealInfo&> HealApplied;

    FloatBehaviour* HitPoints();
    float MaxHitPoints() const { return maxHitPoints; }
    /// What the maximum gains is healed.
    void MaxHitPoints(float value);
    bool Dead() { return HitPoints()->Value() <= 0; }
    bool Immortal() const { return immortal; }
    void Immortal(bool value) { immortal = value; }
    SceneObject* LastDamager() const { return lastDamager; }
    void LastDamager(SceneObject* value) { lastDamager = value; }

    /// False where it is immortal, dead, or on the wrong side for that.
    bool ApplyDamage(float amount, Vec3 worldDirection = {}, const LifeAlliance* damagerAlliance = nullptr,
        SceneObject* applier = nullptr);
    /// Also brings the dead back.
    void ApplyHeal(float amount);
    /// Also the immortal.
    void Kill() { HitPoints()->Value(0); }
    void ImmortalForTime(float time) { RestartRoutine("Immortal", StayImmortal(time)); }

    void OnEnable() override;
    void OnDisable() override;
    void OnDeactivated() override;

private:
    void OnHitPointsChanged(NumberBehaviour* number, float change);
    Routine StayImmortal(float time);

    Ref<SceneObject> lastDamager;
    bool isImmortalForTime = false;

    DESCRIBE(Life, Component,
        (immortal, maxHitPoints, alliance, objectType, destroyOnKill, destroyDelay, lifeBarDelayOutTime,
            onKill, hitPoints),
        ((void(float))MaxHitPoints, (void(bool))Immortal, ApplyHeal, Kill, ImmortalForTime,
            (void(SceneObject*))LastDamager))
};
DESCRIBE_ENUM(Life::ObjectTypes, Default, FlatSurface, Floated)

}
