/*
 * Emits particles from each enabled system when a contact begins with enough impulse.
 */
#include "engine/physics/Contact.h"
#include "engine/rendering/particles/ParticleSystem.h"
#include "game/Game.h"

namespace game {

/// Puffs when it is hit, the more the harder.
class RigidbodyImpactParticle : public Component
{
public:
    float EmitMinImpulse = 0.1f;
    // An impulse of 0.2 gives one particle, while a value of 0.3 on the curve rounds down to none.
    Curve EmitMultiplierByImpulse{{0, 0}, {0.1f, 0.3f}, {0.2f, 1}}; ///< Particles, rounded down.
    bool logStats = false;
    std::vector<Ref<ParticleSystem>> ImpactParticles;

    void OnContactEnter(const Contact& contact) override
    {
        const float impulse = contact.impulse.Length();
        if (impulse > EmitMinImpulse)
            for (ParticleSystem* particles : ImpactParticles)
                if (particles && particles->emission.enabled)
                    particles->Emit(FloorToInt(EmitMultiplierByImpulse.Evaluate(impulse)));
        // Has its own lower threshold, so hits too weak for a puff can be seen while tuning.
        if (logStats && impulse > 0.01f)
            Log::Info(object, "Impulse = {0:0.00}", impulse);
    }

    DESCRIBE(RigidbodyImpactParticle, Component,
        (EmitMinImpulse, EmitMultiplierByImpulse, logStats, ImpactParticles))
};

}
