#pragma once
#include "engine/ui/events/Notifications.h"
#include "engine/ui/layout/Layout.h"

namespace engine {

/// Shows a part of something larger, which the player drags or rolls. Where the content is, is its only
/// state. Content of another size comes back from beyond the ends.
class ScrollView : public LayoutRule,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler,
                   public ScrollHandler
{
public:
    Ref<RectTransform> content;
    Ref<RectTransform> viewport; ///< None: its own rectangle.
    bool horizontal = false, vertical = true;
    float sensitivity = 60;  ///< Units for a notch of the wheel.
    float slowDown = 0.135f; ///< What is left of the speed after a second; 0 stops at once.

    RectTransform* Content() const { return content; }
    void Content(RectTransform* value) { content = value; }
    RectTransform* Viewport() const;
    void Viewport(RectTransform* value) { viewport = value; }
    bool Horizontal() const { return horizontal; }
    void Horizontal(bool value) { horizontal = value; }
    bool Vertical() const { return vertical; }
    void Vertical(bool value) { vertical = value; }
    float Sensitivity() const { return sensitivity; }
    void Sensitivity(float value) { sensitivity = value; }
    Vec2 Velocity() const { return velocity; }
    void Velocity(Vec2 value) { velocity = value; }

    /// From 0 at the left and bottom to 1 at the right and top end.
    Vec2 NormalizedPosition() const { return {NormalizedAlong(0), NormalizedAlong(1)}; }
    void NormalizedPosition(Vec2 value);
    float HorizontalPosition() const { return NormalizedAlong(0); }
    void HorizontalPosition(float value) { NormalizedAlong(0, value); }
    float VerticalPosition() const { return NormalizedAlong(1); }
    void VerticalPosition(float value) { NormalizedAlong(1, value); }

    void OnAfterFrame() override;
    void OnDisable() override;
    void OnBeginDrag(const Pointer& pointer) override;
    void OnDrag(const Pointer& pointer) override;
    void OnEndDrag(const Pointer& pointer) override;
    void OnScroll(const Pointer& pointer) override;

protected:
    void Arrange(int axis) override;
    bool HasChanged() const override;

private:
    struct Range
    {
        float hidden; ///< How much longer the content is than the view.
        float before; ///< How much of that lies left of or below it.
    };
    Range Along(int axis) const;
    float NormalizedAlong(int axis) const;
    void NormalizedAlong(int axis, float value);
    bool Scrolls(int axis) const { return axis ? vertical : horizontal; }
    Vec2 Room() const { return Viewport()->Size() - content->Size(); }
    /// Not beyond the ends.
    void MoveBy(Vec2 way);
    Vec2 PlaceOf(const Pointer& pointer) const;

    Vec2 velocity;
    Vec2 heldAt, contentAtStart;
    Vec2 arrangedRoom;
    bool isDragged = false;

    DESCRIBE(ScrollView, LayoutRule, (content, viewport, horizontal, vertical, sensitivity, slowDown),
        ((void(bool))Horizontal, (void(bool))Vertical, (void(float))Sensitivity, (void(Vec2))Velocity,
            (void(Vec2))NormalizedPosition, (void(float))HorizontalPosition, (void(float))VerticalPosition))
};

}
