// A full house, 200 props, 250 balls and 8 lamps, on its way to the graphics card, and the show room drawn by
// processors alone.
#include "benchmarks/Allocations.h"
#include "engine/frame/Frame.h"
#include "engine/meshes/MeshHolder.h"
#include "engine/meshes/MeshShapes.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/Quality.h"
#include "engine/rendering/Renderer.h"
#include "engine/rendering/Rendering.h"
#include "engine/system/Files.h"
#include "engine/system/StartUp.h"
#include <benchmark/benchmark.h>

using namespace engine;

namespace {

constexpr double frame = 1.0 / 60;

// The size of the screen has to be set before the start, the quality after it. An empty name
// stands for a scene without objects, written on the spot. If rendering can't begin, the scene
// isn't begun either, and the caller skips its benchmark on false.
bool Begin(std::string scene, int width, int height, int level)
{
    Scenes::End();
    StartUp start = StartUp::Headless();
    start.screen->width = width;
    start.screen->height = height;
    start.Begin();
    Quality::Level(level);
    if (scene.empty()) {
        scene = Files::Join(Files::DataFolder(), "empty.yaml");
        Files::WriteText(scene, "$type: Scene\nobjects: []\n");
    }
    return Rendering::Begin(Rendering::Mode::Offscreen) && Scenes::Begin(scene);
}

void End()
{
    FrameLoop::Quit();
    Rendering::End();
}

// Takes the facts of the last frame, not a mean, so it has to be called before End shuts the
// rendering down.
void Report(benchmark::State& state, const Allocations& allocations)
{
    const Rendering::Facts& facts = Rendering::LastFrame();
    state.counters["renderers"] = facts.renderers;
    state.counters["calls"] = facts.calls;
    state.counters["triangles"] = facts.triangles;
    allocations.Report(state);
}

void Put(Mesh* mesh, Material* material, Vec3 position)
{
    SceneObject* object = SceneObject::Make("thing");
    object->transform->Position(position);
    object->Add<MeshHolder>()->SharedMesh(mesh);
    object->Add<MeshRenderer>()->SharedMaterial(material);
}

void SubmitFullHouse(benchmark::State& state)
{
    // Few pixels and the lowest quality used here, so that handing over the objects outweighs
    // filling the picture.
    if (!Begin("", 64, 36, 0)) {
        state.SkipWithError("nothing can be drawn here");
        return;
    }
    SceneObject* camera = SceneObject::Make("camera");
    camera->transform->PositionAndRotation({0, 8, -20}, Quat::Euler(20, 0, 0));
    camera->Add<Camera>();
    for (int i = 0; i < 8; ++i) {
        SceneObject* lamp = SceneObject::Make("lamp");
        // Two rows of four: x -8, -3, 2 and 7, at z -3 and 3.
        lamp->transform->Position({float(i % 4) * 5 - 8, 2, float(i / 4) * 6 - 3});
        lamp->Add<Light>();
    }
    // Forty kinds of props, few triangles each, as the card's own work isn't what we measure.
    std::vector<Mesh*> meshes;
    std::vector<Material*> materials;
    for (int i = 0; i < 40; ++i) {
        // Sizes from 0.3 to 0.69, each a mesh of its own.
        meshes.push_back(MeshShapes::RoundedBox(Vec3::One * (0.3f + 0.01f * float(i)), 0, 0));
        materials.push_back(Material::Make("Toy"));
        materials.back()->Color(FromHsv({float(i) / 40, 0.6f, 0.8f}));
    }
    // 40 and 7 have no common divisor, so a pair of mesh and material would come again only after
    // 280 props. Each of the 200 therefore has a pair of its own, which leaves little to draw
    // together.
    for (int i = 0; i < 200; ++i)
        Put(meshes[i % 40], materials[i % 7], {float(i % 20) - 10, 0.5f, float(i / 20) - 5});
    // The balls are the opposite case: one mesh in 40 materials, in a layer above the props.
    for (int i = 0; i < 250; ++i)
        Put(meshes[0], materials[i % 40], {float(i % 25) * 0.8f - 10, 2, float(i / 25) - 5});
    // What is set up in the first frames stays out of the time and the allocations.
    for (int i = 0; i < 5; ++i)
        FrameLoop::Run(frame);

    const Allocations allocations;
    for (auto _ : state)
        FrameLoop::Run(frame);
    Report(state, allocations);
    End();
}
BENCHMARK(SubmitFullHouse)->Unit(benchmark::kMillisecond);

void DrawShowRoom(benchmark::State& state)
{
    const auto height = static_cast<int>(state.range(0));
    // Multiplied before it is divided, as 16 / 9 alone would be 1 in whole numbers: 180 gives 320,
    // and 720 gives 1280.
    if (!Begin("showroom", height * 16 / 9, height, static_cast<int>(state.range(1)))) {
        state.SkipWithError("nothing can be drawn here");
        return;
    }
    // The room is uncovered first, and the player's options bring their own quality.
    Rendering::isScreenWatched = false;
    // Two seconds of game time for the uncovering.
    for (int i = 0; i < 120; ++i)
        FrameLoop::Run(frame);
    Rendering::isScreenWatched = true;
    // Set a second time, because the level given to Begin may have been replaced by then.
    Quality::Level(static_cast<int>(state.range(1)));
    // Lets the new quality and the watched screen take effect before anything is measured.
    for (int i = 0; i < 3; ++i)
        FrameLoop::Run(frame);
    const Allocations allocations;
    for (auto _ : state) {
        FrameLoop::Run(frame);
        Rendering::Read(nullptr, 0, 0, 1, 1); // Waits until it is drawn.
    }
    Report(state, allocations);
    End();
}
BENCHMARK(DrawShowRoom)
    ->ArgNames({"height", "quality"})
    ->Args({180, 0})
    ->Args({720, 0})
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime() // Of all threads, as other work makes the real time longer.
    ->UseRealTime();

}
