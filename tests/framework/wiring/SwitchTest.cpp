/*
 * Drives Switch and BranchSwitch through small scenes written as text, and checks which objects
 * they turn on and which events they call. Conditions sit beside a Switch or are named by a
 * branch. Send hands them a value by name, and the result is expected at once, without a frame in
 * between. Bell counts the calls, so that a result applied twice can be told from one applied
 * once.
 */
#include "engine/system/App.h"
#include "framework/wiring/switches/BranchSwitch.h"
#include "framework/wiring/switches/SwitchConditionBases.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

/// Counts how often it was called by an event.
class Bell : public Component
{
public:
    int rings = 0;
    void Ring() { ++rings; }
    // Hands out the count and sets it back to zero, so that each check sees only the rings since
    // the one before.
    int Take() { return std::exchange(rings, 0); }

    DESCRIBE(Bell, Component, (), (Ring))
};

bool IsOn(std::string_view name) { return TestGame::Find(name)->Active(); }

}

TEST(Switch, KeepsWhatItsConditionsSay)
{
    // The second condition is negated, so it is met once an object has been set. With Or, one met
    // condition is enough for the light, and at the start that is the float one with its value of
    // 1.
    TestGame game(R"(
- {name: light, id: light}
- {name: dark, id: dark}
- {name: bell, id: bell, components: [Bell]}
- name: power
  components:
  - SwitchConditionFloat: {currentValue: 1}
  - SwitchConditionIsNull: {negateResult: true}
  - Switch:
      logic: Or
      onWhenMetCondition: {sceneObjects: [$light], triggerEvent: [{target: $bell, call: Ring}]}
      onWhenFailCondition: {sceneObjects: [$dark]}
)");
    auto* bell = game.Get<Bell>("bell");
    SceneObject* power = game.Find("power");
    EXPECT_TRUE(IsOn("light") && !IsOn("dark"));
    EXPECT_EQ(bell->Take(), 1);
    Send(power, "CurrentValue", 0.5f);
    // The value 0.5 fails the first condition and no object is set yet, so neither is met and dark
    // takes over.
    EXPECT_TRUE(!IsOn("light") && IsOn("dark"));
    Send(power, "CurrentObject", bell);
    // The object has already met the second condition and rung the bell. With 7 the first one is
    // met as well, but the result of Or stays the same and nothing is applied anew.
    Send(power, "CurrentValue", 7);
    EXPECT_TRUE(IsOn("light") && !IsOn("dark"));
    EXPECT_EQ(bell->Take(), 1) << "the second condition changed nothing";

    power->Active(false);
    Send(power, "CurrentValue", 0);
    // Even with a value of 0 the object that was set keeps Or met, so the result is the same
    // before and after the switch was inactive.
    EXPECT_TRUE(IsOn("light"));
    power->Active(true);
    EXPECT_EQ(bell->Take(), 1) << "all is applied again";
}

TEST(Switch, IsForcedInAnEditorAndToldByName)
{
    TestGame game(R"(
- {name: lamp, id: lamp, components: [Bell]}
- name: fuse
  id: fuse
  components:
  - SwitchConditionFloat
  - Switch:
      editorForceResult: Met
      onWhenMetCondition: {sceneObjects: [$lamp, $fuse], behaviours: [$lamp/Bell], triggerEvent: [{target: $lamp/Bell, call: Ring}]}
)");
    const auto* fuse = game.Get<Switch>("fuse");
    for (const bool isEditor : {true, false}) {
        App::IsEditor(isEditor);
        // The forced result counts only while the editor flag is on. Without it the float
        // condition decides, and with its default values it is not met.
        EXPECT_EQ(fuse->HasMetCondition(), isEditor);
    }
    EXPECT_EQ(fuse->onWhenMetCondition.Description(),
        " - 激活场景物体: lamp, fuse\n - 启用组件: lamp.Bell\n - Event触发执行: lamp.Ring\n");
}

TEST(Switch, ATargetMayChangeTheCondition)
{
    // A value of 1 meets the condition, and the event called for that sets it back to 0 while the
    // switch is still applying the first result. The end state has to follow the last value, so
    // dark must be on.
    TestGame game(R"(
- {name: dark, id: dark}
- name: fuse
  id: fuse
  components:
  - SwitchConditionFloat
  - Switch:
      onWhenMetCondition: {triggerEvent: [{target: $fuse, call: CurrentValue, value: 0}]}
      onWhenFailCondition: {sceneObjects: [$dark]}
)");
    Send(game.Find("fuse"), "CurrentValue", 1);
    EXPECT_TRUE(IsOn("dark"));
}

