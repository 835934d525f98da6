#pragma once
#include "game/Game.h"

namespace engine {
class Camera;
}

namespace game {

class PropPlacer;

/// Finds the place in the room that the placer points at, and keeps what it holds out of what is there.
class PropPlacerPositioner : public Component
{
public:
    Ref<PropPlacer> propPlacer;
    LayerMask raycastMask{~0u};
    float raycastDistance = 30;
    bool logInfo = false;

    /// Where it points at nothing, the placer stays.
    Vec3 GetPosition();

protected:
    virtual Vec3 GetSafePosition(Vec3 raycastPoint, const Camera& camera) = 0;

    DESCRIBE(PropPlacerPositioner, Component, (propPlacer, raycastMask, raycastDistance, logInfo))
};

}
