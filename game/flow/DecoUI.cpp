/*
 * Runs the decorating screen: it tracks the tool in use, remembers which rooms were reported full,
 * and turns the placer's cancel and complete signals into events the scene can bind to. OnEnable
 * takes its starting counts and hooks the placer, OnDisable unhooks it, and OnFrame works out
 * afresh whether the player may finish. That answer and the current action are also what the
 * auto-save routine waits on. The agent and the switch condition reach the screen through
 * StoryGameUiLocator, so they cope with scenes that have none.
 */
#include "game/flow/DecoUI.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/TransitionManager.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/decoration/placer/PropPlacerPositioner.h"
#include "game/flow/GameDirector.h"
#include "game/flow/StoryGameUiLocator.h"
#include "game/flow/SwitchConditionGameFsmStates.h"
#include "game/flow/TempGameData.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/stories/Story.h"

namespace game {

DecoUiFsm* DecoUiFsm::Instance()
{
    const DecoUI* ui = StoryGameUiLocator::DecoUI();
    return ui ? ui->Fsm() : nullptr;
}

DecoUI::DecoUI() : lastPropPlacerTarget(std::make_unique<MerchandiseOrGameEntity>()) {}

// Defaulted here because the header only declares MerchandiseOrGameEntity, and unique_ptr needs
// the complete type to delete it.
DecoUI::~DecoUI() = default;

// The class keeps no copy of this flag. It lives in the BoolBehaviour, with false passed as the
// fallback.
bool DecoUI::CanFinish() const { return BoolBehaviour::Get(canFinish, false); }

void DecoUI::CanFinish(bool value) { BoolBehaviour::Set(canFinish, value); }

void DecoUI::CurrentAction(ActionType value)
{
    // Setting the same action again is no change, so ActionChanged isn't raised for it.
    if (value == currentAction)
        return;
    // The new action is stored before anyone is told, so a listener that reads CurrentAction
    // already sees it and gets the old one as an argument.
    const ActionType previous = std::exchange(currentAction, value);
    IntBehaviour::Set(syncCurrentAction, static_cast<int>(value));
    ActionChanged.Raise(this, value, previous);
}

void DecoUI::TryToMarkHasPlayedManualDeco()
{
    // Tests the count taken in OnEnable, not the points now. Coming in with 3 and spending all 3
    // still marks the story; coming in with 0 doesn't.
    if (propsCountOnEnable > 0)
        TempGameData::CurrentStory()->HasPlayedManualDeco(true);
}

void DecoUI::GotoPlayAssistState()
{
    if (TransitionManager* transition = Get<TransitionManager>())
        transition->TransitionIn();
    if (fsm)
        fsm->GotoState(DecoUiFsm::StateType::PlayAssist);
}

void DecoUI::OnEnable()
{
    Story& story = *TempGameData::CurrentStory();
    // Has to come before the count below, so that the points a new story starts with are included
    // in propsCountOnEnable.
    if (story.IsNewGame()) {
        story.Points().Prop(story.Settings().StartPropsAmount());
        story.Points().Creativity(story.Settings().StartCreativity());
        if (logInfo)
            Log::Info(this, "Give start Prop & Creativity points for new game {0}", story);
    }
    propsCountOnEnable = story.Points().Prop();
    fullRooms.clear();
    SetCurrentActionToNone();

    // Kept in a field so that OnDisable takes the handlers off the same placer that got them here.
    placer = PropPlacer::Instance();
    if (!placer)
        return;
    placer->Target().Changed.Add(this, &DecoUI::OnTargetChanged);
    placer->onPreviewCancel.Add(this, &DecoUI::OnPropPlacerCanceled);
    placer->PlaceCompleted.Add(this, &DecoUI::OnPropPlacerPlaceCompleted);
}

bool DecoUI::IsFull(const Room* room) const
{
    // The projection turns each Ref into its plain pointer, so rooms are compared by identity.
    return std::ranges::count(fullRooms, room, &Ref<Room>::Get) > 0;
}

void DecoUI::OnFrame()
{
    Room* room = RoomStorage::CurrentRoomInScene();
    // The positioner may report a full room for many frames; the IsFull test keeps that room from
    // being added again in each of them.
    if (placer && placer->positioner && placer->positioner->isRoomFull && !IsFull(room))
        fullRooms.emplace_back(room);
    // While no room is recorded the house stays null and isNoPlaceLeft is false. Otherwise each
    // static room must be on the list: with 2 of 3 full there is still place.
    const RoomStorage* house = fullRooms.empty() ? nullptr : RoomStorage::Instance();
    const bool isNoPlaceLeft =
        house && std::ranges::all_of(house->StaticRooms(), [this](const Room* each) { return IsFull(each); });
    Story& story = *TempGameData::CurrentStory();
    // One of the three reasons is enough. As this runs each frame, a value set from outside
    // through CanFinish lasts only until the next one.
    CanFinish(story.HasPlayedEnding() || story.Points().Prop() < 1 || isNoPlaceLeft);
}

void DecoUI::OnDisable()
{
    if (!placer)
        return;
    placer->Target().Changed.Remove(this, &DecoUI::OnTargetChanged);
    placer->onPreviewCancel.Remove(this, &DecoUI::OnPropPlacerCanceled);
    placer->PlaceCompleted.Remove(this, &DecoUI::OnPropPlacerPlaceCompleted);
}

void DecoUI::OnTargetChanged(MerchandiseOrGameEntity* target)
{
    // Empty targets are passed over, so the last real one is still known when a cancel or a
    // completed placement is handled.
    if (target && !target->IsEmpty())
        *lastPropPlacerTarget = *target;
}

void DecoUI::OnPropPlacerCanceled()
{
    LogPlacer("OnPropPlacerCanceled");
    // The move tool counts only if the last target was an entity. With the remove tool, a cancel
    // raises nothing.
    if (currentAction == ActionType::MoveTool && lastPropPlacerTarget->GameEntity())
        onMoveToolTargetEntityCanceled.Raise();
    else if (currentAction == ActionType::Shop)
        onShopMerchandiseCanceled.Raise();
}

void DecoUI::OnPropPlacerPlaceCompleted(PropPlacer*, PropPlacerObject*)
{
    LogPlacer("OnPropPlacerPlaceCompleted");
    // A placement can change how much space there is, so no room counts as full any more. OnFrame
    // records the current one again if the positioner still reports it full.
    fullRooms.clear();
    if (currentAction == ActionType::MoveTool && lastPropPlacerTarget->GameEntity())
        onMoveToolTargetEntityPlaced.Raise();
    else if (currentAction == ActionType::Shop)
        onShopMerchandisePlaced.Raise();
    else if (currentAction == ActionType::RemoveTool)
        onRemoveMoveToolPlaced.Raise();
}

void DecoUI::LogPlacer(std::string_view what) const
{
    if (logInfo)
        Log::Info(this, "{0}. lastPropPlacerTarget = {1}, CurrentAction = {2}", what, *lastPropPlacerTarget,
            currentAction);
}

/// Toolbox: Lets any object of a scene bring up the tools in the middle of play.
class DecoUiAgent : public Component
{
public:
    void GotoPlayAssistState()
    {
        if (DecoUI* ui = StoryGameUiLocator::DecoUI())
            ui->GotoPlayAssistState();
        else
            Log::Warning(this, "Failed to GotoPlayAssistState for DecoUI is null!");
    }

