/*
 * Stops time and switches off the input module while enabled, and undoes both when disabled. The
 * two methods mirror each other, with TimeScaler keyed by this object.
 */
#include "framework/scene/HangOnGame.h"
#include "engine/ui/events/InputModule.h"
#include "framework/wiring/time/TimeScaler.h"

namespace framework {

void HangOnGame::OnEnable()
{
    if (zeroTimeScale)
        TimeScaler::AddScale(0, this);
    EventSystem* events = EventSystem::Current();
    InputModule* module = events ? events->Module() : nullptr;
    if (disableUiInput && module) {
        selectedGoBefore = events->Selected();
        module->Deactivate();
        module->Enabled(false);
    }
    onEnable.Raise();
}

void HangOnGame::OnDisable()
{
    if (zeroTimeScale)
        TimeScaler::RemoveScaleFrom(this);
    EventSystem* events = EventSystem::Current();
    InputModule* module = events ? events->Module() : nullptr;
    if (disableUiInput && module) {
        module->Enabled(true);
        module->Activate();
        // Comes after the module is active again, so the earlier selection is what remains.
        events->Selected(selectedGoBefore);
    }
    onDisable.Raise();
}

}
