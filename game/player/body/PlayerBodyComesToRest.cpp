#include "game/player/body/PlayerBodyComesToRest.h"
#include "engine/physics/Rigidbody.h"

namespace game {

void PlayerBodyComesToRest::OnPhysicsStep()
{
    const Player* player = body ? body->MyPlayer() : nullptr;
    if (!player || !body->chestRigidbody)
        return;
    const bool rests = player->IsRelaxed() && !player->IsFainted() &&
        body->chestRigidbody->Velocity().Length() < speedToGoLimp;
    restTime = rests ? restTime + Time::PhysicsStep() : 0;
    const float friction = jointFrictionByTime.Evaluate(restTime);
    for (const Ref<CharacterJoint>& joint : joints.GetComponentsInChildren(this, true))
        if (joint && !joint->Get<Rigidbody>()->UseGravity()) // What falls by itself hangs as it likes.
            joint->Friction(friction);
}

}
