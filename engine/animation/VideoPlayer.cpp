/*
 * Counts the time of a film frame by frame. The first frame after a start only raises Started;
 * later ones add their length until the end, where it wraps or stops.
 */
#include "engine/animation/VideoPlayer.h"
#include "engine/system/Clock.h"

namespace engine {

void VideoPlayer::OnEnable()
{
    if (playOnAwake)
        Play();
}

void VideoPlayer::Stop()
{
    isPlaying = hasStarted = false;
    time = 0;
}

void VideoPlayer::OnFrame()
{
    if (!isPlaying)
        return;
    if (!std::exchange(hasStarted, true)) {
        Started.Raise();
        return;
    }
    time += engine::Time::Delta();
    if (!clip || time < clip->length)
        return;
    if (loop)
        time = std::fmod(time, clip->length);
    else
        Stop();
    // Comes after the stop, so a listener may call Play to begin anew.
    ReachedEnd.Raise();
}

}
