// The way from choosing a story to its room, and a frame of play with the whole interface, without drawing.
#include "benchmarks/Allocations.h"
#include "benchmarks/FirstStory.h"
#include "game/flow/GameSceneController.h"
#include <chrono>

using namespace game;
using namespace FirstStory;

namespace {

using Clock = std::chrono::steady_clock;

/// As the player waits for it, covers and loading screen included: no frame is shorter than the screen's. The
/// time ends when the cover begins to lift from the room. The yardstick is the part of it that is work.
void LoadingAStory(benchmark::State& state, const char* scene)
{
    for (auto _ : state) {
        if (!Choose())
            return state.SkipWithError("no story can be chosen");
        PreloaderSceneController::SceneName(scene);
        double waited = 0, worked = 0;
        while (!GameSceneController::Instance() ||
            GameSceneController::InstanceCurrentStateType() != GameSceneController::StateTypes::Game)
        {
            if (waited > 20)
                return state.SkipWithError("the story doesn't begin");
            const Clock::time_point start = Clock::now();
            FrameLoop::Run(frame);
            const double took = std::chrono::duration<double>(Clock::now() - start).count();
            worked += took;
            waited += std::max(took, frame);
        }
        state.SetIterationTime(waited);
        state.counters["work ms"] = worked * 1000;
    }
}
BENCHMARK_CAPTURE(LoadingAStory, one room, "Morning")
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(3);
BENCHMARK_CAPTURE(LoadingAStory, four rooms, "Aunt")
    ->Unit(benchmark::kMillisecond)
    ->UseManualTime()
    ->Iterations(3);

/// He crawls round and round the bedroom while the first card is on the screen.
void AFrameOfAMission(benchmark::State& state)
{
    if (!BeginMission())
        return state.SkipWithError("no mission begins");
    Press("key: D, state: down");
    Frames(180);
    const Allocations allocations;
    for (auto _ : state)
        FrameLoop::Run(frame);
    allocations.Report(state);
}
BENCHMARK(AFrameOfAMission)->Unit(benchmark::kMillisecond)->Iterations(30 * 60);

}
