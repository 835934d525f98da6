#pragma once
#include "engine/rendering/draw/DrawList.h"

namespace engine {

/// One small thing for each way in which things are drawn. A driver builds a shader when it first draws with
/// it, and some do so again for each kind of texture: drawn once where nobody looks, these keep that out of
/// play.
class StandIns
{
public:
    StandIns();
    StandIns(const StandIns&) = delete;
    ~StandIns();

    void AddSurfaces(DrawList& list) const;
    void AddInterface(DrawList& list) const;

private:
    Material* Make(std::string_view shader, Texture* texture, Blend blend = Blend::Opaque);

    std::vector<Ref<Texture>> textures;
    std::vector<Ref<Material>> materials;
};

}
