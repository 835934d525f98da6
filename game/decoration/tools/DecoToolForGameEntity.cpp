/*
 * Common ground for tools that are held by the placer and act on a prop instead of being placed.
 * The target is the prop the placer has locked onto, or else what the detector finds. With a
 * confirmation the tool is used as soon as that starts, and a cancel undoes it; without one it is
 * used when the placing is completed. Both ways go through TryToUseTool, which raises the events
 * and gives the item back on failure.
 */
#include "game/decoration/tools/DecoToolForGameEntity.h"

#include "engine/physics/Collider.h"
#include "framework/wiring/agents/Agent.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/entities/GameEntity.h"
#include "game/entities/sensing/GameEntityScreenPointDetector.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

// Null unless the placer is previewing and the entity it holds is such a tool.
DecoToolForGameEntity* DecoToolForGameEntity::InHand()
{
    PropPlacer* placer = PropPlacer::Instance();
    const GameEntity* held =
        placer && placer->IsPreviewing() ? placer->ActivePropPlacerObject()->PlacingEntity() : nullptr;
    return held ? held->Get<DecoToolForGameEntity>().Get() : nullptr;
}

GameEntity* DecoToolForGameEntity::OverrideDetectedEntity() const
{
    const PropPlacer* placer = PropPlacer::Instance();
    return placer ? placer->LockPositionEntity() : nullptr;
}

GameEntity* DecoToolForGameEntity::DetectedEntity() const
{
    if (GameEntity* locked = OverrideDetectedEntity())
        return locked;
    return entityDetector ? entityDetector->DetectedGameEntity() : nullptr;
}

bool DecoToolForGameEntity::PointsAtNoProp() const
{
    return !DetectedEntity() && entityDetector && entityDetector->RefusesSomething();
}

Collider* DecoToolForGameEntity::HitEntityCollider() const
{
    if (GameEntity* locked = OverrideDetectedEntity()) {
        // A locked prop was not hit by the detector, so its first solid collider stands in, or
        // null if it has none.
        const auto& colliders = locked->PhysicsInfo().CollidersExcludingTriggers();
        return colliders.empty() ? nullptr : colliders.front();
    }
    return entityDetector ? entityDetector->HitEntityCollider() : nullptr;
}

GameEntity* DecoToolForGameEntity::MyGameEntity() const { return GetAbove<GameEntity>(); }

PropPlacerObject::CheckResult DecoToolForGameEntity::CheckCanPlace()
{
    if (!DetectedEntity())
        return {false, "No entity detected!"};
    return {true, {}};
}

bool DecoToolForGameEntity::TryToUseTool()
{
    // Stored before the use, as a later cancel undoes the tool on this prop and not on whatever is
    // detected by then.
    toolTargetEntity = DetectedEntity();
    if (toolTargetEntity && UseToolTo(toolTargetEntity)) {
        onSuccess.Raise(toolTargetEntity);
        return true;
    }
    // Cleared so that a cancel after a failed use has nothing to undo.
    toolTargetEntity = nullptr;
    onFail.Raise();
    if (Merchandise* merchandise = MyGameEntity() ? MyGameEntity()->Merchandise() : nullptr) {
        // The one in hand comes back first, or the refund would take one of those that are owned besides.
        merchandise->Amount(merchandise->Amount() + 1);
        if (failBehaviourType == FailBehaviourType::RefundMoney)
            merchandise->Refund(true);
    }
    return false;
}

void DecoToolForGameEntity::HandleConfirmStart()
{
    if (logInfo)
        Log::Info(this, "{0}, {1} = {2}", "HandleConfirmStart", "DetectedEntity", DetectedEntity());
    // Tells HandlePlaceCompleted that the tool has had its use, which would otherwise happen
    // twice.
    needConfirm = true;
    if (entityDetector)
        entityDetector->Enabled(false);
    if (!TryToUseTool() && PropPlacer::Instance())
        PropPlacer::Instance()->ConfirmWithResult(false);
    // Only now, because TryToUseTool still reads the detected prop from the detector that was
    // switched off above.
    if (entityDetector)
        entityDetector->ClearResult();
}

void DecoToolForGameEntity::HandlePlaceCompleted()
{
    if (!needConfirm)
        TryToUseTool();
    // The tool is used up whether or not its use succeeded; on failure TryToUseTool has already
    // given the item back.
    Destroy(object);
}

void DecoToolForGameEntity::HandleConfirmCanceled()
{
    if (logInfo)
        Log::Info(this, "{0}, {1} = {2}", "HandleConfirmCanceled", "toolTargetEntity", toolTargetEntity);
    if (entityDetector)
        entityDetector->Enabled(true);
    if (toolTargetEntity)
        UndoUseToolTo(toolTargetEntity);
}

// Reverts nothing, so a tool whose effect can be canceled has to override it.
void DecoToolForGameEntity::UndoUseToolTo(GameEntity*) { Log::Warning(this, "Not support UndoUseToolTo"); }

/// The bin: what goes in is gone.
class DecoToolRemove : public DecoToolForGameEntity
{
    // TryToUseTool calls this only with a prop, so there is no check for null.
    bool UseToolTo(GameEntity* entity) override
    {
        Destroy(entity->object);
        return true;
    }

    DESCRIBE(DecoToolRemove, DecoToolForGameEntity, ())
};

/// Toolbox: Tells a part of a tool, by default of the one above it, how its use went.
class DecoToolForGameEntityEventTrigger : public AgentBehaviour<DecoToolForGameEntity>
{
public:
    GameEntityEvent onSuccess;
    BoundEvent<> onFail;

    void OnStart() override
    {
        // Without a tool to listen to, this part stays silent. Uses before this point are not
        // reported.
        if (DecoToolForGameEntity* tool = Actor()) {
            tool->onSuccess.Add(this, &DecoToolForGameEntityEventTrigger::OnActorSuccess);
            tool->onFail.Add(this, &DecoToolForGameEntityEventTrigger::OnActorFail);
        }
    }

private:
    Ref<DecoToolForGameEntity> DefaultActor() const override { return GetAbove<DecoToolForGameEntity>(); }
    void OnActorSuccess(GameEntity* entity) { onSuccess.Raise(entity); }
    void OnActorFail() { onFail.Raise(); }

    DESCRIBE(DecoToolForGameEntityEventTrigger, AgentBehaviour<DecoToolForGameEntity>, (onSuccess, onFail))
};

}
