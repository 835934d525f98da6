#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/rendering/Camera.h"
#include "framework/values/SmoothValues.h"
#include "game/locomotion/StickyWalker.h"
#include "game/player/body/PlayerBodyPartRig.h"

namespace game {

/// Bends the head of the man's skin so that the player sees his face: up while he crawls, down to his chest
/// while his belly is toward the camera. Its colliders and the nightcap go along.
class PlayerShowsHisFace : public Component
{
public:
    Ref<PlayerBodyPartRig> head;
    Ref<Joint> nightcap;
    Curve pitchByGroundToCamera{{0.3f, -40}, {0.9f, 45}}; ///< 1 is ground that is seen through from behind.

    void OnStart() override
    {
        if (head)
            for (SphereCollider* ball : head->GetAll<SphereCollider>())
                balls.push_back({ball, ball->Centre()});
        if (nightcap)
            top = nightcap->ConnectedAnchor();
    }
    void OnFrame() override
    {
        const Player* player = GetAbove<Player>();
        const Camera* camera = Camera::Main();
        if (!head || !camera || !player || !player->Walker())
            return;
        pitch.FollowToTargetValue(
            pitchByGroundToCamera.Evaluate(
                Dot(player->Walker()->Crawler()->GroundNormal(), camera->transform->Forward())),
            Time::Delta());
        head->bonusRotation.x = pitch.Value();
        if (std::abs(pitch.Value() - solidPitch) < 1)
            return;
        solidPitch = pitch.Value();
        const Quat bend = Quat::Euler({solidPitch - usualPitch, 0, 0});
        // Half way is enough to keep his face out of walls; farther, his forehead gets stuck on the ground.
        for (const auto& [ball, centre] : balls)
            if (ball)
                ball->Centre(Slerp(Quat(), bend, 0.5f) * centre);
        if (nightcap)
            nightcap->ConnectedAnchor(bend * top);
    }

private:
    static constexpr float usualPitch = -40;

    SmoothFloat pitch{0.5f, 0, usualPitch, 1000, 0};
    float solidPitch = usualPitch;
    std::vector<std::pair<Ref<SphereCollider>, Vec3>> balls; ///< And where they are at the usual pitch.
    Vec3 top;                                                ///< Of the head, where the nightcap hangs.

    DESCRIBE(PlayerShowsHisFace, Component, (head, nightcap, pitchByGroundToCamera))
};

}
