// Widgets that change what surrounds the scene: the light from everywhere, its reflections and the sky.
#include "engine/rendering/Environment.h"
#include "engine/rendering/ReflectionProbe.h"
#include "engine/system/App.h"
#include "framework/motion/transitions/TransitionWidget.h"

namespace framework {

/// Toolbox.
class EnvColorTransitionWidget : public TransitionWidget
{
public:
    // Read from its left end when out to its right end when in.
    Gradient gradient;

    // Nothing is captured: one ambient colour could not say how the whole gradient should look.
    void SaveStateProperties(bool) override {}

protected:
    void UpdateTransitionProgress(float progress) override
    {
        // Sets the sky part of the ambient light; the equator and ground colours stay as they are.
        Environment::Current()->AmbientSky(gradient.Evaluate(progress));
    }

    DESCRIBE(EnvColorTransitionWidget, TransitionWidget, (gradient))
};

/// Toolbox.
class EnvLightingColorsTransitionWidget : public TransitionWidget
{
public:
    struct EnvLightingColors
    {
        Color skyColor, equatorColor, groundColor;

        DESCRIBE(EnvLightingColors, void, (skyColor, equatorColor, groundColor))
    };
    // The states at progress 1 and 0. Both are full sets, so each of the three colours blends on
    // its own.
    EnvLightingColors inColors, outColors;

    void SaveStateProperties(bool isIn) override
    {
        const Environment& now = *Environment::Current();
        (isIn ? inColors : outColors) = {now.AmbientSky(), now.AmbientEquator(), now.AmbientGround()};
    }
    void OnAuthored() override
    {
        // Asks Find first because SaveStateProperties uses the current surroundings without a
        // check. If there are none, the colours keep their defaults.
        if (Environment::Find())
            SaveStateProperties(true);
    }

protected:
    void UpdateTransitionProgress(float progress) override
    {
        Environment& now = *Environment::Current();
        now.AmbientSky(Lerp(outColors.skyColor, inColors.skyColor, progress));
        now.AmbientEquator(Lerp(outColors.equatorColor, inColors.equatorColor, progress));
        now.AmbientGround(Lerp(outColors.groundColor, inColors.groundColor, progress));
    }

    DESCRIBE(EnvLightingColorsTransitionWidget, TransitionWidget, (inColors, outColors))
};

/// Toolbox: A number of the surroundings.
template<float (Environment::*read)() const, void (Environment::*write)(float)>
class EnvIntensityTransition : public TransitionWidget
{
public:
    // By default the number runs from nothing when out to 1 when in.
    float inIntensityMultiplier = 1, outIntensityMultiplier = 0;

    float InIntensityMultiplier() const { return inIntensityMultiplier; }
    void InIntensityMultiplier(float value) { Change(inIntensityMultiplier, value); }
    float OutIntensityMultiplier() const { return outIntensityMultiplier; }
    void OutIntensityMultiplier(float value) { Change(outIntensityMultiplier, value); }

