#include "engine/rendering/Camera.h"
#include "framework/values/SmoothValues.h"
#include "game/locomotion/StickyWalker.h"
#include "game/player/body/PlayerBodyPartRig.h"

namespace game {

/// Bends the head of the man's skin so that the player sees his face: up while he crawls, down to his chest
/// while his belly is toward the camera. The soft body's head stays where it is.
class PlayerShowsHisFace : public Component
{
public:
    Ref<PlayerBodyPartRig> head;
    Curve pitchByGroundToCamera{{0.3f, -40}, {0.9f, 45}}; ///< 1 is ground that is seen through from behind.

    void OnFrame() override
    {
        const Player* player = GetAbove<Player>();
        const Camera* camera = Camera::Main();
        if (!head || !camera || !player || !player->Walker())
            return;
        pitch.FollowToTargetValue(pitchByGroundToCamera.Evaluate(Dot(player->Walker()->Crawler()->GroundNormal(),
                                      camera->transform->Forward())),
            Time::Delta());
        head->bonusRotation.x = pitch.Value();
    }

private:
    SmoothFloat pitch{0.5f, 0, -40, 1000, 0};

    DESCRIBE(PlayerShowsHisFace, Component, (head, pitchByGroundToCamera))
};

}
