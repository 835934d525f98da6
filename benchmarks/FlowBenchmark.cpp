// What we promise about a story: from choosing it to its room takes less than 1.5 s, and a frame of play with
// the whole interface less than 1 ms without drawing.
#include "benchmarks/Allocations.h"
#include "engine/data/Yaml.h"
#include "engine/frame/Frame.h"
#include "engine/input/InputScript.h"
#include "engine/system/StartUp.h"
#include "game/flow/GameDirector.h"
#include "game/flow/GameSceneController.h"
#include "game/flow/PreloaderSceneController.h"
#include <chrono>

using namespace game;

namespace {

using Clock = std::chrono::steady_clock;
constexpr double frame = 1.0 / 60;

void Press(const std::string& step)
{
    FileErrors errors("script");
    InputScript::Play(InputScript::Read("- {frame: 1, " + step + "}", errors));
}

bool PressReturnUntil(const std::function<bool()>& isThere)
{
    for (int i = 0; i < 3600 && !isThere(); ++i) {
        if (i % 30 == 0)
            Press("key: Return");
        FrameLoop::Run(frame);
    }
    return isThere();
}

/// Up to the frame in which the box is pressed.
bool ChooseTheFirstStory()
{
    Scenes::End();
    StartUp::Headless().Begin();
    return Scenes::Begin("Home") &&
        PressReturnUntil([] { return PreloaderSceneController::SceneName() != "Home"; });
}

/// As the player waits for it, covers and loading screen included: no frame is shorter than the screen's. The
/// time ends when the cover begins to lift from the room. The yardstick is the part of it that is work.
void LoadingAStory(benchmark::State& state, const char* scene)
{
    const LogRecorder quiet;
    for (auto _ : state) {
        if (!ChooseTheFirstStory())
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
    state.counters["allowed ms"] = 1500;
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
    const LogRecorder quiet;
    if (!ChooseTheFirstStory() || !PressReturnUntil([] {
            return GameDirector::Instance() &&
                GameDirector::InstanceCurrentStateType() == GameDirectorStateType::DoMission;
        }))
        return state.SkipWithError("no mission begins");
    Press("key: D, state: down");
    for (int i = 0; i < 180; ++i)
        FrameLoop::Run(frame);
    const Allocations allocations;
    for (auto _ : state)
        FrameLoop::Run(frame);
    allocations.Report(state);
    state.counters["allowed ms"] = 1;
}
BENCHMARK(AFrameOfAMission)->Unit(benchmark::kMillisecond)->Iterations(30 * 60);

}
