/*
 * Translates SDL events into the engine's device events, and sends rumble, cursor and text input
 * requests back to SDL. Take is hooked to the window during static setup and hands each event to a
 * helper, which converts codes, units and directions and calls Devices::Add. Places come out in
 * pixels with y pointing up, whereas SDL counts down from the top. While input is scripted, events
 * are dropped and motors are left alone.
 */
#include "engine/input/SdlDevices.h"

#include "engine/frame/Frame.h"
#include "engine/input/Devices.h"
#include "engine/system/Screen.h"
#include "engine/text/Strings.h"
#include "engine/window/Window.h"
#include <SDL.h>

namespace engine {

namespace {

// Motors stop by themselves soon after the game hangs, so they are told again while they run.
constexpr Uint32 rumbleLasts = 1000, rumbleAgain = 500;
Uint32 lastRefresh = 0;

// SDL gives the mouse in window units, which can be larger than pixels on dense screens. A window
// 800 units wide with 1600 pixels has a perUnit.x of 2.
struct PixelScale
{
    Vec2 perUnit;

    explicit PixelScale(Uint32 windowId)
    {
        // They stay 0 if the window is gone; the scale is then 1 instead of a division by zero.
        int width = 0, height = 0;
        if (SDL_Window* window = SDL_GetWindowFromID(windowId))
            SDL_GetWindowSize(window, &width, &height);
        const Vec2Int pixels = Window::PixelSize();
        perUnit = {width ? float(pixels.x) / width : 1, height ? float(pixels.y) / height : 1};
    }
    // The extra 1 makes the rows end at 0: with a height of 600 and a scale of 1, y 599 becomes 0
    // and y 0 becomes 599.
    Vec2 Place(int x, int y) const { return {x * perUnit.x, float(Screen::Height()) - (y + 1) * perUnit.y}; }
    // A distance has no origin, so only its sign is turned.
    Vec2 Way(int x, int y) const { return {x * perUnit.x, -y * perUnit.y}; }
};

// What a key types when no text is edited. Other alphabets have no capitals here.
std::string TextOf(const SDL_Keysym& key)
{
    // Both strings must stay in step, as a character is swapped for the one at the same position:
    // `1` and `!` are both at 1.
    constexpr std::string_view plain = "`1234567890-=[]\\;',./", shifted = "~!@#$%^&*()_+{}|:\"<>?";
    constexpr std::string_view keypad = "/*-+\n1234567890.";
    // With these keys held it is a shortcut, not text.
    if (key.mod & (KMOD_CTRL | KMOD_ALT | KMOD_GUI))
        return {};
    // The keypad string follows the order of the scancodes: Keypad5 is 9 after the divide key, and
    // place 9 holds `5`. The line break only fills the place of Enter. Digits and the period need
    // Num Lock.
    if (key.scancode >= SDL_SCANCODE_KP_DIVIDE && key.scancode <= SDL_SCANCODE_KP_PERIOD) {
        const bool isDigit = key.scancode >= SDL_SCANCODE_KP_1;
        const bool isText = key.scancode != SDL_SCANCODE_KP_ENTER && (!isDigit || key.mod & KMOD_NUM);
        return isText ? std::string(1, keypad[key.scancode - SDL_SCANCODE_KP_DIVIDE]) : std::string();
    }
    SDL_Keycode letter = key.sym;
    // Leaves out control characters such as Return and Escape, and keys that have no character,
    // which SDL marks with this bit.
    if (letter < ' ' || letter == SDLK_DELETE || letter & SDLK_SCANCODE_MASK)
        return {};
    const bool isShifted = key.mod & KMOD_SHIFT;
    // Shift and Caps Lock cancel each other out for letters; other characters heed Shift alone.
    if (letter >= 'a' && letter <= 'z') {
        if (isShifted != bool(key.mod & KMOD_CAPS))
            letter += 'A' - 'a';
    } else if (const size_t place = plain.find(char(letter));
               isShifted && letter < 127 && place != plain.npos) {
        // The limit of 127 is needed because the search sees only the low byte: U+0131 would pass
        // for `1`.
        letter = shifted[place];
    }
    return Strings::Encode(char32_t(letter));
}

// The text goes with the first press only. While text is being edited it is left empty, because
// SDL then sends the characters as SDL_TEXTINPUT, and they would arrive twice.
void TakeKey(const SDL_KeyboardEvent& event)
{
    // Keyboard values of KeyCode equal SDL's scancodes, A being 4 in both, so the cast is enough.
    const KeyCode code = KeyCode(event.keysym.scancode);
    if (event.type == SDL_KEYUP)
        Devices::Add({.kind = DeviceEvent::Release, .code = code});
    else if (event.repeat)
        Devices::Add({.kind = DeviceEvent::Repeat, .code = code});
    else
        Devices::Add({.kind = DeviceEvent::Press,
            .code = code,
            .text = SdlDevices::IsEditingText() ? std::string() : TextOf(event.keysym)});
}

void TakeMouseButton(const SDL_MouseButtonEvent& event)
{
    // SDL counts left, middle, right from 1, KeyCode left, right, middle from 0: SDL's 3 becomes
    // Mouse1. The -1 is never used, as button 0 is kept out below.
    constexpr std::array<int, 8> numbers = {-1, 0, 2, 1, 3, 4, 5, 6};
    if (event.button >= 1 && event.button < numbers.size())
        Devices::Add({.kind = event.type == SDL_MOUSEBUTTONDOWN ? DeviceEvent::Press : DeviceEvent::Release,
            .code = MouseCode(numbers[event.button])});
}

void TakeFinger(const SDL_TouchFingerEvent& event)
{
    // Touchpads report fingers as well, but those don't point at places on the screen.
    if (SDL_GetTouchDeviceType(event.touchId) != SDL_TOUCH_DEVICE_DIRECT)
        return;
    // SDL gives fractions from the top: y 0.25 on a height of 800 becomes 600.
    const Vec2 place = {event.x * Screen::Width(), (1 - event.y) * Screen::Height()};
    if (event.type == SDL_FINGERDOWN) {
        Devices::Add({.kind = DeviceEvent::TouchBegin, .device = event.fingerId, .place = place});
        return;
    }
    // Also sent when the finger is lifted, since the TouchEnd carries no place.
    Devices::Add({.kind = DeviceEvent::TouchMove, .device = event.fingerId, .place = place});
    if (event.type == SDL_FINGERUP)
        Devices::Add({.kind = DeviceEvent::TouchEnd, .device = event.fingerId});
}

PadType TypeOfPad(SDL_GameController* pad)
{
    switch (SDL_GameControllerGetType(pad)) {
    case SDL_CONTROLLER_TYPE_XBOX360:
    case SDL_CONTROLLER_TYPE_XBOXONE:
        return PadType::Xbox;
    case SDL_CONTROLLER_TYPE_PS4:
        return PadType::PS4;
    case SDL_CONTROLLER_TYPE_PS5:
        return PadType::PS5;
    case SDL_CONTROLLER_TYPE_NINTENDO_SWITCH_PRO:
    case SDL_CONTROLLER_TYPE_NINTENDO_SWITCH_JOYCON_LEFT:
    case SDL_CONTROLLER_TYPE_NINTENDO_SWITCH_JOYCON_RIGHT:
    case SDL_CONTROLLER_TYPE_NINTENDO_SWITCH_JOYCON_PAIR:
        return PadType::Switch;
    default:
        return PadType::Other;
    }
}

// The index is only good for opening the pad; later events name it by its instance id, so that is
// what Devices gets. The pad stays open until its removal is reported.
void Connect(int index)
{
    SDL_GameController* pad = SDL_GameControllerOpen(index);
    if (!pad)
        return;
    SDL_Joystick* joystick = SDL_GameControllerGetJoystick(pad);
    // Room for 32 hex digits and the closing zero.
    char model[33] = {};
    SDL_JoystickGetGUIDString(SDL_JoystickGetGUID(joystick), model, sizeof(model));
    const char* name = SDL_GameControllerName(pad);
    Devices::Add({.kind = DeviceEvent::PadConnect,
        .device = SDL_JoystickInstanceID(joystick),
        .text = name ? name : "Gamepad",
        .padType = TypeOfPad(pad),
        .padModel = model});
}

void TakeAxis(const SDL_ControllerAxisEvent& event)
{
    if (event.axis >= SDL_CONTROLLER_AXIS_MAX)
        return;
    const bool isUpward = event.axis == SDL_CONTROLLER_AXIS_LEFTY || event.axis == SDL_CONTROLLER_AXIS_RIGHTY;
    // The range of SDL is lopsided: -32768 would give slightly less than -1.
    const float value = std::max(event.value / 32767.0f, -1.0f);
    // Stick y is turned because SDL counts it downward. The 1 skips PadAxis::None; the rest has
    // SDL's order.
    Devices::Add({.kind = DeviceEvent::Stick,
        .device = event.which,
        .amount = {isUpward ? -value : value, 0},
        .axis = PadAxis(event.axis + 1)});
}

void TakePadButton(const SDL_ControllerButtonEvent& event)
{
    // Up to here PadButton has SDL's order. The next SDL button, 15, would turn into LeftTrigger.
    if (event.button <= SDL_CONTROLLER_BUTTON_DPAD_RIGHT)
        Devices::Add(
            {.kind = event.type == SDL_CONTROLLERBUTTONDOWN ? DeviceEvent::Press : DeviceEvent::Release,
                .code = CodeOf(PadButton(event.button)),
                .device = event.which});
}

void Take(const SDL_Event& event)
{
    if (Devices::IsScripted())
        return;
    switch (event.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        return TakeKey(event.key);
    case SDL_TEXTINPUT:
        return Devices::Add({.kind = DeviceEvent::Text, .text = event.text.text});
    case SDL_MOUSEMOTION: {
        const PixelScale scale(event.motion.windowID);
        return Devices::Add({.kind = DeviceEvent::MouseMove,
            .place = scale.Place(event.motion.x, event.motion.y),
            .amount = scale.Way(event.motion.xrel, event.motion.yrel)});
    }
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        return TakeMouseButton(event.button);
    case SDL_MOUSEWHEEL:
        return Devices::Add(
            {.kind = DeviceEvent::MouseWheel, .amount = {event.wheel.preciseX, event.wheel.preciseY}});
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
        return TakeFinger(event.tfinger);
    case SDL_CONTROLLERDEVICEADDED:
        return Connect(event.cdevice.which);
    case SDL_CONTROLLERDEVICEREMOVED:
        // Here `which` is an instance id, unlike the device index that comes with an added pad.
        if (SDL_GameController* pad = SDL_GameControllerFromInstanceID(event.cdevice.which))
            SDL_GameControllerClose(pad);
        return Devices::Add({.kind = DeviceEvent::PadDisconnect, .device = event.cdevice.which});
    case SDL_CONTROLLERAXISMOTION:
        return TakeAxis(event.caxis);
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
        return TakePadButton(event.cbutton);
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED ||
            event.window.event == SDL_WINDOWEVENT_FOCUS_LOST)
            Devices::Add(
                {.kind = DeviceEvent::Focus, .isOn = event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED});
        return;
    }
}

// Exists for its initializer, which sets the hook.
const bool isListening = [] {
    Window::onEvent = Take;
    return true;
}();

// Renewing every 500 ms a rumble that lasts 1000 leaves no gap. The unsigned difference stays
// right even when the tick counter wraps. Pads with both motors at 0 need no renewal.
const FrameWork keepRumbling{
    Moment::Input, [] {
        if (!Window::IsOpen() || Devices::IsScripted() || SDL_GetTicks() - lastRefresh < rumbleAgain)
            return;
        lastRefresh = SDL_GetTicks();
        for (const auto& pad : Devices::state.pads)
            if (pad->controller.LeftMotor() > 0 || pad->controller.RightMotor() > 0)
                SdlDevices::Rumble(pad->device, pad->controller.LeftMotor(), pad->controller.RightMotor());
    }};

}

