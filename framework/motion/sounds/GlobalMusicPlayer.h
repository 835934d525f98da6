#pragma once
#include "framework/motion/sounds/GlobalAudioPlayer.h"
#include "framework/wiring/time/Easing.h"

namespace framework {

/// The music of the whole program: one piece at a time, faded out and in when it changes.
class GlobalMusicPlayer : public Component
{
public:
    /// Made when it is first needed, silent.
    static GlobalMusicPlayer& Instance();

    bool Mute() const { return Audio()->Mute(); }
    void Mute(bool value);
    /// No clip means silence. A piece that plays already goes on, and only its volume changes.
    void TransitTo(AudioClip* audioClip, bool loop, float volume, float fadeInTime, float fadeOutTime,
        float fadeInDelay = 0, float fadeOutDelay = 0);
    void Stop(float fadeOutTime, float fadeOutDelay = 0);
    AudioSource* Audio() const { return Get<AudioSource>(); }

private:
    struct TransitionData
    {
        Ref<AudioClip> audioClip;
        bool loop = true;
        float volume = 1;
        float fadeInDelay = 0, fadeInTime = 0.5f;
        float fadeOutDelay = 0, fadeOutTime = 0.5f;
    };
    void Start(const TransitionData& data);
    void ChangeInstantly(const TransitionData& data);
    Routine Transit(TransitionData data);
    Routine Fade(float to, float seconds, EaseType ease);

    static Ref<GlobalMusicPlayer> instance;

    DESCRIBE(GlobalMusicPlayer, Component, (), ((void(bool))Mute))
};

/// Brings its music when it appears.
class PlayGlobalMusic : public Component
{
public:
    Ref<AudioClip> audioClip;
    bool loop = true;
    float volume = 1;
    float fadeInDelay = 0, fadeInTime = 0.5f;
    float fadeOutDelay = 0, fadeOutTime = 0.5f; ///< Of the music before.

    /// Only if it is this one that plays.
    void Stop();

    void OnEnable() override;

private:
    DESCRIBE(PlayGlobalMusic, Component,
        (audioClip, loop, volume, fadeInDelay, fadeInTime, fadeOutDelay, fadeOutTime), (Stop))
};

}
