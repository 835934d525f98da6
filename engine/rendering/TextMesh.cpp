/*
 * Lays out a text and draws it as triangles in the world. LocalBounds and Show both call Lay
 * first, so a changed field takes effect without a further call; Show rebuilds its vertices only
 * when the layout's version has moved.
 */
#include "engine/rendering/TextMesh.h"
#include "engine/rendering/draw/DrawList.h"

namespace engine {

void TextMesh::Lay() const
{
    TextSettings settings;
    settings.text = text;
    settings.font = font;
    settings.size = fontSize > 0 ? fontSize : 13;
    settings.lineSpacing = lineSpacing;
    settings.alignment = anchor;
    settings.horizontalOverflow = HorizontalOverflow::Overflow;
    settings.verticalOverflow = VerticalOverflow::Overflow;
    settings.color = color;
    // Sharp enough from near, whatever the size.
    constexpr float pixels = 64;
    layout.Update(settings, {}, pixels / settings.size);
}

Bounds TextMesh::LocalBounds() const
{
    Lay();
    const Vec2 size = Vec2{layout.PreferredWidth(), layout.PreferredHeight()} * Unit();
    const int place = static_cast<int>(anchor);
    // The anchor counts columns, then rows: 0 puts the centre at (width / 2, -height / 2), right
    // of and below the origin, and 4 puts it on the origin.
    const Vec3 center{(1 - place % 3) * size.x / 2, (place / 3 - 1) * size.y / 2, 0};
    return engine::Bounds::FromSize(center, {size.x, size.y, 0});
}

void TextMesh::Show(DrawList& list) const
{
    Lay();
    if (std::exchange(version, layout.Version()) != layout.Version()) {
        vertices.clear();
        indices.clear();
        for (const TextVertex& vertex : layout.Vertices()) {
            // Each three vertices in a row make a triangle, so the indices just count up.
            indices.push_back(static_cast<uint32_t>(indices.size()));
            vertices.push_back({{vertex.position.x, vertex.position.y, 0}, vertex.uv, vertex.color});
        }
    }
    const Affine toObject = Affine::From({}, {}, Vec3::One * Unit());
    list.Add(vertices, indices, transform->ToWorld() * toObject, SharedMaterial(), FontTexture());
}

}
