/*
 * Measures how much life a group of victims has lost, and passes the wanted killer on to them. The
 * objectives are the source: GetLifeEntitiesFromLifeObjectives turns them into lifeEntities, which
 * the progress, the description and the frame update work on. That list is rebuilt when the
 * objectives are set, on start and when the director enters DoMission, so a change written
 * straight to lifeObjectives has no effect on it until then. Without a killer objective the data
 * flows the other way, and OnFrame reads from the victims who their killer is.
 */
#include "game/missions/kinds/MissionKillLifes.h"
#include "game/entities/GameEntity.h"
#include "game/flow/GameDirector.h"
#include "game/hashtags/HashtagStates.h"
#include "game/hashtags/life/LifeHashtagFunc.h"
#include "game/missions/Wording.h"
#include "game/missions/kinds/MissionKindDesign.h"

namespace game {

static bool Lives(GameEntity* entity) { return entity && entity->HashtagStates().LifeProgress() > 0; }

static LifeHashtagFunc* LifeOf(GameEntity* entity)
{
    return entity ? entity->TryGetHashtagFunction<LifeHashtagFunc>() : nullptr;
}

void MissionKillLifes::SetLifeObjectives(GameEntityObjectives value)
{
    lifeObjectives = std::move(value);
    GetLifeEntitiesFromLifeObjectives();
}

// Setting null also reaches the victims and clears the killer they hold.
void MissionKillLifes::SetKillerObjective(std::shared_ptr<GameEntityObjective> value)
{
    killerObjective = std::move(value);
    UpdateKillerForLifes();
}

void MissionKillLifes::LifeEntities(const std::vector<Ref<GameEntity>>& value)
{
    GameEntityObjectives victims;
    for (GameEntity* victim : value)
        victims.push_back(std::make_shared<GameEntityObjective>(victim));
    SetLifeObjectives(std::move(victims));
}

std::shared_ptr<GameEntityObjective> MissionKillLifes::MainLifeEntityObjective() const
{
    return lifeObjectives.empty() ? nullptr : lifeObjectives[0];
}

// Without a wanted killer, the one last read from the victims is named. That objective is made
// anew on each call, so its pointer can't serve as an identity.
std::shared_ptr<GameEntityObjective> MissionKillLifes::MainKillerEntityObjective() const
{
    return killerObjective ? killerObjective
                           : std::make_shared<GameEntityObjective>(ownKillerOfVictims.Get());
}

std::string MissionKillLifes::Description() const
{
    // The number counts the victims found, so objectives without an achiever are left out of it.
    return Filled(descriptionFormat, TitleOf(MainLifeEntityObjective()), TitleOf(MainKillerEntityObjective()),
        lifeEntities.size());
}

bool MissionKillLifes::IsAccumulativeProgress() const
{
    // The test for empty is needed because all_of is true for an empty list.
    return !lifeEntities.empty() && std::ranges::all_of(lifeEntities, LifeHashtagFunc::HasPerished);
}

float MissionKillLifes::CalculateMissionCompleteProgress()
{
    if (lifeEntities.empty())
        return 1;
    float left = 0; // Each blow and each bite counts.
    // A victim that is gone adds no life and so counts as killed. With two victims at 0.5 and 0,
    // left is 0.5 and the progress 1 - 0.5 / 2 = 0.75.
    for (GameEntity* victim : lifeEntities)
        left += victim ? victim->HashtagStates().LifeProgress() : 0;
    return 1 - left / static_cast<float>(lifeEntities.size());
}

GameEntityObjectives MissionKillLifes::GetObjectives() const
{
    GameEntityObjectives all = lifeObjectives;
    // The killer goes in front even if it is null; the erase below then removes it along with any
    // empty victims.
    all.insert(all.begin(), killerObjective);
    std::erase(all, nullptr);
    return all;
}

void MissionKillLifes::OnEnable()
{
    if (GameDirector* director = GameDirector::Instance())
        director->FiniteStateMachine().StateBegin.Add(this, &MissionKillLifes::HandleDirectorStateBegin);
}

void MissionKillLifes::OnDisable()
{
    // Object and method must match those given to Add in OnEnable, or the handler would stay
    // registered.
    if (GameDirector* director = GameDirector::Instance())
        director->FiniteStateMachine().StateBegin.Remove(this, &MissionKillLifes::HandleDirectorStateBegin);
}

void MissionKillLifes::HandleDirectorStateBegin(int)
{
    if (GameDirector::InstanceCurrentStateType() == GameDirectorStateType::DoMission)
        GetLifeEntitiesFromLifeObjectives();
}

void MissionKillLifes::GetLifeEntitiesFromLifeObjectives()
{
    // The list is rebuilt from nothing, so repeated calls don't add a victim twice.
    lifeEntities.clear();
    for (const auto& objective : lifeObjectives)
        if (GameEntity* victim = AchieverOf(objective))
            lifeEntities.push_back(victim);
    // Without a killer objective the victims keep the killer they have; updating here would
    // overwrite it with null.
    if (killerObjective)
        UpdateKillerForLifes();
}

void MissionKillLifes::UpdateKillerForLifes()
{
    GameEntity* killer = AchieverOf(killerObjective);
    for (GameEntity* victim : lifeEntities)
        if (LifeHashtagFunc* life = LifeOf(victim))
            life->KillerEntity(killer);
    if (logInfo)
        Log::Info(this, "Update killer entity: {0}", killer);
}

void MissionKillLifes::OnFrame()
{
    Mission::OnFrame();
    // Only living victims are read, so the killer last seen stays known after the last of them
    // dies. If several live, the last in the list decides.
    for (GameEntity* victim : lifeEntities)
        if (const LifeHashtagFunc* life = Lives(victim) ? LifeOf(victim) : nullptr)
            ownKillerOfVictims = life->KillerEntity();
}

class MissionKillLifesDesign : public MissionKindDesign<MissionKillLifes>
{
public:
    GameEntityObjectiveDesigns objectiveDesigns; ///< Of several, the first is the killer.
    LocalizedText overrideDescriptionFormat;

    // No objective fields are handed to the base, since the list here varies in length; the
    // overrides below stand in for them.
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
        // The killer is not counted as a victim: 3 designs give 2, while 1 gives 1 and none gives
        // 0.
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
        // As an offset this is 1 or 0: of three objectives the first is the killer and the other
        // two are victims, while a single one is a victim.
        const bool hasKiller = several->objectives.size() > 1;
        // The field is written directly, as SetKillerObjective would change the victims at once.
        // It must be set before SetLifeObjectives, which passes it on to them.
        mission.killerObjective = hasKiller ? several->objectives[0] : nullptr;
        mission.lifeObjectives.assign(several->objectives.begin() + hasKiller, several->objectives.end());
        // Props save their killer, so a mere test must not tell them of one.
        if (!forDesignTest)
            mission.SetLifeObjectives(mission.lifeObjectives);
    }

    DESCRIBE(MissionKillLifesDesign, MissionKindDesign, (objectiveDesigns, overrideDescriptionFormat))
};

}
