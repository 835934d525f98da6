/*
 * Checks numbers that are worked out from something else: read from an actor, combined or
 * calculated from other numbers, looked up on a curve, copied, or measured over time. Scenes wire
 * them together by id, the tests write to the sources, and then both the values read and the
 * changes told are compared. Changes are told as differences from the last value told, so the
 * expected texts depend on the order of the writes before them. Numbers that lead back to
 * themselves must still load and answer.
 */
#include "framework/values/CopyNumberBehaviour.h"
#include "framework/values/NumberSync.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/commands/CommandBehavior.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

// The actor behind RoomNumberSync. Its warmth is a plain field that raises nothing when written,
// so the sync has to find out about changes by itself.
struct Room : Asset
{
    float warmth = 5;
    DESCRIBE(Room, Asset, (warmth))
};

class RoomNumberSync : public AgentNumberSyncBase<Room>
{
public:
    float MaxValueAsFloat() const override { return 100; }
    float MinValueAsFloat() const override { return 0; }

protected:
    // Without an actor the value is 0, which is also what remains once the room has been
    // destroyed.
    float SyncValue() const override { return Actor() ? Actor()->warmth : 0; }
    void OnValueSet(float value) override { Actor()->warmth = value; }

    DESCRIBE(RoomNumberSync, AgentNumberSyncBase<Room>, ())
};

/// Writes down the changes of the numbers it follows.
struct Changes
{
    std::string Take() { return std::exchange(text, {}); }
    void Follow(NumberBehaviour& number)
    {
        // The handler keeps a pointer to this object, so a Changes must not be copied or moved
        // once it follows a number.
        tokens.push_back(number.ValueAsFloatChanged.Add(
            [this](NumberBehaviour*, float amount) { text += ToText(amount) + " "; }));
    }
    std::string text;
    std::vector<EventToken> tokens;
};

// Asks for the base type, so one helper reads stored and derived numbers alike.
float ValueOf(const char* name) { return TestGame::Get<NumberBehaviour>(name)->ValueAsFloat(); }

}

TEST(NumberSync, TellsOfEachChangeOnce)
{
    TestGame game("- {name: room, active: false, components: [RoomNumberSync]}");
    Room* room = Create<Room>("room");
    RoomNumberSync& sync = *game.Get<RoomNumberSync>("room");
    sync.Actor(room);
    Changes changes;
    changes.Follow(sync);
    // The object starts inactive so that the actor and the handler are in place before the first
    // sync. Activating it then tells the step from 0 to 5 as one change.
    sync.object->Active(true);
    EXPECT_EQ(changes.Take(), "5 ");
    // Nobody tells the sync about this write. It notices as frames pass, and the second frame must
    // not tell the difference of 7 - 5 = 2 again.
    room->warmth = 7;
    game.Frames(2);
    EXPECT_EQ(changes.Take(), "2 ");
    room->warmth = 8;
    EXPECT_EQ(sync.ValueAsFloat(), 8);
    EXPECT_EQ(changes.Take(), "1 ") << "reading it notices too";
    // Writing the number goes through OnValueSet to the room, and the change of 3 - 8 = -5 is told
    // once, not a second time by the next sync.
    static_cast<NumberBehaviour&>(sync).ValueAsFloat(3);
    EXPECT_EQ(room->warmth, 3);
    EXPECT_EQ(changes.Take(), "-5 ");
    // While disabled the sync neither follows the room nor rereads it when asked, so it stays at 3
    // although the warmth is 9.
    sync.Enabled(false);
    room->warmth = 9;
    game.Frames();
    EXPECT_EQ(sync.ValueAsFloat(), 3);
    // Enabling catches up with 9 - 3 = 6. The second time nothing has changed, yet enabling still
    // tells a change, of 0.
    sync.Enabled(true);
    sync.Enabled(false);
    sync.Enabled(true);
    EXPECT_EQ(changes.Take(), "6 0 ");
    // This handler reads the number while a change is being told, and reading looks for changes
    // too. As NaN differs from itself, a plain comparison would find a new change at each read and
    // the handler would call itself without end.
    const EventToken reader =
        sync.ValueAsFloatChanged.Add([&](NumberBehaviour*, float) { sync.ValueAsFloat(); });
    room->warmth = NAN;
    game.Frames(2);
    EXPECT_EQ(changes.Take(), "NaN ") << "it doesn't equal itself";
    DestroyNow(room);
    EXPECT_EQ(sync.ValueAsFloat(), 0);
}

