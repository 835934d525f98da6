/*
 * Finds the wording of a text for a language, shapes it for drawing and fills its places with
 * other texts. Keyed texts and assets share the static Find, Write and Join, but an asset falls
 * back to another language, so its reads and its writes may land on another entry than the one
 * asked for. A LocalizedText takes its asset's wording or its default text and puts it through
 * FormatWithMyParams if it has parameters. Global texts are loaded once and then searched by name,
 * while the overrider swaps wordings inside an asset and later puts them back.
 */
#include "framework/languages/LocalizedText.h"
#include "engine/system/App.h"
#include "engine/text/Arabic.h"

namespace framework {

using Language = LocalizationLanguageTypes;
using TextByLanguage = LocalizationText::TextByLanguage;

std::string TextByLanguage::Text() const
{
    if (language != Language::Arabic)
        return text;
    std::string shaped = ShapeArabic(text, true);
    // A quote that follows the first letter belongs before it.
    std::string_view rest = shaped;
    // TakeCodePoint shortens `rest` by the first letter, so `first` is that letter's length in
    // bytes. With a letter of 3 bytes, the quote at byte 3 moves to byte 0 and the letter to bytes
    // 1 to 3.
    if (!rest.empty() && (Strings::TakeCodePoint(rest), rest.starts_with('"'))) {
        const size_t first = shaped.size() - rest.size();
        std::rotate(shaped.begin(), shaped.begin() + first, shaped.begin() + first + 1);
    }
    return shaped;
}

// The first entry wins where a language is listed twice. The pointer goes into the caller's list
// and holds only until that list grows.
const TextByLanguage* LocalizationText::Find(const List& texts, Language language)
{
    const auto found = std::find_if(
        texts.begin(), texts.end(), [&](const TextByLanguage& text) { return text.language == language; });
    return found == texts.end() ? nullptr : &*found;
}

void LocalizationText::Write(List& texts, const TextByLanguage* found, TextByLanguage text)
{
    // `found` must point into `texts`, for its distance from the start becomes the index. Only the
    // wording is replaced; the entry keeps its own language, which may differ from that of `text`
    // when an asset fell back.
    if (found)
        texts[found - texts.data()].text = std::move(text.text);
    else
        texts.push_back(std::move(text));
}

std::string LocalizationText::Join(const List& texts)
{
    std::string all;
    for (const TextByLanguage& text : texts)
        all += text.Text();
    return all;
}

const TextByLanguage* LocalizationTextAsset::FindTextByLanguage(Language language) const
{
    for (const Language wanted : {language, Language::English})
        if (const TextByLanguage* found = LocalizationText::Find(textByLanguages, wanted))
            return found;
    return textByLanguages.empty() ? nullptr : &textByLanguages.front();
}

std::string LocalizedText::ToString(Language language) const
{
    const TextByLanguage* found = FindTextByLanguage(language);
    std::string text = found ? found->Text() : defaultText;
    if (formatParamTextAssets.empty())
        return text;
    // With "Take {0}", a first text "{1}'s sword" and a second "Ann", the first pass gives "Take
    // {1}'s sword" and the next "Take Ann's sword". There is no third pass, so texts that name
    // each other can't loop.
    text = FormatWithMyParams(text);
    // What was filled in may bring places of its own.
    for (size_t i = 0; i < formatParamTextAssets.size(); ++i)
        if (text.find("{" + std::to_string(i) + "}") != std::string::npos)
            return FormatWithMyParams(text);
    return text;
}

std::string LocalizedText::FormatWithMyParams(const std::string& format) const
{
    std::vector<FormatArgument> arguments;
    // A gap gives an empty argument instead of being skipped, so that the texts after it keep
    // their numbers.
    for (const auto& asset : formatParamTextAssets)
        arguments.emplace_back(asset ? asset->ToString() : std::string());
    try {
        return Strings::Format(format, arguments);
    } catch (const FormatError& error) {
        Log::Warning(textAsset, error.what());
        return format;
    }
}

std::vector<Ref<LocalizationTextAsset>> LocalizedText::GetAllTextAssets() const
{
    std::vector<Ref<LocalizationTextAsset>> all;
    if (textAsset)
        all.push_back(textAsset);
    all.insert(all.end(), formatParamTextAssets.begin(), formatParamTextAssets.end());
    return all;
}

void LocalizedText::ChangeTextAssetName(std::string newName) const
{
    if (App::IsEditor() && textAsset)
        textAsset->Name(std::move(newName));
}

std::string GlobalLocalizedText::GetByKeyInLanguage(std::string_view key, Language language)
{
    // An empty optional means not loaded yet, an empty list means nothing was found. So a folder
    // without texts is searched and warned of once, not at each call.
    static std::optional<std::vector<Ref<LocalizationTextAsset>>> texts;
    static const ResetAtStart forget{[] { texts.reset(); }};
    if (!texts) {
        texts = Resources::LoadAll<LocalizationTextAsset>("Global Localization");
        if (texts->empty())
            Log::Warning(
                "Cannot load any LocalizationTextAsset from Resource path: Global Localization. Put "
                "at least 1 LocalizationTextsAsset there to enable the GlobalLocalizedText function.");
    }
    for (const auto& text : *texts)
        if (text && text->Name() == key)
            return text->GetLocalizedTextByLanguage(language);
    // A missing key gives the word "NULL" and not an empty string, so callers can't test for it
    // with empty().
    return EmptyText;
}

/// Says something else in a text's place while it is enabled, to all who show that text.
class LocalizationTextAssetRuntimeOverrider : public Component
{
public:
    Ref<LocalizationTextAsset> textAsset;
    LocalizationText::List overrideTextByLanguages;

    void OverrideTextAsset()
    {
        // Saves only once; a second call would otherwise take the override for the original.
        if (!originalTexts)
            SaveOriginalTextByLanguages();
        Write(overrideTextByLanguages);
    }
    void RevertTextAsset()
    {
        if (originalTexts)
            Write(*originalTexts);
    }
    void SaveOriginalTextByLanguages()
    {
        originalTexts.emplace();
        if (!textAsset)
            return;
        // Keeps the raw text, because Text() would store Arabic already shaped. Where a language
        // is missing, the fallback's wording is saved under the missing language, and writing it
        // back falls back to the same entry.
        for (const TextByLanguage& text : overrideTextByLanguages)
            if (const TextByLanguage* original = textAsset->FindTextByLanguage(text.language))
                originalTexts->push_back({text.language, original->text});
    }

    void OnEnable() override { OverrideTextAsset(); }
    void OnDisable() override { RevertTextAsset(); }

private:
    void Write(const LocalizationText::List& texts)
    {
        if (textAsset)
            for (const TextByLanguage& text : texts)
                textAsset->SetLocalizedTextByLanguage(text.language, text.text);
    }

    std::optional<LocalizationText::List> originalTexts;

    DESCRIBE(LocalizationTextAssetRuntimeOverrider, Component, (textAsset, overrideTextByLanguages),
        (OverrideTextAsset, RevertTextAsset, SaveOriginalTextByLanguages))
};

}
