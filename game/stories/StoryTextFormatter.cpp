/*
 * Turns the markup in story texts into what the player reads, by the rules held in one shared
 * asset. The shorter Format overloads fetch the story, then its name and energy, and end in the
 * one that does the replacing: energy phrases first, the character's name last. The static
 * functions fetch the asset through Instance and cope with its absence, while the nested replacers
 * and formatters do the work on their own settings. The texts for changes of points are built
 * first and then sent through Format too.
 */
#include "game/stories/StoryTextFormatter.h"
#include "framework/wiring/Loaders.h"
#include "game/flow/TempGameData.h"
#include "game/missions/Wording.h"
#include "game/stories/Story.h"

namespace game {

std::string StoryTextFormatter::CharacterNameReplacer::Replace(
    const std::string& text, const std::string& characterName, bool tintColor) const
{
    // An empty keyword would be found at position 0 of any text, so it is ruled out first.
    if (keyword.empty() || text.find(keyword) == std::string::npos)
        return text;
    // What the player has typed is no markup: a joiner, which isn't drawn, keeps a tag from being one.
    const std::string typed = Strings::Replace(characterName, "<", "<\u200D");
    // Just the typed name has been escaped by now, so tags in the format and those added by
    // tinting still work. An empty format means the bare name.
    const std::string name = format.ToString().empty() ? typed : Filled(format, typed);
    return Strings::Replace(text, keyword, tintColor ? Tinted(name, color) : name);
}

std::string StoryTextFormatter::EnergyTextReplacer::Replace(std::string text, int energyPoints) const
{
    const int last = static_cast<int>(replaceTextByEnergyRange.size()) - 1;
    // Shifts the energy so that the lowest comes at index 0. With a default maximum of 2 and five
    // variants, energy -2 takes index 0, energy 0 takes 2 and energy 2 takes 4; values beyond are
    // clamped to the ends. With no variants last is -1, the index goes unused and the phrases are
    // replaced with nothing.
    const int index = Clamp(energyPoints + StoryGlobalSettings::Instance()->defaultMaxEnergyPoints, 0, last);
    const std::string variant = last < 0 ? "" : replaceTextByEnergyRange[index].ToString();
    // Phrases are replaced one after another, so a later one can also match inside a variant that
    // an earlier one put in.
    for (const LocalizedText& target : targetTexts)
        if (const std::string phrase = target.ToString(); !phrase.empty())
            text = Strings::Replace(text, phrase, variant);
    return text;
}

std::string StoryTextFormatter::ActingBranchTextFormatter::FormatFor(const StoryNumberLocker& locker) const
{
    using enum SimpleNumberCompareMethod;
    const auto method = locker.compareMethod;
    const float value = locker.compareValue;
    // Both the method and the value must match, and the value exactly: ignoring 1 doesn't ignore
    // 1.5.
    auto isIgnored = [&](const CompareValueInfo& info) {
        return info.compareMethod == method && info.compareValue == value;
    };
    if (!locker.enabled || std::ranges::any_of(ignoredCompareValueInfos, isIgnored))
        return "{0}";
    // A method other than these three shows no symbol.
    const char* symbol = method == GreaterOrEqual ? ">="
        : method == Equal                         ? "="
        : method == LessOrEqual                   ? "<="
                                                  : "";
    // The colour follows the sign of the compared value, not the story's energy.
    const std::string condition = Tinted(Filled(lockerTextFormat, numberName.ToString(), symbol, value),
        value > 0       ? positiveValueColor
            : value < 0 ? negativeValueBranchColor
                        : defaultColor);
    // The {0} is joined on after Filled has run, so it stays open for the acting's text.
    return placeLockerTextInFront ? condition + "{0}" : "{0}" + condition;
}

// No change gives an empty string. The first entry whose range contains the amount wins, so the
// order of overlapping ranges matters.
std::string StoryTextFormatter::PointChangeTextFormater::FormatText(int changeAmount, bool tintPoints) const
{
    if (changeAmount == 0)
        return {};
    const auto special = std::ranges::find_if(textByChangeAmounts,
        [&](const TextByChangeAmount& entry) { return entry.changeAmountRange.Contains(changeAmount); });
    // A matching entry without a valid format falls back to the default format; later entries
    // aren't tried.
    const bool isSpecial = special != textByChangeAmounts.end() && special->textFormat.IsValid();
    // Negative numbers bring their own sign: 3 becomes +3 and -2 stays -2.
    std::string amount = (changeAmount > 0 ? "+" : "") + ToText(changeAmount);
    if (tintPoints)
        amount = Tinted(amount, changeAmount < 0 ? negativeValueColor : positiveValueColor);
    return Filled(isSpecial ? special->textFormat : defaultTextFormat, amount);
}

StoryTextFormatter* StoryTextFormatter::Instance()
{
    // Static, so that one loader serves all calls.
    static ObjectResourcesLoader<StoryTextFormatter> loader{"story_text_formater"};
    return loader.Object();
}

std::string StoryTextFormatter::CharacterNameKeyword()
{
    const StoryTextFormatter* markup = Instance();
    return markup ? markup->characterNameReplacer.keyword : "";
}

std::string StoryTextFormatter::Format(const std::string& text, bool tintColor)
{
    return Format(text, TempGameData::CurrentStory(), tintColor);
}

// Without a story the name is empty and the energy 0, but the markup is still replaced.
std::string StoryTextFormatter::Format(const std::string& text, Story* story, bool tintColor)
{
    return Format(
        text, story ? story->Character().Name() : "", story ? story->Points().Energy() : 0, tintColor);
}

std::string StoryTextFormatter::Format(
    const std::string& text, const std::string& characterName, int energyPoints, bool tintColor)
{
    const StoryTextFormatter* markup = Instance();
    if (!markup)
        return text;
    std::string formatted = text;
    // Energy comes before the name, so a variant may itself contain the name's keyword, and a
    // typed name is not searched for energy phrases.
    if (markup->energyTextFormatEnabled)
        for (const EnergyTextReplacer& replacer : markup->energyTextReplacers)
            formatted = replacer.Replace(std::move(formatted), energyPoints);
    return markup->characterNameReplacer.Replace(formatted, characterName, tintColor);
}

// Text that already holds the keyword is left alone, so a second call adds nothing. An empty
// keyword counts as found.
std::string StoryTextFormatter::AutoAddEnergyDecoKeywords(const std::string& text)
{
    const StoryTextFormatter* markup = Instance();
    if (!markup || !markup->energyTextFormatEnabled ||
        text.find(markup->autoEnergyDecoKeyword) != std::string::npos)
        return text;
    return text + markup->autoEnergyDecoKeyword;
}

std::string StoryTextFormatter::GetActingBranchTextFormat(const StoryNumberLocker* actingLocker)
{
    const StoryTextFormatter* markup = Instance();
    if (!markup || !actingLocker || actingLocker->numberType != StoryNumberLocker::NumberType::EnergyPoints)
        return "{0}";
    return markup->energyActingBranchTextFormatter.FormatFor(*actingLocker);
}

std::string StoryTextFormatter::ChildMissionStoryAppendEnding(const std::string& childMissionStory)
{
    const StoryTextFormatter* markup = Instance();
    if (!markup || childMissionStory.empty())
        return childMissionStory;
    // Empty endings are skipped, because any string ends with an empty one and nothing would then
    // be appended.
    for (const std::string& ending : markup->childMissionStoryTextFormater.lineEndTexts)
        if (!ending.empty() && childMissionStory.ends_with(ending))
            return childMissionStory;
    return childMissionStory + markup->childMissionStoryTextFormater.appendLineEndText.ToString();
}

std::string StoryTextFormatter::FomratEnergyChangeText(int energyChangeAmount, bool tintPoints)
{
    const StoryTextFormatter* markup = Instance();
    // Goes through Format so that the point texts can use the name and energy markup of the
    // current story.
    return markup ? Format(markup->energyChangeTextFormater.FormatText(energyChangeAmount, tintPoints), true)
                  : "";
}

std::string StoryTextFormatter::FomratGoalChangeText(int goalChangeAmount, bool tintPoints)
{
    const StoryTextFormatter* markup = Instance();
    return markup ? Format(markup->goalChangeTextFormater.FormatText(goalChangeAmount, tintPoints), true)
                  : "";
}

// A new LocalizedText field of the nested types must be added here as well, or it won't be among
// the texts that this source reports.
std::vector<LocalizedText> StoryTextFormatter::GetAllLocalizedTexts() const
{
    std::vector<LocalizedText> texts;
    for (const EnergyTextReplacer& replacer : energyTextReplacers)
        for (const auto* list : {&replacer.targetTexts, &replacer.replaceTextByEnergyRange})
            texts.insert(texts.end(), list->begin(), list->end());
    texts.insert(texts.end(),
        {characterNameReplacer.format, childMissionStoryTextFormater.appendLineEndText,
            energyActingBranchTextFormatter.numberName, energyActingBranchTextFormatter.lockerTextFormat});
    for (const PointChangeTextFormater* change : {&energyChangeTextFormater, &goalChangeTextFormater}) {
        texts.push_back(change->defaultTextFormat);
        for (const auto& entry : change->textByChangeAmounts)
            texts.push_back(entry.textFormat);
    }
    return texts;
}

}