TEST(DerivedNumbers, FollowTheirSources)
{
    TestGame game(R"(
- name: all
  components: [CompositeNumberBehaviours]
  children:
  - {name: a, id: a, components: [FloatBehaviour: {maxValue: 100, currentValue: 1}]}
  - {name: b, id: b, components: [IntBehaviour: {maxValue: 100, currentValue: 2}]}
- name: most
  components: [CompositeNumberBehaviours: {numberBehaviours: [$a, $b], compositeMethod: Max}]
- name: sum
  components:
  - NumberBehaviourCalc:
      number: {number: 10}
      expressions: [{operation: Substract, number: {numberBehaviour: $a}}, {operation: Multiply, number: {number: 3}}]
- name: points
  components:
  - NumberBehaviourKeyPointsEvaluator:
      source: $a
      keyPoints: [{x: 0, y: 0}, {x: 1, y: 10}, {x: 1, y: 20}, {x: 2, y: 30}]
- name: curve
  id: curve
  components: [NumberBehaviourCurveEvaluator: {source: $a}]
- name: steeper
  components:
  - InstantCommand: {started: [{target: $curve/NumberBehaviourCurveEvaluator, call: Curve, value: [[0, 0], [1, 7]]}]}
- name: range
  components: [NumberBehaviourNumberSync: {numberBehaviour: $b, numberType: MaxMinRange}]
- name: copy
  components: [FloatBehaviour, CopyNumberBehaviour: {source: $b}]
- name: handed
  id: handed
  components:
  - FloatBehaviour: {minValue: -100, maxValue: 100}
  - NumberBehaviourEvaluator:
      {source: $a, multiplier: -2, offset: 1, onEvaluate: [{target: $handed/FloatBehaviour, call: Value, pass: true}]}
)");
    // With a = 1 and b = 2 the first composite adds up to 3 and the second takes the larger, 2.
    // The calculation runs from left to right without precedence, (10 - 1) × 3 = 27, and the
    // evaluator hands on 1 × -2 + 1 = -1.
    EXPECT_EQ(ValueOf("all"), 3) << "it took what is below it";
    EXPECT_EQ(ValueOf("most"), 2);
    EXPECT_EQ(ValueOf("sum"), 27);
    EXPECT_EQ(game.Get<NumberBehaviour>("sum")->ToString(), "(10 - a) × 3");
    EXPECT_EQ(ValueOf("points"), 10) << "the first pair counts";
    EXPECT_EQ(ValueOf("curve"), 1);
    EXPECT_EQ(ValueOf("handed"), -1);

    Changes all, sum, points;
    all.Follow(*game.Get<NumberBehaviour>("all"));
    sum.Follow(*game.Get<NumberBehaviour>("sum"));
    points.Follow(*game.Get<NumberBehaviour>("points"));
    // The sum becomes (10 - 1.5) × 3 = 25.5, which is 1.5 less. The key points have two pairs at x
    // = 1: at 1 itself the first gives 10, but beyond it the second is the start, so 1.5 lies
    // halfway between 20 and 30, and 25 is 15 more than before.
    game.Get<FloatBehaviour>("a")->Value(1.5f);
    EXPECT_EQ(ValueOf("all"), 3.5f);
    EXPECT_EQ(all.Take(), "0.5 ");
    EXPECT_EQ(sum.Take(), "-1.5 ");
    EXPECT_EQ(points.Take(), "15 ");
    EXPECT_EQ(ValueOf("handed"), -2);
    // The command swaps the curve while the game runs. a is 1.5 by now, past the last key at x =
    // 1, so the curve holds its end value of 7.
    game.Get<CommandBehavior>("steeper")->Execute();
    EXPECT_EQ(ValueOf("curve"), 7);

    game.Frames();
    // This is the distance between the bounds of b, 100 - 0, and has nothing to do with its value
    // of 2.
    EXPECT_EQ(ValueOf("range"), 100);
    // A FloatBehaviour left at its defaults ends at 1, so the copy has to widen that range as well
    // to hold 2 here and 60 below.
    EXPECT_EQ(ValueOf("copy"), 2);
    game.Get<IntBehaviour>("b")->SetValue(60);
    game.Frames();
    EXPECT_EQ(ValueOf("copy"), 60);
    EXPECT_EQ(ValueOf("most"), 60);
}

