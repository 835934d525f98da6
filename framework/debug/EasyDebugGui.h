#pragma once
#include "engine/ui/Gui.h"
#include "framework/debug/GuiSkinAsset.h"
#include "framework/saves/BasicDataTypeStorage.h"
#include "framework/saves/Savable.h"

namespace framework {

/// Base of panels for developers, drawn over the running game row by row:
///
///     void DrawDebugGUI() override
///     {
///         Label("Energy");
///         if (Button("Refill"))
///             energy->SetValueToMax();
///         NewLine();
///     }
///
/// With a gamepad one moves over the buttons and presses them, once the panel has the focus.
class EasyDebugGui : public Component
{
public:
    Ref<GuiSkinAsset> skin;
    Vec2 topLeft; ///< Of the first row, in pixels from the top left of the screen.
    float verticleOffset = 10, horizontalOffset = 10;
    float labelWidth = 100, buttonWidth = 100;
    float lineHeight = 30;
    int overrideTextSize = 0; ///< 0: the usual one.
    bool drawCloseButton = false;
    // Named inputs; an empty name switches off what it stands for.
    std::string gainFocusButton, loseFocusButton;
    std::string horizontalAxis, verticalAxis;
    std::string submitButton;

    void OnFrame() override;
    void OnGui() override;

protected:
    virtual void DrawDebugGUI() = 0;
    /// For panels that close themselves to call; the close button only disables.
    virtual void OnClosed() {}

    /// True when it was clicked.
    bool Button(std::string_view label, float width);
    bool Button(std::string_view label) { return Button(label, buttonWidth); }
    void Label(std::string_view text, float width);
    void Label(std::string_view text) { Label(text, labelWidth); }
    template<class... Arguments>
    void LabelFormat(std::string_view format, const Arguments&... arguments)
    {
        Label(Strings::Format(format, arguments...));
    }
    /// Gives what the text has become.
    std::string TextField(std::string text, float width);
    std::string TextField(std::string text) { return TextField(std::move(text), labelWidth); }
    void EmptyButtonSpace() { left += buttonWidth + horizontalOffset; }
    void NewLine();
    /// Makes the rest of the rows higher, never lower.
    void LineHeightScale(float value) { lineHeightScale = std::max(value, 1.0f); }
    float ScaledLineHeight() const { return lineHeightScale * lineHeight; }

    /// A whole row: one button for each value that can be stored in the save.
    void DrawPrefsDataSetting(std::string_view title, const BasicDataTypeStorage::Identifier& key,
        const std::vector<std::string>& buttonLabels);
    void DrawBehaviorEnabler(std::string_view label, Component& behaviour);
    void DrawSavableBoolSwitch(std::string_view label, SavableBool& savableBool);
    template<class Number>
    void DrawField(std::string_view label, Number value)
    {
        LabelFormat("{0}: {1}", label, value);
    }
    /// With a button for more and one for less; gives the new value.
    template<class Number>
    Number DrawFieldAdjuster(std::string_view label, Number value, Number step)
    {
        DrawField(label, value);
        if (Button("+"))
            value += step;
        if (Button("-"))
            value -= step;
        return value;
    }

private:
    /// A direction of an axis as a button that repeats itself while it is held.
    class AxisButton
    {
    public:
        bool IsClicked(const std::string& axisName, float downValue);

    private:
        float lastDownTime = -100;
    };
    void Navigate();
    Rect Place(float width) const { return {left, top, width, ScaledLineHeight()}; }
    void Advance(float width) { left += width + horizontalOffset; }
    void ClampFocusToRow() { focusButtonX = Clamp(focusButtonX, 0, controlX - 1); }

    float top = 0, left = 0; ///< Of the next control.
    float lineHeightScale = 1;
    int controlX = 0, controlY = 0; ///< Of the next button.
    int focusButtonX = 0, focusButtonY = 0;
    bool isFocusing = false;
    bool submitButtonDown = false;
    AxisButton leftButton, rightButton, upButton, downButton;

    DESCRIBE(EasyDebugGui, Component,
        (skin, topLeft, verticleOffset, horizontalOffset, labelWidth, buttonWidth, lineHeight,
            overrideTextSize, drawCloseButton, gainFocusButton, loseFocusButton, horizontalAxis, verticalAxis,
            submitButton))
};

}
