/*
 * Checks that the sort is stable, and that it keeps its elements under comparisons that std::sort
 * would not have to survive: random answers and nested sorts.
 */
#include "engine/maths/Sort.h"
#include "engine/maths/Random.h"
#include <algorithm>
#include <gtest/gtest.h>
#include <memory>

using namespace engine;

namespace {

TEST(StableSort, keepsTheOrderOfEquals)
{
    RandomGenerator random(6);
    for (int length : {0, 1, 2, 7, 8, 9, 16, 17, 100, 1000}) {
        std::vector<std::pair<int, int>> list;
        for (int i = 0; i < length; ++i)
            list.emplace_back(random.Range(0, 20), i);
        auto sorted = list;
        StableSort(sorted, [](const auto& a, const auto& b) { return a.first < b.first; });
        // The second number is the original position, so sorting whole pairs gives exactly the
        // stable order.
        std::sort(list.begin(), list.end());
        EXPECT_EQ(sorted, list) << length;
    }
}

TEST(StableSort, losesNothingToAComparisonWithoutSense)
{
    RandomGenerator random(7);
    std::vector<std::shared_ptr<int>> list;
    for (int i = 0; i < 500; ++i)
        list.push_back(std::make_shared<int>(i));
    // Chances of 0 and 1 both answer true throughout, 2 answers like a coin and 100 is nearly
    // always false.
    for (int chance : {0, 1, 2, 100}) {
        StableSort(list, [&](const auto&, const auto&) { return random.Range(0, chance) == 0; });
        std::vector<int> values;
        for (const auto& item : list)
            values.push_back(*item);
        std::sort(values.begin(), values.end());
        for (int i = 0; i < 500; ++i)
            ASSERT_EQ(values[i], i);
    }
}

TEST(StableSort, mayRunInsideItsOwnComparison)
{
    std::vector<int> list, expected;
    for (int i = 0; i < 50; ++i) {
        // 37 shares no factor with 50, so each number from 0 to 49 appears once.
        list.push_back(i * 37 % 50);
        expected.push_back(i);
    }
    StableSort(list, [](int a, int b) {
        std::vector<int> other(20, a);
        other[0] = b;
        StableSort(other);
        // The inner result takes part in the answer, so a nested sort that disturbs either list
        // shows up in the final order.
        return a < b && other.front() == std::min(a, b);
    });
    EXPECT_EQ(list, expected);
}

} // namespace
