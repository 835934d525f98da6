/*
 * Lays a frame around the selected widget and lets it glide from one to the next. Wanted picks the
 * rectangle to surround or none; OnAfterFrame then shows or hides the frame and eases its place
 * and size. isShown and the two speeds carry over between frames.
 */
#include "engine/ui/widgets/SelectionFrame.h"
#include "engine/input/InputPlayers.h"
#include "engine/system/Clock.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/events/EventSystem.h"
#include "engine/ui/widgets/Selectable.h"

namespace engine {

void SelectionFrame::OnStart() { Show(false); }

void SelectionFrame::Show(bool isVisible)
{
    if (Graphic* graphic = Get<Graphic>())
        graphic->Enabled(isVisible);
    if (ornament)
        ornament->Active(isVisible);
}

const RectTransform* SelectionFrame::Wanted() const
{
    const EventSystem* events = EventSystem::Current();
    const SceneObject* selected = events ? events->Selected() : nullptr;
    const Controller* controller = InputPlayers::Find(0).LastActive();
    // Having no controller counts as pointing, which hides the frame unless alsoForPointers is
    // set.
    const bool isPointing = !controller || controller->type == ControllerType::Mouse;
    if (!selected || !selected->ActiveInHierarchy() || !selected->Get<Selectable>() ||
        (isPointing && !alsoForPointers))
        return nullptr;
    Canvas* own = Canvas::Above(*object);
    Canvas* other = Canvas::Above(*selected);
    // Comparing roots lets nested canvases count as one. The cast below holds because a Selectable
    // requires a RectTransform.
    const bool isSameCanvas = own && other && &own->Root() == &other->Root();
    return isSameCanvas ? static_cast<const RectTransform*>(selected->transform) : nullptr;
}

void SelectionFrame::OnAfterFrame()
{
    auto& rect = static_cast<RectTransform&>(*transform);
    const RectTransform* wanted = Wanted();
    Show(wanted != nullptr);
    const bool wasShown = std::exchange(isShown, wanted != nullptr);
    if (!wanted)
        return;

    const Bounds around = wanted->BoundsIn(*rect.Parent());
    // A widget of 200 by 50 with a margin of 8 gets a frame of 216 by 66.
    const Vec2 size = around.Size().XY() + Vec2{margin, margin} * 2, place = around.center.XY();
    const float seconds = Time::UnscaledDelta();
    const Vec2 now = rect.LocalPosition().XY();
    // A frame that was hidden jumps to its place, as gliding in from an old widget would mislead.
    const Vec2 next = wasShown ? SmoothDamp(now, place, placeSpeed, glideSeconds, seconds) : place;
    rect.LocalPosition({next.x, next.y, 0});
    rect.SizeDelta(wasShown ? SmoothDamp(rect.SizeDelta(), size, sizeSpeed, glideSeconds, seconds) : size);
}

}
