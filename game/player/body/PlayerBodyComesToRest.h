#pragma once
#include "engine/physics/Joint.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerBody.h"

namespace game {

/// Lets the body beside it sink down when he rests: his joints give way at first and then ever less, or he
/// would go on sliding off his own arms and legs. Over an edge his legs hang down first, or they would stick
/// out into the air.
class PlayerBodyComesToRest : public Component
{
public:
    Curve jointFrictionByTime{{0, 0.5f}, {0.4f, 70}, {0.7f, 300}}; ///< By the seconds that he has rested.
    float speedToGoLimp = 2; ///< Whoever is thrown about or falls doesn't rest.
    float timeToHang = 1.2f; ///< In seconds.
    LayerMask ground{1};
    float restTime = 0; ///< For how long he has; above 0 at first, he comes stiff with sleep.

    /// He sinks down anew, as he is moved while he rests.
    void StartAnew() { restTime = 0; }

    void OnStart() override { body = Get<PlayerBody>(); }
    void OnPhysicsStep() override;

private:
    bool LiesOverEdge() const;

    float limpTime = 0; ///< For how long he has done nothing.
    Ref<PlayerBody> body;
    ComponentsGetter<CharacterJoint> joints;

    DESCRIBE(
        PlayerBodyComesToRest, Component, (jointFrictionByTime, speedToGoLimp, timeToHang, ground, restTime))
};

}
