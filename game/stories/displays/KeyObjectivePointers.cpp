// The ways in which the player is pointed at the props that his mission is about.
#include "framework/motion/spawning/AgentsSpawner.h"
#include "framework/wiring/TransitionManager.h"
#include "game/camera/focus/CameraPointOfInterest.h"
#include "game/common/graphics/SeeThroughEffect.h"
#include "game/entities/GameEntity.h"
#include "game/missions/hints/GameEntityObjectiveHintDisplayer.h"
#include "game/player/Player.h"
#include "game/player/Players.h"
#include "game/stories/displays/AgentOfAnyMission.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

namespace {

const GameEntityObjectives& KeyObjectivesOf(const MissionComposite* mission)
{
    static const GameEntityObjectives none;
    return mission ? mission->KeyObjectives() : none;
}

GameEntity* AchieverAt(const MissionComposite* mission, int index)
{
    const GameEntityObjectives& objectives = KeyObjectivesOf(mission);
    const bool isThere = index >= 0 && index < std::ssize(objectives) && objectives[index];
    return isThere ? objectives[index]->AchieverEntity() : nullptr;
}

}

/// Tells scenes in every frame which prop a key objective is.
class MissionCompositeKeyObjectiveInfoSync : public AgentBehaviour<StoryMission>
{
public:
    int objectiveIndex = 0;
    GameEntityEvent achieverEntity;
    TransformEvent achieverTransform; ///< Only while there is one.

    void OnFrame() override
    {
        const Ref<GameEntity> achiever = AchieverAt(Actor(), objectiveIndex);
        achieverEntity.Raise(achiever);
        if (achiever)
            achieverTransform.Raise(achiever->transform);
    }

    DESCRIBE(MissionCompositeKeyObjectiveInfoSync, AgentBehaviour<StoryMission>,
        (objectiveIndex, achieverEntity, achieverTransform))
};

/// Stays in the middle of a key objective's prop.
class MissionCompositeKeyObjectiveWaypoint : public AgentOfAnyMission<MissionComposite>
{
public:
    int objectiveIndex = 0;

    void OnFrame() override
    {
        if (GameEntity* achiever = AchieverAt(Actor(), objectiveIndex))
            transform->Position(achiever->PhysicsInfo().GetCachedColliderBounds(true).center);
    }

    DESCRIBE(MissionCompositeKeyObjectiveWaypoint, AgentOfAnyMission<MissionComposite>, (objectiveIndex))
};

/// Lets the key objectives be seen through whatever hides them.
class MissionCompositeKeyObjectivesSeeThrough : public AgentBehaviour<MissionComposite>
{
public:
    static constexpr const char* SeeThroughEffectLayerName = "mission_key_obj";

    SeeThroughEffect::EffectType seeThroughEffectType = SeeThroughEffect::EffectType::Transparent;
    bool seeThroughPlayerEntitiesOwner = true; ///< For a part of him, all of him.

    void SeeThrough()
    {
        lastSeeThroughKeyObjectivesCount = static_cast<int>(KeyObjectivesOf(Actor()).size());
        for (int i = 0; i < lastSeeThroughKeyObjectivesCount; ++i)
            if (SeeThroughEffect* effect = EffectOf(AchieverAt(Actor(), i))) {
                effect->SetEffect(SeeThroughEffectLayerName, seeThroughEffectType);
                lastSeeThroughEffects.push_back(effect);
            }
    }
    void ClearLastSeeThroughs()
    {
        for (SeeThroughEffect* effect : std::exchange(lastSeeThroughEffects, {}))
            if (effect)
                effect->RemoveEffect(SeeThroughEffectLayerName);
        lastSeeThroughKeyObjectivesCount = 0;
    }

    void OnEnable() override { SeeThrough(); }
    void OnDisable() override { ClearLastSeeThroughs(); }
    void OnFrame() override
    {
        if (std::ssize(KeyObjectivesOf(Actor())) != lastSeeThroughKeyObjectivesCount)
            Renew();
    }

private:
    void OnActorChanged(Ref<MissionComposite> previous) override
    {
        AgentBehaviour::OnActorChanged(previous);
        if (EnabledAndActive())
            Renew();
    }
    void Renew()
    {
        ClearLastSeeThroughs();
        SeeThrough();
    }
    SeeThroughEffect* EffectOf(GameEntity* entity) const
    {
        if (!entity)
            return nullptr;
        const Player* wearer =
            seeThroughPlayerEntitiesOwner ? Players::FindPlayerEntityOwner(entity) : nullptr;
        return wearer ? wearer->SeeThroughEffect() : entity->SeeThroughEffect();
    }

    std::vector<Ref<SeeThroughEffect>> lastSeeThroughEffects;
    int lastSeeThroughKeyObjectivesCount = 0;

    DESCRIBE(MissionCompositeKeyObjectivesSeeThrough, AgentBehaviour<MissionComposite>,
        (seeThroughEffectType, seeThroughPlayerEntitiesOwner), (SeeThrough, ClearLastSeeThroughs))
};

/// Keeps a label over each key objective; those that name one prop share theirs.
class StoryMissionKeyObjectiveHintsDisplayer : public AgentBehaviour<StoryMission>
{
public:
    using Requires = Classes<AgentsSpawner>;

    /// The first objective's label gives way to the count-down that is shown at the same prop.
    struct LogicForMissionDelayCompleteUi
    {
        bool hideMainObjectiveHint = true;
        Ref<TransitionManager> uiTransition;
        float delayToShowHintAfterUiOut = 5;

