/*
 * Declares a component that repeats sounds on a timer, with ranges from which each delay, interval
 * and count is drawn. Enabling can start it and disabling ends the repetition, but a sound that
 * has already begun is not stopped by it.
 */
#pragma once
#include "framework/motion/sounds/AudioClipSettingPlayer.h"
#include "framework/values/Ranges.h"

namespace framework {

/// Repeats sounds by chance, now and then: steps, barks, drops of water.
class IntervalAudioPlayer : public Component
{
public:
    using Requires = Classes<AudioSource>;
    enum class PlayMode
    {
        // The interval begins only when the source has fallen silent.
        PlayAfterPreviousPlayAndInterval = 0,
        PlayOneShotAfterInterval = 1 ///< Sounds may overlap.
    };

    bool playOnAwake = false;
    // The 1 is a size and not an element: the list starts with one empty setting.
    std::vector<AudioClipSetting> clipSettings{1};
    RandomRangeFloat delayRange; ///< Before the first one.
    RandomRangeFloat intervalRange{{0.5f, 1}};
    // When false, countRange is not used and the sounds repeat until Stop.
    bool limitCount = true;
    RandomRangeInt countRange{{3, 5}};
    PlayMode playMode = PlayMode::PlayAfterPreviousPlayAndInterval;

    bool IsPlaying() const { return isPlaying; }
    void Play();
    void Stop();
    /// The list grows as far as needed.
    void SetAudioAssetAt(AudioClipSettingAsset* audioAsset, int index);
    void SetAudioAssetAt0(AudioClipSettingAsset* audioAsset) { SetAudioAssetAt(audioAsset, 0); }
    void SetAudioAssetAt1(AudioClipSettingAsset* audioAsset) { SetAudioAssetAt(audioAsset, 1); }

    void OnEnable() override;
    void OnDisable() override { Stop(); }

private:
    Routine PlayAll();
    void PlayNext();

    // Also true during the delay and the pauses, up to the end of the interval after the last
    // sound.
    bool isPlaying = false;

    DESCRIBE(IntervalAudioPlayer, Component,
        (playOnAwake, clipSettings, delayRange, intervalRange, limitCount, countRange, playMode),
        (Play, Stop, SetAudioAssetAt0, SetAudioAssetAt1, IsPlaying))
};
DESCRIBE_ENUM(IntervalAudioPlayer::PlayMode, PlayAfterPreviousPlayAndInterval, PlayOneShotAfterInterval)

}
