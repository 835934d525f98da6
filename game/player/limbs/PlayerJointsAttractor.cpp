/*
 * Pulls the player's limbs toward this component's own position, the harder the nearer they are.
 * OnStart() gathers the attractors once, and OnPhysicsStep() then pushes the body of each that is
 * near enough, at its attract point.
 */
#include "engine/rendering/DebugLines.h"
#include "framework/RunOrder.h"
#include "framework/values/Ranges.h"
#include "game/player/Player.h"
#include "game/player/limbs/RigidbodyAttractor.h"
#include "game/player/vitals/PlayerSleeper.h"

namespace game {

/// Toolbox: Draws the player's limbs to itself when they come near.
class PlayerJointsAttractor : public Component
{
public:
    static constexpr int runOrder = RunOrder::bodyForces;

    ClampRangeFloat radiusRange{2, 4};
    ClampRangeFloat accelerationRange{20, 300}; ///< The most within the inner radius.
    bool drawGizmos = false;

    void OnStart() override;
    void OnPhysicsStep() override;
    void OnDrawGuides(bool) override
    {
        for (const float radius : {radiusRange.min, radiusRange.max})
            if (drawGizmos)
                DebugLines::Sphere(transform->Position(), radius, Color::Yellow);
    }

private:
    Ref<Player> player;
    std::vector<Ref<RigidbodyAttractor>> playerJointAttractors;

    DESCRIBE(PlayerJointsAttractor, Component, (radiusRange, accelerationRange, drawGizmos))
};

void PlayerJointsAttractor::OnStart()
{
    // The list is filled only here: without a player at the start it stays empty, and attractors
    // added later are not drawn.
    player = Player::Instance();
    if (player)
        for (RigidbodyAttractor* attractor : player->GetAllBelow<RigidbodyAttractor>(true))
            playerJointAttractors.push_back(attractor);
}

void PlayerJointsAttractor::OnPhysicsStep()
{
    // The dead aren't drawn, nor is one who is fully asleep.
    if (!player || player->IsDead() || (player->Sleeper() && player->Sleeper()->SleepnessProgress() >= 1))
        return;
    for (const Ref<RigidbodyAttractor>& attractor : playerJointAttractors) {
        // Checked in every step, as an attractor or its body may have gone since the start.
        if (!attractor || !attractor->targetRigidbody)
            continue;
        const Vec3 point = attractor->AttractPoint(), way = transform->Position() - point;
        const float distance = way.Length();
        // With radii of 2 and 4, a limb at 3 m is halfway, so it gets 160, the middle of 20 and
        // 300. Just inside the outer radius it still gets about 20, and from there on nothing.
        // Acting at the point and not at the middle of the body, the pull can also turn the limb.
        if (distance < radiusRange.max)
            attractor->targetRigidbody->AddForceAt(
                way.Normalized() * accelerationRange.Lerp(1 - radiusRange.InverseLerp(distance)), point,
                PushMode::Acceleration);
    }
}

}
