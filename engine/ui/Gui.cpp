/*
 * Draws controls in immediate mode: a call to a control adds its triangles to shared vertex lists
 * and answers at once from the current input. Places come in measured from the top of the screen
 * and are flipped before they are used. At the draw moment the collected pieces are sorted by
 * depth, joined into batches by texture and handed over as one canvas drawing, after which the
 * lists start empty again. The focused name and the place of the last press outlive the frame, as
 * clicks and typing stretch over several.
 */
#include "engine/ui/Gui.h"
#include "engine/core/Component.h"
#include "engine/frame/Frame.h"
#include "engine/input/Input.h"
#include "engine/maths/Sort.h"
#include "engine/rendering/Canvases.h"
#include "engine/system/Reset.h"
#include "engine/system/Screen.h"

namespace engine {

/// What the components have asked for in this frame, until it is drawn.
class GuiPass
{
public:
    static void Begin() { Gui::state = {}; }
    static void Add(Rect place, Rect uv, Texture* texture, Color color);
    static void AddText(Rect place, std::string_view text, TextAnchor alignment, Color color);
    static TextLayout& LayoutOf(std::string_view text, Vec2 size, TextAnchor alignment, Color color);
    static Rect FromTop(Rect place);
    static void Submit();

    static inline Vec2 pressedAt;
    static inline bool isPressed = false;

private:
    // A run of vertices with one texture. The comparison is reversed, so a piece of depth 5 sorts
    // before one of depth 0 and ends up beneath it.
    struct Piece
    {
        int depth;
        Texture* texture;
        uint32_t first, count;
        bool operator<(const Piece& other) const { return depth > other.depth; }
    };
    static void End(Texture* texture, uint32_t first);

    static inline std::vector<Piece> pieces;
    static inline std::vector<UiVertex> vertices;
    // Kept from frame to frame for reuse; only the count of used ones goes back to zero.
    static inline std::vector<TextLayout> layouts;
    static inline size_t layoutsUsed = 0;
    static inline CanvasDrawing drawing;

