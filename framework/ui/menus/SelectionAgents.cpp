// Small parts by which scenes follow and change what is selected.
#include "engine/input/Input.h"
#include "engine/ui/events/EventSystem.h"
#include "engine/ui/widgets/Selectable.h"
#include "framework/input/InputMethodResponder.h"
#include "framework/ui/menus/SelectableSound.h"
#include "framework/wiring/agents/Agent.h"

namespace framework {

/// Brings the selection along with the mouse.
class SelectOnPointerEnter : public Component, public PointerEnterHandler, public PointerExitHandler
{
public:
    enum class SelectTargetTypes
    {
        Self = 0,
        PointerEnter = 1 ///< What the pointer is over, which may be a part of this.
    };
    SelectTargetTypes selectTargetType = SelectTargetTypes::Self;
    bool deselectOnExit = false;
    bool handBackOnExit = false; ///< To what was selected before the mouse, or a finger, came.
    /// The mouse may pass over it on the way elsewhere: it counts once it rests there, or stays for long.
    float restTime = 0;
    bool logInfo = false;

    void HandBackOnExit(bool value) { handBackOnExit = value; }
    bool DeselectOnExit() const { return deselectOnExit; }
    void DeselectOnExit(bool value) { deselectOnExit = value; }

    void OnPointerEnter(const Pointer& pointer) override
    {
        LogPointer("OnPointerEnter", pointer);
        SceneObject* target = TargetOf(pointer);
        EventSystem* events = EventSystem::Current();
        // If the target is already selected, before keeps its older value; overwriting it would
        // make the target hand back to itself.
        if (!target || !events || events->Selected() == target)
            return;
        // Noted while the old selection is still there, and for a pressed pointer too, so that
        // OnPointerExit can hand it back.
        before = events->Selected();
        if (pointer.pressed)
            return;
        if (restTime <= 0)
            return events->Selected(target);
        // From here OnFrame decides; both clocks start at the entry.
        awaited = target;
        enterTime = moveTime = Time::UnscaledNow();
    }
    void OnFrame() override
    {
        // With a restTime of 0.2 the target is selected after 0.2 seconds without movement, or
        // after 0.2 * 5 = 1 second even if the mouse does not rest.
        constexpr float patience = 5; // Times as long.
        if (!awaited)
            return;
        const float now = Time::UnscaledNow();
        // Movement starts the rest anew but leaves enterTime alone, so a restless mouse can't put
        // off the selection for ever.
        if (Input::MouseMovement() != Vec2::Zero)
            moveTime = now;
        if (now - moveTime < restTime && now - enterTime < restTime * patience)
            return;
        // A click may have put it to use meanwhile.
        if (const Selectable* widget = awaited->Get<Selectable>(); widget && !widget->IsInteractable())
            return;
        if (EventSystem* events = EventSystem::Current())
            events->Selected(awaited);
        // Ends the wait, so later frames don't pull the selection back here once the player has
        // moved it on.
        awaited = nullptr;
    }
    void OnPointerExit(const Pointer& pointer) override
    {
        LogPointer("OnPointerExit", pointer);
        // Cleared before the checks below, as the wait has to end even when the target was not
        // selected yet.
        awaited = nullptr;
        const SceneObject* target = TargetOf(pointer);
        EventSystem* events = EventSystem::Current();
        // A selection that has moved on to something else in the meantime is not taken away.
        if (pointer.pressed || !target || !events || events->Selected() != target)
            return;
        // Handing back goes first; with nothing to hand back to, deselectOnExit still applies.
        if (handBackOnExit && before)
            events->Selected(before);
        else if (deselectOnExit)
            events->Selected(nullptr);
    }

private:
    SceneObject* TargetOf(const Pointer& pointer) const
    {
        // The entered object can be none, so both handlers test the result.
        return selectTargetType == SelectTargetTypes::Self ? object : pointer.entered.Get();
    }
    void LogPointer(const char* what, const Pointer& pointer) const
    {
        if (logInfo)
            Log::Info(this, "{0}: enter = {1}, press = {2}", what, pointer.entered, pointer.pressed);
    }

