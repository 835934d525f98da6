#pragma once
#include "engine/maths/Bounds.h"
#include "engine/physics/dynamics/Lanes.h"
#include <limits>
#include <vector>

namespace engine {

/// A dynamic bounding volume hierarchy. Its nodes have four children each, whose boxes are tested at once
/// (SIMD). Items are small numbers that its owner gives to things.
class BoxTree
{
public:
    bool Has(int item) const { return item < int(places.size()) && places[item] != none; }
    void Insert(int item, const Bounds& box);
    void Remove(int item);
    /// Boxes have some room to spare, so small moves change nothing.
    void Update(int item, const Bounds& box);
    bool MayMeet(int item, const Bounds& box) const;
    /// What comes, moves and goes makes a tree worse. This mends it below so many nodes, each in its turn.
    void Improve(int count);

    /// Calls `visit(item)` for each whose box may meet the given one, until it gives false.
    template<class Visit>
    bool EachIn(const Bounds& box, const Visit& visit) const
    {
        return nodes.empty() || WalkIn(0, {box.Min(), box.Max()}, visit);
    }

    /// Calls `visit(item)` for those near the way of a box of half the size `margin`, roughly the nearest
    /// first. `visit` may shorten `length` meanwhile.
    template<class Visit>
    void EachAlong(Vec3 origin, Vec3 direction, const float& length, Vec3 margin, const Visit& visit) const
    {
        if (!nodes.empty())
            WalkAlong({0, 0}, Seeker(origin, direction, margin), length, visit);
    }

private:
    static constexpr int none = std::numeric_limits<int>::min();
    static constexpr int stackSize = 96;

    struct Box
    {
        Vec3 min, max;

        float HalfArea() const
        {
            const Vec3 size = max - min;
            return size.x * size.y + size.y * size.z + size.z * size.x;
        }
        Box With(const Box& other) const { return {Min(min, other.min), Max(max, other.max)}; }
        bool Contains(const Box& other) const { return With(other) == *this; }
        bool operator==(const Box&) const = default;
    };

    /// Four children. A child is the number of a node, the complement of an item, or `none`.
    struct Node
    {
        std::array<Four, 3> min, max; ///< By axis, a lane for each child.
        std::array<int, 4> children;
        int place; ///< In its parent: its number times four and the lane.

        explicit Node(int place);
        Box BoxOf(int lane) const;
        void Put(int lane, int child, const Box& box);
        void Clear(int lane);
        Box Around() const;
    };

    /// The slab test for a ray, or a box that moves along it.
    struct Seeker
    {
        std::array<Four, 3> toMin, toMax, inverse;

        Seeker(Vec3 origin, Vec3 direction, Vec3 margin);
        /// Where the way enters each child's box, and which of them it meets.
        std::pair<Four, unsigned> Enter(const Node& node, float length) const
        {
            Four first{}, last = Four{} + length;
            for (int axis = 0; axis < 3; ++axis) {
                const Four a = (node.min[axis] - toMin[axis]) * inverse[axis];
                const Four b = (node.max[axis] - toMax[axis]) * inverse[axis];
                first = Max(first, Min(a, b));
                last = Min(last, Max(a, b));
            }
            return {first, BitsOf(first <= last)};
        }
    };

    // A tree may be deeper than the stack when many things stand in one place; then it starts another one.
    template<class Visit>
    bool WalkIn(int root, const Box& box, const Visit& visit) const
    {
        int waiting[stackSize];
        waiting[0] = root;
        int count = 1;
        while (count > 0) {
            const Node& node = nodes[waiting[--count]];
            for (unsigned bits = Meets(node, box); bits != 0; bits &= bits - 1) {
                const int child = node.children[std::countr_zero(bits)];
                if (child < 0) {
                    if (!visit(~child))
                        return false;
                } else if (count < stackSize) {
                    waiting[count++] = child;
                } else if (!WalkIn(child, box, visit)) {
                    return false;
                }
            }
        }
        return true;
    }

    struct Met
    {
        int child;
        float enter;
    };
    template<class Visit>
    void WalkAlong(Met root, const Seeker& seeker, const float& length, const Visit& visit) const
    {
        Met waiting[stackSize];
        waiting[0] = root;
        int count = 1;
        while (count > 0) {
            const Met met = waiting[--count];
            if (!(met.enter <= length))
                continue;
            if (met.child < 0) {
                visit(~met.child);
                continue;
            }
            if (count + 4 > stackSize) {
                WalkAlong(met, seeker, length, visit);
                continue;
            }
            const Node& node = nodes[met.child];
            const auto [enter, meets] = seeker.Enter(node, length);
            const int first = count;
            for (unsigned bits = meets; bits != 0; bits &= bits - 1) {
                const int lane = std::countr_zero(bits);
                int place = count++; // The nearest comes last, and is taken first.
                for (; place > first && waiting[place - 1].enter < enter[lane]; --place)
                    waiting[place] = waiting[place - 1];
                waiting[place] = {node.children[lane], enter[lane]};
            }
        }
    }

    static unsigned Meets(const Node& node, const Box& box)
    {
        FourFlags meets = {-1, -1, -1, -1};
        for (int axis = 0; axis < 3; ++axis)
            meets &= (node.min[axis] <= box.max[axis]) & (node.max[axis] >= box.min[axis]);
        return BitsOf(meets);
    }

    int AddNode(int place);
    void Put(int place, int child, const Box& box);
    int BestLane(const Node& node, const Box& box, int item) const;
    void Refit(int node);

    struct Branch
    {
        int child;
        Box box;
    };
    static size_t SplitOf(std::span<Branch> branches);
    void Rebuild(int node);
    void Build(int node, std::span<Branch> branches);

    std::vector<Node> nodes; ///< The first is the root.
    std::vector<int> unused;
    std::vector<int> places; ///< Of each item: the number of its node times four and the lane.
    int next = 0;            ///< The node below which to build anew.
    int worn = 0;            ///< So many nodes are still to be looked at.
};

}
