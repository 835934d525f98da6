#pragma once
#include "engine/rendering/draw/RenderTarget.h"

namespace engine {

/// Temporary colour render targets, kept by their size, as screens and photos have different ones.
class RenderTargetPool
{
public:
    /// Those of different numbers are different targets.
    static RenderTarget& Of(int width, int height, int number);
    static void Release();
};

}
