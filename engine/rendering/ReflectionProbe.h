#pragma once
#include "engine/core/Transform.h"
#include "engine/maths/Bounds.h"
#include "engine/rendering/Texture.h"

namespace engine {

enum class ReflectionProbeMode
{
    Baked,    ///< Looks around once.
    Realtime, ///< Looks in another direction each frame.
    Custom    ///< Shows its picture.
};
DESCRIBE_ENUM(ReflectionProbeMode, Baked, Realtime, Custom)

/// Sees what is around it, and glossy things in its box mirror that in place of the sky. Above the lowest
/// level of quality.
class ReflectionProbe : public Component
{
public:
    static constexpr bool isBehaviour = false;

    ReflectionProbeMode mode = ReflectionProbeMode::Baked;
    Vec3 size{10, 10, 10}; ///< Of the box around it, along the world's axes.
    Vec3 center;
    int resolution = 128; ///< Of each side that it looks to.
    float nearPlane = 0.1f, farPlane = 100;
    LayerMask cullingMask{~0u};
    Ref<Texture> picture; ///< An equirectangular panorama, like a sky's.

    ReflectionProbeMode Mode() const { return mode; }
    void Mode(ReflectionProbeMode value) { mode = value; }
    Texture* Picture() const { return picture; }
    void Picture(Texture* value) { picture = value; }
    engine::Bounds Bounds() const { return engine::Bounds::FromSize(transform->Position() + center, size); }

    /// Looks around again before the next frame is drawn.
    void Render() { sidesToDraw = sides; }

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Reflections;
    static constexpr int sides = 6;
    int sidesToDraw = sides;
    int nextSide = 0;
    std::shared_ptr<class Panorama> drawn;

    DESCRIBE(ReflectionProbe, Component,
        (mode, size, center, resolution, nearPlane, farPlane, cullingMask, picture),
        ((void(ReflectionProbeMode))Mode, (void(Texture*))Picture, Render))
};

}
