#pragma once
#include "framework/languages/TextDisplayer.h"

namespace framework {

/// Base of those that show a text letter by letter.
class Typewriter : public Component
{
public:
    float charsPerSecond = 30;
    bool ignoreTimeScale = false;

    bool IsTypewriting() const { return isTypewriting; }

protected:
    /// Nobody watches a typewriter that is off: it shows all at once.
    void Type(std::string newText);
    void Complete();
    virtual TextDisplayer* Displayer() = 0;
    virtual void OnTypingStarted() = 0;
    virtual void OnTypingStopped() = 0;

    /// Whether the displayer shows what the typewriter is writing just now.
    bool IsOwnWrite();
    bool isTypewriting = false;

private:
    Routine TypeAll();
    void Write(std::string_view shown);

    std::string text;
    std::string typed; ///< The part of it that can be seen.
    bool isWriting = false;

    DESCRIBE(Typewriter, Component, (charsPerSecond, ignoreTimeScale), (IsTypewriting))
};

/// Types whatever text the displayer beside it is given, without anybody knowing.
class TextDisplayerEffectTypewriter : public Typewriter
{
public:
    BoundEvent<> onStarted;
    BoundEvent<> onStopped;

    TextDisplayer* MyTextDisplayer() const { return Get<TextDisplayer>(); }

    void OnEnable() override;
    void OnDisable() override;

protected:
    TextDisplayer* Displayer() override { return MyTextDisplayer(); }
    void OnTypingStarted() override { onStarted.Raise(); }
    void OnTypingStopped() override { onStopped.Raise(); }

private:
    void OnTextChanged(TextDisplayer* displayer);

    DESCRIBE(TextDisplayerEffectTypewriter, Typewriter, (onStarted, onStopped))
};

/// Toolbox: Types the texts that it is asked to.
class TypeWriterTextDisplayer : public Typewriter
{
public:
    BoundEvent<> typewritingStarted;
    BoundEvent<> typewritingCompleted;
    Ref<TextDisplayer> textDispalyer; ///< None: the one on its object, which gets one if need be.

    Event<TypeWriterTextDisplayer*> TypewritingStarted;
    Event<TypeWriterTextDisplayer*> TypewritingCompleted;

    void TypewriteText(const std::string& text) { Type(text); }
    /// Shows the rest at once.
    void CompleteTypewriting() { Complete(); }

protected:
    TextDisplayer* Displayer() override;
    void OnTypingStarted() override;
    void OnTypingStopped() override;

    DESCRIBE(TypeWriterTextDisplayer, Typewriter, (typewritingStarted, typewritingCompleted, textDispalyer),
        (TypewriteText, CompleteTypewriting))
};

}
