#pragma once
#include "engine/maths/Affine.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Material.h"

namespace engine {

struct UiVertex
{
    Vec3 position; ///< In the canvas's space.
    Vec2 uv;
    Color32 color;
};

/// Triangles with one material and texture, drawn as one.
struct UiBatch
{
    Ref<Material> material;   ///< None: the plain one.
    Ref<Texture> texture;     ///< None: white, or the material's own.
    std::optional<Rect> clip; ///< In the canvas's space.
    uint32_t firstIndex = 0, indexCount = 0;
};

/// What a canvas shows: finished triangles, in order.
struct CanvasDrawing
{
    enum class Mode
    {
        Overlay, ///< One unit is a pixel, from the lower left of the screen.
        Camera,
        World
    };

    Mode mode = Mode::Overlay;
    Ref<engine::Camera> camera; ///< Of mode Camera; in mode World every camera that sees the layer draws it.
    Ref<SceneObject> object;    ///< That shows it.
    int order = 0;
    Affine toWorld;
    int layer = 5;
    std::vector<UiVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<UiBatch> batches;
};

/// Takes the finished triangles of the user interface, frame by frame.
class Canvases
{
public:
    /// Shows it in this frame. The caller keeps the drawing until the frame is over.
    static void Submit(const CanvasDrawing* drawing);
    /// Above everything else, in the order of the calls.
    static void SubmitOnTop(const CanvasDrawing* drawing);
};

/// The letters of all fonts in one texture, white with alpha. It grows as texts need it, so ask every frame.
Texture* FontTexture();
/// For the drawing code: brings it up to date.
void UpdateFontTexture();

}
