#pragma once
#include "engine/physics/Rigidbody.h"
#include "framework/values/NumberStack.h"
#include "game/locomotion/ground/GroundDetectorGroup.h"
#include "game/player/Player.h"

namespace game {

class Crawler;
class PlayerBodyAnimators;
class PlayerBodyStickyGravity;

/// The man's soft body, bone by bone. It doesn't walk: others pull it along behind the walker and press it to
/// the ground, as strongly as it says.
class PlayerBody : public Component
{
public:
    /// Bones that keep their places to each other when the body is put back into shape.
    struct RigidbodyChain
    {
        Ref<Rigidbody> rootRigidbody;
        // Seen from the walker.
        Vec3 rootDefaultPositon;
        Vec3 rootDefaultEulerAngles;
        std::vector<Ref<Rigidbody>> childRigidbodies;

        DESCRIBE(RigidbodyChain, void,
            (rootRigidbody, rootDefaultPositon, rootDefaultEulerAngles, childRigidbodies))
    };

    Ref<Rigidbody> headRigidbody, chestRigidbody, handRightRigidbody, handLeftRigidbody, footRightRigidbody,
        footLeftRigidbody;
    std::vector<RigidbodyChain> rigidbodyChains;
    NumberScaler stickyStrengthScaler; ///< At 0 he is limp.
    Ref<GroundDetectorGroup> groundDetectorGroup;

    Player* MyPlayer() const;
    Vec3 Forward() const;
    PlayerBodyAnimators* Animators() const;
    PlayerBodyStickyGravity* StickyGravity() const;
    /// All bones, inactive ones too.
    const std::vector<Ref<Rigidbody>>& ChildRigidbodies() const
    {
        return childRigidbodies.GetComponentsInChildren(this, true);
    }

    bool IsSticky() const { return stickyStrengthScaler.Value() >= 1; }
    /// How the ground lies at some point of the body, and how strongly the body clings to it there.
    struct GroundStickyInfo
    {
        float strength;
        Vec3 normal;
    };
    GroundStickyInfo GetGroundStickyInfo(Vec3 worldPoint) const;
    /// Puts all bones back into shape around the walker, at rest.
    void ResetBonesToDefault();

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    /// Where a bone was when the body was made, seen from something else.
    struct DefaultPose
    {
        DefaultPose(Rigidbody* rigidbody, Transform* parent);
        void Restore() const;

        Ref<Rigidbody> rigidbody;
        Ref<Transform> parent;
        Vec3 localPosition;
        Quat localRotation;
    };
    void OnTeleported(Crawler*, Vec3, Quat) { ResetBonesToDefault(); }

    mutable ComponentGetter<Player> player;
    mutable ComponentsGetter<Rigidbody> childRigidbodies;
    std::vector<DefaultPose> soleDefaultPoses;
    std::vector<std::vector<DefaultPose>> chainDefaultPoses;
    bool hasInitialized = false;

    DESCRIBE(PlayerBody, Component,
        (headRigidbody, chestRigidbody, handRightRigidbody, handLeftRigidbody, footRightRigidbody,
            footLeftRigidbody, rigidbodyChains, stickyStrengthScaler, groundDetectorGroup),
        (IsSticky, ResetBonesToDefault, Forward, Animators, StickyGravity, ChildRigidbodies))
};

}
