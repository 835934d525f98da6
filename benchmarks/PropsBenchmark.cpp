// The speed of props: 200 at rest beside their bare bodies, and making one of its merchandise.
#include "benchmarks/Allocations.h"
#include "engine/frame/Frame.h"
#include "engine/system/Files.h"
#include "engine/system/StartUp.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/shop/merchandise/Merchandise.h"

using namespace game;

namespace {

constexpr double frame = 1.0 / 60;

// Starts a fresh scene on each call. The floor is 1 thick with its centre at -0.5, so its top lies
// at height 0, which PropsAtRest counts on when it sets props down.
void BeginOnAFloor()
{
    Scenes::End();
    StartUp::Headless().Begin();
    const std::string scene = Files::Join(Files::DataFolder(), "floor.yaml");
    Files::WriteText(scene,
        "$type: Scene\nobjects:\n- {template: flow/resources}\n"
        "- {name: Floor, position: [0, -0.5, 0], components: [BoxCollider: {size: [99, 1, 99]}]}\n");
    Scenes::Begin(scene);
}

// Goes round the five kinds, so number 7 is a can again. The number may not be negative, and each
// path has to name a Merchandise, as the result is used unchecked.
GameEntity* MakeProp(int number)
{
    static constexpr std::array paths{"props/small/block_red/0_block_red", "props/small/duck/0_duck",
        "props/small/can/0_can", "props/middling/books/1_books", "props/large/armchair/2_armchair"};
    return Assets::Find(paths[number % paths.size()], TypeOf<Merchandise>())
        ->As<Merchandise>()
        ->InstantiateTemplate();
}

/// With the argument 0 they are stripped of all but their bodies, colliders and renderers.
void PropsAtRest(benchmark::State& state)
{
    BeginOnAFloor();
    const bool areEntities = state.range(0);
    for (int i = 0; i < 200; ++i) {
        GameEntity* prop = MakeProp(i);
        // Rows of 15, two units apart: prop 17 gets x 4 and z 2. Taking off the lowest point of
        // its bounds sets it on the floor; a lowest point of -0.1 lifts it by 0.1.
        prop->transform->Position(
            Vec3{float(i % 15), 0, float(i / 15)} * 2 - Vec3::Up * prop->GetBoundsSafely().Min().y);
        if (areEntities)
            continue;
        prop->object->Tag("Untagged");
        // Switched off, not removed, so both variants have the same number of components.
        for (Component* component : prop->GetAllBelow<Component>())
            if (component->Type().isBehaviour || component->Type().name == "Animator")
                component->Enabled(false);
    }
    const auto run = [] {
        FrameLoop::Run(frame);
        benchmark::DoNotOptimize(GameEntityStorage::All().size());
    };
    // Ten seconds of game time for the props to settle, so that neither falling nor first-time
    // work is measured.
    for (int i = 0; i < 600; ++i)
        run();
    const Allocations allocations;
    for (auto _ : state)
        run();
    allocations.Report(state);
    FrameLoop::Quit();
}
BENCHMARK(PropsAtRest)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

void MakingAProp(benchmark::State& state)
{
    BeginOnAFloor();
    int number = 0;
    for (auto _ : state) {
        GameEntity* prop = MakeProp(number++);
        prop->Initialize();
        // Clearing away isn't part of making a prop, but without it the props would pile up in one
        // place and slow down later passes.
        state.PauseTiming();
        Destroy(prop->object);
        FrameLoop::Run(frame);
        state.ResumeTiming();
    }
    FrameLoop::Quit();
}
BENCHMARK(MakingAProp)->Unit(benchmark::kMillisecond);

}
