// What the game asks about boxes along the axes.
#pragma once
#include "framework/Framework.h"

namespace framework::BoundsUtility {

constexpr float GetVolume(const Bounds& box) { return box.Size().x * box.Size().y * box.Size().z; }
/// The edge of the cube of the same volume.
inline float GetUnitSize(const Bounds& box) { return std::cbrt(GetVolume(box)); }
constexpr Vec3 GetTopCenter(const Bounds& box) { return box.center + Vec3::Up * box.extents.y; }
constexpr Vec3 GetBottomCenter(const Bounds& box) { return box.center - Vec3::Up * box.extents.y; }

/// From the far upper right (+x +y +z) to the near lower left; as the transform sees them, if there is one.
std::array<Vec3, 8> GetCornerPoints(const Bounds& box, const Transform* relativeTo = nullptr);
/// The smallest box around some points; one without size at the origin for none.
Bounds CreateBoundsByPoints(std::span<const Vec3> points);
/// The box around a world's box in the space of a transform.
Bounds WorldToLocal(const Bounds& box, const Transform* transform);
/// The box around a box that was turned about its centre.
Bounds RotateBounds(const Bounds& box, Quat rotation);

/// Between the points of both boxes that lie nearest to the other's centre: at least the gap, 0 for boxes
/// that touch.
float SqrDistance(const Bounds& a, const Bounds& b);
inline float Distance(const Bounds& a, const Bounds& b) { return std::sqrt(SqrDistance(a, b)); }

}
