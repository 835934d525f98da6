#pragma once
#include "engine/rendering/ReflectionProbe.h"
#include "engine/rendering/draw/Gl.h"

namespace engine {

struct MaterialValues;

/// What probes see around them, for glossy things to mirror.
class Reflections
{
public:
    /// Lets the probes look around that have to.
    static void Update();
    /// The one whose box is the smallest there, or none.
    static const ReflectionProbe* At(Vec3 point) { return ready.empty() ? nullptr : Find(point); }
    /// Matte things mirror too little to be worth it.
    static bool ShowOn(const MaterialValues& material);
    static GLuint TextureOf(const ReflectionProbe& probe);

    static void Add(ReflectionProbe& probe) { all.push_back(&probe); }
    static void Remove(ReflectionProbe& probe);
    static void Release();

private:
    static const ReflectionProbe* Find(Vec3 point);
    static void LookAround(ReflectionProbe& probe);
    static inline std::vector<ReflectionProbe*> all;
    static inline std::vector<const ReflectionProbe*> ready; ///< The smallest first.
};

}