    // before is what was selected at the entry, awaited the target still waiting out restTime.
    // While awaited is empty, OnFrame has nothing to do.
    Ref<SceneObject> before, awaited;
    float enterTime = 0, moveTime = 0;

    DESCRIBE(SelectOnPointerEnter, Component,
        (selectTargetType, deselectOnExit, handBackOnExit, restTime, logInfo),
        ((void(bool))DeselectOnExit, HandBackOnExit))
};
DESCRIBE_ENUM(SelectOnPointerEnter::SelectTargetTypes, Self, PointerEnter)

/// Toolbox: Lets the widget beside it look and sound selected only for those who play by selection, and not
/// for fingers.
class SelectableAdaptToPointerInteraction : public InputMethodResponder
{
public:
    Selectable* MySelectable() const { return Get<Selectable>(); }

    void HandleInputMethodChanged(InputMethod method, InputMethod) override
    {
        Selectable* selectable = MySelectable();
        if (!selectable)
            return;
        // Taken once, before the first change. Taken again after touch, it would hold the selected
        // look already replaced for touch, and the authored one could not be restored.
        if (!authored)
            authored = {selectable->Colors(), selectable->Sprites(), selectable->Triggers()};
        const bool isTouch = method == InputMethod::Touch;
        AdaptLook(*selectable, isTouch);
        if (const Ref<SelectableSound> sound = Get<SelectableSound>())
            sound->MuteSelect(isTouch);
        // This overrides the follower's own deselectOnExit: on for mouse and touch, off for other
        // input methods.
        if (const Ref<SelectOnPointerEnter> follower = Get<SelectOnPointerEnter>())
            follower->DeselectOnExit(isTouch || method == InputMethod::Mouse);
    }

private:
    // Starts from the present values and replaces just the selected state, so changes made to
    // other states at run time survive. With a white normal and a yellow selected colour, touch
    // makes selected white, and another method makes it yellow again.
    void AdaptLook(Selectable& selectable, bool isTouch) const
    {
        StateColors colors = selectable.Colors();
        StateSprites sprites = selectable.Sprites();
        StateTriggers triggers = selectable.Triggers();
        switch (selectable.Look()) {
        case SelectableLook::ColorTint:
            colors.selected = isTouch ? colors.normal : authored->colors.selected;
            selectable.Colors(colors);
            break;
        case SelectableLook::SpriteSwap:
            sprites.selected = isTouch ? nullptr : authored->sprites.selected;
            selectable.Sprites(sprites);
            break;
        case SelectableLook::Animation:
            triggers.selected = isTouch ? triggers.normal : authored->triggers.selected;
            selectable.Triggers(triggers);
            break;
        case SelectableLook::None:
            break;
        }
    }

    struct AuthoredLook
    {
        StateColors colors;
        StateSprites sprites;
        StateTriggers triggers;
    };
    std::optional<AuthoredLook> authored;

    DESCRIBE(SelectableAdaptToPointerInteraction, InputMethodResponder, ())
};

/// Lets scenes change the selection.
class EventSystemAgent : public AgentBehaviour<EventSystem>
{
public:
    void SetSelectedSceneObject(SceneObject* value)
    {
        if (const Ref<EventSystem> events = Actor())
            events->Selected(value);
    }
    /// The selected thing no longer looks as if the pointer were over it.
    void ClearPointerEntered()
    {
        // The pointer sent along is a blank one, so handlers on the selected object learn of an
        // exit but not of which pointer.
        if (const Ref<EventSystem> events = Actor())
            Notifications::Send<PointerExitHandler>(events->Selected(), Pointer());
    }

protected:
    Held<EventSystem> DefaultActor() const override { return EventSystem::Current(); }

    DESCRIBE(EventSystemAgent, AgentBehaviour<EventSystem>, (), (SetSelectedSceneObject, ClearPointerEntered))
};

/// Tells scenes when its widget is selected.
class UiSelectEventTrigger : public Component, public SelectHandler, public DeselectHandler
{
public:
    BoundEvent<> onSelected, onDeselected;

    void OnSelect() override { onSelected.Raise(); }
    void OnDeselect() override { onDeselected.Raise(); }

    DESCRIBE(UiSelectEventTrigger, Component, (onSelected, onDeselected))
};

}
