#pragma once
#include "framework/Framework.h"

namespace framework {

/// Toolbox: Base of what pushes and turns some kind of body all the time.
class ConstantAccelerationBase : public Component
{
public:
    Vec3 acceleration, relativeAcceleration; ///< The relative ones go along the body's own axes.
    Vec3 torque, relativeTorque;

    Vec3 Acceleration() const { return acceleration; }
    void Acceleration(Vec3 value) { acceleration = value; }
    Vec3 RelativeAcceleration() const { return relativeAcceleration; }
    void RelativeAcceleration(Vec3 value) { relativeAcceleration = value; }
    Vec3 Torque() const { return torque; }
    void Torque(Vec3 value) { torque = value; }
    Vec3 RelativeTorque() const { return relativeTorque; }
    void RelativeTorque(Vec3 value) { relativeTorque = value; }

    // From now on it keeps its direction when the body turns.
    void RelativeToWorldAcceleration()
    {
        acceleration += transform->VectorToWorld(std::exchange(relativeAcceleration, {}));
    }
    void RelativeToWorldTorque() { torque += transform->VectorToWorld(std::exchange(relativeTorque, {})); }

    void OnPhysicsStep() override = 0;

    DESCRIBE(ConstantAccelerationBase, Component,
        (acceleration, relativeAcceleration, torque, relativeTorque),
        ((void(Vec3))Acceleration, (void(Vec3))RelativeAcceleration, (void(Vec3))Torque,
            (void(Vec3))RelativeTorque, RelativeToWorldAcceleration, RelativeToWorldTorque))
};

}
