#pragma once
#include "engine/rendering/draw/Picture.h"

namespace engine {

/// Colour pictures to reckon in, kept by their size, as screens and photos have different ones.
class SparePictures
{
public:
    /// Those of different numbers are different pictures.
    static Picture& Of(int width, int height, int number);
    static void Forget();
};

}
