// A hundred texts that change in one frame.
#include "engine/fonts/FontFace.h"
#include "engine/fonts/TextLayout.h"
#include <benchmark/benchmark.h>

using namespace engine;

namespace {

// Layouts for each pass of a benchmark, so a reported time is that of all hundred together.
constexpr int count = 100;

std::string Line(int number)
{
    // The tags are part of the text, so rich text is measured too.
    return "Score " + std::to_string(number) + " of 3000: the <b>sleepy</b> man crawls over the wall";
}

void ChangeHundredTexts(benchmark::State& state)
{
    std::vector<TextLayout> layouts(count);
    int number = 0;
    for (auto _ : state)
        for (TextLayout& layout : layouts) {
            // The number goes on from layout to layout and pass to pass, so no layout gets the
            // text that it had before.
            const std::string text = Line(number++);
            layout.Update({.text = text, .size = 24, .bestFit = state.range(0) != 0}, {300, 100}, 1);
            // Without a use of the result the compiler might drop the work.
            benchmark::DoNotOptimize(layout.Vertices().data());
        }
}
BENCHMARK(ChangeHundredTexts)->ArgName("bestFit")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

void KeepHundredTexts(benchmark::State& state)
{
    std::vector<TextLayout> layouts(count);
    // Made once outside the loop: each layout is given equal input in every pass, and the first
    // pass alone brings something new.
    const std::string text = Line(0);
    for (auto _ : state)
        for (TextLayout& layout : layouts) {
            layout.Update({.text = text, .size = 24}, {300, 100}, 1);
            benchmark::DoNotOptimize(layout.Vertices().data());
        }
}
BENCHMARK(KeepHundredTexts)->Unit(benchmark::kMicrosecond);

/// The yardstick: only asking the font for each letter.
void LookUpLettersOfHundredTexts(benchmark::State& state)
{
    // Fetched before the loop, so finding the default font isn't measured.
    FontFace* face = Font::Default()->Face();
    int number = 0;
    for (auto _ : state)
        for (int i = 0; i < count; ++i)
            for (const char letter : Line(number++))
                benchmark::DoNotOptimize(face->Has(char32_t(letter)));
}
BENCHMARK(LookUpLettersOfHundredTexts)->Unit(benchmark::kMicrosecond);

}
