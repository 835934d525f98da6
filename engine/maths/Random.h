#pragma once
#include "engine/maths/Vector.h"
#include <compare>

namespace engine {

/// Small, fast random numbers, the same on every machine for the same seed.
class RandomGenerator
{
public:
    constexpr RandomGenerator() = default;
    explicit constexpr RandomGenerator(std::uint64_t seed) : state(seed) {}

    /// All 64 bits at random.
    constexpr std::uint64_t Next()
    {
        std::uint64_t bits = state += 0x9e3779b97f4a7c15;
        bits = (bits ^ (bits >> 30)) * 0xbf58476d1ce4e5b9;
        bits = (bits ^ (bits >> 27)) * 0x94d049bb133111eb;
        return bits ^ (bits >> 31);
    }
    /// 0 to 1, both ends possible.
    constexpr float Value() { return static_cast<float>(Next() >> 40) / 0xffffff; }
    /// Between both ends, which are possible too.
    constexpr float Range(float a, float b)
    {
        return static_cast<float>(a + (static_cast<double>(b) - a) * Value());
    }
    /// a and above, below b; a when nothing lies between.
    constexpr int Range(int a, int b)
    {
        const std::uint64_t bits = Next() >> 32;
        const std::uint32_t count = b > a ? static_cast<std::uint32_t>(b) - static_cast<std::uint32_t>(a) : 0;
        return static_cast<int>(
            static_cast<std::uint32_t>(a) + static_cast<std::uint32_t>(bits * count >> 32));
    }

    Vec2 InsideUnitCircle();
    Vec3 InsideUnitSphere();
    Vec3 OnUnitSphere();

    friend bool operator==(const RandomGenerator&, const RandomGenerator&) = default;

private:
    std::uint64_t state = 0;
};

/// An id that is unlike any other and sorts in no particular order.
struct Id128
{
    std::uint64_t high = 0, low = 0;

    friend constexpr auto operator<=>(const Id128&, const Id128&) = default;
};

/// The one source of chance that the whole game shares, on the main thread.
class Random
{
public:
    /// All that the next draws depend on; ids have a stream of their own, so they shift no other draw.
    struct State
    {
        RandomGenerator draws, ids;

        friend bool operator==(const State&, const State&) = default;
    };

    static void Seed(std::uint64_t seed);
    static void SeedFromClock();
    static State Save() { return state; }
    static void Restore(const State& saved) { state = saved; }

    static float Value() { return state.draws.Value(); }
    static float Range(float a, float b) { return state.draws.Range(a, b); }
    static int Range(int a, int b) { return state.draws.Range(a, b); }
    static Vec2 InsideUnitCircle() { return state.draws.InsideUnitCircle(); }
    static Vec3 InsideUnitSphere() { return state.draws.InsideUnitSphere(); }
    static Vec3 OnUnitSphere() { return state.draws.OnUnitSphere(); }
    static Id128 NewId() { return {state.ids.Next(), state.ids.Next()}; }

private:
    static constinit inline State state{};
};

} // namespace engine
