// What else changes with the language: sizes, places, pictures, fonts and voices.
#include "engine/audio/AudioSource.h"
#include "engine/rendering/TextMesh.h"
#include "engine/ui/graphics/UiText.h"
#include "framework/languages/LocalizedMedia.h"
#include "framework/wiring/Materials.h"

namespace framework {

struct ContentByLanguage
{
    LocalizationLanguageTypes language = LocalizationLanguageTypes::English;

    DESCRIBE(ContentByLanguage, void, (language))
};

/// Toolbox: Base of what has a content of its own for some languages. In others it keeps the last one.
template<class Content>
class LanguageSpecifiedContent : public LanguageChangeAwareBehavior
{
public:
    std::vector<Content> contentByLanguages;

    virtual void ActivateContent(const Content& content) = 0;
    void ResponseToLanguage(LocalizationLanguageTypes language) override
    {
        for (const Content& content : contentByLanguages)
            if (content.language == language)
                return ActivateContent(content);
    }

    DESCRIBE(LanguageSpecifiedContent, LanguageChangeAwareBehavior, (contentByLanguages))
};

/// Toolbox.
struct CharacterSizeByLanguage : ContentByLanguage
{
    float characterSize = 0.01f;
    int fontSize = 0;

    DESCRIBE(CharacterSizeByLanguage, ContentByLanguage, (characterSize, fontSize))
};
/// Toolbox: Letters in the world may have another size in each language.
class ChangeCharacterSizeByLanguage : public LanguageSpecifiedContent<CharacterSizeByLanguage>
{
public:
    using Requires = Classes<TextMesh>;

    void ActivateContent(const CharacterSizeByLanguage& content) override
    {
        const Ref<TextMesh> mesh = Get<TextMesh>();
        mesh->CharacterSize(content.characterSize);
        mesh->FontSize(content.fontSize);
    }

    DESCRIBE(ChangeCharacterSizeByLanguage, LanguageSpecifiedContent, ())
};

/// Toolbox.
struct PositionByLanguage : ContentByLanguage
{
    Vec3 localPosition;

    DESCRIBE(PositionByLanguage, ContentByLanguage, (localPosition))
};
/// Toolbox: Things may lie elsewhere in each language.
class ChangePositionByLanguage : public LanguageSpecifiedContent<PositionByLanguage>
{
public:
    void ActivateContent(const PositionByLanguage& content) override
    {
        transform->LocalPosition(content.localPosition);
    }

    DESCRIBE(ChangePositionByLanguage, LanguageSpecifiedContent, ())
};

/// Toolbox.
struct TextureByLangauge : ContentByLanguage
{
    Ref<Texture> texture;

    DESCRIBE(TextureByLangauge, ContentByLanguage, (texture))
};
/// Toolbox: Things may look different in each language.
class ChangeTextureByLanguage : public LanguageSpecifiedContent<TextureByLangauge>
{
public:
    void ActivateContent(const TextureByLangauge& content) override
    {
        SetTextureFallbackToMain(Get<Renderer>()->OwnMaterial(), "", content.texture);
    }

    DESCRIBE(ChangeTextureByLanguage, LanguageSpecifiedContent, ())
};

/// Toolbox: Fonts for languages whose letters the usual one lacks, or shows too small.
class ChangeFontByLanguageSettings : public DataAsset
{
public:
    struct FontSetting
    {
        Ref<Font> font;
        float fontSizeScale = 1;
        float lineSpacingScale = 1;

        int GetScaledFontSize(int fontSize) const { return RoundToInt(fontSizeScale * float(fontSize)); }
        float GetScaledLineSpacing(float defaultLineSpacing) const
        {
            return lineSpacingScale * defaultLineSpacing;
        }

        DESCRIBE(FontSetting, void, (font, fontSizeScale, lineSpacingScale))
    };
    struct FontSettingByLanguages : SerializableEnumKeyDictionary<LocalizationLanguageTypes, FontSetting>
    {
        DESCRIBE(FontSettingByLanguages, SerializableDictionary, ())
    };

    FontSetting defaultFontSetting;
    FontSettingByLanguages fontSettingByLanguages;

    const FontSetting& GetFontSettingForLanguage(LocalizationLanguageTypes language) const
    {
        const FontSetting* found = fontSettingByLanguages.Find(language);
        return found ? *found : defaultFontSetting;
    }

    DESCRIBE(ChangeFontByLanguageSettings, DataAsset, (defaultFontSetting, fontSettingByLanguages))
};

/// Toolbox: Gives the text beside it the font of the language.
class ChangeFontByLanguage : public LanguageChangeAwareBehavior
{
    using FontSetting = ChangeFontByLanguageSettings::FontSetting;

public:
    Ref<ChangeFontByLanguageSettings> fontSettings;
    bool lockLanguage = false; ///< Then it is always the font of the next one.
    LocalizationLanguageTypes languageLocked = LocalizationLanguageTypes::English;

    void ResponseToLanguage(LocalizationLanguageTypes language) override
    {
        if (fontSettings)
            ApplyFontSetting(
                fontSettings->GetFontSettingForLanguage(lockLanguage ? languageLocked : language));
    }
    void ApplyFontSetting(const FontSetting& setting)
    {
        if (!setting.font)
            return;
        if (!initialized)
            Initialize();
        if (uiText) {
            Apply(setting, *uiText);
            uiText->MaxSize(setting.GetScaledFontSize(defaultMaxFontSize));
            uiText->MinSize(setting.GetScaledFontSize(defaultMinFontSize));
            uiText->LineSpacing(setting.GetScaledLineSpacing(defaultLineSpacing));
        } else if (textMesh) {
            Apply(setting, *textMesh);
            textMesh->lineSpacing = setting.GetScaledLineSpacing(defaultLineSpacing);
        }
    }

private:
    template<class Text>
    void Apply(const FontSetting& setting, Text& text) const
    {
        text.Font(setting.font);
        text.FontSize(setting.GetScaledFontSize(defaultFontSize));
    }
    /// Scales count from what the text was like at first.
    void Initialize()
    {
        initialized = true;
        uiText = Get<UiText>();
        if (uiText) {
            defaultFontSize = uiText->fontSize;
            defaultMinFontSize = uiText->minSize;
            defaultMaxFontSize = uiText->maxSize;
            defaultLineSpacing = uiText->lineSpacing;
        } else if ((textMesh = Get<TextMesh>())) {
            defaultFontSize = textMesh->fontSize;
            defaultLineSpacing = textMesh->lineSpacing;
        }
    }

    bool initialized = false;
    Ref<UiText> uiText;
    Ref<TextMesh> textMesh;
    int defaultFontSize = 18;
    int defaultMinFontSize = 16;
    int defaultMaxFontSize = 24;
    float defaultLineSpacing = 1;

    DESCRIBE(ChangeFontByLanguage, LanguageChangeAwareBehavior, (fontSettings, lockLanguage, languageLocked))
};

/// Toolbox: Lets the audio source beside it speak the language that is current when it appears.
class LocalizedAudioPlayer : public Component
{
public:
    using Requires = Classes<AudioSource>;

    Ref<LocalizedAudioClip> localizedAudioClip;

    void OnEnable() override
    {
        const Ref<AudioSource> source = Get<AudioSource>();
        if (!source)
            return;
        source->Clip(localizedAudioClip ? localizedAudioClip->CurrentLanguageClip() : nullptr);
        if (source->playOnEnable)
            source->Play();
    }

    DESCRIBE(LocalizedAudioPlayer, Component, (localizedAudioClip))
};

}
