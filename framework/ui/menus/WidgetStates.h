// What the player does with a widget, as numbers: 1 while he does it, else 0.
#pragma once
#include "engine/ui/events/EventSystem.h"
#include "framework/values/NumberBehaviour.h"

namespace framework {

// Keeps a yes or no for its subclasses, which pass in 1 and 0. Setting the value it already has
// does nothing, so a pointer up after a pointer exit reports no second change.
class UiStateNumber : public NumberBehaviour
{
public:
    float ValueAsFloat() const override { return isSo; }
    void ValueAsFloat(float value) override
    {
        const float previous = ValueAsFloat();
        if (value == previous || !Accepts(value))
            return;
        isSo = value > 0;
        // The base gets the difference: 1 when the state begins, -1 when it ends.
        OnValueAsFloatChanged(value - previous);
    }

private:
    bool isSo = false;

    DESCRIBE(UiStateNumber, NumberBehaviour, ())
};

/// Also for a moment after it was used by key or pad.
class UiIsPressingNumberSync : public UiStateNumber,
                               public PointerDownHandler,
                               public PointerExitHandler,
                               public PointerUpHandler,
                               public SubmitHandler
{
public:
    static constexpr float SubmitPressDuration = 0.1f;

    void OnPointerDown(const Pointer&) override { ValueAsFloat(1); }
    // Leaving the widget ends the press even while the button is still down.
    void OnPointerExit(const Pointer&) override { ValueAsFloat(0); }
    void OnPointerUp(const Pointer&) override { ValueAsFloat(0); }
    void OnSubmit() override
    {
        ValueAsFloat(1);
        // Restarted, so that submits at 0 and 0.06 seconds release at 0.16 and not at 0.1.
        RestartRoutine("Release", Release());
    }
    // The release may not be heard once this is disabled, so the press ends here.
    void OnDisable() override { ValueAsFloat(0); }

private:
    Routine Release()
    {
        co_await Seconds(SubmitPressDuration);
        ValueAsFloat(0);
    }

    DESCRIBE(UiIsPressingNumberSync, UiStateNumber, ())
};

class UiIsSelectedNumberSync : public UiStateNumber, public SelectHandler, public DeselectHandler
{
public:
    // The widget may have been selected before this was enabled, so the state is read instead of
    // waiting for OnSelect.
    void OnEnable() override
    {
        const EventSystem* events = EventSystem::Current();
        ValueAsFloat(events && events->Selected() == object);
    }
    void OnSelect() override { ValueAsFloat(1); }
    void OnDeselect() override { ValueAsFloat(0); }
    void OnDisable() override { ValueAsFloat(0); }

    DESCRIBE(UiIsSelectedNumberSync, UiStateNumber, ())
};

class UiIsDraggingNumberSync : public UiStateNumber, public BeginDragHandler, public EndDragHandler
{
public:
    Event<const Pointer&> DragBegan, DragEnded;

    bool logInfo = false;

    void OnBeginDrag(const Pointer& pointer) override
    {
        if (logInfo)
            Log::Info(this, "OnBeginDrag");
        // Set before the event is raised, so that listeners of DragBegan can already read the new
        // state; OnEndDrag keeps the same order.
        ValueAsFloat(1);
        DragBegan.Raise(pointer);
    }
    void OnEndDrag(const Pointer& pointer) override
    {
        if (logInfo)
            Log::Info(this, "OnEndDrag");
        ValueAsFloat(0);
        DragEnded.Raise(pointer);
    }
    // Puts the number back without raising DragEnded, which needs a pointer.
    void OnDisable() override { ValueAsFloat(0); }

    DESCRIBE(UiIsDraggingNumberSync, UiStateNumber, (logInfo))
};

}
