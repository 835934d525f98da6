/*
 * Works out the language of the game and announces its changes. A read computes it once per frame,
 * from the saved choice or else from the machine, and falls back to the default if the settings
 * don't offer the result. A write saves the choice and takes effect at once. Both end in Change,
 * which raises the event only if the value differs. The state sits in file-level variables that
 * are reset together, and the settings asset is loaded on first use.
 */
#include "framework/languages/Localization.h"
#include "framework/saves/SavedLanguageOption.h"
#include "framework/wiring/CrossPlatformSystemLanguage.h"
#include "framework/wiring/MachineNames.h"

namespace framework {

// The lambda runs for its side effect when this constant is initialized: it fills the hooks of
// SavedLanguageOption. The value itself is not used.
[[maybe_unused]] static const bool isKnownToSaves = [] {
    SavedLanguageOption::read = [] {
        // Without a saved choice the answer is empty, so that the machine's language doesn't pass
        // for one the player chose.
        return Localization::HasSavedLanguageOption() ? std::optional(Localization::CurrentLanguage())
                                                      : std::nullopt;
    };
    SavedLanguageOption::write = [](LocalizationLanguageTypes language) {
        Localization::CurrentLanguage(language);
    };
    SavedLanguageOption::name = [](LocalizationLanguageTypes language) { return ToText(language); };
    return true;
}();

namespace {

using Language = LocalizationLanguageTypes;

Ref<LocalizationSettings> settings;
Language currentLanguage;
int updatedInFrame;
std::optional<Language> systemDesiredLanguage;
std::optional<Language> missingLanguage; ///< The last that was wanted in vain.
std::optional<SavableInt> languageSaver;

const ResetAtStart reset{[] {
    settings = nullptr;
    currentLanguage = Language::English;
    // Stands for no frame, so the first read doesn't match the frame count and computes the
    // language.
    updatedInFrame = -1;
    systemDesiredLanguage.reset();
    missingLanguage.reset();
    languageSaver.reset();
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
    static constexpr const char* path = "localization_settings";
    if (!settings)
        settings = Resources::Load<LocalizationSettings>(path);
    if (!settings) {
        settings = Create<LocalizationSettings>(
            path, [](auto& made) { made.availableLanguageTypes = {Language::English}; });
        Log::Warning({}, "Cannot load {0} at Resources path: {1}. Default asset is created.",
            "LocalizationSettings", path);
    }
    return *settings;
}

const std::vector<Language>& LocalizationSettings::AvailableLanguageTypes()
{
    if (languageLocked) {
        // A reference is returned, so the list of one has to live in a member. Refilling it at
        // each call makes it follow lockLanguageType, while availableLanguageTypes stays intact
        // for the time after the lock.
        lockedLanguageTypes.assign(1, lockLanguageType);
        return lockedLanguageTypes;
    }
    // The result must hold at least one language, because DefaultLanguage takes its front.
    if (availableLanguageTypes.empty()) {
        Log::Warning(this, "Available languages is null or empty! Add English as available language.");
        availableLanguageTypes = {Language::English};
    }
    return availableLanguageTypes;
}

bool LocalizationSettings::Has(Language language)
{
    const auto& all = AvailableLanguageTypes();
    return std::find(all.begin(), all.end(), language) != all.end();
}

Language LocalizationSettings::GetAvailableLanguageByOffsetToCurrent(int indexOffset)
{
    const Language current = Localization::CurrentLanguage();
    const auto& all = availableLanguageTypes;
    if (all.empty())
        return current;
    const int count = static_cast<int>(all.size());
    const auto found = std::find(all.begin(), all.end(), current);
    // A current language that is not in the list counts as the first, so an offset of 1 then gives
    // the second.
    const int index = found == all.end() ? 0 : static_cast<int>(found - all.begin());
    // The remainder keeps the sign in C++, hence the added count. With 3 languages, index 0 and
    // offset -1, the remainder is -1, plus 3 is 2: the last one.
    return all[((index + indexOffset) % count + count) % count];
}

void LocalizationSettings::Step(int offset)
{
    Localization::CurrentLanguage(GetAvailableLanguageByOffsetToCurrent(offset));
}

void LocalizationSettings::SetLanguageLocked(bool value)
{
    // Acts only when the lock goes from off to on. The flag is set by then, so DefaultLanguage is
    // already the locked language. Unlocking keeps the current one.
    if (std::exchange(languageLocked, value) != value && value)
        Localization::CurrentLanguage(DefaultLanguage());
}

void LocalizationSettings::SetLockLanguage(Language language)
{
    // Read before the lock changes. Afterwards, a read could already fall back to the new lock,
    // and the call below, which also saves the choice, would be skipped.
    const Language current = Localization::CurrentLanguage();
    lockLanguageType = language;
    if (!Has(current))
        Localization::CurrentLanguage(DefaultLanguage());
}

Language Localization::CurrentLanguage()
{
    const int frame = Time::FrameCount();
    // The frame is marked before the work, so a handler of LanguageChanged that reads the language
    // gets the stored value at once instead of computing it again.
    if (std::exchange(updatedInFrame, frame) == frame)
        return currentLanguage;
    LocalizationSettings& settings = LocalizationSettings::Instance();
    if (settings.logInfo)
        Log::Info({}, "Get and update {0} at frame {1}.", "CurrentLanguage", frame);
    // Saved values lie one above the enum: 0 gives -1, English, and 1 gives 0, Chinese.
    Language wanted =
        HasSavedLanguageOption() ? Language(LanguageSaver().Value() - 1) : SystemDesiredLanguage();
    if (!settings.Has(wanted)) {
        // A saved choice is wanted anew in every frame.
        if (std::exchange(missingLanguage, wanted) != wanted)
            Log::Warning(&settings,
                "Language now ({0}) is not included in available langs: {1}. Fall "
                "back to default lang {2}.",
                wanted, settings.AvailableLanguageNames(), settings.DefaultLanguage());
        // The fallback is not saved, so the player's choice returns once it is available again.
        wanted = settings.DefaultLanguage();
    }
    if (wanted != currentLanguage)
        Log::Info({}, "{0} updated to {1} in [get] at frame {2}", "CurrentLanguage", wanted, frame);
    Change(wanted);
    return currentLanguage;
}

void Localization::CurrentLanguage(Language value)
{
    LocalizationSettings& settings = LocalizationSettings::Instance();
    if (!settings.Has(value)) {
        Log::Warning(&settings, "Cannot set language to {0}. It's not included in available languages: {1}.",
            value, settings.AvailableLanguageNames());
        return;
    }
    // Brings currentLanguage up to date, so that Change reports the right old language. It also
    // marks this frame, so later reads in it return the new value without computing.
    CurrentLanguage();
    LanguageSaver().Value(static_cast<int>(value) + 1);
    Change(value);
}

Language Localization::SystemDesiredLanguage()
{
    // The answer is kept until the reset, even if it was a fallback. CurrentLanguage checks it
    // against the available languages again.
    if (systemDesiredLanguage)
        return *systemDesiredLanguage;
    const SystemLanguage system = CrossPlatformSystemLanguage::Current();
    // The machine's language serves as index and must lie between 0 and 18. Entries may repeat: 2
    // and 3 both give Chinese.
    const Language language = languageOfSystem[static_cast<int>(system)];
    LocalizationSettings& settings = LocalizationSettings::Instance();
    const bool isAvailable = settings.Has(language);
    systemDesiredLanguage = isAvailable ? language : settings.DefaultLanguage();
    Log::Info(isAvailable
            ? Strings::Format(
                  "{0} is set to {1} by SystemLanguage {2}.", "SystemDesiredLanguage", language, system)
            : Strings::Format("{0} ({1} by SystemLanguage {2}) is not included in available languages. Fall "
                              "back to default language ({3}) in {4}.",
                  "SystemDesiredLanguage", language, system, settings.DefaultLanguage(),
                  "LocalizationSettings"));
    return *systemDesiredLanguage;
}

SavableInt& Localization::LanguageSaver()
{
    // Made on first use because saveMethod comes from the settings. It is read only here, so
    // changing it later has no effect on an existing saver.
    if (!languageSaver)
        languageSaver.emplace("loc_lang", -1, LocalizationSettings::Instance().saveMethod);
    return *languageSaver;
}

void Localization::Change(Language value)
{
    const Language old = std::exchange(currentLanguage, value);
    if (value == old)
        return;
    Log::Info({}, "Localization language changed to {0} from {1}.", value, old);
    LanguageChanged.Raise(value, old);
}

void LanguageChangeAwareBehavior::OnEnable()
{
    // This read may raise LanguageChanged itself. Subscribing afterwards keeps the object from
    // responding twice to that change.
    ResponseToLanguage(Localization::CurrentLanguage());
    Localization::LanguageChanged.Add(this, &LanguageChangeAwareBehavior::HandleLanguageChanged);
}

void LanguageChangeAwareBehavior::OnDisable()
{
    Localization::LanguageChanged.Remove(this, &LanguageChangeAwareBehavior::HandleLanguageChanged);
}

}
