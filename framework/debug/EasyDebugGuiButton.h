/*
 * A label, a rectangle and a visibility, which are read anew in each OnGui, so a change by field
 * or setter shows at the next drawing. As a text displayer it takes its text straight into the
 * label, and clicks leave through the event.
 */
#pragma once
#include "framework/debug/GuiSkinAsset.h"
#include "framework/languages/TextDisplayer.h"

namespace framework {

/// Toolbox: A single button over the game, for developers and testers. It can be clicked also while it is not
/// seen.
class EasyDebugGuiButton : public TextDisplayer
{
public:
    enum class Visibility
    {
        Invisible = 0,
        Visible = 1,
        AutoHide = 2 ///< Seen only for some seconds.
    };
    enum class PivotPositionTypes
    {
        TopLeft = 0,
        TopRight = 1,
        BottomLeft = 2,
        BottomRight = 3,
        Top = 4,
        Bottom = 5
    };

    // May change at any time. Switching to AutoHide once hideDelay has run out hides the button at
    // once, as the time counts from OnStart.
    Visibility visibility = Visibility::Visible;
    // In seconds of real time, and read only for AutoHide.
    float hideDelay = 3;
    PivotPositionTypes pivotPosition = PivotPositionTypes::TopLeft; ///< From where its place counts.
    // x and y are distances from the pivot: with a right or bottom pivot, larger values move the
    // button inwards, to the left or up.
    Rect position{0, 0, 200, 50};
    std::string label = "Button Label";
    Ref<GuiSkinAsset> skin;
    BoundEvent<> clicked;

    const std::string& Label() const { return label; }
    void Label(const std::string& value) { label = value; }
    float PositionX() const { return position.x; }
    void PositionX(float value) { position.x = value; }
    float PositionY() const { return position.y; }
    void PositionY(float value) { position.y = value; }
    float Width() const { return position.width; }
    void Width(float value) { position.width = value; }
    float Height() const { return position.height; }
    void Height(float value) { position.height = value; }
    void SetNameByLabel() { object->Name(label); }
    /// In pixels from the top left.
    Rect ScreenPlace() const;

    using TextDisplayer::Display;
    // Points into this button, so it follows later changes of the label and is never null.
    const std::string* GetDisplayingText() const override { return &label; }
    void Display(const std::string& text) override { label = text; }

    void OnStart() override { startRealTime = Time::RealTime(); }
    void OnGui() override;

private:
    bool IsSeen() const;

    float startRealTime = 0;

    // The casts pick the setters, because the getters share their names.
    DESCRIBE(EasyDebugGuiButton, TextDisplayer,
        (visibility, hideDelay, pivotPosition, position, label, skin, clicked),
        ((void(const std::string&))Label, (void(float))PositionX, (void(float))PositionY, (void(float))Width,
            (void(float))Height, SetNameByLabel))
};
DESCRIBE_ENUM(EasyDebugGuiButton::Visibility, Invisible, Visible, AutoHide)
DESCRIBE_ENUM(EasyDebugGuiButton::PivotPositionTypes, TopLeft, TopRight, BottomLeft, BottomRight, Top, Bottom)

}
