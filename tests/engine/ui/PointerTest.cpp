/*
 * Moves a scripted mouse or finger over overlapping images and checks which object is hit, which
 * notifications it gets and what the game itself still sees of the input. A hit starts at the
 * topmost object and passes up through its parents to one that listens, which is why the pictures
 * in the boxes, which listen to nothing, don't get in the way. Input that an object handles is
 * withheld from the game's Mouse calls. The tests tell the objects what to hear with Listen, run
 * frames with Play and then read the record with Heard.
 */
#include "engine/input/Input.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/graphics/UiImage.h"
#include "engine/ui/widgets/Selectable.h"
#include "tests/engine/ui/UiGame.h"

using namespace engine;

namespace {

// Two boxes side by side in a panel, each with a picture in it; what they hear depends on the test.
constexpr const char* boxes = R"(
- name: Canvas
  components: [Canvas]
  children:
  - name: Panel
    components: [UiImage, RectTransform: {sizeDelta: [800, 400]}]
    children:
    - name: Left
      components: [UiImage, RectTransform: {anchoredPosition: [-200, 0], sizeDelta: [200, 200]}]
      children: [{name: LeftPicture, components: [UiImage]}]
    - name: Right
      components: [UiImage, RectTransform: {anchoredPosition: [200, 0], sizeDelta: [200, 200]}]
      children: [{name: RightPicture, components: [UiImage]}]
)";
// Screen pixels, with the panel's middle at (960, 540). Left covers 660 to 860 and Right 1060 to
// 1260, so "leftEdge" is still inside Left and "panel" lies in the gap between the boxes.
const std::map<std::string, std::string> places{{"left", "[760, 540]"}, {"leftEdge", "[670, 540]"},
    {"right", "[1160, 540]"}, {"panel", "[960, 540]"}, {"away", "[10, 10]"}};

}

TEST(Pointers, TellWhatLiesBelowInOrder)
{
    struct Case
    {
        // What each object listens to; an empty text makes it deaf, so the notification goes on to
        // its parent.
        const char *left, *right, *panel;
        // Keys of the places above: where the button goes down, where the mouse goes next and
        // where it is let go.
        const char *press, *move, *release;
        const char* heard;
    };
    // A click needs press and release to lead to the same listener, not to the same picture: from
    // left to right both lead to Panel if the boxes are deaf, and it gets its click. Wandering off
    // in between doesn't matter. From "left" to "leftEdge" are 90 pixels, enough for a drag; the
    // mouse moves just once there, so "drag" is heard once.
    const Case cases[]{
        // Enter and exit go to the hit object and all around it, but not to what both have in common.
        {"enter exit", "enter exit", "enter exit", "left", "left", "right",
            "Left.enter Panel.enter Left.exit Right.enter"},
        {"down up click", "", "", "left", "left", "left", "Left.down Left.up Left.click"},
        {"down up click", "down up click", "", "left", "left", "right", "Left.down Left.up"},
        // What doesn't handle it lets the one around it have it.
        {"", "", "down up click", "left", "left", "right", "Panel.down Panel.up Panel.click"},
        {"click", "", "down up", "left", "left", "left", "Panel.down Panel.up Left.click"},
        {"click", "click", "", "left", "right", "left", "Left.click"},
        // Ten pixels make a drag; the pressed object gets its up when another one is dragged, and no click.
        {"down up click", "", "begin drag end", "left", "leftEdge", "leftEdge",
            "Left.down Left.up Panel.begin Panel.drag Panel.end"},
        {"down up click begin drag end", "", "", "left", "leftEdge", "leftEdge",
            "Left.down Left.begin Left.drag Left.up Left.click Left.end"},
        {"begin end", "enter", "", "left", "right", "away", "Right.enter Left.begin Left.end"},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.heard);
        UiGame game(boxes);
        game.Listen("Left", each.left);
        game.Listen("Right", each.right);
        game.Listen("Panel", each.panel);
        // Each step has a frame of its own, so the order of what is heard comes from the order of
        // the input.
        game.Play("- {frame: 1, move: " + places.at(each.press) + "}\n- {frame: 2, mouse: 0, state: down}\n" +
                "- {frame: 3, move: " + places.at(each.move) +
                "}\n- {frame: 4, move: " + places.at(each.release) + "}\n- {frame: 5, mouse: 0, state: up}\n",
            6);
        EXPECT_EQ(game.Heard(), each.heard);
    }
}

