#pragma once
#include "framework/motion/sounds/AudioClipSetting.h"

namespace framework {

/// What the sound channels of the whole program play into.
class GlobalAudioPlayerSettings : public DataAsset
{
public:
    struct AudioPlayerSetting
    {
        std::string name = "Music"; ///< Of the channel.
        int priority = 128;
        Ref<AudioGroup> output;

        DESCRIBE(AudioPlayerSetting, void, (name, priority, output))
    };
    std::vector<AudioPlayerSetting> settings{{"Music", 128, {}}, {"Sound", 128, {}}};

    /// None, with a warning, if there is no such file.
    static GlobalAudioPlayerSettings* Instance();
    /// Usual values for a name that is not listed.
    AudioPlayerSetting GetSetting(std::string_view name) const;

private:
    DESCRIBE(GlobalAudioPlayerSettings, DataAsset, (settings))
};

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
