// What scenes hear from the program around the game, and what they may ask of it.
#include "engine/system/App.h"
#include "framework/languages/LocalizedText.h"
#include "framework/saves/SavableAssets.h"
#include "framework/values/StoredNumbers.h"

namespace framework {

/// Tells scenes that the window got or lost the focus, was paused or goes on, and that the game ends.
class ApplicationEventTrigger : public Component
{
public:
    BoundEvent<> onApplicationGainFocus, onApplicationLoseFocus;
    BoundEvent<> onApplicationEnterPause, onApplicationExitPause;
    BoundEvent<> onApplicationQuit;

    void OnAppFocus(bool hasFocus) override
    {
        (hasFocus ? onApplicationGainFocus : onApplicationLoseFocus).Raise();
    }
    void OnAppPause(bool isPaused) override
    {
        (isPaused ? onApplicationEnterPause : onApplicationExitPause).Raise();
    }
    void OnAppQuit() override { onApplicationQuit.Raise(); }

    DESCRIBE(ApplicationEventTrigger, Component,
        (onApplicationGainFocus, onApplicationLoseFocus, onApplicationEnterPause, onApplicationExitPause,
            onApplicationQuit))
};

/// Lets scenes end the game and open pages outside of it.
class ApplicationFunctions : public Component
{
public:
    void Quit() { App::Quit(); }
    void OpenUrl(const std::string& url) { App::OpenUrl(url); }
    void OpenUrl(TextFile* url)
    {
        // An empty slot opens nothing, so a scene may bind this before a file is chosen.
        if (url)
            App::OpenUrl(url->text);
    }
    void OpenUrl(LocalizationTextAsset* localizedUrl)
    {
        if (localizedUrl)
            App::OpenUrl(localizedUrl->ToString());
    }
    void OpenStoreReviewUrl(const std::string&) {}
    void OpenDetailPageOnMarket(const std::string& packageName)
    {
        // The name is appended unchanged as the id of a market link, a scheme that Android passes
        // to a store app. It must therefore be the bare package name.
        App::OpenUrl("market://details?id=" + packageName);
    }
    void RateMyApp() { Log::Warning(this, "Doesn't support RateMyApp"); }

    // OpenUrl has three overloads, so each needs the cast that says which one is listed; the bare
    // name would be ambiguous.
    DESCRIBE(ApplicationFunctions, Component, (),
        (Quit, (void(const std::string&))OpenUrl, (void(TextFile*))OpenUrl,
            (void(LocalizationTextAsset*))OpenUrl, OpenStoreReviewUrl, OpenDetailPageOnMarket, RateMyApp))
};

/// Tells whether the language or one of the player's options is another than when it was enabled.
class OptionsChangedDetector : public Component
{
public:
    bool detectLocalizationLanguageChange = true;
    std::vector<Ref<SavableIntAsset>> optionSavableAssets;
    // When off, hasChanged is brought up to date only by calls to Detect.
    bool detectEachFrame = true;
    Ref<BoolBehaviour> hasChanged; ///< Where it tells.

    bool HasChanged() const { return BoolBehaviour::Get(hasChanged, false); }
    void HasChanged(bool value) { BoolBehaviour::Set(hasChanged, value); }
    // Writes the answer both ways, so an undone change clears it again: an option that was 2 on
    // enabling gives true at 3 and false once it is back at 2.
    void Detect() { HasChanged(AreChanged()); }

    // Takes the present language and option values as the new point of comparison; whatever was
    // changed before counts as unchanged from here on.
    void OnEnable() override
    {
        HasChanged(false);
        languageOnEnable = Localization::CurrentLanguage();
        // Without this, enabling a second time would append behind the old values, and AreChanged
        // would go on comparing with those.
        optionValuesOnEnable.clear();
        // Pushes one value for each entry, empty ones included, because AreChanged pairs the two
        // lists by index.
        for (const Ref<SavableIntAsset>& option : optionSavableAssets)
            optionValuesOnEnable.push_back(SavableIntAsset::Get(option));
    }
    void OnFrame() override
    {
        if (detectEachFrame)
            Detect();
    }

private:
    bool AreChanged() const
    {
        if (detectLocalizationLanguageChange && Localization::CurrentLanguage() != languageOnEnable)
            return true;
        // The lists can differ in length, as Detect may be called before the first OnEnable or
        // after the option list has grown. With three options and no stored values, known is 0 and
        // no option is compared.
        const size_t known = std::min(optionSavableAssets.size(), optionValuesOnEnable.size());
        for (size_t i = 0; i < known; ++i)
            if (optionSavableAssets[i] && optionSavableAssets[i]->Value() != optionValuesOnEnable[i])
                return true;
        return false;
    }

    LocalizationLanguageTypes languageOnEnable = LocalizationLanguageTypes::English;
    std::vector<int> optionValuesOnEnable;

    DESCRIBE(OptionsChangedDetector, Component,
        (detectLocalizationLanguageChange, optionSavableAssets, detectEachFrame, hasChanged),
        (Detect, (void(bool))HasChanged))
};

/// Lets scenes write to the log.
class DebugFunctions : public Component
{
public:
    template<class T>
    void Log(T value)
    {
        // ToText is resolved within this class: an AnyRef takes the plain overload, which writes
        // "Null" for an empty one, and the other listed types take the template.
        engine::Log::Info(object, ToText(value));
    }
    template<class T>
    void LogWarning(T value)
    {
        engine::Log::Warning(object, ToText(value));
    }
    template<class T>
    void LogError(T value)
    {
        engine::Log::Error(object, ToText(value));
    }
    // The switch belongs to the engine's log as a whole and not to this component, so it also
    // affects what others write.
    void SetLogEnabled(bool logEnabled) { engine::Log::Enabled(logEnabled); }
    void Pause() {} ///< Only where there is an editor to look at the paused game.

private:
    static std::string ToText(const AnyRef& thing) { return thing ? thing.ToString() : "Null"; }
    template<class T>
    static std::string ToText(const T& value)
    {
        // The qualification is needed: a bare ToText would find this same template and call itself
        // without end.
        return engine::ToText(value);
    }

    // The casts choose the overloads and also instantiate the templates, so scenes can bind just
    // these four types. Another type needs an entry of its own here.
    DESCRIBE(DebugFunctions, Component, (),
        ((void(std::string))Log, (void(AnyRef))Log, (void(float))Log, (void(int))Log,
            (void(std::string))LogWarning, (void(AnyRef))LogWarning, (void(float))LogWarning,
            (void(int))LogWarning, (void(std::string))LogError, (void(AnyRef))LogError, (void(float))LogError,
            (void(int))LogError, Pause, SetLogEnabled))
};

}
