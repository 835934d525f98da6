// The states of a story's scene. Each is a component below the controller, enabled while it is the current
// one.
#pragma once
#include "game/flow/GameSceneController.h"

namespace framework {
class RoutineCommandBehavior;
}

namespace game {

class GameSceneState : public SimpleFsmStateBehavior<GameSceneController, GameSceneController::StateTypes>
{
public:
    using StateTypes = GameSceneController::StateTypes;

    void Begin() { Goto(StateId()); }

protected:
    void Goto(StateTypes state);

    DESCRIBE(GameSceneState, SimpleFsmStateBehavior, (), (Begin))
};

/// Keeps the screen covered and the players away while the scene is set up. Bringing them back is up to the
/// scene.
class GameSceneStateOpening : public GameSceneState
{
public:
    Ref<RoutineCommandBehavior> openingCommand;
    StateTypes nextState = StateTypes::Game;

    StateTypes StateId() const override { return StateTypes::Opening; }
    void BeginState(StateTypes previous) override;
    void EndState(StateTypes next) override;

private:
    Routine Open();

    DESCRIBE(GameSceneStateOpening, GameSceneState, (openingCommand, nextState))
};

/// Play. The players may be steered if a mission is on when it begins.
class GameSceneStateGame : public GameSceneState
{
public:
    StateTypes StateId() const override { return StateTypes::Game; }
    void BeginState(StateTypes previous) override;

    DESCRIBE(GameSceneStateGame, GameSceneState, ())
};

/// Lasts until the pause button is pressed again.
class GameSceneStatePause : public GameSceneState
{
public:
    bool freezeTime = false;

    StateTypes StateId() const override { return StateTypes::Pause; }
    void BeginState(StateTypes previous) override;
    void EndState(StateTypes next) override;
    void OnFrame() override;
    void OnDestroy() override { Thaw(); }

private:
    void Thaw();

    int firstFrame = 0;

    DESCRIBE(GameSceneStatePause, GameSceneState, (freezeTime))
};

/// Lasts as long as a command.
class GameSceneStateCutscene : public GameSceneState
{
public:
    Ref<RoutineCommandBehavior> cutsceneCommand;

    RoutineCommandBehavior* CutsceneCommand() const { return cutsceneCommand; }
    void CutsceneCommand(RoutineCommandBehavior* value);
    void BeginWithCutsceneCommand(RoutineCommandBehavior* command);

    StateTypes StateId() const override { return StateTypes::Cutscene; }
    void BeginState(StateTypes previous) override;
    void OnDisable() override;

private:
    void OnCommandOver(RoutineCommandBehavior*) { Goto(StateTypes::Game); }

    Ref<RoutineCommandBehavior> running;

    DESCRIBE(GameSceneStateCutscene, GameSceneState, (cutsceneCommand),
        ((void(RoutineCommandBehavior*))CutsceneCommand, BeginWithCutsceneCommand))
};

}
