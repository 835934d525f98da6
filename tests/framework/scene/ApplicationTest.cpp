/*
 * Checks what a scene can do to the running game as a whole: bring in further scenes, stop time
 * and input, and hear of focus, pause and links. Each test drives the game from outside, through
 * files, recorded keys or calls to the frame loop, and then looks at global state. Some of that
 * state outlasts a test, so the content folder and the driver are put back at the end.
 */
#include "engine/frame/Frame.h"
#include "engine/system/App.h"
#include "framework/scene/HangOnGame.h"
#include "framework/scene/InitializationScenesLoader.h"
#include "tests/engine/ui/UiGame.h"

using namespace framework;

TEST(InitializationScenes, JoinTheSceneTheGameStartedWith)
{
    TestGame game("- {name: Started}\n");
    const std::string folder = Files::Join(Files::DataFolder(), "content");
    Files::WriteText(Files::Join(folder, "resources/initialization_scenes.yaml"),
        "$type: InitializationScenesLoader\nsceneNames: [Initialization]\n");
    Files::WriteText(
        Files::Join(folder, "scenes/Initialization.yaml"), "$type: Scene\nobjects: [{name: Added}]\n");
    Assets::ContentFolder(folder);
    const Scene started = Scenes::Active();
    // The second round shows that loading again adds no second copy: the count stays at 2 and the
    // started scene stays the active one.
    for (int i = 0; i < 2; ++i) {
        InitializationScenesLoader::LoadInitializationScenes();
        game.Frames();
        EXPECT_EQ(Scenes::Count(), 2);
        EXPECT_EQ(Scenes::Active(), started);
        EXPECT_TRUE(Scenes::IsLoaded("Initialization"));
    }
    Assets::ContentFolder("");
}

TEST(HangOnGame, HoldsTimeAndDevicesUntilAllLetGo)
{
    UiGame game(R"(
- {name: Canvas, components: [Canvas], children: [{name: Play, components: [UiImage, Button]}]}
- {name: Pause, active: false, components: [HangOnGame]}
- {name: Freeze, active: false, components: [HangOnGame: {disableUiInput: false}]}
)");
    game.Listen("Play", "submit");
    EventSystem::Current()->Selected(game.Find("Play"));
    game.Find("Pause")->Active(true);
    game.Find("Freeze")->Active(true);
    game.Play("- {frame: 1, key: Return}\n", 3);
    // While Pause is active the selection is empty, so Return has no button to submit.
    EXPECT_EQ(game.Heard(), "");
    EXPECT_EQ(UiGame::Selected(), "");
    EXPECT_EQ(Time::Scale(), 0);
    game.Find("Pause")->Active(false);
    // Freeze still holds time but was told to leave input alone, so letting go of Pause is enough
    // to bring the selection back. Time runs again only after the last holder has let go.
    EXPECT_EQ(UiGame::Selected(), "Play");
    game.Play("- {frame: 1, key: Return}\n", 3);
    EXPECT_EQ(game.Heard(), "Play.submit");
    EXPECT_EQ(Time::Scale(), 0);
    game.Find("Freeze")->Active(false);
    game.Frames();
    EXPECT_EQ(Time::Scale(), 1);
}

TEST(Application, IsWithinReachOfScenes)
{
    struct Browser : AppDriver
    {
        std::string opened;
        std::string ClipboardText() override { return ""; }
        void ClipboardText(const std::string&) override {}
        bool OpenUrl(const std::string& url) override { return opened = url, true; }
    } browser;
    TestGame game(R"(
- name: Window
  components:
  - ApplicationEventTrigger:
      onApplicationLoseFocus: [{target: $log, call: LogWarning, value: left}]
      onApplicationExitPause: [{target: $log, call: Log, value: 3}]
- {name: Log, id: log, components: [DebugFunctions, ApplicationFunctions]}
)");
    App::driver = &browser;
    LogRecorder log;
    // Focus is given first so that there is some to lose. Only losing focus and leaving the pause
    // have listeners here, so four calls make two log lines.
    FrameLoop::Focus(true);
    FrameLoop::Focus(false);
    FrameLoop::Pause(true);
    FrameLoop::Pause(false);
    ASSERT_EQ(log.Lines().size(), 2u);
    EXPECT_EQ(log.Lines()[0].message, "left");
    EXPECT_EQ(log.Lines()[0].kind, LogKind::Warning);
    EXPECT_EQ(log.Lines()[1].message, "3");
    EXPECT_NE(log.Lines()[1].context.find("Log"), std::string::npos);
    Send(game.Find("Log"), "OpenUrl", "page");
    EXPECT_EQ(browser.opened, "page");
    Send(game.Find("Log"), "OpenUrl", Ref<TextFile>());
    EXPECT_EQ(browser.opened, "page") << "a file that has gone opens nothing";
    // The driver is a local object, so the global pointer to it must not outlive this test.
    App::driver = nullptr;
}
