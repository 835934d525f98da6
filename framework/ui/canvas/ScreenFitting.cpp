// Fits canvases and panels to screens of any shape.
#include "engine/maths/Curve.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/CanvasScaler.h"
#include "framework/values/ScreenNumberSync.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/Getters.h"
#include "framework/wiring/Transforms.h"

namespace framework {

/// Wide screens keep the height of what is on the canvas beside it, narrow ones the width.
class CanvasScalerMatchByAspectRatio : public Component
{
public:
    // Keys pair an aspect ratio with a match, where 0 keeps the width and 1 the height. Up to 1.6
    // the width decides, and between 1.6 and 1.77 the match moves over to the height.
    Curve matchWidthOrHeightByAspectRatio{{1.34f, 0}, {1.6f, 0}, {1.77f, 1}};

    void OnAuthored() override
    {
        // The match has an effect only when the canvas scales by a reference size.
        if (const Ref<CanvasScaler> scaler = Get<CanvasScaler>())
            scaler->scaling = CanvasScaling::ReferenceSize;
    }
    // Sets the match at creation, so the canvas needn't wait for its first frame.
    void OnCreate() override { OnFrame(); }
    void OnFrame() override
    {
        const Ref<CanvasScaler> scaler = Get<CanvasScaler>();
        const float match = matchWidthOrHeightByAspectRatio.Evaluate(ScreenNumberSync::AspectRatio());
        if (scaler && scaler->Match() != match)
            scaler->Match(match);
    }

    DESCRIBE(CanvasScalerMatchByAspectRatio, Component, (matchWidthOrHeightByAspectRatio))
};

/// Toolbox: A value that depends on the shape of the screen; told once, and whenever it changes.
class ValueByAspectRatio : public Component
{
public:
    Curve valueByAspectRatio;
    FloatEvent onValueChange;

    float Value() const { return value; }
    void Value(float newValue)
    {
        // The new value is stored before the event, so a listener that asks for Value gets it
        // already.
        if (std::exchange(value, newValue) != newValue)
            onValueChange.Raise(newValue);
    }

    /// Counts the kinds of screens, from a tablet's to the longest phone's.
    void OnAuthored() override
    {
        std::vector<Curve::Key> keys{{4 / 3.0f, 0}, {16 / 9.0f, 1}, {2.164f, 2}};
        // An upright screen has a ratio of at most 1, so the keys are turned over: 16/9, about
        // 1.78, becomes 0.5625 and keeps its value of 1. The screen at the time of authoring
        // decides this.
        if (ScreenNumberSync::AspectRatio() <= 1)
            for (Curve::Key& key : keys)
                key.time = 1 / key.time;
        valueByAspectRatio = Curve(keys);
    }
    void OnCreate() override { OnFrame(); }
    // The screen may have changed shape while this was disabled.
    void OnEnable() override { OnFrame(); }
    void OnFrame() override { Value(valueByAspectRatio.Evaluate(ScreenNumberSync::AspectRatio())); }

private:
    // Starts at a value that no ordinary curve gives, so the first result counts as a change and
    // is told.
    float value = Unlimited;

    DESCRIBE(ValueByAspectRatio, Component, (valueByAspectRatio, onValueChange), ((float() const)Value))
};

/// Toolbox: Makes its rectangle as large as the canvas, wherever it hangs.
class MatchCanvasSize : public Component
{
public:
    using Requires = Classes<RectTransform>;

    Vec2 sizeOffset{20, 20};
    bool matchLossyScale = true;
    bool positionByCanvas = false;
    Ref<RectTransform> canvasRectTransform; ///< The one around it, if none is named.

    void OnEnable() override
    {
        // A rectangle that was named by hand or found earlier is kept.
        if (canvasRectTransform)
            return;
        if (const Canvas* canvas = Canvas::Above(*object))
            canvasRectTransform = &RectOf(*canvas);
    }
    void OnAfterFrame() override
    {
        if (!canvasRectTransform)
            return;
        // A canvas of 1920 by 1080 with the default offset gives 1940 by 1100.
        RectOf(*this).SizeDelta(canvasRectTransform->SizeDelta() + sizeOffset);
        if (matchLossyScale)
            MatchScale(canvasRectTransform->WorldScale());
        if (positionByCanvas)
            transform->Position(canvasRectTransform->Position());
    }

private:
    // The world scale is reached by way of the local one, which is multiplied by wanted over
    // present. A local scale of 2 that shows as 4 in the world becomes 0.5 when 1 is wanted.
    void MatchScale(Vec3 wanted)
    {
        const Vec3 world = transform->WorldScale();
        if (world == wanted)
            return;
        Vec3 local = transform->LocalScale();
        // An axis with a world scale of 0 has no such ratio, so the division is avoided there.
        for (int axis = 0; axis < 3; ++axis)
            local[axis] *= world[axis] == 0 ? wanted[axis] : wanted[axis] / world[axis];
        transform->LocalScale(local);
    }

