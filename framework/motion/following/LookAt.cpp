#include "framework/motion/following/LookAt.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Sight.h"
#include "framework/wiring/Transforms.h"

namespace framework {

void LookAt::Look(bool isInstant)
{
    using namespace MathAddons;
    if (!target)
        return;
    const Vec3 way = target->PointToWorld(localOffset) - transform->Position();
    const Vec3 up = transform->Parent() ? transform->Parent()->Up() : Vec3::Up;
    const Quat wanted = WorldToLocalRotationInParent(transform, Quat::Look(way, up));
    const Quat allowed =
        RotationFromYawPitchRoll(yawAngleRange.Clamp(FormatAngleInDegree(GetYawAngleFromRotation(wanted))),
            pitchAngleRange.Clamp(FormatAngleInDegree(GetPitchAngleFromRotation(wanted))),
            rollAngleRange.Clamp(FormatAngleInDegree(GetRollAngleFromRotation(wanted))));
    if (isInstant)
        smoothRotation.ValueAsQuaternion(allowed);
    else
        smoothRotation.FollowToTargetValue(allowed);
    transform->LocalRotation(smoothRotation.ValueAsQuaternion() * Quat::Euler(bonusRotation));
}

/// Faces the main camera, as signs and marks do, or each camera that looks at it. Unseen it rests.
class LookAtCamera : public Component, public SightHandler
{
public:
    Vec3 additionalRotation;
    bool parallelToCameraPlane = false; ///< Instead of facing the place of the camera.
    bool supportMultiCameras = false;

    void OnEnable() override { LookAt(Camera::Main()); }
    void OnFrame() override { LookAt(Camera::Main()); }
    void OnSeen() override { Enabled(true); }
    void OnUnseen() override { Enabled(false); }
    void OnBeforeDrawn(Camera* camera) override
    {
        if (supportMultiCameras)
            LookAt(camera);
    }

private:
    void LookAt(Camera* camera)
    {
        if (!camera)
            return;
        const Transform& eye = *camera->transform;
        const Quat facing = parallelToCameraPlane ? Quat::Look(-eye.Forward(), eye.Up())
                                                  : Quat::Look(eye.Position() - transform->Position());
        transform->Rotation(facing * Quat::Euler(additionalRotation));
    }

    DESCRIBE(LookAtCamera, Component, (additionalRotation, parallelToCameraPlane, supportMultiCameras))
};

/// Toolbox: Stays some way behind its target and above it, and looks at it.
class SmoothFollowBehind : public Component
{
public:
    Ref<Transform> target;
    Vec3 lookPositionOffset;
    float distance = 3;
    float height = 2;
    float heightDamping = 2;
    float rotationDamping = 3;
    bool followMoveDir = false; ///< Behind where it goes rather than where it looks.
    float minSpeedToFollowMoveDir = 0.1f;

    void OnEnable() override
    {
        if (target)
            oldTargetPosition = target->Position();
    }
    void OnPhysicsStep() override
    {
        if (target && target->Get<Rigidbody>())
            Follow(Time::PhysicsStep());
    }
    void OnAfterFrame() override
    {
        if (target && !target->Get<Rigidbody>())
            Follow(Time::Delta());
    }

private:
    void Follow(float seconds)
    {
        const Vec3 place = target->Position();
        const Vec3 movement = place - std::exchange(oldTargetPosition, place);
        const bool isMoving = movement.Length() >= minSpeedToFollowMoveDir * seconds;
        const Vec3 heading = followMoveDir && isMoving ? movement : target->Forward();
        const float wantedYaw = std::atan2(heading.x, heading.z) * Degrees;
        const float yaw = LerpAngle(transform->Eulers().y, wantedYaw, rotationDamping * seconds);
        Vec3 position = place - Quat::Euler({0, yaw, 0}) * Vec3::Forward * distance;
        position.y = Lerp(transform->Position().y, place.y + height, heightDamping * seconds);
        transform->Position(position);
        transform->LookAt(place + lookPositionOffset);
    }

    Vec3 oldTargetPosition;

    DESCRIBE(SmoothFollowBehind, Component,
        (target, lookPositionOffset, distance, height, heightDamping, rotationDamping, followMoveDir,
            minSpeedToFollowMoveDir))
};

}
