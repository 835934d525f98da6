#pragma once
#include "engine/input/InputPlayers.h"
#include "engine/maths/Rect.h"

namespace engine {

/// The real devices. Without a window there are none, and nothing happens.
class SdlDevices
{
public:
    static void ShowCursor(bool isVisible);
    static void EditText(bool isOn, Rect field);
    static bool IsEditingText();
    static void Rumble(std::int64_t pad, float left, float right);
};

}
