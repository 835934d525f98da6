#include "engine/rendering/Peepholes.h"
#include <algorithm>

namespace engine {

void Peepholes::Add(const Hole& hole)
{
    if (holes.size() < most)
        holes.push_back(hole);
}

void Peepholes::CutInto(const Renderer& cover, float width) { covers.push_back({&cover, width}); }

void Peepholes::CloseAll()
{
    holes.clear();
    covers.clear();
}

float Peepholes::WidthIn(const Renderer& renderer)
{
    const auto cover = std::ranges::find(covers, &renderer, &Cover::renderer);
    return cover != covers.end() ? cover->width : 0;
}

}
