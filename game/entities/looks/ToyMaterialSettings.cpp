#include "game/entities/looks/ToyMaterialSettings.h"
#include "framework/wiring/objects/ObjectRenderPartsInfo.h"
#include "game/entities/looks/ToyMaterialFactory.h"

namespace game {

void ToyMaterialSettings::ApplyTo(ObjectRenderPartsInfo* renderPartsInfo) const
{
    if (!renderPartsInfo || settings.empty())
        return;
    const auto& parts = renderPartsInfo->Parts();
    for (int i = 0; i < std::ssize(parts); ++i)
        if (Material* material = CreateMaterialAtIndex(i))
            parts[i]->SharedMaterial(material);
}

Material* ToyMaterialSettings::CreateMaterialAtIndex(int index) const
{
    const int last = static_cast<int>(settings.size()) - 1;
    return ToyMaterialFactory::CreateMaterial(last < 0 ? nullptr : &settings[Clamp(index, 0, last)]);
}

}
