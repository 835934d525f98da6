/*
 * Plays scripted mouse, keyboard, pad and touch input into a small menu and checks which button is
 * selected, what it hears and which state it shows. A script's frames count from the call of Play,
 * which runs the given number of frames; what is left of the script goes on in later frames.
 * Listen names the notifications to record for an object, and Heard returns those that came since
 * it was last asked. Screen positions follow from a 1920 x 1080 screen with the canvas's origin at
 * (960, 540), so First lies at (960, 740).
 */
#include "engine/input/Input.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/events/InputModule.h"
#include "engine/ui/widgets/Button.h"
#include "tests/engine/ui/UiGame.h"

using namespace engine;

namespace {

// Three buttons below each other; the second opens a page with another one, and that one ends in "Done".
constexpr const char* menu = R"(
- name: Canvas
  components: [Canvas]
  children:
  - name: First
    id: first
    components:
    - UiImage
    - RectTransform: {anchoredPosition: [0, 200]}
    - Button
  - name: Second
    components:
    - UiImage
    - RectTransform: {anchoredPosition: [0, 0]}
    - Button: {onClick: [{target: $page, call: Active, value: true}, {target: $inner, call: Select}]}
  - name: Third
    components:
    - UiImage
    - RectTransform: {anchoredPosition: [20, -200]}
    - Button
  - name: Page
    id: page
    active: false
    components: [UiImage: {}, RectTransform: {anchoredPosition: [500, 0], sizeDelta: [300, 300]}]
    children:
    - name: Inner
      id: inner
      components: [UiImage, Button: {onClick: [{target: $done, call: Active, value: true}]}]
- {name: Done, id: done, active: false}
)";

// Needs a running game, as the current event system is used unchecked. Any object can be selected,
// even one without a Selectable, such as Page.
void Select(const std::string& name) { EventSystem::Current()->Selected(TestGame::Find(name)); }

}

TEST(Menu, EndsInTheSamePlaceByPointerKeysPadAndFinger)
{
    // Each way activates Second and then Inner. The click on Second switches the page on before it
    // selects Inner, so Inner is already active when it gets the selection. The stick goes back to
    // 0 after one frame, so it makes a single step.
    const char* const ways[]{
        "- {frame: 2, click: Second}\n- {frame: 6, click: Page/Inner}\n",
        "- {frame: 2, key: S}\n- {frame: 4, key: Return}\n- {frame: 6, key: Return}\n",
        "- {frame: 1, connect: 0}\n- {frame: 2, pad: 0, axis: LeftY, value: -1}\n"
        "- {frame: 3, pad: 0, axis: LeftY, value: 0}\n- {frame: 4, pad: 0, button: South}\n"
        "- {frame: 6, pad: 0, button: South}\n",
        "- {frame: 2, touch: 0, phase: Began, pos: [960, 540]}\n- {frame: 4, touch: 0, phase: Ended}\n"
        "- {frame: 6, touch: 0, phase: Began, pos: [1460, 540]}\n- {frame: 8, touch: 0, phase: Ended}\n",
    };
    for (const char* way : ways) {
        SCOPED_TRACE(way);
        UiGame game(menu);
        // Keys and pad move on from what is selected, so they need a place to start; from First
        // one step down leads to Second.
        Select("First");
        game.Play(way, 10);
        EXPECT_TRUE(TestGame::Find("Done")->Active());
        EXPECT_EQ(UiGame::Selected(), "Inner");
    }
}

TEST(Menu, MovesAtOnceThenAfterHalfASecondThenTenTimesASecond)
{
    UiGame game(menu);
    game.Listen("First", "select");
    // Explicit with four empty targets: no move leads away, so First stays selected and hears
    // every repeat.
    TestGame::Get<Button>("First")->Navigation({NavigationMode::Explicit, false, {}, {}, {}, {}});
    std::vector<int> frames;
    // Lives outside the loop because the handler reads it by reference to note when it was called.
    int frame = 0;
    auto& events = *TestGame::Get<NotificationEvents>("First");
    const EventToken token = events.onMove.Add([&](Vec2 direction) {
        EXPECT_EQ(direction, (Vec2{1, 0})) << "only the stronger axis counts";
        frames.push_back(frame);
    });
    Select("First");
    // Runs no frame yet, so the script's frame 1 is the first turn of the loop below and both
    // counts agree.
    game.Play("- {frame: 1, connect: 0}\n- {frame: 1, pad: 0, axis: LeftX, value: 0.95}\n"
              "- {frame: 1, pad: 0, axis: LeftY, value: 0.3}\n",
        0);
    for (frame = 1; frame <= 50; ++frame)
        game.Frames(1);
    // At 60 frames a second, half a second is 30 frames, 1 + 30 = 31, and a tenth is 6. The next
    // move would come at 55, after the loop has ended.
    EXPECT_EQ(frames, (std::vector<int>{1, 31, 37, 43, 49}));
}

