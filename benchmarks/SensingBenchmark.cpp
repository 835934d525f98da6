// Six sensors among 300 props of four colliders.
#include "benchmarks/Allocations.h"
#include "engine/frame/Frame.h"
#include "engine/system/Files.h"
#include "engine/system/StartUp.h"
#include "game/Game.h"

using namespace game;

namespace {

/// The argument is the number of sensors. The props hang in a lattice as large as a room.
void SensorsAmongProps(benchmark::State& state)
{
    // Built as text and loaded from a file, so the props come into being the way the objects of
    // any scene file do.
    std::string text = "$type: Scene\nobjects:\n- {template: flow/resources}\n";
    for (int i = 0; i < 300; ++i) {
        // Ten along x, six along z, then the next of five levels. Prop 137 stands at x 7 * 0.8 =
        // 5.6, y 2 * 0.8 = 1.6, z 1.
        text += Strings::Format("- {{tag: Prop, position: [{0}, {1}, {2}], components: [GameEntity, "
                                "Rigidbody: {{useGravity: false}}",
            i % 10 * 0.8f, i / 60 * 0.8f, i / 10 % 6 * 1.0f);
        // The centres are 0.1 apart and the boxes 0.1 wide, so the four touch and form one bar.
        for (int part = 0; part < 4; ++part)
            text +=
                Strings::Format(", BoxCollider: {{centre: [{0}, 0, 0], size: [0.1, 0.2, 0.2]}}", part * 0.1f);
        // This piece doesn't go through Format, so its brace stands single where the others are
        // doubled.
        text += "]}\n";
    }
    for (int i = 0; i < state.range(0); ++i)
        text +=
            Strings::Format("- {{position: [{0}, 1.2, 2.5], components: [SphereCollider: {{radius: 0.1}}, "
                            "SenseGameEntity: {{maxSenseDistance: 1.3}}]}}\n",
                1 + i);
    Scenes::End();
    StartUp::Headless().Begin();
    const std::string scene = Files::Join(Files::DataFolder(), "lattice.yaml");
    Files::WriteText(scene, text);
    Scenes::Begin(scene);
    // Five seconds pass unmeasured, so that loading and the first frames don't count.
    for (int i = 0; i < 300; ++i)
        FrameLoop::Run(1.0 / 60);
    const Allocations allocations;
    for (auto _ : state)
        FrameLoop::Run(1.0 / 60);
    allocations.Report(state);
    FrameLoop::Quit();
}
// The run without sensors shows what the props cost alone.
BENCHMARK(SensorsAmongProps)->Arg(0)->Arg(6)->Unit(benchmark::kMillisecond);

}
