/*
 * Keeps the triangles of a canvas graphic and rebuilds them only when something they depend on has
 * changed. Setters and effects mark them stale, and Update then runs Check, Build and the mesh
 * effects in that order. A change of the wanted size goes another way, through a list that Layout
 * empties.
 */
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/graphics/MeshEffect.h"
#include "engine/ui/layout/Layout.h"

namespace engine {

void Graphic::Color(engine::Color value)
{
    if (color.r != value.r || color.g != value.g || color.b != value.b || color.a != value.a)
        MarkVertices();
    color = value;
}

void Graphic::Material(engine::Material* value)
{
    if (material.Get() == value)
        return;
    material = value;
    MarkVertices();
}

Material* Graphic::DrawnMaterial() const
{
    // One material serves every graphic that has none of its own; it is made at the first call
    // that needs it.
    static Ref<engine::Material> plain;
    if (material)
        return material;
    if (!plain)
        plain = engine::Material::Make("Ui", "Ui");
    return plain;
}

void Graphic::Tint(engine::Color value)
{
    tint = value;
    isTinted = true;
}

void Graphic::MarkSize()
{
    // The flag keeps a graphic from entering the list twice; Layout::MarkChanged clears it.
    if (!std::exchange(isSizeMarked, true))
        Layout::resized.push_back(this);
}

void Graphic::OnEnable()
{
    MarkVertices();
    MarkSize();
    Canvas::MarkTree(*object);
}

void Graphic::OnDisable()
{
    MarkSize();
    Canvas::MarkTree(*object);
}

bool Graphic::Update(Vec2 size, float pixelsPerUnit)
{
    // Comes before the test, as it may set isStale: UiText does so when its letters were laid out
    // anew.
    Check(pixelsPerUnit);
    const Vec2 pivot = Rectangle().Pivot();
    if (!isStale && size == builtSize && pivot == builtPivot)
        return false;
    isStale = false;
    builtSize = size;
    builtPivot = pivot;
    vertices.clear();
    Build(vertices);
    for (Component* component : object->Components())
        if (component->EnabledAndActive() && component->Type().Is(TypeOf<MeshEffect>())) {
            try {
                static_cast<MeshEffect*>(component)->Change(vertices);
            } catch (...) {
                Log::CaughtException(component);
            }
        }
    // An effect may leave an incomplete triangle at the end: 8 vertices become 6.
    vertices.resize(vertices.size() / 3 * 3);
    return true;
}

void Graphic::AddQuad(std::vector<UiVertex>& vertices, Rect place, Rect uv, Color32 color)
{
    const Vec2 min = place.Min(), max = place.Max(), uvMin = uv.Min(), uvMax = uv.Max();
    const UiVertex corners[]{{{min.x, min.y, 0}, uvMin, color},
        {{min.x, max.y, 0}, {uvMin.x, uvMax.y}, color}, {{max.x, max.y, 0}, uvMax, color},
        {{max.x, min.y, 0}, {uvMax.x, uvMin.y}, color}};
    // Both triangles share the diagonal from corner 0 to corner 2 and turn the same way.
    for (int corner : {0, 1, 2, 2, 3, 0})
        vertices.push_back(corners[corner]);
}

}
