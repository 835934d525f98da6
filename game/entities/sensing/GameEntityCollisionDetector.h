#pragma once
#include "framework/wiring/agents/Agent.h"
#include "game/entities/GameEntity.h"

namespace game {

class CollisionEventsInvoker;

/// Which collisions count.
class GameEntityCollisionDetectorSettings : public DataAsset
{
public:
    float minCollisionSpeed = 0.3f;
    LayerMask collisionMask{~0u}; ///< The layers of the other thing.

    DESCRIBE(GameEntityCollisionDetectorSettings, DataAsset, (minCollisionSpeed, collisionMask))
};

/// Hears the collisions of all bodies of a prop, and passes on those that count.
class GameEntityCollisionDetector : public AgentBehaviour<GameEntity>
{
public:
    Ref<GameEntityCollisionDetectorSettings> settings; ///< None: the defaults.
    bool logInfo = false;

    Event<const Contact&> CollisionDetected;

    /// Never none.
    GameEntityCollisionDetectorSettings* Settings();
    void Settings(GameEntityCollisionDetectorSettings* value) { settings = value; }

    void OnEnable() override { SetCollisionSourceEntity(Actor()); }
    void OnDisable() override { SetCollisionSourceEntity(nullptr); }
    void OnDestroy() override;

private:
    void OnActorChanged(Ref<GameEntity> previous) override;
    void SetCollisionSourceEntity(GameEntity* entity);
    void Judge(const Contact& collision);

    Ref<GameEntityCollisionDetectorSettings> ownSettings;
    Ref<GameEntity> collisionSourceEntity;
    std::vector<Ref<CollisionEventsInvoker>> collisionEventsInvokers;

    DESCRIBE(GameEntityCollisionDetector, AgentBehaviour<GameEntity>, (settings, logInfo))
};

}
