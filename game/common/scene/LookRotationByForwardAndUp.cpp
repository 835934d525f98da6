#include "framework/wiring/Vector3Axis.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Turns its object to look along an axis of one object, with an axis of another as its up.
class LookRotationByForwardAndUp : public Component
{
public:
    Ref<Transform> forwardAxisSource; ///< None, as below: the world.
    Vector3Axis forwardAxis{Vector3Axis::AxisTypes::Z};
    Ref<Transform> upAxisSource;
    Vector3Axis upAxis{Vector3Axis::AxisTypes::Y};
    Vec3 rotationOffset; ///< Degrees, in its own space.

    Transform* ForwardAxisSource() const { return forwardAxisSource; }
    void ForwardAxisSource(Transform* value) { forwardAxisSource = value; }
    Transform* UpAxisSource() const { return upAxisSource; }
    void UpAxisSource(Transform* value) { upAxisSource = value; }
    void UpdateRotation()
    {
        const Quat look = Quat::Look(
            forwardAxis.GetAxisVectorFrom(forwardAxisSource), upAxis.GetAxisVectorFrom(upAxisSource));
        transform->Rotation(look * Quat::Euler(rotationOffset));
    }

    void OnAfterFrame() override { UpdateRotation(); }

    DESCRIBE(LookRotationByForwardAndUp, Component,
        (forwardAxisSource, forwardAxis, upAxisSource, upAxis, rotationOffset),
        ((void(Transform*))ForwardAxisSource, (void(Transform*))UpAxisSource, UpdateRotation))
};

}
