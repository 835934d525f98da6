/*
 * Runs the localization code in headless games, from the choice of a language down to the texts,
 * fonts, positions, pictures and sounds that follow it. The list of available languages lives in
 * one shared settings object, so many tests replace it before they pick a language. Changing the
 * current language is expected to reach active components at once, without a frame between. Where
 * a language has no entry, the tests pin down which other entry steps in.
 */
#include "engine/audio/AudioSource.h"
#include "engine/rendering/Renderer.h"
#include "engine/rendering/TextMesh.h"
#include "engine/system/Device.h"
#include "engine/ui/graphics/UiText.h"
#include "framework/languages/LocalizedMedia.h"
#include "framework/languages/LocalizedTextDisplayer.h"
#include "tests/support/AssetGame.h"

using namespace framework;
using Language = LocalizationLanguageTypes;

namespace {

// The order of the entries matters, since a text without the wanted language or English falls back
// on what else it has.
LocalizationTextAsset* Text(std::vector<LocalizationTextAsset::TextByLanguage> texts)
{
    return Create<LocalizationTextAsset>(
        "text", [&](auto& asset) { asset.textByLanguages = std::move(texts); });
}

// Replaces the whole list. Its order counts too: stepping to the next or previous language follows
// it.
void Translate(std::vector<Language> languages)
{
    LocalizationSettings::Instance().availableLanguageTypes = std::move(languages);
}

}

TEST(Localization, SpeaksThePlayersLanguage)
{
    // The device's language has to be in the start-up facts before the game is built from them.
    StartUp start = StartUp::Headless();
    start.device = DeviceFacts();
    start.device->language = SystemLanguage::French;
    // Without the game's own settings, by which the language lies among the preferences.
    Assets::ContentFolder("/nonexistent");
    TestGame game("", start);
    std::string trace;
    // Declared after the trace it writes to by reference, so the token is destroyed first.
    auto token = Localization::LanguageChanged.Add(
        [&](Language now, Language old) { trace += ToText(old) + " to " + ToText(now) + ". "; });
    Translate({Language::English, Language::French, Language::Chinese});
    EXPECT_EQ(Localization::CurrentLanguage(), Language::French);
    Localization::CurrentLanguage(Language::Chinese);
    // German is not on the list, so this is refused: Chinese stays, and the trace has no entry for
    // it.
    Localization::CurrentLanguage(Language::German);
    game.Frames();
    EXPECT_EQ(Localization::CurrentLanguage(), Language::Chinese);
    EXPECT_EQ(SaveFileStorage::Active().Data()->ints.Get("loc_lang"), 1);
    // Clearing the save takes the stored choice away, and the next frame falls back on the
    // device's French.
    SaveFileStorage::Active().Data()->Clear();
    game.Frames();
    EXPECT_EQ(Localization::CurrentLanguage(), Language::French) << "the choice went with the save";
    EXPECT_EQ(trace, "English to French. French to Chinese. Chinese to French. ");

    LogRecorder log;
    // This stored number leads to no language on the list. The answer is then English, not the
    // device's French as with an empty save. Three frames are run to show that the warning is not
    // repeated.
    Localization::LanguageSaver().Value(static_cast<int>(Language::Korean) + 1);
    for (int i = 0; i < 3; ++i) {
        game.Frames();
        EXPECT_EQ(Localization::CurrentLanguage(), Language::English);
    }
    EXPECT_EQ(log.Count(LogKind::Warning), 1) << "of a choice that is gone, and not in every frame";
    Assets::ContentFolder("");
}

TEST(Localization, StepsThroughItsLanguagesUnlessOneIsLocked)
{
    TestGame game;
    LocalizationSettings& settings = LocalizationSettings::Instance();
    Translate({Language::English, Language::Chinese, Language::French});
    Localization::CurrentLanguage(Language::French);
    // French is the last of three, so the next step wraps round to English and the step back wraps
    // to French again.
    settings.ChangeCurrentLanguageToNextAvailable();
    EXPECT_EQ(Localization::CurrentLanguage(), Language::English);
    settings.ChangeCurrentLanguageToPrevAvailable();
    EXPECT_EQ(Localization::CurrentLanguage(), Language::French);

    // Choosing the lock language and turning the lock on are separate steps; only the second
    // changes the current language.
    settings.SetLockLanguage(Language::Japanese);
    EXPECT_EQ(Localization::CurrentLanguage(), Language::French) << "not locked yet";
    settings.SetLanguageLocked(true);
    EXPECT_EQ(Localization::CurrentLanguage(), Language::Japanese);
    // Japanese is not on the list, so it has no place to count from. One step on gives Chinese,
    // the entry after the first.
    EXPECT_EQ(settings.GetAvailableLanguageByOffsetToCurrent(1), Language::Chinese);
    LogRecorder log;
    settings.ChangeCurrentLanguageToNextAvailable();
    // While locked, the lock language is the only one available, which is why the message names
    // Japanese alone and not the three in the settings.
    EXPECT_TRUE(
        log.Contains("Cannot set language to Chinese. It's not included in available languages: Japanese."));
    game.Frames();
    EXPECT_EQ(Localization::CurrentLanguage(), Language::Japanese);
    // The lock language is changed while the lock still holds. Once it is lifted, Chinese is on
    // the list and stays current.
    settings.SetLockLanguageToChinese();
    settings.SetLanguageLocked(false);
    game.Frames();
    EXPECT_EQ(Localization::CurrentLanguage(), Language::Chinese);
}

