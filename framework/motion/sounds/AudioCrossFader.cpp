/*
 * Fades between two clips by moving one total volume from the active source to the next one. A
 * fade loads the new clip into the next source, shifts the share frame by frame, then swaps the
 * two references. Both sources are made on creation, and the other methods rely on them.
 */
#include "framework/motion/sounds/AudioCrossFader.h"

namespace framework {

void AudioCrossFader::OnCreate()
{
    activeAudioSource = AddSource();
    nextAudioSource = AddSource();
    Share(1);
}

AudioSource* AudioCrossFader::AddSource()
{
    auto* source = object->Add<AudioSource>();
    source->playOnEnable = false;
    return source;
}

void AudioCrossFader::Volume(float value)
{
    volume = value;
    Share(activeAudioSourceVolumePercent);
}

void AudioCrossFader::Pitch(float value)
{
    activeAudioSource->Pitch(value);
    nextAudioSource->Pitch(value);
}

void AudioCrossFader::Pan(float value)
{
    activeAudioSource->Pan(value);
    nextAudioSource->Pan(value);
}

void AudioCrossFader::Loop(bool value)
{
    activeAudioSource->Loop(value);
    nextAudioSource->Loop(value);
}

void AudioCrossFader::Share(float percent)
{
    activeAudioSourceVolumePercent = Clamp01(percent);
    activeAudioSource->Volume(activeAudioSourceVolumePercent * volume);
    nextAudioSource->Volume((1 - activeAudioSourceVolumePercent) * volume);
}

void AudioCrossFader::CrossFadeTo(AudioClip* audioClip, float fadeTime)
{
    // Must be set before the routine starts, because the routine reads the clip from here and not
    // from a parameter.
    currentAudioClip = audioClip;
    RestartRoutine("CrossFade", CrossFade(fadeTime));
}

Routine AudioCrossFader::CrossFade(float fadeTime)
{
    if (activeAudioSource->Clip() == currentAudioClip)
        co_return;
    nextAudioSource->Clip(currentAudioClip);
    if (currentAudioClip)
        nextAudioSource->Play();
    // A fade time of 0 skips the loop, and with it the division.
    for (float elapsed = 0; elapsed < fadeTime;) {
        co_await NextFrame();
        elapsed += Time::Delta();
        Share(1 - elapsed / fadeTime);
    }
    Share(0);
    if (activeAudioSource->Clip()) {
        activeAudioSource->Stop();
        activeAudioSource->Clip(nullptr);
    }
    // The swap changes no loudness: the new clip already has the full volume from Share(0), and
    // Share(1) gives it the same under its new role.
    std::swap(activeAudioSource, nextAudioSource);
    Share(1);
}

}
