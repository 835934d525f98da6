#pragma once
#include "engine/rendering/DebugLines.h"
#include "framework/Framework.h"

namespace framework {

/// A piece of a pipe or a track, which knows where the next one joins on.
class TubePart : public Component
{
public:
    Vec3 endPosition, endRotation; ///< As the piece itself sees them.

    Vec3 EndWorldPosition() const { return transform->PointToWorld(endPosition); }
    Quat EndWorldRotation() const { return transform->Rotation() * Quat::Euler(endRotation); }

    void OnDrawGuides(bool isPicked) override
    {
        if (!isPicked)
            return;
        DebugLines::Sphere(EndWorldPosition(), 0.1f);
        DebugLines::Ray(EndWorldPosition(), EndWorldRotation() * Vec3::Forward);
    }

    DESCRIBE(TubePart, Component, (endPosition, endRotation), (EndWorldPosition, EndWorldRotation))
};

}
