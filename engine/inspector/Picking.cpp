/*
 * Gathers what lies under a point in four lists: elements by their rectangles on the screen, and
 * what is drawn, solid or a trigger by a ray from the camera. Append sorts each list by itself and
 * adds it to the result, so that a near trigger still comes after all that is seen. No object is
 * in the result twice; it keeps the first place it gets. Without a main camera only elements are
 * looked for.
 */
#include "engine/inspector/Picking.h"
#include "engine/data/Origins.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Renderers.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/graphics/Graphic.h"

namespace engine {

namespace {

struct Found
{
    // Measured along the ray; for elements it is their area instead, so that small ones come
    // first.
    float distance;
    SceneObject* object;
};
using List = std::vector<Found>;

/// How far along the ray it meets the front of a triangle first, or none. The ray is in the mesh's space.
std::optional<float> Meet(const Mesh& mesh, Vec3 origin, Vec3 way, bool isMirrored)
{
    std::optional<float> nearest;
    const std::vector<Vec3>& points = mesh.Vertices();
    for (int part = 0; part < mesh.SubMeshCount(); ++part) {
        const std::vector<int>& corners = mesh.Triangles(part);
        for (size_t i = 0; i + 2 < corners.size(); i += 3) {
            const Vec3 corner = points[corners[i]];
            const Vec3 a = points[corners[i + 1]] - corner, b = points[corners[i + 2]] - corner;
            // Möller and Trumbore's test.
            const Vec3 across = Cross(way, b);
            // Positive where the front faces the ray, the other way round in a mirrored mesh. It
            // is 0 where the ray runs along the triangle, which is skipped in both cases, so that
            // nothing below is divided by zero. With corner (0, 0, 0), a (1, 0, 0), b (0, 1, 0)
            // and a ray from (0.25, 0.25, 2) along (0, 0, -1), size is 1, u and v are 0.25 and
            // distance is 2.
            const float size = Dot(a, across);
            if (isMirrored ? size >= 0 : size <= 0)
                continue;
            const Vec3 from = origin - corner;
            const float u = Dot(from, across) / size;
            const Vec3 other = Cross(from, a);
            const float v = Dot(way, other) / size;
            const float distance = Dot(b, other) / size;
            if (u >= 0 && v >= 0 && u + v <= 1 && distance > 0 && (!nearest || distance < *nearest))
                nearest = distance;
        }
    }
    return nearest;
}

std::optional<float> Meet(const Bounds& box, Vec3 origin, Vec3 way)
{
    // The ray is in the box from its last entry between two sides to its first exit. Beginning at
    // 0 gives 0 for a box around the origin and none for one behind it.
    float first = 0, last = Unlimited;
    for (int axis = 0; axis < 3; ++axis) {
        const float a = (box.Min()[axis] - origin[axis]) / way[axis];
        const float b = (box.Max()[axis] - origin[axis]) / way[axis];
        first = std::max(first, std::min(a, b));
        last = std::min(last, std::max(a, b));
    }
    return first <= last ? std::optional(first) : std::nullopt;
}

/// What is drawn without a mesh of its own, such as a text or a bent body, is met by its box.
void AddSeen(const Ray& ray, const Camera& camera, List& found)
{
    for (Renderer* renderer : Renderers::All()) {
        const bool hasMaterial = std::ranges::any_of(renderer->SharedMaterials(), &Ref<Material>::Get);
        if (!hasMaterial || !camera.CullingMask().Has(renderer->object->Layer()) ||
            Renderers::IsHidden(*renderer))
            continue;
        // Only a first test where there is a mesh: the mesh's answer then replaces that of the
        // box, even if it is none.
        std::optional<float> distance = Meet(renderer->Bounds(), ray.origin, ray.direction);
        const auto* solid = renderer->As<MeshRenderer>();
        if (distance && solid && solid->Mesh()) {
            // The direction isn't made a unit again in the mesh's space, so distances stay those
            // of the world: at scale 2 it has length 0.5, and what is 10 away lies 5 local units
            // off, which is 5 / 0.5 = 10.
            const Affine toLocal = renderer->transform->ToLocal();
            const bool isMirrored = Dot(Cross(toLocal.x, toLocal.y), toLocal.z) < 0;
            distance =
                Meet(*solid->Mesh(), toLocal.Point(ray.origin), toLocal.Vector(ray.direction), isMirrored);
        }
        if (distance)
            found.push_back({*distance, renderer->object});
    }
}

void AddColliders(const Ray& ray, List& solid, List& triggers)
{
    const QueryOptions everything{.mask = {~0u}, .triggers = true};
    for (const Hit& hit : Physics::RaycastAll(ray.origin, ray.direction, Unlimited, everything))
        if (hit.collider)
            (hit.collider->IsTrigger() ? triggers : solid).push_back({hit.distance, hit.collider->object});
}

/// Small elements lie on large ones. What covers the whole screen is a cover, not what is pointed at.
void AddElements(Vec2 point, List& found)
{
    const float screen = static_cast<float>(Screen::Width()) * static_cast<float>(Screen::Height());
    for (Graphic* graphic : Scenes::FindAll<Graphic>()) {
        const Canvas* canvas = Canvas::Above(*graphic->object);
        if (!graphic->EnabledAndActive() || !canvas)
            continue;
        const Rect place = ScreenRectOf(static_cast<const RectTransform&>(*graphic->transform));
        const float area = place.width * place.height;
        if (place.Contains(point) && area < 0.8f * screen)
            found.push_back({area, graphic->object});
    }
}

/// Walls have no body, and are made of nameless parts of their model.
SceneObject* Authored(SceneObject* part)
{
    // The part itself counts if it has an origin; none if nothing up to the root has one.
    while (part && Origins::Of(*part).empty())
        part = part->Parent();
    return part;
}

void Append(List& found, std::vector<SceneObject*>& objects)
{
    std::ranges::stable_sort(found, {}, &Found::distance);
    const auto add = [&](SceneObject* object) {
        if (std::ranges::find(objects, object) == objects.end())
            objects.push_back(object);
    };
    for (const Found& each : found) {
        if (const Ref<Rigidbody> body = each.object->GetAbove<Rigidbody>())
            add(body->object);
        else if (SceneObject* authored = Authored(each.object))
            add(authored);
        // If this is the same object as the one added above, `add` leaves it out.
        add(each.object);
    }
}

}

std::vector<SceneObject*> Picking::At(Vec2 screenPoint)
{
    List elements, seen, solid, triggers;
    AddElements(screenPoint, elements);
    if (const Camera* camera = Camera::Main()) {
        const Ray ray = camera->ScreenRay(screenPoint);
        AddSeen(ray, *camera, seen);
        AddColliders(ray, solid, triggers);
    }
    std::vector<SceneObject*> objects;
    for (List* list : {&elements, &seen, &solid, &triggers})
        Append(*list, objects);
    return objects;
}

}
