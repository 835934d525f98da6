// Numbers as texts.
#include "framework/languages/LocalizedText.h"
#include "framework/languages/TextDisplayer.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/Events.h"

namespace framework {

namespace {

/// Fills a pattern with numbers, in memory that is kept from one text to the next.
class NumberText
{
public:
    void Clear() { numbers.clear(); }
    void Add(float number) { numbers.emplace_back(number); }

    /// Without a pattern the numbers stand one after another.
    const std::string& Fill(std::string_view pattern, const Component& owner)
    {
        // The result lives in this object and is overwritten by the next call. Without numbers it
        // is empty, even if the pattern has words of its own.
        text.clear();
        if (numbers.empty())
            return text;
        try {
            if (!pattern.empty()) {
                Strings::FormatTo(text, pattern, numbers);
                return text;
            }
        } catch (const FormatError& error) {
            Log::Warning(&owner, error.what());
        }
        // Each round appends one number, which is why the place is {0} every time: without a
        // pattern, two numbers come out as the first, a comma and the second.
        for (const FormatArgument& number : numbers)
            Strings::FormatTo(text, text.empty() ? "{0}" : ", {0}", std::span(&number, 1));
        return text;
    }

private:
    std::vector<FormatArgument> numbers;
    std::string text;
};

}

/// Shows a number, its bounds or its progress by a pattern, anew in each frame that changed one of them.
class NumberBehaviourTextDisplayer : public LanguageChangeAwareBehavior
{
public:
    // Show uses these as indices into what Read returns, so their order must match the array
    // there, and a new one needs a larger `Values`.
    enum class ValueTypes
    {
        Value,
        Min,
        Max,
        Progress
    };
    Ref<class NumberBehaviour> numberBehaviour;
    Ref<TextDisplayer> textDisplayer;
    // The order decides the places: with Value and Max, {0} is the value and {1} the maximum. One
    // type may stand here more than once.
    std::vector<ValueTypes> valueTypes{ValueTypes::Value};
    std::string defaultTextFormat = "{0}"; ///< Where `textFormat` says nothing.
    LocalizedText textFormat;
    StringEvent onTextUpdate;

    class NumberBehaviour* NumberBehaviour() const { return numberBehaviour; }
    void NumberBehaviour(class NumberBehaviour* value)
    {
        // Null is allowed and differs from a set number, so taking the number away empties the
        // display.
        if (value == numberBehaviour)
            return;
        numberBehaviour = value;
        UpdateDisplay();
    }
    const std::string& DefaultTextFormat() const { return defaultTextFormat; }
    void DefaultTextFormat(const std::string& value)
    {
        defaultTextFormat = value;
        UpdateDisplay();
    }
    LocalizationTextAsset* TextFormatAsset() const { return textFormat.textAsset; }
    void TextFormatAsset(LocalizationTextAsset* value)
    {
        textFormat.textAsset = value;
        UpdateDisplay();
    }

    void UpdateDisplay()
    {
        // The pattern is kept in `format`, so that the check in each frame needn't look up the
        // text again. Whoever changes `textFormat` or `defaultTextFormat` directly must call this
        // for it to be seen.
        format = textFormat.IsValid() ? textFormat.ToString() : defaultTextFormat;
        // Remembers what is about to be shown, or else OnAfterFrame would take it for a change and
        // show it again.
        if (numberBehaviour)
            shown = Read();
        Show();
    }

    void ResponseToLanguage(LocalizationLanguageTypes) override { UpdateDisplay(); }
    void OnAfterFrame() override
    {
        if (!numberBehaviour)
            return;
        // Compares all four numbers, so a new maximum raises onTextUpdate even where only the
        // value is shown.
        if (const Values now = Read(); now != shown) {
            shown = now;
            Show();
        }
    }
    void OnAuthored() override
    {
        numberBehaviour = Get<class NumberBehaviour>();
        // Looks below first, then above, and adds a displayer to its own object only if both
        // searches fail. One that was named already is kept.
        if (!textDisplayer)
            textDisplayer = GetBelow<TextDisplayer>();
        if (!textDisplayer)
            textDisplayer = GetAbove<TextDisplayer>();
        if (!textDisplayer)
            textDisplayer = object->Add<GenericTextDisplayer>();
    }

private:
    /// By the numbers of the value types.
    using Values = std::array<float, 4>;

