/*
 * Keeps the boxes of items in a tree whose nodes lie in one array and refer to each other by
 * number. Insert walks down from the root and widens boxes on its way; Remove takes an item out,
 * and Refit tightens what lies above. Links run both ways: a parent knows its child, and the child
 * knows its place, which is the node times four plus the lane. Improve rebuilds small parts
 * through Rebuild, whose helpers share static lists, so only one thread at a time may run it.
 */
#include "engine/physics/collision/BoxTree.h"
#include "engine/physics/shapes/ShapeData.h"
#include <cassert>

namespace engine {

namespace {

/// Boxes are larger than asked by this, so that small moves leave the tree alone.
constexpr float spare = 0.02f;

/// Where an empty lane has its box: farther than anybody looks.
constexpr float nowhere = 3e38f;

}

BoxTree::Node::Node(int place) : place(place)
{
    for (int lane = 0; lane < 4; ++lane)
        Clear(lane);
}

BoxTree::Box BoxTree::Node::BoxOf(int lane) const
{
    return {{min[0][lane], min[1][lane], min[2][lane]}, {max[0][lane], max[1][lane], max[2][lane]}};
}

void BoxTree::Node::Put(int lane, int child, const Box& box)
{
    children[lane] = child;
    for (int axis = 0; axis < 3; ++axis) {
        min[axis][lane] = box.min[axis];
        max[axis][lane] = box.max[axis];
    }
}

void BoxTree::Node::Clear(int lane)
{
    // So far off, the box fails the overlap test by itself, and a search needs no check for empty
    // lanes.
    Put(lane, none, {{nowhere, nowhere, nowhere}, {nowhere, nowhere, nowhere}});
}

BoxTree::Box BoxTree::Node::Around() const
{
    constexpr float least = -nowhere;
    // Starts inside out, so that the first child's box replaces it whole.
    Box around{{nowhere, nowhere, nowhere}, {least, least, least}};
    for (int lane = 0; lane < 4; ++lane)
        if (children[lane] != none)
            around = around.With(BoxOf(lane));
    return around;
}

BoxTree::Seeker::Seeker(Vec3 origin, Vec3 direction, Vec3 margin)
{
    const BoxSeeker plain(origin, direction);
    for (int axis = 0; axis < 3; ++axis) {
        // Grows the boxes by the margin instead of the ray: going from 0 at speed 1 with margin 1,
        // a box from 4 to 6 is entered at 3 and left at 7.
        toMin[axis] = Four{} + (origin[axis] + margin[axis]);
        toMax[axis] = Four{} + (origin[axis] - margin[axis]);
        inverse[axis] = Four{} + plain.inverse[axis];
    }
}

int BoxTree::AddNode(int place)
{
    // Growing the array may move the nodes, so callers must not hold a reference to one across
    // this call.
    if (unused.empty()) {
        nodes.emplace_back(place);
        return int(nodes.size()) - 1;
    }
    const int node = unused.back();
    unused.pop_back();
    nodes[node] = Node(place);
    return node;
}

void BoxTree::Put(int place, int child, const Box& box)
{
    // Item 5 is the child ~5 = -6, and place 14 is lane 2 of node 3. The child must not be none,
    // which is negative too and would be taken for an item.
    nodes[place / 4].Put(place % 4, child, box);
    (child < 0 ? places[~child] : nodes[child].place) = place;
}

// The child that grows least. Where it wouldn't help to share one, an empty lane is better.
int BoxTree::BestLane(const Node& node, const Box& box, int item) const
{
    int best = none, empty = none;
    float leastGrowth = std::numeric_limits<float>::infinity();
    for (int i = 0; i < 4; ++i) {
        const int lane = (i + item) % 4; // Equal boxes are spread over all lanes.
        if (node.children[lane] == none) {
            empty = lane;
            continue;
        }
        const Box old = node.BoxOf(lane);
        if (const float growth = old.With(box).HalfArea() - old.HalfArea(); growth < leastGrowth) {
            leastGrowth = growth;
            best = lane;
        }
    }
    // Joining an item would cost a new node, and a branch that grows by the box's own half area or
    // more gains nothing. For a unit cube that is 3: a branch growing by 2 takes it, one growing
    // by 3 does not while a lane is free.
    const bool isBetterAlone = best == none || node.children[best] < 0 || leastGrowth >= box.HalfArea();
    return empty != none && isBetterAlone ? empty : best;
}

void BoxTree::Refit(int node)
{
    for (int place = nodes[node].place; place != none; place = nodes[place / 4].place) {
        const int child = nodes[place / 4].children[place % 4];
        const Box around = nodes[child].Around();
        // The boxes above depend on this one alone among those that changed, so they are right
        // already.
        if (around == nodes[place / 4].BoxOf(place % 4))
            return;
        Put(place, child, around);
    }
}

void BoxTree::Insert(int item, const Bounds& wanted)
{
    if (item >= int(places.size()))
        places.resize(item + 1, none);
    assert(!Has(item));
    ++worn;
    if (nodes.empty())
        AddNode(none);
    const Vec3 room{spare, spare, spare};
    const Box box{wanted.Min() - room, wanted.Max() + room};
    for (int at = 0;;) {
        const int lane = BestLane(nodes[at], box, item), place = at * 4 + lane;
        const int child = nodes[at].children[lane];
        if (child == none)
            return Put(place, ~item, box);
        const Box old = nodes[at].BoxOf(lane);
        if (child < 0) {
            const int shared = AddNode(place);
            Put(shared * 4, child, old);
            Put(shared * 4 + 1, ~item, box);
            return Put(place, shared, old.With(box));
        }
        // Widening on the way down makes a Refit afterwards needless.
        Put(place, child, old.With(box));
        at = child;
    }
}

void BoxTree::Remove(int item)
{
    assert(Has(item));
    const int place = std::exchange(places[item], none);
    const int at = place / 4;
    nodes[at].Clear(place % 4);
    // A child that is left alone takes the place of its parent.
    int left = none, count = 0;
    for (int lane = 0; lane < 4; ++lane)
        if (nodes[at].children[lane] != none) {
            left = lane;
            ++count;
        }
    const int above = nodes[at].place;
    if (above == none)
        return;
    if (count > 1)
        return Refit(at);
    // Nodes other than the root have at least two children, so exactly one is left here. Moving it
    // up keeps that rule.
    Put(above, nodes[at].children[left], nodes[at].BoxOf(left));
    nodes[at].place = none;
    unused.push_back(at);
    Refit(above / 4);
}

void BoxTree::Update(int item, const Bounds& box)
{
    assert(Has(item));
    // A box from 0 to 1 is stored as -0.02 to 1.02: moved by 0.01 it still fits, moved by 0.03 it
    // is inserted again.
    if (nodes[places[item] / 4].BoxOf(places[item] % 4).Contains({box.Min(), box.Max()}))
        return;
    Remove(item);
    Insert(item, box);
}

bool BoxTree::MayMeet(int item, const Bounds& box) const
{
    // Tests all four lanes and picks the item's bit. The item must be in the tree.
    return Meets(nodes[places[item] / 4], {box.Min(), box.Max()}) >> places[item] % 4 & 1;
}

void BoxTree::Improve(int count)
{
    // One round over all nodes is enough, however many insertions there were. In an empty tree
    // this gives 0, which also keeps the remainder below from dividing by 0.
    worn = std::min(worn, int(nodes.size()));
    for (; count > 0 && worn > 0; --count, --worn) {
        next = (next + 1) % int(nodes.size());
        // The root has no place, just like an unused node, so it is named apart.
        if (next == 0 || nodes[next].place != none)
            Rebuild(next);
    }
}

// Opens the largest branches below a node, and builds anew what lies between it and them.
void BoxTree::Rebuild(int node)
{
    constexpr size_t most = 32;
    static std::vector<Branch> branches;
    branches.clear();
    const auto open = [&](int at) {
        for (int lane = 0; lane < 4; ++lane)
            if (nodes[at].children[lane] != none)
                branches.push_back({nodes[at].children[lane], nodes[at].BoxOf(lane)});
    };
    open(node);
    // Opening takes one branch away and adds up to four, so three more must still fit.
    while (branches.size() + 3 <= most) {
        const auto size = [](const Branch& branch) { return branch.child < 0 ? -1 : branch.box.HalfArea(); };
        const auto largest = std::ranges::max_element(branches, {}, size);
        // Items rank at -1, below any node, so an item as the largest means that only items are
        // left.
        if (largest == branches.end() || largest->child < 0)
            break;
        const int opened = largest->child;
        *largest = branches.back();
        branches.pop_back();
        open(opened);
        nodes[opened].place = none;
        unused.push_back(opened);
    }
    // Fewer than two happen only at a root with one item or none, and then nothing was opened.
    if (branches.size() > 1)
        Build(node, branches);
}

// Surface area heuristic: a way meets a box the more often the larger its surface is.
size_t BoxTree::SplitOf(std::span<Branch> branches)
{
    static std::vector<float> areas;
    areas.resize(branches.size());
    float least = std::numeric_limits<float>::infinity();
    int bestAxis = 0;
    size_t best = 1;
    const auto sort = [&](int axis) {
        std::ranges::sort(branches, {}, [axis](const Branch& branch) {
            // Twice the centre, then the child's number: without that tie-break, the sort at the
            // end could put equal centres in another order than the one measured.
            return std::pair(branch.box.min[axis] + branch.box.max[axis], branch.child);
        });
    };
    for (int axis = 0; axis < 3; ++axis) {
        sort(axis);
        Box around = branches.back().box;
        // From the back, areas[i] becomes the cost of the group from i on; the next loop adds the
        // cost of the first i. Unit cubes starting at x = 0, 1 and 10 cost 3 + 42 = 45 when split
        // at 1, and 10 + 3 = 13 at 2, so 2 wins.
        for (size_t i = branches.size() - 1; i > 0; --i) {
            around = around.With(branches[i].box);
            areas[i] = around.HalfArea() * float(branches.size() - i);
        }
        around = branches.front().box;
        for (size_t i = 1; i < branches.size(); ++i) {
            around = around.With(branches[i - 1].box);
            if (const float cost = around.HalfArea() * float(i) + areas[i]; cost < least) {
                least = cost;
                bestAxis = axis;
                best = i;
            }
        }
    }
    // The last sort was along z, but the caller cuts the span in the order of the best axis.
    sort(bestAxis);
    return best;
}

void BoxTree::Build(int node, std::span<Branch> branches)
{
    const auto around = [](std::span<const Branch> group) {
        Box box = group.front().box;
        for (const Branch& branch : group)
            box = box.With(branch.box);
        return box;
    };
    std::array<std::span<Branch>, 4> groups{branches};
    int count = 1;
    // Cuts the costliest group in two until there are four or each holds one branch. Five branches
    // end as one pair and three singles.
    while (count < 4 && size_t(count) < branches.size()) {
        const auto size = [&](std::span<const Branch> group) {
            return group.size() < 2 ? -1 : around(group).HalfArea() * float(group.size());
        };
        const auto largest = std::max_element(
            groups.begin(), groups.begin() + count, [&](auto a, auto b) { return size(a) < size(b); });
        const std::span<Branch> group = *largest;
        const size_t split = SplitOf(group);
        *largest = group.first(split);
        groups[count++] = group.subspan(split);
    }
    // The parent's link and box stay right, since the same branches remain below this node.
    const int above = nodes[node].place;
    nodes[node] = Node(above);
    for (int lane = 0; lane < count; ++lane) {
        const std::span<Branch> group = groups[lane];
        const int place = node * 4 + lane;
        if (group.size() == 1) {
            Put(place, group.front().child, group.front().box);
            continue;
        }
        const int below = AddNode(place);
        Put(place, below, around(group));
        Build(below, group);
    }
}

}
