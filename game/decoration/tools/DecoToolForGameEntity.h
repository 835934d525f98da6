#pragma once
#include "game/decoration/placer/PropPlacerObject.h"

namespace engine {
class Collider;
}

namespace game {

class GameEntityScreenPointDetector;

/// Something that is placed like a prop, but does something to the prop it is placed on, and then goes. It is
/// used as soon as the placer asks whether the player means it, so that he sees what he would get.
class DecoToolForGameEntity : public Component, public IPropPlacerObjectCanPlace
{
public:
    /// In a check that fails: the prop takes nothing of the kind. Players read it in kinder words.
    static constexpr const char* notValid = "Not valid for this entity.";

    /// What the player gets back for a tool that couldn't be used.
    enum class FailBehaviourType
    {
        RecoverAmount = 0,
        RefundMoney = 1
    };

    Ref<GameEntityScreenPointDetector> entityDetector;
    BoundEvent<GameEntity*> onSuccess;
    BoundEvent<> onFail;
    FailBehaviourType failBehaviourType = FailBehaviourType::RecoverAmount;
    bool logInfo = false;

    /// The one that the placer holds.
    static DecoToolForGameEntity* InHand();

    /// The prop that the placer is locked to.
    GameEntity* OverrideDetectedEntity() const;
    /// That, or else the one it points at.
    GameEntity* DetectedEntity() const;
    /// Whether it points at something that is no prop.
    bool PointsAtNoProp() const;
    Collider* HitEntityCollider() const;
    /// The prop it was used on.
    GameEntity* ToolTargetEntity() const { return toolTargetEntity; }
    /// The tool itself.
    GameEntity* MyGameEntity() const;

    PropPlacerObject::CheckResult CheckCanPlace() override;
    bool TryToUseTool();

    // The placer calls these by name.
    void HandleConfirmStart();
    void HandlePlaceCompleted();
    void HandleConfirmCanceled();

protected:
    /// Gives whether it worked.
    virtual bool UseToolTo(GameEntity* entity) = 0;
    /// Most tools can't.
    virtual void UndoUseToolTo(GameEntity* entity);

private:
    bool needConfirm = false;
    Ref<GameEntity> toolTargetEntity;

    DESCRIBE(DecoToolForGameEntity, Component,
        (entityDetector, onSuccess, onFail, failBehaviourType, logInfo),
        (TryToUseTool, HandleConfirmStart, HandlePlaceCompleted, HandleConfirmCanceled,
            OverrideDetectedEntity, DetectedEntity, HitEntityCollider, ToolTargetEntity))
};
DESCRIBE_ENUM(DecoToolForGameEntity::FailBehaviourType, RecoverAmount, RefundMoney)

}
