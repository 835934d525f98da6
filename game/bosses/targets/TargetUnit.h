#pragma once
#include "framework/wiring/Events.h"
#include "game/missions/actions/GameEntityActionDesign.h"

namespace game {

class PlayerObjectPicker;

/// Marks what the player must touch or pick up, and tells when he has.
class TargetUnit : public Component
{
public:
    enum class FinishMethods
    {
        ByTouch = 0, ///< The collectable that it belongs to is collected.
        ByPick = 1
    };
    using Actions = std::vector<GameEntityActionDesign>;

    TransformEvent onBeFinished;
    Actions entityActionsOnStart, entityActionsOnFinish;
    FinishMethods currentFinishMethod = FinishMethods::ByTouch;

    /// Begins to listen, and does the first actions to its prop.
    void Initialize();
    FinishMethods CurrentFinishMethod() const { return currentFinishMethod; }
    void CurrentFinishMethod(FinishMethods value) { currentFinishMethod = value; }
    bool IsFinished() const { return isFinished; }
    void IsFinished(bool value);
    GameEntity* MyGameEntity() const;

private:
    void HandleCollectableDestruct() { IsFinished(true); }
    void HandlePicked(GameEntity*, PlayerObjectPicker*) { IsFinished(true); }
    void DoToMyEntity(const Actions& designs) const;

    bool isFinished = false;

    DESCRIBE(TargetUnit, Component,
        (onBeFinished, entityActionsOnStart, entityActionsOnFinish, currentFinishMethod),
        (Initialize, (void(bool))IsFinished))
};
DESCRIBE_ENUM(TargetUnit::FinishMethods, ByTouch, ByPick)

}
