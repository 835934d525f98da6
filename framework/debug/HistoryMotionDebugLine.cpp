#include "engine/rendering/DebugLines.h"
#include "framework/Framework.h"

namespace framework {

/// Shows developers the way that something came lately.
class HistoryMotionDebugLine : public Component
{
public:
    Ref<Transform> target; ///< None: its own.
    float historyRecordTime = 1;
    Color color{0, 0, 1, 1};

    void OnStart() override
    {
        if (!target)
            target = transform;
    }
    void OnFrame() override
    {
        if (!target)
            return;
        // While the game is paused nothing would ever be dropped.
        if (Time::Delta() > 0)
            Record();
        for (size_t i = 1; i < historyPositions.size(); ++i)
            DebugLines::Line(historyPositions[i - 1], historyPositions[i], color);
    }

private:
    void Record()
    {
        historyPositions.push_back(target->Position());
        for (recordedTime += Time::Delta(); recordedTime > historyRecordTime && historyPositions.size() > 1;
             recordedTime -= Time::Delta())
            historyPositions.erase(historyPositions.begin());
    }

    std::vector<Vec3> historyPositions;
    float recordedTime = 0;

    DESCRIBE(HistoryMotionDebugLine, Component, (target, historyRecordTime, color))
};

}
