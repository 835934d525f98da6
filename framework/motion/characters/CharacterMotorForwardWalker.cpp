/*
 * Turns a wished direction and strength into the horizontal speed and facing of a character.
 * OnBeforeUpdate first turns speedDir toward targetForward, which may begin a brake turn, then
 * sets the speed, then the facing, and last takes off what a slope costs; the order matters, since
 * the speed steps read the direction and brake state that the turn has just written. Hits reported
 * to OnControllerHit take away more speed. Way and face have separate TurningInfo states, so they
 * can turn at different rates toward the same target.
 */
#include "framework/motion/characters/CharacterMotorForwardWalker.h"

namespace framework {

using Settings = CharacterMotorForwardWalker::PhysicsSettings;

// Multipliers stack by multiplication, so 1.5 and 0.5 give 0.75, and an empty list gives 1.
float Settings::Product(float Modifier::*multiplier) const
{
    float product = 1;
    for (const Modifier& modifier : modifiers)
        product *= modifier.*multiplier;
    return product;
}

void Settings::Lerp(const Settings& a, const Settings& b, float t)
{
    // A float setting that is missing from this list keeps its old value in a blend, so new ones
    // must be added here. The call needs its engine:: prefix because this member function hides
    // the free one.
    for (float Settings::*field :
        {&Settings::speed, &Settings::groundAcceleration, &Settings::groundDeceleration,
            &Settings::airAcceleration, &Settings::airDeceleration, &Settings::slowTurnSpeed,
            &Settings::slowTurnDeltaAngle, &Settings::fastTurnSpeed, &Settings::fastTurnDeltaAngle,
            &Settings::brakeTurnAngle, &Settings::slowFaceTurnDeltaAngle, &Settings::slowFaceTurnSpeed,
            &Settings::fastFaceTurnDeltaAngle, &Settings::fastFaceTurnSpeed, &Settings::airTurnSpeedScale})
        this->*field = engine::Lerp(a.*field, b.*field, t);
}

void CharacterMotorForwardWalker::TurningInfo::IsTurning(bool value)
{
    // Only a change touches the times, so a turn that widens midway keeps its first start time.
    if (std::exchange(isTurning, value) == value)
        return;
    turnEndTime = Time::Now();
    if (value)
        turnStartTime = turnEndTime;
}

/// Tells whether the angle begins a turn, or widens the one that is going on.
bool CharacterMotorForwardWalker::TurningInfo::Widens(float angle)
{
    if (angle == 0 || (isTurning && angle <= turnStartDeltaAngle))
        return false;
    // While a turn goes on, a smaller angle never gets here: one begun at 30 degrees keeps its
    // rate at 20, but a new target 50 degrees away counts as wider and makes the caller choose a
    // rate again.
    IsTurning(true);
    turnStartDeltaAngle = angle;
    return true;
}

Vec3 CharacterMotorForwardWalker::TurningInfo::Turn(Vec3 from, Vec3 to, float speedScale)
{
    // At 800 degrees per second, a scale of 1 and a frame of 0.02 s, the step is 16 degrees. A
    // remainder within the step lands exactly on the target and ends the turn, so it can't swing
    // past.
    const float way = DeltaAngle(Yaw(from), Yaw(to)), step = turnSpeed * speedScale * Time::Delta();
    if (std::abs(way) > step)
        return Quat::Euler(0, Yaw(from) + std::copysign(step, way), 0) * Vec3::Forward;
    IsTurning(false);
    return to;
}

void CharacterMotorForwardWalker::TargetForward(Vec3 value)
{
    // A value without a horizontal part has no yaw, so the former target stays.
    if (Level(value) == Vec3::Zero)
        return;
    targetForward = Level(value).Normalized();
    if (fixedDirectionsCount < 1)
        return;
    // With 8 directions the step is 45 degrees, and a yaw of 50 snaps to 45.
    const float step = 360.0f / float(fixedDirectionsCount);
    targetForward = Quat::Euler(0, Round(Yaw(value) / step) * step, 0) * Vec3::Forward;
}

float CharacterMotorForwardWalker::AirPhysicsIntensity() const
{
    const float fading = Time::Now() - Character().LastLeaveGroundTime() - airPhysicsDelay;
    if (Character().IsGrounded() || fading <= 0)
        return 0;
    // With the default delay and fade of 0.1 s each, 0.15 s off the ground gives 0.5. A fade time
    // of 0 gives 1 at once and never divides.
    return fading >= airPhysicsFadeTime ? 1 : fading / airPhysicsFadeTime;
}

void CharacterMotorForwardWalker::OnEnable()
{
    CharacterMotorModule::OnEnable();
    CapsuleController& capsule = *Character().Controller();
    const auto keys = slowOnSlopeByAngle.Keys();
    // The limit must reach to within a degree of the curve's last key: with a last key at 70, a
    // limit of 45 is raised to 69.
    if (keys.size() >= 2 && capsule.SlopeLimit() < keys.back().time - 1) {
        Log::Warning(this,
            "Slow On SLope By Angle curve max key slope angle [{0}] > CC.SlopeLimit [{1}]-1, "
            "increase slope limit!",
            keys.back().time, capsule.SlopeLimit());
        capsule.SlopeLimit(keys.back().time - 1);
    }
    Character().Forward(transform->Forward());
    // Way and target start out equal to the facing, so enabling does not itself begin a turn.
    speedDir = targetForward = Character().Forward();
}

void CharacterMotorForwardWalker::OnBeforeUpdate(EnhancedCharacterController* character)
{
    TurnSpeedDir();
    isBrakeTurning ? Brake() : UpdateSpeed();
    UpdateFacing();
    const float slope = character->GroundSlopeAngle();
    // Ground that is too steep to stand on still slows the character for a short time after it has
    // left the ground.
    const bool slipsOffSteepGround = character->standMaxSlopeAngle < slope && slope < 90 &&
        Time::Now() - character->LastLeaveGroundTime() < slowOnSlopeAirLastingTime;
    if (character->IsGrounded() || slipsOffSteepGround)
        SlowOnSlope();
}

void CharacterMotorForwardWalker::TurnSpeedDir()
{
    const Settings& settings = physicsSettings;
    const float angle = std::abs(DeltaAngle(Yaw(speedDir), Yaw(targetForward)));
    if (speedTurningInfo.Widens(angle)) {
        // With the defaults, 30 degrees lies a third of the way from 22.5 to 45, which gives about
        // 1133 degrees per second.
        speedTurningInfo.turnSpeed = Lerp(settings.ModifiedSlowTurnSpeed(), settings.ModifiedFastTurnSpeed(),
            InverseLerp(settings.slowTurnDeltaAngle, settings.fastTurnDeltaAngle, angle));
        // Set only when a turn begins or widens, and kept while the remaining angle shrinks; Brake
        // clears it.
        isBrakeTurning |= angle >= settings.brakeTurnAngle;
    }
    speedDir = speedTurningInfo.Turn(
        speedDir, targetForward, Lerp(1, settings.airTurnSpeedScale, AirPhysicsIntensity()));
}

void CharacterMotorForwardWalker::UpdateSpeed()
{
    const Settings& settings = physicsSettings;
    const float current = Level(Character().Speed()).Length();
    // In the air, a strength below airTurnForwardStrength holds the current speed and changes only
    // its direction. At the default of 0 this can't happen, because the strength is clamped to 0
    // or more.
    const bool coasts = !Character().IsGrounded() && forwardStrength < airTurnForwardStrength;
    const float target = coasts ? current : forwardStrength * settings.ModifiedSpeed();
    const float rate = current < target ? Lerp(settings.ModifiedGroundAcceleration(),
                                              settings.ModifiedAirAcceleration(), AirPhysicsIntensity())
                                        : Lerp(settings.ModifiedGroundDeceleration(),
                                              settings.ModifiedAirDeceleration(), AirPhysicsIntensity());
    // The length changes by at most the rate times the frame time, while the direction is replaced
    // by speedDir, so turning costs no speed here.
    LevelSpeed(speedDir * MoveToward(current, target, rate * Time::Delta()));
}

void CharacterMotorForwardWalker::Brake()
{
    const Vec3 speed = Character().Speed();
    const float rate = Lerp(physicsSettings.ModifiedGroundAcceleration(),
        physicsSettings.ModifiedAirAcceleration(), AirPhysicsIntensity());
    const bool stopsDead = Character().IsGrounded() ? brakeTurnOnGround : brakeTurnInAir;
    LevelSpeed(stopsDead ? Vec3()
                         : speed.Normalized() * std::max(Level(speed).Length() - rate * Time::Delta(), 0.0f));
    // TurnSpeedDir has already run in this frame, so this reads whether the turn is complete; if
    // it is, UpdateSpeed takes over in the next frame.
    isBrakeTurning = speedTurningInfo.IsTurning();
}

void CharacterMotorForwardWalker::UpdateFacing()
{
    const Settings& settings = physicsSettings;
    const Vec3 facing = Character().Forward();
    const float angle = std::abs(DeltaAngle(Yaw(facing), Yaw(targetForward)));
    if (faceTurningInfo.Widens(angle))
        faceTurningInfo.turnSpeed =
            Lerp(settings.ModifiedSlowFaceTurnSpeed(), settings.ModifiedFastFaceTurnSpeed(),
                InverseLerp(settings.slowFaceTurnDeltaAngle, settings.fastFaceTurnDeltaAngle, angle));
    // The air scale applies as soon as the ground is left, without the delay and fade that the
    // way's turn has.
    Character().Forward(faceTurningInfo.Turn(
        facing, targetForward, Character().IsGrounded() ? 1 : settings.airTurnSpeedScale));
}

void CharacterMotorForwardWalker::SlowOnSlope()
{
    // The ground normal leans downhill, so its reversed level part points uphill. Only that part
    // of the speed shrinks; movement across or down the slope stays whole.
    const Vec3 uphill = -Level(Character().GroundHitNormal()).Normalized(),
               speed = Level(Character().Speed());
    if (Dot(uphill, speed) > 0)
        LevelSpeed(
            speed - Project(speed, uphill) * slowOnSlopeByAngle.Evaluate(Character().GroundSlopeAngle()));
}

void CharacterMotorForwardWalker::OnControllerHit(const ControllerHit& hit)
{
    // The level part of the normal, reversed, points into the obstacle. It is zero for a flat
    // floor or ceiling, and these are left out along with hits at or below the lower sphere's
    // center.
    const Vec3 inward = -Level(hit.normal).Normalized(), speed = Level(Character().Speed());
    if (!Enabled() || inward == Vec3::Zero || hit.point.y <= Character().BelowSphereCenter().y)
        return;
    // Between the sphere centers the speed along the normal goes and the rest slides on: with
    // inward (1, 0, 0), a speed of (3, 0, 4) becomes (0, 0, 4).
    if (hit.point.y <= Character().UpSphereCenter().y)
        LevelSpeed(speed - Project(speed, inward));
    else if (Dot(inward, speed) > 0 && hit.normal.y > -0.99f)
        LevelSpeed(speed - Project(speed, hit.normal));
}

void CharacterMotorForwardWalker::LevelSpeed(Vec3 value) const
{
    // Keeps the vertical speed, so walking doesn't disturb a jump or a fall.
    Character().Speed({value.x, Character().SpeedY(), value.z});
}

}
