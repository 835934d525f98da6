#pragma once
#include "framework/languages/LocalizedText.h"
#include "game/house/layout/HouseSaver.h"

namespace game {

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

    bool IsValid() const { return presetType == PresetType::DIY || !houseData.IsEmpty(); }
    void OnBeforeSerialize();

    DESCRIBE(HousePreset, void, (title, presetType, houseData))
};
DESCRIBE_ENUM(HousePreset::PresetType, Preset, DIY)

}
