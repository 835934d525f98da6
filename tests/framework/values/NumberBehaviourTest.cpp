/*
 * Checks the stored numbers themselves: how int, float, bool and smooth values keep to their
 * bounds, tell of changes, wrap round, glide, and answer to calls by name. Most tests load the
 * same object, which carries one number of each kind, and pick the kind by its type. A write tells
 * the float event first and the typed event after it, and the traces compared here rely on that
 * order.
 */
#include "framework/values/SmoothNumberBehaviour.h"
#include "framework/values/StoredNumbers.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

// All four sit on one object, so a call sent by name can reach them together. The int has a range
// of 0 to 10, while the others keep their defaults, which end at 1.
const char* const numbers = R"(
- name: numbers
  components:
  - IntBehaviour: {maxValue: 10, currentValue: 10}
  - FloatBehaviour
  - BoolBehaviour
  - SmoothNumberBehaviour
)";

/// Writes down the changes of a number.
struct Changes
{
    explicit Changes(NumberBehaviour& number)
        : token(number.ValueAsFloatChanged.Add(
              [this](NumberBehaviour*, float amount) { text += ToText(amount) + " "; }))
    {}
    std::string Take() { return std::exchange(text, {}); }

    // Declared before the token, so it exists before the handler can write to it and is destroyed
    // after the token.
    std::string text;
    EventToken token;
};

}

TEST(NumberBehaviour, IntCutsValuesAndRoundsBounds)
{
    TestGame game(numbers);
    IntBehaviour& number = *game.Get<IntBehaviour>("numbers");
    Changes changes(number);
    // Writes into the same text as the float handler, which makes the order of the two events
    // visible.
    auto token = number.ValueChanged.Add(
        [&](IntBehaviour*, int amount) { changes.text += "int " + ToText(amount) + " "; });

    // 12.9 is cut to the maximum of 10. The number holds that already, so nothing is told.
    number.ValueAsFloat(12.9f);
    EXPECT_EQ(changes.Take(), "");
    // The fraction is dropped, not rounded: 3.9 becomes 3, and 3 - 10 = -7.
    number.ValueAsFloat(3.9f);
    EXPECT_EQ(number.Value(), 3);
    EXPECT_EQ(changes.Take(), "-7 int -7 ");

    // Unlike values, bounds are rounded, and halves go to the even neighbour: 2.5 gives 2 and 3.5
    // gives 4.
    number.MaxValueAsFloat(2.5f);
    EXPECT_EQ(number.MaxValue(), 2);
    number.MaxValueAsFloat(3.5f);
    EXPECT_EQ(number.MaxValue(), 4);
    // Drops the change that the maximum of 2 caused by pushing the value down from 3.
    changes.Take();
    // A maximum below the minimum takes the minimum down with it, and the value follows from 2 to
    // -5.
    number.MaxValue(-5);
    EXPECT_EQ(number.MinValue(), -5);
    EXPECT_EQ(number.Value(), -5);
    EXPECT_EQ(changes.Take(), "-7 int -7 ");
    number.NegateAsBool();
    EXPECT_EQ(number.Value(), -5) << "nothing else is in range";
    EXPECT_EQ(number.Progress(), 0) << "a range of one value";
}

TEST(NumberBehaviour, IntGoesRound)
{
    TestGame game(numbers);
    IntBehaviour& number = *game.Get<IntBehaviour>("numbers");
    number.MaxValue(2);
    struct Case
    {
        int from, amount, to;
    };
    // The range 0 to 2 has three values, so sums wrap by 3: 0 - 4 = -4 becomes 2, and 1 + 6 = 7
    // becomes 1. The last sum doesn't fit into an int. INT_MAX leaves 1 when divided by 3, so 1
    // must become 2.
    for (auto [from, amount, to] : {Case{2, 1, 0}, {0, -4, 2}, {1, 6, 1}, {0, -1, 2}, {1, INT_MAX, 2}}) {
        number.Value(from);
        number.LoopAdd(amount);
        EXPECT_EQ(number.Value(), to) << from << " + " << amount;
    }
    // With the maximum left out, 0 is all that can be drawn. Were 1 possible at even odds, twenty
    // draws would miss it about once in a million runs.
    number.MaxValue(1);
    for (int i = 0; i < 20; ++i) {
        number.RandomInRange();
        EXPECT_EQ(number.Value(), 0) << "the maximum is never drawn";
    }
}

TEST(NumberBehaviour, HandlersMayWriteTheNumber)
{
    TestGame game(numbers);
    IntBehaviour& number = *game.Get<IntBehaviour>("numbers");
    std::string trace;
    auto inner = number.ValueAsFloatChanged.Add([&](NumberBehaviour* sender, float amount) {
        trace += ToText(amount) + " ";
        // Writes again while the first change is still being told. The inner write tells both its
        // events before the outer one gets to its typed event, so "int -7" comes last, when the
        // number is already 5. The check for 3 keeps the handler from answering its own write.
        if (sender->ValueAsFloat() == 3)
            sender->SetValue(5);
    });
    auto outer =
        number.ValueChanged.Add([&](IntBehaviour*, int amount) { trace += "int " + ToText(amount) + " "; });
    number.Value(3);
    EXPECT_EQ(number.Value(), 5);
    EXPECT_EQ(trace, "-7 2 int 2 int -7 ");
}

