/*
 * Gathers the results of the benchmarks while they are printed, then compares them with a table of
 * aims. ReportRuns is called by the library as results come in and keeps a copy of them;
 * PrintVerdict goes through the table afterwards and looks each row up among these copies by its
 * name. A figure is either a counter of the row or its time in milliseconds, less the figure of a
 * yardstick where one is given. Promises without a figure are passed over, so a run of a few
 * benchmarks gives a verdict on just those.
 */
#include "benchmarks/Promises.h"
#include <algorithm>
#include <cstdio>
#include <optional>
#include <unistd.h>

namespace {

/// What is measured by the row of that name: one of its counters or, without one, its time in milliseconds.
struct Promise
{
    const char* what;
    // The start of the benchmark's name, complete up to a slash or to the end, arguments included.
    const char* row;
    // Has to match the key in state.counters letter for letter, or the promise drops out of the
    // verdict.
    const char* counter;
    // In the unit of the figure: milliseconds for a time, otherwise whatever the counter holds.
    double aim;
    enum
    {
        AtMost,
        AtLeast
    } kind = AtMost;
    const char* yardstick = nullptr; ///< The row whose figure is taken off.
};

// Names of rows and counters are tied to the benchmarks by their text alone, so whoever renames a
// benchmark, an argument or a counter has to change it here too. The verdict keeps the order of
// this table.
const Promise promises[] = {
    {"from the command to the first picture, ms", "StartOfTheGame", nullptr, 1500},
    {"from the box into a story of one room, ms", "LoadingAStory/one room", nullptr, 1500},
    {"from the box into a story of four rooms, ms", "LoadingAStory/four rooms", nullptr, 1500},
    {"a frame of a card, not drawn, ms", "AFrameOfAMission", nullptr, 1},
    {"the same among 200 props, ms", "AFrameOfAFullHouse/crawling", nullptr, 1},
    {"the same with all of them flying, ms", "AFrameOfAFullHouse/flying", nullptr, 5},
    {"heap allocations in a full house at rest", "AFrameOfAFullHouse/resting", "allocations", 0},
    {"memory of a full house, MB", "AFrameOfAFullHouse/resting", "MB", 400},
    {"a frame without a graphics card, ms", "AFrameWithoutAGraphicsCard/at night, all lamps on:0", nullptr,
        33},
    {"the same at night with all lamps on, ms", "AFrameWithoutAGraphicsCard/at night, all lamps on:1",
        nullptr, 33},
    {"frames that stutter by over 5 ms", "Stutter/warmed up:1", "above 5 ms", 0},
    {"triangles of a full room", "TrianglesOfAFullRoom", "triangles", 150000},
    {"a full house handed to the graphics card, ms", "SubmitFullHouse", nullptr, 1.5},
    {"physics of a room with everything tumbling, ms", "CrawlingThroughTheRoom/stirred:1", "physics ms", 1},
    {"10,000 rays among 300 props, ms", "RaysInOneCall/hits:1", nullptr, 3.3},
    {"three tasks of a card, ms a frame", "FrameOfACard/three_children", nullptr, 0.1, Promise::AtMost,
        "FrameOfACard/yardstick"},
    {"dealing the cards, ms", "DealingInAHouseOf200Props/attic", nullptr, 20},
    {"keeping a photo, ms", "KeepingAPhoto/whole", nullptr, 8},
    {"200 props at rest, ms a frame above bare bodies", "PropsAtRest/1", nullptr, 0.2, Promise::AtMost,
        "PropsAtRest/0"},
    {"making a prop, ms", "MakingAProp", nullptr, 0.2},
    {"walkers, magnets and lights among 200 props, ms a frame", "BusyRoom", nullptr, 4},
    {"a dream with 250 drops, ms a frame", "ACupOfDrops", nullptr, 4},
    {"slowest frame of building the cabbage, ms", "BuildingTheCabbage", "slowest ms", 30},
    {"six sensors among 300 props, ms a frame", "SensorsAmongProps/6", nullptr, 1, Promise::AtMost,
        "SensorsAmongProps/0"},
    {"finding the free spots of a room, ms", "RebuildingTheSpotsOfARoom", nullptr, 10},
    {"loading a house of 200 props, ms", "LoadingTheHouse", nullptr, 100},
    {"saving a house of 200 props, ms", "SavingTheHouse", nullptr, 10},
    {"slowest frame of a change of room, ms", "ChangingRooms", "slowest ms", 30},
    {"slowest frame of opening the shop, ms", "OpeningTheShop", "slowest ms", 30},
    {"slowest frame of opening the developer's view, ms", "OpeningTheDevelopersView", "slowest ms", 30},
    {"writing a save of 1 MB, ms", "WriteSaveDocument", nullptr, 15},
    {"reading a save of 1 MB, ms", "ReadSaveDocument", nullptr, 25},
    {"a hundred new texts, ms", "ChangeHundredTexts/bestFit:0", nullptr, 2},
    {"300 sounds at once, ms a frame", "HandOverThreeHundredSounds", nullptr, 0.3},
    {"stuck in an hour of random crawling, s", "GettingAboutForAnHourAtRandom", "stuck s", 60},
    {"stuck at a stretch, s", "GettingAboutForAnHourAtRandom", "longest s", 8},
    {"floating in that hour, s", "GettingAboutForAnHourAtRandom", "floating s", 0},
    {"floor reached within 30 s, %", "GettingAboutToSpots", "floor %", 90, Promise::AtLeast},
    {"wall, %", "GettingAboutToSpots", "wall %", 90, Promise::AtLeast},
    {"shelf, %", "GettingAboutToSpots", "shelf %", 90, Promise::AtLeast},
    {"ceiling, %", "GettingAboutToSpots", "ceiling %", 90, Promise::AtLeast},
    {"table, %", "GettingAboutToSpots", "table %", 90, Promise::AtLeast},
    {"tables climbed, of 20", "GettingAboutOverFurniture", "tables of 20", 18, Promise::AtLeast},
    {"past a wardrobe with a gap behind it, s", "GettingAboutOverFurniture", "with gap s", 12},
    {"a quarter turn, s", "GettingAboutByTheStick", "quarter turn s", 1.2},
    {"reversing, s", "GettingAboutByTheStick", "reversing s", 1.6},
};

using Run = benchmark::BenchmarkReporter::Run;

// The adjusted times are per iteration and in the row's own unit, and the multiplier says how many
// of that unit make a second: 2500 microseconds / 1,000,000 * 1000 = 2.5 ms.
double Milliseconds(const Run& run)
{
    const std::string name = run.benchmark_name();
    // The library ends the name this way when a benchmark asks for real or manual time.
    // StartOfTheGame needs it: its work is done in another process, which the CPU time of this one
    // leaves out.
    const bool isReal = name.ends_with("real_time") || name.ends_with("manual_time");
    return (isReal ? run.GetAdjustedRealTime() : run.GetAdjustedCPUTime()) /
        benchmark::GetTimeUnitMultiplier(run.time_unit) * 1000;
}

/// A row that was left out or couldn't be measured has no figure.
std::optional<double> Figure(const std::vector<Run>& runs, const std::string& row, const char* counter)
{
    // The first match counts when several rows fit, as with repetitions or with a name given
    // without its arguments.
    const auto run = std::ranges::find_if(runs, [&](const Run& one) {
        const std::string name = one.benchmark_name();
        // The slash keeps "PropsAtRest/1" from matching "PropsAtRest/10", yet lets through what
        // the library appends, as in "StartOfTheGame/iterations:5/real_time".
        return !one.error_occurred && (name == row || name.starts_with(row + '/'));
    });
    if (run == runs.end())
        return {};
    if (!counter)
        return Milliseconds(*run);
    const auto found = run->counters.find(counter);
    return found == run->counters.end() ? std::nullopt : std::optional<double>(found->second);
}

}

