/*
 * Turns the objectives that a mission names into labels. Spawn() picks those that want one, folds
 * together those at the same prop, hands the rest to AgentsSpawner and then gives each label the
 * objectives folded into it. OnFrame() spawns again when the number of named objectives has
 * changed. Then it moves labels to doors and hides the first one beside the count-down. Both of
 * these steps set the label's Visibility, so for the first label the later step decides.
 */
#pragma once
#include "engine/physics/Collider.h"
#include "framework/motion/spawning/AgentsSpawner.h"
#include "framework/wiring/TransitionManager.h"
#include "game/camera/focus/CameraPointOfInterest.h"
#include "game/common/graphics/SeeThroughEffect.h"
#include "game/entities/GameEntity.h"
#include "game/entities/sensing/GameEntityWaypoint.h"
#include "game/missions/hints/GameEntityObjectiveHintDisplayer.h"
#include "game/player/Player.h"
#include "game/player/Players.h"
#include "game/props/ChangeRoomTrigger.h"
#include "game/stories/displays/AgentOfAnyMission.h"
#include "game/stories/displays/WaysToRooms.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

inline const GameEntityObjectives& KeyObjectivesOf(const MissionComposite* mission)
{
    // It is handed out by reference, so it has to outlive the call; a plain local would be gone by
    // then.
    static const GameEntityObjectives none;
    return mission ? mission->KeyObjectives() : none;
}

/// Keeps a label over each key objective, or over all that the mission names; those that name one prop share
/// theirs.
class StoryMissionKeyObjectiveHintsDisplayer : public AgentBehaviour<MissionComposite>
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
    // An objective whose HintText() is empty then gets no label at all, instead of a blank one.
    bool excludeEmptyHint = true;
    bool onlyKeyObjectives = true; ///< Otherwise all that its lines speak of.
    /// What is still asked for in another room has its label at the way there.
    bool leadsThroughDoors = false;
    LogicForMissionDelayCompleteUi logicForMissionDelayCompleteUi;

    AgentsSpawner* Spawner() const { return Get<AgentsSpawner>(); }
    // Labels aren't removed here by hand: without a mission NamedObjectives() is empty, so Spawn()
    // has nothing left to label.
    void Clear() { Actor(nullptr); }

    void Spawn()
    {
        const GameEntityObjectives objectives = NamedObjectives();
        // Counted before any are sorted out, since OnFrame() compares it with the unsorted list.
        // With the number of labels here, one unwanted objective would make it spawn every frame.
        lastSpawnObjectivesCount = objectives.size();
        // Both lists go by the same index. For A and B at one prop and C at another, all of type
        // Instance, hinted becomes A, C and others becomes {B}, {}.
        GameEntityObjectives hinted;
        std::vector<GameEntityObjectives> others;
        for (const auto& objective : objectives) {
            if (!WantsHint(objective.get()))
                continue;
            const auto same = std::ranges::find_if(
                hinted, [&](const auto& earlier) { return objective->IsSameAndNotNullAs(earlier.get()); });
            // Folding is for the type Instance alone; an objective of another type keeps its own
            // label even where an earlier one is the same.
            if (same != hinted.end() && objective->ObjectiveType() == GameEntityObjective::Type::Instance) {
                others[same - hinted.begin()].push_back(objective);
            } else {
                hinted.push_back(objective);
                others.emplace_back();
            }
        }

        Spawner()->SpawnOnlyDifference<std::shared_ptr<GameEntityObjective>>(hinted);
        // The label found last time may be gone or stand for something else now. It stays null if
        // the first objective wants no label.
        hintDisplayerForMainObjective = nullptr;
        for (const SceneObject* label : Spawner()->AgentSceneObjects()) {
            GameEntityObjectiveHintDisplayer* hint = label->Get<GameEntityObjectiveHintDisplayer>();
            // Labels are matched by the objective they show, not by their order; one whose
            // objective isn't in hinted is passed over.
            const auto found = hint ? std::ranges::find(hinted, hint->Actor()) : hinted.end();
            if (found == hinted.end())
                continue;
            hint->SetOtherSameObjetives(others[found - hinted.begin()]);
            // With no objectives hinted is empty too, so the loop has gone on before front() could
            // be asked of an empty list.
            if (*found == objectives.front())
                hintDisplayerForMainObjective = hint;
        }
    }

    void OnEnable() override { Spawn(); }
    void OnFrame() override
    {
        // Comes before the other two steps, so that they work on the labels of this frame.
        if (NamedObjectives().size() != lastSpawnObjectivesCount)
            Spawn();
        if (leadsThroughDoors)
            LeadThroughDoors();
        GiveWayToCountDown();
    }

