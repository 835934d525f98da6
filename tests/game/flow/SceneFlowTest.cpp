// The states of a story's scene, its director, and the way from one scene to the next.
#include "framework/scene/GlobalScreenTransition.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "game/flow/DecoUI.h"
#include "game/flow/GameDirector.h"
#include "game/flow/GameSceneStates.h"
#include "game/flow/PreloaderSceneController.h"
#include "game/flow/TempGameData.h"
#include "game/player/Player.h"
#include "game/stories/Story.h"
#include "tests/support/AssetGame.h"
#include "tests/support/PlayInput.h"

using namespace game;

namespace {

using SceneState = GameSceneController::StateTypes;
using Phase = GameDirectorStateType;

// The opening lasts as long as its command, which waits half a second or about 30 frames. The
// tests that run 40 frames first do so to get past it. The cutscene test borrows the same command.
const std::string controller = R"(
- {name: Man, tag: Player, components: [Player: {inputs: [$input]}], children: [{name: Input, id: input}]}
- name: Scene
  id: scene
  tag: GameController
  components:
  - GameSceneController
  - GameSceneStateOpening: {openingCommand: $scene/WaitTimeCommand}
  - GameSceneStateGame
  - GameSceneStatePause: {freezeTime: true}
  - GameSceneStateCutscene
  - WaitTimeCommand: {time: 0.5}
  - GameSceneControllerAgent
)";

// States and types are paired by their order, so $deco is Deco and $play is DoMission. The text is
// a list like the one above, which lets the two be joined into one scene or this one be loaded on
// its own.
const std::string director = R"(
- name: Director
  components: [GoFsmController, GameDirector: {states: [$deco, $play], types: [Deco, DoMission]}]
  children:
  - {name: Deco, id: deco, components: [GoFsmState]}
  - {name: Play, id: play, components: [GoFsmState]}
)";

// Goes straight to the state machine, without the input that would lead there in play.
void Goto(SceneState state) { GameSceneController::Instance()->FiniteStateMachine().GotoState(state); }

SceneState State() { return GameSceneController::InstanceCurrentStateType(); }

}

// While the opening's command runs, the cover is closed and the man cannot be moved. By frame 95
// the cover is open and he can.
TEST(GameSceneController, OpensBehindTheCoverAndThenHandsOverTheMan)
{
    TestGame game(controller);
    game.Frames(5);
    EXPECT_EQ(State(), SceneState::Opening);
    EXPECT_TRUE(GlobalScreenTransition::Instance().IsStateIn());
    EXPECT_FALSE(Player::Instance()->Controllable());
    game.Frames(90);
    EXPECT_EQ(State(), SceneState::Game);
    EXPECT_TRUE(GlobalScreenTransition::Instance().IsStateOut());
    EXPECT_TRUE(Player::Instance()->Controllable());
}

// Entering a phase does not hand over the man, not even in a mission: he is still held just before
// the pause. It is the return from the pause that gives him back, and then only if the phase is
// DoMission.
TEST(GameSceneController, APauseHoldsTimeUntilItsButtonIsPressedAndGivesTheManBackOnlyInAMission)
{
    TestGame game(controller + director);
    game.Frames(40);
    for (const Phase phase : {Phase::Deco, Phase::DoMission}) {
        GameDirector::Instance()->GotoState(phase);
        EXPECT_FALSE(Player::Instance()->Controllable());
        Goto(SceneState::Pause);
        // Frames go on while the time scale is 0, which is how the key can still be noticed and
        // end the pause.
        game.Frames(3);
        EXPECT_EQ(Time::Scale(), 0);
        PlayInput("- {frame: 1, key: Escape}");
        game.Frames(4);
        EXPECT_EQ(State(), SceneState::Game);
        EXPECT_EQ(Time::Scale(), 1);
        EXPECT_EQ(Player::Instance()->Controllable(), phase == Phase::DoMission);
    }
}

// Left alone, the command runs out within the 35 frames. When it is stopped, the state must be
// back at once, as no frame passes before the check. The second pass starts the same command
// again, so it must be able to run more than once.
TEST(GameSceneController, ACutsceneEndsWithItsCommandAlsoWhenThatIsStopped)
{
    TestGame game(controller);
    game.Frames(40);
    auto* command = game.Get<RoutineCommandBehavior>("Scene");
    for (const bool isStopped : {false, true}) {
        GameSceneController::Instance()->CutsceneState()->BeginWithCutsceneCommand(command);
        game.Frames(5);
        EXPECT_EQ(State(), SceneState::Cutscene);
        EXPECT_FALSE(Player::Instance()->Controllable());
        isStopped ? command->Stop() : game.Frames(30);
        EXPECT_EQ(State(), SceneState::Game);
    }
}

