/*
 * Turns the objects below a root canvas into one vertex buffer with batches, and finds the graphic
 * that a ray hits. The objects lie in a flat list, each parent before its children, with `end`
 * marking where a subtree stops; single forward passes can therefore hand places, alpha and clips
 * down. Refresh brings the list and these values up to date and must run before Draw, which
 * updates graphics, writes vertices, forms batches and submits them. Stale flags carry the need
 * for work from one step to the next, so an unchanged canvas is only checked. Hit reads what the
 * last Refresh left.
 */
#include "engine/ui/canvas/CanvasTree.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/graphics/Mask.h"

namespace engine {

namespace {

// Compares bits: a place holding NaN equals itself and isn't taken for a change each time, while 0
// and -0 differ, which costs just one more update.
bool IsSame(const Affine& a, const Affine& b) { return std::memcmp(&a, &b, sizeof(Affine)) == 0; }

Rect Unite(Rect a, Rect b)
{
    // A negative width stands for an empty box.
    if (a.width < 0)
        return b;
    return Rect::FromMinMax(Min(a.Min(), b.Min()), Max(a.Max(), b.Max()));
}

Rect Intersect(Rect a, Rect b)
{
    const Vec2 min = Max(a.Min(), b.Min());
    // Boxes that don't meet give a size of zero, never a negative one: 0 to 10 and 20 to 30 become
    // 20 to 20.
    return Rect::FromMinMax(min, Max(min, Min(a.Max(), b.Max())));
}

constexpr Rect nowhere{0, 0, -1, -1};

Rect BoxOf(const Affine& toCanvas, Rect rect)
{
    const Vec2 corner = toCanvas.Point({rect.x, rect.y, 0}).XY();
    const Vec2 x = toCanvas.Vector({rect.width, 0, 0}).XY(), y = toCanvas.Vector({0, rect.height, 0}).XY();
    // Each edge widens the box to the side it points to. A 100x50 rectangle turned by a quarter
    // has the edges (0, 100) and (-50, 0), so the box runs from corner + (-50, 0) to corner + (0,
    // 100).
    const Vec2 min = corner + Min(Vec2(), x) + Min(Vec2(), y);
    return Rect::FromMinMax(min, corner + Max(Vec2(), x) + Max(Vec2(), y));
}

// Adding a half rounds to the nearest: 255 at 0.5 gives 128. The clamp keeps factors above 1 from
// wrapping round.
uint8_t Fade(uint8_t value, float factor) { return uint8_t(Clamp(value * factor + 0.5f, 0, 255)); }

}

// The children that are on must be the very ones in the list, in the same order. Nothing but live objects is
// looked at, as each is found through its parent.
bool CanvasTree::IsListCurrent() const
{
    for (uint32_t i = 0; i < nodes.size(); ++i) {
        const Node& node = nodes[i];
        if (node.object->Components().size() != node.componentCount)
            return false;
        // Nothing below a cut node was collected, so its children can't be compared.
        if (node.isCut)
            continue;
        // Jumps from child to child by their ends. With children at 1 (end 3) and 3 (end 4),
        // `next` goes 1, 3, 4 and must finish at the parent's own end; stopping short means that a
        // child has gone.
        uint32_t next = i + 1;
        const int count = node.object->ChildCount();
        for (int c = 0; c < count; ++c) {
            const SceneObject* child = node.object->Child(c);
            if (!child->Active())
                continue;
            if (next >= node.end || nodes[next].object != child)
                return false;
            next = nodes[next].end;
        }
        if (next != node.end)
            return false;
    }
    return true;
}

void CanvasTree::Collect()
{
    nodes.clear();
    // The old entries are kept to carry their sizes over; otherwise each rebuild would tell all
    // listeners again, though nothing was resized.
    formerListeners.swap(listeners);
    listeners.clear();
    Collect(*canvas.object, 0);
    for (Listener& listener : listeners)
        for (const Listener& former : formerListeners)
            if (former.component.Identity() == listener.component.Identity())
                listener.size = former.size;
    areObjectsStale = false;
    // All of these rest on positions in the list, which may have shifted.
    areGroupsStale = areClipsStale = areRangesStale = areBatchesStale = true;
    // An object may now stand below other groups.
    ++CanvasGroup::useVersion;
}

// Adds the object and then its active children, depth first. The root is its own parent, with
// index 0.
void CanvasTree::Collect(SceneObject& object, uint32_t parent)
{
    const auto index = static_cast<uint32_t>(nodes.size());
    Node& node = nodes.emplace_back();
    node.object = &object;
    node.rect = static_cast<RectTransform*>(object.transform);
    node.parent = parent;
    node.componentCount = object.Components().size();
    node.isCut = false;
    for (Component* component : object.Components())
        LookAt(*component, node);
    if (!node.isCut)
        for (int i = 0; i < object.ChildCount(); ++i)
            if (object.Child(i)->Active())
                Collect(*object.Child(i), index);
    // Uses the index because the recursion may have moved the list's memory, which leaves `node`
    // dangling.
    nodes[index].end = static_cast<uint32_t>(nodes.size());
}

void CanvasTree::LookAt(Component& component, Node& node)
{
    const TypeInfo& type = component.Type();
    // A canvas that is switched off hides its own object as well, so a graphic found before it is
    // dropped again.
    if (type.Is(TypeOf<Canvas>()) && !component.Enabled()) {
        node.isCut = true;
        node.graphic = nullptr;
    }
    // Listeners are noted even if they are off now; TellListeners checks that when it is about to
    // call.
    if (auto* listener = Notifications::As<RectListener>(component))
        listeners.push_back({&component, listener, {-1, -1}});
    if (node.isCut || !component.EnabledAndActive())
        return;
    // The first enabled graphic of an object wins.
    if (type.Is(TypeOf<Graphic>()) && !node.graphic)
        node.graphic = static_cast<Graphic*>(&component);
    else if (type.Is(TypeOf<CanvasGroup>()))
        node.group = static_cast<CanvasGroup*>(&component);
    else if (type.Is(TypeOf<Mask>()))
        node.mask = static_cast<Mask*>(&component);
}

void CanvasTree::Refresh()
{
    const bool isNew = areObjectsStale || !IsListCurrent();
    if (isNew)
        Collect();
    // TakeChange stands first because || would skip it for a new list. Parents come before
    // children, so Place finds the parent's place finished.
    for (Node& node : nodes)
        if (node.rect->TakeChange() || isNew)
            Place(node);
    if (areGroupsStale)
        UpdateGroups();
    // Has to follow the placing, as clips are made from the areas of masks.
    if (areClipsStale)
        UpdateClips();
}

// A canvas that moves as a whole changes nothing on it, so places are worked out from parent to child.
void CanvasTree::Place(Node& node)
{
    // The root keeps the identity; its own place goes into the drawing as toWorld.
    Affine place;
    if (&node != nodes.data())
        place = nodes[node.parent].toCanvas *
            Affine::From(node.rect->LocalPosition(), node.rect->LocalRotation(), node.rect->LocalScale());
    const Vec2 size = node.rect->Size(), pivot = node.rect->Pivot();
    if (!node.hasChanged && IsSame(place, node.toCanvas) && size == node.size && pivot == node.pivot)
        return;
    node.toCanvas = place;
    node.size = size;
    node.pivot = pivot;
    node.area = BoxOf(place, node.rect->Rect());
    // Flat means lying in the canvas's plane, so that its box there tells truly what it covers.
    node.isFlat = place.x.z == 0 && place.y.z == 0 && place.origin.z == 0;
    node.hasChanged = true;
    // A mask's area is the clip of its children.
    areClipsStale = areClipsStale || node.mask;
}

void CanvasTree::UpdateGroups()
{
    areGroupsStale = false;
    for (Node& node : nodes) {
        const bool isRoot = &node == nodes.data();
        // Alpha multiplies down the tree: a group of 0.5 within one of 0.5 shows at 0.25.
        float alpha = isRoot ? 1 : nodes[node.parent].alpha;
        bool blocksRays = isRoot || nodes[node.parent].blocksRays;
        if (node.group) {
            alpha *= Clamp01(node.group->alpha);
            blocksRays = blocksRays && node.group->blocksRaycasts;
        }
        node.hasChanged = node.hasChanged || alpha != node.alpha;
        // Passing zero takes a node's vertices out of the buffer or brings them back, which shifts
        // the ranges behind it.
        areRangesStale = areRangesStale || (alpha <= 0) != (node.alpha <= 0);
        node.alpha = alpha;
        node.blocksRays = blocksRays;
    }
}

void CanvasTree::UpdateClips()
{
    areClipsStale = false;
    areBatchesStale = true;
    clips.clear();
    for (Node& node : nodes) {
        if (&node == nodes.data()) {
            node.clip = none;
            continue;
        }
        const Node& parent = nodes[node.parent];
        node.clip = parent.clip;
        // A mask clips its children, not its own graphic. The clip is the upright box around the
        // mask, even if the mask is turned.
        if (parent.mask) {
            // Siblings share the rectangle that the first of them has made.
            if (&node == &parent + 1) {
                // The first child always follows its parent directly in the list. Nested masks
                // intersect: 0 to 100 and 50 to 150 leave 50 to 100.
                clips.push_back(
                    parent.clip == none ? parent.area : Intersect(parent.area, clips[parent.clip]));
                node.clip = static_cast<uint32_t>(clips.size() - 1);
            } else {
                node.clip = nodes[node.parent + 1].clip;
            }
        }
    }
}

// Whoever is told may have the list made anew.
bool CanvasTree::TellListeners()
{
    bool wasTold = false;
    for (size_t i = 0; i < listeners.size(); ++i) {
        // Copies the entry, since the call below may replace the list.
        const auto [component, listener, seen] = listeners[i];
        if (!component || !component->EnabledAndActive())
            continue;
        const Vec2 size = static_cast<RectTransform*>(component->transform)->Size();
        if (size.x == seen.x && size.y == seen.y)
            continue;
        // Noted before the call, so that a listener that resizes itself is told again in the next
        // round.
        listeners[i].size = size;
        wasTold = true;
        // One listener's exception must not keep the others from being told.
        try {
            listener->OnRectChanged();
        } catch (...) {
            Log::CaughtException(component);
        }
    }
    return wasTold;
}

// In the world the letters are made for about the size at which they are seen, in few steps, so that a camera
// that comes nearer doesn't have them made again in each frame.
float CanvasTree::PixelsPerUnit()
{
    if (canvas.DrawnMode() != CanvasMode::World)
        return canvas.ScaleFactor();
    const Camera* viewer = canvas.Viewer();
    if (!viewer)
        return worldPixelsPerUnit > 0 ? worldPixelsPerUnit : 1;
    const Vec3 centre = viewer->WorldToViewport(canvas.transform->Position());
    // A canvas nearer than the near plane, or behind the camera, is measured at the near plane,
    // which avoids a zero or negative depth.
    const float depth = std::max(centre.z, viewer->NearPlane());
    const float height =
        Distance(viewer->ViewportToWorld({0.5f, 0, depth}), viewer->ViewportToWorld({0.5f, 1, depth}));
    // Pixels per world unit times world units per canvas unit: 1080 pixels over 10.8 units at a
    // scale of 0.01 give 1.
    const float wanted = viewer->PixelRect().height / height * std::abs(canvas.transform->WorldScale().y);
    if (!(wanted > 0) || !std::isfinite(wanted))
        return worldPixelsPerUnit > 0 ? worldPixelsPerUnit : 1;
    // Wanting 100 sets 125, which then holds while the wanted value stays between 75 and 137.5.
    // The negated test also catches the infinite ratio of a first call with 0.
    if (const float ratio = wanted / worldPixelsPerUnit; !(ratio > 0.6f && ratio < 1.1f))
        worldPixelsPerUnit = wanted * 1.25f;
    return worldPixelsPerUnit;
}

void CanvasTree::Draw()
{
    const float pixelsPerUnit = PixelsPerUnit();
    bool isAnyChanged = areRangesStale;
    for (Node& node : nodes) {
        Graphic* graphic = node.graphic;
        if (!graphic) {
            node.hasChanged = false;
            continue;
        }
        const Vec3 up = node.toCanvas.y;
        // The length of the up axis is the node's vertical scale; without a turn the square root
        // can be spared.
        const float size = up.x == 0 && up.z == 0 ? std::abs(up.y) : up.Length();
        // Invisible graphics aren't updated at all. Another vertex count moves every range behind
        // it, while a mere tint needs only new colours.
        if (node.alpha > 0 && graphic->Update(node.size, pixelsPerUnit * size)) {
            node.hasChanged = areBatchesStale = true;
            areRangesStale = areRangesStale || graphic->vertices.size() != node.vertexCount;
        } else if (std::exchange(graphic->isTinted, false)) {
            node.hasChanged = true;
        }
        isAnyChanged = isAnyChanged || node.hasChanged;
    }

    if (areRangesStale) {
        // Packs the ranges without gaps: counts of 4, 0 and 6 start at 0, 4 and 4, ten in all.
        uint32_t count = 0;
        for (Node& node : nodes) {
            node.firstVertex = count;
            node.vertexCount = node.graphic && node.alpha > 0 ? uint32_t(node.graphic->vertices.size()) : 0;
            count += node.vertexCount;
        }
        drawing.vertices.resize(count);
    }
    // If ranges have moved, unchanged nodes are written too, because their old vertices lie in the
    // wrong place.
    if (isAnyChanged || areRangesStale) {
        for (Node& node : nodes)
            if (node.vertexCount && (node.hasChanged || areRangesStale))
                Write(node);
        for (Node& node : nodes)
            node.hasChanged = false;
    }
    // Must follow the writing, which finds the drawn boxes and may itself make the batches stale.
    if (areRangesStale || areBatchesStale)
        MakeBatches();
    areRangesStale = areBatchesStale = false;
    if (drawing.indices.empty())
        return;

    const CanvasMode mode = canvas.DrawnMode();
    // The cast needs both enums to keep the same order.
    drawing.mode = CanvasDrawing::Mode(int(mode));
    drawing.camera = canvas.camera;
    drawing.order = canvas.sortingOrder;
    drawing.object = canvas.object;
    drawing.toWorld = canvas.transform->ToWorld();
    drawing.layer = canvas.object->Layer();
    Canvases::Submit(&drawing);
}

// Puts a graphic's vertices into canvas space and tints them. Needs at least one vertex, or the
// box would stay inside out, and a range of just that many.
void CanvasTree::Write(Node& node)
{
    const Graphic& graphic = *node.graphic;
    const Color tint = graphic.tint;
    const float alpha = node.alpha * tint.a;
    const bool isPlain = tint.r == 1 && tint.g == 1 && tint.b == 1 && alpha == 1;
    UiVertex* out = &drawing.vertices[node.firstVertex];
    Vec2 min = Vec2::One * Unlimited, max = -min;
    for (const UiVertex& vertex : graphic.vertices) {
        out->position = node.toCanvas.Point(vertex.position);
        out->uv = vertex.uv;
        out->color = isPlain ? vertex.color
                             : Color32(Fade(vertex.color.r, tint.r), Fade(vertex.color.g, tint.g),
                                   Fade(vertex.color.b, tint.b), Fade(vertex.color.a, alpha));
        min = Min(min, out->position.XY());
        max = Max(max, out->position.XY());
        ++out;
    }
    const Rect drawn = Rect::FromMinMax(min, max);
    // A box that has moved may cover other graphics, or leave its clip.
    areBatchesStale = areBatchesStale || !(drawn == node.drawn);
    node.drawn = drawn;
}

// Graphics with the same picture are drawn at once, unless something that lies between covers them.
uint32_t CanvasTree::BatchFor(const Node& node)
{
    constexpr size_t reach = 8;
    const Graphic& graphic = *node.graphic;
    Material* material = graphic.material;
    Texture* texture = graphic.DrawnTexture();
    // Looks at no more than the last eight batches, newest first; with ten of them, i runs from 10
    // down to 3.
    for (size_t i = batches.size(); i > 0 && i + reach > batches.size(); --i) {
        Batch& batch = batches[i - 1];
        if (batch.drawn.material.Get() == material && batch.drawn.texture.Get() == texture &&
            batch.clip == node.clip) {
            batch.area = Unite(batch.area, node.drawn);
            return static_cast<uint32_t>(i - 1);
        }
        // Joining an earlier batch means being painted before this one, which is wrong if they
        // overlap. A node that isn't flat can't be judged by its box, so it may only join the
        // newest batch.
        if (!node.isFlat || batch.area.Overlaps(node.drawn))
            break;
    }
    Batch& batch = batches.emplace_back(Batch{{material, texture, {}, 0, 0}, node.clip, node.drawn});
    if (node.clip != none)
        batch.drawn.clip = clips[node.clip];
    return static_cast<uint32_t>(batches.size() - 1);
}

void CanvasTree::MakeBatches()
{
    batches.clear();
    for (Node& node : nodes) {
        // Nodes wholly outside their clip get no indices.
        const bool isSeen = node.vertexCount && (node.clip == none || clips[node.clip].Overlaps(node.drawn));
        node.batch = isSeen ? BatchFor(node) : none;
        if (isSeen)
            batches[node.batch].drawn.indexCount += node.vertexCount;
    }
    uint32_t count = 0;
    drawing.batches.clear();
    for (Batch& batch : batches) {
        // The first pass has counted, so each batch can start where the one before it ends: 6 and
        // 12 indices start at 0 and 6.
        batch.drawn.firstIndex = count;
        count += batch.drawn.indexCount;
        drawing.batches.push_back(batch.drawn);
    }
    drawing.indices.resize(count);
    for (const Node& node : nodes) {
        if (node.batch == none)
            continue;
        // Serves as a write cursor from here on; drawing.batches already holds copies with the
        // true starts.
        uint32_t& next = batches[node.batch].drawn.firstIndex;
        for (uint32_t i = 0; i < node.vertexCount; ++i)
            drawing.indices[next++] = node.firstVertex + i;
    }
}

// Goes backward because what is later in the list is painted on top, so the first match is the
// topmost. Alpha isn't asked: a faded graphic still takes the ray unless a group lets it through.
Graphic* CanvasTree::Hit(const Ray& ray) const
{
    const Affine toLocal = canvas.transform->ToLocal();
    const Vec3 origin = toLocal.Point(ray.origin), direction = toLocal.Vector(ray.direction);
    const bool isOverlay = canvas.DrawnMode() == CanvasMode::Overlay;
    if (std::abs(direction.z) < 1e-9f)
        return nullptr;
    const float toPlane = -origin.z / direction.z;
    const Vec2 onPlane = (origin + direction * toPlane).XY();

    for (size_t i = nodes.size(); i-- > 0;) {
        const Node& node = nodes[i];
        if (!node.graphic || !node.graphic->raycastTarget || !node.blocksRays)
            continue;
        // A cheap test that spares most flat nodes the inverse.
        if (node.isFlat && !node.area.Contains(onPlane))
            continue;
        const Affine inverse = node.toCanvas.Inverse();
        const Vec3 from = inverse.Point(origin), way = inverse.Vector(direction);
        if (std::abs(way.z) < 1e-9f)
            continue;
        const float distance = -from.z / way.z;
        // An overlay's ray starts in the canvas's plane, so elements in front of it have negative
        // distances.
        if (distance < 0 && !isOverlay)
            continue;
        const Vec2 pivot = node.rect->Pivot(), point = (from + way * distance).XY();
        // Local space has its origin at the pivot: a size of 100x40 with the pivot (0.5, 0) spans
        // x from -50 to 50 and y from 0 to 40.
        const Rect rect{-node.size.x * pivot.x, -node.size.y * pivot.y, node.size.x, node.size.y};
        if (!rect.Contains(point))
            continue;
        // Clips are in canvas space, so the point is taken there, at the distance of this element
        // and not of the canvas's plane.
        if (node.clip != none && !clips[node.clip].Contains((origin + direction * distance).XY()))
            continue;
        return node.graphic;
    }
    return nullptr;
}

}
