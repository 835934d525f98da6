#pragma once
#include "engine/rendering/DebugLines.h"
#include "tests/support/TestGame.h"

/// The box around all that an object's components draw for developers; none if they draw nothing.
inline std::optional<engine::Bounds> GuidesOf(const engine::SceneObject& object, bool isPicked = true)
{
    using engine::DebugLines;
    DebugLines::areShown = true;
    DebugLines::EndFrame();
    for (engine::Component* component : object.Components())
        component->OnDrawGuides(isPicked);
    std::vector<engine::Vec3> points;
    for (const DebugLines::Stroke& stroke : DebugLines::Strokes())
        points.insert(points.end(), {stroke.from, stroke.to});
    for (const DebugLines::Face& face : DebugLines::Faces())
        points.insert(points.end(), face.corners.begin(), face.corners.end());
    if (points.empty())
        return {};
    engine::Bounds box{points[0], {}};
    for (const engine::Vec3 point : points)
        box.Unite(point);
    return box;
}
