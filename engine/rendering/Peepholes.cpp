/*
 * Finds whether an object belongs to a listed thing by climbing its parents; null or an empty list
 * gives false.
 */
#include "engine/rendering/Peepholes.h"
#include "engine/core/SceneObject.h"
#include <algorithm>

namespace engine {

void Peepholes::CloseAll()
{
    shown.clear();
    covers.clear();
    outline = {};
}

bool Peepholes::IsIn(const Things& things, const SceneObject* part)
{
    if (!things.empty())
        for (; part; part = part->Parent())
            if (std::ranges::count(things, part) > 0)
                return true;
    return false;
}

}
