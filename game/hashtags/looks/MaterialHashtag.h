#pragma once
#include "engine/rendering/Material.h"
#include "game/entities/looks/ToyMaterialSettings.h"
#include "game/hashtags/ComplexHashtag.h"

namespace game {

/// Paint, a pattern or another material, for one part of a prop or for all.
class MaterialHashtag : public ComplexHashtag
{
public:
    enum class TargetType
    {
        All = 0,
        Part = 1
    };
    enum class PartsFilter
    {
        None = 0,
        HasTexture = 1, ///< A main one or a glowing one.
        HasNoTexture = 2,
        HasNoEmissionTexture = 3
    };
    enum class ChangeMethod
    {
        Replace = 0,
        SmartReplace = 1, ///< Pictures on the part stay.
        SetTextures = 10,
        SetMaterialType = 11,
        SetColor = 12,
        Add = 20 ///< A coat over what is there.
    };
    static constexpr const char* overridePartIndexSaveKey = "o_index";

    Ref<engine::Material> material; ///< None: one is made by the toy setting.
    ToyMaterialSetting toyMaterialSetting;
    TargetType targetType = TargetType::Part;
    PartsFilter partsFilter = PartsFilter::None;
    bool fallbackToAllPartsIfFilterResultEmpty = true;
    int partIndex = 0; ///< Among those that pass the filter; below 0 from the end.
    /// Where the player chose none: also the parts of the same stuff, such as the wood of a wardrobe.
    bool withItsLike = false;
    ChangeMethod changeMethod = ChangeMethod::SmartReplace;

    static MaterialHashtag* Create(
        engine::Material* material, TargetType targetType, int partIndex, ChangeMethod changeMethod);
    static MaterialHashtag* Create(const ToyMaterialSetting& toyMaterialSetting, TargetType targetType,
        int partIndex, ChangeMethod changeMethod);

    engine::Material* Material();
    bool CanBeCustomizedForStory() const override { return true; }

    /// The part that the player chose for one occurrence; 0 and false where he chose none.
    static bool TryLoadOverridePartIndex(const SaveData* saveData, int& index);
    /// Shows after `MaterialHashtagFunc::UpdateMaterials`.
    static void SaveOverridePartIndex(int partIndex, SaveData* saveData);

    void OnBeforeSerialize();

private:
    Ref<engine::Material> toyMaterial;

    DESCRIBE(MaterialHashtag, ComplexHashtag,
        (material, toyMaterialSetting, targetType, partsFilter, fallbackToAllPartsIfFilterResultEmpty,
            partIndex, withItsLike, changeMethod))
};
DESCRIBE_ENUM(MaterialHashtag::TargetType, All, Part)
DESCRIBE_ENUM(MaterialHashtag::PartsFilter, None, HasTexture, HasNoTexture, HasNoEmissionTexture)
DESCRIBE_ENUM(
    MaterialHashtag::ChangeMethod, Replace, SmartReplace, SetTextures, SetMaterialType, SetColor, Add)

}
