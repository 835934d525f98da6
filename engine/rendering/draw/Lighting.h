#pragma once
#include "engine/rendering/draw/View.h"

namespace engine {

class Light;

/// The lights of the view that is being drawn, as shaders take them, and the shadows that they throw.
class Lighting
{
public:
    /// Chooses the lights that can be seen in the view.
    static void Begin(const View& view);
    /// Draws the shadow maps for what stands in the box.
    static void DrawShadows(const View& view, const std::optional<Bounds>& around);
    static void Upload(const View& view);

    /// Packs the strongest lamps at a box that shine on its layer: eight numbers of a byte, and how many they
    /// are.
    static void Choose(const Bounds& box, int layer, std::array<uint32_t, 4>& bits);

    /// Hands over what holds for the view alone.
    static void UploadFrame();
    /// What shines back from glossy things is worked out anew from the sky.
    static void InvalidateSky() { isSkyKnown = false; }
    static void Release();

private:
    static void MirrorSky(const class Environment* around);
    static inline bool isSkyKnown = false;
};

}
