#pragma once
#include "engine/physics/Joint.h"
#include "engine/physics/Rigidbody.h"
#include "game/Game.h"

namespace game {

/// Joins one body at a time to its own by a joint, and draws it near: a hand's grip, or glue.
class RigidbodyAttacher : public Component
{
public:
    enum class JointType
    {
        FixedJoint = 0,
        CharacterJoint = 1
    };
    using RigidbodyEventHandler = Event<RigidbodyAttacher*, Rigidbody*>;

    /// What is held, and by which joint.
    struct AttachInfo
    {
        Ref<engine::Rigidbody> Rigidbody;
        Ref<Joint> AttachJoint;
        Vec3 targetAnchorPosition; ///< On the held body: where the anchor ends up.

        Vec3 TargetAnchorWorldPosition() const;
        Vec3 AnchorWorldPosition() const;
        Vec3 ConnectedAnchorWorldPosition() const;
        /// After a change of size: the bodies stay as they are to each other.
        void ResetJointAnchors() const;
    };

    Ref<Rigidbody> jointConnectedBody; ///< None: the world.
    Ref<Transform> attachWaypoint;
    bool tweenAnchorToAttachPos = true; ///< Draws the surface of what it holds to the attach point.
    float anchorDistanceToAttachPos = 0.07f;
    float anchorTweenSpeed = 0.5f;
    JointType jointType = JointType::CharacterJoint;
    bool jointEnablePreprocessing = true;
    float jointLimit = 60; ///< Degrees.
    bool jointEnableProjection = true;
    bool logInfo = false;

    RigidbodyEventHandler BeforeAttached, Attached, Detached;

    Rigidbody* AttachedRigidbody() const { return attachInfo ? attachInfo->Rigidbody.Get() : nullptr; }
    Joint* AttachJoint() const { return attachInfo ? attachInfo->AttachJoint.Get() : nullptr; }
    const AttachInfo* InfoOfAttach() const { return attachInfo ? &*attachInfo : nullptr; }
    Vec3 AttachPosition() const;

    void Attach(Rigidbody* rigidbodyToAttach);
    void Detach();
    void DetachAll() { Detach(); }
    /// What it holds has been put elsewhere, and comes from there.
    void DrawNear();

    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;
    void OnDrawGuides(bool isPicked) override;

private:
    Joint* AddJoint(Rigidbody& body) const;
    Vec3 AnchorTarget(const Rigidbody& body, Vec3 point) const;
    Routine MoveAnchor(Ref<Joint> joint, Vec3 target);
    void SaveScales();

    std::optional<AttachInfo> attachInfo;
    Ref<Rigidbody> attachedRigidbodyOnDisable;
    Vec3 lastJointConnectedBodyScale{1, 1, 1}, lastAttachedRigidbodyScale{1, 1, 1};

    DESCRIBE(RigidbodyAttacher, Component,
        (jointConnectedBody, attachWaypoint, tweenAnchorToAttachPos, anchorDistanceToAttachPos,
            anchorTweenSpeed, jointType, jointEnablePreprocessing, jointLimit, jointEnableProjection,
            logInfo),
        (Attach, Detach, DetachAll, AttachedRigidbody, AttachPosition))
};
DESCRIBE_ENUM(RigidbodyAttacher::JointType, FixedJoint, CharacterJoint)

}
