#pragma once
#include "engine/physics/Rigidbody.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Wakes bodies one physics step late, so that their joints are made after all have found their
/// places.
class RigidbodyDelayActivator : public Component
{
public:
    /// Made at the first question, and kept across scenes.
    static RigidbodyDelayActivator* Instance();

    void DelayActivateRigidbody(Rigidbody* body) { StartRoutine("Activate", ActivateAfterStep(body)); }
    /// Switches off those that carry a joint until then.
    void DelayActivateJointRigidbodies(const std::vector<Ref<Rigidbody>>& bodies);

private:
    Routine ActivateAfterStep(Ref<Rigidbody> body);

    static inline Ref<RigidbodyDelayActivator> instance;

    DESCRIBE(RigidbodyDelayActivator, Component, (), (DelayActivateRigidbody))
};

}
