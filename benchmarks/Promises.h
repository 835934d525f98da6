#pragma once
#include <benchmark/benchmark.h>

/// Prints the rows as they come, and holds them against what we promise.
class PromiseKeeper : public benchmark::ConsoleReporter
{
public:
    PromiseKeeper();
    void ReportRuns(const std::vector<Run>& runs) override;
    /// A line for each promise that was measured: figure, aim, met or missed.
    void PrintVerdict() const;

private:
    std::vector<Run> all;
};
