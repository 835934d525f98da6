/*
 * Ties a hinge joint to its body again each time it is enabled, with the object turned to its
 * closed pose for that moment, so that the angle counts from there. OnAuthored records that pose
 * relative to the connected body, SaveAnchors records the anchors once, and ReInitialize uses both
 * and then restores the rotation it found.
 */
#include "game/common/physics/HingeJointReInitializer.h"

namespace game {

void HingeJointReInitializer::OnAuthored()
{
    if (const Rigidbody* connected = ConnectedBody())
        defaultRotationFromConnected =
            (connected->transform->Rotation().Inverse() * transform->Rotation()).Eulers();
}

void HingeJointReInitializer::OnEnable()
{
    SaveAnchors();
    if (!hasInitializedJoint && ConnectedBody())
        ReInitialize(*MyHingeJoint());
}

void HingeJointReInitializer::OnDisable() { hasInitializedJoint = false; }

void HingeJointReInitializer::SaveAnchors()
{
    const HingeJoint* joint = MyHingeJoint();
    // Without a joint the flag stays false, so OnEnable can try again. Once saved, the first
    // anchors are kept.
    if (!joint || std::exchange(hasSavedAnchors, true))
        return;
    defaultAnchor = joint->Anchor();
    defaultConnectedAnchor = joint->ConnectedAnchor();
}

void HingeJointReInitializer::ReInitialize(HingeJoint& joint)
{
    // A joint takes its rest pose when it is tied to a body, so the object need not be switched off and on.
    Rigidbody* connected = joint.ConnectedBody();
    const Quat rotation = transform->Rotation();
    joint.ConnectedBody(nullptr);
    transform->Rotation(connected->transform->Rotation() * Quat::Euler(defaultRotationFromConnected));
    // The physics must know the closed pose before the joint is tied again.
    Physics::SyncTransforms();
    joint.Anchor(defaultAnchor);
    joint.ConnectedBody(connected);
    joint.ConnectedAnchor(defaultConnectedAnchor);
    transform->Rotation(rotation);
    Physics::SyncTransforms();
    hasInitializedJoint = true;
}

}
