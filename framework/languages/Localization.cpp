#include "framework/languages/Localization.h"
#include "engine/system/Device.h"

namespace framework {

namespace {

using Language = LocalizationLanguageTypes;

Ref<LocalizationSettings> settings;
Language currentLanguage;
int updatedInFrame;

const ResetAtStart reset{[] {
    settings = nullptr;
    currentLanguage = Language::English;
    updatedInFrame = -1;
}};

/// In the order of the machine's languages.
constexpr Language languageOfSystem[] = {Language::English, Language::Arabic, Language::Chinese,
    Language::Chinese, Language::ChsTraditional, Language::Danish, Language::Dutch, Language::Finnish,
    Language::French, Language::German, Language::Italian, Language::Japanese, Language::Korean,
    Language::Norwegian, Language::Polish, Language::Portuguese, Language::Russian, Language::Spanish,
    Language::Turkish};

}

LocalizationSettings& LocalizationSettings::Instance()
{
    if (!settings)
        settings = Resources::Load<LocalizationSettings>("localization_settings");
    if (!settings)
        settings = Create<LocalizationSettings>("localization_settings");
    return *settings;
}

const std::vector<Language>& LocalizationSettings::AvailableLanguageTypes()
{
    if (availableLanguageTypes.empty())
        availableLanguageTypes = {Language::English};
    return availableLanguageTypes;
}

bool LocalizationSettings::Has(Language language)
{
    const auto& all = AvailableLanguageTypes();
    return std::find(all.begin(), all.end(), language) != all.end();
}

Language Localization::CurrentLanguage()
{
    if (std::exchange(updatedInFrame, Time::FrameCount()) == Time::FrameCount())
        return currentLanguage;
    const SavableInt choice = Choice();
    Language wanted = choice.HasBeenSaved() ? Language(choice.Value() - 1) : SystemDesiredLanguage();
    LocalizationSettings& settings = LocalizationSettings::Instance();
    if (!settings.Has(wanted)) {
        Log::Warning(
            Strings::Format(
                "Language now ({0}) is not included in available langs: {1}. Fall back to default lang {2}.",
                wanted, settings.AvailableLanguageNames(), settings.DefaultLanguage()),
            &settings);
        wanted = settings.DefaultLanguage();
    }
    Change(wanted);
    return currentLanguage;
}

void Localization::CurrentLanguage(Language value)
{
    LocalizationSettings& settings = LocalizationSettings::Instance();
    if (!settings.Has(value)) {
        Log::Warning(
            Strings::Format("Cannot set language to {0}. It's not included in available languages: {1}.",
                value, settings.AvailableLanguageNames()),
            &settings);
        return;
    }
    CurrentLanguage();
    Choice().Value(static_cast<int>(value) + 1);
    Change(value);
}

Language Localization::SystemDesiredLanguage()
{
    const Language language = languageOfSystem[static_cast<int>(Device::Language())];
    LocalizationSettings& settings = LocalizationSettings::Instance();
    return settings.Has(language) ? language : settings.DefaultLanguage();
}

SavableInt Localization::Choice()
{
    return SavableInt("loc_lang", -1, LocalizationSettings::Instance().saveMethod);
}

void Localization::Change(Language value)
{
    const Language old = std::exchange(currentLanguage, value);
    if (value != old)
        LanguageChanged.Raise(value, old);
}

void LanguageChangeAwareBehavior::OnEnable()
{
    ResponseToLanguage(Localization::CurrentLanguage());
    Localization::LanguageChanged.Add(this, &LanguageChangeAwareBehavior::HandleLanguageChanged);
}

void LanguageChangeAwareBehavior::OnDisable()
{
    Localization::LanguageChanged.Remove(this, &LanguageChangeAwareBehavior::HandleLanguageChanged);
}

}
