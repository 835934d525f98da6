/*
 * Checks two state machines. In Fsm, states are objects registered under an id; a Man writes every
 * event and every call into a trace, so the tests can compare the exact order, also when a handler
 * changes state again. States may be components too, enabled only while current. In TypedFsm the
 * state is a type, a single object of it serves all owners, and each owner keeps only a pointer to
 * its current state.
 */
#include "framework/wiring/states/Fsm.h"
#include "framework/wiring/states/TypedFsm.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

enum class Mood
{
    // Also what the machine reports as the previous state before it has entered any.
    None,
    Tired,
    Hungry,
    Angry
};
DESCRIBE_ENUM(Mood, None, Tired, Hungry, Angry)

struct Man
{
    std::string trace;
    std::string Take() { return std::exchange(trace, {}); }
    void Note(std::string_view what, Mood a, std::optional<Mood> b = {})
    {
        // Entries are parted by commas, and events that concern a single mood leave b empty.
        trace += Strings::Format("{0}{1} {2}", trace.empty() ? "" : ", ", what, a);
        if (b)
            trace += Strings::Format(" {0}", *b);
    }

    // The machine is given this man as its owner, whom the states reach through Owner().
    Fsm<Man, Mood> moods{this};
};

class ManInMood : public SimpleFsmState<Man, Mood>
{
public:
    explicit ManInMood(Mood mood) : mood(mood) {}
    Mood StateId() const override { return mood; }
    void BeginState(Mood previous) override { Owner()->Note("begin", mood, previous); }
    void EndState(Mood next) override { Owner()->Note("end", mood, next); }

private:
    Mood mood;
};

class FsmTest : public testing::Test
{
protected:
    void SetUp() override
    {
        man.moods.AddStates(std::array<ManInMood*, 3>{&tired, &hungry, &angry});
        // One handler serves both events and tells them apart by the captured pointer. Capitals
        // mark the events of the machine, small letters the calls on a state.
        for (Event<Mood>* event : {&man.moods.StateBegin, &man.moods.StateEnd})
            tokens.push_back(event->Add([this, event](Mood mood) {
                man.Note(event == &man.moods.StateBegin ? "BEGIN" : "END", mood);
            }));
        tokens.push_back(man.moods.StateChange.Add(
            [this](Mood next, Mood previous) { man.Note("CHANGE", next, previous); }));
    }

    Man man;
    ManInMood tired{Mood::Tired}, hungry{Mood::Hungry}, angry{Mood::Angry};
    // Declared last and so destroyed first, before the states and the man that the handlers use.
    std::vector<EventToken> tokens;
};

}

TEST_F(FsmTest, TellsAllInOrder)
{
    man.moods.GotoState(Mood::Tired);
    // There is "END None" but no "end", because no state object stands for None.
    EXPECT_EQ(man.Take(), "END None, BEGIN Tired, CHANGE Tired None, begin Tired None");
    man.moods.GotoState(Mood::Tired);
    EXPECT_EQ(man.Take(), "");
    // Forcing leaves and enters the same state again, where GotoState above did nothing.
    man.moods.ForceGotoState(Mood::Tired);
    EXPECT_EQ(man.Take(), "END Tired, end Tired Tired, BEGIN Tired, CHANGE Tired Tired, begin Tired Tired");
    man.moods.GotoState(Mood::Hungry);
    EXPECT_EQ(
        man.Take(), "END Tired, end Tired Hungry, BEGIN Hungry, CHANGE Hungry Tired, begin Hungry Tired");

    man.moods.RemoveState(&hungry);
    // A removed state remains the current object, but its id no longer counts as being in it and
    // can't be gone to.
    EXPECT_EQ(man.moods.CurrentState(), &hungry);
    EXPECT_FALSE(man.moods.IsInState(Mood::Hungry));
    LogRecorder log;
    man.moods.GotoState(Mood::Hungry);
    EXPECT_TRUE(log.Contains("Fail to go to state[Hungry] because no state with this ID added."));
}

