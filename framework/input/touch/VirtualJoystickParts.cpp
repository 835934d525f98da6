// What takes a virtual joystick's strength further, and what shows the stick.
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/graphics/UiImage.h"
#include "framework/RunOrder.h"
#include "framework/input/Vinput.h"
#include "framework/input/touch/VirtualJoystick.h"
#include "framework/values/NumberSync.h"
#include "framework/wiring/Getters.h"
#include "framework/wiring/Transforms.h"
#include "framework/wiring/TransitionManager.h"

namespace framework {

/// Moves two axes of the virtual input with the joystick beside it.
class VinputAxisByVirtualJoystick : public Component
{
public:
    static constexpr int runOrder = RunOrder::inputWriters;

    std::string xAxisName = "Horizontal";
    std::string yAxisName = "Vertical";
    bool overrideValue = false;
    bool inputDemoMode = false; ///< Moves the stick by the axes instead.

    void OnFrame() override
    {
        const VirtualJoystickBase* stick = joystick.GetComponent(this);
        if (inputDemoMode || !stick)
            return;
        const Vec2 strength = stick->StrengthDirFixed();
        Vinput::SetAxis(xAxisName, strength.x, overrideValue);
        Vinput::SetAxis(yAxisName, strength.y, overrideValue);
    }
    void OnAfterFrame() override
    {
        if (VirtualJoystickBase* stick = inputDemoMode ? joystick.GetComponent(this) : nullptr)
            stick->Strength(Vinput::GetAxis2D(xAxisName, yAxisName, true));
    }

private:
    ComponentGetter<VirtualJoystickBase> joystick;

    DESCRIBE(VinputAxisByVirtualJoystick, Component, (xAxisName, yAxisName, overrideValue, inputDemoMode))
};

/// Toolbox: The strength of a virtual joystick as a number.
class VirtualJoystickBaseNumberSync : public AgentNumberSyncBase<VirtualJoystickBase>
{
public:
    enum class NumberType
    {
        StrengthX,
        StrengthY,
        StrengthMagnitude
    };
    NumberType numberType = NumberType::StrengthX;

    using NumberBehaviourSyncBase::MaxValueAsFloat, NumberBehaviourSyncBase::MinValueAsFloat;
    float MaxValueAsFloat() const override
    {
        return numberType == NumberType::StrengthMagnitude ? std::sqrt(2.0f) : 1;
    }
    float MinValueAsFloat() const override { return numberType == NumberType::StrengthMagnitude ? 0 : -1; }

protected:
    float SyncValue() const override
    {
        const Ref<VirtualJoystickBase> stick = Actor();
        const Vec2 strength = stick ? stick->Strength() : Vec2();
        return numberType == NumberType::StrengthX ? strength.x
            : numberType == NumberType::StrengthY  ? strength.y
                                                   : strength.Length();
    }

    DESCRIBE(VirtualJoystickBaseNumberSync, AgentNumberSyncBase<VirtualJoystickBase>, (numberType))
};
DESCRIBE_ENUM(VirtualJoystickBaseNumberSync::NumberType, StrengthX, StrengthY, StrengthMagnitude)

/// Toolbox: Shows a virtual joystick as a handle that slides to the left and right.
class VirtualJoystickDisplayer : public Component
{
public:
    using Requires = Classes<RectTransform>;

    Ref<VirtualJoystick> joystick;
    float handleMaxOffsetX = 0.5f;
    Ref<UiImage> handleImage;
    Ref<Sprite> handleNormalSprite;
    Ref<Sprite> handlePressedSprite;

    void OnFrame() override
    {
        if (!joystick->Enabled())
            return;
        RectOf(*handleImage).AnchoredPosition({joystick->RawStrength().x * handleMaxOffsetX, 0});
        handleImage->Sprite(joystick->IsPressed() ? handlePressedSprite : handleNormalSprite);
        const Canvas* canvas = joystick->HaveBeenUsed() ? Canvas::Above(*object) : nullptr;
        if (!canvas)
            return;
        const Vec2 center = joystick->CenterPosition(), size = RectOf(*canvas).Size();
        RectOf(*this).AnchoredPosition(
            {center.x / float(Screen::Width()) * size.x, center.y / float(Screen::Height()) * size.y});
    }

    DESCRIBE(VirtualJoystickDisplayer, Component,
        (joystick, handleMaxOffsetX, handleImage, handleNormalSprite, handlePressedSprite))
};

/// Shows a virtual joystick where the finger has put it, with a line and an arrow to where it points.
class VirtualJoystickUi : public Component
{
public:
    using Requires = Classes<RectTransform>;

