#pragma once
#include "engine/fonts/TextLayout.h"
#include "engine/ui/graphics/Graphic.h"

namespace engine {

/// Shows a text inside its rectangle. What the text measures can be asked for at any time, also while nobody
/// sees it.
class UiText : public Graphic
{
public:
    std::string text;
    Ref<engine::Font> font; ///< None: the default font.
    int fontSize = 28;
    float lineSpacing = 1;
    TextAnchor alignment = TextAnchor::UpperLeft;
    bool richText = true;
    bool bestFit = false;
    int minSize = 10, maxSize = 40; ///< Of best fit.
    engine::HorizontalOverflow horizontalOverflow = engine::HorizontalOverflow::Wrap;
    engine::VerticalOverflow verticalOverflow = engine::VerticalOverflow::Truncate;

    const std::string& Text() const { return text; }
    void Text(std::string_view value);
    engine::Font* Font() const { return font; }
    void Font(engine::Font* value) { Set(font, Ref<engine::Font>(value)); }
    int FontSize() const { return fontSize; }
    void FontSize(int value) { Set(fontSize, value); }
    float LineSpacing() const { return lineSpacing; }
    void LineSpacing(float value) { Set(lineSpacing, value); }
    TextAnchor Alignment() const { return alignment; }
    void Alignment(TextAnchor value) { Set(alignment, value); }
    bool RichText() const { return richText; }
    void RichText(bool value) { Set(richText, value); }
    bool BestFit() const { return bestFit; }
    void BestFit(bool value) { Set(bestFit, value); }
    int MinSize() const { return minSize; }
    void MinSize(int value) { Set(minSize, value); }
    int MaxSize() const { return maxSize; }
    void MaxSize(int value) { Set(maxSize, value); }
    engine::HorizontalOverflow HorizontalOverflow() const { return horizontalOverflow; }
    void HorizontalOverflow(engine::HorizontalOverflow value) { Set(horizontalOverflow, value); }
    engine::VerticalOverflow VerticalOverflow() const { return verticalOverflow; }
    void VerticalOverflow(engine::VerticalOverflow value) { Set(verticalOverflow, value); }

    // Places and counts are UTF-16 units of the text as set, tags included.

    /// How much of the text there is up to the first line that is cut off.
    int VisibleCharacters() const { return Measured().VisibleCharacters(); }
    /// Where each line begins, also those that are cut off.
    const std::vector<int>& LineStarts() const { return Measured().LineStarts(); }
    float PreferredWidth() const { return Measured().PreferredWidth(); }
    float PreferredHeight() const { return Measured().PreferredHeight(); }
    /// As set, or as best fit found it.
    int ShownFontSize() const { return Measured().FontSize(); }

    LayoutLength LengthAlong(int axis) const override;

protected:
    void Build(std::vector<UiVertex>& vertices) override;
    engine::Texture* DrawnTexture() const override { return FontTexture(); }
    void Check(float pixelsPerUnit) override;

private:
    TextLayout& Measured() const;
    void Changed();
    template<class T>
    void Set(T& field, T value)
    {
        if (field == value)
            return;
        field = value;
        Changed();
    }

    mutable TextLayout layout;
    mutable Vec2 measuredSize;
    mutable bool isMeasured = false;
    uint32_t drawnVersion = 0;
    float drawnScale = 1;  ///< Pixels per unit that the letters are made for.
    float wantedScale = 1; ///< In the last frame.

    DESCRIBE(UiText, Graphic,
        (text, font, fontSize, lineSpacing, alignment, richText, bestFit, minSize, maxSize,
            horizontalOverflow, verticalOverflow),
        ((void(std::string_view))Text, (void(engine::Font*))Font, (void(int))FontSize,
            (void(float))LineSpacing, (void(TextAnchor))Alignment, (void(bool))RichText, (void(bool))BestFit,
            (void(int))MinSize, (void(int))MaxSize, (void(engine::HorizontalOverflow))HorizontalOverflow,
            (void(engine::VerticalOverflow))VerticalOverflow, (int() const)VisibleCharacters,
            (float() const)PreferredWidth, (float() const)PreferredHeight))
};

}
