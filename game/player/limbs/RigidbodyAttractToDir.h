#pragma once
#include "framework/values/Ranges.h"
#include "framework/values/StoredNumbers.h"
#include "game/locomotion/ground/GroundDetector.h"
#include "game/player/limbs/RigidbodyAttractor.h"

namespace game {

/// Steers a limb: it moves the attractor beside it ahead of the limb, along the ground as the camera sees it,
/// and holds it in place when the steering ends.
class RigidbodyAttractToDir : public Component
{
public:
    using Requires = Classes<RigidbodyAttractor>;

    /// Turns a direction on the screen into one along the ground, or off it.
    struct ScreenDirGroundMapper
    {
        bool canLeaveGroundPlane = true;
        float leaveGroundDirDeltaAngle = 45; ///< How far the ground may turn the direction before it is left.
        bool logInfo = false;

        Vec3 GetWorldDir(Vec2 screenDirInput, Vec3 origin, Vec3 groundUp) const;

        DESCRIBE(ScreenDirGroundMapper, void, (canLeaveGroundPlane, leaveGroundDirDeltaAngle, logInfo))
    };
    /// Remembers where the limb is held while nothing steers it.
    class IdleAttractorPositionManager
    {
    public:
        bool logInfo = false;

        Vec3 IdleAttractorPosition() const { return position; }
        void Override(Vec3 value);
        void UpdateBy(const RigidbodyAttractToDir& toDir);

        DESCRIBE(IdleAttractorPositionManager, void, (logInfo), (IdleAttractorPosition))

    private:
        void Set(Vec3 value, std::string_view report);

        Vec3 position;
    };
    enum class KeepHeightOnGroundCondition
    {
        HasDirInput = 0,
        HasDirInputOrAttractStrength = 1
    };

    ClampRangeFloat radiusRange{0.1f, 0.5f}; ///< How far ahead of the limb the attractor may be.
    Curve radiusIncreaseSpeedByRadius{{0, 0.1f}, {0.5f, 0}};
    float dirChangeSpeed = 9999; ///< Degrees per second.
    ScreenDirGroundMapper screenDirGroundMapper;
    Ref<GroundDetector> groundDetector;
    bool disableGroundDetectorIfNoDirInput = true;
    ClampRangeFloat heightOnGroundRange{0.1f, 0.3f};
    NumberOffsetter heightOnGroundOffseter;
    KeepHeightOnGroundCondition keepHeightOnGroundCondition =
        KeepHeightOnGroundCondition::HasDirInputOrAttractStrength;
    IdleAttractorPositionManager idlePosManager;
    Ref<Transform> maxDistanceTarget; ///< The attractor's leash.
    float maxDistanceToTarget = 999;
    Ref<FloatBehaviour> syncScreenDirInputStrength;
    bool logInfo = false;

    RigidbodyAttractor* Attractor() const { return attractor; }
    // Directions count by their lengths.
    Vec2 ScreenDirInput() const { return screenDirInput; }
    void ScreenDirInput(Vec2 value) { screenDirInput = value; }
    float ScreenDirInputStrength() const { return screenDirInput.Length(); }
    Vec3 WorldDirInput() const { return worldDirInput; }
    void WorldDirInput(Vec3 value) { worldDirInput = value; }
    float WorldDirInputStrength() const { return worldDirInput.Length(); }
    float TotalDirInputStrength() const { return ScreenDirInputStrength() + WorldDirInputStrength(); }
    /// How hard the limb is pulled; 0 leaves it free.
    float AttractStrength() const { return attractStrength; }
    void AttractStrength(float value) { attractStrength = std::max(value, 0.0f); }
    bool KeepHeightOnGround() const;
    void OverrideIdleAttractorPosition(Vec3 position) { idlePosManager.Override(position); }
    /// What the player means by the way he steers: the limb goes there, rather than past it.
    void SteerAt(std::optional<Vec3> place) { steeredAt = place; }
    /// The limb itself goes there in this frame, however near the ground that is.
    void BringTo(Vec3 place) { broughtTo = place; }
    /// The limb goes so much farther in this frame than it is steered, however near the ground that is.
    void ReachOn(Vec3 way) { wayOn = way; }
    /// The player steers it, or it was brought somewhere in the last frame.
    bool IsLed() const { return isBrought || TotalDirInputStrength() > 0; }
    /// What it holds is too heavy to be lifted any higher than this; none: no limit.
    void HighestPlace(std::optional<float> height) { highestPlace = height; }

    void OnCreate() override { attractor = Get<RigidbodyAttractor>(); }
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnDrawGuides(bool isPicked) override;

private:
    void SwitchGroundDetector();
    void UpdateGroundUp();
    Vec3 GetTarget() const;
    Vec3 KeepOnGround(Vec3 position) const;
    Vec3 KeepOnLeash(Vec3 position) const;

    Ref<RigidbodyAttractor> attractor;
    Vec2 screenDirInput;
    Vec3 worldDirInput;
    std::optional<Vec3> steeredAt, broughtTo, wayOn;
    bool isBrought = false;
    std::optional<float> highestPlace;
    float attractStrength = 0;
    float lastGroundStrength = 0;
    Vec3 smoothGroundUp = Vec3::Up;
    NumberStack::Number attractorStrengthScaleByInput = NumberStack::MakeNumber("RigidbodyAttractToDir", 0);

    DESCRIBE(RigidbodyAttractToDir, Component,
        (radiusRange, radiusIncreaseSpeedByRadius, dirChangeSpeed, screenDirGroundMapper, groundDetector,
            disableGroundDetectorIfNoDirInput, heightOnGroundRange, heightOnGroundOffseter,
            keepHeightOnGroundCondition, idlePosManager, maxDistanceTarget, maxDistanceToTarget,
            syncScreenDirInputStrength, logInfo),
        ((void(Vec2))ScreenDirInput, (void(Vec3))WorldDirInput, (void(float))AttractStrength,
            OverrideIdleAttractorPosition, Attractor, ScreenDirInputStrength, WorldDirInputStrength,
            TotalDirInputStrength, KeepHeightOnGround))
};
DESCRIBE_ENUM(RigidbodyAttractToDir::KeepHeightOnGroundCondition, HasDirInput, HasDirInputOrAttractStrength)

}
