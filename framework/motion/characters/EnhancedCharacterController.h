#pragma once
#include "engine/physics/CapsuleController.h"
#include "framework/Framework.h"

namespace framework {

/// Toolbox: A kinematic character controller: it gives the capsule beside it gravity, a speed, a facing and a
/// ground, and moves it once a frame. Walking, jumping and all else are modules beside it.
class EnhancedCharacterController : public Component, public ControllerListener
{
public:
    using Requires = Classes<CapsuleController>;
    // Sent to the ground, with the controller.
    static constexpr const char* MessageGroundEnter = "OnGroundEnter";
    static constexpr const char* MessageGroundExit = "OnGroundExit";

    float gravity = -20;
    bool doNearGroundDetection = false; ///< What hovers just above the ground counts as on it.
    LayerMask nearGroundLayerMask{~0u};
    float nearGroundDistance = 0.1f;
    float standMaxSlopeAngle = 76;
    bool alwaysMoveDown = false; ///< Each move ends downward, and so finds the ground.

    Event<EnhancedCharacterController*> BeforeUpdate, Teleported;
    Event<EnhancedCharacterController*, Vec3> BeforeApplyMove, AfterApplyMove; ///< With the frame's motion.
    /// The first two only where it comes from the air, or leaves for it.
    Event<EnhancedCharacterController*, Collider*> Grounded, Floated, GroundEntered, GroundExited;

    Ref<CapsuleController> Controller() const { return Get<CapsuleController>(); }

    // Both count for one move.
    void Move(Vec3 motion) { totalMotion += motion; }
    void Accelerate(Vec3 acceleration) { totalAcceleration += acceleration; }
    void TeleportTo(Vec3 position);
    void TeleportTo(Vec3 position, Vec3 targetForward);

    /// Always level: what has no level part is ignored.
    Vec3 Forward() const { return forward; }
    void Forward(Vec3 value);
    /// As it means to move.
    Vec3 Speed() const { return speed; }
    void Speed(Vec3 value) { speed = value; }
    float SpeedX() const { return speed.x; }
    void SpeedX(float value) { speed.x = value; }
    float SpeedY() const { return speed.y; }
    void SpeedY(float value) { speed.y = value; }
    float SpeedZ() const { return speed.z; }
    void SpeedZ(float value) { speed.z = value; }
    /// As it did move in the last frame that took any time.
    Vec3 Velocity() const { return velocity; }
    const std::vector<ControllerHit>& HitsFromSide() const { return hitsFromSide; }
    int TotalCollisionFlags() const { return totalCollisionFlags; }
    void TotalCollisionFlags(int value) { totalCollisionFlags = value; }

    Collider* Ground() const { return ground; }
    void Ground(Collider* value);
    bool IsGrounded() const { return Controller()->IsGrounded() || ground; }
    bool IsNearGrounded() const { return !Controller()->IsGrounded() && ground; }
    bool IsGroundedAndCanStand() const { return IsGrounded() && GroundSlopeAngle() <= standMaxSlopeAngle; }
    Vec3 GroundHitPoint() const { return groundHitPoint; }
    void GroundHitPoint(Vec3 value) { groundHitPoint = value; }
    Vec3 GroundHitNormal() const { return groundHitNormal; }
    void GroundHitNormal(Vec3 value) { groundHitNormal = value; }
    Vec3 GroundHitMovement() const { return groundHitMovement; }
    void GroundHitMovement(Vec3 value) { groundHitMovement = value; }
    float GroundSlopeAngle() const { return Angle(groundHitNormal, Vec3::Up); }
    Vec3 LastGroundedVelocity() const { return lastGroundedVelocity; }
    void LastGroundedVelocity(Vec3 value) { lastGroundedVelocity = value; }
    float LastLeaveGroundTime() const { return lastLeaveGroundTime; }
    void LastLeaveGroundTime(float value) { lastLeaveGroundTime = value; }

