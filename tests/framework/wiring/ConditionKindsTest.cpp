/*
 * Checks the kinds of switch condition in two ways. Conditions that can change during play are
 * each put beside a Switch that shows or hides an object; the test causes the change and waits for
 * that object to appear, without asking the condition again. Conditions about the machine are
 * asked directly, before and after the facts about the device and the build are replaced.
 */
#include "engine/rendering/Camera.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/Quality.h"
#include "engine/system/App.h"
#include "engine/system/Device.h"
#include "framework/input/Vinput.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/wiring/switches/Switch.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

struct Case
{
    // The component as it is written in a scene, with its settings; it is pasted into the test
    // object.
    const char* condition;
    std::function<void(TestGame&)> change; ///< What makes the condition met, while a switch watches.
};

}

// Each is false at first, and announces by itself that it has become true.
TEST(ConditionKinds, AnnounceTheirChange)
{
    // The state machine starts in dawn, so GotoNextState leads to night. That meets both the case
    // that names night and the negated one that names dawn.
    const Case cases[] = {
        {"SwitchConditionText: {compareStrings: [tea]}",
            [](TestGame& game) { game.Get<TextDisplayer>("test")->Text("tea"); }},
        {"SwitchConditionChildrenVisible",
            [](TestGame& game) {
                // Being visible takes two things: a text, so that there is something to draw, and
                // a camera that sees it.
                game.Get<TextDisplayer>("test")->Text("tea");
                SceneObject::Make("eye")->Add<Camera>()->transform->Position({0, 0, -5});
            }},
        {"SwitchConditionInputButton", [](TestGame&) { Vinput::SetButton("Submit", true); }},
        {"SwitchConditionQualityLevel: {qualityLevels: [0]}", [](TestGame&) { Quality::Level(0); }},
        {"SwitchConditionHasTagObject: {tagsToFind: [Boss, Prop], targetCount: 2}",
            [](TestGame&) {
                SceneObject::Make("a")->Tag("Boss");
                // One Boss and one Prop together make up the targetCount of 2, so the tags are
                // counted as one sum.
                SceneObject::Make("b")->Tag("Prop");
            }},
        {"SwitchConditionLightRenderMode: {targetLight: $lamp}",
            [](TestGame& game) { game.Get<Light>("lamp")->Mode(LightMode::PerVertex); }},
        {"SwitchConditionObjects: {activeValues: [$lamp]}",
            [](TestGame& game) { Send(game.Find("test"), "CurrentObject", game.Find("lamp")); }},
        {"SwitchConditionGoFsmStates: {fsmController: $day, stateNames: [night]}",
            [](TestGame& game) { Send(game.Find("day"), "GotoNextState"); }},
        {"SwitchConditionGoFsmStates: {fsmController: $day, states: [$dawn], negateResult: true}",
            [](TestGame& game) { Send(game.Find("day"), "GotoNextState"); }},
    };
    for (const Case& one : cases) {
        // Every case gets a fresh game, so no text, tag or state is carried over from the case
        // before. The text components serve the conditions about text and visibility.
        TestGame game(Strings::Format(R"(
- {{name: lamp, id: lamp, components: [Light]}}
- {{name: met, id: met}}
- name: day
  id: day
  components: [GoFsmController]
  children: [{{name: dawn, id: dawn, components: [GoFsmState]}}, {{name: night, components: [GoFsmState]}}]
- name: test
  components: [TextMesh, GenericTextDisplayer, {0}, Switch: {{onWhenMetCondition: {{sceneObjects: [$met]}}}}]
)",
            one.condition));
        // The object "met" starts active, so finding it inactive afterwards proves that the switch
        // has already acted on an unmet condition.
        game.Frames(2);
        EXPECT_FALSE(game.Find("met")->Active()) << one.condition;
        one.change(game);
        // Leaves forty frames, as a change need not be noticed in the very next one.
        game.Frames(40);
        EXPECT_TRUE(game.Find("met")->Active()) << one.condition;
        EXPECT_NE(game.Get<SwitchCondition>("test")->ConditionDescription(), "");
    }
}

TEST(ConditionKinds, KnowTheMachine)
{
    TestGame game(R"(
- name: test
  components:
  - SwitchConditionDeviceType: {activeValues: [Handheld, Console]}
  - SwitchConditionPlatform: {activePlatforms: [Linux]}
  - SwitchConditionSystemLanguage: {activeValues: [Japanese], negateResult: true, useCrossPlatformSystemLanguage: false}
  - SwitchConditionDevelopmentBuild
  - SwitchConditionIsEditor: {isEditor: false}
  - SwitchConditionGoFsmStates: {negateResult: true}
)");
    // Writes one digit for each condition in the order of the components, 1 for met.
    auto answers = [&] {
        std::string answers;
        for (const SwitchCondition* condition : game.Find("test")->GetAll<SwitchCondition>())
            answers += condition->HasMetCondition() ? '1' : '0';
        return answers;
    };
    App::IsDevelopmentBuild(false);
    // Linux, a language other than Japanese and not being in the editor are met. The last
    // condition has no state machine to look at and stays unmet, although its result is negated.
    EXPECT_EQ(answers(), "011010");
    // Changes a copy and puts it back whole, so the other facts keep their values.
    DeviceFacts facts = Device::Facts();
    facts.kind = DeviceKind::Console;
    facts.language = SystemLanguage::Japanese;
    Device::Facts(facts);
    App::IsDevelopmentBuild(true);
    // Console turns the first digit to 1, Japanese turns the negated third to 0, and the
    // development build turns the fourth to 1.
    EXPECT_EQ(answers(), "110110");
}
