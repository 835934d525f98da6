#pragma once
#include "engine/input/KeyCode.h"
#include <string>
#include <string_view>

namespace engine {

/// One line of text being written.
class LineEditor
{
public:
    LineEditor() = default;
    /// All of it is chosen, so that the first letter replaces it.
    explicit LineEditor(std::string text) : text(std::move(text)), isChosen(!this->text.empty()) {}

    const std::string& Text() const { return text; }
    /// The text with a mark where the next letter goes.
    std::string Shown() const;
    bool IsChosen() const { return isChosen; }

    void Write(std::string_view letters);
    void Press(KeyCode key);

private:
    size_t Before(size_t place) const;
    size_t After(size_t place) const;

    std::string text;
    size_t caret = text.size();
    bool isChosen = false;
};

}
