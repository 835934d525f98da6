#include "engine/rendering/Peepholes.h"
#include "engine/core/SceneObject.h"
#include <algorithm>

namespace engine {

void Peepholes::ShowFace(Vec3 middle, float radius) { face = {middle.x, middle.y, middle.z, radius}; }

void Peepholes::CloseAll()
{
    face = {};
    shown.clear();
    covers.clear();
}

bool Peepholes::IsShown(const SceneObject* part)
{
    if (!covers.empty())
        for (; part; part = part->Parent())
            if (std::ranges::count(shown, part))
                return true;
    return false;
}

Peepholes::Cut Peepholes::CutOf(const SceneObject* part)
{
    if (!covers.empty())
        for (; part; part = part->Parent())
            if (const auto cover = std::ranges::find(covers, part, &Cover::thing); cover != covers.end())
                return cover->cut;
    return {};
}

}
