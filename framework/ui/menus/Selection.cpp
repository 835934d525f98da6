/*
 * Asks the current event system whether its input module is on, and hands it a new selection;
 * without an event system the first answers false and the second does nothing.
 */
#include "framework/ui/menus/Selection.h"
#include "engine/ui/events/InputModule.h"
#include "framework/ui/menus/SelectableSound.h"

namespace framework {

bool HasUiInput()
{
    const EventSystem* events = EventSystem::Current();
    const InputModule* module = events ? events->Module() : nullptr;
    return module && module->EnabledAndActive();
}

void Select(SceneObject* object, bool isMute)
{
    EventSystem* events = EventSystem::Current();
    if (!events)
        return;
    const Ref<SelectableSound> sound = isMute && object ? object->Get<SelectableSound>() : nullptr;
    if (sound)
        sound->MuteSelect(true);
    events->Selected(object);
    if (sound)
        sound->MuteSelect(false);
}

}
