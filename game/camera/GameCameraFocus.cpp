/*
 * Moves two kinds of focus link each frame: one follows only what leaves a sphere, the other is
 * pulled back towards the room's boxes. Both pass the raw rotation on unchanged.
 */
#include "game/camera/GameCameraFocus.h"
#include "engine/rendering/DebugLines.h"
#include "framework/values/ScreenNumberSync.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/camera/CameraFocusBoundsStorage.h"

namespace game {

void GameCameraFocusSphereLazyZone::CenterToRawFocus()
{
    lastPosition = RawFocus()->Position();
    transform->Position(lastPosition);
}

void GameCameraFocusSphereLazyZone::OnFrame()
{
    const Vec3 way = RawFocus()->Position() - lastPosition;
    // With a radius of 1.5 and the raw focus 2 away, the link moves by 0.5 and so leaves it on the
    // sphere's edge; within the sphere it stays put.
    const float beyond = way.Length() - lazyZoneRadius * radiusScaler.Value();
    if (beyond > 0)
        lastPosition += way.Normalized() * beyond;
    transform->PositionAndRotation(lastPosition, RawFocus()->Rotation());
}

void GameCameraFocusLockInBounds::OnFrame()
{
    const Vec3 raw = RawFocus()->Position(), locked = LockedPosition(raw);
    if (logInfo && targetCameraRig)
        DebugLines::Line(targetCameraRig->CameraPosition(), locked, Color::Yellow);
    transform->PositionAndRotation(Lerp(raw, locked, strengthScaler.Value()), RawFocus()->Rotation());
}

Vec3 GameCameraFocusLockInBounds::LockedPosition(Vec3 raw) const
{
    const std::vector<Bounds>& boxes = CameraFocusBoundsStorage::AllBounds();
    // With no rig or no boxes the focus passes unchanged.
    if (!targetCameraRig || boxes.empty())
        return raw;
    const Quat toCamera = targetCameraRig->CameraRotation().Inverse();
    const Vec3 camera = targetCameraRig->CameraPosition();
    // All boxes as the camera sees them.
    std::optional<Bounds> seen;
    for (const Bounds& box : boxes)
        for (const Vec3 corner : BoundsUtility::GetCornerPoints(box))
            Unite(seen, {toCamera * (corner - camera), {}});

    // Half of what the rig shows at its focus distance.
    const float halfHeight =
        targetCameraRig->Distance() * std::tan(targetCameraRig->FieldOfView() / 2 * Radians);
    const float halfWidth = halfHeight * ScreenNumberSync::AspectRatio();
    const float left = std::max(viewportBorderX, viewportBorderLeftOffset);
    // Takes half the view off each side of the room. With both borders 0.1 and a half width of 4
    // that is 3.2, so a room reaching 5 to each side leaves the focus 1.8.
    seen->extents -= {halfWidth * (1 - left - viewportBorderX), halfHeight * (1 - 2 * viewportBorderY), 0};
    // A room smaller than the view leaves no play, and the focus is held at its middle.
    seen->extents = Max(seen->extents, Vec3::Zero);
    seen->center.x -= halfWidth * viewportBorderLeftOffset;
    // On the left all stays as it is.
    seen->extents.x += halfWidth * viewportBorderRightOffset;
    // Moving the middle as far as the extent grew keeps the left edge and shifts the right one by
    // twice that, the given share of the whole width.
    seen->center.x += halfWidth * viewportBorderRightOffset;

    const Vec3 focus = toCamera * (raw - camera);
    return seen->Contains(focus) ? raw : toCamera.Inverse() * seen->ClosestPoint(focus) + camera;
}

}
