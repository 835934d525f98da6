// A save document of 1 MB, with a house of living records in it. An autosave keeps the main thread only for
// as long as writing the text takes.
#include "engine/system/BackgroundWork.h"
#include "engine/system/Files.h"
#include "engine/system/StartUp.h"
#include "framework/saves/SaveFile.h"
#include <benchmark/benchmark.h>

using namespace framework;

namespace {

struct Prop
{
    std::string merchandise;
    int id = 0;
    Vec3 position;
    Quat rotation;
    std::shared_ptr<SaveData> otherData;
    DESCRIBE(Prop, void, (merchandise, id, position, rotation, otherData))
};
struct House
{
    std::vector<Prop> props;
    DESCRIBE(House, void, (props))
};

/// Ten stories with a house each, as a long game leaves them.
std::unique_ptr<SaveData> LongGame()
{
    auto game = std::make_unique<SaveData>();
    for (int i = 0; i < 2000; ++i) {
        game->SetInt("merchandise_" + std::to_string(i) + "_amount", i * 37);
        game->SetFloat("progress_" + std::to_string(i), static_cast<float>(i) * 0.37f);
    }
    for (int story = 0; story < 10; ++story) {
        auto level = std::make_shared<SaveData>();
        auto house = std::make_shared<House>();
        for (int i = 0; i < 190; ++i) {
            const auto x = static_cast<float>(i);
            house->props.push_back({"lamp_" + std::to_string(i % 50), i, {x * 0.1f, 1.5f, x * 0.03f},
                Quat::Euler(x, x * 2, 0), std::make_shared<SaveData>()});
            house->props.back().otherData->SetInt("o_index", i);
        }
        level->SetJsonObject("root_j_house", house);
        game->SetJsonObject("lv_story_" + std::to_string(story), level);
    }
    return game;
}

void WriteSaveDocument(benchmark::State& state)
{
    const auto game = LongGame();
    size_t size = 0;
    for (auto _ : state)
        size = game->Json().size();
    state.counters["MB"] = static_cast<double>(size) / 1e6;
}
BENCHMARK(WriteSaveDocument)->Unit(benchmark::kMillisecond);

void ReadSaveDocument(benchmark::State& state)
{
    const std::string text = LongGame()->Json();
    for (auto _ : state)
        benchmark::DoNotOptimize(SaveData(text).HasJsonObject("lv_story_9"));
}
BENCHMARK(ReadSaveDocument)->Unit(benchmark::kMillisecond);

/// The same with all records brought back to life, as playing every story would.
void ReadSaveDocumentAndHouses(benchmark::State& state)
{
    const std::string text = LongGame()->Json();
    for (auto _ : state) {
        SaveData game(text);
        for (int story = 0; story < 10; ++story)
            benchmark::DoNotOptimize(game.GetJsonObject<SaveData>("lv_story_" + std::to_string(story))
                                         ->GetJsonObject<House>("root_j_house"));
    }
}
BENCHMARK(ReadSaveDocumentAndHouses)->Unit(benchmark::kMillisecond);

/// How long a save keeps the main thread, beside the same save written at once and the making of its text.
void Autosave(benchmark::State& state, void (SaveFile::*save)())
{
    Scenes::End();
    StartUp::Headless().Begin();
    Files::WriteText("scene.yaml", "$type: Scene\nobjects: []");
    Scenes::Begin(Files::Join(Files::DataFolder(), "scene.yaml"));
    SaveFile& file = SaveFileStorage::Active();
    *file.RootData() = *LongGame();
    for (auto _ : state) {
        (file.*save)();
        state.PauseTiming();
        BackgroundWork::Finish();
        state.ResumeTiming();
    }
}
BENCHMARK_CAPTURE(Autosave, InBackground, &SaveFile::SaveInBackground)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(50);
BENCHMARK_CAPTURE(Autosave, AtOnce, &SaveFile::Save)->Unit(benchmark::kMillisecond)->Iterations(50);

/// The yardstick: the same bytes copied once.
void CopySaveText(benchmark::State& state)
{
    const std::string text = LongGame()->Json();
    for (auto _ : state)
        benchmark::DoNotOptimize(std::string(text).data());
}
BENCHMARK(CopySaveText)->Unit(benchmark::kMillisecond);

}
