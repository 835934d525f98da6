/*
 * While the select button is held, turns the stick into a choice among points in the scene, and
 * raises an event when that choice changes. OnFrame reads button and stick, PointedAt compares the
 * stick with where the waypoints appear on screen around the middle one, and the SelectedWaypoint
 * setter stores the result and tells the listeners. Letting go of the button leaves the last
 * choice standing.
 */
#include "engine/rendering/Camera.h"
#include "framework/input/Vinput.h"
#include "framework/values/Ranges.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/Events.h"
#include "game/Game.h"

namespace game {

/// Toolbox: A radial menu of points in the scene: while a button is held, the stick chooses the one that it
/// points at.
class ScreenDirObjectSelector : public Component
{
public:
    std::vector<Ref<Transform>> waypoints;
    Ref<Transform> defaultWaypoint;                    ///< The middle; none: its own place.
    ClampRangeFloat blankScreenDirRange{{0.1f, 0.7f}}; ///< A push of such a length changes nothing.
    Ref<BoolBehaviour> isSelecting;
    std::string selectButtonName = "Select", horizontalAxisName = "Horizontal", verticalAxisName = "Vertical";
    IntEvent onSelected; ///< With its place in the list, or -1.

    Transform* DefaultWaypoint() const { return defaultWaypoint ? defaultWaypoint.Get() : transform; }
    Transform* SelectedWaypoint() const { return selectedWaypoint; }
    // The new value is stored before the event goes out, so listeners can already read it. A
    // waypoint that isn't in the list is reported as -1, like none.
    void SelectedWaypoint(Transform* value)
    {
        if (std::exchange(selectedWaypoint, value) == value)
            return;
        const auto place = std::find(waypoints.begin(), waypoints.end(), value);
        onSelected.Raise(
            value && place != waypoints.end() ? static_cast<int>(place - waypoints.begin()) : -1);
    }

    void OnFrame() override
    {
        NumberBehaviour::Set(isSelecting, Vinput::GetButton(selectButtonName), object);
        if (!isSelecting->Value() || !Camera::Main())
            return;
        const Vec2 stick = Vinput::GetAxis2D(horizontalAxisName, verticalAxisName, true);
        // With the default range a push of 0.7 or more chooses, one below 0.1 returns to the
        // middle, and one of 0.5 keeps what is chosen.
        if (Transform* pointedAt = stick.Length() >= blankScreenDirRange.max ? PointedAt(stick) : nullptr)
            SelectedWaypoint(pointedAt);
        else if (!selectedWaypoint || stick.Length() < blankScreenDirRange.min)
            SelectedWaypoint(DefaultWaypoint());
    }

private:
    Transform* PointedAt(Vec2 stick) const
    {
        const Camera& camera = *Camera::Main();
        const Vec3 middle = camera.WorldToScreen(DefaultWaypoint()->Position());
        Transform* best = nullptr;
        float least = Unlimited;
        for (Transform* waypoint : waypoints) {
            const Vec3 offset = waypoint ? camera.WorldToScreen(waypoint->Position()) - middle : Vec3::Zero,
                       way{offset.x, offset.y, 0};
            // A missing waypoint, or one that appears exactly at the middle, has no direction and
            // is passed over. Of equal angles the earlier in the list wins.
            if (const float angle = Angle(way, Vec3{stick.x, stick.y, 0}); way != Vec3::Zero && angle < least)
            {
                least = angle;
                best = waypoint;
            }
        }
        return best;
    }

    Ref<Transform> selectedWaypoint;

    DESCRIBE(ScreenDirObjectSelector, Component,
        (waypoints, defaultWaypoint, blankScreenDirRange, isSelecting, selectButtonName, horizontalAxisName,
            verticalAxisName, onSelected),
        ((void(Transform*))SelectedWaypoint))
};

}