    void SaveStateProperties(bool isIn) override
    {
        (isIn ? inIntensityMultiplier : outIntensityMultiplier) = (Environment::Current()->*read)();
    }
    void OnAuthored() override
    {
        if (Environment::Find())
            SaveStateProperties(true);
    }

protected:
    // The blend is not clamped, so an easing that overshoots shows: from 0 to 1, a progress of 1.1
    // writes 1.1.
    void UpdateTransitionProgress(float progress) override
    {
        (Environment::Current()->*write)(
            LerpUnclamped(outIntensityMultiplier, inIntensityMultiplier, progress));
    }

private:
    DESCRIBE(EnvIntensityTransition, TransitionWidget, (inIntensityMultiplier, outIntensityMultiplier),
        ((void(float))InIntensityMultiplier, (void(float))OutIntensityMultiplier))
};

/// Toolbox.
class EnvLightingIntensityTransitionWidget
    : public EnvIntensityTransition<&Environment::AmbientIntensity, &Environment::AmbientIntensity>
{
    // The same name stands twice in the base's arguments, but the parameter types pick the
    // overload: first the const getter, then the setter.
    DESCRIBE(EnvLightingIntensityTransitionWidget, EnvIntensityTransition, ())
};

/// Toolbox.
class EnvReflectionIntensityTransitionWidget
    : public EnvIntensityTransition<&Environment::ReflectionIntensity, &Environment::ReflectionIntensity>
{
    DESCRIBE(EnvReflectionIntensityTransitionWidget, EnvIntensityTransition, ())
};

/// Toolbox: Blends one sky into another, in a copy of the scene's own.
class EnvSkyboxMaterialTransitionWidget : public TransitionWidget
{
public:
    // Either may be empty; plain values then stand in for that side of the blend.
    Ref<Material> inSkybox, outSkybox;
    // Probes keep an image of what they saw, so those that should show the new sky have to be
    // listed here.
    std::vector<Ref<ReflectionProbe>> reflectionProbesToUpdate;

    void SaveStateProperties(bool isIn) override
    {
        (isIn ? inSkybox : outSkybox) = Environment::Current()->Sky();
    }
    void OnAuthored() override
    {
        // Both sides start with the present sky, so the widget changes nothing until one of them
        // is replaced.
        if (const Environment* around = Environment::Find())
            inSkybox = outSkybox = around->Sky();
    }

protected:
    void UpdateTransitionProgress(float progress) override
    {
        // Outside play no copy is made. The sky itself is switched at the middle: 0.49 shows the
        // out sky, 0.5 the in sky.
        if (!App::IsPlaying()) {
            Environment::Current()->Sky(progress < 0.5f ? outSkybox : inSkybox);
            return;
        }
        Material* sky = OwnSky();
        // A scene without a sky has nothing to copy, so there is nothing to blend in.
        if (!sky)
            return;
        constexpr Color plainTint{0.5f, 0.5f, 0.5f, 0.5f};
        const auto tint = [&](const Material* from) { return from ? from->Color("_Tint") : plainTint; };
        const auto number = [&](const char* name, float usual) {
            // With an out exposure of 0.5 and no in sky, the usual 1 is taken for the missing
            // side, and a progress of 0.5 gives 0.75.
            return LerpUnclamped(outSkybox ? outSkybox->Float(name) : usual,
                inSkybox ? inSkybox->Float(name) : usual, progress);
        };
        // Only tint, exposure and rotation are blended. Anything else, such as the textures, stays
        // that of the sky that was copied, so the two skies should differ in just these three.
        sky->Color("_Tint", LerpUnclamped(tint(outSkybox), tint(inSkybox), progress));
        sky->Float("_Exposure", number("_Exposure", 1));
        sky->Float("_Rotation", number("_Rotation", 0));
        // Follows the changes to the material, so that the ambient light is worked out from the
        // new values; the probes are rendered last for the same reason.
        Environment::UpdateLighting();
        for (const Ref<ReflectionProbe>& probe : reflectionProbesToUpdate)
            if (probe)
                probe->Render();
    }

private:
    // The first call puts a copy in place of the scene's sky, so that blending does not write into
    // the original material. Later calls know the copy by its name and reuse it. Since the name is
    // fixed, several of these widgets share one copy, and the last to write wins. Gives null if
    // the scene has no sky.
    static Material* OwnSky()
    {
        constexpr const char* ownName = "dynamic_skybox";
        Environment& now = *Environment::Current();
        if (now.Sky() && now.Sky()->Name() != ownName)
            now.Sky(Copy(now.Sky(), ownName));
        return now.Sky();
    }

    DESCRIBE(
        EnvSkyboxMaterialTransitionWidget, TransitionWidget, (inSkybox, outSkybox, reflectionProbesToUpdate))
};

}
