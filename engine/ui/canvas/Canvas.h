#pragma once
#include "engine/core/RectTransform.h"
#include "engine/rendering/Camera.h"

namespace engine {

class CanvasTree;

enum class CanvasMode
{
    Overlay, ///< Over everything, one world unit a pixel from the lower left of the screen.
    Camera,  ///< Fills the view of its camera, at a distance.
    World    ///< Stands in the world like any other thing.
};
DESCRIBE_ENUM(CanvasMode, Overlay, Camera, World)

/// What the graphics below it are painted on. The topmost one of a tree paints all of it; one further down
/// only switches its own part on and off.
class Canvas : public Component
{
public:
    using Requires = Classes<RectTransform>;

    CanvasMode mode = CanvasMode::Overlay;
    Ref<engine::Camera> camera;
    float planeDistance = 100;
    int sortingOrder = 0; ///< Among canvases of a kind; the higher one covers the lower.

    Canvas();
    ~Canvas() override;

    CanvasMode Mode() const { return mode; }
    void Mode(CanvasMode value);
    /// None in Overlay mode, whatever is set.
    engine::Camera* Camera() const;
    void Camera(engine::Camera* value);
    float PlaneDistance() const { return planeDistance; }
    void PlaneDistance(float value);
    int SortingOrder() const { return sortingOrder; }
    void SortingOrder(int value) { sortingOrder = value; }

    /// Pixels per unit of the canvas.
    float ScaleFactor() const;
    /// What it covers of the screen.
    Rect PixelRect() const;

    /// The nearest canvas from an object upward, itself included; none without one.
    static Canvas* Above(const SceneObject& object);
    /// The one that paints: the topmost canvas above it, or itself.
    Canvas& Root();
    bool IsRoot() const;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

    // For the user interface itself.

    /// Fits the rectangle of a root canvas to its screen or camera, as they are now.
    void Place();
    /// As it is drawn: a Camera canvas without a camera is an Overlay.
    CanvasMode DrawnMode() const;
    /// The camera through which it is seen, or none for an Overlay.
    engine::Camera* Viewer() const;
    CanvasTree& Tree() { return *tree; }
    /// What runs through a point of the screen into the canvas, in the world.
    Ray RayAt(Vec2 screenPoint) const;
    /// The root canvases that are on, in the order in which they are painted.
    static const std::vector<Canvas*>& InOrder();
    /// The list of objects that the canvas above this one paints is out of date.
    static void MarkTree(const SceneObject& object);

private:
    std::unique_ptr<CanvasTree> tree;

    DESCRIBE(Canvas, Component, (mode, camera, planeDistance, sortingOrder),
        ((void(CanvasMode))Mode, (void(engine::Camera*))Camera, (void(float))PlaneDistance,
            (void(int))SortingOrder))
};

/// Where a point of the screen lies on a rectangle's plane, in its own space; none if the camera's ray misses
/// the plane. Without a camera the rectangle belongs to an Overlay.
std::optional<Vec2> ScreenPointToLocal(
    const RectTransform& rect, Vec2 screenPoint, const Camera* camera = nullptr);
bool ContainsScreenPoint(const RectTransform& rect, Vec2 screenPoint, const Camera* camera = nullptr);
/// The box around a canvas's element on the screen, in pixels.
Rect ScreenRectOf(const RectTransform& rect);

}
