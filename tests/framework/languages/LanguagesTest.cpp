#include "engine/system/Device.h"
#include "framework/languages/LocalizedText.h"
#include "tests/support/TestGame.h"

using namespace framework;
using Language = LocalizationLanguageTypes;

namespace {

LocalizationTextAsset* Text(std::vector<LocalizationTextAsset::TextByLanguage> texts)
{
    return Create<LocalizationTextAsset>(
        "text", [&](auto& asset) { asset.textByLanguages = std::move(texts); });
}

void Translate(std::vector<Language> languages)
{
    LocalizationSettings::Instance().availableLanguageTypes = std::move(languages);
}

}

TEST(Localization, SpeaksThePlayersLanguage)
{
    StartUp start = StartUp::Headless();
    start.device = DeviceFacts();
    start.device->language = SystemLanguage::French;
    TestGame game("", start);
    std::string trace;
    auto token = Localization::LanguageChanged.Add(
        [&](Language now, Language old) { trace += ToText(old) + " to " + ToText(now) + ". "; });
    Translate({Language::English, Language::French, Language::Chinese});
    EXPECT_EQ(Localization::CurrentLanguage(), Language::French);
    Localization::CurrentLanguage(Language::Chinese);
    Localization::CurrentLanguage(Language::German);
    game.Frames();
    EXPECT_EQ(Localization::CurrentLanguage(), Language::Chinese);
    EXPECT_EQ(SaveFileStorage::Active().Data()->ints.Get("loc_lang"), 1);
    SaveFileStorage::Active().Data()->Clear();
    game.Frames();
    EXPECT_EQ(Localization::CurrentLanguage(), Language::French) << "the choice went with the save";
    EXPECT_EQ(trace, "English to French. French to Chinese. Chinese to French. ");
}

TEST(LocalizedText, FallsBackAndFillsItsPlaces)
{
    TestGame game;
    Translate({Language::English, Language::French});
    LocalizedText text("OK");
    EXPECT_EQ(text.ToString(), "OK");
    text.textAsset = Text({{Language::Chinese, "拿{0}"}, {Language::English, "Hold {0}"}});
    text.formatParamTextAssets = {
        Text({{Language::English, "the {1} cup"}}), Text({{Language::Japanese, "red"}})};
    EXPECT_EQ(text.ToString(), "Hold the red cup");
    EXPECT_EQ(text.ToString(Language::Chinese), "拿the red cup");
    EXPECT_EQ(text.ToString(Language::French), "Hold the red cup");
    text.formatParamTextAssets = {nullptr};
    text.textAsset = Text({{Language::English, "{1}"}});
    EXPECT_EQ(text.ToString(), "{1}") << "too few texts to fill it";
}
