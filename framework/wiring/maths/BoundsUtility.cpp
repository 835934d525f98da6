/*
 * Works out corners, enclosing boxes and distances for boxes along the axes, kept as a centre and
 * half sizes.
 */
#include "framework/wiring/maths/BoundsUtility.h"

namespace framework::BoundsUtility {

std::array<Vec3, 8> GetCornerPoints(const Bounds& box, const Transform* relativeTo)
{
    std::array<Vec3, 8> corners;
    for (int i = 0; i < 8; ++i) {
        // Each bit of i picks a side, 4 for x, 2 for y and 1 for z, and a set bit means the
        // negative one: 5 gives (-1, 1, -1).
        const Vec3 side{i & 4 ? -1.0f : 1.0f, i & 2 ? -1.0f : 1.0f, i & 1 ? -1.0f : 1.0f};
        corners[i] = box.center + Scale(box.extents, side);
        if (relativeTo)
            corners[i] = relativeTo->PointToLocal(corners[i]);
    }
    return corners;
}

Bounds CreateBoundsByPoints(std::span<const Vec3> points)
{
    if (points.empty())
        return {};
    // Starts at the first point, as a default box would draw the origin in.
    Bounds box{points.front(), {}};
    for (Vec3 point : points)
        box.Unite(point);
    return box;
}

Bounds WorldToLocal(const Bounds& box, const Transform* transform)
{
    return transform ? box.Transformed(transform->ToLocal()) : box;
}

Bounds RotateBounds(const Bounds& box, Quat rotation)
{
    // Turned about the origin, so the centre stays put: half sizes (2, 1, 1) turned 90 degrees
    // about z become (1, 2, 1).
    return {box.center, Bounds{{}, box.extents}.Transformed(Affine::From({}, rotation)).extents};
}

float SqrDistance(const Bounds& a, const Bounds& b)
{
    // Can exceed the true gap: half sizes (1, 5, 1) at the origin and (1, 1, 1) at (4, 3, 0) give
    // the points (1, 3, 0) and (3, 2, 0), hence 5 instead of 4.
    return a.Overlaps(b) ? 0 : (a.ClosestPoint(b.center) - b.ClosestPoint(a.center)).LengthSquared();
}

}
