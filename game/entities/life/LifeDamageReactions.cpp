// What counts, pushes and fills up as damage is dealt and taken.
#include "engine/physics/Rigidbody.h"
#include "framework/values/SmoothValues.h"
#include "framework/wiring/Events.h"
#include "game/entities/life/LifeDamager.h"
#include "game/entities/life/LifeWatcher.h"

namespace game {

/// Toolbox: Counts the hits that the damager beside it deals in quick succession, and tells what the next is
/// worth.
class LifeDamagerComboDamage : public Component
{
public:
    using Requires = Classes<LifeDamager>;

    float comboInterval = 0.5f; ///< The longest pause within a combo.
    Curve damageByComboHits{{0, 1}, {4, 3}};
    IntEvent onDamageChange;
    bool logInfo = false;

    // Refused hits count too, as OnDamageApplied() does not look at success.
    float TimeSinceLastDamage() const { return Time::Now() - lastDamageTime; }
    int ComboHits() const { return comboHits; }
    void ComboHits(int value)
    {
        // Raises only on a real change, so OnFrame() may set 0 in each idle frame and listeners
        // hear of it once. With the default curve, a fourth hit reports 3.
        if (std::exchange(comboHits, value) != value)
            onDamageChange.Raise(RoundToInt(damageByComboHits.Evaluate(static_cast<float>(value))));
    }

    void OnEnable() override
    {
        Get<LifeDamager>()->DamageApplied.Add(this, &LifeDamagerComboDamage::OnDamageApplied);
    }
    void OnFrame() override
    {
        // The same bound as in OnDamageApplied(): a pause of exactly the interval still belongs to
        // the combo.
        if (TimeSinceLastDamage() > comboInterval)
            ComboHits(0);
    }
    void OnDisable() override
    {
        if (LifeDamager* damager = Get<LifeDamager>())
            damager->DamageApplied.Remove(this, &LifeDamagerComboDamage::OnDamageApplied);
        // The count does not outlast the listening, so after enabling the next hit is the first
        // again.
        ComboHits(0);
    }

private:
    void OnDamageApplied(LifeDamager*, Life*, float, bool)
    {
        // Must run before the time is renewed below, or the pause would always be 0. With an
        // interval of 0.5, hits at 10.0, 10.3 and 10.9 seconds count as 1, 2 and 1.
        ComboHits(TimeSinceLastDamage() <= comboInterval ? comboHits + 1 : 1);
        if (logInfo)
            Log::Info(this, "time elapsed = {0}, combo hits = {1}", TimeSinceLastDamage(), comboHits);
        lastDamageTime = Time::Now();
    }

    float lastDamageTime = 0;
    int comboHits = 0;

    DESCRIBE(LifeDamagerComboDamage, Component, (comboInterval, damageByComboHits, onDamageChange, logInfo),
        ((void(int))ComboHits, TimeSinceLastDamage))
};

/// Toolbox: Pushes whom a damager hits along its own forward axis.
class LifeDamagerForce : public Component
{
public:
    Ref<LifeDamager> lifeDamager;
    bool ignoreFailedDamage = true;
    // By the asked amount: with these keys, damage of 10 pushes with 100.
    Curve forceByDamage{{0, 0}, {10, 100}};
    PushMode forceMode = PushMode::Impulse;
    bool clearVelocity = false;

    void OnEnable() override
    {
        if (lifeDamager)
            lifeDamager->DamageApplied.Add(this, &LifeDamagerForce::OnDamageApplied);
    }
    void OnDisable() override
    {
        if (lifeDamager)
            lifeDamager->DamageApplied.Remove(this, &LifeDamagerForce::OnDamageApplied);
    }

private:
    void OnDamageApplied(LifeDamager*, Life* life, float amount, bool success)
    {
        // The event comes after the damage was dealt, so the life may already be destroyed by it.
        Rigidbody* body = life->IsAlive() ? life->Get<Rigidbody>() : nullptr;
        if (!body || (!success && ignoreFailedDamage))
            return;
        // Without the old motion, equal pushes on equal bodies give equal speeds, however they
        // moved before.
        if (clearVelocity)
            body->Velocity({});
        body->AddForce(transform->Forward() * forceByDamage.Evaluate(amount), forceMode);
    }

