// Bodies that are shoved, swerve or spin within a plane when their life is hit.
#include "engine/physics/Rigidbody.h"
#include "game/entities/life/Life.h"

namespace game {

/// Toolbox: Flattens the hits on a life into a plane, and tells its kind how far beside its origin they
/// passed.
class PlanarDirDamageReactor : public Component
{
public:
    Ref<Life> life;
    // Held in the object's own axes and turned into the world at each use, so the plane tilts
    // along with the object.
    Vec3 localPlaneUp = Vec3::Up;
    // Measured on the hit direction after it is flattened. For a direction of length 1, 0.6 lets
    // through hits up to about 53 degrees out of the plane.
    float damageDirMinPlaneLength = 0.6f; ///< Steeper hits don't count.
    bool ignoreFailedDamage = false;
    bool logInfo = false;
    Ref<Rigidbody> targetRigidbody;

    Vec3 WorldPlaneUp() const { return transform->DirectionToWorld(localPlaneUp); }

    void OnEnable() override
    {
        // The handler is removed in OnDisable from whatever life the field holds by then, so the
        // field has to keep the same life while this is enabled. A life that is set later isn't
        // listened to until the next enabling.
        if (life)
            life->DamageApplied.Add(this, &PlanarDirDamageReactor::OnDamageApplied);
    }
    void OnDisable() override
    {
        if (life)
            life->DamageApplied.Remove(this, &PlanarDirDamageReactor::OnDamageApplied);
    }

protected:
    // Called once for a hit that has passed the filters of OnDamageApplied, so targetRigidbody and
    // the damager are set. The distance has no sign; the side is told by the last argument alone.
    virtual void OnPlanarDirDamageApplied(
        const Life::ApplyDamageInfo& info, float distanceToDamageRay, bool rightsideToDamageRay) = 0;

    /// Once, and then in each step for so many seconds.
    void Push(void (Rigidbody::*push)(Vec3, PushMode), Vec3 amount, PushMode mode, float duration)
    {
        // A duration of 0 or less gives a single push right within the damage event. That branch
        // doesn't check targetRigidbody and relies on OnDamageApplied having done so.
        if (duration > 0)
            StartRoutine("Push", KeepPushing(push, amount, mode, duration));
        else
            (targetRigidbody.Get()->*push)(amount, mode);
    }

private:
    void OnDamageApplied(const Life::ApplyDamageInfo& info)
    {
        const Vec3 up = WorldPlaneUp(), flat = ProjectOnPlane(info.worldDirection, up);
        // With a minimum above 0, the length test also keeps out a flat direction of zero, which
        // could not be normalized below.
        if ((!info.success && ignoreFailedDamage) || flat.Length() < damageDirMinPlaneLength ||
            !info.damager || !targetRigidbody)
            return;
        const Vec3 fromDamager =
            ProjectOnPlane(transform->Position() - info.damager->transform->Position(), up);
        // The cross product with a unit direction is as long as the origin's distance from the
        // ray. With up (0, 1, 0), a hit along (0, 0, 1) and the origin at (0.2, 0, 3) from the
        // damager it is (0, 0.2, 0): 0.2 beside the ray, and on its right.
        const Vec3 lever = Cross(flat.Normalized(), fromDamager);
        // Both factors lie in the plane, so the lever points either along its up or straight
        // against it.
        const bool isRight = Angle(lever, up) < 90;
        if (logInfo)
            Log::Info(this, "Origin distance to damage ray = {0}, origin on the right = {1}", lever.Length(),
                isRight);
        OnPlanarDirDamageApplied(info, lever.Length(), isRight);
    }
    Routine KeepPushing(void (Rigidbody::*push)(Vec3, PushMode), Vec3 amount, PushMode mode, float duration)
    {
        // The full amount is given again in each step, not shared out: 0.05 seconds at steps of
        // 0.02 make three pushes. It ends early if the body goes away.
        for (float elapsed = 0; elapsed < duration && targetRigidbody; elapsed += Time::PhysicsStep()) {
            (targetRigidbody.Get()->*push)(amount, mode);
            co_await PhysicsStep();
        }
    }

    DESCRIBE(PlanarDirDamageReactor, Component,
        (life, localPlaneUp, damageDirMinPlaneLength, ignoreFailedDamage, logInfo, targetRigidbody),
        (WorldPlaneUp))
};

/// Toolbox: Is shoved the way the hit went.
class PlanarDirDamageForce : public PlanarDirDamageReactor
{
public:
    Curve forceByDamage{{0, 0}, {3, 12}};
    // Zero at both points, so unless this is changed a hit gives one push and no lasting one.
    Curve durationByDamage{{0, 0}, {3, 0}};
    PushMode forceMode = PushMode::VelocityChange;

protected:
    void OnPlanarDirDamageApplied(const Life::ApplyDamageInfo& info, float, bool) override
    {
        const float strength = forceByDamage.Evaluate(info.amount),
                    duration = durationByDamage.Evaluate(info.amount);
        if (strength == 0)
            return;
        // Normalized after flattening, so a slanting hit shoves as hard as a level one of the same
        // damage.
        const Vec3 force = ProjectOnPlane(info.worldDirection, WorldPlaneUp()).Normalized() * strength;
        Push(&Rigidbody::AddForce, force, forceMode, duration);
        if (logInfo)
            Log::Info(this, "{0} apply planar force {1:f3} for duration {2:0.00}", *this, force, duration);
    }