    DESCRIBE(MatchCanvasSize, Component, (sizeOffset, matchLossyScale, positionByCanvas, canvasRectTransform))
};

/// Keeps a panel out of notches and rounded corners.
class RectTransformMatchScreenSafeArea : public Component
{
public:
    using Requires = Classes<RectTransform>;

    bool keepTopBottomSame = false;
    bool keepRightLeftSame = true;

    void OnFrame() override
    {
        const Canvas* canvas = canvasGetter.GetComponentInParent(this);
        if (!canvas)
            return;
        RectTransform* rect = &RectOf(*this);
        // With the anchors in the corners of the parent, the four margins set below count from its
        // edges. They match the screen when the parent fills the canvas.
        rect->AnchorMin({0, 0});
        rect->AnchorMax({1, 1});
        const Rect safe = Screen::SafeArea();
        const Vec2 size = RectOf(*canvas).SizeDelta();
        const auto width = static_cast<float>(Screen::Width()), height = static_cast<float>(Screen::Height());
        // Turns pixels into canvas units: 100 pixels of a screen 2000 wide are 50 units on a
        // canvas 1000 wide.
        float left = safe.x * size.x / width;
        // The right margin is what the left margin and the safe width leave over: 2000 - 100 -
        // 1850 is 50 pixels, or 25 units on that canvas.
        float right = (width - safe.x - safe.width) * size.x / width;
        float bottom = safe.y * size.y / height;
        float top = (height - safe.y - safe.height) * size.y / height;
        // Both sides take the larger margin, here 50, so the panel stays centred although the
        // notch is on one side.
        if (keepRightLeftSame)
            left = right = std::max(left, right);
        if (keepTopBottomSame)
            top = bottom = std::max(top, bottom);
        SetLeft(rect, left);
        SetRight(rect, right);
        SetTop(rect, top);
        SetBottom(rect, bottom);
    }

private:
    ComponentGetter<Canvas> canvasGetter;

    DESCRIBE(RectTransformMatchScreenSafeArea, Component, (keepTopBottomSame, keepRightLeftSame))
};

/// Toolbox: Lets a canvas in the world look equally large at any distance: a unit of it is a pixel of a
/// screen of the reference size.
class WorldCanvasScaler : public Component
{
public:
    Vec2 referenceResolution{1920, 1080};
    float matchWidthOrHeight = 1;
    bool ignoreParentScale = true;

    Vec2 ReferenceResolution() const { return referenceResolution; }
    void ReferenceResolution(Vec2 value)
    {
        // OnFrame divides by both numbers, so neither may fall below 1 here.
        referenceResolution = {std::max(value.x, 1.0f), std::max(value.y, 1.0f)};
    }
    float MatchWidthOrHeight() const { return matchWidthOrHeight; }
    void MatchWidthOrHeight(float value) { matchWidthOrHeight = Clamp01(value); }

    void OnFrame() override
    {
        const Camera* camera = Camera::Main();
        if (!camera)
            return;
        // Depth along the view and not distance, so moving sideways across the view does not
        // change the size.
        const float depth = camera->WorldToLocal(transform->Position()).z;
        // The height of the view at that depth: at 10 units and a field of view of 60 degrees it
        // is about 11.55.
        const float height = 2 * depth * std::tan(camera->FieldOfView() * Radians / 2);
        const float byWidth = height * ScreenNumberSync::AspectRatio() / referenceResolution.x;
        // A match of 0 fits the width and 1 the height. A view 11.55 high over 1080 gives about
        // 0.0107 for each canvas unit, and on a 16:9 screen the width gives the same.
        const float size = Lerp(byWidth, height / referenceResolution.y, matchWidthOrHeight);
        Vec3 scale{size, size, size};
        // Dividing by the parent's world scale cancels it: a size of 0.01 under a parent of scale
        // 2 becomes 0.005. An axis where the parent has 0 is left as it is, since it can't be
        // divided.
        if (const Transform* parent = ignoreParentScale ? transform->Parent() : nullptr)
            for (int axis = 0; axis < 3; ++axis)
                if (const float world = parent->WorldScale()[axis]; world != 0)
                    scale[axis] /= world;
        transform->LocalScale(scale);
    }

private:
    DESCRIBE(WorldCanvasScaler, Component, (referenceResolution, matchWidthOrHeight, ignoreParentScale),
        ((void(Vec2))ReferenceResolution, (void(float))MatchWidthOrHeight))
};

}
