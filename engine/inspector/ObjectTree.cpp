/*
 * Lays out the tree, or the flat list of a search, anew in each frame and gives what was clicked
 * in it. Show sets `picked` and `clicked` for the time of the call, ShowBranch walks down the
 * unfolded objects, and ShowRow draws them and takes the clicks. What is remembered of objects
 * from frame to frame is kept as keys and Refs, since they may be gone by then. Reveal only leaves
 * a wish, which a later walk over the tree fulfils.
 */
#include "engine/inspector/ObjectTree.h"
#include "engine/inspector/Rows.h"
#include "engine/system/Clock.h"
#include "engine/text/Strings.h"

namespace engine {

namespace {

constexpr int searchedEvery = 30; ///< Frames, as objects come and go.

// The active scene first.
std::vector<Scene> RunningScenes()
{
    std::vector<Scene> scenes{Scenes::Active()};
    // Scenes are found by way of their root objects: each transform without a parent names its
    // scene, and one that is listed already isn't added again.
    for (const auto& group : Census::groups)
        if (group->type->Is(TypeOf<Transform>()))
            for (const Component* transform : group->components)
                if (!transform->object->Parent())
                    if (const Scene scene = transform->object->Scene();
                        std::ranges::find(scenes, scene) == scenes.end())
                        scenes.push_back(scene);
    return scenes;
}

template<class Visit>
void EachObject(SceneObject& object, const Visit& visit)
{
    visit(object);
    for (int i = 0; i < object.ChildCount(); ++i)
        EachObject(*object.Child(i), visit);
}

bool IsWanted(const SceneObject& object, std::string_view wanted)
{
    return Strings::ContainsIgnoringCase(object.Name(), wanted) ||
        std::ranges::any_of(object.Components(), [&](const Component* component) {
            return Strings::ContainsIgnoringCase(component->Type().name, wanted);
        });
}

}

SceneObject* ObjectTree::Show(Rect place, const SceneObject* nowPicked)
{
    picked = nowPicked;
    clicked = nullptr;
    const float height = Controls::RowHeight(), gap = 4 * Controls::Scale();
    const Rect line{place.x, place.y, place.width, height};
    Controls::Line(line, "search", wanted);
    if (wanted.empty())
        Controls::Text({line.x + gap, line.y, line.width, height}, "find a name or a class", Controls::faint);

    Rows rows({place.x, place.y + height + gap, place.width, place.height - height - gap}, firstRow);
    if (wanted.empty()) {
        for (const Scene scene : RunningScenes())
            for (SceneObject* root : scene.Roots())
                ShowBranch(rows, *root, 0);
    } else {
        Search();
        for (const Ref<SceneObject>& object : found)
            if (object)
                ShowRow(rows, *object, 0, false);
    }
    Controls::Ground({place.x - gap, place.y - gap, place.width + 2 * gap, height + rows.End() + 3 * gap});
    return clicked;
}

void ObjectTree::ShowBranch(Rows& rows, SceneObject& object, int depth)
{
    const bool isFolder = object.ChildCount() > 0;
    ShowRow(rows, object, depth, isFolder);
    // Must follow the object's own row and come before its children, as Rows::Reveal means the
    // last row asked for. While a search is shown the wish stays open.
    if (revealed && revealed == object.Key()) {
        rows.Reveal();
        revealed = 0;
    }
    // Asked after ShowRow, so that a click on the mark takes effect in this same frame.
    if (isFolder && unfolded.contains(object.Key()))
        for (int i = 0; i < object.ChildCount(); ++i)
            ShowBranch(rows, *object.Child(i), depth + 1);
}

void ObjectTree::ShowRow(Rows& rows, SceneObject& object, int depth, bool isFolder)
{
    // Asked for rows out of sight as well, since Next counts them for the scrolling.
    const auto place = rows.Next();
    if (!place)
        return;
    // The inset stops growing at depth 12, which is 144 at scale 1, so that deep names keep some
    // room.
    const float mark = 12 * Controls::Scale(), inset = mark * static_cast<float>(std::min(depth, 12));
    const Rect fold{place->x + inset, place->y, mark, place->height};
    if (&object == picked)
        Controls::Fill(*place, Controls::accent.WithAlpha(0.35f));
    else if (Controls::IsOver(*place))
        Controls::Fill(*place, Controls::faint.WithAlpha(0.1f));
    const bool isUnfolded = unfolded.contains(object.Key());
    if (isFolder) {
        Controls::Text(fold, isUnfolded ? "−" : "+", Controls::faint);
        if (Controls::IsClicked(fold))
            isUnfolded ? (void)unfolded.erase(object.Key()) : (void)unfolded.insert(object.Key());
    }
    const Rect name{fold.x + mark, place->y, place->width - inset - mark, place->height};
    Controls::Text(name, object.Name(), object.ActiveInHierarchy() ? Controls::text : Controls::faint);
    if (Controls::IsClicked(*place))
        clicked = &object;
}

void ObjectTree::Search()
{
    // The same text is searched again only after 30 frames; until then objects that are gone drop
    // out by their Refs, but new ones are missing. A changed text is searched at once and shown
    // from the top.
    if (searched == wanted && Time::FrameCount() - searchedInFrame < searchedEvery)
        return;
    if (searched != wanted)
        firstRow = 0;
    searched = wanted;
    searchedInFrame = Time::FrameCount();
    found.clear();
    for (const Scene scene : RunningScenes())
        for (SceneObject* root : scene.Roots())
            EachObject(*root, [&](SceneObject& object) {
                if (IsWanted(object, wanted))
                    found.emplace_back(&object);
            });
}

void ObjectTree::Reveal(const SceneObject& object)
{
    revealed = object.Key();
    // The object itself isn't unfolded, as only what is above it must be open for its row to be
    // there.
    for (const SceneObject* above = object.Parent(); above; above = above->Parent())
        unfolded.insert(above->Key());
}

}
