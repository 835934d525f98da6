#pragma once

namespace engine {

/// Perlin noise over a plane, 0 to 1, and 0.5 at whole coordinates. The same on every machine.
float PerlinNoise(double x, double y);

} // namespace engine
