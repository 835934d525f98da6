// Distances between shapes (GJK), penetration depths (separating axes) and shape casts (conservative
// advancement). A shape is taken as its core, which has corners only, and a radius around it.
#include "engine/physics/shapes/ShapeMaths.h"

namespace engine {

namespace {

/// GJK needs double precision.
struct Exact
{
    double x = 0, y = 0, z = 0;

    Exact() = default;
    Exact(double x, double y, double z) : x(x), y(y), z(z) {}
    Exact(Vec3 v) : x(v.x), y(v.y), z(v.z) {}
    explicit operator Vec3() const { return {float(x), float(y), float(z)}; }

    friend Exact operator+(Exact a, Exact b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend Exact operator-(Exact a, Exact b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend Exact operator*(Exact a, double s) { return {a.x * s, a.y * s, a.z * s}; }
    friend double Dot(Exact a, Exact b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
    friend Exact Cross(Exact a, Exact b)
    {
        return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    }
};

/// A convex shape without its rounding: a point, a line, a triangle, a box or a hull.
struct Core
{
    enum class Form
    {
        Point,
        Line,
        Triangle,
        Box,
        Hull
    };
    Form form = Form::Point;
    Vec3 centre;
    Vec3 axes[3]; ///< Half edges of a box or line; the corners of a triangle; the axes of a hull's own space.
    const Shape* shape = nullptr;
    float radius = 0;

    /// Places count from the origin, so that they stay exact far out.
    Core(const Shape& shape, Vec3 origin) : centre(shape.position - origin), shape(&shape)
    {
        switch (shape.kind) {
        case Shape::Kind::Capsule:
            form = Form::Line;
            axes[0] = shape.rotation * Vec3{0, shape.reach, 0};
            [[fallthrough]];
        case Shape::Kind::Sphere:
            radius = shape.radius;
            return;
        case Shape::Kind::Box:
            form = Form::Box;
            break;
        default:
            form = Form::Hull;
        }
        const Affine own = Affine::From({}, shape.rotation, shape.size);
        axes[0] = own.x, axes[1] = own.y, axes[2] = own.z;
    }
    Core(Vec3 a, Vec3 b, Vec3 c) : form(Form::Triangle), axes{a, b, c} {}

    /// The support point: the farthest in a direction.
    Vec3 Support(Vec3 direction) const
    {
        const auto along = [&](Vec3 axis) { return axis * Sign(Dot(axis, direction)); };
        switch (form) {
        case Form::Point:
            return centre;
        case Form::Line:
            return centre + along(axes[0]);
        case Form::Box:
            return centre + along(axes[0]) + along(axes[1]) + along(axes[2]);
        case Form::Triangle: {
            const float a = Dot(axes[0], direction), b = Dot(axes[1], direction), c = Dot(axes[2], direction);
            return centre + axes[a >= b && a >= c ? 0 : b >= c ? 1 : 2];
        }
        case Form::Hull:
            break;
        }
        const Vec3 local{Dot(axes[0], direction), Dot(axes[1], direction), Dot(axes[2], direction)};
        const Vec3 best = shape->hull->FarthestCorner(local);
        return centre + axes[0] * best.x + axes[1] * best.y + axes[2] * best.z;
    }

    /// Makes it smaller around its middle, so that it ends at least `depth` inside of itself, or hardly more.
    /// False if it is too thin for that.
    bool Shrink(float depth)
    {
        if (form != Form::Box && form != Form::Hull)
            return false;
        const Vec3 size = Abs(shape->size);
        const float least =
            std::min({size.x, size.y, size.z}) * (form == Form::Hull ? shape->hull->inside : 1);
        if (least <= depth)
            return false;
        const float factor = depth / least;
        if (form == Form::Hull) {
            const Vec3 middle = shape->hull->middle;
            centre += (axes[0] * middle.x + axes[1] * middle.y + axes[2] * middle.z) * factor;
        }
        for (Vec3& axis : axes)
            axis *= 1 - factor;
        return true;
    }

    /// Calls `visit(normal)` for each face, one way or the other, until it gives false.
    template<class Visit>
    bool EachFace(const Visit& visit) const
    {
        switch (form) {
        case Form::Box:
            return visit(UnitNormal(axes[0])) && visit(UnitNormal(axes[1])) && visit(UnitNormal(axes[2]));
        case Form::Triangle:
            return visit(UnitNormal(Cross(axes[1] - axes[0], axes[2] - axes[0])));
        case Form::Hull:
            for (const Plane& face : shape->hull->faces)
                if (!visit(FaceNormal(*shape, face.normal)))
                    return false;
            return true;
        default:
            return true;
        }
    }

    /// Likewise for the directions of its edges, of any length.
    template<class Visit>
    bool EachEdge(const Visit& visit) const
    {
        switch (form) {
        case Form::Point:
            return true;
        case Form::Line:
            return visit(axes[0]);
        case Form::Box:
            return visit(axes[0]) && visit(axes[1]) && visit(axes[2]);
        case Form::Triangle:
            return visit(axes[1] - axes[0]) && visit(axes[2] - axes[1]) && visit(axes[0] - axes[2]);
        case Form::Hull:
            for (Vec3 edge : shape->hull->edges)
                if (!visit(axes[0] * edge.x + axes[1] * edge.y + axes[2] * edge.z))
                    return false;
        }
        return true;
    }
};

/// The simplex of GJK: up to four points of the Minkowski difference of two cores, closing in on the origin.
struct Simplex
{
    struct Corner
    {
        Exact difference;
        Vec3 onSecond;
    };
    int count = 0;
    union {
        Corner corners[4]; // In a union, so that nobody pays for clearing those that it hasn't.
    };
    double weights[4];

    Simplex() {}

    /// Keeps only the corners around its point nearest to zero, and weighs them. Gives that point.
    Exact Reduce()
    {
        Part part{count, {0, 1, 2, 3}, {}};
        const Exact nearest = count == 1 ? Nearest<1>(part)
            : count == 2                 ? Nearest<2>(part)
            : count == 3                 ? Nearest<3>(part)
                                         : Nearest<4>(part);
        count = part.count;
        for (int i = 0; i < count; ++i) {
            corners[i] = corners[part.corners[i]];
            weights[i] = part.weights[i];
        }
        return nearest;
    }

private:
    /// Some of the corners, by number.
    struct Part
    {
        int count;
        int corners[4];
        double weights[4];
    };

    template<int count>
    Exact Nearest(Part& part) const
    {
        if constexpr (count == 1) {
            part.weights[0] = 1;
            return corners[part.corners[0]].difference;
        } else {
            Exact nearest;
            if (Weigh<count>(part)) {
                for (int i = 0; i < count; ++i)
                    nearest = nearest + corners[part.corners[i]].difference * part.weights[i];
                return nearest;
            }
            // The nearest point lies on a side that zero is beyond.
            Part best{};
            double least = 0;
            for (int i = 0; i < count; ++i) {
                if (part.weights[i] > 0)
                    continue;
                Part side{count - 1, {}, {}};
                for (int k = 0; k < count - 1; ++k)
                    side.corners[k] = part.corners[k + (k >= i)];
                const Exact point = Nearest<count - 1>(side);
                if (const double squared = Dot(point, point); best.count == 0 || squared < least) {
                    best = side;
                    nearest = point;
                    least = squared;
                }
            }
            part = best;
            return nearest;
        }
    }

    /// The barycentric coordinates of the origin; false if it is beyond some of them, or if they lie too flat
    /// to tell.
    template<int count>
    bool Weigh(Part& part) const
    {
        const Exact a = corners[part.corners[0]].difference, b = corners[part.corners[1]].difference;
        const Exact ab = b - a;
        if constexpr (count == 2)
            return Weights<2>(part, Dot(ab, ab), {-Dot(a, ab)}, 0);
        const Exact c = corners[part.corners[2]].difference, ac = c - a;
        if constexpr (count == 3) {
            const Exact normal = Cross(ab, ac);
            return Weights<3>(part, Dot(normal, normal), {Dot(Cross(c, a), normal), Dot(Cross(a, b), normal)},
                1e-14 * Dot(ab, ab) * Dot(ac, ac));
        }
        const Exact ad = corners[part.corners[3]].difference - a;
        const double volume = Dot(ab, Cross(ac, ad)), sign = volume < 0 ? -1 : 1;
        return Weights<4>(part, volume * sign,
            {-Dot(a, Cross(ac, ad)) * sign, -Dot(a, Cross(ad, ab)) * sign, -Dot(a, Cross(ab, ac)) * sign},
            1e-9 * std::sqrt(Dot(ab, ab) * Dot(ac, ac) * Dot(ad, ad)));
    }
    /// All but the first are given; the first has what they leave of 1.
    template<int count>
    static bool Weights(Part& part, double whole, const double (&others)[count - 1], double flat)
    {
        std::fill_n(part.weights, count, 0);
        if (!(whole > flat))
            return false;
        double rest = 1;
        bool isInside = true;
        for (int i = 1; i < count; ++i) {
            part.weights[i] = others[i - 1] / whole;
            rest -= part.weights[i];
            isInside &= part.weights[i] > 0;
        }
        part.weights[0] = rest;
        return isInside && rest > 0;
    }
};

/// The way from the second core to the first where they are nearest; none when they meet.
struct CoreGap
{
    double distance = 0;
    Vec3 normal, onSecond;
};

/// GJK (Gilbert, Johnson and Keerthi). When they are farther apart than `upTo`, it gives any distance above
/// that.
CoreGap Gjk(const Core& a, const Core& b, double upTo)
{
    Simplex simplex;
    Exact way = Exact(a.centre) - Exact(b.centre);
    if (a.form == Core::Form::Triangle || b.form == Core::Form::Triangle || Dot(way, way) < 1e-12)
        way = Exact(a.Support(Vec3::Right)) - Exact(b.Support(Vec3::Left));
    if (Dot(way, way) < 1e-12)
        way = {0, 1, 0};
    double squared = Dot(way, way);
    for (int i = 0; i < 64; ++i) {
        const Vec3 toward = Vec3(way * (1 / std::sqrt(squared)));
        const Vec3 onFirst = a.Support(-toward), onSecond = b.Support(toward);
        const Exact difference = Exact(onFirst) - Exact(onSecond);
        const double apart = Dot(difference, way);
        if (apart > 0 && apart * apart > upTo * upTo * squared)
            return {apart / std::sqrt(squared), toward, onSecond};
        const bool isKnown =
            std::any_of(simplex.corners, simplex.corners + simplex.count, [&](const Simplex::Corner& corner) {
                const Exact d = corner.difference - difference;
                return Dot(d, d) == 0;
            });
        if (isKnown || (simplex.count > 0 && squared - apart <= squared * 1e-7))
            break;
        simplex.corners[simplex.count++] = {difference, onSecond};
        const Exact next = simplex.Reduce();
        const double nextSquared = Dot(next, next);
        if (simplex.count == 4 || nextSquared < 1e-14)
            return {};
        const bool isStuck = i > 0 && nextSquared >= squared;
        way = next;
        squared = nextSquared;
        if (isStuck)
            break;
    }
    Exact onSecond;
    for (int i = 0; i < simplex.count; ++i)
        onSecond = onSecond + Exact(simplex.corners[i].onSecond) * simplex.weights[i];
    const double distance = std::sqrt(squared);
    return {distance, Vec3(way * (1 / distance)), Vec3(onSecond)};
}

/// The separating axis test: tries all directions that can part the two cores. Gives the widest gap, and its
/// direction as the normal. They overlap if it is negative: so far must the first go along the normal to come
/// free. The search ends early at a gap above `enough`.
float Separation(const Core& a, const Core& b, Vec3& normal, float enough = Unlimited)
{
    float best = -Unlimited;
    const auto tryOne = [&](Vec3 axis, float advantage) {
        const float apart = Dot(axis, a.Support(-axis) - b.Support(axis));
        if (apart > best + advantage) {
            best = apart;
            normal = axis;
        }
        return best <= enough;
    };
    const auto tryBoth = [&](Vec3 axis, float advantage) {
        return tryOne(axis, advantage) && tryOne(-axis, advantage);
    };
    const auto tryFace = [&](Vec3 axis) { return tryBoth(axis, 0); };
    const auto tryEdges = [&](Vec3 edge) {
        return b.EachEdge([&](Vec3 other) {
            const Vec3 across = Cross(edge, other);
            const float squared = across.LengthSquared();
            if (squared <= 1e-6f * edge.LengthSquared() * other.LengthSquared())
                return true;
            // Where faces do as well, they are what is meant.
            return tryBoth(across / std::sqrt(squared), 1e-5f);
        });
    };
    const bool triedAll = b.EachFace(tryFace) && a.EachFace(tryFace) && a.EachEdge(tryEdges);
    if (triedAll && best == -Unlimited) {
        // Points and lines in one another: any way across is as good.
        Vec3 line = Vec3::Right;
        const auto takeLine = [&](Vec3 edge) {
            line = edge.LengthSquared() > 0 ? edge : line;
            return true;
        };
        a.EachEdge(takeLine);
        b.EachEdge(takeLine);
        tryBoth(UnitNormal(Cross(line, std::abs(line.y) < 0.9f * line.Length() ? Vec3::Up : Vec3::Right)), 0);
    }
    return best;
}

/// Nearer cores are measured along normals, as the way between them is noise.
constexpr float noWay = 1e-4f;

ShapeGap GapOf(Core a, const Core& b, float upTo)
{
    const float round = a.radius + b.radius;
    CoreGap gap = Gjk(a, b, double(upTo) + round);
    if (gap.distance < noWay) {
        Vec3 normal;
        const float apart = Separation(a, b, normal);
        a.centre += normal * (2 * noWay - apart);
        gap = Gjk(a, b, Unlimited);
        gap.distance = apart;
        gap.normal = normal;
    }
    return {float(gap.distance - round), gap.normal, gap.onSecond + gap.normal * b.radius};
}

bool AreWithin(const Core& a, const Core& b, float gap)
{
    const float reach = a.radius + b.radius + gap;
    const double apart = Gjk(a, b, std::max(reach, 0.0f)).distance;
    if (reach >= 0 || apart > 0)
        return apart <= reach;
    // Mostly they overlap by far more than asked, which is cheaper to see than how deep.
    Core smaller = a, other = b;
    if ((smaller.Shrink(-reach) || other.Shrink(-reach)) && Gjk(smaller, other, 0).distance == 0)
        return true;
    Vec3 normal;
    return Separation(a, b, normal, reach) <= reach;
}

/// How far a point is from a shape with a closed formula, or from a hull.
ShapeGap GapOfPoint(Vec3 point, const Shape& shape, float upTo)
{
    switch (shape.kind) {
    case Shape::Kind::Box: {
        const Vec3 local = shape.rotation.Inverse() * (point - shape.position);
        const Vec3 nearest = Max(-shape.size, Min(shape.size, local));
        const Vec3 away = local - nearest;
        if (const float distance = away.Length(); distance > 1e-6f)
            return {distance, shape.rotation * (away / distance), shape.position + shape.rotation * nearest};
        const Vec3 depth = shape.size - Abs(local);
        const int axis = depth.x <= depth.y && depth.x <= depth.z ? 0 : depth.y <= depth.z ? 1 : 2;
        Vec3 normal;
        normal[axis] = Sign(local[axis]);
        normal = shape.rotation * normal;
        return {-depth[axis], normal, point + normal * depth[axis]};
    }
    case Shape::Kind::Sphere:
    case Shape::Kind::Capsule: {
        Vec3 centre = shape.position, normal = Vec3::Up;
        if (shape.kind == Shape::Kind::Capsule) {
            const Vec3 axis = shape.rotation * Vec3::Up;
            centre += axis * Clamp(Dot(point - centre, axis), -shape.reach, shape.reach);
            normal = shape.rotation * Vec3::Right;
        }
        const Vec3 away = point - centre;
        const float distance = away.Length();
        if (distance > 1e-6f)
            normal = away / distance;
        return {distance - shape.radius, normal, centre + normal * shape.radius};
    }
    default:
        break;
    }
    Shape single;
    single.position = point;
    single.radius = 0;
    ShapeGap gap = GapOf(Core(single, shape.position), Core(shape, shape.position), upTo);
    gap.point += shape.position;
    return gap;
}

/// Calls `visit(core)` for the triangles of a mesh that come near a shape; places count from that shape.
template<class Visit>
void EachTriangleNear(const Shape& shape, float distance, const Shape& mesh, const Visit& visit)
{
    Bounds near = shape.Bounds();
    near.Grow(2 * distance);
    near.center -= mesh.position;
    const Affine toWorld = Affine::From(mesh.position - shape.position, mesh.rotation, mesh.size);
    const Affine toMesh =
        Affine::From({}, {}, Divide(Vec3::One, mesh.size)) * Affine::From({}, mesh.rotation.Inverse());
    mesh.mesh->EachIn(near.Transformed(toMesh), [&](int triangle) {
        const auto corner = [&](int i) { return toWorld.Point(mesh.mesh->Corner(triangle, i)); };
        const Core core(corner(0), corner(1), corner(2));
        if (Cross(core.axes[1] - core.axes[0], core.axes[2] - core.axes[0]).LengthSquared() > 0)
            visit(core);
    });
}

ShapeGap GapToTriangle(const Core& own, const Core& triangle, float upTo)
{
    if (own.form != Core::Form::Point)
        return GapOf(own, triangle, upTo);
    const Vec3 nearest = ClosestOnTriangle(triangle.axes[0], triangle.axes[1], triangle.axes[2], own.centre);
    const Vec3 away = own.centre - nearest;
    const float distance = away.Length();
    Vec3 normal = away / distance;
    if (distance < 1e-6f)
        triangle.EachFace([&](Vec3 face) {
            normal = face;
            return true;
        });
    return {distance - own.radius, normal, nearest};
}

ShapeGap GapToMesh(const Shape& shape, const Shape& mesh, float upTo)
{
    const Core own(shape, shape.position);
    // No triangle can matter that is farther than any one corner.
    const Vec3 corner = Affine::From(mesh.position, mesh.rotation, mesh.size).Point(mesh.mesh->Corner(0, 0));
    const Bounds bounds = shape.Bounds();
    upTo = std::min(upTo, Distance(corner, bounds.center) + bounds.extents.Length());
    ShapeGap best;
    for (float reach = 0.1f; best.distance > reach / 4; reach *= 4) {
        EachTriangleNear(shape, std::min(upTo, reach), mesh, [&](const Core& triangle) {
            const ShapeGap gap = GapToTriangle(own, triangle, std::min(upTo, best.distance));
            if (gap.distance < best.distance)
                best = gap;
        });
        if (reach >= upTo)
            break;
    }
    best.point += shape.position;
    return best;
}

/// The normal of a flat face that was hit, without the noise of the search.
Vec3 Straightened(Vec3 normal, const Core& own, const Core& other)
{
    Vec3 result = UnitNormal(normal);
    const auto isIt = [&](Vec3 face) {
        if (Cross(face, normal).LengthSquared() > 1e-6f)
            return true;
        result = face * Sign(Dot(face, normal));
        return false;
    };
    other.EachFace(isIt) && own.EachFace(isIt);
    return result;
}

/// Conservative advancement: moves a core until it touches another, and each step goes as far as the gap
/// allows.
bool CastCore(const Core& start, const Core& other, Vec3 direction, float length, ShapeHit& hit)
{
    constexpr float closeEnough = 1e-3f; ///< The rest is extrapolated.
    constexpr float sliding = 1e-4f;     ///< Slower approach is moving along a surface.
    if (AreWithin(start, other, -Shape::touch)) {
        hit.startsInside = true;
        return false;
    }
    Core moved = start;
    float way = 0;
    for (int i = 0; i < 64; ++i) {
        const ShapeGap gap = GapOf(moved, other, Unlimited);
        const float approach = -Dot(direction, gap.normal);
        if (approach <= (gap.distance < closeEnough ? sliding : 0))
            return false;
        if (gap.distance < closeEnough) {
            if (gap.distance > 0 && approach > 0.1f)
                way += gap.distance / approach;
            hit = {way, gap.point, Straightened(gap.normal, start, other)};
            return way <= length;
        }
        way += (gap.distance - closeEnough * 0.7f) / approach;
        if (!(way <= length))
            return false;
        moved.centre = start.centre + direction * way;
    }
    return false;
}

bool CastAtMesh(
    const Shape& shape, Vec3 direction, float length, const Shape& mesh, ShapeHit& hit, bool bothSides)
{
    const Core own(shape, shape.position);
    const Bounds bounds = shape.Bounds();
    const Quat turn = mesh.rotation.Inverse();
    const Vec3 margin =
        Bounds{{}, bounds.extents + Vec3{0.001f, 0.001f, 0.001f}}.Transformed(Affine::From({}, turn)).extents;
    const Affine toWorld = Affine::From(mesh.position - shape.position, mesh.rotation, mesh.size);
    bool isHit = false, startsInside = false;
    mesh.mesh->EachAlong(Divide(turn * (bounds.center - mesh.position), mesh.size),
        Divide(turn * direction, mesh.size), length, Divide(margin, Abs(mesh.size)), [&](int triangle) {
            const auto corner = [&](int i) { return toWorld.Point(mesh.mesh->Corner(triangle, i)); };
            const Core core(corner(0), corner(1), corner(2));
            const Vec3 normal = Cross(core.axes[1] - core.axes[0], core.axes[2] - core.axes[0]);
            const bool isMirrored = mesh.size.x * mesh.size.y * mesh.size.z < 0;
            const float approach = -Dot(normal, direction) * (isMirrored ? -1 : 1);
            if (startsInside || !(normal.LengthSquared() > 0) ||
                (!bothSides && approach <= 1e-4f * normal.Length()))
                return;
            ShapeHit found;
            if (CastCore(own, core, direction, length, found)) {
                hit = found;
                hit.point += shape.position;
                length = found.distance;
                isHit = true;
            }
            startsInside |= found.startsInside;
        });
    hit.startsInside = startsInside;
    return isHit && !startsInside;
}

} // namespace

ShapeGap Shape::Gap(const Shape& other, float upTo) const
{
    if (!IsSolid() || !other.IsSolid())
        return {};
    if (!other.IsConvex())
        return GapToMesh(Convex(), other, upTo);
    const bool isTurned = !IsConvex() || (other.kind == Kind::Sphere && kind != Kind::Sphere);
    if (isTurned) {
        ShapeGap gap = other.Gap(*this, upTo);
        gap.point += gap.normal * gap.distance;
        gap.normal = -gap.normal;
        return gap;
    }
    ShapeGap gap;
    if (kind == Kind::Sphere) {
        gap = GapOfPoint(position, other, upTo + radius);
        gap.distance -= radius;
        return gap;
    }
    gap = GapOf(Core(*this, other.position), Core(other, other.position), upTo);
    gap.point += other.position;
    return gap;
}

bool Shape::IsWithin(const Shape& other, float gap) const
{
    if (!IsSolid() || !other.IsSolid())
        return false;
    if (!IsConvex() && other.IsConvex())
        return other.IsWithin(*this, gap);
    if (!other.IsConvex()) {
        const Shape own = Convex();
        const Core core(own, position);
        bool isNear = false;
        EachTriangleNear(own, std::max(gap, 0.0f), other, [&](const Core& triangle) {
            isNear = isNear ||
                (core.form == Core::Form::Point ? GapToTriangle(core, triangle, gap).distance <= gap
                                                : AreWithin(core, triangle, gap));
        });
        return isNear;
    }
    if (kind == Kind::Sphere && other.kind != Kind::Hull)
        return GapOfPoint(position, other, gap + radius).distance <= gap + radius;
    if (other.kind == Kind::Sphere && kind != Kind::Hull)
        return other.IsWithin(*this, gap);
    return AreWithin(Core(*this, other.position), Core(other, other.position), gap);
}

bool Shape::Cast(Vec3 direction, float length, const Shape& other, ShapeHit& hit, bool bothSides) const
{
    hit.startsInside = false;
    if (!IsSolid() || !other.IsSolid())
        return false;
    const Shape own = Convex();
    if (!other.IsConvex())
        return CastAtMesh(own, direction, length, other, hit, bothSides);
    if (!CastCore(Core(own, other.position), Core(other, other.position), direction, length, hit))
        return false;
    hit.point += other.position;
    return true;
}

}