    Values Read() const
    {
        const class NumberBehaviour& number = *numberBehaviour;
        const float value = number.ValueAsFloat(), min = number.MinValueAsFloat(),
                    max = number.MaxValueAsFloat();
        // In the order of ValueTypes. The last is the share of the way from min to max: 15 between
        // 10 and 20 gives 0.5.
        return {value, min, max, InverseLerp(min, max, value)};
    }
    void Show()
    {
        text.Clear();
        if (numberBehaviour) {
            // An emptied list is itself set back to the plain value, so the pattern has at least
            // one number to fill it.
            if (valueTypes.empty())
                valueTypes = {ValueTypes::Value};
            for (const ValueTypes type : valueTypes)
                text.Add(shown[static_cast<size_t>(type)]);
        }
        // Without a number behaviour nothing was added, so this is an empty text, which is still
        // shown and raised.
        const std::string& filled = text.Fill(format, *this);
        if (textDisplayer)
            textDisplayer->Text(filled);
        if (onTextUpdate)
            onTextUpdate.Raise(filled);
    }

    std::string format;
    NumberText text;
    Values shown{};

    DESCRIBE(NumberBehaviourTextDisplayer, LanguageChangeAwareBehavior,
        (numberBehaviour, textDisplayer, valueTypes, defaultTextFormat, textFormat, onTextUpdate),
        ((void(class NumberBehaviour*))NumberBehaviour, (void(const std::string&))DefaultTextFormat,
            (void(LocalizationTextAsset*))TextFormatAsset, UpdateDisplay))
};
DESCRIBE_ENUM(NumberBehaviourTextDisplayer::ValueTypes, Value, Min, Max, Progress)

/// Shows several numbers in one text, anew at each change of one of them.
class NumberBehavioursTextDisplayer : public LanguageChangeAwareBehavior
{
public:
    std::vector<Ref<NumberBehaviour>> numberBehaviours;
    Ref<TextDisplayer> textDisplayer;
    std::string defaultTextFormat; ///< Where `textFormat` says nothing.
    LocalizedText textFormat;

    void UpdateDisplay()
    {
        if (!textDisplayer)
            return;
        text.Clear();
        // Gaps are skipped and the later numbers move up: if the second of three is missing, the
        // third fills {1}.
        for (const Ref<NumberBehaviour>& number : numberBehaviours)
            if (number)
                text.Add(number->ValueAsFloat());
        // The pattern may be a temporary that lives only until this statement ends, so Fill must
        // not keep its view of it.
        textDisplayer->Text(
            text.Fill(textFormat.IsValid() ? textFormat.ToString() : defaultTextFormat, *this));
    }

    void ResponseToLanguage(LocalizationLanguageTypes) override { UpdateDisplay(); }
    void OnEnable() override
    {
        // This override takes the place of the base's method, so the base must be called for its
        // own part.
        LanguageChangeAwareBehavior::OnEnable();
        // Listens to the numbers listed at this moment. OnDisable goes through the list again to
        // stop listening, so the list should stay the same in between; a number added later isn't
        // heard until the next enabling.
        for (const Ref<NumberBehaviour>& number : numberBehaviours)
            if (number)
                number->ValueAsFloatChanged.Add(this, &NumberBehavioursTextDisplayer::OnValueChanged);
    }
    void OnDisable() override
    {
        LanguageChangeAwareBehavior::OnDisable();
        for (const Ref<NumberBehaviour>& number : numberBehaviours)
            if (number)
                number->ValueAsFloatChanged.Remove(this, &NumberBehavioursTextDisplayer::OnValueChanged);
    }
    void OnAuthored() override
    {
        textDisplayer = Get<TextDisplayer>();
        // Without an IntBehaviour beside it the list stays as it was.
        if (Ref<IntBehaviour> number = Get<IntBehaviour>())
            numberBehaviours = {number};
    }

private:
    // Which number changed doesn't matter, for the whole text is filled anew from all of them.
    void OnValueChanged(NumberBehaviour*, float) { UpdateDisplay(); }

    NumberText text;

    DESCRIBE(NumberBehavioursTextDisplayer, LanguageChangeAwareBehavior,
        (numberBehaviours, textDisplayer, defaultTextFormat, textFormat), (UpdateDisplay))
};

}
