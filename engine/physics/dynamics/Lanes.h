#pragma once
#include "engine/maths/Vector.h"

namespace engine {

/// A vector in the four lanes of a SIMD register, the last one 0.
struct Lanes
{
    using Four = float __attribute__((vector_size(16)));
    Four v;

    Lanes() : v{} {}
    Lanes(Four v) : v(v) {}
    Lanes(Vec3 from) : v{from.x, from.y, from.z, 0} {}
    operator Vec3() const { return {v[0], v[1], v[2]}; }

    Lanes& operator+=(Lanes b) { return *this = v + b.v; }
    Lanes& operator-=(Lanes b) { return *this = v - b.v; }
    friend Lanes operator+(Lanes a, Lanes b) { return a.v + b.v; }
    friend Lanes operator-(Lanes a, Lanes b) { return a.v - b.v; }
    friend Lanes operator*(Lanes a, Lanes b) { return a.v * b.v; }
    friend Lanes operator*(Lanes a, float s) { return a.v * s; }

    float Sum() const
    {
        const Four pairs = v + __builtin_shufflevector(v, v, 2, 3, 0, 1);
        return pairs[0] + pairs[1];
    }
};

}
