/*
 * Turns anchors, pivot, anchored position and size delta into a size and a local position, and
 * back. Setters go through `Write`, which marks the transform as changed; `PlaceByAnchors` works
 * out `size` and `localPosition` from the parent's rectangle. Readers of `size` call `ToWorld`
 * first, since it is only as fresh as the pose.
 */
#include "engine/core/RectTransform.h"
#include "engine/core/SceneObject.h"

namespace engine {

void RectTransform::Begin()
{
    Changed();
    isRect = true;
    // Keeps the object in place by deriving the anchored position from the old local one.
    AnchorTo(localPosition);
}

// Layout writes the same values again and again, which must not count as a change.
void RectTransform::Write(Vec2& field, Vec2 value)
{
    if (field.x == value.x && field.y == value.y)
        return;
    // NaN equals nothing, so it passes the comparison above and is stopped here; the field keeps
    // its old value.
    if (!engine::IsFinite(value)) {
        Log::Warning(this, "a rectangle that is not finite was refused");
        return;
    }
    Changed();
    field = value;
}

void RectTransform::OffsetMin(Vec2 value)
{
    // The upper-right corner is read before the size changes, then held. With pivot 0.5, size 100
    // and position 0 it is 50; a minimum of -150 gives size 200 and position -50.
    const Vec2 max = OffsetMax();
    Write(sizeDelta, max - value);
    Write(anchoredPosition, max - Scale(sizeDelta, Vec2{1, 1} - pivot));
}

void RectTransform::OffsetMax(Vec2 value)
{
    const Vec2 min = OffsetMin();
    Write(sizeDelta, value - min);
    Write(anchoredPosition, min + Scale(sizeDelta, pivot));
}

void RectTransform::SizeAlong(int axis, float value)
{
    Vec2 delta = sizeDelta;
    // In a parent 400 wide with anchors at 0 and 1, a width of 100 needs a delta of -300.
    delta[axis] += value - Size()[axis];
    if (std::abs(delta[axis] - sizeDelta[axis]) > 1e-4f)
        Write(sizeDelta, delta);
}

Rect RectTransform::Rect() const
{
    ToWorld();
    return {-size.x * pivot.x, -size.y * pivot.y, size.x, size.y};
}

std::array<Vec3, 4> RectTransform::WorldCorners() const
{
    const engine::Rect rect = Rect();
    const float right = rect.x + rect.width, top = rect.y + rect.height;
    return {PointToWorld({rect.x, rect.y, 0}), PointToWorld({rect.x, top, 0}), PointToWorld({right, top, 0}),
        PointToWorld({right, rect.y, 0})};
}

Bounds RectTransform::BoundsIn(const Transform& space) const
{
    const Affine toSpace = space.ToLocal();
    const std::array<Vec3, 4> corners = WorldCorners();
    Bounds bounds{toSpace.Point(corners[0]), {}};
    for (Vec3 corner : corners)
        bounds.Unite(toSpace.Point(corner));
    return bounds;
}

Vec2 RectTransform::AnchorPoint() const
{
    const Transform* parent = Parent();
    // Without a rectangle above, the anchors have no effect and the anchored position is the local
    // one.
    if (!parent || !parent->isRect)
        return {};
    const engine::Rect above = static_cast<const RectTransform*>(parent)->Rect();
    return Vec2{above.x, above.y} +
        Scale({above.width, above.height}, anchorMin + Scale(anchorMax - anchorMin, pivot));
}

void RectTransform::PlaceByAnchors() const
{
    const Transform* parent = Parent();
    const Vec2 above = parent && parent->isRect ? static_cast<const RectTransform*>(parent)->Size() : Vec2();
    size = Scale(above, anchorMax - anchorMin) + sizeDelta;
    const Vec2 place = AnchorPoint() + anchoredPosition;
    localPosition = {place.x, place.y, localPosition.z};
}

void RectTransform::AnchorTo(Vec3 position)
{
    anchoredPosition = Vec2{position.x, position.y} - AnchorPoint();
}

}
