/*
 * Projects the corners of the target's collider bounds to the screen, turns them into the parent's
 * local space, and gives the rectangle the size and centre of the box around them. Nothing changes
 * while the parent rectangle, camera or target is missing. A new target drops the cached collider
 * information and updates at once.
 */
#include "game/common/ui/RectMatchWorldBounds.h"
#include "engine/ui/canvas/Canvas.h"
#include "framework/wiring/maths/BoundsUtility.h"

namespace game {

void RectMatchWorldBounds::Target(Transform* value)
{
    if (value == target)
        return;
    target = value;
    physicsInfo.reset();
    UpdateRectTransform();
}

Camera* RectMatchWorldBounds::CanvasCamera() const
{
    const Canvas* canvas = Canvas::Above(*object);
    return canvas && canvas->Mode() == CanvasMode::Camera ? canvas->Camera() : nullptr;
}

void RectMatchWorldBounds::UpdateRectTransform()
{
    const RectTransform* parent =
        object->Parent() ? object->Parent()->transform->As<RectTransform>() : nullptr;
    const Camera* camera = SourceCamera();
    if (!parent || !camera || !target)
        return;
    if (!physicsInfo)
        physicsInfo.emplace(target);
    std::array<Vec3, 8> points;
    size_t count = 0;
    // Corners that cannot be mapped are left out, so count may end below 8.
    for (const Vec3 corner : BoundsUtility::GetCornerPoints(physicsInfo->GetColliderBounds(true)))
        if (const auto point =
                ScreenPointToLocal(*parent, camera->WorldToScreen(corner).XY(), CanvasCamera()))
            points[count++] = {point->x, point->y, 0};
    const Bounds box = BoundsUtility::CreateBoundsByPoints({points.data(), count});
    object->BecomeRect()->SizeDelta(box.Size().XY());
    transform->LocalPosition(box.center);
}

}
