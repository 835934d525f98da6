#include "framework/languages/TextDisplayer.h"
#include "framework/motion/sounds/GlobalAudioPlayer.h"

namespace framework {

/// Toolbox: Plays a sound when the text beside it changes, but not too often.
class TextChangedSoundEffect : public Component
{
public:
    Ref<AudioClip> textChangedSound;
    float volume = 1;
    float minSoundPlayInterval = 0.3f;

    void OnEnable() override
    {
        displayer = Get<TextDisplayer>();
        if (displayer)
            displayer->TextChanged.Add(this, &TextChangedSoundEffect::OnTextChanged);
    }
    void OnDisable() override
    {
        if (displayer)
            displayer->TextChanged.Remove(this, &TextChangedSoundEffect::OnTextChanged);
    }

private:
    void OnTextChanged(TextDisplayer*)
    {
        if (!textChangedSound || Time::Now() - lastSoundPlayTime <= minSoundPlayInterval)
            return;
        GlobalSoundPlayer::PlaySound(textChangedSound, volume);
        lastSoundPlayTime = Time::Now();
    }

    Ref<TextDisplayer> displayer;
    float lastSoundPlayTime = 0;

    DESCRIBE(TextChangedSoundEffect, Component, (textChangedSound, volume, minSoundPlayInterval))
};

}
