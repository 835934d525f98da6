#include "engine/core/RectTransform.h"
#include "engine/core/SceneObject.h"

namespace engine {

void RectTransform::Begin()
{
    Changed();
    isRect = true;
    AnchorTo(localPosition);
}

void RectTransform::Write(Vec2& field, Vec2 value)
{
    Changed();
    field = value;
}

void RectTransform::OffsetMin(Vec2 value)
{
    const Vec2 max = OffsetMax();
    Write(sizeDelta, max - value);
    anchoredPosition = value + Scale(sizeDelta, pivot);
}

void RectTransform::OffsetMax(Vec2 value)
{
    const Vec2 min = OffsetMin();
    Write(sizeDelta, value - min);
    anchoredPosition = min + Scale(sizeDelta, pivot);
}

Vec2 RectTransform::Size() const
{
    const Transform* parent = Parent();
    const Vec2 above = parent && parent->isRect ? static_cast<const RectTransform*>(parent)->Size() : Vec2();
    return Scale(above, anchorMax - anchorMin) + sizeDelta;
}

Rect RectTransform::Rect() const
{
    const Vec2 size = Size(), corner = -Scale(size, pivot);
    return {corner.x, corner.y, size.x, size.y};
}

std::array<Vec3, 4> RectTransform::WorldCorners() const
{
    const engine::Rect rect = Rect();
    const float right = rect.x + rect.width, top = rect.y + rect.height;
    return {PointToWorld({rect.x, rect.y, 0}), PointToWorld({rect.x, top, 0}), PointToWorld({right, top, 0}),
        PointToWorld({right, rect.y, 0})};
}

Vec2 RectTransform::AnchorPoint() const
{
    const Transform* parent = Parent();
    if (!parent || !parent->isRect)
        return {};
    const engine::Rect above = static_cast<const RectTransform*>(parent)->Rect();
    return Vec2{above.x, above.y} +
        Scale({above.width, above.height}, anchorMin + Scale(anchorMax - anchorMin, pivot));
}

void RectTransform::PlaceByAnchors() const
{
    const Vec2 place = AnchorPoint() + anchoredPosition;
    localPosition = {place.x, place.y, localPosition.z};
}

void RectTransform::AnchorTo(Vec3 position)
{
    anchoredPosition = Vec2{position.x, position.y} - AnchorPoint();
}

}
