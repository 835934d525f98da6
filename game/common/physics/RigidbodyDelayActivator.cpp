/*
 * Runs the delayed switching on from one lasting instance, so that it goes on while the bodies'
 * own objects are off.
 */
#include "game/common/physics/RigidbodyDelayActivator.h"
#include "engine/physics/Joint.h"

namespace game {

RigidbodyDelayActivator* RigidbodyDelayActivator::Instance()
{
    if (!instance) {
        instance = SceneObject::Make("Rigidbody Delay Activator")->Add<RigidbodyDelayActivator>();
        KeepAcrossLoads(instance->object);
    }
    return instance;
}

void RigidbodyDelayActivator::DelayActivateJointRigidbodies(const std::vector<Ref<Rigidbody>>& bodies)
{
    // Walks a copy, since switching objects off may run code that changes the caller's list.
    for (Rigidbody* body : std::vector(bodies)) {
        if (!body || !body->Get<Joint>())
            continue;
        body->object->Active(false);
        DelayActivateRigidbody(body);
    }
}

Routine RigidbodyDelayActivator::ActivateAfterStep(Ref<Rigidbody> body)
{
    co_await PhysicsStep();
    // The body may have been destroyed during the wait.
    if (body)
        body->object->Active(true);
}

}
