/*
 * Replaces plain gravity with a pull along the axis that a detector reports. OnStart gathers the
 * object's bodies, and each physics step first decides whether the detector may rest, then pushes
 * those bodies. The pull goes on while the detector rests, using the axis it then reports.
 */
#include "game/locomotion/ground/GroundDetectorGravity.h"
#include "engine/rendering/DebugLines.h"

namespace game {

void GroundDetectorDisableOnMotionless::AutoDisableGroundDetector(
    GroundDetector* groundDetector, ObjectPhysicsInfo* physicsInfo) const
{
    if (groundDetector)
        groundDetector->Enabled(GetGroundDetectorShouldBeEnabled(groundDetector, physicsInfo));
}

bool GroundDetectorDisableOnMotionless::GetGroundDetectorShouldBeEnabled(
    const GroundDetector* groundDetector, ObjectPhysicsInfo* physicsInfo) const
{
    // When in doubt the detector stays on: if resting is turned off, nothing is known of the
    // bodies, or the owner was enabled only just now.
    if (!active || !physicsInfo || Time::Now() - onEnableTime < onEnableDelay)
        return true;
    // Without this, an object that lies still from the start could put its detector to rest before
    // it had felt anything.
    if (groundDetector && !groundDetector->HasDetectResultSinceEnable()) {
        if (logInfo)
            Log::Info(groundDetector,
                "HasDetectResultSinceEnable == false, ignore motionless detection and force enable "
                "detector.");
        return true;
    }
    const bool isMotionless = physicsInfo->IsMotionless(motionlessSpeed, motionlessAngularSpeed);
    if (logInfo)
        Log::Info(groundDetector,
            "IsMotionLess = {0} (Rigidbody maxSpeed = {1:f3}, maxAngularSpd = {2:f3} ), "
            "groundDetector.enabled = {3}",
            isMotionless, physicsInfo->RigidbodiesMaxSpeed(), physicsInfo->RigidbodiesMaxAngularSpeed(),
            !isMotionless);
    return !isMotionless;
}

void GroundDetectorGravity::OnStart()
{
    myPhysicsInfo.emplace(transform);
    // The object's own bodies must not pass for ground.
    if (const Held<GroundDetector> detector = Actor())
        for (Rigidbody* body : myPhysicsInfo->Rigidbodies())
            detector->IgnoreRigidbody(body, true);
}

void GroundDetectorGravity::OnPhysicsStep()
{
    const Held<GroundDetector> detector = Actor();
    if (!detector || !myPhysicsInfo)
        return;
    groundDetectorDisableOnMotionless.AutoDisableGroundDetector(detector, &*myPhysicsInfo);
    // Gravity is negative because the axis points away from the ground: -10 along (1, 0, 0), off a
    // wall, pulls with (-10, 0, 0) into it.
    const Vec3 pull = detector->GravityAxis() * gravity;
    if (logInfo)
        DebugLines::Ray(transform->Position(), pull);
    if (pull == Vec3::Zero)
        return;
    // As an acceleration it moves heavy and light bodies alike.
    for (Rigidbody* body : myPhysicsInfo->Rigidbodies())
        if (body)
            body->AddForce(pull, PushMode::Acceleration);
}

void GroundDetectorGravity::OnAuthored()
{
    if (!actor)
        actor = GetBelow<GroundDetector>(true);
}

}
