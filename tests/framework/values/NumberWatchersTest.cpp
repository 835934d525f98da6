/*
 * Checks the components that watch a number: triggers that raise events, conditions that answer
 * yes or no, and displayers that write numbers as text. The trigger tests splice a line of scene
 * text in behind a number, bind its events to Heard, and compare everything heard as one string,
 * so the order of events counts too. That string is static and outlives a game, so it has to be
 * emptied with Take before the next scene is built, as triggers may speak while it starts.
 */
#include "framework/languages/TextDisplayer.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/switches/SwitchCondition.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

/// Writes down what triggers raise.
class Heard : public Component
{
public:
    static inline std::string text;
    static std::string Take() { return std::exchange(text, {}); }

    void Change(float value) { Note("change", value); }
    void By(float value) { Note("by", value); }
    void Up(float value) { Note("up", value); }
    void Down(float value) { Note("down", value); }
    void Progress(float value) { Note("progress", value); }
    void Say(std::string_view what) { text += std::string(what) + " "; }

    DESCRIBE(Heard, Component, (), (Change, By, Up, Down, Progress, Say))

private:
    // The inner brackets join the space and the number into a string first. Without them two plain
    // character pointers would be added, which doesn't compile.
    static void Note(const char* what, float value) { text += what + (" " + ToText(value)) + " "; }
};

/// A game with a number from 0 to 10 at 8, and a trigger that follows it.
std::string With(const std::string& trigger)
{
    // The trigger lands right behind the dash, so it has to begin with its component's name. It
    // shares the object with the number, which is how it finds what to follow when the scene names
    // nothing else.
    return R"(
- {name: heard, id: heard, components: [Heard]}
- name: number
  components:
  - FloatBehaviour: {maxValue: 10, currentValue: 8}
  - )" + trigger;
}
// Binds an event to a fixed word. The text starts with a comma, so in the braces it must come
// after some other setting.
std::string Say(const char* event, const char* what)
{
    return std::string(", ") + event + ": [{target: $heard/Heard, call: Say, value: " + what + "}]";
}
// Binds an event so that its own argument is passed on to the call, which shows the amounts and
// not just that something happened.
std::string Pass(const char* event, const char* call)
{
    return std::string(", ") + event + ": [{target: $heard/Heard, call: " + call + ", pass: true}]";
}

}

TEST(NumberTriggers, RaiseWhatScenesBind)
{
    // One trigger, what is heard while the game starts, the values then written in turn, and what
    // is heard from all of them together.
    struct Case
    {
        std::string trigger;
        const char* atFirst;
        std::vector<float> values;
        const char* then;
    };
    const std::string bounds = Say("onMax", "max") + Say("onMin", "min");
    const std::string ways = Pass("onIncrease", "Up") + Pass("onDecrease", "Down");
    const std::string passing = Say("onAboveOrEqual", "aboveOrEqual") + Say("onBelow", "below") +
        Say("onAbove", "above") + Say("onEqual", "equal");
    // Closes the braces and ends the line itself, so the cases that use it add nothing behind it.
    const std::string target =
        ways + Say("onAboveOrEqualTarget", "reached") + Say("onBelowTarget", "missed") + "}\n";
    // The number starts at 8. "numberBehaviour: none" keeps a trigger from taking the number
    // beside it, so 9 goes unheard. The int trigger rounds halves to even: 8.5 is still 8 and
    // tells a change but no increase, and 7.5 is 8 again, 2 below 10. With a reference of 9, going
    // on to 10 raises "above" but doesn't repeat "aboveOrEqual". The last kind passes decreases
    // with their sign, -2, where the others pass 2, and tells where it stands once at the start
    // even when told not to, twice otherwise.
    const Case cases[] = {
        {"NumberBehaviourEventTrigger: {invokeOnAwake: true" + Pass("onChange", "Change") + bounds + "}\n",
            "change 8 ", {10, 0}, "change 10 max change 0 min "},
        {"NumberBehaviourAdvanceEventTrigger: {numberBehaviour: none" + ways + "}\n", "", {9}, ""},
        {"NumberBehaviourAdvanceEventTrigger: {enabled: true" + ways + "}\n", "", {9, 7}, "up 1 down 2 "},
        {"NumberBehaviourIntEventTrigger: {invokeOnAwake: false" + ways + Pass("onChangeBy", "By") +
                Pass("onChange", "Change") + "}\n",
            "", {8.5f, 10, 7.5f}, "change 8 up 2 by 2 change 10 down 2 by -2 change 8 "},
        {"NumberBehaviourRefValueEventTrigger: {reference: 9" + passing + "}\n", "below ", {9, 10, 8},
            "aboveOrEqual equal above below "},
        {"FloatBehaviourEventTrigger: {invokeEventOnAwake: false, targetValue: 7" + target, "reached ",
            {6, 7}, "down -2 missed up 1 reached "},
        {"FloatBehaviourEventTrigger: {targetValue: 7" + target, "reached reached ", {}, ""},
    };
    for (const Case& one : cases) {
        Heard::Take();
        TestGame game(With(one.trigger));
        EXPECT_EQ(Heard::Take(), one.atFirst) << one.trigger;
        for (float value : one.values)
            game.Get<FloatBehaviour>("number")->Value(value);
        EXPECT_EQ(Heard::Take(), one.then) << one.trigger;
        // Number and trigger go inactive together. The number still takes the write, but the
        // trigger must not hear it.
        game.Get<Component>("number")->object->Active(false);
        game.Get<FloatBehaviour>("number")->Value(5);
        EXPECT_EQ(Heard::Take(), "") << "it is disabled";
    }
}

