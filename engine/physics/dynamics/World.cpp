/*
 * Advances the world by one step. Pushes and wakeups are settled first, then each awake body is
 * copied into a solver body, its colliders are placed where it is heading, and contacts and joints
 * are gathered, solved and copied back. Last, islands that have rested long enough are put to
 * sleep. Index 0 of the solver bodies stands for what doesn't move, so a body whose solverBody is
 * 0 takes no part in the solving. Entry i of pairs and entry i of the solver's manifolds are the
 * same contact, and both stay readable until the next step.
 */
#include "engine/physics/dynamics/World.h"
#include "engine/core/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/physics/PhysicsMaterial.h"
#include "engine/physics/collision/BroadPhase.h"
#include "engine/physics/collision/Pairs.h"
#include "engine/physics/dynamics/Body.h"
#include "engine/physics/dynamics/MassRatio.h"
#include "engine/physics/dynamics/Tunnelling.h"
#include "engine/system/Reset.h"
#include "engine/system/Trace.h"
#include <cassert>

namespace engine {

namespace {

constexpr int subSteps = 8;        // More of them hold joints and stacks together better.
constexpr float touching = 0.001f; // Nearer than this wakes what sleeps.
constexpr float restingSpeed = 0.05f, restingAngularSpeed = 0.1f, secondsToSleep = 0.5f;
constexpr float sticking = 0.05f; // Slower than this the static friction holds.
constexpr float mostSlack = 0.035f;
constexpr float widestProbe = 0.3f; // Radians; contacts found for a larger turn would be wrong.

using Role = BroadPhase::Role;

BroadPhase broadPhase;
Manifolds manifolds;
std::vector<std::unique_ptr<Solid>> discarded; // Still known to those two until the next step.
uint32_t lastSolid = 0;
// Lets WakeDisturbed return at once when no solid was disturbed since it last ran.
bool isAnyDisturbed = false;
// Highest group number given to a sleeping island so far; 0 means that a body belongs to none.
int lastGroup = 0;

bool IsDynamic(const Body* body) { return body && !body->owner.Kinematic(); }

}

std::vector<Body*> World::bodies;
std::vector<World::Found> World::pairs;
Solver World::solver;

// The two that may still point at discarded solids are emptied before those solids are freed.
static ResetAtStart reset{[] {
    World::Reset();
    isAnyDisturbed = false;
    lastGroup = 0;
    lastSolid = 0;
    broadPhase = {};
    manifolds = {};
    discarded.clear();
}};

void World::Reset()
{
    gravity = {0, -9.81f, 0};
    solver = {};
    pairs.clear();
}

void World::Add(Body& body)
{
    body.isInWorld = true;
    // Keeps the list sorted by id, as Step asserts: 5 goes between 3 and 7. The solver bodies that
    // Step makes therefore come in id order, whatever order the bodies were added in.
    bodies.insert(std::lower_bound(bodies.begin(), bodies.end(), &body,
                      [](const Body* a, const Body* b) { return a->id < b->id; }),
        &body);
    // A group left from an earlier stay would wake strangers. isInWorld has to be set by now, or
    // Wake would return early.
    body.group = 0;
    body.Wake();
}

void World::Remove(Body& body)
{
    body.isInWorld = body.isAwake = false;
    std::erase(bodies, &body);
}

// Wakes the whole island that fell asleep together. The timers restart even for a body that is
// awake already, which keeps it from falling asleep soon. The group is taken away before the
// others are called, so the recursion ends: each body finds its group only once.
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

void World::Add(Solid& solid)
{
    solid.id = ++lastSolid;
    broadPhase.Add(solid);
}

void World::Disturb(Solid& solid) { solid.isDisturbed = isAnyDisturbed = true; }

// Without collider and body the solid counts neither as a sleeper nor as dynamic, but its old
// manifolds still lead WakeDisturbed to what touched it. It must stay alive until both structures
// have dropped their pointers.
void World::Discard(std::unique_ptr<Solid> solid)
{
    solid->collider = nullptr;
    solid->body = nullptr;
    Disturb(*solid);
    discarded.push_back(std::move(solid));
}

static bool IsSleeper(const Solid& solid) { return IsDynamic(solid.body) && !solid.body->isAwake; }

void World::WakeDisturbed()
{
    if (!std::exchange(isAnyDisturbed, false))
        return;
    // These are manifolds from before this step, so what touched a solid is woken even if the
    // solid has since been moved away or discarded.
    manifolds.Each([](const Manifold& manifold) {
        if (manifold.a->isDisturbed || manifold.b->isDisturbed)
            for (const Solid* solid : {manifold.a, manifold.b})
                if (IsDynamic(solid->body))
                    solid->body->Wake();
    });
    // The pointers go first, then the solids themselves are freed.
    if (!discarded.empty()) {
        manifolds.RemoveDiscarded();
        broadPhase.RemoveDiscarded();
        discarded.clear();
    }
    // What was put into something that sleeps has no contacts yet.
    const auto roleOf = [](const Solid& solid) {
        return solid.isDisturbed ? Role::Seeks : IsSleeper(solid) ? Role::Waits : Role::None;
    };
    for (const auto& [a, b] : broadPhase.FindPairs(roleOf))
        for (const Solid* solid : {a, b})
            if (IsSleeper(*solid) && Pairs::MayTouch(*a, *b) && a->shape.IsWithin(b->shape, touching))
                solid->body->Wake();
    // Cleared last, as both searches above read the flags.
    broadPhase.Each([](Solid& solid) { solid.isDisturbed = false; });
}

void World::EachSolid(void (*visit)(const Solid&)) { broadPhase.Each(visit); }

void World::Step(float seconds)
{
    assert(std::ranges::is_sorted(bodies, {}, &Body::id));
    pairs.clear();
    // Comes before WakeDisturbed because a moving kinematic body disturbs its solids here, and one
    // without movement falls asleep here and gets no solver body.
    for (Body* body : bodies)
        if (body->isAwake) {
            assert(body->isInWorld && body->solverBody == 0);
            TakePushes(*body, seconds);
        }
    WakeDisturbed();
    // Has to happen before solver bodies are made, so that a partner woken through a joint gets
    // one too.
    for (Body* body : bodies)
        if (body->isAwake)
            for (const Joint* joint : body->joints)
                joint->WakeOther(*body);
    solver.solverBodies.assign(1, {});
    for (size_t i = 0; i < bodies.size(); ++i)
        if (bodies[i]->isAwake)
            AddSolverBody(*bodies[i]);
    // Emptied before the early return, so that a step in which everything sleeps leaves no
    // contacts of the step before.
    solver.manifolds.clear();
    solver.points.clear();
    solver.constraints.clear();
    if (solver.solverBodies.size() == 1)
        return;

    // Contacts are looked for at the probed poses, and mass ratios are limited only when both
    // contacts and joint constraints are known.
    Probe(seconds);
    FindContacts();
    assert(pairs.size() == solver.manifolds.size());
    FindJointConstraints();
    LightenWhatCrushes();
    {
        const Trace::Span span("Solve");
        solver.Solve(seconds, subSteps);
    }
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
        // The speed that brings the centre of mass to its target within this step: 0.1 in 0.02
        // seconds gives 5. The body's own pose stays as it is until KeepResults, so the solver
        // sees a moving body and not one that has jumped.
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
    // A dynamic body is simply put there and gains no velocity from it.
    if (pushes.movesPosition)
        body.position = pushes.position;
    if (pushes.movesRotation)
        body.rotation = pushes.rotation;
}

// One where a body may move or turn, by axis.
static std::pair<Vec3, Vec3> Freedom(Freeze frozen)
{
    // With only PositionY frozen the first vector is {1, 0, 1}; scaling by it removes movement
    // along y.
    const auto free = [&](Freeze axis) { return (frozen & axis) == Freeze::None ? 1.0f : 0.0f; };
    return {{free(Freeze::PositionX), free(Freeze::PositionY), free(Freeze::PositionZ)},
        {free(Freeze::RotationX), free(Freeze::RotationY), free(Freeze::RotationZ)}};
}

// Also used by FindContacts for bodies that wake during the search. Adding one can move the whole
// array, so references to solver bodies must not be held across a call.
void World::AddSolverBody(Body& body)
{
    body.solverBody = static_cast<int>(solver.solverBodies.size());
    SolverBody& solverBody = solver.solverBodies.emplace_back();
    solverBody.body = &body;
    solverBody.position = body.Centre();
    solverBody.rotation = body.rotation;
    solverBody.velocity = body.velocity;
    solverBody.angularVelocity = body.angularVelocity;
    // A kinematic body keeps the default masses and pushes of a solver body; only its pose and
    // velocity are filled in.
    if (!IsDynamic(&body))
        return;
    const Pushes& pushes = body.pushes;
    const float inverseMass = 1 / body.owner.Mass();
    const auto [ways, turns] = Freedom(body.owner.Freeze());
    solverBody.inverseMass = ways * inverseMass;
    solverBody.inverseInertia = body.InverseInertia();
    // Force is divided by the mass, acceleration is not: mass 2, force 10 and acceleration 1 give
    // 6. This is spread over the step by the solver, while impulses change the velocity at once
    // below.
    solverBody.push = pushes.force * inverseMass + pushes.acceleration;
    if (body.owner.UseGravity())
        solverBody.push += gravity;
    // After gravity was added, or a body frozen along y would still fall.
    solverBody.push = Scale(solverBody.push, ways);
    solverBody.twist = Scale(solverBody.inverseInertia * pushes.torque + pushes.turnAcceleration, turns);
    solverBody.velocity = Scale(solverBody.velocity + pushes.impulse * inverseMass + pushes.change, ways);
    solverBody.angularVelocity =
        Scale(solverBody.angularVelocity + solverBody.inverseInertia * pushes.turnImpulse + pushes.turnChange,
            turns);
}

// Speculative contacts are looked for where the body would be after the step if nothing stopped it, so that
// nothing sinks in before it is noticed.
void World::Probe(float seconds)
{
    const std::span<SolverBody> moving = std::span(solver.solverBodies).subspan(1);
    for (SolverBody& solverBody : moving) {
        // Velocity at the end of the step times its length. From rest, with a push of -9.81 and
        // 0.02 seconds, that is about -0.0039.
        solverBody.probedWay = (solverBody.velocity + solverBody.push * seconds) * seconds;
        solverBody.probedTurn =
            ClampLength((solverBody.angularVelocity + solverBody.twist * seconds) * seconds, widestProbe);
    }
    Tunnelling::ShortenProbes(solver.solverBodies);
    for (SolverBody& solverBody : moving) {
        const Body& body = *solverBody.body;
        Vec3 &way = solverBody.probedWay, &turn = solverBody.probedTurn;
        // Joints take limbs elsewhere than where they are going by themselves.
        float slack = 0;
        // Half the way is probed, and the solids get slack for the rest. With a way of 0.02, a
        // turn of 0.04 and an inner radius of 0.1, the halves give 0.01 + 0.02 * 0.1 = 0.012,
        // below the limit of 0.035.
        if (!body.joints.empty()) {
            way *= 0.5f;
            turn *= 0.5f;
            slack = std::min(way.Length() + turn.Length() * body.innerRadius, mostSlack);
        }
        // Stored as the way back from the probed pose to the present one. AddContact subtracts it
        // to find the centre at which the contacts were measured.
        solverBody.way = -way;
        solverBody.turn = -turn;
        const Quat rotation = Turn(turn, 1) * body.rotation;
        // The turn is about the centre of mass, so the body's origin has to be worked out from the
        // moved centre.
        const Vec3 position = solverBody.position + way - rotation * body.centre;
        for (Collider* collider : body.colliders)
            if (Solid* solid = collider->known.solid.get()) {
                const Shape& shape = collider->known.shape;
                solid->Place(position + rotation * shape.position, rotation * shape.rotation, slack);
            }
    }
}

// Speculative contacts can have a wide gap, and those leave a sleeper alone. The loop ends as soon
// as the solid's body is awake.
static void WakeIfTouched(const Manifold& manifold)
{
    for (const Solid* solid : {manifold.a, manifold.b})
        for (int i = 0; i < manifold.count && IsSleeper(*solid); ++i)
            if (manifold.points[i].gap < touching)
                solid->body->Wake();
}

// Sleepers that are touched wake up, and their own contacts are looked for in another round, where they lie.
void World::FindContacts()
{
    const Trace::Span span("Find contacts");
    // A searched body needs no further search: in its own round it was already matched with what
    // slept or stood still. Only bodies added since then seek.
    const auto roleOf = [](const Solid& solid) {
        return !solid.body || !solid.body->isAwake ? Role::Waits
            : solid.body->isSearched               ? Role::None
                                                   : Role::Seeks;
    };
    manifolds.BeginStep();
    // One round for each batch of solver bodies. If three are awake at first, the array has 4
    // entries; if they wake two more it grows to 6, and the next round starts from index 4. It
    // ends when a round wakes nobody.
    for (size_t searched = 1; searched < solver.solverBodies.size();) {
        for (const auto& [a, b] : broadPhase.FindPairs(roleOf))
            if (Pairs::MayTouch(*a, *b))
                for (const Manifold& manifold : manifolds.Find(*a, *b))
                    WakeIfTouched(manifold);
        for (; searched < solver.solverBodies.size(); ++searched)
            solver.solverBodies[searched].body->isSearched = true;
        for (Body* body : bodies)
            if (body->isAwake && body->solverBody == 0)
                AddSolverBody(*body);
    }
    // Warm starting comes first because AddContact copies the impulses out of the manifolds. By
    // now no more solver bodies are added, so the indices and references it takes stay valid.
    manifolds.WarmStart();
    manifolds.EachFound(AddContact);
}

void World::AddContact(Manifold& manifold)
{
    const Solid &a = *manifold.a, &b = *manifold.b;
    // Solids without a body, and bodies asleep such as a kinematic one at rest, get index 0 and
    // act as fixed ground.
    ContactManifold contact{a.body ? a.body->solverBody : 0, b.body ? b.body->solverBody : 0,
        static_cast<int>(solver.points.size()), manifold.count};
    const SolverBody &own = solver.solverBodies[contact.a], &other = solver.solverBodies[contact.b];
    const Vec3 centreA = own.position - own.way, centreB = other.position - other.way;
    float rub = 0;
    for (const Manifold::Point& found : std::span(manifold.points).first(manifold.count)) {
        // The normal points from b to a, so going along it by the gap leads from the point on b to
        // the one on a. Both arms start at the probed centres, where the contact was found.
        const Vec3 armA = found.onSecond + found.normal * found.gap - centreA,
                   armB = found.onSecond - centreB;
        const Vec3 speed = own.velocity + Cross(own.angularVelocity, armA) - other.velocity -
            Cross(other.angularVelocity, armB);
        // Positive when the two separate, negative when they near each other. What is left of the
        // speed without this part is sliding.
        const float approach = Dot(speed, found.normal);
        rub = std::max(rub, (speed - found.normal * approach).LengthSquared());
        solver.points.push_back({armA, armB, found.normal, found.impulses, found.gap, approach});
    }
    const Surface surface(a.collider->Material(), b.collider->Material());
    // The fastest sliding point decides for the whole manifold; squares are compared to spare a
    // root.
    contact.friction = rub < sticking * sticking ? surface.staticFriction : surface.dynamicFriction;
    contact.bounciness = surface.bounciness;
    const auto velocity = [](const Solid& solid) { return solid.body ? solid.body->velocity : Vec3::Zero; };
    // Taken from the body and not from the solver body, which already contains this step's
    // impulses.
    pairs.push_back({&manifold, velocity(a) - velocity(b)});
    solver.manifolds.push_back(contact);
}

void World::LightenWhatCrushes()
{
    LimitMassRatios(solver);
    CarryJointScales(solver);
    for (size_t i = 0; i < pairs.size(); ++i) {
        const ContactManifold& contact = solver.manifolds[i];
        const float lightness = std::max(contact.scaleA, contact.scaleB);
        // The impulses that held it while it was heavier would throw it off.
        if (const float before = std::exchange(pairs[i].manifold->lightness, lightness); before < lightness)
            for (int p = contact.first; p < contact.first + contact.count; ++p)
                solver.points[p].impulses *= before / lightness;
    }
}

// Least gap of its points at the poses the solver left; Unlimited if there are no points.
float World::Pair::Gap() const
{
    float least = Unlimited;
    for (const ManifoldPoint& point : points)
        least = std::min(least, point.Gap(solverBodyA, solverBodyB));
    return least;
}

void World::FindJointConstraints()
{
    // ForStep is told which body asks, and may return null, which adds no constraint.
    for (size_t i = 1; i < solver.solverBodies.size(); ++i)
        for (Joint* joint : solver.solverBodies[i].body->joints)
            if (JointConstraint* constraint = joint->ForStep(*solver.solverBodies[i].body))
                solver.constraints.push_back(constraint);
}

void World::KeepResults(float seconds)
{
    // Given back to the manifolds so that the next step can start from them.
    for (size_t i = 0; i < pairs.size(); ++i)
        for (int p = 0; p < solver.manifolds[i].count; ++p)
            pairs[i].manifold->points[p].impulses = solver.points[solver.manifolds[i].first + p].impulses;
    for (size_t i = 1; i < solver.solverBodies.size(); ++i) {
        SolverBody& solverBody = solver.solverBodies[i];
        Body& body = *solverBody.body;
        const Rigidbody& owner = body.owner;
        body.oldPosition = body.position;
        body.oldRotation = body.rotation;
        body.hasMoved = true;
        // A kinematic body lands exactly on its target instead of where the solver has carried it,
        // so rounding can't add up.
        if (owner.Kinematic()) {
            if (body.pushes.movesPosition)
                body.position = body.pushes.position;
            if (body.pushes.movesRotation)
                body.rotation = body.pushes.rotation;
        } else {
            Tunnelling::StopAtLevel(solverBody);
            body.rotation = solverBody.rotation;
            body.position = solverBody.position - solverBody.rotation * body.centre;
            // A damping of 0.5 over 0.02 seconds leaves 0.99 of the velocity. Stopping at zero
            // keeps strong damping from reversing the movement.
            body.velocity = solverBody.velocity * std::max(0.0f, 1 - owner.LinearDamping() * seconds);
            body.angularVelocity =
                ClampLength(solverBody.angularVelocity * std::max(0.0f, 1 - owner.AngularDamping() * seconds),
                    owner.MaxAngularSpeed());
        }
        body.leftPosition = body.position;
        body.leftRotation = body.rotation;
        // Pushes act for one step only.
        body.pushes = {};
    }
    // A loop of its own, since a joint needs the new poses of the bodies at both ends.
    for (size_t i = 1; i < solver.solverBodies.size(); ++i)
        for (const Joint* joint : solver.solverBodies[i].body->joints)
            joint->KeepTogether();
}

// What is wedged in may tremble for ever and hardly get anywhere, and a ball may spin on the spot.
static bool TremblesInPlace(Body& body, float seconds)
{
    constexpr float tremble = 0.004f, turn = 0.08f, secondsToBelieveIt = 2;
    const Quat turned = body.rotation * body.stillRotation.Inverse();
    const Vec3 axis{turned.x, turned.y, turned.z}; // Half as long as the angle.
    // Compared with a remembered pose and not with the last step, so slow creeping adds up and
    // restarts the clock once it exceeds 0.004. The quarter matches the half angle: 0.08 squared /
    // 4 is 0.0016. The turning of a ball is ignored.
    if ((body.position - body.stillPosition).LengthSquared() > tremble * tremble ||
        (!body.isBall && axis.LengthSquared() > turn * turn / 4))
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
    // Finds the first body of an island and shortens the chain on the way, so later lookups are
    // quick.
    const auto leader = [&](int i) {
        while (leaders[i] != i)
            i = leaders[i] = leaders[leaders[i]];
        return i;
    };
    // The smaller index leads, so an island's leader is its lowest index. Only dynamic bodies are
    // joined: two heaps on one moving platform stay separate islands. The negative time keeps such
    // a heap awake, and becomes 0 when the next step adds its seconds.
    const auto join = [&](int a, int b) {
        const bool movesA = IsDynamic(solverBodies[a].body), movesB = IsDynamic(solverBodies[b].body);
        if (movesA && movesB)
            leaders[leader(std::max(a, b))] = leader(std::min(a, b));
        else if (a != 0 && b != 0) // Carried or pushed by something that code moves.
            solverBodies[movesA ? a : b].body->restTime = -seconds;
    };

    for (size_t i = 1; i < solverBodies.size(); ++i) {
        Body& body = *solverBodies[i].body;
        // A ball is as slow as its surface, or one that creeps along would keep a whole heap awake.
        const float restingSpin =
            std::max(restingAngularSpeed, body.isBall ? restingSpeed / body.innerRadius : 0);
        const bool rests = body.velocity.LengthSquared() < restingSpeed * restingSpeed &&
            body.angularVelocity.LengthSquared() < restingSpin * restingSpin;
        // TremblesInPlace is called first, as its clock has to run on even while the body rests.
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

    // Starts at the limit and can only shrink: an island reaches secondsToSleep only if each of
    // its bodies has rested that long.
    restTimes.assign(solverBodies.size(), secondsToSleep);
    for (size_t i = 1; i < solverBodies.size(); ++i) {
        float& shortest = restTimes[leader(static_cast<int>(i))];
        shortest = std::min(shortest, solverBodies[i].body->restTime);
    }
    // Kept apart because lastGroup grows within the loop. With 10 before, islands led by 1 and 4
    // become groups 11 and 14, and later numbers start above 14.
    const int firstGroup = lastGroup;
    for (size_t i = 1; i < solverBodies.size(); ++i) {
        Body& body = *solverBodies[i].body;
        // Step asserts that this is 0 when it begins. EachPair still works, as the manifolds hold
        // the indices themselves.
        body.solverBody = 0;
        body.isSearched = false;
        const int first = leader(static_cast<int>(i));
        // What lay on somebody restless may only just have lost him, and has to rest by itself first.
        body.restTime = restTimes[first];
        // Kinematic bodies don't fall asleep here but in TakePushes, once they no longer move.
        if (restTimes[first] < secondsToSleep || !IsDynamic(&body))
            continue;
        body.group = firstGroup + first;
        lastGroup = std::max(lastGroup, body.group);
        body.Sleep();
    }
}

// Old and present pose are made equal, so no movement is left over. The solids still lie where
// Probe put them and have to be placed at the real pose, where others will look for them.
void Body::Sleep()
{
    isAwake = false;
    velocity = angularVelocity = {};
    oldPosition = position;
    oldRotation = rotation;
    for (Collider* collider : colliders)
        if (Solid* solid = collider->known.solid.get())
            solid->Place(collider->WorldShape());
}

}
