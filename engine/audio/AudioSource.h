#pragma once
#include "engine/audio/AudioMixer.h"
#include "engine/audio/Sound.h"
#include "engine/core/Component.h"

namespace engine {

/// How a sound gets softer with the distance.
enum class AudioRolloff
{
    Logarithmic, ///< Half as loud at twice the minimum distance, as in nature.
    Linear       ///< Silent at the maximum distance.
};
DESCRIBE_ENUM(AudioRolloff, Logarithmic, Linear)

/// Plays sounds at the place of its object: one main clip, and beside it any number of single shots.
class AudioSource : public Component
{
public:
    static constexpr bool isBehaviour = false;

    Ref<AudioClip> clip;
    float volume = 1;
    float pitch = 1; ///< From -3 to 3; below 0 the clip runs backwards.
    bool loop = false;
    bool mute = false; ///< Its sounds run on unheard.
    bool playOnEnable = true;
    float pan = 0;          ///< From -1, the left, to 1.
    float spatialBlend = 0; ///< 0: the same everywhere; 1: it comes from its object.
    AudioRolloff rolloff = AudioRolloff::Logarithmic;
    float minDistance = 1;
    float maxDistance = 500;
    Ref<AudioGroup> output;
    int priority = 128;     ///< 0 to 256. Where too many sounds are on, those of low numbers are heard.
    float dopplerLevel = 1; ///< How much higher it sounds while it comes nearer.
    float spread = 0;       ///< From how wide an angle it comes, in degrees up to 360.
    // Kept for the content that sets them; there are no effects yet that they could hold off.
    float reverbZoneMix = 1;
    bool bypassEffects = false;
    bool bypassListenerEffects = false;
    bool bypassReverbZones = false;

    AudioClip* Clip() const { return clip; }
    /// Another clip stops the main one; the same one changes nothing.
    void Clip(AudioClip* value);
    float Volume() const { return volume; }
    void Volume(float value);
    float Pitch() const { return pitch; }
    void Pitch(float value);
    bool Loop() const { return loop; }
    void Loop(bool value);
    bool Mute() const { return mute; }
    void Mute(bool value) { mute = value; }
    float Pan() const { return pan; }
    void Pan(float value);
    float SpatialBlend() const { return spatialBlend; }
    void SpatialBlend(float value);

    /// From the beginning, or on from where `Pause` was.
    void Play();
    void Pause();
    /// Ends the main clip and all single shots.
    void Stop();
    void PlayOneShot(AudioClip* shot, float scale);
    void PlayOneShot(AudioClip* shot) { PlayOneShot(shot, 1); }
    /// Whether the main clip or a single shot sounds.
    bool IsPlaying() const;
    /// Where the main clip is, in seconds.
    float Seconds() const;

    void OnEnable() override;
    void OnDisable() override;
    void OnAppPause(bool isPaused) override;

private:
    friend class Audio;
    void Begin(Sound sound);
    void StopMain();
    /// Notes where the listener hears it now, and so how fast it moves about him.
    void Follow(Vec3 way);

    std::vector<Sound> sounds;
    bool isListed = false; ///< Among the sources that `Audio` looks after.
    Vec3 lastWay;          ///< To it from the listener.
    Vec3 velocity;
    int followedInFrame = -1;

    DESCRIBE(AudioSource, Component,
        (clip, volume, pitch, loop, mute, playOnEnable, pan, spatialBlend, rolloff, minDistance, maxDistance,
            output, priority, dopplerLevel, spread, reverbZoneMix, bypassEffects, bypassListenerEffects,
            bypassReverbZones),
        ((void(AudioClip*))Clip, (void(float))Volume, (void(float))Pitch, (void(bool))Loop, (void(bool))Mute,
            (void(float))Pan, (void(float))SpatialBlend, Play, Pause, Stop, (void(AudioClip*))PlayOneShot,
            (bool() const)IsPlaying))
};

}
