#pragma once
#include "engine/core/Transform.h"

namespace engine {

/// What a constrained object follows, and how far from it.
struct ConstraintSource
{
    Ref<Transform> transform;
    float weight = 1;
    Vec3 translationOffset;
    Vec3 rotationOffset; ///< Euler degrees.

    DESCRIBE(ConstraintSource, void, (transform, weight, translationOffset, rotationOffset))
};

/// Moves its object along with others without being their child: at the end of each frame, parents first.
class Constraint : public Component
{
public:
    static constexpr bool isBehaviour = false;

    /// 0 leaves the object where it was when the constraint was switched on, 1 puts it where the sources are.
    float weight = 1;
    bool active = true;
    std::vector<ConstraintSource> sources;

    float Weight() const { return weight; }
    void Weight(float value) { weight = Clamp01(value); }
    bool Active() const { return active; }
    void Active(bool value);
    /// Sets the offsets first, so that nothing moves now.
    void SwitchOnInPlace();

    void OnEnable() override;
    void OnDisable() override;

    static void ApplyAll();

protected:
    /// The pose the live sources ask for; false without any.
    virtual bool Target(Vec3& position, Quat& rotation) const = 0;
    virtual void HoldOffsets() = 0;
    /// The weighted mean of what a source gives, with the sum of the live weights.
    template<class Give>
    float Mean(const Give& give) const;

private:
    void Apply();
    void KeepRestPose();
    int Depth() const;

    Vec3 restPosition;
    Quat restRotation;
    bool isResting = false;

    DESCRIBE(Constraint, Component, (weight, active, sources),
        ((void(float))Weight, (void(bool))Active, SwitchOnInPlace))
};

/// Follows places and rotations like a child.
class ParentConstraint : public Constraint
{
    bool Target(Vec3& position, Quat& rotation) const override;
    void HoldOffsets() override;

    DESCRIBE(ParentConstraint, Constraint, ())
};

/// Follows places only.
class PositionConstraint : public Constraint
{
public:
    Vec3 translationOffset;

private:
    bool Target(Vec3& position, Quat& rotation) const override;
    void HoldOffsets() override;

    DESCRIBE(PositionConstraint, Constraint, (translationOffset))
};

/// Follows rotations only.
class RotationConstraint : public Constraint
{
public:
    Vec3 rotationOffset; ///< Euler degrees.

private:
    bool Target(Vec3& position, Quat& rotation) const override;
    void HoldOffsets() override;

    DESCRIBE(RotationConstraint, Constraint, (rotationOffset))
};

}
