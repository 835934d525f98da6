/*
 * Plays random entries of a list with random pauses between them. One routine does the timing: a
 * first delay, then play, an optional wait for the source to finish, and an interval, until the
 * count is used up. Starting again replaces the running routine.
 */
#include "framework/motion/sounds/IntervalAudioPlayer.h"
#include "framework/wiring/Lists.h"

namespace framework {

void IntervalAudioPlayer::Play()
{
    isPlaying = true;
    RestartRoutine("PlayAll", PlayAll());
}

void IntervalAudioPlayer::Stop()
{
    StopRoutine("PlayAll");
    isPlaying = false;
}

void IntervalAudioPlayer::SetAudioAssetAt(AudioClipSettingAsset* audioAsset, int index)
{
    if (index < 0)
        return;
    // Index 3 on a list of one makes it four long, and the entries between are empty settings.
    if (index >= static_cast<int>(clipSettings.size()))
        clipSettings.resize(index + 1);
    clipSettings[index].Asset(audioAsset);
}

void IntervalAudioPlayer::OnEnable()
{
    AudioSource& source = *Get<AudioSource>();
    // A looping source would never finish, and the wait for its end would last forever.
    if (source.Loop()) {
        Log::Warning(this, "IntervalAudioPlayer can't use a looping AudioSource! Set loop to false.");
        source.Loop(false);
    }
    if (playOnAwake)
        Play();
}

Routine IntervalAudioPlayer::PlayAll()
{
    co_await Seconds(delayRange.RandomValue());
    // The flag is subtracted as 1 or 0: with a limit, a count of 4 gives four plays, and without
    // one it stays at 1 and the loop goes on until it is stopped.
    for (int count = limitCount ? countRange.RandomValue() : 1; count > 0; count -= limitCount) {
        PlayNext();
        if (playMode == PlayMode::PlayAfterPreviousPlayAndInterval)
            do
                co_await NextFrame();
            while (Get<AudioSource>()->IsPlaying());
        co_await Seconds(intervalRange.RandomValue());
    }
    isPlaying = false;
}

void IntervalAudioPlayer::PlayNext()
{
    const AudioClipSetting setting = GetRandomElement(clipSettings);
    const bool isOneShot = playMode == PlayMode::PlayOneShotAfterInterval;
    // A player beside it is preferred, so that its volume scale applies. Its own setting is
    // overwritten.
    if (const Ref<AudioClipSettingPlayer> player = Get<AudioClipSettingPlayer>()) {
        player->ClipSetting(setting);
        isOneShot ? player->PlayOneShot() : player->Play();
    } else if (isOneShot) {
        PlayOneShot(Get<AudioSource>(), setting);
    } else {
        framework::Play(Get<AudioSource>(), setting);
    }
}

}
