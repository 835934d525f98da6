// What we promise about the speed of play: a frame of the whole room without drawing takes less than 2 ms,
// physics less than half of it.
#include "benchmarks/Allocations.h"
#include "engine/data/Yaml.h"
#include "engine/frame/Frame.h"
#include "engine/input/InputScript.h"
#include "engine/system/StartUp.h"
#include <chrono>

using namespace engine;

namespace {

using Clock = std::chrono::steady_clock;

Clock::time_point simulationBegin;
Clock::duration simulation;
const FrameWork begin{Moment::Simulate, [] { simulationBegin = Clock::now(); }, -1000};
const FrameWork end{Moment::Simulate, [] { simulation += Clock::now() - simulationBegin; }, 1000};

/// The man crawls to the wall, up, over the ceiling and down again, and pushes about what lies in his way.
void CrawlingThroughTheRoom(benchmark::State& state)
{
    Scenes::End();
    StartUp::Headless().Begin();
    if (!Scenes::Begin("playground"))
        return state.SkipWithError("the playground can't be played");
    FileErrors errors("script");
    InputScript::Play(InputScript::Read("- {frame: 1, key: A, state: down}", errors));
    constexpr double frame = 1.0 / 60;
    for (int i = 0; i < 60; ++i)
        FrameLoop::Run(frame);
    simulation = {};
    const Allocations allocations;
    for (auto _ : state)
        FrameLoop::Run(frame);
    allocations.Report(state);
    state.counters["physics ms"] = benchmark::Counter(
        std::chrono::duration<double, std::milli>(simulation).count(), benchmark::Counter::kAvgIterations);
}
BENCHMARK(CrawlingThroughTheRoom)->Unit(benchmark::kMillisecond)->Iterations(40 * 60);

}
