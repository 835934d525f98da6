/*
 * Drives sliders, scroll views, input fields and dropdowns both by direct calls and by scripted
 * pointer and keys. Scripts are often played in parts: Play runs the first frames, the test checks
 * the state halfway, and further calls of Frames carry out the remaining steps. What the widgets
 * announce is gathered in local variables through event tokens, which are held until the test
 * ends. Pointer positions count from the bottom left of a 1920 by 1080 screen, so an object in the
 * middle of the canvas is at 960, 540.
 */
#include "engine/system/App.h"
#include "engine/ui/widgets/Dropdown.h"
#include "engine/ui/widgets/InputField.h"
#include "engine/ui/widgets/ScrollView.h"
#include "engine/ui/widgets/Slider.h"
#include "tests/engine/ui/UiGame.h"

using namespace engine;

TEST(Slider, TellsOfEveryOtherValue)
{
    UiGame game(R"(
- name: Canvas
  components: [Canvas]
  children:
  - name: Slider
    components:
    - UiImage
    - RectTransform: {sizeDelta: [200, 40]}
    - Slider: {handle: $handle, minimum: 0, maximum: 10}
    children:
    - {name: Handle, id: handle, components: [RectTransform: {sizeDelta: [20, 40]}]}
)");
    auto& slider = *TestGame::Get<Slider>("Slider");
    std::vector<float> heard;
    const EventToken token = slider.onValueChanged.Add([&](float value) { heard.push_back(value); });
    // Hands over the values heard so far and clears them, so each check sees only the news since
    // the last one.
    auto take = [&heard] { return std::exchange(heard, {}); };
    // The second 4 changes nothing and is not told, and 99 is cut to the maximum of 10.
    slider.Value(4);
    slider.Value(4);
    slider.Value(99);
    EXPECT_EQ(take(), (std::vector<float>{4, 10}));
    // Lowering the maximum below the value of 10 pulls the value along, and that is told too.
    slider.Maximum(8);
    EXPECT_EQ(take(), (std::vector<float>{8}));
    // A step is a tenth of the range: 8 - 0.8 = 7.2.
    slider.OnMove({-1, 0});
    EXPECT_FLOAT_EQ(slider.Value(), 7.2f);
    // Switching to whole numbers rounds the present value at once, without waiting for the next
    // change.
    slider.WholeNumbers(true);
    EXPECT_EQ(slider.Value(), 7);
    slider.OnMove({1, 0});
    EXPECT_EQ(slider.Value(), 8);
    // At the maximum the handle's centre stands at the end of the slider, half of its 200 units
    // right of the middle of the screen.
    EXPECT_EQ(TestGame::Get<RectTransform>("Handle")->Position().x, 960 + 100);
    take();

    // Pressed in the middle, and dragged a quarter of its length without waiting for a longer way.
    slider.WholeNumbers(false);
    game.Play("- {frame: 1, move: [960, 540]}\n- {frame: 2, mouse: 0, state: down}\n"
              "- {frame: 3, move: [965, 540]}\n- {frame: 4, move: [1010, 300]}\n",
        2);
    // The press alone sets the value: the middle of 0 to 8 is 4.
    EXPECT_EQ(take(), (std::vector<float>{4}));
    game.Frames(1);
    // 5 of 200 units are worth 5 / 200 * 8 = 0.2, so even this short drag counts.
    EXPECT_EQ(take(), (std::vector<float>{4.2f}));
    game.Frames(1);
    // 50 units from the middle add 2. The pointer's height of 300 is far off the slider, but a
    // drag that has begun goes on.
    EXPECT_EQ(take(), (std::vector<float>{6}));
}

