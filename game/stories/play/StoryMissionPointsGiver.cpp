/*
 * Lets a waiting points sequence go on, or switches its wait off beforehand if it isn't running.
 */
#include "game/stories/play/StoryMissionPointsGiver.h"

namespace game {

void StoryMissionPointsGiver::PointsGiver::GivePoints() const
{
    if (!beforeTweenHangOn)
        return;
    if (beforeTweenHangOn->IsExecuting())
        beforeTweenHangOn->StopHangOn();
    else
        beforeTweenHangOn->object->Active(false);
}

}
