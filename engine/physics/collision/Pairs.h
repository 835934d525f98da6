#pragma once
#include <cstdint>

namespace engine {

class Collider;
struct Solid;

/// The collision filter: who may touch whom, by layers, by pairs that code switched off, and by joints.
class Pairs
{
public:
    static bool LayersTouch(int a, int b);
    static void Ignore(Collider& a, Collider& b, bool ignore);
    static bool IsIgnored(const Collider& a, const Collider& b);
    /// A destroyed collider leaves no trace.
    static void EraseIgnored(const Collider& collider);

    static bool MayTouch(const Solid& a, const Solid& b);
};

}
