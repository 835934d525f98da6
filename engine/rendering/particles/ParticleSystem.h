#pragma once
#include "engine/core/Transform.h"
#include "engine/maths/Curve.h"
#include "engine/maths/Random.h"

namespace engine {

/// A number that is the same for all particles, or a random one between two.
struct ParticleRange
{
    float low = 0, high = 0;

    ParticleRange() = default;
    ParticleRange(float value) : low(value), high(value) {}
    ParticleRange(float low, float high) : low(low), high(high) {}

    float Pick(RandomGenerator& random) const { return low == high ? low : random.Range(low, high); }
    /// The upper value. Writing it scales both; from 0 both become it.
    float Multiplier() const { return high; }
    void Multiplier(float value)
    {
        *this = high == 0 ? ParticleRange(value) : ParticleRange(low * value / high, value);
    }

    DESCRIBE(ParticleRange, void, (low, high))
};

/// Many particles at once, at a time after the start.
struct ParticleBurst
{
    float time = 0;
    int lowest = 10, highest = 10;
    int cycles = 1;
    float interval = 1;
    DESCRIBE(ParticleBurst, void, (time, lowest, highest, cycles, interval))
};

struct ParticleEmission
{
    bool enabled = true;
    ParticleRange overTime = 10;
    ParticleRange overDistance = 0;
    std::vector<ParticleBurst> bursts;
    DESCRIBE(ParticleEmission, void, (enabled, overTime, overDistance, bursts))
};

enum class EmitterShape
{
    Sphere,
    Circle,
    Box,
    BoxShell,
    BoxEdge,
    Cone
};
DESCRIBE_ENUM(EmitterShape, Sphere, Circle, Box, BoxShell, BoxEdge, Cone)

/// Where particles begin. Spheres and circles send them outward, the others along Z.
struct ParticleShape
{
    EmitterShape kind = EmitterShape::Cone;
    float radius = 1;
    float radiusThickness = 1; ///< 0: only from the surface.
    float angle = 25;          ///< How far a cone opens.
    Vec3 scale{1, 1, 1}, position;
    DESCRIBE(ParticleShape, void, (kind, radius, radiusThickness, angle, scale, position))
};

struct Particle
{
    Vec3 position, velocity;
    Vec3 rotation; ///< In degrees.
    float startSize = 1;
    Color startColor;
    float age = 0, lifetime = 1;
};

/// Lets many small things fly: dust, stars, sparks, sweat.
class ParticleSystem : public Component
{
public:
    static constexpr bool isBehaviour = false;

    float duration = 5;
    bool loop = true;
    bool playOnAwake = true;
    ParticleRange startDelay, lifetime = 5, speed = 5, size = 1, rotation;
    Color color, secondColor; ///< Each particle takes one between them.
    float gravity = 0;        ///< Times that of the world.
    float simulationSpeed = 1;
    bool inWorldSpace = false;
    int mostParticles = 1000;
    ParticleEmission emission;
    ParticleShape shape;
    // Over a particle's life, which goes from 0 to 1.
    Gradient colorOverLife;
    Curve sizeOverLife; ///< Without keys always 1.
    Vec3 velocityOverLife;
    ParticleRange inheritedVelocity; ///< The share of the emitter's own movement.

    void StartColor(Color value) { color = secondColor = value; }
    Color StartColor() const { return secondColor; }
    float SimulationSpeed() const { return simulationSpeed; }
    void SimulationSpeed(float value);

    /// Does nothing on a system that plays.
    void Play() { Play(true); }
    void Play(bool childrenToo);
    /// Ends emission; what flies goes on.
    void Stop() { Stop(true); }
    void Stop(bool childrenToo);
    void Clear() { particles.clear(); }
    /// Adds particles now.
    void Emit(int count);
    bool IsPlaying() const { return isPlaying; }
    bool IsStopped() const { return !isPlaying && particles.empty(); }
    /// Whether any is alive or still to come.
    bool IsAlive(bool childrenToo = true) const;

    /// The living ones, which may be changed.
    const std::vector<Particle>& Particles() const { return particles; }
    std::vector<Particle>& Particles() { return particles; }
    Vec3 TotalVelocity(const Particle& particle) const { return particle.velocity + velocityOverLife; }
    Color ColorOf(const Particle& particle) const;
    float SizeOf(const Particle& particle) const;

    void OnEnable() override;
    void OnDisable() override;

    /// All by the frame's time.
    static void AdvanceAll();

private:
    void Advance(float seconds);
    void Move(float seconds);
    void EmitOverTime(float seconds);
    void EmitBursts(float before, float after);
    void Begin(Particle& particle);

    std::vector<Particle> particles;
    RandomGenerator random;
    float time = 0; ///< Since emission began, without the delay.
    float delay = 0;
    float due = 0; ///< Parts of particles that wait to be whole.
    Vec3 lastPosition, emitterVelocity;
    bool isPlaying = false;

    DESCRIBE(ParticleSystem, Component,
        (duration, loop, playOnAwake, startDelay, lifetime, speed, size, rotation, color, secondColor,
            gravity, simulationSpeed, inWorldSpace, mostParticles, emission, shape, colorOverLife,
            sizeOverLife, velocityOverLife, inheritedVelocity),
        ((void())Play, (void())Stop, Clear, Emit, (void(Color))StartColor, (void(float))SimulationSpeed))
};

}
