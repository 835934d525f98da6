/*
 * Sets, frame by frame, how strongly the head, the joint attractors and the turning follows act on
 * the body. OnCreate adds a number of its own to the strength scale of each and keeps it; OnFrame
 * writes those numbers. GetJointTargets picks the strength from the dash and idle state, each
 * joint smooths toward it, and the ground strength at the bone multiplies the result.
 */
#include "game/player/rig/PlayerBodyFollowRig.h"
#include "framework/wiring/Transforms.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/actions/PlayerActionDash.h"
#include "game/player/actions/PlayerFocusStrength.h"
#include "game/player/body/PlayerBody.h"

namespace game {

bool PlayerBodyFollowRig::HeadHasGainedFocusStrength() const
{
    const PlayerFocusStrengthManager* manager = player ? player->FocusStrengthManager() : nullptr;
    // Without a player or a manager the answer is yes, so the joints are not held back by a
    // strength that nobody tracks.
    return !manager || manager->GetFocusStrengthValue(PlayerFocusStrengthType::Head) >= 1;
}

void PlayerBodyFollowRig::OnCreate()
{
    if (headRigidbodyFollow)
        headRigidbodyFollowStrengthScale =
            headRigidbodyFollow->strengthScale.AddNumber("PlayerBodyFollowRig Head", 1);
    player = GetAbove<Player>();
    // OnFrame and GetJointTargets use the player and his body without testing them, so they rely
    // on this component being disabled here.
    if (!player || !player->Body() || !player->Walker() || !player->Walker()->Crawler()) {
        Enabled(false);
        Log::Warning(this, "{0}.PlayerBody cannot find Player or Walker or Crawler, disable self",
            HierarchyName(transform));
        return;
    }
    const auto& instant = attractorsInstantStickyOnDashStop;
    for (const Ref<SceneObject>& parent : jointAttractorsParents)
        for (RigidbodyAttractor* attractor :
            parent ? parent->GetAllBelow<RigidbodyAttractor>(true) : std::vector<RigidbodyAttractor*>())
        {
            // Decided once, at creation: later changes to the list do not reach the joints already
            // collected.
            const bool isInstant = std::find(instant.begin(), instant.end(), attractor) != instant.end();
            const char* name =
                isInstant ? "PlayerBodyFollowRig Joint (Instant)" : "PlayerBodyFollowRig Joint";
            jointScales.push_back({attractor, {}, isInstant, attractor->strengthScale.AddNumber(name, 1)});
        }
    for (const Ref<RigidbodyFollow>& follow : turningRigidbodyFollows)
        if (follow)
            jointScales.push_back(
                {{}, follow, false, follow->strengthScale.AddNumber("PlayerBodyFollowRig Turning", 1)});
}

PlayerBodyFollowRig::JointTargets PlayerBodyFollowRig::GetJointTargets() const
{
    const PlayerActionDash* dash = player->DashAction();
    const float speed = dash ? dash->CurrentMoveSpeed() : 0;
    const bool isDashing = dash && dash->IsDoingAction();
    // A finished dash still counts as one until its speed has dropped to stopSpeed; after that the
    // resting strengths apply.
    if (!isDashing && (!dash || speed <= dash->stopSpeed)) {
        const float strength =
            player->IsIdle() ? idleJointsFollowStrength : notIdleNorDashJointsFollowStrength;
        return {strength, strength};
    }
    // This also covers the fade-out, so both groups let go while the head lacks strength.
    if (jointAttractorsScaleByHeadFocusStrength && !HeadHasGainedFocusStrength())
        return {0, 0};
    if (isDashing) {
        const float strength = jointAttractorsScaleByDashSpeed.Evaluate(speed);
        return {strength, strength};
    }
    // While a dash fades, ordinary joints follow the curve and instant ones go straight to their
    // final strength. With the default curve, at speed 0.6 and still above stopSpeed, that is 0.01
    // against 1 for a player who is not idle.
    return {jointAttractorsScaleByDashFadeOutSpeed.Evaluate(speed),
        player->IsIdle() ? idleJointsFollowStrength : 1};
}

void PlayerBodyFollowRig::OnFrame()
{
    const PlayerBody* body = player->Body();
    if (headRigidbodyFollowStrengthScale && body->headRigidbody) {
        const float strength = player->IsIdle() ? idleHeadFollowStrength : body->stickyStrengthScaler.Value();
        headRigidbodyFollowStrengthScale->value =
            strength * body->GetGroundStickyInfo(body->headRigidbody->WorldCentreOfMass()).strength;
    }
    const JointTargets targets = GetJointTargets();
    for (JointScale& joint : jointScales) {
        // Smoothed before the bone is looked up, so a joint without one keeps up with the dash and
        // has no old value to catch up from.
        joint.smoothScaleByDash.FollowToTargetValue(
            joint.instantStickyOnDashStop ? targets.instant : targets.ordinary);
        // The ground strength is multiplied in after the smoothing, so a change of ground under
        // the bone acts in the same frame.
        if (const Rigidbody* bone = joint.Bone())
            joint.scale->value = body->GetGroundStickyInfo(bone->WorldCentreOfMass()).strength *
                joint.smoothScaleByDash.Value();
    }
}

}
