#pragma once
#include "engine/core/Component.h"
#include "engine/data/Asset.h"
#include "engine/types/Event.h"

namespace engine {

/// A film, of which only the length is known.
class VideoClip : public DataAsset
{
public:
    float length = 0; ///< Seconds.

    DESCRIBE(VideoClip, DataAsset, (length))
};

/// Keeps the time of a film and tells when it begins and ends. It shows and sounds nothing.
class VideoPlayer : public Component
{
public:
    static constexpr bool isBehaviour = false;

    Ref<VideoClip> clip;
    bool loop = false;
    bool playOnAwake = true;

    /// With the first frame of the film, and each time that its end is reached.
    Event<> Started, ReachedEnd;

    VideoClip* Clip() const { return clip; }
    void Clip(VideoClip* value) { clip = value; }
    bool Loop() const { return loop; }
    void Loop(bool value) { loop = value; }
    bool IsPlaying() const { return isPlaying; }
    float Time() const { return time; }

    /// Goes on after a pause, else begins in the next frame.
    void Play() { isPlaying = clip && clip->length > 0; }
    void Pause() { isPlaying = false; }
    void Stop();

    void OnEnable() override;
    void OnDisable() override { Stop(); }
    void OnFrame() override;

private:
    bool isPlaying = false, hasStarted = false;
    float time = 0;

    DESCRIBE(VideoPlayer, Component, (clip, loop, playOnAwake),
        ((void(VideoClip*))Clip, (void(bool))Loop, Play, Pause, Stop))
};

}
