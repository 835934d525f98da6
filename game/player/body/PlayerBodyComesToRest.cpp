/*
 * Counts at each physics step how long the man has lain still, and sets the friction of his joints
 * from a curve over that time. Any movement, fainting or end of relaxing puts both timers back to
 * 0.
 */
#include "game/player/body/PlayerBodyComesToRest.h"
#include "engine/physics/Physics.h"

namespace game {

void PlayerBodyComesToRest::OnPhysicsStep()
{
    const Player* player = body ? body->MyPlayer() : nullptr;
    if (!player || !body->chestRigidbody)
        return;
    const bool rests = player->IsRelaxed() && !player->IsFainted() &&
        body->chestRigidbody->Velocity().Length() < speedToGoLimp;
    limpTime = rests ? limpTime + Time::PhysicsStep() : 0;
    // Once restTime is above 0 the edge no longer counts. Over an edge it stays at 0, with the
    // loosest joints, until limpTime passes timeToHang.
    const bool stiffens = restTime > 0 || limpTime > timeToHang || !LiesOverEdge();
    restTime = rests && stiffens ? restTime + Time::PhysicsStep() : 0;
    const float friction = jointFrictionByTime.Evaluate(restTime);
    for (const Ref<CharacterJoint>& joint : joints.GetComponentsInChildren(this, true))
        if (joint && !joint->Get<Rigidbody>()->UseGravity()) // What falls by itself hangs as it likes.
            joint->Friction(friction);
}

/// With his chest on something and his hip beside it, or the other way round.
bool PlayerBodyComesToRest::LiesOverEdge() const
{
    constexpr float thickness = 0.45f;
    const auto isBorne = [this](const Rigidbody& part) {
        return static_cast<bool>(Physics::Raycast(part.Position(), Vec3::Down, thickness, {ground}));
    };
    // True if just one of the two is borne; lying flat or hanging free gives false. The first
    // child rigidbody has to be the hip.
    return isBorne(*body->chestRigidbody) != isBorne(*body->ChildRigidbodies().front());
}

}