// Colours are escape codes, which would end up as stray characters in a file or a pipe.
PromiseKeeper::PromiseKeeper() : ConsoleReporter(isatty(STDOUT_FILENO) ? OO_Color : OO_None) {}

// Comes in several calls, so the runs are appended. They are copied because the verdict is printed
// long after the call is over.
void PromiseKeeper::ReportRuns(const std::vector<Run>& runs)
{
    ConsoleReporter::ReportRuns(runs);
    all.insert(all.end(), runs.begin(), runs.end());
}

void PromiseKeeper::PrintVerdict() const
{
    int measured = 0, met = 0;
    for (const Promise& promise : promises) {
        std::optional<double> figure = Figure(all, promise.row, promise.counter);
        if (figure && promise.yardstick) {
            // The yardstick is read by the same counter, or as a time like the row itself. With
            // 2.5 ms for "PropsAtRest/1" and 2.4 ms for "PropsAtRest/0" the figure is 0.1 ms. If
            // the yardstick wasn't measured, the figure is dropped too, as the bare number would
            // be held against the wrong aim.
            const std::optional<double> yardstick = Figure(all, promise.yardstick, promise.counter);
            figure = yardstick ? std::optional(*figure - *yardstick) : std::nullopt;
        }
        if (!figure)
            continue;
        // Absorbs the error of the subtraction: 2.2 - 2.0 gives slightly more than 0.2 in binary
        // and still meets an aim of 0.2.
        constexpr double rounding = 1e-9;
        const double above = *figure - promise.aim;
        // For AtLeast the sign turns round: 88 % against an aim of 90 gives -2 and is missed,
        // while 12 ms against 30 gives -18 and is met.
        const bool isMet = promise.kind == Promise::AtLeast ? above >= -rounding : above <= rounding;
        // The heading waits for the first figure, so nothing is printed when no promise was
        // measured.
        if (measured++ == 0)
            std::printf("\n%-58s %10s %10s\n", "What we promise", "figure", "aim");
        met += isMet;
        std::printf(
            "%-58s %10.4g %10.6g  %s\n", promise.what, *figure, promise.aim, isMet ? "met" : "missed");
    }
    if (measured > 0)
        std::printf("%d of %d promises are met.\n", met, measured);
}
