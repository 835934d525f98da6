#pragma once
#include "framework/RunOrder.h"
#include "framework/values/NumberStack.h"
#include "game/camera/CameraRig.h"

namespace game {

/// One link on the way from what the camera follows to what it looks at: it takes over the place of the link
/// before and changes it. Links work in the order in which they stand in the scene.
class GameCameraFocusLink : public Component
{
public:
    static constexpr int runOrder = RunOrder::cameraFocus;

    Ref<Transform> rawFocus; ///< The link before.

    Transform* RawFocus() const { return rawFocus ? rawFocus.Get() : transform; }
    void RawFocus(Transform* value) { rawFocus = value; }

private:
    DESCRIBE(GameCameraFocusLink, Component, (rawFocus), ((void(Transform*))RawFocus))
};

/// Lets the floppy man wobble a little without taking the camera along.
class GameCameraFocusSphereLazyZone : public GameCameraFocusLink
{
public:
    float lazyZoneRadius = 1.5f;
    NumberScaler radiusScaler;

    float LazyZoneRadius() const { return lazyZoneRadius; }
    void LazyZoneRadius(float value) { lazyZoneRadius = std::max(value, 0.0f); }
    void CenterToRawFocus();

    void OnEnable() override { CenterToRawFocus(); }
    void OnFrame() override;

private:
    Vec3 lastPosition;

    DESCRIBE(GameCameraFocusSphereLazyZone, GameCameraFocusLink, (lazyZoneRadius, radiusScaler),
        ((void(float))LazyZoneRadius, CenterToRawFocus))
};

/// Pulls the focus back so that a rig sees no more than the boxes of the room, but for a border.
class GameCameraFocusLockInBounds : public GameCameraFocusLink
{
public:
    Ref<CameraRig> targetCameraRig;
    // Shares of the screen, up to a half.
    float viewportBorderX = 0.1f;
    float viewportBorderLeftOffset = 0;  ///< What a panel hides on the left.
    float viewportBorderRightOffset = 0; ///< So much farther it goes to the right.
    float viewportBorderY = 0.1f;
    NumberScaler strengthScaler;
    bool logInfo = false;

    float ViewportBorderX() const { return viewportBorderX; }
    void ViewportBorderX(float value) { viewportBorderX = Clamp(value, 0, 0.5f); }
    float ViewportBorderLeftOffset() const { return viewportBorderLeftOffset; }
    void ViewportBorderLeftOffset(float value) { viewportBorderLeftOffset = Clamp(value, 0, 0.5f); }
    float ViewportBorderRightOffset() const { return viewportBorderRightOffset; }
    void ViewportBorderRightOffset(float value) { viewportBorderRightOffset = Clamp(value, 0, 0.5f); }
    float ViewportBorderY() const { return viewportBorderY; }
    void ViewportBorderY(float value) { viewportBorderY = Clamp(value, 0, 0.5f); }
    void SetViewportBorders(float value) { viewportBorderX = viewportBorderY = Clamp(value, 0, 0.5f); }

    void OnFrame() override;

private:
    Vec3 LockedPosition(Vec3 raw) const;

    DESCRIBE(GameCameraFocusLockInBounds, GameCameraFocusLink,
        (targetCameraRig, viewportBorderX, viewportBorderLeftOffset, viewportBorderRightOffset,
            viewportBorderY, strengthScaler, logInfo),
        ((void(float))ViewportBorderX, (void(float))ViewportBorderLeftOffset,
            (void(float))ViewportBorderRightOffset, (void(float))ViewportBorderY, SetViewportBorders))
};

}
