#include "framework/wiring/switches/SwitchConditionBases.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Never met: the game is built without a microphone.
class SwitchConditionHasMicrophone : public SwitchCondition
{
public:
    float updateInterval = 1;

    bool HasMetCondition() const override { return false; }
    std::string ConditionDescription() const override
    {
        return "有可用的麦克风（需添加USE_MICROPHONE预编译符以启用麦克风功能）";
    }

    DESCRIBE(SwitchConditionHasMicrophone, SwitchCondition, (updateInterval))
};

}
