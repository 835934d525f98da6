#include "engine/rendering/DebugLines.h"
#include "engine/rendering/draw/DrawList.h"
#include "engine/system/Clock.h"
#include "engine/system/Reset.h"

namespace engine {

namespace {

std::vector<DebugLines::Stroke> strokes;
ResetAtStart reset{[] {
    DebugLines::areShown = false;
    strokes.clear();
}};

}

void DebugLines::Line(Vec3 from, Vec3 to, Color color, float seconds)
{
    if (areShown)
        strokes.push_back({from, to, color, Time::Now() + seconds});
}

void DebugLines::Box(const Bounds& box, Color color, float seconds)
{
    const Vec3 min = box.Min(), max = box.Max();
    for (int axis = 0; axis < 3; ++axis)
        for (int corner = 0; corner < 4; ++corner) {
            const int second = (axis + 1) % 3, third = (axis + 2) % 3;
            Vec3 from = min;
            from[second] = corner & 1 ? max[second] : min[second];
            from[third] = corner & 2 ? max[third] : min[third];
            Vec3 to = from;
            to[axis] = max[axis];
            Line(from, to, color, seconds);
        }
}

const std::vector<DebugLines::Stroke>& DebugLines::Strokes() { return strokes; }

// Two pixels wide at any distance.
void DebugLines::Show(DrawList& list, float unitsPerPixel)
{
    if (strokes.empty())
        return;
    static std::vector<UiVertex> vertices;
    static std::vector<uint32_t> indices;
    vertices.clear();
    indices.clear();
    const View& view = list.Seen();
    for (const Stroke& stroke : strokes) {
        const auto first = static_cast<uint32_t>(vertices.size());
        for (const Vec3 end : {stroke.from, stroke.to}) {
            const Vec3 toEye = view.isFlat ? -view.forward : view.eye - end;
            const float width = unitsPerPixel * (view.isFlat ? 1 : std::max(view.Depth(end), view.nearPlane));
            const Vec3 side = Normalize(Cross(stroke.to - stroke.from, toEye)) * width;
            vertices.push_back({end - side, {}, stroke.color});
            vertices.push_back({end + side, {}, stroke.color});
        }
        for (const uint32_t corner : {0, 1, 2, 2, 1, 3})
            indices.push_back(first + corner);
    }
    list.Add(vertices, indices, Affine::Identity, nullptr);
}

void DebugLines::EndFrame()
{
    std::erase_if(strokes, [](const Stroke& stroke) { return stroke.end <= Time::Now(); });
}

}
