// Walls, stacks and tubes made of the colliders of children.
#include "engine/physics/Collider.h"
#include "engine/rendering/DebugLines.h"
#include "framework/motion/shapes/TransformLayout.h"
#include "framework/wiring/Vector3Axis.h"

namespace framework {

/// Toolbox: Piles up boxes of any size.
class BoxColliderLineLayout : public TransformLayout
{
public:
    LayoutAxis axis = LayoutAxis::Y;
    // When set, the boxes themselves touch end to end; when clear, the origins of the children are
    // spaced by the box sizes.
    bool alignByColliderCenter = true;
    bool inverse = false;

protected:
    void UpdateLayoutForChildTransforms(const Children& children) override
    {
        Vec3 place;
        for (Transform* child : children) {
            const Ref<BoxCollider> box = child->Get<BoxCollider>();
            // A child without a box keeps its place and takes up no room in the pile.
            if (!box)
                continue;
            const Vec3 way = Along(axis, box->Size()[static_cast<int>(axis)] * (inverse ? -1.0f : 1.0f));
            // place is the edge where this box begins. A box of height 2 with its centre at y = 1,
            // begun at 3, puts the child at 3 - 1 + 1 = 3, and the box fills 3 to 5.
            Place(*child, alignByColliderCenter ? place - box->Centre() + way / 2 : place);
            place += way;
        }
    }

    DESCRIBE(BoxColliderLineLayout, TransformLayout, (axis, alignByColliderCenter, inverse))
};

/// Toolbox: A wall along a chain of points, which are the children; each turns toward the one before it.
class PointsLineCollider : public TransformLayout
{
public:
    enum class BoxColliderAlignMethod
    {
        // The line runs through the middle of the wall.
        Center,
        // The wall lies wholly on the negative x side of the line, one face on it.
        Inner,
        // The same on the positive x side.
        Outter
    };

    Vec3 localOrigin; ///< Where the chain begins.
    Vector3Axis localUpAxis;
    float height = 0.2f, width = 0.2f;
    std::vector<Ref<Transform>> customSizeChildren; ///< These keep the thickness of their own.
    // Lengthens the first piece beyond the origin; a negative value stops it short.
    float lengthOffsetToOrigin = 0;
    BoxColliderAlignMethod boxColliderAlignMethod = BoxColliderAlignMethod::Center;
    bool mirrorChildren = false; ///< The later points then copy the earlier ones, backwards.
    // Children from this index on are mirrored, so with the default a chain of up to 99 children
    // has none.
    int mirrorChildStartIndex = 99;
    // With 1, the first mirrored child copies the one just before it. With 2 it copies the one
    // before that, and the child between stands alone at the fold.
    int mirrorBaseIndexOffset = 1;
    Vector3Axis mirrorAxis;

