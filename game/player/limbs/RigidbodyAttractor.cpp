/*
 * Pulls a point of a body toward this object's position by pushing once per physics step.
 * OnPhysicsStep loads the settings into the smoother, lets TargetVelocity work out the wanted
 * velocity from the body's present motion, and turns the difference into an acceleration. Without
 * a target body nothing is pushed, and AttractPoint falls back to the object's own position.
 */
#include "game/player/limbs/RigidbodyAttractor.h"
#include "engine/rendering/DebugLines.h"

namespace game {

RigidbodyAttractorSettings* RigidbodyAttractor::DefaultSettings()
{
    // Tested on each call, so the shared asset is made at first use and again if the reference is
    // ever empty.
    static Ref<RigidbodyAttractorSettings> defaultSettings;
    if (!defaultSettings)
        defaultSettings = Create<RigidbodyAttractorSettings>("default", [](RigidbodyAttractorSettings& made) {
            made.smoothTime = 0.2f;
            made.maxSpeed = 5;
        });
    return defaultSettings;
}

Vec3 RigidbodyAttractor::AttractPoint() const
{
    if (!targetRigidbody)
        return transform->Position();
    return attractWaypoint ? attractWaypoint->Position() : targetRigidbody->WorldCentreOfMass();
}

Vec3 RigidbodyAttractor::AttractPointVelocity() const
{
    return targetRigidbody ? targetRigidbody->PointVelocity(AttractPoint()) : Vec3::Zero;
}

Vec3 RigidbodyAttractor::TargetVelocity(Vec3 point, Vec3 velocity, float reach)
{
    // Only the way grows with the reach: if speed did too, the point would come back ever faster.
    smoothPosition.Value(point);
    // Dividing here cancels the longer run below. With reach 2, a point at 2 m/s starts at 1 m/s
    // but coasts for two steps, which over one step is 2 m/s again.
    smoothPosition.ValueChangeVelocity(velocity / reach);
    smoothPosition.FollowToTargetValue(transform->Position(), Time::PhysicsStep() * reach);
    return (smoothPosition.Value() - point) / Time::PhysicsStep();
}

/// The fainter, the more weakly it pulls.
void RigidbodyAttractor::OnDrawGuides(bool)
{
    DebugLines::Line(transform->Position(), AttractPoint(),
        Color::Yellow.WithAlpha(Clamp(strengthScale.Value(), 0.01f, 1)));
}

void RigidbodyAttractor::OnPhysicsStep()
{
    if (!targetRigidbody)
        return;
    Settings()->UpdateParamsForSmoothVector3(smoothPosition);
    const Vec3 point = AttractPoint(), velocity = AttractPointVelocity();
    const float step = Time::PhysicsStep(), strength = strengthScale.Value();
    // Worked out even at strength 0, because the getter reports this unscaled value.
    targetVelocity = TargetVelocity(point, velocity, 1);
    const Vec3 wanted = strength > 1 ? TargetVelocity(point, velocity, strength) : targetVelocity;
    // Strength up to 1 sets the share of the velocity gap to close in one step: 0.5 with a gap of
    // 1 m/s and a step of 0.02 s asks for 25 m/s². Above 1 the share stays whole and only the
    // reach grows.
    const Vec3 acceleration = (wanted - velocity) * (Clamp01(strength) / step);
    if (strength > 0)
        targetRigidbody->AddForceAt(acceleration, point, PushMode::Acceleration);
    if (logInfo)
        Log::Info(this, "vc = {0:0.00},\tvt (unscaled) = {1:0.00},\ta = {2:0.00}", velocity.Length(),
            targetVelocity.Length(), acceleration.Length());
}

}
