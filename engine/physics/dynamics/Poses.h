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
    static void WriteTransforms();

    /// Bodies that code put elsewhere since the last step begin anew where they are.
    static void BeginStep();

    static void QueueFirstRead(Rigidbody& body);
    static void Add(Body& body);
    static void Remove(Body& body);
    static void Erase(Body& body);
    /// Whether its own pose counts, rather than that of its transform.
    static bool HasOwnPose(const Body& body);
    /// Takes over the pose of its transform if that was moved.
    static void ReadTransform(Body& body);
    static void SetPose(Body& body, Vec3 position, Quat rotation);
    static void QueueMassUpdate(Body& body);
    /// Brings them up to date, also for a body that was never active.
    static void UpdateMass(Body& body);

    /// Anything about it may be another.
    static void QueueUpdate(Collider& collider);
    /// Whom it may touch is another.
    static void QueueContactUpdate(Collider& collider);
    static void Remove(Collider& collider);

    // Around the steps of a frame, for interpolated bodies.
    static void RestoreTransforms();
    static void InterpolateTransforms();

private:
    static void ReadMovedTransforms();
    static Shape ShapeIn(const Collider& collider, const Body* body);
    static void UpdateCollider(Collider& collider);
    static void QueueMoved(Body& body);
    static void WriteTransform(Body& body);
    static void InterpolateTransform(Body& body, float part);
    static void UpdateMassValues(Body& body, std::span<const Shape> shapes);
    static void DiscardMoves();
};

}
