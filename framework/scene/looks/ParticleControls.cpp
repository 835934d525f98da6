// Lets scenes drive clouds of particles.
#include "engine/rendering/particles/ParticleSystem.h"
#include "framework/wiring/Getters.h"

namespace framework {

/// Toolbox: Turns each particle into the direction in which it flies.
class ParticleRotationByVelocity : public Component
{
public:
    using Requires = Classes<ParticleSystem>;

    bool useTotalVelocity = false;

    void OnAfterFrame() override
    {
        ParticleSystem& system = *Get<ParticleSystem>();
        for (Particle& particle : system.Particles()) {
            const Vec3 velocity = useTotalVelocity ? system.TotalVelocity(particle) : particle.velocity;
            // Velocities of a system in world space are turned into the axes of this object first;
            // otherwise they are local already.
            const Vec3 way = system.inWorldSpace ? transform->VectorToLocal(velocity) : velocity;
            // The particle's present up direction serves as the hint for the new one, so it keeps
            // its roll as far as the direction of flight allows.
            particle.rotation = Quat::Look(way, Quat::Euler(particle.rotation) * Vec3::Up).Eulers();
        }
    }

    DESCRIBE(ParticleRotationByVelocity, Component, (useTotalVelocity))
};

/// Toolbox: Gives scenes the values of the particles beside it.
class ParticleSystemPropertyExposure : public Component
{
public:
    using Requires = Classes<ParticleSystem>;

    bool IsPlaying() const { return System().IsPlaying(); }
    void IsPlaying(bool value)
    {
        // Acts on a change alone, so setting true on a system that is playing does not call Play
        // again.
        if (value != IsPlaying())
            value ? System().Play() : System().Stop();
    }
// Makes a getter and a setter that go through the multiplier of one range: StartSize reads and
// writes size.Multiplier(). A further value needs a line below and, for scenes to reach its
// setter, an entry in DESCRIBE.
#define PARTICLE_VALUE(Name, range)                                                                          \
    float Name() const { return System().range.Multiplier(); }                                               \
    void Name(float value) { System().range.Multiplier(value); }
    PARTICLE_VALUE(StartSize, size)
    PARTICLE_VALUE(RateOverTime, emission.overTime)
    PARTICLE_VALUE(RateOverDistance, emission.overDistance)
    PARTICLE_VALUE(StartLifeTime, lifetime)
    PARTICLE_VALUE(StartSpeed, speed)
    PARTICLE_VALUE(StartDelay, startDelay)
    PARTICLE_VALUE(InheritVelocityMultiplier, inheritedVelocity)
#undef PARTICLE_VALUE
    float SimulationSpeed() const { return System().SimulationSpeed(); }
    // Written out by hand, because the system offers this as a plain number without a multiplier.
    void SimulationSpeed(float value) { System().SimulationSpeed(value); }

private:
    // Can be dereferenced without a test, since Requires names the component.
    ParticleSystem& System() const { return *Get<ParticleSystem>(); }

    DESCRIBE(ParticleSystemPropertyExposure, Component, (),
        ((void(bool))IsPlaying, (void(float))StartSize, (void(float))RateOverTime,
            (void(float))RateOverDistance, (void(float))StartLifeTime, (void(float))StartSpeed,
            (void(float))StartDelay, (void(float))InheritVelocityMultiplier, (void(float))SimulationSpeed))
};

/// Toolbox: Plays and stops all particles on its object and below it.
class ParticleSystemsPlayer : public Component
{
public:
    BoundEvent<> onPlay, onStop;

    void Play()
    {
        for (const Ref<ParticleSystem>& system : systems.GetComponentsInChildren(this, true))
            if (system)
                system->Play();
        // Raised after the systems have been told, and also if there were none.
        onPlay.Raise();
    }
    void Stop()
    {
        for (const Ref<ParticleSystem>& system : systems.GetComponentsInChildren(this, true))
            if (system)
                system->Stop();
        onStop.Raise();
    }
    // The method is named by a string, so renaming Play means changing it here too. Both calls may
    // wait at once: PlayAfterDelay(1) and StopAfterDelay(4) give three seconds of play.
    void PlayAfterDelay(float delay) { CallLater("Play", delay); }
    void StopAfterDelay(float delay) { CallLater("Stop", delay); }

private:
    ComponentsGetter<ParticleSystem> systems;

    DESCRIBE(ParticleSystemsPlayer, Component, (onPlay, onStop), (Play, Stop, PlayAfterDelay, StopAfterDelay))
};

}
