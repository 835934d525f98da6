#pragma once
#include "engine/ui/events/EventSystem.h"
#include "engine/ui/events/InputSource.h"

namespace engine {

/// Turns what the player does with mouse, fingers, keys and pads into notifications. It stands beside an
/// event system; switched off, no device reaches the user interface.
class InputModule : public Component
{
public:
    std::string horizontalAxis = "Horizontal", verticalAxis = "Vertical";
    std::string submitButton = "Submit", cancelButton = "Cancel";
    float repeatDelay = 0.5f;
    float movesPerSecond = 10;
    float dragThreshold = 10;      ///< Pixels.
    float doubleClickTime = 0.35f; ///< Between one press and the next.
    Ref<InputSource> source;       ///< None: the one on this object, else the plain devices.

    InputSource* Source() const { return source; }
    void Source(InputSource* value) { source = value; }

    /// Lets go of all that is pressed and hovered, and selects nothing.
    void Deactivate();
    /// Begins anew, as if nothing had ever been pressed.
    void Activate();

    void OnDisable() override;

    // For the event system.

    /// The work of a frame.
    void Process();
    const Pointer* Find(int pointer) const;

private:
    struct Held : Pointer
    {
        /// What was told that the pointer is over it, outer ones last.
        std::vector<Ref<SceneObject>> hovered;
        Ref<SceneObject> clicked; ///< What would get the click.
        Ref<SceneObject> draggable;
        bool isDown = false;
        bool isDragging = false;
        bool isKnown = false; ///< It has been somewhere before.
        bool isOver = false;  ///< A finger that was lifted in this frame.
    };

    void Navigate(EventSystem& events);
    Vec2 Direction() const;
    float Axis(const std::string& name) const;
    bool IsButtonDown(const std::string& name) const;

    void ProcessFingers();
    void Lift(Held& finger);
    void ProcessMouse();
    Held& PointerOf(int id);
    void MoveTo(Held& pointer, Vec2 position);
    void Hover(Held& pointer, SceneObject* hit);
    void Press(Held& pointer);
    void SpareNewcomers(Held& pointer);
    void Drag(Held& pointer);
    void Release(Held& pointer);
    void LetGo(Held& pointer);
    static void Reset(Held& pointer);

    /// Quick presses on one place.
    struct Flurry
    {
        Ref<SceneObject> clicked; ///< By the first one.
        Vec2 position;
        float lastPress = -1000; ///< Real time.
    };

    std::deque<Held> pointers; ///< They stay where they are, as handlers may switch this off and on.
    Flurry flurry;
    Vec2 lastDirection;
    float nextMove = 0; ///< In real time.
    bool doesMouseRest = false;

    DESCRIBE(InputModule, Component,
        (horizontalAxis, verticalAxis, submitButton, cancelButton, repeatDelay, movesPerSecond, dragThreshold,
            doubleClickTime, source),
        (Deactivate, Activate))
};

}
