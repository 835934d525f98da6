#include "engine/ui/graphics/MeshEffect.h"

namespace engine {

/// Draws a line around a text or an image by repeating it all around itself. It belongs after the object's
/// other effects.
class Outline : public MeshEffect
{
public:
    Color color = Color::Black;
    float width = 4;
    bool usesOwnColor = false; ///< Makes the letters fatter instead, each in its own colour.

    void Change(std::vector<UiVertex>& vertices) override
    {
        // Wide lines need more copies to stay round.
        const size_t count = vertices.size(), copies = width > 2 ? 12 : 6;
        vertices.resize(count * (copies + 1));
        UiVertex* const own = vertices.data() + count * copies;
        std::copy_n(vertices.data(), count, own);
        for (size_t copy = 0; copy < copies; ++copy) {
            const float angle = 360 * Radians * float(copy) / float(copies);
            const Vec3 offset = Vec3{std::cos(angle), std::sin(angle), 0} * width;
            for (size_t i = 0; i < count; ++i)
                vertices[copy * count + i] = {own[i].position + offset, own[i].uv, ColorAround(own[i])};
        }
    }

private:
    Color32 ColorAround(const UiVertex& vertex) const
    {
        return usesOwnColor ? vertex.color : Color32(color.WithAlpha(color.a * vertex.color.a / 255));
    }

    DESCRIBE(Outline, MeshEffect, (color, width, usesOwnColor))
};

}
