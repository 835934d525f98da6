#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "game/bosses/Boss.h"
#include "game/stories/play/BossPlay.h"

namespace game {

/// Toolbox: Dresses a boss's scene that is played by itself, without a card.
class BossPlaySetupCommand : public RoutineCommandBehavior
{
public:
    BossPlay bossPlay;

private:
    Routine RoutineCommand() override
    {
        co_await While([] { return !Boss::Instance(); });
        bossPlay.SetupBossScene(nullptr);
    }

    DESCRIBE(BossPlaySetupCommand, RoutineCommandBehavior, (bossPlay))
};

}
