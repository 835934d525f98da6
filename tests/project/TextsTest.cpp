// Every text can be read in every language that the settings offer.
#include "engine/fonts/Font.h"
#include "engine/text/Strings.h"
#include "framework/languages/LocalizedText.h"
#include "tests/support/AuthoredAssets.h"
#include "tests/support/TestGame.h"
#include <regex>

using namespace framework;

namespace {

using Translation = LocalizationText::TextByLanguage;

/// Calls `visit(english, translation)` for each language of each text, with none where it is missing.
void EachTranslation(const auto& visit)
{
    // Must live until the last visit, as the texts and the languages are looked up in it.
    TestGame game;
    const auto texts = AuthoredAssets<LocalizationTextAsset>();
    // Two texts known to exist, one of the menus and one of a prop. If the search missed either
    // kind, the visits would pass without having seen them.
    ASSERT_TRUE(texts.contains("ui/home/texts#begin") && texts.contains("props/small/mug#mug"));
    for (const auto& [path, text] : texts) {
        const auto& translations = text->textByLanguages;
        for (const auto language : LocalizationSettings::Instance().AvailableLanguageTypes()) {
            SCOPED_TRACE(path + " in " + ToText(language));
            // The first entry of a text is taken for the English one, so it must stay in front.
            visit(translations.front().text, LocalizationText::Find(translations, language));
        }
    }
}

// Finds three forms: {0}, [dash] and <b>. In "[dash] to <b>{0}</b>" these are [dash], <b>, {0} and
// </b>.
const std::regex markup(R"(\{[^}]*\}|\[\w+\]|<[^>]*>)");

/// Its places, keywords and tags, in any order.
std::multiset<std::string> MarkupOf(const std::string& text)
{
    // A multiset lets a translation change the order but not the number: "{0} of {1}" may become
    // "{1}: {0}", but a {0} used twice must come twice.
    return {std::sregex_token_iterator(text.begin(), text.end(), markup), std::sregex_token_iterator()};
}

bool HasWords(const std::string& text)
{
    // Markup goes first, as the letters in a tag are not for reading. "{0}/{1}" has no words left
    // and may stay untranslated, "{0} days" has.
    return std::regex_search(std::regex_replace(text, markup, ""), std::regex("[A-Za-z]"));
}

}

TEST(Texts, EachIsTranslatedAndKeepsItsPlacesAndTags)
{
    EachTranslation([](const std::string& english, const Translation* translation) {
        if (translation) {
            EXPECT_FALSE(translation->text.empty());
            EXPECT_EQ(MarkupOf(translation->text), MarkupOf(english));
        } else {
            // A missing translation is fine only where there is nothing to translate.
            EXPECT_FALSE(HasWords(english)) << "not translated: " << english;
        }
    });
}

TEST(Texts, NoFrenchArticleOfAPropMeetsAWordThatSwallowsIt)
{
    // The start, a space or an apostrophe must come before the word, so "pied de {0}" is caught
    // but "code {0}" is not. "de la {0}" passes too, as the place does not follow directly.
    const std::regex swallowed(R"((^| |’)(de|à|De|À) \{0)");
    EachTranslation([&](const std::string&, const Translation* translation) {
        const bool isFrench = translation && translation->language == LocalizationLanguageTypes::French;
        EXPECT_FALSE(isFrench && std::regex_search(translation->text, swallowed))
            << translation->text << ": {0} may be 'le nain', and 'de le nain' is no French";
    });
}

TEST(Texts, EachLetterHasAGlyph)
{
    EachTranslation([](const std::string&, const Translation* translation) {
        if (!translation)
            return;
        // A letter from another font would stand out in a word.
        const bool needsOwnFont = translation->language != LocalizationLanguageTypes::Chinese;
        // Each call takes one letter off the front of the rest, which ends the loop. Line breaks
        // are never drawn and need no glyph.
        for (std::string_view rest = translation->text; !rest.empty();)
            if (const char32_t letter = Strings::TakeCodePoint(rest); letter != '\n') {
                const FontFace* face = Font::Default()->FaceFor(letter);
                // Some face must have the letter, and for languages other than Chinese it must be
                // the default font's own.
                EXPECT_TRUE(face && (face == Font::Default()->Face() || !needsOwnFont))
                    << "U+" << std::hex << static_cast<int>(letter) << " in " << translation->text;
            }
    });
}

TEST(Texts, WordsOfLongChineseTitlesHoldTogether)
{
    TestGame game;
    int titles = 0;
    for (const auto& [path, text] : AuthoredAssets<LocalizationTextAsset>()) {
        const Translation* chinese =
            LocalizationText::Find(text->textByLanguages, LocalizationLanguageTypes::Chinese);
        if (!chinese || !path.starts_with("stories/") || !path.ends_with("_title"))
            continue;
        ++titles;
        int letters = 0;
        // Counts code points, as a Chinese letter takes several bytes and size() would make four
        // letters look like twelve. A joiner counts as a letter here too.
        for (std::string_view rest = chinese->text; !rest.empty(); ++letters)
            Strings::TakeCodePoint(rest);
        // Up to four letters need no joiner. From five on one is enough to pass, wherever it
        // stands, so its place is for the translator to get right.
        EXPECT_TRUE(letters < 5 || chinese->text.find("\u2060") != std::string::npos)
            << path << ": a card may break " << chinese->text
            << " within a word; join its letters by \\u2060";
    }
    // Fails if the path pattern above no longer fits any title, which would leave nothing checked.
    EXPECT_GT(titles, 0);
}
