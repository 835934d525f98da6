#pragma once
#include "game/missions/MissionComposite.h"
#include "game/stories/play/EndingShow.h"

namespace framework {
class IntBehaviour;
}

namespace game {

class BossPlay;
class BossPlayer;
class StoryMissionActing;
class StoryMissionActingsController;

/// The mission of one card: its children, what it pays, and the story and bosses around it.
class StoryMission : public MissionComposite
{
public:
    using Actings = std::vector<std::shared_ptr<StoryMissionActing>>;
    using BossPlayList = std::vector<std::shared_ptr<BossPlay>>;

    Ref<IntBehaviour> difficulty, baseGoalPoints, goalPoints, energyPoints, propPoints;
    LocalizedText storyFormat; ///< Its places are the key objectives.
    Actings startActings;
    BossPlayList bossPlays;
    Actings endActings;
    EndingShow winEndingShow, loseEndingShow;

    // A number that the template lacks reads 0.
    int Difficulty() const;
    void Difficulty(int value);
    int BaseGoalPoints() const;
    void BaseGoalPoints(int value);
    int GoalPoints() const;
    void GoalPoints(int value);
    int EnergyPoints() const;
    void EnergyPoints(int value);
    int PropPoints() const;
    void PropPoints(int value);
    bool HasGivenReward() const { return hasGivenReward; }
    void HasGivenReward(bool value) { hasGivenReward = value; }

    /// None for a wrong index, as is the next.
    std::shared_ptr<GameEntityObjective> KeyObjectiveAt(int index) const;
    GameEntity* KeyAchieverAt(int index) const;

    game::BossPlayer* BossPlayer();
    StoryMissionActingsController* ActingsController();
    const BossPlayList& BossPlays() const { return bossPlays; }
    void BossPlays(BossPlayList value) { bossPlays = std::move(value); }
    bool HasBoss() const { return !bossPlays.empty(); }
    bool IsPlayingBoss();
    void RemoveAllBossPlays() { bossPlays.clear(); }

    /// Called again during a boss, it turns the win into giving up.
    void Complete() override;

    std::string FormatStory(bool includeEnding) const;
    static std::string FormatStory(const std::string& storyFormat, const std::string& storyEndingFormat,
        const std::vector<std::shared_ptr<GameEntityObjective>>& keyObjectives, bool includeEnding);
    /// A part that can't be filled is left out, with a warning.
    static std::string FormatStory(const std::string& storyFormat, const std::string& storyEndingFormat,
        const std::vector<std::string>& stringParams, bool includeEnding);

private:
    Ref<game::BossPlayer> bossPlayer;
    Ref<StoryMissionActingsController> actingsController;
    bool hasGivenReward = false;

    DESCRIBE(StoryMission, MissionComposite,
        (difficulty, baseGoalPoints, goalPoints, energyPoints, propPoints, storyFormat, startActings,
            bossPlays, endActings, winEndingShow, loseEndingShow),
        (RemoveAllBossPlays, (void(bool))HasGivenReward, HasBoss))
};

}
