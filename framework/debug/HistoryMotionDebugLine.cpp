/*
 * Stores the target's position in each running frame and joins the stored ones with lines, oldest
 * to newest.
 */
#include "framework/debug/HistoryMotionDebugLine.h"
#include "engine/rendering/DebugLines.h"

namespace framework {

void HistoryMotionDebugLine::OnStart()
{
    if (!target)
        target = transform;
}

void HistoryMotionDebugLine::OnFrame()
{
    if (!target)
        return;
    // While the game is paused nothing would ever be dropped.
    if (Time::Delta() > 0)
        Record();
    for (size_t i = 1; i < historyPositions.size(); ++i)
        DebugLines::Line(historyPositions[i - 1], historyPositions[i], color);
}

void HistoryMotionDebugLine::Record()
{
    historyPositions.push_back(target->Position());
    // With a limit of 1 and frames of 0.25, the fifth frame reaches 1.25 and drops the oldest
    // position, leaving four.
    for (recordedTime += Time::Delta(); recordedTime > historyRecordTime && historyPositions.size() > 1;
         recordedTime -= Time::Delta())
        historyPositions.erase(historyPositions.begin());
}

}
