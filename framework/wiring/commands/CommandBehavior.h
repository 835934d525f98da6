#pragma once
#include "framework/Framework.h"

namespace framework {

/// A piece of work that scenes order: by events, by other commands, or by itself when it starts.
class CommandBehavior : public Component
{
public:
    enum class DebugOption
    {
        None,
        Log,
        LogAndPauseGame
    };

    bool executeOnAwake = false; ///< At the start, and each time it is enabled later.
    DebugOption debugOption = DebugOption::None;

    virtual void Execute() = 0;
    bool LogInfo() const { return debugOption != DebugOption::None; }
    /// For tools; the game itself only logs.
    bool DebugPauseGameEnabled() const { return debugOption == DebugOption::LogAndPauseGame; }

    void OnStart() override
    {
        hasStarted = true;
        if (executeOnAwake)
            Execute();
    }
    void OnEnable() override
    {
        if (hasStarted && executeOnAwake)
            Execute();
    }

private:
    bool hasStarted = false;

    DESCRIBE(CommandBehavior, Component, (executeOnAwake, debugOption), (Execute, DebugPauseGameEnabled))
};
DESCRIBE_ENUM(CommandBehavior::DebugOption, None, Log, LogAndPauseGame)

}
