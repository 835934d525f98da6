/*
 * Simulates the particles of all enabled systems, which register themselves in a shared list that
 * AdvanceAll walks. Advance first moves old particles and removes expired ones, then measures the
 * emitter's velocity and emits new ones. EmitOverTime turns time, distance and bursts into counts,
 * Emit applies the limit and Begin fills in each particle. Every random choice of a system comes
 * from its one generator, so changing the order or number of picks changes all that follow.
 */
#include "engine/rendering/particles/ParticleSystem.h"
#include "engine/frame/Frame.h"
#include "engine/system/Clock.h"

namespace engine {

namespace {

std::vector<ParticleSystem*> systems;
const FrameWork advance{Moment::Animation, ParticleSystem::AdvanceAll, 100};

struct Start
{
    Vec3 position, direction = Vec3::Forward;
};

Vec3 InBox(RandomGenerator& random)
{
    return {random.Range(-0.5f, 0.5f), random.Range(-0.5f, 0.5f), random.Range(-0.5f, 0.5f)};
}

// The share of the radius that is left free in the middle.
float Distance(const ParticleShape& shape, RandomGenerator& random, float power)
{
    const float inner = 1 - Clamp01(shape.radiusThickness);
    // The power spreads points evenly, since area grows with the square of the radius and volume
    // with its cube. For a disc with a thickness of 0.5, the pick lies between 0.25 and 1; 0.64
    // gives 0.8 of the radius.
    return std::pow(random.Range(std::pow(inner, power), 1.0f), 1 / power) * shape.radius;
}

Start StartOf(const ParticleShape& shape, RandomGenerator& random)
{
    Start start;
    switch (shape.kind) {
    case EmitterShape::Sphere:
        start.direction = random.OnUnitSphere();
        start.position = start.direction * Distance(shape, random, 3);
        break;
    case EmitterShape::Circle:
    case EmitterShape::Cone: {
        const float angle = random.Range(0.0f, 2 * Pi), far = Distance(shape, random, 2);
        const Vec3 outward{std::cos(angle), std::sin(angle), 0};
        start.position = outward * far;
        start.direction = outward;
        if (shape.kind == EmitterShape::Cone) {
            // The tilt grows from the middle to the rim: at half the radius, an angle of 25 gives
            // 12.5 degrees. With a radius of 0 every particle takes the full angle, as there is no
            // distance to go by.
            const float open = shape.angle * Radians * (shape.radius > 0 ? far / shape.radius : 1);
            start.direction = outward * std::sin(open) + Vec3::Forward * std::cos(open);
        }
        break;
    }
    case EmitterShape::Box:
        start.position = InBox(random);
        break;
    case EmitterShape::BoxShell:
        start.position = InBox(random);
        // Moving one random axis to -0.5 or 0.5 puts the point on a face of the box.
        start.position[random.Range(0, 3)] = random.Range(0, 2) - 0.5f;
        break;
    case EmitterShape::BoxEdge: {
        start.position = InBox(random);
        const int along = random.Range(0, 3);
        // Two axes go to an end and one stays free, which leaves a point on an edge.
        for (int axis = 0; axis < 3; ++axis)
            if (axis != along)
                start.position[axis] = random.Range(0, 2) - 0.5f;
        break;
    }
    }
    // Scale and offset change only where a particle starts; its direction stays as it is.
    start.position = Scale(start.position, shape.scale) + shape.position;
    return start;
}

}

void ParticleSystem::SimulationSpeed(float value)
{
    if (IsFinite(value))
        simulationSpeed = std::max(value, 0.0f);
}

void ParticleSystem::OnEnable()
{
    // Seeding by Id makes a system repeat the same choices each time it is enabled.
    random = RandomGenerator(Id());
    constexpr size_t usual = 8; // Else somebody who sleeps takes memory now and then.
    particles.reserve(usual);
    lastPosition = transform->Position();
    // The list stays sorted by Id, so the order of the updates does not depend on which system was
    // enabled first.
    systems.insert(std::upper_bound(systems.begin(), systems.end(), this,
                       [](const ParticleSystem* a, const ParticleSystem* b) { return a->Id() < b->Id(); }),
        this);
    if (playOnAwake)
        Play(false);
}

void ParticleSystem::OnDisable()
{
    std::erase(systems, this);
    particles.clear();
    isPlaying = false;
}

void ParticleSystem::Play(bool childrenToo)
{
    // Starting again resets the clock, so bursts go off anew, and the position, so that earlier
    // movement does not count as distance. Particles still in flight are kept.
    if (!isPlaying && EnabledAndActive()) {
        isPlaying = true;
        time = due = 0;
        delay = startDelay.Pick(random);
        lastPosition = transform->Position();
    }
    if (childrenToo)
        object->EachBelow<ParticleSystem>([this](ParticleSystem& child) {
            if (&child != this)
                child.Play(false);
        });
}

void ParticleSystem::Stop(bool childrenToo)
{
    isPlaying = false;
    if (childrenToo)
        object->EachBelow<ParticleSystem>([](ParticleSystem& child) { child.isPlaying = false; });
}

bool ParticleSystem::IsAlive(bool childrenToo) const
{
    bool isAlive = isPlaying || !particles.empty();
    if (childrenToo && !isAlive)
        object->EachBelow<ParticleSystem>(
            [&](ParticleSystem& child) { isAlive |= child.isPlaying || !child.particles.empty(); });
    return isAlive;
}

void ParticleSystem::Begin(Particle& particle)
{
    const Start start = StartOf(shape, random);
    particle.position = start.position;
    particle.velocity = start.direction * speed.Pick(random);
    // World particles are converted once, here, and no longer follow the transform. Only they
    // inherit the emitter's velocity, since local ones move along with it anyway.
    if (inWorldSpace) {
        particle.position = transform->PointToWorld(start.position);
        particle.velocity =
            transform->DirectionToWorld(particle.velocity) + emitterVelocity * inheritedVelocity.Pick(random);
    }
    particle.rotation = {0, 0, rotation.Pick(random)};
    particle.startSize = size.Pick(random);
    particle.startColor = color == secondColor ? color : Lerp(color, secondColor, random.Value());
    particle.lifetime = lifetime.Pick(random);
    particle.age = 0;
}

void ParticleSystem::Emit(int count)
{
    if (!EnabledAndActive())
        return;
    // Particles beyond the limit are dropped, not saved for later.
    for (; count > 0 && static_cast<int>(particles.size()) < mostParticles; --count)
        Begin(particles.emplace_back());
}

void ParticleSystem::EmitBursts(float before, float after)
{
    for (const ParticleBurst& burst : emission.bursts)
        for (int cycle = 0; cycle < burst.cycles; ++cycle) {
            const float at = burst.time + static_cast<float>(cycle) * burst.interval;
            if (at >= after)
                break;
            if (at >= before)
                Emit(random.Range(burst.lowest, burst.highest + 1));
        }
}

void ParticleSystem::EmitOverTime(float seconds)
{
    if (delay > 0) {
        delay -= seconds;
        if (delay >= 0)
            return;
        // What is left of the step after the delay still emits: a delay of 0.1 and a step of 0.25
        // leave 0.15.
        seconds = -delay;
        delay = 0;
    }
    const float before = time;
    time += seconds;
    if (emission.enabled) {
        // A system that doesn't loop emits only up to its duration: from 4.9 of 5, a step of 0.25
        // counts as 0.1.
        const float emitting = loop ? seconds : Clamp(duration - before, 0, seconds);
        due += emission.overTime.Pick(random) * emitting;
        if (emitting > 0)
            due += emission.overDistance.Pick(random) * (transform->Position() - lastPosition).Length();
        EmitBursts(before, loop ? time : std::min(time, duration));
        // The cap also keeps the conversion to int in range. The fraction is carried over: 10 per
        // second at 60 frames adds about 0.17 a frame, so roughly every sixth frame emits one.
        due = std::min(due, static_cast<float>(mostParticles));
        const int whole = static_cast<int>(due);
        due -= static_cast<float>(whole);
        Emit(whole);
    }
    if (loop && duration > 0 && time >= duration) {
        // The time beyond the end belongs to the next round: 5.1 of 5 becomes 0.1, and bursts in
        // that first 0.1 go off now.
        time = std::fmod(time, duration);
        if (emission.enabled)
            EmitBursts(0, time);
    }
}

void ParticleSystem::Move(float seconds)
{
    constexpr float earth = 9.81f;
    Vec3 pull = Vec3::Down * (earth * gravity * seconds);
    // Local particles have local velocities, so the world's downward pull has to be turned into
    // their space.
    if (!inWorldSpace && gravity != 0)
        pull = transform->DirectionToLocal(pull);
    for (size_t i = 0; i < particles.size();) {
        Particle& particle = particles[i];
        particle.age += seconds;
        if (particle.age >= particle.lifetime) {
            // The last particle fills the gap and i stays, so that it gets its own step next. The
            // order of particles is therefore not kept.
            particle = particles.back();
            particles.pop_back();
            continue;
        }
        particle.velocity += pull;
        particle.position += TotalVelocity(particle) * seconds;
        ++i;
    }
}

void ParticleSystem::Advance(float seconds)
{
    // Moving comes before emission, so new particles are first shown where they began, at age 0.
    Move(seconds);
    const Vec3 position = transform->Position();
    // Begin reads this velocity, so it must be known before emission. A step of 0 keeps the former
    // value instead of dividing by zero.
    if (seconds > 0)
        emitterVelocity = (position - lastPosition) / seconds;
    if (isPlaying) {
        EmitOverTime(seconds);
        // A system that has emitted everything counts as playing until its last particle is gone.
        if (!loop && delay <= 0 && time >= duration && particles.empty())
            isPlaying = false;
    }
    // Only now, because EmitOverTime still measures the distance from the old position.
    lastPosition = position;
}

void ParticleSystem::AdvanceAll()
{
    for (size_t i = 0; i < systems.size(); ++i)
        systems[i]->Advance(Time::Delta() * systems[i]->simulationSpeed);
}

Color ParticleSystem::ColorOf(const Particle& particle) const
{
    return particle.startColor * colorOverLife.Evaluate(particle.age / particle.lifetime);
}

float ParticleSystem::SizeOf(const Particle& particle) const
{
    return particle.startSize *
        (sizeOverLife.Keys().empty() ? 1 : sizeOverLife.Evaluate(particle.age / particle.lifetime));
}

}
