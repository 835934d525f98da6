/*
 * Holds the settings of a body and passes what code asks of it on to the simulation. The settings
 * are fields of the component, while pose, speed, joints and waiting pushes are in the `Body`
 * behind `state`. Numbers set here go through `Refuse` or `RefuseBelow`, which log a bad one and
 * leave the old value in place. Pushes and moves are gathered in `state->pushes` for the next
 * step, while a new position, rotation or velocity is written at once.
 */
#include "engine/physics/Rigidbody.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/physics/dynamics/Poses.h"
#include "engine/physics/dynamics/World.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"

namespace engine {

namespace {

// One sum is enough: an infinite or NaN part makes it infinite or NaN, and opposite infinities add
// up to NaN.
bool IsFinite(Quat q) { return std::isfinite(q.x + q.y + q.z + q.w); }

template<class Value>
bool Refuse(const Rigidbody& body, Value value, const char* what)
{
    if (IsFinite(value))
        return false;
    Log::Warning(body.object, std::string(what).append(" that is not finite was refused"));
    return true;
}

bool RefuseBelow(const Rigidbody& body, float value, float least, const char* what)
{
    // NaN fails the first comparison, so it is refused as well; the second test is for infinity.
    if (value >= least && std::isfinite(value))
        return false;
    Log::Warning(body.object, std::string(what).append(" can't be ").append(std::to_string(value)));
    return true;
}

constexpr float leastMass = 1e-6f;

}

Rigidbody::Rigidbody() : state(std::make_unique<Body>(*this))
{
    state->id = Id();
    transform->Watch(true);
    Poses::QueueFirstRead(*this);
}

// Stands here because `unique_ptr` needs the complete `Body` to delete it, and the header merely
// declares that type.
Rigidbody::~Rigidbody() = default;

void Rigidbody::OnEnable() { Poses::Add(*state); }
void Rigidbody::OnDisable() { Poses::Remove(*state); }

void Rigidbody::OnDestroy()
{
    state->isGone = true;
    // `Leave` has to take the joint off this list, or the loop would never end. Going from the
    // back avoids an iterator that the removal would break.
    while (!state->joints.empty())
        state->joints.back()->Leave();
    Poses::Erase(*state);
}

void Rigidbody::Mass(float value)
{
    // Writing the same mass again doesn't wake the body, so code may do it every frame.
    if (value == mass || RefuseBelow(*this, value, leastMass, "a mass"))
        return;
    mass = value;
    state->Wake();
}

void Rigidbody::LinearDamping(float value)
{
    if (!RefuseBelow(*this, value, 0, "a damping"))
        linearDamping = value;
}

void Rigidbody::AngularDamping(float value)
{
    if (!RefuseBelow(*this, value, 0, "a damping"))
        angularDamping = value;
}

void Rigidbody::UseGravity(bool value)
{
    if (std::exchange(useGravity, value) != value)
        state->Wake();
}

void Rigidbody::Kinematic(bool value)
{
    if (kinematic == value)
        return;
    kinematic = value;
    // The speed is cleared even outside the world, because the setters for velocity ignore a
    // kinematic body and couldn't do it later.
    if (value)
        state->velocity = state->angularVelocity = {};
    if (!state->isInWorld)
        return;
    state->pushes.KeepMoves();
    state->Wake();
    for (Collider* collider : state->colliders)
        Poses::QueueContactUpdate(*collider);
}

void Rigidbody::Freeze(engine::Freeze value)
{
    if (std::exchange(freeze, value) != value)
        state->Wake();
}

void Rigidbody::FreezeRotation(bool value)
{
    // With PositionY and RotationX frozen (4 + 16 = 20), true gives 116. False gives 4: it frees
    // all three axes, also one that was frozen by itself.
    Freeze(value ? freeze | Freeze::Rotation : freeze & ~Freeze::Rotation);
}

void Rigidbody::MaxAngularSpeed(float value)
{
    if (!RefuseBelow(*this, value, 0, "a speed"))
        maxAngularSpeed = value;
}

void Rigidbody::InertiaScale(float value)
{
    if (!RefuseBelow(*this, value, 1e-3f, "a scale of inertia"))
        inertiaScale = value;
}

void Rigidbody::CollisionMode(engine::CollisionMode value) { collisionMode = value; }
void Rigidbody::Interpolate(Interpolation value) { interpolate = value; }

Vec3 Rigidbody::CentreOfMass() const
{
    // `computed` is a mark and not a place; it means that no centre was written.
    if (centreOfMass != computed)
        return centreOfMass;
    Poses::UpdateMass(*state);
    // `state->centre` differs from a world offset by the rotation alone, so it is turned into the
    // world before the transform makes it local.
    return transform->VectorToLocal(transform->Rotation() * state->centre);
}

void Rigidbody::CentreOfMass(Vec3 value)
{
    if (Refuse(*this, value, "a centre of mass"))
        return;
    centreOfMass = value;
    Poses::QueueMassUpdate(*state);
}

// A body that will be active in a moment, or never, is where its transform is.
Vec3 Rigidbody::Position() const
{
    return Poses::HasOwnPose(*state) ? state->position : transform->Position();
}
Quat Rigidbody::Rotation() const
{
    return Poses::HasOwnPose(*state) ? state->rotation : transform->Rotation();
}

Vec3 Rigidbody::WorldCentreOfMass() const
{
    Poses::UpdateMass(*state);
    return Position() + Rotation() * state->centre;
}

void Rigidbody::Position(Vec3 value)
{
    if (Refuse(*this, value, "a position"))
        return;
    // Takes in a transform written since the last read. Otherwise the rotation passed on below
    // could be an old one and would undo that write.
    Poses::ReadTransform(*state);
    Poses::SetPose(*state, value, state->rotation);
}

void Rigidbody::Rotation(Quat value)
{
    if (Refuse(*this, value, "a rotation"))
        return;
    Poses::ReadTransform(*state);
    Poses::SetPose(*state, state->position, value.Normalized());
}

void Rigidbody::MovePosition(Vec3 value)
{
    if (Refuse(*this, value, "a position") || !state->isInWorld)
        return;
    // A target and not a sum: a second call before the step replaces the first.
    state->pushes.position = value;
    state->pushes.movesPosition = true;
    state->Wake();
}

void Rigidbody::MoveRotation(Quat value)
{
    if (Refuse(*this, value, "a rotation") || !state->isInWorld)
        return;
    state->pushes.rotation = value.Normalized();
    state->pushes.movesRotation = true;
    state->Wake();
}

Vec3 Rigidbody::Velocity() const { return state->velocity; }
Vec3 Rigidbody::AngularVelocity() const { return state->angularVelocity; }

Vec3 Rigidbody::PointVelocity(Vec3 point) const
{
    // Turning adds to the speed with the distance from the centre of mass: at 3 radians per
    // second, a point 2 away from the axis gains 6.
    return state->velocity + Cross(state->angularVelocity, point - WorldCentreOfMass());
}

static bool IsExactly(Vec3 a, Vec3 b) { return a.x == b.x && a.y == b.y && a.z == b.z; }

void Rigidbody::Velocity(Vec3 value)
{
    // An equal velocity is dropped before `Wake`, so that setting zero again and again lets a body
    // sleep.
    if (Refuse(*this, value, "a velocity") || kinematic || IsExactly(value, state->velocity))
        return;
    state->velocity = value;
    state->Wake();
}

void Rigidbody::AngularVelocity(Vec3 value)
{
    if (Refuse(*this, value, "an angular velocity") || kinematic || IsExactly(value, state->angularVelocity))
        return;
    state->angularVelocity = value;
    state->Wake();
}

static void Add(Pushes& pushes, Vec3 value, PushMode mode)
{
    (mode == PushMode::Force                 ? pushes.force
            : mode == PushMode::Impulse      ? pushes.impulse
            : mode == PushMode::Acceleration ? pushes.acceleration
                                             : pushes.change) += value;
}

static void AddTurn(Pushes& pushes, Vec3 value, PushMode mode)
{
    (mode == PushMode::Force                 ? pushes.torque
            : mode == PushMode::Impulse      ? pushes.turnImpulse
            : mode == PushMode::Acceleration ? pushes.turnAcceleration
                                             : pushes.turnChange) += value;
}

// Says whether a push counts and wakes the body if so; call it after all other checks. A push of
// zero wakes nothing.
bool Rigidbody::TakesPush(Vec3 value) const
{
    if (Refuse(*this, value, "a push") || kinematic || !state->isInWorld || IsExactly(value, {}))
        return false;
    state->Wake();
    return true;
}

void Rigidbody::AddForce(Vec3 value, PushMode mode)
{
    if (TakesPush(value))
        Add(state->pushes, value, mode);
}

void Rigidbody::AddLocalForce(Vec3 value, PushMode mode) { AddForce(Rotation() * value, mode); }

void Rigidbody::AddForceAt(Vec3 value, Vec3 point, PushMode mode)
{
    // The point is checked first, because `TakesPush` would already have woken the body.
    if (Refuse(*this, point, "a point") || !TakesPush(value))
        return;
    Add(state->pushes, value, mode);
    Vec3 turn = Cross(point - WorldCentreOfMass(), value);
    // As much angular velocity as a force with that effect on the speed would give.
    if (mode == PushMode::Acceleration || mode == PushMode::VelocityChange)
        turn = state->InverseInertia() * (turn * mass);
    AddTurn(state->pushes, turn, mode);
}

void Rigidbody::AddTorque(Vec3 value, PushMode mode)
{
    if (TakesPush(value))
        AddTurn(state->pushes, value, mode);
}

void Rigidbody::AddLocalTorque(Vec3 value, PushMode mode) { AddTorque(Rotation() * value, mode); }

void Rigidbody::AddExplosion(float strength, Vec3 centre, float radius, PushMode mode)
{
    const Vec3 way = WorldCentreOfMass() - centre;
    const float distance = way.Length();
    // Strength falls evenly to zero at the edge: 10 at distance 2 of radius 5 gives 10 * (1 - 0.4)
    // = 6. Right at the centre there is no direction, so it pushes up. A radius of zero or less
    // never passes the test, so it is never divided by.
    if (distance < radius)
        AddForce((distance > 0 ? way / distance : Vec3::Up) * (strength * (1 - distance / radius)), mode);
}

void Rigidbody::Sleep()
{
    if (state->isInWorld && !kinematic)
        state->Sleep();
}
void Rigidbody::WakeUp() { state->Wake(); }
bool Rigidbody::IsSleeping() const { return !state->isAwake; }

const std::vector<Collider*>& Rigidbody::Colliders() const
{
    Physics::SyncTransforms();
    if (state->isInWorld)
        return state->colliders;
    // Outside the world the list is built anew on each call, in memory that the body keeps, so the
    // next call overwrites what an earlier reference shows.
    state->listed.clear();
    object->EachBelow<Collider>(
        [this](Collider& collider) {
            // A collider further down may belong to another body, so being below this object isn't
            // enough.
            if (collider.Body() == this)
                state->listed.push_back(&collider);
        },
        true);
    return state->listed;
}

}
