#pragma once
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/Getters.h"
#include "game/player/hands/RigidbodyAttacher.h"

namespace game {

/// Feels what the attacher beside it could grab, and has it grab what stays the nearest for long enough.
class RigidbodyAttacherAttachTrigger : public Component
{
public:
    enum class ActionType
    {
        Idle = 0,
        Detect = 1,
        Attach = 2
    };
    using Rigidbodies = std::vector<Ref<Rigidbody>>;

    std::string targetTag = "Pickup";
    Ref<FloatBehaviour> attachTime; ///< Its maximum is how long a grab takes.
    Ref<BoolBehaviour> syncIsWorking, syncHasTargetNearby;
    TransformEvent onAttachingTransformChanged;

    RigidbodyAttacher* MyAttacher() const { return attacherGetter.GetComponent(this); }
    Collider* MyCollider() const;
    bool HasAttachedRigidbody() const { return MyAttacher() && MyAttacher()->AttachedRigidbody(); }
    /// What it is about to grab.
    Rigidbody* AttachingRigidbody() const { return attachingRigidbody; }
    /// None allows all. The list is copied.
    const Rigidbodies* AllowedRigidbodies() const { return isRestricted ? &allowedRigidbodies : nullptr; }
    void AllowedRigidbodies(const Rigidbodies* value);
    ActionType CurrentAction() const { return currentAction; }
    void CurrentAction(ActionType value) { currentAction = value; }
    bool IsWorking() const { return currentAction != ActionType::Idle && !HasAttachedRigidbody(); }

    void OnPhysicsStep() override;
    void OnTriggerStay(Collider* other) override;
    void OnFrame() override;
    void OnDisable() override;

private:
    struct RigidbodyInfo
    {
        Ref<Rigidbody> rigidbody;
        float minColliderSqrDistance;
    };
    Rigidbody* NearestRigidbody() const;
    void AttachingRigidbody(Rigidbody* value);

    /// What was inside during the last physics step, and what has been in this one so far.
    std::vector<RigidbodyInfo> containedRigidbodyInfos, stayedRigidbodyInfos;
    mutable ComponentGetter<RigidbodyAttacher> attacherGetter;
    mutable ComponentGetter<Collider> colliderGetter;
    Ref<Rigidbody> attachingRigidbody;
    Rigidbodies allowedRigidbodies;
    bool isRestricted = false;
    ActionType currentAction = ActionType::Idle;

    DESCRIBE(RigidbodyAttacherAttachTrigger, Component,
        (targetTag, attachTime, syncIsWorking, syncHasTargetNearby, onAttachingTransformChanged),
        ((void(ActionType))CurrentAction, IsWorking, HasAttachedRigidbody,
            (void(Rigidbody*))AttachingRigidbody))
};
DESCRIBE_ENUM(RigidbodyAttacherAttachTrigger::ActionType, Idle, Detect, Attach)

}
