#pragma once
#include "framework/values/derived/LoopGuard.h"

namespace engine {
class Camera;
class Graphic;
class LensFlare;
class Light;
class Material;
class Mesh;
class MeshHolder;
class ParticleSystem;
class Renderer;
class SpriteRenderer;
class TextMesh;
}

namespace framework {

/// Shows a colour, on whatever it may be.
class ColorDisplayer : public Component
{
public:
    engine::Color Color() const { return GetDisplayingColor(); }
    void Color(engine::Color value) { Display(value); }

    virtual engine::Color GetDisplayingColor() const = 0;
    virtual void Display(engine::Color color) = 0;
    void DisplayHtmlColor(const std::string& text);

    DESCRIBE(ColorDisplayer, Component, (),
        ((void(engine::Color))Color, Display, DisplayHtmlColor, GetDisplayingColor))
};

/// Colours what it finds first on its object: something of the user interface, a sprite, a text, a material,
/// the vertices of a mesh, a light, particles, a lens flare or a camera's background.
class GenericColorDisplayer : public ColorDisplayer
{
public:
    bool tintSharedMaterial = false;  ///< Else only this renderer changes.
    std::string materialPropertyName; ///< Empty: the main colour.

    engine::Color GetDisplayingColor() const override;
    void Display(engine::Color color) override;

private:
    // In the order in which they are looked for.
    using Target = std::variant<std::monostate, Ref<Graphic>, Ref<SpriteRenderer>, Ref<TextMesh>,
        Ref<Renderer>, Ref<MeshHolder>, Ref<Light>, Ref<ParticleSystem>, Ref<LensFlare>, Ref<Camera>>;
    const Target& Chosen() const;
    template<class... T>
    void ChooseFirst(std::variant<std::monostate, Ref<T>...>&) const;
    template<class T>
    bool Choose() const;
    engine::Material* Material(Renderer& renderer) const;
    void PaintVertices(Mesh* mesh, engine::Color color);

    mutable Target target;
    Ref<Mesh> paintedMesh;

    DESCRIBE(GenericColorDisplayer, ColorDisplayer, (tintSharedMaterial, materialPropertyName))
};

/// Toolbox: Shows a colour on several displayers at once.
class MultiColorDisplayer : public ColorDisplayer
{
public:
    std::vector<Ref<ColorDisplayer>> colorDisplayers;

    engine::Color GetDisplayingColor() const override;
    void Display(engine::Color color) override;

private:
    LoopGuard loopGuard;

    DESCRIBE(MultiColorDisplayer, ColorDisplayer, (colorDisplayers))
};

}
