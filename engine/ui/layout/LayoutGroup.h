#pragma once
#include "engine/fonts/TextLayout.h"
#include "engine/ui/layout/Layout.h"

namespace engine {

/// Room that a group leaves free at its edges. Several groups may share one; writing it arranges nothing.
struct Padding
{
    int left = 0, right = 0, top = 0, bottom = 0;

    DESCRIBE(Padding, void, (left, right, top, bottom))
};

/// Base of what arranges the children of a rectangle.
class LayoutGroup : public LayoutRule
{
public:
    std::shared_ptr<engine::Padding> padding = std::make_shared<engine::Padding>();
    TextAnchor childAlignment = TextAnchor::UpperLeft;

    const std::shared_ptr<engine::Padding>& Padding() const { return padding; }
    void Padding(std::shared_ptr<engine::Padding> value);
    TextAnchor ChildAlignment() const { return childAlignment; }
    void ChildAlignment(TextAnchor value);

protected:
    LayoutLength LengthAlong(int axis) const override { return wanted[axis]; }
    bool HasChanged() const override;
    void Remember() override;

    /// The children that take part: active rectangles that the layout may touch.
    void FindMembers();
    float PaddingAlong(int axis) const;
    /// 0 at the left or the top, 1 at the other end.
    float AlignmentAlong(int axis) const;
    /// Sets a child so far from the left or top edge.
    static void Put(RectTransform& child, int axis, float distance, float scale);

    std::vector<RectTransform*> members;
    std::array<LayoutLength, 2> wanted{LayoutLength{0, 0}, LayoutLength{0, 0}};

private:
    struct Seen
    {
        uint32_t id;
        Vec2 size;
    };
    std::vector<Seen> seen;
    Vec2 seenSize{-1, -1};

    DESCRIBE(LayoutGroup, LayoutRule, (padding, childAlignment), ((void(TextAnchor))ChildAlignment))
};

/// Puts its children one after another.
class LineGroup : public LayoutGroup
{
public:
    float spacing = 0;
    bool reverse = false;
    bool controlWidth = false, controlHeight = false; ///< Children get the size they would like.
    bool useWidthScale = false, useHeightScale = false;
    bool expandWidth = false, expandHeight = false; ///< Spare room is shared among them.

    float Spacing() const { return spacing; }
    void Spacing(float value) { Set(spacing, value); }
    bool Reverse() const { return reverse; }
    void Reverse(bool value) { Set(reverse, value); }
    bool ControlWidth() const { return controlWidth; }
    void ControlWidth(bool value) { Set(controlWidth, value); }
    bool ControlHeight() const { return controlHeight; }
    void ControlHeight(bool value) { Set(controlHeight, value); }
    bool ExpandWidth() const { return expandWidth; }
    void ExpandWidth(bool value) { Set(expandWidth, value); }
    bool ExpandHeight() const { return expandHeight; }
    void ExpandHeight(bool value) { Set(expandHeight, value); }

protected:
    virtual int Line() const = 0; ///< The axis along which the children follow each other.
    void Measure(int axis) override;
    void Arrange(int axis) override;

private:
    struct Member
    {
        float minimum, preferred, scale;
    };
    Member Look(const RectTransform& child, int axis) const;
    void ArrangeAlong(int axis);
    void ArrangeAcross(int axis);
    template<class T>
    void Set(T& field, T value)
    {
        if (field == value)
            return;
        field = value;
        Layout::Mark(*transform);
    }
    bool Controls(int axis) const { return axis ? controlHeight : controlWidth; }
    bool Scales(int axis) const { return axis ? useHeightScale : useWidthScale; }
    bool Expands(int axis) const { return axis ? expandHeight : expandWidth; }

    DESCRIBE(LineGroup, LayoutGroup,
        (spacing, reverse, controlWidth, controlHeight, useWidthScale, useHeightScale, expandWidth,
            expandHeight),
        ((void(float))Spacing, (void(bool))Reverse, (void(bool))ControlWidth, (void(bool))ControlHeight,
            (void(bool))ExpandWidth, (void(bool))ExpandHeight))
};

/// From left to right.
class HorizontalGroup : public LineGroup
{
    int Line() const override { return 0; }

    DESCRIBE(HorizontalGroup, LineGroup, ())
};

/// From top to bottom.
class VerticalGroup : public LineGroup
{
    int Line() const override { return 1; }

    DESCRIBE(VerticalGroup, LineGroup, ())
};

}
