/*
 * Times two pieces of work in the Morning scene: dealing cards in a house full of props, and
 * keeping a photo. Each benchmark holds a Morning, which lets the scene run for sixty frames first
 * and quits the frame loop at the end. For the deal, Clutter puts the props into the house, and
 * NextId shows how many things were made meanwhile. For the photo, the camera draws once
 * beforehand, and the loop works on that one picture.
 */
#include "engine/frame/Frame.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Texture.h"
#include "engine/system/Files.h"
#include "engine/system/StartUp.h"
#include "game/entities/GameEntity.h"
#include "game/flow/TempGameData.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/Story.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignPlayRecord.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"
#include "game/stories/photos/GamePhotoStorage.h"
#include <benchmark/benchmark.h>

using namespace game;

namespace {

/// The first story's scene, without a window, around one benchmark.
struct Morning
{
    Morning()
    {
        // Switched on again by the destructor, so the silence lasts only as long as the benchmark.
        Log::Enabled(false);
        Scenes::End();
        StartUp::Headless().Begin();
        Scenes::Begin("Morning");
        for (int i = 0; i < 60; ++i)
            Frame();
    }
    ~Morning()
    {
        FrameLoop::Quit();
        Log::Enabled(true);
    }

    static void Frame() { FrameLoop::Run(StartUp::Current().frameDelta); }
};

/// Things that the cards have roles for, where they touch nothing.
void Clutter(int count)
{
    const char* things[] = {
        "small/apple/0_apple", "small/can/0_can", "small/sock/0_sock", "middling/cushion/1_cushion"};
    for (int i = 0; i < count; ++i) {
        auto* merchandise =
            Assets::Find(std::string("props/") + things[i % 4], TypeOf<Merchandise>())->As<Merchandise>();
        // Ten in a row, five rows to a layer, and each layer 0.7 higher, so 200 things make four
        // layers. Thing 57 lands at x 1.7, y 1.7, z -2.
        merchandise->InstantiateTemplateAt(
            Vec3(i % 10 * 0.7f - 3.2f, 1 + i / 50 * 0.7f, i / 10 % 5 * 0.8f - 2), true);
    }
}

/// The number that the next thing will get.
uint32_t NextId()
{
    // The probe uses up a number itself, which callers have to subtract.
    SceneObject* probe = SceneObject::Make("probe");
    const uint32_t id = probe->Id();
    DestroyNow(probe);
    return id;
}

}

// Under 20 ms, and after the first deal without making anything.
static void DealingInAHouseOf200Props(benchmark::State& state)
{
    Morning morning;
    Clutter(200);
    StoryMissionDesignStorage& deck = *StoryMissionDesignStorage::OfCurrentStory();
    // The first deal may make things, so it is done before the counting.
    deck.GetCurrentStoryMissionDesigns();
    // Two probes in a row show what a probe itself adds, say 1. If before is then 510 and the next
    // probe gets 514, the deal made 514 - 510 - 1 = 3 things.
    const uint32_t first = NextId(), ofProbe = NextId() - first;
    uint32_t made = 0;
    for (auto _ : state) {
        state.PauseTiming();
        morning.Frame();
        const uint32_t before = NextId();
        state.ResumeTiming();
        benchmark::DoNotOptimize(deck.GetCurrentStoryMissionDesigns());
        made += NextId() - before - ofProbe;
    }
    state.counters["things made"] = made;
}
BENCHMARK(DealingInAHouseOf200Props)->Unit(benchmark::kMillisecond)->Iterations(30);

// Under 8 ms: reading the picture that a camera has drawn, encoding it and writing its file.
static void KeepingAPhoto(benchmark::State& state)
{
    Morning morning;
    RenderTexture* picture = RenderTexture::Make(854, 480);
    Camera::Main()->Target(picture);
    Camera::Main()->Render();
    RenderTexture::Active(picture);
    StoryMissionDesignPlayRecord record("benchmark");
    for (auto _ : state) {
        Texture2D* photo = Texture2D::Make(640, 480, false);
        // Cuts 640 pixels out of the middle of the 854: (854 - 640) / 2 leaves 107 on either side.
        photo->ReadPixels({107, 0, 640, 480});
        record.PhotoTexture(DevelopPhoto(photo));
        // Destroyed in each round, so that the photos don't pile up in memory.
        DestroyNow(photo);
    }
}
// Goes by the clock on the wall, because waiting for a file doesn't show in processor time.
BENCHMARK(KeepingAPhoto)->Unit(benchmark::kMillisecond)->UseRealTime();
