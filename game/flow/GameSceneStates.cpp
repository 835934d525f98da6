/*
 * Gives each state of the scene its effect on the players, on time or on the screen. Opening
 * covers the screen and runs its command before moving on; Pause and Cutscene take control from
 * the players and lead back to Game, which decides whether they get it again. Changes go through
 * the owner's machine, and what a state sets up in BeginState it takes back in EndState or
 * OnDisable.
 */
#include "game/flow/GameSceneStates.h"
#include "engine/input/InputPlayers.h"
#include "framework/scene/GlobalScreenTransition.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "framework/wiring/time/TimeScaler.h"
#include "game/flow/GameDirector.h"
#include "game/player/Players.h"

namespace game {

void GameSceneState::Goto(StateTypes state)
{
    if (Owner())
        Owner()->FiniteStateMachine().GotoState(state);
}

void GameSceneStateOpening::BeginState(StateTypes previous)
{
    GameSceneState::BeginState(previous);
    GlobalScreenTransition::Instance().TransitionIn(true);
    RestartRoutine("Open", Open());
}

Routine GameSceneStateOpening::Open()
{
    co_await NextFrame();
    Players::Controllable(false);
    Players::IsPhysical(false);
    Players::IsVisible(false);
    if (openingCommand) {
        openingCommand->Execute();
        // Tests the Ref anew each time, so a command that is gone ends the wait and the scene
        // still moves on.
        co_await While([this] { return openingCommand && openingCommand->IsExecuting(); });
    }
    Goto(nextState);
}

void GameSceneStateOpening::EndState(StateTypes next)
{
    GlobalScreenTransition::Instance().TransitionOut();
    GameSceneState::EndState(next);
}

void GameSceneStateGame::BeginState(StateTypes previous)
{
    GameSceneState::BeginState(previous);
    // A pause lets him remember where he was sent. If the card ended meanwhile, he forgets it now, as he is
    // let go of.
    Players::Controllable(true);
    Players::Controllable(GameDirector::InstanceCurrentStateType() == GameDirectorStateType::DoMission);
}

void GameSceneStatePause::BeginState(StateTypes previous)
{
    GameSceneState::BeginState(previous);
    Players::Controllable(false);
    firstFrame = Time::FrameCount();
    // Passing this marks the scale as belonging to this state; Thaw removes it by the same key.
    if (freezeTime)
        TimeScaler::AddScale(0, this);
}

// The press that began the pause doesn't end it.
void GameSceneStatePause::OnFrame()
{
    if (Time::FrameCount() > firstFrame && InputPlayers::Find(0).Down("PauseGame"))
        Goto(StateTypes::Game);
}

void GameSceneStatePause::EndState(StateTypes next)
{
    Thaw();
    GameSceneState::EndState(next);
}

void GameSceneStatePause::Thaw()
{
    // Reached from EndState and from OnDestroy, so a scene destroyed in the middle of a pause
    // doesn't leave time standing still.
    if (freezeTime)
        TimeScaler::RemoveScaleFrom(this);
}

void GameSceneStateCutscene::CutsceneCommand(RoutineCommandBehavior* value) { cutsceneCommand = value; }

void GameSceneStateCutscene::BeginWithCutsceneCommand(RoutineCommandBehavior* command)
{
    cutsceneCommand = command;
    Begin();
}

void GameSceneStateCutscene::BeginState(StateTypes previous)
{
    GameSceneState::BeginState(previous);
    Players::Controllable(false);
    // Remembered apart from cutsceneCommand, which may be replaced during the cut-scene; the
    // handlers must come off the command that got them.
    running = cutsceneCommand;
    if (!running)
        return;
    // Hooked up before Execute, so that a command which ends at once is still noticed. A stopped
    // one leads back to Game just as a finished one does.
    running->Ended.Add(this, &GameSceneStateCutscene::OnCommandOver);
    running->Stopped.Add(this, &GameSceneStateCutscene::OnCommandOver);
    running->Execute();
}

void GameSceneStateCutscene::OnDisable()
{
    // Cleared as it is read, so a second call finds nothing to remove.
    if (RoutineCommandBehavior* command = std::exchange(running, nullptr)) {
        command->Ended.Remove(this, &GameSceneStateCutscene::OnCommandOver);
        command->Stopped.Remove(this, &GameSceneStateCutscene::OnCommandOver);
    }
}

}