    DESCRIBE(LifeDamagerForce, Component,
        (lifeDamager, ignoreFailedDamage, forceByDamage, forceMode, clearVelocity))
};

/// Toolbox: Fills up with the damage that a life takes from one direction.
class LifeDamageStorage : public LifeWatcher<>
{
public:
    int capacity = 5;
    bool ignoreFailedDamage = false;
    bool limitDir = true;
    Vec3 damageDir = Vec3::Down; ///< Local.
    float damageDirAngleThreshold = 45;
    SmoothFloat smoothStorageProgress{0.1f, 0.5f, 0, 100, 0};
    FloatEvent onValueUpdate, onValueChangeBy, onStorageProgressChange;
    BoundEvent<> onNotEmpty, onEmpty, onFull;

    /// With the change.
    Event<LifeDamageStorage*, float> DamageStoredChanged;

    float DamageStored() const { return damageStored; }
    // Sets the store within 0 and the capacity and tells what changed. With a capacity of 5, going
    // from 3 to 7 stores 5, reports a change of 2 and raises onFull; the next hit changes nothing
    // and so raises nothing.
    void DamageStored(float value)
    {
        value = Clamp(value, 0, Capacity());
        // Stored before the events are raised, so listeners that ask DamageStored() get the new
        // value.
        const float old = std::exchange(damageStored, value);
        if (value == old)
            return;
        DamageStoredChanged.Raise(this, value - old);
        onValueChangeBy.Raise(value - old);
        onValueUpdate.Raise(value);
        Log::Info(this, "Damage stored changed to {0}", value);
        if (value == 0)
            onEmpty.Raise();
        // One big hit can take the store from 0 to full, which raises onNotEmpty and then onFull.
        if (old == 0)
            onNotEmpty.Raise();
        if (value == Capacity())
            onFull.Raise();
    }

    void OnEnable() override
    {
        if (TargetLife())
            life->DamageApplied.Add(this, &LifeDamageStorage::OnDamageApplied);
    }
    void OnFrame() override
    {
        // The fill is a share of the capacity: 2 of 5 is 0.4. The shown value is read before it
        // moves, both to choose between rise and fall and to notice below whether it moved at all.
        const float fill = damageStored / Capacity(), shown = smoothStorageProgress.Value();
        if (fill >= shown)
            smoothStorageProgress.FollowToTargetValue(fill);
        else
            smoothStorageProgress.InertiaToValue(fill);
        if (smoothStorageProgress.Value() != shown)
            onStorageProgressChange.Raise(smoothStorageProgress.Value());
    }
    void OnDisable() override
    {
        if (life)
            life->DamageApplied.Remove(this, &LifeDamageStorage::OnDamageApplied);
    }

private:
    // At least 1, so that the division in OnFrame() never meets 0 and the range for the clamp is
    // not reversed.
    float Capacity() const { return static_cast<float>(std::max(capacity, 1)); }
    void OnDamageApplied(const Life::ApplyDamageInfo& info)
    {
        // The direction turns with the object. By default, for an upright object, a hit straight
        // down is off by 0 degrees and is stored, while a level one is off by 90, beyond the 45,
        // and is not.
        const bool isAside = limitDir &&
            Angle(transform->DirectionToWorld(damageDir), info.worldDirection) > damageDirAngleThreshold;
        // The amount is the one asked for: a hit of 4 on a life with 1 left adds 4.
        if (!isAside && (info.success || !ignoreFailedDamage))
            DamageStored(damageStored + info.amount);
    }

    float damageStored = 0;

    DESCRIBE(LifeDamageStorage, LifeWatcher<>,
        (capacity, ignoreFailedDamage, limitDir, damageDir, damageDirAngleThreshold, smoothStorageProgress,
            onValueUpdate, onValueChangeBy, onStorageProgressChange, onNotEmpty, onEmpty, onFull),
        ((void(float))DamageStored))
};

}
