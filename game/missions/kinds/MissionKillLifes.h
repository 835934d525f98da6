#pragma once
#include "game/missions/Mission.h"
#include "game/missions/Wording.h"

namespace game {

/// Asks to end the lives of some props, perhaps by a certain other one. What is destroyed counts as killed.
class MissionKillLifes : public Mission
{
public:
    LocalizedText descriptionFormat; ///< {0} is the victim, {1} the killer and {2} the number of victims.
    bool logInfo = false;
    std::shared_ptr<GameEntityObjective> killerObjective;
    GameEntityObjectives lifeObjectives;

    void SetLifeObjectives(GameEntityObjectives value);
    void SetKillerObjective(std::shared_ptr<GameEntityObjective> value);
    const std::vector<Ref<GameEntity>>& LifeEntities() const { return lifeEntities; }
    /// Each becomes an objective.
    void LifeEntities(const std::vector<Ref<GameEntity>>& value);
    std::shared_ptr<GameEntityObjective> MainLifeEntityObjective() const;
    std::shared_ptr<GameEntityObjective> MainKillerEntityObjective() const;

    /// What has been eaten up won't live again.
    bool IsAccumulativeProgress() const override;
    bool CanConflictWithOtherMissions() const override { return false; }
    std::string Description() const override;
    std::vector<LocalizedText> GetAllLocalizedTexts() const override { return {descriptionFormat}; }

    void OnEnable() override;
    /// By now the objectives that follow a source have found it.
    void OnStart() override { GetLifeEntitiesFromLifeObjectives(); }
    void OnFrame() override;
    void OnDisable() override;

protected:
    float CalculateMissionCompleteProgress() override;
    GameEntityObjectives GetObjectives() const override;
    size_t DigestOfDetails() const override { return Digest(ownKillerOfVictims.Get(), lifeEntities.size()); }

private:
    void GetLifeEntitiesFromLifeObjectives();
    void UpdateKillerForLifes();
    void HandleDirectorStateBegin(int);

    std::vector<Ref<GameEntity>> lifeEntities;
    Ref<GameEntity> ownKillerOfVictims;

    DESCRIBE(MissionKillLifes, Mission, (descriptionFormat, logInfo, killerObjective, lifeObjectives),
        (MainLifeEntityObjective, MainKillerEntityObjective))
};

}
