/*
 * Collects the children that take part in a layout and sets their local positions in a line, a
 * grid, a block of layers or a ring. UpdateLayout filters them in child order and passes the list
 * to the virtual UpdateLayoutForChildTransforms of the concrete layout. There a position follows
 * from the child's index, the number of children and the settings, not from where the child stood
 * before, so repeated runs with the same input give the same arrangement.
 */
#include "framework/motion/shapes/TransformLayout.h"
#include "engine/core/RectTransform.h"

namespace framework {

void TransformLayout::UpdateLayout()
{
    // The list is a member that is refilled on each run, so children added, removed or reordered
    // since the last one are taken into account.
    children.clear();
    for (int i = 0; i < object->ChildCount(); ++i) {
        SceneObject* child = object->Child(i);
        const bool isIgnored = std::find(ignoredTransforms.begin(), ignoredTransforms.end(),
                                   child->transform) != ignoredTransforms.end();
        // A child left out here takes up no place: those after it move up and close the gap.
        if ((child->Active() || includeInactives) && !isIgnored)
            children.push_back(child->transform);
    }
    // Keeps the promise to the layouts that there is at least one child.
    if (!children.empty())
        UpdateLayoutForChildTransforms(children);
}

namespace {

/// Where the first of some steps lies, so that all of them are centred.
float Start(float step, int steps, bool isCentered)
{
    // `steps` counts the gaps, not the items. Three items with a step of 1 have 2 gaps and start
    // at −1, so they lie at −1, 0 and 1.
    return isCentered ? -step * static_cast<float>(steps) / 2 : 0;
}

}

/// Toolbox.
class TransformLineLayout : public TransformLayout
{
public:
    LayoutAxis axis = LayoutAxis::X;
    float offset = 1;
    bool centered = false;

protected:
    void UpdateLayoutForChildTransforms(const Children& children) override
    {
        float place = Start(offset, static_cast<int>(children.size()) - 1, centered);
        for (Transform* child : children) {
            // The whole local position is replaced, so what a child had on the other axes is lost.
            Place(*child, Along(axis, place));
            place += offset;
        }
    }

    DESCRIBE(TransformLineLayout, TransformLayout, (axis, offset, centered))
};

/// Toolbox: Fills rows, one after another.
class TransformGridLayout : public TransformLayout
{
public:
    LayoutPlane plane = LayoutPlane::XY;
    float offsetX = 1;
    bool centeredX = false;
    // Values below 1 are treated as 1, which also keeps the divisions by it valid.
    int xElementsCount = 3;
    float offsetY = 1;
    bool centeredY = false;

protected:
    void UpdateLayoutForChildTransforms(const Children& children) override
    {
        const int columns = std::max(xElementsCount, 1), count = static_cast<int>(children.size());
        // Centring goes by the full width of a row, even if the children don't fill it: two
        // children in three columns with an offset of 1 lie at −1 and 0. A single child is the
        // exception and stays at 0.
        const float startX = count > 1 ? Start(offsetX, columns - 1, centeredX) : 0;
        // The row of the last child equals the number of gaps between rows: 7 children in 3
        // columns give 6 / 3 = 2.
        const float startY = Start(offsetY, (count - 1) / columns, centeredY);
        for (int i = 0; i < count; ++i) {
            const float x = startX + offsetX * static_cast<float>(i % columns);
            const float y = startY + offsetY * static_cast<float>(i / columns);
            // In the YZ plane rows run along Z and follow one another along Y.
            Place(*children[i],
                plane == LayoutPlane::XY       ? Vec3{x, y, 0}
                    : plane == LayoutPlane::XZ ? Vec3{x, 0, y}
                                               : Vec3{0, y, x});
        }
    }

