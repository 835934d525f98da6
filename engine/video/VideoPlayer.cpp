/*
 * Keeps the time of a clip while it plays and has VideoPictures paint the picture for it. OnFrame
 * drives this: the first frame after a stop raises Started at time 0, later ones advance the time.
 */
#include "engine/video/VideoPlayer.h"
#include "engine/system/Clock.h"

namespace engine {

void VideoPlayer::Clip(VideoClip* value)
{
    if (value != clip)
        pictures.reset();
    clip = value;
}

void VideoPlayer::Play() { isPlaying = clip && clip->length > 0; }

void VideoPlayer::OnEnable()
{
    if (playOnAwake)
        Play();
}

void VideoPlayer::Stop()
{
    isPlaying = hasStarted = false;
    time = 0;
    pictures.reset();
}

void VideoPlayer::OnFrame()
{
    if (!isPlaying)
        return;
    if (std::exchange(hasStarted, true))
        GoOn();
    else
        Started.Raise();
    // A listener or the end of the film may have stopped it by now.
    if (isPlaying)
        ShowPicture();
}

void VideoPlayer::GoOn()
{
    time += engine::Time::Delta();
    if (!clip || time < clip->length)
        return;
    if (loop)
        time = std::fmod(time, clip->length);
    else
        Stop();
    // Raised after Stop, so that a listener's Play isn't undone.
    ReachedEnd.Raise();
}

void VideoPlayer::ShowPicture()
{
    if (!clip || clip->file.empty())
        return;
    if (!pictures)
        pictures = std::make_unique<VideoPictures>(clip->file);
    const auto before = picture;
    pictures->Show(time, picture);
    if (picture != before)
        onPicture.Raise(picture.get());
}

}
