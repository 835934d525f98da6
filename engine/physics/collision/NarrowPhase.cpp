#include "engine/physics/collision/NarrowPhase.h"
#include "engine/physics/collision/ContactPoints.h"
#include "engine/physics/shapes/ShapeMaths.h"
#include "engine/physics/shapes/Solid.h"
#include <BulletCollision/BroadphaseCollision/btCollisionAlgorithm.h>
#include <BulletCollision/CollisionDispatch/btBoxBoxDetector.h>
#include <BulletCollision/CollisionDispatch/btCollisionObjectWrapper.h>
#include <BulletCollision/CollisionShapes/btBoxShape.h>

namespace engine {

namespace {

constexpr float sameSpot = 0.03f;

/// For the warm start: the impulses of the step before, by where they acted.
class FormerPoints
{
public:
    explicit FormerPoints(const btPersistentManifold& manifold) : count(manifold.getNumContacts())
    {
        for (int i = 0; i < count; ++i)
            points[i] = manifold.getContactPoint(i);
    }

    void GiveTo(btManifoldPoint& point) const
    {
        // The spot stays the same on what slides, but not on what it slides over.
        float nearest = sameSpot * sameSpot;
        for (int i = 0; i < count; ++i) {
            const float distance = std::min((point.m_localPointA - points[i].m_localPointA).length2(),
                (point.m_localPointB - points[i].m_localPointB).length2());
            if (distance >= nearest)
                continue;
            nearest = distance;
            point.m_appliedImpulse = points[i].m_appliedImpulse;
            point.m_appliedImpulseLateral1 = points[i].m_appliedImpulseLateral1;
            point.m_appliedImpulseLateral2 = points[i].m_appliedImpulseLateral2;
        }
    }

private:
    int count;
    std::array<btManifoldPoint, 4> points;
};

/// Writes the points between two solids.
class PointWriter : public btDiscreteCollisionDetectorInterface::Result
{
public:
    PointWriter(btPersistentManifold& manifold, float slack = 0)
        : manifold(manifold),
          slack(slack),
          former(manifold),
          toA(manifold.getBody0()->getWorldTransform()),
          toB(manifold.getBody1()->getWorldTransform())
    {
        manifold.clearManifold();
    }

    void setShapeIdentifiersA(int, int) override {}
    void setShapeIdentifiersB(int, int) override {}
    void addContactPoint(const btVector3& normal, const btVector3& onB, btScalar distance) override
    {
        if (distance > slack)
            return;
        const btVector3 onA = onB + normal * distance;
        btManifoldPoint point(toA.invXform(onA), toB.invXform(onB), normal, distance);
        point.m_positionWorldOnA = onA;
        point.m_positionWorldOnB = onB;
        btPlaneSpace1(normal, point.m_lateralFrictionDir1, point.m_lateralFrictionDir2);
        former.GiveTo(point);
        manifold.addManifoldPoint(point);
    }
    /// Between the shapes as they are, without the margin that the library sees.
    void Add(const ContactPoints::Point& point)
    {
        addContactPoint(ToBullet(point.normal), ToBullet(point.onSecond), point.distance - 2 * Solid::margin);
    }

private:
    btPersistentManifold& manifold;
    float slack;
    FormerPoints former;
    const btTransform &toA, &toB;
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

void FindForBoxes(const Solid& a, const Solid& b, PointWriter& points)
{
    btBoxBoxDetector detector(
        static_cast<const btBoxShape*>(a.form.get()), static_cast<const btBoxShape*>(b.form.get()));
    btDiscreteCollisionDetectorInterface::ClosestPointInput input;
    input.m_transformA = a.object.getWorldTransform();
    input.m_transformB = b.object.getWorldTransform();
    detector.getClosestPoints(input, points, nullptr);
}

/// The library's collision algorithm for a pair of solids. A hollow mesh can be touched on several sides, of
/// which each has its own contact manifold.
class Algorithm : public btCollisionAlgorithm
{
public:
    explicit Algorithm(const btCollisionAlgorithmConstructionInfo& info) : btCollisionAlgorithm(info) {}
    ~Algorithm() override
    {
        for (btPersistentManifold* side : sides)
            if (side)
                m_dispatcher->releaseManifold(side);
    }

    void processCollision(const btCollisionObjectWrapper* wrappedA, const btCollisionObjectWrapper* wrappedB,
        const btDispatcherInfo&, btManifoldResult*) override
    {
        const btCollisionObject &objectA = *wrappedA->getCollisionObject(),
                                &objectB = *wrappedB->getCollisionObject();
        const Solid &a = Solid::Of(objectA), &b = Solid::Of(objectB);
        if (!sides[0])
            sides[0] = m_dispatcher->getNewManifold(&objectA, &objectB);
        const float slack = std::max(a.slack, b.slack);
        if (slack < Solid::margin && a.shape.kind == Shape::Kind::Box && b.shape.kind == Shape::Kind::Box) {
            PointWriter points(*sides[0]);
            FindForBoxes(a, b, points);
            return;
        }
        ContactPoints touches(2 * Solid::margin + slack);
        touches.Find(a.shape, b.shape);
        std::span<const ContactPoints::Point> points = touches.Points();
        std::array<bool, mostPoints> isTaken{};
        for (btPersistentManifold*& side : sides) {
            const ContactPoints::Point* first = nullptr;
            for (size_t i = 0; i < points.size(); ++i)
                if (!isTaken[i] && (!first || points[i].distance < first->distance))
                    first = &points[i];
            if (!side && !first)
                return;
            if (!side)
                side = m_dispatcher->getNewManifold(&objectA, &objectB);
            PointWriter writer(*side, slack);
            if (!first)
                continue;
            size_t count = 0;
            std::array<ContactPoints::Point, mostPoints> together;
            for (size_t i = 0; i < points.size(); ++i)
                if (!isTaken[i] && Dot(points[i].normal, first->normal) > sameSide) {
                    isTaken[i] = true;
                    together[count++] = points[i];
                }
            const Solid& moving = a.shape.kind == Shape::Kind::Mesh ? b : a;
            for (const ContactPoints::Point& point :
                Outermost({together.data(), count}, moving.shape.rotation))
                writer.Add(point);
        }
    }
    btScalar calculateTimeOfImpact(
        btCollisionObject*, btCollisionObject*, const btDispatcherInfo&, btManifoldResult*) override
    {
        return 1;
    }
    void getAllContactManifolds(btManifoldArray& all) override
    {
        for (btPersistentManifold* side : sides)
            if (side)
                all.push_back(side);
    }

    struct Maker : btCollisionAlgorithmCreateFunc
    {
        btCollisionAlgorithm* CreateCollisionAlgorithm(btCollisionAlgorithmConstructionInfo& info,
            const btCollisionObjectWrapper*, const btCollisionObjectWrapper*) override
        {
            return new (info.m_dispatcher1->allocateCollisionAlgorithm(sizeof(Algorithm))) Algorithm(info);
        }
    };

private:
    static constexpr float sameSide = 0.8f;
    static constexpr size_t mostPoints = ContactPoints::most;
    std::array<btPersistentManifold*, 3> sides{};
};

}

void UseOwnNarrowPhase(btCollisionDispatcher& dispatcher)
{
    static Algorithm::Maker maker;
    const int kinds[] = {
        BOX_SHAPE_PROXYTYPE, SPHERE_SHAPE_PROXYTYPE, CAPSULE_SHAPE_PROXYTYPE, CONVEX_HULL_SHAPE_PROXYTYPE};
    for (int own : kinds)
        for (int other : kinds)
            dispatcher.registerCollisionCreateFunc(own, other, &maker);
}

}
