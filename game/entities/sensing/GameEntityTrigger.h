#pragma once
#include "game/entities/GameEntity.h"

namespace game {

/// A trigger volume that knows which props are in it.
class GameEntityTrigger : public Component
{
public:
    bool onlyPlaceables = true;
    bool checkCollidersEnabledPerFrame = false; ///< So that what is switched off inside drops out at once.
    bool logInfo = false;

    /// Each once. One that was destroyed may still be listed, as none.
    const std::vector<Ref<GameEntity>>& GameEntitiesInTrigger() const { return inTriggerEntities; }
    void LogDict() const;

    void OnTriggerEnter(Collider* other) override;
    void OnTriggerExit(Collider* other) override;
    void OnFrame() override;
    void OnDisable() override;

private:
    struct Entry
    {
        Ref<Collider> collider;
        Ref<GameEntity> entity;
    };

    void UpdateEntities();

    std::vector<Entry> inTriggerEntityColliderDict;
    std::vector<Ref<GameEntity>> inTriggerEntities;

    DESCRIBE(GameEntityTrigger, Component, (onlyPlaceables, checkCollidersEnabledPerFrame, logInfo),
        (LogDict, GameEntitiesInTrigger))
};

}
