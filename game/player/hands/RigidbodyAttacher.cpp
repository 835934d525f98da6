/*
 * Holds one body at a time by a joint that is added to the held body and tied to
 * jointConnectedBody, or to a fixed point of the world when there is none. Attach lets go of the
 * earlier body, builds the joint with both anchors at the attach point, and starts a routine that
 * slides the anchor towards the body's surface, so that the physics pull the body in. The shared
 * state is attachInfo, which Attach fills and Detach empties. Each frame checks that the body
 * still exists and is active, and whether sizes changed. Disabling lets go but remembers the body
 * for the next enabling.
 */
#include "game/player/hands/RigidbodyAttacher.h"
#include "engine/physics/Collider.h"
#include "engine/rendering/DebugLines.h"

namespace game {

Vec3 RigidbodyAttacher::AttachInfo::TargetAnchorWorldPosition() const
{
    return Rigidbody ? Rigidbody->transform->PointToWorld(targetAnchorPosition) : Vec3::Zero;
}

Vec3 RigidbodyAttacher::AttachInfo::AnchorWorldPosition() const
{
    return Rigidbody && AttachJoint ? Rigidbody->transform->PointToWorld(AttachJoint->Anchor()) : Vec3::Zero;
}

Vec3 RigidbodyAttacher::AttachInfo::ConnectedAnchorWorldPosition() const
{
    const engine::Rigidbody* holder = AttachJoint ? AttachJoint->ConnectedBody() : nullptr;
    return holder ? holder->transform->PointToWorld(AttachJoint->ConnectedAnchor()) : Vec3::Zero;
}

void RigidbodyAttacher::AttachInfo::ResetJointAnchors() const
{
    if (!AttachJoint)
        return;
    AttachJoint->Anchor(AttachJoint->Anchor());
    // Takes the world point where the held body's anchor lies now and makes it the holder's anchor
    // too, so the joint finds no gap to close after a change of size.
    if (const engine::Rigidbody* holder = AttachJoint->ConnectedBody(); holder && Rigidbody)
        AttachJoint->ConnectedAnchor(holder->transform->PointToLocal(AnchorWorldPosition()));
}

Vec3 RigidbodyAttacher::AttachPosition() const
{
    if (attachWaypoint)
        return attachWaypoint->Position();
    return jointConnectedBody ? jointConnectedBody->WorldCentreOfMass() : transform->Position();
}

void RigidbodyAttacher::Attach(Rigidbody* rigidbodyToAttach)
{
    const Ref<Rigidbody> body = rigidbodyToAttach;
    // Attaching the body that is already held is refused as well, so its joint and the movement of
    // its anchor go on undisturbed.
    if (!Enabled() || !body || body == AttachedRigidbody()) {
        Log::Warning(this,
            "Cannot attach. this.enabled = {0}, rigidbodyToAttach = {1}, AttachedRigidbody = {2}", Enabled(),
            body, Ref<Rigidbody>(AttachedRigidbody()));
        return;
    }
    Detach();
    // Raised before the joint exists, so a handler can still change jointType for this body. The
    // old body's Detached has been raised by then.
    BeforeAttached.Raise(this, body);
    // A handler may have destroyed the body, which is why it is kept in a Ref and checked again.
    if (!body)
        return;

    const Vec3 point = AttachPosition();
    const Vec3 target = tweenAnchorToAttachPos ? AnchorTarget(*body, point) : point;
    Joint* joint = AddJoint(*body);
    joint->Anchor(body->transform->PointToLocal(point));
    // Both anchors start at the same world point, so the joint doesn't jerk the body. Without a
    // connected body this anchor is given in world space.
    joint->ConnectedAnchor(jointConnectedBody ? jointConnectedBody->transform->PointToLocal(point) : point);
    attachInfo = AttachInfo{body, joint, body->transform->PointToLocal(target)};
    if (target != point)
        RestartRoutine("MoveAnchor", MoveAnchor(joint, attachInfo->targetAnchorPosition));
    // Without this the next OnFrame would compare with the sizes of an earlier body and reset the
    // anchors for nothing.
    SaveScales();
    Attached.Raise(this, body);
    if (logInfo)
        Log::Info(this, "Attached {0}", body);
}

Joint* RigidbodyAttacher::AddJoint(Rigidbody& body) const
{
    Joint* joint;
    if (jointType == JointType::FixedJoint) {
        joint = body.object->Add<FixedJoint>();
    } else {
        CharacterJoint* loose = body.object->Add<CharacterJoint>();
        loose->Projection(jointEnableProjection);
        loose->LowTwist({-jointLimit});
        loose->HighTwist({jointLimit});
        loose->Swing1({jointLimit});
        loose->Swing2({jointLimit});
        joint = loose;
    }
    joint->Preprocessing(jointEnablePreprocessing);
    joint->ConnectedBody(jointConnectedBody);
    // Attach sets the connected anchor itself, so the joint must not work out its own.
    joint->AutoConnectedAnchor(false);
    return joint;
}

Vec3 RigidbodyAttacher::AnchorTarget(const Rigidbody& body, Vec3 point) const
{
    std::optional<Vec3> nearest;
    body.object->EachBelow<Collider>([&](const Collider& collider) {
        if (collider.IsTrigger() || !collider.Enabled())
            return;
        const Vec3 way = collider.ClosestPoint(point) - point;
        if (!nearest || way.LengthSquared() < nearest->LengthSquared())
            nearest = way;
    });
    return nearest ? point + nearest->Normalized() * (nearest->Length() - anchorDistanceToAttachPos) : point;
}

Routine RigidbodyAttacher::MoveAnchor(Ref<Joint> joint, Vec3 target)
{
    const Vec3 start = joint->Anchor();
    // Measured in the held body's own space: 0.23 at a speed of 0.5 takes 0.46 seconds. A speed of
    // 0 or less gets there in one physics step.
    const float duration = anchorTweenSpeed > 0 ? Distance(start, target) / anchorTweenSpeed : 0;
    float elapsed = 0;
    do {
        co_await PhysicsStep();
        elapsed += Time::PhysicsStep();
        // The joint may be destroyed while the routine waits, and the loop then ends.
        if (joint)
            joint->Anchor(Lerp(start, target, duration > 0 ? elapsed / duration : 1));
    } while (joint && elapsed < duration);
}

void RigidbodyAttacher::DrawNear()
{
    if (!AttachJoint() || !AttachedRigidbody())
        return;
    Joint* joint = AttachJoint();
    // Puts the anchor where the holder's anchor is now, so the moved body isn't snatched back,
    // then slides it to the same target as before.
    joint->Anchor(AttachedRigidbody()->transform->PointToLocal(joint->ConnectedAnchorWorld()));
    RestartRoutine("MoveAnchor", MoveAnchor(joint, attachInfo->targetAnchorPosition));
}

void RigidbodyAttacher::Detach()
{
    // Letting go also cancels a body remembered for the next enabling.
    attachedRigidbodyOnDisable = nullptr;
    if (!attachInfo)
        return;
    // Emptied before Detached is raised, so handlers already find nothing held.
    const AttachInfo released = *std::exchange(attachInfo, std::nullopt);
    if (released.AttachJoint) {
        released.AttachJoint->Enabled(false); // More physics steps may come before it is gone.
        Destroy(released.AttachJoint);
    }
    // A body that has been destroyed is let go without the event.
    if (released.Rigidbody)
        Detached.Raise(this, released.Rigidbody);
    if (logInfo)
        Log::Info(this, "Detached {0}", released.Rigidbody);
}

void RigidbodyAttacher::OnEnable()
{
    if (const Ref<Rigidbody> body = std::exchange(attachedRigidbodyOnDisable, nullptr))
        Attach(body);
}

void RigidbodyAttacher::OnDrawGuides(bool)
{
    if (tweenAnchorToAttachPos)
        DebugLines::Sphere(AttachPosition(), anchorDistanceToAttachPos, Color::Green);
}

void RigidbodyAttacher::OnDisable()
{
    const Ref<Rigidbody> body = AttachedRigidbody();
    Detach();
    // Must come after Detach, which clears this field.
    attachedRigidbodyOnDisable = body;
}

void RigidbodyAttacher::OnFrame()
{
    if (!attachInfo)
        return;
    const Rigidbody* body = AttachedRigidbody();
    if (!body || !body->object->ActiveInHierarchy())
        return Detach();
    if (jointConnectedBody && AttachJoint() &&
        (body->transform->WorldScale() != lastAttachedRigidbodyScale ||
            jointConnectedBody->transform->WorldScale() != lastJointConnectedBodyScale))
    {
        attachInfo->ResetJointAnchors();
        Log::Info(this, "Rigidbody scale changed, reset anchors");
    }
    SaveScales();
}

void RigidbodyAttacher::SaveScales()
{
    if (const Rigidbody* body = AttachedRigidbody())
        lastAttachedRigidbodyScale = body->transform->WorldScale();
    if (jointConnectedBody)
        lastJointConnectedBodyScale = jointConnectedBody->transform->WorldScale();
}

}
