/*
 * Keeps the sounds of one object in a list: at most one main clip, and shots beside it. `Begin`
 * adds each new sound and enters the source in the list that `Audio` holds; `OnDisable` takes it
 * out again. Changes of pitch, loop and pause are passed on to the sounds, which keep their own
 * time.
 */
#include "engine/audio/AudioSource.h"
#include "engine/audio/Audio.h"
#include "engine/system/Clock.h"
#include "engine/system/Log.h"

namespace engine {

namespace {

constexpr float highestPitch = 3;

void Set(float& field, float value, float min, float max, const AudioSource& source)
{
    if (std::isfinite(value))
        field = Clamp(value, min, max);
    else
        Log::Warning(&source, "a value that is not finite was refused");
}

}

void AudioSource::Clip(AudioClip* value)
{
    if (clip == value)
        return;
    StopMain();
    clip = value;
}

void AudioSource::Volume(float value) { Set(volume, value, 0, 1, *this); }
void AudioSource::Pan(float value) { Set(pan, value, -1, 1, *this); }
void AudioSource::SpatialBlend(float value) { Set(spatialBlend, value, 0, 1, *this); }

void AudioSource::Pitch(float value)
{
    Set(pitch, value, -highestPitch, highestPitch, *this);
    for (Sound& sound : sounds)
        sound.Pitch(pitch);
}

void AudioSource::Loop(bool value)
{
    loop = value;
    for (Sound& sound : sounds)
        if (sound.isMain)
            sound.IsLooping(value);
}

void AudioSource::Play()
{
    if (!EnabledAndActive())
        return;
    bool goesOn = false;
    // Shots are resumed too, but only a paused main clip keeps `Play` from starting it over.
    for (Sound& sound : sounds) {
        goesOn |= sound.isMain && sound.IsPaused();
        sound.IsPaused(false);
    }
    if (goesOn)
        return;
    StopMain();
    if (!clip)
        return;
    Sound sound(clip, 1, pitch, loop);
    sound.isMain = true;
    Begin(std::move(sound));
}

void AudioSource::Pause()
{
    for (Sound& sound : sounds)
        sound.IsPaused(true);
}

void AudioSource::Stop() { sounds.clear(); }

void AudioSource::StopMain()
{
    std::erase_if(sounds, [](const Sound& sound) { return sound.isMain; });
}

void AudioSource::PlayOneShot(AudioClip* shot, float scale)
{
    if (EnabledAndActive() && shot && std::isfinite(scale))
        Begin({shot, std::max(scale, 0.0f), pitch, false});
}

void AudioSource::Begin(Sound sound)
{
    // Must come before the move, which may leave `sound` without its clip.
    Audio::Note(*sound.clip, object);
    sounds.push_back(std::move(sound));
    if (!std::exchange(isListed, true))
        Audio::sources.push_back(this);
}

// In a frame of 1/60 s, a step of more than 1 unit leaves the velocity as it was; a smaller one
// moves it a sixth of the way to the new speed (0.0167 / 0.1). A source that was not followed in
// the frame before gets no velocity, as its last place is too old to compare.
void AudioSource::Follow(Vec3 way)
{
    constexpr float fastest = 60;         // Whatever is faster was put there, or the picture was cut.
    constexpr float smoothSeconds = 0.1f; // Physics moves things by other steps than the picture.
    const float seconds = Time::UnscaledDelta();
    const Vec3 step = way - std::exchange(lastWay, way);
    const bool wasHeard = std::exchange(followedInFrame, Time::FrameCount()) == Time::FrameCount() - 1;
    if (!wasHeard)
        velocity = {};
    else if (seconds > 0 && step.Length() <= fastest * seconds)
        velocity = Lerp(velocity, step / seconds, Clamp01(seconds / smoothSeconds));
}

bool AudioSource::IsPlaying() const
{
    return std::any_of(sounds.begin(), sounds.end(),
        [](const Sound& sound) { return !sound.IsPaused() && !sound.HasEnded(); });
}

float AudioSource::Seconds() const
{
    // `HasEnded` is asked first, as it also catches a missing clip, which `Position` would
    // dereference.
    for (const Sound& sound : sounds)
        if (sound.isMain && !sound.HasEnded())
            return float(sound.Position());
    return 0;
}

void AudioSource::OnEnable()
{
    if (playOnEnable)
        Play();
}

void AudioSource::OnDisable()
{
    Stop();
    // `Audio` holds a plain pointer, which would dangle once the source is destroyed.
    if (std::exchange(isListed, false))
        std::erase(Audio::sources, this);
}

void AudioSource::OnAppPause(bool isPaused) { Audio::Pause(isPaused); }

}
