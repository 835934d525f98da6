#include "engine/physics/Joint.h"
#include "engine/rendering/Camera.h"
#include "framework/values/SmoothValues.h"
#include "game/locomotion/StickyWalker.h"
#include "game/player/body/PlayerBodyPartRig.h"

namespace game {

/// Bends the head of the man's skin so that the player sees his face: up while he crawls, down to his chest
/// while he is pressed to the open side and one sees his belly. Only the nightcap goes along: how he moves
/// never depends on who looks.
class PlayerShowsHisFace : public Component
{
public:
    Ref<PlayerBodyPartRig> head;
    Ref<Joint> nightcap;
    Curve pitchByBellyInView{{0.3f, -40}, {0.8f, 45}}; ///< Above 0 the ground is seen through from behind.

    void OnStart() override
    {
        if (nightcap)
            top = nightcap->ConnectedAnchor();
    }
    void OnFrame() override
    {
        const Player* player = GetAbove<Player>();
        const Camera* camera = Camera::Main();
        if (!head || !camera || !player || !player->Walker())
            return;
        const Vec3 sight = (head->transform->Position() - camera->transform->Position()).Normalized();
        const float belly = Dot(player->Walker()->Crawler()->GroundNormal(), sight);
        pitch.FollowToTargetValue(pitchByBellyInView.Evaluate(belly), Time::Delta());
        head->bonusRotation.x = pitch.Value();
        if (nightcap)
            nightcap->ConnectedAnchor(Quat::Euler({pitch.Value() - usualPitch, 0, 0}) * top);
    }

private:
    static constexpr float usualPitch = -40;

    SmoothFloat pitch{0.25f, 0, usualPitch, 1000, 0};
    Vec3 top; ///< Of the head, where the nightcap hangs.

    DESCRIBE(PlayerShowsHisFace, Component, (head, nightcap, pitchByBellyInView))
};

}
