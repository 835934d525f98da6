/*
 * Moves its object sideways with a smoothed copy of the head's X, while Y and Z come from a value
 * stored once at the start.
 */
#include "engine/physics/Rigidbody.h"
#include "framework/values/SmoothValues.h"
#include "game/player/Player.h"
#include "game/player/body/PlayerBody.h"

namespace game {

/// Toolbox: Slowly follows the man's head to the left and right, and in no other direction.
class CameraHorizontalFollower : public Component
{
public:
    SmoothFloat smoothX{2, 0, 0, 30, 0};

    void OnStart() override
    {
        offsetToPlayer = transform->Position() - HeadPosition().value_or(Vec3());
        // X is cleared because the smoothed value supplies it whole; a gap left here would be
        // added in every frame.
        offsetToPlayer.x = 0;
    }
    void OnAfterFrame() override
    {
        // Without a head the object stays where it is and the smoothing stands still.
        if (const std::optional<Vec3> head = HeadPosition()) {
            smoothX.FollowToTargetValue(head->x);
            transform->Position(offsetToPlayer + Vec3::Right * smoothX.Value());
        }
    }

private:
    // Looked up afresh each time, so a body that comes late or is replaced is still found.
    static std::optional<Vec3> HeadPosition()
    {
        const Player* player = Player::Instance();
        const Rigidbody* head = player && player->Body() ? player->Body()->headRigidbody.Get() : nullptr;
        return head ? std::optional(head->Position()) : std::nullopt;
    }

    Vec3 offsetToPlayer;

    DESCRIBE(CameraHorizontalFollower, Component, (smoothX))
};

}