TEST(Localization, SwitchesByLanguage)
{
    // The button starts inactive because its appearing is what moves the language on.
    TestGame game("- name: Button\n"
                  "  active: false\n"
                  "  components: [SwitchLocalizationLanguage: {loopToNextLanguage: true}]\n"
                  "- name: Sign\n"
                  "  components:\n"
                  "  - SwitchConditionLocalizationLanguage: {activeValues: [Korean]}\n"
                  "  - Switch: {onWhenMetCondition: {sceneObjects: [$hangul]}}\n"
                  "  children: [{name: Hangul, id: hangul}]\n");
    Translate({Language::English, Language::Korean});
    // Lets the sign settle under English first, so that Hangul is known to be hidden before the
    // switch.
    game.Frames();
    EXPECT_FALSE(game.Find("Hangul")->Active());
    game.Find("Button")->Active(true);
    // No frame is run after the button appears: the language change, the condition and the switch
    // must all work within that one call.
    EXPECT_TRUE(game.Find("Hangul")->Active());
}

TEST(LocalizedText, FallsBackAndFillsItsPlaces)
{
    TestGame game;
    Translate({Language::English, Language::French});
    // Without an asset the default text is shown as it is.
    LocalizedText text("OK");
    EXPECT_EQ(text.ToString(), "OK");
    text.textAsset = Text({{Language::Chinese, "拿{0}"}, {Language::English, "Hold {0}"}});
    text.formatParamTextAssets = {
        Text({{Language::English, "the {1} cup"}}), Text({{Language::Japanese, "red"}})};
    // Places are filled in the order of the parameters, so one parameter may hold the place of a
    // later one: "Hold {0}" becomes "Hold the {1} cup", then "Hold the red cup". "red" exists only
    // in Japanese and is used for want of English.
    EXPECT_EQ(text.ToString(), "Hold the red cup");
    // A language asked for by name need not be available. The parameter has no Chinese, so its
    // English is put into the Chinese sentence.
    EXPECT_EQ(text.ToString(Language::Chinese), "拿the red cup");
    EXPECT_EQ(text.ToString(Language::French), "Hold the red cup");
    text.formatParamTextAssets = {Text({{Language::English, "x"}})};
    text.textAsset = Text({{Language::English, "{{0}}"}});
    // Doubled braces are no escape here: they vanish together with the place they enclose.
    EXPECT_EQ(text.ToString(), "x");
    text.textAsset = Text({{Language::English, "{1}"}});
    EXPECT_EQ(text.ToString(), "{1}") << "too few texts to fill it";
}

TEST(LocalizationTextAsset, IsWrittenWhereItIsRead)
{
    AssetGame game({{"resources/Global Localization/push",
                       "$type: LocalizationTextAsset\n"
                       "textByLanguages: [{language: Korean, text: k}, {language: English, text: Push}]"}},
        R"(
- name: Joke
  active: false
  components:
  - LocalizationTextAssetRuntimeOverrider:
      textAsset: Global Localization/push
      overrideTextByLanguages: [{language: Korean, text: kk}, {language: German, text: Pull}]
)");
    EXPECT_EQ(GlobalLocalizedText::GetByKey("push"), "Push");
    // Keys are sensitive to case, and an unknown one gives the word NULL instead of an empty text.
    EXPECT_EQ(GlobalLocalizedText::GetByKey("Push"), "NULL");
    auto text = Resources::Load<LocalizationTextAsset>("Global Localization/push");
    text->SetLocalizedTextByLanguage(Language::French, "Shove");
    // Writing goes through the same fallback as reading. French would have been read from the
    // English entry, so that entry is overwritten and none is added. The texts are joined in the
    // order of the entries: "k", then "Shove".
    EXPECT_EQ(text->GetAllTexts(), "kShove") << "there was no French to overwrite";
    for (int i = 0; i < 2; ++i) {
        game.Find("Joke")->Active(true);
        // Korean replaces its own entry, and German, which has none, lands on the English one.
        // Disabling puts back what stood there on enabling, "Shove" and not the asset's first
        // "Push". The second round shows that nothing is left over from the first.
        EXPECT_EQ(text->GetAllTexts(), "kkPull");
        game.Find("Joke")->Active(false);
        EXPECT_EQ(text->GetAllTexts(), "kShove");
    }
}

