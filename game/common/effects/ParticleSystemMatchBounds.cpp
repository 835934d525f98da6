/*
 * Fits an emitter to the target box, then derives emission and particle size from the result. The
 * order in DoSync matters: the shape is resized first, its area is measured next, and the floor is
 * raised last, once the particle size is known.
 */
#include "game/common/effects/ParticleSystemMatchBounds.h"

namespace game {

static float EmitAreaSize(const ParticleShape& shape, float scale)
{
    const float r = shape.radius * scale;
    const auto [x, y, z] = shape.scale * scale;
    // The thickness picks one of two cases, with nothing in between: the whole inside emits, or
    // just the surface or rim.
    const bool isFilled = shape.radiusThickness > 0.5f;
    switch (shape.kind) {
    case EmitterShape::Sphere:
        // Filled, this is the volume, as 4 * Pi * r^2 * r / 3 is 4/3 * Pi * r^3. A radius of 2
        // gives about 33.5 filled and 50.3 as a shell.
        return 4 * Pi * r * r * (isFilled ? r / 3 : 1);
    case EmitterShape::Circle:
        return isFilled ? Pi * r * r : 2 * Pi * r;
    case EmitterShape::Box:
        return x * y * z;
    case EmitterShape::BoxShell:
        return 2 * (x * z + x * y + y * z);
    case EmitterShape::BoxEdge:
        return 4 * (x + y + z);
    default:
        // Other shapes have no measure, which leaves the emission to the base values and their
        // clamping.
        return 0;
    }
}

void ParticleSystemMatchBounds::DoSync()
{
    ParticleSystem* particles = MyParticleSystem();
    if (!particles)
        return;
    const Bounds& bounds = TargetBounds();
    const float unitSize = bounds.Size().Length();
    if (shapeResizeMethod == ShapeResizeMethod::SetTransformScale)
        transform->LocalScale(Vec3::One * (unitSize * shapeSizeScale + shapeSizeOffset));
    else
        Resize(particles->shape, bounds.Size());
    transform->PositionAndRotation(
        bounds.center, keepIdentityRotation ? Quat::Identity : transform->Rotation());
    // The first sync has no earlier centre, so the step is zero and particles already flying stay
    // put.
    const Vec3 step = bounds.center - std::exchange(lastCenter, bounds.center).value_or(bounds.center);
    if (takesParticlesAlong && particles->inWorldSpace)
        for (Particle& particle : particles->Particles())
            particle.position += step;

    // Measured before the floor is raised, so the strip cut off there does not lower the emission.
    const float area = EmitAreaSize(particles->shape, transform->LocalScale().x);
    ScaleEmission(particles->emission, area);
    if (startSizeByShape.enabled)
        particles->size = startSizeByShape.CreateMinMaxCurveByShape(unitSize);
    if (standsOnFloor)
        RaiseFloor(particles->shape, particles->size.high / 2);
    if (logInfo)
        Log::Info(this, "Emit area size = {0:0.00f}, unit size = {1:0.00f}", area, unitSize);
}

void ParticleSystemMatchBounds::Resize(ParticleShape& shape, Vec3 size)
{
    if (shape.kind == EmitterShape::Sphere || shape.kind == EmitterShape::Circle) {
        // Half the diagonal reaches the corners: a box of 2 by 3 by 6 has a diagonal of 7 and gets
        // a radius of 3.5, before scale and offset.
        shape.radius = size.Length() / 2 * shapeSizeScale + shapeSizeOffset;
        shape.scale = Vec3::One;
    } else if (shape.kind != EmitterShape::Cone) {
        shape.scale = size * shapeSizeScale + Vec3::One * shapeSizeOffset;
    }
    // Also takes back the shift that RaiseFloor made at an earlier sync.
    shape.position = {};
}

void ParticleSystemMatchBounds::RaiseFloor(ParticleShape& shape, float height)
{
    // Lifts the bottom by half a particle and keeps the top. A box 2 high with a height of 0.2
    // spans -0.8 to 1, so it becomes 1.8 high and is centred at 0.1. A box lower than that half
    // particle shrinks to a flat layer instead of turning inside out.
    const float bottom = height - shape.scale.y / 2, top = std::max(shape.scale.y / 2, bottom);
    shape.scale.y = top - bottom;
    shape.position.y = (top + bottom) / 2;
}

void ParticleSystemMatchBounds::ScaleEmission(ParticleEmission& emission, float area) const
{
    if (rateOverTimeByShape.enabled)
        emission.overTime = rateOverTimeByShape.CreateMinMaxCurveByShape(area);
    // Surplus entries on either side are ignored, and bursts without one keep their counts.
    for (size_t i = 0; i < std::min(burstByShapes.size(), emission.bursts.size()); ++i) {
        if (!burstByShapes[i].enabled)
            continue;
        const ParticleRange count = burstByShapes[i].CreateMinMaxCurveByShape(area);
        // Rounding the two ends differently keeps fractions alive: 2.6 at both ends becomes 2 to
        // 3.
        emission.bursts[i].lowest = TruncateToInt(count.low);
        emission.bursts[i].highest = RoundToInt(count.high);
    }
}

}
