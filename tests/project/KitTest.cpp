// What the widgets, hints and models promise to the scenes that are built from them.
#include "engine/input/InputMap.h"
#include "engine/rendering/Renderer.h"
#include "engine/ui/widgets/Button.h"
#include "framework/input/VinputAction.h"
#include "tests/support/TestGame.h"

using namespace engine;
using namespace framework;

TEST(Kit, HintsShowButtonsThatAreBoundToTheirActions)
{
    TestGame game;
    // Goes from the name of a glyph's sprite to the button it shows. A name that is not listed
    // makes at() throw, so a new pad glyph needs an entry here.
    const std::map<std::string, PadButton> pad{{"pad_south", PadButton::South}, {"pad_east", PadButton::East},
        {"pad_north", PadButton::North}, {"pad_west", PadButton::West}, {"pad_start", PadButton::Start},
        {"pad_select", PadButton::Back}, {"pad_lb", PadButton::LeftShoulder},
        {"pad_rb", PadButton::RightShoulder}, {"pad_rt", PadButton::RightTrigger}};
    for (const std::string name : {"submit", "back", "pause", "dash", "pick", "pick_left", "kick", "action",
             "sleep", "previous", "next", "book", "give_up", "events"})
    {
        SCOPED_TRACE(name);
        const auto* action =
            static_cast<VinputActionAsset*>(Assets::Find("ui/actions/" + name, TypeOf<VinputActionAsset>()));
        ASSERT_TRUE(action);
        const InputBinding* binding = InputMap::Find(action->vinputName);
        ASSERT_TRUE(binding);
        const auto shown = [&](InputMethod method) {
            return action->elementMapper.GetElementByInputMethod(method)->glyphSprite->Name();
        };
        // Exactly one: 0 means that the hint shows a button that does nothing, 2 that the button
        // is bound twice.
        EXPECT_EQ(std::ranges::count(binding->buttons, pad.at(shown(InputMethod::JoystickPS5))), 1);
        // A key whose text is Space fits a sprite named key_space, as case does not matter. One
        // matching key is enough, so an action may have others that no hint shows.
        EXPECT_TRUE(std::ranges::any_of(binding->keys, [&](KeyCode key) {
            return Strings::EqualsIgnoringCase("key_" + ToText(key), shown(InputMethod::Keyboard));
        }));
    }
}

TEST(Kit, APillowWaitsBehindItsLockAndGivesWayWhenPressed)
{
    TestGame game(R"(
- name: Canvas
  components: [Canvas]
  children: [{template: ui/widgets/pillow, components: [Button: {interactable: false}]}]
)");
    auto& button = *game.Get<Button>("Pillow");
    const SceneObject &face = *game.Find("Face"), &lock = *game.Find("Lock"), &glyph = *game.Find("Glyph");
    // Gives the widget time to settle, as the scale is compared with exactly 1 below.
    game.Frames(30);
    EXPECT_TRUE(lock.Active() && !glyph.Active());
    EXPECT_EQ(face.transform->LocalScale().x, 1);

    button.Interactable(true);
    button.Click();
    // Looks while the face is still squeezed, by more than 7 percent. After 30 more frames it must
    // be back to within 2 percent, so a change of the animation's length may need other counts
    // here.
    game.Frames(6);
    EXPECT_TRUE(!lock.Active() && glyph.Active());
    EXPECT_LT(face.transform->LocalScale().x, 0.93f);
    game.Frames(30);
    EXPECT_NEAR(face.transform->LocalScale().x, 1, 0.02f);
}

TEST(Kit, CeilingsLetTheDaylightThrough)
{
    TestGame game(
        "- {template: models/rooms/bedroom_ceiling, name: Ceiling}\n- {template: models/bed, name: Bed}");
    // The bed is the contrast: it shows that a ceiling's Off is not simply what any model gets.
    for (const auto& [name, wanted] : {std::pair{"Ceiling", ShadowCasting::Off}, {"Bed", ShadowCasting::On}})
    {
        const auto renderers = game.Find(name)->GetAllBelow<Renderer>();
        // Without renderers the loop below would check nothing and pass.
        EXPECT_FALSE(renderers.empty());
        for (const Renderer* renderer : renderers)
            EXPECT_EQ(renderer->Shadows(), wanted) << name;
    }
}
