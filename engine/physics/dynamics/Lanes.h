/*
 * Does arithmetic on four floats at once through the compiler's vector extensions, in two layouts.
 * Lanes keeps one vector in a register, as it is stored with a body; FourVectors keeps the same
 * component of four vectors together, so that four contacts are worked on by the same
 * instructions. From and To transpose between the two.
 */
#pragma once
#include "engine/maths/Vector.h"
#include <array>
#include <bit>

namespace engine {

/// A SIMD register, and what comparing two of them gives.
using Four = float __attribute__((vector_size(16)));
using FourFlags = int __attribute__((vector_size(16)));

inline bool IsAny(FourFlags flags)
{
    // A comparison sets all bits of a lane or none, so two ordinary 64-bit words tell whether one
    // is set.
    const auto halves = std::bit_cast<std::array<uint64_t, 2>>(flags);
    return halves[0] | halves[1];
}
/// A bit for each lane that is set, the first one lowest.
inline unsigned BitsOf(FourFlags flags)
{
    const auto halves = std::bit_cast<std::array<uint64_t, 2>>(flags & FourFlags{1, 2, 4, 8});
    const uint64_t both = halves[0] | halves[1];
    // The upper lane of each half is folded onto the lower. Lanes 1 and 3 leave 2 and 8 in the
    // upper halves, and the shift brings down 10.
    return unsigned(both | both >> 32);
}
// Where a comparison meets NaN it is false, so this and Max give b.
inline Four Min(Four a, Four b) { return a < b ? a : b; }
inline Four Max(Four a, Four b) { return a > b ? a : b; }
inline Four Sqrt(Four a) { return Four{std::sqrt(a[0]), std::sqrt(a[1]), std::sqrt(a[2]), std::sqrt(a[3])}; }

/// A vector in the four lanes of a SIMD register, the last one 0.
struct Lanes
{
    Four v;

    Lanes() : v{} {}
    // The last lane is taken as it comes; whoever passes a register keeps it 0.
    Lanes(Four v) : v(v) {}
    Lanes(Vec3 from) : v{from.x, from.y, from.z, 0} {}
    operator Vec3() const { return {v[0], v[1], v[2]}; }

    Lanes& operator+=(Lanes b) { return *this = v + b.v; }
    Lanes& operator-=(Lanes b) { return *this = v - b.v; }
    friend Lanes operator+(Lanes a, Lanes b) { return a.v + b.v; }
    friend Lanes operator-(Lanes a, Lanes b) { return a.v - b.v; }
    friend Lanes operator*(Lanes a, Lanes b) { return a.v * b.v; }
    friend Lanes operator*(Lanes a, float s) { return a.v * s; }
};

/// Four vectors, one in each lane (structure of arrays).
struct FourVectors
{
    Four x{}, y{}, z{};

    static FourVectors From(Lanes a, Lanes b, Lanes c, Lanes d)
    {
        // Indices 0 to 3 mean the first argument, 4 to 7 the second. lowAb is ax bx ay by and
        // lowCd is cx dx cy dy, so their first halves make x and their second halves y. The fourth
        // lanes are dropped.
        const Four lowAb = __builtin_shufflevector(a.v, b.v, 0, 4, 1, 5),
                   lowCd = __builtin_shufflevector(c.v, d.v, 0, 4, 1, 5),
                   highAb = __builtin_shufflevector(a.v, b.v, 2, 6, 3, 7),
                   highCd = __builtin_shufflevector(c.v, d.v, 2, 6, 3, 7);
        return {__builtin_shufflevector(lowAb, lowCd, 0, 1, 4, 5),
            __builtin_shufflevector(lowAb, lowCd, 2, 3, 6, 7),
            __builtin_shufflevector(highAb, highCd, 0, 1, 4, 5)};
    }
    void To(Lanes& a, Lanes& b, Lanes& c, Lanes& d) const
    {
        // The way back: lowXy is x0 y0 x1 y1 and lowZ is z0 0 z1 0, so a becomes x0 y0 z0 0, with
        // its last lane 0 again.
        const Four lowXy = __builtin_shufflevector(x, y, 0, 4, 1, 5),
                   lowZ = __builtin_shufflevector(z, Four{}, 0, 4, 1, 5),
                   highXy = __builtin_shufflevector(x, y, 2, 6, 3, 7),
                   highZ = __builtin_shufflevector(z, Four{}, 2, 6, 3, 7);
        a = __builtin_shufflevector(lowXy, lowZ, 0, 1, 4, 5);
        b = __builtin_shufflevector(lowXy, lowZ, 2, 3, 6, 7);
        c = __builtin_shufflevector(highXy, highZ, 0, 1, 4, 5);
        d = __builtin_shufflevector(highXy, highZ, 2, 3, 6, 7);
    }

    void operator+=(const FourVectors& b) { *this = {x + b.x, y + b.y, z + b.z}; }
    void operator-=(const FourVectors& b) { *this = *this - b; }
    friend FourVectors operator-(const FourVectors& a, const FourVectors& b)
    {
        return {a.x - b.x, a.y - b.y, a.z - b.z};
    }
    friend FourVectors operator*(const FourVectors& a, Four s) { return {a.x * s, a.y * s, a.z * s}; }
    friend FourVectors Scale(const FourVectors& a, const FourVectors& b)
    {
        return {a.x * b.x, a.y * b.y, a.z * b.z};
    }
    friend Four Dot(const FourVectors& a, const FourVectors& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
    friend FourVectors Cross(const FourVectors& a, const FourVectors& b)
    {
        return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    }
};

}
