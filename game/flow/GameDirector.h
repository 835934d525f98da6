#pragma once
#include "framework/wiring/states/EnumGoFsmController.h"
#include "game/flow/GameDirectorStateType.h"

namespace game {

class GameMissionPreparer;
class HouseTreasureSpawner;

/// Leads through the day: decorating, choosing a card, preparing, playing and completing it. The scene moves
/// it on. Those who listen to its `FiniteStateMachine` are told ids of objects, and ask `CurrentStateType`,
/// which is the new phase by then.
class GameDirector : public EnumGoFsmController<GameDirectorStateType>
{
public:
    Ref<GameMissionPreparer> preparer;
    Ref<HouseTreasureSpawner> treasureSpawner;

    static GameDirector* Instance();
    /// DoMission in a scene without a director, so that everything there behaves as in play.
    static GameDirectorStateType InstanceCurrentStateType();

    GameMissionPreparer* Preparer() const { return preparer; }
    HouseTreasureSpawner* TreasureSpawner() const { return treasureSpawner; }

    DESCRIBE(GameDirector, EnumGoFsmController<GameDirectorStateType>, (preparer, treasureSpawner))
};

}
