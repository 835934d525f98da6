#pragma once
#include "engine/fonts/Font.h"
#include "engine/maths/Color.h"

namespace engine {

enum class TextAnchor
{
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight
};
DESCRIBE_ENUM(TextAnchor, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight,
    LowerLeft, LowerCenter, LowerRight)

enum class HorizontalOverflow
{
    Wrap,
    Overflow
};
DESCRIBE_ENUM(HorizontalOverflow, Wrap, Overflow)

enum class VerticalOverflow
{
    Truncate,
    Overflow
};
DESCRIBE_ENUM(VerticalOverflow, Truncate, Overflow)

/// What a text says and how it wants to look. It only borrows the text, so it is cheap to make anew each
/// time.
struct TextSettings
{
    std::string_view text = {};
    Ref<Font> font = {}; ///< None: the default font.
    int size = 14;
    float lineSpacing = 1; ///< Times the font's own.
    TextAnchor alignment = TextAnchor::UpperLeft;
    bool richText = true;
    bool bestFit = false; ///< Takes the largest size between these two at which everything fits.
    int minSize = 10;
    int maxSize = 40;
    HorizontalOverflow horizontalOverflow = HorizontalOverflow::Wrap;
    VerticalOverflow verticalOverflow = VerticalOverflow::Truncate;
    Color color = {};
};

struct TextVertex
{
    Vec2 position; ///< In units, from the lower left corner of the rectangle.
    Vec2 uv;       ///< In the glyph atlas.
    Color32 color;
};

/// One text, broken into lines and set into a rectangle. It keeps what it worked out, so updating it each
/// frame costs next to nothing while nothing changes.
///
/// Lengths are in units, whatever the screen's pixels are, so lines break alike on every screen. Places count
/// UTF-16 units of the text as set, with its tags.
class TextLayout
{
public:
    TextLayout();
    ~TextLayout();
    TextLayout(TextLayout&&) noexcept;
    TextLayout& operator=(TextLayout&&) noexcept;

    void Update(const TextSettings& settings, Vec2 rectangle, float pixelsPerUnit);

    /// How much of the text there is up to the first line that is cut off.
    int VisibleCharacters() const;
    /// Where each line begins, also those that are cut off.
    const std::vector<int>& LineStarts() const;
    /// The size that the text would take without a rectangle: every line as long as it is written.
    float PreferredWidth() const;
    /// The height of all its lines, broken at the rectangle's width.
    float PreferredHeight() const;
    /// As set, or as best fit found it.
    int FontSize() const;

    /// Six vertices (two triangles) for each glyph, in text order; none for blanks and tags. The glyphs enter
    /// the atlas here, so ask for them in the frame in which they are drawn, and draw with that frame's
    /// atlas.
    const std::vector<TextVertex>& Vertices();
    /// Changes whenever `Vertices` does. Asking for it is as good as asking for them.
    uint32_t Version();

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};

}
