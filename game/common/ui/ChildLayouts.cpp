// Layouts that follow what is in them.
#include "engine/ui/graphics/Graphic.h"
#include "engine/ui/layout/LayoutGroup.h"
#include "game/Game.h"

namespace game {

/// Toolbox: Flows items into rows like words in a paragraph; rows come and go as they are needed.
class FluidVerticalHorizontalLayout : public Component
{
public:
    Ref<HorizontalGroup> firstRowLayout; ///< Further rows are like it, under its parent.
    float maxRowWidth = 500;

    void OnFrame() override
    {
        if (!firstRowLayout || !firstRowLayout->object->Parent())
            return;
        // Row dereferences these entries, so empty ones have to go before anything else.
        std::erase(dynamicRowLayouts, nullptr);
        // All items are listed before any is moved, as Fill changes the children of the rows.
        GatherItems();
        size_t rows = 0;
        // Row 0 is the first row, so two dynamic rows make indices 0 to 2 valid, and index 3 adds
        // a row.
        for (size_t next = 0; next < items.size(); ++rows)
            next = Fill(rows <= dynamicRowLayouts.size() ? Row(rows) : AddRow(), next);
        // Every item sits in a used row by now, so the surplus ones are free of items. With three
        // dynamic rows and two rows used, the last two go. The first row stays even when there are
        // no items.
        for (; dynamicRowLayouts.size() + 1 > std::max<size_t>(rows, 1); dynamicRowLayouts.pop_back())
            Discard(dynamicRowLayouts.back()->object);
    }

private:
    HorizontalGroup& Row(size_t index) const
    {
        return index == 0 ? *firstRowLayout : *dynamicRowLayouts[index - 1];
    }

    void GatherItems()
    {
        // Row by row and child by child, which is the reading order that the new flow keeps.
        items.clear();
        for (size_t row = 0; row <= dynamicRowLayouts.size(); ++row)
            for (int i = 0; i < Row(row).object->ChildCount(); ++i)
                items.push_back(Row(row).object->Child(i)->BecomeRect());
    }

    /// Gives the first item that is left for the next row.
    size_t Fill(HorizontalGroup& row, size_t next)
    {
        float width = row.padding ? float(row.padding->left + row.padding->right) : 0;
        // With no padding, a spacing of 10 and items 200 wide, the sum goes 210, 420, 630; at a
        // limit of 500 the third item starts the next row.
        for (int slot = 0; next < items.size(); ++slot, ++next) {
            SceneObject* item = items[next]->object;
            width += items[next]->SizeDelta().x + row.spacing;
            // The first item is taken however wide it is. Otherwise Fill would give back the same
            // index and OnFrame would add rows without end.
            if (slot > 0 && width >= maxRowWidth)
                break;
            if (item->Parent() != row.object)
                item->SetParent(row.object);
            // The slots before this one are filled and the item is in the row by now, so this
            // child exists. Items already in place are left alone.
            if (row.object->Child(slot) != item)
                item->SiblingIndex(slot);
        }
        return next;
    }

    HorizontalGroup& AddRow()
    {
        SceneObject* first = firstRowLayout->object;
        SceneObject* added = SceneObject::Make(first->Name() + " (dynamic)", first->Parent());
        added->BecomeRect()->SizeDelta(first->BecomeRect()->SizeDelta());
        HorizontalGroup* row = added->Add<HorizontalGroup>();
        CopyFields(TypeOf<HorizontalGroup>(), row, firstRowLayout.Get());
        row->Padding(firstRowLayout->Padding());
        dynamicRowLayouts.push_back(row);
        // Refers to the component, not to the list's entry, so it stays good when the list grows.
        return *row;
    }

    std::vector<Ref<HorizontalGroup>> dynamicRowLayouts;
    std::vector<RectTransform*> items; ///< Only within a frame.

    DESCRIBE(FluidVerticalHorizontalLayout, Component, (firstRowLayout, maxRowWidth))
};

/// Toolbox: Makes its rectangle reach as far from its pivot as what is shown below it.
class RectTransformSizeByChildren : public Component
{
public:
    using Requires = Classes<RectTransform>;

    // Chooses which side of the pivot sets the size along an axis.
    enum class AxisSizeControlMethod
    {
        NotControl = 0,
        ControlByBothSides = 1,
        ControlByPositiveSide = 2,
        ControlByNegativeSide = 3
    };
    bool onlyGraphicsChildren = true;
    AxisSizeControlMethod widthControlMethod = AxisSizeControlMethod::ControlByBothSides;
    AxisSizeControlMethod heightControlMethod = AxisSizeControlMethod::ControlByBothSides;

    // Fits at once instead of waiting for the next frame.
    void OnEnable() override { OnFrame(); }
    void OnFrame() override
    {
        RectTransform& rect = *object->BecomeRect();
        const std::optional<Bounds> box = ChildBounds();
        // With nothing to measure the size stays as it is.
        if (!box)
            return;
        const Vec2 old = rect.SizeDelta();
        const Vec2 size{
            SizeAlong(0, widthControlMethod, *box, old.x), SizeAlong(1, heightControlMethod, *box, old.y)};
        // The layout is marked only after a real change, not in each frame.
        if (size == old)
            return;
        rect.SizeDelta(size);
        Layout::Mark(rect);
    }

private:
    std::optional<Bounds> ChildBounds() const
    {
        std::optional<Bounds> box;
        object->EachBelow<RectTransform>([&](RectTransform& child) {
            const Graphic* graphic = child.Get<Graphic>();
            // Its own rectangle is left out, as it would keep the size from shrinking. With
            // onlyGraphicsChildren, a child counts only if it has an enabled graphic.
            if (&child == transform || (onlyGraphicsChildren && !(graphic && graphic->Enabled())))
                return;
            Unite(box, child.BoundsIn(*transform));
        });
        return box;
    }

    static float SizeAlong(int axis, AxisSizeControlMethod method, const Bounds& box, float current)
    {
        // Reach to each side of the pivot, at least 0 if the box lies wholly on the other side. A
        // box from -30 to 50 gives 50 and 30, hence a size of 100 by both sides, 100 by the
        // positive and 60 by the negative one. Doubling fits a pivot in the middle, with half the
        // size on each side.
        const float positive = std::max(box.Max()[axis], 0.0f), negative = std::max(-box.Min()[axis], 0.0f);
        switch (method) {
        case AxisSizeControlMethod::ControlByBothSides:
            return std::max(positive, negative) * 2;
        case AxisSizeControlMethod::ControlByPositiveSide:
            return positive * 2;
        case AxisSizeControlMethod::ControlByNegativeSide:
            return negative * 2;
        default:
            return current;
        }
    }

    DESCRIBE(RectTransformSizeByChildren, Component,
        (onlyGraphicsChildren, widthControlMethod, heightControlMethod))
};
DESCRIBE_ENUM(RectTransformSizeByChildren::AxisSizeControlMethod, NotControl, ControlByBothSides,
    ControlByPositiveSide, ControlByNegativeSide)

}
