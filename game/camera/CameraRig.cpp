#include "game/camera/CameraRig.h"
#include "framework/values/ScreenNumberSync.h"

namespace game {

int CameraRig::CompareTo(const CameraRig* other) const
{
    if (!other)
        return 1;
    return (priority > other->priority) - (priority < other->priority);
}

Eye CameraRig::Sight() const
{
    return {CameraPosition(), CameraRotation(), FieldOfView(), ScreenNumberSync::AspectRatio()};
}

Vec3 CameraRig::CameraPosition() const
{
    // The focus lies in the plane at its distance, so far off the centre as it is wanted on the screen.
    const Vec2 aside = ViewportFocusPoint() - Vec2{0.5f, 0.5f};
    const float height = 2 * std::tan(FieldOfView() / 2 * Radians) * Distance();
    const float width = height * ScreenNumberSync::AspectRatio();
    return FocusPosition() - CameraRotation() * Vec3{aside.x * width, aside.y * height, Distance()};
}

}
