/*
 * Answers questions about the mass, speed, extent and joints of one object from lists of its
 * rigidbodies and colliders. The collider list without triggers and the joint groups are derived
 * from those lists on first use and kept in optionals, so an empty result is remembered too.
 * Refresh renews the lists and drops both derived ones with them. Masses and speeds are read anew
 * at each call, and entries that are gone are passed over.
 */
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "engine/physics/Joint.h"

namespace framework {

using Group = ObjectPhysicsInfo::ConnectedRigidbodyGroup;

// A collider whose trigger flag changes later stays in or out of the list until Refresh.
const std::vector<Ref<Collider>>& ObjectPhysicsInfo::CollidersExcludingTriggers()
{
    if (!collidersExcludingTriggers) {
        collidersExcludingTriggers.emplace();
        for (const Ref<Collider>& collider : Colliders())
            if (collider && !collider->IsTrigger())
                collidersExcludingTriggers->push_back(collider);
    }
    return *collidersExcludingTriggers;
}

bool Group::Contains(const Rigidbody* body) const
{
    return body && std::find(rigidbodies.begin(), rigidbodies.end(), body) != rigidbodies.end();
}

// The body is added before its joints are followed, so a ring such as A to B to A ends at the
// Contains check. A joint without a connected body leads nowhere.
static void Fill(Group& group, Rigidbody* body)
{
    group.rigidbodies.push_back(body);
    for (const Joint* joint : body->GetAll<Joint>())
        if (Rigidbody* connected = joint->ConnectedBody(); connected && !group.Contains(connected))
            Fill(group, connected);
}

// The pointer holds only until the vector grows or is reset.
static Group* FindGroup(std::vector<Group>& groups, const Rigidbody* body)
{
    const auto found = std::find_if(
        groups.begin(), groups.end(), [body](const Group& group) { return group.Contains(body); });
    return found == groups.end() ? nullptr : &*found;
}

// Joints are followed from their own body only, so a later body may lead into an earlier group.
static void AddGroup(std::vector<Group>& groups, Group added)
{
    // With joints from A to B and from B to C, and B listed first, the group {B, C} exists when A
    // brings {A, B, C}; only A is then added to it.
    for (const Ref<Rigidbody>& body : added.rigidbodies)
        if (Group* known = FindGroup(groups, body)) {
            for (const Ref<Rigidbody>& other : added.rigidbodies)
                if (!known->Contains(other))
                    known->rigidbodies.push_back(other);
            return;
        }
    groups.push_back(std::move(added));
}

const std::vector<Group>& ObjectPhysicsInfo::ConnectedRigidbodyGroups()
{
    if (!connectedRigidbodyGroups) {
        std::vector<Group>& groups = connectedRigidbodyGroups.emplace();
        for (const Ref<Rigidbody>& body : Rigidbodies()) {
            // A body without a joint of its own starts no group, but can still be in one through
            // another body's joint.
            if (!body || !body->Get<Joint>() || FindGroup(groups, body))
                continue;
            Group group;
            Fill(group, body);
            AddGroup(groups, std::move(group));
        }
    }
    return *connectedRigidbodyGroups;
}

// Null for a body in no group; the pointer ends with the next Refresh.
const Group* ObjectPhysicsInfo::GetConnectedRigidbodyGroupFor(const Rigidbody* body)
{
    ConnectedRigidbodyGroups();
    return FindGroup(*connectedRigidbodyGroups, body);
}

float ObjectPhysicsInfo::TotalMass()
{
    float mass = 0;
    for (const Ref<Rigidbody>& body : Rigidbodies())
        if (body)
            mass += body->Mass();
    return mass;
}

Rigidbody* ObjectPhysicsInfo::GetRigidbodyWithMaxMass()
{
    Rigidbody* heaviest = nullptr;
    for (const Ref<Rigidbody>& body : Rigidbodies())
        if (body && (!heaviest || body->Mass() > heaviest->Mass()))
            heaviest = body;
    return heaviest;
}

// Squares are compared so that one root is enough. Without bodies the speed is 0.
float ObjectPhysicsInfo::RigidbodiesMaxSpeed()
{
    float squared = 0;
    for (const Ref<Rigidbody>& body : Rigidbodies())
        if (body)
            squared = std::max(squared, body->Velocity().LengthSquared());
    return std::sqrt(squared);
}

float ObjectPhysicsInfo::RigidbodiesMaxAngularSpeed()
{
    float squared = 0;
    for (const Ref<Rigidbody>& body : Rigidbodies())
        if (body)
            squared = std::max(squared, body->AngularVelocity().LengthSquared());
    return std::sqrt(squared);
}

bool ObjectPhysicsInfo::IsMotionless(float maxSpeed, float maxAngularSpeed)
{
    return RigidbodiesMaxSpeed() <= maxSpeed && RigidbodiesMaxAngularSpeed() <= maxAngularSpeed;
}

// The greater of the two shares counts. With maxSpeed 2 and errorScale 0.5 a speed of 1 gives 0,
// 1.5 gives 0.5 and 2 gives 1.
float ObjectPhysicsInfo::GetMotionlessProgress(float maxSpeed, float maxAngularSpeed, float errorScale)
{
    return std::max(InverseLerp(maxSpeed * errorScale, maxSpeed, RigidbodiesMaxSpeed()),
        InverseLerp(maxAngularSpeed * errorScale, maxAngularSpeed, RigidbodiesMaxAngularSpeed()));
}

Bounds ObjectPhysicsInfo::GetColliderBounds(bool ignoreTrigger)
{
    if (!rootTransform)
        return {};
    // Starts without a box, so that the world's origin isn't drawn into the union.
    std::optional<Bounds> bounds;
    for (const Ref<Collider>& collider : ignoreTrigger ? CollidersExcludingTriggers() : Colliders())
        if (collider && collider->EnabledAndActive())
            Unite(bounds, collider->Bounds());
    return bounds ? *bounds : Bounds{rootTransform->Position(), {}};
}

const Bounds& ObjectPhysicsInfo::GetCachedColliderBounds(bool ignoreTrigger)
{
    BoundsCache& cache = ignoreTrigger ? ignoreTriggerColliderBoundsCache : colliderBoundsCache;
    if (cache.lastUpdateStep != Time::StepCount()) {
        cache.lastUpdateStep = Time::StepCount();
        cache.bounds = GetColliderBounds(ignoreTrigger);
    }
    return cache.bounds;
}

void ObjectPhysicsInfo::Refresh()
{
    connectedRigidbodyGroups.reset();
    rigidbodiesGetter.Refresh();
    collidersGetter.Refresh();
    collidersExcludingTriggers.reset();
}

Vec3 ObjectPhysicsInfo::ClosestPoint(Vec3 point)
{
    std::optional<Vec3> closest;
    for (const Ref<Collider>& collider : CollidersExcludingTriggers())
        if (collider && collider->EnabledAndActive())
            if (const Vec3 own = collider->ClosestPoint(point);
                !closest || Distance(own, point) < Distance(*closest, point))
                closest = own;
    // The root's position is taken even if a point was found, so the root must exist.
    return closest.value_or(rootTransform->Position());
}

}
