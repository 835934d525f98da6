#pragma once
#include "framework/values/StoredNumbers.h"
#include "game/Game.h"

namespace game {

class AddForceToSenseGameEntity;
class AddForceToSenseGameEntityHitFxs;
class GameEntity;
class RigidbodyAttractToDir;

/// With all that the foot is kicking.
using KickHitEvent = Event<AddForceToSenseGameEntityHitFxs*, const std::vector<Ref<GameEntity>>&>;

/// One foot: whether it is busy, and what it kicks.
class PlayerFootController : public Component
{
public:
    Ref<RigidbodyAttractToDir> footAttractToDir;
    Ref<BoolBehaviour> footIsShaking;
    Ref<AddForceToSenseGameEntity> kickForce;
    Ref<AddForceToSenseGameEntityHitFxs> kickHitFx;
    /// Seconds for which a hit counts as kicking: a light prop is out of reach after one physics step, and
    /// not everybody asks that often.
    float hitDuration = 0.15f;

    KickHitEvent KickHitFxSpawned;

    bool HasAction() const;
    bool IsKicking(const GameEntity* gameEntity) const;

    void OnCreate() override;

private:
    void OnHit(AddForceToSenseGameEntityHitFxs* fxs, const std::vector<Ref<GameEntity>>& kicked);

    std::vector<Ref<GameEntity>> lastHit;
    float lastHitTime = 0;

    DESCRIBE(PlayerFootController, Component,
        (footAttractToDir, footIsShaking, kickForce, kickHitFx, hitDuration), (HasAction))
};

/// Both feet together.
class PlayerFeetController : public Component
{
public:
    Ref<PlayerFootController> footRightController, footLeftController;

    KickHitEvent KickHitFxSpawned;

    bool HasAction() const;
    bool IsKicking(const GameEntity* gameEntity) const;

    void OnCreate() override;

private:
    void OnHit(AddForceToSenseGameEntityHitFxs* fxs, const std::vector<Ref<GameEntity>>& kicked)
    {
        KickHitFxSpawned.Raise(fxs, kicked);
    }

    DESCRIBE(PlayerFeetController, Component, (footRightController, footLeftController), (HasAction))
};

}
