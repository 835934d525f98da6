/*
 * Changes the music on the global "Music" channel. Each request ends the running transition, then
 * either switches at once or starts a routine that fades the old piece out and the new one in. The
 * player sits on the same object as the channel's source and is shared through one static
 * reference. The enabling component at the end only passes its fields on.
 */
#include "framework/motion/sounds/GlobalMusicPlayer.h"
#include "engine/system/Reset.h"
#include "framework/wiring/time/Tweener.h"

namespace framework {

Ref<GlobalMusicPlayer> GlobalMusicPlayer::instance;

GlobalMusicPlayer& GlobalMusicPlayer::Instance()
{
    static const ResetAtStart reset{[] { instance = nullptr; }};
    if (!instance) {
        AudioSource* source = GlobalAudioPlayer::GetAudioByName("Music");
        source->Loop(true);
        // The first piece should fade in from silence.
        source->Volume(0);
        instance = source->object->Add<GlobalMusicPlayer>();
    }
    return *instance;
}

void GlobalMusicPlayer::Mute(bool value)
{
    for (AudioSource* source : GetAll<AudioSource>())
        source->Mute(value);
}

void GlobalMusicPlayer::TransitTo(AudioClip* audioClip, bool loop, float volume, float fadeInTime,
    float fadeOutTime, float fadeInDelay, float fadeOutDelay)
{
    // The struct takes each delay before its time, whereas the parameters here list both times
    // first.
    Start({audioClip, loop, volume, fadeInDelay, fadeInTime, fadeOutDelay, fadeOutTime});
}

void GlobalMusicPlayer::Stop(float fadeOutTime, float fadeOutDelay)
{
    Start({nullptr, true, 0, 0, 0, fadeOutDelay, fadeOutTime});
}

void GlobalMusicPlayer::Start(const TransitionData& data)
{
    // Two transitions at once would both write the volume and the clip.
    StopRoutine("Transit");
    // The delays count only in the routine, so with both times at 0 they are ignored.
    if (data.fadeInTime != 0 || data.fadeOutTime != 0)
        StartRoutine("Transit", Transit(data));
    else
        ChangeInstantly(data);
}

void GlobalMusicPlayer::ChangeInstantly(const TransitionData& data)
{
    AudioSource* source = Audio();
    if (source->Clip() != data.audioClip) {
        source->Stop();
        source->Clip(data.audioClip);
        source->Loop(data.loop);
        if (data.audioClip)
            source->Play();
    }
    source->Volume(data.volume);
}

// Taken by value because the routine goes on after Start has returned, when a reference to the
// caller's data would no longer be valid.
Routine GlobalMusicPlayer::Transit(TransitionData data)
{
    Ref<AudioSource> source = Audio();
    // If the wanted piece is already loaded, the fade-out is skipped and the volume moves straight
    // from where it is to the new value.
    if (source->Clip() && source->Clip() != data.audioClip) {
        if (data.fadeOutDelay > 0)
            co_await Seconds(data.fadeOutDelay);
        co_await Fade(0, data.fadeOutTime, EaseType::easeOutQuad);
        source->Stop();
        source->Clip(nullptr);
    }
    if (!data.audioClip)
        co_return;
    source->Clip(data.audioClip);
    if (data.fadeInDelay > 0)
        co_await Seconds(data.fadeInDelay);
    if (!source->IsPlaying())
        source->Play();
    source->Loop(data.loop);
    co_await Fade(data.volume, data.fadeInTime, EaseType::easeInQuad);
}

Routine GlobalMusicPlayer::Fade(float to, float seconds, EaseType ease)
{
    Ref<AudioSource> source = Audio();
    // Beginning at the present volume avoids a jump when a transition was cut off halfway.
    Tweener tweener(source->Volume(), to, seconds, ease);
    while (!tweener.IsCompleted()) {
        co_await NextFrame();
        tweener.TimeElapsed(tweener.TimeElapsed() + Time::Delta());
        source->Volume(tweener.Value());
    }
}

void PlayGlobalMusic::OnEnable()
{
    GlobalMusicPlayer::Instance().TransitTo(
        audioClip, loop, volume, fadeInTime, fadeOutTime, fadeInDelay, fadeOutDelay);
}

void PlayGlobalMusic::Stop()
{
    GlobalMusicPlayer& player = GlobalMusicPlayer::Instance();
    // Another component may have changed the music since, and that piece must not be stopped from
    // here.
    if (player.Audio()->Clip() == audioClip.Get())
        player.Stop(fadeOutTime);
}

}