TEST(DerivedNumbers, ChangeSpeedIsMeasured)
{
    TestGame game(R"(
- {name: way, id: way, components: [FloatBehaviour: {maxValue: 1000}]}
- {name: speed, components: [NumberBehaviourChangeSpeed: {numberBehaviour: $way}]}
)");
    for (int i = 0; i < 30; ++i) {
        // Adding 3 times the frame time makes the number grow by 3 per second, whatever the length
        // of a frame.
        game.Get<FloatBehaviour>("way")->Add(3 * Time::Delta());
        game.Frames();
    }
    FloatBehaviour& speed = *game.Get<FloatBehaviour>("speed");
    EXPECT_NEAR(speed.Value(), 3, 0.01f);
    // Once the source stands still the speed comes down to exactly 0, while its maximum keeps the
    // greatest speed measured.
    game.Frames(15);
    EXPECT_EQ(speed.Value(), 0);
    EXPECT_NEAR(speed.MaxValue(), 3, 0.01f);
}

TEST(DerivedNumbers, ThatDependOnThemselvesSaySoOnce)
{
    // Each entry becomes the number a, and b adds up a, so reading either leads back to where it
    // began. The first entry names both numbers twice: following that circle unguarded would not
    // just go on forever but also branch at each step.
    for (const std::string number : {"CompositeNumberBehaviours: {numberBehaviours: [$a, $b, $a, $b]}",
             "NumberBehaviourCalc: {number: {numberBehaviour: $a}, expressions: [{number: {numberBehaviour: "
             "$b}}]}",
             "NumberBehaviourCurveEvaluator: {source: $a, curve: [[0, 1], [1, 0]]}",
             "NumberBehaviourKeyPointsEvaluator: {source: $b, keyPoints: [[one, 0, 1], [none, 1, 0]]}",
             "NumberBehaviourNumberSync: {numberBehaviour: $a, numberType: Progress}"})
    {
        LogRecorder log;
        TestGame game("- {name: a, id: a, components: [" + number +
            "]}\n"
            "- {id: b, components: [CompositeNumberBehaviours: {numberBehaviours: [$a]}]}");
        // The circle must not keep the scene from starting.
        ASSERT_TRUE(game.hasBegun) << number;
        game.Frames(3);
        game.Get<NumberBehaviour>("a")->Progress();
        EXPECT_TRUE(log.Contains("depends on itself")) << number;
        // Two numbers form the circle. Three frames and one more read must not add a complaint
        // each time.
        EXPECT_LE(log.Count(LogKind::Error), 2) << number;
    }
}

TEST(CopyNumberBehaviour, IsGivenOtherEndsByAScene)
{
    TestGame game(R"(
- {name: from, components: [FloatBehaviour: {maxValue: 9, currentValue: 7}]}
- {name: to, components: [FloatBehaviour]}
- {name: copier, components: [CopyNumberBehaviour]}
)");
    // The copier has no number beside it and no ends in its scene, so both come from these calls
    // by name. The target again takes a value, 7, beyond its default range.
    Send(game.Find("copier"), "Source", Ref(game.Get<NumberBehaviour>("from")));
    Send(game.Find("copier"), "Target", Ref(game.Get<NumberBehaviour>("to")));
    game.Frames();
    EXPECT_EQ(ValueOf("to"), 7);
}
