#include "game/entities/GameEntity.h"
#include "game/flow/GameDirector.h"
#include "game/hashtags/HashtagStates.h"
#include "game/hashtags/life/LifeHashtagFunc.h"
#include "game/house/Logging.h"
#include "game/missions/Wording.h"
#include "game/missions/kinds/MissionKindDesign.h"

namespace game {

/// Asks to end the lives of some props, perhaps by a certain other one. What is destroyed counts as killed.
class MissionKillLifes : public Mission
{
public:
    LocalizedText descriptionFormat; ///< {0} is the victim, {1} the killer and {2} the number of victims.
    bool logInfo = false;
    std::shared_ptr<GameEntityObjective> killerObjective;
    GameEntityObjectives lifeObjectives;

    void SetLifeObjectives(GameEntityObjectives value)
    {
        lifeObjectives = std::move(value);
        GetLifeEntitiesFromLifeObjectives();
    }
    void SetKillerObjective(std::shared_ptr<GameEntityObjective> value)
    {
        killerObjective = std::move(value);
        UpdateKillerForLifes();
    }
    std::shared_ptr<GameEntityObjective> MainLifeEntityObjective() const
    {
        return lifeObjectives.empty() ? nullptr : lifeObjectives[0];
    }
    std::shared_ptr<GameEntityObjective> MainKillerEntityObjective() const
    {
        return killerObjective ? killerObjective
                               : std::make_shared<GameEntityObjective>(ownKillerOfVictims.Get());
    }

    bool IsAccumulativeProgress() const override { return false; }
    bool CanConflictWithOtherMissions() const override { return false; }
    std::string Description() const override
    {
        return Filled(descriptionFormat, TitleOf(MainLifeEntityObjective()),
            TitleOf(MainKillerEntityObjective()), lifeEntities.size());
    }
    std::vector<LocalizedText> GetAllLocalizedTexts() const override { return {descriptionFormat}; }

    void OnEnable() override
    {
        if (GameDirector* director = GameDirector::Instance())
            director->FiniteStateMachine().StateBegin.Add(this, &MissionKillLifes::HandleDirectorStateBegin);
    }
    /// By now the objectives that follow a source have found it.
    void OnStart() override { GetLifeEntitiesFromLifeObjectives(); }
    void OnFrame() override;
    void OnDisable() override
    {
        if (GameDirector* director = GameDirector::Instance())
            director->FiniteStateMachine().StateBegin.Remove(
                this, &MissionKillLifes::HandleDirectorStateBegin);
    }

protected:
    float CalculateMissionCompleteProgress() override
    {
        const float killed = std::ranges::count_if(lifeEntities, std::not_fn(Lives));
        return lifeEntities.empty() ? 1 : killed / static_cast<float>(lifeEntities.size());
    }
    GameEntityObjectives GetObjectives() const override
    {
        GameEntityObjectives all = lifeObjectives;
        if (killerObjective)
            all.insert(all.begin(), killerObjective);
        return all;
    }

private:
    static bool Lives(GameEntity* entity) { return entity && entity->HashtagStates().LifeProgress() > 0; }
    static LifeHashtagFunc* LifeOf(GameEntity* entity)
    {
        return entity ? entity->TryGetHashtagFunction<LifeHashtagFunc>() : nullptr;
    }
    void GetLifeEntitiesFromLifeObjectives();
    void UpdateKillerForLifes();
    void HandleDirectorStateBegin(int)
    {
        if (GameDirector::InstanceCurrentStateType() == GameDirectorStateType::DoMission)
            GetLifeEntitiesFromLifeObjectives();
    }

    std::vector<Ref<GameEntity>> lifeEntities;
    Ref<GameEntity> ownKillerOfVictims;

    DESCRIBE(MissionKillLifes, Mission, (descriptionFormat, logInfo, killerObjective, lifeObjectives))
};

void MissionKillLifes::GetLifeEntitiesFromLifeObjectives()
{
    lifeEntities.clear();
    for (const auto& objective : lifeObjectives)
        if (GameEntity* victim = AchieverOf(objective))
            lifeEntities.push_back(victim);
    if (killerObjective)
        UpdateKillerForLifes();
}

void MissionKillLifes::UpdateKillerForLifes()
{
    GameEntity* killer = AchieverOf(killerObjective);
    for (GameEntity* victim : lifeEntities)
        if (LifeHashtagFunc* life = LifeOf(victim))
            life->KillerEntity(killer);
    LogDetail(this, "Update killer entity: {0}", killer);
}

void MissionKillLifes::OnFrame()
{
    Mission::OnFrame();
    for (GameEntity* victim : lifeEntities)
        if (const LifeHashtagFunc* life = Lives(victim) ? LifeOf(victim) : nullptr)
            ownKillerOfVictims = life->KillerEntity();
}

class MissionKillLifesDesign : public MissionKindDesign<MissionKillLifes>
{
public:
    GameEntityObjectiveDesigns objectiveDesigns; ///< Of several, the first is the killer.
    LocalizedText overrideDescriptionFormat;

    MissionKillLifesDesign() : MissionKindDesign(&overrideDescriptionFormat) {}

    bool IgnoresProgressInDesignTest() const override { return true; }
    GameEntityObjectiveDesigns ObjectiveDesigns() const override { return objectiveDesigns; }
    void ObjectiveDesigns(const GameEntityObjectiveDesigns& value) override { objectiveDesigns = value; }
    MissionDesignChoices GetAllDesignChoices() const override
    {
        return MissionDesignChoiceOfObjectives::CreateFromObjectiveDesigns(objectiveDesigns);
    }
    std::vector<std::string> GetBonusToStringForStoryTextParams() const override
    {
        return {ToText(objectiveDesigns.size() - (objectiveDesigns.size() > 1))};
    }

protected:
    const LocalizedText& DefaultFormat(const MissionKillLifes& kind) const override
    {
        return kind.descriptionFormat;
    }
    void SetupMissionByDesignChoice(
        MissionKillLifes& mission, const MissionDesignChoice& choice, bool forDesignTest) override
    {
        mission.descriptionFormat = DescriptionFormat();
        mission.OverrideProgress(forDesignTest ? 0 : -1);
        const auto* several = dynamic_cast<const MissionDesignChoiceOfObjectives*>(&choice);
        if (!several || several->objectives.empty())
            return;
        const bool hasKiller = several->objectives.size() > 1;
        mission.killerObjective = hasKiller ? several->objectives[0] : nullptr;
        mission.lifeObjectives.assign(several->objectives.begin() + hasKiller, several->objectives.end());
        // Props save their killer, so a mere test must not tell them of one.
        if (!forDesignTest)
            mission.SetLifeObjectives(mission.lifeObjectives);
    }

    DESCRIBE(MissionKillLifesDesign, MissionKindDesign, (objectiveDesigns, overrideDescriptionFormat))
};

}
