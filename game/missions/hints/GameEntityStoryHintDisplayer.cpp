/*
 * Puts a label with its story on each storied prop and shows these labels only in certain phases
 * of the game. The controller gathers the props again after the opening, on entering a room and on
 * a confirmed placement, and the spawner adjusts the labels to match. Every frame it then forces
 * all of them visible or invisible together, according to the director's phase and the decoration
 * screen. That switch also changes each label's digest, which is what makes it read the prop's
 * description anew.
 */
#include "framework/motion/spawning/AgentsSpawner.h"
#include "framework/wiring/Messenger.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/flow/DecoUI.h"
#include "game/flow/GameDirector.h"
#include "game/flow/GameSceneController.h"
#include "game/flow/StoryGameUiLocator.h"
#include "game/flow/TempGameData.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/missions/Wording.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "game/stories/Story.h"

namespace game {

/// The label that tells which parts a prop has played.
class GameEntityStoryHintDisplayer : public AgentBehaviour<GameEntity, GameEntityHintDisplayer>
{
public:
    GameEntity* TargetGameEntity() const override { return actor; }
    std::string GetHintText() const override { return actor ? actor->Description() : ""; }
    bool GetShouldDisplay() const override { return true; }

protected:
    // Plays are recorded while these labels are hidden, so each time that they come is soon enough.
    size_t DigestOfText() const override { return Digest(visibility); }
    void OnActorChanged(Ref<GameEntity> previous) override
    {
        AgentBehaviour::OnActorChanged(previous);
        // Refreshes at once, so the label does not show the previous prop's text until its next
        // frame.
        UpdateDisplay();
    }

    DESCRIBE(GameEntityStoryHintDisplayer, AgentBehaviour, ())
};

/// Keeps such a label over each prop of the room that has a story, and shows them when the player is at
/// leisure.
class GameEntityStoryHintDisplayersController : public Component
{
public:
    using Requires = Classes<AgentsSpawner>;

    bool onlyPlaceables = true;
    std::vector<GameDirectorStateType> forceVisibleDirectorStates;
    // These phases count only once the current story is completed, whereas those in the list above
    // count at any time.
    std::vector<GameDirectorStateType> forceVisibleDirectorStatesAfterStoryCompleted{
        GameDirectorStateType::DoMission};
    std::vector<DecoUI::ActionType> forceVisibleDecoActions{DecoUI::ActionType::None};

    AgentsSpawner* Spawner() const { return Get<AgentsSpawner>(); }
    void Respawn();
    // An empty list leaves the spawner no entity to keep a label for.
    void Clear() { SpawnFor({}); }

    void OnEnable() override
    {
        Messenger::AddListener(
            RoomStorage::MessageRoomIn, {this, &GameEntityStoryHintDisplayersController::Respawn});
        // The placer may not exist yet at this point, which is why the opening routine tries
        // again.
        ListenToPlacer();
    }
    void OnStart() override { StartRoutine("Begin", RespawnAfterOpening()); }
    void OnFrame() override;
    void OnDisable() override
    {
        Messenger::RemoveListener(
            RoomStorage::MessageRoomIn, {this, &GameEntityStoryHintDisplayersController::Respawn});
        placements.reset();
    }

private:
    Routine RespawnAfterOpening()
    {
        // Waits frame by frame until the opening is over before the first labels are spawned.
        while (GameSceneController::InstanceCurrentStateType() == GameSceneController::StateTypes::Opening)
            co_await NextFrame();
        ListenToPlacer();
        Respawn();
    }
    void ListenToPlacer()
    {
        // The routine may get here when the component is no longer enabled, and subscribing then
        // would undo what OnDisable released. The token sits in a single field, so listening again
        // replaces the earlier subscription.
        if (PropPlacer* placer = Enabled() ? PropPlacer::Instance() : nullptr)
            placements = placer->onConfirmed.Add([this](bool) { Respawn(); });
    }
    void SpawnFor(const std::vector<Ref<GameEntity>>& entities);
    bool AreLabelsWanted() const;

    std::vector<Ref<GameEntityStoryHintDisplayer>> hintDisplayers;
    EventToken placements;

    DESCRIBE(GameEntityStoryHintDisplayersController, Component,
        (onlyPlaceables, forceVisibleDirectorStates, forceVisibleDirectorStatesAfterStoryCompleted,
            forceVisibleDecoActions),
        (Respawn, Clear))
};

void GameEntityStoryHintDisplayersController::Respawn()
{
    std::vector<Ref<GameEntity>> storied;
    // Fixtures are left out unless onlyPlaceables is off, and a prop without a story gets no label
    // at all.
    for (GameEntity* entity : GameEntityStorage::ActiveAll())
        if (entity && (entity->IsPlaceable() || !onlyPlaceables) && entity->HasStory())
            storied.push_back(entity);
    SpawnFor(storied);
}

void GameEntityStoryHintDisplayersController::SpawnFor(const std::vector<Ref<GameEntity>>& entities)
{
    Spawner()->SpawnOnlyDifference<GameEntity>(entities);
    // The spawner may have added and removed labels, so the list is rebuilt from what it now
    // holds. An object lacking the component can leave a null entry, which OnFrame skips.
    hintDisplayers.clear();
    for (const SceneObject* label : Spawner()->AgentSceneObjects())
        if (label)
            hintDisplayers.push_back(label->Get<GameEntityStoryHintDisplayer>());
}

bool GameEntityStoryHintDisplayersController::AreLabelsWanted() const
{
    if (!GameDirector::Instance())
        return false;
    const GameDirectorStateType phase = GameDirector::InstanceCurrentStateType();
    // The story is asked for only in a phase of the second list, so a current story has to exist
    // in those phases. By default, DoMission shows the labels once that story is completed and
    // hides them before.
    if (std::ranges::count(forceVisibleDirectorStates, phase) ||
        (std::ranges::count(forceVisibleDirectorStatesAfterStoryCompleted, phase) &&
            TempGameData::CurrentStory()->IsCompleted()))
        return true;
    const DecoUI* screen = StoryGameUiLocator::DecoUI();
    // While decorating, a missing screen counts as leisure. With a screen, its current action must
    // be in the list, by default None, so the labels hide as soon as he starts another action.
    return phase == GameDirectorStateType::Deco &&
        (!screen || std::ranges::count(forceVisibleDecoActions, screen->CurrentAction()));
}

void GameEntityStoryHintDisplayersController::OnFrame()
{
    using enum GameEntityHintDisplayer::VisibilityType;
    // The empty test comes first, so the game's state is not queried when there is nothing to
    // show.
    const bool areWanted = !hintDisplayers.empty() && AreLabelsWanted();
    for (GameEntityStoryHintDisplayer* label : hintDisplayers)
        if (label)
            label->Visibility(areWanted ? ForceVisible : ForceInvisible);
}

}
