// What deals damage by touch, by impact or on demand.
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/Rigidbody.h"
#include "game/entities/life/LifeDamager.h"

namespace game {

/// Toolbox: Hurts each life once that it touches, and again after they have parted.
class LifeDamageCollision : public Component
{
public:
    using Requires = Classes<LifeDamager>;

    int damage = 1;
    Vec3 direction = Vec3::Forward; ///< Local.

    // A first contact is handled like a lasting one, so a life that was touched while this
    // component was off is still hit once it is on.
    void OnContactEnter(const Contact& contact) override { OnContactStay(contact); }
    void OnContactStay(const Contact& contact) override
    {
        Life* life = EnabledAndActive() ? LifeOf(contact.other) : nullptr;
        const Touch touch{contact.own.Identity(), contact.other.Identity(), life};
        if (!life || std::ranges::any_of(touches, [&](const Touch& other) { return other.IsOf(contact); }))
            return;
        // Judged before the touch is recorded, or the life would find its own entry and never be
        // new.
        const bool isNew =
            std::ranges::none_of(touches, [life](const Touch& other) { return other.life == life; });
        // Recorded before the damage: should a listener disable this component, OnDisable() then
        // clears this touch with the others.
        touches.push_back(touch);
        // The answer is not used, so a life that refused the hit is not tried again until they
        // have parted.
        if (isNew)
            Get<LifeDamager>()->ApplyDamageTo(
                life, static_cast<float>(damage), transform->DirectionToWorld(direction));
    }
    void OnContactExit(const Contact& contact) override
    {
        // One pair of colliders goes at a time. If a life touches with two colliders and one
        // leaves, the other's entry remains, and coming back does not hurt it again. Entries of
        // destroyed lives go along.
        std::erase_if(touches, [&](const Touch& touch) { return !touch.life || touch.IsOf(contact); });
    }
    void OnDisable() override { touches.clear(); }

private:
    /// A life is hit once however many of its colliders come and go meanwhile.
    struct Touch
    {
        uint32_t own, other;
        Ref<Life> life;

        bool IsOf(const Contact& contact) const
        {
            return own == contact.own.Identity() && other == contact.other.Identity();
        }
    };

    static Life* LifeOf(const Collider* collider)
    {
        // With a body, only the body's own object is asked, and there is no search further up if
        // it has no life. Only a collider without a body is searched upward.
        return !collider       ? nullptr
            : collider->Body() ? collider->Body()->Get<Life>()
                               : collider->GetAbove<Life>();
    }

    std::vector<Touch> touches;

    DESCRIBE(LifeDamageCollision, Component, (damage, direction))
};

/// Lets scenes hurt a life.
class LifeDamagePreset : public Component
{
public:
    using Requires = Classes<LifeDamager>;

    Ref<Life> life; ///< None: the nearest one from its object upward.
    Vec3 localDirection = Vec3::Up;

    void ApplyDamage(float amount)
    {
        // The life found is kept for later calls. If there is none, the damager refuses the empty
        // target.
        if (!life)
            life = GetAbove<Life>();
        Get<LifeDamager>()->ApplyDamageTo(life, amount, transform->DirectionToWorld(localDirection));
    }

    DESCRIBE(LifeDamagePreset, Component, (life, localDirection), (ApplyDamage))
};

/// Toolbox: Hurts a life when the body beside it is struck by something hard. All impacts of a step count as
/// one.
class LifeDamageByCollision : public Component
{
public:
    Ref<Life> life;
    float minDamageImpact = 10;   ///< Up to this acceleration nothing hurts.
    float damageByImpact = 0.05f; ///< For each unit beyond it.
    Ref<LifeAlliance> defaultAlliance;
    std::vector<Ref<PhysicsMaterial>> damagePhysicMaterials; ///< What is hard.
    bool logInfo = false;

    // Only gathers impulses; Judge() decides once the step is over. Lasting contacts add nothing,
    // as only the start of a contact is heard.
    void OnContactEnter(const Contact& contact) override
    {
        if (!Enabled() || !life || !IsHard(contact.other) || contact.impulse == Vec3::Zero)
            return;
        // Lengths and vectors are summed apart: two opposite impulses of 5 give a total of 10 but
        // a sum of zero, so being squeezed still hurts.
        impacts.total += contact.impulse.Length();
        impacts.sum += contact.impulse;
        // The first to strike in a step answers for all of its impacts.
        if (!impacts.applier)
            impacts.applier = contact.otherObject;
        if (logInfo)
            Log::Info(this,
                "Impulse: {0:0.00}, relative velocity = {1:0.00}, collider = {2}, "
                "rigidbody = {3}, Go.ID = {4}",
                contact.impulse.Length(), contact.relativeVelocity.Length(), contact.other, contact.otherBody,
                contact.otherObject->Id());
    }
    void OnEnable() override { RestartRoutine("LateFixedUpdates", LateFixedUpdates()); }
    void OnDisable() override
    {
        StopRoutine("LateFixedUpdates");
        // Impulses not judged yet are dropped, or they would hurt after the next enabling.
        impacts = {};
    }

private:
    struct Impacts
    {
        float total = 0; ///< Of the lengths of the impulses.
        Vec3 sum;
        Ref<SceneObject> applier;
    };

    bool IsHard(const Collider* other) const
    {
        const PhysicsMaterial* material = other ? other->Material() : nullptr;
        return material &&
            std::ranges::count(damagePhysicMaterials, material, &Ref<PhysicsMaterial>::Get) > 0;
    }
    Routine LateFixedUpdates()
    {
        for (;;) {
            co_await PhysicsStep();
            // The store is emptied before the judging, so impacts that arrive because of it count
            // for the next step.
            if (impacts.total > 0)
                Judge(std::exchange(impacts, {}));
        }
    }
    void Judge(const Impacts& taken)
    {
        const Rigidbody* body = Get<Rigidbody>();
        if (!body || !life)
            return;
        // Impulse over time is force, and force over mass is acceleration. A total of 2 in a step
        // of 0.02 seconds is a force of 100, and on a mass of 5 an acceleration of 20; with the
        // defaults the damage is (20 - 10) * 0.05 = 0.5.
        const float force = taken.total / Time::PhysicsStep(), acceleration = force / body->Mass();
        if (logInfo)
            Log::Info(this, "Total impact: force = {0:0.00}, accelration = {1:0.00}", force, acceleration);
        if (acceleration <= minDamageImpact)
            return;
        const float damage = (acceleration - minDamageImpact) * damageByImpact;
        if (logInfo)
            Log::Info(this, "Damage {0:0.00} by collision", damage);
        // Impulses that cancel out leave no direction to normalize, so the hit then counts as
        // coming from the front.
        life->ApplyDamage(damage, taken.sum == Vec3::Zero ? -transform->Forward() : taken.sum.Normalized(),
            defaultAlliance, taken.applier);
    }

    Impacts impacts;

    DESCRIBE(LifeDamageByCollision, Component,
        (life, minDamageImpact, damageByImpact, defaultAlliance, damagePhysicMaterials, logInfo))
};

}
