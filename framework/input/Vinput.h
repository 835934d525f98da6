#pragma once
#include "framework/Framework.h"

namespace framework {

/// A named button as the game sees it, whatever pressed it.
class VinputButton
{
public:
    bool Button() const { return button; }
    void Button(bool value);
    bool ButtonDown() const { return button && !buttonLastFrame; }
    bool ButtonUp() const { return !button && buttonLastFrame; }
    bool StateChangedThisFrame() const { return button != buttonLastFrame; }
    bool HasBeenSetThisFrame() const { return lastSetFrameCount == Time::FrameCount(); }

private:
    bool button = false;
    bool buttonLastFrame = false; ///< Before the first write of the frame in which it was last written.
    int lastSetFrameCount = -1;
};

class VinputAxis
{
public:
    float AxisValue() const { return axisValue; }
    void AxisValue(float value);
    bool HasBeenSetInThisFrame() const { return lastSetFrameCount == Time::FrameCount(); }

private:
    float axisValue = 0;
    int lastSetFrameCount = -1;
};

/// Where input meets the game: keys, pads and touches write named buttons and axes in every frame, and the
/// game reads them by name. A name that nobody has written reads as released, or 0.
class Vinput
{
public:
    static bool GetButton(std::string_view name) { return GetButton(0, name); }
    static bool GetButton(int playerId, std::string_view name) { return ButtonOf(playerId, name).Button(); }
    static bool GetButtonDown(std::string_view name) { return GetButtonDown(0, name); }
    static bool GetButtonDown(int playerId, std::string_view name)
    {
        return ButtonOf(playerId, name).ButtonDown();
    }
    static bool GetButtonUp(std::string_view name) { return GetButtonUp(0, name); }
    static bool GetButtonUp(int playerId, std::string_view name)
    {
        return ButtonOf(playerId, name).ButtonUp();
    }
    static bool AnyButtonDown();

    static float GetAxis(std::string_view name) { return GetAxis(0, name); }
    static float GetAxis(int playerId, std::string_view name) { return AxisOf(playerId, name).AxisValue(); }
    static Vec2 GetAxis2D(std::string_view x, std::string_view y, bool clampLength1)
    {
        return GetAxis2D(0, x, y, clampLength1);
    }
    static Vec2 GetAxis2D(int playerId, std::string_view x, std::string_view y, bool clampLength1);

    /// Several writers of one frame add up: one of them that presses is enough. `overrideValue` wins over
    /// those before.
    static void SetButton(std::string_view name, bool button, bool overrideValue = false)
    {
        SetButton(0, name, button, overrideValue);
    }
    static void SetButton(int playerId, std::string_view name, bool button, bool overrideValue = false);
    static void SetAxis(std::string_view name, float value, bool overrideValue = false)
    {
        SetAxis(0, name, value, overrideValue);
    }
    static void SetAxis(int playerId, std::string_view name, float value, bool overrideValue = false);

    /// Releases all; done whenever a scene replaces the others.
    static void ResetAllInputValues();

    static VinputButton& ButtonOf(int playerId, std::string_view name);
    static VinputAxis& AxisOf(int playerId, std::string_view name);
};

}
