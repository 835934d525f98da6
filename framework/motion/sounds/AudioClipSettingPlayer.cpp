/*
 * Connects a clip setting with the audio source on the same object. The source is looked up at
 * each call, so one that is added or removed later is respected. Without one, playing falls back
 * on the global sound channel, while stopping and pausing do nothing.
 */
#include "framework/motion/sounds/AudioClipSettingPlayer.h"
#include "framework/motion/sounds/GlobalAudioPlayer.h"

namespace framework {

void AudioClipSettingPlayer::Asset(AudioClipSettingAsset* value)
{
    // Setting the same asset again must not restart a sound that is playing.
    if (clipSetting.Asset() == value)
        return;
    clipSetting.Asset(value);
    AudioSource* source = MyAudio();
    // A silent source is left alone, and the new asset is used at the next play. If the asset's
    // limiter refuses, the old clip goes on.
    if (source && source->IsPlaying())
        framework::Play(source, clipSetting, volumeScale);
}

void AudioClipSettingPlayer::VolumeScale(float value)
{
    volumeScale = Clamp01(value);
    AudioSource* source = MyAudio();
    // When nothing plays, the stored value is enough, since starting a sound sets the volume
    // anyway.
    if (source && source->IsPlaying())
        source->Volume(volumeScale * clipSetting.Volume());
}

void AudioClipSettingPlayer::Play()
{
    if (AudioSource* source = MyAudio())
        framework::Play(source, clipSetting, volumeScale);
    else
        GlobalSoundPlayer::PlaySound(clipSetting);
}

void AudioClipSettingPlayer::PlayOneShot()
{
    AudioSource* source = MyAudio();
    framework::PlayOneShot(source ? source : GlobalSoundPlayer::Audio(), clipSetting, volumeScale);
}

void AudioClipSettingPlayer::Stop()
{
    if (AudioSource* source = MyAudio())
        source->Stop();
}

void AudioClipSettingPlayer::Pause()
{
    if (AudioSource* source = MyAudio())
        source->Pause();
}

// The source must not begin by itself as well.
void AudioClipSettingPlayer::OnAuthored()
{
    if (AudioSource* source = MyAudio())
        source->playOnEnable = false;
}

void AudioClipSettingPlayer::OnEnable()
{
    if (playOnAwake)
        Play();
}

void AudioClipSettingPlayer::OnDisable()
{
    if (stopOnDisable)
        Stop();
}

}
