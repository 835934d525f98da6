/*
 * Fills the places of a format text with values and hands the result to a text displayer. The
 * values start as the defaults, and setters replace them one by one. Setting a value, enabling the
 * object or changing the language builds the whole text anew from the kept values, so a new
 * language needs no values set again. A smaller component writes the game's version in the same
 * manner whenever it is enabled.
 */
#include "engine/system/App.h"
#include "framework/languages/LocalizedText.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/wiring/GetOrAdd.h"

namespace framework {

/// Shows a text with places that scenes fill: "{0} of {1}", in the player's language.
class FormatTextDisplayer : public LanguageChangeAwareBehavior
{
public:
    LocalizedText textFormat;
    std::vector<Ref<EngineObject>> defaultTextParams;

    /// What was never set reads as an empty text.
    const std::vector<AnyValue>& TextParams()
    {
        // The list is made at first use, so defaults changed before then still count and later
        // changes do not. Without defaults it gets six empty texts, enough for a format with the
        // places {0} to {5} before anything is set.
        if (!textParams) {
            textParams.emplace(defaultTextParams.begin(), defaultTextParams.end());
            if (textParams->empty())
                textParams->resize(6, "");
        }
        return *textParams;
    }
    void SetParamAt(const AnyValue& value, int index)
    {
        if (index < 0)
            return;
        // Must come before the write, since it makes the list that the lines below use unchecked.
        // The list then grows to fit: index 8 on a list of six makes nine entries, with 6 and 7
        // empty.
        TextParams();
        if (index >= static_cast<int>(textParams->size()))
            textParams->resize(index + 1, "");
        (*textParams)[index] = value;
        UpdateDisplay();
    }
    void UpdateDisplay()
    {
        std::vector<FormatArgument> arguments;
        for (const AnyValue& parameter : TextParams())
            arguments.push_back(ArgumentOf(parameter));
        try {
            std::string text;
            // The text is built in full before the displayer is touched, so a format that throws
            // leaves the old text on show.
            Strings::FormatTo(text, textFormat.ToString(), std::span(arguments));
            GetOrAdd<GenericTextDisplayer>(displayer, *this).Text(text);
        } catch (const FormatError& error) {
            Log::Warning(this, "Text format error: {0}", error.what());
        }
    }

// Each use makes four setters for one place: SetIntParamAt2(7) ends in SetParamAt(7, 2), and the 7
// stays an int for ArgumentOf.
#define PARAMETER_SETTERS(index)                                                                             \
    void SetParamAt##index(const AnyValue& value) { SetParamAt(value, index); }                              \
    void SetFloatParamAt##index(float value) { SetParamAt(value, index); }                                   \
    void SetIntParamAt##index(int value) { SetParamAt(value, index); }                                       \
    void SetObjectParamAt##index(EngineObject* value) { SetParamAt(value, index); }
    PARAMETER_SETTERS(0)
    PARAMETER_SETTERS(1)
    PARAMETER_SETTERS(2)
    PARAMETER_SETTERS(3)
    PARAMETER_SETTERS(4)
    PARAMETER_SETTERS(5)
    PARAMETER_SETTERS(6)
#undef PARAMETER_SETTERS

    void OnEnable() override
    {
        LanguageChangeAwareBehavior::OnEnable();
        UpdateDisplay();
    }
    void ResponseToLanguage(LocalizationLanguageTypes) override { UpdateDisplay(); }

private:
    /// Numbers stay numbers, so that the text can say how they are written.
    static FormatArgument ArgumentOf(const AnyValue& value)
    {
        if (const int* whole = value.If<int>())
            return *whole;
        if (const float* number = value.If<float>())
            return *number;
        return value.IsNone() ? FormatArgument() : FormatArgument(value.ToString());
    }

    std::optional<std::vector<AnyValue>> textParams;
    Ref<TextDisplayer> displayer;

    DESCRIBE(FormatTextDisplayer, LanguageChangeAwareBehavior, (textFormat, defaultTextParams),
        (UpdateDisplay, SetParamAt0, SetParamAt1, SetParamAt2, SetParamAt3, SetParamAt4, SetParamAt5,
            SetParamAt6, SetFloatParamAt0, SetFloatParamAt1, SetFloatParamAt2, SetFloatParamAt3,
            SetFloatParamAt4, SetFloatParamAt5, SetIntParamAt0, SetIntParamAt1, SetIntParamAt2,
            SetIntParamAt3, SetIntParamAt4, SetIntParamAt5, SetObjectParamAt0, SetObjectParamAt1,
            SetObjectParamAt2, SetObjectParamAt3, SetObjectParamAt4, SetObjectParamAt5))
};

/// Toolbox: Shows which version of the game this is.
class ApplicationVersionDisplayer : public Component
{
public:
    std::string textFormat = "v {0}";

    void OnEnable() override
    {
        // Being local, this starts empty, so the displayer is looked up again at each enabling.
        Ref<TextDisplayer> displayer;
        GetOrAdd<GenericTextDisplayer>(displayer, *this).Text(Strings::Format(textFormat, App::Version()));
    }

    DESCRIBE(ApplicationVersionDisplayer, Component, (textFormat))
};

}