    DESCRIBE(
        TransformGridLayout, TransformLayout, (plane, offsetX, centeredX, xElementsCount, offsetY, centeredY))
};

/// Toolbox: Fills layers of rows.
class TransformMatrixLayout : public TransformLayout
{
public:
    float offsetX = 1;
    bool centeredX = false;
    int xElementsCount = 3;
    float offsetY = 1;
    bool centeredY = false;
    int yElementsCount = 3;
    float offsetZ = 1;
    bool centeredZ = false;

protected:
    void UpdateLayoutForChildTransforms(const Children& children) override
    {
        const int columns = std::max(xElementsCount, 1), rows = std::max(yElementsCount, 1);
        const int count = static_cast<int>(children.size());
        const Vec3 start{count > 1 ? Start(offsetX, columns - 1, centeredX) : 0,
            Start(offsetY, (count - 1) / columns, centeredY),
            Start(offsetZ, (count - 1) / (columns * rows), centeredZ)};
        for (int i = 0; i < count; ++i) {
            // Counts rows through all layers; the remainder by `rows` is the row within a layer
            // and the quotient is the layer. With 3 by 3 places, child 10 has row 3, so it lies in
            // column 1, row 0 of layer 1.
            const int row = i / columns;
            Place(*children[i],
                start +
                    Vec3{offsetX * static_cast<float>(i % columns), offsetY * static_cast<float>(row % rows),
                        offsetZ * static_cast<float>(row / rows)});
        }
    }

    DESCRIBE(TransformMatrixLayout, TransformLayout,
        (offsetX, centeredX, xElementsCount, offsetY, centeredY, yElementsCount, offsetZ, centeredZ))
};

/// Toolbox: In a circle on the ground, or on the screen for rectangles, where it begins at the top and goes
/// clockwise.
class TransformRingLayout : public TransformLayout
{
public:
    // In degrees, like the other angles here.
    float startAngle = 0;
    bool uniformDistribution = true; ///< All share `angleRange`; else each is `deltaAngle` further.
    float deltaAngle = 10;
    float angleRange = 360;
    bool centered = false;
    // Not used for rectangles, whose ring lies around their anchored origin.
    Vec3 pivot;
    float centreOffset = 0; ///< The radius.
    bool controlChildRotation = true;
    Vec3 childBaseRotation;
    Vec3 offset; ///< From each child to the next, so that a spiral is possible.

    Vec3 ChildBaseRotation() const { return childBaseRotation; }
    // The setters just store their value; the children follow at the next UpdateLayout.
    void ChildBaseRotation(Vec3 value) { childBaseRotation = value; }
    float CentreOffset() const { return centreOffset; }
    void CentreOffset(float value) { centreOffset = value; }
    float AngleRange() const { return angleRange; }
    void AngleRange(float value) { angleRange = value; }

protected:
    void UpdateLayoutForChildTransforms(const Children& children) override
    {
        const auto count = static_cast<float>(children.size());
        // Divided by the count and not by the gaps, so that in a full circle the last child
        // doesn't land on the first: four children stand at 0, 90, 180 and 270. A smaller range
        // therefore keeps its last step free.
        const float step = !uniformDistribution ? deltaAngle : count > 1 ? angleRange / count : 0;
        // Goes back by half the spread, so that `startAngle` is the middle: four children 90 apart
        // begin 135 before it.
        const float first = startAngle - (centered ? step * (count - 1) / 2 : 0);
        for (size_t i = 0; i < children.size(); ++i)
            PlaceAt(*children[i], first + step * static_cast<float>(i), offset * static_cast<float>(i));
    }

private:
    void PlaceAt(Transform& child, float angle, Vec3 shift) const
    {
        // Sine goes sideways and cosine ahead, so angle 0 lies straight ahead, or at the top on
        // the screen, and 90 to the right.
        const float side = std::sin(angle * Radians) * centreOffset,
                    ahead = std::cos(angle * Radians) * centreOffset;
        auto* rect = child.As<RectTransform>();
        // A rectangle takes just X and Y of the shift.
        if (rect)
            rect->AnchoredPosition(Vec2{side, ahead} + shift.XY());
        else
            Place(child, pivot + Vec3{side, 0, ahead} + shift);
        // Turns each child by its own angle on the ring, about Z for rectangles and about Y
        // otherwise. The base rotation is added angle by angle, and a rotation set by hand is
        // overwritten.
        if (controlChildRotation)
            child.LocalEulers(childBaseRotation + (rect ? Vec3{0, 0, -angle} : Vec3{0, angle, 0}));
    }

    DESCRIBE(TransformRingLayout, TransformLayout,
        (startAngle, uniformDistribution, deltaAngle, angleRange, centered, pivot, centreOffset,
            controlChildRotation, childBaseRotation, offset),
        ((void(Vec3))ChildBaseRotation, (void(float))CentreOffset, (void(float))AngleRange))
};

}
