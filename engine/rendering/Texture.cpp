/*
 * Holds pictures in memory, fills them from files, code or a render target, and gives sprites
 * their part of them. Level 0 of a Texture2D is the source, from which MakeLevels derives the
 * smaller ones, each from the one before. Writing pixels raises the version, but the smaller
 * levels follow only with Apply, which Replace and ReadPixels call themselves. ReadPicture
 * delivers a texture and a sprite for a file even when it can't be decoded.
 */
#include "engine/rendering/Texture.h"
#include "engine/core/Scene.h"
#include "engine/rendering/Rendering.h"
#include "engine/system/Files.h"
#include "engine/system/Reset.h"

namespace engine {

namespace {

ResetAtStart reset{[] { RenderTexture::Active(nullptr); }};

Color ColorOf(const Image& image, int x, int y)
{
    const uint8_t* p = image.Pixel(x, y);
    return Color32(p[0], p[1], p[2], image.channels == 4 ? p[3] : 255);
}

void Write(Image& image, int x, int y, Color32 color)
{
    uint8_t* p = image.Pixel(x, y);
    p[0] = color.r, p[1] = color.g, p[2] = color.b;
    if (image.channels == 4)
        p[3] = color.a;
}

/// From pixels of four channels.
void CopyRow(const uint8_t* from, uint8_t* to, int count, bool keepsAlpha)
{
    if (keepsAlpha) {
        std::memcpy(to, from, size_t(count) * 4);
        return;
    }
    for (int i = 0; i < count; ++i)
        std::memcpy(to + i * 3, from + i * 4, 3);
}

template<int channels>
void Halve(const Image& from, Image& half)
{
    // A picture one pixel wide has no right neighbour, so the offset is 0 and the same pixel
    // counts twice. The limits on the rows below do the same for a height of 1.
    const int right = from.width > 1 ? channels : 0;
    for (int y = 0; y < half.height; ++y) {
        const uint8_t *a = from.Pixel(0, std::min(y * 2, from.height - 1)),
                      *b = from.Pixel(0, std::min(y * 2 + 1, from.height - 1));
        uint8_t* to = half.Pixel(0, y);
        for (int x = 0; x < half.width; ++x, a += 2 * channels, b += 2 * channels, to += channels)
            for (int c = 0; c < channels; ++c)
                to[c] = static_cast<uint8_t>((a[c] + a[c + right] + b[c] + b[c + right] + 2) / 4);
    }
}

Image Half(const Image& from)
{
    // An odd side rounds down, so 5 columns become 2 and the last one is left out; no side gets
    // below 1.
    Image half{std::max(from.width / 2, 1), std::max(from.height / 2, 1), from.channels, {}};
    half.pixels.resize(size_t(half.width) * half.height * half.channels);
    from.channels == 4 ? Halve<4>(from, half) : Halve<3>(from, half);
    return half;
}

std::string ReadPicture(const std::string& file, Assets::Parts& parts)
{
    // Without a slash rfind gives npos, and adding 1 wraps it to 0, the start of the name.
    const size_t start = file.rfind('/') + 1;
    const std::string name = file.substr(start, file.rfind('.') - start);
    std::string problem;
    Texture2D* texture = nullptr;
    if (auto bytes = Files::ReadBytes(file))
        texture = Texture2D::Decode(bytes.content, problem);
    else
        problem = bytes.message;
    if (!texture) {
        // Something everybody sees, so that the game goes on and the fault is found.
        Log::Error(LogContext(file), "This picture can't be read: {0}", problem);
        texture = Texture2D::Make(Image{2, 2, 3, {255, 0, 255, 40, 0, 40, 40, 0, 40, 255, 0, 255}});
        texture->isSharp = true;
    }
    texture->Name(name);
    parts.push_back({"", texture});
    Sprite* sprite = Sprite::Make(texture);
    sprite->Name(name);
    parts.push_back({"", sprite});
    return {};
}

const AssetReader readers[] = {
    {".png", ReadPicture}, {".jpg", ReadPicture}, {".jpeg", ReadPicture}, {".tga", ReadPicture}};

}

Texture::~Texture() = default;

Texture2D* Texture2D::Make(int width, int height, bool hasAlpha, bool hasLevels)
{
    const int channels = hasAlpha ? 4 : 3;
    // Limited before the buffer is sized, so a side of zero or less still gives one pixel. The
    // fill of 255 makes it opaque white.
    width = Clamp(width, 1, Images::LargestSide);
    height = Clamp(height, 1, Images::LargestSide);
    return Make(Image{width, height, channels, std::vector<uint8_t>(size_t(width) * height * channels, 255)},
        hasLevels);
}

Texture2D* Texture2D::Make(Image image, bool hasLevels, std::string name)
{
    return Create<Texture2D>(std::move(name), [&](Texture2D& texture) {
        texture.levels[0] = std::move(image);
        texture.hasLevels = hasLevels;
        texture.MakeLevels();
    });
}

Texture2D* Texture2D::White()
{
    static Ref<Texture2D> white;
    if (!white)
        white = Make(Image{2, 2, 4, std::vector<uint8_t>(16, 255)}, true, "white");
    return white;
}

Texture2D* Texture2D::Decode(std::span<const uint8_t> file, std::string& problem)
{
    std::optional<Image> image = Images::Decode(file, problem);
    return image ? Make(std::move(*image), true) : nullptr;
}

// A level that isn't there gives a clear colour, while coordinates outside are pulled to the
// nearest edge pixel. The overload that writes ignores such coordinates instead.
Color Texture2D::Pixel(int x, int y, int level) const
{
    if (level < 0 || level >= LevelCount())
        return Color::Clear;
    const Image& image = levels[level];
    return ColorOf(image, Clamp(x, 0, image.width - 1), Clamp(y, 0, image.height - 1));
}

void Texture2D::Pixel(int x, int y, Color color)
{
    if (x < 0 || y < 0 || x >= Width() || y >= Height())
        return;
    Write(levels[0], x, y, color);
    ++version;
}

std::vector<Color32> Texture2D::Pixels(int level) const
{
    std::vector<Color32> colors;
    if (level < 0 || level >= LevelCount())
        return colors;
    const Image& image = levels[level];
    colors.reserve(size_t(image.width) * image.height);
    for (size_t i = 0; i < image.pixels.size(); i += image.channels)
        colors.emplace_back(image.pixels[i], image.pixels[i + 1], image.pixels[i + 2],
            image.channels == 4 ? image.pixels[i + 3] : uint8_t(255));
    return colors;
}

void Texture2D::Pixels(std::span<const Color32> colors, int level)
{
    if (level < 0 || level >= LevelCount() ||
        colors.size() != size_t(levels[level].width) * levels[level].height) {
        Log::Warning(this, "The number of pixels isn't that of the texture");
        return;
    }
    Image& image = levels[level];
    // Colours run row by row: with a width of 4, number 6 lands at x 2, y 1.
    for (size_t i = 0; i < colors.size(); ++i)
        Write(image, int(i % image.width), int(i / image.width), colors[i]);
    ++version;
}

Color Texture2D::Sample(float u, float v) const
{
    const Image& image = levels[0];
    // The size is added because % keeps the sign: at size 4, -1 repeats to 3. With Clamp it
    // becomes 0.
    auto place = [this](float at, int size) {
        return wrap == TextureWrap::Repeat ? ((int(std::floor(at)) % size) + size) % size
                                           : Clamp(int(std::floor(at)), 0, size - 1);
    };
    if (!IsFinite(u) || !IsFinite(v))
        return Color::Clear;
    // Colours sit at pixel centres, hence the half: u 0.5 at width 4 gives 1.5, midway between
    // pixels 1 and 2. The limits keep the later conversion to int in range.
    const float x = Clamp(u * image.width - 0.5f, -1e9f, 1e9f),
                y = Clamp(v * image.height - 0.5f, -1e9f, 1e9f);
    const int x0 = place(x, image.width), x1 = place(x + 1, image.width);
    const int y0 = place(y, image.height), y1 = place(y + 1, image.height);
    const float s = x - std::floor(x), t = y - std::floor(y);
    return Lerp(Lerp(ColorOf(image, x0, y0), ColorOf(image, x1, y0), s),
        Lerp(ColorOf(image, x0, y1), ColorOf(image, x1, y1), s), t);
}

void Texture2D::Apply()
{
    MakeLevels();
    ++version;
}

void Texture2D::MakeLevels()
{
    // Drops the old smaller levels, then halves until both sides are 1: 8 by 2 is followed by 4 by
    // 1, 2 by 1 and 1 by 1.
    levels.resize(1);
    while (hasLevels && (levels.back().width > 1 || levels.back().height > 1))
        levels.push_back(Half(levels.back()));
}

void Texture2D::Replace(Image image)
{
    levels[0] = std::move(image);
    Apply();
}

void Texture2D::ReadPixels(Rect fromTopLeft, int toX, int toY)
{
    const int x = RoundToInt(fromTopLeft.x), y = RoundToInt(fromTopLeft.y);
    const Image picture = Rendering::Read(
        RenderTexture::Active(), x, y, RoundToInt(fromTopLeft.width), RoundToInt(fromTopLeft.height));
    // Cuts the copy to this texture: a toX of -3 skips three columns of the picture and writes
    // from column 0. Where nothing overlaps, no row is copied.
    const int left = std::max(-toX, 0), right = std::min(picture.width, Width() - toX);
    const int low = std::max(-toY, 0), high = std::min(picture.height, Height() - toY);
    for (int row = low; row < high && left < right; ++row)
        CopyRow(picture.Pixel(left, row), levels[0].Pixel(toX + left, toY + row), right - left, HasAlpha());
    Apply();
}

std::shared_ptr<Texture2D> ShareTexture(Texture2D* texture)
{
    Ref<Texture2D> shared = texture;
    // The deleter asks the Ref and not its raw pointer, so a texture destroyed earlier isn't
    // destroyed again when the last owner goes.
    return {texture, [shared](Texture2D*) {
                if (shared)
                    DestroyNow(shared);
            }};
}

RenderTexture* RenderTexture::Make(int width, int height)
{
    return engine::Create<RenderTexture>({}, [&](RenderTexture& texture) {
        texture.width = std::max(width, 1);
        texture.height = std::max(height, 1);
        texture.wrap = TextureWrap::Clamp;
    });
}

void RenderTexture::Width(int value)
{
    // A created texture keeps its size and only warns, so Release must come first. Height follows
    // the same rule.
    if (isCreated)
        Log::Warning(this, "The size can only change while the texture is released");
    else
        width = Clamp(value, 1, Images::LargestSide);
}

void RenderTexture::Height(int value)
{
    if (isCreated)
        Log::Warning(this, "The size can only change while the texture is released");
    else
        height = Clamp(value, 1, Images::LargestSide);
}

void RenderTexture::Release()
{
    isCreated = false;
    uploaded.reset();
}

Sprite* Sprite::Make(Texture2D* texture, Rect rect, Vec4 border, float pixelsPerUnit)
{
    return Create<Sprite>({}, [&](Sprite& sprite) {
        sprite.texture = texture;
        sprite.rect = rect;
        sprite.border = border;
        sprite.pixelsPerUnit = pixelsPerUnit;
    });
}

Rect Sprite::Area() const
{
    // Only the width decides whether the rect counts as set. Without a texture there is no size to
    // take, so the rect is returned as it is.
    if (rect.width > 0 || !texture)
        return rect;
    return {0, 0, float(texture->Width()), float(texture->Height())};
}

Rect Sprite::Coordinates() const
{
    if (!texture)
        return {0, 0, 1, 1};
    const Rect area = Area();
    const float width = float(texture->Width()), height = float(texture->Height());
    // A rect of 32 by 32 at (64, 0) in a texture of 128 by 64 gives x 0.5, y 0, width 0.25 and
    // height 0.5.
    return {area.x / width, area.y / height, area.width / width, area.height / height};
}

}
