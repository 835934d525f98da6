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
#include "game/stories/displays/StoryMissionKeyObjectiveHintsDisplayer.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

namespace {

// Gives null for an index outside the list, for an empty entry and for an objective that has no
// entity at the moment, so callers need just one check. With two objectives, 0 and 1 can give an
// entity, while -1 and 2 give null. std::ssize is signed, which keeps the comparison right for
// negative indices.
GameEntity* AchieverAt(const MissionComposite* mission, int index)
{
    const GameEntityObjectives& objectives = KeyObjectivesOf(mission);
    const bool isThere = index >= 0 && index < std::ssize(objectives) && objectives[index];
    return isThere ? objectives[index]->AchieverEntity() : nullptr;
}

}

/// Toolbox: Tells scenes in every frame which prop a key objective is.
class MissionCompositeKeyObjectiveInfoSync : public AgentBehaviour<StoryMission>
{
public:
    int objectiveIndex = 0;
    GameEntityEvent achieverEntity;
    TransformEvent achieverTransform; ///< Only while there is one.

    void OnFrame() override
    {
        const Ref<GameEntity> achiever = AchieverAt(Actor(), objectiveIndex);
        // Raised with null as well, so that listeners learn when the prop is gone.
        achieverEntity.Raise(achiever);
        if (achiever)
            achieverTransform.Raise(achiever->transform);
    }

    DESCRIBE(MissionCompositeKeyObjectiveInfoSync, AgentBehaviour<StoryMission>,
        (objectiveIndex, achieverEntity, achieverTransform))
};

/// Toolbox: Stays in the middle of a key objective's prop.
class MissionCompositeKeyObjectiveWaypoint : public AgentOfAnyMission<MissionComposite>
{
public:
    int objectiveIndex = 0;

    void OnFrame() override
    {
        // Takes the centre of the colliders, as the origin of a prop may lie at its edge. Without
        // a prop the waypoint stays where it was last.
        if (GameEntity* achiever = AchieverAt(Actor(), objectiveIndex))
            transform->Position(achiever->PhysicsInfo().GetCachedColliderBounds(true).center);
    }

    DESCRIBE(MissionCompositeKeyObjectiveWaypoint, AgentOfAnyMission<MissionComposite>, (objectiveIndex))
};

/// Lets the key objectives be seen through whatever hides them.
class MissionCompositeKeyObjectivesSeeThrough : public AgentBehaviour<MissionComposite>
{
public:
    // Setting and removing must name the same layer, or the effect would stay on the prop.
    static constexpr const char* SeeThroughEffectLayerName = "mission_key_obj";

    SeeThroughEffect::EffectType seeThroughEffectType = SeeThroughEffect::EffectType::Transparent;
    bool seeThroughPlayerEntitiesOwner = true; ///< For a part of him, all of him.

    // Adds to the list of effects without emptying it, so whoever calls this again has to call
    // ClearLastSeeThroughs first, as Renew does.
    void SeeThrough()
    {
        // Counts the objectives, not the effects found. If one of three objectives has no entity,
        // this is 3 while the list holds 2. OnFrame compares it with the 3 objectives and leaves
        // things alone; compared with the list, it would renew them in every frame.
        lastSeeThroughKeyObjectivesCount = static_cast<int>(KeyObjectivesOf(Actor()).size());
        for (int i = 0; i < lastSeeThroughKeyObjectivesCount; ++i)
            if (SeeThroughEffect* effect = EffectOf(AchieverAt(Actor(), i))) {
                effect->SetEffect(SeeThroughEffectLayerName, seeThroughEffectType);
                lastSeeThroughEffects.push_back(effect);
            }
    }
    void ClearLastSeeThroughs()
    {
        // The list is emptied before the loop, so a second call finds nothing to remove. An effect
        // may have gone together with its entity, hence the check.
        for (SeeThroughEffect* effect : std::exchange(lastSeeThroughEffects, {}))
            if (effect)
                effect->RemoveEffect(SeeThroughEffectLayerName);
        lastSeeThroughKeyObjectivesCount = 0;
    }

    void OnEnable() override { SeeThrough(); }
    void OnDisable() override { ClearLastSeeThroughs(); }
    void OnFrame() override
    {
        // Setting the effects again is left to the moment when the number of key objectives
        // changes.
        if (std::ssize(KeyObjectivesOf(Actor())) != lastSeeThroughKeyObjectivesCount)
            Renew();
    }

private:
    void OnActorChanged(Ref<MissionComposite> previous) override
    {
        AgentBehaviour::OnActorChanged(previous);
        // While this is disabled no effect may be set. OnEnable will do it for whatever actor
        // there is by then.
        if (EnabledAndActive())
            Renew();
    }
    void Renew()
    {
        ClearLastSeeThroughs();
        SeeThrough();
    }
    // A part that belongs to a player gives the effect of the whole player if
    // seeThroughPlayerEntitiesOwner is on, and its own effect otherwise. No entity gives null,
    // which SeeThrough skips.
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

/// Draws the camera toward the key objectives of the current mission, his own parts apart.
class StoryMissionKeyObjectiveCameraPointOfInterestsSpawner : public Component
{
public:
    Ref<CameraPointOfInterest> interestTemplate;

    void Spawn()
    {
        // Has to come before the mission is remembered, because Clear also forgets it.
        Clear();
        // Remembered even if there is no template or nothing to point at. Otherwise OnFrame would
        // see a difference and spawn again in every frame.
        lastSpawnStoryMission = GameMissionController::MissionInScene();
        if (!interestTemplate)
            return;
        // Takes objectives of type Instance that have an entity now, and leaves out entities of
        // players, so that the camera isn't drawn to the player himself.
        for (const auto& objective : KeyObjectivesOf(lastSpawnStoryMission))
            if (objective && objective->ObjectiveType() == GameEntityObjective::Type::Instance)
                if (GameEntity* prop = objective->AchieverEntity(); prop && !Players::IsPlayerEntity(prop))
                    interests.push_back(Instantiate(interestTemplate, prop->object));
    }
    void Clear()
    {
        lastSpawnStoryMission = nullptr;
        // An interest may be gone before it is cleared, so each is checked before its object is
        // destroyed.
        for (const CameraPointOfInterest* interest : std::exchange(interests, {}))
            if (interest)
                Destroy(interest->object);
    }

    void OnEnable() override { Spawn(); }
    void OnDisable() override { Clear(); }
    void OnFrame() override
    {
        // Compares missions, not objectives: the interests are placed once for each mission and
        // stay until it changes, or until this is disabled.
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
