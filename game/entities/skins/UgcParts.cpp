/*
 * Turns the values of the parts into the bytes of their files and back: colours as JSON, numbers
 * and texts as plain text, pictures as JPG and sounds as WAV. A default value gives no bytes.
 * Reading parses and checks before it touches the value, so a throw leaves the old one in place.
 * Pictures and sounds also record the asset made from the file, which decides later whether it may
 * be overwritten or destroyed.
 */
#include "game/entities/skins/UgcParts.h"
#include "engine/data/Json.h"
#include "game/entities/skins/WavUtility.h"

namespace game {

namespace {

constexpr int jpgQuality = 80;

/// What a colour's file says.
struct UgcColorFile
{
    float r = 0, g = 0, b = 0, a = 0;

    DESCRIBE(UgcColorFile, void, (r, g, b, a))
};

UgcFileContent::Bytes BytesOf(std::string_view text) { return {text.begin(), text.end()}; }

std::string TextOf(const UgcFileContent::Bytes& bytes) { return {bytes.begin(), bytes.end()}; }

}

UgcColor::UgcColor(std::string identifier, engine::Color color, float multiplier)
    : color(color), colorMultiplier(multiplier)
{
    Identifier(std::move(identifier));
}

void UgcColor::HasColor(bool value)
{
    // Asking for a colour where there is one keeps it; white is put in only where there was none.
    if (!value)
        Color(Color::Clear);
    else if (!HasColor())
        Color(Color::White);
}

std::optional<UgcFileContent::Bytes> UgcColor::GetFileBytesToWrite() const
{
    // Without the multiplier, which is applied again to what is read.
    UgcColorFile file{color.r, color.g, color.b, color.a};
    return HasColor() ? std::optional(BytesOf(ToJson(file))) : std::nullopt;
}

void UgcColor::HandleFileBytesRead(const Bytes& bytes)
{
    const std::string text = Strings::Trim(TextOf(bytes));
    UgcColorFile file;
    FromJson(text, file);
    // The zeros that UgcColorFile starts with are finite, so empty text needs a test of its own.
    if (text.empty() || !IsFinite(Vec4{file.r, file.g, file.b, file.a}))
        throw std::runtime_error("It holds no colour.");
    Color({file.r, file.g, file.b, file.a});
}

std::optional<UgcFileContent::Bytes> UgcFloat::GetFileBytesToWrite() const
{
    return value != 0 ? std::optional(BytesOf(ToText(value))) : std::nullopt;
}

void UgcFloat::HandleFileBytesRead(const Bytes& bytes)
{
    const std::optional<float> number = Strings::ParseFloat(Strings::Trim(TextOf(bytes)));
    if (!number)
        throw std::runtime_error("It holds no number.");
    Value(*number);
}

std::optional<UgcFileContent::Bytes> UgcText::GetFileBytesToWrite() const
{
    // Writes the part's own text, not the default text that Text() may show instead.
    return HasText() ? std::optional(BytesOf(text)) : std::nullopt;
}

void UgcText::HandleFileBytesRead(const Bytes& bytes) { Text(Strings::Sanitize(TextOf(bytes))); }

void UgcAssetContent::HandleFileDeleted()
{
    // The part lets go of the asset before Own may destroy it; the other way round it would still
    // point at a destroyed one.
    ResetToDefault();
    Own(nullptr);
}

void UgcAssetContent::Own(Asset* asset)
{
    // Taking the same asset again must not destroy it, and neither may a part whose copy still
    // uses it.
    if (made && *made != asset && Owns(*made))
        DestroyNow(*made);
    // A new record starts with a single holder. Copies that shared the old record keep it and its
    // asset.
    made = asset ? std::make_shared<Ref<Asset>>(asset) : nullptr;
}

std::optional<UgcFileContent::Bytes> UgcTexture::GetFileBytesToWrite() const
{
    return texture ? std::optional(Images::EncodeJpg(texture->Level(), jpgQuality)) : std::nullopt;
}

void UgcTexture::HandleFileBytesRead(const Bytes& bytes)
{
    std::string problem;
    std::optional<Image> image = Images::Decode(bytes, problem);
    if (!image)
        throw std::runtime_error(problem);
    // Replacing the picture in place keeps the pointer, so whoever holds the texture gets the new
    // picture. A texture that was assigned from elsewhere, or that a copy shares, is left
    // untouched and a new one is made.
    if (Owns(texture)) {
        texture->Replace(std::move(*image));
    } else {
        texture = Texture2D::Make(std::move(*image), true, Identifier());
        Own(texture);
    }
    // Needed because the pointer may be the same as before, and the field is not set through
    // Change.
    OnChanged();
}

std::optional<UgcFileContent::Bytes> UgcAudioClip::GetFileBytesToWrite() const
{
    return clip ? std::optional(WavUtility::FromAudioClip(*clip)) : std::nullopt;
}

void UgcAudioClip::HandleFileBytesRead(const Bytes& bytes)
{
    // If the bytes are no sound this throws before the old clip is given up.
    Clip(WavUtility::ToAudioClip(bytes, Identifier()));
    Own(clip);
}

}
