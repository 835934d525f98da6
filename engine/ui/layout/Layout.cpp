/*
 * Collects marked objects and arranges the trees around them until nothing is marked. Apply drives
 * it: in each round MarkChanged turns changed graphics and rules into marks, every mark climbs
 * through the parents that have rules, and Arrange runs on the object where it ends. Within a
 * tree, measuring goes from the children up and arranging from the parent down, first for the
 * width and then for the height.
 */
#include "engine/ui/layout/Layout.h"
#include "engine/ui/graphics/Graphic.h"
#include "engine/ui/layout/LayoutElement.h"
#include "engine/ui/layout/LayoutGroup.h"

namespace engine {

namespace {

// Rules that keep marking each other would otherwise never come to rest.
constexpr int mostRounds = 10;

bool HasRule(const SceneObject& object)
{
    for (Component* component : object.Components())
        if (component->EnabledAndActive() && component->Type().Is(TypeOf<LayoutRule>()))
            return true;
    return false;
}

template<class Visit>
void EachRule(const SceneObject& object, const Visit& visit)
{
    // Goes by index and asks for the components anew each time, so that a visit that adds or
    // removes some leaves no dangling iterator.
    for (size_t i = 0; i < object.Components().size(); ++i) {
        Component* component = object.Components()[i];
        if (component->EnabledAndActive() && component->Type().Is(TypeOf<LayoutRule>()))
            visit(*static_cast<LayoutRule*>(component));
    }
}

bool IsPart(const SceneObject& object)
{
    for (Component* component : object.Components())
        if (component->EnabledAndActive() && component->Type().Is(TypeOf<LayoutPart>()))
            return true;
    return false;
}

}

void LayoutRule::OnEnable()
{
    Layout::rules.push_back(this);
    Layout::Mark(*transform);
}

void LayoutRule::OnDisable()
{
    std::erase(Layout::rules, this);
    Layout::Mark(*transform);
}

void Layout::Mark(const Transform& rect)
{
    if (rect.object->ActiveInHierarchy())
        marked.push_back(rect.object);
}

LayoutLength Layout::LengthOf(const SceneObject& object, int axis)
{
    LayoutLength length{0, 0}, told;
    for (Component* component : object.Components()) {
        if (!component->EnabledAndActive() || !component->Type().Is(TypeOf<LayoutPart>()))
            continue;
        const LayoutLength own = static_cast<LayoutPart*>(component)->LengthAlong(axis);
        // Other parts count with their largest value, which a LayoutElement replaces where its own
        // is not negative. Parts that prefer 120 and 80 give 120; an element with 50 makes it 50,
        // or 60 if the minimum is 60.
        if (component->Type().Is(TypeOf<LayoutElement>())) {
            told = own;
        } else {
            length.minimum = std::max(length.minimum, own.minimum);
            length.preferred = std::max(length.preferred, own.preferred);
        }
    }
    if (told.minimum >= 0)
        length.minimum = told.minimum;
    if (told.preferred >= 0)
        length.preferred = told.preferred;
    length.preferred = std::max(length.preferred, length.minimum);
    return length;
}

// A text that is written anew each frame mostly keeps its size, and then nothing around it moves.
void Layout::MarkChanged()
{
    for (size_t i = 0; i < resized.size(); ++i) {
        Graphic* graphic = resized[i];
        if (!graphic)
            continue;
        // Cleared before measuring, so that the graphic can enter the list again from here on.
        graphic->isSizeMarked = false;
        const SceneObject* parent = graphic->object->Parent();
        if (!graphic->object->ActiveInHierarchy() ||
            (!HasRule(*graphic->object) && !(parent && HasRule(*parent))))
            continue;
        Vec2 size;
        if (graphic->Enabled())
            size = {graphic->LengthAlong(0).preferred, graphic->LengthAlong(1).preferred};
        // preferredSize starts at -1 on both axes, which no real size equals, so the first look
        // marks the graphic.
        if (size == graphic->preferredSize)
            continue;
        graphic->preferredSize = size;
        Mark(*graphic->transform);
    }
    resized.clear();
    for (LayoutRule* rule : rules)
        if (rule->HasChanged())
            Mark(*rule->transform);
}

void Layout::Apply()
{
    static std::vector<Ref<SceneObject>> roots;
    for (int round = 0; round < mostRounds; ++round) {
        MarkChanged();
        if (marked.empty())
            return;
        roots.clear();
        for (SceneObject* root : marked) {
            if (!root || !root->ActiveInHierarchy())
                continue;
            // What one rule needs may change what the next one outside gives.
            while (root->Parent() && HasRule(*root->Parent()))
                root = root->Parent();
            // Several marks in one tree can climb to the same root, which needs arranging only
            // once a round.
            if (std::find(roots.begin(), roots.end(), root) == roots.end())
                roots.push_back(root);
        }
        // Emptied before the rules run, as they may mark objects while they arrange; those wait
        // for the next round.
        marked.clear();
        for (SceneObject* root : roots)
            Arrange(*root);
    }
    // What is still marked after the last round is dropped rather than carried into the next call.
    marked.clear();
}

void Layout::Arrange(SceneObject& object)
{
    for (int axis : {0, 1}) {
        // The height is measured only once the width is settled, since the height of a wrapped
        // text depends on its width.
        Measure(object, axis);
        Arrange(object, axis);
    }
    Remember(object);
}

void Layout::Measure(SceneObject& object, int axis)
{
    // An object without an enabled part ends the descent, so nothing below it is reached from
    // here.
    if (!IsPart(object))
        return;
    for (int i = 0; i < object.ChildCount(); ++i)
        if (object.Child(i)->Active())
            Measure(*object.Child(i), axis);
    EachRule(object, [axis](LayoutRule& rule) { rule.Measure(axis); });
}

// Fitters come first, as the groups beside them share out the room that they make.
void Layout::Arrange(SceneObject& object, int axis)
{
    if (!IsPart(object))
        return;
    EachRule(object, [axis](LayoutRule& rule) {
        if (!rule.Type().Is(TypeOf<LayoutGroup>()))
            rule.Arrange(axis);
    });
    EachRule(object, [axis](LayoutRule& rule) {
        if (rule.Type().Is(TypeOf<LayoutGroup>()))
            rule.Arrange(axis);
    });
    for (int i = 0; i < object.ChildCount(); ++i)
        if (object.Child(i)->Active())
            Arrange(*object.Child(i), axis);
}

void Layout::Remember(SceneObject& object)
{
    if (!IsPart(object))
        return;
    EachRule(object, [](LayoutRule& rule) { rule.Remember(); });
    for (int i = 0; i < object.ChildCount(); ++i)
        if (object.Child(i)->Active())
            Remember(*object.Child(i));
}

}
