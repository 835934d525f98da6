/*
 * Runs several kinds of transition managers in frames of a tenth of a second, so that delays can
 * be counted in frames: groups that lead their children, helpers that react to a finished
 * transition, a sound and an animator. A test asks a manager to go in or out, lets frames pass and
 * then reads its State or what has become of the objects, the sound or the animation. Tenths sets
 * the frame length and runs the first frame before the test goes on. The last tests check that a
 * group arrives even if a child leaves again or the group contains itself.
 */
#include "engine/animation/Animator.h"
#include "framework/motion/transitions/AudioTransitions.h"
#include "framework/motion/transitions/MultiTransitionsManager.h"
#include "framework/wiring/switches/SwitchCondition.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

using State = TransitionManager::StateTypes;

/// Real frames of a tenth of a second, after a first one.
class Tenths : public TestGame
{
public:
    explicit Tenths(const std::string& objects) : TestGame(objects, StartUpOfTenths()) { Frames(); }

private:
    // Static, because its result goes to the base class, before the members of Tenths exist.
    static StartUp StartUpOfTenths()
    {
        StartUp startUp = StartUp::Headless();
        startUp.frameDelta = 0.1;
        return startUp;
    }
};

// On the way in the children wait 0, 0.2 and 0.4 seconds. On the way out the step is 0.1 and the
// order is turned round: c leaves at once, b after 0.1 and a after 0.2 seconds.
const char* const shelf = R"(
- name: shelf
  components: [ChildrenTransitionsManager: {childrenSource: Children, childDelayInStep: 0.2, childDelayOutStep: 0.1,
    inverseStepForOut: true}]
  children:
  - {name: a, components: [SimpleTransitionManager]}
  - {name: b, components: [SimpleTransitionManager]}
  - {name: c, components: [SimpleTransitionManager]}
)";

}

TEST(TransitionGroup, ComesOneAfterAnotherAndLeavesInReverse)
{
    Tenths game(shelf);
    auto* shelf = game.Get<ChildrenTransitionsManager>("shelf");
    // Joins the names of the active children in a fixed order, so one string shows the whole
    // shelf.
    const auto who = [&] {
        std::string shown;
        for (const char* name : {"a", "b", "c"})
            if (game.Find(name)->Active())
                shown += name;
        return shown;
    };
    shelf->TransitionIn();
    EXPECT_EQ(who(), "a");
    game.Frames(2);
    EXPECT_EQ(who(), "ab");
    // Two of three have arrived, but the group is on its way until the last one has.
    EXPECT_EQ(shelf->State(), State::TransitionIn);
    game.Frames(2);
    EXPECT_EQ(who(), "abc");
    EXPECT_EQ(shelf->State(), State::In);
    // c has no delay on the way out and is gone before the call returns.
    shelf->TransitionOut();
    EXPECT_EQ(who(), "ab");
    game.Frames(2);
    EXPECT_EQ(shelf->State(), State::Out);
}

TEST(TransitionGroup, ArrivesWithoutThoseThatItIgnores)
{
    Tenths game(shelf);
    auto* shelf = game.Get<ChildrenTransitionsManager>("shelf");
    auto* last = game.Get<TransitionManager>("c");
    shelf->TransitionIn();
    game.Frames(2);
    // After 0.2 seconds a and b are in and c is the only one still awaited. Once it is ignored,
    // the group arrives within this call, and c is left Out.
    shelf->IgnoreChildTransitionAndAutoTransit(last);
    EXPECT_EQ(shelf->State(), State::In);
    EXPECT_EQ(last->State(), State::Out);
    for (const char* name : {"a", "b"})
        shelf->IgnoreChildTransition(game.Get<TransitionManager>(name));
    shelf->TransitionOut();
    EXPECT_EQ(shelf->State(), State::Out) << "nobody is left to wait for";
    // All three are ignored here, so the group goes in alone. Taking c back then brings it to the
    // state that the group has.
    shelf->TransitionIn(true);
    shelf->UnIgnoreChildTransitionAndAutoTransit(last);
    EXPECT_EQ(last->State(), State::In);
}

TEST(TransitionUtilities, TellScenesAlsoOfWhatHasHiddenItself)
{
    Tenths game(R"(
- name: card
  components:
  - SimpleTransitionManager: {delayOut: 0.3}
  - TransitionManagerEventTrigger:
      ignoreInstantTransition: true
      transitionInCompleted: [{target: $lamp, call: Active, value: true}]
      transitionOutCompleted: [{target: $lamp, call: Active, value: false}]
  - TransitionOutWhenInCompleted: {delay: 0.5}
- name: lamp
  id: lamp
  components:
  - SwitchConditionTransitionState: {transition: $watched/SimpleTransitionManager, activeValues: [In]}
- name: watched
  id: watched
  components: [SimpleTransitionManager, DestroyWhenTransitionOutCompleted]
)");
    const SceneObject* lamp = game.Find("lamp");
    auto* card = game.Get<TransitionManager>("card");
    auto* condition = game.Get<SwitchCondition>("lamp");
    auto* watched = game.Get<TransitionManager>("watched");
    int changes = 0;
    const auto changed = condition->ConditionChanged.Add([&changes](SwitchCondition*) { ++changes; });
    // The card has hidden itself at once at the start; ignoreInstantTransition keeps that from
    // switching the lamp off.
    EXPECT_TRUE(lamp->Active());
    card->TransitionIn();
    // The card is in at once, waits 0.5 seconds before it leaves and then 0.3 more for delayOut.
    // That makes 8 frames, so after 7 the lamp must still be on.
    game.Frames(7);
    EXPECT_TRUE(lamp->Active());
    game.Frames(1);
    EXPECT_FALSE(lamp->Active());
    // The card was inactive until this call, and still its event switches the lamp on before the
    // call returns.
    card->TransitionIn();
    EXPECT_TRUE(lamp->Active());

    EXPECT_FALSE(condition->HasMetCondition());
    // Without a delay this manager is in when the call returns, so the condition can be read with
    // no frame in between.
    watched->TransitionIn();
    EXPECT_TRUE(condition->HasMetCondition());
    EXPECT_EQ(changes, 2);
    watched->TransitionOut();
    game.Frames();
    EXPECT_FALSE(game.Find("watched"));
}

