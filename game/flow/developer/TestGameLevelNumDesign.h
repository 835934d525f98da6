#pragma once
#include "game/Game.h"

namespace game {

class StoryMissionDesign;

/// Toolbox: Works out on paper how a story's numbers would run over some cards, for whoever balances it.
class TestGameLevelNumDesign : public DataAsset
{
public:
    struct PlayThrough
    {
        std::string name;
        std::vector<Ref<StoryMissionDesign>> playedMissionDesigns;

        DESCRIBE(PlayThrough, void, (name, playedMissionDesigns))
    };

    int maxGoalPoints = 10, maxTimePoints = 10, maxClockTimePoints = 10;
    int startEnergyPoints = 2, startPropsCount = 5;
    int constantPropsReward = 2;
    int propsRewardByDifficulty = 0; ///< For each point of energy that a card gives or takes.
    std::vector<PlayThrough> playThroughs;

    /// A line for each card, and one for the end.
    std::vector<std::string> SimulatePlay(const PlayThrough& playThrough) const;
    static int ClampEnergyPoints(int energy, int maxEnergy);
    std::string FormatGoalEnergyPoints(int goal, int energy, int maxEnergy) const;

    DESCRIBE(TestGameLevelNumDesign, DataAsset,
        (maxGoalPoints, maxTimePoints, maxClockTimePoints, startEnergyPoints, startPropsCount,
            constantPropsReward, propsRewardByDifficulty, playThroughs))
};

}
