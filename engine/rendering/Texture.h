#pragma once
#include "engine/data/Asset.h"
#include "engine/maths/Rect.h"
#include "engine/system/Images.h"

namespace engine {

struct UploadedTexture;

enum class TextureWrap
{
    Repeat,
    Clamp
};
DESCRIBE_ENUM(TextureWrap, Repeat, Clamp)

/// A picture that materials and the user interface show.
class Texture : public Asset
{
public:
    ~Texture() override;
    virtual int Width() const = 0;
    virtual int Height() const = 0;
    Vec2 Size() const { return {float(Width()), float(Height())}; }

    TextureWrap wrap = TextureWrap::Repeat;
    /// Nearest-neighbour filtering: pixels keep hard edges.
    bool isSharp = false;

    /// For the drawing code: what the graphics card holds of it.
    mutable std::shared_ptr<UploadedTexture> uploaded;

    DESCRIBE(Texture, Asset, (wrap, isSharp))
};

/// A picture in memory, 8 bits a channel; pixel (0, 0) is the lower left one.
class Texture2D : public Texture
{
public:
    static Texture2D* Make(int width, int height, bool hasAlpha = true, bool hasLevels = false);
    static Texture2D* Make(Image image, bool hasLevels = false, std::string name = {});
    /// One white pixel, shared by all.
    static Texture2D* White();

    int Width() const override { return levels.front().width; }
    int Height() const override { return levels.front().height; }
    bool HasAlpha() const { return levels.front().channels == 4; }
    int LevelCount() const { return static_cast<int>(levels.size()); }
    bool IsReadable() const { return isReadable; }

    Color Pixel(int x, int y, int level = 0) const;
    void Pixel(int x, int y, Color color);
    /// From the lower left, row by row.
    std::vector<Color32> Pixels(int level = 0) const;
    void Pixels(std::span<const Color32> colors, int level = 0);
    /// The colour at texture coordinates, filtered bilinearly, wrapped as `wrap` says.
    Color Sample(float u, float v) const;
    /// Builds the mipmaps after pixels were written; drawing sees written pixels without it.
    void Apply();

    const Image& Level(int level = 0) const { return levels[level]; }
    /// Another picture under the same identity.
    void Replace(Image image);

    /// Copies from the active render texture, or from the finished screen picture without one. The rectangle
    /// is measured from the top left; what lies outside the picture stays as it was.
    void ReadPixels(Rect fromTopLeft, int toX = 0, int toY = 0);

    /// Files of pictures: none, with the reason, where the bytes make no picture.
    static Texture2D* Decode(std::span<const uint8_t> file, std::string& problem);

    uint32_t Version() const { return version; }

private:
    void MakeLevels();
    std::vector<Image> levels{Image{1, 1, 4, {255, 255, 255, 255}}};
    bool isReadable = true;
    bool hasLevels = false;
    uint32_t version = 1;

    DESCRIBE(Texture2D, Texture, (isReadable))
};

/// Makes the texture end with its last owner, for pictures that come and go such as photos. A `Ref` doesn't
/// own.
std::shared_ptr<Texture2D> ShareTexture(Texture2D* texture);

/// A picture that cameras draw into.
class RenderTexture : public Texture
{
public:
    static RenderTexture* Make(int width, int height);

    int Width() const override { return width; }
    int Height() const override { return height; }
    /// Only while it is released.
    void Width(int value);
    void Height(int value);
    bool IsCreated() const { return isCreated; }
    void Create() { isCreated = true; }
    /// Frees the pixels; drawing into it makes them anew.
    void Release();

    /// Where cameras without a target draw on demand, and what `ReadPixels` reads; none is the screen.
    static RenderTexture* Active() { return active; }
    static void Active(RenderTexture* value) { active = value; }

private:
    int width = 256, height = 256;
    bool isCreated = false;
    static inline Ref<RenderTexture> active;

    DESCRIBE(RenderTexture, Texture, (width, height), (Create, Release))
};

/// A part of a texture that the user interface shows as a picture.
class Sprite : public Asset
{
public:
    Ref<Texture2D> texture;
    Rect rect;   ///< In pixels; without a size the whole texture.
    Vec4 border; ///< Left, bottom, right, top: what keeps its size when the sprite is sliced.
    float pixelsPerUnit = 100;

    static Sprite* Make(Texture2D* texture, Rect rect = {}, Vec4 border = {}, float pixelsPerUnit = 100);
    Vec2 Size() const { return Area().Size(); } ///< In pixels.
    Rect Area() const;                          ///< In pixels of the texture.
    Rect Coordinates() const;                   ///< The same as texture coordinates, 0 to 1.

    DESCRIBE(Sprite, Asset, (texture, rect, border, pixelsPerUnit))
};

}
