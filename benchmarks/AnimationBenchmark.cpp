/*
 * Measures what a frame costs while a hundred dolls of twelve parts move. Animators runs whole
 * frames of the engine, once without dolls and once with them, so the difference between its two
 * results is the price of the dolls. PlainLoop sets the poses of as many dolls by direct calls,
 * without running frames. Both build on the same helpers: PartName gives the tracks of a clip and
 * the children of a doll the same names, which ties them together.
 */
#include "benchmarks/Allocations.h"
#include "engine/animation/Animator.h"
#include "engine/core/Transform.h"
#include "engine/frame/Frame.h"
#include "engine/system/Files.h"
#include "engine/system/StartUp.h"
#include <benchmark/benchmark.h>

using namespace engine;

namespace {

constexpr int dolls = 100, partsOfDoll = 12;

std::string PartName(int part) { return "part" + std::to_string(part); }

/// Every part of the doll swings about one axis, and the doll itself hops.
AnimationClip* MakeClip(float length)
{
    return Create<AnimationClip>("swing", [&](AnimationClip& clip) {
        clip.length = length;
        clip.loop = true;
        for (int part = 0; part < partsOfDoll; ++part) {
            BoneTrack& track = clip.bones.emplace_back();
            track.path = PartName(part);
            // 31 keys bound 30 steps, and the last key repeats the first pose after a full turn of
            // the sine, so the loop closes without a jump. Adding part shifts the phase, so that
            // the parts don't swing in step.
            for (int frame = 0; frame <= 30; ++frame)
                track.rotations.push_back(Quat::Euler(30 * std::sin(frame / 30.0f * 2 * Pi + part), 0, 0));
        }
        clip.boneFrames = 30;
        clip.curves.push_back({"", "", "position.y", Curve({{0, 0}, {length / 2, 1}, {length, 0}})});
    });
}

std::vector<SceneObject*> MakeDolls()
{
    std::vector<SceneObject*> made;
    for (int i = 0; i < dolls; ++i) {
        made.push_back(SceneObject::Make("doll"));
        // Made in the order of the clip's tracks: PlainLoop relies on Child(part) belonging to
        // bones[part].
        for (int part = 0; part < partsOfDoll; ++part)
            SceneObject::Make(PartName(part), made.back());
    }
    return made;
}

/// A game without a window, around one benchmark.
struct Run
{
    // Ends what an earlier benchmark may have left, then begins a scene without objects, so that
    // only what the benchmark adds is measured.
    Run()
    {
        Scenes::End();
        StartUp::Headless().Begin();
        const std::string path = Files::Join(Files::DataFolder(), "empty.yaml");
        Files::WriteText(path, "$type: Scene\nobjects: []\n");
        Scenes::Begin(path);
    }
    ~Run() { FrameLoop::Quit(); }
};

// Half of the dolls play one clip, the others a blend of two.
void Animators(benchmark::State& state)
{
    Run run;
    auto* controller = Create<AnimationController>("doll", [](AnimationController& made) {
        made.parameters = {{"Speed", ParameterKind::Float, 0.5f}};
        AnimationLayer& layer = made.layers.emplace_back();
        layer.states.emplace_back().clip = MakeClip(1);
        layer.states.back().name = "Walk";
        auto blend = std::make_shared<ClipBlend>();
        blend->parameter = "Speed";
        // Speed stays at 0.5, between the entries at 0 and 1, so both clips have a share. Their
        // lengths differ, 1 and 0.7.
        blend->entries = {{0, MakeClip(1), nullptr}, {1, MakeClip(0.7f), nullptr}};
        layer.states.emplace_back().blend = blend;
        layer.states.back().name = "Run";
    });
    // The argument is 0 or 1. With 0 no doll is made, and the loop below times a bare frame.
    if (state.range(0)) {
        int i = 0;
        for (SceneObject* doll : MakeDolls()) {
            auto* animator = doll->Add<Animator>();
            animator->Controller(controller);
            animator->Play(i++ % 2 ? "Walk" : "Run");
        }
    }
    // The first frame with the new dolls runs before the counting, to keep its one-time work out
    // of the result.
    FrameLoop::Run(1 / 60.0);
    Allocations allocations;
    for (auto _ : state)
        FrameLoop::Run(1 / 60.0);
    allocations.Report(state);
}
BENCHMARK(Animators)->Arg(0)->Arg(1)->ArgName("dolls")->Unit(benchmark::kMicrosecond);

// The yardstick: the same movement of the first half's kind, written out by hand.
void PlainLoop(benchmark::State& state)
{
    Run run;
    const std::vector<SceneObject*> made = MakeDolls();
    const AnimationClip* clip = MakeClip(1);
    float time = 0;
    for (auto _ : state) {
        time = Repeat(time + 1 / 60.0f, 1);
        // Repeat keeps time below 1, so frame is at most 29 and frame + 1 still hits the last of
        // the 31 keys. A time of 0.55 gives 16.5: frame 16, blended halfway towards 17.
        const int frame = static_cast<int>(time * 30);
        for (SceneObject* doll : made) {
            doll->transform->LocalPosition({0, clip->curves[0].curve.Evaluate(time), 0});
            for (int part = 0; part < partsOfDoll; ++part) {
                const std::vector<Quat>& frames = clip->bones[part].rotations;
                doll->Child(part)->transform->LocalRotation(
                    Lerp(frames[frame], frames[frame + 1], time * 30 - frame));
            }
        }
    }
}
BENCHMARK(PlainLoop)->Unit(benchmark::kMicrosecond);

}
