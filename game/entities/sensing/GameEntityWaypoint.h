#pragma once
#include "framework/wiring/agents/Agent.h"
#include "game/entities/GameEntity.h"

namespace game {

/// Keeps its object on a chosen point of a prop, to aim at or to show something on.
class GameEntityWaypoint : public AgentBehaviour<GameEntity>
{
public:
    Ref<Rigidbody> pivotRigidbody; ///< Its centre of mass is the pivot, in place of the next two.
    Vec3 pivotByBoundsExtends;     ///< From the prop's centre, in half its heights along every axis.
    bool convertBoundsToCameraSpace = false;
    bool useColliderClosestPoint = true; ///< Moves the pivot onto the prop's surface.
    bool logInfo = false;

    Rigidbody* PivotRigidbody() const { return pivotRigidbody; }
    void PivotRigidbody(Rigidbody* value) { pivotRigidbody = value; }
    void UpdatePosition();

    void OnEnable() override { UpdatePosition(); }
    void OnFrame() override { UpdatePosition(); }

private:
    Vec3 Pivot(GameEntity& entity) const;
    Collider* ColliderNearestTo(Vec3 pivot, GameEntity& entity) const;

    DESCRIBE(GameEntityWaypoint, AgentBehaviour<GameEntity>,
        (pivotRigidbody, pivotByBoundsExtends, convertBoundsToCameraSpace, useColliderClosestPoint, logInfo),
        ((void(Rigidbody*))PivotRigidbody, UpdatePosition))
};

}
