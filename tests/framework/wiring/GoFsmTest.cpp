/*
 * Plays small scenes with state machines and checks two things after each move: which child
 * objects are active, and what was written to one trace in which order. Recorder writes its own
 * Create, Enable and Disable hooks into that trace, and StateDiary adds whatever bound events in
 * the scene text tell it. Taking the trace empties it, so each comparison covers only what
 * happened since the previous one. The later scenes give states commands or transitions, whose end
 * decides when a state is left.
 */
#include "framework/wiring/TransitionManager.h"
#include "framework/wiring/states/EnumGoFsmController.h"
#include "tests/support/Recorder.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

// House gives Day to two states and None to no state, so a phase does not name a state uniquely.
enum class Phase
{
    None,
    Dawn,
    Day,
    Night
};
DESCRIBE_ENUM(Phase, None, Dawn, Day, Night)

class DayPhases : public EnumGoFsmController<Phase>
{
    DESCRIBE(DayPhases, EnumGoFsmController<Phase>, ())
};

/// What bound events write goes into the same trace as the hooks.
class StateDiary : public Component
{
public:
    // The blank goes only between entries, so that a whole trace can be compared as one string.
    void Note(const std::string& text) { Recorder::trace += (Recorder::trace.empty() ? "" : " ") + text; }

    DESCRIBE(StateDiary, Component, (), (Note))
};

// Keys and values of typeByStateDict belong together by position: noon and evening are both Day.
// Going to Day therefore has two candidates, while each state has just one phase.
const char* const house = R"(
- {name: diary, id: diary, components: [StateDiary]}
- name: day
  components:
  - GoFsmController
  - DayPhases: {typeByStateDict: {keys: [$dawn, $noon, $evening, $night], values: [Dawn, Day, Day, Night]}}
  children:
  - name: dawn
    id: dawn
    components:
    - GoFsmState
    - GoFsmStateEventTrigger:
        onBegin: [{target: $diary, call: Note, value: cock crows}]
        onEnd: [{target: $diary, call: Note, value: cock sleeps}]
  - {name: noon, id: noon, components: [GoFsmState, Recorder]}
  - {name: evening, id: evening, components: [GoFsmState]}
  - {name: night, id: night, components: [GoFsmState]}
)";

class GoFsm : public testing::Test
{
protected:
    // Recorder::trace is static and outlives a single test, so every test has to begin it anew.
    void SetUp() override { Recorder::Begin(); }
    static std::string Take() { return Recorder::Take(); }
    // Joins the names of the active objects in the order they were asked for, not in scene order.
    // Each name must exist in the scene, because the result of Find is used at once.
    static std::string Active(std::vector<const char*> names)
    {
        std::string active;
        for (const char* name : names)
            if (TestGame::Find(name)->ActiveInHierarchy())
                active += (active.empty() ? "" : " ") + std::string(name);
        return active;
    }
};

}

TEST_F(GoFsm, OnlyTheCurrentStateIsActive)
{
    TestGame game(house);
    auto* day = game.Get<GoFsmController>("day");
    auto* phases = game.Get<DayPhases>("day");
    auto now = [] { return Active({"dawn", "noon", "evening", "night"}); };
    EXPECT_EQ(now(), "dawn");
    EXPECT_EQ(Take(), "cock crows");
    // There is nothing before the first state. The machine neither wraps round to night nor leaves
    // and enters dawn again, which would show in the trace.
    day->GotoPreviousState();
    EXPECT_EQ(Take(), "");
    day->GotoNextState();
    // The noon object was inactive until now, so its Create comes with this first entry. Later
    // entries show only noon.Enable.
    EXPECT_EQ(Take(), "cock sleeps noon.Create noon.Enable");
    EXPECT_EQ(phases->CurrentStateType(), Phase::Day);
    // Offsets are clamped to the list: 1 + 9 = 10 ends at the last index, 3, which is night.
    day->GotoStateByIndexOffset(9);
    EXPECT_EQ(now(), "night");
    // Both noon and evening are Day; noon, the earlier key, is the one entered.
    phases->GotoState(Phase::Day);
    EXPECT_EQ(now(), "noon");
    // A state can also be asked directly, which reaches evening although its phase alone would
    // lead to noon.
    Send(game.Find("evening"), "Goto");
    EXPECT_EQ(now(), "evening");
    EXPECT_EQ(phases->CurrentStateType(), Phase::Day);

    Take();
    // Disabling the controller puts it back to its first state, and enabling it again finds dawn
    // already current. The pair leaves a single "cock crows" in the trace below.
    day->Enabled(false);
    EXPECT_EQ(now(), "dawn");
    day->Enabled(true);
    day->GotoStateAt(1);
    // Switching the whole object off and on resets the machine too: noon is disabled and dawn
    // begins again, instead of noon being resumed.
    day->object->Active(false);
    day->object->Active(true);
    EXPECT_EQ(now(), "dawn");
    EXPECT_EQ(Take(), "cock crows cock sleeps noon.Enable noon.Disable cock crows");

    LogRecorder log;
    // Unlike an offset, an absolute index is not clamped. It is refused with a log entry that
    // lists the states there are.
    day->GotoStateAt(7);
    EXPECT_TRUE(log.Contains("stateIndex (7) out of range! States List: dawn (GoFsmState), noon"));
}

