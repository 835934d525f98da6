#include "engine/physics/collision/NarrowPhase.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/physics/collision/ColliderTree.h"
#include "engine/physics/collision/ContactPoints.h"
#include "engine/physics/collision/Pairs.h"
#include "engine/physics/dynamics/Body.h"
#include "engine/physics/shapes/ShapeMaths.h"
#include <BulletCollision/CollisionDispatch/btBoxBoxDetector.h>
#include <BulletCollision/CollisionShapes/btBoxShape.h>

namespace engine {

namespace {

btVector3 ToBullet(Vec3 v) { return {v.x, v.y, v.z}; }
Vec3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }

/// The library's test for two boxes, which finds points only where they overlap: it gets them with their
/// margins.
class BoxPair : btDiscreteCollisionDetectorInterface::Result
{
public:
    BoxPair(Solid& a, Solid& b, std::vector<Manifold>& manifolds) : a(a), b(b), manifolds(manifolds) {}

    void Find()
    {
        static btBoxShape boxA({1, 1, 1}), boxB({1, 1, 1});
        btDiscreteCollisionDetectorInterface::ClosestPointInput input;
        Describe(a.shape, boxA, input.m_transformA);
        Describe(b.shape, boxB, input.m_transformB);
        btBoxBoxDetector(&boxA, &boxB).getClosestPoints(input, *this, nullptr);
    }

private:
    static void Describe(const Shape& shape, btBoxShape& box, btTransform& pose)
    {
        box.setImplicitShapeDimensions(
            ToBullet(shape.size + Vec3::One * (Solid::margin - box.getMarginNV())));
        const Quat turn = shape.rotation;
        pose = btTransform(btQuaternion(turn.x, turn.y, turn.z, turn.w), ToBullet(shape.position));
    }

    void setShapeIdentifiersA(int, int) override {}
    void setShapeIdentifiersB(int, int) override {}
    void addContactPoint(const btVector3& normal, const btVector3& onB, btScalar distance) override
    {
        if (!std::exchange(isFound, true))
            manifolds.push_back({&a, &b, 0});
        manifolds.back().Add(
            FromBullet(normal), FromBullet(onB - normal * Solid::margin), distance + 2 * Solid::margin);
    }