TEST(Pointers, AFlurryOfClicksSparesWhatItsFirstOneBringsUp)
{
    struct Case
    {
        int clicks;
        int frames; ///< From one to the next; 60 make a second.
        bool staysUp;
        const char* heard;
    };
    // The second click meets Panel, as Left is gone. After 10 frames it is ignored, after 24 it
    // counts. Six clicks 18 frames apart last 90 frames in all and are still ignored, so each
    // click starts the wait anew. When Left stays up, it hears both clicks, however quick they
    // are.
    for (const Case& each : {Case{2, 10, false, "Left.click"}, Case{6, 18, false, "Left.click"},
             Case{2, 24, false, "Left.click Panel.click"}, Case{2, 10, true, "Left.click Left.click"}})
    {
        SCOPED_TRACE(each.frames);
        UiGame game(boxes);
        game.Listen("Left", "click");
        game.Listen("Panel", "click");
        for (int click = 0; click < each.clicks; ++click) {
            // The script ends at frame 4 and the remaining frames pass idly, so each.frames is the
            // distance from one press to the next.
            game.Play("- {frame: 1, move: [760, 540]}\n- {frame: 2, mouse: 0, state: down}\n"
                      "- {frame: 4, mouse: 0, state: up}",
                each.frames);
            game.Find("Left")->Active(each.staysUp);
        }
        EXPECT_EQ(game.Heard(), each.heard);
    }
}

TEST(Pointers, AFingerEntersFirstAndLeavesLast)
{
    // Strings, not character pointers, so that the == below compares the text.
    for (const std::string end : {"Ended", "Cancelled"}) {
        SCOPED_TRACE(end);
        UiGame game(boxes);
        game.Listen("Left", "enter exit down up click");
        game.Play("- {frame: 1, touch: 0, phase: Began, pos: [760, 540]}\n- {frame: 3, touch: 0, phase: " +
                end + "}\n",
            2);
        // A finger doesn't hover before it touches, so enter comes in the same frame as down.
        EXPECT_EQ(game.Heard(), "Left.enter Left.down");
        EXPECT_TRUE(EventSystem::Current()->IsPointerOver(0));
        game.Frames(1);
        // A cancelled touch lets go of the box without a click.
        EXPECT_EQ(game.Heard(), end == "Ended" ? "Left.up Left.click Left.exit" : "Left.up Left.exit");
        EXPECT_TRUE(EventSystem::Current()->IsPointerOver(0)) << "in the frame in which it ends";
        game.Frames(1);
        EXPECT_FALSE(EventSystem::Current()->IsPointerOver(0));
    }
}

TEST(Pointers, TheMouseIsBackAtItsFirstUseAfterAFinger)
{
    for (const std::string use : {"scroll: 1", "mouse: 0", "mouse: 1"}) {
        SCOPED_TRACE(use);
        UiGame game(boxes);
        game.Listen("Left", "down scroll");
        // The script never moves the mouse, so its first use at frame 6 must already find the box.
        // That is the last frame played, and the checks below look at that very frame.
        game.Play("- {frame: 1, touch: 0, phase: Began, pos: [760, 540]}\n"
                  "- {frame: 2, touch: 0, phase: Ended}\n- {frame: 6, " +
                use + "}\n",
            6);
        EXPECT_FALSE(Input::MouseDown(0) || Input::MouseDown(1)) << "it belongs to the box";
        EXPECT_EQ(Input::MouseWheel(), Vec2());
    }
}

