/*
 * Writes the configured value into the virtual input anew on every frame in which the component
 * runs.
 */
#include "framework/input/VinputOverrides.h"
#include "framework/input/Vinput.h"

namespace framework {

void VinputAxisOverride::OnFrame()
{
    Vinput::SetAxis(playerId, VinputName(axisAction, axisName), axisValue, overrideValue);
}

void VinputButtonOverride::OnFrame()
{
    Vinput::SetButton(playerId, VinputName(buttonAction, buttonName), button, overrideValue);
}

}