TEST(AudioTransition, BeginsAndEndsTheSoundWithItsVolume)
{
    Tenths game(R"(
- name: radio
  components:
  - AudioSource: {loop: true, playOnEnable: false}
  - WidgetTransitionManager: {autoActivate: false, durationOut: 0.2}
  - AudioTransitionWidget: {inAudioSetting: {volume: 0.5}, autoControl: AutoPlayStop}
)");
    auto* source = game.Get<AudioSource>("radio");
    // 8000 samples at a rate of 8000 last one second, and the source loops, so the sound can't run
    // out before the transition stops it.
    source->Clip(AudioClip::Make("hum", std::vector<float>(8000, 0.1f), 1, 8000));
    auto* radio = game.Get<TransitionManager>("radio");
    EXPECT_FALSE(source->IsPlaying());
    radio->TransitionIn(true);
    EXPECT_EQ(source->Volume(), 0.5f);
    EXPECT_TRUE(source->IsPlaying());
    // The way out takes 0.2 seconds. The sound goes on through the first frame and stops with the
    // second, when the transition is complete.
    radio->TransitionOut();
    game.Frames();
    EXPECT_TRUE(source->IsPlaying());
    game.Frames();
    EXPECT_FALSE(source->IsPlaying());
}

TEST(AnimatorTransition, FollowsTheStatesOfItsAnimator)
{
    Tenths game(R"(
- name: chest
  active: false
  components: [Animator, AnimatorTransitionManager: {autoActivate: false}]
)");
    auto* chest = game.Get<TransitionManager>("chest");
    auto* animator = game.Get<Animator>("chest");
    // The chest is still inactive, so the animator has its controller before it first runs. The
    // bool IsIn leads from Out to In when true and back when false.
    animator->Controller(Create<AnimationController>("lid", [](AnimationController& lid) {
        lid.parameters = {{"IsIn", ParameterKind::Bool}};
        AnimationLayer& layer = lid.layers.emplace_back();
        layer.name = "Base";
        for (const char* state : {"Out", "In"})
            layer.states.emplace_back().name = state;
        for (bool isIn : {true, false}) {
            // The reference holds only until the vector grows again, so each transition is filled
            // in before the next one is added.
            AnimationTransition& turn = layer.transitions.emplace_back();
            turn.from = isIn ? "Out" : "In";
            turn.to = isIn ? "In" : "Out";
            turn.conditions = {{"IsIn", isIn ? ConditionTest::True : ConditionTest::False}};
        }
    }));
    chest->object->Active(true);
    game.Frames();
    EXPECT_EQ(chest->State(), State::Out);
    // Beginning out means standing at the end of the Out state, not playing it from its start.
    EXPECT_GE(animator->NormalizedTime(), 1);
    chest->TransitionIn();
    EXPECT_TRUE(animator->IsInState("Base.In"));
    // The manager arrives with the animation: not yet after 0.8 seconds, but by 1.2.
    game.Frames(8);
    EXPECT_EQ(chest->State(), State::TransitionIn);
    game.Frames(4);
    EXPECT_EQ(chest->State(), State::In);
    // Switching the object off and on must bring back the end of In, without another way in.
    chest->object->Active(false);
    chest->object->Active(true);
    EXPECT_TRUE(animator->IsInState("Base.In"));
    EXPECT_GE(animator->NormalizedTime(), 1);
    chest->TransitionOut();
    game.Frames(13);
    EXPECT_EQ(chest->State(), State::Out);
}

TEST(TransitionGroup, IsInAtOnceThoughAChildLeavesAgain)
{
    Tenths game(R"(
- name: group
  components: [MultiTransitionsManager: {childrenSource: Children, autoActivate: false}]
  children: [{components: [SimpleTransitionManager: {autoActivate: false}, TransitionOutWhenInCompleted]}]
)");
    // The child turns to leave once it is in. The group must neither wait for it nor follow it.
    game.Get<TransitionManager>("group")->TransitionIn(true);
    EXPECT_EQ(game.Get<TransitionManager>("group")->State(), State::In);
}

TEST(TransitionGroup, ThatHoldsItselfSaysSoAndArrives)
{
    // The cases are a group that lists itself twice, two groups that list each other, and a group
    // whose child lists it.
    for (const char* scene :
        {"- {name: group, id: a, components: [MultiTransitionsManager: {childTransitions: [$a, $a]}]}",
            "- {name: group, id: a, components: [ChildrenTransitionsManager: {childTransitions: [$b], "
            "childDelayInStep: 0.1}]}\n"
            "- {id: b, components: [MultiTransitionsManager: {childTransitions: [$a]}]}",
            "- {name: group, id: a, components: [MultiTransitionsManager: {childrenSource: Children}],\n"
            "  children: [{components: [MultiTransitionsManager: {childTransitions: [$a], outWhenAwake: "
            "false}]}]}"})
    {
        // Made before the game, so that it also hears what is logged while the scene loads.
        LogRecorder log;
        Tenths game(scene);
        game.Get<TransitionManager>("group")->TransitionIn();
        game.Frames(5);
        EXPECT_EQ(game.Get<TransitionManager>("group")->State(), State::In) << scene;
        EXPECT_TRUE(log.Contains("leads back to its own group")) << scene;
    }
}
