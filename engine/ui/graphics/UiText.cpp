/*
 * Lays a text out when its measures are asked for or it is to be drawn, and keeps the result until
 * something it rests on changes. Setters only drop the result and mark the size; Check, which
 * Graphic::Update calls first, compares versions and marks the vertices if the layout is another
 * one.
 */
#include "engine/ui/graphics/UiText.h"

namespace engine {

void UiText::Text(std::string_view value)
{
    if (text == value)
        return;
    text = value;
    Changed();
}

void UiText::Changed()
{
    isMeasured = false;
    MarkSize();
}

TextLayout& UiText::Measured() const
{
    // A new size counts as a change too: once Layout has set the width, the preferred height is
    // worked out anew for it.
    const Vec2 size = Rectangle().Size();
    if (isMeasured && size.x == measuredSize.x && size.y == measuredSize.y)
        return layout;
    TextSettings settings;
    settings.text = text;
    settings.font = font;
    settings.size = fontSize;
    settings.lineSpacing = lineSpacing;
    settings.alignment = alignment;
    settings.richText = richText;
    settings.bestFit = bestFit;
    settings.minSize = minSize;
    settings.maxSize = maxSize;
    settings.horizontalOverflow = horizontalOverflow;
    settings.verticalOverflow = verticalOverflow;
    settings.color = color;
    layout.Update(settings, size, drawnScale);
    measuredSize = size;
    isMeasured = true;
    return layout;
}

LayoutLength UiText::LengthAlong(int axis) const
{
    return {0, axis == 0 ? PreferredWidth() : PreferredHeight()};
}

// Letters are made for the size at which they are seen. While a text grows or shrinks the old ones do, unless
// they are far off; once it rests it is sharp again.
void UiText::Check(float pixelsPerUnit)
{
    const float ratio = pixelsPerUnit / drawnScale;
    const bool isResting = std::abs(pixelsPerUnit - wantedScale) < wantedScale * 1e-4f;
    wantedScale = pixelsPerUnit;
    const bool isNew = drawnVersion == 0;
    // When the scale goes from 1 to 1.2, the old letters stay until a second call finds 1.2 again;
    // a jump to 1.6 remakes them at once.
    if ((std::abs(ratio - 1) > 1e-3f && (isResting || isNew)) || ratio > 1.5f || ratio < 0.5f) {
        drawnScale = pixelsPerUnit;
        isMeasured = false;
    }
    if (const uint32_t version = Measured().Version(); version != drawnVersion) {
        drawnVersion = version;
        MarkVertices();
    }
}

void UiText::Build(std::vector<UiVertex>& vertices)
{
    const Vec2 corner = Rectangle().Rect().Min();
    isMeasured = false; // The colour may be another one.
    for (const TextVertex& vertex : Measured().Vertices())
        vertices.push_back(
            {{corner.x + vertex.position.x, corner.y + vertex.position.y, 0}, vertex.uv, vertex.color});
    // Otherwise the next Check would take this very update for a change and build again.
    drawnVersion = layout.Version();
}

}
