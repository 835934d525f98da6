// What it costs that numbers are read anew in every frame, as they are by the hundred in each scene.
#include "benchmarks/Allocations.h"
#include "engine/frame/Frame.h"
#include "engine/system/Files.h"
#include "engine/system/StartUp.h"
#include "framework/values/NumberSync.h"
#include "framework/values/StoredNumbers.h"

using namespace framework;

namespace {

constexpr int count = 5000;
constexpr double frame = 1.0 / 60;

/// Reads a number without an engine around it.
struct PlainPoller
{
    virtual ~PlainPoller() = default;
    virtual float Read() const { return *source; }
    void Poll()
    {
        if (const float now = Read(); now != last)
            last = now;
    }
    float* source = nullptr;
    float last = 0;
    // Pads the object to the size S of the engine's own poller. With 8-byte pointers the virtual
    // table, source and last take 20 bytes, so the padding ends at S - 4 and alignment rounds that
    // up to S, if S is divisible by 8.
    char others[sizeof(NumberBehaviourSyncBase) - 3 * sizeof(void*)];
};

void FiveThousandPlainPollers(benchmark::State& state)
{
    // Must not grow or shrink from here on, as the pollers keep addresses into it.
    std::vector<float> numbers(count);
    std::vector<std::unique_ptr<PlainPoller>> all;
    for (float& number : numbers) {
        all.push_back(std::make_unique<PlainPoller>());
        all.back()->source = &number;
    }
    for (auto _ : state) {
        for (const auto& one : all)
            one->Poll();
        // Makes the compiler assume that memory has changed, so the numbers are read again in the
        // next pass.
        benchmark::ClobberMemory();
    }
}
BENCHMARK(FiveThousandPlainPollers)->Unit(benchmark::kMicrosecond);

/// A third read a number's progress, a third show a number as text, and a third wait for a button.
void FiveThousandPollingComponents(benchmark::State& state)
{
    Scenes::End();
    StartUp::Headless().Begin();
    constexpr int numberCount = 500;
    std::string text = "$type: Scene\nobjects:\n";
    for (int i = 0; i < numberCount; ++i)
        text += Strings::Format("- {{name: number, id: n{0}, components: [FloatBehaviour]}}\n", i);
    for (int i = 0; i < count; ++i) {
        static constexpr const char* pollers[] = {
            "[NumberBehaviourNumberSync: {{numberType: Progress, numberBehaviour: $n{0}/FloatBehaviour}}]",
            "[TextMesh, NumberBehaviourTextDisplayer: {{numberBehaviour: $n{0}/FloatBehaviour}}]",
            "[SwitchConditionInputButton]"};
        // Just the poller goes through Format, where doubled braces stand for single ones.
        // Component 501 is of kind 0 and reads n1; the button's text has no place for a number.
        text += "- {name: poller, components: " + Strings::Format(pollers[i % 3], i % numberCount) + "}\n";
    }
    const std::string path = Files::Join(Files::DataFolder(), "numbers.yaml");
    Files::WriteText(path, text);
    Scenes::Begin(path);

    const std::vector<FloatBehaviour*> numbers = Scenes::FindAll<FloatBehaviour>();
    // May not exceed the 500 numbers, as it is used as an index below.
    const int64_t changes = state.range(0);
    float value = 0;
    const auto run = [&] {
        // Flips between 1 and 0, so each call sets a value that differs from the last.
        value = 1 - value;
        for (int64_t i = 0; i < changes; ++i)
            numbers[i]->Value(value);
        FrameLoop::Run(frame);
    };
    for (int i = 0; i < 10; ++i)
        run();
    Allocations allocations;
    for (auto _ : state)
        run();
    allocations.Report(state);
}
BENCHMARK(FiveThousandPollingComponents)->ArgName("changes")->Arg(0)->Arg(50)->Unit(benchmark::kMicrosecond);

}
