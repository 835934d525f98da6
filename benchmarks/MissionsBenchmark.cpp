// What we promise about the speed of missions in a house of 200 props: a running card of three children adds
// less than 0.1 ms to a frame, and dealing a story's cards takes less than 20 ms.
#include "benchmarks/Allocations.h"
#include "engine/frame/Frame.h"
#include "engine/system/Files.h"
#include "engine/system/StartUp.h"
#include "game/entities/GameEntity.h"
#include "game/flow/TempGameData.h"
#include "game/missions/designs/MissionCompositeDesign.h"
#include "game/missions/objectives/GameEntityObjectiveDesign.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/Story.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"

using namespace game;

namespace {

constexpr double frame = 1.0 / 60;

template<class T>
T* Load(std::string_view path)
{
    return Assets::Find(path, TypeOf<T>())->template As<T>();
}

std::vector<GameEntity*> FillTheHouse()
{
    Scenes::End();
    StartUp::Headless().Begin();
    const std::string scene = Files::Join(Files::DataFolder(), "house.yaml");
    Files::WriteText(scene,
        "$type: Scene\nobjects:\n"
        "- {template: flow/resources, components: [GameResources: {currentStory: stories/marrow/story}]}\n"
        "- {template: house/whole}\n- {template: house/fixtures/marrow}\n- {template: player/man}\n"
        "- {name: Yard, position: [70, -0.5, 0], components: [BoxCollider: {size: [99, 1, 99]}]}\n");
    Scenes::Begin(scene);
    static constexpr std::array paths{"props/small/block_red/0_block_red", "props/small/duck/0_duck",
        "props/small/can/0_can", "props/middling/cushion/1_cushion", "props/middling/broom/1_broom"};
    std::vector<GameEntity*> props;
    for (int i = 0; i < 200; ++i) {
        props.push_back(Load<Merchandise>(paths[i % paths.size()])->InstantiateTemplate());
        props.back()->transform->Position(Vec3{float(15 + i % 15), 0.5f, float(i / 15)} * 2);
    }
    for (int i = 0; i < 900; ++i)
        FrameLoop::Run(frame);
    return props;
}

/// With the argument 0 there is no card.
void FrameOfACard(benchmark::State& state)
{
    const std::vector<GameEntity*> props = FillTheHouse();
    auto* card = Create<MissionCompositeDesign>("card");
    size_t next = 0;
    for (const std::string name : {"on", "hide", "roam"}) {
        auto& child = card->designsGroups.emplace_back();
        child.templateDesign = Load<MissionDesign>("missions/children/" + name);
        while (child.overrideObjectiveDesigns.size() < child.templateDesign->ObjectiveDesigns().size())
            child.overrideObjectiveDesigns.push_back(std::make_shared<GameEntityObjectiveDesign>(
                std::make_shared<GameEntityObjective>(props[next++])));
    }
    if (state.range(0) && !card->CreateMission(nullptr))
        state.SkipWithError("the card can't be played");
    for (int i = 0; i < 120; ++i)
        FrameLoop::Run(frame);
    const Allocations allocations;
    for (auto _ : state)
        FrameLoop::Run(frame);
    allocations.Report(state);
    FrameLoop::Quit();
}
BENCHMARK(FrameOfACard)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

void DealingCards(benchmark::State& state)
{
    FillTheHouse();
    for (auto _ : state) {
        state.PauseTiming();
        FrameLoop::Run(frame); // What is playable is kept for a frame.
        state.ResumeTiming();
        state.counters["cards"] =
            TempGameData::CurrentStory()->MissionDesignStorage()->GetCurrentStoryMissionDesigns().size();
    }
    FrameLoop::Quit();
}
BENCHMARK(DealingCards)->Unit(benchmark::kMillisecond);

}