TEST(NumberBehaviour, FloatAndBoolKeepTheirRange)
{
    TestGame game(numbers);
    FloatBehaviour& number = *game.Get<FloatBehaviour>("numbers");
    // Progress is limited to 1, the end of the default range.
    number.Progress(2);
    EXPECT_EQ(number.Value(), 1);
    // NaN is not taken over, the old value stays.
    number.Value(NAN);
    EXPECT_EQ(number.Value(), 1);
    // A minimum above the maximum lifts the maximum, and the value goes along.
    number.MinValue(3);
    EXPECT_EQ(number.MaxValue(), 3);
    EXPECT_EQ(number.Value(), 3);

    BoolBehaviour& flag = *game.Get<BoolBehaviour>("numbers");
    Changes changes(flag);
    flag.ValueAsFloat(0.99f);
    EXPECT_FALSE(flag.Value());
    // The float stands at 3, which makes the flag true. Writing true once more changes nothing, so
    // a single "1 " is told.
    flag.SetValue(number.As<NumberBehaviour>());
    flag.Value(true);
    EXPECT_EQ(changes.Take(), "1 ");
    flag.Negate();
    EXPECT_EQ(changes.Take(), "-1 ");
}

TEST(NumberBehaviour, SmoothGlidesSnapsAndPauses)
{
    TestGame game(numbers);
    SmoothNumberBehaviour& number = *game.Get<SmoothNumberBehaviour>("numbers");
    Changes changes(number);
    game.Frames(5);
    EXPECT_EQ(changes.Take(), "") << "nobody gave it a target";

    // Sets the target, cut to the maximum of 1. The current value moves there as frames pass.
    number.SetValue(5);
    EXPECT_EQ(number.TargetValue(), 1);
    float last = 0;
    int frames = 0;
    // The limit of 1000 frames ends the loop if the number never arrives.
    for (; number.currentValue < 1 && frames < 1000; ++frames) {
        game.Frames();
        ASSERT_GT(number.currentValue, last);
        last = number.currentValue;
        if (frames == 10) {
            // Time stands still for a while. The frame right after each change of the scale is
            // left unchecked: last is taken after it, and on the way back one frame runs before
            // the loop asks for growth again.
            Time::Scale(0);
            game.Frames();
            last = number.currentValue;
            game.Frames(3);
            EXPECT_EQ(number.currentValue, last);
            Time::Scale(1);
            game.Frames();
        }
    }
    EXPECT_EQ(number.currentValue, 1);
    EXPECT_GE(static_cast<float>(frames) * Time::Delta(), 0.9f) << "the greatest speed is 1 per second";
    EXPECT_LE(frames, 200);

    // While disabled it takes the new target but doesn't move. Enabling jumps to the target at
    // once, without a frame in between.
    number.Enabled(false);
    number.SetValue(0);
    game.Frames(2);
    EXPECT_EQ(number.currentValue, 1);
    number.Enabled(true);
    EXPECT_EQ(number.currentValue, 0);
}

TEST(NumberBehaviour, IsMadeWhenFirstWritten)
{
    TestGame game;
    Ref<BoolBehaviour> ready;
    // Writing through an empty reference makes the number and stores it in that reference.
    NumberBehaviour::Set(ready, 1, nullptr);
    ASSERT_TRUE(ready);
    EXPECT_TRUE(ready->Value());
    EXPECT_EQ(ready->Name(), "BoolBehaviour");
    BoolBehaviour* first = ready;
    // The second write has to find the number made by the first instead of making another.
    BoolBehaviour::Set(ready, 0, nullptr);
    EXPECT_EQ(ready, first);
    EXPECT_FALSE(first->Value());
}

// What a scene may bind to an event, found by name and argument.
TEST(NumberBehaviour, AnswersToCallsByName)
{
    TestGame game(numbers);
    SceneObject* object = game.Find("numbers");
    Send(object, "SetValue", 0.5f);
    EXPECT_EQ(game.Get<FloatBehaviour>("numbers")->Value(), 0.5f);
    Send(object, "SetValueToMax");
    EXPECT_TRUE(game.Get<BoolBehaviour>("numbers")->Value());
    // SetValueToMax has put the int at 10, so finding 1 there shows that it took the value of the
    // float.
    Send(object, "SetValue", Ref<FloatBehaviour>(game.Get<FloatBehaviour>("numbers")));
    EXPECT_EQ(game.Get<IntBehaviour>("numbers")->Value(), 1);
    // 0 to 10 are eleven values, so 1 + 10 = 11 wraps to 0.
    Send(object, "LoopAdd", 10);
    EXPECT_EQ(game.Get<IntBehaviour>("numbers")->Value(), 0);
}
