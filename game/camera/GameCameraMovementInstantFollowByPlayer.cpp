/*
 * While enabled, it waits for the message that the player was teleported, and then projects his
 * head onto the main camera's viewport. If the head lies outside the safe part of the screen, the
 * movement beside it jumps; otherwise the usual easing brings the view along.
 */
#include "engine/rendering/Camera.h"
#include "framework/wiring/Messenger.h"
#include "game/camera/GameCameraMovement.h"
#include "game/player/Player.h"
#include "game/player/PlayerMessage.h"
#include "game/player/body/PlayerBody.h"

namespace game {

/// Makes the camera jump after a player who was put out of its sight, where it would else take a long flight.
class GameCameraMovementInstantFollowByPlayer : public Component
{
public:
    // Where his head may be on the screen.
    ClampRangeFloat playerSafeViewportX{{0.1f, 0.9f}};
    ClampRangeFloat playerSafeViewportY{{0.1f, 0.9f}};
    bool logInfo = false;

    Ref<GameCameraMovement> Movement() const { return Get<GameCameraMovement>(); }

    void OnEnable() override
    {
        Messenger::AddListener(PlayerMessage::Teleported, {this, &Self::OnTeleported});
    }
    void OnDisable() override
    {
        Messenger::RemoveListener(PlayerMessage::Teleported, {this, &Self::OnTeleported});
    }

private:
    using Self = GameCameraMovementInstantFollowByPlayer;

    void OnTeleported()
    {
        const Player* player = Player::Instance();
        const Camera* camera = Camera::Main();
        // Without a head to measure nothing jumps, and the view goes on easing.
        if (!player || !camera || !player->Body() || !player->Body()->headRigidbody)
            return;
        const Vec3 seen = camera->WorldToViewport(player->Body()->headRigidbody->WorldCentreOfMass());
        // Both axes have to fit: with the default ranges a head at (0.5, 0.95) is outside by its
        // height alone.
        if (playerSafeViewportX.Contains(seen.x) && playerSafeViewportY.Contains(seen.y))
            return;
        // This only starts a routine that waits two frames, so the position logged below is the
        // one from before the jump.
        Movement()->InstantFollow();
        if (logInfo)
            Log::Info(this,
                "GameCamera InstantFollow for player out of viewport after teleport. Player "
                "head viewport position = {0:f2}",
                Vec2{seen.x, seen.y});
    }

    DESCRIBE(GameCameraMovementInstantFollowByPlayer, Component,
        (playerSafeViewportX, playerSafeViewportY, logInfo), (Movement))
};

}
