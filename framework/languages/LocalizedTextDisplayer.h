#pragma once
#include "framework/languages/LocalizedText.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/wiring/GetOrAdd.h"

namespace framework {

/// Shows a text in the player's language.
class LocalizedTextDisplayer : public LanguageChangeAwareBehavior
{
public:
    LocalizedText text;

    const LocalizedText& Text() const { return text; }
    void Text(const LocalizedText& value)
    {
        if (&value == &text)
            return; // An equal one may come from an asset whose text has changed meanwhile.
        text = value;
        DisplayLocalizedText();
    }
    class LocalizationTextAsset* LocalizationTextAsset() const { return text.textAsset; }
    void LocalizationTextAsset(class LocalizationTextAsset* value)
    {
        text.textAsset = value;
        DisplayLocalizedText();
    }
    /// The one on its object, which gets one if need be.
    class TextDisplayer& TextDisplayer() { return GetOrAdd<GenericTextDisplayer>(textDisplayer, *this); }

    void DisplayLocalizedText() { DisplayLocalizedTextByLanguage(Localization::CurrentLanguage()); }
    void DisplayLocalizedTextByLanguage(LocalizationLanguageTypes language)
    {
        TextDisplayer().Text(text.ToString(language));
    }
    /// Kept for old scenes; a text asset is the better way.
    void DisplayLocalizedTextOfKey(const std::string& key)
    {
        text.defaultText = key;
        DisplayLocalizedText();
    }
    void ResponseToLanguage(LocalizationLanguageTypes) override { DisplayLocalizedText(); }

private:
    Ref<class TextDisplayer> textDisplayer;

    DESCRIBE(LocalizedTextDisplayer, LanguageChangeAwareBehavior, (text),
        ((void(const LocalizedText&))Text, (void(class LocalizationTextAsset*))LocalizationTextAsset,
            DisplayLocalizedText, DisplayLocalizedTextByLanguage, DisplayLocalizedTextOfKey))
};

}
