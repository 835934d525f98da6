#include "framework/wiring/commands/CommandBehavior.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Lets the events of an animation start commands by their number.
class AnimatorCommandSettingPlayer : public Component
{
public:
    std::vector<Ref<CommandBehavior>> commands;

    void ExecuteCommandAt(int index)
    {
        if (index >= 0 && index < std::ssize(commands) && commands[index])
            commands[index]->Execute();
    }

    DESCRIBE(AnimatorCommandSettingPlayer, Component, (commands), (ExecuteCommandAt))
};

}
