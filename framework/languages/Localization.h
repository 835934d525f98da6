#pragma once
#include "framework/saves/Savable.h"

namespace framework {

enum class LocalizationLanguageTypes
{
    English = -1,
    Chinese,
    French,
    German,
    Italian,
    Spanish,
    Japanese,
    Russian,
    ChsTraditional,
    Portuguese,
    Turkish,
    Polish,
    Norwegian,
    Finnish,
    Dutch,
    Danish,
    Korean,
    Arabic,
    Hungarian
};
DESCRIBE_ENUM(LocalizationLanguageTypes, English, Chinese, French, German, Italian, Spanish, Japanese,
    Russian, ChsTraditional, Portuguese, Turkish, Polish, Norwegian, Finnish, Dutch, Danish, Korean, Arabic,
    Hungarian)

/// Which languages the game is translated to.
class LocalizationSettings : public DataAsset
{
public:
    /// As the player steps through them; the first one is for players whose own is missing.
    std::vector<LocalizationLanguageTypes> availableLanguageTypes;
    SaveLocation saveMethod = SaveLocation::SaveData;

    static LocalizationSettings& Instance();

    const std::vector<LocalizationLanguageTypes>& AvailableLanguageTypes();
    std::string AvailableLanguageNames() { return ToText(AvailableLanguageTypes()); }
    LocalizationLanguageTypes DefaultLanguage() { return AvailableLanguageTypes().front(); }
    bool Has(LocalizationLanguageTypes language);

private:
    DESCRIBE(LocalizationSettings, DataAsset, (availableLanguageTypes, saveMethod))
};

/// The language that the game speaks: the one the player chose, or else that of the machine.
class Localization
{
public:
    /// With the new and the old one.
    static inline Event<LocalizationLanguageTypes, LocalizationLanguageTypes> LanguageChanged;

    static LocalizationLanguageTypes CurrentLanguage();
    static void CurrentLanguage(LocalizationLanguageTypes value);
    /// Whether the player has chosen it.
    static bool HasSavedLanguageOption() { return Choice().HasBeenSaved(); }

private:
    static LocalizationLanguageTypes SystemDesiredLanguage();
    static SavableInt Choice();
    static void Change(LocalizationLanguageTypes value);
};

/// Base of what adapts to the language: when it appears, and at every change.
class LanguageChangeAwareBehavior : public Component
{
public:
    void OnEnable() override;
    void OnDisable() override;
    virtual void ResponseToLanguage(LocalizationLanguageTypes language) = 0;

private:
    void HandleLanguageChanged(LocalizationLanguageTypes language, LocalizationLanguageTypes)
    {
        ResponseToLanguage(language);
    }

    DESCRIBE(LanguageChangeAwareBehavior, Component, ())
};

}
