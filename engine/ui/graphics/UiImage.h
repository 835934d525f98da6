#pragma once
#include "engine/ui/graphics/Graphic.h"

namespace engine {

enum class ImageKind
{
    Plain,  ///< The whole sprite, stretched.
    Sliced, ///< The sprite's borders keep their size.
    Filled, ///< Only a part, as in a bar or a clock.
    Tiled   ///< Sliced, but what lies between the borders is repeated rather than stretched.
};
DESCRIBE_ENUM(ImageKind, Plain, Sliced, Filled, Tiled)

enum class FillMethod
{
    Horizontal,
    Vertical,
    Radial
};
DESCRIBE_ENUM(FillMethod, Horizontal, Vertical, Radial)

/// Shows a sprite, or without one its plain colour.
class UiImage : public Graphic
{
public:
    Ref<engine::Sprite> sprite;
    ImageKind kind = ImageKind::Plain;
    bool keepAspect = false; ///< Plain sprites are not distorted, but smaller than the rectangle.
    float borderScale = 1;   ///< Units that a pixel of the sprite takes in borders, in tiles and in a layout.
    float fillAmount = 1;
    FillMethod fillMethod = FillMethod::Horizontal;
    float fillStart = 0; ///< Radial: degrees clockwise from the top.
    bool fillClockwise = true;

    engine::Sprite* Sprite() const { return sprite; }
    void Sprite(engine::Sprite* value);
    /// Shown instead of the sprite while it is set.
    engine::Sprite* OverrideSprite() const { return overrideSprite; }
    void OverrideSprite(engine::Sprite* value);
    engine::Sprite* ShownSprite() const;
    ImageKind Kind() const { return kind; }
    void Kind(ImageKind value)
    {
        Set(kind, value);
        MarkSize();
    }
    float FillAmount() const { return fillAmount; }
    void FillAmount(float value) { Set(fillAmount, Clamp01(value)); }
    FillMethod Fill() const { return fillMethod; }
    void Fill(FillMethod value) { Set(fillMethod, value); }
    float FillStart() const { return fillStart; }
    void FillStart(float degrees) { Set(fillStart, degrees); }
    bool FillClockwise() const { return fillClockwise; }
    void FillClockwise(bool value) { Set(fillClockwise, value); }

    LayoutLength LengthAlong(int axis) const override;

protected:
    void Build(std::vector<UiVertex>& vertices) override;
    Texture* DrawnTexture() const override;

private:
    void BuildSliced(std::vector<UiVertex>& vertices, const engine::Sprite& shown) const;
    void BuildFilled(std::vector<UiVertex>& vertices, Rect place, Rect uv) const;
    void BuildRadial(std::vector<UiVertex>& vertices, Rect place, Rect uv) const;
    template<class T>
    void Set(T& field, T value)
    {
        if (field == value)
            return;
        field = value;
        MarkVertices();
    }

    Ref<engine::Sprite> overrideSprite;

    DESCRIBE(UiImage, Graphic,
        (sprite, kind, keepAspect, borderScale, fillAmount, fillMethod, fillStart, fillClockwise),
        ((void(engine::Sprite*))Sprite, (void(engine::Sprite*))OverrideSprite, (void(ImageKind))Kind,
            (void(float))FillAmount, (void(FillMethod))Fill, (void(float))FillStart,
            (void(bool))FillClockwise))
};

/// Shows a part of any texture, also of one that a camera draws into.
class RawImage : public Graphic
{
public:
    Ref<engine::Texture> texture;
    Rect uvRect{0, 0, 1, 1};

    engine::Texture* Texture() const { return texture; }
    void Texture(engine::Texture* value);
    Rect UvRect() const { return uvRect; }
    void UvRect(Rect value);

    LayoutLength LengthAlong(int axis) const override;

protected:
    void Build(std::vector<UiVertex>& vertices) override;
    engine::Texture* DrawnTexture() const override { return texture; }

    DESCRIBE(RawImage, Graphic, (texture, uvRect), ((void(engine::Texture*))Texture, (void(Rect))UvRect))
};

}
