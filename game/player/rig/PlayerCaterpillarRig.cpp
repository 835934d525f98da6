/*
 * Decides which joint of the chain sits at the walker and converts between the walker's position
 * and the top of the head. OnFrame finds the first setting whose state the player is in, and
 * SetCurrentRigSetting switches joints at once or after a delay. SetCurrentWalkerJoint moves the
 * walker to the new joint, then makes that joint copy it and all the others trail. A teleport of
 * the crawler snaps the whole chain.
 */
#include "game/player/rig/PlayerCaterpillarRig.h"
#include "engine/rendering/DebugLines.h"

namespace game {

PlayerCaterpillarJoint* PlayerCaterpillarRig::GetWalkerJointForPlayerState(PlayerStateTypes playerState) const
{
    // A matching setting without a joint is passed over here, so a later one for the same state
    // can still supply it.
    for (const RigSettingByPlayerState& setting : rigSettingByPlayerStates)
        if (setting.playerState == playerState && setting.walkerJoint)
            return setting.walkerJoint;
    return defaultJoint;
}

// Adds the full diameters of the joints before the target and the target's own radius. With radii
// 0.2, 0.15 and 0.1, the third joint is 0.4 + 0.3 + 0.1 = 0.8 from the top. A joint outside the
// chain gives 0, as does null.
float PlayerCaterpillarRig::GetJointDistanceToPlayerTop(const PlayerCaterpillarJoint* targetJoint) const
{
    float distance = 0;
    for (const Ref<PlayerCaterpillarJoint>& joint : Joints()) {
        if (!joint)
            continue;
        if (joint == targetJoint)
            return distance + joint->Radius();
        distance += 2 * joint->Radius();
    }
    return 0;
}

Vec3 PlayerCaterpillarRig::PlayerTopGroundPoint() const
{
    if (currentWalkerJoint)
        return walker->transform->PointToWorld({0, 0, GetJointDistanceToPlayerTop(currentWalkerJoint)});
    Log::Warning(object, "CurrentWalkerJoint is null! Walker position will be used as PlayerTopGroundPoint.");
    return walker->transform->Position();
}

Vec3 PlayerCaterpillarRig::PlayerPositionToWalkerPosition(
    Vec3 playerTopGroundPoint, Quat playerRotation, PlayerStateTypes playerState) const
{
    // The reverse of PlayerTopGroundPoint: the same distance, taken backwards along the given
    // rotation. It uses the joint meant for the given state, which need not be the current one.
    if (const PlayerCaterpillarJoint* joint = GetWalkerJointForPlayerState(playerState))
        return playerTopGroundPoint + playerRotation * Vec3{0, 0, -GetJointDistanceToPlayerTop(joint)};
    Log::Warning(object,
        "Cannot find walker joint for player state {0}! Walker position will use "
        "player top ground point.",
        playerState);
    return playerTopGroundPoint;
}

void PlayerCaterpillarRig::FollowInstantly()
{
    for (const Ref<PlayerCaterpillarJoint>& joint : Joints())
        if (joint)
            joint->FollowInstantly();
    // The second row snaps after the joints, head before tails, so that whatever follows an
    // earlier piece starts from its new place.
    if (gravityRig.head)
        gravityRig.head->CopyInstantly();
    for (const Ref<CrawlerSphereCheckTail>& tail : gravityRig.tailMotions)
        if (tail)
            tail->FollowInstantly();
}

void PlayerCaterpillarRig::OnEnable()
{
    if (walker && walker->Crawler())
        walker->Crawler()->Teleported.Add(this, &PlayerCaterpillarRig::OnTeleported);
}

void PlayerCaterpillarRig::OnDisable()
{
    if (walker && walker->Crawler())
        walker->Crawler()->Teleported.Remove(this, &PlayerCaterpillarRig::OnTeleported);
}

void PlayerCaterpillarRig::OnFrame()
{
    const RigSettingByPlayerState* holding = nullptr;
    if (player)
        for (const RigSettingByPlayerState& setting : rigSettingByPlayerStates)
            if (!holding && player->InState(setting.playerState))
                holding = &setting;
    SetCurrentRigSetting(holding);
}

void PlayerCaterpillarRig::SetCurrentRigSetting(const RigSettingByPlayerState* setting)
{
    // The pointer leads into rigSettingByPlayerStates and is read again when the state ends, so
    // the elements of that vector must not move while the rig runs.
    const RigSettingByPlayerState* previous = std::exchange(currentRigSetting, setting);
    if (setting == previous)
        return;
    if (setting && setting->walkerJoint) {
        SetCurrentWalkerJoint(setting->walkerJoint);
        // A revert still waiting from an earlier state would otherwise take the walker away from
        // this joint in the middle of the new state.
        CancelCalls("RevertToDefaultJoint");
    } else if (previous && previous->delayToDefaultJoint > 0) {
        // With a delay of 0.5 the old joint stays in charge for half a second after its state
        // ends, which spares two switches if a state with a joint follows soon.
        CallLater("RevertToDefaultJoint", previous->delayToDefaultJoint);
    } else {
        RevertToDefaultJoint();
    }
}

void PlayerCaterpillarRig::OnDrawGuides(bool)
{
    for (const Ref<PlayerCaterpillarJoint>& joint : Joints())
        if (alwaysDrawGizmos && joint) {
            // The sphere's centre is given in the joint's own space, hence the local frame for
            // drawing.
            const DebugLines::In own(joint->transform->ToWorld());
            DebugLines::Sphere(joint->TailMotion()->sphereCenter, joint->Radius(), {1, 1, 0, 0.8f});
        }
}

// The chain hangs on another joint from now on, so the walker goes to where that one was about to be.
void PlayerCaterpillarRig::MoveWalkerTo(const CrawlerSphereCheckTail& tail)
{
    const Vec3 position = tail.TargetPosition();
    const Quat rotation = tail.TargetRotation();
    Crawler* crawler = walker->Crawler();
    crawler->transform->PositionAndRotation(position, rotation);
    // Ground and heading are renewed along with the position, so the crawler does not go on with
    // those of the place it left.
    crawler->UpdateGroundInfo(nullptr, position, rotation * Vec3::Up);
    crawler->DirForward(rotation * Vec3::Forward);
}

void PlayerCaterpillarRig::SetCurrentWalkerJoint(PlayerCaterpillarJoint* joint)
{
    // Null keeps the present joint, so reverting without a default joint changes nothing.
    if (!joint || joint == currentWalkerJoint)
        return;
    // At the start no tail has aimed anywhere yet, and the walker is where he begins.
    if (currentWalkerJoint)
        MoveWalkerTo(*joint->TailMotion());
    // Set after the move, which needs the new joint's tail target from while it was still
    // trailing, and before the motion types change.
    currentWalkerJoint = joint;
    for (const Ref<PlayerCaterpillarJoint>& other : Joints())
        if (other)
            other->MotionType(other == joint ? PlayerCaterpillarJoint::MotionTypes::CopyWalker
                                             : PlayerCaterpillarJoint::MotionTypes::TailOfTarget);
    // The keep-up target belongs to the joint, so it has to change whenever the walker's joint
    // does.
    joint->crawlerKeepUpSettings.Setup(crawlerKeepUpWith);
}

}
