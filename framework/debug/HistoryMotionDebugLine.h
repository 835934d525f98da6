#pragma once
#include "framework/Framework.h"

namespace framework {

/// Toolbox: Shows developers the way that something came lately.
class HistoryMotionDebugLine : public Component
{
public:
    Ref<Transform> target; ///< None: its own.
    float historyRecordTime = 1;
    Color color{0, 0, 1, 1};

    const std::vector<Vec3>& HistoryPositions() const { return historyPositions; }

    void OnStart() override;
    void OnFrame() override;

private:
    void Record();

    std::vector<Vec3> historyPositions;
    float recordedTime = 0;

    DESCRIBE(HistoryMotionDebugLine, Component, (target, historyRecordTime, color))
};

}
