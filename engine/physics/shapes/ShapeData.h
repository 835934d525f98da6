#pragma once
#include "engine/maths/Bounds.h"
#include "engine/physics/dynamics/Lanes.h"
#include <algorithm>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace engine {

/// The convex hull of some points, shared by all colliders of a mesh.
struct HullData
{
    std::vector<Vec3> corners; ///< At most `mostCorners`; none when there were no points.
    std::vector<Plane> faces;  ///< Outward; what lies behind all of them is inside.
    std::vector<Vec3> edges;   ///< Directions, each once.
    /// For each face the numbers of its corners, as they go round its normal.
    std::vector<std::vector<std::uint8_t>> sides;
    Bounds bounds;
    Vec3 middle;
    float inside = 0; ///< The radius of a ball around the middle that fits in.

    static constexpr int mostCorners = 64;

    HullData() = default;
    explicit HullData(std::span<const Vec3> points);

    /// With its first corner at the origin, and two faces. Keeps the memory that it has.
    void BecomeTriangle(Vec3 second, Vec3 third, Vec3 normal);

    /// The first of those that are farthest in a direction.
    Vec3 FarthestCorner(Vec3 direction) const;

private:
    std::vector<std::uint8_t> SideOf(const Plane& face) const;
    void FillFours();

    std::vector<FourVectors> fours; ///< The corners again, the last one repeated to fill the lanes.
};

/// A ray, prepared for slab tests against boxes.
struct BoxSeeker
{
    Vec3 origin, inverse;

    BoxSeeker(Vec3 origin, Vec3 direction) : origin(origin)
    {
        for (int i = 0; i < 3; ++i)
            inverse[i] = 1 / (std::abs(direction[i]) < 1e-20f ? 1e-20f : direction[i]);
    }
    /// How far along it enters the box, 0 from inside; infinite when it misses.
    float Enter(Vec3 min, Vec3 max, float length) const
    {
        const Vec3 a = Scale(min - origin, inverse), b = Scale(max - origin, inverse);
        const Vec3 in = Min(a, b), out = Max(a, b);
        const float first = std::max(std::max(in.x, in.y), std::max(in.z, 0.0f));
        const float last = std::min(std::min(out.x, out.y), std::min(out.z, length));
        return first <= last ? first : std::numeric_limits<float>::infinity();
    }
};

/// The triangles of a mesh, in a bounding volume hierarchy, shared by all its colliders.
/// The front of a triangle is the side to which (b - a) x (c - a) points.
class MeshData
{
public:
    std::vector<Vec3> corners;
    std::vector<std::int32_t> indices; ///< Three per triangle; those without any area are left out.
    Bounds bounds;

    MeshData() = default;
    MeshData(std::span<const Vec3> corners, std::span<const std::uint32_t> indices);

    /// The hull around all of it, for bodies that can't be hollow. Made when first asked for.
    const HullData& Hull() const;

    int TriangleCount() const { return static_cast<int>(indices.size() / 3); }
    Vec3 Corner(int triangle, int corner) const { return corners[indices[triangle * 3 + corner]]; }

    /// Calls `visit(triangle)` for each one whose group meets the box, which `visit` may shrink meanwhile.
    template<class Visit>
    void EachIn(const Bounds& box, const Visit& visit) const
    {
        if (nodes.empty())
            return;
        int waiting[stackSize] = {0}, count = 1;
        while (count > 0) {
            const int at = waiting[--count];
            const Node& node = nodes[at];
            if (!Bounds::FromMinMax(node.min, node.max).Overlaps(box))
                continue;
            if (node.count == 0) {
                waiting[count++] = node.next;
                waiting[count++] = at + 1;
            }
            for (int i = 0; i < node.count; ++i)
                visit(node.next + i);
        }
    }

    /// Calls `visit(triangle)` for those near the way of a box of half the size `margin`; `visit` may shorten
    /// it meanwhile. Lengths count in that of the direction.
    template<class Visit>
    void EachAlong(Vec3 origin, Vec3 direction, const float& length, Vec3 margin, const Visit& visit) const
    {
        if (nodes.empty())
            return;
        const BoxSeeker seeker(origin, direction);
        const auto enter = [&](int node) {
            return seeker.Enter(nodes[node].min - margin, nodes[node].max + margin, length);
        };
        struct Branch
        {
            int node;
            float enter;
        } waiting[stackSize];
        waiting[0] = {0, enter(0)};
        int count = 1;
        while (count > 0) {
            const Branch branch = waiting[--count];
            if (!(branch.enter <= length))
                continue;
            const Node& node = nodes[branch.node];
            if (node.count == 0) {
                Branch near{branch.node + 1, enter(branch.node + 1)}, far{node.next, enter(node.next)};
                if (far.enter < near.enter)
                    std::swap(near, far);
                waiting[count++] = far;
                waiting[count++] = near;
            }
            for (int i = 0; i < node.count; ++i)
                visit(node.next + i);
        }
    }

private:
    static constexpr int stackSize = 64;

    /// The left child of a node follows it.
    struct Node
    {
        Vec3 min, max;
        std::int32_t next;  ///< The right child, or the first triangle of a leaf.
        std::int32_t count; ///< Triangles of a leaf, 0 for others.
    };
    void Divide(std::span<std::int32_t> triangles, std::span<const Bounds> boxes, int first);

    std::vector<Node> nodes;
    mutable std::unique_ptr<HullData> hull;
};

}
