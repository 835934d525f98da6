// Lists of the texts that translators get, and what fills them.
#pragma once
#include "framework/languages/LocalizedText.h"

namespace framework {

/// Toolbox: Texts that are translated together, in the order in which translators read them.
class LocalizationTextAssetsExporter : public DataAsset
{
public:
    using TextAssets = std::vector<Ref<LocalizationTextAsset>>;

    /// Gives a place to all texts that one of its conditions names. Empty ones name none.
    struct CustomSorter
    {
        static constexpr int DefaultSortValue = 0; ///< Of texts that no sorter names.

        int sortValue = 1;
        std::string namePrefix;
        std::string namePostfix;
        std::string nameContains;
        std::string commentContains;

        int GetSortValue(const LocalizationTextAsset* text) const;

        DESCRIBE(CustomSorter, void, (sortValue, namePrefix, namePostfix, nameContains, commentContains))
    };

    TextAssets textAssets;
    std::vector<CustomSorter> customSorters;
    Ref<TextFile> excelTextAsset; ///< The table that is exchanged with translators.
    std::vector<LocalizationLanguageTypes> overrideAvailableLanguages;
    std::vector<std::string> bonusPlaceholdersToCheck;

    const std::vector<LocalizationLanguageTypes>& AvailableLanguages() const;
    /// What each translation must hold as often as its source.
    std::vector<std::string> PlaceholdersToCheck() const;

    /// Each one once, sorted.
    void SetTexts(const TextAssets& texts);
    void SortTextAssets();
    /// That of the first sorter that gives one; names decide between equal ones.
    int GetCustomSortValue(const LocalizationTextAsset* text) const;

    DESCRIBE(LocalizationTextAssetsExporter, DataAsset,
        (textAssets, customSorters, excelTextAsset, overrideAvailableLanguages, bonusPlaceholdersToCheck),
        (SortTextAssets, AvailableLanguages, PlaceholdersToCheck))
};

/// Toolbox: Base of what fills exporters. A text is exported once, by the one that comes first.
class LocalizationTextAssetsExporterBaseSetter : public DataAsset
{
public:
    using TextAssets = LocalizationTextAssetsExporter::TextAssets;
    using Exporters = std::vector<Ref<LocalizationTextAssetsExporter>>;

    std::vector<Ref<LocalizationTextAssetsExporterBaseSetter>> highPrioritySetters;
    Exporters highPriorityExporters;

    /// Those that it fills, first ones first.
    virtual Exporters GetAllExportersByPriority() const = 0;

    // These take out of a list what others export already.
    void RemoveDuplicatedTextAssetsFromAllSources(
        TextAssets& texts, const LocalizationTextAssetsExporter* thisExporter) const;
    void RemoveDuplicatedTextAssetsFromPrevExporters(
        TextAssets& texts, const LocalizationTextAssetsExporter* thisExporter) const;
    static void RemoveDuplicatedTextAssetsFromExporter(
        TextAssets& texts, const LocalizationTextAssetsExporter* exporter);

    DESCRIBE(
        LocalizationTextAssetsExporterBaseSetter, DataAsset, (highPrioritySetters, highPriorityExporters))
};

/// Toolbox: Fills an exporter with the texts of whatever shows texts.
class LocalizationTextAssetsExporterGenericSetter : public LocalizationTextAssetsExporterBaseSetter
{
public:
    struct SourceFolderSetting
    {
        std::string folderPath; ///< Below the content folder.
        bool includeSubFolders = false;
        std::string objectNameContains;

        DESCRIBE(SourceFolderSetting, void, (folderPath, includeSubFolders, objectNameContains))
    };

    std::vector<SourceFolderSetting> sourceFolderSettings;
    std::vector<Ref<EngineObject>> sourceObjects;
    Ref<LocalizationTextAssetsExporter> exporter;
    bool logInfo = false;

    Exporters GetAllExportersByPriority() const override { return {exporter}; }
    void SetExporters();
    static void AddTextAssetFromSourceObject(TextAssets& texts, EngineObject* source);
    static void AddTextAssetsInPath(TextAssets& texts, const SourceFolderSetting& setting);

    DESCRIBE(LocalizationTextAssetsExporterGenericSetter, LocalizationTextAssetsExporterBaseSetter,
        (sourceFolderSettings, sourceObjects, exporter, logInfo), (SetExporters))
};

}
