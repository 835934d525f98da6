/*
 * Holds the points, widths and colours of a ribbon, which Show reads anew each time, so the fields
 * may be changed directly without telling anyone. Width and Color write both ends but read back
 * only the start.
 */
#pragma once
#include "engine/rendering/Renderer.h"

namespace engine {

/// Draws a ribbon through points, turned to the camera.
class LineRenderer : public Renderer
{
public:
    std::vector<Vec3> points;
    bool inWorldSpace = true;
    float startWidth = 0.1f, endWidth = 0.1f;
    engine::Color startColor, endColor;
    // The closing segment is added while drawing; the first point needn't be repeated in points.
    bool isClosed = false;

    int PointCount() const { return static_cast<int>(points.size()); }
    void PointCount(int value) { points.resize(value < 0 ? 0 : value); }
    // The index isn't checked here, unlike in the setter: it must lie between 0 and PointCount() -
    // 1.
    Vec3 Point(int index) const { return points[index]; }
    void Point(int index, Vec3 value);
    void Points(std::span<const Vec3> value) { points.assign(value.begin(), value.end()); }
    float Width() const { return startWidth; }
    void Width(float value) { startWidth = endWidth = value; }
    engine::Color Color() const { return startColor; }
    void Color(engine::Color value) { startColor = endColor = value; }

    engine::Bounds Bounds() const override;
    engine::Bounds LocalBounds() const override;
    void Show(DrawList& list) const override;

    DESCRIBE(LineRenderer, Renderer,
        (points, inWorldSpace, startWidth, endWidth, startColor, endColor, isClosed),
        ((void(int))PointCount, (void(float))Width, (void(engine::Color))Color))
};

}
