/*
 * Shows a text on a component and raises TextChanged when it replaces another. Text compares with
 * what GetDisplayingText reports before it calls the derived class's Display, so an equal text
 * causes neither a write nor an event. GenericTextDisplayer looks for its target when first used
 * and then keeps it.
 */
#include "framework/languages/TextDisplayer.h"
#include "framework/values/NumberBehaviour.h"

namespace framework {

const std::string& TextDisplayer::Text() const
{
    static const std::string none;
    const std::string* shown = GetDisplayingText();
    return shown ? *shown : none;
}

void TextDisplayer::Text(const std::string& value)
{
    const std::string* shown = GetDisplayingText();
    // Null equals no text, so where nothing can be shown the event is raised even for an empty
    // value.
    if (shown && *shown == value)
        return;
    Display(value);
    TextChanged.Raise(this);
}

void TextDisplayer::Display(const AnyValue& value)
{
    if (const NumberBehaviour* number = value.As<NumberBehaviour>())
        Text(ToText(number->ValueAsFloat()));
    else if (const TextFile* file = value.As<TextFile>())
        Text(file->text);
    else
        Text(value.ToString());
}

void GenericTextDisplayer::Choose() const
{
    // If neither was found, the next call searches again.
    if (uiText || textMesh)
        return;
    uiText = Get<UiText>();
    if (!uiText)
        textMesh = Get<TextMesh>();
}

const std::string* GenericTextDisplayer::GetDisplayingText() const
{
    Choose();
    return uiText ? &uiText->Text() : textMesh ? &textMesh->Text() : nullptr;
}

void GenericTextDisplayer::Display(const std::string& text)
{
    Choose();
    if (uiText)
        uiText->Text(text);
    else if (textMesh)
        textMesh->Text(text);
}

}