TEST(Pointers, MeetOnlyWhatStopsThem)
{
    UiGame game(R"(
- name: Low
  components: [Canvas: {sortingOrder: 0}]
  children: [{name: Below, components: [UiImage: {}, RectTransform: {sizeDelta: [400, 400]}]}]
- name: High
  components: [Canvas: {sortingOrder: 5}]
  children:
  - name: Group
    components: [CanvasGroup, Mask, RectTransform: {sizeDelta: [200, 200]}]
    children: [{name: Above, components: [UiImage: {}, RectTransform: {sizeDelta: [300, 300]}]}]
)");
    // Asks directly for the topmost object at a height of 540, the middle of the screen, without
    // any device input.
    auto at = [](float x) {
        SceneObject* hit = EventSystem::At({x, 540});
        return hit ? hit->Name() : "";
    };
    // Above covers 810 to 1110 but its mask lets through just 860 to 1060, and Below covers 760 to
    // 1160. So 1080 is on Above's rectangle and still meets Below.
    EXPECT_EQ(at(960), "Above");
    EXPECT_EQ(at(1080), "Below") << "outside of the mask";
    EXPECT_EQ(at(1300), "");

    auto& above = *TestGame::Get<UiImage>("Above");
    // From here on one thing is changed at a time, and undone where it would spoil the next check.
    above.RaycastTarget(false);
    EXPECT_EQ(at(960), "Below");
    above.RaycastTarget(true);
    TestGame::Get<CanvasGroup>("Group")->BlocksRaycasts(false);
    EXPECT_EQ(at(960), "Below");
    // A disabled group has no say, so its BlocksRaycasts, still false, no longer counts.
    TestGame::Get<CanvasGroup>("Group")->Enabled(false);
    EXPECT_EQ(at(960), "Above");
    above.Enabled(false);
    EXPECT_EQ(at(960), "Below");
    above.Enabled(true);
    auto& rect = *TestGame::Get<RectTransform>("Above");
    rect.Pivot({0.5f, 0});
    // With the pivot at its lower edge Above begins at 540 + 50 = 590, over the point asked for.
    // With the pivot at the top it reaches from 290 to 590 and covers it again.
    rect.AnchoredPosition({0, 50});
    EXPECT_EQ(at(960), "Below");
    game.Frames(1);
    rect.Pivot({0.5f, 1});
    EXPECT_EQ(at(960), "Above") << "it hangs from its pivot";
    // Its top is now at 1040 and its lower edge at 740, well above the point.
    rect.AnchoredPosition({0, 500});
    EXPECT_EQ(at(960), "Below");
    TestGame::Get<Canvas>("Low")->Enabled(false);
    EXPECT_EQ(at(960), "");
}

// A click on a button must neither place a prop nor send the player walking.
TEST(Pointers, APressOnAWidgetIsNoPressToTheGame)
{
    struct Case
    {
        const char* handles;
        bool belongsToGame;
    };
    // Listening for a press, a click or a drag claims the button for the interface; just noticing
    // the pointer doesn't.
    for (const Case& each :
        {Case{"down", false}, Case{"click", false}, Case{"drag", false}, Case{"enter", true}, Case{"", true}})
    {
        SCOPED_TRACE(each.handles);
        UiGame game(boxes);
        game.Listen("Left", each.handles);
        game.Play("- {frame: 1, move: [760, 540]}\n- {frame: 2, mouse: 0, state: down}\n", 2);
        EXPECT_EQ(Input::MouseDown(0), each.belongsToGame);
        EXPECT_TRUE(Input::Down(KeyCode::Mouse0)) << "the bare device still tells";
        // The claim must last as long as the button is held, not just in the frame of the press.
        game.Frames(1);
        EXPECT_EQ(Input::MouseHeld(0), each.belongsToGame);
    }
}

TEST(Pointers, TheWheelOverAListIsNotTheGames)
{
    UiGame game(boxes);
    game.Listen("Left", "scroll");
    // Stops after the first scroll, over Left. The second one comes over the bare panel, where
    // nobody listens for it, and so reaches the game.
    game.Play("- {frame: 1, move: [760, 540]}\n- {frame: 2, scroll: 1}\n- {frame: 3, move: [960, 540]}\n"
              "- {frame: 4, scroll: 1}\n",
        2);
    EXPECT_EQ(game.Heard(), "Left.scroll");
    EXPECT_EQ(Input::MouseWheel(), Vec2());
    game.Frames(2);
    EXPECT_EQ(game.Heard(), "");
    EXPECT_EQ(Input::MouseWheel(), (Vec2{0, 1}));
}

TEST(Pointers, AnElementThatMovesInTheTreeKeepsItsHover)
{
    UiGame game(boxes);
    game.Listen("Left", "enter exit");
    game.Listen("Panel", "enter exit");
    game.Play("- {frame: 1, move: [760, 540]}\n", 2);
    EXPECT_EQ(game.Heard(), "Left.enter Panel.enter");
    // Puts Left behind Right in the list of children, with the pointer still on it; nobody may
    // hear of that.
    TestGame::Find("Left")->SiblingIndex(1);
    game.Frames(1);
    TestGame::Find("Left")->SetParent(TestGame::Find("Canvas"));
    game.Frames(1);
    // Left now hangs beside Panel instead of in it, so Panel is no longer around what is hit and
    // gets its exit. Left stays under the pointer and hears neither exit nor enter.
    EXPECT_EQ(game.Heard(), "Panel.exit");
}
