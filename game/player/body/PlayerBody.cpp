/*
 * Records where the bones lie when the body is created and teleports them back there when it is
 * enabled, disabled or its crawler teleports. A chain's root is placed from the numbers set in the
 * chain, seen from the walker, and its children from their measured poses, seen from the root.
 * Bones in no chain are measured from the walker itself. OnCreate has to succeed first: until
 * hasInitialized is set, the other callbacks do nothing.
 */
#include "game/player/body/PlayerBody.h"
#include "framework/wiring/Bodies.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/body/PlayerBodyAnimators.h"
#include "game/player/body/PlayerBodyStickyGravity.h"

namespace game {

// The pose is kept in the parent's space, so it follows the parent. With the parent yawed by 90
// degrees and the bone by 120, the local yaw is 30; once the parent stands at 10, Restore turns
// the bone to 40.
PlayerBody::DefaultPose::DefaultPose(Rigidbody* rigidbody, Transform* parent)
    : rigidbody(rigidbody),
      parent(parent),
      localPosition(parent->PointToLocal(rigidbody->transform->Position())),
      localRotation(parent->Rotation().Inverse() * rigidbody->transform->Rotation())
{}

void PlayerBody::DefaultPose::Restore() const
{
    if (rigidbody && parent)
        TeleportPositionAndRotation(
            rigidbody, parent->PointToWorld(localPosition), parent->Rotation() * localRotation);
}

Player* PlayerBody::MyPlayer() const { return player.GetComponentInParent(this); }
Vec3 PlayerBody::Forward() const { return MyPlayer()->Walker()->Crawler()->DirForward(); }
PlayerBodyAnimators* PlayerBody::Animators() const { return Get<PlayerBodyAnimators>(); }
PlayerBodyStickyGravity* PlayerBody::StickyGravity() const { return Get<PlayerBodyStickyGravity>(); }

PlayerBody::GroundStickyInfo PlayerBody::GetGroundStickyInfo(Vec3 worldPoint) const
{
    const float strength = stickyStrengthScaler.Value();
    // Without a detector the caller still gets the body's own strength and an upright normal, so
    // the pull goes on as if on level ground.
    if (!groundDetectorGroup) {
        Log::Warning(object, "groundDetectorGroup is null, GetGroundStickyInfo won't give useful info!");
        return {strength, Vec3::Up};
    }
    const GroundDetectorGroup::Info info = groundDetectorGroup->GetGroundDetectorInfoAt(worldPoint);
    return {info.groundStrength * strength, info.groundNormal};
}

void PlayerBody::OnCreate()
{
    const StickyWalker* walker = MyPlayer() ? MyPlayer()->Walker() : nullptr;
    if (!walker || !walker->Crawler()) {
        // hasInitialized stays false on this path, so enabling the component later neither moves
        // bones nor subscribes to the crawler.
        Enabled(false);
        Log::Warning(this, "{0}.PlayerBody cannot find Player or Walker or Crawler, disable self",
            HierarchyName(transform));
        return;
    }
    // This is a copy, as the chained bones are struck from it below; what is left hangs on the
    // walker directly.
    std::vector<Ref<Rigidbody>> sole = ChildRigidbodies();
    for (const RigidbodyChain& chain : rigidbodyChains) {
        // The entry is added before the root is checked, so a chain without a root gets an empty
        // one. ResetBonesToDefault pairs both lists by index and would otherwise give later chains
        // the wrong poses.
        std::vector<DefaultPose>& poses = chainDefaultPoses.emplace_back();
        if (!chain.rootRigidbody)
            continue;
        std::erase(sole, chain.rootRigidbody);
        for (const Ref<Rigidbody>& child : chain.childRigidbodies)
            if (child) {
                poses.emplace_back(child, chain.rootRigidbody->transform);
                std::erase(sole, child);
            }
    }
    for (const Ref<Rigidbody>& rigidbody : sole)
        soleDefaultPoses.emplace_back(rigidbody, walker->transform);
    hasInitialized = true;
}

void PlayerBody::OnEnable()
{
    if (!hasInitialized)
        return;
    ResetBonesToDefault();
    MyPlayer()->Walker()->Crawler()->Teleported.Add(this, &PlayerBody::OnTeleported);
}

void PlayerBody::OnDisable()
{
    // The player is looked up again, as he may no longer be there when the body is switched off.
    if (!hasInitialized || !MyPlayer())
        return;
    if (const StickyWalker* walker = MyPlayer()->Walker(); walker && walker->Crawler())
        walker->Crawler()->Teleported.Remove(this, &PlayerBody::OnTeleported);
    ResetBonesToDefault();
}

void PlayerBody::ResetBonesToDefault()
{
    if (!hasInitialized)
        return;
    for (const DefaultPose& pose : soleDefaultPoses)
        pose.Restore();
    const Transform* walker = MyPlayer()->Walker()->transform;
    // The chains must keep their number and order after OnCreate, as the recorded poses are found
    // by the same index.
    for (size_t i = 0; i < rigidbodyChains.size(); ++i) {
        const RigidbodyChain& chain = rigidbodyChains[i];
        // The root goes first: its children's places are worked out from where it is now.
        TeleportPositionAndRotation(chain.rootRigidbody, walker->PointToWorld(chain.rootDefaultPositon),
            walker->Rotation() * Quat::Euler(chain.rootDefaultEulerAngles));
        for (const DefaultPose& pose : chainDefaultPoses[i])
            pose.Restore();
    }
}

}
