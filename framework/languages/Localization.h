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
    bool languageLocked = false; ///< Leaves only the next one.
    LocalizationLanguageTypes lockLanguageType = LocalizationLanguageTypes::English;
    /// As the player steps through them; the first one is for players whose own is missing.
    std::vector<LocalizationLanguageTypes> availableLanguageTypes;
    SaveLocation saveMethod = SaveLocation::SaveData;
    bool logInfo = false;

    static LocalizationSettings& Instance();

    const std::vector<LocalizationLanguageTypes>& AvailableLanguageTypes();
    std::string AvailableLanguageNames() { return ToText(AvailableLanguageTypes()); }
    LocalizationLanguageTypes DefaultLanguage() { return AvailableLanguageTypes().front(); }
    bool Has(LocalizationLanguageTypes language);

    /// So many steps from the current one, round and round; also while a language is locked.
    LocalizationLanguageTypes GetAvailableLanguageByOffsetToCurrent(int indexOffset);
    void ChangeCurrentLanguageToNextAvailable() { Step(1); }
    void ChangeCurrentLanguageToPrevAvailable() { Step(-1); }

    void SetLanguageLocked(bool value);
    /// Which one it would be; `SetLanguageLocked` does it.
    void SetLockLanguage(LocalizationLanguageTypes language);
    void SetLockLanguageById(int id) { SetLockLanguage(LocalizationLanguageTypes(id)); }
    void SetLockLanguageToChinese() { SetLockLanguage(LocalizationLanguageTypes::Chinese); }

private:
    void Step(int offset);

    std::vector<LocalizationLanguageTypes> lockedLanguageTypes;

    DESCRIBE(LocalizationSettings, DataAsset,
        (languageLocked, lockLanguageType, availableLanguageTypes, saveMethod, logInfo),
        (ChangeCurrentLanguageToNextAvailable, ChangeCurrentLanguageToPrevAvailable, SetLanguageLocked,
            SetLockLanguage, SetLockLanguageById, SetLockLanguageToChinese))
};

/// The language that the game speaks: the one the player chose, or else that of the machine.
class Localization
{
public:
    /// With the new and the old one. Reading the language may raise it, as a save may bring another choice.
    static inline Event<LocalizationLanguageTypes, LocalizationLanguageTypes> LanguageChanged;

    static LocalizationLanguageTypes CurrentLanguage();
    /// Chooses one, for good. One that the game isn't translated to is refused with a warning.
    static void CurrentLanguage(LocalizationLanguageTypes value);

    /// Whether the player has chosen it.
    static bool HasSavedLanguageOption() { return LanguageSaver().HasBeenSaved(); }
    static void DeleteLanguageOption() { LanguageSaver().Delete(); }
    /// The choice, counted from 0 for English.
    static SavableInt& LanguageSaver();
    static LocalizationLanguageTypes SystemDesiredLanguage();

private:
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
