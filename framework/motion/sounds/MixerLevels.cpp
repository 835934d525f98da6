// The loudness that the player chooses, as mixers understand it.
#include "engine/audio/AudioMixer.h"
#include "framework/motion/sounds/AudioClipSetting.h"
#include "framework/values/NumberBehaviour.h"

namespace framework {

/// Turns a volume from 0 to 1 into decibels.
class LogarithmicVolumeNumber : public NumberBehaviour
{
public:
    // The scale starts at 0.0001 because the logarithm of 0 is minus infinity. So 0 gives -80
    // decibels, 0.5 about -6 and 1 gives 0.
    static float VolumeProgressToMixerFloat(float volumeProgress)
    {
        return 20 * std::log10(LerpUnclamped(0.0001f, 1, Clamp01(volumeProgress)));
    }
    void SetVolumeProgress(float volumeProgress) { ValueAsFloat(VolumeProgressToMixerFloat(volumeProgress)); }
    void SetVolumeProgress(NumberBehaviour* volumeProgress)
    {
        // Without a source of the number, the level stays as it was.
        if (volumeProgress)
            SetVolumeProgress(volumeProgress->ValueAsFloat());
    }

    // The limits match the two ends of the conversion above, 0 and -80.
    float MaxValueAsFloat() const override { return 0; }
    float MinValueAsFloat() const override { return -80; }
    float ValueAsFloat() const override { return currentValue; }
    void ValueAsFloat(float value) override
    {
        // The exchange stores the new value and returns the old one, so the handler gets the
        // difference and already finds the new value in place: going from 0 to -6 reports -6.
        if (value != currentValue && Accepts(value))
            OnValueAsFloatChanged(value - std::exchange(currentValue, value));
    }

private:
    // In decibels, so 0 is full volume and not silence.
    float currentValue = 0;

    DESCRIBE(LogarithmicVolumeNumber, NumberBehaviour, (),
        ((void(float))SetVolumeProgress, (void(NumberBehaviour*))SetVolumeProgress))
};

/// Lets scenes set a level of the mixer.
class SetAudioMixerFloat : public Component
{
public:
    Ref<AudioMixer> audioMixer;
    std::string paramName = "MasterVolume";

    void SetFloat(float value)
    {
        if (audioMixer)
            audioMixer->SetFloat(paramName, value);
    }

    DESCRIBE(SetAudioMixerFloat, Component, (audioMixer, paramName), (SetFloat))
};

}