    void OnDrawGuides(bool isPicked) override
    {
        if (isPicked)
            DebugLines::Sphere(transform->PointToWorld(localOrigin), 0.1f, Color::Cyan);
    }

protected:
    void UpdateLayoutForChildTransforms(const Children& children) override
    {
        // Has to come first, since directions and lengths are measured from the places it sets.
        if (mirrorChildren)
            Mirror(children);
        const Vec3 up = localUpAxis.GetAxisVectorFrom(transform);
        Vec3 before = transform->PointToWorld(localOrigin);
        for (Transform* child : children) {
            const Vec3 way = before - child->Position();
            before = child->Position();
            // A child on the same spot as the one before has no direction to turn to and keeps its
            // rotation.
            if (way.LengthSquared() > 0)
                child->Rotation(Quat::Look(way, up));
        }
        // A second pass, because the overlap at the far end of a piece depends on the rotation of
        // the next child, which must have been turned already.
        before = transform->PointToWorld(localOrigin);
        for (size_t i = 0; i < children.size(); ++i) {
            const float length = Distance(before, children[i]->Position());
            before = children[i]->Position();
            const float more = i == 0 ? lengthOffsetToOrigin : 0;
            if (const Ref<CapsuleCollider> rod = children[i]->Get<CapsuleCollider>())
                Form(*rod, length, more);
            if (const Ref<BoxCollider> box = children[i]->Get<BoxCollider>())
                Form(*box, length, more, Weld(children, i), Weld(children, i + 1));
        }
    }

private:
    void Mirror(const Children& children) const
    {
        for (int i = std::max(mirrorChildStartIndex, 0); i < static_cast<int>(children.size()); ++i) {
            // With start 3 and offset 1, child 3 copies 2, 4 copies 1, 5 copies 0, and 6 gets -1,
            // which stands for the origin. Child 7 would get -2 and stays where it is.
            const int source = 2 * mirrorChildStartIndex - mirrorBaseIndexOffset - i;
            if (source < -1 || source >= static_cast<int>(children.size()))
                continue;
            Vec3 place = source < 0 ? localOrigin : children[source]->LocalPosition();
            // Only the coordinate on the mirror axis changes sign; the mirror plane goes through
            // the zero of local space, not through localOrigin.
            Vector3Axis::SetAxisValue(
                place, mirrorAxis.axis, -Vector3Axis::GetAxisValue(place, mirrorAxis.axis, false));
            Place(*children[i], place);
        }
    }
    bool KeepsSize(const Component& part) const
    {
        // Matched by transform, so one entry covers both the capsule and the box of a child.
        return std::find(customSizeChildren.begin(), customSizeChildren.end(), part.transform) !=
            customSizeChildren.end();
    }
    /// How far the boxes of a child and the one before it must overlap, so that no gap opens at the bend.
    float Weld(const Children& children, size_t i) const
    {
        // The first child has none before it and the last none behind it, so the outer ends don't
        // grow. Walls set to one side aren't lengthened either.
        if (boxColliderAlignMethod != BoxColliderAlignMethod::Center || i == 0 || i == children.size())
            return 0;
        const float bend = Angle(children[i - 1]->Forward(), children[i]->Forward());
        // Half the width times the tangent of half the bend: at 90 degrees and width 0.2 that is
        // 0.1. The limit of 170 degrees keeps the tangent from running off toward infinity when
        // the chain doubles back.
        return std::tan(std::min(bend, 170.0f) / 2 * Radians) * width / 2;
    }
    void Form(CapsuleCollider& rod, float length, float more) const
    {
        // The radius must be settled before the height, which is worked out from it.
        if (!KeepsSize(rod))
            rod.Radius(height / 2);
        rod.Direction(CapsuleCollider::Axis::Z);
        // The height counts the round caps, so a radius is added at both ends to put the cap
        // centres on the points. Length 1 and radius 0.1 give height 1.2 with the centre at z =
        // 0.5.
        rod.Height(length + more + 2 * rod.Radius());
        rod.Centre({0, 0, (length + more) / 2});
    }
    void Form(BoxCollider& box, float length, float more, float weldBefore, float weldBehind) const
    {
        const float depth = length + weldBefore + weldBehind;
        const float side = boxColliderAlignMethod == BoxColliderAlignMethod::Center ? 0
            : boxColliderAlignMethod == BoxColliderAlignMethod::Inner               ? -width / 2
                                                                                    : width / 2;
        // A child that keeps its size keeps x and y of both size and centre; z is remade
        // regardless, as it has to span the gap.
        const Vec3 size = KeepsSize(box) ? box.Size() : Vec3{width, height, 0};
        const Vec3 centre = KeepsSize(box) ? box.Centre() : Vec3{side, 0, 0};
        box.Size({size.x, size.y, depth + more});
        // The child's z points to the point before it, so the box runs from -weldBehind to length
        // + weldBefore + more. Length 2 with welds of 0.1 gives depth 2.2 and centre 1, thus -0.1
        // to 2.1.
        box.Centre({centre.x, centre.y, (depth + more) / 2 - weldBehind});
    }

    DESCRIBE(PointsLineCollider, TransformLayout,
        (localOrigin, localUpAxis, height, width, customSizeChildren, lengthOffsetToOrigin,
            boxColliderAlignMethod, mirrorChildren, mirrorChildStartIndex, mirrorBaseIndexOffset, mirrorAxis))
};
DESCRIBE_ENUM(PointsLineCollider::BoxColliderAlignMethod, Center, Inner, Outter)

/// Toolbox: A full cylinder of boxes that cross in its middle.
class RingBoxesCylinderCollider : public TransformLayout
{
public:
    enum class ChildAlignment
    {
        Center,
        // center then marks the foot of the cylinder, and the children stand half a height above
        // it.
        Bottom,
        // center marks the top, and the children hang half a height below it.
        Top
    };

