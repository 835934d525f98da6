/*
 * Ties a body to another one or to the world and gives the solver the constraint for each step.
 * Entering lists the joint with its bodies and leaving undoes that; the pointers to both are set
 * only in between. The rest pose, taken when the joint is authored, made or given another body, is
 * the zero of all angles. Each kind of joint then fills in its own axes and limits, in degrees
 * here and in radians for the solver.
 */
#include "engine/physics/Joint.h"
#include "engine/physics/Collider.h"
#include "engine/physics/dynamics/Poses.h"
#include "engine/physics/dynamics/World.h"
#include "engine/system/Log.h"

namespace engine {

namespace {

/// A point in the local space of a transform, in metres along its axes.
Vec3 InMetres(const Transform& transform, Vec3 local)
{
    // Turning back the rotation leaves only the scale: at scale 2, (1, 0, 0) becomes (2, 0, 0)
    // however the object is turned.
    return transform.Rotation().Inverse() * transform.VectorToWorld(local);
}

bool IsExactly(Vec3 a, Vec3 b) { return a.x == b.x && a.y == b.y && a.z == b.z; }

}

Joint::Joint() : constraint(std::make_unique<JointConstraint>()) {}
// The bodies list plain pointers to the joint, so it has to sign off before it goes.
Joint::~Joint() { Leave(); }

void Joint::OnEnable() { Enter(); }
void Joint::OnDisable() { Leave(); }

// References already point into the copy; one that is tied to the world is tied to it where it is put.
void Joint::OnCopied(const Component& source)
{
    const auto& from = static_cast<const Joint&>(source);
    if (connectedBody)
        rest = from.rest;
    // Otherwise taking the rest pose would replace an anchor that was set by hand.
    isAnchorWritten = from.isAnchorWritten;
}

void Joint::OnAuthored() { TakeRest(); }

Rigidbody* Joint::Body() const { return Get<Rigidbody>(); }

void Joint::Enter()
{
    Rigidbody* body = Body();
    if (!EnabledAndActive() || own || !body || body->State().isGone)
        return;
    // A reference with an identity but no body behind it isn't the same as none: the joint stays
    // out rather than tie its body to the world.
    if (connectedBody.Identity() != 0 && (!connectedBody || connectedBody->State().isGone))
        return;
    own = &body->State();
    own->joints.push_back(this);
    if (connectedBody && connectedBody != body) {
        other = &connectedBody->State();
        other->joints.push_back(this);
    }
    // A known rest pose is kept, so switching the joint off and on doesn't make the present pose
    // the new zero.
    if (!rest.isKnown)
        TakeRest();
    *constraint = {};
    RenewPairs();
    Changed();
}

void Joint::Leave()
{
    if (!own)
        return;
    // Both calls need the two bodies, so they come before the pointers are cleared.
    RenewPairs();
    Changed();
    std::erase(own->joints, this);
    if (other)
        std::erase(other->joints, this);
    own = other = nullptr;
}

// Whether the two touch each other depends on the joint.
void Joint::RenewPairs() const
{
    if (collideConnected || !other)
        return;
    // One side is enough: every pair between the two has a collider of the own body in it.
    for (Collider* collider : own->colliders)
        Poses::QueueContactUpdate(*collider);
}

void Joint::Changed()
{
    if (own)
        own->Wake();
    if (other)
        other->Wake();
}

void Joint::TakeRest()
{
    const Rigidbody* body = Body();
    if (!body)
        return;
    rest = {body->Position(), body->Rotation(), true};
    if (connectedBody) {
        const Transform& to = *connectedBody->transform;
        // The offset is measured between the bodies' own poses and laid onto the transform, which
        // adds its scale. Where body and transform agree, this is simply the local point of the
        // position.
        rest.position = to.PointToLocal(to.Position() +
            to.Rotation() *
                (connectedBody->Rotation().Inverse() * (rest.position - connectedBody->Position())));
        rest.rotation = connectedBody->Rotation().Inverse() * rest.rotation;
    }
    if (autoConnectedAnchor && !isAnchorWritten)
        PlaceConnectedAnchor();
}

void Joint::PlaceConnectedAnchor()
{
    // From the body's origin to the anchor, in metres along the axes of the connected body or the
    // world. With a rest position of (0, 3, 0), no rotation and a way of (0, 1, 0), the anchor in
    // the world is (0, 4, 0).
    const Vec3 way = rest.rotation * InMetres(*transform, anchor);
    if (!connectedBody) {
        connectedAnchor = rest.position + way;
        return;
    }
    const Transform& to = *connectedBody->transform;
    // The way is in metres but the anchor is local: at scale 2, a way of 1 adds 0.5.
    connectedAnchor = rest.position + to.VectorToLocal(to.Rotation() * way);
}

void Joint::ConnectedBody(Rigidbody* value)
{
    // A destroyed body also compares equal to none, so the identity tells whether there is still
    // an old tie to drop.
    if (connectedBody == value && (value || connectedBody.Identity() == 0))
        return;
    // Leaving comes first, while the old body is still known and can strike the joint off its
    // list.
    Leave();
    connectedBody = value;
    isAnchorWritten = false;
    TakeRest();
    Enter();
}

static bool IsFinite(const JointLimit& value) { return IsFinite(value.limit) && IsFinite(value.bounciness); }

template<class Value>
static bool Refuse(const Joint& joint, const Value& value)
{
    if (IsFinite(value))
        return false;
    Log::Warning(joint.object, "a value of a joint that is not finite was refused");
    return true;
}

void Joint::Anchor(Vec3 value)
{
    if (IsExactly(value, anchor) || Refuse(*this, value))
        return;
    anchor = value;
    if (autoConnectedAnchor && !isAnchorWritten && rest.isKnown)
        PlaceConnectedAnchor();
    Changed();
}

Vec3 Joint::ConnectedAnchor() const { return connectedAnchor; }

void Joint::ConnectedAnchor(Vec3 value)
{
    if (Refuse(*this, value))
        return;
    // Writing the same value counts too: from now on the anchor no longer takes this one along,
    // until another body is connected or the automatic placing is switched on again.
    isAnchorWritten = true;
    if (!IsExactly(std::exchange(connectedAnchor, value), value))
        Changed();
}

void Joint::AutoConnectedAnchor(bool value)
{
    // Switching off leaves the anchor where it is; switching on drops a written one and works it
    // out anew.
    if (std::exchange(autoConnectedAnchor, value) == value || !value)
        return;
    isAnchorWritten = false;
    if (rest.isKnown)
        PlaceConnectedAnchor();
    Changed();
}

static Vec3 InWorld(const Rigidbody& body, Vec3 local)
{
    return body.Position() + body.Rotation() * InMetres(*body.transform, local);
}

Vec3 Joint::AnchorWorld() const
{
    const Rigidbody* body = Body();
    return body ? InWorld(*body, anchor) : transform->PointToWorld(anchor);
}

Vec3 Joint::ConnectedAnchorWorld() const
{
    return connectedBody ? InWorld(*connectedBody, connectedAnchor) : connectedAnchor;
}

void Joint::MassScale(float value)
{
    // Negative scales are ignored without a warning.
    if (!Refuse(*this, value) && value >= 0 && std::exchange(massScale, value) != value)
        Changed();
}

void Joint::ConnectedMassScale(float value)
{
    if (!Refuse(*this, value) && value >= 0 && std::exchange(connectedMassScale, value) != value)
        Changed();
}

void Joint::CollideConnected(bool value)
{
    if (collideConnected == value)
        return;
    // Renewing does nothing while this is set, so it is cleared for the call whichever way the
    // switch goes.
    collideConnected = false;
    if (own)
        RenewPairs();
    collideConnected = value;
}

void Joint::WakeOther(const engine::Body& body) const
{
    engine::Body* partner = &body == own ? other : own;
    if (partner && !partner->isAwake && !partner->owner.Kinematic()) // Or neither would ever rest.
        partner->Wake();
}

JointConstraint* Joint::ForStep(const engine::Body& asking)
{
    // The own body has the turn; the other one gets the constraint only when the own one is 0 to
    // the solver.
    const bool isTurn = &asking == own || own->solverBody == 0;
    const bool canMove = !own->owner.Kinematic() || (other && !other->owner.Kinematic());
    if (!isTurn || !canMove || !own->isInWorld || (other && !other->isInWorld) || IsDying() ||
        object->IsDying())
        return nullptr;
    constraint->a = own->solverBody;
    constraint->b = other ? other->solverBody : 0;
    constraint->scaleA = massScale;
    constraint->scaleB = connectedMassScale;
    constraint->frameA = Quat();
    Fill(*constraint);
    // Has to follow the filling, which may turn frame A. In the rest pose both frames then
    // coincide, so all angles are 0.
    constraint->frameB = rest.rotation * constraint->frameA;
    constraint->anchorA = InMetres(*transform, anchor) - own->centre;
    constraint->anchorB =
        other ? InMetres(*other->owner.transform, connectedAnchor) - other->centre : connectedAnchor;
    // What doesn't move now is the world to the solver.
    const auto fix = [](const engine::Body& body, Vec3& point, Quat& frame) {
        point = body.Centre() + body.rotation * point;
        frame = body.rotation * frame;
    };
    // Body 0 has no pose to apply, so point and frame are given in the world: a centre at (0, 5,
    // 0) and a point of (0, 1, 0), unturned, make (0, 6, 0).
    if (constraint->a == 0)
        fix(*own, constraint->anchorA, constraint->frameA);
    if (other && constraint->b == 0)
        fix(*other, constraint->anchorB, constraint->frameB);
    return constraint.get();
}

Quat Joint::FrameOf(Vec3 axis, Vec3 swingAxis)
{
    const Vec3 x = axis.LengthSquared() > 0 ? axis / axis.Length() : Vec3::Right;
    Vec3 y = ProjectOnPlane(swingAxis, x);
    // The swing axis lies along the twist axis and gives no direction, so another is chosen. For
    // an axis of (0, 1, 0) that is right, as up would fail again.
    if (y.Length() < 1e-3f)
        y = ProjectOnPlane(std::abs(x.y) < 0.9f ? Vec3::Up : Vec3::Right, x);
    y = y / y.Length();
    return Quat::FromAxes(x, y, Cross(x, y));
}

static void Lock(JointConstraint::Angle& angle) { angle.low = angle.high = 0; }

static void Limit(JointConstraint::Angle& angle, float low, float high, float bounciness)
{
    // Free only when both ends are open: -180 to 90 still has its limits.
    const bool isFree = low <= -180 && high >= 180;
    angle.low = isFree ? -Unlimited : low * Radians;
    angle.high = isFree ? Unlimited : std::max(low, high) * Radians;
    angle.bounciness = bounciness;
}

void FixedJoint::Fill(JointConstraint& constraint) const
{
    for (JointConstraint::Angle& angle : constraint.angles)
        Lock(angle);
}

void HingeJoint::Fill(JointConstraint& constraint) const
{
    constraint.frameA = FrameOf(axis, Vec3::Up);
    JointConstraint::Angle& turn = constraint.angles[0];
    turn.low = useLimits ? min * Radians : -Unlimited;
    turn.high = useLimits ? std::max(min, max) * Radians : Unlimited;
    // The constraint lives on between steps, so a spring that was switched off must be overwritten
    // with 0.
    turn.stiffness = useSpring ? stiffness : 0;
    turn.damping = useSpring ? damping : 0;
    turn.target = targetAngle * Radians;
    Lock(constraint.angles[1]);
    Lock(constraint.angles[2]);
}

void CharacterJoint::Fill(JointConstraint& constraint) const
{
    // Flesh is no machine: without this, limbs would swing on for minutes.
    constraint.friction = friction;
    constraint.damping = 0.5f;
    constraint.frameA = FrameOf(axis, swingAxis);
    // An angle has two ends but room for one bounciness, so it gets that of the end it is marked
    // to be at.
    Limit(constraint.angles[0], lowTwist.limit, highTwist.limit,
        (constraint.angles[0].atHigh ? highTwist : lowTwist).bounciness);
    Limit(constraint.angles[1], -swing1.limit, swing1.limit, swing1.bounciness);
    Limit(constraint.angles[2], -swing2.limit, swing2.limit, swing2.bounciness);
}

void CharacterJoint::KeepTogether() const
{
    constexpr float widestGap = 0.1f;
    if (!projection || Body()->Kinematic())
        return;
    const Rigidbody* connected = ConnectedBody();
    if (connected && !connected->EnabledAndActive())
        return; // It lets go meanwhile.
    const Vec3 way = ConnectedAnchorWorld() - AnchorWorld();
    // Closes the whole gap, not just the excess: 0.25 m becomes 0, while 0.08 m is left to the
    // solver. The velocity stays as it is.
    if (way.LengthSquared() > widestGap * widestGap)
        Body()->State().position += way;
}

template<class Value>
static bool Replace(Value& old, const Value& value)
{
    // Compares bytes, so it suits only plain types without padding.
    if (!std::memcmp(&old, &value, sizeof(Value)))
        return false;
    old = value;
    return true;
}

// A minimum above the maximum is accepted here; the hinge raises the upper end to the lower one
// when it fills the constraint.
#define SETTER(Class, Name, field, Type)                                                                     \
    void Class::Name(Type value)                                                                             \
    {                                                                                                        \
        if (!Refuse(*this, value) && Replace(field, value))                                                  \
            Changed();                                                                                       \
    }
SETTER(HingeJoint, Axis, axis, Vec3)
SETTER(HingeJoint, UseLimits, useLimits, bool)
SETTER(HingeJoint, Min, min, float)
SETTER(HingeJoint, Max, max, float)
SETTER(HingeJoint, UseSpring, useSpring, bool)
SETTER(HingeJoint, Stiffness, stiffness, float)
SETTER(HingeJoint, Damping, damping, float)
SETTER(HingeJoint, TargetAngle, targetAngle, float)
SETTER(CharacterJoint, Axis, axis, Vec3)
SETTER(CharacterJoint, SwingAxis, swingAxis, Vec3)
SETTER(CharacterJoint, LowTwist, lowTwist, JointLimit)
SETTER(CharacterJoint, HighTwist, highTwist, JointLimit)
SETTER(CharacterJoint, Swing1, swing1, JointLimit)
SETTER(CharacterJoint, Swing2, swing2, JointLimit)
#undef SETTER

void CharacterJoint::Friction(float value)
{
    if (Refuse(*this, value))
        return;
    // Has to be compared before the field is overwritten. Negative values are stored as 0.
    const bool isLooser = value < friction;
    friction = std::max(value, 0.0f);
    if (isLooser) // What lies still is no reason to wake when it is held faster.
        Changed();
}

}
