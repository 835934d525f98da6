/*
 * Runs a character's frame: sums up its motion, moves the capsule and works out from the contacts
 * what it stands on. OnFrame turns acceleration into speed and speed into motion, then raises
 * BeforeApplyMove so that modules can still add to it. Contacts reach OnControllerHit, and
 * DetectNearGround looks below if there were none; both end in StandOn, which stores the contact
 * and hands the collider to Ground for the events. If time passes and no ground is found, the
 * character is in the air. CharacterMotorModule ties a module to these events while it is enabled.
 */
#include "framework/motion/characters/EnhancedCharacterController.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/DebugLines.h"

namespace framework {

void EnhancedCharacterController::TeleportTo(Vec3 position)
{
    transform->Position(position);
    speed = {};
    Ground(nullptr);
    Teleported.Raise(this);
}

void EnhancedCharacterController::TeleportTo(Vec3 position, Vec3 targetForward)
{
    // Teleported is raised in here, before the facing changes. The transform then takes the
    // direction with its tilt, until OnFrame sets the level one.
    TeleportTo(position);
    Forward(targetForward);
    transform->Forward(targetForward);
}

void EnhancedCharacterController::Forward(Vec3 value)
{
    value.y = 0;
    if (value != Vec3::Zero)
        forward = value.Normalized();
}

void EnhancedCharacterController::Ground(Collider* value)
{
    const Ref<Collider> before = ground;
    if (value == before)
        return;
    if (before) {
        // From ground A to ground B, GroundExited comes while A is still set, then GroundEntered
        // with B set, and neither Floated nor Grounded.
        GroundExited.Raise(this, before);
        Tell(before, MessageGroundExit);
    }
    ground = value;
    if (!value) {
        lastLeaveGroundTime = Time::Now();
        return Floated.Raise(this, before);
    }
    // OnFrame renews velocity only at its end, so a landing stores the velocity from before the
    // move that made contact.
    lastGroundedVelocity = velocity;
    GroundEntered.Raise(this, value);
    Tell(value, MessageGroundEnter);
    if (!before)
        Grounded.Raise(this, value);
}

void EnhancedCharacterController::Tell(Collider* collider, const char* message)
{
    if (!collider)
        return;
    Send(collider->object, message, this);
    if (const Rigidbody* body = collider->Body(); body && body->object != collider->object)
        Send(body->object, message, this);
}

void EnhancedCharacterController::OnFrame()
{
    const Vec3 start = transform->Position();
    const float seconds = Time::Delta();
    BeforeUpdate.Raise(this);
    // BeforeUpdate is the last chance to accelerate: what is added later in the frame is cleared
    // unused. Gravity counts on the ground too and presses the capsule down to find its contact
    // again: -20 over 0.02 seconds makes a speed of -0.4 and a motion of -0.008.
    speed += (totalAcceleration + Vec3::Up * gravity) * seconds;
    totalMotion += speed * seconds;
    totalMotion += MotionOffSteepGround();
    BeforeApplyMove.Raise(this, totalMotion);
    transform->Forward(forward);

    hitsFromSide.clear();
    hitGroundThisUpdate = false;
    totalCollisionFlags = CapsuleController::Nothing;
    // A paused game makes no move that could find the ground, and the ground is still there.
    if (seconds > 0) {
        if (Controller()->Enabled())
            ApplyMove();
        if (doNearGroundDetection && !hitGroundThisUpdate && !Controller()->IsGrounded())
            DetectNearGround();
        if (!hitGroundThisUpdate)
            Ground(nullptr);
    }
    // Falling speed does not pile up on ground it can stand on, while the upward speed of a jump
    // is kept.
    if (IsGroundedAndCanStand())
        speed.y = std::max(speed.y, 0.0f);

    AfterApplyMove.Raise(this, totalMotion);
    totalMotion = totalAcceleration = {};
    if (seconds > 0)
        velocity = (transform->Position() - start) / seconds;
}

/// As far outward as its way down takes it along the slope.
Vec3 EnhancedCharacterController::MotionOffSteepGround() const
{
    // One frame's worth of gravity is left out. At -20 and 0.02 seconds a motion of -0.1 leaves
    // 0.092, which on an 80 degree slope gives 0.092 / 5.67 = 0.016 outward.
    const float fall = gravity * Time::Delta() * Time::Delta() - totalMotion.y;
    const float slope = GroundSlopeAngle();
    if (!IsGrounded() || fall <= 0 || slope >= 90 || slope <= standMaxSlopeAngle)
        return {};
    return Vec3{groundHitNormal.x, 0, groundHitNormal.z}.Normalized() * (fall / std::tan(slope * Radians));
}

void EnhancedCharacterController::ApplyMove()
{
    const bool hops = alwaysMoveDown && totalMotion.y >= 0;
    const Vec3 hop = hops ? Vec3::Up * (SkinWidth() + 0.01f) : Vec3();
    totalCollisionFlags |= Controller()->Move(totalMotion + hop);
    if ((totalCollisionFlags & CapsuleController::Above) && (hops || !alwaysMoveDown))
        speed.y = std::min(speed.y, 0.0f);
    if (hops)
        totalCollisionFlags |= Controller()->Move(-hop);
}

void EnhancedCharacterController::OnControllerHit(const ControllerHit& hit)
{
    // A contact above the upper sphere's centre is dropped, as ApplyMove handles the head by the
    // collision flags. Of several ground contacts the last one stands.
    if (hit.point.y < BelowSphereCenter().y)
        StandOn(hit.collider, hit.point, hit.normal.y > 0 ? hit.normal : -hit.normal);
    else if (hit.point.y <= UpSphereCenter().y)
        hitsFromSide.push_back(hit);
}

void EnhancedCharacterController::DetectNearGround()
{
    const Vec3 foot = BelowSphereCenter();
    const float radius = Controller()->Radius();
    const auto outward = [&](const Hit& hit) { return Vec3{foot.x - hit.point.x, 0, foot.z - hit.point.z}; };
    std::array<Hit, 16> hits;
    // Starts higher by the radius with skin and travels the radius without it, so it ends
    // nearGroundDistance under the capsule's own lower end.
    const int count = Physics::SphereCastInto(hits, foot + Vec3::Up * Radius(), Radius(), Vec3::Down,
        radius + nearGroundDistance, {nearGroundLayerMask});
    const Hit* nearest = nullptr;
    for (const Hit& hit : std::span(hits).first(count))
        if (hit.collider.Get() != Controller().Get() && hit.point.y < foot.y &&
            outward(hit).Length() < Radius() &&
            (!nearest || Distance(hit.point, BelowCenter()) < Distance(nearest->point, BelowCenter())))
            nearest = &hit;
    if (!nearest)
        return;
    // The normal that its lower end would have if it touched there.
    const Vec3 away = outward(*nearest);
    // With a radius of 0.5 and a point 0.3 off the axis this is 0.4, a slope of 36.9 degrees. A
    // point under the skin can lie further out than the radius, which the max catches.
    const float height = std::sqrt(std::max(radius * radius - away.LengthSquared(), 0.0f));
    StandOn(nearest->collider, nearest->point, (away + Vec3::Up * height).Normalized());
}

void EnhancedCharacterController::StandOn(Collider* collider, Vec3 point, Vec3 normal)
{
    // Stored before the call to Ground, whose GroundEntered handlers read the new normal.
    groundHitPoint = point;
    groundHitNormal = normal;
    groundHitMovement = totalMotion;
    Ground(collider);
    hitGroundThisUpdate = true;
}

/// Its foot with the skin, how far down near ground may be, and the ground it stands on.
void EnhancedCharacterController::OnDrawGuides(bool isPicked)
{
    if (!isPicked)
        return;
    DebugLines::Ray(BelowCenter(), Vec3::Up * SkinWidth(), Color::Green);
    DebugLines::Sphere(BelowSphereCenter(), Radius(), Color::Green);
    DebugLines::Ray(BelowCenter(), Vec3::Down * nearGroundDistance, Color::Yellow);
    DebugLines::Sphere(
        BelowSphereCenter() + Vec3::Down * (nearGroundDistance + SkinWidth()), Radius(), Color::Yellow);
    if (!IsGrounded())
        return;
    DebugLines::Sphere(groundHitPoint, 0.05f, Color::Green);
    DebugLines::Ray(groundHitPoint, groundHitNormal, Color::Green);
}

// One list serves both adding and removing, so each handler that is added is also removed.
template<class Change>
void CharacterMotorModule::EachEvent(const Change& change)
{
    EnhancedCharacterController* character = Get<EnhancedCharacterController>();
    if (!character)
        return;
    change(character->BeforeUpdate, &CharacterMotorModule::OnBeforeUpdate);
    change(character->BeforeApplyMove, &CharacterMotorModule::OnBeforeApplyMove);
    change(character->AfterApplyMove, &CharacterMotorModule::OnAfterApplyMove);
    change(character->GroundEntered, &CharacterMotorModule::OnGroundEntered);
    change(character->GroundExited, &CharacterMotorModule::OnGroundExited);
    change(character->Teleported, &CharacterMotorModule::OnTeleported);
}

void CharacterMotorModule::OnEnable()
{
    EachEvent([this](auto& event, auto handler) { event.Add(this, handler); });
}

void CharacterMotorModule::OnDisable()
{
    EachEvent([this](auto& event, auto handler) { event.Remove(this, handler); });
}

}
