/*
 * Keeps marks on a canvas over things seen on the screen. After each frame the base asks its
 * subclass for a screen point, turns it into the local space of the mark's parent, and moves the
 * mark there or back to its default position. The last class does without a canvas and carries an
 * object from one camera's view into another's.
 */
#include "framework/ui/canvas/ScreenMapping.h"
#include "engine/input/Input.h"

namespace framework {

void MapPositionToRectTransformBase::OnAfterFrame()
{
    if (const std::optional<Vec2> place = FindPlace())
        transform->LocalPosition({place->x, place->y, 0});
    else
        static_cast<RectTransform*>(transform)->AnchoredPosition(defaultAnchoredPosition);
}

std::optional<Vec2> MapPositionToRectTransformBase::FindPlace()
{
    // The parent's space is used because OnAfterFrame writes the result as a local position.
    // HasTarget must pass before TargetScreenPosition is called, which reads the waypoint and
    // camera unchecked.
    const auto* area = transform->Parent() ? transform->Parent()->As<RectTransform>() : nullptr;
    Canvas* canvas = canvasGetter.GetComponentInParent(this);
    if (!area || !canvas || !HasTarget())
        return std::nullopt;
    const Camera* viewer = canvas->Root().Viewer();
    const Vec2 point = TargetScreenPosition();
    const std::optional<Vec2> place = ScreenPointToLocal(*area, point, viewer);
    if (!place)
        return std::nullopt;
    // Measured on the raw point, before any limiting, so a mark held on the screen can still
    // report out of sight. The early returns leave the last answer standing.
    outOfSight = !ContainsScreenPoint(*area, point, viewer);
    return limitToScreen ? LimitToScreen(*place, *area, viewer) : place;
}

Vec2 MapPositionToRectTransformBase::LimitToScreen(
    Vec2 place, const RectTransform& area, const Camera* viewer) const
{
    const Camera* camera = Camera::Main();
    if (!camera)
        return place;
    const Rect screen = camera->PixelRect();
    const auto low = ScreenPointToLocal(area, {screen.x, screen.y}, viewer);
    const auto high = ScreenPointToLocal(area, {screen.x + screen.width, screen.y + screen.height}, viewer);
    if (!low || !high)
        return place;
    // With corners at -400 and 400 and bleeds of 20, an x of 500 becomes 380.
    return {Clamp(place.x, low->x + bleedLeft, high->x - bleedRight),
        Clamp(place.y, low->y + bleedBottom, high->y - bleedTop)};
}

Vec2 MapPositionToRectTransform::TargetScreenPosition() const
{
    const Vec3 point = SourceCamera()->WorldToScreen(waypoint->Position());
    return {point.x, point.y};
}

/// Toolbox: Stays at the mouse.
class MapMousePositionToRectTransform : public MapPositionToRectTransformBase
{
    bool HasTarget() const override { return true; }
    Vec2 TargetScreenPosition() const override { return Input::MousePosition(); }

    DESCRIBE(MapMousePositionToRectTransform, MapPositionToRectTransformBase, ())
};

/// Toolbox: Stands before one camera where another camera sees its waypoint.
class MapPositionBetweenCameras : public Component
{
public:
    Ref<Camera> sourceCamera; ///< The main one, if none is named.
    Ref<Camera> destCamera;   ///< The one above this object, if none is named.
    Ref<Transform> waypoint;

    void OnStart() override
    {
        if (!sourceCamera)
            sourceCamera = Camera::Main();
        if (!destCamera)
            destCamera = GetAbove<Camera>();
        // Measured once, so the object keeps this depth before the destination camera wherever the
        // waypoint goes.
        if (destCamera)
            zDepth = destCamera->WorldToLocal(transform->Position()).z;
    }
    void OnAfterFrame() override
    {
        if (!sourceCamera || !destCamera || !waypoint)
            return;
        Vec3 point = sourceCamera->WorldToScreen(waypoint->Position());
        // Only points in front of the source camera get the kept depth; the others keep their own.
        if (point.z > 0)
            point.z = zDepth;
        transform->Position(destCamera->ScreenToWorld(point));
    }

private:
    float zDepth = 0;

    DESCRIBE(MapPositionBetweenCameras, Component, (sourceCamera, destCamera, waypoint))
};

}
