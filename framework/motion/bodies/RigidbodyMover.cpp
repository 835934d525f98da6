/*
 * Brings a body to a wanted pose within one physics step: a kinematic body is given the move
 * itself, another one the speed that covers the way in that time. The move is remembered until a
 * frame passes without a new one, so that riders can ask how fast a point goes along. For a body
 * that isn't kinematic on enabling, a routine clears its speeds after the steps. The free
 * functions choose between this mover and the plain transform.
 */
#include "framework/motion/bodies/RigidbodyMover.h"
#include "framework/wiring/Bodies.h"

namespace framework {

void RigidbodyMover::MovePosition(Vec3 position)
{
    if (!FindBody())
        return;
    if (!body->EnableDone())
        return transform->Position(position);
    // Stored before it is used, as LastMoveVelocity() is worked out from it: 0.1 in a step of 0.02
    // s gives a speed of 5.
    lastMoveDeltaPosition = position - body->Position();
    movedLastFrame = true;
    if (body->Kinematic())
        body->MovePosition(position);
    else
        body->Velocity(LastMoveVelocity());
}

void RigidbodyMover::MoveRotation(Quat rotation)
{
    if (!FindBody())
        return;
    if (!body->EnableDone())
        return transform->Rotation(rotation);
    const Quat before = body->Rotation();
    // This difference is in the body's own axes, while the turn below is in world axes, as the
    // angular velocity needs. A turn of 9 degrees in 0.02 s makes about 7.85 radians per second.
    lastMoveDeltaRotation = before.Inverse() * rotation;
    const Quat::AxisTurn turn = (rotation * before.Inverse()).ToAngleAxis();
    lastMoveAngularVelocity = turn.axis * (turn.degrees * Radians / Time::PhysicsStep());
    movedLastFrame = true;
    if (body->Kinematic())
        body->MoveRotation(rotation);
    else
        body->AngularVelocity(lastMoveAngularVelocity);
}

Vec3 RigidbodyMover::GetLastMovePointVelocity(Vec3 point) const
{
    // Turning adds speed with the distance from the body: at 2 radians per second, a point 3 away
    // from the axis gains 6.
    return body ? LastMoveVelocity() + Cross(lastMoveAngularVelocity, point - body->Position()) : Vec3();
}

void RigidbodyMover::Position(Vec3 value)
{
    if (FindBody())
        body->Position(value);
}

void RigidbodyMover::Rotation(Quat value)
{
    if (FindBody())
        body->Rotation(value);
}

void RigidbodyMover::OnEnable()
{
    if (body && !body->Kinematic())
        RestartRoutine("StopAfterSteps", StopAfterSteps());
}

void RigidbodyMover::OnAfterFrame()
{
    // The first call after a move only lowers the flag; the move is forgotten when the next call
    // finds it still down.
    if (!std::exchange(movedLastFrame, false)) {
        lastMoveDeltaPosition = lastMoveAngularVelocity = {};
        lastMoveDeltaRotation = {};
    }
}

// A body that was sent off to arrive in one step must not fly on.
Routine RigidbodyMover::StopAfterSteps()
{
    while (true) {
        co_await PhysicsStep();
        ClearVelocities(body);
    }
}

void MoveObject(SceneObject& object, Vec3 position)
{
    if (object.Get<Rigidbody>())
        object.GetOrAdd<RigidbodyMover>()->MovePosition(position);
    else
        object.transform->Position(position);
}

void MoveObjectLocally(SceneObject& object, Vec3 localPosition)
{
    const Transform* parent = object.transform->Parent();
    // MoveObject takes a world position, so the local one goes through the parent first.
    if (object.Get<Rigidbody>())
        MoveObject(object, parent ? parent->PointToWorld(localPosition) : localPosition);
    else
        object.transform->LocalPosition(localPosition);
}

void TurnObjectLocally(SceneObject& object, Vec3 localEulers)
{
    const Transform* parent = object.transform->Parent();
    const Quat rotation = Quat::Euler(localEulers);
    if (object.Get<Rigidbody>())
        object.GetOrAdd<RigidbodyMover>()->MoveRotation(parent ? parent->Rotation() * rotation : rotation);
    else
        object.transform->LocalRotation(rotation);
}

}
