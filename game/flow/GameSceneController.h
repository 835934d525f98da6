#pragma once
#include "framework/wiring/states/Fsm.h"
#include "game/Game.h"

namespace game {

class GameMissionController;
class GamePhotoStorage;
class GameSceneStateCutscene;
class GameSceneStateGame;
class HouseGravity;
class HouseSaver;

/// Knows whether a story's scene is opening, played, paused or showing a cut-scene, and where its keepers
/// are.
class GameSceneController : public Component
{
public:
    enum class StateTypes
    {
        Opening = 0,
        Game = 1,
        Pause = 3,
        Cutscene = 4
    };
    using Machine = Fsm<GameSceneController, StateTypes>;

    Ref<GameMissionController> missionController;
    Ref<game::HouseSaver> houseSaver;
    Ref<game::HouseGravity> houseGravity;
    Ref<GamePhotoStorage> photoStorage;

    /// On the object tagged "GameController", or none.
    static GameSceneController* Instance();
    /// Game in a scene without a controller.
    static StateTypes InstanceCurrentStateType();
    /// Afterwards all goes on as it was.
    static bool IsPaused() { return InstanceCurrentStateType() == StateTypes::Pause; }

    GameMissionController* MissionController() const { return missionController; }
    game::HouseSaver* HouseSaver() const { return houseSaver; }
    game::HouseGravity* HouseGravity() const { return houseGravity; }
    GamePhotoStorage* PhotoStorage() const { return photoStorage; }

    /// Whoever asks first sets it up of the states below, and so begins the opening.
    Machine& FiniteStateMachine();
    StateTypes CurrentStateType() { return FiniteStateMachine().CurrentStateId(); }
    GameSceneStateGame* GameState();
    GameSceneStateCutscene* CutsceneState();

    void OnStart() override { FiniteStateMachine().GotoState(StateTypes::Opening); }

private:
    std::unique_ptr<Machine> finiteStateMachine;

    DESCRIBE(GameSceneController, Component, (missionController, houseSaver, houseGravity, photoStorage))
};
DESCRIBE_ENUM(GameSceneController::StateTypes, Opening, Game, Pause, Cutscene)

}
