/*
 * Fills exporters with sorted lists of text assets, and separately lists the texts that active
 * displayers show. A setter gathers assets from folders and objects, takes out those that
 * exporters of higher priority hold, and passes the rest to SetTexts, which drops repeats and
 * sorts. What is taken out depends on the lists at that moment, so setters of higher priority have
 * to run first. The detector shares only the name comparison and scans the scenes at an interval.
 */
#include "framework/languages/LocalizationTextAssetsExporter.h"
#include "framework/languages/LocalizedTextDisplayer.h"

namespace framework {

using TextAssets = LocalizationTextAssetsExporter::TextAssets;

static bool HasSmallerName(const LocalizationTextAsset* a, const LocalizationTextAsset* b)
{
    return Strings::CompareNames(a->Name(), b->Name()) < 0;
}

int LocalizationTextAssetsExporter::CustomSorter::GetSortValue(const LocalizationTextAsset* text) const
{
    if (!text)
        return DefaultSortValue;
    const std::string_view name = text->Name();
    // One fitting condition is enough. Empty ones must be skipped, since every string starts with,
    // ends with and contains an empty string, and the sorter would claim all texts.
    const bool isNamed = (!namePrefix.empty() && name.starts_with(namePrefix)) ||
        (!namePostfix.empty() && name.ends_with(namePostfix)) ||
        (!nameContains.empty() && name.find(nameContains) != name.npos) ||
        (!commentContains.empty() && text->comment.find(commentContains) != std::string::npos);
    return isNamed ? sortValue : DefaultSortValue;
}

const std::vector<LocalizationLanguageTypes>& LocalizationTextAssetsExporter::AvailableLanguages() const
{
    // Without an override the settings decide, so a lock there narrows this list to one language
    // as well.
    return overrideAvailableLanguages.empty() ? LocalizationSettings::Instance().AvailableLanguageTypes()
                                              : overrideAvailableLanguages;
}

std::vector<std::string> LocalizationTextAssetsExporter::PlaceholdersToCheck() const
{
    std::vector<std::string> all = {"{0}", "{1}", "{2}", "{3}", "{4}", "{5}", "{6}", "{7}", "{8}", "{9}",
        "<color=", "</color>", "<size=", "</size>", "<b>", "</b>", "<i>", "</i>"};
    all.insert(all.end(), bonusPlaceholdersToCheck.begin(), bonusPlaceholdersToCheck.end());
    return all;
}

void LocalizationTextAssetsExporter::SetTexts(const TextAssets& texts)
{
    // The argument must not be this exporter's own list, which is emptied before the argument is
    // read.
    textAssets.clear();
    for (const auto& text : texts)
        if (std::find(textAssets.begin(), textAssets.end(), text) == textAssets.end())
            textAssets.push_back(text);
    SortTextAssets();
}

void LocalizationTextAssetsExporter::SortTextAssets()
{
    // Nulls have to go before sorting, because the comparison by name reads through both pointers.
    std::erase_if(textAssets, [](const auto& text) { return !text; });
    std::stable_sort(textAssets.begin(), textAssets.end(), [this](const auto& a, const auto& b) {
        const int valueOfA = GetCustomSortValue(a), valueOfB = GetCustomSortValue(b);
        // Lower values come first. With sorters that give -1 and 5, the order is -1, then the
        // texts that no sorter names at 0, then 5.
        return valueOfA == valueOfB ? HasSmallerName(a, b) : valueOfA < valueOfB;
    });
}

int LocalizationTextAssetsExporter::GetCustomSortValue(const LocalizationTextAsset* text) const
{
    for (const CustomSorter& sorter : customSorters)
        if (const int value = sorter.GetSortValue(text); value != CustomSorter::DefaultSortValue)
            return value;
    return CustomSorter::DefaultSortValue;
}

void LocalizationTextAssetsExporterBaseSetter::RemoveDuplicatedTextAssetsFromExporter(
    TextAssets& texts, const LocalizationTextAssetsExporter* exporter)
{
    if (!exporter)
        return;
    const TextAssets& taken = exporter->textAssets;
    std::erase_if(
        texts, [&](const auto& text) { return std::find(taken.begin(), taken.end(), text) != taken.end(); });
}

void LocalizationTextAssetsExporterBaseSetter::RemoveDuplicatedTextAssetsFromPrevExporters(
    TextAssets& texts, const LocalizationTextAssetsExporter* thisExporter) const
{
    const Exporters exporters = GetAllExportersByPriority();
    // Only exporters before this one count. With A, B and C, a call for B takes out the texts of
    // A. If this one isn't listed, nothing is taken out.
    const auto place = std::find(exporters.begin(), exporters.end(), thisExporter);
    if (place != exporters.end())
        std::for_each(exporters.begin(), place,
            [&](const auto& exporter) { RemoveDuplicatedTextAssetsFromExporter(texts, exporter); });
}

void LocalizationTextAssetsExporterBaseSetter::RemoveDuplicatedTextAssetsFromAllSources(
    TextAssets& texts, const LocalizationTextAssetsExporter* thisExporter) const
{
    if (!thisExporter)
        return;
    // Each setter counts with the exporters it fills itself, not with its own highPrioritySetters.
    // One further up matters only if it is listed here too.
    for (const auto& setter : highPrioritySetters)
        if (setter)
            for (const auto& exporter : setter->GetAllExportersByPriority())
                RemoveDuplicatedTextAssetsFromExporter(texts, exporter);
    for (const auto& exporter : highPriorityExporters)
        RemoveDuplicatedTextAssetsFromExporter(texts, exporter);
    RemoveDuplicatedTextAssetsFromPrevExporters(texts, thisExporter);
}

void LocalizationTextAssetsExporterGenericSetter::SetExporters()
{
    if (!exporter)
        return;
    TextAssets texts;
    for (const SourceFolderSetting& setting : sourceFolderSettings)
        AddTextAssetsInPath(texts, setting);
    for (const auto& source : sourceObjects)
        AddTextAssetFromSourceObject(texts, source);
    RemoveDuplicatedTextAssetsFromAllSources(texts, exporter);
    // Replaces the old list, so texts that no source gives any more drop out. An asset found
    // through several sources ends up in it once.
    exporter->SetTexts(texts);
    if (logInfo)
        Log::Info(exporter, "{0} texts to export", exporter->textAssets.size());
}

void LocalizationTextAssetsExporterGenericSetter::AddTextAssetFromSourceObject(
    TextAssets& texts, EngineObject* source)
{
    // The cast of a null source gives null, and the other branch checks for it, so null adds
    // nothing. Neither does an object that is no text asset and shows no texts.
    if (const auto* shows = dynamic_cast<const ILocalizedTextsSource*>(source)) {
        for (const LocalizedText& text : shows->GetAllLocalizedTexts()) {
            for (const auto& asset : text.GetAllTextAssets())
                texts.push_back(asset);
            // A default text is a plain string and not an asset, so it can't get into the list;
            // the warning is its only trace.
            if (!text.defaultText.empty())
                Log::Warning(source,
                    "{0} has {1} using default text: {2}. Please check and confirm "
                    "this is intended.",
                    source, "LocalizedText", text.defaultText);
        }
    } else if (auto* text = source ? source->As<LocalizationTextAsset>() : nullptr) {
        texts.push_back(text);
    }
}

void LocalizationTextAssetsExporterGenericSetter::AddTextAssetsInPath(
    TextAssets& texts, const SourceFolderSetting& setting)
{
    // The slash keeps a folder "Texts" from also matching "TextsOld/a".
    const std::string folder = setting.folderPath + "/";
    for (const std::string& path : Assets::Paths()) {
        // Without a slash, rfind gives npos, and adding 1 wraps it to 0, the start of the path.
        const size_t name = path.rfind('/') + 1;
        // The name starts right behind the folder only for direct children. For "Texts/", of size
        // 6, it starts at 6 in "Texts/a" but at 11 in "Texts/Menu/a".
        if (path.starts_with(folder) && (setting.includeSubFolders || name == folder.size()) &&
            path.find(setting.objectNameContains, name) != path.npos)
            AddTextAssetFromSourceObject(texts, Assets::Find(path, TypeOf<Asset>()));
    }
}

/// Toolbox: Lists the texts that can be seen now, for those who look for one.
class LocalizedTextsDetector : public Component
{
public:
    float refreshInterval = 1;

