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

/// What the components of a thing of twice the size at (10, 0, 0) draw, most of them only while it is picked.
struct GuidesOfThing
{
    const char* components;
    engine::Vec3 min, max;
    bool needsPick = true;

    void Check() const
    {
        TestGame game("- {name: Thing, position: [10, 0, 0], scale: [2, 2, 2], components: [" +
            std::string(components) + "]}\n");
        const engine::SceneObject& thing = *game.Find("Thing");
        EXPECT_EQ(GuidesOf(thing, false).has_value(), !needsPick) << components;
        const std::optional<engine::Bounds> box = GuidesOf(thing);
        ASSERT_TRUE(box) << components;
        EXPECT_LT(Distance(box->Min(), min), 0.03f) << components << engine::ToText(box->Min());
        EXPECT_LT(Distance(box->Max(), max), 0.03f) << components << engine::ToText(box->Max());
    }
};
