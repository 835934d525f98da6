/*
 * Collects device events in a queue and, once a frame, plays them into the state that the game
 * reads. `BeginFrame` first ages the state of the last frame, then hands each event to `Do`, which
 * lets `Take` carry it out or puts it back into the queue for the next frame. So an event may
 * wait, but it keeps its place before later ones of its kind. Handlers call `Do` themselves for
 * what follows from an event, such as the mouse press of a finger. Bits in the sets are found by
 * `PlaceOf`, not by the bare key code.
 */
#include "engine/input/Devices.h"

#include "engine/frame/Frame.h"
#include "engine/input/SdlDevices.h"
#include "engine/system/Clock.h"
#include "engine/system/Reset.h"

namespace engine {

namespace {

constexpr int keyPlaces = 512;
constexpr int mousePlaces = 7;
constexpr int joystickPlaces = 20;
// Keys take 0 to 511, mouse buttons 512 to 518 and pad buttons 519 to 538, so 539 places must fit.
static_assert(keyPlaces + mousePlaces + joystickPlaces <= codePlaces);

// A press that ends within the frame is still seen: what a key does after its first change waits here for the
// next frame, and all that must not overtake it waits too.
std::vector<DeviceEvent> queue, working;
// Places with a change that was put off in this frame. Later changes of the same place must wait
// too, or a release could overtake its press.
std::bitset<codePlaces> waits;
// The same for whole groups: mouse buttons with mouse moves, and key presses with repeats and
// text.
bool mouseWaits, typingWaits;
bool isScripted = false;

Controller MakeController(ControllerType type, std::string name)
{
    Controller controller;
    controller.type = type;
    controller.name = controller.hardwareName = std::move(name);
    return controller;
}
Controller keyboard = MakeController(ControllerType::Keyboard, "Keyboard");
Controller mouse = MakeController(ControllerType::Mouse, "Mouse");

DeviceState& state = Devices::state;

ResetAtStart reset{[] {
    queue.clear();
    state = {};
    isScripted = false;
    Devices::keeps = nullptr;
    SdlDevices::ShowCursor(true);
    SdlDevices::EditText(false, {});
}};
const FrameWork beginFrame{Moment::Input, Devices::BeginFrame};

bool IsKey(KeyCode code) { return int(code) < keyPlaces; }
bool IsEditingKey(KeyCode code)
{
    return (code >= KeyCode::Return && code <= KeyCode::Tab) ||
        (code >= KeyCode::Insert && code <= KeyCode::Up) || code == KeyCode::KeypadEnter;
}
bool IsControl(KeyCode code) { return code == KeyCode::LeftControl || code == KeyCode::RightControl; }
bool IsShift(KeyCode code) { return code == KeyCode::LeftShift || code == KeyCode::RightShift; }
bool IsMouse(KeyCode code) { return code >= KeyCode::Mouse0 && code <= KeyCode::Mouse6; }
bool IsJoystick(KeyCode code) { return code >= KeyCode::Joystick0; }

// The reverse of `PlaceOf` for keys and mouse buttons only: 513 gives `Mouse1`. Places of pad
// buttons must not come here.
KeyCode CodeAt(int place)
{
    return KeyCode(place < keyPlaces ? place : place - keyPlaces + int(KeyCode::Mouse0));
}

DeviceEvent PadRelease(const Pad& pad, int button)
{
    return {.kind = DeviceEvent::Release, .code = CodeOf(PadButton(button)), .device = pad.device};
}

bool HasMouseChanged()
{
    for (int i = keyPlaces; i < keyPlaces + mousePlaces; ++i)
        if (state.held[i] != state.before[i])
            return true;
    return false;
}

struct PadNames
{
    const char *plain, *mapped;
};
// For other pads the pointers lead into `model`, so they hold only as long as that string does;
// `Connect` copies them at once.
PadNames NamesOf(PadType type, const std::string& model)
{
    switch (type) {
    case PadType::Xbox:
        return {"Xbox Controller", "XInput Gamepad"};
    case PadType::PS4:
        return {"Wireless Controller", "Sony DualShock 4"};
    case PadType::PS5:
        return {"DualSense Wireless Controller", "Sony DualSense"};
    case PadType::Switch:
        return {"Joy-Con", "Joy-Con"};
    default:
        return {model.c_str(), model.c_str()};
    }
}

bool IsOfTouch(const DeviceEvent& event)
{
    return event.kind >= DeviceEvent::TouchBegin && event.kind <= DeviceEvent::TouchCancel;
}
// Looks for put-off touch events of this finger. While `BeginFrame` works, the queue holds only
// what was put off, since the events being played lie in `working`.
bool TouchWaits(std::int64_t device)
{
    return std::any_of(queue.begin(), queue.end(),
        [&](const DeviceEvent& event) { return IsOfTouch(event) && event.device == device; });
}

// Lifted fingers that are still listed keep their number: with 0 and 2 in the list, the next
// finger gets 1.
int LowestFreeFinger()
{
    int finger = 0;
    while (std::any_of(state.touches.begin(), state.touches.end(),
        [&](const Touch& touch) { return touch.finger == finger; }))
        ++finger;
    return finger;
}

}

Vec2 Pad::Stick(PadAxis horizontal) const { return {axes[int(horizontal)], axes[int(horizontal) + 1]}; }

// `KeyCode::None` is 0 and has no place, nor has a pad button above `Joystick19`. Callers must
// check for -1 before they use the result as an index.
int Devices::PlaceOf(KeyCode code)
{
    const int number = int(code);
    if (number > 0 && number < keyPlaces)
        return number;
    if (IsMouse(code))
        return keyPlaces + number - int(KeyCode::Mouse0);
    if (IsJoystick(code) && code <= KeyCode::Joystick19)
        return keyPlaces + mousePlaces + number - int(KeyCode::Joystick0);
    return -1;
}

void Devices::Add(DeviceEvent event)
{
    if (!keeps || !keeps(event))
        queue.push_back(std::move(event));
}

bool Devices::IsScripted() { return isScripted; }

void Devices::IsScripted(bool value)
{
    if (std::exchange(isScripted, value) == value)
        return;
    // `Releases` reads the old queue before it is replaced. What was queued is dropped, and the
    // new source starts with nothing held and, after the next lines, no pad connected.
    queue = Releases();
    for (const auto& pad : state.pads)
        if (pad->controller.isConnected)
            Add({.kind = DeviceEvent::PadDisconnect, .device = pad->device});
}

void Devices::BeginFrame()
{
    state.before = state.held;
    // A claim outlasts the release by a frame: `held` is still that of the last frame here, so the
    // frame that sees the key go up still finds it claimed. The next call drops the claim.
    state.claimed &= state.held;
    state.repeated.reset();
    state.mouseMovement = state.mouseWheel = {};
    state.isWheelClaimed = false;
    state.text.clear();
    // Backwards, because erasing moves the later entries. `touches` and `touchDevices` share their
    // indices, so they must lose the same one. A lifted finger has been readable for a whole frame
    // by now.
    for (size_t i = state.touches.size(); i-- > 0;) {
        Touch& touch = state.touches[i];
        if (touch.IsOver()) {
            state.touches.erase(state.touches.begin() + i);
            state.touchDevices.erase(state.touchDevices.begin() + i);
        } else {
            touch.phase = TouchPhase::Stationary;
            touch.movement = {};
            touch.seconds = Time::UnscaledDelta();
        }
    }

    waits.reset();
    mouseWaits = typingWaits = false;
    // Leaves `queue` empty for what `Do` puts off, so events can be added to it during the loop.
    // They stay in order and come before all that is added later.
    working.swap(queue);
    for (DeviceEvent& event : working)
        Do(std::move(event));
    working.clear();
}

void Devices::Do(DeviceEvent event)
{
    if (!Take(event))
        queue.push_back(std::move(event));
}

// True means that the event is done with, even if it was ignored, as with an unknown code. False
// makes `Do` queue it again, so a handler must not return false after applying the event, or it
// would count twice.
bool Devices::Take(const DeviceEvent& event)
{
    switch (event.kind) {
    case DeviceEvent::Press:
        return SetHeld(event, true);
    case DeviceEvent::Release:
        return SetHeld(event, false);
    case DeviceEvent::Repeat:
        if (const int place = PlaceOf(event.code); place >= 0 && !typingWaits)
            state.repeated.set(place);
        return !typingWaits;
    case DeviceEvent::Text:
        if (!typingWaits) {
            state.text += event.text;
            state.lastActive = &keyboard;
        }
        return !typingWaits;
    case DeviceEvent::MouseMove:
        return MoveMouse(event);
    case DeviceEvent::MouseWheel:
        state.mouseWheel += event.amount;
        return true;
    case DeviceEvent::TouchBegin:
        return BeginTouch(event);
    case DeviceEvent::TouchMove:
    case DeviceEvent::TouchEnd:
    case DeviceEvent::TouchCancel:
        return ChangeTouch(event);
    case DeviceEvent::Stick:
        MoveStick(event);
        return true;
    case DeviceEvent::PadConnect:
        Connect(event);
        return true;
    case DeviceEvent::PadDisconnect:
        return Disconnect(event);
    case DeviceEvent::Focus:
        SetFocus(event.isOn);
        return true;
    }
    return true;
}

// Sets one key or button, at most one change per place and frame. If a key is pressed and released
// between two frames, the press is taken now and the release waits: one frame reads it as down,
// the next as up.
bool Devices::SetHeld(const DeviceEvent& event, bool isHeld)
{
    const int place = PlaceOf(event.code);
    Pad* pad = IsJoystick(event.code) ? FindPad(event.device) : nullptr;
    if (place < 0 || (IsJoystick(event.code) && !pad))
        return true;

    // All pads share the places of their buttons: one is up once nobody holds it.
    const std::uint32_t bit = pad ? 1u << (int(event.code) - int(KeyCode::Joystick0)) : 0;
    // For keys and mouse buttons `bit` is 0, so no pad counts here. If two pads hold the same
    // button and one lets go, the shared place stays held.
    const bool isHeldByAny = isHeld || std::ranges::any_of(state.pads, [&](const auto& other) {
        return other.get() != pad && other->held & bit;
    });

    const bool types = isHeld && IsKey(event.code);
    const bool isBehindOthers = waits[place] || (IsMouse(event.code) && mouseWaits) || (types && typingWaits);
    const bool hasChangedBefore = state.held[place] != state.before[place];
    // Only a real second change has to wait. A second press of a key that is already down alters
    // nothing and passes.
    const bool changesAgain = hasChangedBefore && state.held[place] != isHeldByAny;
    // While Control is held a line takes no letters, so those before it are written first.
    const bool cutsOffText = isHeld && IsControl(event.code) && state.isEditingText && !state.text.empty();
    if (isBehindOthers || changesAgain || cutsOffText) {
        waits.set(place);
        mouseWaits |= IsMouse(event.code);
        // Letters mean something else with Control or Shift, so they don't overtake these either.
        typingWaits |= types || (state.isEditingText && (IsControl(event.code) || IsShift(event.code)));
        return false;
    }
    // What Delete or an arrow does to a line is done before the next letter is written.
    typingWaits |= types && state.isEditingText && IsEditingKey(event.code);

    if (pad)
        pad->held = isHeld ? pad->held | bit : pad->held & ~bit;
    // The shared place follows all pads, while `pad->held` above keeps what this one holds;
    // `Disconnect` and `Releases` need that to let go of the right buttons.
    state.held[place] = isHeldByAny;
    if (!isHeld)
        return true;
    state.text += event.text;
    state.lastActive = pad ? &pad->controller : IsMouse(event.code) ? &mouse : &keyboard;
    // Keys that go down during editing are kept from named buttons and axes. The claim lasts until
    // the key is let go, even if editing ends before.
    if (state.isEditingText && IsKey(event.code))
        state.claimed.set(place);
    return true;
}

void Devices::ClaimKeys()
{
    for (int place = 0; place < keyPlaces; ++place)
        if (state.held[place])
            state.claimed.set(place);
}

// A click hits what lay under the pointer when the button went down, however fast the hand moves on.
bool Devices::MoveMouse(const DeviceEvent& event)
{
    // While a finger acts as the mouse, moves of the real one are dropped, or the pointer would
    // jump between the two.
    if (state.mouseFinger)
        return true;
    // Once a button has changed in this frame, moves wait, and with them all later clicks, so
    // these can't overtake the moves. With a move to 10, a press and a move to 50, this frame
    // reads a press at 10 and the next one position 50.
    mouseWaits |= HasMouseChanged();
    if (mouseWaits)
        return false;
    state.mousePosition = event.place;
    state.mouseMovement += event.amount;
    if (event.amount.x != 0 || event.amount.y != 0)
        state.lastActive = &mouse;
    return true;
}

// Lists a new finger. If its number is still listed, the old touch is cancelled where needed and
// the new one waits until `BeginFrame` has removed it, so a number is never listed twice.
bool Devices::BeginTouch(const DeviceEvent& event)
{
    if (TouchWaits(event.device))
        return false;
    const auto known = std::find(state.touchDevices.begin(), state.touchDevices.end(), event.device);
    if (known != state.touchDevices.end()) {
        if (!state.touches[known - state.touchDevices.begin()].IsOver())
            Do({.kind = DeviceEvent::TouchCancel, .device = event.device});
        return false;
    }
    // Must be asked before the new touch is added. Lifted fingers don't count, so a finger that
    // comes in the frame in which the last one left can take over the mouse.
    const bool isFirst = std::all_of(
        state.touches.begin(), state.touches.end(), [](const Touch& touch) { return touch.IsOver(); });
    state.touches.push_back({LowestFreeFinger(), TouchPhase::Began, event.place, {}, Time::UnscaledDelta()});
    state.touchDevices.push_back(event.device);
    if (isFirst && state.touchesActAsMouse) {
        state.mouseFinger = event.device;
        state.mousePosition = event.place;
        Do({.kind = DeviceEvent::Press, .code = KeyCode::Mouse0});
    }
    return true;
}

bool Devices::ChangeTouch(const DeviceEvent& event)
{
    if (TouchWaits(event.device))
        return false;
    const auto known = std::find(state.touchDevices.begin(), state.touchDevices.end(), event.device);
    if (known == state.touchDevices.end())
        return true;
    Touch& touch = state.touches[known - state.touchDevices.begin()];
    // The frame in which a finger lands shows it as `Began`. A move or lift in the same frame
    // waits, and by `TouchWaits` all later events of that finger wait behind it.
    if (touch.phase == TouchPhase::Began)
        return false;
    if (touch.IsOver())
        return true;

    const bool isMouse = state.mouseFinger == event.device;
    if (event.kind == DeviceEvent::TouchMove) {
        const Vec2 way = event.place - touch.position;
        touch.phase = TouchPhase::Moved;
        touch.position = event.place;
        // Several moves in one frame add up: from 100 to 104 and then to 110 gives a movement of
        // 10.
        touch.movement += way;
        if (isMouse) {
            state.mousePosition = event.place;
            state.mouseMovement += way;
        }
        return true;
    }
    touch.phase = event.kind == DeviceEvent::TouchEnd ? TouchPhase::Ended : TouchPhase::Cancelled;
    if (isMouse) {
        state.mouseFinger.reset();
        Do({.kind = DeviceEvent::Release, .code = KeyCode::Mouse0});
    }
    return true;
}

void Devices::MoveStick(const DeviceEvent& event)
{
    Pad* pad = FindPad(event.device);
    if (!pad)
        return;
    constexpr float active = 0.5f, pulled = 0.5f;
    // The former value is needed to notice a trigger crossing the threshold: 0.4 to 0.7 is a
    // press, 0.7 to 0.9 is nothing, 0.9 to 0.5 a release.
    const float before = std::exchange(pad->axes[int(event.axis)], event.amount.x);
    if (event.axis == PadAxis::LeftTrigger || event.axis == PadAxis::RightTrigger) {
        const bool isPulled = event.amount.x > pulled;
        if (isPulled != (before > pulled))
            Do({.kind = isPulled ? DeviceEvent::Press : DeviceEvent::Release,
                .code = CodeOf(
                    event.axis == PadAxis::LeftTrigger ? PadButton::LeftTrigger : PadButton::RightTrigger),
                .device = event.device});
    } else if (pad->Stick(event.axis < PadAxis::RightX ? PadAxis::LeftX : PadAxis::RightX).Length() > active)
    {
        state.lastActive = &pad->controller;
    }
}

Pad* Devices::FindPad(std::int64_t device)
{
    for (const auto& pad : state.pads)
        if (pad->device == device && pad->controller.isConnected)
            return pad.get();
    return nullptr;
}

// Whoever holds a pad that was unplugged gets it back when it returns.
void Devices::Connect(const DeviceEvent& event)
{
    if (FindPad(event.device))
        return;
    const PadNames names = NamesOf(event.padType, event.text);
    const auto known = std::find_if(state.pads.begin(), state.pads.end(), [&](const auto& pad) {
        return !pad->controller.isConnected && pad->controller.typeId == event.padModel &&
            pad->controller.name == names.mapped;
    });
    // A returning pad of the same model and name takes its old entry, so pointers to its
    // `Controller` stay good. Entries are never erased, and they lie behind `unique_ptr`, so a
    // growing list doesn't move them.
    Pad& pad = known != state.pads.end() ? **known : *state.pads.emplace_back(std::make_unique<Pad>());
    pad.device = event.device;
    pad.plainName = names.plain;
    pad.controller.type = ControllerType::Joystick;
    pad.controller.name = names.mapped;
    pad.controller.hardwareName = pad.controller.hardwareId = event.text;
    pad.controller.typeId = event.padModel;
    pad.controller.isConnected = true;
    ListJoysticks();
}

bool Devices::Disconnect(const DeviceEvent& event)
{
    Pad* pad = FindPad(event.device);
    if (!pad)
        return true;
    for (int button = 0; button < joystickPlaces; ++button)
        if (pad->held >> button & 1)
            Do(PadRelease(*pad, button));
    // A button pressed in this same frame can't be released yet; its release was just queued. The
    // disconnect then waits behind it and finishes in the next frame, when nothing is held any
    // more.
    if (pad->held)
        return false;
    pad->axes = {};
    pad->controller.StopVibration();
    pad->controller.isConnected = false;
    if (state.lastActive == &pad->controller)
        state.lastActive = nullptr;
    ListJoysticks();
    return true;
}

void Devices::ListJoysticks()
{
    state.joysticks.clear();
    state.joystickNames.clear();
    for (const auto& pad : state.pads) {
        if (pad->controller.isConnected) {
            state.joysticks.push_back(&pad->controller);
            state.joystickNames.push_back(pad->plainName);
        }
    }
}

void Devices::SetFocus(bool hasFocus)
{
    if (!hasFocus) {
        // `Do` may add to the queue here, which is why `Releases` gives a list of its own instead
        // of walking the queue meanwhile.
        for (DeviceEvent& release : Releases())
            Do(std::move(release));
        for (const auto& pad : state.pads) {
            pad->controller.StopVibration();
            std::fill_n(&pad->axes[int(PadAxis::LeftX)], 4, 0.0f); // Both sticks.
        }
    }
    FrameLoop::Focus(hasFocus);
}

// Pads are asked one by one, since the shared places don't tell which pad holds a button. Some of
// these events may find nothing to let go of, such as the cancel of a finger already lifted; the
// handlers ignore those.
std::vector<DeviceEvent> Devices::Releases()
{
    std::vector<DeviceEvent> releases;
    for (int place = 0; place < keyPlaces + mousePlaces; ++place)
        if (state.held[place])
            releases.push_back({.kind = DeviceEvent::Release, .code = CodeAt(place)});
    for (const auto& pad : state.pads)
        for (int button = 0; button < joystickPlaces; ++button)
            if (pad->held >> button & 1)
                releases.push_back(PadRelease(*pad, button));
    for (std::int64_t device : state.touchDevices)
        releases.push_back({.kind = DeviceEvent::TouchCancel, .device = device});
    // Presses and touches that still wait would otherwise come through after everything else was
    // let go, and stay held.
    for (const DeviceEvent& waiting : queue) {
        if (waiting.kind == DeviceEvent::Press)
            releases.push_back(
                {.kind = DeviceEvent::Release, .code = waiting.code, .device = waiting.device});
        else if (waiting.kind == DeviceEvent::TouchBegin)
            releases.push_back({.kind = DeviceEvent::TouchCancel, .device = waiting.device});
    }
    return releases;
}

}
