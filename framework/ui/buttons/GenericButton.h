#pragma once
#include "framework/Framework.h"

namespace framework {

/// Base of all that can be pressed and clicked, whatever does it.
class GenericButton : public Component
{
public:
    Event<GenericButton*> Pressed;
    Event<GenericButton*> Clicked;

    virtual bool Interactable() const = 0;
    virtual void Interactable(bool value) = 0;

    /// In the frame of a click and the next one, so that whoever asks once a frame sees it.
    bool IsClicked() const { return clickedFrame != 0 && Time::FrameCount() - clickedFrame <= 1; }

    // For those that derive from it, and for messages.
    void OnPressed();
    void OnClicked();

private:
    int clickedFrame = 0;

    DESCRIBE(GenericButton, Component, (), ((void(bool))Interactable, IsClicked, OnPressed, OnClicked))
};

}
