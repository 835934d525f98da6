#pragma once
#include "game/Game.h"

namespace framework {
class BoolBehaviour;
}

namespace game {

class HouseSaverDataProp;

/// Remembers where all props were before a tool was used, so that the player can think better of it.
class HouseSnapshotTaker : public Component
{
public:
    Ref<BoolBehaviour> syncIsReverting;
    bool logInfo = false;

    void TakeSnapshot();
    /// Props that are newer, or have another size by now, come one in each physics step, where there is room.
    void RevertToSnapshot() { RevertToSnapshot(false); }
    void RevertToSnapshot(bool ignoreScaleChange);
    void ClearSnapshot() { propDatas.reset(); }
    bool IsReverting() const { return isReverting; }

private:
    using Records = std::vector<std::shared_ptr<HouseSaverDataProp>>;

    void IsReverting(bool value);
    Routine TeleportOneByOne(Records records);

    bool isReverting = false;
    std::optional<Records> propDatas;

    DESCRIBE(HouseSnapshotTaker, Component, (syncIsReverting, logInfo),
        (TakeSnapshot, (void())RevertToSnapshot, (void(bool))RevertToSnapshot, ClearSnapshot,
            (bool() const)IsReverting))
};

}
