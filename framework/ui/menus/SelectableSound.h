/*
 * Maps the engine's selection, pointer and submit notifications to three sound settings. The
 * handlers and the plain play methods go through PlayIfInteractable, while the forced ones go
 * straight to Play; both ways end in Play, which obeys mute. A submit can come from OnSubmit or
 * from the pointer, and pointerSubmitEvent picks which of the two pointer notifications counts, so
 * that press and click do not both sound.
 */
#pragma once
#include "engine/ui/events/Notifications.h"
#include "framework/motion/sounds/GlobalAudioPlayer.h"

namespace framework {

/// Sounds of a widget when it is selected, hovered and used.
class SelectableSound : public Component,
                        public SelectHandler,
                        public PointerEnterHandler,
                        public SubmitHandler,
                        public PointerDownHandler,
                        public ClickHandler
{
public:
    // Mute is kept apart from the clip, so switching a sound off and on leaves the chosen clip
    // alone.
    struct SoundSetting
    {
        bool mute = false;
        AudioClipSetting clipSetting;

        DESCRIBE(SoundSetting, void, (mute, clipSetting))
    };
    enum class PointerSubmitEvent
    {
        PointerDown = 0,
        PointerClick = 1
    };

    SoundSetting select;
    SoundSetting submit;
    /// Which one sounds like a submit.
    PointerSubmitEvent pointerSubmitEvent = PointerSubmitEvent::PointerDown;
    SoundSetting hover;
    // Matters when an AudioSource sits beside the widget; without one Play uses the global player,
    // whatever this says.
    bool createAudioInstance = false; ///< The sound goes on when its widget disappears.

    bool MuteSelect() const { return select.mute; }
    // A SelectableAdaptToPointerInteraction beside it also sets this, so a value set by hand may
    // last just until the input method changes.
    void MuteSelect(bool value) { select.mute = value; }
    bool MuteSubmit() const { return submit.mute; }
    void MuteSubmit(bool value) { submit.mute = value; }
    bool MuteHover() const { return hover.mute; }
    void MuteHover(bool value) { hover.mute = value; }
    AudioClipSettingAsset* SelectAudioAsset() const { return select.clipSetting.Asset(); }
    void SelectAudioAsset(AudioClipSettingAsset* value) { select.clipSetting.Asset(value); }
    AudioClipSettingAsset* SubmitAudioAsset() const { return submit.clipSetting.Asset(); }
    void SubmitAudioAsset(AudioClipSettingAsset* value) { submit.clipSetting.Asset(value); }
    AudioClipSettingAsset* HoverAudioAsset() const { return hover.clipSetting.Asset(); }
    void HoverAudioAsset(AudioClipSettingAsset* value) { hover.clipSetting.Asset(value); }

    bool SelectableInteractable() const;
    void PlaySubmitSound() { PlayIfInteractable(submit); }
    void PlayHoverSound() { PlayIfInteractable(hover); }
    // Sounds even when the widget is not interactable, but not when submit is muted.
    void ForcePlaySubmitSound() { Play(submit); }
    void ForcePlayHoverSound() { Play(hover); }

    void OnSelect() override { PlayIfInteractable(select); }
    void OnPointerEnter(const Pointer&) override { PlayIfInteractable(hover); }
    // Not subject to pointerSubmitEvent, which concerns the pointer alone.
    void OnSubmit() override { PlayIfInteractable(submit); }
    // With PointerDown the sound comes at the press, even if the pointer then leaves and no click
    // follows.
    void OnPointerDown(const Pointer&) override
    {
        if (pointerSubmitEvent == PointerSubmitEvent::PointerDown)
            PlayIfInteractable(submit);
    }
    void OnPointerClick(const Pointer&) override
    {
        if (pointerSubmitEvent == PointerSubmitEvent::PointerClick)
            PlayIfInteractable(submit);
    }

private:
    void PlayIfInteractable(const SoundSetting& sound) const;
    void Play(const SoundSetting& sound) const;
    void PlayOnInstance(const AudioSource& source, const AudioClipSetting& setting) const;

    DESCRIBE(SelectableSound, Component, (select, submit, pointerSubmitEvent, hover, createAudioInstance),
        ((void(bool))MuteSelect, (void(bool))MuteSubmit, (void(bool))MuteHover,
            (void(AudioClipSettingAsset*))SelectAudioAsset, (void(AudioClipSettingAsset*))SubmitAudioAsset,
            (void(AudioClipSettingAsset*))HoverAudioAsset, PlaySubmitSound, PlayHoverSound,
            ForcePlaySubmitSound, ForcePlayHoverSound, SelectableInteractable))
};
DESCRIBE_ENUM(SelectableSound::PointerSubmitEvent, PointerDown, PointerClick)

}
