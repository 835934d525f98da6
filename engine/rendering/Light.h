#pragma once
#include "engine/core/Component.h"
#include "engine/rendering/Texture.h"

namespace engine {

enum class LightKind
{
    Directional,
    Point,
    Spot
};
DESCRIBE_ENUM(LightKind, Directional, Point, Spot)
enum class LightMode
{
    Auto,
    PerPixel,
    PerVertex ///< Gives way to others where a surface can't take them all.
};
DESCRIBE_ENUM(LightMode, Auto, PerPixel, PerVertex)
enum class LightShadows
{
    None,
    Hard,
    Soft
};
DESCRIBE_ENUM(LightShadows, None, Hard, Soft)
enum class ShadowResolution
{
    Low,
    Medium,
    High
};
DESCRIBE_ENUM(ShadowResolution, Low, Medium, High)

/// A directional, point or spot light: a sun, a lamp or a beam.
class Light : public Component
{
public:
    static constexpr bool isBehaviour = false;

    LightKind kind = LightKind::Point;
    engine::Color color;
    float intensity = 1;
    float range = 10;
    float innerAngle = 20, outerAngle = 30; ///< Of a beam, in degrees across.
    LayerMask layers{~0u};                  ///< What a lamp or beam shines on.
    LightMode mode = LightMode::Auto;
    LightShadows shadows = LightShadows::None;
    float shadowStrength = 1;
    float shadowNearPlane = 0.2f; ///< What is nearer casts no shadow, such as the lamp's own body.
    ShadowResolution shadowResolution = ShadowResolution::Medium;
    Ref<Texture> cookie; ///< What a beam shines through.

    LightKind Kind() const { return kind; }
    void Kind(LightKind value) { kind = value; }
    engine::Color Color() const { return color; }
    void Color(engine::Color value);
    float Intensity() const { return intensity; }
    void Intensity(float value);
    float Range() const { return range; }
    void Range(float value);
    float InnerAngle() const { return innerAngle; }
    void InnerAngle(float value);
    float OuterAngle() const { return outerAngle; }
    void OuterAngle(float value);
    LightMode Mode() const { return mode; }
    void Mode(LightMode value) { mode = value; }
    LightShadows Shadows() const { return shadows; }
    void Shadows(LightShadows value) { shadows = value; }
    float ShadowStrength() const { return shadowStrength; }
    void ShadowStrength(float value);
    float ShadowNearPlane() const { return shadowNearPlane; }
    void ShadowNearPlane(float value);
    Texture* Cookie() const { return cookie; }
    void Cookie(Texture* value) { cookie = value; }

    /// The enabled ones on active objects, oldest first.
    static const std::vector<Light*>& All();

    void OnEnable() override;
    void OnDisable() override;

    DESCRIBE(Light, Component,
        (kind, color, intensity, range, innerAngle, outerAngle, layers, mode, shadows, shadowStrength,
            shadowNearPlane, shadowResolution, cookie),
        ((void(LightKind))Kind, (void(engine::Color))Color, (void(float))Intensity, (void(float))Range,
            (void(float))InnerAngle, (void(float))OuterAngle, (void(LightMode))Mode,
            (void(LightShadows))Shadows, (void(float))ShadowStrength, (void(float))ShadowNearPlane,
            (void(Texture*))Cookie))
};

}