    float startAngle = 0;
    Vec3 center;
    float radius = 2, height = 3;
    ChildAlignment childAlignment = ChildAlignment::Center;
    bool twoBoxesPerChild = false;
    bool hasCapsuleBorder = false; ///< Rounds the rim.

protected:
    void UpdateLayoutForChildTransforms(const Children& children) override
    {
        // Half a turn is enough, because a box through the middle serves two opposite sides. Three
        // children stand 60 degrees apart, or 30 with two boxes each, where the second boxes cover
        // the other quarter turn.
        const float step = 180 / static_cast<float>(children.size()) / (twoBoxesPerChild ? 2.0f : 1.0f);
        // The boxes form a polygon with its corners on the radius: chord is the width of a face,
        // span the distance between opposite faces. Radius 2 and a step of 60 degrees give 2 and
        // about 3.46.
        const float chord = 2 * radius * std::sin(step / 2 * Radians);
        const float span = 2 * radius * std::cos(step / 2 * Radians);
        const float lift = childAlignment == ChildAlignment::Center ? 0
            : childAlignment == ChildAlignment::Bottom              ? height / 2
                                                                    : -height / 2;
        for (size_t i = 0; i < children.size(); ++i) {
            Place(*children[i], center + Vec3::Up * lift);
            children[i]->LocalEulers({0, startAngle + static_cast<float>(i) * step, 0});
            const std::vector<BoxCollider*> boxes = children[i]->GetAll<BoxCollider>();
            // A child with fewer boxes fills what it can, and boxes beyond the limit are left as
            // they are. The second has x and z exchanged, which equals a quarter turn.
            for (size_t k = 0; k < boxes.size() && k < (twoBoxesPerChild ? 2u : 1u); ++k) {
                boxes[k]->Centre({});
                boxes[k]->Size(k == 0 ? Vec3{chord, height, span} : Vec3{span, height, chord});
            }
            if (hasCapsuleBorder)
                FormBorder(children[i]->GetAll<CapsuleCollider>(), chord, span);
        }
    }

private:
    void FormBorder(const std::vector<CapsuleCollider*>& rods, float chord, float span) const
    {
        using Axis = CapsuleCollider::Axis;
        // Rods 0 and 1 edge the two ends of the first box, 2 and 3 those of the second.
        for (size_t k = 0; k < rods.size() && k < (twoBoxesPerChild ? 4u : 2u); ++k) {
            const float side = k % 2 == 0 ? span / 2 : -span / 2;
            rods[k]->Direction(k < 2 ? Axis::X : Axis::Z);
            rods[k]->Centre(k < 2 ? Vec3{0, 0, side} : Vec3{side, 0, 0});
            rods[k]->Radius(height / 2);
            // The caps take up one height, twice the radius, which leaves a straight part as long
            // as the chord: height 3 and chord 2 make a rod of 5.
            rods[k]->Height(height + chord);
        }
    }

    DESCRIBE(RingBoxesCylinderCollider, TransformLayout,
        (startAngle, center, radius, height, childAlignment, twoBoxesPerChild, hasCapsuleBorder))
};
DESCRIBE_ENUM(RingBoxesCylinderCollider::ChildAlignment, Center, Bottom, Top)

/// Toolbox: A tube whose wall is made of boxes, four to each child.
class RingBoxesTubeCollider : public TransformLayout
{
public:
    Vec3 center;
    float radius = 2, holeRadius = 1, height = 3;
    bool shapeByFirstBox = false; ///< The first child keeps its place, and its box its height.

protected:
    void UpdateLayoutForChildTransforms(const Children& all) override
    {
        Children children = all;
        // Children without a box are dropped before the angles are shared out, or they would leave
        // gaps in the wall.
        std::erase_if(children, [](const Transform* child) { return !child->Get<BoxCollider>(); });
        const float step = children.size() > 1 ? 90 / static_cast<float>(children.size()) : 0;
        const float chord = 2 * radius * std::sin(step / 2 * Radians);
        // Thickness from the hole to the flat outer face, which lies nearer the middle than the
        // corners do. Radius 2, hole 1 and three children at 30 degrees give about 0.93, with the
        // box centres at about 1.47.
        const float wall = radius * std::cos(step / 2 * Radians) - holeRadius;
        const float middle = holeRadius + wall / 2;
        for (size_t i = 0; i < children.size(); ++i) {
            // The model is spared only the placing; it is still turned to angle 0, and its boxes
            // get a new width and depth.
            const bool isModel = i == 0 && shapeByFirstBox;
            if (!isModel)
                Place(*children[i], center);
            children[i]->LocalEulers({0, static_cast<float>(i) * step, 0});
            const std::vector<BoxCollider*> boxes = children[i]->GetAll<BoxCollider>();
            for (size_t k = 0; k < boxes.size() && k < 4; ++k) {
                const float side = k % 2 == 0 ? middle : -middle;
                // Only the very first box keeps its height; the model's other boxes take the
                // common one.
                const float high = isModel && k == 0 ? boxes[k]->Size().y : height;
                boxes[k]->Size(k < 2 ? Vec3{chord, high, wall} : Vec3{wall, high, chord});
                // Boxes 0 and 1 face each other along z, 2 and 3 along x, so one child fills four
                // places a quarter turn apart.
                boxes[k]->Centre(k < 2 ? Vec3{0, 0, side} : Vec3{side, 0, 0});
            }
        }
    }

    DESCRIBE(RingBoxesTubeCollider, TransformLayout, (center, radius, holeRadius, height, shapeByFirstBox))
};

}
