#pragma once
#include "engine/maths/Curve.h"
#include "framework/motion/sounds/AudioClipSetting.h"
#include "framework/values/StoredNumbers.h"

namespace framework {

/// Plays one endless sound, which comes and goes softly: the quieter it is, the slower it changes.
class AudioFadePlayer : public Component
{
public:
    using Requires = Classes<AudioSource>;
    static constexpr float MinFadeSpeed = 0.00001f;

    Ref<AudioClip> clip;
    float volume = 1;
    float fadeInSpeed = 0.5f, fadeOutSpeed = 0.5f; ///< Per second.
    Curve fadeSpeedScaleByVolume{{0, 0.1f, 0, 0.9f}, {1, 1, 0.9f, 0}};
    Ref<BoolBehaviour> isPlaying; ///< Whether it should be heard; made when it is needed.

    AudioClip* Clip() const { return clip; }
    void Clip(AudioClip* value) { clip = value; }
    float Volume() const { return volume; }
    void Volume(float value) { volume = value; }
    float FadeInSpeed() const { return fadeInSpeed; }
    void FadeInSpeed(float value) { fadeInSpeed = std::max(value, MinFadeSpeed); }
    float FadeOutSpeed() const { return fadeOutSpeed; }
    void FadeOutSpeed(float value) { fadeOutSpeed = std::max(value, MinFadeSpeed); }
    bool IsPlaying() { return Request().Value(); }
    void IsPlaying(bool value) { Request().Value(value); }

    /// The sound before goes first. None is silence.
    void FadeTo(AudioClipSettingAsset* asset) { FadeTo(AudioClipSetting(asset)); }
    void FadeTo(const AudioClipSetting& setting);
    /// The keys of its curve, for designers.
    void Log() const;

    void OnCreate() override;
    void OnFrame() override;
    void OnAuthored() override;

private:
    BoolBehaviour& Request();
    float TargetVolume();

    Ref<AudioSource> source;

    DESCRIBE(AudioFadePlayer, Component,
        (clip, volume, fadeInSpeed, fadeOutSpeed, fadeSpeedScaleByVolume, isPlaying),
        ((void(AudioClip*))Clip, (void(float))Volume, (void(float))FadeInSpeed, (void(float))FadeOutSpeed,
            (void(bool))IsPlaying, (void(AudioClipSettingAsset*))FadeTo,
            (void(const AudioClipSetting&))FadeTo, Log))
};

}
