#pragma once
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"

namespace engine {

class CapsuleController;

/// What a capsule ran into while it was moved.
struct ControllerHit
{
    CapsuleController* controller;
    Ref<Collider> collider;
    Ref<Rigidbody> body; ///< None for level geometry.
    Vec3 point, normal;
};

/// Components that want to know what the capsule of their object runs into.
class ControllerListener
{
public:
    virtual ~ControllerListener() = default;
    virtual void OnControllerHit(const ControllerHit& hit) = 0;
};

/// An upright capsule for those who walk by code instead of forces: it slides along whatever is in its way.
class CapsuleController : public Collider
{
public:
    enum ContactPoints
    {
        Nothing = 0,
        Sides = 1,
        Above = 2,
        Below = 4
    };

    float Radius() const { return radius; }
    void Radius(float value);
    /// From end to end, the round parts included.
    float Height() const { return height; }
    void Height(float value);
    Vec3 Centre() const { return centre; }
    void Centre(Vec3 value);
    /// It keeps this far from all things.
    float SkinWidth() const { return skinWidth; }
    void SkinWidth(float value) { skinWidth = value; }
    /// It doesn't walk up what is steeper, in degrees.
    float SlopeLimit() const { return slopeLimit; }
    void SlopeLimit(float value) { slopeLimit = value; }

    /// Gives the sides on which it was stopped.
    int Move(Vec3 way);
    int LastTouches() const { return touches; }
    bool IsGrounded() const { return touches & Below; }

private:
    Shape Form(Vec3 scale) const override;
    Hit Ahead(const Shape& capsule, Vec3 way) const;
    Vec3 Slide(Vec3 way, Vec3 normal) const;

    float radius = 0.5f, height = 2;
    Vec3 centre;
    float skinWidth = 0.02f;
    float slopeLimit = 45;
    int touches = Nothing;

    DESCRIBE(CapsuleController, Collider, (radius, height, centre, skinWidth, slopeLimit),
        ((void(float))Radius, (void(float))Height, (void(Vec3))Centre, (void(float))SkinWidth,
            (void(float))SlopeLimit))
};

}
