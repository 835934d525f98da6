/*
 * Blends the enabled volumes that have a weight and a profile into one PostLook, in the order they
 * were enabled, so later ones weigh in over earlier ones. Once OwnProfile has made a copy, the
 * volume shows that, and destroys it when given another profile or destroyed itself.
 */
#include "engine/rendering/PostVolume.h"
#include "engine/core/Scene.h"
#include "engine/rendering/Renderers.h"

namespace engine {

template struct PostValue<float>;
template struct PostValue<bool>;
template struct PostValue<FocusMode>;
template struct PostValue<TonemappingMode>;

static std::vector<PostVolume*> volumes;

void PostVolume::OnEnable() { volumes.push_back(this); }
void PostVolume::OnDisable() { std::erase(volumes, this); }
void PostVolume::OnDestroy() { Profile(nullptr); }

void PostVolume::Weight(float value)
{
    if (IsGood(value, this, "the weight"))
        weight = Clamp01(value);
}

void PostVolume::Profile(PostProfile* value)
{
    // Handing back the volume's own copy must not destroy it.
    if (own && own != value)
        DestroyNow(own);
    profile = value;
}

PostProfile* PostVolume::OwnProfile()
{
    if (!own && profile)
        own = Copy(profile.Get());
    return own;
}

PostLook PostVolume::Look()
{
    PostLook look;
    for (const PostVolume* volume : volumes)
        if (volume->weight > 0 && volume->Profile())
            volume->AddTo(look);
    return look;
}

void PostVolume::AddTo(PostLook& look) const
{
    const PostProfile& shown = *Profile();
    if (const auto& focus = shown.depthOfField; focus && focus->mode.Or(FocusMode::Off) != FocusMode::Off) {
        const DepthOfField usual;
        look.blur = Lerp(look.blur, focus->radius.Or(usual.radius.value), weight);
        // Not blended by weight: mixed with the initial 0, a usual start of 10 at half weight
        // would become 5.
        look.blurStart = focus->start.Or(usual.start.value);
        look.blurEnd = focus->end.Or(usual.end.value);
        look.isBlurFine = focus->highQuality.Or(false);
    }
    // Starts from what earlier volumes left: intensity 1 at weight 1, then 0 at weight 0.25, gives
    // 0.75.
    if (shown.bloom)
        look.bloom = Lerp(look.bloom, shown.bloom->intensity.Or(0), weight);
    if (const auto& lens = shown.lensDistortion)
        look.bend = Lerp(look.bend, {lens->x.Or(0), lens->y.Or(0)}, weight);
    if (shown.tonemapping && shown.tonemapping->mode.isUsed) {
        const TonemappingMode mode = shown.tonemapping->mode.value;
        look.neutral = Lerp(look.neutral, mode == TonemappingMode::Neutral, weight);
        look.filmic = Lerp(look.filmic, mode == TonemappingMode::Filmic, weight);
    }
}

}
