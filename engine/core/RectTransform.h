#pragma once
#include "engine/core/Transform.h"
#include "engine/maths/Bounds.h"
#include "engine/maths/Rect.h"

namespace engine {

/// A rectangle of the user interface: held by two anchors in its parent's rectangle, turned and scaled about
/// its pivot.
class RectTransform : public Transform
{
public:
    Vec2 AnchorMin() const { return anchorMin; }
    void AnchorMin(Vec2 value) { Write(anchorMin, value); }
    Vec2 AnchorMax() const { return anchorMax; }
    void AnchorMax(Vec2 value) { Write(anchorMax, value); }
    Vec2 Pivot() const { return pivot; }
    void Pivot(Vec2 value) { Write(pivot, value); }
    /// From the point between the anchors to the pivot.
    Vec2 AnchoredPosition() const { return anchoredPosition; }
    void AnchoredPosition(Vec2 value) { Write(anchoredPosition, value); }
    /// How much larger than the distance of its anchors.
    Vec2 SizeDelta() const { return sizeDelta; }
    void SizeDelta(Vec2 value) { Write(sizeDelta, value); }
    /// The lower-left and upper-right corners, each from its anchor: another view of the same values.
    Vec2 OffsetMin() const { return anchoredPosition - Scale(sizeDelta, pivot); }
    void OffsetMin(Vec2 value);
    Vec2 OffsetMax() const { return anchoredPosition + Scale(sizeDelta, Vec2{1, 1} - pivot); }
    void OffsetMax(Vec2 value);

    Vec2 Size() const
    {
        ToWorld();
        return size;
    }
    /// Makes the side along an axis so long, whatever the anchors are.
    void SizeAlong(int axis, float value);
    /// In its own space, around the pivot.
    engine::Rect Rect() const;
    /// Bottom-left, top-left, top-right, bottom-right.
    std::array<Vec3, 4> WorldCorners() const;
    /// The box around the rectangle in another space.
    Bounds BoundsIn(const Transform& space) const;

    /// Files set the fields directly.
    void OnAfterDeserialize() { Changed(); }

private:
    friend class ObjectMaker;
    friend class SceneObject;
    friend class Transform;
    friend class TreeCopy;
    RectTransform() = default;
    void Begin();
    void Write(Vec2& field, Vec2 value);
    void PlaceByAnchors() const;
    void AnchorTo(Vec3 position);
    /// Where the pivot is when the anchored position is 0, in the parent's space.
    Vec2 AnchorPoint() const;

    Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f};
    Vec2 anchoredPosition;
    Vec2 sizeDelta{100, 100};
    mutable Vec2 size; ///< Worked out together with the pose.

    DESCRIBE(RectTransform, Transform, (anchorMin, anchorMax, pivot, anchoredPosition, sizeDelta),
        ((void(Vec2))AnchorMin, (void(Vec2))AnchorMax, (void(Vec2))Pivot, (void(Vec2))AnchoredPosition,
            (void(Vec2))SizeDelta, (void(Vec2))OffsetMin, (void(Vec2))OffsetMax, (Vec2() const)Size))
};

}
