/*
 * Builds shapes with usable sizes and answers what needs one shape alone: its bounds, its closest
 * point and where a ray comes in. The makers keep every extent above zero, since the ray code for
 * hulls and meshes divides by the scale. Raycast picks the routine for the kind: boxes, balls and
 * capsules are met at world size, hulls and meshes in the unscaled space of their data. Solids
 * that hold the start report startsInside and no hit, while a mesh, being a surface, only gives
 * hits on its triangles.
 */
#include "engine/physics/shapes/ShapeMaths.h"

namespace engine {

namespace {

constexpr float smallest = 0.001f;

float AtLeast(float value, float least) { return std::max(std::abs(value), least); }

/// Scale 0 leaves a thin sheet; a negative one mirrors.
Vec3 UsableScale(Vec3 scale, const Bounds& bounds)
{
    // The least scale leaves an axis 1 mm wide: data 2 m wide has extents of 1, so its least is
    // 0.001 / 2 = 0.0005. Data flat along an axis counts as 1 mm wide there, which makes the least
    // 1.
    for (int i = 0; i < 3; ++i) {
        const float least = smallest / std::max(bounds.extents[i] * 2, smallest);
        // Asked the negated way round so that a scale that is not a number ends up at the least
        // too.
        if (!(std::abs(scale[i]) >= least))
            scale[i] = scale[i] < 0 ? -least : least;
    }
    return scale;
}

/// A ray in the unscaled space of a hull or mesh; distances along it stay those of the world.
struct LocalRay
{
    // The direction is divided by the scale but not brought back to length 1. With a scale of 2 a
    // world direction of (1, 0, 0) becomes (0.5, 0, 0), and 4 along it covers 2 local units, which
    // are 4 m in the world.
    Vec3 origin, direction;

