#pragma once
#include "game/Game.h"

namespace framework {
class NumberBehaviour;
}

namespace game {

/// Tells of the three moments that a platform's statistics count; the scene binds the counting.
class PlatformUserStatsUpdaterInGame : public Component
{
public:
    BoundEvent<> onPlayerNap; ///< Each time he nods off in play; how deeply isn't known yet by then.
    BoundEvent<> onMissionGoalWin, onMissionRestWin;
    bool logInfo = false;

    void OnEnable() override { Listen(true); }
    void OnDisable() override { Listen(false); }

private:
    void Listen(bool listens);
    void OnExhaustedChanged(NumberBehaviour*, float);
    void OnDirectorStateChanged(int, int);
    void Tell(const BoundEvent<>& event, const char* name) const;

    DESCRIBE(
        PlatformUserStatsUpdaterInGame, Component, (onPlayerNap, onMissionGoalWin, onMissionRestWin, logInfo))
};

}
