#pragma once
#include "framework/saves/SavableAssets.h"
#include "framework/values/NumberStack.h"
#include "framework/values/Ranges.h"
#include "framework/values/SmoothValues.h"
#include "framework/wiring/Singletons.h"
#include "game/camera/CameraRig.h"

namespace game {

class GameCameraBoundsController;

/// The game's usual view: it follows the end of the focus links, and circles it by a yaw and a pitch axis.
/// Its object stands at the focus; below it the yaw axis turns, below that the pitch axis, and there the
/// camera's place lies on the Z axis.
class GameCameraMovement : public CameraRig
{
public:
    /// One axis to turn about. Whoever turns it adds an offset of its own.
    class RotationAxisSetting
    {
    public:
        Ref<Transform> axisTransform;
        Vec3 eulerAngleAxis = Vec3::Up;
        float defaultAngle = 0;
        bool hasAngleRange = true;
        ClampRangeFloat angleRange{{-180, 180}};
        SmoothFloat smoothAngle{0.5f, 0, 0, 1000, 0, SmoothFloat::ValueType::AngleInDegrees};
        NumberOffsetter angleOffseter;
        ClampRangeInt turnsRange{{-1, 1}};
        Curve deltaAngleByTurns{{-2, -90}, {-1, -45}, {0, 0}, {1, 45}, {2, 90}};

        /// From -180 to 180.
        float TargetAngleUnclamped() const;
        float TargetAngle() const;
        /// What the range cuts off.
        float ClampedAngleOffset() const { return TargetAngleUnclamped() - TargetAngle(); }
        bool InMotion() const { return std::abs(smoothAngle.Value() - TargetAngle()) > 1; }
        void InstantFollow() { smoothAngle.Value(TargetAngle()); }

        int Turns() const { return turns; }
        void Turns(int value);
        /// Takes back what all sources have added, so that it turns back.
        void Reset();
        void Update(float deltaTime);

        DESCRIBE(RotationAxisSetting, void,
            (axisTransform, eulerAngleAxis, defaultAngle, hasAngleRange, angleRange, smoothAngle,
                angleOffseter, turnsRange, deltaAngleByTurns),
            (TargetAngleUnclamped, TargetAngle, ClampedAngleOffset, InMotion, (int() const)Turns))

    private:
        int turns = 0;
        NumberStack::Number angleOffsetByTurns;
    };

    bool ignoreTimeScale = true;
    Ref<Transform> followTarget;
    Ref<GameCameraBoundsController> followTargetBoundsController;
    SmoothVector3 smoothFollowPosition{0.3f, 0, Vec3::Zero, 100, 0};
    RotationAxisSetting yawAxisSetting, pitchAxisSetting;
    Ref<Transform> distanceTransform; ///< The camera's place.
    SmoothFloat smoothDistance{0.2f, 1, 15, 30, 0};
    NumberOffsetter defaultDistanceOffsetter;
    NumberScaler distanceScaler;
    ClampRangeFloat distanceRange{{10, 20}};
    float fieldOfView = 25;
    Ref<SavableIntAsset> fieldOfViewPercentage;
    float targetDistance = 15;

    /// The scene's.
    static GameCameraMovement* Instance();

    Transform* FollowTarget() const { return followTarget; }
    void FollowTarget(Transform* value) { followTarget = value; }
    Vec3 FollowPosition() const
    {
        return followTarget ? followTarget->Position() : smoothFollowPosition.Value();
    }
    bool InMotion() const;

    float TargetDistance() const { return targetDistance; }
    void TargetDistance(float value) { targetDistance = distanceRange.Clamp(value); }
    float ScaledTargetDistance() const { return targetDistance * distanceScaler.Value(); }
    float DefaultDistance() const { return smoothDistance.defaultValue + defaultDistanceOffsetter.Value(); }
    /// From the near end of its range, 0, to the far one, 1.
    float DistanceProgress() const { return distanceRange.InverseLerp(smoothDistance.Value()); }
    float PositionFollowSmoothTime() const { return smoothFollowPosition.followSmoothTime; }
    void PositionFollowSmoothTime(float value)
    {
        smoothFollowPosition.followSmoothTime = std::max(value, 0.0f);
    }
    float PositionFollowMaxSpeed() const { return smoothFollowPosition.maxSpeed; }
    void PositionFollowMaxSpeed(float value) { smoothFollowPosition.maxSpeed = std::max(value, 0.1f); }

    float Yaw() const override;
    float Pitch() const override;
    float Distance() const override;
    Vec3 FocusPosition() const override { return transform->Position(); }
    float FieldOfView() const override
    {
        return fieldOfView * static_cast<float>(SavableIntAsset::Get(fieldOfViewPercentage, 100)) / 100;
    }
    Vec2 ViewportFocusPoint() const override { return {0.5f, 0.5f}; }

    void YawTurn(bool right) { yawAxisSetting.Turns(yawAxisSetting.Turns() + (right ? 1 : -1)); }
    void PitchTurn(bool up) { pitchAxisSetting.Turns(pitchAxisSetting.Turns() + (up ? 1 : -1)); }
    void ResetRotation();
    void ResetRotationInstantly();
    void ResetDistance() { TargetDistance(DefaultDistance()); }
    void ResetDistanceInstantly() { SetDistanceInstantly(DefaultDistance()); }
    void SetDistanceInstantly(float distance);
    void ResetDistanceWithSpeed(float speed);
    void SetDefaultDistanceWithoutOffset(float value) { smoothDistance.defaultValue = value; }
    void SetDistanceRangeMax(float value) { distanceRange.max = value; }
    void SetDistanceRangeMin(float value) { distanceRange.min = value; }
    /// Jumps where it would come to rest, once all that changes in this frame has changed.
    void InstantFollow();
    /// Stands where the focus comes to rest if the view stays as it is turned now.
    void SettleFocus();

    void OnCreate() override;
    void OnFrame() override;

private:
    Routine DoResetDistanceWithSpeed(float speed);
    Routine DoInstantFollow();

    DESCRIBE(GameCameraMovement, CameraRig,
        (ignoreTimeScale, followTarget, followTargetBoundsController, smoothFollowPosition, yawAxisSetting,
            pitchAxisSetting, distanceTransform, smoothDistance, defaultDistanceOffsetter, distanceScaler,
            distanceRange, fieldOfView, fieldOfViewPercentage, targetDistance),
        ((void(Transform*))FollowTarget, (void(float))TargetDistance, (void(float))PositionFollowSmoothTime,
            (void(float))PositionFollowMaxSpeed, YawTurn, PitchTurn, ResetRotation, ResetRotationInstantly,
            ResetDistance, ResetDistanceInstantly, SetDistanceInstantly, ResetDistanceWithSpeed,
            SetDefaultDistanceWithoutOffset, SetDistanceRangeMax, SetDistanceRangeMin, InstantFollow,
            FollowPosition, InMotion, ScaledTargetDistance, DefaultDistance, DistanceProgress))
};

}