private:
    void OnActorChanged(Ref<MissionComposite> previous) override
    {
        AgentBehaviour::OnActorChanged(previous);
        Spawn();
    }

    const GameEntityObjectives& NamedObjectives() const
    {
        // Without a mission it takes the first way also when all objectives are wanted, because
        // KeyObjectivesOf() copes with null and Objectives() could not be asked.
        return onlyKeyObjectives || !Actor() ? KeyObjectivesOf(Actor()) : Actor()->Objectives();
    }

    static bool Names(const Mission& line, const GameEntityObjective& objective)
    {
        return std::ranges::any_of(
            line.Objectives(), [&](const auto& named) { return objective.IsSameAndNotNullAs(named.get()); });
    }
    /// Whether a line of the mission speaks of it, and not as of a part of him.
    bool IsNamed(const GameEntityObjective& objective) const
    {
        // Actor() isn't tested here. Spawn() asks only about entries of NamedObjectives(), and
        // without a mission there are none.
        return !Players::IsPlayerEntity(objective.AchieverEntity()) &&
            std::ranges::any_of(
                Actor()->Missions(), [&](const Mission* child) { return child && Names(*child, objective); });
    }
    bool IsStillAskedFor(const GameEntityObjective& objective) const
    {
        // One unfinished line that names it is enough: if two lines name the same prop and one is
        // completed, it is still asked for.
        return Actor() && std::ranges::any_of(Actor()->Missions(), [&](const Mission* child) {
            return child && !child->HasCompleted() && Names(*child, objective);
        });
    }

    bool WantsHint(const GameEntityObjective* objective) const
    {
        // Null is ruled out first, as the other tests look into the objective. An empty
        // objectiveTypesToSpawn leaves no labels.
        return objective && (onlyKeyObjectives || IsNamed(*objective)) &&
            std::ranges::count(objectiveTypesToSpawn, objective->ObjectiveType()) &&
            !(excludeEmptyHint && objective->HintText().empty());
    }

    void LeadThroughDoors()
    {
        using Visibility = GameEntityHintDisplayer::VisibilityType;
        for (const SceneObject* label : Spawner()->AgentSceneObjects()) {
            GameEntityObjectiveHintDisplayer* hint = label->Get<GameEntityObjectiveHintDisplayer>();
            GameEntity* target = hint ? hint->TargetGameEntity() : nullptr;
            if (!target || !hint->gameEntityWaypoint)
                continue;
            // No exit comes back in three cases: it is no longer asked for, its room is the one he
            // is in, or no door leads there. The label then stays with its target.
            const ChangeRoomTrigger* exit =
                IsStillAskedFor(*hint->Actor()) ? waysToRooms.To(target->OwnerRoom()) : nullptr;
            // The waypoint is switched off while its position is set from here, and on again as
            // soon as there is no exit to show.
            hint->gameEntityWaypoint->Enabled(!exit);
            if (exit)
                hint->gameEntityWaypoint->transform->Position(exit->Get<Collider>()->Bounds().center);
            hint->Visibility(exit ? Visibility::ForceVisible : Visibility::Auto);
        }
    }

    void GiveWayToCountDown()
    {
        using Visibility = GameEntityHintDisplayer::VisibilityType;
        const LogicForMissionDelayCompleteUi& logic = logicForMissionDelayCompleteUi;
        if (!logic.uiTransition)
            return;
        // As long as the transition is not out the time keeps moving along, so the wait begins
        // when it has gone out.
        if (!logic.uiTransition->IsStateOut())
            lastMissionDelayCompleteUiOutTime = Time::Now();
        // If it was last seen at 20 seconds and the delay is 5, the label stays hidden up to 25
        // and is left to itself after that.
        const bool isLongGone =
            Time::Now() - lastMissionDelayCompleteUiOutTime > logic.delayToShowHintAfterUiOut;
        if (logic.hideMainObjectiveHint && hintDisplayerForMainObjective)
            hintDisplayerForMainObjective->Visibility(
                isLongGone ? Visibility::Auto : Visibility::ForceInvisible);
    }

    size_t lastSpawnObjectivesCount = 0;
    // Far enough back that a count-down which was never shown holds nothing up: at time 0 already
    // 999 seconds have passed, more than the usual delay of 5.
    float lastMissionDelayCompleteUiOutTime = -999;
    Ref<GameEntityObjectiveHintDisplayer> hintDisplayerForMainObjective;
    WaysToRooms waysToRooms;

    DESCRIBE(StoryMissionKeyObjectiveHintsDisplayer, AgentBehaviour<MissionComposite>,
        (objectiveTypesToSpawn, excludeEmptyHint, onlyKeyObjectives, leadsThroughDoors,
            logicForMissionDelayCompleteUi),
        (Spawn, Clear))
};

}
