#pragma once
#include "engine/maths/Curve.h"
#include "framework/motion/characters/EnhancedCharacterController.h"

namespace framework {

/// Toolbox: Walks a character where it is told to in each frame: way and face turn at limited rates, and a
/// sharp turn brakes first.
class CharacterMotorForwardWalker : public CharacterMotorModule, public ControllerListener
{
public:
    struct PhysicsSettingsModifier
    {
        float speedMultiplier = 1;
        float groundAccelerationMultiplier = 1, groundDecelerationMultiplier = 1;
        float airAccelerationMultiplier = 1, airDecelerationMultiplier = 1;
        float slowTurnSpeedMultiplier = 1, fastTurnSpeedMultiplier = 1;
        float slowFaceTurnSpeedMultiplier = 1, fastFaceTurnSpeedMultiplier = 1;

        DESCRIBE(PhysicsSettingsModifier, void,
            (speedMultiplier, groundAccelerationMultiplier, groundDecelerationMultiplier,
                airAccelerationMultiplier, airDecelerationMultiplier, slowTurnSpeedMultiplier,
                fastTurnSpeedMultiplier, slowFaceTurnSpeedMultiplier, fastFaceTurnSpeedMultiplier))
    };

    /// Turns go at the slow speed up to the slow angle, and at the fast one from the fast angle on; in
    /// degrees.
    struct PhysicsSettings
    {
        using Modifier = PhysicsSettingsModifier;

        float speed = 5;
        float groundAcceleration = 30, groundDeceleration = 100000;
        float airAcceleration = 10, airDeceleration = 10;
        float slowTurnSpeed = 800, slowTurnDeltaAngle = 22.5f;
        float fastTurnSpeed = 1800, fastTurnDeltaAngle = 45;
        float brakeTurnAngle = 120;
        float slowFaceTurnDeltaAngle = 5, slowFaceTurnSpeed = 600;
        float fastFaceTurnDeltaAngle = 45, fastFaceTurnSpeed = 1200;
        float airTurnSpeedScale = 0.8f;
        std::vector<Modifier> modifiers;

        float ModifiedSpeed() const { return speed * Product(&Modifier::speedMultiplier); }
        float ModifiedGroundAcceleration() const
        {
            return groundAcceleration * Product(&Modifier::groundAccelerationMultiplier);
        }
        float ModifiedGroundDeceleration() const
        {
            return groundDeceleration * Product(&Modifier::groundDecelerationMultiplier);
        }
        float ModifiedAirAcceleration() const
        {
            return airAcceleration * Product(&Modifier::airAccelerationMultiplier);
        }
        float ModifiedAirDeceleration() const
        {
            return airDeceleration * Product(&Modifier::airDecelerationMultiplier);
        }
        float ModifiedSlowTurnSpeed() const
        {
            return slowTurnSpeed * Product(&Modifier::slowTurnSpeedMultiplier);
        }
        float ModifiedFastTurnSpeed() const
        {
            return fastTurnSpeed * Product(&Modifier::fastTurnSpeedMultiplier);
        }
        float ModifiedSlowFaceTurnSpeed() const
        {
            return slowFaceTurnSpeed * Product(&Modifier::slowFaceTurnSpeedMultiplier);
        }
        float ModifiedFastFaceTurnSpeed() const
        {
            return fastFaceTurnSpeed * Product(&Modifier::fastFaceTurnSpeedMultiplier);
        }
        /// Its modifiers stay.
        void Lerp(const PhysicsSettings& a, const PhysicsSettings& b, float t);

        DESCRIBE(PhysicsSettings, void,
            (speed, groundAcceleration, groundDeceleration, airAcceleration, airDeceleration, slowTurnSpeed,
                slowTurnDeltaAngle, fastTurnSpeed, fastTurnDeltaAngle, brakeTurnAngle, slowFaceTurnDeltaAngle,
                slowFaceTurnSpeed, fastFaceTurnDeltaAngle, fastFaceTurnSpeed, airTurnSpeedScale, modifiers),
            (ModifiedSpeed, ModifiedGroundAcceleration, ModifiedGroundDeceleration, ModifiedAirAcceleration,
                ModifiedAirDeceleration, ModifiedSlowTurnSpeed, ModifiedFastTurnSpeed,
                ModifiedSlowFaceTurnSpeed, ModifiedFastFaceTurnSpeed))

    private:
        float Product(float Modifier::*multiplier) const;
    };

    PhysicsSettings physicsSettings;
    int fixedDirectionsCount = 0; ///< From 1 on it goes only in so many directions.
    // Whether a sharp turn stops it at once.
    bool brakeTurnOnGround = true;
    bool brakeTurnInAir = false;
    Curve slowOnSlopeByAngle{{5, 0}, {70, 1}}; ///< The share of its speed uphill that it loses.
    float slowOnSlopeAirLastingTime = 0.2f;
    float airTurnForwardStrength = 0; ///< In the air a weaker wish only turns it.
    // The values for the air count only after a moment.
    float airPhysicsDelay = 0.1f;
    float airPhysicsFadeTime = 0.1f;

    /// A turn keeps the speed that its widest angle gave it.
    class TurningInfo
    {
    public:
        float turnStartDeltaAngle = 10;
        float turnSpeed = 10;

        bool IsTurning() const { return isTurning; }
        void IsTurning(bool value);
        /// The seconds that it took; 0 while it goes on.
        float LastTurnTime() const { return turnEndTime - turnStartTime; }

        bool Widens(float angle);
        Vec3 Turn(Vec3 from, Vec3 to, float speedScale);

    private:
        bool isTurning = false;
        float turnStartTime = 0, turnEndTime = 0;
    };

    float ForwardStrength() const { return forwardStrength; }
    void ForwardStrength(float value) { forwardStrength = Clamp01(value); }
    /// Counts for one frame; then it is the way that it faces.
    Vec3 TargetForward() const { return targetForward; }
    void TargetForward(Vec3 value);
    Vec3 SpeedDir() const { return speedDir; }
    bool IsBrakeTurning() const { return isBrakeTurning; }
    void IsBrakeTurning(bool value) { isBrakeTurning = value; }
    float AirPhysicsIntensity() const;
    const TurningInfo& SpeedTurningInfo() const { return speedTurningInfo; }
    const TurningInfo& FaceTurningInfo() const { return faceTurningInfo; }

    void OnEnable() override;
    void OnControllerHit(const ControllerHit& hit) override;

private:
    void OnBeforeUpdate(EnhancedCharacterController*) override;
    void OnAfterApplyMove(EnhancedCharacterController*, Vec3) override
    {
        targetForward = transform->Forward();
    }
    void TurnSpeedDir();
    void UpdateSpeed();
    void Brake();
    void UpdateFacing();
    void SlowOnSlope();
    void LevelSpeed(Vec3 value) const;

    float forwardStrength = 0;
    Vec3 speedDir = Vec3::Forward, targetForward = Vec3::Forward;
    TurningInfo speedTurningInfo, faceTurningInfo;
    bool isBrakeTurning = false;

    DESCRIBE(CharacterMotorForwardWalker, CharacterMotorModule,
        (physicsSettings, fixedDirectionsCount, brakeTurnOnGround, brakeTurnInAir, slowOnSlopeByAngle,
            slowOnSlopeAirLastingTime, airTurnForwardStrength, airPhysicsDelay, airPhysicsFadeTime),
        ((void(float))ForwardStrength, (void(Vec3))TargetForward, (void(bool))IsBrakeTurning, SpeedDir,
            AirPhysicsIntensity))
};

}
