/*
 * Tells whether the feet are busy and what they kick, and passes their hits on. A hit comes from
 * the effect component to its foot, which remembers it for a moment, and from there to the
 * controller of both feet, whose event serves listeners that don't care which foot it was. The
 * links are made in OnCreate().
 */
#include "game/player/limbs/PlayerFeetController.h"
#include "game/player/limbs/RigidbodyAttractToDir.h"
#include "game/props/sensing/AddForceToSenseGameEntity.h"

namespace game {

bool PlayerFootController::HasAction() const
{
    return (footAttractToDir && footAttractToDir->ScreenDirInput() != Vec2::Zero) ||
        BoolBehaviour::Get(footIsShaking, false);
}

bool PlayerFootController::IsKicking(const GameEntity* gameEntity) const
{
    // Without this an empty reference in one of the lists would match a null argument.
    if (!gameEntity || !kickForce)
        return false;
    const auto isIt = [&](const Ref<GameEntity>& kicked) { return kicked.Get() == gameEntity; };
    // What the force holds now, or what was hit less than hitDuration ago: at 0.15 s a hit still
    // counts after 0.1 s, but not after 0.2 s.
    return std::ranges::any_of(kickForce->ForceTargetEntities(), isIt) ||
        (Time::Now() - lastHitTime < hitDuration && std::ranges::any_of(lastHit, isIt));
}

void PlayerFootController::OnHit(
    AddForceToSenseGameEntityHitFxs* fxs, const std::vector<Ref<GameEntity>>& kicked)
{
    // Stored before the event is raised, so that a listener who asks IsKicking() finds this hit
    // already.
    lastHit = kicked;
    lastHitTime = Time::Now();
    KickHitFxSpawned.Raise(fxs, kicked);
}

void PlayerFootController::OnCreate()
{
    if (kickHitFx)
        kickHitFx->HitEntityFxSpawned.Add(this, &PlayerFootController::OnHit);
}

bool PlayerFeetController::HasAction() const
{
    return (footRightController && footRightController->HasAction()) ||
        (footLeftController && footLeftController->HasAction());
}

bool PlayerFeetController::IsKicking(const GameEntity* gameEntity) const
{
    return (footRightController && footRightController->IsKicking(gameEntity)) ||
        (footLeftController && footLeftController->IsKicking(gameEntity));
}

void PlayerFeetController::OnCreate()
{
    // Either foot may be missing; the other still reports.
    for (PlayerFootController* foot : {footRightController.Get(), footLeftController.Get()})
        if (foot)
            foot->KickHitFxSpawned.Add(this, &PlayerFeetController::OnHit);
}

}
