/*
 * Measures what a frame costs with a menu on the screen: at rest, with some texts changing, and
 * with a column moving. Each benchmark makes a Menu of its own, which starts the engine without a
 * screen, fills the scene and runs it in before the timed loop begins; its end quits the frame
 * loop. An empty Menu gives the cost of a bare frame to compare with, and one benchmark runs no
 * timed frames but only walks over the objects.
 */
#include "benchmarks/Allocations.h"
#include "engine/frame/Frame.h"
#include "engine/input/InputScript.h"
#include "engine/system/Files.h"
#include "engine/system/StartUp.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/events/InputModule.h"
#include "engine/ui/graphics/UiText.h"
#include "engine/ui/layout/LayoutGroup.h"
#include "engine/ui/widgets/Button.h"
#include <benchmark/benchmark.h>

using namespace engine;

namespace {

constexpr int columns = 10, rows = 20;

/// A menu of 200 buttons with a text on each, and the pointer over one of them.
struct Menu
{
    // In the order of making, column by column: the text in row r of column c is number c * 20 +
    // r.
    std::vector<UiText*> texts;

    explicit Menu(bool isEmpty = false)
    {
        Scenes::End();
        StartUp::Headless().Begin();
        const std::string path = Files::Join(Files::DataFolder(), "empty.yaml");
        Files::WriteText(path, "$type: Scene\nobjects: []\n");
        Scenes::Begin(path);
        // An empty menu also lacks the canvas and the event system, not just the buttons.
        if (!isEmpty)
            Make();
        FileErrors errors("script");
        InputScript::Play(InputScript::Read("- {frame: 1, move: [300, 540]}\n", errors));
        // The pointer moves early in these frames, so its arrival and the first layout are over
        // before anything is timed.
        for (int i = 0; i < 30; ++i)
            Frame();
    }
    ~Menu() { FrameLoop::Quit(); }
    static void Frame() { FrameLoop::Run(1.0 / 60); }

private:
    void Make()
    {
        SceneObject* events = SceneObject::Make("events");
        events->Add<EventSystem>();
        events->Add<InputModule>();
        SceneObject* canvas = SceneObject::Make("canvas");
        canvas->Add<Canvas>();
        for (int column = 0; column < columns; ++column) {
            SceneObject* list = SceneObject::Make("column", canvas);
            auto* group = list->Add<VerticalGroup>();
            // Twenty buttons of 44 with 19 gaps of 4 take 956 of the 1000 that the column is high.
            group->Spacing(4);
            group->Rectangle().SizeDelta({180, 1000});
            // Columns 180 wide stand 190 apart, from -850 for the first to 860 for the last.
            group->Rectangle().AnchoredPosition({190.0f * column - 850, 0});
            for (int row = 0; row < rows; ++row)
                MakeButton(list, column * rows + row);
        }
    }

    void MakeButton(SceneObject* list, int number)
    {
        SceneObject* button = SceneObject::Make("button", list);
        button->Add<UiImage>()->Rectangle().SizeDelta({180, 44});
        button->Add<Button>();
        auto* text = SceneObject::Make("label", button)->Add<UiText>();
        text->Rectangle().SizeDelta({180, 44});
        text->Text("Button " + std::to_string(number));
        texts.push_back(text);
    }
};

// To be taken off from the others: what a frame costs with nothing in it.
void FrameWithoutMenu(benchmark::State& state)
{
    Menu menu(true);
    for (auto _ : state)
        Menu::Frame();
}

void MenuAtRest(benchmark::State& state)
{
    Menu menu;
    const Allocations allocations;
    for (auto _ : state)
        Menu::Frame();
    allocations.Report(state);
}

// The yardstick: going once over the same objects and reading where they are.
void GlanceAtMenu(benchmark::State& state)
{
    Menu menu;
    SceneObject* canvas = Scenes::Find<Canvas>()->object;
    // A lambda can't name itself, so it is handed itself as an argument. The return type must be
    // written out, as it can't be deduced from a body that calls itself first.
    auto visit = [](const SceneObject& object, const auto& self) -> float {
        float sum = object.transform->Position().x;
        for (int i = 0; i < object.ChildCount(); ++i)
            sum += self(*object.Child(i), self);
        return sum;
    };
    for (auto _ : state)
        benchmark::DoNotOptimize(visit(*canvas, visit));
}

void MenuWithTenNewTexts(benchmark::State& state)
{
    Menu menu;
    int number = 0;
    for (auto _ : state) {
        // One text in each column, the first. Each gets numbers ten apart, 1, 11, 21, so it
        // differs from the frame before.
        for (int i = 0; i < 10; ++i)
            menu.texts[i * 20]->Text(std::to_string(++number % 1000));
        Menu::Frame();
    }
}

void MenuThatSlidesIn(benchmark::State& state)
{
    Menu menu;
    // From the label up to its button and on to the column. The cast relies on the column having a
    // RectTransform, which its layout group uses.
    auto& column = static_cast<RectTransform&>(*menu.texts[0]->transform->Parent()->Parent());
    float x = 0;
    const Allocations allocations;
    for (auto _ : state) {
        // The step of 3 gives the column another place in every frame, so its layout can't rest.
        x = Repeat(x + 3, 100);
        column.AnchoredPosition({x, 0});
        Menu::Frame();
    }
    allocations.Report(state);
}

BENCHMARK(FrameWithoutMenu)->Unit(benchmark::kMicrosecond);
BENCHMARK(GlanceAtMenu)->Unit(benchmark::kMicrosecond);
BENCHMARK(MenuAtRest)->Unit(benchmark::kMicrosecond);
BENCHMARK(MenuWithTenNewTexts)->Unit(benchmark::kMicrosecond);
BENCHMARK(MenuThatSlidesIn)->Unit(benchmark::kMicrosecond);

}
