/*
 * Compares, once a frame, the distance to a target with a limit and raises an event only when the
 * answer flips.
 */
#include "framework/wiring/Events.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Tells when a target goes far away and when it comes near again.
class DistanceToTransformChecker : public Component
{
public:
    BoundEvent<> onDistanceNearStart, onDistanceFarStart;
    Ref<Transform> target;
    float checkDistance = 0;
    bool isFar = false;

    bool IsFar() const { return isFar; }
    void IsFar(bool value)
    {
        // The new state is stored before the event, so listeners already read it.
        if (std::exchange(isFar, value) != value)
            (value ? onDistanceFarStart : onDistanceNearStart).Raise();
    }

    void OnFrame() override
    {
        // Exactly at the limit counts as near; without a target the last state stays.
        if (target)
            IsFar(Distance(transform->Position(), target->Position()) > checkDistance);
    }

    DESCRIBE(DistanceToTransformChecker, Component,
        (onDistanceNearStart, onDistanceFarStart, target, checkDistance, isFar), ((void(bool))IsFar))
};

}
