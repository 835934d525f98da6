#pragma once
#include <benchmark/benchmark.h>

/// Counts what the program takes from the heap while it lives.
class Allocations
{
public:
    Allocations() : before(count) {}
    /// Shows the number per iteration beside the time.
    void Report(benchmark::State& state) const
    {
        state.counters["allocations"] =
            benchmark::Counter(static_cast<double>(count - before), benchmark::Counter::kAvgIterations);
    }
    static inline long count = 0;

private:
    long before;
};
