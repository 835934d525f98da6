// Three hundred sounds at once, of which 64 are heard.
#include "engine/audio/Audio.h"
#include "engine/core/Transform.h"
#include "engine/frame/Frame.h"
#include "engine/system/Files.h"
#include "engine/system/StartUp.h"
#include <benchmark/benchmark.h>

using namespace engine;

namespace {

constexpr int count = 300;

// Sets up the same scene for both benchmarks, so that their times can be compared. Each of them
// ends the scene after its loop.
std::vector<AudioSource*> PlayMany()
{
    Scenes::End();
    StartUp::Headless().Begin();
    const std::string scene = Files::Join(Files::DataFolder(), "empty.yaml");
    Files::WriteText(scene, "$type: Scene\nobjects: []\n");
    Scenes::Begin(scene);
    Voices::OpenMemory();
    // 44,100 samples at 44,100 per second make one second. The sources loop it, so none of them
    // runs out during the measurement.
    AudioClip* hum = AudioClip::Make("hum", std::vector<float>(44100, 0.1f), 1, 44100);
    std::vector<AudioSource*> sources;
    for (int i = 0; i < count; ++i) {
        auto* source = SceneObject::Make("hummer")->Add<AudioSource>();
        // A grid of 20 along x and 15 along z: source 45 stands at (5, 0, 2).
        source->transform->Position({float(i % 20), 0, float(i / 20)});
        source->SpatialBlend(1);
        source->Loop(true);
        source->Clip(hum);
        source->Play();
        sources.push_back(source);
    }
    FrameLoop::Run(0.016);
    return sources;
}

/// All of them wander, so every loudness and direction changes in every frame.
void Wander(const std::vector<AudioSource*>& sources)
{
    // Its sign flips with each call, so the sources go back and forth by 0.01 and stay near their
    // places however many iterations run.
    static float step = 0.01f;
    step = -step;
    for (AudioSource* source : sources)
        source->transform->Position(source->transform->Position() + Vec3{step, 0, step});
}

void HandOverThreeHundredSounds(benchmark::State& state)
{
    const std::vector<AudioSource*> sources = PlayMany();
    for (auto _ : state) {
        Wander(sources);
        // Called directly, which leaves the rest of a frame out of the time.
        Audio::Update();
    }
    Scenes::End();
}
BENCHMARK(HandOverThreeHundredSounds)->Unit(benchmark::kMicrosecond);

/// The yardstick: moving them and asking how far away each one is.
void MeasureThreeHundredDistances(benchmark::State& state)
{
    const std::vector<AudioSource*> sources = PlayMany();
    for (auto _ : state) {
        Wander(sources);
        // The distance is taken from the origin. DoNotOptimize keeps the compiler from dropping a
        // result that nobody uses.
        for (const AudioSource* source : sources)
            benchmark::DoNotOptimize(source->transform->Position().Length());
    }
    Scenes::End();
}
BENCHMARK(MeasureThreeHundredDistances)->Unit(benchmark::kMicrosecond);

}
