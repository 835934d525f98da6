// The speed of questions to the physics world: 300 resting props of 4 colliders each.
#include "benchmarks/Allocations.h"
#include "engine/frame/Frame.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/system/Files.h"
#include "engine/system/StartUp.h"

using namespace engine;

namespace {

constexpr double frame = 0.02;

/// Props in 20 x 15 places half a metre apart, on a floor; one in three has a sphere, one a capsule.
void BeginHouse()
{
    // The house is built once and shared by the benchmarks here, as long as the scene holds a
    // Rigidbody. A benchmark that adds something therefore has to take it away again.
    static int house = 0;
    if (house == 1 && Scenes::Find<Rigidbody>())
        return;
    house = 1;
    Scenes::End();
    StartUp::Headless().Begin();
    Files::WriteText("scene.yaml", "$type: Scene\nobjects: []");
    Scenes::Begin(Files::Join(Files::DataFolder(), "scene.yaml"));

    SceneObject* floor = SceneObject::Make("floor");
    floor->Add<BoxCollider>()->Size({40, 1, 40});
    // The top lies at height 0, and the floor reaches well beyond the props, which end at x 9.5
    // and z 7.
    floor->transform->Position({5, -0.5f, 4});
    for (int i = 0; i < 300; ++i) {
        SceneObject* prop = SceneObject::Make("prop");
        // Half the height of the box below, so it starts on the floor. Prop 47 stands at x 3.5 and
        // z 1.
        prop->transform->Position({(i % 20) * 0.5f, 0.1f, (i / 20) * 0.5f});
        prop->Add<Rigidbody>();
        prop->Add<BoxCollider>()->Size({0.3f, 0.2f, 0.3f});
        for (int part = 0; part < 3; ++part) {
            // Three parts side by side at x -0.1, 0 and 0.1, their centres 0.05 above the top of
            // the box. With the box they make the 4 colliders.
            const Vec3 place{0.1f * (part - 1), 0.15f, 0};
            if (i % 3 == 0) {
                auto* ball = prop->Add<SphereCollider>();
                ball->Centre(place);
                ball->Radius(0.05f);
            } else if (i % 3 == 1) {
                auto* rod = prop->Add<CapsuleCollider>();
                rod->Centre(place);
                rod->Radius(0.04f);
                rod->Height(0.15f);
            } else {
                auto* box = prop->Add<BoxCollider>();
                box->Centre(place);
                box->Size({0.08f, 0.1f, 0.08f});
            }
        }
    }
    // Two seconds for the props to come to rest.
    for (int i = 0; i < 100; ++i)
        FrameLoop::Run(frame);
}

// Scatters the starts over the area of the props, the same in each run: number 20 gives x 14.62 -
// 9.5 = 5.12 and z 7.54 - 7 = 0.54.
Vec3 Place(int i) { return {std::fmod(i * 0.731f, 9.5f), 0.15f, std::fmod(i * 0.377f, 7.0f)}; }
// Sinks by about 0.1 over a ray of 10, from height 0.15 to 0.05, so the rays stay among the props
// and above the floor. The length is a hair over 1, which is why PlainHits80Times10 normalizes it.
Vec3 Way(int i) { return {std::cos(i * 1.7f), -0.01f, std::sin(i * 1.7f)}; }

void Hits80Times10(benchmark::State& state)
{
    BeginHouse();
    Hit hits[10];
    int count = 0;
    Allocations allocations;
    // The array limits each ray to 10 hits. The counter shows the sum over 80 rays, averaged over
    // the passes.
    for (auto _ : state)
        for (int i = 0; i < 80; ++i)
            count += Physics::RaycastInto(hits, Place(i), Way(i), 10);
    state.counters["hits"] = benchmark::Counter(count, benchmark::Counter::kAvgIterations);
    allocations.Report(state);
}
BENCHMARK(Hits80Times10)->Unit(benchmark::kMicrosecond);

/// The yardstick: every ray asks every collider.
void PlainHits80Times10(benchmark::State& state)
{
    BeginHouse();
    // Taken once before the clock starts, which works because the house is at rest. With 300 * 4
    // colliders and the floor there are 1201 shapes, so a pass makes 96,080 tests.
    std::vector<Shape> shapes;
    for (const Collider* collider : Scenes::FindAll<Collider>())
        shapes.push_back(collider->WorldShape());
    ShapeHit hit;
    int count = 0;
    // Counts each shape that is hit, without the limit of 10, so this counter can be higher than
    // that of Hits80Times10.
    for (auto _ : state)
        for (int i = 0; i < 80; ++i)
            for (const Shape& shape : shapes)
                count += shape.Raycast(Place(i), Way(i).Normalized(), 10, hit);
    state.counters["hits"] = benchmark::Counter(count, benchmark::Counter::kAvgIterations);
}
BENCHMARK(PlainHits80Times10)->Unit(benchmark::kMicrosecond);

void RaysInOneCall(benchmark::State& state)
{
    BeginHouse();
    std::vector<RayCommand> commands(10000);
    for (int i = 0; i < 10000; ++i)
        commands[i] = {Place(i), Way(i), 10, {}};
    // Room for the most hits that all rays can have: 40,000 for 4 hits each.
    std::vector<Hit> hits(commands.size() * state.range(0));
    Allocations allocations;
    // Without Wait the clock could stop before the rays are done, and the next pass would write
    // into the same hits.
    for (auto _ : state)
        Physics::RaycastBatch(commands, state.range(0), hits).Wait();
    allocations.Report(state);
}
BENCHMARK(RaysInOneCall)->ArgName("hits")->Arg(1)->Arg(4)->Unit(benchmark::kMillisecond);

void Overlaps1000(benchmark::State& state)
{
    BeginHouse();
    int count = 0;
    Allocations allocations;
    // The sphere spans heights 0.15 to 0.35, so it can touch props but never the floor, which
    // would make each answer yes.
    for (auto _ : state)
        for (int i = 0; i < 1000; ++i)
            count += Physics::AnyInSphere(Place(i) + Vec3{0, 0.1f, 0}, 0.1f);
    state.counters["found"] = benchmark::Counter(count, benchmark::Counter::kAvgIterations);
    allocations.Report(state);
}
BENCHMARK(Overlaps1000)->Unit(benchmark::kMicrosecond);

template<class Kind>
void ClosestPointTo(benchmark::State& state)
{
    BeginHouse();
    // Mustn't be empty, as the loop starts at index 0. For boxes the list includes the floor and
    // the body of each prop.
    const std::vector<Kind*> colliders = Scenes::FindAll<Kind>();
    std::size_t i = 0;
    for (auto _ : state) {
        benchmark::DoNotOptimize(colliders[i]->ClosestPoint({5, 1, 4}));
        // Goes round the list, so the time is a mean over colliders near and far.
        i = i + 1 < colliders.size() ? i + 1 : 0;
    }
}
BENCHMARK(ClosestPointTo<BoxCollider>);
BENCHMARK(ClosestPointTo<SphereCollider>);
BENCHMARK(ClosestPointTo<CapsuleCollider>);

/// 250 balls with a trigger around each, rolling or at rest.
void StepWithTriggers(benchmark::State& state)
{
    BeginHouse();
    const bool isRolling = state.range(0);
    std::vector<Rigidbody*> balls;
    for (int i = 0; i < 250; ++i) {
        SceneObject* object = SceneObject::Make("ball");
        // In the gaps between the props, resting on the floor. The corners of the neighbouring
        // boxes are about 0.14 away: clear of the ball with its radius of 0.05, but within the
        // sensor's 0.2, so the triggers have something to report.
        object->transform->Position({(i % 20) * 0.5f + 0.25f, 0.05f, (i / 20) * 0.5f + 0.25f});
        balls.push_back(object->Add<Rigidbody>());
        object->Add<SphereCollider>()->Radius(0.05f);
        auto* sensor = object->Add<SphereCollider>();
        sensor->Radius(0.2f);
        sensor->IsTrigger(true);
    }
    for (int i = 0; i < 100; ++i)
        FrameLoop::Run(frame);
    Allocations allocations;
    for (auto _ : state) {
        // Set anew before each frame, as contact with the floor and props would otherwise slow the
        // balls down.
        if (isRolling)
            for (Rigidbody* ball : balls)
                ball->AngularVelocity({3, 0, 0});
        FrameLoop::Run(frame);
    }
    allocations.Report(state);
    // Leaves the shared house as BeginHouse made it for whichever benchmark comes next.
    for (Rigidbody* ball : balls)
        DestroyNow(ball->object);
}
BENCHMARK(StepWithTriggers)->ArgName("rolling")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}
