/*
 * Finds contact points between solids anew and leaves them in Bullet's manifolds. Register puts
 * Algorithm in charge of box pairs and of round shapes against convex ones, where Find writes the
 * points through PointWriter. Pairs with a hull or mesh and nothing round stay with the library,
 * but Near empties their manifold first. Both ways copy the former points before clearing and pass
 * their impulses on by position. Register has to run before pairs get their algorithm, as a pair
 * keeps the one it has.
 */
#include "engine/physics/TouchFinder.h"
#include "engine/physics/Solid.h"
#include <BulletCollision/BroadphaseCollision/btCollisionAlgorithm.h>
#include <BulletCollision/CollisionDispatch/btBoxBoxDetector.h>
#include <BulletCollision/CollisionDispatch/btCollisionObjectWrapper.h>
#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btPolyhedralConvexShape.h>

namespace engine {

namespace {

constexpr float sameSpot = 0.03f;

/// The impulses of the step before, by where they acted.
class FormerPoints
{
public:
    explicit FormerPoints(const btPersistentManifold& manifold) : count(manifold.getNumContacts())
    {
        for (int i = 0; i < count; ++i)
            points[i] = manifold.getContactPoint(i);
    }

    // Takes the impulses of the closest former point that is less than sameSpot away on either
    // solid. With former points 0.02 and then 0.01 away, the first passes (0.0004 < 0.0009) and
    // the second replaces it (0.0001 < 0.0004). With none that close, the point keeps what it has.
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
    // A btPersistentManifold holds at most four.
    std::array<btManifoldPoint, 4> points;
};

/// Writes the points between two solids.
class PointWriter : public btDiscreteCollisionDetectorInterface::Result
{
public:
    PointWriter(btPersistentManifold& manifold)
        : manifold(manifold),
          former(manifold),
          toA(manifold.getBody0()->getWorldTransform()),
          toB(manifold.getBody1()->getWorldTransform())
    {
        // Only now, after the initialiser list has copied the former points.
        manifold.clearManifold();
    }

    void setShapeIdentifiersA(int, int) override {}
    void setShapeIdentifiersB(int, int) override {}
    void addContactPoint(const btVector3& normal, const btVector3& onB, btScalar distance) override
    {
        if (distance > 0)
            return;
        // The normal points from B to A, and a negative distance means overlap: with the normal
        // straight up, onB at height 0 and a distance of -0.01, onA lies at -0.01.
        const btVector3 onA = onB + normal * distance;
        btManifoldPoint point(toA.invXform(onA), toB.invXform(onB), normal, distance);
        point.m_positionWorldOnA = onA;
        point.m_positionWorldOnB = onB;
        // These directions depend on the normal alone, so while it stays the same, the former
        // sideways impulses still fit them.
        btPlaneSpace1(normal, point.m_lateralFrictionDir1, point.m_lateralFrictionDir2);
        former.GiveTo(point);
        manifold.addManifoldPoint(point);
    }
    /// Between the shapes as they are, without the margin that the library sees.
    void Add(const ShapeGap& gap)
    {
        addContactPoint(ToBullet(gap.normal), ToBullet(gap.point), gap.distance - 2 * Solid::margin);
    }

private:
    btPersistentManifold& manifold;
    FormerPoints former;
    const btTransform &toA, &toB;
};

// The gap at which two shapes, each grown by its margin, just touch.
constexpr float near = 2 * Solid::margin;

ShapeGap Turned(ShapeGap gap)
{
    // The point has to move to the other surface before the normal flips. A point at height 0 with
    // an upward normal and distance 0.02 becomes one at 0.02 with a downward normal.
    gap.point += gap.normal * gap.distance;
    gap.normal = -gap.normal;
    return gap;
}

// A rod lies on its two ends, unless it lies across an edge.
void FindForRod(const Shape& rod, const Shape& other, PointWriter& points, bool isTurned)
{
    // The rod's gaps have normals towards the rod, but the manifold wants them towards its first
    // solid, so they are turned when the rod is the second.
    const auto add = [&](const ShapeGap& gap) { points.Add(isTurned ? Turned(gap) : gap); };
    const Vec3 end = rod.rotation * Vec3{0, rod.reach, 0};
    const ShapeGap ends[] = {Shape::Sphere(rod.position + end, rod.radius).Gap(other),
        Shape::Sphere(rod.position - end, rod.radius).Gap(other)};
    // No part of the rod is farther than 2 * reach from either end, so beyond this sum nothing of
    // it can come near.
    if (std::min(ends[0].distance, ends[1].distance) > near + 2 * rod.reach)
        return;
    for (const ShapeGap& gap : ends)
        if (gap.distance < near)
            add(gap);
    if (Dot(ends[0].normal, ends[1].normal) > 0.9999f)
        return; // Nothing between them is nearer.
    const ShapeGap nearest = rod.Gap(other, near);
    // Has to be clearly nearer than both ends, or it would only repeat one of them.
    if (nearest.distance < near && nearest.distance < std::min(ends[0].distance, ends[1].distance) - 1e-4f)
        add(nearest);
}

void Find(const Solid& a, const Solid& b, btPersistentManifold& manifold)
{
    using Kind = Shape::Kind;
    PointWriter points(manifold);
    const Shape &own = a.shape, &other = b.shape;
    if (own.kind == Kind::Box && other.kind == Kind::Box) {
        // These forms already include the margin, so the detector writes to addContactPoint
        // directly and not through Add, which would subtract it again.
        btBoxBoxDetector detector(
            static_cast<const btBoxShape*>(a.form.get()), static_cast<const btBoxShape*>(b.form.get()));
        btDiscreteCollisionDetectorInterface::ClosestPointInput input;
        input.m_transformA = a.object.getWorldTransform();
        input.m_transformB = b.object.getWorldTransform();
        detector.getClosestPoints(input, points, nullptr);
    } else if (own.kind == Kind::Sphere || other.kind == Kind::Sphere) {
        if (const ShapeGap gap = own.Gap(other, near); gap.distance < near)
            points.Add(gap);
    } else if (own.kind == Kind::Capsule) {
        FindForRod(own, other, points, false);
    } else {
        // Only the second solid can be the capsule here, as Register enters no other pairs.
        FindForRod(other, own, points, true);
    }
}

/// What the library calls for a pair of convex solids.
class Algorithm : public btCollisionAlgorithm
{
public:
    Algorithm(const btCollisionAlgorithmConstructionInfo& info, const btCollisionObjectWrapper* a,
        const btCollisionObjectWrapper* b)
        : btCollisionAlgorithm(info),
          manifold(m_dispatcher->getNewManifold(a->getCollisionObject(), b->getCollisionObject()))
    {}
    // The manifold lives as long as the pair's algorithm, which is how impulses last from one step
    // to the next.
    ~Algorithm() override { m_dispatcher->releaseManifold(manifold); }

