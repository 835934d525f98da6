#pragma once
#include "framework/languages/Localization.h"

namespace framework {

/// One text in all languages, with its key.
class LocalizationText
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
    using List = std::vector<TextByLanguage>;

    std::string key;
    List textsByLanguages;

    /// None where the language is missing.
    const TextByLanguage* FindTextByLanguage(LocalizationLanguageTypes language) const
    {
        return Find(textsByLanguages, language);
    }
    std::string GetLocalizedTextByLanguage(LocalizationLanguageTypes language) const
    {
        return Read(FindTextByLanguage(language));
    }
    void SetLocalizedTextByLanguage(LocalizationLanguageTypes language, std::string text)
    {
        Write(textsByLanguages, FindTextByLanguage(language), {language, std::move(text)});
    }
    std::string GetAllTexts() const { return Join(textsByLanguages); }
    /// In the current language.
    std::string ToString() const { return GetLocalizedTextByLanguage(Localization::CurrentLanguage()); }

    static const TextByLanguage* Find(const List& texts, LocalizationLanguageTypes language);
    static std::string Read(const TextByLanguage* found) { return found ? found->Text() : std::string(); }
    /// Overwrites what was found, or else adds the text.
    static void Write(List& texts, const TextByLanguage* found, TextByLanguage text);
    static std::string Join(const List& texts);

    DESCRIBE(LocalizationText, void, (key, textsByLanguages))
};

/// One text in all languages. Its name is the text's key.
class LocalizationTextAsset : public DataAsset
{
public:
    using TextByLanguage = LocalizationText::TextByLanguage;

    LocalizationText::List textByLanguages;
    std::string comment;
    // For those who translate it.
    std::string translateRef; ///< A text that makes the meaning clear.
    std::string translatorComment;
    std::string translatorExample; ///< The text in a sentence, for one with places such as {0}.

    /// English where the language is missing, or else the first there is.
    const TextByLanguage* FindTextByLanguage(LocalizationLanguageTypes language) const;
    std::string GetLocalizedTextByLanguage(LocalizationLanguageTypes language) const
    {
        return LocalizationText::Read(FindTextByLanguage(language));
    }
    /// Overwrites what `FindTextByLanguage` gives, so English where the language is missing.
    void SetLocalizedTextByLanguage(LocalizationLanguageTypes language, std::string text)
    {
        LocalizationText::Write(textByLanguages, FindTextByLanguage(language), {language, std::move(text)});
    }
    std::string GetAllTexts() const { return LocalizationText::Join(textByLanguages); }
    /// In the current language.
    std::string ToString() const override
    {
        return GetLocalizedTextByLanguage(Localization::CurrentLanguage());
    }

private:
    DESCRIBE(LocalizationTextAsset, DataAsset,
        (textByLanguages, comment, translateRef, translatorComment, translatorExample))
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
    bool operator==(const LocalizedText&) const = default;

    bool IsValid() const { return textAsset || !defaultText.empty(); }
    static bool IsNotNullAndValid(const LocalizedText* text) { return text && text->IsValid(); }
    std::string ToString() const { return ToString(Localization::CurrentLanguage()); }
    std::string ToString(LocalizationLanguageTypes language) const;
    const LocalizationText::TextByLanguage* FindTextByLanguage(LocalizationLanguageTypes language) const
    {
        return textAsset ? textAsset->FindTextByLanguage(language) : nullptr;
    }
    /// Fills the places of a text; one that can't be filled is given back with a warning.
    std::string FormatWithMyParams(const std::string& format) const;
    /// Its own, then those that fill its places, with the gaps among them.
    std::vector<Ref<LocalizationTextAsset>> GetAllTextAssets() const;
    /// For editors; in the game texts keep their names.
    void ChangeTextAssetName(std::string newName) const;

    DESCRIBE(LocalizedText, void, (textAsset, defaultText, formatParamTextAssets), (IsValid))
};

/// Something that shows texts and can name them all, so that they get translated.
class ILocalizedTextsSource
{
public:
    virtual std::vector<LocalizedText> GetAllLocalizedTexts() const = 0;

protected:
    ~ILocalizedTextsSource() = default;
};

/// Texts that code asks for by key: all below the resources folder "Global Localization".
class GlobalLocalizedText
{
public:
    static constexpr const char* EmptyText = "NULL";

    static std::string GetByKey(std::string_view key)
    {
        return GetByKeyInLanguage(key, Localization::CurrentLanguage());
    }
    static std::string GetByKeyInLanguage(std::string_view key, LocalizationLanguageTypes language);
};

}
