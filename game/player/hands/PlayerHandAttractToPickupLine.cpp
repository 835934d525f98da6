/*
 * Each frame turns the sensor's nearest distance pair into a path of three points: the target, a
 * control point and the source. The control point comes from ControlPointSettings, which bends the
 * start of the line toward the arm's direction but limits how far it strays. Whether the line
 * shows is told separately, through lineVisible, so a hidden line may keep its old points.
 */
#include "engine/rendering/DebugLines.h"
#include "framework/motion/shapes/BezierPath.h"
#include "framework/values/Ranges.h"
#include "game/player/hands/RigidbodyAttacherAttachTrigger.h"
#include "game/props/sensing/SenseGameEntity.h"

namespace game {

/// Draws a bow from a hand to the prop that it is reaching for.
class PlayerHandAttractToPickupLine : public Component
{
public:
    using ActionType = RigidbodyAttacherAttachTrigger::ActionType;

    /// The farther the arm is stretched, the more the line starts in its direction.
    struct ControlPointSettings
    {
        Ref<Transform> handleDirOriginWaypoint; ///< The shoulder.
        float maxHandleToLineAngle = 50;
        float maxHandleLengthByLineLength = 0.8f;
        ClampRangeFloat controlStrengthFadeByHandleDirLength{{0.3f, 0.5f}};

        Vec3 GetControlPoint(bool logInfo, Vec3 lineSource, Vec3 lineTarget) const;

        DESCRIBE(ControlPointSettings, void,
            (handleDirOriginWaypoint, maxHandleToLineAngle, maxHandleLengthByLineLength,
                controlStrengthFadeByHandleDirLength))
    };

    Ref<SenseGameEntity> senseGameEntity;
    Ref<Transform> sourceWaypoint;
    ControlPointSettings controlPointSettings;
    Ref<BezierPathOfArrayPoints> bezierPath;
    float lineVisibleMinDistance = 0.2f;
    Ref<RigidbodyAttacherAttachTrigger> attachTrigger;
    std::vector<ActionType> visibleAttachTriggerActions{ActionType::Attach};
    Ref<BoolBehaviour> lineVisible;
    bool logInfo = false;

    void OnFrame() override
    {
        const SenseGameEntity::DistanceInfo* nearest =
            senseGameEntity ? senseGameEntity->NearestDistanceInfo() : nullptr;
        // Without a trigger the action doesn't matter; with one, an empty list of actions keeps
        // the line hidden.
        if (!nearest || !bezierPath ||
            (attachTrigger &&
                !std::ranges::count(visibleAttachTriggerActions, attachTrigger->CurrentAction())))
            return BoolBehaviour::Set(lineVisible, false);
        const Vec3 target = nearest->closestPointOnTarget;
        const Vec3 source = sourceWaypoint ? sourceWaypoint->Position() : nearest->closestPointOnSelf;
        bezierPath->points.assign(
            {target, controlPointSettings.GetControlPoint(logInfo, source, target), source});
        BoolBehaviour::Set(lineVisible, Distance(source, target) > lineVisibleMinDistance);
    }

private:
    DESCRIBE(PlayerHandAttractToPickupLine, Component,
        (senseGameEntity, sourceWaypoint, controlPointSettings, bezierPath, lineVisibleMinDistance,
            attachTrigger, visibleAttachTriggerActions, lineVisible, logInfo))
};

Vec3 PlayerHandAttractToPickupLine::ControlPointSettings::GetControlPoint(
    bool logInfo, Vec3 lineSource, Vec3 lineTarget) const
{
    const Vec3 line = lineTarget - lineSource;
    const Vec3 handle =
        handleDirOriginWaypoint ? lineSource - handleDirOriginWaypoint->Position() : Vec3::Zero;
    // A zero vector has no direction to normalize, so the middle of the line serves and the path
    // is straight.
    if (handle == Vec3::Zero || line == Vec3::Zero)
        return lineSource + line / 2;

    // An arm of 0.4 lies halfway through the default range of 0.3 to 0.5, so bend is 0.5 and the
    // direction halfway between line and arm.
    const float bend = controlStrengthFadeByHandleDirLength.InverseLerp(handle.Length());
    Vec3 direction = Slerp(line.Normalized(), handle.Normalized(), bend);
    const float angle = Angle(line, direction);
    // With a limit of 50, a direction 70 degrees off the line is turned back by 20.
    if (angle > maxHandleToLineAngle)
        direction = RotateToward(direction, line, angle - maxHandleToLineAngle, 0);
    // No farther than abreast of the line's middle.
    float length = line.Length() * maxHandleLengthByLineLength;
    // For a line of length 2 the default share allows 1.6. Straight along the line, along is 1 and
    // the cap 1; at 50 degrees it is about 0.64 and the cap about 1.56. At a right angle or
    // beyond, the point can't pass the middle, and there is nothing to cap.
    if (const float along = Dot(direction, line.Normalized()); along > 0)
        length = std::min(length, line.Length() / 2 / along);
    if (logInfo) {
        Log::Info({}, "dirByTargetOrCurve = {0:p1}, Angle between = {1:f1}", bend, angle);
        DebugLines::Ray(lineSource, direction * length);
    }
    return lineSource + direction * length;
}

}
