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

    /// From a click until the routines of the next frame, so that whoever asks once a frame sees it.
    bool IsClicked() const { return clickedFrame == Time::FrameCount() || IsRunning("ClearIsClicked"); }

    // For those that derive from it, and for messages.
    void OnPressed();
    void OnClicked();

private:
    Routine ClearIsClicked();

    int clickedFrame = -1;

    DESCRIBE(GenericButton, Component, (), ((void(bool))Interactable, IsClicked, OnPressed, OnClicked))
};

}
