/*
 * Gives a hashtag its material, either the one set directly or one built from the toy setting on
 * first request and then kept. Both factories take the same path: the one for a setting calls the
 * other with no material, so Material() falls through to the setting. The part chosen for an
 * occurrence lives in that occurrence's save data, not in the hashtag.
 */
#include "game/hashtags/looks/MaterialHashtag.h"
#include "game/entities/looks/ToyMaterialFactory.h"

namespace game {

MaterialHashtag* MaterialHashtag::Create(
    engine::Material* material, TargetType targetType, int partIndex, ChangeMethod changeMethod)
{
    return engine::Create<MaterialHashtag>({}, [&](MaterialHashtag& hashtag) {
        hashtag.material = material;
        hashtag.targetType = targetType;
        hashtag.partIndex = partIndex;
        hashtag.changeMethod = changeMethod;
    });
}

MaterialHashtag* MaterialHashtag::Create(const ToyMaterialSetting& toyMaterialSetting, TargetType targetType,
    int partIndex, ChangeMethod changeMethod)
{
    MaterialHashtag* hashtag = Create(nullptr, targetType, partIndex, changeMethod);
    // Must be in place before the first call of Material(), as a toy material once built doesn't
    // follow later changes.
    hashtag->toyMaterialSetting = toyMaterialSetting;
    return hashtag;
}

Material* MaterialHashtag::Material()
{
    if (material)
        return material;
    if (!toyMaterial && (toyMaterial = ToyMaterialFactory::CreateMaterial(toyMaterialSetting)))
        toyMaterial->Name(Name());
    return toyMaterial;
}

bool MaterialHashtag::TryLoadOverridePartIndex(const SaveData* saveData, int& index)
{
    // Tells a saved choice of part 0 from no choice, since both give index 0.
    const bool isSaved = saveData && saveData->HasInt(overridePartIndexSaveKey);
    index = isSaved ? saveData->GetInt(overridePartIndexSaveKey) : 0;
    return isSaved;
}

void MaterialHashtag::SaveOverridePartIndex(int partIndex, SaveData* saveData)
{
    if (saveData)
        saveData->SetInt(overridePartIndexSaveKey, partIndex);
}

void MaterialHashtag::OnBeforeSerialize()
{
    if (!material)
        return;
    // Material() never reads the setting while a material is set, so its textures would be dead
    // references. The exchange also reports whether there was one to clear.
    if (std::exchange(toyMaterialSetting.texture, nullptr))
        Log::Info(this, "{0} auto cleared {1}.texture", *this, "toyMaterialSetting");
    if (std::exchange(toyMaterialSetting.emissionTexture, nullptr))
        Log::Info(this, "{0} auto cleared {1}.emissionTexture", *this, "toyMaterialSetting");
}

}
