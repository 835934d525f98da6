#pragma once
#include "engine/core/Transform.h"
#include "engine/maths/Bounds.h"
#include "engine/physics/Physics.h"

namespace engine {

struct Body;

/// What a push changes, and whether mass and time count; see `Rigidbody::AddForce`.
enum class PushMode
{
    Force,         ///< For one step, against the mass.
    Impulse,       ///< At once, against the mass.
    Acceleration,  ///< For one step, whatever the mass.
    VelocityChange ///< At once, whatever the mass.
};
DESCRIBE_ENUM(PushMode, Force, Impulse, Acceleration, VelocityChange)

/// What a body can't do, along and about the axes of the world; values may be added up.
enum class Freeze
{
    None = 0,
    PositionX = 2,
    PositionY = 4,
    PositionZ = 8,
    Position = 14,
    RotationX = 16,
    RotationY = 32,
    RotationZ = 64,
    Rotation = 112,
    All = 126
};
DESCRIBE_ENUM(
    Freeze, None, PositionX, PositionY, PositionZ, Position, RotationX, RotationY, RotationZ, Rotation, All)
constexpr Freeze operator|(Freeze a, Freeze b) { return Freeze(int(a) | int(b)); }
constexpr Freeze operator&(Freeze a, Freeze b) { return Freeze(int(a) & int(b)); }
constexpr Freeze operator~(Freeze a) { return Freeze(int(Freeze::All) & ~int(a)); }

enum class CollisionMode
{
    Discrete,
    Continuous,
    ContinuousDynamic,
    Speculative
};
DESCRIBE_ENUM(CollisionMode, Discrete, Continuous, ContinuousDynamic, Speculative)

enum class Interpolation
{
    None,
    Interpolate,
    Extrapolate ///< Acts like `Interpolate`.
};
DESCRIBE_ENUM(Interpolation, None, Interpolate, Extrapolate)

/// Makes its object move as a solid thing, with all colliders on and below it. Unless it is kinematic, which
/// is moved by code only and pushes others away.
class Rigidbody : public Component
{
public:
    static constexpr bool isBehaviour = false;

    Rigidbody();
    ~Rigidbody() override;

    float Mass() const { return mass; }
    void Mass(float value);
    /// How much of its speed it loses per second.
    float LinearDamping() const { return linearDamping; }
    void LinearDamping(float value);
    float AngularDamping() const { return angularDamping; }
    void AngularDamping(float value);
    bool UseGravity() const { return useGravity; }
    void UseGravity(bool value);
    bool Kinematic() const { return kinematic; }
    void Kinematic(bool value);
    engine::Freeze Freeze() const { return freeze; }
    void Freeze(engine::Freeze value);
    bool FreezeRotation() const { return (freeze & Freeze::Rotation) == Freeze::Rotation; }
    void FreezeRotation(bool value);
    /// Radians per second.
    float MaxAngularSpeed() const { return maxAngularSpeed; }
    void MaxAngularSpeed(float value);
    engine::CollisionMode CollisionMode() const { return collisionMode; }
    void CollisionMode(engine::CollisionMode value);
    /// Shows the object between its last two poses, for what the camera follows.
    Interpolation Interpolate() const { return interpolate; }
    void Interpolate(Interpolation value);
    /// Local. Computed from the colliders until it is written.
    Vec3 CentreOfMass() const;
    void CentreOfMass(Vec3 value);
    /// Above 1 it turns more lazily than its shape says, which steadies thin limbs.
    float InertiaScale() const { return inertiaScale; }
    void InertiaScale(float value);
    /// So many times heavier it is where limbs touch it, or what they hold: bodies with joints. Nobody else
    /// feels that, but it would crush a limb below it.
    float MassScaleForLimbs() const { return massScaleForLimbs; }
    void MassScaleForLimbs(float value) { massScaleForLimbs = value; }

    // The body's own pose: that of the last step or placement. A transform written since shows in it after
    // the next query or step. Writing it places the body: nothing on the way is pushed, and it keeps its
    // speed.
    Vec3 Position() const;
    void Position(Vec3 value);
    Quat Rotation() const;
    void Rotation(Quat value);
    Vec3 WorldCentreOfMass() const;

    /// Carried out in the next step. A kinematic body sweeps there and pushes what is in its way.
    void MovePosition(Vec3 value);
    void MoveRotation(Quat value);

    Vec3 Velocity() const;
    void Velocity(Vec3 value);
    /// Radians per second about each axis of the world.
    Vec3 AngularVelocity() const;
    void AngularVelocity(Vec3 value);
    /// Of a point in the world that moves with the body.
    Vec3 PointVelocity(Vec3 point) const;

    // Pushes add up and act in the next step.
    void AddForce(Vec3 value, PushMode mode = PushMode::Force);
    void AddLocalForce(Vec3 value, PushMode mode = PushMode::Force);
    /// At a point in the world, so it turns the body as well.
    void AddForceAt(Vec3 value, Vec3 point, PushMode mode = PushMode::Force);
    void AddTorque(Vec3 value, PushMode mode = PushMode::Force);
    void AddLocalTorque(Vec3 value, PushMode mode = PushMode::Force);
    /// Away from the centre, less with distance, nothing beyond the radius.
    void AddExplosion(float strength, Vec3 centre, float radius, PushMode mode = PushMode::Force);

    void Sleep();
    void WakeUp();
    bool IsSleeping() const;

    /// What its colliders would hit first on the way, by the layer table.
    Hit Sweep(Vec3 direction, float length = Unlimited) const;
    std::vector<Hit> SweepAll(Vec3 direction, float length = Unlimited) const;
    /// All colliders that belong to it now, oldest first, triggers too.
    const std::vector<Collider*>& Colliders() const;

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

    /// For physics itself.
    Body& State() const { return *state; }

private:
    friend class Poses;
    bool TakesPush(Vec3 value) const;

    std::unique_ptr<Body> state;

    static constexpr Vec3 computed{Unlimited, Unlimited, Unlimited};

    float mass = 1;
    float linearDamping = 0;
    float angularDamping = 0.05f;
    bool useGravity = true;
    bool kinematic = false;
    engine::Freeze freeze = Freeze::None;
    float maxAngularSpeed = Physics::DefaultMaxAngularSpeed;
    engine::CollisionMode collisionMode = CollisionMode::Discrete;
    Interpolation interpolate = Interpolation::None;
    Vec3 centreOfMass = computed;
    float inertiaScale = 1;
    float massScaleForLimbs = 1;

    DESCRIBE(Rigidbody, Component,
        (mass, linearDamping, angularDamping, useGravity, kinematic, freeze, maxAngularSpeed, collisionMode,
            interpolate, centreOfMass, inertiaScale),
        ((void(float))Mass, (void(float))LinearDamping, (void(float))AngularDamping, (void(bool))UseGravity,
            (void(bool))Kinematic, (void(bool))FreezeRotation, (void(Vec3))Position, (void(Quat))Rotation,
            (void(Vec3))Velocity, (void(Vec3))AngularVelocity, Sleep, WakeUp))
};

/// A Rigidbody under the name that some models use.
class ArticulationBody : public Rigidbody
{
    DESCRIBE(ArticulationBody, Rigidbody, ())
};

}
