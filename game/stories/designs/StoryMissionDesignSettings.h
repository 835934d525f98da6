#pragma once
#include "framework/wiring/SerializableDictionary.h"
#include "game/Game.h"

namespace framework {
class ColorPaletteColor;
}

namespace game {

class StoryMissionDesign;

/// Why a card is offered.
enum class StoryMissionDesignTriggerType
{
    Normal = 0,
    Event = 1,
    Ending = 2
};
DESCRIBE_ENUM(StoryMissionDesignTriggerType, Normal, Event, Ending)

/// What a card is good for.
enum class StoryMissionDesignEventType
{
    Goal = 0,
    Energy = 1,
    Others = 2
};
DESCRIBE_ENUM(StoryMissionDesignEventType, Goal, Energy, Others)

/// The rules that all cards share: what they pay, and their colours.
class StoryMissionDesignSettings : public DataAsset
{
public:
    struct ColorByTriggerDict : SerializableDictionary<StoryMissionDesignTriggerType, Ref<ColorPaletteColor>>
    {
        DESCRIBE(ColorByTriggerDict, SerializableDictionary, ())
    };

    struct ColorByEventDict : SerializableDictionary<StoryMissionDesignEventType, Ref<ColorPaletteColor>>
    {
        DESCRIBE(ColorByEventDict, SerializableDictionary, ())
    };

    bool energyModifyGoal = true;             ///< His energy is added to what a chore wins.
    bool descAutoAddEnergyDecoKeyword = true; ///< Titles tell how he feels about it.
    int difficultyOffsetToPropPoints = 3;
    ColorByTriggerDict colorByTriggerDict; ///< Goes before the next.
    ColorByEventDict colorByEventDict;
    Color defaultColor{0.5f, 0.5f, 0.5f, 1};

    static StoryMissionDesignSettings& Instance();

    int GetGoalPointsModifiedByEnergyPoints(int baseGoalPoints, int energyPoints) const
    {
        return energyModifyGoal && baseGoalPoints > 0 ? baseGoalPoints + energyPoints : baseGoalPoints;
    }
    int DifficultyToPropPoints(int difficulty) const { return difficulty + difficultyOffsetToPropPoints; }
    Color GetColor(const StoryMissionDesign& design) const;

private:
    DESCRIBE(StoryMissionDesignSettings, DataAsset,
        (energyModifyGoal, descAutoAddEnergyDecoKeyword, difficultyOffsetToPropPoints, colorByTriggerDict,
            colorByEventDict, defaultColor))
};

}
