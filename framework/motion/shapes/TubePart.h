#pragma once
#include "framework/Framework.h"

namespace framework {

/// A piece of a pipe or a track, which knows where the next one joins on.
class TubePart : public Component
{
public:
    Vec3 endPosition, endRotation; ///< As the piece itself sees them.

    Vec3 EndWorldPosition() const { return transform->PointToWorld(endPosition); }
    Quat EndWorldRotation() const { return transform->Rotation() * Quat::Euler(endRotation); }

    DESCRIBE(TubePart, Component, (endPosition, endRotation), (EndWorldPosition, EndWorldRotation))
};

}
