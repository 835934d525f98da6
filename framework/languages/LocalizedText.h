#pragma once
#include "framework/languages/Localization.h"

namespace framework {

/// One text in all languages. Its name is the text's key.
class LocalizationTextAsset : public DataAsset
{
public:
    struct TextByLanguage
    {
        LocalizationLanguageTypes language = LocalizationLanguageTypes::English;
        std::string text;

        /// As it is drawn: Arabic letters joined.
        std::string Text() const;

        DESCRIBE(TextByLanguage, void, (language, text))
    };
    std::vector<TextByLanguage> textByLanguages;

    /// English where the language is missing, or else the first there is.
    const TextByLanguage* FindTextByLanguage(LocalizationLanguageTypes language) const;
    std::string GetLocalizedTextByLanguage(LocalizationLanguageTypes language) const;
    /// In the current language.
    std::string ToString() const override
    {
        return GetLocalizedTextByLanguage(Localization::CurrentLanguage());
    }

private:
    DESCRIBE(LocalizationTextAsset, DataAsset, (textByLanguages))
};

/// A text that the player reads, in his language. Other texts may fill places such as {0} in it.
class LocalizedText
{
public:
    static constexpr FormerName formerNames[] = {{"key", "defaultText"}};

    Ref<LocalizationTextAsset> textAsset;
    std::string defaultText;
    std::vector<Ref<LocalizationTextAsset>> formatParamTextAssets;

    LocalizedText() = default;
    explicit LocalizedText(std::string defaultText) : defaultText(std::move(defaultText)) {}
    explicit LocalizedText(LocalizationTextAsset* textAsset) : textAsset(textAsset) {}

    bool IsValid() const { return textAsset || !defaultText.empty(); }
    std::string ToString() const { return ToString(Localization::CurrentLanguage()); }
    std::string ToString(LocalizationLanguageTypes language) const;
    /// Fills the places of a text; one that can't be filled is given back with a warning.
    std::string FormatWithMyParams(const std::string& format) const;

    DESCRIBE(LocalizedText, void, (textAsset, defaultText, formatParamTextAssets))
};

}
