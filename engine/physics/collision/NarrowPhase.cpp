#include "engine/physics/collision/NarrowPhase.h"
#include "engine/physics/collision/ContactPoints.h"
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

}

void FindManifolds(Solid& a, Solid& b, std::vector<Manifold>& manifolds)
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

}
