/*
 * Prepares points and triangles for collision tests. A hull drops points that aren't finite,
 * thickens flat input, lets Bullet find the corners and derives faces, edges and sides from them
 * in an order where each step uses the one before. The corners are also kept in groups of four, so
 * that the farthest one is found four at a time. A mesh drops unusable triangles and sorts the
 * others into a tree of boxes, whose leaves are unbroken runs of the index list.
 */
#include "engine/physics/shapes/ShapeData.h"
#include <LinearMath/btConvexHullComputer.h>
#include <numeric>

namespace engine {

namespace {

Bounds BoundsOf(std::span<const Vec3> points)
{
    if (points.empty())
        return {};
    Vec3 min = points[0], max = points[0];
    for (Vec3 point : points) {
        min = Min(min, point);
        max = Max(max, point);
    }
    return Bounds::FromMinMax(min, max);
}

/// The direction in which flat or thin points have no thickness, or zero.
Vec3 FlatDirection(std::span<const Vec3> points, float least)
{
    // Needs at least one point. It spans a line to the farthest point and a plane to the one
    // farthest from that line, then measures how far the points rise from the plane.
    const auto farthest = [&](const auto& distance) {
        return *std::max_element(
            points.begin(), points.end(), [&](Vec3 a, Vec3 b) { return distance(a) < distance(b); });
    };
    const Vec3 start = points[0];
    const Vec3 along = farthest([&](Vec3 p) { return (p - start).LengthSquared(); }) - start;
    // All points are practically one, so any direction is without thickness.
    if (along.Length() < least)
        return Vec3::Right;
    const auto aside = [&](Vec3 p) { return ProjectOnPlane(p - start, along); };
    const Vec3 across = aside(farthest([&](Vec3 p) { return aside(p).LengthSquared(); }));
    // Points on one line leave the plane open, so a fixed slanting direction stands in for the
    // missing one; the product is still square to the line.
    const Vec3 normal =
        Cross(along / along.Length(), across.Length() < least ? Vec3{0.36f, 0.48f, 0.8f} : across);
    const Vec3 unit = normal / normal.Length();
    const auto height = [&](Vec3 p) { return std::abs(Dot(p - start, unit)); };
    return height(farthest(height)) < least ? unit : Vec3::Zero;
}

/// Gives what is flat a thickness, so that it has an inside.
void Thicken(std::vector<Vec3>& points)
{
    // A sheet of 6 by 8 m has extents of length 5, so thin is 0.0005. Moving points by twice that
    // to both sides makes it 2 mm thick, well above the limit that would call it flat again.
    const float thin = std::max(1e-6f, BoundsOf(points).extents.Length() * 1e-4f);
    // Each round adds one dimension: a single point becomes a line, then a sheet, then a solid of
    // 8 points.
    for (Vec3 flat = FlatDirection(points, thin); flat.LengthSquared() > 0;
         flat = FlatDirection(points, thin)) {
        // Counted beforehand because the loop appends. The copy has to be made before the original
        // moves the other way, or it would land where the original was.
        const std::size_t count = points.size();
        for (std::size_t i = 0; i < count; ++i) {
            points.push_back(points[i] + flat * thin * 2);
            points[i] -= flat * thin * 2;
        }
    }
}

/// The points that lie farthest out in evenly spread directions.
std::vector<Vec3> Outermost(std::span<const Vec3> points, int count)
{
    std::vector<Vec3> result;
    for (int i = 0; i < count; ++i) {
        // Heights step evenly from top to bottom while the angle turns on by a fixed amount. For
        // 64 directions they run from 1 - 1/64 to -1 + 1/64.
        const float height = 1 - (2 * i + 1.0f) / count, turn = i * 2.39996323f;
        const float radius = std::sqrt(1 - height * height);
        const Vec3 direction{radius * std::cos(turn), height, radius * std::sin(turn)};
        const Vec3 point = *std::max_element(points.begin(), points.end(),
            [&](Vec3 a, Vec3 b) { return Dot(a, direction) < Dot(b, direction); });
        // Several directions may find the same point, so there can be fewer than count.
        if (std::find(result.begin(), result.end(), point) == result.end())
            result.push_back(point);
    }
    return result;
}

/// Each once, outward.
std::vector<Plane> FacesOf(const btConvexHullComputer& computer, std::span<const Vec3> corners, Vec3 middle)
{
    std::vector<Plane> faces;
    for (int i = 0; i < computer.faces.size(); ++i) {
        const btConvexHullComputer::Edge* first = &computer.edges[computer.faces[i]];
        const Vec3 start = corners[first->getSourceVertex()];
        // Adds up the triangles that fan out from the first corner. Large ones weigh more, so
        // slivers with a poor direction hardly disturb the sum.
        Vec3 normal;
        for (const auto* edge = first->getNextEdgeOfFace(); edge != first; edge = edge->getNextEdgeOfFace())
            normal +=
                Cross(corners[edge->getSourceVertex()] - start, corners[edge->getTargetVertex()] - start);
        if (normal.LengthSquared() == 0)
            continue;
        normal /= normal.Length();
        // The middle lies inside, so a normal that points toward it is turned round.
        if (Dot(normal, middle - start) > 0)
            normal = -normal;
        // The corners are the exact points and may stray a little from a common plane. Laying the
        // plane through the farthest keeps all of them behind it or on it.
        float outermost = -Unlimited;
        for (Vec3 corner : corners)
            outermost = std::max(outermost, Dot(normal, corner));
        // The product alone is also zero for opposite faces, such as the top and bottom of a box,
        // hence the second test.
        const auto isSame = [&](const Plane& face) {
            return Cross(face.normal, normal).Length() < 1e-4f && Dot(face.normal, normal) > 0;
        };
        if (std::none_of(faces.begin(), faces.end(), isSame))
            faces.push_back({normal, -outermost});
    }
    return faces;
}

/// The directions of all edges, each once.
std::vector<Vec3> EdgesOf(const btConvexHullComputer& computer, std::span<const Vec3> corners)
{
    std::vector<Vec3> edges;
    for (int i = 0; i < computer.edges.size(); ++i) {
        const auto& edge = computer.edges[i];
        const Vec3 way = corners[edge.getTargetVertex()] - corners[edge.getSourceVertex()];
        if (way.LengthSquared() == 0)
            continue;
        const Vec3 direction = way / way.Length();
        // Opposite directions count as the same here, so the parallel edges of a box give a single
        // entry.
        const auto isSame = [&](Vec3 other) { return Cross(other, direction).Length() < 1e-4f; };
        if (std::none_of(edges.begin(), edges.end(), isSame))
            edges.push_back(direction);
    }
    return edges;
}

/// The least or greatest of the lanes, by `pick`, in each lane.
template<class Register, class Pick>
Register OfAllLanes(Register a, const Pick& pick)
{
    // With Max, 1 4 2 3 is paired with 2 3 1 4 to give 2 4 2 4, and then with 4 2 4 2 to give 4 in
    // all lanes.
    const Register half = pick(a, __builtin_shufflevector(a, a, 2, 3, 0, 1));
    return pick(half, __builtin_shufflevector(half, half, 1, 0, 3, 2));
}

} // namespace

// Without any finite point the hull stays empty, and Shape::IsSolid then says no.
HullData::HullData(std::span<const Vec3> source)
{
    std::vector<Vec3> points;
    std::copy_if(
        source.begin(), source.end(), std::back_inserter(points), [](Vec3 p) { return IsFinite(p); });
    if (points.empty())
        return;

    Thicken(points);
    btConvexHullComputer computer;
    computer.compute(&points[0].x, sizeof(Vec3), static_cast<int>(points.size()), 0, 0);
    // The second run works on the reduced list, which must replace points because the corner
    // numbers below refer to it. The limit also lets a corner number fit into a byte.
    if (computer.vertices.size() > mostCorners) {
        points = Outermost(points, mostCorners);
        computer.compute(&points[0].x, sizeof(Vec3), static_cast<int>(points.size()), 0, 0);
    }
    // The computer rounds; the given points are exact.
    for (int i = 0; i < computer.vertices.size(); ++i)
        corners.push_back(points[computer.original_vertex_index[i]]);
    // Must come before SideOf, whose tolerance depends on the bounds, just as FacesOf needs the
    // middle to tell outward from inward.
    bounds = BoundsOf(corners);
    for (Vec3 corner : corners)
        middle += corner / static_cast<float>(corners.size());

    faces = FacesOf(computer, corners, middle);
    for (const Plane& face : faces)
        sides.push_back(SideOf(face));
    FillFours();
    // The nearest face limits the ball; without faces there is no room for one.
    inside = faces.empty() ? 0 : Unlimited;
    for (const Plane& face : faces)
        inside = std::min(inside, -face.Height(middle));
    edges = EdgesOf(computer, corners);
}

// Collects the corners on the face's plane, within a tolerance that grows with the hull, and sorts
// them by their angle round the centre.
std::vector<std::uint8_t> HullData::SideOf(const Plane& face) const
{
    const float flat = 1e-4f * bounds.extents.Length();
    std::vector<std::uint8_t> side;
    Vec3 centre;
    for (size_t i = 0; i < corners.size(); ++i)
        if (std::abs(face.Height(corners[i])) <= flat) {
            side.push_back(static_cast<std::uint8_t>(i));
            centre += corners[i];
        }
    if (side.empty())
        return side;
    centre /= float(side.size());
    // Both axes lie in the face and are equally long, so the angles are true. For a normal of +Z
    // and x along +X, y is +Y and the order goes -Y, +X, +Y, -X.
    const Vec3 x = corners[side.front()] - centre, y = Cross(face.normal, x);
    std::ranges::sort(side, {},
        [&](std::uint8_t i) { return std::atan2(Dot(corners[i] - centre, y), Dot(corners[i] - centre, x)); });
    return side;
}

// Six corners make two groups, the second holding corners 4, 5, 5, 5. Must run again whenever the
// corners change, as FarthestCorner reads only the groups to compare heights.
void HullData::FillFours()
{
    fours.clear();
    for (size_t i = 0; i < corners.size(); i += 4) {
        const auto corner = [&](size_t lane) {
            return Lanes(corners[std::min(i + lane, corners.size() - 1)]);
        };
        fours.push_back(FourVectors::From(corner(0), corner(1), corner(2), corner(3)));
    }
}

void HullData::BecomeTriangle(Vec3 second, Vec3 third, Vec3 normal)
{
    corners.assign({Vec3(), second, third});
    edges.assign({second, third, third - second});
    faces.assign({{normal, 0}, {-normal, 0}});
    // When the corners go round the normal, the first face gets 0, 1, 2 and the back 0, 2, 1;
    // otherwise the two are swapped.
    const bool goesRound = Dot(Cross(second, third), normal) > 0;
    sides.resize(2);
    sides[!goesRound].assign({0, 1, 2});
    sides[goesRound].assign({0, 2, 1});
    bounds = {};
    for (Vec3 corner : corners)
        bounds.Unite(corner);
    FillFours();
}

// Each lane keeps its own best corner and the lanes are compared at the end. Needs at least one
// corner.
Vec3 HullData::FarthestCorner(Vec3 direction) const
{
    const FourVectors all = {Four{} + direction.x, Four{} + direction.y, Four{} + direction.z};
    Four most = Four{} - Unlimited;
    FourFlags best{}, number{0, 1, 2, 3}; // A direction that has overflowed finds the first.
    for (const FourVectors& four : fours) {
        const Four height = Dot(four, all);
        // Compared before most is raised, and strictly, so that of equal corners in a lane the
        // earlier one stays.
        const FourFlags isFarther = height > most;
        most = Max(height, most);
        best = isFarther ? number : best;
        number += 4;
    }
    const FourFlags isFarthest = most == OfAllLanes(most, [](Four a, Four b) { return Max(a, b); });
    // Lanes below the maximum get a number above all corners, so the least one left is the first:
    // if corners 1 and 6 tie, 1 wins.
    best = isFarthest ? best : FourFlags{} + mostCorners;
    const int first = OfAllLanes(best, [](FourFlags a, FourFlags b) { return a < b ? a : b; })[0];
    return corners[std::min(first, int(corners.size()) - 1)];
}

// Triangles are renumbered in the order of the tree, so their numbers differ from those of the
// source.
MeshData::MeshData(std::span<const Vec3> points, std::span<const std::uint32_t> triangles)
    : corners(points.begin(), points.end())
{
    std::vector<Bounds> boxes;
    std::vector<std::int32_t> given;
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
        const std::uint32_t a = triangles[i], b = triangles[i + 1], c = triangles[i + 2];
        // Skips a triangle that names a corner that doesn't exist; one or two leftover indices at
        // the end are ignored by the loop.
        if (std::max({a, b, c}) >= corners.size())
            continue;
        const Vec3 normal = Cross(corners[b] - corners[a], corners[c] - corners[a]);
        if (!IsFinite(normal) || !(normal.LengthSquared() > 0))
            continue;
        given.insert(given.end(), {std::int32_t(a), std::int32_t(b), std::int32_t(c)});
        Bounds box{corners[a], {}};
        box.Unite(corners[b]);
        box.Unite(corners[c]);
        boxes.push_back(box);
    }
    // The corners go as well, so that the hull of such a mesh is empty too.
    if (boxes.empty()) {
        corners.clear();
        return;
    }
    // Only numbers are sorted; boxes and given stay in place and are looked up by them.
    std::vector<std::int32_t> order(boxes.size());
    std::iota(order.begin(), order.end(), 0);
    Divide(order, boxes, 0);
    for (std::int32_t triangle : order)
        indices.insert(indices.end(), &given[triangle * 3], &given[triangle * 3] + 3);
    bounds = Bounds::FromMinMax(nodes[0].min, nodes[0].max);
}