TEST(Menu, AutomaticNavigationTakesTheNearAndStraight)
{
    UiGame game(menu);
    auto& first = *TestGame::Get<Button>("First");
    auto& second = *TestGame::Get<Button>("Second");
    auto& third = *TestGame::Get<Button>("Third");
    // Gives an empty name when there is nowhere to go, so both outcomes compare as text.
    auto next = [](const Selectable& from, Vec2 direction) {
        const Selectable* found = from.Next(direction);
        return found ? found->Name() : "";
    };
    // Second is 200 straight below, Third is 400 below and 20 to the side. Inner is out of the
    // question while its page is off.
    EXPECT_EQ(next(first, Vec2::Down), "Second");
    EXPECT_EQ(next(first, Vec2::Up), "");
    first.navigation.wrapAround = true;
    EXPECT_EQ(next(first, Vec2::Up), "Third");

    // The next checks take Second out in two ways, by locking it and by mode None; either way the
    // search goes on to Third.
    second.Interactable(false);
    EXPECT_EQ(next(first, Vec2::Down), "Third");
    second.Interactable(true);
    second.navigation.mode = NavigationMode::None;
    EXPECT_EQ(next(first, Vec2::Down), "Third");
    second.navigation.mode = NavigationMode::Horizontal;
    EXPECT_EQ(next(second, Vec2::Down), "");

    // The second of the four targets is the one for down.
    first.Navigation({NavigationMode::Explicit, false, {}, &third, {}, {}});
    EXPECT_EQ(next(first, Vec2::Down), "Third");
    third.object->Active(false);
    // An explicit target is final: no automatic search steps in when it can't be used.
    EXPECT_EQ(next(first, Vec2::Down), "") << "a target that is off leads nowhere";
}

TEST(Menu, SelectionTellsTheOldOneFirst)
{
    UiGame game(menu);
    for (const char* name : {"First", "Second", "Third"})
        game.Listen(name, "select deselect");
    EventSystem& events = *EventSystem::Current();
    Select("First");
    // Selecting what is already selected tells nobody, hence the single "select" below.
    Select("First");
    EXPECT_EQ(game.Heard(), "First.select");

    // What is asked for meanwhile comes right after.
    const EventToken token =
        TestGame::Get<NotificationEvents>("Second")->onSelect.Add([] { Select("Third"); });
    Select("Second");
    // Second has heard its own "select" before the request from inside that handler takes it away
    // again, so each object hears a complete pair and in order.
    EXPECT_EQ(game.Heard(), "First.deselect Second.select Second.deselect Third.select");

    // Switching an object off leaves it selected; destroying it is what ends the selection.
    TestGame::Find("Third")->Active(false);
    EXPECT_EQ(UiGame::Selected(), "Third");
    Destroy(TestGame::Find("Third"));
    game.Frames(1);
    EXPECT_EQ(events.Selected(), nullptr);

    Select("First");
    game.Play("- {frame: 1, move: [100, 100]}\n- {frame: 2, mouse: 0}\n", 3);
    EXPECT_EQ(events.Selected(), nullptr) << "a press beside it";

    // What lies on the selected one is no place beside it.
    TestGame::Get<Selectable>("Inner")->navigation.mode = NavigationMode::None;
    TestGame::Find("Page")->Active(true);
    // Inner lies on Page and has mode None, so the click at (1460, 540) neither selects Inner nor
    // clears the selection of Page, which is around it.
    Select("Page");
    game.Play("- {frame: 1, move: [1460, 540]}\n- {frame: 2, mouse: 0}\n", 4);
    EXPECT_EQ(UiGame::Selected(), "Page");
}

