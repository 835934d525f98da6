#pragma once
#include "engine/core/Component.h"
#include "engine/types/BoundEvent.h"
#include "engine/types/Event.h"
#include "engine/video/VideoClip.h"
#include "engine/video/VideoPictures.h"

namespace engine {

/// Plays a film without its sound, and tells when it begins and ends.
class VideoPlayer : public Component
{
public:
    static constexpr bool isBehaviour = false;

    Ref<VideoClip> clip;
    bool loop = false;
    bool playOnAwake = true;
    /// With what the film is shown on, once it has its first picture.
    BoundEvent<Texture*> onPicture;

    /// With the first frame of the film, and each time that its end is reached.
    Event<> Started, ReachedEnd;

    VideoClip* Clip() const { return clip; }
    void Clip(VideoClip* value);
    bool Loop() const { return loop; }
    void Loop(bool value) { loop = value; }
    bool IsPlaying() const { return isPlaying; }
    float Time() const { return time; }
    /// None before the first picture.
    Texture2D* Picture() const { return picture.get(); }

    /// Goes on after a pause, else begins in the next frame.
    void Play();
    void Pause() { isPlaying = false; }
    /// The last picture stays.
    void Stop();

    void OnEnable() override;
    void OnDisable() override { Stop(); }
    void OnFrame() override;

private:
    void GoOn();
    void ShowPicture();

    bool isPlaying = false, hasStarted = false;
    float time = 0;
    std::unique_ptr<VideoPictures> pictures;
    std::shared_ptr<Texture2D> picture;

    DESCRIBE(VideoPlayer, Component, (clip, loop, playOnAwake, onPicture),
        ((void(VideoClip*))Clip, (void(bool))Loop, Play, Pause, Stop))
};

}
