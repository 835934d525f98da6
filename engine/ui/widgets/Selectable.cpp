/*
 * Derives one of five states from hover, press, selection and usability, and shows it by tint,
 * sprite or animation trigger. Pointer and selection handlers set flags and call Refresh, which
 * calls Show only if the state has changed or is forced. Fades and the end of a short press are
 * left to SelectableLooks, which calls back into Refresh. Enabled widgets stand in the shared list
 * all, where FindToward looks for the next one in a direction.
 */
#include "engine/ui/widgets/Selectable.h"
#include "engine/animation/Animator.h"
#include "engine/system/Clock.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/events/EventSystem.h"
#include "engine/ui/widgets/SelectableLooks.h"

namespace engine {

namespace {

constexpr float pressSeconds = 0.1f;

}

void Selectable::OnEnable()
{
    all.push_back(this);
    const EventSystem* events = EventSystem::Current();
    // The selection may have moved while this was disabled, so it is asked for and not remembered.
    isSelected = events && events->Selected() == object;
    isHovered = isPressed = false;
    Refresh(true);
}

void Selectable::OnDisable()
{
    std::erase(all, this);
    isHovered = isPressed = false;
    // Comes before the tint below, which a running fade would overwrite at its next step.
    SelectableLooks::StopFades(*this);
    if (look == SelectableLook::ColorTint)
        if (Graphic* graphic = Target())
            graphic->Tint(colors.normal);
}

void Selectable::Interactable(bool value)
{
    if (interactable == value)
        return;
    interactable = value;
    Refresh();
}

bool Selectable::IsInteractable() const { return interactable && CanvasGroup::AllowsUse(*object); }

// Disabled outranks Pressed, then come Selected and Highlighted. A held press counts only while
// hovered, so sliding off drops the pressed look and sliding back restores it.
Selectable::State Selectable::ShownState() const
{
    if (!IsInteractable())
        return State::Disabled;
    if ((isPressed && isHovered) || pressedUntil > Time::UnscaledNow())
        return State::Pressed;
    return isSelected ? State::Selected : isHovered ? State::Highlighted : State::Normal;
}

Graphic* Selectable::Target() const { return target ? target.Get() : Get<Graphic>().Get(); }

void Selectable::Target(Graphic* value)
{
    target = value;
    Refresh(true);
}

void Selectable::Look(SelectableLook value)
{
    look = value;
    Refresh(true);
}

void Selectable::Colors(const StateColors& value)
{
    colors = value;
    Refresh(true);
}

void Selectable::Sprites(const StateSprites& value)
{
    sprites = value;
    Refresh(true);
}

void Selectable::Triggers(const StateTriggers& value)
{
    triggers = value;
    Refresh(true);
}

// The time must be set before Refresh, which reads it through ShownState. No event marks its end,
// so Watch is needed to have the widget refreshed afterwards.
void Selectable::ShowPress()
{
    pressedUntil = Time::UnscaledNow() + pressSeconds;
    Refresh();
    SelectableLooks::Watch(*this);
}

// While inactive nothing is shown; OnEnable makes up for it with a forced refresh. atOnce also
// shows an unchanged state again, as needed after new colours or sprites, and skips the fade.
void Selectable::Refresh(bool atOnce)
{
    if (!EnabledAndActive())
        return;
    const State state = ShownState();
    if (state == shown && !atOnce)
        return;
    shown = state;
    Show(state, atOnce);
}

Color Selectable::ColorOf(State state) const
{
    switch (state) {
    case State::Highlighted:
        return colors.highlighted;
    case State::Selected:
        return colors.selected;
    case State::Pressed:
        return colors.pressed;
    case State::Disabled:
        return colors.disabled;
    default:
        return colors.normal;
    }
}

void Selectable::Show(State state, bool atOnce)
{
    Graphic* graphic = Target();
    if (look == SelectableLook::ColorTint && graphic) {
        SelectableLooks::Fade(*this, *graphic, ColorOf(state), atOnce ? 0 : colors.fadeSeconds);
    } else if (look == SelectableLook::SpriteSwap && graphic) {
        // This list and the one for triggers follow the order of State, not of StateSprites, where
        // pressed comes before selected. A new state needs an entry in both.
        const std::array<Sprite*, 5> choice{
            nullptr, sprites.highlighted, sprites.selected, sprites.pressed, sprites.disabled};
        if (auto* image = graphic->As<UiImage>())
            image->OverrideSprite(choice[size_t(state)]);
    } else if (look == SelectableLook::Animation) {
        const std::array<const std::string*, 5> choice{&triggers.normal, &triggers.highlighted,
            &triggers.selected, &triggers.pressed, &triggers.disabled};
        if (Animator* animator = Get<Animator>())
            animator->SetTrigger(*choice[size_t(state)]);
    }
}

void Selectable::Select()
{
    if (EventSystem* events = EventSystem::Current())
        events->Selected(object);
}

void Selectable::OnPointerEnter(const Pointer&)
{
    isHovered = true;
    Refresh();
}

void Selectable::OnPointerExit(const Pointer&)
{
    isHovered = false;
    Refresh();
}

void Selectable::OnPointerDown(const Pointer&)
{
    isPressed = true;
    if (navigation.mode != NavigationMode::None && IsInteractable())
        Select();
    Refresh();
}

void Selectable::OnPointerUp(const Pointer&)
{
    isPressed = false;
    Refresh();
}

void Selectable::OnSelect()
{
    isSelected = true;
    Refresh();
}

void Selectable::OnDeselect()
{
    isSelected = false;
    Refresh();
}

void Selectable::OnMove(Vec2 direction)
{
    EventSystem* events = EventSystem::Current();
    Selectable* next = Next(direction);
    if (next && events)
        events->Selected(next->object);
}

Selectable* Selectable::Next(Vec2 direction) const
{
    const bool isSideways = direction.x != 0;
    Selectable* next = nullptr;
    switch (navigation.mode) {
    case NavigationMode::None:
        return nullptr;
    case NavigationMode::Explicit:
        next = isSideways ? (direction.x > 0 ? navigation.right : navigation.left)
                          : (direction.y > 0 ? navigation.up : navigation.down);
        break;
    case NavigationMode::Horizontal:
    case NavigationMode::Vertical:
        // Horizontal lets only sideways steps through and Vertical only the others; both then
        // search as Automatic does, wrapAround included. A direction with any x counts as
        // sideways.
        if (isSideways != (navigation.mode == NavigationMode::Horizontal))
            return nullptr;
        [[fallthrough]];
    case NavigationMode::Automatic:
        next = FindToward(direction);
    }
    // Matters for explicit links, which may lead to a disabled or locked widget. The step then
    // leads nowhere; it does not go on to the one behind.
    return next && next->EnabledAndActive() && next->IsInteractable() ? next : nullptr;
}

// The near and straight ahead wins: a widget twice as far must lie twice as well in the direction.
Selectable* Selectable::FindToward(Vec2 direction) const
{
    const Vec3 way = transform->DirectionToWorld({direction.x, direction.y, 0});
    const Rect rect = Rectangle().Rect();
    // Middle of the edge faced: for direction (1, 0) and a width of 200, 100 right of the centre.
    const Vec2 edge = rect.Center() + Scale(direction, rect.Size() / 2);
    const Vec3 from = transform->PointToWorld({edge.x, edge.y, 0});

    Selectable *best = nullptr, *farthest = nullptr;
    float bestScore = 0, farthestBack = 0;
    for (Selectable* other : all) {
        if (other == this || other->navigation.mode == NavigationMode::None || !other->IsInteractable())
            continue;
        const Vec2 centre = other->Rectangle().Rect().Center();
        const Vec3 toOther = other->transform->PointToWorld({centre.x, centre.y, 0}) - from;
        const float ahead = Dot(way, toOther), squared = toOther.LengthSquared();
        if (ahead > 0 && squared > 0) {
            // With a way of length 1, a centre 100 straight ahead scores 100 / 10000 = 0.01. One
            // 200 ahead, or 100 ahead and 100 aside, scores 0.005.
            if (ahead / squared > bestScore) {
                bestScore = ahead / squared;
                best = other;
            }
        } else if (navigation.wrapAround && -ahead * squared > farthestBack) {
            // Behind, the far one wins: 100 back gives 1000000, 300 back 27000000. It is used only
            // if nothing lies ahead.
            farthestBack = -ahead * squared;
            farthest = other;
        }
    }
    return best ? best : farthest;
}

}
