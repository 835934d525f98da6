/*
 * Keeps a pass sorted by key: joins wait and leaves blank their entry until `Settle` works both in
 * as the next run starts.
 */
#include "engine/core/Pass.h"

namespace engine {

void Pass::Leave(Component& component)
{
    const uint64_t key = KeyOf(component);
    std::erase_if(joining, [&](const Entry& entry) { return entry.component == &component; });
    auto place = std::lower_bound(entries.begin(), entries.end(), Entry{key, nullptr});
    if (place != entries.end() && place->component == &component) {
        // Erasing here would shift entries under a walking `Run`, which would then skip one.
        place->component = nullptr;
        ++gone;
    }
}

void Pass::Settle()
{
    // Blanks go first: a component that left and rejoined would otherwise share its key with one,
    // and `Leave` might find that.
    if (gone) {
        std::erase_if(entries, [](const Entry& entry) { return !entry.component; });
        gone = 0;
    }
    if (joining.empty())
        return;
    std::sort(joining.begin(), joining.end());
    const size_t old = entries.size();
    entries.insert(entries.end(), joining.begin(), joining.end());
    joining.clear();
    if (old && entries[old] < entries[old - 1])
        std::inplace_merge(entries.begin(), entries.begin() + old, entries.end());
}

void Pass::Clear()
{
    entries.clear();
    joining.clear();
    gone = 0;
}

}
