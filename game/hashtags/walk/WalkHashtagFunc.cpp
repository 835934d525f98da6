/*
 * Keeps a prop in one of the states Unfunctional, Stand, Walk and Faint. The function tells the
 * controller when the prop starts or is placed, and the controller owns the state. Changes of
 * hashtags and of the director's state settle whether the prop can walk and whether a mission is
 * on. Each frame then runs the faint timers, corrects the state and writes it to the prop's
 * HashtagStates, where other code reads it.
 */
#include "game/hashtags/walk/WalkHashtagFunc.h"
#include "framework/scene/WaitCommands.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/GameEntityPropPlacerInteractions.h"
#include "game/flow/GameDirector.h"
#include "game/hashtags/walk/WalkHashtagSettings.h"

namespace game {

using State = WalkHashtagStateType;

// Makes default settings at the first call if none were assigned, so callers needn't check for
// null.
WalkHashtagSettings* WalkHashtagFunc::Settings()
{
    if (!settings)
        settings = Create<WalkHashtagSettings>();
    return settings;
}

void WalkHashtagFunc::OnEnable()
{
    HashtagFuncForSingle::OnEnable();
    if (MyEntity())
        MyEntity()->PropPlacerInteractions().Placed.Add(this, &WalkHashtagFunc::HandlePlaced);
}

void WalkHashtagFunc::OnStart()
{
    HashtagFuncForSingle::OnStart();
    // What is given legs tries them at once; what comes with the house stands a while.
    if (MyEntity() && !MyEntity()->IsNewlySpawned() && fsmController)
        fsmController->Walk();
}

void WalkHashtagFunc::OnDisable()
{
    HashtagFuncForSingle::OnDisable();
    if (MyEntity())
        MyEntity()->PropPlacerInteractions().Placed.Remove(this, &WalkHashtagFunc::HandlePlaced);
}

void WalkHashtagFunc::HandlePlaced(GameEntity*, bool)
{
    if (fsmController)
        fsmController->FaintAsKicked();
}

void WalkHashtagFsmController::InPlayMode(bool value)
{
    inPlayMode = value;
    if (!inPlayMode && CurrentStateType() == State::Walk)
        GotoState(State::Stand);
    if (standWaitCommand)
        standWaitCommand->Loop(!inPlayMode);
}

void WalkHashtagFsmController::Walk()
{
    if (CurrentStateType() == State::Unfunctional)
        return;
    GotoState(State::Walk);
    // A timer still running would bring Faint back at the next UpdateState.
    ClearFaintTimers();
}

void WalkHashtagFsmController::FaintAsKicked()
{
    if (CurrentStateType() == State::Unfunctional)
        return;
    GotoState(State::Faint);
    // Starts the kick timer by hand. Without it, the next UpdateState would find no reason to
    // faint and end the state at once.
    kickedTimeElapsed = 0;
}

void WalkHashtagFsmController::OnEnable()
{
    // Kept so that OnDisable unsubscribes from the same container, and so that OnDestroy can still
    // find the prop.
    if ((container = MyEntity() ? MyEntity()->HashtagContainer() : nullptr))
        container->HashtagsChanged.Add(this, &WalkHashtagFsmController::HandleHashtagsChanged);
    if ((director = GameDirector::Instance()))
        director->FiniteStateMachine().StateBegin.Add(
            this, &WalkHashtagFsmController::HandleDirectorStateBegan);
    // The events tell only of later changes, so the present state of things is read once here.
    CheckFunctionalAndPlayMode();
}

void WalkHashtagFsmController::OnFrame()
{
    UpdateState();
    if (MyEntity())
        MyEntity()->HashtagStates().WalkStateType(CurrentStateType());
}

void WalkHashtagFsmController::OnDisable()
{
    if (container)
        container->HashtagsChanged.Remove(this, &WalkHashtagFsmController::HandleHashtagsChanged);
    if (director && director->GoFsm())
        director->FiniteStateMachine().StateBegin.Remove(
            this, &WalkHashtagFsmController::HandleDirectorStateBegan);
}

void WalkHashtagFsmController::OnDestroy()
{
    // The function above it is gone by now.
    if (const Ref<GameEntity> entity = container ? container->Get<GameEntity>() : nullptr)
        entity->HashtagStates().WalkStateType(State::Unfunctional);
}

GameDirectorStateType WalkHashtagFsmController::CurrentGameDirectorState()
{
    return GameDirector::InstanceCurrentStateType();
}

void WalkHashtagFsmController::CheckFunctionalAndPlayMode()
{
    CheckFunctional();
    InPlayMode(CurrentGameDirectorState() == GameDirectorStateType::DoMission);
}

void WalkHashtagFsmController::CheckFunctional()
{
    GameEntity* entity = MyEntity();
    // A prop without life isn't judged by it; one that has life needs some left.
    const bool isFunctional = entity && Settings() &&
        !container->ContainsAnyHashtagIn(Settings()->unfunctionalHashtags, HashtagCompareMethod::Category) &&
        (!entity->HashtagStates().HasLife() || entity->HashtagStates().LifeProgress() > 0);
    if (!isFunctional)
        GotoState(State::Unfunctional);
    else if (CurrentStateType() == State::Unfunctional)
        GotoState(State::Stand);
}

// The order sets the precedence. Unfunctional is left only through CheckFunctional, fainting beats
// everything else, and a prop that speaks stands even if it has just come round and was sent to
// Walk.
void WalkHashtagFsmController::UpdateState()
{
    if (CurrentStateType() == State::Unfunctional || !MyEntity())
        return;
    if (UpdateFainting())
        return GotoState(State::Faint);
    if (CurrentStateType() == State::Faint)
        GotoState(inPlayMode ? State::Walk : State::Stand);
    if (MyEntity()->HashtagStates().IsPoppingUp())
        GotoState(State::Stand);
}

bool WalkHashtagFsmController::UpdateFainting()
{
    // Holds the time at 0 while the thing happens and counts up afterwards, so the answer is true
    // during it and for the duration after it. With 0.5, a prop lies for half a second after the
    // kick ends. Unlimited means that it never happened.
    const auto count = [](float& elapsed, bool isHappening, float duration) {
        if (isHappening)
            elapsed = 0;
        else if (elapsed < duration)
            elapsed += Time::Delta();
        return elapsed < duration;
    };
    GameEntityPlayerInteractions& player = MyEntity()->PlayerInteractions();
    // Both are counted before they are combined; inside the || the second timer would stand still
    // while the first one runs.
    const bool wasHeld = count(droppedTimeElasped, player.HasPicked(), Settings()->dropFaintDuration);
    const bool wasKicked = count(kickedTimeElapsed, player.IsBeingKicked(), Settings()->kickFaintDuration);
    return wasHeld || wasKicked;
}

}
