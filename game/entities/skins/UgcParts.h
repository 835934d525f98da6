// The five kinds of parts that skins are made of.
#pragma once
#include "engine/audio/AudioClip.h"
#include "engine/rendering/Texture.h"
#include "framework/languages/LocalizedText.h"
#include "game/entities/skins/UgcContent.h"

namespace game {

// A colour that is absent when its shown value is clear. The setter and the file deal in the plain
// colour, the getter in the multiplied one.
class UgcColor : public UgcFileContent
{
public:
    engine::Color color = Color::Clear; ///< Clear stands for none.
    float colorMultiplier = 1;

    UgcColor() = default;
    UgcColor(std::string identifier, engine::Color color, float multiplier);

    /// As it is shown, with the multiplier; written without.
    engine::Color Color() const { return color * colorMultiplier; }
    // Takes the colour without the multiplier. Feeding Color() back in would apply it twice: a red
    // of 0.5 under a multiplier of 2 reads as 1, and once set again reads as 2.
    void Color(engine::Color value) { Change(color, value); }
    bool HasColor() const { return Color() != Color::Clear; }
    void HasColor(bool value);

    // Goes through the setter, so a part that had a colour becomes dirty.
    void ResetToDefault() override { Color(Color::Clear); }
    std::string_view FileExtension() const override { return "color"; }

    DESCRIBE(UgcColor, UgcFileContent, (color, colorMultiplier), ((bool() const)HasColor))

private:
    std::string_view KindName() const override { return "UgcColor"; }
    std::optional<Bytes> GetFileBytesToWrite() const override;
    void HandleFileBytesRead(const Bytes& bytes) override;
};

// A number whose default, 0, gives no bytes to write; a part at 0 and one without a file therefore
// mean the same.
class UgcFloat : public UgcFileContent
{
public:
    float value = 0;

    UgcFloat() = default;
    UgcFloat(std::string identifier, float value) : value(value) { Identifier(std::move(identifier)); }

    float Value() const { return value; }
    void Value(float newValue) { Change(value, newValue); }

    void ResetToDefault() override { Value(0); }
    std::string_view FileExtension() const override { return "txt"; }

    DESCRIBE(UgcFloat, UgcFileContent, (value))

private:
    std::string_view KindName() const override { return "UgcFloat"; }
    std::optional<Bytes> GetFileBytesToWrite() const override;
    void HandleFileBytesRead(const Bytes& bytes) override;
};

/// Its file ends like that of a number, so their ids must differ.
class UgcText : public UgcFileContent
{
public:
    std::string text;
    LocalizedText defaultText; ///< Shown while there is no text.

    UgcText() = default;
    UgcText(std::string identifier, std::string text) : text(std::move(text))
    {
        Identifier(std::move(identifier));
    }

    // May give the default, so a filled result does not prove that there is a text. With an empty
    // text and a valid default "Name" this gives "Name" while HasText() is false.
    std::string Text() const { return HasText() || !defaultText.IsValid() ? text : defaultText.ToString(); }
    void Text(std::string value) { Change(text, std::move(value)); }
    bool HasText() const { return !text.empty(); }
    const LocalizedText& DefaultText() const { return defaultText; }

    void ResetToDefault() override { Text(""); }
    std::string_view FileExtension() const override { return "txt"; }

    DESCRIBE(UgcText, UgcFileContent, (text, defaultText), (HasText))

private:
    std::string_view KindName() const override { return "UgcText"; }
    // 1 << 10 is 1024 bytes, against 65536 in the base. Bytes are counted, so letters that take
    // several reach the limit sooner.
    size_t LargestFile() const override { return 1 << 10; } // Books take too long to lay out.
    std::optional<Bytes> GetFileBytesToWrite() const override;
    void HandleFileBytesRead(const Bytes& bytes) override;
};

/// A part whose value is an asset. It destroys or overwrites only what it has read itself and shares with no
/// copy.
class UgcAssetContent : public UgcFileContent
{
public:
    // Call it on a copy that already points at the same asset, since only the record is shared
    // here. While both parts hold the record neither owns the asset, so neither overwrites or
    // destroys it. When one lets go, the other owns it again.
    void ShareMadeAsset(const UgcAssetContent& source) { made = source.made; }

    DESCRIBE(UgcAssetContent, UgcFileContent, ())

protected:
    // The count is 0 before anything was read, which also keeps the empty record from being
    // dereferenced. An asset put in through a setter fails the last comparison.
    bool Owns(const Asset* asset) const { return asset && made.use_count() == 1 && *made == asset; }
    /// What it owned before goes.
    void Own(Asset* asset);

private:
    void HandleFileDeleted() override;
    // 1 << 25 is 33554432 bytes, or 32 MiB.
    size_t LargestFile() const override { return 1 << 25; }

    // The asset made from a file, kept apart from the value the part shows. The use count tells
    // how many parts share it, so copies must share this pointer and not make one of their own.
    std::shared_ptr<Ref<Asset>> made;
};

// A picture, either assigned or read from a file. Only one that was read, and that no copy shares,
// is overwritten by the next reading.
class UgcTexture : public UgcAssetContent
{
public:
    Ref<Texture2D> texture;

    Texture2D* Texture() const { return texture; }
    // Changes what is shown but not what is owned: an assigned texture stays in the care of
    // whoever made it.
    void Texture(Texture2D* value) { Change(texture, value); }

    // Only drops the pointer. Destroying an owned texture is left to HandleFileDeleted.
    void ResetToDefault() override { Texture(nullptr); }
    std::string_view FileExtension() const override { return "jpg"; }

    DESCRIBE(UgcTexture, UgcAssetContent, (texture))

private:
    std::string_view KindName() const override { return "UgcTexture"; }
    std::optional<Bytes> GetFileBytesToWrite() const override;
    void HandleFileBytesRead(const Bytes& bytes) override;
};

// A sound, owned by the same rules as a picture, but a reading makes a new clip instead of
// overwriting the old one.
class UgcAudioClip : public UgcAssetContent
{
public:
    Ref<AudioClip> clip;

    AudioClip* Clip() const { return clip; }
    void Clip(AudioClip* value) { Change(clip, value); }

    void ResetToDefault() override { Clip(nullptr); }
    std::string_view FileExtension() const override { return "wav"; }

    DESCRIBE(UgcAudioClip, UgcAssetContent, (clip))

private:
    std::string_view KindName() const override { return "UgcAudioClip"; }
    std::optional<Bytes> GetFileBytesToWrite() const override;
    void HandleFileBytesRead(const Bytes& bytes) override;
};

}
