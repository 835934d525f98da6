/*
 * Compares what is drawn of each piece of furniture with what is solid. It walks over the
 * triangles of the meshes, takes points on them in world space and keeps the largest gap to the
 * nearest point of the colliders. A piece passes while that gap stays under 0.12.
 */
#include "engine/meshes/Mesh.h"
#include "engine/physics/Collider.h"
#include "engine/rendering/Renderer.h"
#include "tests/support/PropGame.h"

using namespace game;

// The aerial of the television went through his head, and the rail of the deckchair through his chest.
TEST(Furniture, IsSolidWhereverItIsDrawn)
{
    constexpr float farthest = 0.12f;
    PropGame game;
    for (const char* name :
        {"armchair", "box", "deckchair", "fridge", "sofa", "steps", "table", "television", "wardrobe"})
    {
        GameEntity* thing = game.Prop(name);
        game.Frames(2);
        float most = 0;
        const auto measure = [&](Vec3 point) {
            most = std::max(most, Distance(thing->PhysicsInfo().ClosestPoint(point), point));
        };
        for (const MeshRenderer* part : thing->GetAllBelow<MeshRenderer>())
            for (int i = 0; part->Mesh() && i < part->Mesh()->SubMeshCount(); ++i) {
                const std::vector<int>& corners = part->Mesh()->Triangles(i);
                for (size_t corner = 0; corner + 1 < corners.size(); ++corner) {
                    const auto at = [&](size_t n) {
                        return part->transform->PointToWorld(part->Mesh()->Vertices()[corners[n]]);
                    };
                    measure(at(corner));
                    // Corners come in threes, so after the third the next one belongs to another
                    // triangle, and the middle between them may lie in empty air.
                    if (corner % 3 < 2) // A rail has them only at its ends.
                        measure(Lerp(at(corner), at(corner + 1), 0.5f));
                }
            }
        EXPECT_LT(most, farthest) << name;
        Destroy(thing->object);
        // Lets the piece be gone before the next one is placed.
        game.Frames(2);
    }
}
