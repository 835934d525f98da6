#pragma once
#include "engine/types/Describe.h"

namespace engine {

/// Everything that can be pressed, stored by number. Keys are named after what stands on them on an English
/// keyboard, but mean the place: `W` lies above `S` on every keyboard.
// clang-format off
enum class KeyCode
{
    None = 0,
    A = 4, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, Digit0,
    Return, Escape, Backspace, Tab, Space, Minus, Equals, LeftBracket, RightBracket, Backslash,
    Semicolon = 51, Quote, BackQuote, Comma, Period, Slash, CapsLock,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    PrintScreen, ScrollLock, Pause, Insert, Home, PageUp, Delete, End, PageDown, Right, Left, Down, Up,
    NumLock, KeypadDivide, KeypadMultiply, KeypadMinus, KeypadPlus, KeypadEnter,
    Keypad1, Keypad2, Keypad3, Keypad4, Keypad5, Keypad6, Keypad7, Keypad8, Keypad9, Keypad0, KeypadPeriod,
    Menu = 101,
    LeftControl = 224, LeftShift, LeftAlt, LeftSystem, RightControl, RightShift, RightAlt, RightSystem,

    /// Left, right, middle, and whatever else the mouse has.
    Mouse0 = 1000, Mouse1, Mouse2, Mouse3, Mouse4, Mouse5, Mouse6,

    /// Of any pad, in the order of `PadButton`.
    Joystick0 = 1100, Joystick1, Joystick2, Joystick3, Joystick4, Joystick5, Joystick6, Joystick7, Joystick8,
    Joystick9, Joystick10, Joystick11, Joystick12, Joystick13, Joystick14, Joystick15, Joystick16, Joystick17,
    Joystick18, Joystick19
};

/// The buttons of a pad by their place. A trigger is pressed when it is pulled more than halfway.
enum class PadButton
{
    South, East, West, North, Back, Guide, Start, LeftStick, RightStick, LeftShoulder, RightShoulder,
    Up, Down, Left, Right, LeftTrigger, RightTrigger
};

enum class PadAxis { None, LeftX, LeftY, RightX, RightY, LeftTrigger, RightTrigger };

/// Decides the names by which a pad is known.
enum class PadType { Other, Xbox, PS4, PS5, Switch };
// clang-format on

constexpr KeyCode CodeOf(PadButton button) { return KeyCode(int(KeyCode::Joystick0) + int(button)); }
constexpr KeyCode MouseCode(int button) { return KeyCode(int(KeyCode::Mouse0) + button); }

const EnumInfo& DescribeEnum(KeyCode*);
DESCRIBE_ENUM(PadButton, South, East, West, North, Back, Guide, Start, LeftStick, RightStick, LeftShoulder,
    RightShoulder, Up, Down, Left, Right, LeftTrigger, RightTrigger)
DESCRIBE_ENUM(PadAxis, None, LeftX, LeftY, RightX, RightY, LeftTrigger, RightTrigger)
DESCRIBE_ENUM(PadType, Other, Xbox, PS4, PS5, Switch)

}
