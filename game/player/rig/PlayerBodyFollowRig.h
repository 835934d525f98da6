#pragma once
#include "framework/motion/bodies/RigidbodyFollow.h"
#include "game/player/Player.h"
#include "game/player/limbs/RigidbodyAttractor.h"

namespace game {

/// Says how hard the man's bones are pulled toward the rig: hardly while he rests, in waves while he crawls,
/// and only where they touch the ground.
class PlayerBodyFollowRig : public Component
{
public:
    Ref<RigidbodyFollow> headRigidbodyFollow;
    float idleHeadFollowStrength = 0;
    /// What lies below these pulls bones to the joints of the rig.
    std::vector<Ref<SceneObject>> jointAttractorsParents;
    /// These turn bones the right way up, as hard as the others pull: fallen on his back, he rolls over.
    std::vector<Ref<RigidbodyFollow>> turningRigidbodyFollows;
    Curve jointAttractorsScaleByDashSpeed{{0.3f, 1}, {0.7f, 0.3f}, {1, 0}};
    Curve jointAttractorsScaleByDashFadeOutSpeed{{0.2f, 1}, {0.6f, 0.01f}};
    /// Nothing is pulled before he has made up his mind.
    bool jointAttractorsScaleByHeadFocusStrength = true;
    std::vector<Ref<RigidbodyAttractor>> attractorsInstantStickyOnDashStop;
    float idleJointsFollowStrength = 0;
    float notIdleNorDashJointsFollowStrength = 0;

    Player* MyPlayer() const { return player; }
    bool HeadHasGainedFocusStrength() const;

    void OnCreate() override;
    void OnFrame() override;

private:
    /// How hard one of them pulls or turns its bone.
    struct JointScale
    {
        Ref<RigidbodyAttractor> attractor;
        Ref<RigidbodyFollow> follow;
        bool instantStickyOnDashStop;
        NumberStack::Number scale;
        SmoothFloat smoothScaleByDash{0.1f, 1, 1, 9999, 0};

        const Rigidbody* Bone() const
        {
            return attractor ? attractor->targetRigidbody : follow ? follow->MyRigidbody() : nullptr;
        }
    };
    /// For most attractors, and for those that grip as soon as a dash ends.
    struct JointTargets
    {
        float ordinary, instant;
    };
    JointTargets GetJointTargets() const;

    Ref<Player> player;
    NumberStack::Number headRigidbodyFollowStrengthScale;
    std::vector<JointScale> jointScales;

    DESCRIBE(PlayerBodyFollowRig, Component,
        (headRigidbodyFollow, idleHeadFollowStrength, jointAttractorsParents, turningRigidbodyFollows,
            jointAttractorsScaleByDashSpeed, jointAttractorsScaleByDashFadeOutSpeed,
            jointAttractorsScaleByHeadFocusStrength, attractorsInstantStickyOnDashStop,
            idleJointsFollowStrength, notIdleNorDashJointsFollowStrength),
        (HeadHasGainedFocusStrength))
};

}