// With no director yet, the switch leaves the lamp as it is. Once one is added, its first phase is
// Deco, which is not among the active values, and the lamp goes off.
TEST(GameDirector, ASwitchFollowsItsPhaseAlsoWhenItComesLater)
{
    TestGame game(R"(
- name: Lamp switch
  components: [SwitchConditionGameDirectorStates: {activeValues: [DoMission]}, Switch: {onWhenMetCondition: {sceneObjects: [$lamp]}}]
- {name: Lamp, id: lamp}
)");
    game.Frames(5);
    EXPECT_TRUE(game.Find("Lamp")->Active());
    Scenes::Load(game.Write("added", director), LoadMode::Additive);
    game.Frames(3);
    EXPECT_FALSE(game.Find("Lamp")->Active());
    // The director has no state for this phase, so the request changes nothing and it stays in
    // Deco.
    GameDirector::Instance()->GotoState(Phase::Continue);
    EXPECT_EQ(GameDirector::InstanceCurrentStateType(), Phase::Deco);
    GameDirector::Instance()->GotoState(Phase::DoMission);
    // No frame has passed since the change, so the switch has to hear of the phase directly.
    EXPECT_TRUE(game.Find("Lamp")->Active());
}

// A scene that does not exist leads to Home instead of leaving the player in the preloader.
TEST(Preloader, LeadsToItsSceneOrElseHome)
{
    for (const auto& [asked, reached] : {std::pair{"Cellar", "Cellar"}, {"Nowhere", "Home"}}) {
        AssetGame game(
            {{"scenes/Home", "$type: Scene\nobjects: []"}, {"scenes/Cellar", "$type: Scene\nobjects: []"},
                {"scenes/Preloader",
                    "$type: Scene\nobjects: [{name: Preloader, components: [PreloaderSceneController]}]"}},
            "");
        LogRecorder quiet;
        PreloaderSceneController::SceneName(asked);
        Scenes::Load("Preloader");
        game.Frames(120);
        EXPECT_EQ(Scenes::Active().Name(), reached);
        // The cover stays closed on arrival, since opening it is left to the scene that was
        // reached.
        EXPECT_TRUE(GlobalScreenTransition::Instance().IsStateIn());
    }
}

// The empty name is passed over and the repeated one is loaded once, so there are two scenes. The
// added scene holds the very same spawner, and if that one worked too there would be a second
// Thing.
TEST(GamePlaySpawner, AddsItsScenesBeforeItsTemplatesButNotFromAnAddedScene)
{
    const char* spawner = "[{name: Spawner, components: [GamePlaySpawner: {gamePlayByTypes: {keys: [Simple], "
                          "values: [{additiveSceneNames: ['', Extra, Extra], templates: [thing]}]}}]}]";
    const std::string scene = std::string("$type: Scene\nobjects: ") + spawner;
    AssetGame game(
        {{"scenes/Extra", scene.c_str()}, {"thing", "$type: Template\nobjects: [{name: Thing, tag: Thing}]"}},
        std::string("  ") + spawner);
    game.Frames(6);
    EXPECT_EQ(Scenes::Count(), 2);
    EXPECT_EQ(Scenes::WithTag("Thing").size(), 1u);
}

// The screen starts inactive so that the story can be made the current one first: the points it
// gives out belong to that story. With 2 props still to place, the phase cannot be finished.
TEST(DecoUI, GivesANewStoryItsPointsAndSavesOnceWhenAllArePlacedAndTheToolsAreAway)
{
    AssetGame game(
        {{"story", "$type: Story\nsettings: {startPropsAmount: 2, startCreativity: 4}"}}, director + R"(
- {name: Resources, tag: GameResources, components: [GameResources: {currentStory: story}]}
- {name: Saves, id: saves, components: [IntBehaviour: {maxValue: 9}, InstantCommand: {started: [{target: $saves/IntBehaviour, call: Add, value: 1}]}]}
- {name: Locator, tag: StoryGameUiLocator, components: [StoryGameUiLocator: {decoUi: $ui/DecoUI}]}
- name: Screen
  id: ui
  active: false
  components: [BoolBehaviour, DecoUI: {canFinish: $ui/BoolBehaviour}, AutoSaveInDecoState: {saveCommand: $saves/InstantCommand}]
)");
    Assets::Find("story", TypeOf<Story>())->As<Story>()->SetAsCurrent();
    game.Find("Screen")->Active(true);
    game.Frames(3);
    StoryPoints& points = TempGameData::CurrentStory()->Points();
    auto* ui = game.Get<DecoUI>("Screen");
    EXPECT_EQ(points.Prop(), 2);
    EXPECT_EQ(points.Creativity(), 4);
    EXPECT_FALSE(ui->CanFinish());

    // With the shop open and no props left, the phase can be finished, but the save has to wait
    // until the tool is put away.
    ui->SetCurrentActionToShop();
    points.Prop(0);
    game.Frames(3);
    EXPECT_TRUE(ui->CanFinish());
    EXPECT_EQ(game.Get<IntBehaviour>("Saves")->Value(), 0);
    ui->SetCurrentActionToNone();
    // Ten frames give a save that repeats itself time to show: the counter goes up with each one
    // and must still be at 1.
    game.Frames(10);
    EXPECT_EQ(game.Get<IntBehaviour>("Saves")->Value(), 1);
}
