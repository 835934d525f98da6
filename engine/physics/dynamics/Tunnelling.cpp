/*
 * Keeps bodies that go further than their inner radius in a step from passing through things, by
 * casting a ray from their centre along the way. ShortenProbes cuts the probed ways, first at what
 * is not loose, then at loose bodies; StopAtLevel later pulls back the solved position of bodies
 * that were not already stopped there. The two are linked by isHeadingForLevel, so the probes must
 * come first.
 */
#include "engine/physics/dynamics/Tunnelling.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/physics/collision/ColliderTree.h"
#include "engine/physics/collision/Pairs.h"
#include "engine/physics/dynamics/Body.h"
#include "engine/physics/shapes/ShapeMaths.h"
#include "engine/physics/shapes/Solid.h"

namespace engine {

namespace {

constexpr float enoughToTouch = 0.01f; // So deep a fast body is let into what stops it.

bool IsLoose(const Body* body) { return body && !body->owner.Kinematic(); }

bool IsFarFor(const Body& body, Vec3 way)
{
    return way.LengthSquared() > body.innerRadius * body.innerRadius;
}

/// How much of a way a body may go until its middle would be about to enter a shape.
float FreePart(const Body& body, Vec3 way, const Shape& shape)
{
    const float length = way.Length();
    ShapeHit hit;
    // The ray is longer by the inner radius, as the body's front arrives before its middle. Very
    // short ways count as free, which also avoids dividing by zero.
    if (length < enoughToTouch ||
        !shape.Raycast(body.Centre(), way / length, length + body.innerRadius, hit, true))
        return 1;
    // With a way of 4, a radius of 0.5 and a hit at 2.5 this is 2.01 / 4, about 0.5. A shape
    // nearer than the radius gives 0.
    return Clamp01((hit.distance - body.innerRadius + enoughToTouch) / length);
}

/// Calls `visit(other body or none, shape)` for what a body may touch within a margin around its way.
template<class Visit>
void EachInTheWay(const Body& body, Vec3 way, Vec3 margin, const Visit& visit)
{
    // The first collider with a solid stands for the whole body when asking what it may touch;
    // without one, nothing is visited.
    const auto own = std::find_if(body.colliders.begin(), body.colliders.end(),
        [](const Collider* collider) { return collider->known.solid != nullptr; });
    const float length = way.Length();
    if (own == body.colliders.end() || !(length > 0))
        return;
    ColliderTree::EachAlong(ColliderTree::Among::Solid, body.Centre(), way / length,
        length + body.innerRadius, margin, [&](int place) {
            const ColliderTree::Entry& entry = ColliderTree::At(place);
            const Solid* solid = entry.collider->known.solid.get();
            if (solid && Pairs::MayTouch(*(*own)->known.solid, *solid))
                visit(solid->body, entry.shape);
        });
}

float PartBeforeLevel(const Body& body, Vec3 way)
{
    float part = 1;
    EachInTheWay(body, way, {}, [&](const Body* other, const Shape& shape) {
        if (!IsLoose(other))
            part = std::min(part, FreePart(body, way, shape));
    });
    return part;
}

// The other is probed at the end of its own way, so they must meet there.
void ShortenAtLooseBodies(SolverBody& fast, std::span<const SolverBody> bodies, Vec3 longestWay)
{
    const Vec3 way = fast.probedWay;
    float least = 1;
    EachInTheWay(*fast.body, way, longestWay, [&](const Body* other, const Shape& shape) {
        if (!IsLoose(other))
            return;
        const Vec3 otherWay = bodies[other->solverBody].probedWay;
        if (!IsFarFor(*fast.body, way - otherWay))
            return;
        if (const float part = FreePart(*fast.body, way - otherWay, shape); part < least) {
            least = part;
            // Seen from the other body, only the difference of the ways counts. In one dimension,
            // with ways of 10 and 2 and a part of 0.25, the body is probed at 2 + 8 * 0.25 = 4.
            fast.probedWay = otherWay + (way - otherWay) * part;
        }
    });
    fast.probedTurn *= least;
    // Stopped by a loose body, it no longer reaches the level in its probe, so StopAtLevel has to
    // look after it again.
    fast.isHeadingForLevel &= least == 1;
}

}

void Tunnelling::ShortenProbes(std::span<SolverBody> bodies)
{
    static std::vector<SolverBody*> careful;
    careful.clear();
    Vec3 longestWay;
    for (SolverBody& solverBody : bodies) {
        const Body* body = solverBody.body;
        if (!IsLoose(body))
            continue;
        if (IsFarFor(*body, solverBody.probedWay)) {
            const float part = PartBeforeLevel(*body, solverBody.probedWay);
            solverBody.probedWay *= part;
            solverBody.probedTurn *= part;
            solverBody.isHeadingForLevel = part < 1;
            // Limbs would stop at each other all the time.
            if (body->joints.empty() || body->owner.CollisionMode() != CollisionMode::Discrete)
                careful.push_back(&solverBody);
        }
        // The longest way on each axis widens the search for loose bodies, which may come from
        // beside the path. It is complete only after this loop, hence the second one.
        longestWay = Max(longestWay, Abs(solverBody.probedWay));
    }
    for (SolverBody* fast : careful)
        ShortenAtLooseBodies(*fast, bodies, longestWay);
}

void Tunnelling::StopAtLevel(SolverBody& solverBody)
{
    const Body& body = *solverBody.body;
    if (solverBody.isHeadingForLevel || !body.joints.empty() || !IsFarFor(body, solverBody.way))
        return;
    const Vec3 way = solverBody.position - body.Centre();
    // Takes back the part beyond the obstacle: of a way of 4 with a free part of 0.5, 2 are
    // undone. The velocity stays.
    solverBody.position -= way * (1 - PartBeforeLevel(body, way));
}

}
