/*
 * Declares a component that owns two audio sources and presents them as one. Setters for pitch,
 * pan and loop write to both, so the getters need to read only the active one.
 */
#pragma once
#include "engine/audio/AudioSource.h"
#include "framework/Framework.h"

namespace framework {

/// Toolbox: Lets one sound pass into another, with two sources of its own.
class AudioCrossFader : public Component
{
public:
    // The goal of the latest fade, known from its start and not only once it is heard in full.
    AudioClip* CurrentAudioClip() const { return currentAudioClip; }
    float Volume() const { return volume; }
    void Volume(float value);
    float Pitch() const { return activeAudioSource->Pitch(); }
    void Pitch(float value);
    float Pan() const { return activeAudioSource->Pan(); }
    void Pan(float value);
    bool Loop() const { return activeAudioSource->Loop(); }
    void Loop(bool value);
    /// No clip fades to silence.
    void CrossFadeTo(AudioClip* audioClip, float fadeTime);

    void OnCreate() override;

private:
    AudioSource* AddSource();
    void Share(float percent);
    Routine CrossFade(float fadeTime);

    // These are roles and not fixed sources: they trade places at the end of a fade.
    Ref<AudioSource> activeAudioSource, nextAudioSource;
    Ref<AudioClip> currentAudioClip;
    float activeAudioSourceVolumePercent = 1;
    float volume = 1;

    DESCRIBE(AudioCrossFader, Component, (),
        ((void(float))Volume, (void(float))Pitch, (void(float))Pan, (void(bool))Loop, CurrentAudioClip))
};

}