        DESCRIBE(LogicForMissionDelayCompleteUi, void,
            (hideMainObjectiveHint, uiTransition, delayToShowHintAfterUiOut))
    };

    std::vector<GameEntityObjective::Type> objectiveTypesToSpawn{GameEntityObjective::Type::Instance};
    bool excludeEmptyHint = true;
    LogicForMissionDelayCompleteUi logicForMissionDelayCompleteUi;

    AgentsSpawner* Spawner() const { return Get<AgentsSpawner>(); }
    void Clear() { Actor(nullptr); }

    void Spawn()
    {
        const GameEntityObjectives objectives = KeyObjectivesOf(Actor());
        lastSpawnObjectivesCount = objectives.size();
        GameEntityObjectives hinted;
        std::vector<GameEntityObjectives> others;
        for (const auto& objective : objectives) {
            if (!WantsHint(objective.get()))
                continue;
            const auto same = std::ranges::find_if(
                hinted, [&](const auto& earlier) { return objective->IsSameAndNotNullAs(earlier.get()); });
            if (same != hinted.end() && objective->ObjectiveType() == GameEntityObjective::Type::Instance) {
                others[same - hinted.begin()].push_back(objective);
            } else {
                hinted.push_back(objective);
                others.emplace_back();
            }
        }

        Spawner()->SpawnOnlyDifference<std::shared_ptr<GameEntityObjective>>(hinted);
        hintDisplayerForMainObjective = nullptr;
        for (const SceneObject* label : Spawner()->AgentSceneObjects()) {
            GameEntityObjectiveHintDisplayer* hint = label->Get<GameEntityObjectiveHintDisplayer>();
            const auto found = hint ? std::ranges::find(hinted, hint->Actor()) : hinted.end();
            if (found == hinted.end())
                continue;
            hint->SetOtherSameObjetives(others[found - hinted.begin()]);
            if (*found == objectives.front())
                hintDisplayerForMainObjective = hint;
        }
    }

    void OnEnable() override { Spawn(); }
    void OnFrame() override
    {
        if (KeyObjectivesOf(Actor()).size() != lastSpawnObjectivesCount)
            Spawn();
        GiveWayToCountDown();
    }

private:
    void OnActorChanged(Ref<StoryMission> previous) override
    {
        AgentBehaviour::OnActorChanged(previous);
        Spawn();
    }

    bool WantsHint(const GameEntityObjective* objective) const
    {
        return objective && std::ranges::count(objectiveTypesToSpawn, objective->ObjectiveType()) &&
            !(excludeEmptyHint && objective->HintText().empty());
    }

    void GiveWayToCountDown()
    {
        using Visibility = GameEntityHintDisplayer::VisibilityType;
        const LogicForMissionDelayCompleteUi& logic = logicForMissionDelayCompleteUi;
        if (!logic.uiTransition)
            return;
        if (!logic.uiTransition->IsStateOut())
            lastMissionDelayCompleteUiOutTime = Time::Now();
        const bool isLongGone =
            Time::Now() - lastMissionDelayCompleteUiOutTime > logic.delayToShowHintAfterUiOut;
        if (logic.hideMainObjectiveHint && hintDisplayerForMainObjective)
            hintDisplayerForMainObjective->Visibility(
                isLongGone ? Visibility::Auto : Visibility::ForceInvisible);
    }

    size_t lastSpawnObjectivesCount = 0;
    float lastMissionDelayCompleteUiOutTime = -999;
    Ref<GameEntityObjectiveHintDisplayer> hintDisplayerForMainObjective;

    DESCRIBE(StoryMissionKeyObjectiveHintsDisplayer, AgentBehaviour<StoryMission>,
        (objectiveTypesToSpawn, excludeEmptyHint, logicForMissionDelayCompleteUi), (Spawn, Clear))
};

/// Draws the camera toward the key objectives of the current mission, his own parts apart.
class StoryMissionKeyObjectiveCameraPointOfInterestsSpawner : public Component
{
public:
    Ref<CameraPointOfInterest> interestTemplate;

    void Spawn()
    {
        Clear();
        lastSpawnStoryMission = GameMissionController::MissionInScene();
        if (!interestTemplate)
            return;
        for (const auto& objective : KeyObjectivesOf(lastSpawnStoryMission))
            if (objective && objective->ObjectiveType() == GameEntityObjective::Type::Instance)
                if (GameEntity* prop = objective->AchieverEntity(); prop && !Players::IsPlayerEntity(prop))
                    interests.push_back(Instantiate(interestTemplate, prop->object));
    }
    void Clear()
    {
        lastSpawnStoryMission = nullptr;
        for (const CameraPointOfInterest* interest : std::exchange(interests, {}))
            if (interest)
                Destroy(interest->object);
    }

    void OnEnable() override { Spawn(); }
    void OnDisable() override { Clear(); }
    void OnFrame() override
    {
        if (!Same(lastSpawnStoryMission, Ref(GameMissionController::MissionInScene())))
            Spawn();
    }

private:
    Ref<StoryMission> lastSpawnStoryMission;
    std::vector<Ref<CameraPointOfInterest>> interests;

    DESCRIBE(
        StoryMissionKeyObjectiveCameraPointOfInterestsSpawner, Component, (interestTemplate), (Spawn, Clear))
};

}
