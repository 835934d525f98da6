#include "framework/RunOrder.h"
#include "game/camera/GameCameraMovement.h"

namespace game {

/// Keeps the camera before the open side of the room, wherever the player turns it: it looks in there, never
/// through a wall or out of a thing.
class GameCameraBeforeRoom : public Component
{
public:
    static constexpr int runOrder = RunOrder::cameraFocus;

    Ref<GameCameraMovement> cameraMovement;
    // Where it may be in the world.
    ClampRangeFloat width{{-3.5f, 3.5f}}, height{{0.6f, 3.7f}};
    float front = -3.4f; ///< The room lies beyond.
    float nearest = 4;   ///< To what it looks at.
    float maxAngle = 50; ///< Farther aside the screen no longer shows where the man would go.
    Ref<Transform> target;
    Curve pitchByTargetHeight{{0.5f, 9}, {3.5f, -9}}; ///< Who is at the ceiling is looked up to.

    void OnStart() override
    {
        if (target)
            smoothHeight.Value(target->Position().y);
    }
    void OnFrame() override
    {
        if (!cameraMovement)
            return;
        if (target) {
            smoothHeight.FollowToTargetValue(target->Position().y, Time::UnscaledDelta());
            cameraMovement->pitchAxisSetting.defaultAngle =
                pitchByTargetHeight.Evaluate(smoothHeight.Value());
        }
        SetRanges(cameraMovement->yawAxisSetting, cameraMovement->pitchAxisSetting);
    }

private:
    using Axis = GameCameraMovement::RotationAxisSetting;

    void SetRanges(Axis& yaw, Axis& pitch)
    {
        const Vec3 focus = cameraMovement->FocusPosition();
        const float depth = (focus.z - front) / std::cos(pitch.TargetAngle() * Radians);
        cameraMovement->SetDistanceRangeMin(std::max(nearest, depth / std::cos(yaw.TargetAngle() * Radians)));
        const float distance = std::max(cameraMovement->TargetDistance(), cameraMovement->distanceRange.min);

        const float aside = std::min(maxAngle, std::acos(Clamp(depth / distance, 0, 1)) * Degrees);
        const auto range = [distance](float min, float max, float most) {
            const auto angle = [=](float way) { return std::asin(Clamp(way / distance, -1, 1)) * Degrees; };
            return ClampRangeFloat{{Clamp(angle(min), -most, 0), Clamp(angle(max), 0, most)}};
        };
        yaw.angleRange = range(focus.x - width.max, focus.x - width.min, aside);
        pitch.angleRange = range(height.min - focus.y, height.max - focus.y, maxAngle);
    }

    SmoothFloat smoothHeight{0.6f, 0, 0, 100, 0};

    DESCRIBE(GameCameraBeforeRoom, Component,
        (cameraMovement, width, height, front, nearest, maxAngle, target, pitchByTargetHeight))
};

}
