#pragma once
#include "game/missions/objectives/GameEntityRequirement.h"

namespace engine {
class Rigidbody;
}

namespace game {

class BoundaryManager;
class Player;

/// A volume that sends back at once what comes into it.
class BoundaryTrigger : public Component
{
public:
    bool checkPlayer = true;
    /// Unless it is empty, only such parts of him count.
    GameEntityMerchandiseRequirement playerBodyPartRequirement;
    bool checkProp = true; ///< Collectables too.
    BoundEvent<Player*> onPlayerTeleported;

    /// Whether it has been sent back in this physics step.
    bool IsTeleporting(const SceneObject* thing) const;

    void OnTriggerEnter(Collider* other) override;
    void OnPhysicsStep() override { teleportingSceneObjects.clear(); }

private:
    void CheckPlayer(BoundaryManager& manager, Rigidbody& body, GameEntity* entity);
    void CheckProp(BoundaryManager& manager, Rigidbody& body, GameEntity* entity);

    std::vector<Ref<SceneObject>> teleportingSceneObjects;

    DESCRIBE(
        BoundaryTrigger, Component, (checkPlayer, playerBodyPartRequirement, checkProp, onPlayerTeleported))
};

}