    // The capsule with its skin, in the world.
    Vec3 Center() const { return transform->Position() + Controller()->Centre(); }
    float SkinWidth() const { return Controller()->SkinWidth(); }
    float Radius() const { return Controller()->Radius() + SkinWidth(); }
    float Height() const { return Controller()->Height() + 2 * SkinWidth(); }
    Vec3 UpCenter() const { return Center() + Vec3::Up * (Height() / 2); }
    Vec3 BelowCenter() const { return Center() + Vec3::Down * (Height() / 2); }
    Vec3 UpSphereCenter() const { return UpCenter() + Vec3::Down * Radius(); }
    Vec3 BelowSphereCenter() const { return BelowCenter() + Vec3::Up * Radius(); }

    void OnFrame() override;
    void OnDisable() override { Ground(nullptr); }
    void OnDrawGuides(bool isPicked) override;
    void OnControllerHit(const ControllerHit& hit) override;

private:
    Vec3 MotionOffSteepGround() const;
    void ApplyMove();
    void DetectNearGround();
    void StandOn(Collider* collider, Vec3 point, Vec3 normal);
    void Tell(Collider* collider, const char* message);

    Ref<Collider> ground;
    Vec3 totalMotion, totalAcceleration, speed, velocity;
    Vec3 forward = Vec3::Forward;
    Vec3 groundHitPoint, groundHitNormal = Vec3::Up, groundHitMovement;
    Vec3 lastGroundedVelocity;
    float lastLeaveGroundTime = -Unlimited;
    std::vector<ControllerHit> hitsFromSide;
    int totalCollisionFlags = CapsuleController::Nothing;
    bool hitGroundThisUpdate = false;

    DESCRIBE(EnhancedCharacterController, Component,
        (gravity, doNearGroundDetection, nearGroundLayerMask, nearGroundDistance, standMaxSlopeAngle,
            alwaysMoveDown),
        (Move, Accelerate, (void(Vec3))TeleportTo, (void(Vec3))Forward, (void(Vec3))Speed,
            (void(float))SpeedX, (void(float))SpeedY, (void(float))SpeedZ, Velocity, IsGrounded,
            (int() const)TotalCollisionFlags, (void(Collider*))Ground, IsNearGrounded, IsGroundedAndCanStand,
            (Vec3() const)GroundHitPoint, (Vec3() const)GroundHitNormal, (Vec3() const)GroundHitMovement,
            GroundSlopeAngle, (Vec3() const)LastGroundedVelocity, (float() const)LastLeaveGroundTime, Center,
            SkinWidth, Radius, Height, UpCenter, BelowCenter, UpSphereCenter, BelowSphereCenter))
};

/// Toolbox: Base of what has a say in the motion of the controller beside it, for as long as it is enabled.
class CharacterMotorModule : public Component
{
public:
    using Requires = Classes<EnhancedCharacterController>;

    // Modules that override these call them too.
    void OnEnable() override;
    void OnDisable() override;

protected:
    EnhancedCharacterController& Character() const { return *Get<EnhancedCharacterController>(); }

    virtual void OnBeforeUpdate(EnhancedCharacterController*) {}
    virtual void OnBeforeApplyMove(EnhancedCharacterController*, Vec3 /*motion*/) {}
    virtual void OnAfterApplyMove(EnhancedCharacterController*, Vec3 /*motion*/) {}
    virtual void OnGroundEntered(EnhancedCharacterController*, Collider*) {}
    virtual void OnGroundExited(EnhancedCharacterController*, Collider*) {}
    virtual void OnTeleported(EnhancedCharacterController*) {}

    static Vec3 Level(Vec3 vector) { return {vector.x, 0, vector.z}; }
    static float Yaw(Vec3 direction) { return std::atan2(direction.x, direction.z) * Degrees; }

private:
    template<class Change>
    void EachEvent(const Change& change);

    DESCRIBE(CharacterMotorModule, Component, ())
};

}
