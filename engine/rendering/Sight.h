#pragma once
#include "engine/core/SceneObject.h"

namespace engine {

class Camera;
struct View;

/// A component that wants to know whether cameras see the renderers of its object:
///
///     class Sign : public Component, public SightHandler
///     {
///         void OnSeen() override { Enabled(true); }
///         void OnUnseen() override { Enabled(false); }
///     };
struct SightHandler
{
    /// The first camera sees it; none does any more. Both also reach components that are switched off.
    virtual void OnSeen() {}
    virtual void OnUnseen() {}
    /// A camera is about to draw it. Things may still move for it, and other cameras may `Render`.
    virtual void OnBeforeDrawn(Camera*) {}

protected:
    ~SightHandler() = default;
};

/// For the drawing code: tells such components.
class Sight
{
public:
    /// Gives whether anybody heard of it, so that things may have moved.
    static bool Tell(Camera& camera, const View& view);
    /// No camera draws in this frame any more.
    static void EndFrame();
};

}
