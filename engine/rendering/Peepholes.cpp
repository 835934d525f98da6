#include "engine/rendering/Peepholes.h"
#include "engine/core/SceneObject.h"
#include <algorithm>

namespace engine {

void Peepholes::CloseAll()
{
    shown.clear();
    covers.clear();
    face = crown = outline = {};
}

template<class T>
const T* Peepholes::Find(const Things<T>& things, const SceneObject* part)
{
    if (!things.empty())
        for (; part; part = part->Parent())
            for (const auto& [thing, what] : things)
                if (thing == part)
                    return &what;
    return nullptr;
}

bool Peepholes::IsAny(bool isForCore)
{
    return std::ranges::any_of(
        covers, [isForCore](const auto& cover) { return (cover.second != Cut::ForAll) == isForCore; });
}

std::optional<Peepholes::Core> Peepholes::ShownOf(const SceneObject* part)
{
    const Core* core = Find(shown, part);
    return core ? std::optional(*core) : std::nullopt;
}

Peepholes::Cut Peepholes::CutOf(const SceneObject* part)
{
    const Cut* cut = Find(covers, part);
    return cut ? *cut : Cut::None;
}

}
