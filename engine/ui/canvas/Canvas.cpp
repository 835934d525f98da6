/*
 * Keeps root canvases fitted to the screen or to a camera's view, puts them in painting order, and
 * converts between screen points and rectangles. Canvases enter a shared list in OnEnable and
 * leave it in OnDisable; InOrder filters and sorts that list anew on each call. Place does the
 * fitting and is run again by the setters and by the screen queries, so that they work with a
 * current rectangle. Nested canvases pass their work to Root, whose tree does the painting.
 */
#include "engine/maths/Sort.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/CanvasScaler.h"
#include "engine/ui/canvas/CanvasTree.h"

namespace engine {

namespace {

// These are raw pointers, so a canvas must go through OnDisable before it is destroyed.
std::vector<Canvas*> enabledCanvases;

Rect ScreenRect() { return {0, 0, float(Screen::Width()), float(Screen::Height())}; }

// Where a ray meets the plane of a rectangle, in its own space.
std::optional<Vec2> Meet(const Ray& ray, const Affine& toLocal, bool behindToo)
{
    // In local space the rectangle's plane is z = 0, so only the z parts decide where the ray
    // meets it.
    const Vec3 origin = toLocal.Point(ray.origin), direction = toLocal.Vector(ray.direction);
    if (std::abs(direction.z) < 1e-9f)
        return std::nullopt;
    // Solves origin.z + distance * direction.z = 0: from z = -10 with a direction of 2 the
    // distance is 5.
    const float distance = -origin.z / direction.z;
    if (distance < 0 && !behindToo)
        return std::nullopt;
    return (origin + direction * distance).XY();
}

// Starts at z = 0, so an overlay element with a negative z lies behind the origin; that is why
// overlays accept negative distances in Meet.
Ray OverlayRay(Vec2 point) { return {{point.x, point.y, 0}, Vec3::Forward}; }

}

// Constructor and destructor stand here because the header only declares CanvasTree, and
// unique_ptr needs the whole type to delete it.
Canvas::Canvas() : tree(std::make_unique<CanvasTree>(*this)) {}
Canvas::~Canvas() = default;

Canvas* Canvas::Above(const SceneObject& object) { return object.GetAbove<Canvas>(); }

// Goes all the way up instead of stopping at the first canvas, so the last one found is the
// topmost.
Canvas& Canvas::Root()
{
    Canvas* root = this;
    for (SceneObject* above = object->Parent(); above; above = above->Parent())
        if (Canvas* canvas = above->Get<Canvas>())
            root = canvas;
    return *root;
}

// Asks from the parent on, since Above would find this canvas itself.
bool Canvas::IsRoot() const { return !object->Parent() || !Above(*object->Parent()); }

void Canvas::MarkTree(const SceneObject& object)
{
    if (Canvas* canvas = Above(object))
        canvas->Root().Tree().MarkObjects();
}

CanvasMode Canvas::DrawnMode() const
{
    return mode == CanvasMode::Camera && !camera ? CanvasMode::Overlay : mode;
}

Camera* Canvas::Camera() const { return mode == CanvasMode::Overlay ? nullptr : camera.Get(); }

// Only a World canvas can come to the main camera here; a Camera canvas without its own counts as
// Overlay already.
Camera* Canvas::Viewer() const
{
    const CanvasMode drawn = DrawnMode();
    return drawn == CanvasMode::Overlay ? nullptr : camera ? camera.Get() : engine::Camera::Main();
}

// Changing to World leaves the rectangle where the former mode put it, as Place then returns at
// once.
void Canvas::Mode(CanvasMode value)
{
    mode = value;
    Place();
}

void Canvas::Camera(engine::Camera* value)
{
    camera = value;
    Place();
}

void Canvas::PlaneDistance(float value)
{
    planeDistance = value;
    Place();
}

Rect Canvas::PixelRect() const
{
    const engine::Camera* viewer = Viewer();
    return viewer ? viewer->PixelRect() : ScreenRect();
}

float Canvas::ScaleFactor() const
{
    // Root is not const, but nothing is changed through it here.
    const Canvas& root = const_cast<Canvas*>(this)->Root();
    if (root.mode == CanvasMode::World)
        return 1;
    const CanvasScaler* scaler = root.Get<CanvasScaler>();
    return scaler && scaler->Enabled() ? scaler->ScaleFor(root.PixelRect().Size()) : 1;
}

void Canvas::Place()
{
    if (mode == CanvasMode::World || !IsRoot())
        return;
    // An empty view keeps the last fit; going on would divide by a height of zero below.
    const Rect pixels = PixelRect();
    if (pixels.width <= 0 || pixels.height <= 0)
        return;
    const float scale = ScaleFactor();
    auto& rect = static_cast<RectTransform&>(*transform);
    // With the pivot in the middle, the position set below is the centre of the view.
    rect.Pivot({0.5f, 0.5f});
    // With 1920x1080 pixels and a scale of 2 the canvas is 960x540 units large, and its local
    // scale makes up for the rest.
    rect.SizeDelta(pixels.Size() / scale);

    Vec3 centre{pixels.Center().x, pixels.Center().y, 0};
    Quat rotation;
    float unitsPerPixel = 1;
    if (const engine::Camera* viewer = Viewer()) {
        centre = viewer->ViewportToWorld({0.5f, 0.5f, planeDistance});
        const Vec3 top = viewer->ViewportToWorld({0.5f, 1, planeDistance});
        // Centre to top edge is half the view's height at that distance: 50 world units on 1000
        // pixels give 0.1 units per pixel.
        unitsPerPixel = Distance(centre, top) * 2 / pixels.height;
        rotation = viewer->transform->Rotation();
    }
    const float size = scale * unitsPerPixel;
    if (const Vec3 now = rect.LocalScale(); now.x != size || now.y != size || now.z != size)
        rect.LocalScale({size, size, size});
    // Small differences count as rounding, so a canvas that stands still isn't moved again.
    const Quat turn = rect.Rotation();
    if (Distance(rect.Position(), centre) > 1e-5f || std::abs(turn.x - rotation.x) > 1e-6f ||
        std::abs(turn.y - rotation.y) > 1e-6f || std::abs(turn.z - rotation.z) > 1e-6f ||
        std::abs(turn.w - rotation.w) > 1e-6f)
        rect.PositionAndRotation(centre, rotation);
}

void Canvas::OnCreate() { Place(); }

void Canvas::OnEnable()
{
    enabledCanvases.push_back(this);
    MarkTree(*object);
    Place();
}

// The tree is marked for a nested canvas too, because its root must drop that part from its list.
void Canvas::OnDisable()
{
    std::erase(enabledCanvases, this);
    MarkTree(*object);
}

Ray Canvas::RayAt(Vec2 screenPoint) const
{
    const engine::Camera* viewer = Viewer();
    return viewer ? viewer->ScreenRay(screenPoint) : OverlayRay(screenPoint);
}

// The result is a static list that the next call overwrites; copy it if anything in between may
// call this again.
const std::vector<Canvas*>& Canvas::InOrder()
{
    struct Placed
    {
        Canvas* canvas;
        std::tuple<bool, int, int, float, uint32_t> key;
        bool operator<(const Placed& other) const { return key < other.key; }
    };
    static std::vector<Placed> placed;
    static std::vector<Canvas*> ordered;
    placed.clear();
    for (Canvas* canvas : enabledCanvases) {
        if (!canvas->IsRoot())
            continue;
        const engine::Camera* viewer = canvas->Viewer();
        float nearness = 0;
        // Negated so that farther canvases sort first and nearer ones cover them: depths 10 and 4
        // become -10 and -4.
        if (viewer && canvas->mode == CanvasMode::World)
            nearness = -viewer->WorldToViewport(canvas->transform->Position()).z;
        // Compared from left to right: overlays come last and so on top, then camera order,
        // sorting order and nearness decide. The id settles ties, so equal canvases don't swap
        // places between frames.
        placed.push_back({canvas,
            {canvas->DrawnMode() == CanvasMode::Overlay, viewer ? viewer->Order() : 0, canvas->sortingOrder,
                nearness, canvas->Id()}});
    }
    StableSort(placed);
    ordered.clear();
    for (const Placed& each : placed)
        ordered.push_back(each.canvas);
    return ordered;
}

std::optional<Vec2> ScreenPointToLocal(const RectTransform& rect, Vec2 screenPoint, const Camera* camera)
{
    // The screen or camera may have changed since the last fit.
    if (Canvas* canvas = Canvas::Above(*rect.object))
        canvas->Root().Place();
    const Ray ray = camera ? camera->ScreenRay(screenPoint) : OverlayRay(screenPoint);
    return Meet(ray, rect.ToLocal(), !camera);
}

bool ContainsScreenPoint(const RectTransform& rect, Vec2 screenPoint, const Camera* camera)
{
    const std::optional<Vec2> local = ScreenPointToLocal(rect, screenPoint, camera);
    return local && rect.Rect().Contains(*local);
}

Rect ScreenRectOf(const RectTransform& rect)
{
    Canvas* canvas = Canvas::Above(*rect.object);
    const Camera* viewer = nullptr;
    if (canvas) {
        canvas->Root().Place();
        viewer = canvas->Root().Viewer();
    }
    // Starts inside out, so that the first corner replaces both limits.
    Vec2 min = Vec2::One * Unlimited, max = -min;
    for (Vec3 corner : rect.WorldCorners()) {
        // Without a viewer world units are pixels already.
        const Vec2 point = viewer ? viewer->WorldToScreen(corner).XY() : corner.XY();
        min = Min(min, point);
        max = Max(max, point);
    }
    return Rect::FromMinMax(min, max);
}

}
