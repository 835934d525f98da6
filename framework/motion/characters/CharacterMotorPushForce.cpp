/*
 * Collects forces from a character's contacts and applies them to bodies in the physics steps.
 * OnControllerHit sorts a hit into weight or push and queues it, and OnPhysicsStep adds the weight
 * on the ground body and applies the list, which is emptied before the character's next update.
 * The broadcaster below shares the walker's wish but only sends a message and applies no force.
 */
#include "framework/motion/characters/CharacterMotorPushForce.h"
#include "framework/motion/characters/CharMotorRigidInfo.h"

namespace framework {

// Null when no info is found for the tag; callers must check.
static const CharMotorRigidInfo* InfoOf(const Rigidbody* body)
{
    return CharMotorRigidInfoStorage::FindRigidInfoByTag(body->object->Tag());
}

static Vec3 WishOf(const Component& character)
{
    const Ref<CharacterMotorForwardWalker> walker = character.Get<CharacterMotorForwardWalker>();
    // Its length is the strength, from 0 to 1. Without a walker it is zero, so nothing is pushed.
    return walker ? walker->TargetForward() * walker->ForwardStrength() : Vec3();
}

void CharacterMotorPushForce::ApplyForceData::Apply() const
{
    // An empty entry also sends no message.
    if (!rigidbody || force == Vec3::Zero)
        return;
    rigidbody->AddForceAt(force, point);
    Send(rigidbody->object, ApplyForceMessageName, *this);
}

bool CharacterMotorPushForce::IsPushable(const Rigidbody* body)
{
    return body && !body->Kinematic() && InfoOf(body) && InfoOf(body)->IsPushable();
}

bool CharacterMotorPushForce::HasForceDataForRigidbody(const Rigidbody* body) const
{
    return std::ranges::any_of(
        applyForceDatas, [&](const ApplyForceData& data) { return data.rigidbody.Get() == body; });
}

Vec3 CharacterMotorPushForce::CalculateWeightForceFor(const Rigidbody* body) const
{
    const float share = weightForceScaleBySlopeAngle.Evaluate(Character().GroundSlopeAngle());
    // A missing info counts as a scale of 1. On flat ground the default force of 2 with a scale of
    // 0.5 gives 1 downward.
    return Vec3::Down * (weightForce * share * (InfoOf(body) ? InfoOf(body)->weightForceScale : 1));
}

Vec3 CharacterMotorPushForce::CalculatePushForceFor(const Rigidbody* body) const
{
    // Half strength with the default of 12 and a scale of 1 gives a force of 6.
    return WishOf(*this) * (walkStrengthToForce * (InfoOf(body) ? InfoOf(body)->pushForceScale : 1));
}

void CharacterMotorPushForce::OnControllerHit(const ControllerHit& hit)
{
    if (!Enabled() || !IsPushable(hit.body))
        return;
    const EnhancedCharacterController& character = Character();
    // A hit below the lower sphere's center is weight or nothing; the return keeps feet from
    // pushing in the air.
    if (hit.point.y < character.BelowSphereCenter().y) {
        if (character.IsGrounded())
            Queue({hit.body, CalculateWeightForceFor(hit.body), hit.point, ForceTypes::Weight});
        return;
    }
    const float shoulders = character.UpSphereCenter().y;
    // A side hit counts fully straight ahead and not at all at 90 degrees from the wish. Above the
    // shoulders, the height up to the crown decides instead.
    const float share = hit.point.y <= shoulders
        ? pushForceScaleBySideHitAngle.Evaluate(Angle(WishOf(*this), Level(hit.point - character.Center())))
        : pushForceScaleByTopHitProgress.Evaluate(
              InverseLerp(shoulders, character.UpCenter().y, hit.point.y));
    Queue({hit.body, CalculatePushForceFor(hit.body) * share, hit.point, ForceTypes::Push});
}

void CharacterMotorPushForce::OnPhysicsStep()
{
    const EnhancedCharacterController& character = Character();
    if (!character.Enabled())
        applyForceDatas.clear();
    // The ground body gets weight even if no hit was queued for it. The list lasts over several
    // steps, and Queue keeps this from adding the body again in each.
    if (Rigidbody* below = character.Ground() ? character.Ground()->Body() : nullptr; IsPushable(below))
        Queue({below, CalculateWeightForceFor(below), character.BelowCenter(), ForceTypes::Weight});
    for (size_t i = 0; i < applyForceDatas.size(); ++i)
        applyForceDatas[i].Apply();
}

void CharacterMotorPushForce::Queue(const ApplyForceData& data)
{
    // The first force for a body wins. A zero force isn't stored, so it can't block a later one
    // for the same body.
    if (data.force != Vec3::Zero && !HasForceDataForRigidbody(data.rigidbody))
        applyForceDatas.push_back(data);
}

void CharacterMotorPushMessageBroadcaster::OnControllerHit(const ControllerHit& hit)
{
    // Goes by its own tag list and needs no CharMotorRigidInfo.
    if (!Enabled() || !hit.body || !std::ranges::count(pushableTags, hit.body->object->Tag()))
        return;
    const bool standsOnIt = hit.point.y < Character().BelowSphereCenter().y;
    // A side hit is reported even when the wish, and so the force, is zero.
    const Vec3 force = standsOnIt ? Vec3::Down * weightForce : WishOf(*this) * walkStrengthToForce;
    Send(hit.body->object, "OnPushByCharacterMotor", PushInfo{force, hit.point, object});
}

}
