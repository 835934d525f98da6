#include "engine/physics/dynamics/World.h"
#include "engine/core/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/physics/PhysicsMaterial.h"
#include "engine/physics/collision/ColliderTree.h"
#include "engine/physics/collision/NarrowPhase.h"
#include "engine/physics/collision/Pairs.h"
#include "engine/physics/dynamics/Body.h"
#include "engine/system/Reset.h"
#include <BulletCollision/BroadphaseCollision/btDbvtBroadphase.h>
#include <BulletCollision/CollisionDispatch/btCollisionWorld.h>
#include <BulletCollision/CollisionDispatch/btDefaultCollisionConfiguration.h>

namespace engine {

namespace {

constexpr int subSteps = 8;        // More of them hold joints and stacks together better.
constexpr float touching = 0.001f; // Nearer than this wakes what sleeps.
constexpr float restingSpeed = 0.05f, restingAngularSpeed = 0.1f, secondsToSleep = 0.5f;
constexpr float sticking = 0.05f;      // Slower than this the static friction holds.
constexpr float enoughToTouch = 0.01f; // So deep a fast body is let into what stops it.
constexpr float mostSlack = 0.035f;    // The broad phase pairs up what is so near.
constexpr float widestProbe = 0.3f;    // Radians; contacts found for a larger turn would be wrong.

struct Filter : btOverlapFilterCallback
{
    bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override
    {
        return Pairs::MayTouch(Solid::Of(*static_cast<btCollisionObject*>(a->m_clientObject)),
            Solid::Of(*static_cast<btCollisionObject*>(b->m_clientObject)));
    }
};

/// The parts of the library that find contacts.
struct Library
{
    std::vector<std::unique_ptr<Solid>> discarded; // Still known to the world until the next step.
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase places;
    btCollisionWorld world{&dispatcher, &places, &configuration};
    Filter filter;