TEST_F(GoFsm, AChildMayAskFirst)
{
    // The states wake before anybody has set the machine up; the question of one of them does.
    TestGame game(R"(
- {name: diary, id: diary, components: [StateDiary]}
- name: day
  components: [GoFsmController: {gotoDefaultStateOnEnable: false, defaultState: $night}]
  children:
  - {name: dawn, components: [GoFsmCommandState, InstantCommand: {started: [{target: $diary, call: Note, value: yawn}]}]}
  - name: night
    id: night
    components: [GoFsmCommandState, InstantCommand: {started: [{target: $diary, call: Note, value: snore}]}]
)");
    game.Frames(2);
    // Night is entered through defaultState even though gotoDefaultStateOnEnable is false. The
    // missing "yawn" shows that dawn, though first in the list, never got to run its command.
    EXPECT_EQ(Active({"dawn", "night"}), "night");
    EXPECT_EQ(Take(), "snore");
}

TEST_F(GoFsm, AStateMayDoItsWorkAndGiveWay)
{
    // Each state names its successor, and its command decides when to go there: sleep waits 0.1
    // seconds, wash is over after both children, and eat hangs on and so never moves on by itself.
    TestGame game(R"(
- {name: diary, id: diary, components: [StateDiary]}
- name: morning
  components: [GoFsmController]
  children:
  - name: sleep
    components:
    - GoFsmCommandState: {autoNextState: $wash}
    - WaitTimeCommand: {time: 0.1}
  - name: wash
    id: wash
    components:
    - GoFsmCommandState: {autoNextState: $eat}
    - SequenceCommand
    children:
    - {name: face, components: [InstantCommand: {started: [{target: $diary, call: Note, value: face}]}]}
    - {name: hands, components: [InstantCommand: {started: [{target: $diary, call: Note, value: hands}]}]}
  - name: eat
    id: eat
    components: [GoFsmCommandState: {autoNextState: $wash}, HangOnCommand]
)");
    auto now = [] { return Active({"sleep", "wash", "eat"}); };
    // Three frames are too few for the wait of 0.1 seconds; the eight that follow are enough for
    // the rest of it and for both steps of wash.
    game.Frames(3);
    EXPECT_EQ(now(), "sleep");
    game.Frames(8);
    EXPECT_EQ(now(), "eat");
    EXPECT_EQ(Take(), "face hands");
    // Leaving eat stops its command. If that counted as finished work, autoNextState would take
    // the machine on to wash.
    game.Get<GoFsmController>("morning")->GotoStateAt(0);
    game.Frames(3);
    EXPECT_EQ(now(), "sleep") << "work that was cut short leads nowhere";
}

TEST_F(GoFsm, WorkMayLeaveItsStateWhileItBegins)
{
    TestGame game(R"(
- {name: diary, id: diary, components: [StateDiary]}
- name: door
  components: [GoFsmController]
  children:
  - {name: shut, id: shut, components: [GoFsmState]}
  - name: ring
    id: ring
    components:
    - GoFsmCommandState
    - HangOnCommand
    - RoutineCommandBehaviorEventTrigger:
        started: [{target: $diary, call: Note, value: ding}, {target: $shut, call: Goto}]
)");
    // Entering ring starts its command, whose started event sends the machine back to shut before
    // the first Goto has returned. Going round three times shows that the interrupted command can
    // start again: each round gives exactly one "ding".
    for (int i = 0; i < 3; ++i) {
        game.Frames();
        Send(game.Find("ring"), "Goto");
        EXPECT_EQ(Active({"shut", "ring"}), "shut");
        EXPECT_EQ(Take(), "ding");
    }
}

namespace {

/// Goes away slowly: when the test says so.
class Mist : public TransitionManager
{
public:
    // Completes the way out that DoTransitionOut has left open.
    void Vanish() { TransitionOutComplete(false); }

private:
    void DoTransitionIn(bool instant, StateTypes) override { TransitionInComplete(instant); }
    // Only an instant request completes here. Any other stays pending, and the state with it,
    // until Vanish is called.
    void DoTransitionOut(bool instant, StateTypes) override
    {
        if (instant)
            TransitionOutComplete(true);
    }

    DESCRIBE(Mist, TransitionManager, ())
};

}

TEST_F(GoFsm, AStateMayLeaveSlowly)
{
    TestGame game(R"(
- name: weather
  components: [GoFsmController]
  children:
  - {name: mist, components: [Mist, GoFsmTransitionState]}
  - {name: rain, components: [Mist, GoFsmTransitionState]}
)");
    EXPECT_EQ(Active({"mist", "rain"}), "mist");
    game.Get<GoFsmController>("weather")->GotoNextState();
    // Rain comes in without waiting for mist, and mist stays active until its way out is complete,
    // so for a while both are active.
    EXPECT_EQ(Active({"mist", "rain"}), "mist rain");
    game.Get<Mist>("mist")->Vanish();
    EXPECT_EQ(Active({"mist", "rain"}), "rain");
}
