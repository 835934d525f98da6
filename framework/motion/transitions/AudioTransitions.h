// Sounds that come and go by their volume.
#pragma once
#include "framework/motion/sounds/AudioClipSettingPlayer.h"
#include "framework/motion/transitions/TransitionWidget.h"

namespace framework {

struct AudioStateSetting
{
    float volume = 1;

    DESCRIBE(AudioStateSetting, void, (volume))
};

/// Whether the sound begins and ends along with its volume.
enum class AudioAutoControl
{
    None,
    // Both start the sound alike and differ in the end: Stop gives up the place in the sound,
    // Pause keeps it.
    AutoPlayStop,
    AutoPlayPause
};
DESCRIBE_ENUM(AudioAutoControl, None, AutoPlayStop, AutoPlayPause)

template<class Base>
class AudioTransition : public Base
{
public:
    using Requires = Classes<AudioSource>;

    // The out volume starts as 0, so by default the sound fades from silence.
    AudioStateSetting inAudioSetting, outAudioSetting{0};
    AudioAutoControl autoControl = AudioAutoControl::None;

protected:
    AudioSource& Source() const { return *this->object->template Get<AudioSource>(); }
    AudioClipSettingPlayer* Player() const { return this->object->template Get<AudioClipSettingPlayer>(); }
    float VolumeAt(float progress) const
    {
        // Progress 0 is out and 1 is in: from 0.2 to 1, a progress of 0.5 gives 0.6.
        return Lerp(outAudioSetting.volume, inAudioSetting.volume, progress);
    }
    void Begin()
    {
        // A sound that already plays is left alone, so this may be called at every step of a
        // transition without starting it over.
        if (autoControl == AudioAutoControl::None || Source().IsPlaying())
            return;
        // The player beside the source goes first if there is one; otherwise the source plays the
        // clip it holds.
        if (AudioClipSettingPlayer* player = Player())
            player->Play();
        else
            Source().Play();
    }
    void End()
    {
        if (autoControl != AudioAutoControl::None && Source().IsPlaying())
            autoControl == AudioAutoControl::AutoPlayPause ? Source().Pause() : Source().Stop();
    }

private:
    DESCRIBE(AudioTransition, Base, (inAudioSetting, outAudioSetting, autoControl))
};

/// Works through the player beside it, if there is one, so that the sound's own loudness still counts.
class AudioTransitionWidget : public AudioTransition<TransitionWidget>
{
public:
    float VolumeIn() const { return inAudioSetting.volume; }
    // Held within 0 to 1, unlike the setter of the manager below, which takes the value as given.
    void VolumeIn(float value) { Change(inAudioSetting.volume, Clamp01(value)); }
    float VolumeOut() const { return outAudioSetting.volume; }
    void VolumeOut(float value) { Change(outAudioSetting.volume, Clamp01(value)); }

    void SaveStateProperties(bool isIn) override
    {
        (isIn ? inAudioSetting : outAudioSetting).volume = Volume();
    }
    // The volume found when the component is added becomes the shown state; the out volume keeps
    // its default.
    void OnAuthored() override { SaveStateProperties(true); }

protected:
    void UpdateTransitionProgress(float progress) override
    {
        if (AudioClipSettingPlayer* player = Player())
            player->VolumeScale(VolumeAt(progress));
        else
            Source().Volume(VolumeAt(progress));
        // Judged by the volume just set, so the sound begins at the first step above 0 and ends on
        // reaching 0. With an out volume of 0.2 it never gets that low and plays on while hidden.
        Volume() > 0 ? Begin() : End();
    }

private:
    // Reads from the same place that UpdateTransitionProgress writes to: the player's scale, or
    // else the source's volume.
    float Volume() const { return Player() ? Player()->VolumeScale() : Source().Volume(); }

    DESCRIBE(AudioTransitionWidget, AudioTransition, (), ((void(float))VolumeIn, (void(float))VolumeOut))
};

/// Toolbox.
class AudioTransitionManager : public AudioTransition<ValueTransitionManager>
{
public:
    float VolumeIn() const { return inAudioSetting.volume; }
    void VolumeIn(float value) { inAudioSetting.volume = value; }
    float VolumeOut() const { return outAudioSetting.volume; }
    void VolumeOut(float value) { outAudioSetting.volume = value; }

    void OnAuthored() override { easeIn = EaseType::easeInCubic; }
    void OnCreate() override
    {
        // Added before the base's OnCreate runs, so that a transition started in there would
        // already reach both handlers.
        TransitionInStarted.Add(this, &AudioTransitionManager::OnInStarted);
        TransitionOutCompleted.Add(this, &AudioTransitionManager::OnOutCompleted);
        ValueTransitionManager::OnCreate();
    }

protected:
    // Sets the source's volume directly, even when a player is there to start the sound.
    void OnProgressValueUpdated(float progress) override { Source().Volume(VolumeAt(progress)); }

private:
    // Starts the sound along with the transition, whatever the volume is at that moment.
    void OnInStarted(TransitionManager*, bool, StateTypes) { Begin(); }
    // Waits for the end of the way out, so that the fade can be heard in full.
    void OnOutCompleted(TransitionManager*, bool, StateTypes) { End(); }

    DESCRIBE(AudioTransitionManager, AudioTransition, (), ((void(float))VolumeIn, (void(float))VolumeOut))
};

}
