/*
 * Describes a text by plain fields and draws it at the object's place, with bounds that follow the
 * anchor. The layout and the vertex lists are caches of what these fields give.
 */
#pragma once
#include "engine/fonts/TextLayout.h"
#include "engine/rendering/Canvases.h"
#include "engine/rendering/Renderer.h"

namespace engine {

/// A text that stands in the world, without a canvas.
class TextMesh : public Renderer
{
public:
    std::string text;
    // Written with its namespace, because the methods of the same name hide the type inside the
    // class.
    engine::Color color;
    Ref<engine::Font> font;
    int fontSize = 0; ///< 0: 13.
    float characterSize = 1;
    float lineSpacing = 1;
    TextAnchor anchor = TextAnchor::UpperLeft; ///< Which point of the text is at the object's origin.

    const std::string& Text() const { return text; }
    void Text(std::string value) { text = std::move(value); }
    engine::Color Color() const { return color; }
    void Color(engine::Color value) { color = value; }
    engine::Font* Font() const { return font; }
    void Font(engine::Font* value) { font = value; }
    int FontSize() const { return fontSize; }
    void FontSize(int value) { fontSize = value; }
    float CharacterSize() const { return characterSize; }
    void CharacterSize(float value) { characterSize = value; }

    engine::Bounds LocalBounds() const override;
    void Show(DrawList& list) const override;

private:
    void Lay() const;
    float Unit() const { return 0.1f * characterSize; } ///< Of the font, in the world.

    // Mutable, since LocalBounds and Show are const but bring the layout up to date.
    mutable TextLayout layout;
    mutable uint32_t version = 0;
    mutable std::vector<UiVertex> vertices;
    mutable std::vector<uint32_t> indices;

    // The casts pick the setters, which share their names with the getters.
    DESCRIBE(TextMesh, Renderer, (text, color, font, fontSize, characterSize, lineSpacing, anchor),
        ((void(std::string))Text, (void(engine::Color))Color, (void(engine::Font*))Font, (void(int))FontSize,
            (void(float))CharacterSize))
};

}
