#pragma once
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/Player.h"
#include "game/player/rig/PlayerCaterpillarJoint.h"

namespace game {

/// Lays the walker's one point out over the ground behind it, segment by segment, for a body two metres long.
/// Which segment the walker carries depends on what the player is up to.
class PlayerCaterpillarRig : public Component
{
public:
    struct RigSettingByPlayerState
    {
        PlayerStateTypes playerState = PlayerStateTypes::Idle;
        Ref<PlayerCaterpillarJoint> walkerJoint;
        float delayToDefaultJoint = 0;

        DESCRIBE(RigSettingByPlayerState, void, (playerState, walkerJoint, delayToDefaultJoint))
    };
    /// A second row of segments that jumps along with the joints.
    struct GravityRig
    {
        Ref<CopyTransformValues> head;
        std::vector<Ref<CrawlerSphereCheckTail>> tailMotions;

        DESCRIBE(GravityRig, void, (head, tailMotions))
    };

    Ref<Player> player;
    Ref<StickyWalker> walker;
    Ref<CrawlerKeepUpWith> crawlerKeepUpWith;
    Ref<PlayerCaterpillarJoint> defaultJoint;
    std::vector<RigSettingByPlayerState> rigSettingByPlayerStates; ///< The first one that holds counts.
    GravityRig gravityRig;
    bool alwaysDrawGizmos = true;

    /// From the top of the head backwards.
    const std::vector<Ref<PlayerCaterpillarJoint>>& Joints() const
    {
        return joints.GetComponentsInChildren(this);
    }
    PlayerCaterpillarJoint* CurrentWalkerJoint() const { return currentWalkerJoint; }
    const RigSettingByPlayerState* CurrentRigSetting() const { return currentRigSetting; }
    CrawlerKeepUpWith* CrawlerKeepUp() const { return crawlerKeepUpWith; }
    PlayerCaterpillarJoint* GetWalkerJointForPlayerState(PlayerStateTypes playerState) const;

    /// Joints touch each other, so it is made of their sizes.
    float GetJointDistanceToPlayerTop(const PlayerCaterpillarJoint* targetJoint) const;
    /// Where the top of the head touches the ground.
    Vec3 PlayerTopGroundPoint() const;
    /// Where the walker must be for the top of the head to be there.
    Vec3 PlayerPositionToWalkerPosition(
        Vec3 playerTopGroundPoint, Quat playerRotation, PlayerStateTypes playerState) const;

    void FollowInstantly();
    void RevertToDefaultJoint() { SetCurrentWalkerJoint(defaultJoint); }

    void OnEnable() override;
    void OnStart() override { RevertToDefaultJoint(); }
    void OnFrame() override;
    void OnDisable() override;
    void OnDrawGuides(bool isPicked) override;

private:
    void SetCurrentRigSetting(const RigSettingByPlayerState* setting);
    void SetCurrentWalkerJoint(PlayerCaterpillarJoint* joint);
    void MoveWalkerTo(const CrawlerSphereCheckTail& tail);
    void OnTeleported(Crawler*, Vec3, Quat) { FollowInstantly(); }

    mutable ComponentsGetter<PlayerCaterpillarJoint> joints;
    const RigSettingByPlayerState* currentRigSetting = nullptr;
    Ref<PlayerCaterpillarJoint> currentWalkerJoint;

    DESCRIBE(PlayerCaterpillarRig, Component,
        (player, walker, crawlerKeepUpWith, defaultJoint, rigSettingByPlayerStates, gravityRig,
            alwaysDrawGizmos),
        (PlayerTopGroundPoint, FollowInstantly, RevertToDefaultJoint, Joints, CurrentWalkerJoint,
            CrawlerKeepUp))
};

}
