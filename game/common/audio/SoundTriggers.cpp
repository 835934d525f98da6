// What ties sounds and happenings to each other.
#include "engine/audio/AudioSource.h"
#include "engine/physics/Contact.h"
#include "framework/motion/sounds/AudioClipSetting.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Tells scenes when a source begins and ceases to sound.
class AudioSourceEventTrigger : public Component
{
public:
    Ref<AudioSource> target;
    BoundEvent<> onPlayStart, onPlayStop;

    bool IsTargetPlaying() const { return isTargetPlaying; }
    // Raises only on a change, so it may be called with the same value every frame. The new value
    // is stored first: a handler that asks IsTargetPlaying already gets it.
    void IsTargetPlaying(bool value)
    {
        if (std::exchange(isTargetPlaying, value) != value)
            (value ? onPlayStart : onPlayStop).Raise();
    }

    // Looks once a frame, so a sound that begins and ends between two looks goes unnoticed.
    void OnFrame() override
    {
        if (target)
            IsTargetPlaying(target->IsPlaying());
    }

private:
    bool isTargetPlaying = false;

    DESCRIBE(
        AudioSourceEventTrigger, Component, (target, onPlayStart, onPlayStop), ((void(bool))IsTargetPlaying))
};

/// Toolbox: Sounds when its body is hit, the louder the harder.
class RigidbodyImpactSound : public Component
{
public:
    Ref<AudioSource> impactAudio;
    float soundMinImpulse = 0.1f;
    // An impulse of 0.1 gives a volume of 0.3, one of 0.2 gives 1.
    Curve volumeMultiplierByImpulse{{0, 0}, {0.1f, 0.3f}, {0.2f, 1}};
    AudioClipSetting sound;
    bool logStats = false;

    void OnContactEnter(const Contact& contact) override
    {
        if (!impactAudio || !impactAudio->Enabled())
            return;
        const float impulse = contact.impulse.Length();
        // An impulse of exactly soundMinImpulse is still silent.
        if (impulse > soundMinImpulse)
            PlayOneShot(impactAudio, sound, volumeMultiplierByImpulse.Evaluate(impulse));
        // Has a lower bound of its own: with the defaults a hit of 0.05 is logged though it makes
        // no sound, which helps in choosing soundMinImpulse.
        if (logStats && impulse > 0.01f)
            Log::Info(this, "Impulse = {0:0.00}", impulse);
    }

    DESCRIBE(RigidbodyImpactSound, Component,
        (impactAudio, soundMinImpulse, volumeMultiplierByImpulse, sound, logStats))
};

}
