/*
 * Checks the settings a player can change and those the game changes by itself: quality,
 * resolution, scaling and full screen. The slider tests wire a Slider to a setting component by
 * scene text, then drag it and let it go. Moving the handle only previews a choice, and the end of
 * the drag puts it to use. Changes of the screen itself are read after running frames.
 */
#include "engine/rendering/Quality.h"
#include "framework/ui/screen/SettingSliders.h"
#include "tests/engine/ui/UiGame.h"

using namespace framework;

namespace {

StartUp WithScreen(std::vector<Resolution> resolutions, bool isFullScreen = false)
{
    StartUp start = StartUp::Headless();
    start.screen = ScreenFacts();
    start.screen->resolutions = std::move(resolutions);
    start.screen->isFullScreen = isFullScreen;
    return start;
}

// Leaves the drag open, so a setting that waits for the end of it must not change before LetGo is
// called.
void Drag(Slider& slider, float to)
{
    Notifications::Send<BeginDragHandler>(slider.object, Pointer());
    slider.Value(to);
}
void LetGo(Slider& slider) { Notifications::Send<EndDragHandler>(slider.object, Pointer()); }

}

TEST(Quality, FallsAfterSomeSlowSeconds)
{
    StartUp slow = StartUp::Headless();
    // At 0.1 seconds a frame, 40 frames are 4 seconds, still too short for a fall. After 5.5
    // seconds the level has fallen by one, not more. Another 15 seconds take it to 0.
    slow.frameDelta = 0.1;
    TestGame game("- {name: Guard, components: [DecreaseQualityLevelOnLowFps]}\n", slow);
    Quality::Level(2);
    game.Frames(40);
    EXPECT_EQ(Quality::Level(), 2);
    game.Frames(15);
    EXPECT_EQ(Quality::Level(), 1);
    game.Frames(150);
    EXPECT_EQ(Quality::Level(), 0);
}

TEST(QualityLevelSlider, ChangesTheLevelWhenLetGo)
{
    UiGame game(R"(
- {name: Canvas, components: [Canvas], children: [{name: Slider, id: slider, components: [
    UiImage, Slider: {onValueChanged: [{target: $quality, call: SetQualityLevel, pass: true}]}]}]}
- {name: Name, id: name, components: [UiText, GenericTextDisplayer]}
- name: Quality
  id: quality
  active: false
  components: [QualityLevelSlider: {slider: $slider/Slider, levelNameDisplayer: $name/GenericTextDisplayer,
    levelRangeMin: 1, levelNames: [{defaultText: Low}, {defaultText: Middle}]}]
)");
    // The component stays inactive until the level lies below its range and the recorder listens.
    // Activating it then raises the level to 1 and logs why.
    Quality::Level(0);
    LogRecorder log;
    game.Find("Quality")->Active(true);
    EXPECT_EQ(Quality::Level(), 1);
    EXPECT_TRUE(log.Contains("Current quality level 0 (Low) is out of QualityLevelSlider range (1~999)."));

    int changes = 0;
    const EventToken token =
        game.Get<QualityLevelSlider>("Quality")->qualityLevelChangedBySet.Add([&](int) { ++changes; });
    Slider& slider = *game.Get<Slider>("Slider");
    auto* name = game.Get<TextDisplayer>("Name");
    EXPECT_EQ(slider.Value(), 1);
    Drag(slider, 2);
    // Names are looked up by level: 0 is Low and 1 is Middle. Level 2 has no name and gets a
    // made-up one.
    EXPECT_EQ(name->Text(), "Lv.2");
    EXPECT_EQ(Quality::Level(), 1);
    LetGo(slider);
    EXPECT_EQ(Quality::Level(), 2);
    // The handle goes away and returns within one drag. The level let go is the one already in
    // force, so no second change is told.
    Drag(slider, 1);
    slider.Value(2);
    LetGo(slider);
    EXPECT_EQ(changes, 1);
}

TEST(ResolutionSlider, OffersWhatFitsTheScreen)
{
    // 1920 x 1080 is offered three times: at 60000 / 1001, about 59.94 a second, at 60, and once
    // more by the loop below at i = 12. The entry chosen for the present size must be one with a
    // rate of 60.
    std::vector<Resolution> offered{
        {1920, 1080, 60000, 1001}, {1920, 1080, 60, 1}, {1024, 768}, {1680, 1050}};
    for (int i = 1; i <= 20; ++i)
        offered.push_back({160 * i / 2 * 2, 90 * i / 2 * 2});
    UiGame game(R"(
- {name: Canvas, components: [Canvas], children: [{name: Slider, id: slider, components: [
    UiImage, Slider: {onValueChanged: [{target: $resolution, call: ResolutionIndex, pass: true}]}]}]}
- {name: Text, id: text, components: [UiText, GenericTextDisplayer]}
- name: Resolution
  id: resolution
  components: [ResolutionSlider: {slider: $slider/Slider, resolutionTextDisplayer: $text/GenericTextDisplayer}]
)",
        WithScreen(offered));
    auto* slider = game.Get<ResolutionSlider>("Resolution");
    auto* text = game.Get<TextDisplayer>("Text");
    EXPECT_EQ(slider->Resolutions().size(), 20u) << "the smallest is left out";
    EXPECT_EQ(text->Text(), "1920 x 1080");
    EXPECT_EQ(slider->Resolutions()[int(slider->ResolutionIndex())].RefreshRate(), 60);

    Slider& handle = *game.Get<Slider>("Slider");
    // Index 0 is now 320 x 180, as 160 x 90 was left out. The text changes during the drag, while
    // the screen keeps its width until the handle is let go.
    Drag(handle, 0);
    game.Frames();
    EXPECT_EQ(text->Text(), "320 x 180");
    EXPECT_EQ(Screen::Width(), 1920);
    LetGo(handle);
    game.Frames(2);
    EXPECT_EQ(Screen::Width(), 320);

    Screen::IsFullScreen(true);
    game.Frames(2);
    // In full screen the list is made anew with sizes of 16 to 9 only, so 1024 x 768 and 1680 x
    // 1050 drop out.
    for (const Resolution& each : slider->Resolutions())
        EXPECT_EQ(each.width * 9, each.height * 16);
}

TEST(ScreenSize, DependsOnDeviceAndWindow)
{
    StartUp phone = WithScreen({{}});
    phone.screen->dotsPerInch = 326;
    phone.device = DeviceFacts();
    phone.device->model = "iPhone9,1";
    {
        TestGame game("- {name: Scale, active: false, components: [ScaleScreenResolution]}\n", phone);
        // The level is set first because the scaling is decided on activation. It halves the width
        // from 1920 to 960, and deactivating brings the old width back.
        Quality::Level(0);
        game.Find("Scale")->Active(true);
        game.Frames();
        EXPECT_EQ(Screen::Width(), 960);
        game.Find("Scale")->Active(false);
        game.Frames();
        EXPECT_EQ(Screen::Width(), 1920);
    }
    // Leaving full screen picks a smaller size for the window. 1920 x 1000 is less high but just
    // as wide as the screen, so 1280 x 720 is taken.
    TestGame game("- {name: Window, components: [FullScreenModeSwitcher]}\n",
        WithScreen({{1920, 1080}, {1920, 1000}, {1280, 720}}, true));
    Send(game.Find("Window"), "SwitchFullScreen");
    game.Frames();
    EXPECT_FALSE(Screen::IsFullScreen());
    EXPECT_EQ(Screen::Width(), 1280);
}
