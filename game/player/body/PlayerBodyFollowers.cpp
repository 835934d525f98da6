// Small helpers of the body that only scenes name.
#include "framework/RunOrder.h"
#include "framework/motion/bodies/RigidbodyFollow.h"
#include "game/player/body/PlayerBody.h"

namespace game {

/// Toolbox: Keeps the pull on the head from pressing it into the ground, where gravity holds it already.
class PlayerBodyHeadIgnoreSupplementAccelerationAgainstStickyGravity : public Component
{
public:
    static constexpr int runOrder = RunOrder::bodyForces;
    using Requires = Classes<RigidbodyFollow>;

    Ref<PlayerBody> body;

    void OnCreate() override { follow = Get<RigidbodyFollow>(); }
    void OnPhysicsStep() override
    {
        if (!body)
            return;
        const auto [strength, normal] = body->GetGroundStickyInfo(follow->MyRigidbody()->WorldCentreOfMass());
        follow->ignoreSupplementAccelerationWorldAxisStrength = normal * -strength;
    }

private:
    Ref<RigidbodyFollow> follow;

    DESCRIBE(PlayerBodyHeadIgnoreSupplementAccelerationAgainstStickyGravity, Component, (body))
};

/// Toolbox: Trails behind something at a constant distance, turned softly like something else.
class PlayerAttractorsFollower : public Component
{
public:
    Ref<Transform> followTarget;    ///< Whose rotation it takes on.
    Ref<Transform> connectedTarget; ///< From which it keeps its distance.
    SmoothRotation smoothRotation{0.5f, 0, Vec3::Zero, 9999, 0};
    float constantDistance = 1;

    void OnEnable() override { smoothRotation.ValueAsQuaternion(transform->Rotation()); }
    void OnFrame() override
    {
        if (!followTarget || !connectedTarget)
            return;
        smoothRotation.FollowToTargetValue(followTarget->Rotation());
        const Quat rotation = smoothRotation.ValueAsQuaternion();
        transform->PositionAndRotation(
            connectedTarget->Position() + rotation * Vec3::Back * constantDistance, rotation);
    }

private:
    DESCRIBE(PlayerAttractorsFollower, Component,
        (followTarget, connectedTarget, smoothRotation, constantDistance))
};

}