TEST(ScrollView, StopsAtTheEnds)
{
    UiGame game(R"(
- name: Canvas
  components: [Canvas]
  children:
  - name: View
    components: [UiImage: {}, Mask: {}, RectTransform: {sizeDelta: [200, 100]}, ScrollView: {content: $content}]
    children:
    - name: Content
      id: content
      components: [RectTransform: {sizeDelta: [200, 500], anchorMin: [0.5, 1], anchorMax: [0.5, 1], pivot: [0.5, 1]}]
)");
    auto& view = *TestGame::Get<ScrollView>("View");
    auto& content = *TestGame::Get<RectTransform>("Content");
    // Vertical 1 is the top and 0 the bottom. The content is as wide as the view, so horizontally
    // there is nowhere to go.
    EXPECT_EQ(view.NormalizedPosition(), (Vec2{0, 1}));
    // The content can travel 500 - 100 = 400 units, and a position of 0.25 leaves (1 - 0.25) * 400
    // = 300 of them above the view.
    view.VerticalPosition(0.25f);
    EXPECT_EQ(content.AnchoredPosition(), (Vec2{0, 300}));
    content.AnchoredPosition({0, 100});
    EXPECT_FLOAT_EQ(view.VerticalPosition(), 0.75f);

    game.Play("- {frame: 1, move: [960, 540]}\n- {frame: 2, scroll: -1}\n- {frame: 3, scroll: 20}\n"
              "- {frame: 4, mouse: 0, state: down}\n- {frame: 5, move: [960, 580]}\n"
              "- {frame: 6, move: [960, 620]}\n- {frame: 7, mouse: 0, state: up}\n",
        2);
    // One notch down moved the content 60 units on from 100.
    EXPECT_EQ(content.AnchoredPosition(), (Vec2{0, 160}));
    game.Frames(1);
    // Twenty notches up would go far past the start, so the content stops at 0.
    EXPECT_EQ(content.AnchoredPosition(), (Vec2{0, 0}));
    game.Frames(3);
    EXPECT_GT(content.AnchoredPosition().y, 30);
    // Taken after frame 6, with the button still down. It is let go in the first of the next 300
    // frames, so the further way comes from the roll alone.
    const float released = content.AnchoredPosition().y;
    game.Frames(300);
    EXPECT_GT(content.AnchoredPosition().y, released + 20) << "it rolls on";
    EXPECT_LE(content.AnchoredPosition().y, 400.01f);
    EXPECT_EQ(view.Velocity(), Vec2());
}

TEST(ScrollView, ContentThatShrinksIsNeverLeftOutOfSight)
{
    UiGame game(R"(
- name: Canvas
  components: [Canvas]
  children:
  - name: View
    components: [RectTransform: {sizeDelta: [300, 100]}, ScrollView: {content: $shelf, horizontal: true, vertical: false}]
    children:
    - name: Shelf
      id: shelf
      components:
      - RectTransform: {anchorMin: [0, 0], anchorMax: [0, 1], pivot: [0, 0.5], sizeDelta: [100, 0]}
      - HorizontalGroup: {controlWidth: true}
      - SizeFitter: {fitWidth: true, fitHeight: false}
      children:
      - {name: Things, components: [LayoutElement: {preferred: [1000, 100]}]}
      - {name: More things, components: [LayoutElement: {preferred: [200, 100]}]}
)");
    const auto& shelf = *game.Get<RectTransform>("Shelf");
    game.Frames();
    game.Get<ScrollView>("View")->HorizontalPosition(1);
    // The fitter widens the shelf to 1000 + 200 = 1200, and the view shows 300 of it, so its right
    // end is at -900.
    EXPECT_EQ(shelf.AnchoredPosition().x, -900);
    const struct
    {
        const char* taken;
        // Without the 200 wide element, 1000 - 300 leaves -700. With only that one the shelf is
        // narrower than the view and returns to 0.
        float left;
    } cases[] = {{"More things", -700}, {"Things", 0}};
    for (const auto& [taken, left] : cases) {
        game.Find(taken)->Active(false);
        // Brings back the element taken in the first case, so that each case lacks just one.
        game.Find("More things")->Active(taken != std::string("More things"));
        game.Frames(1);
        EXPECT_EQ(shelf.AnchoredPosition().x, left) << "in the same frame";
    }
}

