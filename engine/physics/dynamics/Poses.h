#pragma once
#include "engine/physics/dynamics/Body.h"

namespace engine {

/// Keeps bodies and colliders where their transforms are, and transforms where the simulation moved the
/// bodies.
class Poses
{
public:
    /// Takes over all that was moved, scaled, switched or changed since.
    static void Synchronise();
    /// After a step.
    static void MoveTransforms();

    /// Bodies that code put elsewhere since the last step begin anew where they are.
    static void BeginStep();

    static void Made(Rigidbody& body);
    static void Enter(Body& body);
    static void Leave(Body& body);
    static void Forget(Body& body);
    /// Whether its own pose counts, rather than that of its transform.
    static bool HasOwn(const Body& body);
    /// Takes over the pose of its transform if that was moved.
    static void LookAt(Body& body);
    static void Write(Body& body, Vec3 position, Quat rotation);
    static void MassValuesChanged(Body& body);
    /// Brings them up to date, also for a body that was never active.
    static void LookAtMass(Body& body);

    /// Anything about it may be another.
    static void Changed(Collider& collider);
    /// Whom it may touch is another.
    static void Renewed(Collider& collider);
    static void Leave(Collider& collider);

    // Around the steps of a frame, for interpolated bodies.
    static void PutBack();
    static void Finish();

private:
    static void LookAtMoved();
    static Shape ShapeIn(const Collider& collider, const Body* body);
    static void Place(Collider& collider);
    static void Placed(Body& body);
    static void MoveTransform(Body& body);
    static void ShowBetween(Body& body, float part);
    static void UpdateMassValues(Body& body, std::span<const Shape> shapes);
    static void ForgetMoves();
};

}
