/*
 * Finds the scene's controller and builds its state machine on first use from the state components
 * below it. The current state and the Game and Cutscene lookups all go through FiniteStateMachine,
 * so even a mere question can set the machine up and begin the opening. The agent and the switch
 * condition pass on what scene objects ask or want, and without a controller the scene counts as
 * being in Game.
 */
#include "game/flow/GameSceneController.h"
#include "framework/wiring/Singletons.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "game/flow/GameSceneStates.h"
#include "game/flow/SwitchConditionGameFsmStates.h"
#include "game/house/HouseGravity.h"
#include "game/house/layout/HouseSaver.h"
#include "game/stories/photos/GamePhotoStorage.h"
#include "game/stories/play/GameMissionController.h"

namespace game {

using StateTypes = GameSceneController::StateTypes;

GameSceneController* GameSceneController::Instance()
{
    static ObjectInstanceFinder<GameSceneController> finder{"GameController"};
    return finder.Instance();
}

StateTypes GameSceneController::InstanceCurrentStateType()
{
    GameSceneController* controller = Instance();
    return controller ? controller->CurrentStateType() : StateTypes::Game;
}

GameSceneController::Machine& GameSceneController::FiniteStateMachine()
{
    if (!finiteStateMachine) {
        // Stored before the states are added and entered, so a state that asks for the machine
        // while it begins gets this one instead of building a second.
        finiteStateMachine = std::make_unique<Machine>(this);
        finiteStateMachine->AddStates(GetAllBelow<GameSceneState>(true));
        // Needs the states added first. OnStart asks for Opening too, so it begins whether OnStart
        // or someone's question comes first.
        finiteStateMachine->GotoState(StateTypes::Opening);
    }
    return *finiteStateMachine;
}

GameSceneStateGame* GameSceneController::GameState()
{
    // Null if there is no such state, or if the component with that id is of another class.
    return dynamic_cast<GameSceneStateGame*>(FiniteStateMachine().GetState(StateTypes::Game));
}

GameSceneStateCutscene* GameSceneController::CutsceneState()
{
    return dynamic_cast<GameSceneStateCutscene*>(FiniteStateMachine().GetState(StateTypes::Cutscene));
}

/// Lets any object of a scene pause it, play on, or show a cut-scene.
class GameSceneControllerAgent : public Component
{
public:
    void GotoState(StateTypes state)
    {
        if (GameSceneController* controller = GameSceneController::Instance())
            controller->FiniteStateMachine().GotoState(state);
    }
    void GotoState(const std::string& stateName)
    {
        // The text must match a state's name exactly: "Pause" works, while an unknown name does
        // nothing. A new state has to be added to this list.
        for (StateTypes state :
            {StateTypes::Opening, StateTypes::Game, StateTypes::Pause, StateTypes::Cutscene})
            if (ToText(state) == stateName)
                GotoState(state);
    }
    void GotoStateGame() { GotoState(StateTypes::Game); }
    void GotoStatePause() { GotoState(StateTypes::Pause); }
    // Plays whatever command the cut-scene state already holds; the overload below replaces it
    // first.
    void GotoStateCustcene() { GotoState(StateTypes::Cutscene); }
    void GotoStateCustcene(RoutineCommandBehavior* command)
    {
        GameSceneController* controller = GameSceneController::Instance();
        // Without a controller or a cut-scene state the command isn't run at all.
        if (GameSceneStateCutscene* cutscene = controller ? controller->CutsceneState() : nullptr)
            cutscene->BeginWithCutsceneCommand(command);
    }

    DESCRIBE(GameSceneControllerAgent, Component, (),
        ((void(StateTypes))GotoState, (void(const std::string&))GotoState, GotoStateGame, GotoStatePause,
            (void())GotoStateCustcene, (void(RoutineCommandBehavior*))GotoStateCustcene))
};

/// Met in some states of the scene.
class SwitchConditionGameSceneStates
    : public SwitchConditionGameFsmStates<GameSceneController, StateTypes, StateTypes>
{
    StateTypes CurrentValue() const override { return GameSceneController::InstanceCurrentStateType(); }
    GameSceneController* FsmOwner() const override { return GameSceneController::Instance(); }
    std::string ValueTypeName() const override { return "游戏场景状态State"; }

    DESCRIBE(SwitchConditionGameSceneStates, SwitchConditionGameFsmStates, ())
};

}
