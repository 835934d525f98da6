/*
 * Passes an effect's change on to the graphic beside it, if there is one.
 */
#include "engine/ui/graphics/MeshEffect.h"

namespace engine {

void MeshEffect::MarkVertices()
{
    if (Graphic* graphic = Get<Graphic>())
        graphic->MarkVertices();
}

}
