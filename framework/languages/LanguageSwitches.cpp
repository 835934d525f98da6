/*
 * Ties scenes to the current language in two ways. One component hands the language to a list
 * condition and tells it of each change while enabled; the other sets the language, either on
 * creation or through SwitchLanguage. Both go through Localization, so neither keeps a current
 * language of its own.
 */
#include "framework/languages/Localization.h"
#include "framework/wiring/switches/SwitchConditionBases.h"

namespace framework {

/// Toolbox: Met in some languages.
class SwitchConditionLocalizationLanguage : public SwitchConditionValueInList<LocalizationLanguageTypes>
{
public:
    void OnEnable() override
    {
        Localization::LanguageChanged.Add(this, &SwitchConditionLocalizationLanguage::OnLanguageChanged);
    }
    void OnDisable() override
    {
        Localization::LanguageChanged.Remove(this, &SwitchConditionLocalizationLanguage::OnLanguageChanged);
    }

private:
    LocalizationLanguageTypes CurrentValue() const override { return Localization::CurrentLanguage(); }
    std::string ValueTypeName() const override { return "当前语言"; }
    // The arguments can be ignored, since Localization stores the new language before it raises
    // the event and CurrentValue reads it from there.
    void OnLanguageChanged(LocalizationLanguageTypes, LocalizationLanguageTypes) { OnConditionChanged(); }

    DESCRIBE(SwitchConditionLocalizationLanguage, SwitchConditionValueInList, ())
};

/// Chooses a language, or the next one.
class SwitchLocalizationLanguage : public Component
{
public:
    bool switchOnAwake = true;
    bool loopToNextLanguage = false;
    LocalizationLanguageTypes targetLanguage = LocalizationLanguageTypes::English;

    void SwitchLanguage()
    {
        // The step counts from the current language, not from the old target, and its result
        // overwrites targetLanguage.
        if (loopToNextLanguage)
            targetLanguage = LocalizationSettings::Instance().GetAvailableLanguageByOffsetToCurrent(1);
        Localization::CurrentLanguage(targetLanguage);
    }

    void OnCreate() override
    {
        if (switchOnAwake)
            SwitchLanguage();
    }

    DESCRIBE(SwitchLocalizationLanguage, Component, (switchOnAwake, loopToNextLanguage, targetLanguage),
        (SwitchLanguage))
};

}
