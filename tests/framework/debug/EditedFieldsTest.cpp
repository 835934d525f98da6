/*
 * Writes fields as text, the way an editor would, and checks that the components put related
 * values right by themselves. Write finds the field by name and passes the new value through Edit.
 * The result is read back at once, with no frame in between, so the correction has to happen
 * during the write itself.
 */
#include "engine/core/Watch.h"
#include "engine/inspector/Edit.h"
#include "engine/inspector/ValueText.h"
#include "framework/input/InputMethodDetector.h"
#include "tests/support/TestGame.h"

using namespace framework;

namespace {

/// Writes a field as the developer's view does.
void Write(SceneObject* object, std::string_view type, std::string_view field, const std::string& text)
{
    // Writes to each component of that type, and does nothing if there is none. The field must
    // exist, since the result of FindField is used unchecked.
    for (Component* component : object->Components())
        if (component->Type().name == type) {
            Edit edit(*component, *component->Type().FindField(field));
            Argument value(edit.Type(), edit.Value());
            // The text is read into a separate argument first, so a text that cannot be read ends
            // the function before anything is written through Edit.
            ASSERT_EQ(ValueText::Read(edit.Type(), value.Value(), text), "");
            edit.Write(edit.Type(), edit.Value(), value.Value());
        }
}

}

TEST(EditedFields, AreMadeToFitTogether)
{
    TestGame game(R"(
- name: Thing
  id: thing
  components:
  - IntBehaviour: {maxValue: 10}
  - FloatBehaviour: {currentValue: 0.5}
  - SceneObjectPool
  - NumberBehaviourChangeSpeed
  - NumberBehaviourCurveEvaluator: {source: $thing/FloatBehaviour}
)");
    // The cases share one scene and build on each other, so their order matters. The 12 is cut to
    // the maximum of 10, and a maximum of 4 then pulls it down to 4. A minimum of 2 lifts the
    // maximum to 2, where it stays when the minimum returns to 0. In the pool, a maximum of 2 is
    // raised to the 5 written just before.
    const struct
    {
        const char *type, *field, *written, *read, *result;
    } cases[]{{"IntBehaviour", "currentValue", "12", "currentValue", "10"},
        {"IntBehaviour", "maxValue", "4", "currentValue", "4"},
        {"FloatBehaviour", "minValue", "2", "maxValue", "2"},
        {"FloatBehaviour", "minValue", "0", "maxValue", "2"},
        {"SceneObjectPool", "initialPooledCount", "-3", "initialPooledCount", "0"},
        {"SceneObjectPool", "initialPooledCount", "5", "maxPooledCount", "0"},
        {"SceneObjectPool", "maxPooledCount", "2", "maxPooledCount", "5"},
        {"NumberBehaviourChangeSpeed", "speedUpdateInterval", "7", "speedUpdateInterval", "1"},
        {"NumberBehaviourCurveEvaluator", "curve", "[[0, 3], [2, 3]]", "ValueAsFloat", "3"}};
    for (const auto& [type, field, written, read, result] : cases) {
        Write(game.Find("Thing"), type, field, written);
        EXPECT_EQ(ReadPath("Thing/" + std::string(type) + "." + read), result) << type << "." << field;
    }
}

TEST(EditedFields, TellOfAnotherInputMethod)
{
    TestGame game("- {name: Detector, components: [InputMethodDetector]}\n");
    // Starts with another value than the one written, so the check passes only if the event was
    // sent.
    InputMethod told = InputMethod::Unkown;
    const EventToken token =
        InputMethodDetector::InputMethodChanged.Add([&](InputMethod now, InputMethod) { told = now; });
    Write(game.Find("Detector"), "InputMethodDetector", "overrideInputMethod", "Touch");
    EXPECT_EQ(told, InputMethod::Touch);
}
