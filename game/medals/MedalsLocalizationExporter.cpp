/*
 * Holds settings only, grouped by store, and does no work of its own. The nested structs are plain
 * values inside the one asset, and each has its own DESCRIBE list beside that of the asset. A
 * field added to one of them belongs in that struct's list too, as all the present ones are.
 */
#include "game/medals/Medal.h"

namespace game {

/// Toolbox: Says which of the stores' files the texts of the medals belong in. Nothing reads it in play.
class MedalsLocalizationExporter : public DataAsset
{
public:
    struct GameCoreSettings
    {
        struct ExtraLocalizedString
        {
            std::string id;
            LocalizedText localizedText;

            DESCRIBE(ExtraLocalizedString, void, (id, localizedText))
        };

        Ref<TextFile> localizationFile;
        // Medal keeps its alternate title as one plain string, not a localized text. Steam has a
        // separate switch for this, so the stores can differ.
        bool useAlternateTitle = false;
        bool preferShortDetail = true;
        // In the manner of Strings::Format, {0} stands for the first argument, so the default adds
        // nothing around it.
        std::string unlockedDescriptionFormat = "{0}";
        std::vector<ExtraLocalizedString> extraLocalizedStrings;
        std::vector<std::string> packageLocalizationPaths;
        LocalizedText packageTitle, packageDescription;

        DESCRIBE(GameCoreSettings, void,
            (localizationFile, useAlternateTitle, preferShortDetail, unlockedDescriptionFormat,
                extraLocalizedStrings, packageLocalizationPaths, packageTitle, packageDescription))
    };
    struct Ps4Settings
    {
        LocalizedText trophySetName, trophySetDetail;
        std::vector<Ref<TextFile>> sfmFiles;

        DESCRIBE(Ps4Settings, void, (trophySetName, trophySetDetail, sfmFiles))
    };
    struct GooglePlaySettings
    {
        Ref<TextFile> achievementsMetadataCsv, achievementsLocalizationsCsv, achievementsIconsMappingsCsv,
            gameIdsCsv;

        DESCRIBE(GooglePlaySettings, void,
            (achievementsMetadataCsv, achievementsLocalizationsCsv, achievementsIconsMappingsCsv, gameIdsCsv))
    };

    // Separate from the list of a MedalsAgent: a medal added there does not appear here by itself.
    std::vector<Ref<Medal>> medals;
    Ref<TextFile> steamLocalizationFile;
    bool steamUseAlternateTitle = false;
    GameCoreSettings gameCoreSettings;
    Ps4Settings ps4Settings;
    GooglePlaySettings googlePlaySettings;

    DESCRIBE(MedalsLocalizationExporter, DataAsset,
        (medals, steamLocalizationFile, steamUseAlternateTitle, gameCoreSettings, ps4Settings,
            googlePlaySettings))
};

}
