/*
 * Keeps a lamp lit for four seconds and dark for a tenth, over and over, until Break stops the
 * routine and darkens it for good.
 */
#include "tests/game/props/FlickeringLamp.h"

namespace game {

void FlickeringLamp::OnEnable()
{
    if (!isBroken)
        RestartRoutine("Flicker", Flicker());
}

Routine FlickeringLamp::Flicker()
{
    for (;;) {
        light->Intensity(brightness);
        co_await Seconds(4);
        light->Intensity(0);
        co_await Seconds(0.1f);
    }
}

void FlickeringLamp::Brightness(float value)
{
    brightness = value;
    // A broken lamp takes the new value but stays dark.
    if (!isBroken)
        light->Intensity(value);
}

void FlickeringLamp::Break()
{
    // Further breaks raise nothing.
    if (std::exchange(isBroken, true))
        return;
    StopRoutine("Flicker");
    light->Intensity(0);
    onBroken.Raise();
}

}
