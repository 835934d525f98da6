/*
 * Gathers lines and filled triangles during a frame and turns them into geometry when the drawing
 * code asks. Line and Fill do the storing, and the other shapes end in one of these two. Both move
 * their points through the current axes at once, so what is stored no longer depends on an In that
 * has ended. Show builds triangles for either the world or the screen and leaves the stored shapes
 * alone; EndFrame then drops those whose time is over.
 */
#include "engine/rendering/DebugLines.h"
#include "engine/meshes/Mesh.h"
#include "engine/rendering/draw/DrawList.h"
#include "engine/system/Clock.h"
#include "engine/system/Reset.h"

namespace engine {

namespace {

std::vector<DebugLines::Stroke> strokes;
std::vector<DebugLines::Face> faces;
ResetAtStart reset{[] {
    DebugLines::areShown = DebugLines::areSaved = false;
    strokes.clear();
    faces.clear();
}};

template<class Take>
void EachTriangle(const Mesh& mesh, const Take& take)
{
    const std::vector<Vec3>& points = mesh.Vertices();
    for (int part = 0; part < mesh.SubMeshCount(); ++part) {
        const std::vector<int>& corners = mesh.Triangles(part);
        // Indices after the last full triple are skipped: 7 of them give two triangles.
        for (size_t i = 0; i + 2 < corners.size(); i += 3)
            take(points[corners[i]], points[corners[i + 1]], points[corners[i + 2]]);
    }
}

}

Affine DebugLines::axes;
bool DebugLines::isOnScreen = false;

void DebugLines::Line(Vec3 from, Vec3 to, Color color, float seconds)
{
    if (areShown)
        strokes.push_back({axes.Point(from), axes.Point(to), color, Time::Now() + seconds, isOnScreen});
}

void DebugLines::Box(const Bounds& box, Color color, float seconds)
{
    const Vec3 min = box.Min(), max = box.Max();
    // Twelve edges, four along each axis. The two bits of corner pick the low or high side on the
    // other two axes: axis 0 with corner 1 runs from (min.x, max.y, min.z) to (max.x, max.y,
    // min.z).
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

void DebugLines::Ring(Vec3 center, float radius, Vec3 up, Color color, int segments)
{
    if (!areShown)
        return;
    const Quat turn = Quat::FromTo(Vec3::Up, up);
    auto at = [&](int i) {
        const float angle = 360.0f * static_cast<float>(i) / static_cast<float>(segments) * Radians;
        return center + turn * Vec3{std::sin(angle), 0, std::cos(angle)} * radius;
    };
    // The last piece ends at 360 degrees, where the first began, so the ring closes; with 32
    // segments each spans 11.25 degrees.
    for (int i = 0; i < segments; ++i)
        Line(at(i), at(i + 1), color);
}

void DebugLines::Sphere(Vec3 center, float radius, Color color)
{
    for (const Vec3 up : {Vec3::Up, Vec3::Right, Vec3::Forward})
        Ring(center, radius, up, color);
}

void DebugLines::Wires(const Mesh& mesh, Color color)
{
    if (areShown)
        EachTriangle(mesh, [&](Vec3 a, Vec3 b, Vec3 c) {
            Line(a, b, color);
            Line(b, c, color);
            Line(c, a, color);
        });
}

void DebugLines::FillBox(const Bounds& box, Color color)
{
    // Multiplied onto the axes in force, so a box drawn within another In still stands in that
    // one's space.
    const In inner(axes * Affine::From(box.center, {}, box.Size()));
    Fill(*Mesh::BuiltIn("cube"), color);
}

void DebugLines::FillSphere(Vec3 center, float radius, Color color)
{
    const In inner(axes * Affine::From(center, {}, Vec3::One * (2 * radius)));
    Fill(*Mesh::BuiltIn("sphere"), color);
}

void DebugLines::Fill(const Mesh& mesh, Color color)
{
    if (areShown)
        EachTriangle(mesh, [&](Vec3 a, Vec3 b, Vec3 c) {
            faces.push_back({{axes.Point(a), axes.Point(b), axes.Point(c)}, color, isOnScreen});
        });
}

const std::vector<DebugLines::Stroke>& DebugLines::Strokes() { return strokes; }
const std::vector<DebugLines::Face>& DebugLines::Faces() { return faces; }

// Lines are two pixels wide at any distance. What is hidden shines through faintly.
void DebugLines::Show(DrawList& list, float unitsPerPixel, bool onScreen)
{
    if (strokes.empty() && faces.empty())
        return;
    static std::vector<UiVertex> vertices;
    static std::vector<uint32_t> indices;
    vertices.clear();
    indices.clear();
    for (const Face& face : faces)
        for (const Vec3 corner : face.corners)
            if (face.isOnScreen == onScreen) {
                indices.push_back(static_cast<uint32_t>(vertices.size()));
                vertices.push_back({corner, {}, face.color});
            }
    const View& view = list.Seen();
    for (const Stroke& stroke : strokes) {
        if (stroke.isOnScreen != onScreen)
            continue;
        const auto first = static_cast<uint32_t>(vertices.size());
        for (const Vec3 end : {stroke.from, stroke.to}) {
            const Vec3 toEye = view.isFlat ? -view.forward : view.eye - end;
            // The offset goes to both sides, so one pixel here makes two in all. In perspective a
            // pixel covers more the farther away it is; the near plane as lower limit keeps the
            // negative depth of an end behind the eye out of the width.
            const float width = unitsPerPixel * (view.isFlat ? 1 : std::max(view.Depth(end), view.nearPlane));
            const Vec3 side = Normalize(Cross(stroke.to - stroke.from, toEye)) * width;
            vertices.push_back({end - side, {}, stroke.color});
            vertices.push_back({end + side, {}, stroke.color});
        }
        for (const uint32_t corner : {0, 1, 2, 2, 1, 3})
            indices.push_back(first + corner);
    }
    if (!onScreen) {
        static Ref<Material> hidden;
        if (!hidden) {
            hidden = Material::Make("Ui", "hidden guides");
            hidden->depthTest = DepthTest::Greater;
        }
        // The same triangles go in twice, first faint where something covers them. The tint must
        // return to white before the second Add, or that would be faint too.
        list.Tint(Color::White.WithAlpha(0.3f));
        list.Add(vertices, indices, Affine::Identity, hidden);
        list.Tint(Color::White);
    }
    list.Add(vertices, indices, Affine::Identity, nullptr);
}

void DebugLines::EndFrame()
{
    faces.clear();
    // A line of 0 seconds ends at the very time it was made, so the comparison must include
    // equality to drop it even if the clock stands still.
    std::erase_if(strokes, [](const Stroke& stroke) { return stroke.end <= Time::Now(); });
}

}