TEST(Menu, FreezesAndGoesOn)
{
    UiGame game(menu);
    game.Listen("First", "up exit click");
    Select("Second");
    // Stops after frame 3 with the button held down on First. The release at frame 5 and the click
    // at 7 fall into the frozen time, the click at 12 after it.
    game.Play("- {frame: 1, move: [960, 740]}\n- {frame: 2, mouse: 0, state: down}\n"
              "- {frame: 5, mouse: 0, state: up}\n- {frame: 7, mouse: 0}\n- {frame: 12, mouse: 0}\n",
        3);
    EventSystem& events = *EventSystem::Current();
    InputModule* module = events.Module();
    // Has to be read before Deactivate, which clears the selection. It is First by now, because
    // the press moved the selection there from Second.
    const Ref<SceneObject> before = events.Selected();
    module->Deactivate();
    module->Enabled(false);
    // The held press is let go without a click, so no button stays pressed while the input is
    // frozen.
    EXPECT_EQ(game.Heard(), "First.up First.exit");
    EXPECT_EQ(events.Selected(), nullptr);
    // Runs up to frame 10, past both inputs that must go unheard.
    game.Frames(7);
    EXPECT_EQ(game.Heard(), "") << "no device reaches the user interface";
    EXPECT_EQ(events.Module(), module);

    module->Enabled(true);
    module->Activate();
    // Activate doesn't bring the old selection back, so it is set by hand.
    events.Selected(before);
    EXPECT_EQ(UiGame::Selected(), "First");
    game.Frames(5);
    EXPECT_EQ(game.Heard(), "First.up First.click");
}

TEST(Menu, ShowsTheStateOfItsButtons)
{
    using State = Selectable::State;
    UiGame game(menu);
    auto& button = *TestGame::Get<Button>("First");
    auto& image = *TestGame::Get<UiImage>("First");
    EXPECT_EQ(button.ShownState(), State::Normal);
    game.Play("- {frame: 1, move: [960, 740]}\n- {frame: 3, mouse: 0, state: down}\n"
              "- {frame: 5, mouse: 0, state: up}\n",
        2);
    EXPECT_EQ(button.ShownState(), State::Highlighted);
    game.Frames(1);
    EXPECT_EQ(button.ShownState(), State::Pressed);
    game.Frames(2);
    // The pointer is still on the button, but the press has selected it, and Selected wins over
    // Highlighted.
    EXPECT_EQ(button.ShownState(), State::Selected);
    // The state changes at once, the tint takes some frames to get there.
    game.Frames(10);
    EXPECT_EQ(image.Tint(), button.colors.selected);

    // A group that locks its widgets shows in the same frame, and a submit of a locked one does nothing.
    int clicks = 0;
    const EventToken token = button.onClick.Add([&] { ++clicks; });
    auto* group = TestGame::Find("Canvas")->Add<CanvasGroup>();
    group->Interactable(false);
    EXPECT_FALSE(button.IsInteractable());
    // Interactable is the button's own switch, which the group leaves alone; IsInteractable also
    // counts the groups around it.
    EXPECT_TRUE(button.Interactable());
    Notifications::Send<SubmitHandler>(button.object);
    EXPECT_EQ(clicks, 0);
    game.Frames(10);
    EXPECT_EQ(image.Tint(), button.colors.disabled);
    group->Interactable(true);
    Notifications::Send<SubmitHandler>(button.object);
    EXPECT_EQ(clicks, 1);
    // A submit has no release, so the button shows Pressed for a short while and goes back by
    // itself, here within 7 frames.
    EXPECT_EQ(button.ShownState(), State::Pressed);
    game.Frames(7);
    EXPECT_EQ(button.ShownState(), State::Selected);
}

TEST(Menu, KeepsAKeyForWhatIsSelectedWhileItsDefaultButtonIsLocked)
{
    UiGame game(R"(
- name: Canvas
  components: [Canvas]
  children:
  - {name: Goods, components: [UiImage, RectTransform: {anchoredPosition: [0, 200]}, Button]}
  - {name: Done, components: [UiImage, Button, DefaultButton]}
)");
    game.Listen("Goods", "submit");
    game.Listen("Done", "submit");
    Select("Goods");
    // Space goes to the selected Goods. Return goes to the default button Done, and to Goods when
    // Done is locked.
    constexpr const char* bothKeys = "- {frame: 1, key: Space}\n- {frame: 4, key: Return}\n";
    game.Play(bothKeys, 6);
    EXPECT_EQ(game.Heard(), "Goods.submit Done.submit");
    TestGame::Get<Button>("Done")->Interactable(false);
    game.Play(bothKeys, 6);
    EXPECT_EQ(game.Heard(), "Goods.submit Goods.submit");
}
