#pragma once
#include "engine/physics/Rigidbody.h"
#include "framework/Framework.h"

namespace framework {

/// Takes the body beside it to places within one physics step, and remembers the last move for those who
/// stand on it. Without a body it does nothing.
class RigidbodyMover : public Component
{
public:
    /// In the world. What is in the way gets pushed. A body that isn't active yet is put there.
    void MovePosition(Vec3 position);
    void MoveRotation(Quat rotation);

    Vec3 LastMoveDeltaPosition() const { return lastMoveDeltaPosition; }
    void LastMoveDeltaPosition(Vec3 value) { lastMoveDeltaPosition = value; }
    Quat LastMoveDeltaRotation() const { return lastMoveDeltaRotation; }
    void LastMoveDeltaRotation(Quat value) { lastMoveDeltaRotation = value; }
    Vec3 LastMoveVelocity() const { return lastMoveDeltaPosition / Time::PhysicsStep(); }
    /// Radians per second.
    Vec3 LastMoveAngularVelocity() const { return lastMoveAngularVelocity; }
    /// How fast a point of the world goes along with the body.
    Vec3 GetLastMovePointVelocity(Vec3 point) const;

    // Of the body. Writing them puts it there without a move.
    Vec3 Position() const { return body ? body->Position() : transform->Position(); }
    void Position(Vec3 value);
    Quat Rotation() const { return body ? body->Rotation() : transform->Rotation(); }
    void Rotation(Quat value);

    void OnCreate() override { body = Get<Rigidbody>(); }
    void OnEnable() override;
    void OnAfterFrame() override;
    void OnDisable() override { StopRoutine("StopAfterSteps"); }

private:
    /// The body may come later than the mover.
    bool FindBody() { return body || (body = Get<Rigidbody>()); }
    Routine StopAfterSteps();

    Ref<Rigidbody> body;
    Vec3 lastMoveDeltaPosition;
    Quat lastMoveDeltaRotation;
    Vec3 lastMoveAngularVelocity;
    bool movedLastFrame = false;

    DESCRIBE(RigidbodyMover, Component, (),
        (MovePosition, MoveRotation, (void(Vec3))Position, (void(Quat))Rotation, LastMoveVelocity,
            (Vec3() const)LastMoveDeltaPosition, (Quat() const)LastMoveDeltaRotation,
            LastMoveAngularVelocity))
};

// These put an object somewhere, with the help of its mover if it has a body.
void MoveObject(SceneObject& object, Vec3 position);
/// In the space of its parent.
void MoveObjectLocally(SceneObject& object, Vec3 localPosition);
void TurnObjectLocally(SceneObject& object, Vec3 localEulers);

}
