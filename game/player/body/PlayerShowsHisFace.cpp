#include "engine/physics/Joint.h"
#include "engine/rendering/Camera.h"
#include "framework/values/SmoothValues.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/body/PlayerBodyPartRig.h"

namespace game {

/// Tips the head of the man's skin about its middle, so that it stays on its collider, while he is pressed to
/// the open side, where the player sees his belly and wants to see his face. Only the nightcap goes along:
/// how he moves never depends on who looks.
class PlayerShowsHisFace : public Component
{
public:
    Ref<PlayerBodyPartRig> head;
    Ref<Joint> nightcap;
    Vec3 middle{0, 0.15f, 0};                       ///< Of the head, seen from its bone.
    Curve bendByBellyInView{{0.3f, 0}, {0.8f, 75}}; ///< Above 0 the ground is seen through from behind.

    void OnStart() override
    {
        player = GetAbove<Player>();
        usualPitch = head->bonusRotation.x;
        usualOffset = head->offset;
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
        const Quat tip = Quat::Euler({bend.Value(), 0, 0});
        head->offset = tip.Inverse() * (usualOffset + middle) - middle;
        const Vec3 pivot = Quat::Euler({usualPitch, 0, 0}) * (usualOffset + middle);
        if (nightcap)
            nightcap->ConnectedAnchor(pivot + tip * (top - pivot));
    }

private:
    Ref<Player> player;
    SmoothFloat bend{0.25f, 0, 0, 1000, 0.1f};
    float usualPitch = 0;
    Vec3 usualOffset;
    Vec3 top; ///< Of the head, where the nightcap hangs.

    DESCRIBE(PlayerShowsHisFace, Component, (head, nightcap, middle, bendByBellyInView))
};

}