TEST(NumberTriggers, ProgressGlides)
{
    // The first progress, 8 / 10, is told without gliding, and a number at rest tells nothing
    // more. After the drop to 0 the progress has barely left 0.8 when two frames have passed, so
    // the first thing told lies between 0.7 and 0.8.
    TestGame game(With("NumberBehaviourProgressEventTrigger: {smoothProgress: {followSmoothTime: 0.1}" +
        Pass("onProgressChange", "Progress") + "}\n"));
    EXPECT_EQ(Heard::Take(), "progress 0.8 ");
    game.Frames(3);
    EXPECT_EQ(Heard::Take(), "");
    game.Get<FloatBehaviour>("number")->Value(0);
    game.Frames(2);
    const std::string text = Heard::Take();
    EXPECT_TRUE(text.starts_with("progress 0.7")) << text;
}

TEST(NumberConditions, AnswerAndTell)
{
    TestGame game(R"(
- name: half
  components: [FloatBehaviour: {maxValue: 10}, SwitchConditionNumberBehaviour: {valueSource: Progress, compareValue: 0.5}]
- name: range
  components: [FloatBehaviour: {maxValue: 10}, SwitchConditionNumberBehaviourRange]
- {name: flag, components: [BoolBehaviour, SwitchConditionNumberBehaviour]}
- {name: named, id: named, components: [BoolBehaviour, FloatBehaviour, SwitchConditionNumberBehaviour: {numberBehaviour: $named/FloatBehaviour, compareValue: 5}]}
)");
    std::string trace;
    auto with = [&](const char* name, float value) {
        auto* condition = game.Get<SwitchCondition>(name);
        int times = 0;
        auto token = condition->ConditionChanged.Add([&](SwitchCondition*) { ++times; });
        game.Get<NumberBehaviour>(name)->SetValue(value);
        // The numbers start at 0, so writing 0 changes nothing and isn't told. Any other value is
        // told exactly once, even where the answer stays the same, as for "half" going from 0 to
        // 4.
        EXPECT_EQ(times, value != 0);
        return condition->HasMetCondition();
    };
    EXPECT_TRUE(with("range", 0));
    EXPECT_FALSE(with("range", 1));
    EXPECT_FALSE(with("half", 4));
    // 5 of 10 is a progress of 0.5, and being equal is enough.
    EXPECT_TRUE(with("half", 5));
    EXPECT_FALSE(with("flag", 0));
    EXPECT_TRUE(with("flag", 1));
    EXPECT_EQ(game.Get<SwitchCondition>("half")->ConditionDescription(), "half.Progress ≥ 0.5");
    EXPECT_EQ(game.Get<SwitchCondition>("flag")->ConditionDescription(), "flag = true");
    // A bool comes first on this object, but the scene names the float, so the text compares with
    // 5 instead of true.
    EXPECT_EQ(game.Get<SwitchCondition>("named")->ConditionDescription(), "named ≥ 5");
}

TEST(NumberTexts, ShowNumbersByAPattern)
{
    TestGame game(R"(
- {name: a, id: a, components: [IntBehaviour: {maxValue: 10, currentValue: 3}]}
- {name: b, id: b, components: [FloatBehaviour: {maxValue: 10, currentValue: 2.5}]}
- {name: one, components: [TextMesh, NumberBehaviourTextDisplayer: {
    numberBehaviour: $a, valueTypes: [Value, Max], defaultTextFormat: "{0}/{1}"}]}
- {name: bare, components: [TextMesh, NumberBehaviourTextDisplayer: {
    numberBehaviour: $a, valueTypes: [Value, Max], defaultTextFormat: ""}]}
- {name: all, components: [TextMesh, GenericTextDisplayer, NumberBehavioursTextDisplayer: {numberBehaviours: [$a, $b]}]}
)");
    auto text = [&](const char* name) { return game.Get<TextDisplayer>(name)->Text(); };
    // The places in the pattern are filled in the order of valueTypes: the value 3, then the
    // maximum 10.
    EXPECT_EQ(text("one"), "3/10");
    EXPECT_EQ(text("bare"), "3, 10");
    EXPECT_EQ(text("all"), "3, 2.5");
    // The value of a stays at 3, so the new maximum alone has to refresh the text that shows it.
    game.Get<IntBehaviour>("a")->MaxValue(20);
    game.Get<FloatBehaviour>("b")->Value(4);
    EXPECT_EQ(text("all"), "3, 4");
    game.Frames();
    EXPECT_EQ(text("one"), "3/20");
}
