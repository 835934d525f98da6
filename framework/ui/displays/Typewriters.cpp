#include "framework/ui/displays/Typewriters.h"
#include "framework/wiring/GetOrAdd.h"

namespace framework {

void Typewriter::Type(std::string newText)
{
    StopRoutine("Type");
    text = std::move(newText);
    isTypewriting = true;
    OnTypingStarted();
    if (EnabledAndActive())
        RestartRoutine("Type", TypeAll());
    else
        Complete();
}

void Typewriter::Complete()
{
    StopRoutine("Type");
    Write(text);
    isTypewriting = false;
    OnTypingStopped();
}

Routine Typewriter::TypeAll()
{
    Write("");
    for (size_t shown = 0; shown < text.size();) {
        const float pause = 1 / charsPerSecond;
        co_await (ignoreTimeScale ? RealSeconds(pause) : Seconds(pause));
        std::string_view rest = std::string_view(text).substr(shown);
        Strings::TakeCodePoint(rest);
        shown = text.size() - rest.size();
        Write(std::string_view(text).substr(0, shown));
        if (RoutineStopped()) // A listener gave it another text.
            co_return;
    }
    isTypewriting = false;
    OnTypingStopped();
}

void Typewriter::Write(std::string_view shown)
{
    typed = shown;
    isWriting = true;
    if (TextDisplayer* displayer = Displayer())
        displayer->Text(typed);
    isWriting = false;
}

bool Typewriter::IsOwnWrite() { return isWriting && Displayer()->Text() == typed; }

void TextDisplayerEffectTypewriter::OnEnable()
{
    if (TextDisplayer* displayer = MyTextDisplayer())
        displayer->TextChanged.Add(this, &TextDisplayerEffectTypewriter::OnTextChanged);
}

void TextDisplayerEffectTypewriter::OnDisable()
{
    isTypewriting = false;
    if (TextDisplayer* displayer = MyTextDisplayer())
        displayer->TextChanged.Remove(this, &TextDisplayerEffectTypewriter::OnTextChanged);
}

void TextDisplayerEffectTypewriter::OnTextChanged(TextDisplayer* displayer)
{
    if (!IsOwnWrite())
        Type(displayer->Text());
}

TextDisplayer* TypeWriterTextDisplayer::Displayer()
{
    return &GetOrAdd<GenericTextDisplayer>(textDispalyer, *this);
}

void TypeWriterTextDisplayer::OnTypingStarted()
{
    typewritingStarted.Raise();
    TypewritingStarted.Raise(this);
}

void TypeWriterTextDisplayer::OnTypingStopped()
{
    typewritingCompleted.Raise();
    TypewritingCompleted.Raise(this);
}

}
