/*
 * Pushes the rigid bodies of new copies at the moment the spawner announces them. The two throwers
 * share one OnSpawned, which finds a body, asks the virtual GetForceDirection for the way and
 * scales it by a random strength; the cone replaces just the direction. The speed inheritor stands
 * apart and passes on the velocity measured by the speedometer beside it.
 */
#include "engine/rendering/DebugLines.h"
#include "framework/motion/bodies/Speedometer.h"
#include "framework/motion/spawning/TemplateSpawnerCompanion.h"
#include "framework/values/Ranges.h"

namespace framework {

/// Throws new copies forward.
class TemplateSpawnerForce : public TemplateSpawnerCompanion
{
public:
    PushMode forceMode = PushMode::VelocityChange;
    RandomRangeFloat forceRange{{5, 5}};

protected:
    void OnSpawned(TemplateSpawner*, SceneObject* instance) override
    {
        // One body is thrown, even if the copy has several; a copy without any is left as it is.
        const Ref<Rigidbody> body = instance->GetBelow<Rigidbody>();
        if (!body)
            return;
        const Vec3 direction = GetForceDirection(*body);
        body->AddForce(direction * forceRange.RandomValue(), forceMode);
    }
    // Overrides should return a vector of length 1, since the caller multiplies it by the
    // strength.
    virtual Vec3 GetForceDirection(Rigidbody&) { return transform->Forward(); }

    DESCRIBE(TemplateSpawnerForce, TemplateSpawnerCompanion, (forceMode, forceRange))
};

/// Throws new copies somewhere into a cone around its forward axis.
class TemplateSpawnerForceCone : public TemplateSpawnerForce
{
public:
    RandomRangeFloat pitchRange{{0, 25}}; ///< Degrees away from the axis.
    RandomRangeFloat yawRange{{0, 360}};  ///< Degrees around it.

    /// The inner and the outer edge of the cone.
    void OnDrawGuides(bool isPicked) override
    {
        if (!isPicked)
            return;
        const int tenths = TruncateToInt(std::abs(yawRange.max - yawRange.min) / 10);
        // A yaw range of 0 to 90 gives 9 rays, 11.25 degrees apart, and anything under 60 gives 5.
        // The count thus never falls to 1, which would make the division by count - 1 fail.
        const int count = tenths < 6 ? 5 : std::min(tenths, 36);
        for (int i = 0; i < count; ++i) {
            const float yaw =
                Lerp(yawRange.min, yawRange.max, static_cast<float>(i) / static_cast<float>(count - 1));
            DebugLines::Ray(transform->Position(), Direction(pitchRange.min, yaw), Color::Gray);
            DebugLines::Ray(transform->Position(), Direction(pitchRange.max, yaw));
        }
    }

protected:
    Vec3 GetForceDirection(Rigidbody&) override
    {
        // Drawn in a statement of its own because C++ leaves open which argument of a call is
        // evaluated first; this way pitch takes its random number before yaw.
        const float pitch = pitchRange.RandomValue();
        return Direction(pitch, yawRange.RandomValue());
    }

private:
    Vec3 Direction(float pitch, float yaw) const
    {
        // Read from the right: forward is tilted away from the axis by pitch, swung around the
        // axis by yaw, then turned into the world. At pitch 0 the yaw makes no difference.
        return transform->Rotation() * Quat::AngleAxis(yaw, Vec3::Forward) *
            Quat::AngleAxis(pitch, Vec3::Right) * Vec3::Forward;
    }

    DESCRIBE(TemplateSpawnerForceCone, TemplateSpawnerForce, (pitchRange, yawRange))
};

/// Toolbox: Gives new copies the speed of what throws them.
class TemplateSpawnerInheritSpeed : public TemplateSpawnerCompanion
{
public:
    using Requires = Classes<Speedometer>;

    float multiplier = 1;

protected:
    void OnSpawned(TemplateSpawner*, SceneObject* instance) override
    {
        const Ref<Speedometer> speedometer = Get<Speedometer>();
        if (multiplier == 0 || !speedometer)
            return;
        const Vec3 change = speedometer->Velocity() * multiplier;
        // Reaches the bodies below the copy, not just one as the throwers do. Kinematic ones are
        // passed over because forces do not move them.
        instance->EachBelow<Rigidbody>([change](Rigidbody& body) {
            if (!body.Kinematic())
                body.AddForce(change, PushMode::VelocityChange);
        });
    }

    DESCRIBE(TemplateSpawnerInheritSpeed, TemplateSpawnerCompanion, (multiplier))
};

}
