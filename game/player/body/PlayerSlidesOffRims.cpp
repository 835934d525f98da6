#include "engine/physics/Collider.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/body/PlayerBodyComesToRest.h"

namespace game {

/// Furniture as low as a table bears him on top, and else only while he crawls: there is no room for all of
/// him on its rim, and he would hang from that, half below the top.
class PlayerSlidesOffRims : public Component
{
public:
    LayerMask ground{1};
    float patience = 0.7f; ///< So many seconds he holds on, as he may only have stopped on his way.
    float height = 1;      ///< Of his chest above the floor at most: that is no fall.

    void OnEnable() override
    {
        body = Get<PlayerBody>();
        body->stickyStrengthScaler.AddNumber(grip);
    }
    void OnDisable() override { body->stickyStrengthScaler.RemoveNumber(grip); }
    void OnPhysicsStep() override
    {
        constexpr float letsGoIn = 0.3f, sliding = 2;
        seconds = Hangs() ? seconds + Time::Delta() : 0;
        const bool slides = seconds > patience;
        grip->value = MoveToward(grip->value, slides ? 0 : 1, Time::Delta() / letsGoIn);
        const bool isStill = seconds > patience + sliding;
        if (const auto stiffness = slides && !isStill ? Get<PlayerBodyComesToRest>() : nullptr)
            stiffness->StartAnew();
    }

private:
    /// Beside or below a thing, with nothing right under his chest.
    bool Hangs() const
    {
        constexpr float lying = 0.4f;
        const Player* player = body->MyPlayer();
        if (!player || player->IsDashing() || !body->chestRigidbody || !body->groundDetectorGroup)
            return false;
        const Vec3 chest = body->chestRigidbody->WorldCentreOfMass();
        const GroundDetector* feeler = body->groundDetectorGroup->GetNearestGroundDetectorAt(chest);
        const Collider* holds = feeler && feeler->NearGround() ? feeler->ClosestGroundCollider() : nullptr;
        if (!holds || !holds->Body())
            return false;
        const Hit below = Physics::Raycast(chest, Vec3::Down, height, {ground});
        return below && below.distance > lying;
    }

    Ref<PlayerBody> body;
    float seconds = 0;
    NumberStack::Number grip = NumberStack::MakeNumber("rims", 1);

    DESCRIBE(PlayerSlidesOffRims, Component, (ground, patience, height))
};

}
