/*
 * Answers the game's questions from the state that `Devices::BeginFrame` has set up for this
 * frame. Down and up come from comparing `held` with `before`. Key queries show the bare device,
 * while mouse buttons, the wheel and named input leave out what the user interface has claimed.
 * Named input goes through `InputMap::Find`, and an unknown name reads as 0 or false.
 */
#include "engine/input/Input.h"

#include "engine/input/Devices.h"
#include "engine/input/SdlDevices.h"
#include "engine/system/Device.h"

namespace engine {

namespace {

DeviceState& state = Devices::state;

struct Press
{
    bool isHeld = false, wasHeld = false;

    bool IsDown() const { return isHeld && !wasHeld; }
    bool IsUp() const { return wasHeld && !isHeld; }
};
Press PressOf(KeyCode code)
{
    const int place = Devices::PlaceOf(code);
    return place < 0 ? Press() : Press{state.held[place], state.before[place]};
}
// A claimed button reads as neither held now nor before, so the game gets no `MouseUp` for it
// either.
Press UnclaimedMouse(int button)
{
    const KeyCode code = MouseCode(button);
    const int place = Devices::PlaceOf(code);
    return button < 0 || place < 0 || state.claimed[place] ? Press() : PressOf(code);
}

}

bool Input::Held(KeyCode code) { return PressOf(code).isHeld; }
bool Input::Down(KeyCode code) { return PressOf(code).IsDown(); }
bool Input::Up(KeyCode code) { return PressOf(code).IsUp(); }
bool Input::AnyDown() { return (state.held & ~state.before).any() || !state.text.empty(); }

bool Input::MousePresent() { return Device::Kind() == DeviceKind::Desktop; }
Vec2 Input::MousePosition() { return state.mousePosition; }
Vec2 Input::MouseMovement() { return state.mouseMovement; }
Vec2 Input::MouseWheel() { return state.isWheelClaimed ? Vec2() : state.mouseWheel; }
bool Input::MouseHeld(int button) { return UnclaimedMouse(button).isHeld; }
bool Input::MouseDown(int button) { return UnclaimedMouse(button).IsDown(); }
bool Input::MouseUp(int button) { return UnclaimedMouse(button).IsUp(); }

bool Input::CursorVisible() { return state.isCursorVisible; }
void Input::CursorVisible(bool value)
{
    if (std::exchange(state.isCursorVisible, value) != value)
        SdlDevices::ShowCursor(value);
}

const std::vector<Touch>& Input::Touches() { return state.touches; }
bool Input::TouchesActAsMouse() { return state.touchesActAsMouse; }
void Input::TouchesActAsMouse(bool value)
{
    state.touchesActAsMouse = value;
    // The finger lets go of the mouse at once, but the button only with the next `BeginFrame`, so
    // the current frame still reads as before.
    if (!value && std::exchange(state.mouseFinger, std::nullopt))
        Devices::Add({.kind = DeviceEvent::Release, .code = KeyCode::Mouse0});
}

const std::string& Input::Text() { return state.text; }
bool Input::Typed(KeyCode key)
{
    const int place = Devices::PlaceOf(key);
    return Down(key) || (place >= 0 && state.repeated[place]);
}
bool Input::IsEditingText() { return state.isEditingText; }
void Input::BeginEditingText(Rect field)
{
    state.isEditingText = true;
    // Keys that are already down, such as the one that opened the field, stop acting on named
    // input until they are pressed anew.
    Devices::ClaimKeys();
    SdlDevices::EditText(true, field);
}
void Input::EndEditingText()
{
    if (std::exchange(state.isEditingText, false))
        SdlDevices::EditText(false, {});
}

float Input::Axis(std::string_view name)
{
    const InputBinding* binding = InputMap::Find(name);
    // Only keys and pads together are held to -1 to 1; the mouse comes on top. Keys at 1, a stick
    // at 0.5 and the mouse at 3 give 4.
    return binding ? Clamp(InputMap::EasedKeys(*binding) + binding->Pads(), -1, 1) + binding->Mouse() : 0;
}
float Input::AxisRaw(std::string_view name)
{
    const InputBinding* binding = InputMap::Find(name);
    return binding ? Clamp(binding->Keys() + binding->Pads(), -1, 1) + binding->Mouse() : 0;
}
bool Input::Button(std::string_view name)
{
    const InputBinding* binding = InputMap::Find(name);
    return binding && binding->IsHeld();
}
bool Input::ButtonDown(std::string_view name)
{
    const InputBinding* binding = InputMap::Find(name);
    // A binding counts as a whole: pressing its second key while the first is held is no new
    // press.
    return binding && binding->IsHeld() && !binding->WasHeld();
}
bool Input::ButtonUp(std::string_view name)
{
    const InputBinding* binding = InputMap::Find(name);
    return binding && binding->WasHeld() && !binding->IsHeld();
}

const std::vector<std::string>& Input::Joysticks() { return state.joystickNames; }

void Input::ClaimMouse(int button)
{
    const int place = Devices::PlaceOf(MouseCode(button));
    // Only a held button can be claimed.
    if (place >= 0 && state.held[place])
        state.claimed.set(place);
}
void Input::ClaimFinger(int finger)
{
    // `touches` and `touchDevices` share their indices. A finger that doesn't hold the mouse
    // button claims nothing.
    for (size_t i = 0; i < state.touches.size(); ++i)
        if (state.touches[i].finger == finger && state.touchDevices[i] == state.mouseFinger)
            ClaimMouse(0);
}
void Input::ClaimWheel() { state.isWheelClaimed = true; }

}
