/*
 * Places the children of a rectangle in a line, one axis at a time. Measure gathers the members
 * and fills wanted for the axis, padding included; Arrange relies on both, so it has to come after
 * Measure for the same axis. Remember then notes the sizes of the group and its children, and
 * HasChanged compares against that note to find changes made from elsewhere. Lengths along the
 * line are summed, while across it the longest child decides.
 */
#include "engine/ui/layout/LayoutGroup.h"
#include "engine/ui/layout/LayoutElement.h"

namespace engine {

namespace {

bool TakesPart(const SceneObject& child)
{
    if (!child.Active() || !child.transform->Type().Is(TypeOf<RectTransform>()))
        return false;
    for (Component* component : child.Components())
        if (component->Enabled() && component->Type().Is(TypeOf<LayoutElement>()) &&
            static_cast<LayoutElement*>(component)->ignoreLayout)
            return false;
    return true;
}

bool IsSame(Vec2 a, Vec2 b) { return a.x == b.x && a.y == b.y; }

}

// Marks the layout even when the same pointer is passed again, so handing in a shared padding
// after editing its numbers gets them applied.
void LayoutGroup::Padding(std::shared_ptr<engine::Padding> value)
{
    padding = std::move(value);
    Layout::Mark(*transform);
}

void LayoutGroup::ChildAlignment(TextAnchor value)
{
    if (childAlignment == value)
        return;
    childAlignment = value;
    Layout::Mark(*transform);
}

void LayoutGroup::FindMembers()
{
    members.clear();
    for (int i = 0; i < object->ChildCount(); ++i)
        if (const SceneObject* child = object->Child(i); TakesPart(*child))
            members.push_back(static_cast<RectTransform*>(child->transform));
}

// Goes through the children with the same filter as Remember; the two must stay alike, or the
// group would look changed after each layout. Comparison is by position, so a new order counts as
// a change, as does an added, removed or resized child. Children with ignoreLayout are compared as
// well.
bool LayoutGroup::HasChanged() const
{
    if (!IsSame(seenSize, Rectangle().Size()))
        return true;
    size_t next = 0;
    for (int i = 0; i < object->ChildCount(); ++i) {
        const SceneObject* child = object->Child(i);
        if (!child->Active() || !child->transform->Type().Is(TypeOf<RectTransform>()))
            continue;
        if (next == seen.size() || seen[next].id != child->Id() ||
            !IsSame(seen[next].size, static_cast<RectTransform*>(child->transform)->Size()))
            return true;
        ++next;
    }
    return next != seen.size();
}

void LayoutGroup::Remember()
{
    seenSize = Rectangle().Size();
    seen.clear();
    for (int i = 0; i < object->ChildCount(); ++i) {
        const SceneObject* child = object->Child(i);
        if (child->Active() && child->transform->Type().Is(TypeOf<RectTransform>()))
            seen.push_back({child->Id(), static_cast<RectTransform*>(child->transform)->Size()});
    }
}

float LayoutGroup::PaddingAlong(int axis) const
{
    if (!padding)
        return 0;
    return float(axis == 0 ? padding->left + padding->right : padding->top + padding->bottom);
}

// Relies on TextAnchor counting in rows of three: value 5 gives 5 % 3 = 2, so 1 along x, and 5 / 3
// = 1, so 0.5 along y.
float LayoutGroup::AlignmentAlong(int axis) const
{
    const int anchor = int(childAlignment);
    return (axis == 0 ? anchor % 3 : anchor / 3) * 0.5f;
}

void LayoutGroup::Put(RectTransform& child, int axis, float distance, float scale)
{
    // The size is read before the anchors move, because with both anchors on one point the size
    // delta alone makes up the size.
    const Vec2 size = child.Size();
    if (child.AnchorMin().x != 0 || child.AnchorMin().y != 1 || child.AnchorMax().x != 0 ||
        child.AnchorMax().y != 1)
    {
        child.AnchorMin({0, 1});
        child.AnchorMax({0, 1});
        child.SizeDelta(size);
    }
    const Vec2 pivot = child.Pivot();
    Vec2 position = child.AnchoredPosition();
    // Distances count downwards but y grows upwards, hence the minus: distance 10, height 40,
    // pivot 0.5 and scale 1 give -10 - 20 = -30.
    position[axis] =
        axis == 0 ? distance + size.x * pivot.x * scale : -distance - size.y * (1 - pivot.y) * scale;
    if (std::abs(position[axis] - child.AnchoredPosition()[axis]) > 1e-4f)
        child.AnchoredPosition(position);
}

LineGroup::Member LineGroup::Look(const RectTransform& child, int axis) const
{
    const float scale = Scales(axis) ? std::abs(child.LocalScale()[axis]) : 1;
    // A child whose size is not controlled reports its present size as both minimum and preferred,
    // so shrinking can't alter its slot.
    if (!Controls(axis)) {
        const float length = child.Size()[axis];
        return {length, length, scale};
    }
    const LayoutLength length = Layout::LengthOf(*child.object, axis);
    return {length.minimum, length.preferred, scale};
}

void LineGroup::Measure(int axis)
{
    FindMembers();
    LayoutLength sum{0, 0}, longest{0, 0};
    for (const RectTransform* child : members) {
        const Member member = Look(*child, axis);
        sum.minimum += member.minimum * member.scale + spacing;
        sum.preferred += member.preferred * member.scale + spacing;
        longest.minimum = std::max(longest.minimum, member.minimum * member.scale);
        longest.preferred = std::max(longest.preferred, member.preferred * member.scale);
    }
    // Each child added a spacing, but there is one gap fewer than children: three of 50 with
    // spacing 10 make 180 - 10 = 170. Without children only the padding remains.
    if (!members.empty()) {
        sum.minimum -= spacing;
        sum.preferred -= spacing;
    }
    wanted[axis] = axis == Line() ? sum : longest;
    wanted[axis].minimum += PaddingAlong(axis);
    wanted[axis].preferred += PaddingAlong(axis);
}

void LineGroup::Arrange(int axis)
{
    if (axis == Line())
        ArrangeAlong(axis);
    else
        ArrangeAcross(axis);
}

void LineGroup::ArrangeAlong(int axis)
{
    if (members.empty())
        return;
    // wanted holds the padding, so it is taken off again to compare bare content with the room
    // inside.
    const float padded = PaddingAlong(axis), room = Rectangle().Size()[axis] - padded;
    const LayoutLength all{wanted[axis].minimum - padded, wanted[axis].preferred - padded};
    // How far children get from minimum to preferred: with 100 and 200 in all and room for 150 it
    // is 0.5, so a child of 40 to 80 gets 60.
    const float shrink =
        Controls(axis) && room < all.preferred ? InverseLerp(all.minimum, all.preferred, room) : 1;
    const float spare = std::max(0.0f, room - all.preferred);
    const float extra = Expands(axis) ? spare / float(members.size()) : 0;
    const float alignment = AlignmentAlong(axis);
    const float start = padding ? float(axis == 0 ? padding->left : padding->top) : 0;
    // Children without room enough stick out at the sides that they are not aligned to.
    const float overhang = std::min(0.0f, room - (shrink < 1 ? std::max(room, all.minimum) : all.preferred));

    // Children that need 100 in a room of 80 give an overhang of -20; centred, they start 10 early
    // and stick out 10 at both ends.
    float distance = start + (Expands(axis) ? 0 : spare * alignment) + overhang * alignment;
    for (size_t i = 0; i < members.size(); ++i) {
        RectTransform& child = *members[reverse ? members.size() - 1 - i : i];
        const Member member = Look(child, axis);
        const float length = Lerp(member.minimum, member.preferred, shrink);
        const float slot = length * member.scale + extra;
        if (Controls(axis)) {
            // Sizes are set before scaling, so a slot of 60 at scale 0.5 needs a length of 120. A
            // scale of 0 can't be divided by and keeps the plain length.
            child.SizeAlong(axis, member.scale > 0 ? slot / member.scale : length);
            Put(child, axis, distance, member.scale);
        } else {
            // The child keeps its size here, so its share of the spare room is left around it,
            // divided by the alignment.
            Put(child, axis, distance + extra * alignment, member.scale);
        }
        distance += slot + spacing;
    }
}

void LineGroup::ArrangeAcross(int axis)
{
    const float room = Rectangle().Size()[axis] - PaddingAlong(axis);
    const float start = padding ? float(axis == 0 ? padding->left : padding->top) : 0;
    for (RectTransform* child : members) {
        const Member member = Look(*child, axis);
        if (Controls(axis) && member.scale > 0) {
            const float inner = room / member.scale;
            // The minimum wins over the room: with room 20 and minimum 30 the child stays 30 long
            // and, if centred, begins 5 before the padded edge.
            child->SizeAlong(
                axis, std::max(member.minimum, Expands(axis) ? inner : std::min(inner, member.preferred)));
        }
        const float length = child->Size()[axis] * member.scale;
        Put(*child, axis, start + (room - length) * AlignmentAlong(axis), member.scale);
    }
}

}
