#include "engine/physics/Joint.h"
#include "engine/rendering/Camera.h"
#include "framework/values/SmoothValues.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/body/PlayerBodyPartRig.h"

namespace game {

/// Bends the head of the man's skin to his chest while he is pressed to the open side, where the player sees
/// his belly and wants to see his face. Only the nightcap goes along: how he moves never depends on who
/// looks.
class PlayerShowsHisFace : public Component
{
public:
    Ref<PlayerBodyPartRig> head;
    Ref<Joint> nightcap;
    Curve bendByBellyInView{{0.3f, 0}, {0.8f, 85}}; ///< Above 0 the ground is seen through from behind.

    void OnStart() override
    {
        player = GetAbove<Player>();
        usualPitch = head->bonusRotation.x;
        if (nightcap)
            top = nightcap->ConnectedAnchor();
    }
    void OnFrame() override
    {
        const Camera* camera = Camera::Main();
        if (!head || !camera || !player || !player->Walker())
            return;
        const Vec3 sight = (head->transform->Position() - camera->transform->Position()).Normalized();
        const float belly = Dot(player->Walker()->Crawler()->GroundNormal(), sight);
        bend.FollowToTargetValue(bendByBellyInView.Evaluate(belly));
        head->bonusRotation.x = usualPitch + bend.Value();
        if (nightcap)
            nightcap->ConnectedAnchor(Quat::Euler({bend.Value(), 0, 0}) * top);
    }

private:
    Ref<Player> player;
    SmoothFloat bend{0.25f, 0, 0, 1000, 0.1f};
    float usualPitch = 0;
    Vec3 top; ///< Of the head, where the nightcap hangs.

    DESCRIBE(PlayerShowsHisFace, Component, (head, nightcap, bendByBellyInView))
};

}
