#pragma once
#include "game/Game.h"

namespace engine {
class Camera;
class Collider;
class Rigidbody;
}

namespace game {

class GameEntityDummy;
class MerchandiseOrGameEntity;
class PropPlacer;

/// Finds the place in the room that the placer points at, and keeps what it holds out of what is there.
class PropPlacerPositioner : public Component
{
public:
    Ref<PropPlacer> propPlacer;
    LayerMask raycastMask{~0u};
    float raycastDistance = 30;
    bool logInfo = false;
    bool isSteered = false;  ///< The thing stays where keys have led it, until it is pointed elsewhere.
    bool isOffering = false; ///< A place is found for what is new, until the player shows one.
    bool isRoomFull = false; ///< Neither what is new found one, nor would anything smaller.

    Vec3 GetPosition();
    /// Where keys or a stick lead the placer, by so much to the right and up.
    virtual Vec3 Steer(Vec2 step, const Camera& camera);

protected:
    virtual Vec3 GetSafePosition(Vec3 raycastPoint, const Camera& camera) = 0;
    /// Where it points at nothing, the placer stays.
    virtual Vec3 GetPositionInTheOpen(const Camera& camera);

    DESCRIBE(PropPlacerPositioner, Component, (propPlacer, raycastMask, raycastDistance, logInfo))
};

/// Sweeps the true shape of the thing along the line of sight until it touches. What it can touch is up to
/// the layer of this object.
class PropPlacerSweepTestPositioner : public PropPlacerPositioner
{
public:
    using Requires = Classes<Rigidbody>;

    Ref<GameEntityDummy> gameEntityDummy; ///< Lends its colliders, so it must keep them.
    Ref<Collider> fallbackCollider;       ///< For what has none.
    float mainCameraBackDistance = 10;

    void UpdateColliders();

    void OnStart() override;

protected:
    Vec3 GetSafePosition(Vec3 raycastPoint, const Camera& camera) override;

    virtual void HandleTargetChanged(MerchandiseOrGameEntity*) { UpdateColliders(); }
    void TakeShapeOf(const MerchandiseOrGameEntity& thing);

    std::vector<Ref<Collider>> copies; ///< Triggers below this object, in the shape of the thing.

private:
    void AddCopyOf(const Collider& collider);

    DESCRIBE(PropPlacerSweepTestPositioner, PropPlacerPositioner,
        (gameEntityDummy, fallbackCollider, mainCameraBackDistance), (UpdateColliders))
};

}
