#include "engine/system/Clock.h"
#include "engine/ui/widgets/Selectable.h"

namespace engine {

/// Lets the widget beside it swell when it is selected and give way when it is pressed, on a damped spring.
class SelectableMotion : public Component
{
public:
    Ref<Transform> moved; ///< None: its own.
    float selectedScale = 1.13f, pressedScale = 0.9f;
    float breath = 0; ///< By how much it swells and sinks while it can be used.
    float breathSeconds = 3.6f;
    Ref<SceneObject> whileUsable, whileLocked; ///< Each is shown only then.
    bool usedBySelection = false; ///< What is shown while it is usable waits until it is selected.

    void UsedBySelection(bool value) { usedBySelection = value; }

    void OnEnable() override
    {
        selectable = Get<Selectable>();
        speed = 0;
        if (selectable)
            Show(selectable->ShownState(), 1);
    }
    void OnFrame() override
    {
        if (!selectable)
            return;
        constexpr float stiffness = 520, damping = 21, longestStep = 1 / 40.0f, atRest = 0.0005f;
        const Selectable::State state = selectable->ShownState();
        const float wanted = ScaleOf(state), seconds = std::min(Time::UnscaledDelta(), longestStep);
        speed += ((wanted - scale) * stiffness - speed * damping) * seconds;
        const bool hasArrived = std::abs(wanted - scale) < atRest && std::abs(speed) * seconds < atRest;
        Show(state, hasArrived ? wanted : scale + speed * seconds);
    }

private:
    float ScaleOf(Selectable::State state) const
    {
        using enum Selectable::State;
        if (state == Disabled)
            return 1;
        if (state == Pressed)
            return pressedScale;
        const float swelling = breath * std::sin(360 * Radians * Time::UnscaledNow() / breathSeconds);
        return (state == Selected ? selectedScale : 1) + swelling / 2;
    }
    void Show(Selectable::State state, float newScale)
    {
        if (std::exchange(scale, newScale) != newScale)
            (moved ? moved.Get() : transform)->LocalScale({scale, scale, 1});
        if (whileUsable)
            whileUsable->Active(state != Selectable::State::Disabled &&
                !(usedBySelection && state == Selectable::State::Normal));
        if (whileLocked)
            whileLocked->Active(state == Selectable::State::Disabled);
    }

    Ref<Selectable> selectable;
    float scale = 1, speed = 0;

    DESCRIBE(SelectableMotion, Component,
        (moved, selectedScale, pressedScale, breath, breathSeconds, whileUsable, whileLocked,
            usedBySelection),
        (UsedBySelection))
};

}
