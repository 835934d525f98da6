#pragma once
#include "engine/ui/events/Notifications.h"
#include "engine/ui/graphics/UiImage.h"

namespace engine {

class Animator;
class Selectable;

enum class NavigationMode
{
    None,
    Horizontal,
    Vertical,
    Automatic,
    Explicit
};
DESCRIBE_ENUM(NavigationMode, None, Horizontal, Vertical, Automatic, Explicit)

/// Where keys and pads lead to from a widget.
struct Navigation
{
    NavigationMode mode = NavigationMode::Automatic;
    bool wrapAround = false;               ///< Automatic: from the last one to the first.
    Ref<Selectable> up, down, left, right; ///< Explicit.

    DESCRIBE(Navigation, void, (mode, wrapAround, up, down, left, right))
};

/// How a widget shows its state.
enum class SelectableLook
{
    None,
    ColorTint,
    SpriteSwap,
    Animation
};
DESCRIBE_ENUM(SelectableLook, None, ColorTint, SpriteSwap, Animation)

/// Multiplied with the colour of the graphic; above 1 they make it shine.
struct StateColors
{
    Color normal, highlighted{1.08f, 1.08f, 1.08f}, pressed{0.84f, 0.82f, 0.8f},
        selected{1.17f, 1.17f, 1.17f};
    Color disabled{0.8f, 0.78f, 0.74f, 0.5f};
    float fadeSeconds = 0.1f;

    DESCRIBE(StateColors, void, (normal, highlighted, pressed, selected, disabled, fadeSeconds))
};

struct StateSprites
{
    Ref<Sprite> highlighted, pressed, selected, disabled;

    DESCRIBE(StateSprites, void, (highlighted, pressed, selected, disabled))
};

struct StateTriggers
{
    std::string normal = "Normal", highlighted = "Highlighted", pressed = "Pressed", selected = "Selected";
    std::string disabled = "Disabled";

    DESCRIBE(StateTriggers, void, (normal, highlighted, pressed, selected, disabled))
};

/// Base of all widgets that a player can select and use.
class Selectable : public Component,
                   public PointerEnterHandler,
                   public PointerExitHandler,
                   public PointerDownHandler,
                   public PointerUpHandler,
                   public SelectHandler,
                   public DeselectHandler,
                   public MoveHandler
{
public:
    using Requires = Classes<RectTransform>;
    enum class State
    {
        Normal,
        Highlighted,
        Selected,
        Pressed,
        Disabled
    };

    bool interactable = true;
    SelectableLook look = SelectableLook::ColorTint;
    Ref<Graphic> target; ///< What changes its looks; none: the graphic on the same object.
    StateColors colors;
    StateSprites sprites;
    StateTriggers triggers;
    engine::Navigation navigation;

    /// Its own switch.
    bool Interactable() const { return interactable; }
    void Interactable(bool value);
    /// Whether it can be used: also asks the canvas groups around it.
    bool IsInteractable() const;
    State ShownState() const;

    SelectableLook Look() const { return look; }
    void Look(SelectableLook value);
    Graphic* Target() const;
    void Target(Graphic* value);
    const StateColors& Colors() const { return colors; }
    void Colors(const StateColors& value);
    const StateSprites& Sprites() const { return sprites; }
    void Sprites(const StateSprites& value);
    const StateTriggers& Triggers() const { return triggers; }
    void Triggers(const StateTriggers& value);
    const engine::Navigation& Navigation() const { return navigation; }
    void Navigation(const engine::Navigation& value) { navigation = value; }

    /// Makes it the selected one.
    void Select();
    /// Where a step in that direction leads; none if nowhere.
    Selectable* Next(Vec2 direction) const;
    /// All that are enabled and active.
    static const std::vector<Selectable*>& All() { return all; }

    void OnEnable() override;
    void OnDisable() override;
    void OnPointerEnter(const Pointer&) override;
    void OnPointerExit(const Pointer&) override;
    void OnPointerDown(const Pointer&) override;
    void OnPointerUp(const Pointer&) override;
    void OnSelect() override;
    void OnDeselect() override;
    void OnMove(Vec2 direction) override;

protected:
    RectTransform& Rectangle() const { return static_cast<RectTransform&>(*transform); }
    /// Looks pressed for a moment, as when it is used without a pointer.
    void ShowPress();

private:
    friend class SelectableLooks;
    void Refresh() { Refresh(false); }
    void Refresh(bool atOnce);
    void Show(State state, bool atOnce);
    Color ColorOf(State state) const;
    Selectable* FindToward(Vec2 direction) const;

    bool isHovered = false, isPressed = false, isSelected = false;
    float pressedUntil = 0; ///< In real time.
    State shown = State::Normal;
    static inline std::vector<Selectable*> all;

    DESCRIBE(Selectable, Component, (interactable, look, target, colors, sprites, triggers, navigation),
        ((void(bool))Interactable, (bool() const)IsInteractable, (void(SelectableLook))Look,
            (void(Graphic*))Target, Select))
};
DESCRIBE_ENUM(Selectable::State, Normal, Highlighted, Selected, Pressed, Disabled)

}
