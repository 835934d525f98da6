/*
 * Runs the benchmarks with a reporter that also gives a verdict at the end. The allocation
 * functions are replaced for the whole program, so that a benchmark can tell how many allocations
 * its loop made.
 */
#include "benchmarks/Allocations.h"
#include "benchmarks/Promises.h"
#include "engine/core/Scene.h"
#include "engine/system/Log.h"
#include "engine/system/Memory.h"
#include <cstdlib>
#include <new>

// The standard array form calls this one, so arrays are counted as well.
void* operator new(std::size_t size)
{
    ++Allocations::count;
    if (void* memory = std::malloc(size))
        return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

// Nothing stands between the rows.
static const engine::StartUpWork quiet{
    engine::StartUpWork::BeforeFirstScene, [] { engine::Log::Enabled(false); }};

int main(int count, char** arguments)
{
    engine::Memory::TakeInLargePages();
    benchmark::Initialize(&count, arguments);
    if (benchmark::ReportUnrecognizedArguments(count, arguments))
        return 1;
    PromiseKeeper keeper;
    benchmark::RunSpecifiedBenchmarks(&keeper);
    engine::Scenes::End();
    keeper.PrintVerdict();
}
