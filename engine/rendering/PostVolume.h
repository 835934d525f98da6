#pragma once
#include "engine/core/Component.h"
#include "engine/data/Asset.h"
#include "engine/maths/Vector.h"

namespace engine {

/// One setting of an effect; while it isn't used the effect works as if nobody had set it.
template<class T>
struct PostValue
{
    T value{};
    bool isUsed = true;

    T Or(T other) const { return isUsed ? value : other; }

    DESCRIBE(PostValue, void, (value, isUsed))
};

enum class FocusMode
{
    Off,
    Gaussian,
    Bokeh ///< Looks like Gaussian.
};
DESCRIBE_ENUM(FocusMode, Off, Gaussian, Bokeh)

enum class TonemappingMode
{
    None,
    Neutral,
    Filmic
};
DESCRIBE_ENUM(TonemappingMode, None, Neutral, Filmic)

/// Depth of field: blurs what is far away.
struct DepthOfField
{
    PostValue<FocusMode> mode;
    PostValue<float> start{10}, end{30}; ///< Where the blur begins and where it is full.
    PostValue<float> radius{1};
    PostValue<bool> highQuality;
    // Kept for those who set them; the blur goes by start and end.
    PostValue<float> focusDistance{10}, focalLength{50}, aperture{5.6f};

    DESCRIBE(
        DepthOfField, void, (mode, start, end, radius, highQuality, focusDistance, focalLength, aperture))
};

/// Lets bright things glow.
struct Bloom
{
    PostValue<float> intensity;

    DESCRIBE(Bloom, void, (intensity))
};

/// Bulges the picture, or below 0 pinches it, from −1 to 1.
struct LensDistortion
{
    PostValue<float> x, y;

    DESCRIBE(LensDistortion, void, (x, y))
};

struct Tonemapping
{
    PostValue<TonemappingMode> mode;

    DESCRIBE(Tonemapping, void, (mode))
};

/// The effects of a volume; those that its file doesn't name are none.
class PostProfile : public DataAsset
{
public:
    std::shared_ptr<DepthOfField> depthOfField;
    std::shared_ptr<Bloom> bloom;
    std::shared_ptr<LensDistortion> lensDistortion;
    std::shared_ptr<Tonemapping> tonemapping;

    DESCRIBE(PostProfile, DataAsset, (depthOfField, bloom, lensDistortion, tonemapping))
};

/// What all volumes together make of a picture.
struct PostLook
{
    float blur = 0, blurStart = 0, blurEnd = 0;
    bool isBlurFine = false;
    float bloom = 0;
    Vec2 bend;
    float neutral = 0, filmic = 0;
};

/// Changes the pictures of all cameras above the lowest quality, while it is active.
class PostVolume : public Component
{
public:
    float weight = 1;
    Ref<PostProfile> profile;

    float Weight() const { return weight; }
    void Weight(float value);
    PostProfile* Profile() const { return own ? own : profile; }
    void Profile(PostProfile* value);
    /// A copy that changes alone; the volume shows it from now on. None without a profile.
    PostProfile* OwnProfile();

    static PostLook Look();

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void AddTo(PostLook& look) const;

    Ref<PostProfile> own;

    DESCRIBE(PostVolume, Component, (weight, profile), ((void(float))Weight, (void(PostProfile*))Profile))
};

}
