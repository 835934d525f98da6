#pragma once
#include "engine/ui/graphics/UiText.h"
#include "engine/ui/widgets/Selectable.h"

namespace engine {

/// A line of text that the player writes. It is edited after a click or submit, until Return, Escape or
/// another selection.
class InputField : public Selectable, public ClickHandler, public SubmitHandler, public DragHandler
{
public:
    std::string text;
    Ref<UiText> display;                 ///< Shows the text.
    Ref<Graphic> placeholder;            ///< Shown while there is no text.
    Ref<RectTransform> caret, selection; ///< Placed inside the display's rectangle; both optional.
    int mostCharacters = 0;              ///< 0: any number.
    BoundEvent<std::string> onChanged, onSubmitted;
    BoundEvent<> onFull; ///< Some of what he writes was left out.

    const std::string& Text() const { return text; }
    void Text(std::string_view value);

    bool IsEditing() const { return isEditing; }
    void BeginEditing();
    void EndEditing();
    /// Where the caret stands, and the other end of what is marked, as bytes of the text.
    int Caret() const { return caretAt; }
    void Caret(int value) { SetCaret(value, false); }
    int Anchor() const { return anchorAt; }
    void MarkAll();

    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
    void OnPointerDown(const Pointer& pointer) override;
    void OnPointerClick(const Pointer& pointer) override;
    void OnDrag(const Pointer& pointer) override;
    void OnSubmit() override;
    void OnDeselect() override;

private:
    void Edit();
    void EditMarked();
    void Insert(std::string_view typed);
    void Erase(int from, int to);
    void SetCaret(int place, bool keepAnchor);
    int Step(int place, int direction, bool byWord) const;
    int PlaceAt(Vec2 screenPoint) const;
    float WidthUpTo(int place) const;
    void Changed();
    void ShowText();
    void ShowCaret();

    bool isEditing = false;
    int caretAt = 0, anchorAt = 0;
    int firstFrame = 0;
    float blinkFrom = 0;
    mutable TextLayout measure;

    DESCRIBE(InputField, Selectable,
        (text, display, placeholder, caret, selection, mostCharacters, onChanged, onSubmitted, onFull),
        ((void(std::string_view))Text, BeginEditing, EndEditing))
};

}
