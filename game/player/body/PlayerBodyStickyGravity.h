#pragma once
#include "framework/RunOrder.h"
#include "game/player/body/PlayerBody.h"

namespace game {

/// Makes each bone of the body beside it fall toward the ground that it clings to, be it a wall or a ceiling,
/// and downward where there is none.
class PlayerBodyStickyGravity : public Component
{
public:
    static constexpr int runOrder = RunOrder::bodyForces;

    float groundGravity = -10;
    NumberScaler groundGravityScale;
    float worldGravity = -10;
    NumberScaler worldGravityScale;
    bool logInfo = false; ///< Draws the pull on each bone.

    PlayerBody* Body() const { return body; }
    float ScaledGroundGravity() const { return groundGravity * groundGravityScale.Value(); }
    float ScaledWorldGravity() const { return worldGravity * worldGravityScale.Value(); }

    void OnCreate() override { body = Get<PlayerBody>(); }
    void OnPhysicsStep() override;

private:
    Ref<PlayerBody> body;

    DESCRIBE(PlayerBodyStickyGravity, Component,
        (groundGravity, groundGravityScale, worldGravity, worldGravityScale, logInfo),
        (Body, ScaledGroundGravity, ScaledWorldGravity))
};

}