    DESCRIBE(PlanarDirDamageForce, PlanarDirDamageReactor, (forceByDamage, durationByDamage, forceMode))
};

/// Toolbox: Swerves away from the line of the hit, ever more gently as it slows down.
class PlanarDirDamageSideForce : public PlanarDirDamageReactor
{
public:
    enum class ForceFadeOutByValueTypes
    {
        AngularVelocity = 0,
        Velocity = 1
    };
    // Multiplied by the damage: a hit of 2 that passes 0.1 beside the origin gives 1 * 2 = 2.
    Curve forceByDistanceToDamageRay{{0, 0}, {0.1f, 1}, {0.3f, 3}};
    ForceFadeOutByValueTypes forceFadeOutBy = ForceFadeOutByValueTypes::AngularVelocity;
    float forceOutValue = 0.1f; ///< The speed at which it ends.

    // Without a body it is 0.
    float CurrentForceFadeOutValue() const
    {
        if (!targetRigidbody)
            return 0;
        const bool isBySpin = forceFadeOutBy == ForceFadeOutByValueTypes::AngularVelocity;
        return (isBySpin ? targetRigidbody->AngularVelocity() : targetRigidbody->Velocity()).Length();
    }

protected:
    void OnPlanarDirDamageApplied(const Life::ApplyDamageInfo& info, float distance, bool isRight) override
    {
        // The sign carries the side: an origin to the right of the ray is driven further right,
        // away from it.
        if (const float force = forceByDistanceToDamageRay.Evaluate(distance) * info.amount; force != 0)
            StartRoutine("Swerve", Swerve(isRight ? force : -force));
    }

private:
    Routine Swerve(float forceToRight)
    {
        // The starting speed is read two physics steps after the hit, so that what the hit itself
        // does to the body can show in it.
        co_await PhysicsStep();
        co_await PhysicsStep();
        const float start = CurrentForceFadeOutValue();
        // A body that is already at or below forceOutValue by now doesn't swerve at all.
        while (targetRigidbody && CurrentForceFadeOutValue() > forceOutValue) {
            // Taken anew from the velocity in each step, so the force stays sideways while the
            // path bends.
            const Vec3 right = Cross(WorldPlaneUp(), targetRigidbody->Velocity()).Normalized();
            // Runs from 1 at the starting speed to 0 at forceOutValue: from 5.1 down to 0.1, a
            // speed of 2.6 gives 0.5.
            const float fade = InverseLerp(forceOutValue, start, CurrentForceFadeOutValue());
            targetRigidbody->AddForce(right * (forceToRight * fade), PushMode::Acceleration);
            co_await PhysicsStep();
        }
    }

    DESCRIBE(PlanarDirDamageSideForce, PlanarDirDamageReactor,
        (forceByDistanceToDamageRay, forceFadeOutBy, forceOutValue), (CurrentForceFadeOutValue))
};
DESCRIBE_ENUM(PlanarDirDamageSideForce::ForceFadeOutByValueTypes, AngularVelocity, Velocity)

/// Toolbox: Spins, the faster the farther off its centre it was hit.
class PlanarDirDamageTorque : public PlanarDirDamageReactor
{
public:
    Curve torqueByDistanceToDamageRay{{0, 0}, {1, 60}};
    Curve torqueScaleByDamage{{0, 0}, {1, 1}};
    Curve durationByDamage{{0, 0}, {3, 0}};
    PushMode forceMode = PushMode::VelocityChange;

protected:
    void OnPlanarDirDamageApplied(const Life::ApplyDamageInfo& info, float distance, bool isRight) override
    {
        // Either curve at 0 means no spin. With the curves above, a hit of 1 that passes 1 beside
        // the origin gives 60 * 1 = 60.
        const float torque =
            torqueByDistanceToDamageRay.Evaluate(distance) * torqueScaleByDamage.Evaluate(info.amount);
        if (torque != 0)
            Push(&Rigidbody::AddTorque, WorldPlaneUp() * (isRight ? torque : -torque), forceMode,
                durationByDamage.Evaluate(info.amount));
    }

    DESCRIBE(PlanarDirDamageTorque, PlanarDirDamageReactor,
        (torqueByDistanceToDamageRay, torqueScaleByDamage, durationByDamage, forceMode))
};

}
