// The speed of dreams, without drawing.
#include "benchmarks/Allocations.h"
#include "engine/frame/Frame.h"
#include "engine/physics/Rigidbody.h"
#include "engine/system/StartUp.h"
#include "game/bosses/drink/WaterBall.h"
#include "game/bosses/drink/WaterBallManager.h"
#include "game/bosses/eat/BossEat.h"
#include "game/flow/GameDirector.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"
#include <chrono>

using namespace game;

namespace {

constexpr double frame = 1.0 / 60;

// Looks at the condition before each frame and gives up after 3600 frames, one minute of the game.
// The condition is asked once more at the end, so it should only look and change nothing.
template<class Condition>
bool RunUntil(const Condition& condition)
{
    for (int i = 0; i < 60 * 60 && !condition(); ++i)
        FrameLoop::Run(frame);
    return condition();
}

/// Wins the card of a rehearsal, and goes on until its boss is there.
bool Dream(const std::string& scene)
{
    Scenes::End();
    StartUp::Headless().Begin();
    const auto isPlaying = [] {
        return GameDirector::Instance() &&
            GameDirector::InstanceCurrentStateType() == GameDirectorStateType::DoMission;
    };
    // The mission can be completed only once the director has reached DoMission, so the scene
    // first runs up to that state. False means that the scene didn't begin or that the time ran
    // out.
    if (!Scenes::Begin(scene) || !RunUntil(isPlaying))
        return false;
    GameMissionController::MissionInScene()->ForceComplete();
    return RunUntil([] { return Boss::Instance() != nullptr; });
}

/// All drops jump up each second, so that none falls asleep.
void ACupOfDrops(benchmark::State& state)
{
    if (!Dream("dream_drink"))
        return state.SkipWithError("he doesn't dream");
    WaterBallManager& manager = *Boss::Instance()->Get<WaterBallManager>();
    manager.SpawnTargetNum(250);
    // Runs outside the measured loop, so filling the cup isn't part of the result.
    RunUntil([] { return Boss::Instance()->ReadyToPlay(); });
    int number = 0;
    const Allocations allocations;
    for (auto _ : state) {
        // True at 0, 60, 120 and so on, which makes ten pushes in the 600 iterations.
        if (number++ % 60 == 0)
            for (const WaterBall* drop : manager.waterBalls)
                drop->MyRigidbody()->Velocity(Vec3::Up + Random::InsideUnitSphere());
        FrameLoop::Run(frame);
    }
    allocations.Report(state);
    // Shows how many drops there really were, beside the 250 that were asked for.
    state.counters["drops"] = static_cast<double>(manager.waterBalls.size());
}
BENCHMARK(ACupOfDrops)->Unit(benchmark::kMillisecond)->Iterations(10 * 60);

// Starts measuring as soon as the boss is there, so that its building falls into the 120 timed
// frames. The average would hide a single long frame, so the slowest one is reported as well.
void BuildingTheCabbage(benchmark::State& state)
{
    using Clock = std::chrono::steady_clock;
    if (!Dream("dream_eat"))
        return state.SkipWithError("he doesn't dream");
    Clock::duration slowest{};
    for (auto _ : state) {
        const Clock::time_point start = Clock::now();
        FrameLoop::Run(frame);
        slowest = std::max(slowest, Clock::now() - start);
    }
    state.counters["crumbs"] = static_cast<double>(Boss::Instance()->As<BossEat>()->ElementEntities().size());
    state.counters["slowest ms"] = std::chrono::duration<double, std::milli>(slowest).count();
}
BENCHMARK(BuildingTheCabbage)->Unit(benchmark::kMillisecond)->Iterations(2 * 60);

}
