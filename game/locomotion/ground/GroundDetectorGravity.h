#pragma once
#include "framework/RunOrder.h"
#include "framework/wiring/agents/Agent.h"
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "game/locomotion/ground/GroundDetector.h"

namespace game {

/// Lets a detector rest while its object lies still.
class GroundDetectorDisableOnMotionless
{
public:
    bool active = true;
    float onEnableDelay = 0.5f; ///< Seconds in which it never rests.
    float motionlessSpeed = 0.05f, motionlessAngularSpeed = 0.1f;
    bool logInfo = false;

    /// When its owner is enabled.
    void OnEnable() { onEnableTime = Time::Now(); }
    void AutoDisableGroundDetector(GroundDetector* groundDetector, ObjectPhysicsInfo* physicsInfo) const;
    bool GetGroundDetectorShouldBeEnabled(
        const GroundDetector* groundDetector, ObjectPhysicsInfo* physicsInfo) const;

    DESCRIBE(GroundDetectorDisableOnMotionless, void,
        (active, onEnableDelay, motionlessSpeed, motionlessAngularSpeed, logInfo))

private:
    float onEnableTime = 0;
};

/// Toolbox: Pulls all bodies of its object toward the ground that a detector feels, be it a wall or the
/// ceiling.
class GroundDetectorGravity : public AgentBehaviour<GroundDetector>
{
public:
    static constexpr int runOrder = RunOrder::bodyForces;

    float gravity = -10;
    GroundDetectorDisableOnMotionless groundDetectorDisableOnMotionless;
    bool logInfo = false;

    void OnEnable() override { groundDetectorDisableOnMotionless.OnEnable(); }
    void OnStart() override;
    void OnPhysicsStep() override;
    void OnAuthored() override;

private:
    std::optional<ObjectPhysicsInfo> myPhysicsInfo;

    DESCRIBE(GroundDetectorGravity, AgentBehaviour<GroundDetector>,
        (gravity, groundDetectorDisableOnMotionless, logInfo))
};

}
