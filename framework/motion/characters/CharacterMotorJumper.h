#pragma once
#include "framework/motion/characters/EnhancedCharacterController.h"

namespace framework {

/// Toolbox: Jumps of variable height, with coyote time: a tap reaches the lower height, and holding on floats
/// up to exactly the greater one.
class CharacterMotorJumper : public CharacterMotorModule
{
public:
    static constexpr int runOrder = -1; ///< Before its character moves.

    float minJumpHeight = 1.2f;
    float maxJumpHeight = 2.4f;
    float floatForceDelay = 0.1f;
    float slopeLimitForJump = 60;
    // For so many seconds it can still jump.
    float exceedSlopeLimitJumpableDelay = 0.3f;
    float leaveGroundJumpableDelay = 0.15f;
    bool maxJumpAid = false; ///< A jump that was held long enough goes all the way.
    float enableMaxJumpAidHoldingTime = 0.3f;

    Event<CharacterMotorJumper*> JumpStarted, JumpFloatingEnded, JumpEnded;

    void Jump();
    bool CanJump() const { return WhyNot().empty(); }
    bool CanJump(std::string& cannotJumpReason) const { return (cannotJumpReason = WhyNot()).empty(); }
    bool IsJumping() const { return isJumping; }
    void IsJumping(bool value);
    /// Write false when the button is let go.
    bool IsHoldingJump() const { return isHoldingJump; }
    void IsHoldingJump(bool value);
    bool IsJumpFloating() const { return isJumpFloating; }
    void IsJumpFloating(bool value);
    float JumpTimeElasped() const { return jumpTimeElasped; }

    float JumpStartSpeedForMinHeight() const { return std::sqrt(-2 * Gravity() * minJumpHeight); }
    float TimeToReachMinHeight() const { return std::sqrt(-2 * minJumpHeight / Gravity()); }
    float JumpFloatAcceleration() const;
    float TimeToReachMaxJumpHeight() const;

    /// It jumps from all ground on which its capsule can stand.
    void OnAuthored() override
    {
        if (const Ref<CapsuleController> capsule = Get<CapsuleController>())
            slopeLimitForJump = capsule->SlopeLimit();
    }
    void OnFrame() override;
    void OnAfterFrame() override;

private:
    float Gravity() const { return Character().gravity; }
    float SpeedWhenFloatingBegins() const
    {
        return JumpStartSpeedForMinHeight() + Gravity() * floatForceDelay;
    }
    std::string WhyNot() const;
    void Float();

    bool isJumping = false, isHoldingJump = false, isJumpFloating = false;
    bool hasUpdated = false;
    float jumpTimeElasped = 0;
    float jumpFloatingTime = 0;
    float lastWithinSlopeLimitTime = -Unlimited;

    DESCRIBE(CharacterMotorJumper, CharacterMotorModule,
        (minJumpHeight, maxJumpHeight, floatForceDelay, slopeLimitForJump, exceedSlopeLimitJumpableDelay,
            leaveGroundJumpableDelay, maxJumpAid, enableMaxJumpAidHoldingTime),
        (Jump, (void(bool))IsJumping, (void(bool))IsHoldingJump, (void(bool))IsJumpFloating,
            (bool() const)CanJump, JumpTimeElasped, JumpStartSpeedForMinHeight, TimeToReachMinHeight,
            JumpFloatAcceleration, TimeToReachMaxJumpHeight))
};

}
