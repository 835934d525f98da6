#pragma once
#include "framework/wiring/states/EnumGoFsmController.h"
#include "game/Game.h"

namespace framework {
class BoolBehaviour;
class IntBehaviour;
}

namespace game {

class MerchandiseOrGameEntity;
class PropPlacer;
class PropPlacerObject;
class Room;

enum class DecoUiFsmStateType
{
    Opening = 0,
    Deco = 1,
    Ending = 4,
    NotInDeco = 5,
    PlayAssist = 10
};
DESCRIBE_ENUM(DecoUiFsmStateType, Opening, Deco, Ending, NotInDeco, PlayAssist)

/// The states of the screen on which the house is decorated.
class DecoUiFsm : public EnumGoFsmController<DecoUiFsmStateType>
{
public:
    using StateType = DecoUiFsmStateType;

    static DecoUiFsm* Instance();

    DESCRIBE(DecoUiFsm, EnumGoFsmController<DecoUiFsmStateType>, ())
};

/// Runs the screen on which the house is decorated: gives a new story its points, knows which tool is in use
/// and whether the player may finish, and tells the screen what the placer has done.
class DecoUI : public Component
{
public:
    enum class ActionType
    {
        None = 0,
        Shop = 1,
        MoveTool = 2,
        RemoveTool = 3
    };

    Ref<DecoUiFsm> fsm;
    Ref<BoolBehaviour> canFinish;
    Ref<IntBehaviour> syncCurrentAction;
    BoundEvent<> onShopMerchandiseCanceled, onShopMerchandisePlaced, onMoveToolTargetEntityPlaced,
        onMoveToolTargetEntityCanceled, onRemoveMoveToolPlaced;
    bool logInfo = false;

    /// With the new action and the one before.
    Event<DecoUI*, ActionType, ActionType> ActionChanged;

    DecoUI();
    ~DecoUI() override;

    DecoUiFsm* Fsm() const { return fsm; }
    bool CanFinish() const;
    void CanFinish(bool value);
    ActionType CurrentAction() const { return currentAction; }
    void CurrentAction(ActionType value);
    void SetCurrentActionToNone() { CurrentAction(ActionType::None); }
    void SetCurrentActionToShop() { CurrentAction(ActionType::Shop); }
    void SetCurrentActionToMoveTool() { CurrentAction(ActionType::MoveTool); }
    void SetCurrentActionToRemoveTool() { CurrentAction(ActionType::RemoveTool); }
    /// If there were points to spend when the screen came.
    void TryToMarkHasPlayedManualDeco();
    void GotoPlayAssistState();

    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void OnTargetChanged(MerchandiseOrGameEntity* target);
    void OnPropPlacerCanceled();
    void OnPropPlacerPlaceCompleted(PropPlacer*, PropPlacerObject*);
    void LogPlacer(std::string_view what) const;
    bool IsFull(const Room* room) const;

    int propsCountOnEnable = 0;
    std::unique_ptr<MerchandiseOrGameEntity> lastPropPlacerTarget;
    ActionType currentAction = ActionType::None;
    Ref<PropPlacer> placer;
    std::vector<Ref<Room>> fullRooms; ///< Where nothing had a place when he last tried.

    DESCRIBE(DecoUI, Component,
        (fsm, canFinish, syncCurrentAction, onShopMerchandiseCanceled, onShopMerchandisePlaced,
            onMoveToolTargetEntityPlaced, onMoveToolTargetEntityCanceled, onRemoveMoveToolPlaced, logInfo),
        ((void(bool))CanFinish, (void(ActionType))CurrentAction, SetCurrentActionToNone,
            SetCurrentActionToShop, SetCurrentActionToMoveTool, SetCurrentActionToRemoveTool,
            TryToMarkHasPlayedManualDeco, GotoPlayAssistState))
};
DESCRIBE_ENUM(DecoUI::ActionType, None, Shop, MoveTool, RemoveTool)

}
