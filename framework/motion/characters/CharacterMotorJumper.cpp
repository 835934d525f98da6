/*
 * Drives a jump by setting the vertical speed at its start and then weakening gravity while it
 * floats. Jump sets the start speed for the lower height, and OnFrame calls Float until the button
 * is let go, the head hits something or the time to the top has passed. OnAfterFrame notes when
 * the ground was last flat enough, which WhyNot reads for its grace time.
 */
#include "framework/motion/characters/CharacterMotorJumper.h"

namespace framework {

void CharacterMotorJumper::Jump()
{
    if (!CanJump())
        return;
    // Once OnFrame has run, Float can't serve this jump until the next frame, so one frame of
    // float acceleration is added in advance.
    const float missed = hasUpdated && floatForceDelay > 0 ? JumpFloatAcceleration() * Time::Delta() : 0;
    // A fall during the grace time is discarded, as it would eat into the height; upward speed is
    // kept and added.
    Character().SpeedY(std::max(Character().SpeedY(), 0.0f) + JumpStartSpeedForMinHeight() + missed);
    // The state is complete before IsJumping raises its event, so listeners see the new jump.
    isHoldingJump = isJumpFloating = true;
    jumpTimeElasped = jumpFloatingTime = 0;
    IsJumping(true);
}

std::string CharacterMotorJumper::WhyNot() const
{
    if (minJumpHeight <= 0 || maxJumpHeight <= 0)
        return "MinMax Jump Height = 0";
    // Must come before the grace test, which would otherwise allow a second jump just after
    // takeoff.
    if (isJumping)
        return "Is Jumping";
    if (!Character().IsGrounded()) {
        const float inTheAir = Time::Now() - Character().LastLeaveGroundTime();
        return inTheAir < leaveGroundJumpableDelay
            ? ""
            : Strings::Format("In the Air. LeaveGroundTime Elapsed: {0:0.000}", inTheAir);
    }
    const float slope = Character().GroundSlopeAngle(), tooSteep = Time::Now() - lastWithinSlopeLimitTime;
    return slope <= slopeLimitForJump || tooSteep < exceedSlopeLimitJumpableDelay
        ? ""
        : Strings::Format("Slope Angle: {0:0.0}. WinthinSlope Time Elapsed: {1:0.000}", slope, tooSteep);
}

void CharacterMotorJumper::IsJumping(bool value)
{
    if (std::exchange(isJumping, value) != value)
        (value ? JumpStarted : JumpEnded).Raise(this);
}

void CharacterMotorJumper::IsHoldingJump(bool value)
{
    if (std::exchange(isHoldingJump, value) && !value)
        IsJumpFloating(false);
}

void CharacterMotorJumper::IsJumpFloating(bool value)
{
    // Only the change from true to false records the time and raises the event; writing true just
    // sets the flag.
    if (!std::exchange(isJumpFloating, value) || value)
        return;
    jumpFloatingTime = jumpTimeElasped;
    JumpFloatingEnded.Raise(this);
}

float CharacterMotorJumper::JumpFloatAcceleration() const
{
    const float speed = SpeedWhenFloatingBegins();
    const float height = (JumpStartSpeedForMinHeight() + speed) / 2 * floatForceDelay;
    // After the delay, the remaining speed must reach zero exactly at maxJumpHeight. With a
    // gravity of -10 and the defaults, 3.9 is left at a height of 0.44, so the net pull must be
    // 3.88 over the last 1.96, and the lift is 6.12.
    return -Gravity() - speed * speed / (2 * (maxJumpHeight - height));
}

float CharacterMotorJumper::TimeToReachMaxJumpHeight() const
{
    // The sum is the net pull and negative, so the subtraction adds time: 0.1 + 3.9 / 3.88 is
    // about 1.1 s.
    return floatForceDelay - SpeedWhenFloatingBegins() / (Gravity() + JumpFloatAcceleration());
}

void CharacterMotorJumper::OnFrame()
{
    // The ground may still be reported just after takeoff, so a rising character isn't taken for
    // landed.
    if (Character().SpeedY() <= 0 && Character().IsGrounded())
        IsJumping(false);
    if (isJumping && (Character().Controller()->LastTouches() & CapsuleController::Above))
        IsJumpFloating(false);
    const bool isAided = maxJumpAid && jumpFloatingTime >= enableMaxJumpAidHoldingTime &&
        jumpTimeElasped <= TimeToReachMaxJumpHeight();
    if (isJumping && (isJumpFloating || isAided))
        Float();
    hasUpdated = true;
}

void CharacterMotorJumper::Float()
{
    const float seconds = Time::Delta();
    // Gravity acts alone during the delay, as JumpFloatAcceleration assumes.
    const float lift = jumpTimeElasped >= floatForceDelay ? JumpFloatAcceleration() : 0;
    Character().SpeedY(Character().SpeedY() + lift * seconds);
    // The character's semi-implicit Euler step goes farther than the parabola by this much.
    Character().Move(Vec3::Down * ((Gravity() + lift) * seconds * seconds / 2));
    jumpTimeElasped += seconds;
    if (jumpTimeElasped > TimeToReachMaxJumpHeight())
        IsJumpFloating(false);
}

void CharacterMotorJumper::OnAfterFrame()
{
    hasUpdated = false;
    if (Character().IsGrounded() && Character().GroundSlopeAngle() <= slopeLimitForJump)
        lastWithinSlopeLimitTime = Time::Now();
}

}
