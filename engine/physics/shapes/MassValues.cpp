/*
 * Works out volume, centre of mass, inner radius and inertia of shapes, assuming the same density
 * everywhere. Inertia is per kilogram and about the centre of mass, so the caller can multiply it
 * by any mass. Each kind is computed in its own axes and then turned and moved into place; several
 * shapes are merged with their volumes as weights.
 */
#include "engine/physics/shapes/MassValues.h"
#include "engine/physics/shapes/Shape.h"
#include <numeric>

namespace engine {

namespace {

// Parallel axis theorem: per kilogram, for a point mass away from the centre.
Symmetric Offset(Vec3 way)
{
    return Symmetric::Diagonal(Vec3::One * way.LengthSquared()) + Symmetric::Outer(way) * -1;
}

MassValues OfBox(Vec3 half)
{
    // For half sizes of 1 each entry of s is 1/3, so every axis gets 2/3.
    const Vec3 s = Scale(half, half) / 3;
    return {8 * half.x * half.y * half.z, std::min({half.x, half.y, half.z}), {},
        Symmetric::Diagonal({s.y + s.z, s.x + s.z, s.x + s.y})};
}

// The capsule stands along y. A reach of 0 leaves a sphere, with 0.4 times the squared radius on
// all axes.
MassValues OfCapsule(float radius, float reach)
{
    const float square = radius * radius, rod = 2 * reach * Pi * square, ball = 4 * Pi / 3 * square * radius;
    const float all = rod + ball;
    // The two halves of the ball sit at the ends, their own centres 3/8 of the radius further out.
    const float across = rod * (square / 4 + reach * reach / 3) +
        ball * (0.4f * square + reach * reach + 0.75f * reach * radius);
    const float along = (rod / 2 + ball * 0.4f) * square;
    return {all, radius, {}, Symmetric::Diagonal(Vec3{across, along, across} / all)};
}

/// The corners of one face of a hull, in order.
std::vector<Vec3> Outline(const HullData& hull, const Plane& face)
{
    std::vector<Vec3> corners;
    // Grows with the hull, so that rounding doesn't lose corners of a large one.
    const float near = 1e-4f * hull.bounds.extents.Length();
    for (Vec3 corner : hull.corners)
        if (std::abs(face.Height(corner)) <= near)
            corners.push_back(corner);
    if (corners.size() < 3)
        return {};
    const Vec3 middle = std::accumulate(corners.begin(), corners.end(), Vec3()) / float(corners.size());
    const Vec3 x = Normalize(corners[0] - middle), y = Cross(face.normal, x);
    // Sorting by angle about the middle puts the corners in order round the face, which the fan of
    // triangles in OfHull relies on.
    const auto angle = [&](Vec3 p) { return std::atan2(Dot(p - middle, y), Dot(p - middle, x)); };
    std::sort(corners.begin(), corners.end(), [&](Vec3 a, Vec3 b) { return angle(a) < angle(b); });
    return corners;
}

// The hull as tetrahedra from its middle to every triangle of its faces.
MassValues OfHull(const HullData& hull, Vec3 scale)
{
    MassValues all;
    Vec3 first;
    Symmetric second; // Second moments of the volume.
    const Vec3 top = Scale(hull.bounds.center, scale);
    all.innerRadius = hull.inside * std::min({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});
    for (const Plane& face : hull.faces) {
        const std::vector<Vec3> outline = Outline(hull, face);
        for (size_t i = 2; i < outline.size(); ++i) {
            const Vec3 a = Scale(outline[0], scale) - top, b = Scale(outline[i - 1], scale) - top,
                       c = Scale(outline[i], scale) - top;
            // The absolute value makes the corner order, and a mirroring scale, irrelevant.
            const float volume = std::abs(Dot(a, Cross(b, c))) / 6;
            all.volume += volume;
            // The centroid of a tetrahedron is a quarter of the sum of its corners, with top as
            // the origin.
            first += (a + b + c) * (volume / 4);
            second = second +
                (Symmetric::Outer(a) + Symmetric::Outer(b) + Symmetric::Outer(c) +
                    Symmetric::Outer(a + b + c)) *
                    (volume / 20);
        }
    }
    // A flat hull has no volume to divide by, so a box at least 0.001 in each half size takes its
    // place.
    if (all.volume <= 0)
        return OfBox(Max(Scale(hull.bounds.extents, scale), Vec3::One * 0.001f));
    const Vec3 centre = first / all.volume;
    all.centre = top + centre;
    // Moves the second moments from top to the centre of mass. Inertia about an axis is then the
    // sum of the other two spreads.
    const Symmetric spread = second * (1 / all.volume) + Symmetric::Outer(centre) * -1;
    all.inertia = Symmetric::Diagonal(Vec3::One * (spread.xx + spread.yy + spread.zz)) + spread * -1;
    return all;
}

}

MassValues MassValues::Of(const Shape& shape)
{
    MassValues own;
    switch (shape.kind) {
    case Shape::Kind::Box:
        own = OfBox(shape.size);
        break;
    case Shape::Kind::Sphere:
        own = OfCapsule(shape.radius, 0);
        break;
    case Shape::Kind::Capsule:
        own = OfCapsule(shape.radius, shape.reach);
        break;
    case Shape::Kind::Hull:
        own = OfHull(*shape.hull, shape.size);
        break;
    case Shape::Kind::Mesh:
        own = OfHull(shape.mesh->Hull(), shape.size);
        break;
    }
    own.centre = shape.position + shape.rotation * own.centre;
    own.inertia = own.inertia.Turned(shape.rotation);
    return own;
}

MassValues MassValues::Of(std::span<const Shape> shapes)
{
    MassValues all;
    for (const Shape& shape : shapes) {
        const MassValues part = Of(shape);
        all.volume += part.volume;
        all.innerRadius = std::min(all.innerRadius, part.innerRadius);
        all.centre += part.centre * part.volume;
    }
    // The lower bound avoids dividing by zero when there are no shapes.
    all.centre /= std::max(all.volume, 1e-12f);
    // A second pass, because the offsets need the finished common centre. Volumes 1 and 3 at x = 0
    // and 4 put it at 3, so the parts are 3 and 1 away and weigh 1/4 and 3/4.
    for (const Shape& shape : shapes) {
        const MassValues part = Of(shape);
        all.inertia =
            all.inertia + (part.inertia + Offset(part.centre - all.centre)) * (part.volume / all.volume);
    }
    return all;
}

}
