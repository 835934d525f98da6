#include "framework/motion/following/CopyTransformValues.h"
#include "framework/wiring/TransformOf.h"

namespace framework {

void CopyTransformValues::SetTarget(EngineObject* thing) { target = TransformOf(thing); }

void CopyTransformValues::OnEnable()
{
    body = Get<Rigidbody>();
    smoothPosition.Value(copyLocalValues ? transform->LocalPosition() : transform->Position());
    smoothRotation.ValueAsQuaternion(copyLocalValues ? transform->LocalRotation() : transform->Rotation());
    smoothScale.Value(transform->LocalScale());
}

void CopyTransformValues::OnPhysicsStep()
{
    if (!target || !body)
        return;
    const Transform* parent = copyLocalValues ? transform->Parent() : nullptr;
    if (copyPosition) {
        smoothPosition.FollowToTargetValue(
            parent ? parent->PointToWorld(target->LocalPosition()) : target->Position(), Time::PhysicsStep());
        body->MovePosition(smoothPosition.Value());
    }
    if (copyRotation) {
        smoothRotation.FollowToTargetValue(
            parent ? parent->Rotation() * target->LocalRotation() : target->Rotation(), Time::PhysicsStep());
        body->MoveRotation(smoothRotation.ValueAsQuaternion());
    }
}

void CopyTransformValues::OnAfterFrame()
{
    if (!target)
        return;
    if (!body && copyPosition) {
        smoothPosition.FollowToTargetValue(copyLocalValues ? target->LocalPosition() : target->Position());
        copyLocalValues ? transform->LocalPosition(smoothPosition.Value())
                        : transform->Position(smoothPosition.Value());
    }
    if (!body && copyRotation) {
        smoothRotation.FollowToTargetValue(copyLocalValues ? target->LocalRotation() : target->Rotation());
        const Quat rotation = smoothRotation.ValueAsQuaternion();
        copyLocalValues ? transform->LocalRotation(rotation) : transform->Rotation(rotation);
    }
    if (copyScale) {
        smoothScale.FollowToTargetValue(target->LocalScale());
        transform->LocalScale(smoothScale.Value());
    }
}

void CopyTransformValues::CopyInstantly()
{
    if (!target)
        return;
    if (copyPosition && copyLocalValues)
        transform->LocalPosition(target->LocalPosition());
    else if (copyPosition)
        transform->Position(target->Position());
    if (copyRotation && copyLocalValues)
        transform->LocalRotation(target->LocalRotation());
    else if (copyRotation)
        transform->Rotation(target->Rotation());
    if (copyScale)
        transform->LocalScale(target->LocalScale());
    OnEnable();
}

}
