/*
 * Plays commands that work over several frames and checks what they have done by a given frame: a
 * number that runs, an object that moves, time that stands still, a card that is shown and a scene
 * that is loaded. Where Play is used, the scene writes into a diary what happened and in which
 * frame. The other tests execute the command themselves and step the frames. The scene loads share
 * a fixture with a command that is ready to go.
 */
#include "engine/audio/Audio.h"
#include "framework/motion/tweens/TweenFloatCommand.h"
#include "framework/scene/GlobalScreenTransition.h"
#include "framework/scene/LoadSceneCommand.h"
#include "tests/framework/wiring/Diary.h"

using namespace framework;

TEST(WorldCommands, ANumberGoesFromOneValueToAnother)
{
    const std::string scene = R"(
- name: play
  components:
  - TweenFloatCommand:
      tweener: {to: {0}, time: 0.05}
      delayStart: 0.05
      valueUpdate: [{target: $diary, call: Number, pass: true}]
  - RoutineCommandBehaviorEventTrigger: {ended: [{target: $diary, call: Note, value: done}]}
)";
    // Replaces the three characters of {0} in a fresh copy, so the scene itself can be used again
    // with another value.
    auto to = [&](const char* value) { return std::string(scene).replace(scene.find("{0}"), 3, value); };
    // Nothing is written during the delay. Then the number climbs in three even steps, and the end
    // is told in the same frame as the last of them.
    EXPECT_EQ(Play(to("3"), 10), "4 1, 5 2, 6 3, 6 done");
    // From 0 to 0 there is nothing to run: the delay and the numbers are left out, but the end is
    // still told.
    EXPECT_EQ(Play(to("0"), 10), "0 done");

    TestGame game("- {name: tween, components: [TweenFloatCommand: {tweener: [0, 10], "
                  "setTimeByNumberAbsOffset: true}]}");
    auto* tween = game.Get<TweenFloatCommand>("tween");
    tween->Execute();
    // The time comes from the distance between the two numbers: 10 apart makes 5.
    EXPECT_EQ(tween->TotalTime(), 5);
}

TEST(WorldCommands, SomethingMovesOntoAWaypointThatMoves)
{
    TestGame game(R"(
- name: cart
  children: [{name: cup, id: cup, position: [0, 0, 0]}]
- {name: table, id: table, position: [2, 1, 0], rotation: [0, 90, 0]}
- name: move
  components: [MoveToCommand: {target: $cup, destWaypoint: $table, transformSpace: Local, tweener: {time: 0.1}}]
)");
    game.Frames();
    game.Get<RoutineCommandBehavior>("move")->Execute();
    game.Frames(3);
    // Half of the way from 0 to the table at 2.
    EXPECT_NEAR(game.Find("cup")->transform->Position().x, 1, 1e-4);
    game.Find("table")->transform->Position({4, 1, 0});
    // Both the goal and the parent of the cup move on the way. The cup moves in local space, so
    // its goal has to be worked out against the cart's new place, or it would end 7 too far along
    // z.
    game.Find("cart")->transform->Position({0, 0, 7});
    game.Frames(3);
    EXPECT_NEAR((game.Find("cup")->transform->Position() - Vec3{4, 1, 0}).Length(), 0, 1e-4);
    EXPECT_NEAR(game.Find("cup")->transform->Eulers().y, 90, 1e-3);
}

TEST(WorldCommands, TimeStandsStillWhileACommandLasts)
{
    TestGame game("- {name: hold, components: [ScaleTimeCommand: {duration: 0.1}]}");
    game.Frames();
    auto* hold = game.Get<RoutineCommandBehavior>("hold");
    hold->Execute();
    game.Frames(5);
    EXPECT_EQ(Time::Scale(), 0);
    // The duration has to run on although the scale is 0; measured in scaled time the command
    // would never end.
    game.Frames(3);
    EXPECT_EQ(Time::Scale(), 1);
    EXPECT_FALSE(hold->IsExecuting());
    hold->Execute();
    game.Frames(2);
    EXPECT_EQ(Time::Scale(), 0);
    // Stopping halfway must give the time back as well, not only running to the end.
    hold->Stop();
    game.Frames();
    EXPECT_EQ(Time::Scale(), 1);
}

