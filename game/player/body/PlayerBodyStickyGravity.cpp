#include "game/player/body/PlayerBodyStickyGravity.h"

namespace game {

void PlayerBodyStickyGravity::OnPhysicsStep()
{
    if (!body)
        return;
    const float ground = ScaledGroundGravity(), world = ScaledWorldGravity();
    for (const Ref<Rigidbody>& bone : body->ChildRigidbodies()) {
        if (!bone)
            continue;
        const auto [strength, normal] = body->GetGroundStickyInfo(bone->WorldCentreOfMass());
        bone->AddForce(GroundDetectorGroup::GetGravityAxis(normal, strength) * Lerp(world, ground, strength),
            PushMode::Acceleration);
    }
}

}
