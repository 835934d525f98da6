// Content may wire things in a ring. That must cost a line in the log, never the game.
#include "tests/support/Wired.h"

using namespace framework;

// Each scene sets its ring going by itself, by waking, starting or entering a first state, so the
// test only has to let frames pass.
TEST(ThingsWiredInARing, AreStoppedAndNamed)
{
    // In every scene the last event leads back to the first: two commands that execute each other
    // when they end, a value whose change negates it again, a panel that goes out once it is in
    // and in once it is out, a message sent again by its own receiver, two states that each go to
    // the other, and a spawner whose template is the very object it sits on, so that each copy
    // would bring the next.
    const char* const rings[] = {
        R"(
- name: first
  id: first
  components: [InstantCommand, RoutineCommandBehaviorEventTrigger: {target: $first/InstantCommand, ended: [{target: $second/InstantCommand, call: Execute}]}]
- name: second
  id: second
  components: [InstantCommand: {executeOnAwake: true}, RoutineCommandBehaviorEventTrigger: {target: $second/InstantCommand, ended: [{target: $first/InstantCommand, call: Execute}]}]
)",
        R"(
- name: contrary
  id: contrary
  components:
  - BoolBehaviour
  - BoolBehaviourEventTrigger: {numberBehaviour: $contrary/BoolBehaviour, onChange: [{target: $contrary/BoolBehaviour, call: Negate}]}
  - BehaviourEventTrigger: {onStart: [{target: $contrary/BoolBehaviour, call: Negate}]}
)",
        R"(
- name: panel
  id: panel
  components:
  - SimpleTransitionManager
  - TransitionManagerEventTrigger: {transitionInCompleted: [{target: $panel/SimpleTransitionManager, call: TransitionOut}], transitionOutCompleted: [{target: $panel/SimpleTransitionManager, call: TransitionIn}]}
- {name: knock, components: [BehaviourEventTrigger: {onStart: [{target: $panel/SimpleTransitionManager, call: TransitionIn}]}]}
)",
        R"(
- name: echo
  id: echo
  components:
  - MessengerMessageBroadcaster
  - MessengerMessageEventTrigger: {message: echo, onReceive: [{target: $echo/MessengerMessageBroadcaster, call: Broadcast, value: echo}]}
  - BehaviourEventTrigger: {onStart: [{target: $echo/MessengerMessageBroadcaster, call: Broadcast, value: echo}]}
)",
        R"(
- name: machine
  id: machine
  components: [GoFsmController: {states: [$here/GoFsmState, $there/GoFsmState]}]
  children:
  - {name: here, id: here, components: [GoFsmState, GoFsmStateEventTrigger: {onBegin: [{target: $there/GoFsmState, call: Goto}]}]}
  - {name: there, id: there, components: [GoFsmState, GoFsmStateEventTrigger: {onBegin: [{target: $here/GoFsmState, call: Goto}]}]}
)",
        R"(
- name: hall of mirrors
  id: hall
  components: [TemplateSpawner: {template: $hall, spawnOnAwake: true}]
)"};
    for (const char* const ring : rings) {
        // Made before the game, because a ring may already turn while the scene is being built.
        // Being declared first, it also outlives the game.
        const LogRecorder log(LogRecorder::Loud);
        TestGame game(ring);
        // Gives rings that begin only with onStart, or go on from frame to frame, the time to be
        // noticed.
        game.Frames(3);
        // The words are common to the reports of all kinds of rings. The scene text is printed on
        // failure to tell which ring it was.
        EXPECT_TRUE(log.Contains("sets itself off")) << ring;
    }
}
