// A frame of the whole room without drawing, also while every prop tumbles about, and the start of the game.
#include "benchmarks/Allocations.h"
#include "engine/data/Yaml.h"
#include "engine/frame/Frame.h"
#include "engine/input/InputScript.h"
#include "engine/physics/Rigidbody.h"
#include "engine/system/StartUp.h"
#include <chrono>
#include <filesystem>

using namespace engine;

namespace {

using Clock = std::chrono::steady_clock;

Clock::time_point simulationBegin;
Clock::duration simulation;
const FrameWork begin{Moment::Simulate, [] { simulationBegin = Clock::now(); }, -1000};
const FrameWork end{Moment::Simulate, [] { simulation += Clock::now() - simulationBegin; }, 1000};

std::vector<Rigidbody*> Props()
{
    std::vector<Rigidbody*> props;
    for (SceneObject* root : Scenes::Active().Roots())
        if (const Ref<Rigidbody> body = root->Get<Rigidbody>(); body && !body->Kinematic())
            props.push_back(body);
    return props;
}

/// The man crawls to the wall, up, over the ceiling and down again, and pushes about what lies in his way.
/// When it is stirred, all props jump up each second.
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
    const std::vector<Rigidbody*> props = Props();
    Clock::duration slowest{};
    int number = 0;
    const Allocations allocations;
    for (auto _ : state) {
        if (state.range(0) && number++ % 60 == 0)
            for (Rigidbody* prop : props)
                prop->Velocity({0, 3, 0});
        const Clock::time_point start = Clock::now();
        FrameLoop::Run(frame);
        slowest = std::max(slowest, Clock::now() - start);
    }
    allocations.Report(state);
    state.counters["props"] = static_cast<double>(props.size());
    state.counters["slowest ms"] = std::chrono::duration<double, std::milli>(slowest).count();
    state.counters["physics ms"] = benchmark::Counter(
        std::chrono::duration<double, std::milli>(simulation).count(), benchmark::Counter::kAvgIterations);
}
BENCHMARK(CrawlingThroughTheRoom)
    ->Unit(benchmark::kMillisecond)
    ->ArgName("stirred")
    ->Arg(0)
    ->Arg(1)
    ->Iterations(40 * 60);

/// The command as a player gives it, to the end of the cover. Without a display the picture goes to a file.
void StartOfTheGame(benchmark::State& state)
{
    const bool hasDisplay = std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY");
    const std::string picture = (std::filesystem::temp_directory_path() / "quillmoor-start.png").string();
    const std::string command =
        "./play --seconds 0.3 " + (hasDisplay ? "" : "--headless --picture " + picture) + " >/dev/null 2>&1";
    // What has to be built, by us or by the driver of the graphics card, is built the first time.
    if (std::system(command.c_str()) != 0)
        return state.SkipWithError("the game doesn't start");
    for (auto _ : state)
        if (std::system(command.c_str()) != 0)
            return state.SkipWithError("the game doesn't start");
    std::filesystem::remove(picture);
    state.SetLabel(hasDisplay ? "in a window" : "without a display");
}
BENCHMARK(StartOfTheGame)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(5);

}
