/*
 * Puts the localized names and details of the set and its medals into copies of the trophy files,
 * by plain text search rather than an XML parser. For each language, Update fills in the set's
 * title first and then goes through the medals, whose index gives the trophy id to look for. Each
 * replacement hands the whole text on to the next, and one that finds no place leaves it
 * unchanged.
 */
#include "game/stores/consoles/PS4TrophyLanguageSmfFileExporter.h"

namespace game {

static constexpr size_t nowhere = std::string::npos;

// Goes through the text once, letter by letter, so the ampersand of an entity just written isn't
// escaped again. Quotes stay as they are, which is enough for text between tags but not for
// attributes.
static std::string EscapeXml(std::string_view text)
{
    std::string escaped;
    for (const char letter : text)
        escaped += letter == '&' ? "&amp;"
            : letter == '<'      ? "&lt;"
            : letter == '>'      ? "&gt;"
                                 : std::string(1, letter);
    return escaped;
}

std::string PS4TrophyLanguageSmfFileExporter::SetXmlNodeText(std::string text,
    std::string_view findAfterThisText, const std::string& nodeName, std::string_view newNodeText)
{
    const size_t anchor = text.find(findAfterThisText);
    if (anchor == nowhere)
        return text;
    const std::string startTag = "<" + nodeName + ">";
    const size_t start = text.find(startTag, anchor + findAfterThisText.size());
    // A missing start tag needs no check of its own: start is then npos, a search from there finds
    // nothing, and end becomes npos too.
    const size_t end = text.find("</" + nodeName + ">", start);
    // A trophy that lacks the element must not get that of the next one.
    const size_t limit = findAfterThisText.empty() ? nowhere : text.find("</trophy>", anchor);
    if (end == nowhere || end > limit)
        return text;
    // If the start tag "name" with its brackets begins at 17, it is 6 long and the content begins
    // at 23; with the end tag at 24, one letter is replaced.
    const size_t content = start + startTag.size();
    return text.replace(content, end - content, EscapeXml(newNodeText));
}

std::vector<std::string> PS4TrophyLanguageSmfFileExporter::UpdateTrophyFromLocalizationTextsAsset() const
{
    std::vector<std::string> texts;
    // An entry without a file still adds an empty text, so results and entries keep the same
    // index.
    for (const auto& [language, file] : trophySfmFileByLanguages)
        texts.push_back(file ? Update(file->text, language) : "");
    return texts;
}

std::string PS4TrophyLanguageSmfFileExporter::Update(
    std::string text, LocalizationLanguageTypes language) const
{
    if (setName)
        text = SetXmlNodeText(text, "", "title-name", setName->GetLocalizedTextByLanguage(language));
    if (setDetail)
        text = SetXmlNodeText(text, "", "title-detail", setDetail->GetLocalizedTextByLanguage(language));
    for (int i = 0; i < static_cast<int>(medals.size()); ++i) {
        const Medal* medal = medals[i];
        if (!medal) {
            Log::Warning(this, "Medal at {0} is null", i);
            // The index still moves on, so the medals after a gap keep their own trophy ids.
            continue;
        }
        const std::string anchor = Strings::Format("<trophy id=\"{0:000}\"", i);
        if (medal->title.IsValid())
            text = SetXmlNodeText(text, anchor, "name", medal->title.ToString(language));
        if (medal->detail.IsValid())
            text = SetXmlNodeText(text, anchor, "detail", medal->detail.ToString(language));
    }
    return text;
}

}
