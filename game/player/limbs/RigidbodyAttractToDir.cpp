/*
 * Moves its own transform ahead of a limb, as the place that the attractor pulls the limb to. On
 * each frame it turns the player's push into a direction along the ground, picks a target,
 * corrects that for ground height, highest place and leash, and only then notes where the limb is
 * to idle. The pull itself works through a number lent to the attractor's strength scale. A place
 * to be brought to and a way on last for one frame, so whoever wants them must set them again.
 */
#include "game/player/limbs/RigidbodyAttractToDir.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/DebugLines.h"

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
    // Tilts the screen plane onto the ground. Seen level, a push up the screen becomes one
    // straight away from the camera; seen from straight above, it stays as it is.
    const Vec3 onGround = Quat::FromTo(view * Vec3::Back, facing) * onScreen;

    // Measured against the line and not its direction, so it is at most 90: an angle of 150 counts
    // as 30.
    const float turned = std::min(Angle(onScreen, onGround), Angle(onScreen, -onGround));
    // A push that points into the ground stays on it, however far it was turned.
    const bool isAwayFromGround = groundUp == Vec3::Zero || Angle(groundUp, onScreen) < 90;
    const bool leaves = canLeaveGroundPlane && turned > leaveGroundDirDeltaAngle && isAwayFromGround;
    if (logInfo) {
        Log::Info({}, "ScreenDir cam/ground deltaAngle = {0:f1} / {1}", turned, leaveGroundDirDeltaAngle);
        Log::Info({}, "ScreenDir {0} = {1}", "isPointingOutOfGround", isAwayFromGround);
        Log::Info({}, "{0} = {1}", "useWorldScreenDir", leaves);
    }
    return (leaves ? onScreen : onGround).Normalized();
}

void RigidbodyAttractToDir::IdleAttractorPositionManager::Set(Vec3 value, std::string_view report)
{
    position = value;
    if (logInfo)
        Log::Info(report);
}

void RigidbodyAttractToDir::IdleAttractorPositionManager::Override(Vec3 value)
{
    position = value;
    if (logInfo)
        Log::Info({}, "{0} is overrided to {1:f2}", "IdleAttractorPosition", value);
}

// Steered and pulled, it remembers the place just reached; with neither, it follows the limb. With
// only one of them the old place stays, which is how a limb that is still pulled holds on where
// the steering left it.
void RigidbodyAttractToDir::IdleAttractorPositionManager::UpdateBy(const RigidbodyAttractToDir& toDir)
{
    const bool isSteered = toDir.TotalDirInputStrength() > 0, isPulled = toDir.AttractStrength() > 0;
    if (!isSteered && !isPulled)
        Set(toDir.Attractor()->AttractPoint(), "Set IdleAttractorPosition by attractor.AttractPoint");
    else if (isSteered && isPulled)
        Set(toDir.transform->Position(), "Set IdleAttractorPosition by attractor position");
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
    // Must come before the target is chosen, as the push is mapped with this normal.
    UpdateGroundUp();

    Vec3 position = GetTarget();
    // A detector that was just switched on still has the ground of long ago, which may be across the room.
    if (groundDetector && groundDetector->NearGround() && KeepHeightOnGround() && !broughtTo && !wayOn)
        position = KeepOnGround(position);
    // Capped after the ground has had its say, which could otherwise lift it higher. The leash
    // comes last, so its length holds whatever came before.
    position.y = std::min(position.y, highestPlace.value_or(Unlimited));
    transform->Position(KeepOnLeash(position));
    if (logInfo)
        Log::Info(this, "{0} = {1}, DirStrength = {2}, AttractStrength = {3}", "KeepHeightOnGround",
            KeepHeightOnGround(), TotalDirInputStrength(), attractStrength);

    // Cleared only now, since the target and the ground check above still read it.
    isBrought = std::exchange(broughtTo, std::nullopt).has_value();
    wayOn.reset();
    if (isBrought)
        idlePosManager.Override(transform->Position());
    else
        idlePosManager.UpdateBy(*this);
    attractorStrengthScaleByInput->value = attractStrength;
    FloatBehaviour::Set(syncScreenDirInputStrength, ScreenDirInputStrength());
}

