/*
 * Compares the prop's scale with the last one seen, in a routine that OnEnable starts.
 */
#include "game/entities/sensing/GameEntityScaleEventTrigger.h"
#include "game/entities/GameEntityScaler.h"

namespace game {

Vec3 GameEntityScaleEventTrigger::MyEntityScale() const
{
    return actor ? actor->Scaler().GetScale() : Vec3::One;
}

void GameEntityScaleEventTrigger::OnEnable()
{
    // A fresh baseline, so a change made while disabled isn't told.
    lastScale = MyEntityScale();
    RestartRoutine("Watch", Watch());
}

Routine GameEntityScaleEventTrigger::Watch()
{
    while (true) {
        if (updateInterval > 0)
            co_await Seconds(updateInterval);
        else
            co_await NextFrame();
        // A change undone between two looks goes unnoticed.
        if (const Vec3 scale = MyEntityScale(); scale != lastScale) {
            lastScale = scale;
            onScaleChanged.Raise();
        }
    }
}

}
