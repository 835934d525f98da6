// A house of 200 props: loading and saving it, changing its rooms, opening the shop and looking into it,
// without drawing.
#include "engine/frame/Frame.h"
#include "engine/inspector/Inspector.h"
#include "engine/system/StartUp.h"
#include "framework/saves/SaveFile.h"
#include "game/entities/GameEntity.h"
#include "game/house/layout/HouseSaver.h"
#include "game/house/layout/HouseSaverDataProp.h"
#include "game/house/rooms/RoomStorage.h"
#include <benchmark/benchmark.h>
#include <chrono>

using namespace game;

namespace {

/// Gives the milliseconds that it took.
double Frame()
{
    const auto start = std::chrono::steady_clock::now();
    FrameLoop::Run(1.0 / 60);
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// Also used just to let frames pass, with the result ignored. For no frames it gives 0.
double SlowestOf(int frames)
{
    double slowest = 0;
    for (int i = 0; i < frames; ++i)
        slowest = std::max(slowest, Frame());
    return slowest;
}

HouseSaver::HouseData FiftyInEachRoom()
{
    const char* things[] = {"0_apple", "0_can", "0_block_red", "1_teddy", "2_box"};
    HouseSaver::HouseData layout;
    for (const char* room : {"Bedroom", "Lounge", "Kitchen", "Attic"})
        for (int i = 0; i < 50; ++i) {
            // Fifty records a room lie in ten columns and five rows, all at height 0.3. Record 49
            // lies at x -3.5 + 0.78 * 9 = 3.52 and z -2.6 + 0.6 * 4 = -0.2. The things repeat
            // every five records, so a column holds only one kind.
            HouseSaverDataProp& record =
                *layout.propDatas.emplace_back(std::make_shared<HouseSaverDataProp>());
            record.id.merch = things[i % 5];
            record.roomName = room;
            record.childRigidbodyTransformDatas.emplace_back().position = {
                -3.5f + 0.78f * float(i % 10), 0.3f, -2.6f + 0.6f * float(i / 10)};
        }
    return layout;
}

void Load(HouseSaver& saver, const HouseSaver::HouseData& layout)
{
    // The call only starts the loading, and the frames carry it on. Load returns when the saver no
    // longer reports that it is loading.
    saver.LoadHouseFromData(&layout);
    while (saver.IsLoading())
        Frame();
}

HouseSaver& FurnishedHouse()
{
    Scenes::End();
    StartUp::Headless().Begin();
    Log::Enabled(false);
    Scenes::Begin("decorating");
    SlowestOf(60);
    // The saver is looked up in the scene that has just begun. Every call of FurnishedHouse ends
    // the scene before it, so a reference from an earlier call must not be used again.
    HouseSaver& saver = *Scenes::Find<HouseSaver>();
    Load(saver, FiftyInEachRoom());
    // Two seconds of game time for the props to drop and settle, so that this isn't measured.
    SlowestOf(120);
    return saver;
}

/// As long as the player waits: no frame is shorter than the screen's.
void LoadingTheHouse(benchmark::State& state)
{
    constexpr double shortestFrame = 1000.0 / 60;
    HouseSaver& saver = FurnishedHouse();
    const HouseSaver::HouseData layout = FiftyInEachRoom();
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        saver.LoadHouseFromData(&layout);
        // The call that starts the loading counts at its true length, as the player waits for it
        // too. After it a frame of 5 ms counts as 16.7 ms and one of 40 ms as 40 ms.
        double waited =
            std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
        int frames = 0;
        for (; saver.IsLoading(); ++frames)
            waited += std::max(Frame(), shortestFrame);
        // The benchmark takes its manual time in seconds, while the waiting is summed in
        // milliseconds.
        state.SetIterationTime(waited / 1000);
        state.counters["frames"] = frames;
    }
}
BENCHMARK(LoadingTheHouse)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(3);

void SavingTheHouse(benchmark::State& state)
{
    HouseSaver& saver = FurnishedHouse();
    for (auto _ : state) {
        saver.SaveHouse();
        // Turning the data into text belongs to the time of a save. DoNotOptimize keeps the
        // compiler from dropping the unused result.
        benchmark::DoNotOptimize(SaveFileStorage::Active().Data()->Json());
    }
    state.counters["props"] = static_cast<double>(saver.Data()->propDatas.size());
}
BENCHMARK(SavingTheHouse)->Unit(benchmark::kMillisecond)->Iterations(20);

void ChangingRooms(benchmark::State& state)
{
    FurnishedHouse();
    double slowest = 0;
    for (auto _ : state) {
        RoomStorage::Instance()->StartNextRoomLooped();
        // The slowest frame is sought in the second of game time after the change begins. The call
        // that starts the change counts in the benchmark's own time but not here.
        slowest = std::max(slowest, SlowestOf(60));
    }
    state.counters["slowest ms"] = slowest;
}
BENCHMARK(ChangingRooms)->Unit(benchmark::kMillisecond)->Iterations(8);

void OpeningTheShop(benchmark::State& state)
{
    FurnishedHouse();
    SceneObject* screen = nullptr;
    // Searches only the roots of the active scene and keeps the last one of that name.
    for (SceneObject* root : Scenes::Active().Roots())
        screen = root->Name() == "Decorate" ? root : screen;
    double slowest = 0;
    for (auto _ : state) {
        // The screen is switched off and a frame passes, so that switching it on again is a real
        // opening in each iteration.
        screen->Active(false);
        Frame();
        const auto start = std::chrono::steady_clock::now();
        screen->Active(true);
        const std::chrono::duration<double, std::milli> opening = std::chrono::steady_clock::now() - start;
        // The opening and the first frame after it are one wait for the player, so they are added
        // together. A braced list is evaluated from left to right, so that frame runs before the
        // thirty others.
        slowest = std::max({slowest, opening.count() + Frame(), SlowestOf(30)});
    }
    state.counters["slowest ms"] = slowest;
}
BENCHMARK(OpeningTheShop)->Unit(benchmark::kMillisecond)->Iterations(5);

/// With a prop picked, whose components are all listed.
void OpeningTheDevelopersView(benchmark::State& state)
{
    FurnishedHouse();
    Inspector::Begin();
    Inspector::Pick(Scenes::FindAll<GameEntity>().back()->object);
    double slowest = 0;
    for (auto _ : state) {
        // The opening shows in the three frames that follow it. Then the view is closed and one
        // more frame runs, so that the next iteration opens it anew.
        Inspector::Open(true);
        slowest = std::max(slowest, SlowestOf(3));
        Inspector::Open(false);
        Frame();
    }
    state.counters["slowest ms"] = slowest;
}
BENCHMARK(OpeningTheDevelopersView)->Unit(benchmark::kMillisecond)->Iterations(20);

}
