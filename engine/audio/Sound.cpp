/*
 * Works out how far a play has come from the clock and the speed, without asking the device.
 * Changes of speed, loop or pause first store the progress with `Mark`, and only then alter the
 * field.
 */
#include "engine/audio/Sound.h"
#include "engine/audio/Audio.h"
#include "engine/system/Clock.h"

namespace engine {

Sound::Sound(const Ref<AudioClip>& clip, float volume, float pitch, bool isLooping)
    : clip(clip),
      volume(volume),
      pitch(pitch),
      isLooping(isLooping),
      firstFrame(Time::FrameCount()),
      since(Audio::Clock())
{}

int Sound::Age() const { return Time::FrameCount() - firstFrame; }

double Sound::Played() const
{
    const double played = playedThen + (isPaused ? 0 : (Audio::Clock() - since) * std::abs(pitch));
    const double length = clip ? clip->ExactLength() : 0;
    return isLooping && length > 0 ? std::fmod(played, length) : std::min(played, length);
}

bool Sound::HasEnded() const
{
    constexpr double tolerance = 1e-6; // Thirty frames of 1/60 s are half a second.
    return !clip || clip->frames == 0 || (!isLooping && Played() > clip->ExactLength() - tolerance);
}

void Sound::Mark()
{
    playedThen = Played();
    since = Audio::Clock();
}

void Sound::Pitch(float value)
{
    if (pitch == value || !clip)
        return;
    Mark();
    // Progress counts in the running direction: 3 s into a 10 s clip becomes 7 s backwards, which
    // is the same place. The voice must go, as it can't turn round what it plays.
    if ((pitch < 0) != (value < 0)) {
        playedThen = clip->ExactLength() - playedThen;
        voice.Release();
    }
    pitch = value;
}

void Sound::IsLooping(bool value)
{
    if (isLooping == value)
        return;
    // Marked while still looping, a 3 s clip that has run for 7 s stands at 1 s and plays on to
    // its end. Otherwise it would count as ended.
    Mark();
    isLooping = value;
}

void Sound::IsPaused(bool value)
{
    if (isPaused == value)
        return;
    Mark();
    isPaused = value;
}

}
