/*
 * Holds what the player adds to the camera: two angle offsets lent to the movement's axes, and a
 * zoom that shifts its target distance. The input component reads the controls each frame and
 * writes to the movement. The range limit beside it asks that component for its zoom and its
 * movement, and acts only when no zoom comes in. Both run at the same stage as the focus links.
 */
#pragma once
#include "framework/RunOrder.h"
#include "framework/values/StoredNumbers.h"
#include "game/camera/GameCameraMovement.h"

namespace game {

/// Lets the player turn the camera about the man and bring it nearer, whatever he plays with.
class GameCameraInput : public Component
{
public:
    static constexpr int runOrder = RunOrder::cameraFocus;

    float zoomSpeed = 3; ///< Metres per second.
    // Degrees per second for an input of 1.
    float rotateSpeed = 30;
    bool limitRotateToSingleAxis = false; ///< Turns about the stronger axis only.
    Ref<BoolBehaviour> invertRotateAxisX, invertRotateAxisY;
    Ref<GameCameraMovement> cameraMovement;
    // Lets the player turn and zoom at the usual pace while the game runs slowly or stands still.
    bool ignoreTimeScale = true;

    bool HasInput() const { return hasInput; }
    void HasInput(bool value) { hasInput = value; }
    // Without zoom ZoomInput gives 0, which the range limit takes for idleness, so it leads the
    // camera back.
    bool ZoomEnabled() const { return zoomEnabled; }
    void ZoomEnabled(bool value) { zoomEnabled = value; }
    /// Positive brings the camera nearer.
    float ZoomInput() const;
    int PlayerId() const { return 0; }
    bool LimitRotateToSingleAxis() const { return limitRotateToSingleAxis; }
    void LimitRotateToSingleAxis(bool value) { limitRotateToSingleAxis = value; }
    // Without a behaviour to ask, the axis isn't inverted.
    bool InvertRotateAxisX() const { return BoolBehaviour::Get(invertRotateAxisX, false); }
    bool InvertRotateAxisY() const { return BoolBehaviour::Get(invertRotateAxisY, false); }
    GameCameraMovement* CameraMovement() const { return cameraMovement; }
    float DeltaTime() const { return ignoreTimeScale ? Time::UnscaledDelta() : Time::Delta(); }
    Vec2 GetAxisCompatibleWithMouse(int playerId) const;

    void OnStart() override;
    void OnFrame() override;
    // No further frame would clear it. The offsets stay, so the view keeps its angle until the
    // component is destroyed.
    void OnDisable() override { hasInput = false; }
    void OnDestroy() override;

private:
    void Rotate(Vec2 input);

    // Shared with the axis's stack from OnStart on: a change to its value turns the camera without
    // adding it again.
    NumberStack::Number yawOffset = NumberStack::MakeNumber("Cam Offset", 0);
    NumberStack::Number pitchOffset = NumberStack::MakeNumber("Cam Offset", 0);
    bool hasInput = false;
    bool zoomEnabled = true;

    DESCRIBE(GameCameraInput, Component,
        (zoomSpeed, rotateSpeed, limitRotateToSingleAxis, invertRotateAxisX, invertRotateAxisY,
            cameraMovement, ignoreTimeScale),
        ((void(bool))HasInput, (void(bool))ZoomEnabled, (void(bool))LimitRotateToSingleAxis, ZoomInput,
            PlayerId, DeltaTime))
};

/// Lets the player zoom past a soft limit, and leads the camera back when he has seen enough.
class GameCameraInputZoomRangeLimit : public Component
{
public:
    static constexpr int runOrder = RunOrder::cameraFocus;

    // The values are signs: multiplied by the way to the limit, they give more than 0 just where
    // the camera has to be led back.
    enum class LimitDirection
    {
        NoFurther = -1,
        NoNearer = 1
    };
    Ref<GameCameraInput> gameCameraInput;
    LimitDirection limitDirection = LimitDirection::NoFurther;
    float defaultLimitDistance = 12;
    NumberOffsetter limitDistanceOffsetter;
    float resetDelay = 0.3f;
    float resetSpeed = 1;
    float resetSpeedFadeInTime = 2;

    // The offsetter moves the limit without touching the default: 12 and an offset of 3 give 15.
    float LimitDistance() const { return defaultLimitDistance + limitDistanceOffsetter.Value(); }
    void SetDefaultLimitDistance(float value) { defaultLimitDistance = std::max(value, 0.0f); }

    // Counts as a zoom, so that the camera isn't led back before the delay has passed.
    void OnEnable() override { lastZoomInputTime = Time::RealTime(); }
    void OnFrame() override;

private:
    // In real time, as OnFrame compares it with the same clock.
    float lastZoomInputTime = 0;

    DESCRIBE(GameCameraInputZoomRangeLimit, Component,
        (gameCameraInput, limitDirection, defaultLimitDistance, limitDistanceOffsetter, resetDelay,
            resetSpeed, resetSpeedFadeInTime),
        (SetDefaultLimitDistance, LimitDistance))
};
DESCRIBE_ENUM(GameCameraInputZoomRangeLimit::LimitDirection, NoFurther, NoNearer)

}
