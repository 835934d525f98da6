/*
 * Drives a two-state door through its animator and checks what a trigger reports of the
 * transitions. Messages sent to the door set its parameter, the controller starts or ends a
 * transition, and the trigger's events write to the log, where the order can be read. The same run
 * checks the behaviour that draws a random number on entering a state.
 */
#include "engine/animation/Animator.h"
#include "engine/core/Send.h"
#include "tests/support/TestGame.h"

using namespace engine;

namespace {

/// Opens by a transition of half a second, unless it is told to close meanwhile.
AnimationController* Door()
{
    return Create<AnimationController>("door", [](AnimationController& controller) {
        // IdleType starts at -1, outside the range drawn later, so a value from 0 to 2 proves that
        // the behaviour ran.
        controller.parameters = {{"Open", ParameterKind::Bool, 0}, {"IdleType", ParameterKind::Int, -1}};
        AnimationLayer layer;
        layer.states.resize(2);
        layer.states[0].name = "Closed";
        layer.states[1].name = "Opened";
        const auto behaviour = [](const char* type) {
            // The type is found by its name at run time. The cast is unchecked, so the name must
            // belong to a StateBehaviour.
            return std::static_pointer_cast<StateBehaviour>(Types::Find(type)->createShared());
        };
        layer.states[1].behaviours = {behaviour("SmbRandomIntOnStateEnter")};
        layer.transitions = {{"Closed", "Opened", "Transition", 0.5f, -1, {{"Open", ConditionTest::True, 0}}},
            {"Opened", "Closed", "", 0, -1, {{"Open", ConditionTest::False, 0}}}};
        // The layer is copied here, so it must be complete by now.
        controller.layers = {layer};
    });
}

}

TEST(AnimatorTransitionEventTrigger, TellsOfWholeAndOfBrokenTransitions)
{
    TestGame game(R"(
- name: Door
  id: door
  components: [Animator, SetAnimatorProperty: {propertyName: Open}]
- name: Trigger
  components: [AnimatorTransitionEventTrigger: {animator: $door/Animator,
    onStart: [{target: $log, call: Log, value: start}], onStop: [{target: $log, call: Log, value: stop}],
    onFinish: [{target: $log, call: Log, value: finish}]}]
- {name: Log, id: log, components: [DebugFunctions]}
)");
    auto* animator = game.Get<Animator>("Door");
    animator->Controller(Door());
    LogRecorder log;
    // The message carries a number, and any but zero counts as true: 0.5 opens the door.
    Send(game.Find("Door"), "SetBool", 0.5f);
    game.Frames(40);
    ASSERT_EQ(log.Lines().size(), 3u);
    // Stop is told for a whole transition too, and before finish.
    EXPECT_EQ(log.Lines()[1].message, "stop");
    EXPECT_EQ(log.Lines()[2].message, "finish");
    EXPECT_GE(animator->Int("IdleType"), 0);
    EXPECT_LT(animator->Int("IdleType"), 3);

    Send(game.Find("Door"), "SetBool", 0.0f);
    // Closing takes no time. The log is cleared afterwards so that only the second opening is
    // counted.
    game.Frames(2);
    log.Clear();
    Send(game.Find("Door"), "SetBool", 1.0f);
    game.Frames(15);
    // Jumping to a state breaks the transition off before its half second is over, which gives
    // stop without finish.
    animator->Play("Closed");
    game.Frames(1);
    // Open is still set, so the door may start opening again at once; hence at least two lines,
    // not exactly two.
    ASSERT_GE(log.Lines().size(), 2u);
    EXPECT_EQ(log.Lines()[0].message, "start");
    EXPECT_EQ(log.Lines()[1].message, "stop");
    EXPECT_FALSE(log.Contains("finish"));
}
