#include "engine/maths/Random.h"
#include <chrono>

namespace engine {

// Drawn anew until they fit: sines would come out differently with another maths library.

Vec2 RandomGenerator::InsideUnitCircle()
{
    Vec2 v;
    do {
        v.x = Range(-1.0f, 1.0f);
        v.y = Range(-1.0f, 1.0f);
    } while (v.LengthSquared() > 1);
    return v;
}

Vec3 RandomGenerator::InsideUnitSphere()
{
    Vec3 v;
    do {
        v.x = Range(-1.0f, 1.0f);
        v.y = Range(-1.0f, 1.0f);
        v.z = Range(-1.0f, 1.0f);
    } while (v.LengthSquared() > 1);
    return v;
}

Vec3 RandomGenerator::OnUnitSphere()
{
    const Vec2 v = InsideUnitCircle();
    const float squared = v.LengthSquared();
    const float around = 2 * std::sqrt(1 - squared);
    return {v.x * around, v.y * around, 1 - 2 * squared};
}

void Random::Seed(std::uint64_t seed)
{
    // The ids start elsewhere on the same long cycle, so that the two streams have nothing in common.
    state = {RandomGenerator(seed), RandomGenerator(RandomGenerator(~seed).Next())};
}

void Random::SeedFromClock()
{
    Seed(RandomGenerator(std::chrono::system_clock::now().time_since_epoch().count()).Next());
}

} // namespace engine
