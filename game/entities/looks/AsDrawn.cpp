/*
 * Measures things by the meshes that are drawn of them, which may be placed differently from their
 * bodies. The bounds come from the vertices themselves; the face is carried from the thing's frame
 * into that of its animated look, and the spots around it are laid out as seen from a lens.
 * LyingFlat tries out rotations on the look and measures each one by those bounds.
 */
#include "game/entities/looks/AsDrawn.h"
#include "engine/meshes/Mesh.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Renderer.h"
#include "game/camera/sight/OutOfPicture.h"
#include "game/entities/GameEntity.h"
#include "game/entities/looks/GameEntityHashtagStatesAnimator.h"
#include "game/entities/looks/KnownByFront.h"

namespace game {

bool HasGroundBelow(const GameEntity& thing, const Bounds& box)
{
    constexpr float gap = 0.08f;
    // Starts 0.08 above the bottom of the box and reaches 0.08 below it, so ground that touches
    // the bottom or slightly overlaps it is still hit.
    const Vec3 foot = box.center + Vec3::Down * (box.extents.y - gap);
    const std::vector<Hit> below = Physics::RaycastAll(foot, Vec3::Down, 2 * gap);
    return std::ranges::any_of(
        below, [&](const Hit& hit) { return OutOfPicture::IsLeftBeside(&thing, *hit.collider); });
}

Bounds DrawnBounds(GameEntity& thing)
{
    // Inside out at first, so a thing without any vertices ends with min above max and falls back
    // to its cached bounds.
    Vec3 min = Vec3::One * Unlimited, max = -min;
    thing.object->EachBelow<MeshRenderer>([&](const MeshRenderer& part) {
        if (part.Mesh())
            for (const Vec3 vertex : part.Mesh()->Vertices())
            { // The box of a box that is turned is too large.
                const Vec3 point = part.transform->PointToWorld(vertex);
                min = Min(min, point);
                max = Max(max, point);
            }
    });
    return min.x <= max.x ? Bounds::FromMinMax(min, max) : thing.GetCachedBoundsSafely();
}

std::optional<Bounds> DrawnFace(const GameEntity& thing)
{
    const Ref<KnownByFront> front = thing.Get<KnownByFront>();
    const auto look = thing.GetBelow<GameEntityHashtagStatesAnimator>();
    if (!front || !look)
        return std::nullopt;
    const Bounds face = front->Face();
    // Into the thing's frame and out through the look's, so the centre follows a look that was
    // turned or shifted. The extents stay as they were.
    return Bounds{look->transform->PointToWorld(thing.transform->PointToLocal(face.center)), face.extents};
}

std::vector<Vec3> SpotsOfDrawnFace(const GameEntity& thing, Vec3 lens, float reach)
{
    const std::optional<Bounds> face = DrawnFace(thing);
    if (!face)
        return {};
    std::vector<Vec3> spots{face->center};
    // Turns the ring to stand square to the line of sight. With the centre first, there are nine
    // spots.
    const Quat view = Quat::Look(face->center - lens);
    for (int angle = 0; angle < 360; angle += 45)
        spots.push_back(face->center +
            view * Quat::Euler(0, 0, static_cast<float>(angle)) * Vec3::Right * (face->extents.x * reach));
    return spots;
}

Quat LyingFlat(GameEntity& thing, Transform& look)
{
    constexpr float perDegree = 0.0015f; // A cushion doesn't stand on its edge.
    const Quat usual = look.Rotation();
    Quat best;
    float least = Unlimited;
    for (const Vec3 side : {Vec3::Up, Vec3::Down, Vec3::Left, Vec3::Right, Vec3::Forward, Vec3::Back}) {
        const Quat turn = Quat::FromTo(usual * side, Vec3::Up);
        look.Rotation(turn * usual);
        // Half the height plus a price for turning: 90 degrees cost 0.135, so a side that makes it
        // 0.1 high loses to staying as it is at 0.2.
        const float cost = DrawnBounds(thing).extents.y + perDegree * Angle(usual * side, Vec3::Up);
        if (cost < least) {
            least = cost;
            best = look.Rotation();
        }
    }
    // The trials turned the real transform, so it has to be put back; applying the result is left
    // to the caller.
    look.Rotation(usual);
    return best;
}

}
