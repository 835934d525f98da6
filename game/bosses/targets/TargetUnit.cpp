/*
 * Finishes a target when its prop is collected or picked up, and runs actions on that prop at the
 * start and at the finish. Initialize has to be called for it to listen; both handlers then end in
 * IsFinished.
 */
#include "game/bosses/targets/TargetUnit.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/props/Collectable.h"

namespace game {

GameEntity* TargetUnit::MyGameEntity() const { return GetAbove<GameEntity>(); }

void TargetUnit::Initialize()
{
    // The method is read only here, so it must be chosen before this call.
    if (currentFinishMethod == FinishMethods::ByTouch) {
        if (Collectable* collectable = GetAbove<Collectable>())
            collectable->onDestruct.Add(this, &TargetUnit::HandleCollectableDestruct);
    } else if (GameEntity* entity = MyGameEntity()) {
        entity->PlayerInteractions().Picked.Add(this, &TargetUnit::HandlePicked);
    }
    DoToMyEntity(entityActionsOnStart);
}

void TargetUnit::IsFinished(bool value)
{
    // Only the change from false to true goes on; a return to false is silent and lets it finish
    // again.
    if (std::exchange(isFinished, value) == value || !value)
        return;
    onBeFinished.Raise(transform);
    DoToMyEntity(entityActionsOnFinish);
}

void TargetUnit::DoToMyEntity(const Actions& designs) const
{
    for (const GameEntityActionDesign& design : designs)
        if (GameEntityAction* action = MyGameEntity() ? design.Action() : nullptr)
            action->DoTo(MyGameEntity());
}

}
