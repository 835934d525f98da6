// Lets scenes drive the effects of the volume beside them. What they change is the volume's own.
#include "engine/rendering/Camera.h"
#include "engine/rendering/DebugLines.h"
#include "engine/rendering/PostVolume.h"
#include "engine/rendering/Renderers.h"
#include "framework/wiring/Getters.h"

namespace framework {

/// Toolbox: Keeps a target sharp for the main camera, and blurs what lies behind it.
class PostProcessDofAutoDistance : public Component
{
public:
    Ref<Transform> focusTarget;
    float focusDistanceMultiplier = 1;
    float gaussianStartMultiplier = 1;
    float gaussianEndMultiplier = 1.5f;

    Transform* FocusTarget() const { return focusTarget; }
    void FocusTarget(Transform* value) { focusTarget = value; }
    float FocusDistanceMultiplier() const { return focusDistanceMultiplier; }
    // Negative factors become 0, here and in the two setters below, as they would put the distance
    // behind the camera. Values that come straight from the scene's fields do not pass through
    // here.
    void FocusDistanceMultiplier(float value) { focusDistanceMultiplier = std::max(value, 0.0f); }
    float GaussianStartMultiplier() const { return gaussianStartMultiplier; }
    void GaussianStartMultiplier(float value) { gaussianStartMultiplier = std::max(value, 0.0f); }
    float GaussianEndMultiplier() const { return gaussianEndMultiplier; }
    void GaussianEndMultiplier(float value) { gaussianEndMultiplier = std::max(value, 0.0f); }

    void OnStart() override
    {
        // Profile is asked first, so an own profile is requested just where there is one to begin
        // with. If the volume, its profile or the effect is missing, dof stays null and OnFrame
        // does nothing. The effect is fetched this once, so a profile exchanged later is not
        // followed.
        if (const auto volume = Get<PostVolume>(); volume && volume->Profile())
            dof = volume->OwnProfile()->depthOfField;
    }
    void OnFrame() override
    {
        // Looked up each frame, so the focus follows when another camera becomes the main one.
        const Camera* camera = dof && focusTarget ? Camera::Main() : nullptr;
        if (!camera)
            return;
        // Takes the depth along the view and not the straight way: a target 3 to the side and 4
        // ahead counts as 4, not 5. Points of equal depth are equally sharp, so this is the
        // measure the effect needs.
        const float distance = camera->WorldToLocal(focusTarget->Position()).z;
        // With the default factors a depth of 4 gives focus at 4, a blur that starts at 4 and its
        // full strength at 6.
        dof->focusDistance.value = distance * focusDistanceMultiplier;
        dof->start.value = distance * gaussianStartMultiplier;
        dof->end.value = distance * gaussianEndMultiplier;
    }
    void OnDrawGuides(bool isPicked) override
    {
        // Guides appear while the object is picked, and need no volume, so the target can be
        // checked without the effect.
        const Camera* camera = isPicked && focusTarget ? Camera::Main() : nullptr;
        if (!camera)
            return;
        DebugLines::Line(camera->transform->Position(), focusTarget->Position());
        DebugLines::Sphere(focusTarget->Position(), 0.1f); // From the eye that looks, the line is a point.
    }

private:
    // Shared ownership keeps the effect alive here even if the profile lets go of it.
    std::shared_ptr<DepthOfField> dof;

    DESCRIBE(PostProcessDofAutoDistance, Component,
        (focusTarget, focusDistanceMultiplier, gaussianStartMultiplier, gaussianEndMultiplier),
        ((void(Transform*))FocusTarget, (void(float))FocusDistanceMultiplier,
            (void(float))GaussianStartMultiplier, (void(float))GaussianEndMultiplier))
};

/// Toolbox: Gives scenes the values of the effects.
class PostProcessVolumeExposurer : public Component
{
public:
    // Without a volume this reads 0, which looks the same as a volume of weight 0.
    float Weight() const { return Volume() ? Volume()->Weight() : 0; }
    void Weight(float value)
    {
        if (Volume())
            Volume()->Weight(value);
    }
// Makes a getter and a setter for one setting of one effect. The getter reads the profile as it is
// and gives 0 or false if a part is missing; the setter goes through OwnProfile, so other users of
// a shared profile are not changed. It skips values that IsGood refuses. The casts let scenes pass
// a mode as a whole number, which is turned into the setting's own type. A new setting also needs
// its entry in DESCRIBE.
#define EFFECT_VALUE(Type, Name, effect, setting)                                                            \
    Type Name() const                                                                                        \
    {                                                                                                        \
        const PostProfile* profile = Volume() ? Volume()->Profile() : nullptr;                               \
        return profile && profile->effect ? static_cast<Type>(profile->effect->setting.value) : Type();      \
    }                                                                                                        \
    void Name(Type value)                                                                                    \
    {                                                                                                        \
        PostProfile* profile = Volume() ? Volume()->OwnProfile() : nullptr;                                  \
        if (profile && profile->effect && IsGood(static_cast<float>(value), this, #Name))                    \
            profile->effect->setting.value = static_cast<decltype(profile->effect->setting.value)>(value);   \
    }
    EFFECT_VALUE(int, DofMode, depthOfField, mode)
    EFFECT_VALUE(float, DofFocusDistance, depthOfField, focusDistance)
    EFFECT_VALUE(float, DofFocusLength, depthOfField, focalLength)
    EFFECT_VALUE(float, DofAperture, depthOfField, aperture)
    EFFECT_VALUE(float, DofGaussianStart, depthOfField, start)
    EFFECT_VALUE(float, DofGaussianEnd, depthOfField, end)
    EFFECT_VALUE(float, DofGaussianMaxRadius, depthOfField, radius)
    EFFECT_VALUE(bool, DofHighQualitySampling, depthOfField, highQuality)
    EFFECT_VALUE(float, LensDistortionXMultiplier, lensDistortion, x)
    EFFECT_VALUE(float, LensDistortionYMultiplier, lensDistortion, y)
    EFFECT_VALUE(int, TonemappingMode, tonemapping, mode)
    EFFECT_VALUE(float, BloomIntensitty, bloom, intensity)
#undef EFFECT_VALUE

private:
    // May give null, so callers test it before use.
    PostVolume* Volume() const { return volume.GetComponent(this); }

    // Mutable, because the const getters above look the volume up through it.
    mutable ComponentGetter<PostVolume> volume;

    DESCRIBE(PostProcessVolumeExposurer, Component, (),
        ((void(float))Weight, (void(int))DofMode, (void(float))DofFocusDistance, (void(float))DofFocusLength,
            (void(float))DofAperture, (void(float))DofGaussianStart, (void(float))DofGaussianEnd,
            (void(float))DofGaussianMaxRadius, (void(bool))DofHighQualitySampling,
            (void(float))LensDistortionXMultiplier, (void(float))LensDistortionYMultiplier,
            (void(int))TonemappingMode, (void(float))BloomIntensitty))
};

}
