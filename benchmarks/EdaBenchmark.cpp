// Finding the free spots of a furnished room, at the finest grid that missions ask for.
#include "benchmarks/Allocations.h"
#include "engine/frame/Frame.h"
#include "engine/system/StartUp.h"
#include "game/camera/eda/EdaCanvas.h"

using namespace game;

static void RebuildingTheSpotsOfARoom(benchmark::State& state)
{
    Scenes::End();
    StartUp::Headless().Begin();
    if (!Scenes::Begin("playground"))
        return state.SkipWithError("the playground can't be played");
    for (int i = 0; i < 60; ++i)
        FrameLoop::Run(1.0 / 60);
    EdaCanvas& canvas = *EdaCanvas::Instance();
    canvas.UnitSize(0.25f);
    for (auto _ : state)
        canvas.Rebuild();
    state.counters["spots"] = static_cast<double>(canvas.EdaPoints().size());
    FrameLoop::Quit();
}
BENCHMARK(RebuildingTheSpotsOfARoom)->Unit(benchmark::kMillisecond);