TEST(InputField, IsWrittenAndSubmitted)
{
    UiGame game(R"(
- name: Canvas
  components: [Canvas]
  children:
  - name: Field
    components: [UiImage: {}, InputField: {text: old, display: $display, placeholder: $hint, mostCharacters: 6}]
    children:
    - {name: Display, id: display, components: [UiText]}
    - {name: Hint, id: hint, components: [UiText: {text: your name}]}
)");
    auto& field = *TestGame::Get<InputField>("Field");
    std::string heard;
    int refusals = 0;
    // The mark after each text would show a second submission.
    const EventToken token = field.onSubmitted.Add([&](std::string text) { heard += text + "!"; });
    const EventToken full = field.onFull.Add([&] { ++refusals; });
    EXPECT_FALSE(TestGame::Get<UiText>("Hint")->Enabled());

    // The first click marks the old text, so typing replaces it.
    game.Play("- {frame: 1, click: Field}\n- {frame: 4, type: 小夜è}\n- {frame: 5, key: Left}\n"
              "- {frame: 6, key: Backspace}\n- {frame: 7, type: 夜long}\n- {frame: 8, type: x}\n"
              "- {frame: 10, key: Return}\n",
        9);
    // Nine frames have run, and Return comes in the tenth.
    EXPECT_TRUE(field.IsEditing());
    // Left and Backspace remove the 夜 before è, which leaves two characters and room for four. Of
    // "夜long" the g is cut, and the x that follows finds no room at all. Characters are counted
    // here, not bytes.
    EXPECT_EQ(field.Text(), "小夜lonè") << "six characters, however many come at once";
    EXPECT_EQ(refusals, 2) << "for what was cut, and for what came when it was full";
    EXPECT_EQ(TestGame::Get<UiText>("Display")->Text(), field.Text());
    EXPECT_EQ(heard, "");
    game.Frames(1);
    EXPECT_FALSE(field.IsEditing());
    EXPECT_EQ(heard, "小夜lonè!");

    // Something else is on the clipboard first, so the later check proves that the cut replaced
    // it. Return starts editing again with the whole text marked, and Control with X takes it all.
    App::ClipboardText("two\nlines");
    game.Play("- {frame: 1, key: Return}\n- {frame: 3, key: LeftControl, state: down}\n- {frame: 4, key: X}\n"
              "- {frame: 5, key: LeftControl, state: up}\n",
        6);
    EXPECT_EQ(App::ClipboardText(), "小夜lonè");
    EXPECT_EQ(field.Text(), "");
    EXPECT_TRUE(TestGame::Get<UiText>("Hint")->Enabled());
}

TEST(Dropdown, OpensChoosesAndCloses)
{
    UiGame game(R"(
- name: Canvas
  components: [Canvas]
  children:
  - name: Dropdown
    components: [UiImage: {}, Dropdown: {options: [low, middle, high], index: 1, caption: $caption, list: $list, item: $item}]
    children:
    - {name: Caption, id: caption, components: [UiText]}
    - name: List
      id: list
      components: [UiImage: {}, VerticalGroup: {}, RectTransform: {anchoredPosition: [0, -200], sizeDelta: [100, 300]}]
      children:
      - {name: Item, id: item, components: [UiImage: {}, Button: {}], children: [{name: Label, components: [UiText]}]}
)");
    auto& dropdown = *TestGame::Get<Dropdown>("Dropdown");
    std::vector<int> heard;
    const EventToken token = dropdown.onChanged.Add([&](int index) { heard.push_back(index); });
    EXPECT_EQ(TestGame::Get<UiText>("Caption")->Text(), "middle");
    // The list is active in the scene text, but the dropdown hides it until it is opened.
    EXPECT_FALSE(TestGame::Find("List")->Active());

    game.Play("- {frame: 1, click: Dropdown}\n- {frame: 5, click: List/high}\n", 3);
    EXPECT_TRUE(dropdown.IsOpen());
    // Opening selects the entry of the present index. Entries carry the names of their options,
    // which is also how the script finds List/high.
    EXPECT_EQ(UiGame::Selected(), "middle");
    game.Frames(5);
    EXPECT_FALSE(dropdown.IsOpen());
    EXPECT_EQ(TestGame::Get<UiText>("Caption")->Text(), "high");
    EXPECT_EQ(heard, (std::vector<int>{2}));
    // After a choice the selection returns to the dropdown, so the keys below reach it.
    EXPECT_EQ(UiGame::Selected(), "Dropdown");

    // By keys: open, one up, choose; then open and leave it.
    game.Play("- {frame: 1, key: Return}\n- {frame: 3, key: W}\n- {frame: 5, key: Return}\n"
              "- {frame: 7, key: Return}\n- {frame: 9, key: Escape}\n",
        6);
    // One up from "high", index 2, is "middle", index 1.
    EXPECT_EQ(dropdown.Index(), 1);
    game.Frames(2);
    // Eight frames have run: Return in frame 7 has opened the list, and Escape in frame 9 is still
    // to come.
    EXPECT_TRUE(dropdown.IsOpen());
    game.Frames(2);
    EXPECT_FALSE(dropdown.IsOpen());
    dropdown.ClearOptions();
    EXPECT_EQ(TestGame::Get<UiText>("Caption")->Text(), "");
}
