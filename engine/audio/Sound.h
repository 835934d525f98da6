#pragma once
#include "engine/audio/AudioClip.h"
#include "engine/audio/Voices.h"

namespace engine {

/// One play of a clip. Where it is follows from the clock of sounds alone, whether it is heard or not.
class Sound
{
public:
    Sound(const Ref<AudioClip>& clip, float volume, float pitch, bool isLooping);

    Ref<AudioClip> clip;
    float volume; ///< Beside that of its source.
    bool isMain = false;
    Voice voice;

    float Pitch() const { return pitch; }
    /// Below 0 it runs backwards.
    void Pitch(float value);
    bool IsLooping() const { return isLooping; }
    void IsLooping(bool value);
    bool IsPaused() const { return isPaused; }
    void IsPaused(bool value);

    /// Seconds of the clip, in the direction in which it runs.
    double Played() const;
    /// Seconds from the clip's beginning.
    double Position() const { return pitch < 0 ? clip->ExactLength() - Played() : Played(); }
    bool HasEnded() const;
    /// How many frames ago it began.
    int Age() const;
    /// It began so much later than the clock says.
    void Delay(double seconds) { since += seconds; }

private:
    /// Counts from here on, as its speed is about to change.
    void Mark();

    float pitch;
    bool isLooping;
    bool isPaused = false;
    int firstFrame;
    double since;
    double playedThen = 0;
};

}
