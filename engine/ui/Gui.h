#pragma once
#include "engine/fonts/TextLayout.h"
#include "engine/rendering/Texture.h"

namespace engine {

/// How the immediate controls look.
struct GuiSkin
{
    Ref<Font> font;
    int fontSize = 18;
    Color text{0.98f, 0.95f, 0.88f};
    Color panel{0.17f, 0.2f, 0.24f, 0.85f};
    Color control{0.31f, 0.5f, 0.52f, 0.95f};
    Color lit{0.91f, 0.64f, 0.23f, 0.95f};
    /// Texts show their tags, and what doesn't fit into its place is cut off.
    bool isPlain = false;
};

struct GuiState
{
    Color color;
    int depth = 0;
    GuiSkin skin;
};

/// Draws above everything else, from the `OnGui` hook of components: covers and panels for developers.
/// Rectangles are pixels from the top left of the screen. Colour, depth and skin are fresh for each
/// component.
class Gui
{
public:
    static engine::Color Color() { return state.color; }
    static void Color(engine::Color value) { state.color = value; }
    /// −1 lies before 0; what has the same depth lies in the order of the calls.
    static int Depth() { return state.depth; }
    static void Depth(int value) { state.depth = value; }
    static GuiSkin& Skin() { return state.skin; }

    /// Without a texture a plain white one.
    static void DrawTexture(Rect place, Texture* texture = nullptr);
    static void Box(Rect place, std::string_view text = {});
    static void Label(Rect place, std::string_view text, TextAnchor alignment = TextAnchor::UpperLeft);
    /// True once, after it was pressed and released on it.
    static bool Button(Rect place, std::string_view text = {});
    /// Gives what the text has become.
    static std::string TextField(Rect place, std::string text);

    /// Names the next control.
    static void NameNext(std::string name) { nextName = std::move(name); }
    /// Sends keys to the control of that name; the empty name sends them back to the game.
    static void Focus(std::string name);
    static const std::string& Focused() { return focused; }

    /// The size that a text takes in one line.
    static Vec2 SizeOf(std::string_view text);

private:
    friend class GuiPass;
    static inline GuiState state;
    static inline std::string nextName, focused;
};

}
