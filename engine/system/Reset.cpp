/*
 * Collects reset functions in one list and runs them on request. A ResetAtStart keeps nothing
 * itself: its constructor adds the function, stage and place to the list, and ResetEverything
 * sorts a copy by stage, file and line before calling them.
 */
#include "engine/system/Reset.h"

#include <algorithm>
#include <cstring>
#include <vector>

namespace engine {

namespace {

struct Entry
{
    void (*reset)();
    ResetAtStart::Stage stage;
    std::source_location where;

    bool operator<(const Entry& other) const
    {
        if (stage != other.stage)
            return stage < other.stage;
        int files = std::strcmp(where.file_name(), other.where.file_name());
        return files != 0 ? files < 0 : where.line() < other.where.line();
    }
};

std::vector<Entry>& Entries()
{
    // Built on first use, since static initialisers in different source files run in no fixed
    // order.
    static std::vector<Entry> entries;
    return entries;
}

} // namespace

ResetAtStart::ResetAtStart(void (*reset)(), Stage stage, std::source_location where)
{
    Entries().push_back({reset, stage, where});
}

void ResetEverything()
{
    std::vector<Entry> entries = Entries();
    std::stable_sort(entries.begin(), entries.end());
    for (const Entry& entry : entries)
        entry.reset();
}

} // namespace engine
