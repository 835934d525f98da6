/*
 * Runs 3000 rounds of random inserts, updates and removals on a BoxTree and mirrors them in a
 * plain map of boxes. Every twentieth round puts a box query and a ray query to the tree and then
 * looks at the map box by box for the truth. The generator has a fixed seed, so the round number
 * printed with a failure can be found again.
 */
#include "engine/physics/collision/BoxTree.h"
#include <gtest/gtest.h>
#include <map>
#include <random>
#include <set>

using namespace engine;

// Things come, go and move at random; the tree must find just what a look at each of them finds.
TEST(BoxTree, FindsWhatALookAtEachBoxFinds)
{
    std::mt19937 random(7);
    const auto number = [&](float most) { return std::uniform_real_distribution<float>(0, most)(random); };
    const auto anyBox = [&] {
        const float size = number(1) < 0.1f ? 8 : 0.5f;
        return Bounds{{number(10), number(3), number(10)}, {number(size), number(size), number(size)}};
    };
    BoxTree tree;
    std::map<int, Bounds> boxes;
    for (int round = 0; round < 3000; ++round) {
        const int item = random() % 200;
        const auto known = boxes.find(item);
        // A new item gets the same fixed box whenever round is a multiple of 5, so the tree also
        // has to cope with exact duplicates.
        if (known == boxes.end())
            tree.Insert(item, boxes[item] = round % 5 ? anyBox() : Bounds{{1, 1, 1}, {1, 1, 1}});
        else if (round % 3)
            tree.Update(item, known->second = anyBox());
        else {
            tree.Remove(item);
            boxes.erase(known);
        }
        tree.Improve(round % 4);
        if (round % 20)
            continue;

        const Bounds asked = anyBox();
        std::set<int> found;
        tree.EachIn(asked, [&](int place) { return found.insert(place).second; });
        const Vec3 origin{number(10), number(3), number(10)}, way = Vec3{number(2) - 1, 0, 1}.Normalized();
        std::set<int> passed;
        const float length = 5;
        // Along a ray the tree may name a box once; a repeat makes the insert, and so the test,
        // fail.
        tree.EachAlong(origin, way, length, {}, [&](int place) { EXPECT_TRUE(passed.insert(place).second); });
        for (const auto& [place, box] : boxes) {
            // Extra finds are accepted here; a missed box is what fails.
            if (box.Overlaps(asked)) {
                EXPECT_TRUE(found.contains(place)) << round;
            }
            // Looks at 21 points of the ray, from 0 to 5.
            for (float along = 0; along <= length; along += 0.25f)
                if (box.Contains(origin + way * along)) {
                    EXPECT_TRUE(passed.contains(place)) << round;
                }
        }
        EXPECT_LE(found.size(), boxes.size());
    }
}
