/*
 * Keeps a pass's components sorted by run order, then id; newcomers gather apart until the next
 * pass begins, so joining doesn't move the list being walked.
 */
#include "engine/frame/Pass.h"
#include <cassert>

namespace engine {

bool Pass::IsBefore(const Component* a, const Component* b)
{
    const int first = a->Type().runOrder, second = b->Type().runOrder;
    return first != second ? first < second : a->Id() < b->Id();
}

void Pass::Purge()
{
    auto hasGone = [](const Component* component) { return !component->IsAlive(); };
    std::erase_if(components, hasGone);
    std::erase_if(joining, hasGone);
}

void Pass::Settle()
{
    if (joining.empty())
        return;
    std::sort(joining.begin(), joining.end(), IsBefore);
    const size_t old = components.size();
    components.insert(components.end(), joining.begin(), joining.end());
    joining.clear();
    // Both parts are sorted, so merging is needed only if they overlap: orders 0, 5 joined by 3
    // need it, joined by 7 don't.
    if (old && IsBefore(components[old], components[old - 1]))
        std::inplace_merge(components.begin(), components.begin() + old, components.end(), IsBefore);
    assert(std::ranges::is_sorted(components, IsBefore));
}

}
