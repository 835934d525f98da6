// The speed of objects, components, scenes and saved games.
#include "benchmarks/Allocations.h"
#include "engine/core/Copy.h"
#include "engine/core/Transform.h"
#include "engine/data/Json.h"
#include "engine/frame/Frame.h"
#include "engine/system/Files.h"
#include "engine/system/StartUp.h"
#include <benchmark/benchmark.h>

using namespace engine;

namespace {

constexpr double frame = 1.0 / 60;

// The text goes directly behind "objects:", so it has to begin with a space or a line break: " []"
// is an empty list, and ManyObjects starts with a new line.
void Begin(const std::string& objects = " []")
{
    Scenes::End();
    StartUp::Headless().Begin();
    Files::WriteText("scene.yaml", "$type: Scene\nobjects:" + objects);
    Scenes::Begin(Files::Join(Files::DataFolder(), "scene.yaml"));
}

/// Adds a number in every frame.
class Adder : public Component
{
public:
    float sum = 0;
    void OnFrame() override { sum += 0.5f; }
    // Makes the class and its field known by name, so that scene text can say `Adder: {sum: 1}`.
    DESCRIBE(Adder, Component, (sum))
};

/// Has fields but nothing to do.
class Holder : public Component
{
public:
    float a = 1, b = 2;
    Vec3 place;
    std::string label = "label";
    Ref<SceneObject> neighbour;
    DESCRIBE(Holder, Component, (a, b, place, label, neighbour))
};

/// Hears when it is switched on and off.
class Switched : public Component
{
public:
    // The hooks do no more than count, so what gets measured is the switching around them.
    int times = 0;
    void OnEnable() override { ++times; }
    void OnDisable() override { ++times; }
    DESCRIBE(Switched, Component, (times))
};

struct PlainAdder
{
    virtual ~PlainAdder() = default;
    virtual void OnFrame() { sum += 0.5f; }
    // Fills the object up to the size of an Adder, so that walking over ten thousand of them
    // touches as much memory. If an Adder had 64 bytes, with a pointer of 8 and a float of 4, this
    // would be 52. Adder has to stay larger than those two together.
    char others[sizeof(Adder) - sizeof(void*) - sizeof(float)];
    float sum = 0;
};

// Without this the compiler sees that there is only one class, and leaves the virtual calls out.
[[gnu::optimize("no-devirtualize", "no-devirtualize-speculatively")]] void TenThousandPlainVirtualCalls(
    benchmark::State& state)
{
    // Each object is allocated on its own and reached through a pointer, so the loop pays for
    // following it as well as for the virtual call.
    std::vector<std::unique_ptr<PlainAdder>> all;
    for (int i = 0; i < 10'000; ++i)
        all.push_back(std::make_unique<PlainAdder>());
    for (auto _ : state)
        for (const auto& one : all)
            one->OnFrame();
}
BENCHMARK(TenThousandPlainVirtualCalls)->Unit(benchmark::kMicrosecond);

// The same body serves both kinds: Adder shows the price of calling OnFrame, Holder that of
// components which ask for no call.
template<class T>
void TenThousandComponents(benchmark::State& state)
{
    Begin();
    SceneObject* object = SceneObject::Make("all");
    for (int i = 0; i < 10'000; ++i)
        object->Add<T>();
    // Two frames pass untimed, so that the work of starting ten thousand new components is over
    // before the loop.
    FrameLoop::Run(frame);
    FrameLoop::Run(frame);
    for (auto _ : state)
        FrameLoop::Run(frame);
}
BENCHMARK(TenThousandComponents<Adder>)
    ->Name("TenThousandComponentsWithOnFrame")
    ->Unit(benchmark::kMicrosecond);
BENCHMARK(TenThousandComponents<Holder>)
    ->Name("TenThousandComponentsWithoutHooks")
    ->Unit(benchmark::kMicrosecond);

SceneObject* MakeLamp()
{
    SceneObject* root = SceneObject::Make("lamp");
    // With the root this makes 20 objects. The first four parts hang from the root, the others
    // below those four: part 5 goes under child 1, part 6 under child 2.
    for (int i = 0; i < 19; ++i)
        SceneObject::Make("part", i < 4 ? root : root->Child(i % 4));
    // The neighbour is the root of the same tree, so copying the lamp also meets references inside
    // it, not just plain values.
    for (Transform* part : root->GetAllBelow<Transform>())
        for (int i = 0; i < 3; ++i)
            part->object->Add<Holder>()->neighbour = root;
    return root;
}

/// The same fields without an engine around them.
struct PlainObject
{
    std::string name = "part";
    std::vector<PlainObject*> children;
    std::vector<std::unique_ptr<Holder*>> unused;
    float pose[40]{};
};
struct PlainHolder
{
    virtual ~PlainHolder() = default;
    // Brings the object to about the size of a Holder. The label stays a real string, since
    // constructing it is part of the cost.
    char others[sizeof(Holder) - sizeof(std::string) - sizeof(void*)];
    std::string label = "label";
};

void TwentyObjectsAndSixtyComponentsByNew(benchmark::State& state)
{
    std::vector<std::unique_ptr<PlainObject>> objects;
    std::vector<std::unique_ptr<PlainHolder>> components;
    for (auto _ : state) {
        for (int i = 0; i < 20; ++i) {
            objects.push_back(std::make_unique<PlainObject>());
            // The lists were emptied after the last round, so the front is the first object of
            // this one. The children are plain pointers; the list called objects owns them all.
            objects.front()->children.push_back(objects.back().get());
        }
        for (int i = 0; i < 60; ++i)
            components.push_back(std::make_unique<PlainHolder>());
        // Freeing stays out of the time, as it does for the copies below. Clearing a vector keeps
        // its room, so later rounds don't pay for growing it again.
        state.PauseTiming();
        objects.clear();
        components.clear();
        state.ResumeTiming();
    }
}
BENCHMARK(TwentyObjectsAndSixtyComponentsByNew)->Unit(benchmark::kMicrosecond)->Iterations(3000);

void TwentyObjectsAndSixtyComponentsCopied(benchmark::State& state)
{
    Begin();
    SceneObject* lamp = MakeLamp();
    for (auto _ : state) {
        SceneObject* copy = Instantiate(lamp);
        state.PauseTiming();
        // The copy is destroyed and a frame is run while the clock stands, so that copies don't
        // gather in the scene and slow down later rounds.
        Destroy(copy);
        FrameLoop::Run(frame);
        state.ResumeTiming();
    }
}
BENCHMARK(TwentyObjectsAndSixtyComponentsCopied)->Unit(benchmark::kMicrosecond)->Iterations(3000);

void PooledObjectSwitchedOnAndOff(benchmark::State& state)
{
    Begin();
    SceneObject* ball = SceneObject::Make("ball");
    for (int i = 0; i < 10; ++i)
        ball->Add<Switched>();
    // Lets the new components settle in a frame first, so that only the switching counts as
    // allocations.
    FrameLoop::Run(frame);
    Allocations allocations;
    for (auto _ : state) {
        // One iteration is off and on again, which makes twenty calls of hooks for the ten
        // components.
        ball->Active(false);
        ball->Active(true);
    }
    allocations.Report(state);
}
BENCHMARK(PooledObjectSwitchedOnAndOff);

std::string ManyObjects(int count)
{
    std::string text = "\n";
    for (int i = 0; i < count; ++i) {
        const std::string id = std::to_string(i);
        text +=
            "- name: Prop " + id + "\n  id: p" + id + "\n  position: [" + id + ", 0.5, 2]\n  components:\n";
        // $p with the object's own number is the object that the Holder sits on, so each reference
        // points to something in its own entry.
        text += "  - Holder: {a: 0.25, place: [1, 2, 3], label: prop, neighbour: $p" + id +
            "}\n  - Adder: {sum: 1}\n";
        // Only objects with an odd number get a Switched. For 2000 objects that makes 2000
        // Holders, 2000 Adders and 1000 Switched.
        if (i % 2)
            text += "  - Switched\n";
    }
    return text;
}

void FrameOfTwoThousandRestingObjects(benchmark::State& state)
{
    Begin(ManyObjects(2000));
    // Ten frames go by before the counting, to leave the work that follows loading behind.
    for (int i = 0; i < 10; ++i)
        FrameLoop::Run(frame);
    Allocations allocations;
    for (auto _ : state)
        FrameLoop::Run(frame);
    allocations.Report(state);
}
BENCHMARK(FrameOfTwoThousandRestingObjects)->Unit(benchmark::kMicrosecond);

// The text is made once, outside the loop. What Begin does besides loading is in the time too:
// ending the scene of the round before, starting up and writing the file.
void SceneOfTwoThousandObjectsFromDiskToFirstFrame(benchmark::State& state)
{
    const std::string text = ManyObjects(2000);
    for (auto _ : state) {
        Begin(text);
        FrameLoop::Run(frame);
    }
}
BENCHMARK(SceneOfTwoThousandObjectsFromDiskToFirstFrame)->Unit(benchmark::kMillisecond);

/// Shaped like a saved game: tables of keys and values.
struct Document
{
    std::vector<std::string> keys;
    std::vector<float> values;
    std::vector<std::string> texts;
    DESCRIBE(Document, void, (keys, values, texts))
};

// Three lists in step, where one index belongs to one entry: entry 7 has the key lv_home_prop_7
// and the value 2.59. The texts hold JSON themselves, so their quotes have to be escaped on
// writing and read back again.
Document OneMegabyte()
{
    Document document;
    for (int i = 0; i < 12'000; ++i) {
        document.keys.push_back("lv_home_prop_" + std::to_string(i));
        document.values.push_back(static_cast<float>(i) * 0.37f);
        document.texts.push_back("{\"pid\":" + std::to_string(i) + ",\"merch\":\"Floor lamp\",\"x\":0.5}");
    }
    return document;
}

void SaveOfOneMegabyteWritten(benchmark::State& state)
{
    Document document = OneMegabyte();
    for (auto _ : state)
        benchmark::DoNotOptimize(ToJson(document));
    // Written once more outside the loop, to show the real size beside the time.
    state.counters["bytes"] = static_cast<double>(ToJson(document).size());
}
BENCHMARK(SaveOfOneMegabyteWritten)->Unit(benchmark::kMillisecond);

void SaveOfOneMegabyteRead(benchmark::State& state)
{
    Document document = OneMegabyte();
    // The text is written before the loop, so only reading is timed. It goes back into the
    // document it came from, which keeps the making of a new one out of the rounds.
    const std::string text = ToJson(document);
    for (auto _ : state)
        FromJson(text, document);
}
BENCHMARK(SaveOfOneMegabyteRead)->Unit(benchmark::kMillisecond);

}
