#include "engine/video/VideoPlayer.h"
#include "framework/wiring/Events.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Has a film playing in a loop on its object while it is enabled.
class VideoPlayerCreator : public Component
{
public:
    Ref<VideoClip> videoClip;
    BoundEvent<> onCreated;

    void OnEnable() override
    {
        player = object->Add<VideoPlayer>();
        player->Clip(videoClip);
        player->Loop(true);
        player->Play();
        onCreated.Raise();
    }
    void OnDisable() override
    {
        if (VideoPlayer* old = std::exchange(player, nullptr)) {
            old->Stop();
            Destroy(old);
        }
    }

private:
    Ref<VideoPlayer> player;

    DESCRIBE(VideoPlayerCreator, Component, (videoClip, onCreated))
};

}
