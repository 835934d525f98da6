/*
 * Keeps bodies, transforms and colliders in agreement. What changes outside the simulation is
 * queued, and Synchronise works through the queues: bodies, then colliders, then mass values, each
 * of which needs the one before. BeginStep does this ahead of a step and moves the solids of
 * placed bodies, and WriteTransforms brings the results back. Between steps InterpolateTransforms
 * shows poses in between, which RestoreTransforms replaces with the simulated ones before the next
 * step. Each of these writers ends by discarding the moves it caused, or they would be read as
 * moves made by code.
 */
#include "engine/physics/dynamics/Poses.h"
#include "engine/frame/Frame.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/physics/collision/ColliderTree.h"
#include "engine/physics/dynamics/World.h"
#include "engine/physics/shapes/MassValues.h"
#include "engine/system/Clock.h"
#include "engine/system/Reset.h"

namespace engine {

namespace {

// A collider is in it once, as its `isChanged` tells, and Remove takes it out.
std::vector<Collider*> changed;
std::vector<Ref<Rigidbody>> fresh; // Made since; templates have some too, which come to nothing.
// Bodies that code placed, whose mass values are old, and whose transform is to follow.
std::vector<Body*> placed, withOldMass, late;
ResetAtStart reset{[] {
    changed.clear();
    fresh.clear();
    for (auto* list : {&placed, &withOldMass, &late})
        list->clear();
}};

// Finer than what counts as equal elsewhere, or a slow turn would come in jerks.
bool IsSame(Quat a, Quat b)
{
    // A quaternion and its negative are the same rotation, so one is flipped if they point apart.
    // The limit allows a distance of about 3e-6, a turn of some 6e-6 radians.
    const float side = Dot(a, b) < 0 ? -1 : 1;
    const Quat way{a.x - side * b.x, a.y - side * b.y, a.z - side * b.z, a.w - side * b.w};
    return Dot(way, way) < 1e-11f;
}

/// Calls `visit(object)` for all that has moved since the last time.
template<class Visit>
void TakeMoved(const Visit& visit)
{
    std::vector<Transform*>& moved = Transform::Moved();
    // Looks at the list anew each time, so what is added during a visit is taken too.
    while (!moved.empty()) {
        Transform* transform = moved.back();
        transform->ToWorld();
        transform->RemoveFromMoved();
        visit(*transform->object);
    }
}

// Relative to b: around 2 it allows 0.002, around 0 nothing.
bool IsNearly(float a, float b) { return std::abs(a - b) <= 0.001f * std::abs(b); }

// Position and rotation are left out: a solid can be moved, but another form takes a new one.
bool HasSameForm(const Shape& a, const Shape& b)
{
    return a.kind == b.kind && a.hull == b.hull && a.mesh == b.mesh && IsNearly(a.size.x, b.size.x) &&
        IsNearly(a.size.y, b.size.y) && IsNearly(a.size.z, b.size.z) && IsNearly(a.radius, b.radius) &&
        IsNearly(a.reach, b.reach);
}

Body* StateOf(const Rigidbody* body) { return body ? &body->State() : nullptr; }

void CountAbove(Body& body)
{
    body.depth = 0;
    // Bodies that are gone don't count, so that Erase can correct the depths of those below.
    for (const SceneObject* above = body.owner.object->Parent(); above; above = above->Parent())
        if (Rigidbody* other = above->Get<Rigidbody>(); other && !other->State().isGone)
            ++body.depth;
}

// What moves an upper body's transform moves those of the bodies below it, which therefore come later.
template<class Visit>
void ParentsFirst(const Visit& visit)
{
    // The first round sees all bodies and so finds the greatest depth; with a depth of 2 there are
    // three rounds.
    int deepest = 0;
    for (int depth = 0; depth <= deepest; ++depth)
        for (Body* body : World::Bodies()) {
            deepest = std::max(deepest, body->depth);
            if (body->depth == depth)
                visit(*body);
        }
}

// What depends on scale is given in the local space of a transform, and used in metres along its axes.
Vec3 InMetres(const Transform& transform, Vec3 local)
{
    return transform.Rotation().Inverse() * transform.VectorToWorld(local);
}

// Scratch space of Synchronise and UpdateMass, emptied before each use.
std::vector<Shape> shapes;

}

void Poses::Synchronise()
{
    if (Transform::Moved().empty() && changed.empty() && fresh.empty() && withOldMass.empty())
        return;
    // A body may have died since, or have been read already when it was added.
    for (const Ref<Rigidbody>& body : fresh)
        if (body && !body->State().isPosed && body->object->Scene())
            ReadTransform(body->State());
    fresh.clear();
    ReadMovedTransforms();
    for (size_t i = 0; i < changed.size(); ++i) {
        // Cleared first, as Remove would otherwise erase the collider from the list that is being
        // walked.
        changed[i]->known.isChanged = false;
        UpdateCollider(*changed[i]);
    }
    changed.clear();
    // Comes last, because UpdateCollider queues bodies here and sets the shapes that are weighed.
    for (Body* body : withOldMass) {
        shapes.clear();
        for (const Collider* collider : body->colliders)
            if (!collider->IsTrigger())
                shapes.push_back(collider->known.shape);
        UpdateMassValues(*body, shapes);
    }
    withOldMass.clear();
}

void Poses::UpdateMassValues(Body& body, std::span<const Shape> shapes)
{
    body.areMassValuesOld = false;
    // Without anything solid a body keeps the mass values it had.
    if (std::any_of(shapes.begin(), shapes.end(), [](const Shape& shape) { return shape.IsSolid(); }))
        body.Weigh(shapes);
    // After Weigh, so that a centre given by the owner stands.
    if (body.owner.centreOfMass != Rigidbody::computed)
        body.centre = InMetres(*body.owner.transform, body.owner.centreOfMass);
}

void Poses::UpdateMass(Body& body)
{
    // Outside the world a body has no list of colliders, so they are looked up in the hierarchy
    // instead.
    if (body.isInWorld) {
        Synchronise();
    } else if (body.areMassValuesOld) {
        shapes.clear();
        body.owner.object->EachBelow<Collider>(
            [&](const Collider& collider) {
                // Colliders below may belong to another body that is nearer to them.
                if (collider.Enabled() && !collider.IsTrigger() && collider.FindBody() == &body.owner)
                    shapes.push_back(ShapeIn(collider, &body));
            },
            false);
        UpdateMassValues(body, shapes);
    }
}

// Bodies first: where a collider is in its body depends on both.
void Poses::ReadMovedTransforms()
{
    // Colliders are only queued, and updated by Synchronise when all bodies have been read.
    TakeMoved([](SceneObject& object) {
        for (Component* component : object.Components())
            if (auto* body = component->As<Rigidbody>())
                ReadTransform(body->State());
            else if (auto* collider = component->As<Collider>(); collider && collider->known.isPlaced)
                QueueUpdate(*collider);
    });
}

void Poses::ReadTransform(Body& body)
{
    const Transform& transform = *body.owner.transform;
    const Vec3 position = transform.Position();
    const Quat rotation = transform.Rotation();
    if (body.isInWorld)
        CountAbove(body); // It may hang below another one since, without having moved.
    // Compared with what the transform last held, not with the body's own pose: while it shows a
    // pose in between the two differ, and the simulated one would be lost.
    if (body.isPosed && position == body.seenPosition && IsSame(rotation, body.seenRotation))
        return;
    body.seenPosition = position;
    body.seenRotation = rotation;
    body.position = position;
    body.rotation = rotation;
    body.isPosed = true;
    // A transform moved by code wins over a pose that was still waiting to be written.
    body.isTransformLate = false;
    QueueMoved(body);
}

void Poses::QueueMoved(Body& body)
{
    if (!body.isInWorld)
        return;
    for (Collider* collider : body.colliders)
        ColliderTree::Update(*collider);
    // In the list once, however often it is moved before the next step.
    if (!std::exchange(body.isPlaced, true))
        placed.push_back(&body);
}

void Poses::BeginStep()
{
    World::EachSolid([](const Solid& solid) {
        // A new layer and the end of a collider aren't reported to the physics, so they are looked for.
        if (solid.collider && (solid.layer != solid.collider->object->Layer() || solid.collider->IsDying()))
            QueueUpdate(*solid.collider);
    });
    // Reading the moved transforms adds to `placed`, so it has to come before the loop.
    Synchronise();
    for (Body* body : placed) {
        // Cleared even for a body that is skipped below, or it could never be queued again.
        body->isPlaced = false;
        // What was put back in the meantime has never been away.
        if (!std::memcmp(&body->position, &body->leftPosition, sizeof(Vec3)) &&
            !std::memcmp(&body->rotation, &body->leftRotation, sizeof(Quat)))
            continue;
        for (Collider* collider : body->colliders)
            if (Solid* solid = collider->known.solid.get()) {
                solid->Place(collider->WorldShape());
                World::Disturb(*solid);
            }
        body->Wake();
    }
    placed.clear();
}

bool Poses::HasOwnPose(const Body& body)
{
    // An enabled body outside the world doesn't count: Add will drop its pose and read the
    // transform.
    return body.isPosed && (body.isInWorld || !body.owner.EnabledAndActive()) && body.owner.object->Scene();
}

void Poses::SetPose(Body& body, Vec3 position, Quat rotation)
{
    body.position = position;
    body.rotation = rotation;
    // After the new pose is set, as the colliders are updated in the tree from here.
    QueueMoved(body);
    // Within a step the transform follows at once. Otherwise it waits for InterpolateTransforms,
    // and several calls in a frame cost one write.
    if (Time::InPhysicsStep() || !body.owner.object->Scene())
        WriteTransform(body);
    else if (!std::exchange(body.isTransformLate, true))
        late.push_back(&body);
}

void Poses::QueueUpdate(Collider& collider)
{
    if (!std::exchange(collider.known.isChanged, true))
        changed.push_back(&collider);
}

void Poses::QueueContactUpdate(Collider& collider)
{
    // Done here, because UpdateCollider returns early when neither form nor place has changed.
    if (collider.known.solid)
        World::Disturb(*collider.known.solid);
    QueueUpdate(collider);
}

void Poses::QueueMassUpdate(Body& body)
{
    // Also set outside the world, where UpdateMass looks at it when the values are asked for.
    body.areMassValuesOld = true;
    if (body.isInWorld && std::find(withOldMass.begin(), withOldMass.end(), &body) == withOldMass.end())
        withOldMass.push_back(&body);
}

Shape Poses::ShapeIn(const Collider& collider, const Body* body)
{
    const Transform& transform = *collider.transform;
    Shape shape = collider.Form(transform.WorldScale());
    shape.position = transform.Position() + transform.Rotation() * shape.position;
    shape.rotation = transform.Rotation() * shape.rotation;
    if (body) {
        // From the world into the body: with no rotation, a collider at x = 5 and a body at 3 give
        // 2. Both come from transforms, which agree with each other even while a pose in between
        // is shown. Without a body the shape stays in world space.
        const Quat back = body->owner.transform->Rotation().Inverse();
        shape.position = back * (shape.position - body->owner.transform->Position());
        shape.rotation = back * shape.rotation;
    }
    return shape;
}

void Poses::UpdateCollider(Collider& collider)
{
    if (!collider.EnabledAndActive()) {
        Remove(collider);
        return;
    }
    // A body outside the world can't carry it, so the collider counts as part of the level.
    Body* body = StateOf(collider.FindBody());
    if (body && !body->isInWorld)
        body = nullptr;
    const Shape shape = ShapeIn(collider, body);
    Collider::Known& known = collider.known;
    // A trigger or a dying collider stays placed, but has no solid.
    const bool isSolid = !collider.IsTrigger() && shape.IsSolid() && !collider.IsDying();
    const int layer = collider.object->Layer();
    const bool isSame = known.isPlaced && known.body == body && HasSameForm(shape, known.shape) &&
        isSolid == (known.solid != nullptr) && (!isSolid || known.solid->layer == layer);
    // Nothing is woken or weighed for an update that changes nothing, as when the collider only
    // went along with its body.
    if (isSame && shape.position == known.shape.position && IsSame(shape.rotation, known.shape.rotation))
        return;

    if (!isSame) {
        // Moving it out leaves the pointer null, by which the code below knows that a new solid is
        // due.
        if (known.solid)
            World::Discard(std::move(known.solid));
        if (known.body && known.body != body) {
            std::erase(known.body->colliders, &collider);
            QueueMassUpdate(*known.body);
        }
        // Sorted by Id, so that the order doesn't depend on which collider was updated first.
        if (body && (!known.isPlaced || known.body != body))
            body->colliders.insert(
                std::lower_bound(body->colliders.begin(), body->colliders.end(), &collider,
                    [](const Collider* a, const Collider* b) { return a->Id() < b->Id(); }),
                &collider);
        known.body = body;
    }
    known.shape = shape;
    known.isPlaced = true;
    if (isSolid && !known.solid) {
        known.solid = std::make_unique<Solid>(collider, body, shape);
        known.solid->Place(collider.WorldShape());
        World::Add(*known.solid);
    } else if (isSolid) {
        known.solid->Place(collider.WorldShape());
    }
    if (known.solid)
        World::Disturb(*known.solid);
    if (body) {
        QueueMassUpdate(*body);
        body->Wake();
    }
    ColliderTree::Add(collider);
}

void Poses::Remove(Collider& collider)
{
    Collider::Known& known = collider.known;
    if (std::exchange(known.isChanged, false))
        std::erase(changed, &collider);
    // One that was never placed is in no tree, body or world, and is done once it is off the list.
    if (!std::exchange(known.isPlaced, false))
        return;
    ColliderTree::Remove(collider);
    if (known.solid)
        World::Discard(std::move(known.solid));
    if (known.body) {
        std::erase(known.body->colliders, &collider);
        QueueMassUpdate(*known.body);
        known.body->Wake();
        known.body = nullptr;
    }
}

void Poses::QueueFirstRead(Rigidbody& body) { fresh.push_back(&body); }

void Poses::Add(Body& body)
{
    if (body.isInWorld)
        return;
    // Makes ReadTransform take the pose even if the transform is where it was last seen.
    body.isPosed = false;
    body.velocity = body.angularVelocity = {};
    body.pushes = {};
    World::Add(body);
    // After World::Add, as depth is counted and moves are queued only for a body in the world.
    ReadTransform(body);
    // Colliders already placed may have belonged to a body above or to the level, and find their
    // body anew.
    body.owner.object->EachBelow<Collider>([](Collider& collider) {
        if (collider.known.isPlaced)
            QueueUpdate(collider);
    });
    body.owner.object->EachBelow<Rigidbody>([](Rigidbody& below) { CountAbove(below.State()); });
}

void Poses::Remove(Body& body)
{
    if (!body.isInWorld)
        return;
    body.velocity = body.angularVelocity = {};
    body.pushes = {};
    // Each Remove takes the collider out of this list, which ends the loop. It goes from the back,
    // so nothing has to shift.
    while (!body.colliders.empty()) {
        Collider& collider = *body.colliders.back();
        Remove(collider);
        if (collider.EnabledAndActive())
            QueueUpdate(collider); // It goes to the next body above, or to the level.
    }
    World::Remove(body);
}

void Poses::Erase(Body& body)
{
    Remove(body);
    for (auto* list : {&placed, &withOldMass, &late})
        std::erase(*list, &body);
    // Depth 0 can't become less, so those bodies are passed over.
    for (Body* other : World::Bodies())
        if (other->depth > 0)
            CountAbove(*other);
}

void Poses::WriteTransform(Body& body)
{
    Transform& transform = *body.owner.transform;
    transform.PositionAndRotation(body.position, body.rotation);
    // Read back and not copied, as the way through the parents may round. Otherwise the next read
    // would take the difference for a move.
    body.seenPosition = transform.Position();
    body.seenRotation = transform.Rotation();
    body.isTransformLate = false;
}

void Poses::WriteTransforms()
{
    // What hangs below a moved body went along with it, and is put back where the simulation has it.
    ParentsFirst([](Body& body) {
        if (body.hasMoved || body.depth > 0)
            WriteTransform(body);
    });
    // Only now are the flags cleared, as the loop above still needs them.
    for (Body* body : World::Bodies())
        if (std::exchange(body->hasMoved, false))
            for (Collider* collider : body->colliders)
                ColliderTree::Update(*collider);
    DiscardMoves();
}

// Everything that moved just now went with its body. Only inactive bodies must be told.
void Poses::DiscardMoves()
{
    // Poses of active bodies are what was just written. An inactive one went along with its
    // parent, and its pose has to follow.
    TakeMoved([](SceneObject& object) {
        if (!object.ActiveInHierarchy())
            if (Rigidbody* body = object.Get<Rigidbody>())
                ReadTransform(body->State());
    });
}

void Poses::RestoreTransforms()
{
    // Without a step to come, what is shown may stay.
    if (Time::PhysicsStepsDue() == 0)
        return;
    bool isAny = false;
    for (Body* body : World::Bodies())
        isAny |= body->isShownBetween;
    if (!isAny)
        return;
    // Moves made by code are read first, or they would be overwritten and then discarded.
    Synchronise();
    ParentsFirst([](Body& body) {
        // The exchange stands first so that the flag is cleared for lower bodies too.
        if (std::exchange(body.isShownBetween, false) || body.depth > 0)
            WriteTransform(body);
    });
    DiscardMoves();
}

void Poses::InterpolateTransforms()
{
    bool isAny = !late.empty();
    for (Body* body : World::Bodies())
        isAny |= body->isShownBetween || (body->owner.Interpolate() != Interpolation::None && body->isAwake);
    if (!isAny)
        return;
    Synchronise();
    // A cleared flag means that the transform was read or written since it was queued.
    for (Body* body : late)
        if (body->isTransformLate)
            WriteTransform(*body);
    late.clear();
    ParentsFirst([part = Time::PhysicsFraction()](Body& body) {
        // A body that code has just placed is shown where it was put, not on the way there.
        if (body.owner.Interpolate() != Interpolation::None && !body.isPlaced)
            InterpolateTransform(body, part);
        else if (body.isShownBetween || body.depth > 0)
            WriteTransform(body);
    });
    DiscardMoves();
}

void Poses::InterpolateTransform(Body& body, float part)
{
    // With a part of 0.25, a body that went from 2 to 4 is shown at 2.5. Its own pose stays as
    // simulated.
    const Vec3 position = Lerp(body.oldPosition, body.position, part);
    const Quat rotation = Slerp(body.oldRotation, body.rotation, part);
    // A lower body is written even so, as its parent may have carried its transform along.
    if (body.depth == 0 && position == body.seenPosition && IsSame(rotation, body.seenRotation))
        return;
    Transform& transform = *body.owner.transform;
    transform.PositionAndRotation(position, rotation);
    body.seenPosition = transform.Position();
    body.seenRotation = transform.Rotation();
    body.isShownBetween = true;
}

static const FrameWork restore{Moment::UiEvents, [] { Poses::RestoreTransforms(); }, 1000};
static const FrameWork interpolate{Moment::PhysicsDone, [] { Poses::InterpolateTransforms(); }};

}
