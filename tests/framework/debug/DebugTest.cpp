/*
 * Checks the debugging helpers in headless scenes, by what they draw, record and set. TestPanel
 * stands in for a panel that a game would write, and notes its pressed buttons and the font size
 * it was drawn with. Input comes from scripts, while the motion line, the log console and the
 * button layout are read directly after some frames.
 */
#include "engine/system/App.h"
#include "framework/debug/EasyDebugGuiButton.h"
#include "framework/debug/GuiLogConsole.h"
#include "framework/debug/HistoryMotionDebugLine.h"
#include "tests/engine/ui/UiGame.h"

using namespace framework;

namespace {

// Draws a, b and c in one row and a label with d in the next, which gives the focus somewhere to
// go in both directions.
class TestPanel : public EasyDebugGui
{
public:
    std::string pressed;
    int fontSize = 0;

protected:
    void DrawDebugGUI() override
    {
        // Read while drawing, because the panel's own skin and text size apply there.
        fontSize = Gui::Skin().fontSize;
        for (const char* name : {"a", "b", "c"})
            if (Button(name))
                pressed += name;
        NewLine();
        Label("one");
        if (Button("d"))
            pressed += "d";
    }

    DESCRIBE(TestPanel, EasyDebugGui, ())
};

}

TEST(EasyDebugGui, IsUsedByMouseAndByKeys)
{
    UiGame game(R"(
- name: Panel
  components: [TestPanel: {gainFocusButton: Jump, horizontalAxis: Horizontal, verticalAxis: Vertical, submitButton: Submit}]
)");
    auto* panel = game.Get<TestPanel>("Panel");
    game.Play("- {frame: 1, move: [150, 1060]}\n- {frame: 2, mouse: 0}\n", 6);
    // The pointer is 1080 - 1060 = 20 from the top, in the first row. Taking the text also clears
    // it for the next check.
    EXPECT_EQ(std::exchange(panel->pressed, {}), "b");

    // Space gives the panel the focus. D is then held from frame 4 until the first frame of the
    // next script, about 37 frames, long enough for one repeat: from a to b to c.
    game.Play("- {frame: 1, key: Space}\n- {frame: 4, key: D, state: down}\n", 40);
    game.Play("- {frame: 1, key: D, state: up}\n- {frame: 20, key: Return}\n", 24);
    EXPECT_EQ(std::exchange(panel->pressed, {}), "c") << "one step at once, one after half a second";
    // The focus is still in the upper row. S moves it down, past the label, which cannot be
    // pressed.
    game.Play("- {frame: 1, key: S}\n- {frame: 20, key: Return}\n", 24);
    EXPECT_EQ(panel->pressed, "d");
}

TEST(EasyDebugGui, WearsItsOwnSkinButForTheSizeThatItAsksFor)
{
    UiGame game("- {name: Dressed, components: [TestPanel]}\n- {name: Plain, components: [TestPanel]}\n");
    auto *dressed = game.Get<TestPanel>("Dressed"), *plain = game.Get<TestPanel>("Plain");
    dressed->skin = Create<GuiSkinAsset>("skin", [](GuiSkinAsset& skin) { skin.fontSize = 31; });
    game.Frames();
    EXPECT_EQ(dressed->fontSize, 31);
    // The plain panel keeps the default size, so the other's skin does not carry over.
    EXPECT_EQ(plain->fontSize, GuiSkin().fontSize);
    // A size set on the panel itself goes before the 31 of its skin.
    dressed->overrideTextSize = 9;
    game.Frames();
    EXPECT_EQ(dressed->fontSize, 9);
}

TEST(HistoryMotionDebugLine, KeepsTheLastSecondOfTheWay)
{
    TestGame game("- {name: Fly, components: [HistoryMotionDebugLine]}\n");
    const auto* line = game.Get<HistoryMotionDebugLine>("Fly");
    for (int frame = 1; frame <= 200; ++frame) {
        line->transform->Position({float(frame), 0, 0});
        game.Frames();
    }
    // With time standing still, the 100 further frames neither add positions nor let old ones run
    // out.
    Time::Scale(0);
    game.Frames(100);
    // A second holds 60 frames, so the oldest position left is about 200 - 60 = 140.
    EXPECT_NEAR(line->HistoryPositions().front().x, 140, 1.5f);
    EXPECT_NEAR(line->HistoryPositions().size(), 60, 1);
}

TEST(GuiLogConsole, KeepsTheLatestLines)
{
    TestGame game("- {name: Console, components: [GuiLogConsole: {historyCount: 2}]}\n");
    LogRecorder quiet;
    auto* console = game.Get<GuiLogConsole>("Console");
    for (const char* line : {"one", "two"})
        Log::Info(line);
    Log::Error("three");
    game.Frames();
    // Three lines were logged and two are kept, so "one" is gone. The test stops here on another
    // count, since the lines are indexed next.
    ASSERT_EQ(console->LogStrings().size(), 2u);
    EXPECT_EQ(console->LogStrings()[0], "<color=white>two</color>");
    EXPECT_EQ(console->LogStrings()[1], "<color=red>three</color>");
    console->Enabled(false);
    Log::Info("four");
    EXPECT_EQ(console->LogStrings().size(), 2u);
}

TEST(DebugButtons, StandWhereTheyAreToldTo)
{
    TestGame game(R"(
- name: Buttons
  components: [EasyDebugGuiButtonLayout: {pivotPosition: BottomRight, pivotOffset: [10, 20], space: 5}, LockFrameRate]
  children: [{name: A, components: [EasyDebugGuiButton]}, {name: B, components: [EasyDebugGuiButton]}]
)");
    game.Frames();
    // Measured from the top left: 1920 - 10 - 200 = 1710 and 1080 - 20 - 50 = 1010. The next
    // button stands above it, higher by its height of 50 and the space of 5.
    EXPECT_EQ(game.Get<EasyDebugGuiButton>("A")->ScreenPlace(), Rect(1710, 1010, 200, 50));
    EXPECT_EQ(game.Get<EasyDebugGuiButton>("B")->ScreenPlace(), Rect(1710, 955, 200, 50));
    EXPECT_EQ(App::TargetFrameRate(), 30);
    // A negative rate is raised to 0. Switching the object off then leaves -1.
    Send(game.Find("Buttons"), "SetFrameRate", -5.0f);
    EXPECT_EQ(App::TargetFrameRate(), 0);
    game.Find("Buttons")->Active(false);
    EXPECT_EQ(App::TargetFrameRate(), -1);
}

TEST(TransitionManagerTester, ShowsAndHidesByKeysAndButtons)
{
    UiGame game(R"(
- {name: Card, id: card, components: [SimpleTransitionManager]}
- {name: Tester, components: [TransitionManagerTester: {transition: $card/SimpleTransitionManager}]}
)");
    const SceneObject* card = game.Find("Card");
    // The card is hidden from the start, before any key is pressed.
    EXPECT_FALSE(card->Active());
    game.Play("- {frame: 1, key: I}\n", 2);
    EXPECT_TRUE(card->Active());
    game.Play("- {frame: 1, key: O}\n", 2);
    EXPECT_FALSE(card->Active());
    // The button does the same as the key I.
    game.Play("- {frame: 1, move: [240, 1060]}\n- {frame: 2, mouse: 0}\n", 6);
    EXPECT_TRUE(card->Active());
}
