#pragma once
#include "engine/audio/AudioSource.h"
#include "framework/Framework.h"

namespace framework {

/// Keeps a sound from being played too often. Time counts here also while the game is paused.
class AudioClipLimiter
{
public:
    int maxInstanceCount = 10;
    float instanceLifeTime = 1;       ///< For how many seconds a play counts.
    float minInstanceInterval = 0.1f; ///< Between two plays.
    bool logInfo = false;

    float InstanceLifeTime() const { return instanceLifeTime; }
    void InstanceLifeTime(float value) { instanceLifeTime = std::max(value, 0.0f); }
    /// A play that is allowed counts from now on, so ask only before a play.
    bool CheckCanPlay();

    DESCRIBE(AudioClipLimiter, void, (maxInstanceCount, instanceLifeTime, minInstanceInterval, logInfo))

private:
    std::vector<float> instancePlayTimes;
};

/// A sound that many things share: one of its clips by chance, with its loudness and limits.
class AudioClipSettingAsset : public DataAsset
{
public:
    std::vector<Ref<AudioClip>> audioClips;
    float volume = 1;
    float pitch = 1;
    bool limiterEnabled = false;
    AudioClipLimiter limiter;
    std::string comment;

    /// Another one at each call; none if there is none.
    AudioClip* Clip() const;
    float Volume() const { return volume; }
    void Volume(float value) { volume = Clamp01(value); }
    float Pitch() const { return pitch; }
    void Pitch(float value) { pitch = Clamp(value, -3, 3); }
    bool CheckCanPlay() { return !limiterEnabled || limiter.CheckCanPlay(); }
    bool ContainsClip(const AudioClip* clip) const;

private:
    DESCRIBE(AudioClipSettingAsset, DataAsset, (audioClips, volume, pitch, limiterEnabled, limiter, comment),
        ((void(float))Volume, (void(float))Pitch, Clip))
};

/// The sound that something makes: a shared one, or clips of its own.
class AudioClipSetting
{
public:
    Ref<AudioClipSettingAsset> asset; ///< Decides everything when there is one.
    Ref<AudioClip> defaultClip;
    std::vector<Ref<AudioClip>> bonusClips; ///< As likely as the default one.
    float volume = 1;
    float pitch = 1;

    AudioClipSetting() = default;
    AudioClipSetting(AudioClipSettingAsset* asset) : asset(asset) {}
    AudioClipSetting(AudioClip* clip, float volume, float pitch)
        : defaultClip(clip), volume(volume), pitch(pitch)
    {}

    AudioClipSettingAsset* Asset() const { return asset; }
    void Asset(AudioClipSettingAsset* value) { asset = value; }
    /// Another one at each call; may be none.
    AudioClip* Clip() const;
    float Volume() const { return asset ? asset->Volume() : volume; }
    float Pitch() const { return asset ? asset->Pitch() : pitch; }
    /// A play that is allowed counts from now on, so ask only before a play.
    bool CheckCanPlay() const { return !asset || asset->CheckCanPlay(); }

    DESCRIBE(AudioClipSetting, void, (asset, defaultClip, bonusClips, volume, pitch), (Clip, CheckCanPlay))
};

using AudioClipSettingEvent = BoundEvent<AudioClipSetting>;

// All of these do nothing without a source or clip, or where the limits of the sound forbid it.

/// Makes it the main sound of the source.
void Play(AudioSource* source, const AudioClipSetting& setting, float volumeScale = 1);
/// Beside what the source plays already.
void PlayOneShot(AudioSource* source, const AudioClipSetting& setting, float volumeScale = 1);
void PlayOneShot(AudioSource* source, AudioClip* clip, float volume, float pitch);

}
