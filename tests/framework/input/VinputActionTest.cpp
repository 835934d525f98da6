/*
 * Checks how an action asset chooses the element to show for an input method, and how that choice
 * reaches a component in the scene. An action looks in its own table or follows copySourceAction
 * to another action, with a fallback where the table has no entry. The sync component passes title
 * and element on to listeners, and a glyph player shows an element as changing sprites.
 */
#include "framework/input/VinputAction.h"
#include "engine/ui/graphics/UiImage.h"
#include "framework/languages/TextDisplayer.h"
#include "tests/support/AssetGame.h"

using namespace framework;

namespace {

// The name after # picks one of the assets nested in elements. The fallbacks of jump and hop
// differ on purpose, so a result tells which of the two tables was used.
const std::initializer_list<std::pair<const char*, const char*>> assets = {
    {"elements", "$type: VinputElementAsset\n$assets: {space: {}, cross: {}, a: {}, finger: {}}"},
    {"jump", R"($type: VinputActionAsset
vinputName: Jump
title: {defaultText: Jump up}
elementMapper:
  defaultElementByInputMethodDict: {keys: [JoystickPS4, JoystickXbox], values: [elements#cross, elements#a]}
  fallbackElement: elements#finger
)"},
    {"hop", "$type: VinputActionAsset\nelementMapper: {copySourceAction: jump, fallbackElement: elements#a}"},
};

}

TEST(VinputAction, HasAnElementForEachInputMethod)
{
    AssetGame game(assets, R"(
- name: Hint
  components:
  - VinputActionAssetSync: {actor: hop, actionAssetSource: $hint/VinputButtonOverride}
  - VinputButtonOverride: {buttonAction: jump}
  id: hint
)");
    auto* hint = game.Get<VinputActionAssetSync>("Hint");
    VinputActionAsset* hop = hint->Actor();
    ASSERT_TRUE(hop);
    const VinputActionElementMapper& mapper = hop->elementMapper;
    EXPECT_EQ(mapper.GetElementByInputMethod(InputMethod::JoystickPS4)->Name(), "cross");
    // Joystick has no entry in jump's table. The answer is jump's fallback, finger, and not a, the
    // fallback of hop.
    EXPECT_EQ(mapper.GetElementByInputMethod(InputMethod::Joystick)->Name(), "finger");
    VinputElementAsset* space = Create<VinputElementAsset>("space");
    hop->OverrideElementForJoystickPS4(space);
    EXPECT_EQ(mapper.GetElementByInputMethod(InputMethod::JoystickPS4)->Name(), "cross")
        << "only the end of the copies counts";

    // Without an actor of its own the component asks actionAssetSource, whose buttonAction is
    // jump.
    hint->Actor(nullptr);
    VinputActionAsset* jump = hint->Actor();
    ASSERT_TRUE(jump) << "that of the source";
    jump->OverrideElementForJoystickXbox(space);
    // The mapper is still that of hop, which copies jump, so the override set on jump shows
    // through.
    EXPECT_EQ(mapper.GetElementByInputMethod(InputMethod::JoystickXbox), space);
    jump->RemoveOverrideElementForJoystickXbox();
    EXPECT_EQ(mapper.GetElementByInputMethod(InputMethod::JoystickXbox)->Name(), "a");
    // Now jump copies hop and hop copies jump. The search has to end with null instead of
    // following the circle for ever.
    jump->elementMapper.copySourceAction = hop;
    EXPECT_FALSE(mapper.GetElementByInputMethod(InputMethod::JoystickXbox)) << "round and round";
    jump->elementMapper.copySourceAction = nullptr;
}

TEST(VinputAction, FollowsTheInputMethod)
{
    AssetGame game(assets, R"(
- {name: Detector, components: [InputMethodDetector]}
- {name: Hint, components: [VinputActionAssetSync: {actor: jump}]}
)");
    // Declared before the tokens, so it outlives the handlers that hold a reference to it.
    std::string trace;
    const EventToken token = game.Get<VinputActionAssetSync>("Hint")->elementAsset.Add(
        [&](VinputElementAsset* element) { trace += element->Name() + " "; });
    const EventToken title = game.Get<VinputActionAssetSync>("Hint")->title.Add(
        [&](const LocalizedText& text) { trace += text.ToString() + " "; });
    InputMethodDetector::OverrideInputJoystickXbox();
    InputMethodDetector::OverrideInputTouch();
    // The title comes before the element at each change, and adding the handlers wrote nothing by
    // itself.
    EXPECT_EQ(trace, "Jump up a Jump up finger ");
}

TEST(VinputAction, MayHaveAMovingPicture)
{
    AssetGame game({{"wave", R"($type: VinputElementAsset
glyphSprite: up
glyphAnimationFrames: [{timeBefore: 0.2, sprite: down, timeAfter: 0.3}]
)"},
                       {"up", "$type: Sprite"}, {"down", "$type: Sprite"}},
        R"(
- name: Hand
  components: [UiImage, VinputElementGlyphAnimationPlayer: {vinputElement: wave}]
)");
    // The animation must run although game time stands still.
    Time::Scale(0);
    const auto* image = game.Get<UiImage>("Hand");
    const auto shown = [&] { return image->OverrideSprite() ? image->OverrideSprite()->Name() : "none"; };
    EXPECT_EQ(shown(), "up");
    // At 60 frames a second 13 frames are about 0.22 seconds, just past timeBefore. The 20 that
    // follow make 0.55, past 0.2 + 0.3, so the first sprite is back.
    game.Frames(13);
    EXPECT_EQ(shown(), "down");
    game.Frames(20);
    EXPECT_EQ(shown(), "up");
}