    static inline const FrameWork submit{Moment::Draw, Submit, -100};
    // The value means nothing: its initialiser is there to install the hook at program start.
    static inline const bool isKnown = (Component::beforeGui = Begin, true);
    static inline const ResetAtStart reset{[] {
        Gui::Focus({});
        layouts.clear();
        drawing = {};
        isPressed = false;
    }};
};

Rect GuiPass::FromTop(Rect place)
{
    // On a screen 1080 high, a place with y 10 and height 20 gets y 1050, its lower edge counted
    // from the bottom.
    return {place.x, float(Screen::Height()) - place.y - place.height, place.width, place.height};
}

void GuiPass::End(Texture* texture, uint32_t first)
{
    const uint32_t count = static_cast<uint32_t>(vertices.size()) - first;
    if (count)
        pieces.push_back({Gui::state.depth, texture, first, count});
}

void GuiPass::Add(Rect place, Rect uv, Texture* texture, Color color)
{
    const auto first = static_cast<uint32_t>(vertices.size());
    const Vec2 min = place.Min(), max = place.Max(), uvMin = uv.Min(), uvMax = uv.Max();
    const Color32 plain = color;
    const UiVertex corners[]{{{min.x, min.y, 0}, uvMin, plain},
        {{min.x, max.y, 0}, {uvMin.x, uvMax.y}, plain}, {{max.x, max.y, 0}, uvMax, plain},
        {{max.x, min.y, 0}, {uvMax.x, uvMin.y}, plain}};
    // Two triangles share the diagonal from corner 0 to corner 2. Shared corners are stored twice,
    // because a piece is a plain run of vertices.
    for (int corner : {0, 1, 2, 2, 3, 0})
        vertices.push_back(corners[corner]);
    End(texture, first);
}

// The n-th text of a frame mostly is that of the frame before, which the layout still knows.
TextLayout& GuiPass::LayoutOf(std::string_view text, Vec2 size, TextAnchor alignment, Color color)
{
    if (layoutsUsed == layouts.size())
        layouts.emplace_back();
    // The reference holds only until the next call, which may grow the vector and move its
    // elements.
    TextLayout& layout = layouts[layoutsUsed++];
    TextSettings settings;
    settings.text = text;
    settings.font = Gui::state.skin.font;
    settings.size = Gui::state.skin.fontSize;
    settings.alignment = alignment;
    settings.richText = !Gui::state.skin.isPlain;
    settings.verticalOverflow =
        Gui::state.skin.isPlain ? VerticalOverflow::Truncate : VerticalOverflow::Overflow;
    settings.color = color;
    layout.Update(settings, size, 1);
    return layout;
}

void GuiPass::AddText(Rect place, std::string_view text, TextAnchor alignment, Color color)
{
    if (text.empty())
        return;
    const auto first = static_cast<uint32_t>(vertices.size());
    const Vec2 corner = place.Min();
    for (const TextVertex& vertex : LayoutOf(text, place.Size(), alignment, color).Vertices())
        vertices.push_back(
            {{corner.x + vertex.position.x, corner.y + vertex.position.y, 0}, vertex.uv, vertex.color});
    End(FontTexture(), first);
}

void GuiPass::Submit()
{
    // The sort must be stable: at equal depth the order of the calls decides, which keeps a box's
    // label above its panel.
    StableSort(pieces);
    drawing.batches.clear();
    drawing.indices.clear();
    // Swapping keeps the memory of both buffers in use; the old vertices that come back are
    // cleared below.
    drawing.vertices.swap(vertices);
    for (const Piece& piece : pieces) {
        // Only neighbours are joined, to keep the depth order: textures A, A, B, A make three
        // batches.
        if (drawing.batches.empty() || drawing.batches.back().texture.Get() != piece.texture)
            drawing.batches.push_back(
                {{}, piece.texture, {}, static_cast<uint32_t>(drawing.indices.size()), 0});
        for (uint32_t i = 0; i < piece.count; ++i)
            drawing.indices.push_back(piece.first + i);
        drawing.batches.back().indexCount += piece.count;
    }
    if (!pieces.empty())
        Canvases::SubmitOnTop(&drawing);
    vertices.clear();
    pieces.clear();
    layoutsUsed = 0;
    // Cleared only after the controls have run, so a button still knows of the press in the frame
    // of the release.
    if (!Input::Held(KeyCode::Mouse0))
        isPressed = false;
    Begin();
}

void Gui::DrawTexture(Rect place, Texture* texture)
{
    GuiPass::Add(GuiPass::FromTop(place), {0, 0, 1, 1}, texture, state.color);
}

void Gui::Box(Rect place, std::string_view text)
{
    GuiPass::Add(GuiPass::FromTop(place), {0, 0, 1, 1}, nullptr, state.skin.panel * state.color);
    // Takes the unflipped place, since the label flips it itself.
    Label(place, text, TextAnchor::UpperCenter);
}

void Gui::Label(Rect place, std::string_view text, TextAnchor alignment)
{
    GuiPass::AddText(GuiPass::FromTop(place), text, alignment, state.skin.text * state.color);
}

bool Gui::Button(Rect place, std::string_view text)
{
    const Rect area = GuiPass::FromTop(place);
    // Taken even if unused, so that a name applies to one control only.
    const std::string name = std::exchange(nextName, {});
    const bool isOver = area.Contains(Input::MousePosition());
    if (Input::Down(KeyCode::Mouse0) && isOver) {
        GuiPass::pressedAt = Input::MousePosition();
        GuiPass::isPressed = true;
    }
    // Judged by where the press began: dragging onto the button from elsewhere doesn't hold it,
    // and releasing outside doesn't click it.
    const bool isHeld = GuiPass::isPressed && area.Contains(GuiPass::pressedAt);
    const engine::Color shade = isHeld || isOver ? state.skin.lit : state.skin.control;
    GuiPass::Add(area, {0, 0, 1, 1}, nullptr, shade * state.color);
    GuiPass::AddText(area, text, TextAnchor::MiddleCenter, state.skin.text * state.color);
    const bool isSubmitted = !name.empty() && name == focused && Input::Down(KeyCode::Return);
    return (isHeld && isOver && Input::Up(KeyCode::Mouse0)) || isSubmitted;
}

// Keeps no text itself: the caller has to store the result and pass it in again next time.
std::string Gui::TextField(Rect place, std::string text)
{
    const Rect area = GuiPass::FromTop(place);
    std::string name = std::exchange(nextName, {});
    // A field at (10.5, 40) becomes "field 10 40", so an unnamed field that moves to another whole
    // position loses its focus.
    if (name.empty())
        name = "field " + std::to_string(int(place.x)) + " " + std::to_string(int(place.y));
    if (Input::Down(KeyCode::Mouse0)) {
        if (area.Contains(Input::MousePosition()))
            Focus(name);
        else if (focused == name)
            Focus({});
    }
    const bool hasFocus = focused == name;
    if (hasFocus) {
        if (!Input::IsEditingText())
            Input::BeginEditingText(area);
        text += Input::Text();
        if (Input::Typed(KeyCode::Backspace) && !text.empty()) {
            // Strips UTF-8 continuation bytes before the lead byte: for "é", C3 A9, the loop
            // removes A9 and the line after it C3.
            while (text.size() > 1 && (static_cast<unsigned char>(text.back()) & 0xC0) == 0x80)
                text.pop_back();
            text.pop_back();
        }
        if (Input::Down(KeyCode::Return) || Input::Down(KeyCode::Escape))
            Focus({});
    }
    GuiPass::Add(area, {0, 0, 1, 1}, nullptr, (hasFocus ? state.skin.lit : state.skin.control) * state.color);
    // The bar is only drawn and never gets into the returned text.
    GuiPass::AddText(
        area, hasFocus ? text + "|" : text, TextAnchor::MiddleLeft, state.skin.text * state.color);
    return text;
}

void Gui::Focus(std::string name)
{
    if (name == focused)
        return;
    // Only giving up the focus is handled here; editing is begun by the field that finds itself
    // focused.
    if (name.empty())
        Input::EndEditingText();
    focused = std::move(name);
}

Vec2 Gui::SizeOf(std::string_view text)
{
    const TextLayout& layout = GuiPass::LayoutOf(text, {1e6f, 1e6f}, TextAnchor::UpperLeft, {});
    return {layout.PreferredWidth(), layout.PreferredHeight()};
}

}
