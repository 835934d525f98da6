#pragma once
#include "engine/rendering/TextMesh.h"
#include "engine/ui/graphics/UiText.h"
#include "framework/Framework.h"

namespace framework {

/// Shows a text, wherever that may be, and tells when it has become another one.
class TextDisplayer : public Component
{
public:
    Event<TextDisplayer*> TextChanged;

    const std::string& Text() const;
    void Text(const std::string& value);

    /// What is shown now; none, which isn't the same as an empty text, where nothing can be shown.
    virtual const std::string* GetDisplayingText() const = 0;
    /// Shows the text as it is, and tells nobody.
    virtual void Display(const std::string& text) = 0;
    /// Shows how any value reads: a number behaviour as its number, a text file as what it says.
    void Display(const AnyValue& value);

    DESCRIBE(TextDisplayer, Component, (),
        ((void(const std::string&))Text, (void(const std::string&))Display, (void(const AnyValue&))Display))
};

/// Shows texts on the UI text of its object, or else on its text mesh.
class GenericTextDisplayer : public TextDisplayer
{
public:
    using TextDisplayer::Display;
    const std::string* GetDisplayingText() const override;
    void Display(const std::string& text) override;

private:
    void Choose() const;
    mutable Ref<UiText> uiText;
    mutable Ref<TextMesh> textMesh;

    DESCRIBE(GenericTextDisplayer, TextDisplayer, ())
};

}