    void processCollision(const btCollisionObjectWrapper* a, const btCollisionObjectWrapper* b,
        const btDispatcherInfo&, btManifoldResult*) override
    {
        Find(Solid::Of(*a->getCollisionObject()), Solid::Of(*b->getCollisionObject()), *manifold);
    }
    btScalar calculateTimeOfImpact(
        btCollisionObject*, btCollisionObject*, const btDispatcherInfo&, btManifoldResult*) override
    {
        return 1;
    }
    void getAllContactManifolds(btManifoldArray& all) override { all.push_back(manifold); }

    struct Maker : btCollisionAlgorithmCreateFunc
    {
        btCollisionAlgorithm* CreateCollisionAlgorithm(btCollisionAlgorithmConstructionInfo& info,
            const btCollisionObjectWrapper* a, const btCollisionObjectWrapper* b) override
        {
            // The memory belongs to the dispatcher, which also frees it, so this is never for
            // delete.
            return new (info.m_dispatcher1->allocateCollisionAlgorithm(sizeof(Algorithm)))
                Algorithm(info, a, b);
        }
    };

private:
    btPersistentManifold* manifold;
};

bool IsRound(const Solid& solid)
{
    return solid.shape.kind == Shape::Kind::Sphere || solid.shape.kind == Shape::Kind::Capsule;
}

// With its faces known, a box or hull touches a flat thing in all its corners at once.
void KnowFaces(const Solid& solid)
{
    // Lets boxes and hulls through, for which the cast below holds; a mesh is not polyhedral in
    // the library's sense.
    if (!solid.form->isPolyhedral())
        return;
    auto& form = static_cast<btPolyhedralConvexShape&>(*solid.form);
    if (!form.getConvexPolyhedron())
        form.initializePolyhedralFeatures();
}

}

void TouchFinder::Register(btCollisionDispatcher& dispatcher)
{
    // The dispatcher keeps the address, so the maker has to outlast it.
    static Algorithm::Maker maker;
    const int round[] = {SPHERE_SHAPE_PROXYTYPE, CAPSULE_SHAPE_PROXYTYPE};
    for (int own : round)
        for (int other :
            {SPHERE_SHAPE_PROXYTYPE, CAPSULE_SHAPE_PROXYTYPE, BOX_SHAPE_PROXYTYPE, CONVEX_HULL_SHAPE_PROXYTYPE}) {
            dispatcher.registerCollisionCreateFunc(own, other, &maker);
            dispatcher.registerCollisionCreateFunc(other, own, &maker);
        }
    dispatcher.registerCollisionCreateFunc(BOX_SHAPE_PROXYTYPE, BOX_SHAPE_PROXYTYPE, &maker);
    dispatcher.setNearCallback(Near);
}

void TouchFinder::Near(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info)
{
    const auto& a = *static_cast<btCollisionObject*>(pair.m_pProxy0->m_clientObject);
    const auto& b = *static_cast<btCollisionObject*>(pair.m_pProxy1->m_clientObject);
    // Has to come before the clearing below: the library skips sleeping pairs too, and would not
    // fill their manifold again.
    if (!a.isActive() && !b.isActive())
        return;
    const Solid &own = Solid::Of(a), &other = Solid::Of(b);
    const auto hasFaces = [](const Solid& solid) {
        return solid.shape.kind == Shape::Kind::Hull || solid.shape.kind == Shape::Kind::Mesh;
    };
    const bool isFlat = !IsRound(own) && !IsRound(other) && (hasFaces(own) || hasFaces(other));
    if (!isFlat || !pair.m_algorithm) {
        // The pair is new, so there are no former points, but the faces must be known before the
        // library first looks for contacts.
        if (isFlat) {
            KnowFaces(own);
            KnowFaces(other);
        }
        btCollisionDispatcher::defaultNearCallback(pair, dispatcher, info);
        return;
    }
    // Kept between calls to save allocations, so only one thread at a time may run this.
    static btManifoldArray manifolds;
    manifolds.resize(0);
    pair.m_algorithm->getAllContactManifolds(manifolds);
    if (manifolds.size() != 1) {
        btCollisionDispatcher::defaultNearCallback(pair, dispatcher, info);
        return;
    }
    btPersistentManifold& manifold = *manifolds[0];
    const FormerPoints former(manifold);
    // Leaves the library no old points to keep. It then fills the same manifold, and each new
    // point looks for its former impulses.
    manifold.clearManifold();
    btCollisionDispatcher::defaultNearCallback(pair, dispatcher, info);
    for (int i = 0; i < manifold.getNumContacts(); ++i)
        former.GiveTo(manifold.getContactPoint(i));
}

}
