#pragma once
#include "game/medals/Medal.h"

namespace game {

/// Toolbox: Writes the texts of the medals into the console's trophy files, of which each language has one.
class PS4TrophyLanguageSmfFileExporter : public DataAsset
{
public:
    struct TrophySfmFileByLanguage
    {
        LocalizationLanguageTypes language = LocalizationLanguageTypes::English;
        Ref<TextFile> sfmFile;

        DESCRIBE(TrophySfmFileByLanguage, void, (language, sfmFile))
    };

    Ref<LocalizationTextAsset> setName, setDetail;
    std::vector<Ref<Medal>> medals; ///< Each in the place of its trophy's id.
    std::vector<TrophySfmFileByLanguage> trophySfmFileByLanguages;

    /// The new text of each file, in their order; the files stay as they are.
    std::vector<std::string> UpdateTrophyFromLocalizationTextsAsset() const;
    /// Without that anchor or that element the text stays as it is.
    static std::string SetXmlNodeText(std::string text, std::string_view findAfterThisText,
        const std::string& nodeName, std::string_view newNodeText);

private:
    std::string Update(std::string text, LocalizationLanguageTypes language) const;

    DESCRIBE(
        PS4TrophyLanguageSmfFileExporter, DataAsset, (setName, setDetail, medals, trophySfmFileByLanguages))
};

}
