/*
 * Moves the volume of a looping source toward a target in each frame. The target is 0 while
 * nothing is wanted or another clip is still heard, otherwise the chosen volume. Callers only
 * store wishes, and the frame update starts, stops and changes clips.
 */
#include "framework/motion/sounds/AudioFadePlayer.h"
#include "framework/wiring/GetOrAdd.h"

namespace framework {

void AudioFadePlayer::FadeTo(const AudioClipSetting& setting)
{
    // The clip may be drawn by chance, so it is asked for once and kept.
    clip = setting.Clip();
    volume = setting.Volume();
}

void AudioFadePlayer::Log() const
{
    for (const Curve::Key& key : fadeSpeedScaleByVolume.Keys())
        engine::Log::Info(this, "{0}, {1}, {2}", key.value, key.in, key.out);
}

void AudioFadePlayer::OnCreate()
{
    source = Get<AudioSource>();
    source->Clip(clip);
    source->Volume(0);
    source->Loop(true);
}

void AudioFadePlayer::OnAuthored()
{
    const Ref<AudioSource> beside = Get<AudioSource>();
    beside->loop = true;
    beside->volume = 0;
    GetOrAdd<BoolBehaviour>(isPlaying, *this);
}

BoolBehaviour& AudioFadePlayer::Request()
{
    if (!isPlaying)
        isPlaying = object->Add<BoolBehaviour>();
    return *isPlaying;
}

float AudioFadePlayer::TargetVolume()
{
    if (!IsPlaying() || !clip)
        return 0;
    if (source->Clip() != clip.Get()) {
        // The old clip has to reach 0 first. Only then is the clip exchanged, and the same call
        // returns the new volume.
        if (source->Volume() > 0)
            return 0;
        source->Stop();
        source->Clip(clip);
    }
    return volume;
}

void AudioFadePlayer::OnFrame()
{
    const float target = TargetVolume(), current = source->Volume();
    if (target != current) {
        const float speed =
            (target > current ? fadeInSpeed : fadeOutSpeed) * fadeSpeedScaleByVolume.Evaluate(current);
        // The minimum keeps the fade moving even where the curve gives 0.
        source->Volume(MoveToward(current, target, std::max(speed, MinFadeSpeed) * Time::Delta()));
    }
    const bool isHeard = source->Volume() > 0;
    // Playing begins only once the volume is above 0, and stops only when it is back at 0 and no
    // longer wanted.
    if (isHeard && IsPlaying() && source->Clip() && !source->IsPlaying())
        source->Play();
    else if (!isHeard && !IsPlaying() && source->IsPlaying())
        source->Stop();
}

}
