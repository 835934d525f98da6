/*
 * Keeps a list of solid drawn meshes and looks in it for one that cuts the line from the lens to a
 * point. Refresh has to run before FindBefore, which knows only the pieces and boxes gathered
 * then. The place of a mesh, however, is read anew at each question.
 */
#include "game/camera/rigs/Scenery.h"
#include "engine/physics/shapes/CollisionMesh.h"
#include "engine/physics/shapes/Shape.h"
#include "engine/rendering/Renderers.h"
#include "game/entities/GameEntity.h"
#include "game/player/Player.h"

namespace game {

namespace {

constexpr int firstSeeThrough = 2500; ///< Among render queues.

bool IsSolid(const Renderer& renderer)
{
    // An empty list would pass all_of, so renderers without materials are sorted out first.
    return renderer.shadowCasting != ShadowCasting::ShadowsOnly && !renderer.materials.empty() &&
        std::ranges::all_of(renderer.materials, [](const Material* material) {
            return material && material->RenderQueue() < firstSeeThrough &&
                material->blend == Blend::Opaque && material->cull != Cull::Front;
        });
}

}

void Scenery::Refresh()
{
    pieces.clear();
    for (const Renderer* renderer : Renderers::All())
        if (const MeshRenderer* drawn = renderer->As<MeshRenderer>();
            drawn && drawn->Mesh() && IsSolid(*drawn))
            pieces.push_back({drawn, drawn->Bounds()});
}

const MeshRenderer* Scenery::FindBefore(Vec3 point, const GameEntity& prop, Vec3 lens) const
{
    const Player* wearer = prop.GetAbove<Player>();
    const Vec3 way = (point - lens).Normalized();
    const float length = Distance(point, lens);
    const BoxSeeker seeker(lens, way);
    // The first match in the order of the list, not the nearest one. The box comes before the
    // mesh, since a ray against triangles costs far more.
    const auto before = std::ranges::find_if(pieces, [&](const Piece& piece) {
        // A renderer may have gone or changed its shadow casting since Refresh. Something worn is
        // compared by its wearer, so nothing on the same player counts.
        if (!piece.renderer || piece.renderer->shadowCasting == ShadowCasting::ShadowsOnly ||
            seeker.Enter(piece.box.Min(), piece.box.Max(), length) > length ||
            (wearer ? piece.renderer->GetAbove<Player>() == wearer
                    : piece.renderer->GetAbove<GameEntity>() == &prop))
            return false;
        const Transform& place = *piece.renderer->transform;
        const auto mesh = CollisionMesh::Of(*piece.renderer->Mesh());
        ShapeHit hit;
        return Shape::Mesh(*mesh, place.Position(), place.Rotation(), place.WorldScale())
            .Raycast(lens, way, length, hit);
    });
    return before != pieces.end() ? before->renderer.Get() : nullptr;
}

}
