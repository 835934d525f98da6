#include "framework/languages/LocalizedText.h"
#include "engine/text/Arabic.h"

namespace framework {

std::string LocalizationTextAsset::TextByLanguage::Text() const
{
    return language == LocalizationLanguageTypes::Arabic ? ShapeArabic(text, true) : text;
}

const LocalizationTextAsset::TextByLanguage* LocalizationTextAsset::FindTextByLanguage(
    LocalizationLanguageTypes language) const
{
    for (const LocalizationLanguageTypes wanted : {language, LocalizationLanguageTypes::English})
        for (const TextByLanguage& text : textByLanguages)
            if (text.language == wanted)
                return &text;
    return textByLanguages.empty() ? nullptr : &textByLanguages.front();
}

std::string LocalizationTextAsset::GetLocalizedTextByLanguage(LocalizationLanguageTypes language) const
{
    const TextByLanguage* found = FindTextByLanguage(language);
    return found ? found->Text() : "";
}

std::string LocalizedText::ToString(LocalizationLanguageTypes language) const
{
    const auto* found = textAsset ? textAsset->FindTextByLanguage(language) : nullptr;
    std::string text = found ? found->Text() : defaultText;
    if (formatParamTextAssets.empty())
        return text;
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
    for (const auto& asset : formatParamTextAssets)
        arguments.emplace_back(asset ? asset->ToString() : std::string());
    try {
        return Strings::Format(format, arguments);
    } catch (const FormatError& error) {
        Log::Warning(error.what(), textAsset);
        return format;
    }
}

}
