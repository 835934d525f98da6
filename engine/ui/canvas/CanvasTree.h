// What a root canvas shows: a list of the objects below it in the order of painting, kept from frame to
// frame. Inside the user interface only.
#pragma once
#include "engine/rendering/Canvases.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/RectListener.h"
#include "engine/ui/events/Notifications.h"
#include "engine/ui/graphics/Graphic.h"

namespace engine {

class CanvasGroup;
class Mask;

class CanvasTree
{
public:
    explicit CanvasTree(Canvas& canvas) : canvas(canvas) {}

    /// Objects or the parts that it looks at have come, gone or moved in the order.
    void MarkObjects() { areObjectsStale = true; }
    /// Opacities have changed.
    void MarkGroups() { areGroupsStale = true; }

    /// Finds out what has changed, at the cost of a glance at each object.
    void Refresh();
    /// Tells whose size has changed. False when nobody had to hear.
    bool TellListeners();
    /// Makes the triangles of what has changed, and gives the whole to the renderer.
    void Draw();

    /// The topmost graphic under a ray that stops pointers, or none.
    Graphic* Hit(const Ray& ray) const;

private:
    static constexpr uint32_t none = UINT32_MAX;
    struct Node
    {
        SceneObject* object;
        RectTransform* rect;
        uint32_t end; ///< One after the last object below it.
        uint32_t parent;
        size_t componentCount;
        Affine toCanvas;
        Vec2 size, pivot;
        Rect area;   ///< The box around it on the canvas.
        bool isFlat; ///< Lies in the canvas's plane.
        bool isCut;  ///< What is below it isn't shown.
        bool blocksRays = true;
        bool hasChanged = true;

        Graphic* graphic = nullptr;
        const CanvasGroup* group = nullptr;
        const Mask* mask = nullptr;
        float alpha = 1;
        uint32_t clip = none;
        uint32_t firstVertex = 0, vertexCount = 0;
        uint32_t batch = 0;
        Rect drawn; ///< The box around its triangles.
    };
    struct Listener
    {
        Ref<Component> component;
        RectListener* listener;
        Vec2 size;
    };

    bool IsListCurrent() const;
    void Collect();
    void Collect(SceneObject& object, uint32_t parent);
    void LookAt(Component& component, Node& node);
    void Place(Node& node);
    void UpdateGroups();
    void UpdateClips();
    float PixelsPerUnit();

    void Write(Node& node);
    void MakeBatches();
    uint32_t BatchFor(const Node& node);

    Canvas& canvas;
    std::vector<Node> nodes;
    std::vector<Rect> clips;
    std::vector<Listener> listeners, formerListeners;
    struct Batch
    {
        UiBatch drawn;
        uint32_t clip;
        Rect area;
    };
    std::vector<Batch> batches;
    CanvasDrawing drawing;
    float worldPixelsPerUnit = 0;
    bool areObjectsStale = true;
    bool areGroupsStale = true;
    bool areClipsStale = true;
    bool areRangesStale = true;
    bool areBatchesStale = true;
};

}
