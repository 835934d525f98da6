/*
 * Draws a panel in passes: each OnGui puts a cursor back to topLeft, every control is placed at
 * the cursor and moves it right, and NewLine moves it down a row. Buttons are counted by column
 * and row along the way, and the gamepad's focus is simply such a pair of counts. OnFrame moves
 * the focus and notes a submit press; the button that matches the pair answers it in the following
 * OnGui, whose end forgets the press.
 */
#include "framework/debug/EasyDebugGui.h"
#include "engine/input/Input.h"

namespace framework {

static const char* const focusedName = "easy_debug_gui_bt";

static bool IsPressed(const std::string& button) { return !button.empty() && Input::ButtonDown(button); }

bool EasyDebugGui::AxisButton::IsClicked(const std::string& axisName, float downValue)
{
    // In seconds. A held direction clicks at once and then again after every such interval.
    constexpr float clickInterval = 0.5f;
    const float value = axisName.empty() ? 0 : Input::AxisRaw(axisName);
    // Back at zero, the next push counts without waiting, since the time from -100 to now exceeds
    // the interval. A stick at 0.7 with a downValue of 1 neither clicks nor resets this.
    if (value == 0)
        lastDownTime = -100;
    const bool isDown = downValue > 0 ? value >= downValue : value <= downValue;
    if (!isDown || Time::Now() - lastDownTime < clickInterval)
        return false;
    lastDownTime = Time::Now();
    return true;
}

void EasyDebugGui::OnFrame()
{
    // Losing comes first, so one button named for both gains and loses the focus by turns.
    if (isFocusing && IsPressed(loseFocusButton))
        isFocusing = false;
    else if (isFocusing || IsPressed(gainFocusButton))
        Navigate();
}

// What leads beyond a row or beyond the last one is put right when the rows are drawn.
void EasyDebugGui::Navigate()
{
    isFocusing = true;
    // A click adds 1. Columns have no upper bound here, because the length of a row is known only
    // once it is drawn.
    focusButtonX += rightButton.IsClicked(horizontalAxis, 1);
    if (leftButton.IsClicked(horizontalAxis, -1))
        focusButtonX = std::max(focusButtonX - 1, 0);
    if (upButton.IsClicked(verticalAxis, 1))
        focusButtonY = std::max(focusButtonY - 1, 0);
    else
        focusButtonY += downButton.IsClicked(verticalAxis, -1);
    submitButtonDown = IsPressed(submitButton);
}

void EasyDebugGui::OnGui()
{
    if (skin)
        skin->Apply();
    // Comes after the skin, whose own font size it replaces.
    if (overrideTextSize > 0)
        Gui::Skin().fontSize = overrideTextSize;
    controlX = controlY = 0;
    lineHeightScale = 1;
    top = topLeft.y;
    left = topLeft.x;
    if (drawCloseButton) {
        // The close button has row 0 to itself, so the panel's own buttons then count from row 1.
        if (Button("CLOSE"))
            Enabled(false);
        NewLine();
    }
    DrawDebugGUI();
    if (!isFocusing && Gui::Focused() == focusedName)
        Gui::Focus("");
    // The last row may end without NewLine, so it is put right here: with rows 0 to 2, a focus on
    // row 3 falls back to 2.
    focusButtonY = Clamp(focusButtonY, 0, controlY);
    if (focusButtonY == controlY)
        ClampFocusToRow();
    submitButtonDown = false;
}

void EasyDebugGui::NewLine()
{
    top += verticleOffset + ScaledLineHeight();
    left = topLeft.x;
    // Must run before controlX is zeroed, as it still holds the number of buttons in the finished
    // row.
    if (focusButtonY == controlY)
        ClampFocusToRow();
    controlX = 0;
    ++controlY;
}

bool EasyDebugGui::Button(std::string_view label, float width)
{
    // Compared before controlX is raised, so the first button of a row is column 0.
    const bool isFocused = isFocusing && focusButtonX == controlX && focusButtonY == controlY;
    if (isFocused) {
        Gui::NameNext(focusedName);
        Gui::Focus(focusedName);
    }
    const bool isClicked = Gui::Button(Place(width), label);
    ++controlX;
    Advance(width);
    return isClicked || (isFocused && submitButtonDown);
}

void EasyDebugGui::Label(std::string_view text, float width)
{
    Gui::Label(Place(width), text);
    Advance(width);
}

std::string EasyDebugGui::TextField(std::string text, float width)
{
    text = Gui::TextField(Place(width), std::move(text));
    Advance(width);
    return text;
}

void EasyDebugGui::DrawPrefsDataSetting(std::string_view title, const BasicDataTypeStorage::Identifier& key,
    const std::vector<std::string>& buttonLabels)
{
    // A stored number without a label shows as INVALID until one of the buttons replaces it.
    const int count = static_cast<int>(buttonLabels.size()), stored = BasicDataTypeStorage::GetInt(key);
    LabelFormat("{0}: {1}", title, stored >= 0 && stored < count ? buttonLabels[stored] : "INVALID");
    for (int i = 0; i < count; ++i)
        if (Button(buttonLabels[i]))
            BasicDataTypeStorage::SetInt(key, i);
    NewLine();
}

void EasyDebugGui::DrawBehaviorEnabler(std::string_view label, Component& behaviour)
{
    Label(label);
    if (Button(behaviour.Enabled() ? "Disable" : "Enable"))
        behaviour.Enabled(!behaviour.Enabled());
}

void EasyDebugGui::DrawSavableBoolSwitch(std::string_view label, SavableBool& savableBool)
{
    Label(label);
    if (Button(savableBool.Value() ? "TRUE" : "FALSE"))
        savableBool.Value(!savableBool.Value());
}

}
