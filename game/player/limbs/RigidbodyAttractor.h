#pragma once
#include "engine/physics/Rigidbody.h"
#include "framework/RunOrder.h"
#include "framework/values/NumberStack.h"
#include "framework/values/SmoothValues.h"
#include "game/Game.h"

namespace game {

/// How quickly a muscle pulls, shared by those that should feel alike.
class RigidbodyAttractorSettings : public DataAsset
{
public:
    float smoothTime = 0.1f;
    float maxSpeed = 3;

    void UpdateParamsForSmoothVector3(SmoothVector3& smoother) const
    {
        smoother.followSmoothTime = smoothTime;
        smoother.maxSpeed = maxSpeed;
    }

private:
    DESCRIBE(RigidbodyAttractorSettings, DataAsset, (smoothTime, maxSpeed))
};

/// A muscle of the man's soft body: it pulls a point of some bone to where its own object is, however heavy
/// the bone is.
class RigidbodyAttractor : public Component
{
public:
    static constexpr int runOrder = RunOrder::bodyForces;

    Ref<Rigidbody> targetRigidbody;
    Ref<Transform> attractWaypoint; ///< Marks the point of the bone; without it the centre of mass is pulled.
    Ref<RigidbodyAttractorSettings> settings;
    /// Others weaken or strengthen it here. Above 1 it reaches ahead instead of pulling harder.
    NumberScaler strengthScale;
    bool logInfo = false;

    RigidbodyAttractorSettings* Settings() const { return settings ? settings.Get() : DefaultSettings(); }
    void Settings(RigidbodyAttractorSettings* value) { settings = value; }
    static RigidbodyAttractorSettings* DefaultSettings();
    Transform* TargetRigidbodyTransform() const
    {
        return targetRigidbody ? targetRigidbody->transform : nullptr;
    }
    void TargetRigidbodyTransform(Transform* value)
    {
        targetRigidbody = value ? value->Get<Rigidbody>() : nullptr;
    }

    /// Without a bone its own place.
    Vec3 AttractPoint() const;
    Vec3 AttractPointVelocity() const;
    /// How fast it last wanted the point to go at full strength.
    Vec3 AttractPointTargetVelocityWithoutStrengthScale() const { return targetVelocity; }

    void OnPhysicsStep() override;
    void OnDrawGuides(bool isPicked) override;

private:
    /// How fast the point should go to get as far in a step as it softly would in so many.
    Vec3 TargetVelocity(Vec3 point, Vec3 velocity, float reach);

    SmoothVector3 smoothPosition{0.06f, 1, Vec3::Zero, 3, 0};
    Vec3 targetVelocity;

    DESCRIBE(RigidbodyAttractor, Component,
        (targetRigidbody, attractWaypoint, settings, strengthScale, logInfo),
        ((void(RigidbodyAttractorSettings*))Settings, (void(Transform*))TargetRigidbodyTransform,
            AttractPoint, AttractPointVelocity, AttractPointTargetVelocityWithoutStrengthScale))
};

}
