/*
 * Edits a single line of UTF-8 text, with caretAt and anchorAt as byte offsets and the marked part
 * between them. A click or submit begins editing, after which OnFrame passes the keys to Edit.
 * Insert and Erase change the text and go through Changed, which refreshes the display before
 * raising onChanged. EndEditing raises onSubmitted, whether it was a key, a lost selection or
 * disabling that ended it.
 */
#include "engine/ui/widgets/InputField.h"
#include "engine/input/Input.h"
#include "engine/system/App.h"
#include "engine/system/Clock.h"
#include "engine/ui/canvas/Canvas.h"

namespace engine {

namespace {

constexpr float blinkSeconds = 0.5f;

// True for the bytes after the first of a UTF-8 character, which have the form 10xxxxxx: in C3 A9
// the second is inside, the first is not.
bool IsInside(char letter) { return (static_cast<unsigned char>(letter) & 0xC0) == 0x80; }

int CountCharacters(std::string_view text)
{
    return static_cast<int>(std::ranges::count_if(text, std::not_fn(IsInside)));
}

/// Of its first characters, in bytes.
size_t LengthOf(std::string_view text, int characters)
{
    size_t length = 0;
    // Only a first byte uses up the count, as the test for inner bytes comes first. One character
    // of "éa" thus yields 2 bytes, never half a letter.
    while (length < text.size() && (IsInside(text[length]) || characters-- > 0))
        ++length;
    return length;
}

}

void InputField::Text(std::string_view value)
{
    if (text == value)
        return;
    text = value;
    const int length = static_cast<int>(text.size());
    // A shorter text may end before the old offsets, so both are pulled back to its end.
    caretAt = std::min(caretAt, length);
    anchorAt = std::min(anchorAt, length);
    Changed();
}

void InputField::Changed()
{
    ShowText();
    onChanged.Raise(text);
}

void InputField::ShowText()
{
    if (display) {
        // Typed tags must appear as they are, and WidthUpTo measures without rich text as well.
        display->RichText(false);
        display->Text(text);
    }
    if (placeholder)
        placeholder->Enabled(text.empty());
    ShowCaret();
}

void InputField::OnEnable()
{
    Selectable::OnEnable();
    ShowText();
}

void InputField::OnDisable()
{
    EndEditing();
    Selectable::OnDisable();
}

void InputField::BeginEditing()
{
    if (isEditing || !EnabledAndActive() || !IsInteractable())
        return;
    isEditing = true;
    firstFrame = Time::FrameCount();
    caretAt = static_cast<int>(text.size());
    // With everything marked, the first letter typed replaces the old text.
    MarkAll();
    Input::BeginEditingText(ScreenRectOf(Rectangle()));
}

void InputField::EndEditing()
{
    // The flag falls before the event is raised, so a listener that deselects or disables the
    // field doesn't submit it twice.
    if (!std::exchange(isEditing, false))
        return;
    Input::EndEditingText();
    anchorAt = caretAt;
    ShowCaret();
    onSubmitted.Raise(text);
}

void InputField::MarkAll()
{
    anchorAt = 0;
    SetCaret(static_cast<int>(text.size()), true);
}

void InputField::OnFrame()
{
    if (!isEditing)
        return;
    // The key that began it is no input yet.
    if (Time::FrameCount() != firstFrame)
        Edit();
    ShowCaret();
}

void InputField::Edit()
{
    const bool isShiftHeld = Input::Held(KeyCode::LeftShift) || Input::Held(KeyCode::RightShift);
    const bool isControlHeld = Input::Held(KeyCode::LeftControl) || Input::Held(KeyCode::RightControl);
    // With control held, letters are commands and the frame's typed text is not inserted.
    if (isControlHeld)
        EditMarked();
    else if (!Input::Text().empty())
        Insert(Input::Text());

    // Without a marked part, Step finds the other end of what to erase. At the start of the text
    // it returns the caret itself, and Erase then does nothing.
    if (Input::Typed(KeyCode::Backspace))
        Erase(anchorAt != caretAt ? anchorAt : Step(caretAt, -1, isControlHeld), caretAt);
    if (Input::Typed(KeyCode::Delete))
        Erase(anchorAt != caretAt ? anchorAt : Step(caretAt, 1, isControlHeld), caretAt);
    if (Input::Typed(KeyCode::Left))
        SetCaret(Step(caretAt, -1, isControlHeld), isShiftHeld);
    if (Input::Typed(KeyCode::Right))
        SetCaret(Step(caretAt, 1, isControlHeld), isShiftHeld);
    // There is only one line, so up and down act as home and end.
    if (Input::Typed(KeyCode::Home) || Input::Typed(KeyCode::Up))
        SetCaret(0, isShiftHeld);
    if (Input::Typed(KeyCode::End) || Input::Typed(KeyCode::Down))
        SetCaret(static_cast<int>(text.size()), isShiftHeld);
    if (Input::Down(KeyCode::Return) || Input::Down(KeyCode::KeypadEnter) || Input::Down(KeyCode::Escape))
        EndEditing();
}

void InputField::EditMarked()
{
    const int from = std::min(anchorAt, caretAt), to = std::max(anchorAt, caretAt);
    if (Input::Typed(KeyCode::A))
        MarkAll();
    // Copying comes before the erasing below, so a cut still finds its text.
    if ((Input::Typed(KeyCode::C) || Input::Typed(KeyCode::X)) && from < to)
        App::ClipboardText(text.substr(from, to - from));
    if (Input::Typed(KeyCode::X))
        Erase(from, to);
    if (Input::Typed(KeyCode::V))
        Insert(App::ClipboardText());
}

void InputField::Insert(std::string_view typed)
{
    std::string line(typed);
    // Drops control characters, line breaks among them. The cast keeps bytes from 128 up, which
    // would be below ' ' where char is signed.
    std::erase_if(
        line, [](char letter) { return static_cast<unsigned char>(letter) < ' ' || letter == 127; });
    const int from = std::min(anchorAt, caretAt), to = std::max(anchorAt, caretAt);
    // Works on a copy, so the marked part survives if nothing can be inserted.
    std::string wanted = text;
    wanted.erase(from, to - from);
    if (mostCharacters > 0) { // What came in one slow frame fills the line as far as it goes.
        // With at most 5 characters and "cd" marked in "abcd", "ab" remains and 3 are free: "xyzw"
        // is cut to "xyz" and onFull is raised. A limit of 0 or less means none.
        const size_t length = LengthOf(line, std::max(mostCharacters - CountCharacters(wanted), 0));
        if (length < line.size())
            onFull.Raise();
        line.resize(length);
    }
    if (line.empty())
        return;
    wanted.insert(from, line);
    text = std::move(wanted);
    anchorAt = caretAt = from + static_cast<int>(line.size());
    blinkFrom = Time::UnscaledNow();
    Changed();
}

void InputField::Erase(int from, int to)
{
    // The ends may come in either order, since the anchor or the result of Step can lie on both
    // sides of the caret.
    if (from > to)
        std::swap(from, to);
    if (from == to)
        return;
    text.erase(from, to - from);
    anchorAt = caretAt = from;
    blinkFrom = Time::UnscaledNow();
    Changed();
}

void InputField::SetCaret(int place, bool keepAnchor)
{
    caretAt = std::clamp(place, 0, static_cast<int>(text.size()));
    // A place within a character moves back to its first byte, so later edits don't split it.
    while (caretAt > 0 && caretAt < static_cast<int>(text.size()) && IsInside(text[caretAt]))
        --caretAt;
    if (!keepAnchor)
        anchorAt = caretAt;
    blinkFrom = Time::UnscaledNow();
    ShowCaret();
}

// Moves by one character, or by word past blanks and then letters. In "ab cd", going left from 5
// stops at 3, and going right from 2 passes the blank and ends at 5.
int InputField::Step(int place, int direction, bool byWord) const
{
    const int end = direction < 0 ? 0 : static_cast<int>(text.size());
    auto isBlank = [this](int at) { return text[at] == ' '; };
    bool wasLetter = false;
    while (place != end) {
        place += direction;
        // The byte just crossed: at the new place when going left, one before it when going right.
        const int passed = direction < 0 ? place : place - 1;
        if (place != end && IsInside(text[place]))
            continue;
        if (!byWord)
            break;
        wasLetter = wasLetter || !isBlank(passed);
        if (wasLetter && place != end && isBlank(direction < 0 ? place - 1 : place))
            break;
    }
    return place;
}

// Needs a display, which callers check. Font, size and plain text must match what is shown, and
// the huge box keeps the line from wrapping, or the caret would stand beside its letter.
float InputField::WidthUpTo(int place) const
{
    TextSettings settings;
    settings.text = std::string_view(text).substr(0, place);
    settings.font = display->Font();
    settings.size = display->ShownFontSize();
    settings.richText = false;
    settings.horizontalOverflow = HorizontalOverflow::Overflow;
    measure.Update(settings, {1e6f, 1e6f}, 1);
    return measure.PreferredWidth();
}

int InputField::PlaceAt(Vec2 screenPoint) const
{
    Canvas* canvas = Canvas::Above(*object);
    const std::optional<Vec2> point = display
        ? ScreenPointToLocal(display->Rectangle(), screenPoint, canvas ? canvas->Root().Viewer() : nullptr)
        : std::nullopt;
    if (!point)
        return caretAt;
    const float x = point->x - display->Rectangle().Rect().x;
    int best = 0;
    for (int place = 0; place != static_cast<int>(text.size());) {
        const int next = Step(place, 1, false);
        // The nearer edge of a letter wins: with edges at 0, 10 and 24, an x of 16 passes the
        // middle at 5 but not the one at 17, so the place after the first letter is taken.
        if (x < (WidthUpTo(place) + WidthUpTo(next)) / 2)
            break;
        best = place = next;
    }
    return best;
}

// Both are children of the display, or of something as large, and held by their left edge.
void InputField::ShowCaret()
{
    // On for the first half of each second since blinkFrom: 0.3 shows it, 0.7 hides it. Typing and
    // moving reset blinkFrom, so the caret is visible right after.
    const bool isOn = isEditing && Repeat(Time::UnscaledNow() - blinkFrom, blinkSeconds * 2) < blinkSeconds;
    if (caret) {
        caret->object->Active(isOn);
        if (isOn && display)
            caret->AnchoredPosition({WidthUpTo(caretAt), caret->AnchoredPosition().y});
    }
    if (selection) {
        const bool isMarked = isEditing && anchorAt != caretAt;
        selection->object->Active(isMarked);
        if (isMarked && display) {
            const float from = WidthUpTo(std::min(anchorAt, caretAt));
            selection->AnchoredPosition({from, selection->AnchoredPosition().y});
            selection->SizeAlong(0, WidthUpTo(std::max(anchorAt, caretAt)) - from);
        }
    }
}

void InputField::OnPointerDown(const Pointer& pointer)
{
    Selectable::OnPointerDown(pointer);
    // The press that comes before editing moves nothing; later ones set the caret and drop the
    // marking.
    if (isEditing)
        SetCaret(PlaceAt(pointer.position), false);
}

// Clicks during editing change nothing here, as BeginEditing returns early, so the caret set by
// the press stays.
void InputField::OnPointerClick(const Pointer&) { BeginEditing(); }
void InputField::OnSubmit() { BeginEditing(); }

void InputField::OnDrag(const Pointer& pointer)
{
    // Keeps the anchor where the press put it, so dragging marks from there.
    if (isEditing)
        SetCaret(PlaceAt(pointer.position), true);
}

void InputField::OnDeselect()
{
    EndEditing();
    Selectable::OnDeselect();
}

}
