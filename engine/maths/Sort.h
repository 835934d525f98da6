#pragma once
#include <cstddef>
#include <functional>
#include <iterator>
#include <utility>
#include <vector>

namespace engine {

/// Sorts and keeps the order of equals. The same input gives the same order on every machine, and a
/// comparison that contradicts itself gives some order, never a crash. Allocates only when a list is longer
/// than any before.
template<class Range, class Less = std::less<>>
void StableSort(Range&& range, Less less = {})
{
    using Value = typename std::iterator_traits<decltype(std::begin(range))>::value_type;
    constexpr std::ptrdiff_t runLength = 8;
    const auto begin = std::begin(range);
    const std::ptrdiff_t count = std::end(range) - begin;

    for (std::ptrdiff_t start = 0; start < count; start += runLength) {
        const auto first = begin + start;
        const auto last = count - start > runLength ? first + runLength : begin + count;
        for (auto next = first + 1; next < last; ++next) {
            if (!less(*next, next[-1]))
                continue;
            Value value = std::move(*next);
            auto hole = next;
            do
                *hole = std::move(hole[-1]);
            while (--hole != first && less(value, hole[-1]));
            *hole = std::move(value);
        }
    }
    if (count <= runLength)
        return;

    // Taken out while in use, because a comparison may sort something itself.
    static thread_local std::vector<Value> spare;
    std::vector<Value> left = std::move(spare);
    for (std::ptrdiff_t length = runLength; length < count; length *= 2) {
        for (std::ptrdiff_t start = 0; start + length < count; start += 2 * length) {
            auto out = begin + start;
            auto right = out + length;
            const auto end = count - start > 2 * length ? right + length : begin + count;
            if (!less(*right, right[-1]))
                continue;
            left.assign(std::make_move_iterator(out), std::make_move_iterator(right));
            auto next = left.begin();
            while (next != left.end() && right != end)
                *out++ = less(*right, *next) ? std::move(*right++) : std::move(*next++);
            std::move(next, left.end(), out);
        }
    }
    left.clear();
    spare = std::move(left);
}

} // namespace engine
