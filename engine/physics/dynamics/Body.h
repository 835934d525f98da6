#pragma once
#include "engine/physics/dynamics/Matrix.h"
#include <span>

namespace engine {

class Collider;
class Joint;
class Rigidbody;
struct Shape;

/// What code asked to be done to a body in the next step.
struct Pushes
{
    Vec3 force, impulse, torque, turnImpulse;                // Against mass and inertia.
    Vec3 acceleration, change, turnAcceleration, turnChange; // Whatever they are.
    Vec3 position;
    Quat rotation;
    bool movesPosition = false, movesRotation = false;

    /// Forgets all that pushes.
    void KeepMoves()
    {
        force = impulse = torque = turnImpulse = {};
        acceleration = change = turnAcceleration = turnChange = {};
    }
};

/// What the simulation knows of a Rigidbody.
struct Body
{
    explicit Body(Rigidbody& owner) : owner(owner) {}

    Rigidbody& owner;
    uint32_t id = 0;

    Vec3 position; ///< The own pose, which the transform follows.
    Quat rotation;
    Vec3 velocity, angularVelocity;
    Vec3 centre; ///< Of mass, in the own axes, in metres.
    // The inertia tensor per kilogram, in the own axes. Without any solid collider it is a ball of half a
    // metre.
    Symmetric inertia = Symmetric::Diagonal({0.1f, 0.1f, 0.1f});
    Symmetric inverseInertia = Symmetric::Diagonal({10, 10, 10});
    float innerRadius = 0.5f; ///< A ball of this size fits into its thinnest part.
    bool isBall = false;
    Pushes pushes;

    // The transform as last seen or written; when it differs, somebody moved it.
    Vec3 seenPosition;
    Quat seenRotation;
    bool isPosed = false;         ///< Has taken its pose from the transform.
    bool isTransformLate = false; ///< Its pose was written, and the transform will follow.

    Vec3 oldPosition; ///< The pose before the last step, for interpolation.
    Quat oldRotation;
    bool isShownBetween = false;
    Vec3 leftPosition; ///< Where the last step left it.
    Quat leftRotation;
    bool isPlaced = false; ///< Code may have put it elsewhere since.

    std::vector<Collider*> colliders; ///< Active ones, oldest first, triggers too.
    std::vector<Collider*> listed;    ///< All of them, as last asked for while it was inactive.
    std::vector<Joint*> joints;       ///< Active ones that hold it.
    int depth = 0;                    ///< So many bodies are above its object.

    bool isInWorld = false;
    bool isGone = false; ///< Its component is being destroyed.
    bool isAwake = false;
    bool hasMoved = false; ///< By the last step, and its transform doesn't know yet.
    bool areMassValuesOld = true;
    bool hadMass = false; ///< Its mass values were computed at least once.
    float restTime = 0;
    Vec3 stillPosition; ///< Close to which it has been for a while.
    Quat stillRotation;
    float stillTime = 0;
    bool isSearched = false; ///< Its contacts have been looked for, during a step.
    int solverBody = 0;      ///< Its number in the solver, during a step.
    int group = 0;           ///< Its island: those that fell asleep together wake together.

    Vec3 Centre() const { return position + rotation * centre; }
    /// Of mass and inertia as they answer a turn in the world.
    Symmetric InverseInertia() const;
    void Wake();
    /// Lies still until something wakes it.
    void Sleep();
    /// Takes centre and inertia from the shapes of its colliders, all equally dense.
    void Weigh(std::span<const Shape> shapes);
};

}
