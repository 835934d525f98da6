/*
 * Supplies the names and numbers of KeyCode, which the header only declares, while its other enums
 * are described right there. The table is built on the first call and shared by all later ones.
 * The pointer argument just selects this overload by its type and is never read.
 */
#include "engine/input/KeyCode.h"

namespace engine {

// Too many for one list.
const EnumInfo& DescribeEnum(KeyCode*)
{
    using Self = KeyCode;
    // The list is kept by hand: a value added to KeyCode must be added here too, or it has no
    // entry in this table.
    static const EnumInfo info{CompilerName<KeyCode>(), "KeyCode",
        {DESCRIBE_EACH(DESCRIBE_ENUM_VALUE, None, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T,
            U, V, W, X, Y, Z, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, Digit0,
            Return, Escape, Backspace, Tab, Space, Minus, Equals, LeftBracket, RightBracket, Backslash,
            Semicolon, Quote, BackQuote, Comma, Period, Slash, CapsLock) DESCRIBE_EACH(DESCRIBE_ENUM_VALUE,
            F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, PrintScreen, ScrollLock, Pause, Insert, Home,
            PageUp, Delete, End, PageDown, Right, Left, Down, Up, NumLock, KeypadDivide, KeypadMultiply,
            KeypadMinus, KeypadPlus, KeypadEnter, Keypad1, Keypad2, Keypad3, Keypad4, Keypad5, Keypad6,
            Keypad7, Keypad8, Keypad9, Keypad0, KeypadPeriod, Menu, LeftControl, LeftShift, LeftAlt,
            LeftSystem, RightControl, RightShift, RightAlt, RightSystem)
                DESCRIBE_EACH(DESCRIBE_ENUM_VALUE, Mouse0, Mouse1, Mouse2, Mouse3, Mouse4, Mouse5, Mouse6,
                    Joystick0, Joystick1, Joystick2, Joystick3, Joystick4, Joystick5, Joystick6, Joystick7,
                    Joystick8, Joystick9, Joystick10, Joystick11, Joystick12, Joystick13, Joystick14,
                    Joystick15, Joystick16, Joystick17, Joystick18, Joystick19)}};
    return info;
}

}
