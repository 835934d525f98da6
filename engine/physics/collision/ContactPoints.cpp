/*
 * Finds where two shapes touch or nearly do, as points on the second with normals toward the
 * first. Find() brings the pair into a fixed order, hands it to the routine for its kinds and
 * turns the results back if it swapped. The routines pass candidates to Add(), which keeps those
 * nearer than `near` while there is room. Meshes are taken triangle by triangle, and against a box
 * or hull each triangle becomes a hull itself. Static scratch data serves all objects, so only one
 * search may run at a time.
 */
#include "engine/physics/collision/ContactPoints.h"
#include "engine/physics/shapes/ShapeMaths.h"

namespace engine {

namespace {

using Kind = Shape::Kind;

bool IsRound(const Shape& shape) { return shape.kind == Kind::Sphere || shape.kind == Kind::Capsule; }

/// A flat side of a box or hull in the world. Its corners go round its normal.
struct Face
{
    // A straight cut adds at most one corner to a convex side, so a side of `mostCorners` cut by
    // as many edges still fits.
    static constexpr int room = 2 * HullData::mostCorners;

    Vec3 normal;
    int count = 0;
    union {
        Vec3 corners[room]; // In a union, so that nobody pays for clearing or copying those that it hasn't.
    };

    Face() {}
    Face(const Face& other) : normal(other.normal), count(other.count)
    {
        std::uninitialized_copy_n(other.corners, count, corners);
    }