void SdlDevices::ShowCursor(bool isVisible)
{
    if (Window::IsOpen())
        SDL_ShowCursor(isVisible ? SDL_ENABLE : SDL_DISABLE);
}

void SdlDevices::EditText(bool isOn, Rect field)
{
    if (!Window::IsOpen())
        return;
    if (!isOn) {
        SDL_StopTextInput();
        return;
    }
    const Vec2Int pixels = Window::PixelSize();
    // SDL wants the upper edge counted from the top: with 600 pixels, a field at y 100 and 30 high
    // starts at 470.
    const SDL_Rect place{
        int(field.x), pixels.y - int(field.y + field.height), int(field.width), int(field.height)};
    SDL_SetTextInputRect(&place);
    SDL_StartTextInput();
}

bool SdlDevices::IsEditingText() { return Window::IsOpen() && SDL_IsTextInputActive(); }

// Expects strengths from 0 to 1, as Vibrate ensures; others wouldn't fit into Uint16. 0.5 becomes
// 32767.
void SdlDevices::Rumble(std::int64_t pad, float left, float right)
{
    if (!Window::IsOpen() || Devices::IsScripted())
        return;
    // Gives null for a pad that has been closed, so an unplugged one is passed over.
    if (SDL_GameController* controller = SDL_GameControllerFromInstanceID(SDL_JoystickID(pad)))
        SDL_GameControllerRumble(controller, Uint16(left * 0xFFFF), Uint16(right * 0xFFFF), rumbleLasts);
}

}
