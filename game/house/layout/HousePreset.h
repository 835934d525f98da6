#pragma once
#include "framework/languages/LocalizedText.h"
#include "game/house/layout/HouseSaver.h"

namespace game {

/// A furnished house that presets of several stories can name.
class HouseLayout : public DataAsset
{
public:
    HouseSaver::HouseData houseData;

    DESCRIBE(HouseLayout, DataAsset, (houseData))
};

/// A house to begin a story in. Agents hold it as `std::shared_ptr<HousePreset>`.
struct HousePreset
{
    enum class PresetType
    {
        Preset = 0,
        DIY = 1 ///< The scene's own layout, for the player to furnish.
    };

    LocalizedText title;
    PresetType presetType = PresetType::Preset;
    HouseSaver::HouseData houseData;
    Ref<HouseLayout> sharedLayout; ///< In place of `houseData`.

    const HouseSaver::HouseData& Layout() const
    {
        return sharedLayout && presetType != PresetType::DIY ? sharedLayout->houseData : houseData;
    }
    bool IsValid() const { return presetType == PresetType::DIY || !Layout().IsEmpty(); }
    void OnBeforeSerialize();

    DESCRIBE(HousePreset, void, (title, presetType, houseData, sharedLayout), (IsValid))
};
DESCRIBE_ENUM(HousePreset::PresetType, Preset, DIY)

}