    Ref<VirtualJoystick> joystick;
    bool autoHide = false;          ///< While nobody holds the stick.
    bool sizeByJoystickSize = true; ///< As large on the screen as the stick really is.
    float handleSize = 100;
    Ref<UiImage> handleImage;
    Ref<Sprite> handleSpriteNormal;
    Ref<Sprite> handleSpritePress;
    Ref<RectTransform> line;
    Ref<TransitionManager> arrowTransition;
    float arrowBonusAngle = 90;
    Vec2 defaultAnchoredPosition; ///< While no finger holds the stick.

    void Visible(bool value)
    {
        for (const Ref<Graphic>& graphic : graphics)
            if (graphic)
                graphic->Enabled(value);
    }
    float JoystickSize() const { return Width() * transform->LocalScale().x; }
    void JoystickSize(float value) { transform->LocalScale(Vec3::One * (value / Width())); }
    float JoystickRadius() const { return JoystickSize() / 2; }
    void JoystickRadius(float value) { JoystickSize(value * 2); }
    float InchesToCanvasPixels() const
    {
        return canvas ? RectOf(*canvas).Size().x / ScreenNumberSync::ScreenIncheWidth() : 100;
    }
    float DefaultAnchoredPositionX() const { return defaultAnchoredPosition.x; }
    void DefaultAnchoredPositionX(float value) { defaultAnchoredPosition.x = value; }
    float DefaultAnchoredPositionY() const { return defaultAnchoredPosition.y; }
    void DefaultAnchoredPositionY(float value) { defaultAnchoredPosition.y = value; }

    void OnStart() override
    {
        object->EachBelow<Graphic>([this](Graphic& graphic) { graphics.push_back(&graphic); });
        canvas = GetAbove<Canvas>();
        if (canvas)
            return Update();
        Enabled(false);
        Log::Warning(this, "VirtualJoystickUi is auto disabled for failing to find Canvas in parent.");
    }
    void OnFrame() override { Update(); }

private:
    float Width() const { return RectOf(*this).Size().x; }
    void Update()
    {
        const bool isVisible = joystick->EnabledAndActive() && (!autoHide || joystick->IsPressed());
        Visible(isVisible);
        if (!isVisible)
            return;
        if (sizeByJoystickSize)
            JoystickSize(
                joystick->InchesForMaxStrength() * InchesToCanvasPixels() * (handleSize / Width() + 1) * 2);
        Place();
        Point(joystick->RawStrength());
        if (handleImage)
            handleImage->Sprite(joystick->IsPressed() ? handleSpritePress : handleSpriteNormal);
    }
    void Place()
    {
        RectTransform& rect = RectOf(*this);
        if (!joystick->IsPressed() || !joystick->HaveBeenUsed()) // Others may move it before any finger does.
            return rect.AnchoredPosition(defaultAnchoredPosition);
        const auto* parent = dynamic_cast<const RectTransform*>(transform->Parent());
        const std::optional<Vec2> center = parent ? ScreenPointToLocal(*parent, joystick->CenterPosition(),
                                                        canvas ? canvas->Root().Viewer() : nullptr)
                                                  : std::nullopt;
        if (!center)
            return;
        rect.LocalPosition({center->x, center->y, 0});
        rect.AnchoredPosition(rect.AnchoredPosition() + (rect.Pivot() - Vec2{0.5f, 0.5f}) * JoystickSize());
    }
    void Point(Vec2 strength)
    {
        const float angle = std::atan2(strength.y, strength.x) * Degrees;
        if (line) {
            line->SizeAlong(0, (Width() - handleSize) / 2 * strength.Length());
            line->LocalRotation(Quat::Euler({0, 0, angle}));
        }
        if (!arrowTransition)
            return;
        const bool isPointing = joystick->Strength() != Vec2();
        arrowTransition->IsStateIn(isPointing);
        if (isPointing)
            arrowTransition->transform->LocalRotation(Quat::Euler({0, 0, angle + arrowBonusAngle}));
    }

    Ref<Canvas> canvas;
    std::vector<Ref<Graphic>> graphics;

    DESCRIBE(VirtualJoystickUi, Component,
        (joystick, autoHide, sizeByJoystickSize, handleSize, handleImage, handleSpriteNormal,
            handleSpritePress, line, arrowTransition, arrowBonusAngle, defaultAnchoredPosition),
        (Visible, (void(float))JoystickSize, (void(float))JoystickRadius,
            (void(float))DefaultAnchoredPositionX, (void(float))DefaultAnchoredPositionY,
            InchesToCanvasPixels))
};

}
