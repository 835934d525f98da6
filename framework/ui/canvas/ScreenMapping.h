#pragma once
#include "engine/ui/canvas/Canvas.h"
#include "framework/wiring/Getters.h"

namespace framework {

/// Base of marks on a canvas that show where something is on the screen.
class MapPositionToRectTransformBase : public Component
{
public:
    using Requires = Classes<RectTransform>;

    Vec2 defaultAnchoredPosition{999999, 999999}; ///< While there is nothing to show.
    bool limitToScreen = false;
    float bleedLeft = 0, bleedRight = 0, bleedTop = 0, bleedBottom = 0; ///< Left free at the edges.

    /// Whether the point lies outside the rectangle around the mark.
    bool OutOfSight() const { return outOfSight; }

    void OnAfterFrame() override;

protected:
    virtual bool HasTarget() const = 0;
    virtual Vec2 TargetScreenPosition() const = 0;

private:
    std::optional<Vec2> FindPlace();
    Vec2 LimitToScreen(Vec2 place, const RectTransform& area, const Camera* viewer) const;

    ComponentGetter<Canvas> canvasGetter;
    bool outOfSight = false;

    DESCRIBE(MapPositionToRectTransformBase, Component,
        (defaultAnchoredPosition, limitToScreen, bleedLeft, bleedRight, bleedTop, bleedBottom), (OutOfSight))
};

/// Marks a place of the world.
class MapPositionToRectTransform : public MapPositionToRectTransformBase
{
public:
    Ref<Camera> sourceCamera; ///< The main one, if none is named.
    Ref<Transform> waypoint;

    Camera* SourceCamera() const { return sourceCamera ? sourceCamera.Get() : Camera::Main(); }
    void SourceCamera(Camera* value) { sourceCamera = value; }
    Transform* Waypoint() const { return waypoint; }
    void Waypoint(Transform* value) { waypoint = value; }

protected:
    bool HasTarget() const override { return waypoint && SourceCamera(); }
    Vec2 TargetScreenPosition() const override;

    DESCRIBE(MapPositionToRectTransform, MapPositionToRectTransformBase, (sourceCamera, waypoint),
        ((void(Camera*))SourceCamera, (void(Transform*))Waypoint))
};

}