    DESCRIBE(DecoUiAgent, Component, (), (GotoPlayAssistState))
};

/// Met in some states of the screen for decorating.
class SwitchConditionDecoUiFsmStates
    : public SwitchConditionGameFsmStates<GoFsmController, int, DecoUiFsm::StateType>
{
    DecoUiFsm::StateType CurrentValue() const override
    {
        // Without a screen the answer is NotInDeco, so a condition can be asked in any scene.
        const DecoUiFsm* fsm = DecoUiFsm::Instance();
        return fsm ? fsm->CurrentStateType() : DecoUiFsm::StateType::NotInDeco;
    }
    GoFsmController* FsmOwner() const override
    {
        const DecoUiFsm* fsm = DecoUiFsm::Instance();
        return fsm ? fsm->GoFsm().Get() : nullptr;
    }
    std::string ValueTypeName() const override { return "DecoUiFsm状态"; }

    DESCRIBE(SwitchConditionDecoUiFsmStates, SwitchConditionGameFsmStates, ())
};

/// Saves once, as soon as the player has placed all that he had to place and put his tools away.
class AutoSaveInDecoState : public Component
{
public:
    bool saveOnPlaceAllProps = true;
    Ref<RoutineCommandBehavior> saveCommand;
    bool logInfo = false;

    // Each enabling begins the wait anew, and the routine ends after one save.
    void OnEnable() override { RestartRoutine("AutoSave", AutoSave()); }

private:
    static int PropPoints() { return TempGameData::CurrentStory()->Points().Prop(); }

    Routine AutoSave()
    {
        // The lambdas below capture these by reference. That holds across the waits because a
        // coroutine keeps its locals in its own frame.
        const Ref<GameDirector> director = GameDirector::Instance();
        const Ref<DecoUI> ui = StoryGameUiLocator::DecoUI();
        if (!director || !ui)
            co_return;
        co_await While([&] { return director->CurrentStateType() != GameDirectorStateType::Deco; });
        // The director's phase comes first, then the screen's own state. A screen without a state
        // machine ends this wait at once.
        co_await While(
            [&] { return ui->Fsm() && ui->Fsm()->CurrentStateType() != DecoUiFsm::StateType::Deco; });
        // Whoever arrives with no points has nothing to place, so there is nothing to wait for or
        // save.
        if (!saveOnPlaceAllProps || PropPoints() < 1)
            co_return;
        // CanFinish alone isn't enough: it is also true after the ending or in a full house with
        // points left. If the last point is spent with the shop still open, the wait goes on until
        // the action is None.
        co_await While([&] {
            return !ui->CanFinish() || PropPoints() != 0 || ui->CurrentAction() != DecoUI::ActionType::None;
        });
        if (!saveCommand || saveCommand->IsExecuting())
            co_return;
        if (logInfo)
            Log::Info(this, "saveOnPlaceAllProps");
        saveCommand->Execute();
    }

    DESCRIBE(AutoSaveInDecoState, Component, (saveOnPlaceAllProps, saveCommand, logInfo))
};

}