/// How far ahead of the limb it is along the ground.
void RigidbodyAttractToDir::OnDrawGuides(bool)
{
    const Vec3 limb = attractor->AttractPoint();
    if (logInfo)
        DebugLines::Ring(limb, ProjectOnPlane(transform->Position() - limb, smoothGroundUp).Length(),
            smoothGroundUp.Normalized(), Color::Green);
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
    // The first ground touched counts at once; after that the normal turns gradually, so that an
    // edge doesn't make the direction jump.
    if (lastGroundStrength <= 0 && strength > 0)
        smoothGroundUp = up;
    else
        smoothGroundUp = RotateToward(smoothGroundUp, up, dirChangeSpeed * Time::Delta(), 999);
    lastGroundStrength = strength;
}

// A place to be brought to goes before all input. Without input or pull the target is the limb
// itself, so nothing leads it.
Vec3 RigidbodyAttractToDir::GetTarget() const
{
    const Vec3 limb = attractor->AttractPoint();
    if (broughtTo)
        return limb + ClampLength(*broughtTo - limb, radiusRange.max);
    const float strength = TotalDirInputStrength();
    if (strength <= 0 && wayOn)
        return limb + *wayOn;
    if (strength <= 0)
        return attractStrength > 0 ? idlePosManager.IdleAttractorPosition() : limb;
    if (steeredAt && ScreenDirInputStrength() > 0)
        return limb + ClampLength(*steeredAt - limb, radiusRange.max);

    Vec3 direction = worldDirInput;
    if (ScreenDirInputStrength() > 0)
        direction += screenDirGroundMapper.GetWorldDir(screenDirInput, limb, smoothGroundUp) *
            ScreenDirInputStrength();
    direction = direction.Normalized();
    // The lead is read back from the last place, not stored. With a range of 0.1 to 0.5, 0.3 ahead
    // and a speed of 1, a frame of 0.02 s gives 0.32. Once the push reverses, the old lead counts
    // as 0 and growth starts again from 0.1.
    const float ahead = std::max(Dot(transform->Position() - limb, direction), 0.0f);
    const float radius = radiusRange.Clamp(ahead);
    const float speed = radiusIncreaseSpeedByRadius.Evaluate(radius) * strength;
    if (logInfo)
        Log::Info(this, "oldRadius = {0:f2}, increaseSpeed = {1:f2}", radius, speed);
    // The way on is added after the clamp, so it may lead beyond the greatest radius.
    return limb + direction * radiusRange.Clamp(radius + speed * Time::Delta()) + wayOn.value_or(Vec3::Zero);
}

Vec3 RigidbodyAttractToDir::KeepOnGround(Vec3 position) const
{
    const Vec3 up = smoothGroundUp.Normalized();
    const float height = Dot(position - groundDetector->ClosestGroundPoint(), up);
    const float offset = heightOnGroundOffseter.Value();
    if (logInfo)
        Log::Info(this, "Height on ground = {0:f2}, within range = {1}", height,
            heightOnGroundRange.Contains(height - offset));
    // Moves it along the normal only, and not at all within the range. With a range of 0 to 0.2
    // and an offset of 0.1, a height of 0.5 comes down by 0.2 to 0.3.
    return position + up * (heightOnGroundRange.Clamp(height - offset) + offset - height);
}

Vec3 RigidbodyAttractToDir::KeepOnLeash(Vec3 position) const
{
    if (!maxDistanceTarget)
        return position;
    const Vec3 end = maxDistanceTarget->Position(), leash = position - end;
    if (logInfo && leash.Length() > maxDistanceToTarget)
        Log::Info(this, "Distance to maxDistanceTarget ({0:f3}) > {1}, clamp.", leash.Length(),
            maxDistanceToTarget);
    return end + ClampLength(leash, maxDistanceToTarget);
}

}
