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

    KickHitEvent KickHitFxSpawned;

    bool HasAction() const;
    bool IsKicking(const GameEntity* gameEntity) const;

    void OnCreate() override;

private:
    void OnHit(AddForceToSenseGameEntityHitFxs* fxs, const std::vector<Ref<GameEntity>>& kicked)
    {
        KickHitFxSpawned.Raise(fxs, kicked);
    }

    DESCRIBE(
        PlayerFootController, Component, (footAttractToDir, footIsShaking, kickForce, kickHitFx), (HasAction))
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
