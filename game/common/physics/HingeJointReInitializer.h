#pragma once
#include "engine/physics/Joint.h"
#include "game/Game.h"

namespace game {

/// Lets a lid or door that was switched off while open measure its limits and spring from the closed pose
/// again.
class HingeJointReInitializer : public Component
{
public:
    Vec3 defaultRotationFromConnected; ///< Degrees; unless the file says others, as it stands there.

    HingeJoint* MyHingeJoint() const { return Get<HingeJoint>(); }
    Rigidbody* ConnectedBody() const { return MyHingeJoint() ? MyHingeJoint()->ConnectedBody() : nullptr; }

    void OnAuthored() override;
    void OnCreate() override { SaveAnchors(); }
    void OnEnable() override;
    void OnDisable() override;

private:
    void SaveAnchors();
    void ReInitialize(HingeJoint& joint);

    bool hasSavedAnchors = false;
    Vec3 defaultAnchor, defaultConnectedAnchor;
    bool hasInitializedJoint = false;

    DESCRIBE(HingeJointReInitializer, Component, (defaultRotationFromConnected), (ConnectedBody))
};

}
