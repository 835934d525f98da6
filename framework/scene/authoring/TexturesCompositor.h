#pragma once
#include "engine/rendering/Texture.h"
#include "framework/Framework.h"

namespace framework {

/// Toolbox: Joins the colours of one picture and the opacity of another.
class TexturesCompositor : public DataAsset
{
public:
    Ref<Texture2D> rgb, alpha;

    /// A new picture of the first one's size; none if the second has fewer pixels.
    Texture2D* Composite() const
    {
        if (!rgb || !alpha)
            return nullptr;
        std::vector<Color32> pixels = rgb->Pixels();
        const std::vector<Color32> opacities = alpha->Pixels();
        if (opacities.size() < pixels.size())
            return nullptr;
        for (size_t i = 0; i < pixels.size(); ++i)
            pixels[i].a = opacities[i].a;
        Texture2D* joined = Texture2D::Make(rgb->Width(), rgb->Height(), true, true);
        joined->Pixels(pixels);
        joined->Apply();
        return joined;
    }

    DESCRIBE(TexturesCompositor, DataAsset, (rgb, alpha), (Composite))
};

}
