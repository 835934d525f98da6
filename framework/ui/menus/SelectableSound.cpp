/*
 * Plays a widget's sounds by one of three ways: through the global player when no AudioSource sits
 * beside the widget, on a temporary copy of that source when createAudioInstance is set, and
 * otherwise as a one-shot on the source itself. Play checks mute, its caller checks interactable,
 * so forced sounds skip the latter alone.
 */
#include "framework/ui/menus/SelectableSound.h"
#include "engine/ui/widgets/Selectable.h"

namespace framework {

// Without a Selectable beside it the answer is false, and PlayIfInteractable stays silent.
bool SelectableSound::SelectableInteractable() const
{
    const Ref<Selectable> selectable = Get<Selectable>();
    return selectable && selectable->Interactable();
}

void SelectableSound::PlayIfInteractable(const SoundSetting& sound) const
{
    if (SelectableInteractable())
        Play(sound);
}

void SelectableSound::Play(const SoundSetting& sound) const
{
    if (sound.mute)
        return;
    const Ref<AudioSource> source = Get<AudioSource>();
    if (!source)
        GlobalSoundPlayer::PlaySound(sound.clipSetting);
    else if (createAudioInstance)
        PlayOnInstance(*source, sound.clipSetting);
    else
        PlayOneShot(source, sound.clipSetting);
}

void SelectableSound::PlayOnInstance(const AudioSource& source, const AudioClipSetting& setting) const
{
    SceneObject* object = SceneObject::Make("SelectableSound Audio Instance");
    object->transform->PositionAndRotation(transform->Position(), transform->Rotation());
    auto* instance = object->Add<AudioSource>();
    instance->output = source.output;
    instance->mute = source.mute;
    instance->bypassEffects = source.bypassEffects;
    instance->bypassListenerEffects = source.bypassListenerEffects;
    instance->priority = source.priority;
    instance->pan = source.pan;
    instance->spatialBlend = source.spatialBlend;
    instance->reverbZoneMix = source.reverbZoneMix;
    instance->dopplerLevel = source.dopplerLevel;
    instance->spread = source.spread;
    instance->rolloff = source.rolloff;
    instance->minDistance = source.minDistance;
    instance->maxDistance = source.maxDistance;
    // Qualified, because the member Play hides the function of the namespace.
    framework::Play(instance, setting);
    // The new source is given no clip before Play, so the length is read afterwards. A clip of 0.4
    // seconds keeps the object for 0.5.
    if (const AudioClip* clip = instance->Clip())
        Destroy(object, clip->Length() + 0.1f);
    else
        Destroy(object);
}

}
