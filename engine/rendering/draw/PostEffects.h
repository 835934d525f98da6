#pragma once
#include "engine/rendering/draw/RenderTarget.h"
#include "engine/rendering/draw/View.h"

namespace engine {

/// What volumes do to a picture after a camera drew it.
class PostEffects
{
public:
    /// The part is in pixels, from the lower left.
    static void Draw(RenderTarget& picture, const View& view, int x, int y, int width, int height);
};

}