TEST(WorldCommands, ACardIsShownForAWhile)
{
    const std::string scene = R"(
- name: card
  id: card
  components:
  - SimpleTransitionManager
- name: play
  components:
  - TransitionCommand: {transition: $card, transitionType: {0}, inAndOutWaitTime: 0.1}
  - RoutineCommandBehaviorEventTrigger: {ended: [{target: $diary, call: Note, value: done}]}
)";
    auto play = [&](const char* type) {
        bool isShown = false;
        std::string diary =
            Play(std::string(scene).replace(scene.find("{0}"), 3, type), 8, [&](TestGame& game) {
                // A frame passes before the card is looked at.
                game.Frames();
                isShown = game.Find("card")->Active();
            });
        return diary + (isShown ? " shown" : " hidden");
    };
    // InAndOut is done when its waiting time is over, with the card still active. The other two
    // types don't wait and end in the frame in which they begin.
    EXPECT_EQ(play("InAndOut"), "6 done shown");
    EXPECT_EQ(play("In"), "0 done shown");
    EXPECT_EQ(play("OutInstantly"), "0 done hidden");
}

namespace {

// Offers a command that has been through its first frames and has a scene to load. The game is
// declared first, so it is built before the Ref and outlives it. The Ref turns empty when the
// command goes with its scene.
class LoadScene : public testing::Test
{
protected:
    LoadScene()
        : game(R"(
- name: load
  components:
  - LoadSceneCommand: {sceneTransition: {enabled: true, overrideDurationIn: true, durationIn: 0.1}}
)")
    {
        game.Frames();
        load = game.Get<LoadSceneCommand>("load");
        load->SceneName(TestGame::Write("next", "- {name: next}"));
    }

    TestGame game;
    Ref<LoadSceneCommand> load;
};

}

TEST_F(LoadScene, HappensBehindACoveredScreen)
{
    load->Execute();
    game.Frames(4);
    GlobalScreenTransition& screen = GlobalScreenTransition::Instance();
    // The screen is still being covered here, with the sound already below half, and the new scene
    // must not be there yet.
    EXPECT_EQ(screen.State(), TransitionManager::StateTypes::TransitionIn);
    EXPECT_LT(Audio::ListenerVolume(), 0.5f);
    EXPECT_FALSE(game.Find("next"));
    game.Frames(5);
    EXPECT_TRUE(game.Find("next"));
    // The load took away the old scene and the command with it, yet the screen has to be uncovered
    // without its help.
    EXPECT_FALSE(load);
    EXPECT_EQ(screen.State(), TransitionManager::StateTypes::TransitionOut);
    EXPECT_EQ(Audio::ListenerVolume(), 1);
    game.Frames(60);
    EXPECT_TRUE(screen.IsStateOut());
    // The 0.1 of the command held for that one load only; afterwards the screen has its own
    // duration again.
    EXPECT_EQ(screen.DurationIn(), 0.5f);
    EXPECT_FALSE(game.Find("SceneTransitionFinisher"));
}

TEST_F(LoadScene, StoppedBeforeItsTimeUncoversTheScreen)
{
    load->Execute();
    game.Frames(4);
    // Switching off the object in the middle of the covering ends the command before the scene is
    // loaded. Screen and sound must come back on their own.
    load->object->Active(false);
    game.Frames(60);
    EXPECT_TRUE(GlobalScreenTransition::Instance().IsStateOut());
    EXPECT_EQ(Audio::ListenerVolume(), 1);
    EXPECT_FALSE(game.Find("next"));
}

TEST_F(LoadScene, MayBeReadyBeforeItIsWanted)
{
    load->loadSceneMethod = LoadSceneCommand::LoadSceneMethod::AsyncOnExecute;
    load->sceneTransition.enabled = false;
    load->Execute();
    game.Frames(5);
    // With this method the command ends without showing the scene. It appears only after
    // ActivateAsyncLoadedScene.
    EXPECT_FALSE(load->IsExecuting());
    EXPECT_FALSE(game.Find("next"));
    load->ActivateAsyncLoadedScene();
    game.Frames(2);
    EXPECT_TRUE(game.Find("next"));
}
