/*
 * Draws colliders and parts of a canvas as guides by way of DebugLines. The public functions first
 * set the axes with a local DebugLines::In, which must live as long as the drawing does;
 * DrawCollider then picks the shape by the collider's class and draws it with the collider's own
 * centre and size.
 */
#include "framework/wiring/GizmosExtended.h"
#include "engine/meshes/Mesh.h"
#include "engine/physics/Collider.h"
#include "engine/ui/canvas/Canvas.h"

namespace framework {

namespace {

void DrawBall(Vec3 center, float radius, Color color, bool wire)
{
    wire ? DebugLines::Sphere(center, radius, color) : DebugLines::FillSphere(center, radius, color);
}

// A wire capsule is its two end balls and four lines along its sides; a filled one is a dense row
// of balls.
void DrawCapsule(const CapsuleCollider& capsule, Color color, bool wire)
{
    const bool isUpright = capsule.Direction() == CapsuleCollider::Axis::Y;
    Vec3 axis;
    axis[static_cast<int>(capsule.Direction())] = 1;
    const Vec3 center = capsule.Centre();
    const float radius = capsule.Radius();
    // From the centre to the centre of an end ball, as the height includes both round ends: height
    // 2 and radius 0.5 give 0.5. A height below two radii gives 0, which leaves a ball.
    const Vec3 half = axis * std::max(capsule.Height() / 2 - radius, 0.0f);
    // Height 2 and radius 0.5 give 21 steps, thus 22 balls; the cap of 100 limits the cost of
    // long, thin capsules.
    const int steps = wire ? 1 : std::min(RoundToInt(capsule.Height() * 5 / radius) + 1, 100);
    for (int i = 0; i <= steps; ++i)
        DrawBall(Lerp(center - half, center + half, static_cast<float>(i) / static_cast<float>(steps)),
            radius, color, wire);
    for (int i = 0; wire && i < 4; ++i) {
        // The side must stand at a right angle to the axis, or turning about the axis would not
        // move it; hence Right for an upright capsule and Up for the others.
        const Vec3 side = Quat::AngleAxis(90.0f * static_cast<float>(i), axis) *
            (isUpright ? Vec3::Right : Vec3::Up) * radius;
        DebugLines::Line(center + side + half, center + side - half, color);
    }
}

/// In the axes that hold now.
void DrawCollider(const Collider& collider, Color color, bool wire)
{
    // A collider of another class, or a mesh collider without a mesh, draws nothing.
    if (auto* ball = dynamic_cast<const SphereCollider*>(&collider))
        DrawBall(ball->Centre(), ball->Radius(), color, wire);
    else if (auto* box = dynamic_cast<const BoxCollider*>(&collider)) {
        const Bounds bounds = Bounds::FromSize(box->Centre(), box->Size());
        wire ? DebugLines::Box(bounds, color) : DebugLines::FillBox(bounds, color);
    } else if (auto* capsule = dynamic_cast<const CapsuleCollider*>(&collider))
        DrawCapsule(*capsule, color, wire);
    else if (auto* hull = dynamic_cast<const MeshCollider*>(&collider))
        if (const Mesh* mesh = hull->SharedMesh())
            wire ? DebugLines::Wires(*mesh, color) : DebugLines::Fill(*mesh, color);
}

}

void GizmosExtended::DrawColliders(const Transform* root, Color color, bool includeChildren, bool wire)
{
    for (const Collider* collider :
        includeChildren ? root->GetAllBelow<Collider>() : root->GetAll<Collider>()) {
        const DebugLines::In own(collider->transform->ToWorld());
        DrawCollider(*collider, color, wire);
    }
}

void GizmosExtended::DrawChildCollidersAt(const SceneObject* root, const Transform* target, Color color)
{
    // The colliders' own transforms play no part here. Capsules are left out below.
    const DebugLines::In there(target->ToWorld());
    for (const Collider* collider : root->GetAllBelow<Collider>(true))
        if (!dynamic_cast<const CapsuleCollider*>(collider))
            DrawCollider(*collider, color, true);
}

void GizmosExtended::DrawViewportArea(const Canvas* canvas, Rect area, Color color)
{
    if (!canvas)
        return;
    const Rect all = canvas->PixelRect();
    const DebugLines::OnScreen flat;
    // The origin is the middle of the area, in pixels: on a canvas 800 wide that starts at 0, an x
    // of 0.25 and a width of 0.5 give a quad 400 wide around 400.
    const DebugLines::In there({Vec3::Right * (area.width * all.width), Vec3::Up * (area.height * all.height),
        {},
        {all.x + (area.x + area.width / 2) * all.width, all.y + (area.y + area.height / 2) * all.height, 0}});
    DebugLines::Fill(*Mesh::BuiltIn("quad"), color);
}

}