// Adds the node for these triangles and, below it, those of its halves. The span is a part of the
// order list and first is where it begins there.
void MeshData::Divide(std::span<std::int32_t> triangles, std::span<const Bounds> boxes, int first)
{
    Vec3 min = boxes[triangles[0]].Min(), max = boxes[triangles[0]].Max();
    Bounds centres{boxes[triangles[0]].center, {}};
    for (std::int32_t triangle : triangles) {
        min = Min(min, boxes[triangle].Min());
        max = Max(max, boxes[triangle].Max());
        centres.Unite(boxes[triangle].center);
    }
    // A little larger, or a ray between two neighbours may find neither.
    const Vec3 spare = Vec3{1, 1, 1} * (1e-6f * std::max(min.Length(), max.Length()));
    // The margin grows with the distance from the origin, as rounding does: at 1000 m it is 1 mm.
    min -= spare;
    max += spare;
    // Kept as a number, since the calls below enlarge nodes and may move them.
    const std::size_t at = nodes.size();
    const int count = static_cast<int>(triangles.size());
    nodes.push_back({min, max, first, count});
    if (count <= 4)
        return;

    const Vec3 size = centres.extents;
    // Splits along the axis on which the centres spread widest.
    const int axis = size.x >= size.y && size.x >= size.z ? 0 : size.y >= size.z ? 1 : 2;
    // Halving by count ends even when all centres coincide, and keeps the tree shallow enough for
    // the fixed stacks of the walks. Five triangles become 2 and 3.
    const int half = count / 2;
    std::nth_element(triangles.begin(), triangles.begin() + half, triangles.end(), [&](int a, int b) {
        const float placeA = boxes[a].center[axis], placeB = boxes[b].center[axis];
        // Equal places are told apart by number, which makes the split definite.
        return placeA != placeB ? placeA < placeB : a < b;
    });
    Divide(triangles.first(half), boxes, first);
    // Has to happen between the two calls: the left half is complete, so the next free place is
    // where the right child will go. A count of 0 turns the leaf into a branch.
    nodes[at].count = 0;
    nodes[at].next = static_cast<std::int32_t>(nodes.size());
    Divide(triangles.subspan(half), boxes, first + half);
}

const HullData& MeshData::Hull() const
{
    // Uses all corners, even those that no kept triangle names. The result is kept, so later calls
    // return the same hull.
    if (!hull)
        hull = std::make_unique<HullData>(corners);
    return *hull;
}

}
