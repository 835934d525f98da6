#pragma once
#include "engine/core/Component.h"
#include "engine/rendering/Material.h"

namespace engine {

/// What surrounds a scene: the ambient light, the sky and the fog. Scene files write it under
/// `environment`; that of the active scene is in force.
class Environment : public Component
{
public:
    static constexpr bool isBehaviour = false;

    Color ambientSky{0.6f, 0.68f, 0.78f, 1}, ambientEquator{0.55f, 0.5f, 0.46f, 1},
        ambientGround{0.4f, 0.32f, 0.26f, 1};
    float ambientIntensity = 1;
    float reflectionIntensity = 1;
    float lampIntensity = 1; ///< Of all local lights: the darker it is, the more they tell.
    float lampReach = 1000;  ///< None reaches farther: where that is short, there are pools of light.
    float dazzle = 0;        ///< How much less one sees of the light around beside a lamp.
    Ref<Material> sky;
    bool fog = false;
    Color fogColor{0.6f, 0.66f, 0.72f, 1};
    float fogStart = 10, fogEnd = 100;

    Color AmbientSky() const { return ambientSky; }
    void AmbientSky(Color value) { ambientSky = value; }
    Color AmbientEquator() const { return ambientEquator; }
    void AmbientEquator(Color value) { ambientEquator = value; }
    Color AmbientGround() const { return ambientGround; }
    void AmbientGround(Color value) { ambientGround = value; }
    float AmbientIntensity() const { return ambientIntensity; }
    void AmbientIntensity(float value) { ambientIntensity = value; }
    float ReflectionIntensity() const { return reflectionIntensity; }
    void ReflectionIntensity(float value) { reflectionIntensity = value; }
    float LampIntensity() const { return lampIntensity; }
    void LampIntensity(float value) { lampIntensity = value; }
    Material* Sky() const { return sky; }
    void Sky(Material* value) { sky = value; }
    bool Fog() const { return fog; }
    void Fog(bool value) { fog = value; }
    Color FogColor() const { return fogColor; }
    void FogColor(Color value) { fogColor = value; }
    float FogStart() const { return fogStart; }
    void FogStart(float value) { fogStart = value; }
    float FogEnd() const { return fogEnd; }
    void FogEnd(float value) { fogEnd = value; }

    /// The one of the active scene, which gets one if it has none.
    static Environment* Current();
    /// The same, or none. While a scene's file is read, it is that scene's.
    static Environment* Find();
    /// Reflections follow the sky again from the next frame on.
    static void UpdateLighting();

    void OnAuthored() override;
    void OnEnable() override;
    void OnDisable() override;

    DESCRIBE(Environment, Component,
        (ambientSky, ambientEquator, ambientGround, ambientIntensity, reflectionIntensity, lampIntensity,
            lampReach, dazzle, sky, fog, fogColor, fogStart, fogEnd),
        ((void(Color))AmbientSky, (void(Color))AmbientEquator, (void(Color))AmbientGround,
            (void(float))AmbientIntensity, (void(float))ReflectionIntensity, (void(float))LampIntensity,
            (void(Material*))Sky, (void(bool))Fog, (void(Color))FogColor, (void(float))FogStart,
            (void(float))FogEnd))
};

}
