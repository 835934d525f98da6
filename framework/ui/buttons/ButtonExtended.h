#pragma once
#include "engine/ui/widgets/Button.h"
#include "framework/ui/buttons/GenericButton.h"

namespace framework {

/// Makes the button beside it one that the rest of the game understands, and tells code all it hears. While
/// the button can't be used, it hears nothing.
class ButtonExtended : public GenericButton,
                       public ClickHandler,
                       public PointerDownHandler,
                       public PointerEnterHandler,
                       public PointerExitHandler,
                       public PointerUpHandler,
                       public SubmitHandler,
                       public SelectHandler,
                       public DeselectHandler,
                       public MoveHandler
{
public:
    using Requires = Classes<Button>;

    Event<const Pointer&> PointerClicked, PointerDown, PointerEntered, PointerExited, PointerUp;
    Event<> Submitted, Selected, Deselected;
    Event<Vec2> Moved;

    Button* UiButton() const { return Get<Button>(); }
    Selectable* UiSelectable() const { return Get<Selectable>(); }
    bool Interactable() const override { return UiButton()->Interactable(); }
    void Interactable(bool value) override { UiButton()->Interactable(value); }

    /// As if the player had used it.
    void SimulateButtonClick() { Notifications::Send<SubmitHandler>(object); }
    /// Only does what the button does, without looks.
    void InvokeButtonOnClick() { UiButton()->onClick.Raise(); }

    void OnPointerClick(const Pointer& pointer) override;
    void OnPointerDown(const Pointer& pointer) override;
    void OnPointerEnter(const Pointer& pointer) override { Tell(PointerEntered, pointer); }
    void OnPointerExit(const Pointer& pointer) override { Tell(PointerExited, pointer); }
    void OnPointerUp(const Pointer& pointer) override { Tell(PointerUp, pointer); }
    void OnSubmit() override;
    void OnSelect() override { Tell(Selected); }
    void OnDeselect() override { Tell(Deselected); }
    void OnMove(Vec2 direction) override { Tell(Moved, direction); }

private:
    template<class... Taken, class... Given>
    bool Tell(const Event<Taken...>& event, const Given&... given) const
    {
        if (!Interactable())
            return false;
        event.Raise(given...);
        return true;
    }

    DESCRIBE(ButtonExtended, GenericButton, (), (SimulateButtonClick, InvokeButtonOnClick))
};

}
