// How the man gets about wherever a player puts things, in the game's own seconds.
#include "tests/pilots/FurnishedRoom.h"
#include <benchmark/benchmark.h>

namespace {

constexpr int rooms = 30;

void GettingAboutForAnHourAtRandom(benchmark::State& state)
{
    // Seconds stuck and floating add up over the rooms, while the longest is the worst single one.
    // With 30 rooms each gets 3600 / 30 = 120 seconds, which makes the hour.
    FurnishedRoom::Stops all;
    for (auto _ : state)
        for (int seed = 0; seed < rooms; ++seed) {
            const FurnishedRoom::Stops stops = FurnishedRoom(seed).PushAtRandom(3600.0f / rooms);
            all = {all.seconds + stops.seconds, std::max(all.longest, stops.longest),
                all.floating + stops.floating};
        }
    state.counters = {{"stuck s", all.seconds}, {"longest s", all.longest}, {"floating s", all.floating}};
}

void GettingAboutToSpots(benchmark::State& state)
{
    using enum FurnishedRoom::Spot;
    // Each room adds a thirtieth of its result, so a Reach of 1 in all thirty rooms gives 100. The
    // counters are added to and not set, so a second iteration would double them.
    for (auto _ : state)
        for (const auto& [name, spot] : {std::pair{"floor %", Floor}, {"wall %", Wall}, {"shelf %", Shelf},
                 {"ceiling %", Ceiling}, {"table %", TableTop}})
            for (int seed = 0; seed < rooms; ++seed)
                state.counters[name].value += FurnishedRoom(seed).Reach(spot, 30) * 100.0 / rooms;
}

void GettingAboutOverFurniture(benchmark::State& state)
{
    for (auto _ : state)
        state.counters = {{"tables of 20", TablesClimbed()}, {"wardrobe s", SecondsPastWardrobe(0)},
            {"with gap s", SecondsPastWardrobe(0.45f)}};
}

void GettingAboutByTheStick(benchmark::State& state)
{
    for (auto _ : state) {
        // This assignment replaces the whole set of counters, so it has to come before the loop
        // that adds one for each strength of the stick.
        state.counters = {{"quarter turn s", SecondsToTurn({0, 1})}, {"reversing s", SecondsToTurn({-1, 0})}};
        for (const float strength : {0.3f, 0.5f, 0.7f, 1.0f})
            state.counters[engine::Strings::Format("m/s at {0:0.0}", strength)] = SpeedAtStick(strength);
    }
}

BENCHMARK(GettingAboutForAnHourAtRandom)->Unit(benchmark::kSecond)->Iterations(1);
// One iteration is fixed here, because the sums in the counters are percentages only after a
// single pass.
BENCHMARK(GettingAboutToSpots)->Unit(benchmark::kSecond)->Iterations(1);
BENCHMARK(GettingAboutOverFurniture)->Unit(benchmark::kSecond)->Iterations(1);
BENCHMARK(GettingAboutByTheStick)->Unit(benchmark::kSecond)->Iterations(1);

}
