// What tells scenes how lives are doing.
#include "framework/values/NumberSync.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/switches/SwitchCondition.h"
#include "game/entities/life/LifeDamager.h"
#include "game/entities/life/LifeWatcher.h"

namespace game {

/// Tells of hits, wounds, heals and the kill.
class LifeEventTrigger : public LifeWatcher<>
{
public:
    FloatEvent onValueUpdate;
    FloatEvent onHit;            ///< With the amount that was tried, also in vain.
    FloatEvent onDamage, onHeal; ///< With the real change.
    FloatEvent onLifeProgressChange;
    BoundEvent<> onKill;

    // Reports the present state at once, so that displays are right before the first change.
    void OnEnable() override
    {
        if (!TargetLife())
            return;
        life->HitPointsChanged.Add(this, &LifeEventTrigger::OnHitPointsChanged);
        life->DamageApplied.Add(this, &LifeEventTrigger::OnDamageApplied);
        const FloatBehaviour* hitPoints = life->HitPoints();
        onLifeProgressChange.Raise(hitPoints->Progress());
        onValueUpdate.Raise(hitPoints->Value());
    }
    void OnDisable() override
    {
        if (!life)
            return;
        life->HitPointsChanged.Remove(this, &LifeEventTrigger::OnHitPointsChanged);
        life->DamageApplied.Remove(this, &LifeEventTrigger::OnDamageApplied);
    }

private:
    void OnDamageApplied(const Life::ApplyDamageInfo& info)
    {
        // This comes from the attempt, while onDamage comes from the change: a hit on an immortal
        // life raises only onHit, and a hit of 0 not even that.
        if (info.amount != 0)
            onHit.Raise(info.amount);
    }
    // A change of -3 raises onDamage with 3. Value and progress follow, and the kill comes last,
    // when displays have already been told the final numbers.
    void OnHitPointsChanged(Life* changed, float change)
    {
        const FloatBehaviour* hitPoints = changed->HitPoints();
        (change > 0 ? onHeal : onDamage).Raise(std::abs(change));
        onValueUpdate.Raise(hitPoints->Value());
        onLifeProgressChange.Raise(hitPoints->Progress());
        if (hitPoints->Value() <= 0)
            onKill.Raise();
    }

    DESCRIBE(LifeEventTrigger, LifeWatcher<>,
        (onValueUpdate, onHit, onDamage, onHeal, onLifeProgressChange, onKill))
};

/// Toolbox: A number of a life.
class LifeFloatSync : public LifeWatcher<NumberBehaviourSyncBase>
{
public:
    enum class FloatTypes
    {
        HitPoints = 0,
        NormalizedHitPoints = 1,
        KillProgress = 2
    };
    FloatTypes floatType = FloatTypes::HitPoints;

    float MaxValueAsFloat() const override
    {
        // The other two types are shares of a whole, so their maximum is 1, as it is when there is
        // no life.
        return floatType == FloatTypes::HitPoints && TargetLife() ? life->HitPoints()->MaxValue() : 1;
    }
    void MaxValueAsFloat(float) override { Log::Warning(this, "Don't support set!"); }
    // Ends in the same warning, as neither bound can be set from here.
    void MinValueAsFloat(float value) override { MaxValueAsFloat(value); }

protected:
    // With 3 of 10 hit points and a progress of 0.3, the three types give 3, 0.3 and 0.7. Without
    // a life they give 0, 0 and 1, so a missing life looks like a killed one.
    float SyncValue() const override
    {
        const FloatBehaviour* hitPoints = TargetLife() ? life->HitPoints() : nullptr;
        if (floatType == FloatTypes::HitPoints)
            return hitPoints ? hitPoints->Value() : 0;
        const float progress = hitPoints ? hitPoints->Progress() : 0;
        return floatType == FloatTypes::KillProgress ? 1 - progress : progress;
    }
    std::string_view MissingLifeWarning() const override { return "{0} annot find Life."; }

    DESCRIBE(LifeFloatSync, LifeWatcher<NumberBehaviourSyncBase>, (floatType))
};
DESCRIBE_ENUM(LifeFloatSync::FloatTypes, HitPoints, NormalizedHitPoints, KillProgress)

/// Toolbox: Met when all lives on its object and below are dead or gone.
class SwitchConditionChildLifesKilled : public SwitchCondition
{
public:
    // Read when the list is first made; later changes have no effect.
    std::vector<Ref<Life>> ignoredLifes;

    /// Those that are there at the first question, for good.
    const std::vector<Ref<Life>>& ChildLifes() const
    {
        // An optional tells a list not made yet from one that came out empty, so an object without
        // lives is not searched again at each question.
        if (!childLifes) {
            childLifes.emplace();
            for (Life* life : GetAllBelow<Life>())
                if (!Holds(ignoredLifes, life))
                    childLifes->push_back(life);
        }
        return *childLifes;
    }
    bool HasMetCondition() const override
    {
        // True for an empty list as well: with no lives, or only ignored ones, the condition is
        // met from the start.
        return std::ranges::all_of(ChildLifes(), [](Life* life) { return !life || life->Dead(); });
    }
    std::string ConditionDescription() const override { return "子物体Life全部被击杀"; }

    void OnEnable() override
    {
        // Lives may have died or been healed while nobody listened, so the condition is judged
        // anew at each enabling.
        OnConditionChanged();
        for (Life* life : ChildLifes())
            if (life)
                life->HitPointsChanged.Add(this, &SwitchConditionChildLifesKilled::OnHitPointsChanged);
    }
    void OnDisable() override
    {
        // The list stays the same once made, so these are the very lives that OnEnable() listened
        // to, less those destroyed since.
        for (Life* life : ChildLifes())
            if (life)
                life->HitPointsChanged.Remove(this, &SwitchConditionChildLifesKilled::OnHitPointsChanged);
    }

private:
    // Heals count as well as wounds, so a life that is brought back can undo a condition already
    // met.
    void OnHitPointsChanged(Life*, float) { OnConditionChanged(); }

    mutable std::optional<std::vector<Ref<Life>>> childLifes;

    DESCRIBE(SwitchConditionChildLifesKilled, SwitchCondition, (ignoredLifes), (ChildLifes))
};

}
