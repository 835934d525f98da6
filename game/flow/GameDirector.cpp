/*
 * Finds the scene's director and tells the phase of the day, with DoMission as the answer when
 * there is no director. The agent hands requests from scene objects on to it, and the switch
 * condition reads the phase through the same fallback, so neither needs a director to be present.
 */
#include "game/flow/GameDirector.h"
#include "framework/wiring/Singletons.h"
#include "game/flow/SwitchConditionGameFsmStates.h"
#include "game/house/HouseTreasureSpawner.h"
#include "game/stories/preparer/GameMissionPreparer.h"

namespace game {

GameDirector* GameDirector::Instance()
{
    static ObjectInstanceFinder<GameDirector> finder;
    return finder.Instance();
}

GameDirectorStateType GameDirector::InstanceCurrentStateType()
{
    const GameDirector* director = Instance();
    return director ? director->CurrentStateType() : GameDirectorStateType::DoMission;
}

/// Lets any object of a scene move the director on.
class GameDirectorAgent : public Component
{
public:
    void GotoState(GameDirectorStateType phase)
    {
        // Without a director the request is dropped without a message.
        if (GameDirector* director = GameDirector::Instance())
            director->GotoState(phase);
    }
    void GotoStateDoMission() { GotoState(GameDirectorStateType::DoMission); }

    DESCRIBE(GameDirectorAgent, Component, (), (GotoState, GotoStateDoMission))
};

/// Met in some phases of the day.
class SwitchConditionGameDirectorStates
    : public SwitchConditionGameFsmStates<GoFsmController, int, GameDirectorStateType>
{
    GameDirectorStateType CurrentValue() const override { return GameDirector::InstanceCurrentStateType(); }
    GoFsmController* FsmOwner() const override
    {
        // May be null while CurrentValue still answers DoMission, so a condition can have a value
        // but no machine behind it.
        const GameDirector* director = GameDirector::Instance();
        return director ? director->GoFsm().Get() : nullptr;
    }
    std::string ValueTypeName() const override { return "Game Director状态"; }

    DESCRIBE(SwitchConditionGameDirectorStates, SwitchConditionGameFsmStates, ())
};

}
