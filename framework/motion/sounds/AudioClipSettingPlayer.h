#pragma once
#include "framework/motion/sounds/AudioClipSetting.h"

namespace framework {

/// Plays a sound on the source beside it, or as a sound of the whole program where there is none.
class AudioClipSettingPlayer : public Component
{
public:
    AudioClipSetting clipSetting;
    float volumeScale = 1;
    bool playOnAwake = true; ///< Whenever it is enabled.
    bool stopOnDisable = false;

    AudioClipSetting& ClipSetting() { return clipSetting; }
    void ClipSetting(AudioClipSetting value) { clipSetting = std::move(value); }
    AudioClipSettingAsset* Asset() const { return clipSetting.Asset(); }
    /// A playing source goes on with the new sound at once.
    void Asset(AudioClipSettingAsset* value);
    float VolumeScale() const { return volumeScale; }
    void VolumeScale(float value);
    AudioSource* MyAudio() const { return Get<AudioSource>(); }

    void Play();
    void PlayOneShot();
    void Stop();
    void Pause();
    void PlayDelayed(float delay) { CallLater("Play", delay); }
    /// A sound that plays already goes on.
    void StopDelayed() { CancelCalls("Play"); }

    void OnAuthored() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    DESCRIBE(AudioClipSettingPlayer, Component, (clipSetting, volumeScale, playOnAwake, stopOnDisable),
        ((void(AudioClipSettingAsset*))Asset, (void(float))VolumeScale, Play, PlayOneShot, Stop, Pause,
            PlayDelayed, StopDelayed))
};

}
