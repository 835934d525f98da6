// Small parts of the interface that follow something else: a button, a bar, a text, the screen or the camera.
#include "engine/audio/Audio.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Environment.h"
#include "engine/rendering/Renderer.h"
#include "engine/system/App.h"
#include "engine/system/Device.h"
#include "engine/ui/graphics/UiImage.h"
#include "engine/ui/graphics/UiText.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/ui/buttons/GenericButton.h"
#include "framework/ui/displays/ProgressBar.h"
#include "tests/engine/ui/UiGame.h"
#include "tests/support/Wired.h"

using namespace framework;

namespace {

// The smallest button that can stand in a scene: it can be used at any time and ignores attempts
// to change that, so the tests see nothing but the press and click events.
class Doorbell : public GenericButton
{
public:
    bool Interactable() const override { return true; }
    void Interactable(bool) override {}

    DESCRIBE(Doorbell, GenericButton, ())
};

}

TEST(GenericButtonResponses, TellAndSoundThePressAndTheClick)
{
    // The names after @ are noted when their event fires, and Overheard returns the notes. Wire
    // sits on a child and hears the button of its parent.
    TestGame game(Wired(R"(
- name: Bell
  components: [Doorbell, GenericButtonSound: {press: {defaultClip: sounds/pat_1}, click: {defaultClip: sounds/pat_2}}]
  children: [{name: Wire, components: [GenericButtonEventTrigger: {pressed: @pressed, clicked: @clicked}]}]
)"));
    Order("Bell", "OnPressed");
    Order("Bell", "OnClicked");
    EXPECT_EQ(Overheard(), "pressed clicked");
    // The press comes first in the history, so index 1 holds the clip of the click.
    ASSERT_EQ(Audio::History().size(), 2u);
    EXPECT_EQ(Audio::History()[1].clip->Name(), "pat_2");
    // An inactive trigger passes nothing on, although the button itself is still clicked.
    game.Find("Wire")->Active(false);
    Order("Bell", "OnClicked");
    EXPECT_EQ(Overheard(), "");
}

TEST(ProgressBarKinds, TellScenesAndMaterials)
{
    TestGame game(Wired(R"(
- {name: Told, components: [FloatProgressBar: {onProgressUpdate: @value}]}
- name: Ring
  id: ring
  components:
  - MeshRenderer
  - MaterialFloatPropertyProgressBar: {propertyName: _Cutoff, emptyValue: 1, fullValue: 0.5}
  - ProgressBarEventTrigger: {progressBar: $ring/MaterialFloatPropertyProgressBar, tweenStarted: @started, tweenCompleted: @completed}
)"));
    // The scene names no material for the renderer, so one is given before the bar has a property
    // to write.
    game.Get<Renderer>("Ring")->SharedMaterial(Material::Make("Lit"));
    game.Get<ProgressBar>("Told")->CurrentProgress(0.3f);
    // Half progress lies midway between emptyValue 1 and fullValue 0.5, which gives 0.75. The
    // value falls while progress rises, as emptyValue may be the larger one.
    game.Get<ProgressBar>("Ring")->TweenProgressTo(0.5f);
    game.Frames(3);
    // Reading also empties the notes, which is why the next check sees "completed" alone. Told
    // reports its new value at once, before the tween of Ring starts.
    EXPECT_EQ(Overheard(), "0.3 started");
    game.Frames(40);
    EXPECT_EQ(Overheard(), "completed");
    EXPECT_FLOAT_EQ(game.Get<Renderer>("Ring")->SharedMaterial()->Float("_Cutoff"), 0.75f);
}

TEST(TextChangedSoundEffect, TicksForChangesButNotTooOften)
{
    TestGame game("- {name: Sign, components: [UiText, GenericTextDisplayer, TextChangedSoundEffect: "
                  "{textChangedSound: sounds/pat_1}]}\n");
    // Each case holds the frames to wait, the text to set and the sounds heard so far in total.
    // "a" sounds; "b" comes 6 frames later, too soon; "b" again is no change. "c" sounds although
    // a text was set one frame earlier, so setting an equal text does not begin the wait anew.
    const std::tuple<int, const char*, size_t> cases[] = {
        {30, "a", 1}, {6, "b", 1}, {30, "b", 1}, {1, "c", 2}};
    for (const auto& [frames, text, ticks] : cases) {
        game.Frames(frames);
        game.Get<TextDisplayer>("Sign")->Text(text);
        EXPECT_EQ(Audio::History().size(), ticks) << text;
    }
}

TEST(ScreenFitting, FollowsTheShapesOfScreenAndPicture)
{
    UiGame game(Wired(R"(
- {name: Value, components: [ValueByAspectRatio: {valueByAspectRatio: [[1, 10], [1.5, 20]], onValueChange: @value}]}
- name: Canvas
  components: [Canvas]
  children:
  - name: Photo
    components: [RectTransform: {sizeDelta: [300, 300]}, RawImage, AspectFitter, AspectRatioFitterByRawImage]
)"));
    // The picture is three wide and one high. The fitter takes this ratio and keeps the width of
    // 300, so the height becomes 100.
    game.Get<RawImage>("Photo")->Texture(Texture2D::Make(Image{3, 1, 1, {0, 0, 0}}));
    // The screen at the start is wider than 1.5 to 1 and gives the last value, 20. At 800 by 800
    // the ratio is 1, which gives 10.
    Screen::SetResolution(800, 800, false);
    game.Frames(4);
    EXPECT_EQ(Overheard(), "20 10");
    EXPECT_EQ(game.Get<RectTransform>("Photo")->Size(), Vec2(300, 100));
}

TEST(ScreenMapping, FollowsTheMouseAndWhatAnotherCameraSees)
{
    UiGame game(R"(
- {name: Eye, tag: Main Camera, components: [Camera]}
- {name: Fly, id: fly, position: [2, 1, 8]}
- name: Overlay
  position: [50, 0, 0]
  components: [Camera]
  children: [{name: Halo, position: [0, 0, 2], components: [MapPositionBetweenCameras: {waypoint: $fly}]}]
- name: Canvas
  components: [Canvas]
  children: [{name: Cursor, components: [MapMousePositionToRectTransform]}]
)");
    // The script moves the mouse in frame 1, and the further frames let the followers catch up. On
    // this canvas a position equals the pixels of the mouse.
    game.Play("- {frame: 1, move: [200, 700]}", 3);
    EXPECT_LT(Distance(game.Find("Cursor")->transform->Position(), {200, 700, 0}), 0.1f);
    // Fly is 8 deep before Eye, while Halo stays 2 deep before Overlay. The same direction
    // therefore shrinks by 2 / 8: x is 50 + 2 / 4 = 50.5 and y is 1 / 4 = 0.25.
    EXPECT_LT(Distance(game.Find("Halo")->transform->Position(), {50.5f, 0.25f, 2}), 0.001f);
}

TEST(ScrollRectAgent, RollsTheCreditsAlsoInAPause)
{
    UiGame game(R"(
- name: Credits
  components: [RectTransform: {sizeDelta: [100, 100]}, ScrollView: {content: $names/RectTransform}, ScrollRectAgent: {speed: [0, 60]}]
  children: [{name: Names, id: names, components: [RectTransform: {sizeDelta: [100, 900]}]}]
)");
    // With time standing still the roll can only come from unscaled time. 59 frames are just under
    // a second at 60 units per second, so the tolerance covers about one frame.
    Time::Scale(0);
    game.Frames(59);
    EXPECT_NEAR(game.Get<RectTransform>("Names")->AnchoredPosition().y, 60, 1.1f);
}

TEST(SwitchConditionTreeTransitionElementActive, SwitchesAsItsPanelComesAndGoes)
{
    UiGame game(Wired(R"(
- {name: Menu, id: menu, components: [SimpleTransitionManager, TreeTransitionElement]}
- {name: Options, id: options, components: [SimpleTransitionManager, TreeTransitionElement: {parent: $menu}]}
- name: Watcher
  components:
  - SwitchConditionTreeTransitionElementActive: {activeValues: [$options/TreeTransitionElement]}
  - Switch: {onWhenMetCondition: {triggerEvent: @open}, onWhenFailCondition: {triggerEvent: @shut}}
)"));
    // Throws away what the switch told while the scene started, so that the check sees only the
    // two orders.
    Overheard();
    Order("Options", "Goto");
    Order("Options", "Back");
    EXPECT_EQ(Overheard(), "open shut");
}

TEST(FogByCameraFarClip, EndsWhereSightEndsAndKeepsItsShare)
{
    // Without a distance for the layer, fog ends at the farPlane of 40. Once layer 0 has a
    // distance of its own, that one counts, and the start moves along: at an end of 20 it lies at
    // 2, a tenth of the way.
    TestGame game("- {name: Eye, tag: Main Camera, components: [Camera: {farPlane: 40}, FogByCameraFarClip: "
                  "{getFarClipFromLayer: true}]}\n");
    Environment& air = *Environment::Current();
    air.Fog(true);
    game.Frames();
    EXPECT_FLOAT_EQ(air.FogEnd(), 40);
    game.Get<Camera>("Eye")->layerDistances = {20};
    // The fog follows the camera frame by frame, so a changed distance shows only after a frame
    // has run.
    game.Frames();
    EXPECT_FLOAT_EQ(air.FogEnd(), 20);
    EXPECT_FLOAT_EQ(air.FogStart(), 2);
}

TEST(MachineDisplays, ShowVersionAndMemoryAndKeepTheScreenAwake)
{
    // The machine is described before the game is built, because the texts and numbers are checked
    // without running a frame.
    StartUp start = StartUp::Headless();
    start.device->graphicsMemory = 512;
    TestGame game("- {name: About, components: [UiText, ApplicationVersionDisplayer, ScreenAgent, "
                  "SystemInfoNumberSync: {numberType: GraphicsMemorySize}]}\n",
        start);
    EXPECT_EQ(game.Get<UiText>("About")->Text(), "v " + std::string(App::Version()));
    EXPECT_EQ(NumberOn("About"), 512);
    Order("About", "SetSleepTimeoutToNeverSleep");
    EXPECT_EQ(Screen::Sleep(), ScreenSleep::Never);
}

TEST(TextDisplayChecker, LetsTextsFlowOverOnlyWhileItIsOn)
{
    TestGame game("- {name: Sign, components: [UiText]}\n- {name: Gone, components: [UiText]}\n"
                  "- {name: Checker, active: false, components: [TextDisplayChecker]}\n");
    UiText& sign = *game.Get<UiText>("Sign");
    // The text starts with the opposite setting, so that overflowing can only come from the
    // checker and truncating shows that the old value was put back.
    sign.VerticalOverflow(VerticalOverflow::Truncate);
    for (const bool isOn : {true, false}) {
        game.Find("Checker")->Active(isOn);
        EXPECT_EQ(sign.BestFit(), isOn);
        EXPECT_EQ(sign.VerticalOverflow() == VerticalOverflow::Overflow, isOn);
        // Gone is destroyed while the checker is on. Switching it off in the second round must
        // then cope with a text that it changed but that no longer exists.
        DestroyNow(game.Find("Gone"));
    }
}