    /// In the order of their names, and each with the first displayer that shows it.
    std::vector<Ref<LocalizationTextAsset>> detectedTextAssets;
    std::vector<Ref<LocalizedTextDisplayer>> detectedTextDisplayers;

    void Refresh()
    {
        // Set on manual calls too, so the interval starts anew after each of them.
        lastRefreshTime = Time::UnscaledNow();
        detectedTextDisplayers.clear();
        // The asset is checked first because the sort below reads its name. Lists looks at the
        // displayers kept so far, so the first one found for an asset wins.
        for (LocalizedTextDisplayer* displayer : Scenes::FindAll<LocalizedTextDisplayer>())
            if (displayer->text.textAsset && displayer->object->ActiveInHierarchy() && !Lists(*displayer))
                detectedTextDisplayers.push_back(displayer);
        std::sort(
            detectedTextDisplayers.begin(), detectedTextDisplayers.end(), [](const auto& a, const auto& b) {
                return HasSmallerName(a->text.textAsset, b->text.textAsset);
            });
        // Filled after the sort, so that both lists match index by index.
        detectedTextAssets.clear();
        for (const auto& displayer : detectedTextDisplayers)
            detectedTextAssets.push_back(displayer->text.textAsset);
    }

    void OnEnable() override { Refresh(); }
    void OnFrame() override
    {
        // An interval of 0 or less refreshes in every frame.
        if (Time::UnscaledNow() - lastRefreshTime >= refreshInterval)
            Refresh();
    }

private:
    bool Lists(const LocalizedTextDisplayer& other) const
    {
        return std::any_of(detectedTextDisplayers.begin(), detectedTextDisplayers.end(),
            [&](const auto& displayer) { return displayer->text.textAsset == other.text.textAsset; });
    }

    float lastRefreshTime = 0;

    DESCRIBE(LocalizedTextsDetector, Component, (refreshInterval, detectedTextAssets, detectedTextDisplayers),
        (Refresh))
};

}
