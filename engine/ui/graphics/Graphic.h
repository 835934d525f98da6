#pragma once
#include "engine/core/RectTransform.h"
#include "engine/rendering/Canvases.h"
#include "engine/ui/layout/LayoutPart.h"

namespace engine {

/// Base of everything that a canvas shows.
class Graphic : public LayoutPart
{
public:
    engine::Color color;
    Ref<engine::Material> material; ///< None: the plain one of the user interface.
    bool raycastTarget = true;      ///< Pointers meet it rather than what lies behind.

    engine::Color Color() const { return color; }
    void Color(engine::Color value);
    void Alpha(float value) { Color(color.WithAlpha(value)); }
    engine::Material* Material() const { return material; }
    void Material(engine::Material* value);
    /// What it is drawn with, never none.
    engine::Material* DrawnMaterial() const;
    bool RaycastTarget() const { return raycastTarget; }
    void RaycastTarget(bool value) { raycastTarget = value; }

    /// Multiplies the colour for a while, as widgets do that are pressed or lit up. Nothing stores it.
    engine::Color Tint() const { return tint; }
    void Tint(engine::Color value);

    /// Its triangles are made anew, without a new layout.
    void MarkVertices() { isStale = true; }
    /// The size it would like may have changed.
    void MarkSize();

    void OnEnable() override;
    void OnDisable() override;

protected:
    /// Appends its triangles, three vertices each, in its own space. Texture and size are those of the
    /// moment.
    virtual void Build(std::vector<UiVertex>& vertices) = 0;
    virtual Texture* DrawnTexture() const { return nullptr; }
    /// Looks whether its triangles are still right; `pixelsPerUnit` says how finely it is seen.
    virtual void Check(float pixelsPerUnit) { (void)pixelsPerUnit; }

    /// Two triangles over a rectangle, with texture coordinates alike.
    static void AddQuad(std::vector<UiVertex>& vertices, Rect place, Rect uv, Color32 color);

private:
    friend class CanvasTree;
    friend class Layout;
    /// True when the triangles are other ones than before.
    bool Update(Vec2 size, float pixelsPerUnit);

    std::vector<UiVertex> vertices;
    engine::Color tint;
    Vec2 builtSize{-1, -1}, builtPivot;
    Vec2 preferredSize{-1, -1}; ///< When the layout last looked.
    bool isStale = true;
    bool isTinted = true;
    bool isSizeMarked = false;

    DESCRIBE(Graphic, LayoutPart, (color, material, raycastTarget),
        ((void(engine::Color))Color, (void(float))Alpha, (void(engine::Material*))Material,
            (void(bool))RaycastTarget, MarkVertices))
};

}
