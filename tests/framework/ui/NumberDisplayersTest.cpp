/*
 * Checks the components that show a number as text, as copies of an object or as children that
 * come and go. A value set on the displayer goes through its own rounding, limits and format
 * before it reaches what is shown, so the tests compare the visible result with the number that
 * went in. Counting to a target happens over frames, while setting a value shows at once.
 */
#include "framework/ui/displays/NumberDisplayer.h"
#include "framework/wiring/TransitionManager.h"

using namespace framework;

namespace {

/// Comes and goes at once.
class Blink : public TransitionManager
{
protected:
    // Completing inside the call means that the state is already right when the test reads it,
    // with no frame in between.
    void DoTransitionIn(bool, StateTypes) override { TransitionInComplete(true); }
    void DoTransitionOut(bool, StateTypes) override { TransitionOutComplete(true); }

    DESCRIBE(Blink, TransitionManager, ())
};

}

TEST(NumberDisplayer, WritesNumbersInManyWays)
{
    // 7.5 and 8.5 both give 008, as halves go to the even number. 150 is cut to the maximum 99 and
    // still filled up to three digits, while a digitsCount of 0 fills up nothing. A floatPrecision
    // of 0 does not round 0.25 away. In the times, 125 seconds show as 05 because the two whole
    // minutes are taken off.
    const struct
    {
        const char* kind;
        float value;
        const char* text;
    } cases[] = {
        {"DigitalDisplayer", 7.5f, "008"},
        {"DigitalDisplayer", 8.5f, "008"},
        {"DigitalDisplayer", 123.4f, "123"},
        {"DigitalDisplayer: {maxValue: 99}", 150, "099"},
        {"DigitalDisplayer: {digitsCount: 0, floatToIntMethod: Ceil}", 4.1f, "5"},
        {"DigitalDisplayer: {stringFormat: \"{0} left\", floatToIntMethod: Floor}", 4.9f, "4 left"},
        {"FloatNumberDisplayer: {floatPrecision: 2}", 3.14159f, "3.14"},
        {"FloatNumberDisplayer: {floatPrecision: 0}", 0.25f, "0.25"},
        {"StringFormatNumberDisplayer", 2, "Number = 2.0"},
        {"TimeDisplayer", 83.25f, "01'23\"250"},
        {"TimeDisplayer: {timeFormat: \"[s]\"}", 125, "05"},
        {"TimeDisplayer: {timeFormat: \"[ms]\"}", 61.5f, "500"},
    };
    for (const auto& [kind, value, text] : cases) {
        TestGame game(std::string("- name: Text\n  components:\n  - UiText\n  - ") + kind + "\n");
        game.Get<NumberDisplayer>("Text")->Value(value);
        EXPECT_EQ(game.Get<UiText>("Text")->Text(), text) << kind;
    }
}

TEST(NumberDisplayer, CountsToItsTarget)
{
    TestGame game("- name: Text\n  components: [UiText, FloatNumberDisplayer]\n");
    auto* displayer = game.Get<NumberTextDisplayer>("Text");
    displayer->Value(10);
    game.Frames();
    // The way from 10 to 20 takes ten frames, so five frames reach 15. Six more run past the end,
    // and the value must stop at exactly 20.
    displayer->TweenValueTo(20, 10 / 60.0f);
    game.Frames(5);
    EXPECT_NEAR(displayer->Value(), 15, 0.01);
    game.Frames(6);
    EXPECT_EQ(displayer->Value(), 20);
    EXPECT_EQ(displayer->TextDisplayer().Text(), "20.0");
    // A count that takes no time does not jump to its target: the value stays 20.
    displayer->TweenValueTo(5, 0);
    game.Frames(2);
    EXPECT_EQ(displayer->Value(), 20);
}

TEST(NumberDisplayer, CountsWithObjects)
{
    TestGame game(R"(
- name: Coin
  id: coin
- name: Copies
  components: [ObjectInstancesNumberDisplayer: {template: $coin, root: $coin}]
- name: Spawns
  components: [TemplateSpawner: {template: $coin}, TemplateSpawnsNumberDisplayer]
)");
    for (const char* name : {"Copies", "Spawns"}) {
        auto* displayer = game.Get<NumberDisplayer>(name);
        // The fraction is dropped, so 3.9 makes three copies and not four.
        displayer->Value(3.9f);
        ASSERT_EQ(displayer->object->ChildCount(), 3);
        SceneObject* first = displayer->object->Child(0);
        displayer->Value(1);
        game.Frames();
        ASSERT_EQ(displayer->object->ChildCount(), 1);
        // Going down to 1 keeps the oldest copy and removes the later ones, so what is already
        // shown is not made anew.
        EXPECT_EQ(displayer->object->Child(0), first);
        // A negative number counts as none.
        displayer->Value(-2);
        game.Frames();
        EXPECT_EQ(displayer->object->ChildCount(), 0);
    }
}

TEST(NumberDisplayer, CountsWithTransitions)
{
    TestGame game(R"(
- name: Hearts
  components: [ObjectTransitionsNumberDisplayer]
  children: [{name: One, components: [Blink]}, {name: Two, components: [Blink]}, {name: Three, components: [Blink]}]
)");
    LogRecorder log;
    auto show = [&](float value) {
        game.Get<NumberDisplayer>("Hearts")->Value(value);
        std::string shown;
        for (const char* name : {"One", "Two", "Three"})
            shown += game.Get<TransitionManager>(name)->IsStateIn() ? "x" : "-";
        return shown;
    };
    // 2.5 shows two children, filled from the first one on, and nothing is logged within the
    // range.
    EXPECT_EQ(show(2.5f), "xx-");
    EXPECT_EQ(log.Lines().size(), 0u);
    // Above the three children the display is simply full and the log names the range; below zero
    // it is empty.
    EXPECT_EQ(show(5), "xxx");
    EXPECT_TRUE(log.Contains("Display value 5 out of display range: 0~3"));
    EXPECT_EQ(show(-1), "---");
}

TEST(NumberDisplayer, ShowsTheNumberValueThatASceneGivesIt)
{
    TestGame game("- {name: score, components: [UiText, DigitalDisplayer]}");
    Send(game.Find("score"), "NumberValue", 42.0f);
    EXPECT_EQ(game.Get<NumberTextDisplayer>("score")->TextDisplayer().Text(), "042");
}