TEST(LocalizationTextAsset, JoinsArabicLetters)
{
    const LocalizationText::TextByLanguage text{Language::Arabic, "\"\u0628\u0627"},
        other{Language::French, "\u0628\u0627"};
    // The letters take their joined forms, beh its initial one and alef its final one, and the
    // order is reversed for drawing from left to right. The opening quote thus ends up last.
    EXPECT_EQ(text.Text(), "\uFE8E\uFE91\"");
    // The extra parentheses keep the macro from splitting its argument at the comma inside the
    // braces. The last alef stands after a quote and joins nothing, so it takes its isolated form.
    EXPECT_EQ((LocalizationText::TextByLanguage{Language::Arabic, "\u0628\u0627\"\u0627"}).Text(),
        "\"\uFE8D\uFE8E\uFE91")
        << "the quote comes first";
    EXPECT_EQ(other.Text(), other.text);
}

TEST(LanguageChangeAwareBehavior, AdaptsWhatIsSeenAndHeard)
{
    AssetGame game({{"hello",
                        "$type: LocalizationTextAsset\n"
                        "textByLanguages: [{text: Hello}, {language: French, text: Salut}]"},
                       {"big", "$type: Font\nfamily: sans"},
                       {"fonts",
                           "$type: ChangeFontByLanguageSettings\n"
                           "defaultFontSetting: {font: big}\n"
                           "fontSettingByLanguages:\n"
                           "  keys: [Japanese]\n"
                           "  values: [{font: big, fontSizeScale: 1.5}]"},
                       {"flag", "$type: Sprite"}, {"anyFlag", "$type: Sprite"},
                       {"resources/flags",
                           "$type: LocalizedSpriteAsset\n"
                           "defaultSprite: anyFlag\n"
                           "spriteByLanguageDict: {keys: [Korean], values: [flag]}"}},
        R"(
- name: Sign
  components:
  - UiText: {fontSize: 20}
  - LocalizedTextDisplayer: {text: {textAsset: hello}}
  - ChangeFontByLanguage: {fontSettings: fonts}
  - ChangePositionByLanguage:
      contentByLanguages: [{language: French, localPosition: [1, 0, 0]}, {localPosition: [2, 0, 0]}]
)");
    // Japanese and Korean have no text of their own, but must be available or the language could
    // not be set to them.
    Translate({Language::English, Language::French, Language::Japanese, Language::Korean});
    const auto* text = game.Get<UiText>("Sign");
    const struct
    {
        Language language;
        const char* text;
        int size;
        float x;
        const char* flag;
    } cases[] = {
        {Language::French, "Salut", 20, 1, "anyFlag"},
        {Language::English, "Hello", 20, 2, "anyFlag"},
        {Language::Japanese, "Hello", 30, 2, "anyFlag"},
        {Language::Korean, "Hello", 20, 2, "flag"},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(ToText(expected.language));
        Localization::CurrentLanguage(expected.language);
        EXPECT_EQ(text->Text(), expected.text);
        EXPECT_EQ(text->FontSize(), expected.size);
        EXPECT_EQ(text->transform->LocalPosition().x, expected.x);
        EXPECT_EQ(Resources::Load<LocalizedSpriteAsset>("flags")->LocalizedSprite()->Name(), expected.flag);
    }

    auto* sign = game.Get<LocalizedTextDisplayer>("Sign");
    sign->DisplayLocalizedTextOfKey("Goodbye");
    EXPECT_EQ(text->Text(), "Hello") << "the asset goes first";
    // The copy still points to the same asset, so the text handed back below equals the one
    // already shown. The displayer must write it again all the same, since the words behind it
    // have changed.
    const LocalizedText same = sign->Text();
    same.textAsset->SetLocalizedTextByLanguage(Language::English, "Good evening");
    sign->Text(same);
    EXPECT_EQ(text->Text(), "Good evening") << "the asset says something else now";
    sign->LocalizationTextAsset(nullptr);
    sign->DisplayLocalizedTextOfKey("Farewell");
    // With no asset left, and none under this key, the key itself is shown.
    EXPECT_EQ(text->Text(), "Farewell");

    auto* voice = Create<LocalizedAudioClip>("voice");
    EXPECT_EQ(voice->CurrentLanguageClip(), nullptr);
    // The current language is still Korean from the last case. The clips are added from the
    // weakest match to the strongest, so each new one must displace the one before; in another
    // order a wrong preference could go unnoticed.
    for (Language language : {Language::Chinese, Language::English, Language::Korean}) {
        auto* clip = Create<AudioClip>(ToText(language));
        voice->clipByLanguages.SetKeyValue(language, clip);
        EXPECT_EQ(voice->CurrentLanguageClip(), clip) << "the first, then English, then the very language";
    }
}

