// Where keys and pads lead to from each widget, worked out anew in every frame, so that it follows whatever
// appears, moves or is locked.
#include "engine/rendering/DebugLines.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/layout/LayoutGroup.h"
#include "engine/ui/widgets/Selectable.h"
#include "framework/Framework.h"
#include "framework/wiring/TransformOf.h"

namespace framework {

/// Toolbox: Links the widgets of rows and columns by where they stand. Groups further up in the list decide
/// first.
class AutoExplicitNavigationByDirections : public Component
{
public:
    enum class Direction
    {
        Vertical = 0,
        Horizontal = 1
    };
    struct DirectionGroup
    {
        Direction direction = Direction::Vertical;
        std::vector<Ref<Selectable>> selectables;

        DESCRIBE(DirectionGroup, void, (direction, selectables))
    };
    std::vector<DirectionGroup> directionGroups;

    void OnFrame() override
    {
        for (const DirectionGroup& group : directionGroups)
            for (const Ref<Selectable>& selectable : group.selectables)
                if (selectable && selectable->navigation.mode == NavigationMode::Explicit)
                    selectable->Navigation({NavigationMode::Explicit, false, {}, {}, {}, {}});
        for (const DirectionGroup& group : directionGroups)
            Link(group);
    }

    void OnDrawGuides(bool isPicked) override
    {
        const DebugLines::OnScreen there;
        for (const DirectionGroup& group : directionGroups)
            for (size_t i = 1; isPicked && i < group.selectables.size(); ++i)
                if (group.selectables[i - 1] && group.selectables[i])
                    DebugLines::Line(MiddleOf(*group.selectables[i - 1]), MiddleOf(*group.selectables[i]),
                        group.direction == Direction::Vertical ? Color::Green : Color::Blue);
    }

private:
    static Vec3 MiddleOf(const Selectable& selectable)
    {
        const Vec2 middle = ScreenRectOf(*selectable.Get<RectTransform>()).Center();
        return {middle.x, middle.y, 0};
    }
    void Link(const DirectionGroup& group)
    {
        sortedSelectables.clear();
        for (const Ref<Selectable>& selectable : group.selectables)
            if (selectable && selectable->Interactable() && selectable->object->ActiveInHierarchy())
                sortedSelectables.push_back(selectable);
        const bool isRow = group.direction == Direction::Horizontal;
        const int axis = isRow ? 0 : 1;
        std::sort(sortedSelectables.begin(), sortedSelectables.end(),
            [axis](const Selectable* a, const Selectable* b) {
                return a->transform->Position()[axis] < b->transform->Position()[axis];
            });
        for (size_t i = 1; i < sortedSelectables.size(); ++i) {
            Selectable &lower = *sortedSelectables[i - 1], &upper = *sortedSelectables[i];
            LinkTo(lower, isRow ? &Navigation::right : &Navigation::up, upper);
            LinkTo(upper, isRow ? &Navigation::left : &Navigation::down, lower);
        }
    }
    static void LinkTo(Selectable& from, Ref<Selectable> Navigation::*way, Selectable& to)
    {
        if (from.navigation.mode == NavigationMode::Explicit && !(from.navigation.*way))
            from.navigation.*way = &to;
    }

    std::vector<Selectable*> sortedSelectables;

    DESCRIBE(AutoExplicitNavigationByDirections, Component, (directionGroups))
};
DESCRIBE_ENUM(AutoExplicitNavigationByDirections::Direction, Vertical, Horizontal)

/// Links the widgets below it one after another, as they stand in the tree.
class ChildrenAutoExplicitNavigation : public Component
{
public:
    enum class Direction
    {
        Vertical = 0,
        ReversedVertical = 1,
        Horizontal = 2,
        ReversedHorizontal = 3
    };
    Direction direction = Direction::Vertical; ///< That of the layout beside it, unless said otherwise.
    bool wrapAround = false;
    bool resetToAutoOnDisable = false;
    Ref<Selectable> overrideUp, overrideDown, overrideRight, overrideLeft; ///< For all children alike.

    void SetOverrideUp(EngineObject* thing) { overrideUp = SelectableOf(thing); }
    void SetOverrideDown(EngineObject* thing) { overrideDown = SelectableOf(thing); }
    void SetOverrideLeft(EngineObject* thing) { overrideLeft = SelectableOf(thing); }
    void SetOverrideRight(EngineObject* thing) { overrideRight = SelectableOf(thing); }

    void OnAuthored() override
    {
        const Ref<LineGroup> group = Get<LineGroup>();
        if (!group)
            return;
        const bool isRow = group->As<HorizontalGroup>();
        direction = static_cast<Direction>(2 * isRow + group->Reverse());
    }
    void OnEnable() override { OnFrame(); }
    void OnFrame() override
    {
        children.clear();
        object->EachBelow<Selectable>([this](Selectable& child) {
            if (child.Interactable() && child.navigation.mode != NavigationMode::None)
                children.push_back(&child);
        });
        const size_t count = children.size();
        const bool isRing = wrapAround && count > 1;
        for (size_t i = 0; i < count; ++i) {
            Selectable* previous = i > 0 ? children[i - 1] : isRing ? children.back() : nullptr;
            Selectable* next = i + 1 < count ? children[i + 1] : isRing ? children.front() : nullptr;
            Link(*children[i], previous, next);
        }
    }
    void OnDisable() override
    {
        if (resetToAutoOnDisable)
            object->EachBelow<Selectable>([](Selectable& child) {
                if (child.navigation.mode != NavigationMode::None)
                    child.Navigation({});
            });
    }

private:
    static Selectable* SelectableOf(EngineObject* thing)
    {
        const Transform* found = TransformOf(thing);
        return found ? found->Get<Selectable>().Get() : nullptr;
    }
    void Link(Selectable& child, Selectable* previous, Selectable* next)
    {
        const bool isRow = direction >= Direction::Horizontal;
        if (direction == Direction::ReversedVertical || direction == Direction::ReversedHorizontal)
            std::swap(previous, next);
        const auto choose = [](const Ref<Selectable>& wins, Selectable* other) {
            return wins ? wins.Get() : other;
        };
        Navigation& links = child.navigation;
        links.mode = NavigationMode::Explicit;
        links.up = choose(overrideUp, isRow ? nullptr : previous);
        links.down = choose(overrideDown, isRow ? nullptr : next);
        links.left = choose(overrideLeft, isRow ? previous : nullptr);
        links.right = choose(overrideRight, isRow ? next : nullptr);
    }

    std::vector<Selectable*> children;

    DESCRIBE(ChildrenAutoExplicitNavigation, Component,
        (direction, wrapAround, resetToAutoOnDisable, overrideUp, overrideDown, overrideRight, overrideLeft),
        (SetOverrideUp, SetOverrideDown, SetOverrideLeft, SetOverrideRight))
};
DESCRIBE_ENUM(
    ChildrenAutoExplicitNavigation::Direction, Vertical, ReversedVertical, Horizontal, ReversedHorizontal)

}
