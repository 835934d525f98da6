/*
 * Holds the wording and colours that the formatting methods apply, as an asset whose fields can be
 * edited as data. The title goes in at {0}, so a format without it would drop the title. Callers
 * get the shared object from Instance() and pass in titles or objectives.
 */
#pragma once
#include "framework/languages/LocalizedText.h"
#include "game/Game.h"

namespace framework {
class ColorPaletteColor;
}

namespace game {

class GameEntityObjective;

/// How the descriptions of missions and the texts of stories name props.
class GameEntityObjectiveTextFormater : public DataAsset, public ILocalizedTextsSource
{
public:
    LocalizedText instanceTitleFormat{"{0}"};
    LocalizedText useAchieverEntityInSourceTitleFormat{"{0} (above)"}; ///< For a prop that isn't known yet.
    Ref<ColorPaletteColor> colorInMissionDescription;
    Ref<ColorPaletteColor> pickedColorInMissionDescription;
    LocalizedText pickedTextFormatInMissionDescription{"{0}"};
    // Has no default text, unlike the other formats, so the asset has to supply it.
    LocalizedText storyNotAchievedFormat;
    Ref<ColorPaletteColor> storyNotAchievedColor;
    LocalizedText storyAchievedSpecificTargetFormat{"{0}"};
    Ref<ColorPaletteColor> storyAchievedColor;
    // Stands in when the story text comes out empty, but not for a null objective, which stays
    // empty.
    std::string storyEmptyTextReplacer = "_____";
    // Left empty, it makes AppendCharacterNameTo return the title unchanged.
    LocalizedText appendCharacterNameFormat{"[char]'s {0}"};

    static GameEntityObjectiveTextFormater* Instance();

    std::string FormatInstanceTitle(const std::string& entityTitle) const;
    std::string FormatUseAchieverEntityInSourceTitle(const std::string& sourceTitle) const;
    std::string ToStringForMissionDescription(const GameEntityObjective* objective) const;
    std::string ToStringForMissionStory(const GameEntityObjective* objective) const;
    std::string FormatMerchandiseTitleForMissionStory(const std::string& merchTitle) const;
    std::string AppendCharacterNameTo(const std::string& playerBodyPartPropTitle) const;
    // A new LocalizedText field has to be added to this list by hand, as well as to DESCRIBE.
    std::vector<LocalizedText> GetAllLocalizedTexts() const override;

    DESCRIBE(GameEntityObjectiveTextFormater, DataAsset,
        (instanceTitleFormat, useAchieverEntityInSourceTitleFormat, colorInMissionDescription,
            pickedColorInMissionDescription, pickedTextFormatInMissionDescription, storyNotAchievedFormat,
            storyNotAchievedColor, storyAchievedSpecificTargetFormat, storyAchievedColor,
            storyEmptyTextReplacer, appendCharacterNameFormat))
};

}
