#include "engine/rendering/Peepholes.h"
#include "engine/core/SceneObject.h"
#include <algorithm>

namespace engine {

void Peepholes::Add(const Hole& hole)
{
    if (holes.size() < most)
        holes.push_back(hole);
}

void Peepholes::CutInto(const SceneObject& cover, float openness) { covers.push_back({&cover, openness}); }

void Peepholes::CloseAll()
{
    holes.clear();
    covers.clear();
}

float Peepholes::OpennessIn(const SceneObject* part)
{
    if (covers.empty())
        return 0;
    for (; part; part = part->Parent())
        if (const auto cover = std::ranges::find(covers, part, &Cover::thing); cover != covers.end())
            return cover->openness;
    return 0;
}

}
