/*
 * Decides by what is bound whether the component counts as a hearer, so that with nothing bound a
 * search for the nearest one goes on to the parent.
 */
#include "engine/ui/events/NotificationEvents.h"

namespace engine {

bool NotificationEvents::Hears(Notification notification) const
{
    switch (notification) {
    case Notification::PointerEnter:
        return bool(onPointerEnter);
    case Notification::PointerExit:
        return bool(onPointerExit);
    case Notification::PointerDown:
        return bool(onPointerDown);
    case Notification::PointerUp:
        return bool(onPointerUp);
    case Notification::PointerClick:
        return bool(onPointerClick);
    case Notification::BeginDrag:
        return bool(onBeginDrag);
    case Notification::Drag:
        // The input module looks for a hearer of Drag when it picks what to drag, so an object
        // with only the begin or the end bound must answer yes here.
        return onBeginDrag || onDrag || onEndDrag;
    case Notification::EndDrag:
        return bool(onEndDrag);
    case Notification::Scroll:
        return bool(onScroll);
    case Notification::Select:
        return onSelect || onDeselect;
    case Notification::Deselect:
        return bool(onDeselect);
    case Notification::Submit:
        return bool(onSubmit);
    case Notification::Cancel:
        return bool(onCancel);
    case Notification::Move:
        return bool(onMove);
    }
    return false;
}

}
