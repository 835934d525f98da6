// Pictures and voices that differ from one language to another.
#pragma once
#include "engine/audio/AudioClip.h"
#include "engine/rendering/Texture.h"
#include "framework/languages/Localization.h"
#include "framework/wiring/SerializableDictionary.h"

namespace framework {

/// Things by language. A record that holds one names it by a class of its own.
template<class T>
class ObjectByLanguageDictionary : public SerializableEnumKeyDictionary<LocalizationLanguageTypes, Ref<T>>
{
    using Base = SerializableEnumKeyDictionary<LocalizationLanguageTypes, Ref<T>>;

public:
    T* GetForCurrentLanguage(T* defaultObject) const
    {
        return GetForLanguage(Localization::CurrentLanguage(), defaultObject);
    }
    T* GetForLanguage(LocalizationLanguageTypes language, T* defaultObject) const
    {
        T* found = this->Get(language);
        return found ? found : defaultObject;
    }

    DESCRIBE(ObjectByLanguageDictionary, Base, ())
};

/// Toolbox: A picture with writing in it.
class LocalizedSpriteAsset : public DataAsset
{
public:
    struct SpriteByLanguageDict : ObjectByLanguageDictionary<Sprite>
    {
        DESCRIBE(SpriteByLanguageDict, ObjectByLanguageDictionary, ())
    };

    Ref<Sprite> defaultSprite; ///< For languages that have none.
    SpriteByLanguageDict spriteByLanguageDict;

    Sprite* LocalizedSprite() const { return spriteByLanguageDict.GetForCurrentLanguage(defaultSprite); }
    Sprite* GetSpriteForLanguage(LocalizationLanguageTypes language) const
    {
        return spriteByLanguageDict.GetForLanguage(language, defaultSprite);
    }

    DESCRIBE(LocalizedSpriteAsset, DataAsset, (defaultSprite, spriteByLanguageDict), (LocalizedSprite))
};

/// Toolbox: Something that is said.
class LocalizedAudioClip : public DataAsset
{
public:
    struct AudioClipByLanguage : ObjectByLanguageDictionary<AudioClip>
    {
        DESCRIBE(AudioClipByLanguage, ObjectByLanguageDictionary, ())
    };
    AudioClipByLanguage clipByLanguages;

    /// In English where nobody speaks the language, or else the first there is.
    AudioClip* CurrentLanguageClip() const
    {
        const auto& clips = clipByLanguages;
        AudioClip* first = clips.values.empty() ? nullptr : clips.values.front().Get();
        return clips.GetForCurrentLanguage(clips.GetForLanguage(LocalizationLanguageTypes::English, first));
    }

    /// A new one has a place for each language of the game.
    void Reset();
    void OnAuthored() override { Reset(); }
    /// Leaves only these two voices, of which the Chinese one also speaks where traditional signs are read.
    void CleanUpForEnglishAndChinese();

    DESCRIBE(LocalizedAudioClip, DataAsset, (clipByLanguages),
        (Reset, CleanUpForEnglishAndChinese, CurrentLanguageClip))
};

}
