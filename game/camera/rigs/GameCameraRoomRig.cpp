#include "game/camera/CameraFocusBoundsStorage.h"
#include "game/camera/GameCameraMovement.h"

namespace game {

/// The player's view, turned back as far as it takes to look in at the open side of the room and never
/// through floor, ceiling or a side wall. Where zooming would take it in among the furniture it stays before
/// the open side and narrows its angle, so that the man is as large as he would be. It changes nothing of the
/// rig that it shows, and leaves the view alone where there is no focus box or the player may circle freely.
class GameCameraRoomRig : public CameraRig
{
public:
    static constexpr int runOrder = RunOrder::cameraRigs + 1;

    Ref<GameCameraMovement> cameraMovement;
    float wallMargin = 0.5f;            ///< The camera never comes nearer.
    float sideMargin = 1.5f;            ///< Nor to a side wall, or one would see that by its edge.
    float softZone = 0.5f;              ///< So far before that it begins to give way.
    float maxDistanceToStayOutside = 8; ///< Deeper rooms are entered.
    Ref<Transform> target;
    /// Degrees that are added, from the floor, 0, to the ceiling, 1: who is up there is looked up to.
    Curve pitchByTargetHeight{{0.15f, 0}, {0.9f, -14}};

    float Yaw() const override
    {
        return cameraMovement ? LerpAngle(cameraMovement->Yaw(), RoomYaw(), Strength()) : 0;
    }
    float Pitch() const override
    {
        return cameraMovement ? LerpAngle(cameraMovement->Pitch(), RoomPitch(), Strength()) : 0;
    }
    float Distance() const override
    {
        return cameraMovement ? Lerp(cameraMovement->Distance(), RoomDistance(), Strength()) : 0;
    }
    Vec3 FocusPosition() const override { return cameraMovement ? cameraMovement->FocusPosition() : Vec3(); }
    float FieldOfView() const override
    {
        if (!cameraMovement)
            return 25;
        const float halfHeight =
            std::tan(cameraMovement->FieldOfView() / 2 * Radians) * cameraMovement->Distance();
        return 2 * std::atan2(halfHeight, Distance()) * Degrees;
    }
    Vec2 ViewportFocusPoint() const override { return {0.5f, 0.5f}; }

    void OnFrame() override
    {
        if (!cameraMovement)
            return;
        const std::optional<Bounds> whole = CameraFocusBoundsStorage::WholeBounds();
        const bool isInRoom = whole && cameraMovement->yawAxisSetting.hasAngleRange;
        if (isInRoom)
            room = *whole;
        const float height = target ? InverseLerp(room.Min().y, room.Max().y, target->Position().y) : 0;
        if (std::exchange(isFirstFrame, false)) {
            strength.Value(isInRoom);
            addedPitch.Value(pitchByTargetHeight.Evaluate(height));
        }
        strength.FollowToTargetValue(isInRoom, Time::UnscaledDelta());
        addedPitch.FollowToTargetValue(pitchByTargetHeight.Evaluate(height), Time::UnscaledDelta());
    }

private:
    float Strength() const { return strength.Value(); }
    float RoomDistance() const
    {
        // By the angles that are asked for: those that the walls leave are smaller, and take it out farther.
        const float slant =
            std::cos(cameraMovement->Yaw() * Radians) * std::cos(cameraMovement->Pitch() * Radians);
        const float outside = (FocusPosition().z - room.Min().z + wallMargin) / std::max(slant, 0.1f);
        const float least = std::min(outside, maxDistanceToStayOutside), asked = cameraMovement->Distance();
        // Where one takes over from the other a bare maximum would be a jerk.
        const float knee = std::max(3 * softZone - std::abs(asked - least), 0.0f);
        return std::max(asked, least) + (softZone > 0 ? knee * knee / (12 * softZone) : 0);
    }
    float RoomPitch() const
    {
        return Limited(cameraMovement->Pitch() + addedPitch.Value(), 1, Distance(), wallMargin);
    }
    float RoomYaw() const
    {
        return -Limited(-cameraMovement->Yaw(), 0, Distance() * std::cos(RoomPitch() * Radians), sideMargin);
    }

    /// The angle, or a smaller one, that takes the camera along an axis of the room on an arm of some length.
    float Limited(float angle, int axis, float arm, float margin) const
    {
        if (arm <= 0)
            return angle;
        const float focus = FocusPosition()[axis];
        const float fromCentre = focus + arm * std::sin(angle * Radians) - room.center[axis];
        const float free = std::max(room.extents[axis] - margin - softZone, 0.0f);
        const float beyond = std::abs(fromCentre) - free;
        if (beyond <= 0)
            return angle;
        // A soft knee, as a hard limit would stop the camera with a jerk.
        const float kept = free + (softZone > 0 ? softZone * std::tanh(beyond / softZone) : 0);
        return std::asin(Clamp((room.center[axis] + Sign(fromCentre) * kept - focus) / arm, -1, 1)) * Degrees;
    }

    Bounds room;
    SmoothFloat strength{0.3f, 0, 0, 100, 0.001f};
    SmoothFloat addedPitch{0.8f, 0, 0, 100, 0};
    bool isFirstFrame = true;

    DESCRIBE(GameCameraRoomRig, CameraRig,
        (cameraMovement, wallMargin, sideMargin, softZone, maxDistanceToStayOutside, target,
            pitchByTargetHeight))
};

}
