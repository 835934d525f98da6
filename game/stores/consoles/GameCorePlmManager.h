#pragma once
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Gets the game ready when an Xbox is about to suspend it.
class GameCorePlmManager : public Component
{
public:
    Ref<RoutineCommandBehavior> commandBeforeReadyToSuspend; ///< The console allows it one second.

    void HandleSuspendingEvent() { RestartRoutine("PrepareToSuspend", PrepareToSuspend()); }
    bool IsPreparing() const { return IsRunning("PrepareToSuspend"); }

private:
    Routine PrepareToSuspend()
    {
        if (!commandBeforeReadyToSuspend)
            co_return;
        commandBeforeReadyToSuspend->Execute();
        co_await While(
            [this] { return commandBeforeReadyToSuspend && commandBeforeReadyToSuspend->IsExecuting(); });
    }

    DESCRIBE(GameCorePlmManager, Component, (commandBeforeReadyToSuspend), (HandleSuspendingEvent))
};

}
