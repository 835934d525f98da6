/*
 * Passes notifications on to events that scenes can fill. The component has the whole set of
 * handler interfaces, so Notifications finds it for each kind, then asks Hears and calls the hook
 * only if the answer is yes. Without that question it would end every search for the nearest
 * hearer at its own object and keep clicks and drags from its parents.
 */
#pragma once
#include "engine/ui/events/Notifications.h"

namespace engine {

/// Lets scenes bind calls to what the user interface tells its object. It only hears what is bound.
class NotificationEvents : public Component,
                           public ChoosyHandler,
                           public PointerEnterHandler,
                           public PointerExitHandler,
                           public PointerDownHandler,
                           public PointerUpHandler,
                           public ClickHandler,
                           public BeginDragHandler,
                           public DragHandler,
                           public EndDragHandler,
                           public ScrollHandler,
                           public SelectHandler,
                           public DeselectHandler,
                           public SubmitHandler,
                           public CancelHandler,
                           public MoveHandler
{
public:
    // These carry no Pointer; a bound call that needs the position can get the record from
    // EventSystem::Find.
    BoundEvent<> onPointerEnter, onPointerExit, onPointerDown, onPointerUp, onPointerClick;
    BoundEvent<> onBeginDrag, onDrag, onEndDrag, onScroll;
    BoundEvent<> onSelect, onDeselect, onSubmit, onCancel;
    // From the input module it is one step along one axis, such as (1, 0) or (0, -1).
    BoundEvent<Vec2> onMove;

    // Asked anew in each search, so what is bound or unbound during play counts from the next
    // notification on.
    bool Hears(Notification notification) const override;
    void OnPointerEnter(const Pointer&) override { onPointerEnter.Raise(); }
    void OnPointerExit(const Pointer&) override { onPointerExit.Raise(); }
    void OnPointerDown(const Pointer&) override { onPointerDown.Raise(); }
    void OnPointerUp(const Pointer&) override { onPointerUp.Raise(); }
    void OnPointerClick(const Pointer&) override { onPointerClick.Raise(); }
    void OnBeginDrag(const Pointer&) override { onBeginDrag.Raise(); }
    // The input module sends this only in frames in which the pointer has moved.
    void OnDrag(const Pointer&) override { onDrag.Raise(); }
    void OnEndDrag(const Pointer&) override { onEndDrag.Raise(); }
    void OnScroll(const Pointer&) override { onScroll.Raise(); }
    void OnSelect() override { onSelect.Raise(); }
    void OnDeselect() override { onDeselect.Raise(); }
    void OnSubmit() override { onSubmit.Raise(); }
    void OnCancel() override { onCancel.Raise(); }
    void OnMove(Vec2 direction) override { onMove.Raise(direction); }

    DESCRIBE(NotificationEvents, Component,
        (onPointerEnter, onPointerExit, onPointerDown, onPointerUp, onPointerClick, onBeginDrag, onDrag,
            onEndDrag, onScroll, onSelect, onDeselect, onSubmit, onCancel, onMove))
};

}
