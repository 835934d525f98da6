#pragma once
#include "framework/input/InputMethodDetector.h"

namespace framework {

/// Base of what adapts to what the player uses: when it appears, and at every change.
class InputMethodResponder : public Component
{
public:
    void OnEnable() override
    {
        if (InputMethodDetector* detector = InputMethodDetector::Instance())
            HandleInputMethodChanged(detector->CurrentInputMethod(), InputMethod::Unkown);
        InputMethodDetector::InputMethodChanged.Add(this, &InputMethodResponder::HandleInputMethodChanged);
    }
    void OnDisable() override
    {
        InputMethodDetector::InputMethodChanged.Remove(this, &InputMethodResponder::HandleInputMethodChanged);
    }
    virtual void HandleInputMethodChanged(InputMethod newInputMethod, InputMethod oldInputMethod) = 0;

    DESCRIBE(InputMethodResponder, Component, ())
};

/// Hides the mouse cursor from those who don't use it.
class HideCursorByInputMethod : public InputMethodResponder
{
public:
    void OnDisable() override;
    void HandleInputMethodChanged(InputMethod newInputMethod, InputMethod oldInputMethod) override;

    DESCRIBE(HideCursorByInputMethod, InputMethodResponder, ())
};

}
