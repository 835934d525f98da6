/*
 * Draws one button at a place reckoned from an edge or corner of the screen and raises its event
 * on a click. A second component can take over the places of such buttons and stack them,
 * rewriting their pivot and position every frame.
 */
#include "framework/debug/EasyDebugGuiButton.h"
#include "engine/system/Screen.h"
#include "engine/ui/Gui.h"

namespace framework {

bool EasyDebugGuiButton::IsSeen() const
{
    return visibility == Visibility::Visible ||
        (visibility == Visibility::AutoHide && Time::RealTime() - startRealTime <= hideDelay);
}

Rect EasyDebugGuiButton::ScreenPlace() const
{
    using enum PivotPositionTypes;
    Rect place = position;
    // With a screen 1920 wide, a button 200 wide and an x of 30, the right pivots give 1690, which
    // leaves 30 free at the right; the middle ones give 890.
    const float spareWidth = static_cast<float>(Screen::Width()) - position.width;
    const float spareHeight = static_cast<float>(Screen::Height()) - position.height;
    if (pivotPosition == TopRight || pivotPosition == BottomRight)
        place.x = spareWidth - position.x;
    else if (pivotPosition == Top || pivotPosition == Bottom)
        place.x = position.x + spareWidth / 2;
    if (pivotPosition == BottomLeft || pivotPosition == BottomRight || pivotPosition == Bottom)
        place.y = spareHeight - position.y;
    return place;
}

void EasyDebugGuiButton::OnGui()
{
    if (skin)
        skin->Apply();
    // Only the colour turns transparent; returning here would also lose the clicks.
    if (!IsSeen())
        Gui::Color({1, 1, 1, 0});
    if (Gui::Button(ScreenPlace(), label))
        clicked.Raise();
}

/// Toolbox: Stacks the buttons on its object and below it.
class EasyDebugGuiButtonLayout : public Component
{
public:
    EasyDebugGuiButton::PivotPositionTypes pivotPosition = EasyDebugGuiButton::PivotPositionTypes::TopLeft;
    Vec2 pivotOffset;
    Vec2 buttonSize{200, 50};
    float space = 0;

    void UpdateLayout()
    {
        float y = pivotOffset.y;
        // An offset of 20, a height of 50 and a space of 10 give y 20, 80 and 140. With a bottom
        // pivot y counts upwards, so the stack grows up.
        object->EachBelow<EasyDebugGuiButton>([&](EasyDebugGuiButton& button) {
            button.pivotPosition = pivotPosition;
            button.position = {pivotOffset.x, y, buttonSize.x, buttonSize.y};
            y += buttonSize.y + space;
        });
    }

    void OnFrame() override { UpdateLayout(); }

    DESCRIBE(
        EasyDebugGuiButtonLayout, Component, (pivotPosition, pivotOffset, buttonSize, space), (UpdateLayout))
};

}
