#pragma once
#include "framework/sounds/AudioClipSetting.h"

namespace framework {

/// Sound channels of the whole program: heard the same everywhere, and kept across scene loads.
class GlobalAudioPlayer
{
public:
    /// The channel of that name, made at the first request.
    static AudioSource* GetAudioByName(const std::string& name);
};

/// Plays short sounds for all who have no source of their own.
class GlobalSoundPlayer
{
public:
    static AudioSource* Audio() { return GlobalAudioPlayer::GetAudioByName("Sound"); }
    static void PlaySound(AudioClip* clip, float volume = 1, float pitch = 1)
    {
        PlayOneShot(Audio(), clip, volume, pitch);
    }
    static void PlaySound(const AudioClipSetting& setting, float volumeScale = 1)
    {
        PlayOneShot(Audio(), setting, volumeScale);
    }
};

}
