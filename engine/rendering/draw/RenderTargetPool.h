#pragma once
#include "engine/rendering/draw/RenderTarget.h"

namespace engine {

/// Temporary render targets, kept by their size, as screens and photos have different ones.
class RenderTargetPool
{
public:
    /// Those of different numbers are different targets; a number always stands for the same kind.
    static RenderTarget& Of(int width, int height, int number,
        RenderTarget::Kind kind = RenderTarget::Kind::Color, bool isHdr = false);
    static void Release();
};

}