    Solid &a, &b;
    std::vector<Manifold>& manifolds;
    bool isFound = false;
};

/// Manifold reduction: four points are enough to stand on. Those farthest out along the body's own axes stay
/// the same while it slides over other triangles.
std::span<const ContactPoints::Point> Outermost(std::span<ContactPoints::Point> points, Quat rotation)
{
    if (points.size() <= 4)
        return points;
    const Vec3 normal = points[0].normal;
    const Vec3 local = Abs(rotation.Inverse() * normal);
    const Vec3 up = local.x <= local.y && local.x <= local.z ? Vec3::Right
        : local.y <= local.z                                 ? Vec3::Up
                                                             : Vec3::Forward;
    const Vec3 u = Normalize(ProjectOnPlane(rotation * up, normal)), v = Cross(normal, u);
    size_t kept = 0;
    for (const Vec3 direction : {u + v, v - u, -u - v, u - v}) {
        const auto farthest = std::max_element(points.begin() + kept, points.end(),
            [&](const ContactPoints::Point& a, const ContactPoints::Point& b) {
                return Dot(a.onSecond, direction) < Dot(b.onSecond, direction);
            });
        std::swap(points[kept++], *farthest);
    }
    return points.first(kept);
}

void FindTouches(Solid& a, Solid& b, std::vector<Manifold>& manifolds)
{
    constexpr int mostSides = 3;
    constexpr float sameSide = 0.8f;
    const float slack = std::max(a.slack, b.slack);
    if (slack < Solid::margin && a.shape.kind == Shape::Kind::Box && b.shape.kind == Shape::Kind::Box)
        return BoxPair(a, b, manifolds).Find();

    static ContactPoints touches; // Too large to be made for each pair.
    std::span<ContactPoints::Point> rest = touches.Between(a.shape, b.shape, 2 * Solid::margin + slack);
    const Quat rotation = (a.shape.kind == Shape::Kind::Mesh ? b : a).shape.rotation;
    for (int side = 0; side < mostSides && !rest.empty(); ++side) {
        const Vec3 normal = std::ranges::min_element(rest, {}, &ContactPoints::Point::distance)->normal;
        const auto others = std::partition(rest.begin(), rest.end(),
            [&](const ContactPoints::Point& point) { return Dot(point.normal, normal) > sameSide; });
        if (others == rest.begin())
            return; // The normal is no number.
        manifolds.push_back({&a, &b, side});
        for (const ContactPoints::Point& point : Outermost({rest.begin(), others}, rotation))
            manifolds.back().Add(point.normal, point.onSecond, point.distance);
        rest = {others, rest.end()};
    }
}

bool Yields(const Solid& solid) { return solid.body && !solid.body->owner.Kinematic(); }

/// The shortest way on which a thing gets out of what it has sunk into.
Vec3 WayOut(const Solid& thing, std::span<const Manifold> manifolds)
{
    const Manifold::Point* deepest = &manifolds[0].points[0];
    for (const Manifold& manifold : manifolds)
        for (const Manifold::Point& point : std::span(manifold.points).first(manifold.count))
            if (point.gap < deepest->gap)
                deepest = &point;
    return deepest->normal * (&thing == manifolds[0].a ? -1.0f : 1.0f) * std::min(deepest->gap, 0.0f);
}

/// Whether it would only get into something else that doesn't yield.
bool IsShut(const Solid& thing, const Solid& fitting, Vec3 wayOut)
{
    constexpr float tight = 0.01f, opposite = 0.7f;
    Shape shape = thing.shape;
    shape.position += wayOut;
    bool isShut = false;
    ColliderTree::EachIn(ColliderTree::Among::Solid, shape.Bounds(), [&](int place) {
        const ColliderTree::Entry& entry = ColliderTree::At(place);
        const Solid* other = entry.collider->known.solid.get();
        if (!other || other == &fitting || Yields(*other) || !Pairs::MayTouch(thing, *other))
            return true;
        const ShapeGap gap = shape.Gap(entry.shape, 0);
        isShut = gap.distance < -tight && Dot(gap.normal, wayOut) < -opposite * wayOut.Length();
        return !isShut;
    });
    return isShut;
}

/// A box that goes on beyond the side that looks there.
Shape Lengthened(Shape box, Vec3 way)
{
    constexpr float by = 1;
    const Vec3 local = box.rotation.Inverse() * way, far = Abs(local);
    const Vec3 side = far.x > far.y && far.x > far.z ? Vec3::Right : far.y > far.z ? Vec3::Up : Vec3::Forward;
    box.size += side * (by / 2);
    box.position += box.rotation * side * std::copysign(by / 2, Dot(local, side));
    return box;
}

/// How it gets out of what it has sunk into at a side that is free, if the shortest way is shut; else
/// nothing. Out of furniture it gets at any side, but never through a wall or the floor.
std::span<const Manifold> FindAside(Solid& a, Solid& b, Solid& fitting, Vec3 shutWay)
{
    constexpr int mostShut = 4;
    static std::vector<Manifold> touches; // It keeps its memory, as a wedged thing asks in each step.
    const Solid& thing = &fitting == &a ? b : a;
    const float farthest = fitting.body ? Unlimited : thing.shape.Bounds().extents.Length();
    const Shape whole = fitting.shape;
    bool isFree = false;
    for (int shut = 0; shut < mostShut && !isFree; ++shut) {
        fitting.shape = Lengthened(fitting.shape, shutWay);
        touches.clear();
        FindTouches(a, b, touches);
        if (touches.empty() || (shutWay = WayOut(thing, touches)).Length() > farthest)
            break;
        isFree = !IsShut(thing, fitting, shutWay);
    }
    fitting.shape = whole;
    return isFree ? std::span<const Manifold>(touches) : std::span<const Manifold>();
}

}

void FindManifolds(Solid& a, Solid& b, std::vector<Manifold>& manifolds)
{
    constexpr float deep = 0.01f;
    const size_t first = manifolds.size();
    FindTouches(a, b, manifolds);
    Solid &thing = Yields(a) ? a : b, &fitting = Yields(a) ? b : a;
    if (manifolds.size() == first || Yields(fitting) || fitting.shape.kind != Shape::Kind::Box ||
        !thing.body->joints.empty())
        return;
    const Vec3 shortest = WayOut(thing, std::span(manifolds).subspan(first));
    if (shortest.LengthSquared() < deep * deep || !IsShut(thing, fitting, shortest))
        return;
    // A stove would press a plate into the floor for good, and a wardrobe keep a toy between itself and the
    // wall.
    if (const std::span<const Manifold> aside = FindAside(a, b, fitting, shortest); !aside.empty()) {
        manifolds.erase(manifolds.begin() + first, manifolds.end());
        manifolds.insert(manifolds.end(), aside.begin(), aside.end());
    }
}

}
