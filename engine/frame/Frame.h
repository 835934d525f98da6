#pragma once
#include "engine/core/Component.h"

namespace engine {

/// The moments of a frame at which parts of the engine do their work, in this order; docs/frame.md tells what
/// lies between.
enum class Moment
{
    Input,
    UiEvents,
    Simulate,
    PhysicsDone, ///< In every frame, also when no step was due.
    Animation,
    Constraints,
    Layout,
    Draw
};

/// Work that is done in every frame, or at `Simulate` in every physics step:
///     static const FrameWork animate{Moment::Animation, [] { Animators::Advance(); }};
struct FrameWork
{
    FrameWork(Moment moment, void (*work)(), int order = 0);
};

/// Drives the game: one call is one frame.
class FrameLoop
{
public:
    /// Takes the real seconds since the last frame began.
    static void Run(double seconds);
    /// Tells the components on active objects that the window lost or won the focus, or was minimised or
    /// restored.
    static void Focus(bool hasFocus);
    static void Pause(bool isPaused);
    /// Tells everybody that the program ends, keeps the preferences, and destroys all objects.
    static void Quit();

private:
    static void Notify(void (*tell)(Component&));
    static void Simulate();
};

}
