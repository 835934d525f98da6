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
        for (const MeshRenderer* part : thing->GetAllBelow<MeshRenderer>())
            if (part->Mesh())
                for (const Vec3 vertex : part->Mesh()->Vertices()) {
                    const Vec3 point = part->transform->PointToWorld(vertex);
                    most = std::max(most, Distance(thing->PhysicsInfo().ClosestPoint(point), point));
                }
        EXPECT_LT(most, farthest) << name;
        Destroy(thing->object);
        game.Frames(2);
    }
}
