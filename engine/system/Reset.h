#pragma once
#include <source_location>

namespace engine {

/// Registers how a process-wide value becomes as it was at program start:
///     static inline ResetAtStart reset{[] { current = nullptr; }};
class ResetAtStart
{
public:
    /// Lower stages run first; within a stage the order is that of file names and lines, so it never changes.
    enum Stage
    {
        Early = -1,
        Normal = 0,
        Late = 1
    };

    ResetAtStart(
        void (*reset)(), Stage stage = Normal, std::source_location where = std::source_location::current());
};

/// Makes every registered value as it was at program start. For a new run in the same process, and for tests.
void ResetEverything();

} // namespace engine