    void Add(Vec3 corner)
    {
        if (count < room)
            corners[count++] = corner;
    }
    /// Which part of the way from one point to another lies above it: none when it ends before it begins.
    std::pair<float, float> Along(Vec3 from, Vec3 to) const
    {
        float first = 0, last = 1;
        for (int i = 0; i < count; ++i) {
            // As the corners go round the normal, this points into the side. The crossing follows
            // from both distances: -1 at the start and 3 at the end give -1 / -4, so the part
            // inside begins at 0.25.
            const Vec3 inward = Cross(normal, corners[(i + 1) % count] - corners[i]);
            const float start = Dot(inward, from - corners[i]), end = Dot(inward, to - corners[i]);
            if (start < 0 && end < 0)
                return {1, 0};
            if (start < 0)
                first = std::max(first, start / (start - end));
            else if (end < 0)
                last = std::min(last, start / (start - end));
        }
        return {first, last};
    }
    /// Sutherland-Hodgman clipping: keeps what lies on the side of a line to which `inward` points.
    void Cut(Vec3 onLine, Vec3 inward)
    {
        float inside[room];
        bool isCut = false;
        for (int i = 0; i < count; ++i) {
            inside[i] = Dot(inward, corners[i] - onLine);
            isCut |= !(inside[i] >= 0);
        }
        if (!isCut)
            return;
        const Face old = *this;
        count = 0;
        for (int i = 0; i < old.count; ++i) {
            const int next = i + 1 < old.count ? i + 1 : 0;
            const Vec3 a = old.corners[i], b = old.corners[next];
            if (inside[i] >= 0)
                Add(a);
            // The edge crosses the line: with 3 at `a` and -1 at `b`, the new corner lies 3 / 4 of
            // the way to `b`.
            if ((inside[i] >= 0) != (inside[next] >= 0))
                Add(a + (b - a) * (inside[i] / (inside[i] - inside[next])));
        }
    }
};

// A cosine: sides within about 11 degrees of the gap's direction count as flat against it.
constexpr float nearlyFlat = 0.98f;
constexpr float least = 1e-4f; ///< Shapes nearer than that count as meeting.

Face BoxFace(const Shape& box, Vec3 direction)
{
    // The box's axis along which the direction is longest decides: (0.2, -0.9, 0.3) picks y and
    // the side facing -y. `size` holds half the edges.
    const Vec3 local = box.rotation.Inverse() * direction, size = Abs(local);
    const int axis = size.x >= size.y && size.x >= size.z ? 0 : size.y >= size.z ? 1 : 2;
    Vec3 out, across;
    out[axis] = Sign(local[axis]);
    across[(axis + 1) % 3] = 1;
    Face face;
    face.normal = box.rotation * out;
    const Vec3 middle = Scale(out, box.size), u = Scale(across, box.size),
               v = Scale(Cross(out, across), box.size);
    for (const Vec3 corner : {u + v, v - u, -u - v, u - v})
        face.Add(box.position + box.rotation * (middle + corner));
    return face;
}

Face HullFace(const Shape& shape, Vec3 direction)
{
    const HullData& hull = *shape.hull;
    Face face;
    // A face without corners tells callers that there is no side; they ask for at least three.
    if (hull.faces.empty())
        return face;
    const Vec3 local = shape.rotation.Inverse() * direction;
    const bool isScaled = shape.size != Vec3::One;
    size_t best = 0;
    float most = -Unlimited;
    for (size_t i = 0; i < hull.faces.size(); ++i) {
        // The scale bends normals the other way than it does directions.
        const Vec3 normal = hull.faces[i].normal;
        // With size (2, 1, 1) the normal (0.71, 0.71, 0) becomes (0.45, 0.89, 0).
        const float along = Dot(local, isScaled ? Normalize(Divide(normal, shape.size)) : normal);
        if (along > most) {
            most = along;
            best = i;
        }
    }
    face.normal = FaceNormal(shape, hull.faces[best].normal);
    for (const int corner : hull.sides[best])
        face.Add(shape.position + shape.rotation * Scale(hull.corners[corner], shape.size));
    if (shape.size.x * shape.size.y * shape.size.z < 0) // A mirrored side goes round the other way.
        std::reverse(face.corners, face.corners + face.count);
    return face;
}

Face FaceToward(const Shape& shape, Vec3 direction)
{
    return shape.kind == Kind::Box ? BoxFace(shape, direction) : HullFace(shape, direction);
}

/// The farthest corner in a direction, both in the shape's own axes.
Vec3 FarthestCorner(const Shape& shape, Vec3 direction)
{
    if (shape.kind == Kind::Box)
        return Scale({Sign(direction.x), Sign(direction.y), Sign(direction.z)}, shape.size);
    // The scale goes onto the direction, as that gives the same dot products as scaling every
    // corner.
    return Scale(shape.hull->FarthestCorner(Scale(direction, shape.size)), shape.size);
}

/// The support distance: how far a shape reaches in a direction.
float Reach(const Shape& shape, Vec3 direction)
{
    const Vec3 local = shape.rotation.Inverse() * direction;
    return Dot(shape.position, direction) + Dot(FarthestCorner(shape, local), local);
}

/// The way to a shape's middle from the box around another one, in the world.
Vec3 WayFromBox(const Shape& shape, const Shape& other)
{
    const auto scaled = [](const Shape& one, Vec3 HullData::*place) {
        return one.kind == Kind::Box ? Vec3() : Scale(one.hull->*place, one.size);
    };
    const Vec3 middle = shape.position + shape.rotation * scaled(shape, &HullData::middle);
    Vec3 local = other.rotation.Inverse() * (middle - other.position), extents = other.size;
    if (other.kind == Kind::Hull) {
        local -= Scale(other.hull->bounds.center, other.size);
        extents = Abs(Scale(other.hull->bounds.extents, other.size));
    }
    // What remains is the part outside the box: (3, 0.5, 0) with extents of 1 leaves (2, 0, 0),
    // and a middle inside the box leaves zero.
    return other.rotation * (local - Max(-extents, Min(extents, local)));
}

/// Whether the corner nearest to a side of another shape is above that side: then nothing is nearer, which
/// saves the search for it.
bool StandsOver(const Shape& shape, const Shape& other, ShapeGap& gap)
{
    const Vec3 way = WayFromBox(shape, other);
    if (way == Vec3::Zero)
        return false;
    const Face side = FaceToward(other, way);
    const Vec3 lowest =
        shape.position + shape.rotation * FarthestCorner(shape, shape.rotation.Inverse() * -side.normal);
    const float height = side.count < 3 ? 0 : Dot(side.normal, lowest - side.corners[0]);
    if (height < least)
        return false;
    for (int i = 0; i < side.count; ++i) {
        const Vec3 corner = side.corners[i], next = side.corners[i + 1 < side.count ? i + 1 : 0];
        if (Dot(Cross(side.normal, next - corner), lowest - corner) < 0)
            return false;
    }
    // The side's plane has all of `other` below it and all of `shape` at least `height` above it.
    // As the foot of the lowest corner lies on the side, no way between the two is shorter.
    gap = {height, side.normal, lowest - side.normal * height};
    return true;
}

// A little smaller all round: shapes that only just overlap are then apart, and the way between them is cheap
// to find.
Shape Shrunk(Shape shape)
{
    constexpr float depth = 0.02f, most = 0.4f;
    if (shape.kind == Kind::Box) {
        const float thinnest = std::min({shape.size.x, shape.size.y, shape.size.z});
        // A thinnest half of 0.5 loses 0.02, one of 0.01 only 0.004, so nothing shrinks away.
        shape.size -= Vec3::One * std::min(depth, most * thinnest);
        return shape;
    }
    const HullData& hull = *shape.hull;
    const Vec3 inside = Abs(shape.size) * hull.inside;
    // A flat hull has no inside to give and would divide by zero below.
    if (std::min({inside.x, inside.y, inside.z}) <= 0)
        return shape;
    // By axis, or flat things would lose most of their breadth.
    const Vec3 factor = Min(Divide(Vec3::One * depth, inside), Vec3::One * most);
    // Moves the position so that the hull's middle stays where it is; this needs the size from
    // before it shrinks.
    shape.position += shape.rotation * Scale(Scale(hull.middle, shape.size), factor);
    shape.size = Scale(shape.size, Vec3::One - factor);
    return shape;
}

}

std::span<ContactPoints::Point> ContactPoints::Between(const Shape& a, const Shape& b, float within)
{
    near = within;
    count = 0;
    Find(a, b);
    return std::span(points).first(count);
}

void ContactPoints::Add(const Point& point)
{
    // A distance that is not a number fails this too, and a full list drops further points.
    if (point.distance < near && count < most)
        points[count++] = point;
}

void ContactPoints::AddGap(const ShapeGap& gap) { Add({gap.normal, gap.point, gap.distance}); }

void ContactPoints::TurnRound(int first)
{
    for (int i = first; i < count; ++i) {
        // Moves the point onto the other shape: 0.1 apart with the normal up, it rises by 0.1, and
        // the normal then points down.
        points[i].onSecond += points[i].normal * points[i].distance;
        points[i].normal = -points[i].normal;
    }
}

void ContactPoints::Find(const Shape& a, const Shape& b)
{
    const int first = count;
    // Meshes go second and round shapes first, a capsule before a sphere, which leaves the four
    // cases below. At most one may be a mesh, as two would be swapped without end.
    if (a.kind == Kind::Mesh || (IsRound(b) && !IsRound(a)) ||
        (b.kind == Kind::Capsule && a.kind == Kind::Sphere))
    {
        Find(b, a);
        TurnRound(first);
    } else if (b.kind == Kind::Mesh) {
        FindOnMesh(a, b);
    } else if (a.kind == Kind::Sphere || b.kind == Kind::Sphere) {
        AddGap(a.Gap(b, near));
    } else if (a.kind == Kind::Capsule) {
        FindForCapsule(a, b);
    } else {
        FindForFlat(a, b);
    }
}

// A capsule lies on its two ends, or on where it leaves the side under it, unless it lies across an edge.
void ContactPoints::FindForCapsule(const Shape& rod, const Shape& other)
{
    const Vec3 end = rod.rotation * Vec3{0, rod.reach, 0};
    const ShapeGap a = Shape::Sphere(rod.position + end, rod.radius).Gap(other),
                   b = Shape::Sphere(rod.position - end, rod.radius).Gap(other);
    const float nearer = std::min(a.distance, b.distance);
    // No part of the rod's axis is farther from the nearer end than its length, `2 * reach`, so
    // nothing can come within `near`.
    if (nearer > near + 2 * rod.reach)
        return;
    AddGap(a);
    AddGap(b);
    if (Dot(a.normal, b.normal) > 0.9999f)
        return; // Nothing between them is nearer.
    const ShapeGap nearest = rod.Gap(other, near);
    if (nearest.distance >= nearer - 1e-4f)
        return;
    if (!IsRound(other)) {
        const Face side = FaceToward(other, nearest.normal);
        const Vec3 start = rod.position - end;
        const auto [from, to] = side.Along(start, rod.position + end);
        // The side must face the rod nearly flat, and some of the axis must lie above it; else the
        // nearest point alone is added.
        if (side.count > 2 && Dot(side.normal, nearest.normal) > nearlyFlat && from < to) {
            for (const float part : {from, to}) {
                const Vec3 on = start + end * (2 * part);
                const float height = Dot(side.normal, on - side.corners[0]);
                Add({side.normal, on - side.normal * height, height - rod.radius});
            }
            return;
        }
    }
    AddGap(nearest);
}

// Two faces touch in the corners of the one clipped against the other.
void ContactPoints::FindForFlat(const Shape& a, const Shape& b)
{
    const Shape smallA = Shrunk(a), smallB = Shrunk(b);
    ShapeGap gap;
    // The shrunk shapes only serve to find the direction. The cheap corner tests come first,
    // either way round, then the search; the full shapes are searched only if even the shrunk ones
    // meet.
    if (!StandsOver(smallA, smallB, gap)) {
        if (StandsOver(smallB, smallA, gap)) {
            // Found with the shapes exchanged, so the point goes over to b and the normal turns
            // toward a.
            gap.point += gap.normal * gap.distance;
            gap.normal = -gap.normal;
        } else if (gap = smallA.Gap(smallB, 0.1f); gap.distance < least) {
            gap = a.Gap(b, near);
        }
    }
    // How far a's lowest point lies above b's highest along the normal: 1.0 and 0.9 give 0.1, and
    // a negative number means overlap.
    const float apart = -Reach(a, -gap.normal) - Reach(b, gap.normal);
    if (apart >= near)
        return;

    const Face own = FaceToward(a, -gap.normal), other = FaceToward(b, gap.normal);
    const float flatA = -Dot(own.normal, gap.normal), flatB = Dot(other.normal, gap.normal);
    if (std::max(flatA, flatB) < nearlyFlat || own.count < 3 || other.count < 3) {
        // With no flat side to lie on, one point will do. It may sit on the shrunk b, so it is
        // moved out to b's full surface.
        const float toSurface = Reach(b, gap.normal) - Dot(gap.point, gap.normal);
        Add({gap.normal, gap.point + gap.normal * toSurface, apart});
        return;
    }
    // The flatter side is the ground. The allowance favours b, so that tiny differences don't
    // change the choice: 1 for a and 0.995 for b still take b.
    const bool liesOnB = flatB + 0.01f >= flatA;
    const Face& ground = liesOnB ? other : own;
    Face lying = liesOnB ? own : other;
    for (int i = 0; i < ground.count; ++i) {
        const Vec3 corner = ground.corners[i], next = ground.corners[(i + 1) % ground.count];
        lying.Cut(corner, Cross(ground.normal, next - corner));
    }
    for (int i = 0; i < lying.count; ++i) {
        const float height = Dot(ground.normal, lying.corners[i] - ground.corners[0]);
        // On b's side the corner is dropped onto the ground, as points belong on the second shape;
        // otherwise the corners are b's own, and a's normal, which faces b, is turned.
        if (liesOnB)
            Add({ground.normal, lying.corners[i] - ground.normal * height, height});
        else
            Add({-ground.normal, lying.corners[i], height});
    }
}

void ContactPoints::FindOnTriangle(const Shape& shape, const Vec3 (&corners)[3], Vec3 normal)
{
    if (!IsRound(shape)) {
        // The lowest point decides quickly about most.
        if (-Reach(shape, -normal) - Dot(normal, corners[0]) >= near)
            return;
        static HullData triangle;
        triangle.BecomeTriangle(corners[1] - corners[0], corners[2] - corners[0], normal);
        FindForFlat(shape, Shape::Hull(triangle, corners[0]));
        return;
    }
    const auto add = [&](Vec3 centre, Vec3 nearest) {
        const Vec3 way = centre - nearest;
        const float distance = way.Length();
        // A centre lying on the triangle gives no direction, so the triangle's own normal steps
        // in.
        Add({distance > 1e-6f ? way / distance : normal, nearest, distance - shape.radius});
    };
    const Vec3 reach = shape.kind == Kind::Capsule ? shape.rotation * Vec3{0, shape.reach, 0} : Vec3();
    const Vec3 a = shape.position - reach, b = shape.position + reach;
    add(a, ClosestOnTriangle(corners[0], corners[1], corners[2], a));
    if (shape.kind == Kind::Sphere)
        return;
    add(b, ClosestOnTriangle(corners[0], corners[1], corners[2], b));
    for (int i = 0; i < 3; ++i) {
        const auto [onRod, onEdge] = ClosestOnSegments(a, b, corners[i], corners[(i + 1) % 3]);
        // Within 0.001 of an end the point would repeat one added above.
        if ((onRod - a).LengthSquared() > 1e-6f && (onRod - b).LengthSquared() > 1e-6f)
            add(onRod, onEdge);
    }
}

void ContactPoints::FindOnMesh(const Shape& shape, const Shape& mesh)
{
    struct Ground
    {
        Vec3 normal, corner;
    };
    static std::vector<Ground> grounds;
    static std::vector<Point> edges;
    grounds.clear();
    edges.clear();
    const int first = count;

    Bounds bounds = shape.Bounds();
    bounds.Grow(2 * near);
    // The mesh's position comes off here, so `toMesh` only has to undo its rotation and then its
    // size.
    bounds.center -= mesh.position;
    const Quat back = mesh.rotation.Inverse();
    const Affine toMesh = Affine::From({}, {}, Divide(Vec3::One, mesh.size)) * Affine::From({}, back);
    const Affine toWorld = Affine::From(mesh.position, mesh.rotation, mesh.size);
    const bool isMirrored = mesh.size.x * mesh.size.y * mesh.size.z < 0;
    // A hull's corners need not lie round its position, so its own middle decides from which side
    // a triangle is seen.
    const Vec3 middle = shape.kind == Kind::Hull
        ? shape.position + shape.rotation * Scale(shape.hull->middle, shape.size)
        : shape.position;

    mesh.mesh->EachIn(bounds.Transformed(toMesh), [&](int triangle) {
        Vec3 corners[3];
        for (int i = 0; i < 3; ++i)
            corners[i] = toWorld.Point(mesh.mesh->Corner(triangle, i));
        Vec3 normal = Normalize(Cross(corners[1] - corners[0], corners[2] - corners[0]));
        if (isMirrored)
            normal = -normal;
        if (Dot(normal, middle - corners[0]) <= 0)
            return; // Seen from behind.
        const int before = count;
        FindOnTriangle(shape, corners, normal);
        int kept = before;
        // Points within some 2.6 degrees of the triangle's normal stay and make it a ground;
        // slanted ones wait in `edges`, and those from behind are dropped.
        for (int i = before; i < count; ++i)
            if (Dot(points[i].normal, normal) > 0.999f)
                points[kept++] = points[i];
            else if (Dot(points[i].normal, normal) > -0.01f)
                edges.push_back(points[i]);
        count = kept;
        if (kept > before)
            grounds.push_back({normal, corners[0]});
    });

    // Against ghost contacts, an edge between two triangles counts only where neither of them is touched
    // itself.
    for (const Point& edge : edges) {
        // An edge point within 0.001 of a touched triangle's plane is taken for a seam in the
        // ground.
        const bool isInner = std::any_of(grounds.begin(), grounds.end(), [&](const Ground& ground) {
            return std::abs(Dot(ground.normal, edge.onSecond - ground.corner)) < 1e-3f;
        });
        // Edges added in this loop count too, so one shared by two triangles gives a single point.
        const bool isKnown = std::any_of(points.begin() + first, points.begin() + count,
            [&](const Point& point) { return (point.onSecond - edge.onSecond).LengthSquared() < 1e-6f; });
        if (!isInner && !isKnown)
            Add(edge);
    }
}

}
