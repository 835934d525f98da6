// What lists lack.
#pragma once
#include "engine/maths/Random.h"
#include <random>

namespace framework {

/// An element by chance; none, 0 or empty where there is nothing to choose from.
template<class List>
auto GetRandomElement(const List& list) -> typename List::value_type
{
    if (list.empty())
        return {};
    return list[engine::Random::Range(0, static_cast<int>(list.size()))];
}

template<class List>
void RemoveLast(List& list)
{
    if (!list.empty())
        list.pop_back();
}

/// `draw(n)` gives a number from 0 up to, but not including, n.
template<class List, class Draw>
void ShuffleBy(List& list, const Draw& draw)
{
    for (size_t n = list.size(); n > 1; --n)
        std::swap(list[draw(static_cast<int>(n))], list[n - 1]);
}
template<class List>
void Shuffle(List& list)
{
    ShuffleBy(list, [](int n) { return engine::Random::Range(0, n); });
}
/// In an order that nobody can foresee, and that no repeated run repeats.
template<class List>
void ShuffleSlowButGood(List& list)
{
    std::random_device source;
    ShuffleBy(list, [&source](int n) { return std::uniform_int_distribution(0, n - 1)(source); });
}

/// All choices of so many elements, each choice in rising order, so that equal elements never meet.
template<class T, class Less = std::less<>>
std::vector<std::vector<T>> GetKCombinations(const std::vector<T>& list, int length, const Less& less = {})
{
    std::vector<std::vector<T>> combinations;
    if (length > 0)
        for (const T& element : list)
            combinations.push_back({element});
    for (int size = 2; size <= length; ++size) {
        std::vector<std::vector<T>> longer;
        for (const std::vector<T>& shorter : combinations)
            for (const T& element : list)
                if (less(shorter.back(), element))
                    (longer.emplace_back(shorter)).push_back(element);
        combinations = std::move(longer);
    }
    return combinations;
}

}
