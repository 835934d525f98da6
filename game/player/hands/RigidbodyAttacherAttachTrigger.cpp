/*
 * Collects the bodies inside a trigger collider and has the attacher grab the nearest once it has
 * stayed the nearest for long enough. OnTriggerStay fills one list during a physics step,
 * OnPhysicsStep hands it over as the finished one, and OnFrame reads only that. The attacher's
 * state feeds back, since holding something switches the collider off. A second component passes
 * an attacher's events on to scene events.
 */
#include "game/player/hands/RigidbodyAttacherAttachTrigger.h"
#include "engine/physics/Collider.h"

namespace game {

Collider* RigidbodyAttacherAttachTrigger::MyCollider() const { return colliderGetter.GetComponent(this); }

void RigidbodyAttacherAttachTrigger::AllowedRigidbodies(const Rigidbodies* value)
{
    // An empty list allows nothing, while null lifts the restriction.
    isRestricted = value;
    if (value)
        allowedRigidbodies = *value;
}

void RigidbodyAttacherAttachTrigger::OnPhysicsStep()
{
    // Frames thus see a whole step's contacts and not a half-filled list. A body that is no longer
    // touched drops out at the next swap.
    std::swap(containedRigidbodyInfos, stayedRigidbodyInfos);
    stayedRigidbodyInfos.clear();
}

void RigidbodyAttacherAttachTrigger::OnTriggerStay(Collider* other)
{
    const Ref<Rigidbody> body = other->Body();
    if (!EnabledAndActive() || other->IsTrigger() || !body || !other->object->HasTag(targetTag))
        return;
    if (isRestricted &&
        std::find(allowedRigidbodies.begin(), allowedRigidbodies.end(), body) == allowedRigidbodies.end())
        return;
    const Vec3 middle = MyCollider() ? MyCollider()->Bounds().center : transform->Position();
    // Squared distances order the same way as real ones and need no root.
    const float sqrDistance = (other->ClosestPoint(middle) - middle).LengthSquared();
    const auto known =
        std::ranges::find_if(stayedRigidbodyInfos, [&](const auto& info) { return info.rigidbody == body; });
    // A body with several colliders gets one entry with its nearest: after 0.04 and then 0.01 it
    // keeps 0.01.
    if (known == stayedRigidbodyInfos.end())
        stayedRigidbodyInfos.push_back({body, sqrDistance});
    else
        known->minColliderSqrDistance = std::min(known->minColliderSqrDistance, sqrDistance);
}

Rigidbody* RigidbodyAttacherAttachTrigger::NearestRigidbody() const
{
    const auto nearest =
        std::ranges::min_element(containedRigidbodyInfos, {}, &RigidbodyInfo::minColliderSqrDistance);
    return nearest == containedRigidbodyInfos.end() ? nullptr : nearest->rigidbody.Get();
}

void RigidbodyAttacherAttachTrigger::AttachingRigidbody(Rigidbody* value)
{
    if (attachingRigidbody == value)
        return;
    attachingRigidbody = value;
    // Another target, or none, starts the wait again, so time spent on one body doesn't count for
    // the next.
    FloatBehaviour::Set(attachTime, 0);
    if (value)
        onAttachingTransformChanged.Raise(value->transform);
}

void RigidbodyAttacherAttachTrigger::OnFrame()
{
    if (Collider* collider = MyCollider())
        collider->Enabled(IsWorking());
    const bool grabs = currentAction == ActionType::Attach && MyAttacher() && !HasAttachedRigidbody();
    AttachingRigidbody(grabs ? NearestRigidbody() : nullptr);
    if (attachingRigidbody) {
        if (attachTime)
            attachTime->Add(Time::Delta());
        // Without attachTime the grab comes in the same frame. In the next frame
        // HasAttachedRigidbody makes the target null, which resets the timer.
        if (!attachTime || attachTime->ValueReachedMax())
            MyAttacher()->Attach(attachingRigidbody);
    } else {
        FloatBehaviour::Set(attachTime, 0);
    }
    BoolBehaviour::Set(syncIsWorking, IsWorking());
    BoolBehaviour::Set(syncHasTargetNearby, !containedRigidbodyInfos.empty());
}

void RigidbodyAttacherAttachTrigger::OnDisable()
{
    containedRigidbodyInfos.clear();
    stayedRigidbodyInfos.clear();
}

/// Tells scenes what an attacher takes and lets go.
class RigidbodyAttacherEventTrigger : public Component
{
public:
    SceneObjectEvent onAttached, onDetached;
    Ref<RigidbodyAttacher> attacher;

    RigidbodyAttacher* Attacher() const { return attacher; }
    void Attacher(RigidbodyAttacher* value)
    {
        // Unsubscribes from the old attacher before it is replaced. If this component is off,
        // OnEnable subscribes to the new one later.
        OnDisable();
        attacher = value;
        if (EnabledAndActive())
            OnEnable();
    }
    void SetAttacher(Transform* attacherTransform)
    {
        // A null transform, or one without an attacher, leaves the present attacher in place.
        if (RigidbodyAttacher* found =
                attacherTransform ? attacherTransform->Get<RigidbodyAttacher>().Get() : nullptr)
            Attacher(found);
    }

    void OnEnable() override
    {
        if (!attacher)
            return;
        attacher->Attached.Add(this, &RigidbodyAttacherEventTrigger::OnAttached);
        attacher->Detached.Add(this, &RigidbodyAttacherEventTrigger::OnDetached);
    }
    void OnDisable() override
    {
        if (!attacher)
            return;
        attacher->Attached.Remove(this, &RigidbodyAttacherEventTrigger::OnAttached);
        attacher->Detached.Remove(this, &RigidbodyAttacherEventTrigger::OnDetached);
    }

private:
    void OnAttached(RigidbodyAttacher*, Rigidbody* body) { onAttached.Raise(body->object); }
    // Detach raises its event only for a body that still exists, so its object can be read here.
    void OnDetached(RigidbodyAttacher*, Rigidbody* body) { onDetached.Raise(body->object); }

    DESCRIBE(RigidbodyAttacherEventTrigger, Component, (onAttached, onDetached, attacher),
        ((void(RigidbodyAttacher*))Attacher, SetAttacher))
};

}