TEST(LocalizedAudioClip, HasAPlaceForEachLanguageUntilOnlyTwoVoicesStay)
{
    AssetGame game({{"resources/localization_settings",
                        "$type: LocalizationSettings\navailableLanguageTypes: [Chinese, French, English]"},
                       {"voice", "$type: LocalizedAudioClip"}},
        "");
    auto* voice = Assets::Find("voice", TypeOf<LocalizedAudioClip>())->As<LocalizedAudioClip>();
    // The tuple holds references, and const covers only the tuple, so assigning to values below
    // writes into the asset itself.
    const auto [keys, values] = std::tie(voice->clipByLanguages.keys, voice->clipByLanguages.values);
    // Loading gives the clip one place for each available language, in the order of the settings.
    EXPECT_EQ(keys, (std::vector{Language::Chinese, Language::French, Language::English}));
    ASSERT_EQ(values.size(), 3u);
    AudioClip *english = Create<AudioClip>("english"), *chinese = Create<AudioClip>("chinese");
    values = {chinese, nullptr, english};
    voice->CleanUpForEnglishAndChinese();
    // English comes first whatever the order was before, and French is dropped. Traditional
    // Chinese is added and shares the Chinese clip. Keys and values run in parallel and must keep
    // the same length.
    EXPECT_EQ(keys, (std::vector{Language::English, Language::Chinese, Language::ChsTraditional}));
    EXPECT_EQ(values, (std::vector<Ref<AudioClip>>{english, chinese, chinese}));
}

TEST(ChangesByLanguage, ReachLettersAndPictures)
{
    TestGame game(R"(
- name: Poster
  active: false
  components:
  - TextMesh
  - ChangeCharacterSizeByLanguage: {contentByLanguages: [{characterSize: 1}, {language: French, characterSize: 2}]}
  children:
  - name: Picture
    components:
    - MeshRenderer
    - ChangeTextureByLanguage: {contentByLanguages: [{texture: pictures/star}, {language: French, texture: pictures/heart}]}
)");
    Renderer& picture = *game.Get<Renderer>("Picture");
    // The picture needs its material before the poster appears, because the texture is changed on
    // that material.
    picture.SharedMaterial(Material::Make("Lit"));
    game.Find("Poster")->Active(true);
    // French first and English second, so the entries without a language must also win back their
    // place after a change.
    for (const bool isFrench : {true, false}) {
        Localization::CurrentLanguage(isFrench ? Language::French : Language::English);
        EXPECT_EQ(game.Get<TextMesh>("Poster")->characterSize, isFrench ? 2 : 1);
        EXPECT_EQ(picture.SharedMaterial()->MainTexture()->Name(), isFrench ? "heart" : "star");
    }
}

TEST(LocalizedAudioPlayer, SpeaksTheLanguageInWhichItAppears)
{
    AssetGame game({{"greeting", "$type: LocalizedAudioClip"}},
        "- {name: Voice, active: false, components: [AudioSource, LocalizedAudioPlayer: {localizedAudioClip: "
        "greeting}]}\n");
    Translate({Language::English, Language::French});
    auto* greeting = Assets::Find("greeting", TypeOf<LocalizedAudioClip>())->As<LocalizedAudioClip>();
    // Each clip is 8000 samples at 8000 per second, one second long, so it cannot have ended when
    // it is asked whether it plays.
    for (const Language language : {Language::French, Language::English})
        greeting->clipByLanguages.SetKeyValue(
            language, AudioClip::Make(ToText(language), std::vector(8000, 0.5f), 1, 8000));
    for (const Language language : {Language::French, Language::English}) {
        // The language is set while the voice is inactive, and the clip is chosen on appearing.
        // Hiding the voice at the end of each round lets the next one choose anew.
        Localization::CurrentLanguage(language);
        game.Find("Voice")->Active(true);
        EXPECT_TRUE(game.Get<AudioSource>("Voice")->IsPlaying());
        EXPECT_EQ(game.Get<AudioSource>("Voice")->Clip()->Name(), ToText(language));
        game.Find("Voice")->Active(false);
    }
}
