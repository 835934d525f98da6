/*
 * Turns changes of the player's energy and of the game director's state into the bound events
 * onPlayerNap, onMissionRestWin and onMissionGoalWin. Listen adds the handlers on enable and
 * removes them on disable; each handler then looks up the present state itself, as it ignores the
 * values the event hands over. Tell raises the event and, if wanted, logs its name.
 */
#include "game/stores/achievements/PlatformUserStatsUpdaterInGame.h"
#include "game/flow/GameDirector.h"
#include "game/player/vitals/PlayerEnergy.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/play/GameMissionController.h"

namespace game {

static const PlayerEnergy* EnergyOfPlayer()
{
    return Player::Instance() ? Player::Instance()->Energy() : nullptr;
}

void PlatformUserStatsUpdaterInGame::Listen(bool listens)
{
    // Adding and removing share one path, so the same handler is removed that was added.
    const auto change = [&](auto& event, auto handler) {
        listens ? event.Add(this, handler) : event.Remove(this, handler);
    };
    if (const PlayerEnergy* energy = EnergyOfPlayer(); energy && energy->isExhausted)
        change(energy->isExhausted->ValueAsFloatChanged, &PlatformUserStatsUpdaterInGame::OnExhaustedChanged);
    if (const GameDirector* director = GameDirector::Instance())
        change(director->FiniteStateMachine().StateChange,
            &PlatformUserStatsUpdaterInGame::OnDirectorStateChanged);
}

void PlatformUserStatsUpdaterInGame::OnExhaustedChanged(NumberBehaviour*, float)
{
    const PlayerEnergy* energy = EnergyOfPlayer();
    if (energy && Player::Instance()->Controllable() && energy->IsNapExhausted())
        Tell(onPlayerNap, "onPlayerNap");
}

void PlatformUserStatsUpdaterInGame::OnDirectorStateChanged(int, int)
{
    const StoryMissionDesign* design = GameMissionController::DesignInScene();
    // The design is tested before Win(), so without a mission in the scene the controller isn't
    // asked.
    if (GameDirector::InstanceCurrentStateType() != GameDirectorStateType::MissionComplete || !design ||
        !GameMissionController::Instance()->Win())
        return;
    if (design->EventType() == StoryMissionDesignEventType::Energy)
        Tell(onMissionRestWin, "onMissionRestWin");
    else if (design->EventType() == StoryMissionDesignEventType::Goal)
        Tell(onMissionGoalWin, "onMissionGoalWin");
}

void PlatformUserStatsUpdaterInGame::Tell(const BoundEvent<>& event, const char* name) const
{
    event.Raise();
    if (logInfo)
        Log::Info(this, name);
}

}
