/*
 * Reads the devices once per call of Process and tells objects what that means for them.
 * Directions and buttons go to the selected object first, then come the fingers, and the mouse
 * only while there are no touches. A pointer passes through fixed steps: MoveTo, Hover, then
 * Press, Drag and Release, where the last two rely on the targets that Press has recorded.
 * Handlers run in the midst of these steps and may change the selection or deactivate the module,
 * so flags are set before notifications go out and lists are read again after them.
 */
#include "engine/ui/events/InputModule.h"
#include "engine/input/Input.h"
#include "engine/system/Clock.h"
#include "engine/ui/widgets/DefaultButton.h"

namespace engine {

namespace {

constexpr int mouseButtons = 7;

/// Whether the player has taken the mouse in hand again.
bool IsMouseUsed()
{
    for (int button = 0; button < mouseButtons; ++button)
        if (Input::Down(MouseCode(button)))
            return true;
    return Input::MouseMovement() != Vec2() || Input::MouseWheel() != Vec2();
}

/// Whether he has taken to the keys or a pad, with no button of the mouse in use.
bool IsMouseLeft()
{
    // Up counts too: in the frame of the release the mouse is still in use, and its click has yet
    // to go out.
    for (int button = 0; button < mouseButtons; ++button)
        if (Input::Held(MouseCode(button)) || Input::Up(MouseCode(button)))
            return false;
    return Input::AnyDown() && !IsMouseUsed();
}

/// Whether a press there is meant for the user interface.
bool TakesPresses(SceneObject* object)
{
    return Notifications::Nearest<PointerDownHandler>(object) ||
        Notifications::Nearest<ClickHandler>(object) || Notifications::Nearest<DragHandler>(object);
}

}

// A direction that is still held when this is enabled again then counts as new and moves at once.
void InputModule::OnDisable() { lastDirection = {}; }

void InputModule::Activate()
{
    // Reset sends nothing, whereas Deactivate tells the handlers of the release, the exit and the
    // deselection.
    for (Held& pointer : pointers)
        Reset(pointer);
    lastDirection = {};
    doesMouseRest = false;
}

void InputModule::Deactivate()
{
    // By index, since a record added meanwhile would invalidate the iterators of a deque, though
    // not references to its elements.
    for (size_t i = 0; i < pointers.size(); ++i)
        LetGo(pointers[i]);
    if (EventSystem* events = Get<EventSystem>())
        events->Selected(nullptr);
}

const Pointer* InputModule::Find(int pointer) const
{
    for (const Held& held : pointers)
        if (held.id == pointer)
            return &held;
    return nullptr;
}

void InputModule::Process()
{
    EventSystem* events = Get<EventSystem>();
    if (!events)
        return;
    Navigate(*events);
    ProcessFingers();
    // After a touch the mouse rests until it is moved, scrolled or pressed, even when the last
    // finger is gone.
    if (Input::Touches().empty())
        ProcessMouse();
    else
        doesMouseRest = true;
}

float InputModule::Axis(const std::string& name) const
{
    if (const InputSource* own = source ? source.Get() : Get<InputSource>().Get())
        return own->GetAxisRaw(name);
    return Input::AxisRaw(name);
}

bool InputModule::IsButtonDown(const std::string& name) const
{
    if (const InputSource* own = source ? source.Get() : Get<InputSource>().Get())
        return own->GetButtonDown(name);
    return Input::ButtonDown(name);
}

// Reduces both axes to one step along the stronger one; on a tie the horizontal one wins. (0.7,
// 0.9) gives (0, 1), and (0.5, 0.3) gives none, as neither passes the threshold.
Vec2 InputModule::Direction() const
{
    constexpr float threshold = 0.6f;
    const float x = Axis(horizontalAxis), y = Axis(verticalAxis);
    if (std::abs(x) >= std::abs(y))
        return std::abs(x) > threshold ? Vec2{Sign(x), 0} : Vec2();
    return std::abs(y) > threshold ? Vec2{0, Sign(y)} : Vec2();
}

// What is asked of the devices is asked in each frame, also while nothing is selected, so that a direction
// held since long ago doesn't count as new.
void InputModule::Navigate(EventSystem& events)
{
    const Vec2 direction = Direction();
    const float now = Time::UnscaledNow();
    const bool isNew = direction != lastDirection;
    lastDirection = direction;
    if (direction != Vec2() && (isNew || now >= nextMove - 1e-4f)) {
        // With the defaults, a direction pressed at 2.0 s moves at 2.0, 2.5, 2.6 and 2.7. Counting
        // on from nextMove instead of now keeps the pace independent of frame times, and the lower
        // bound prevents a division by zero.
        nextMove = isNew ? now + repeatDelay : nextMove + 1 / std::max(movesPerSecond, 0.1f);
        // Moves missed in a long frame aren't made up for in a burst.
        nextMove = std::max(nextMove, now);
        Notifications::Send<MoveHandler>(events.Selected(), direction);
    }
    // The default button comes first, and the else keeps one press from submitting both it and the
    // selected object.
    const DefaultButton* usual = DefaultButton::OnTop();
    if (usual && usual->IsUsable() && IsButtonDown(usual->button))
        Notifications::Send<SubmitHandler>(usual->object);
    else if (IsButtonDown(submitButton) || (usual && IsButtonDown(usual->buttonOfSelected)))
        Notifications::Send<SubmitHandler>(events.Selected());
    if (IsButtonDown(cancelButton))
        Notifications::Send<CancelHandler>(events.Selected());
}

InputModule::Held& InputModule::PointerOf(int id)
{
    for (Held& pointer : pointers)
        if (pointer.id == id)
            return pointer;
    Held& pointer = pointers.emplace_back();
    pointer.id = id;
    return pointer;
}

void InputModule::ProcessFingers()
{
    // A finger that was lifted in the last frame is forgotten only now, so that others could still ask for
    // it.
    std::erase_if(
        pointers, [](const Held& pointer) { return pointer.id != Pointer::mouse && pointer.isOver; });
    for (const Touch& touch : Input::Touches()) {
        Held& pointer = PointerOf(touch.finger);
        MoveTo(pointer, touch.position);
        if (touch.phase == TouchPhase::Began) {
            Hover(pointer, EventSystem::At(pointer.position));
            if (TakesPresses(pointer.entered))
                Input::ClaimFinger(touch.finger);
            Press(pointer);
            continue;
        }
        if (touch.phase == TouchPhase::Cancelled) {
            // Lift still sends the release and the end of a drag, but without a target Release
            // sends no click.
            pointer.clicked = nullptr;
        } else {
            Hover(pointer, EventSystem::At(pointer.position));
            Drag(pointer);
        }
        if (touch.IsOver())
            Lift(pointer);
    }
}

void InputModule::Lift(Held& finger)
{
    Release(finger);
    finger.isOver = true;
    // Hover with nothing sends the exits but also clears entered, which IsPointerOver reads for
    // the rest of the frame.
    const Ref<SceneObject> last = finger.entered;
    Hover(finger, nullptr);
    finger.entered = last;
}

void InputModule::ProcessMouse()
{
    if (!Input::MousePresent() || (doesMouseRest && !IsMouseUsed()))
        return;
    Held& pointer = PointerOf(Pointer::mouse);
    // A menu that a key brings up under the forgotten mouse is not pointed at.
    doesMouseRest = IsMouseLeft();
    // The exits go out once; from the next frame on the test above returns early until the mouse
    // is used.
    if (doesMouseRest)
        return LetGo(pointer);
    MoveTo(pointer, Input::MousePosition());
    Hover(pointer, EventSystem::At(pointer.position));

    if (SceneObject* over = pointer.entered) {
        for (int button = 0; button < mouseButtons; ++button)
            if (Input::Down(MouseCode(button)) && TakesPresses(over))
                Input::ClaimMouse(button);
        pointer.wheel = Input::MouseWheel();
        if (pointer.wheel != Vec2())
            if (SceneObject* scrolled = Notifications::Nearest<ScrollHandler>(over)) {
                Input::ClaimWheel();
                Notifications::Send<ScrollHandler>(scrolled, static_cast<const Pointer&>(pointer));
            }
    }
    if (Input::Down(KeyCode::Mouse0))
        Press(pointer);
    Drag(pointer);
    // Asks for Held, not Up, so a press also ends if its release came while nothing was processed
    // here. A press and release within one frame still make a click.
    if (!Input::Held(KeyCode::Mouse0))
        Release(pointer);
}

void InputModule::MoveTo(Held& pointer, Vec2 position)
{
    // The first position has nothing to be compared with, and a leap from the origin could start a
    // drag.
    pointer.movement = pointer.isKnown ? position - pointer.position : Vec2();
    pointer.position = position;
    pointer.isKnown = true;
}

// Compares what was told last with what is around the hit now: an element that is moved about in the tree
// keeps its hover.
void InputModule::Hover(Held& pointer, SceneObject* hit)
{
    std::vector<Ref<SceneObject>>& hovered = pointer.hovered;
    const Pointer& record = pointer;
    // Runs from the inside out, while entered still names the old hit. Going from one button to
    // its neighbour on the same panel, the first button hears an exit, the second an enter, and
    // the panel nothing.
    for (size_t i = 0; i < hovered.size(); ++i)
        if (SceneObject* old = hovered[i]; old && !(hit && hit->IsBelow(old)))
            Notifications::Send<PointerExitHandler>(old, record);
    pointer.entered = hit;
    // Those that hear nothing new keep their place, so a mark tells the newcomers.
    static std::vector<Ref<SceneObject>> before;
    before.swap(hovered);
    hovered.clear();
    for (SceneObject* object = hit; object; object = object->Parent())
        hovered.push_back(object);
    const size_t count = hovered.size();
    // The size is read again each time, as a handler that activates the module anew clears the
    // list.
    for (size_t i = 0; i < count && i < hovered.size(); ++i) {
        SceneObject* object = hovered[i];
        const bool isOld = std::any_of(before.begin(), before.end(),
            [object](const Ref<SceneObject>& old) { return old.Get() == object; });
        if (object && !isOld)
            Notifications::Send<PointerEnterHandler>(object, record);
    }
    before.clear();
}

void InputModule::Press(Held& pointer)
{
    const Pointer& record = pointer;
    SceneObject* hit = pointer.entered;
    pointer.isDown = true;
    pointer.isDragging = false;
    pointer.pressPosition = pointer.position;
    pointer.clicked = Notifications::Nearest<ClickHandler>(hit);
    // Must come before pressed falls back on clicked, so that a spared newcomer gets neither a
    // click nor a release.
    SpareNewcomers(pointer);
    pointer.draggable = Notifications::Nearest<DragHandler>(hit);
    SceneObject* down = Notifications::Nearest<PointerDownHandler>(hit);
    pointer.pressed = down ? down : pointer.clicked.Get();

    EventSystem* events = Get<EventSystem>();
    // A press outside the selected object clears the selection. This comes before the notification
    // of the press, so that a handler which selects its own object isn't undone.
    if (events && events->Selected() && !(hit && hit->IsBelow(events->Selected())))
        events->Selected(nullptr);
    if (down)
        Notifications::Send<PointerDownHandler>(down, record);
}

// A flurry of clicks is meant for what the first one met, not for what that has brought up in its place.
void InputModule::SpareNewcomers(Held& pointer)
{
    const float now = Time::UnscaledNow();
    const bool isRepeated = now - flurry.lastPress < doubleClickTime &&
        Distance(pointer.position, flurry.position) < dragThreshold;
    if (!isRepeated)
        flurry = {pointer.clicked, pointer.position};
    else if (!Same(pointer.clicked, flurry.clicked))
        pointer.clicked = nullptr;
    // Renewed at each press, after the assignment above has put it back to its default. Presses at
    // 1.0, 1.3 and 1.6 s on one spot are thus one flurry, though the last comes 0.6 s after the
    // first.
    flurry.lastPress = now;
}

void InputModule::Drag(Held& pointer)
{
    const Pointer& record = pointer;
    if (!pointer.isDown || !pointer.draggable)
        return;
    if (!pointer.isDragging) {
        const bool isFar = Distance(pointer.position, pointer.pressPosition) >= dragThreshold;
        if (!isFar && !(pointer.draggable->Get<DragAtOnce>() && pointer.movement != Vec2()))
            return;
        pointer.isDragging = true;
        pointer.dragged = pointer.draggable;
        // When a list is dragged by a button inside it, the button is released now and loses its
        // click. An object that is both pressed and dragged keeps its click.
        if (pointer.pressed.Get() != pointer.dragged.Get()) {
            Notifications::Send<PointerUpHandler>(pointer.pressed, record);
            pointer.pressed = pointer.clicked = nullptr;
        }
        Notifications::Send<BeginDragHandler>(pointer.dragged, record);
    }
    if (pointer.movement != Vec2())
        Notifications::Send<DragHandler>(pointer.dragged, record);
}

void InputModule::Release(Held& pointer)
{
    const Pointer& record = pointer;
    if (!pointer.isDown)
        return;
    // Cleared before anything is sent: a handler that deactivates the module comes back here
    // through LetGo and must not cause a second release.
    pointer.isDown = false;
    Notifications::Send<PointerUpHandler>(pointer.pressed, record);
    pointer.pressed = nullptr;
    // The click needs the same target at both ends: pressing a button, sliding off it and letting
    // go there clicks nothing.
    if (SceneObject* clicked = pointer.clicked;
        clicked && Notifications::Nearest<ClickHandler>(pointer.entered) == clicked)
        Notifications::Send<ClickHandler>(clicked, record);
    pointer.clicked = pointer.draggable = nullptr;
    if (std::exchange(pointer.isDragging, false))
        Notifications::Send<EndDragHandler>(pointer.dragged, record);
    pointer.dragged = nullptr;
}

void InputModule::LetGo(Held& pointer)
{
    // Release would otherwise click whatever the pointer is still over.
    pointer.clicked = nullptr;
    Release(pointer);
    Hover(pointer, nullptr);
}

void InputModule::Reset(Held& pointer)
{
    pointer.hovered.clear();
    pointer.entered = pointer.pressed = pointer.dragged = pointer.clicked = pointer.draggable = nullptr;
    // With isKnown off, the next MoveTo reports no movement.
    pointer.isDown = pointer.isDragging = pointer.isKnown = false;
}

}
