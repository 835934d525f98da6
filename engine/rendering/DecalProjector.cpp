/*
 * Draws a decal as a box mesh that carries its materials.
 */
#include "engine/rendering/DecalProjector.h"
#include "engine/rendering/Renderers.h"
#include "engine/rendering/draw/DrawList.h"

namespace engine {

void DecalProjector::Size(Vec3 value)
{
    if (IsGood(value.x + value.y + value.z, this, "the size"))
        size = value;
}

void DecalProjector::Pivot(Vec3 value)
{
    if (IsGood(value.x + value.y + value.z, this, "the pivot"))
        pivot = value;
}

void DecalProjector::Show(DrawList& list) const
{
    // A box with no extent on some side is left out. The cube is scaled to size, moved to pivot,
    // then placed by the transform.
    if (size.x > 0 && size.y > 0 && size.z > 0)
        list.Add(*Mesh::BuiltIn("cube"), transform->ToWorld() * Affine::From(pivot, {}, size), materials);
}

}
