/*
 * Turns a row of points into a flat strip of triangles that faces the camera, rebuilt on each call
 * to Show and handed to the draw list once for each material that is set. Points may be stored in
 * world space or relative to the transform, and both drawing and bounds bring them to world space
 * first. Show works in static vectors that it clears and refills, so two calls must not overlap.
 */
#include "engine/rendering/LineRenderer.h"
#include "engine/rendering/draw/DrawList.h"

namespace engine {

void LineRenderer::Point(int index, Vec3 value)
{
    if (index < 0 || index >= PointCount())
        Log::Warning(this, "There is no point {0}", index);
    else
        points[index] = value;
}

Bounds LineRenderer::Bounds() const
{
    if (points.size() < 2)
        return {transform->Position(), {}};
    engine::Bounds box{points[0], {}};
    for (Vec3 point : points)
        box.Unite(point);
    if (!inWorldSpace)
        box = box.Transformed(transform->ToWorld());
    // Widths are in world units whatever the transform's scale, so the box grows only after it has
    // been moved to world space.
    box.Grow(std::max(startWidth, endWidth));
    return box;
}

Bounds LineRenderer::LocalBounds() const { return Bounds().Transformed(transform->ToLocal()); }

void LineRenderer::Show(DrawList& list) const
{
    const size_t count = points.size();
    if (count < 2)
        return;
    static std::vector<UiVertex> vertices;
    static std::vector<uint32_t> indices;
    static std::vector<Vec3> line;
    vertices.clear();
    indices.clear();
    line.clear();
    for (Vec3 point : points)
        line.push_back(inWorldSpace ? point : transform->PointToWorld(point));
    // Three points become four here, the last in the same place as the first, so the loops below
    // need no case for the closing segment.
    if (isClosed)
        line.push_back(line.front());

    float length = 0, gone = 0;
    for (size_t i = 1; i < line.size(); ++i)
        length += Distance(line[i], line[i - 1]);
    for (size_t i = 0; i < line.size(); ++i) {
        if (i > 0)
            gone += Distance(line[i], line[i - 1]);
        // Goes by distance, not by index: points at 0, 1 and 4 along a line get shares 0, 0.25 and
        // 1. If all points coincide, the length is 0 and the division is skipped.
        const float share = length > 0 ? gone / length : 0;
        // At a bend the ribbon turns half way.
        const size_t last = line.size() - 1;
        // In a closed line the first and last entries are one point, so its neighbours are
        // line[last - 1] and line[1]. An open end stands in for its missing neighbour.
        const Vec3 before = i > 0 ? line[i - 1] : isClosed ? line[last - 1] : line[i];
        const Vec3 after = i < last ? line[i + 1] : isClosed ? line[1] : line[i];
        const Vec3 along = Normalize(Normalize(line[i] - before) + Normalize(after - line[i]));
        const Vec3 toEye = list.Seen().isFlat ? -list.Seen().forward : list.Seen().eye - line[i];
        const Vec3 side = Normalize(Cross(along, toEye)) * (LerpUnclamped(startWidth, endWidth, share) / 2);
        const Color32 color = LerpUnclamped(startColor, endColor, share);
        vertices.push_back({line[i] - side, {share, 0}, color});
        vertices.push_back({line[i] + side, {share, 1}, color});
        if (i > 0) {
            // Each point adds two vertices, so point 1 has n = 2 and yields the triangles 0, 1, 2
            // and 2, 1, 3.
            const auto n = static_cast<uint32_t>(i * 2);
            indices.insert(indices.end(), {n - 2, n - 1, n, n, n - 1, n + 1});
        }
    }
    for (const Ref<Material>& material : materials)
        if (material)
            list.Add(vertices, indices, Affine::Identity, material);
}

}