TEST_F(FsmTest, AHandlerMayGoFurther)
{
    man.moods.GotoState(Mood::Tired);
    // Runs in the middle of the change to Hungry, after the fixture's own handler has noted BEGIN.
    EventToken token = man.moods.StateBegin.Add([this](Mood mood) {
        if (mood == Mood::Hungry)
            man.moods.GotoState(Mood::Angry);
    });
    man.Take();
    man.moods.GotoState(Mood::Hungry);
    EXPECT_TRUE(man.moods.IsInState(Mood::Angry));
    // The inner change runs to its end first. The outer one then goes on with its own CHANGE, but
    // begins the state that is current by now, so Angry is begun a second time, with Tired as the
    // previous one.
    EXPECT_TRUE(man.Take().ends_with("begin Angry Hungry, CHANGE Hungry Tired, begin Angry Tired"));
}

TEST_F(FsmTest, ComesBackToWhatWasPushed)
{
    man.moods.PushState(Mood::Tired);
    man.moods.GotoState(Mood::Hungry);
    // Hungry was entered by GotoState and not pushed, so popping returns to Tired and leaves
    // nothing for a second pop.
    EXPECT_EQ(man.moods.PopState(), &tired);
    EXPECT_TRUE(man.moods.IsInState(Mood::Tired));
    LogRecorder log;
    EXPECT_EQ(man.moods.PopState(), nullptr);
    EXPECT_TRUE(log.Contains("No state to pop!"));
}

namespace {

class House : public Component
{
    DESCRIBE(House, Component, ())
};

using HouseState = SimpleFsmStateBehavior<House, int>;
class RoomLit : public HouseState
{
public:
    // The id comes from the scene, so one class can stand for several states of the same house.
    int room = 1;
    int StateId() const override { return room; }

    DESCRIBE(RoomLit, HouseState, (room))
};

struct Clock : ITypedFsmClient<Clock>
{
    TypedFsmState<Clock>* state = nullptr;
    int strokes = 0;
    TypedFsmState<Clock>* CurrentState() const override { return state; }
    void CurrentState(TypedFsmState<Clock>* value) override { state = value; }
};
struct Striking : TypedFsmState<Clock>
{
    void BeginStateOf(Clock& clock, TypedFsmState*) override { ++clock.strokes; }
    // Adds 10 when the state is followed by itself and 100 otherwise, so the sum tells which calls
    // were made.
    void EndStateOf(Clock& clock, TypedFsmState* next) override { clock.strokes += next == this ? 10 : 100; }
    void ExecuteStateLogicOf(Clock&) override {}
};

}

TEST(FsmStates, ComponentsAreEnabledWhileCurrent)
{
    TestGame game("- {name: house, components: [House, RoomLit, RoomLit: {room: 2}]}");
    auto* house = game.Get<House>("house");
    std::vector<RoomLit*> rooms = house->GetAll<RoomLit>();
    EXPECT_FALSE(rooms[0]->Enabled() || rooms[1]->Enabled());
    Fsm<House, int> lights(house);
    lights.AddStates(rooms);
    lights.GotoState(1);
    lights.GotoState(2);
    EXPECT_TRUE(!rooms[0]->Enabled() && rooms[1]->Enabled());
    // Destroying the current state must not leave the machine pointing at it: the id falls back to
    // 0, and other states can still be entered.
    DestroyNow(rooms[1]);
    EXPECT_EQ(lights.CurrentStateId(), 0);
    lights.GotoState(1);
    EXPECT_TRUE(rooms[0]->Enabled());
}

TEST(FsmStates, OneObjectServesAllOwners)
{
    Clock tower, mantel;
    TypedFsm<Clock>::GotoState<Striking>(tower);
    TypedFsm<Clock>::GotoState<Striking>(tower);
    TypedFsm<Clock>::GotoState<Striking>(mantel);
    // The tower begins (1), ends into the same state (10) and begins again (1), which makes 12.
    // The mantel's stroke is not among them, although both share the state object.
    EXPECT_EQ(tower.strokes, 12);
    EXPECT_EQ(tower.state, mantel.state);
}
