/*
 * Holds the settings by which story texts are marked up, together with the static functions that
 * apply them. The nested structs each pair the settings of one kind of markup with, in most cases,
 * the method that uses them; callers go through the static functions, which find the shared asset
 * themselves. Keywords and line endings are plain strings, while phrases and formats are localized
 * and are reported through GetAllLocalizedTexts.
 */
#pragma once
#include "framework/languages/LocalizedText.h"
#include "framework/values/Ranges.h"
#include "game/missions/MissionFloatComparer.h"

namespace framework {
class ColorPaletteColor;
}

namespace game {

class Story;
class StoryNumberLocker;

/// The markup of story texts: the character's name, phrases that change with his energy, and changes of
/// points. Without the asset texts stay as they are.
class StoryTextFormatter : public DataAsset, public ILocalizedTextsSource
{
public:
    struct CharacterNameReplacer
    {
        std::string keyword = "[char]";
        // {0} takes the name. When empty, the name stands alone.
        LocalizedText format;
        // Used just when the caller asks for tinting.
        Ref<ColorPaletteColor> color;

        std::string Replace(const std::string& text, const std::string& characterName, bool tintColor) const;

        DESCRIBE(CharacterNameReplacer, void, (keyword, format, color))
    };
    // Swaps any of several phrases for the one variant that fits the energy.
    struct EnergyTextReplacer
    {
        std::vector<LocalizedText> targetTexts;
        std::vector<LocalizedText> replaceTextByEnergyRange; ///< From the lowest energy up.

        std::string Replace(std::string text, int energyPoints) const;

        DESCRIBE(EnergyTextReplacer, void, (targetTexts, replaceTextByEnergyRange))
    };
    struct ChildMissionStoryTextFormater
    {
        std::vector<std::string> lineEndTexts; ///< A line that ends so needs no other ending.
        LocalizedText appendLineEndText;

        DESCRIBE(ChildMissionStoryTextFormater, void, (lineEndTexts, appendLineEndText))
    };
    struct ActingBranchTextFormatter
    {
        // A condition that is not worth showing: an acting with exactly this method and value gets
        // no condition text.
        struct CompareValueInfo
        {
            SimpleNumberCompareMethod compareMethod = SimpleNumberCompareMethod::GreaterOrEqual;
            float compareValue = 0;

            DESCRIBE(CompareValueInfo, void, (compareMethod, compareValue))
        };

        std::vector<CompareValueInfo> ignoredCompareValueInfos;
        LocalizedText numberName{"Energy"};
        Ref<ColorPaletteColor> defaultColor, positiveValueColor, negativeValueBranchColor;
        // {0} is the number's name, {1} the comparison sign and {2} the compared value. With the
        // defaults, a condition of at least 1 reads as the name, >=, the value and a colon.
        LocalizedText lockerTextFormat{"{0}{1}{2}: "};
        // When false, the condition follows the acting's text.
        bool placeLockerTextInFront = true;

        std::string FormatFor(const StoryNumberLocker& locker) const;

        DESCRIBE(ActingBranchTextFormatter, void,
            (ignoredCompareValueInfos, numberName, defaultColor, positiveValueColor, negativeValueBranchColor,
                lockerTextFormat, placeLockerTextInFront))
    };
    // Writes a change of points with its sign, in a special wording if the amount falls in a
    // listed range.
    struct PointChangeTextFormater
    {
        struct TextByChangeAmount
        {
            ClampRangeInt changeAmountRange{{0, 1}};
            LocalizedText textFormat;

            DESCRIBE(TextByChangeAmount, void, (changeAmountRange, textFormat))
        };

        // {0} takes the signed amount, tinted or not. Used when no special entry applies.
        LocalizedText defaultTextFormat;
        Ref<ColorPaletteColor> positiveValueColor, negativeValueColor;
        std::vector<TextByChangeAmount> textByChangeAmounts;

        std::string FormatText(int changeAmount, bool tintPoints) const;

        DESCRIBE(PointChangeTextFormater, void,
            (defaultTextFormat, positiveValueColor, negativeValueColor, textByChangeAmounts))
    };

    // Turns off both the replacing of energy phrases and the adding of the decoration keyword.
    // Names, conditions and point changes are still formatted.
    bool energyTextFormatEnabled = true;
    std::vector<EnergyTextReplacer> energyTextReplacers;
    // Format doesn't treat this keyword specially: it disappears from the text just if one of the
    // energy replacers has it among its target phrases.
    std::string autoEnergyDecoKeyword = "[e]";
    CharacterNameReplacer characterNameReplacer;
    ChildMissionStoryTextFormater childMissionStoryTextFormater;
    ActingBranchTextFormatter energyActingBranchTextFormatter;
    PointChangeTextFormater energyChangeTextFormater;
    PointChangeTextFormater goalChangeTextFormater;

    static StoryTextFormatter* Instance();
    // Empty when there is no asset, so callers must be ready for an empty keyword.
    static std::string CharacterNameKeyword();

    /// For the current story.
    static std::string Format(const std::string& text, bool tintColor);
    // The story may be null; the name is then empty and the energy 0.
    static std::string Format(const std::string& text, Story* story, bool tintColor);
    static std::string Format(
        const std::string& text, const std::string& characterName, int energyPoints, bool tintColor);
    // Call it before Format, which does the replacing of the added keyword.
    static std::string AutoAddEnergyDecoKeywords(const std::string& text);
    /// Tells under which condition the acting with that locker plays; {0} takes the acting's text.
    static std::string GetActingBranchTextFormat(const StoryNumberLocker* actingLocker);
    // Appends the closing text unless the line is empty or already ends in one of the listed
    // endings.
    static std::string ChildMissionStoryAppendEnding(const std::string& childMissionStory);
    // Both change functions return an empty string for a change of 0 or without the asset.
    static std::string FomratEnergyChangeText(int energyChangeAmount, bool tintPoints);
    static std::string FomratGoalChangeText(int goalChangeAmount, bool tintPoints);

    std::vector<LocalizedText> GetAllLocalizedTexts() const override;

    DESCRIBE(StoryTextFormatter, DataAsset,
        (energyTextFormatEnabled, energyTextReplacers, autoEnergyDecoKeyword, characterNameReplacer,
            childMissionStoryTextFormater, energyActingBranchTextFormatter, energyChangeTextFormater,
            goalChangeTextFormater))
};

}