    Library()
    {
        places.getOverlappingPairCache()->setOverlapFilterCallback(&filter);
        world.setForceUpdateAllAabbs(false);
        UseOwnNarrowPhase(dispatcher);
    }
};
std::unique_ptr<Library> library;
Library& Get()
{
    if (!library)
        library = std::make_unique<Library>();
    return *library;
}

bool isAnyDisturbed = false;
int lastGroup = 0;

bool IsDynamic(const Body* body) { return body && !body->owner.Kinematic(); }

}

std::vector<Body*> World::bodies;
std::vector<World::Found> World::pairs;
Solver World::solver;

static ResetAtStart reset{[] {
    World::Forget();
    isAnyDisturbed = false;
    lastGroup = 0;
    library.reset();
}};

void World::Forget()
{
    gravity = {0, -9.81f, 0};
    solver = {};
}

void World::Add(Body& body)
{
    body.isInWorld = true;
    bodies.insert(std::lower_bound(bodies.begin(), bodies.end(), &body,
                      [](const Body* a, const Body* b) { return a->id < b->id; }),
        &body);
    body.group = 0;
    body.Wake();
}

void World::Remove(Body& body)
{
    body.isInWorld = body.isAwake = false;
    std::erase(bodies, &body);
}

void Body::Wake()
{
    restTime = stillTime = 0;
    if (!isInWorld || isAwake)
        return;
    isAwake = true;
    if (const int sleepers = std::exchange(group, 0))
        for (Body* body : World::Bodies())
            if (body->group == sleepers)
                body->Wake();
}

void World::Place(Solid& solid, const Shape& shape)
{
    solid.Place(shape.position, shape.rotation);
    if (solid.object.getBroadphaseHandle())
        Get().world.updateSingleAabb(&solid.object);
}

void World::Add(Solid& solid) { Get().world.addCollisionObject(&solid.object); }

void World::Disturb(Solid& solid) { solid.isDisturbed = isAnyDisturbed = true; }

void World::Discard(std::unique_ptr<Solid> solid)
{
    solid->collider = nullptr;
    solid->body = nullptr;
    Disturb(*solid);
    Get().discarded.push_back(std::move(solid));
}

void World::Renew(Solid& solid)
{
    solid.isRenewed = true;
    Disturb(solid);
}

void World::WakeDisturbed()
{
    if (!std::exchange(isAnyDisturbed, false))
        return;
    btCollisionDispatcher& dispatcher = Get().dispatcher;
    for (int i = 0; i < dispatcher.getNumManifolds(); ++i) {
        const btPersistentManifold& manifold = *dispatcher.getManifoldByIndexInternal(i);
        Solid &a = Solid::Of(*manifold.getBody0()), &b = Solid::Of(*manifold.getBody1());
        if (manifold.getNumContacts() == 0 || (!a.isDisturbed && !b.isDisturbed))
            continue;
        for (Solid* solid : {&a, &b})
            if (IsDynamic(solid->body))
                solid->body->Wake();
    }
    // What was put into something that sleeps has no contacts yet.
    const btBroadphasePairArray& near = Get().places.getOverlappingPairCache()->getOverlappingPairArray();
    for (int i = 0; i < near.size(); ++i) {
        Solid& a = Solid::Of(*static_cast<btCollisionObject*>(near[i].m_pProxy0->m_clientObject));
        Solid& b = Solid::Of(*static_cast<btCollisionObject*>(near[i].m_pProxy1->m_clientObject));
        if ((!a.isDisturbed && !b.isDisturbed) || !a.collider || !b.collider)
            continue;
        for (Solid* solid : {&a, &b})
            if (IsDynamic(solid->body) && !solid->body->isAwake && a.shape.IsWithin(b.shape, touching))
                solid->body->Wake();
    }
    for (auto& solid : Get().discarded)
        Get().world.removeCollisionObject(&solid->object);
    Get().discarded.clear();

    static std::vector<Solid*> renewed;
    renewed.clear();
    const btCollisionObjectArray& objects = Get().world.getCollisionObjectArray();
    for (int i = 0; i < objects.size(); ++i) {
        Solid& solid = Solid::Of(*objects[i]);
        solid.isDisturbed = false;
        if (std::exchange(solid.isRenewed, false))
            renewed.push_back(&solid);
    }
    for (Solid* solid : renewed) {
        Get().world.removeCollisionObject(&solid->object);
        Get().world.addCollisionObject(&solid->object);
    }
}

void World::EachSolid(void (*visit)(const Solid&))
{
    const btCollisionObjectArray& objects = Get().world.getCollisionObjectArray();
    for (int i = 0; i < objects.size(); ++i)
        visit(Solid::Of(*objects[i]));
}

void World::Step(float seconds)
{
    pairs.clear();
    for (Body* body : bodies)
        if (body->isAwake)
            TakePushes(*body, seconds);
    WakeDisturbed();
    for (Body* body : bodies)
        if (body->isAwake)
            for (const Joint* joint : body->joints)
                joint->WakeOther(*body);
    solver.solverBodies.assign(1, {});
    for (size_t i = 0; i < bodies.size(); ++i)
        if (bodies[i]->isAwake)
            AddSolverBody(*bodies[i]);
    solver.manifolds.clear();
    solver.points.clear();
    solver.constraints.clear();
    if (solver.solverBodies.size() == 1)
        return;

    for (size_t i = 1; i < solver.solverBodies.size(); ++i)
        Probe(*solver.solverBodies[i].body, seconds);
    Get().world.performDiscreteCollisionDetection();
    FindContacts();
    FindJointConstraints();
    solver.Solve(seconds, subSteps);
    KeepResults(seconds);
    LetRest(seconds);
}

// Velocities as they are when the step begins; what acts during the step is added as the solver body's
// acceleration.
void World::TakePushes(Body& body, float seconds)
{
    const Pushes& pushes = body.pushes;
    if (body.owner.Kinematic()) {
        const Quat rotation = pushes.movesRotation ? pushes.rotation : body.rotation;
        const Vec3 position = pushes.movesPosition ? pushes.position : body.position;
        body.velocity = (position + rotation * body.centre - body.Centre()) / seconds;
        const auto [degrees, axis] = (rotation * body.rotation.Inverse()).ToAngleAxis();
        body.angularVelocity = axis * (degrees * Radians / seconds);
        if (body.velocity.LengthSquared() == 0 && body.angularVelocity.LengthSquared() == 0) {
            body.pushes = {}; // Or it would come back here from wherever it is put next.
            body.Sleep();
            return;
        }
        for (Collider* collider : body.colliders)
            if (collider->known.solid)
                Disturb(*collider->known.solid); // What stood on it may lose its ground.
        return;
    }
    if (pushes.movesPosition)
        body.position = pushes.position;
    if (pushes.movesRotation)
        body.rotation = pushes.rotation;
}

// One where a body may move or turn, by axis.
static std::pair<Vec3, Vec3> Freedom(Freeze frozen)
{
    const auto free = [&](Freeze axis) { return (frozen & axis) == Freeze::None ? 1.0f : 0.0f; };
    return {{free(Freeze::PositionX), free(Freeze::PositionY), free(Freeze::PositionZ)},
        {free(Freeze::RotationX), free(Freeze::RotationY), free(Freeze::RotationZ)}};
}

void World::AddSolverBody(Body& body)
{
    body.solverBody = static_cast<int>(solver.solverBodies.size());
    SolverBody& solverBody = solver.solverBodies.emplace_back();
    solverBody.body = &body;
    solverBody.position = body.Centre();
    solverBody.rotation = body.rotation;
    solverBody.velocity = body.velocity;
    solverBody.angularVelocity = body.angularVelocity;
    if (!IsDynamic(&body))
        return;
    const Pushes& pushes = body.pushes;
    const float inverseMass = 1 / body.owner.Mass();
    const auto [ways, turns] = Freedom(body.owner.Freeze());
    solverBody.inverseMass = ways * inverseMass;
    solverBody.inverseInertia = body.InverseInertia();
    solverBody.push = pushes.force * inverseMass + pushes.acceleration;
    if (body.owner.UseGravity())
        solverBody.push += gravity;
    solverBody.push = Scale(solverBody.push, ways);
    solverBody.twist = Scale(solverBody.inverseInertia * pushes.torque + pushes.turnAcceleration, turns);
    solverBody.velocity = Scale(solverBody.velocity + pushes.impulse * inverseMass + pushes.change, ways);
    solverBody.angularVelocity =
        Scale(solverBody.angularVelocity + solverBody.inverseInertia * pushes.turnImpulse + pushes.turnChange,
            turns);
}

// Continuous collision detection: how much of its way a fast body may go until its middle would be about to
// enter something.
float World::FreePart(const Body& body, Vec3 centre, Vec3 way)
{
    const auto first = std::find_if(body.colliders.begin(), body.colliders.end(),
        [](const Collider* collider) { return collider->known.solid != nullptr; });
    if (first == body.colliders.end())
        return 1;
    const float length = way.Length();
    const Vec3 direction = way / length;
    const bool isCareful = body.owner.CollisionMode() != CollisionMode::Discrete;
    float free = length + body.innerRadius;
    ColliderTree::EachAlong(ColliderTree::Among::Solid, centre, direction, free, {}, [&](int place) {
        const ColliderTree::Entry& entry = ColliderTree::At(place);
        const Solid* solid = entry.collider->known.solid.get();
        ShapeHit hit;
        if (solid && (isCareful || !IsDynamic(solid->body)) &&
            Pairs::MayTouch(*(*first)->known.solid, *solid) &&
            entry.shape.Raycast(centre, direction, free, hit, true))
            free = hit.distance;
    });
    return Clamp01((free - body.innerRadius + enoughToTouch) / length);
}

// Speculative contacts are looked for where the body would be after the step if nothing stopped it, so that
// nothing sinks in before it is noticed.
void World::Probe(Body& body, float seconds)
{
    SolverBody& solverBody = solver.solverBodies[body.solverBody];
    Vec3 way = (solverBody.velocity + solverBody.push * seconds) * seconds;
    Vec3 turn = ClampLength((solverBody.angularVelocity + solverBody.twist * seconds) * seconds, widestProbe);
    if (IsDynamic(&body) && way.LengthSquared() > body.innerRadius * body.innerRadius) {
        const float part = FreePart(body, solverBody.position, way);
        way *= part;
        turn *= part;
    }
    // Joints take limbs elsewhere than where they are going by themselves.
    float slack = 0;
    if (!body.joints.empty()) {
        way *= 0.5f;
        turn *= 0.5f;
        slack = std::min(way.Length() + turn.Length() * body.innerRadius, mostSlack);
    }
    solverBody.way = -way;
    solverBody.turn = -turn;
    const Quat rotation = Turn(turn, 1) * body.rotation;
    const Vec3 position = solverBody.position + way - rotation * body.centre;
    for (Collider* collider : body.colliders)
        if (Solid* solid = collider->known.solid.get()) {
            const Shape& shape = collider->known.shape;
            solid->Place(position + rotation * shape.position, rotation * shape.rotation);
            solid->slack = slack;
            solid->object.forceActivationState(ACTIVE_TAG);
        }
}

void World::FindContacts()
{
    btCollisionDispatcher& dispatcher = Get().dispatcher;
    const int count = dispatcher.getNumManifolds();
    const size_t probed = solver.solverBodies.size();

    for (int i = 0; i < count; ++i) {
        const btPersistentManifold& manifold = *dispatcher.getManifoldByIndexInternal(i);
        if (manifold.getNumContacts() == 0)
            continue;
        Body *a = Solid::Of(*manifold.getBody0()).body, *b = Solid::Of(*manifold.getBody1()).body;
        if (!a || !b || a->isAwake == b->isAwake)
            continue;
        Body& sleeper = a->isAwake ? *b : *a;
        if (!IsDynamic(&sleeper))
            continue;
        for (int p = 0; p < manifold.getNumContacts(); ++p)
            if (manifold.getContactPoint(p).getDistance() + 2 * Solid::margin < touching)
                sleeper.Wake();
    }
    for (Body* body : bodies)
        if (body->isAwake && body->solverBody == 0)
            AddSolverBody(*body);

    for (int i = 0; i < count; ++i) {
        btPersistentManifold& manifold = *dispatcher.getManifoldByIndexInternal(i);
        Solid &a = Solid::Of(*manifold.getBody0()), &b = Solid::Of(*manifold.getBody1());
        const int solverBodyA = a.body ? a.body->solverBody : 0,
                  solverBodyB = b.body ? b.body->solverBody : 0;
        if (manifold.getNumContacts() == 0 || (solverBodyA == 0 && solverBodyB == 0))
            continue;
        if (size_t(std::max(solverBodyA, solverBodyB)) >= probed) // Woken just now: its distances are old.
            manifold.refreshContactPoints(a.object.getWorldTransform(), b.object.getWorldTransform());
        AddContact(manifold, a, b, solverBodyA, solverBodyB);
    }
}

void World::AddContact(btPersistentManifold& manifold, Solid& a, Solid& b, int solverBodyA, int solverBodyB)
{
    const SolverBody &own = solver.solverBodies[solverBodyA], &other = solver.solverBodies[solverBodyB];
    ContactManifold contact{
        solverBodyA, solverBodyB, static_cast<int>(solver.points.size()), manifold.getNumContacts(), 0, 0};
    const Vec3 centreA = own.position - own.way, centreB = other.position - other.way;
    float rub = 0;
    for (int p = 0; p < contact.count; ++p) {
        btManifoldPoint& found = manifold.getContactPoint(p);
        ManifoldPoint& point = solver.points.emplace_back();
        point.source = &found;
        point.normal = FromBullet(found.m_normalWorldOnB);
        point.side1 = FromBullet(found.m_lateralFrictionDir1);
        point.side2 = FromBullet(found.m_lateralFrictionDir2);
        point.armA = FromBullet(found.m_positionWorldOnA) - centreA;
        point.armB = FromBullet(found.m_positionWorldOnB) - centreB;
        point.gap = found.getDistance() + 2 * Solid::margin;
        point.impulse = found.m_appliedImpulse;
        point.side1Impulse = found.m_appliedImpulseLateral1;
        point.side2Impulse = found.m_appliedImpulseLateral2;
        const Vec3 speed = own.velocity + Cross(own.angularVelocity, point.armA) - other.velocity -
            Cross(other.angularVelocity, point.armB);
        point.approach = Dot(speed, point.normal);
        rub = std::max(rub, (speed - point.normal * point.approach).LengthSquared());
    }
    const Surface surface(a.collider->Material(), b.collider->Material());
    contact.friction = rub < sticking * sticking ? surface.staticFriction : surface.dynamicFriction;
    contact.bounciness = surface.bounciness;
    const auto velocity = [](const Solid& solid) { return solid.body ? solid.body->velocity : Vec3::Zero; };
    pairs.push_back({&a, &b, static_cast<int>(solver.manifolds.size()), velocity(a) - velocity(b)});
    solver.manifolds.push_back(contact);
}

float World::Pair::Gap() const
{
    float least = Unlimited;
    for (const ManifoldPoint& point : points)
        least = std::min(least, point.Gap(solverBodyA, solverBodyB));
    return least;
}

void World::FindJointConstraints()
{
    for (size_t i = 1; i < solver.solverBodies.size(); ++i)
        for (Joint* joint : solver.solverBodies[i].body->joints)
            if (JointConstraint* constraint = joint->ForStep(*solver.solverBodies[i].body))
                solver.constraints.push_back(constraint);
}

void World::KeepResults(float seconds)
{
    for (const ManifoldPoint& point : solver.points) {
        point.source->m_appliedImpulse = point.impulse;
        point.source->m_appliedImpulseLateral1 = point.side1Impulse;
        point.source->m_appliedImpulseLateral2 = point.side2Impulse;
    }
    for (size_t i = 1; i < solver.solverBodies.size(); ++i) {
        const SolverBody& solverBody = solver.solverBodies[i];
        Body& body = *solverBody.body;
        const Rigidbody& owner = body.owner;
        body.oldPosition = body.position;
        body.oldRotation = body.rotation;
        body.hasMoved = true;
        if (owner.Kinematic()) {
            if (body.pushes.movesPosition)
                body.position = body.pushes.position;
            if (body.pushes.movesRotation)
                body.rotation = body.pushes.rotation;
        } else {
            body.rotation = solverBody.rotation;
            body.position = solverBody.position - solverBody.rotation * body.centre;
            body.velocity = solverBody.velocity * std::max(0.0f, 1 - owner.LinearDamping() * seconds);
            body.angularVelocity =
                ClampLength(solverBody.angularVelocity * std::max(0.0f, 1 - owner.AngularDamping() * seconds),
                    owner.MaxAngularSpeed());
        }
        body.leftPosition = body.position;
        body.leftRotation = body.rotation;
        body.pushes = {};
    }
    for (size_t i = 1; i < solver.solverBodies.size(); ++i)
        for (const Joint* joint : solver.solverBodies[i].body->joints)
            joint->KeepTogether();
}

// What is wedged in may tremble for ever and hardly get anywhere.
static bool TremblesInPlace(Body& body, float seconds)
{
    constexpr float tremble = 0.004f, turn = 0.08f, secondsToBelieveIt = 2;
    const Quat turned = body.rotation * body.stillRotation.Inverse();
    const Vec3 axis{turned.x, turned.y, turned.z}; // Half as long as the angle.
    if ((body.position - body.stillPosition).LengthSquared() > tremble * tremble ||
        axis.LengthSquared() > turn * turn / 4)
    {
        body.stillPosition = body.position;
        body.stillRotation = body.rotation;
        body.stillTime = 0;
    }
    body.stillTime += seconds;
    return body.stillTime > secondsToBelieveIt;
}

// An island, bodies that depend on each other, falls asleep together, once all of them have hardly moved for
// a while.
void World::LetRest(float seconds)
{
    static std::vector<int> leaders;
    static std::vector<float> restTimes;
    const auto& solverBodies = solver.solverBodies;
    leaders.resize(solverBodies.size());
    for (size_t i = 0; i < solverBodies.size(); ++i)
        leaders[i] = static_cast<int>(i);
    const auto leader = [&](int i) {
        while (leaders[i] != i)
            i = leaders[i] = leaders[leaders[i]];
        return i;
    };
    const auto join = [&](int a, int b) {
        const bool movesA = IsDynamic(solverBodies[a].body), movesB = IsDynamic(solverBodies[b].body);
        if (movesA && movesB)
            leaders[leader(std::max(a, b))] = leader(std::min(a, b));
        else if (a != 0 && b != 0) // Carried or pushed by something that code moves.
            solverBodies[movesA ? a : b].body->restTime = -seconds;
    };

    for (size_t i = 1; i < solverBodies.size(); ++i) {
        Body& body = *solverBodies[i].body;
        const bool rests = body.velocity.LengthSquared() < restingSpeed * restingSpeed &&
            body.angularVelocity.LengthSquared() < restingAngularSpeed * restingAngularSpeed;
        const bool trembles = TremblesInPlace(body, seconds) && !rests;
        if (trembles) { // Also calms what leans on somebody who never sleeps.
            body.velocity *= 0.5f;
            body.angularVelocity *= 0.5f;
        }
        body.restTime = rests || trembles ? body.restTime + seconds : 0;
    }
    for (const ContactManifold& contact : solver.manifolds)
        join(contact.a, contact.b);
    for (const JointConstraint* constraint : solver.constraints)
        join(constraint->a, constraint->b);

    restTimes.assign(solverBodies.size(), secondsToSleep);
    for (size_t i = 1; i < solverBodies.size(); ++i) {
        float& shortest = restTimes[leader(static_cast<int>(i))];
        shortest = std::min(shortest, solverBodies[i].body->restTime);
    }
    const int firstGroup = lastGroup;
    for (size_t i = 1; i < solverBodies.size(); ++i) {
        Body& body = *solverBodies[i].body;
        body.solverBody = 0;
        const int first = leader(static_cast<int>(i));
        if (restTimes[first] < secondsToSleep || !IsDynamic(&body))
            continue;
        body.group = firstGroup + first;
        lastGroup = std::max(lastGroup, body.group);
        body.Sleep();
    }
}

void Body::Sleep()
{
    isAwake = false;
    velocity = angularVelocity = {};
    oldPosition = position;
    oldRotation = rotation;
    for (Collider* collider : colliders)
        if (Solid* solid = collider->known.solid.get()) {
            const Shape shape = collider->WorldShape();
            solid->Place(shape.position, shape.rotation);
            solid->slack = 0;
            solid->object.forceActivationState(ISLAND_SLEEPING);
        }
}

}