TEST(BranchSwitch, ChoosesTheFirstBranchThatIsMet)
{
    TestGame game(R"(
- {name: hot, id: hot}
- {name: warm, id: warm}
- {name: cold, id: cold}
- {name: isHot, id: isHot, components: [SwitchConditionFloat: {compareValue: 30}]}
- {name: isWarm, id: isWarm, components: [SwitchConditionFloat: {compareValue: 15}]}
- name: weather
  components:
  - BranchSwitch:
      conditionBranches:
      - {conditions: [$isHot], sceneObjects: [$hot]}
      - {conditions: [$isWarm], sceneObjects: [$warm]}
      defaultBranch: {sceneObjects: [$cold]}
)");
    // Sets both conditions and joins the names of all objects that are on. Two branches lit at
    // once would give hotwarm and fail the comparison.
    auto degrees = [&](float value) {
        Send(game.Find("isHot"), "CurrentValue", value);
        Send(game.Find("isWarm"), "CurrentValue", value);
        return std::string(IsOn("hot") ? "hot" : "") + (IsOn("warm") ? "warm" : "") +
            (IsOn("cold") ? "cold" : "");
    };
    EXPECT_EQ(degrees(0), "cold");
    // At 35 both conditions are met, 30 as well as 15, and the order of the branches decides. At
    // 20 only the second is left.
    EXPECT_EQ(degrees(35), "hot");
    EXPECT_EQ(degrees(20), "warm");
    game.Find("weather")->Active(false);
    // While inactive the switch leaves its last choice standing; it chooses anew when it is
    // activated.
    EXPECT_EQ(degrees(0), "warm");
    game.Find("weather")->Active(true);
    EXPECT_EQ(degrees(0), "cold");
}

namespace {

// Lets a test set the text that the base class compares. The value name is the word with which the
// description of the condition begins.
class Label : public SwitchConditionStringBase
{
public:
    std::string text;

    DESCRIBE(Label, SwitchConditionStringBase, (text))

private:
    std::string StringValue() const override { return text; }
    std::string ValueName() const override { return "label"; }
};

}

TEST(SwitchConditions, CompareNumbersAndTexts)
{
    using Method = SwitchConditionFloatBase::CompareMethod;
    auto compare = &SwitchConditionFloatBase::CompareByMethod;
    // IsFalse and IsTrue look at the first number only: -1 and 0 are both false, whatever the
    // second one is.
    EXPECT_TRUE(
        compare(-1, 5, Method::IsFalse) && compare(0, 0, Method::IsFalse) && !compare(0, -5, Method::IsTrue));
    // 1.0000001f is stored as the next float above 1, so NotEqual has to compare without a
    // tolerance.
    EXPECT_TRUE(compare(1, 1.0000001f, Method::NotEqual) && compare(1, 1, Method::LessOrEqual));

    TestGame game("- {name: label, components: [Label: {compareStrings: [\"\", tea]}]}");
    auto* label = game.Get<Label>("label");
    using Text = SwitchConditionStringBase::CompareMethod;
    // The label is compared with an empty text and tea. Equals accepts the empty one, but Contains
    // passes over it, or else pot would match, since every text contains the empty one.
    const std::tuple<const char*, Text, bool> cases[] = {{"", Text::Equals, true},
        {"tea", Text::Equals, true}, {"teapot", Text::Equals, false}, {"teapot", Text::Contains, true},
        {"pot", Text::Contains, false}, {"", Text::IsNullOrEmpty, true}, {"tea", Text::IsNullOrEmpty, false}};
    for (const auto& [text, method, isMet] : cases) {
        label->text = text;
        label->compareMethod = method;
        EXPECT_EQ(label->HasMetCondition(), isMet) << text << " " << int(method);
    }
    label->compareMethod = Text::Contains;
    // The empty entry is listed too, which is why two blanks follow the colon.
    EXPECT_EQ(label->ConditionDescription(), "label 包含:  或 tea");
}