    LocalRay(const Shape& shape, Vec3 worldOrigin, Vec3 worldDirection)
        : origin(Divide(shape.rotation.Inverse() * (worldOrigin - shape.position), shape.size)),
          direction(Divide(shape.rotation.Inverse() * worldDirection, shape.size))
    {}
};

// Cuts the ray by the three pairs of parallel sides in the box's own space: the hit is the last
// side entered, provided that none has been left before.
bool RaycastBox(const Shape& box, Vec3 origin, Vec3 direction, float length, ShapeHit& hit)
{
    const Quat toLocal = box.rotation.Inverse();
    const Vec3 o = toLocal * (origin - box.position), d = toLocal * direction;
    const Vec3 outside = Abs(o) - box.size;
    if (outside.x <= onSurface && outside.y <= onSurface && outside.z <= onSurface) {
        hit.startsInside = true;
        return false;
    }
    float in = 0, out = length;
    int axis = -1;
    for (int i = 0; i < 3; ++i) {
        // Nearly parallel to this pair of sides, the ray never crosses them in a useful way, so
        // only the place of the origin between them counts.
        if (std::abs(d[i]) < 1e-12f) {
            if (outside[i] >= 0)
                return false;
            continue;
        }
        // The side that the ray leaves by; the opposite one is entered. With a half size of 1,
        // origin -3 and direction 1 the ray enters at (-1 + 3) / 1 = 2 and leaves at 4.
        const float side = Sign(d[i]) * box.size[i];
        const float enter = (-side - o[i]) / d[i];
        if (enter > in) {
            in = enter;
            axis = i;
        }
        out = std::min(out, (side - o[i]) / d[i]);
    }
    // No axis means that no side is entered ahead of the start. As out began at the length, the
    // second test also drops hits beyond it.
    if (axis < 0 || in > out)
        return false;
    Vec3 normal;
    normal[axis] = -Sign(d[axis]);
    hit = {in, origin + direction * in, UnitNormal(box.rotation * normal)};
    return true;
}

// Takes the point of the ray nearest to the centre and steps back by half the chord. From (-5,
// 0.6, 0) along +X at a ball of radius 1 round the origin, ahead is 5, depth 1 - 0.36 = 0.64 and
// the hit lies at 5 - 0.8 = 4.2. The direction must have length 1.
bool RaycastSphere(Vec3 centre, float radius, Vec3 origin, Vec3 direction, float length, ShapeHit& hit)
{
    const Vec3 away = origin - centre;
    if (away.LengthSquared() <= (radius + onSurface) * (radius + onSurface)) {
        hit.startsInside = true;
        return false;
    }
    const float ahead = -Dot(away, direction);
    const Vec3 nearest = away + direction * ahead;
    const float depth = radius * radius - nearest.LengthSquared();
    // The start is already known to be outside, so a nearest point behind it means that the ray
    // leads away.
    if (ahead <= 0 || depth < 0)
        return false;
    const float in = ahead - std::sqrt(depth);
    if (in > length)
        return false;
    const Vec3 normal = UnitNormal(nearest - direction * std::sqrt(depth));
    hit = {std::max(in, 0.0f), centre + normal * radius, normal};
    return true;
}

// Splits the ray into its parts along and across the axis, meets the endless cylinder first and
// turns to the ball at one end when that entry lies beyond the straight part.
bool RaycastCapsule(const Shape& capsule, Vec3 origin, Vec3 direction, float length, ShapeHit& hit)
{
    const Vec3 axis = capsule.rotation * Vec3::Up;
    const float radius = capsule.radius, reach = capsule.reach;
    const Vec3 away = origin - capsule.position;
    const float height = Dot(away, axis), rise = Dot(direction, axis);
    const Vec3 onAxis = axis * Clamp(height, -reach, reach);
    if ((away - onAxis).LengthSquared() <= (radius + onSurface) * (radius + onSurface)) {
        hit.startsInside = true;
        return false;
    }
    const Vec3 aside = away - axis * height, turn = direction - axis * rise;
    const float speed = turn.LengthSquared();
    // For a ray along the axis, which can only come in through the end that faces it: rising, it
    // meets the lower one.
    float end = -Sign(rise) * reach;
    if (speed > 1e-10f) {
        // From the point of the ray nearest to the axis, which keeps far rays exact.
        const float ahead = -Dot(aside, turn) / speed;
        const Vec3 nearest = aside + turn * ahead;
        const float depth = radius * radius - nearest.LengthSquared();
        // The end balls are no wider than the cylinder, so a ray that misses it misses them as
        // well.
        if (depth < 0)
            return false;
        // The part across the axis is shorter than 1, so the half chord is scaled to distances
        // along the ray: a depth of 0.64 at a squared speed of 0.25 gives 1.6.
        const float back = std::sqrt(depth / speed), in = ahead - back;
        const float meets = height + rise * in;
        if (std::abs(meets) <= reach) {
            // The start is outside and the capsule is convex, so an entry behind the start means
            // that all of it lies behind.
            if (in < 0 || in > length)
                return false;
            const Vec3 normal = UnitNormal(nearest - turn * back);
            hit = {in, capsule.position + axis * meets + normal * radius, normal};
            return true;
        }
        end = Sign(meets) * reach;
    }
    return RaycastSphere(capsule.position + axis * end, radius, origin, direction, length, hit);
}

// Cuts the ray by the planes of all faces: those it approaches move the entry forward, those it
// leaves pull the exit back. A height of 3 above a face, approached at 0.5 per metre, is met at 6.
bool RaycastHull(const Shape& shape, Vec3 origin, Vec3 direction, float length, ShapeHit& hit)
{
    const LocalRay ray(shape, origin, direction);
    float in = 0, out = length;
    const Plane* entered = nullptr;
    for (const Plane& face : shape.hull->faces) {
        const float height = face.Height(ray.origin), approach = -Dot(face.normal, ray.direction);
        if (std::abs(approach) < 1e-12f) {
            if (height >= 0)
                return false;
            continue;
        }
        const float meets = height / approach;
        if (approach < 0)
            out = std::min(out, meets);
        else if (meets > in) {
            in = meets;
            entered = &face;
        }
    }
    if (in > out)
        return false;
    // Heights are in unscaled space, so the margin is converted for each face: at a scale of 2 the
    // factor is 0.5, and a local height of 0.01 stands for 0.02 in the world.
    const auto isAbove = [&](const Plane& face) {
        return face.Height(ray.origin) > onSurface * Divide(face.normal, shape.size).Length();
    };
    // The face entered usually settles it; the others are only searched when the start lies within
    // the margin of that one.
    if (!entered ||
        (!isAbove(*entered) && std::none_of(shape.hull->faces.begin(), shape.hull->faces.end(), isAbove)))
    {
        hit.startsInside = true;
        return false;
    }
    hit = {in, origin + direction * in, FaceNormal(shape, entered->normal)};
    return true;
}

bool RaycastMesh(const Shape& shape, Vec3 origin, Vec3 direction, float length, ShapeHit& hit, bool bothSides)
{
    // Rays between two neighbours must not slip through.
    constexpr float spare = 1e-5f;
    const LocalRay ray(shape, origin, direction);
    const MeshData& mesh = *shape.mesh;
    bool isHit = false;
    // The walk holds length by reference, so each nearer hit also rules out the boxes behind it.
    mesh.EachAlong(ray.origin, ray.direction, length, {}, [&](int triangle) {
        const Vec3 a = mesh.Corner(triangle, 0);
        const Vec3 ab = mesh.Corner(triangle, 1) - a, ac = mesh.Corner(triangle, 2) - a;
        Vec3 normal = Cross(ab, ac);
        // The normal is not of length 1, but its length is in the numerators below too and cancels
        // out.
        float approach = -Dot(ray.direction, normal);
        if (approach == 0 || (approach < 0 && !bothSides))
            return;
        const Vec3 from = ray.origin - a, across = Cross(from, ray.direction);
        // The weights of the second and third corner; inside the triangle neither is negative and
        // their sum is at most 1.
        const float b = Dot(ac, across) / approach, c = -Dot(ab, across) / approach;
        const float distance = Dot(from, normal) / approach;
        if (b < -spare || c < -spare || b + c > 1 + spare || !(distance >= 0) || distance > length)
            return;
        normal = FaceNormal(shape, approach < 0 ? -normal : normal);
        // The product is the height of the start above the triangle's plane. A ray that starts on
        // a surface thus isn't stopped by it.
        if (-Dot(normal, direction) * distance <= onSurface)
            return;
        length = distance;
        hit = {distance, origin + direction * distance, normal};
        isHit = true;
    });
    return isHit;
}

} // namespace

// The least size applies to whole edges, so half an edge is never under 0.5 mm.
Shape Shape::Box(Vec3 centre, Vec3 wholeSize, Quat rotation)
{
    Shape box;
    box.kind = Kind::Box;
    box.position = centre;
    box.rotation = rotation;
    for (int i = 0; i < 3; ++i)
        box.size[i] = AtLeast(wholeSize[i], smallest) / 2;
    return box;
}

Shape Shape::Sphere(Vec3 centre, float radius)
{
    Shape sphere;
    sphere.position = centre;
    sphere.radius = AtLeast(radius, smallest / 2);
    return sphere;
}

// A height of 2 with radius 0.5 gives a reach of 0.5. A height below twice the radius gives 0,
// which leaves a ball.
Shape Shape::Capsule(Vec3 centre, float radius, float height, Quat rotation)
{
    Shape capsule = Sphere(centre, radius);
    capsule.kind = Kind::Capsule;
    capsule.rotation = rotation;
    capsule.reach = std::max(std::abs(height) / 2 - capsule.radius, 0.0f);
    return capsule;
}

Shape Shape::Capsule(Vec3 a, Vec3 b, float radius)
{
    const Vec3 way = b - a;
    const float length = way.Length();
    Shape capsule = Capsule((a + b) / 2, radius, 0);
    // Set directly, as the height passed above would have had to include the ends. Equal points
    // give a ball and keep the default rotation, since there is no direction to turn to.
    capsule.reach = length / 2;
    if (length > 0)
        capsule.rotation = Quat::FromTo(Vec3::Up, way / length);
    return capsule;
}

Shape Shape::Hull(const HullData& data, Vec3 position, Quat rotation, Vec3 scale)
{
    Shape hull;
    hull.kind = Kind::Hull;
    hull.position = position;
    hull.rotation = rotation;
    hull.size = UsableScale(scale, data.bounds);
    hull.hull = &data;
    return hull;
}

Shape Shape::Mesh(const MeshData& data, Vec3 position, Quat rotation, Vec3 scale)
{
    Shape mesh;
    mesh.kind = Kind::Mesh;
    mesh.position = position;
    mesh.rotation = rotation;
    mesh.size = UsableScale(scale, data.bounds);
    mesh.mesh = &data;
    return mesh;
}

// The hull belongs to the mesh data, so the result is bound to the lifetime of that data as well.
Shape Shape::Convex() const { return IsConvex() ? *this : Hull(mesh->Hull(), position, rotation, size); }

bool Shape::IsSolid() const
{
    return kind == Kind::Hull ? hull && !hull->corners.empty()
        : kind == Kind::Mesh  ? mesh && !mesh->indices.empty()
                              : true;
}

struct Bounds Shape::Bounds() const
{
    if (!IsSolid())
        return {position, {}};
    switch (kind) {
    case Kind::Sphere:
        return {position, {radius, radius, radius}};
    case Kind::Capsule:
        // The line between the end centres, taken absolute, plus the radius: lying along X with
        // reach 1 and radius 0.5 gives (1.5, 0.5, 0.5).
        return {position, Abs(rotation * Vec3{0, reach, 0}) + Vec3{radius, radius, radius}};
    case Kind::Box:
        return engine::Bounds{{}, size}.Transformed(Affine::From(position, rotation));
    case Kind::Mesh:
        return mesh->bounds.Transformed(Affine::From(position, rotation, size));
    case Kind::Hull:
        break;
    }
    if (!IsSolid())
        return {position, {}};
    const Affine toWorld = Affine::From(position, rotation, size);
    const Lanes x = toWorld.x, y = toWorld.y, z = toWorld.z, origin = toWorld.origin;
    // Both start at the wrong extreme, so the first corner replaces them.
    Four min = Four{} + Unlimited, max = -min;
    for (Vec3 corner : hull->corners) {
        const Lanes point = x * corner.x + y * corner.y + z * corner.z + origin;
        min = Min(min, point.v);
        max = Max(max, point.v);
    }
    return engine::Bounds::FromMinMax(Lanes(min), Lanes(max));
}

Vec3 Shape::ClosestPoint(Vec3 point) const
{
    switch (kind) {
    case Kind::Box: {
        const Vec3 local = rotation.Inverse() * (point - position);
        const Vec3 inside = engine::Max(-size, engine::Min(size, local));
        // Inside, the given point goes back unchanged and not rounded by a turn there and back.
        return inside.x == local.x && inside.y == local.y && inside.z == local.z
            ? point
            : position + rotation * inside;
    }
    case Kind::Sphere:
    case Kind::Capsule: {
        Vec3 centre = position;
        if (kind == Kind::Capsule) {
            const Vec3 axis = rotation * Vec3::Up;
            centre += axis * Clamp(Dot(point - position, axis), -reach, reach);
        }
        const Vec3 away = point - centre;
        const float squared = away.LengthSquared();
        // A point on the axis or at the centre is caught by the first case, so there is no
        // division by zero.
        return squared <= radius * radius ? point : centre + away * (radius / std::sqrt(squared));
    }
    case Kind::Hull: {
        if (!IsSolid())
            return position;
        // The point becomes a ball of radius 0, set by hand because Sphere would enlarge it. The
        // gap's point then lies on this hull.
        Shape single;
        single.position = point;
        single.radius = 0;
        const ShapeGap gap = single.Gap(*this);
        return gap.distance > 0 ? gap.point : point;
    }
    case Kind::Mesh:
        break;
    }
    return Bounds().ClosestPoint(point);
}

// Without a hit only startsInside is written; the rest of the hit keeps what it held.
bool Shape::Raycast(Vec3 origin, Vec3 direction, float length, ShapeHit& hit, bool bothSides) const
{
    hit.startsInside = false;
    if (!IsSolid())
        return false;
    switch (kind) {
    case Kind::Box:
        return RaycastBox(*this, origin, direction, length, hit);
    case Kind::Sphere:
        return RaycastSphere(position, radius, origin, direction, length, hit);
    case Kind::Capsule:
        return RaycastCapsule(*this, origin, direction, length, hit);
    case Kind::Hull:
        return IsSolid() && RaycastHull(*this, origin, direction, length, hit);
    case Kind::Mesh:
        return RaycastMesh(*this, origin, direction, length, hit, bothSides);
    }
    return false;
}

}
