#pragma once
#include "engine/input/KeyCode.h"
#include "engine/maths/Rect.h"
#include "engine/maths/Vector.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

enum class TouchPhase
{
    Began,
    Moved,
    Stationary,
    Ended,
    Cancelled
};

/// A finger on the screen. It is still listed in the frame in which it is lifted.
struct Touch
{
    int finger = 0; ///< The lowest number that was free when it came.
    TouchPhase phase = TouchPhase::Began;
    Vec2 position;
    Vec2 movement;     ///< In this frame.
    float seconds = 0; ///< The time that the movement took.

    bool IsOver() const { return phase == TouchPhase::Ended || phase == TouchPhase::Cancelled; }
};

/// What the player does with keyboard, mouse, fingers and pads. It stands still during a frame, so every hook
/// of that frame reads the same. Positions are pixels from the bottom left.
class Input
{
public:
    /// The bare device, whoever the press belongs to.
    static bool Held(KeyCode code);
    static bool Down(KeyCode code);
    static bool Up(KeyCode code);
    /// Whether anything went down, typed text included.
    static bool AnyDown();

    static bool MousePresent();
    static Vec2 MousePosition();
    static Vec2 MouseMovement();
    /// Notches in this frame, away from the player and to the right positive.
    static Vec2 MouseWheel();
    /// Released while the press belongs to the user interface. 0 is the left button, 1 the right one.
    static bool MouseHeld(int button);
    static bool MouseDown(int button);
    static bool MouseUp(int button);
    static bool CursorVisible();
    static void CursorVisible(bool value);

    /// In the order in which they came.
    static const std::vector<Touch>& Touches();
    /// The first finger also moves the mouse and holds its left button.
    static bool TouchesActAsMouse();
    static void TouchesActAsMouse(bool value);

    /// What was typed in this frame.
    static const std::string& Text();
    /// True in the frame in which a key goes down, and again whenever it repeats: for editing text.
    static bool Typed(KeyCode key);
    /// While a text field is edited, its keys move nothing else and input methods may open.
    static bool IsEditingText();
    static void BeginEditingText(Rect field = {});
    static void EndEditingText();

    /// Named buttons and axes of the input map. `Axis` eases toward what keys say, `AxisRaw` doesn't.
    static float Axis(std::string_view name);
    static float AxisRaw(std::string_view name);
    static bool Button(std::string_view name);
    static bool ButtonDown(std::string_view name);
    static bool ButtonUp(std::string_view name);

    /// The names of all connected pads.
    static const std::vector<std::string>& Joysticks();

    // For the event system of the user interface, which runs before anybody else reads: a press that began on
    // an element that handles it is no press to the game, until it is let go.

    static void ClaimMouse(int button);
    /// Also claims the mouse button that the finger holds.
    static void ClaimFinger(int finger);
    /// Of this frame only.
    static void ClaimWheel();
};

DESCRIBE_ENUM(TouchPhase, Began, Moved, Stationary, Ended, Cancelled)

}
