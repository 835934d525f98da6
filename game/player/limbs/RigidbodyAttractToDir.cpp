#include "game/player/limbs/RigidbodyAttractToDir.h"
#include "engine/rendering/Camera.h"

namespace game {

Vec3 RigidbodyAttractToDir::ScreenDirGroundMapper::GetWorldDir(
    Vec2 screenDirInput, Vec3 origin, Vec3 groundUp) const
{
    const Vec3 input{screenDirInput.x, screenDirInput.y, 0};
    const Camera* camera = Camera::Main();
    if (!camera)
        return input.Normalized();

    const Quat view = camera->transform->Rotation();
    const Vec3 onScreen = view * input;
    const bool isSeenFromBelow = Angle(groundUp, camera->transform->Position() - origin) > 90;
    const Vec3 facing = isSeenFromBelow ? -groundUp : groundUp;
    const Vec3 onGround = Quat::FromTo(view * Vec3::Back, facing) * onScreen;

    const float turned = std::min(Angle(onScreen, onGround), Angle(onScreen, -onGround));
    const bool isAwayFromGround = groundUp == Vec3::Zero || Angle(groundUp, onScreen) < 90;
    const bool leaves = canLeaveGroundPlane && turned > leaveGroundDirDeltaAngle && isAwayFromGround;
    return (leaves ? onScreen : onGround).Normalized();
}

bool RigidbodyAttractToDir::KeepHeightOnGround() const
{
    return TotalDirInputStrength() != 0 ||
        (keepHeightOnGroundCondition == KeepHeightOnGroundCondition::HasDirInputOrAttractStrength &&
            attractStrength > 0);
}

void RigidbodyAttractToDir::OnEnable() { attractor->strengthScale.AddNumber(attractorStrengthScaleByInput); }

void RigidbodyAttractToDir::OnDisable()
{
    if (attractor)
        attractor->strengthScale.RemoveNumber(attractorStrengthScaleByInput);
    screenDirInput = {};
    worldDirInput = {};
    attractStrength = 0;
    FloatBehaviour::Set(syncScreenDirInputStrength, 0);
}

void RigidbodyAttractToDir::OnFrame()
{
    SwitchGroundDetector();
    UpdateGroundUp();

    Vec3 position = GetTarget();
    if (groundDetector && KeepHeightOnGround())
        position = KeepOnGround(position);
    if (maxDistanceTarget) {
        const Vec3 leash = maxDistanceTarget->Position();
        position = leash + ClampLength(position - leash, maxDistanceToTarget);
    }
    transform->Position(position);

    if (TotalDirInputStrength() == 0 && attractStrength == 0)
        idlePosition = attractor->AttractPoint();
    else if (TotalDirInputStrength() > 0 && attractStrength > 0)
        idlePosition = position;
    attractorStrengthScaleByInput->value = attractStrength;
    FloatBehaviour::Set(syncScreenDirInputStrength, ScreenDirInputStrength());
}

void RigidbodyAttractToDir::SwitchGroundDetector()
{
    if (!groundDetector)
        return;
    if (KeepHeightOnGround()) {
        // A limb that is only held stays on the ground that it found.
        const bool isHeld = disableGroundDetectorIfNoDirInput && TotalDirInputStrength() == 0 &&
            groundDetector->GroundStrength() > 0;
        groundDetector->Enabled(!isHeld);
    } else if (groundDetector->Enabled()) {
        groundDetector->Enabled(false);
        groundDetector->OverrideDetectionResult(0);
    }
}

void RigidbodyAttractToDir::UpdateGroundUp()
{
    const Vec3 up = groundDetector ? groundDetector->GravityAxis() : Vec3::Up;
    const float strength = groundDetector ? groundDetector->GroundStrength() : 0;
    if (lastGroundStrength <= 0 && strength > 0)
        smoothGroundUp = up;
    else
        smoothGroundUp = RotateToward(smoothGroundUp, up, dirChangeSpeed * Time::Delta(), 999);
    lastGroundStrength = strength;
}

Vec3 RigidbodyAttractToDir::GetTarget() const
{
    const Vec3 limb = attractor->AttractPoint();
    const float strength = TotalDirInputStrength();
    if (strength <= 0)
        return attractStrength > 0 ? idlePosition : limb;

    Vec3 direction = worldDirInput;
    if (ScreenDirInputStrength() > 0)
        direction += screenDirGroundMapper.GetWorldDir(screenDirInput, limb, smoothGroundUp) *
            ScreenDirInputStrength();
    direction = direction.Normalized();
    const float ahead = std::max(Dot(transform->Position() - limb, direction), 0.0f);
    const float radius = radiusRange.Clamp(ahead);
    const float growth = radiusIncreaseSpeedByRadius.Evaluate(radius) * strength * Time::Delta();
    return limb + direction * radiusRange.Clamp(radius + growth);
}

Vec3 RigidbodyAttractToDir::KeepOnGround(Vec3 position) const
{
    const Vec3 up = smoothGroundUp.Normalized();
    const float height = Dot(position - groundDetector->ClosestGroundPoint(), up);
    const float offset = heightOnGroundOffseter.Value();
    return position + up * (heightOnGroundRange.Clamp(height - offset) + offset - height);
}

}
