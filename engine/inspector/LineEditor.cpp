/*
 * Edits a line of UTF-8 text with a caret counted in bytes, which moves by whole letters, so that
 * Write and Press don't cut a letter in two.
 */
#include "engine/inspector/LineEditor.h"

namespace engine {

namespace {

bool IsInsideLetter(char byte) { return (static_cast<unsigned char>(byte) & 0xC0) == 0x80; }

}

// "é" is the bytes C3 A9: from place 2 it steps to A9, which is inside a letter, and on to C3 at
// place 0.
size_t LineEditor::Before(size_t place) const
{
    while (place > 0 && IsInsideLetter(text[--place]))
        ;
    return place;
}

size_t LineEditor::After(size_t place) const
{
    if (place < text.size())
        ++place;
    while (place < text.size() && IsInsideLetter(text[place]))
        ++place;
    return place;
}

std::string LineEditor::Shown() const
{
    return isChosen ? text : text.substr(0, caret) + "|" + text.substr(caret);
}

void LineEditor::Write(std::string_view letters)
{
    // Backspace and Delete come here with no letters, to erase all that is chosen.
    if (std::exchange(isChosen, false)) {
        text.clear();
        caret = 0;
    }
    text.insert(caret, letters);
    caret += letters.size();
}

void LineEditor::Press(KeyCode key)
{
    if (isChosen && (key == KeyCode::Backspace || key == KeyCode::Delete))
        return Write({});
    // What a letter writes comes by itself, and replaces what is chosen.
    if (key == KeyCode::Left || key == KeyCode::Right || key == KeyCode::Home || key == KeyCode::End)
        isChosen = false;
    if (key == KeyCode::Left) {
        caret = Before(caret);
    } else if (key == KeyCode::Right) {
        caret = After(caret);
    } else if (key == KeyCode::Home) {
        caret = 0;
    } else if (key == KeyCode::End) {
        caret = text.size();
    } else if (key == KeyCode::Backspace) {
        const size_t from = Before(caret);
        text.erase(from, caret - from);
        caret = from;
    } else if (key == KeyCode::Delete) {
        text.erase(caret, After(caret) - caret);
    }
}

}
