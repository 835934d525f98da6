#pragma once
#include "game/entities/GameEntity.h"

namespace game {

/// Tells whether a place can be seen, by the areas on which the camera focuses.
class CameraBoundsChecker
{
public:
    bool enabled = true;
    Vec3 boundsSizeOffset, boundsMinOffset, boundsMaxOffset; ///< Reshape each area.

    /// The box becomes the one around itself when turned. True where there is no area.
    bool CheckIsInCameraBounds(Bounds& boundsToCheck, Quat orientation) const;
    Bounds GetModifiedBounds(Bounds bounds) const;
    void DrawGizmos() const;

    DESCRIBE(CameraBoundsChecker, void, (enabled, boundsSizeOffset, boundsMinOffset, boundsMaxOffset))
};

/// Puts props elsewhere: where they are wanted if there is room, or else at the nearest free place that a box
/// cast from outside finds.
class GameEntityTeleporter : public DataAsset
{
public:
    using Reason = TeleportReason;

    LayerMask defaultSafeCheckMask{~0u};
    /// Tried in this order; each comes from the opposite side.
    std::vector<Vec3> boxCastDirs{Vec3::Down, Vec3::Left, Vec3::Forward, Vec3::Right, Vec3::Back,
        {-0.5f, -0.5f, 0.5f}, {-0.5f, -0.5f, -0.5f}, {0.5f, -0.5f, 0.5f}, {0.5f, -0.5f, -0.5f}};
    float boxCastIdealOffset = 0.25f; ///< A place as near as this ends the search.
    CameraBoundsChecker cameraBoundsChecker;
    float bonusBoxCastOffsetIfFailedCheck = 5; ///< A place out of view counts as so much further off.
    bool logInfo = false;

    /// Never none.
    static GameEntityTeleporter* Instance();

    /// Stands the middle of the prop's bottom on a point.
    void TeleportGameEntity(GameEntity* gameEntity, Vec3 targetBottomPosition, Reason reason) const;
    /// The same, turning it further by the orientation.
    void TeleportGameEntity(
        GameEntity* gameEntity, Vec3 targetBottomPosition, Quat orientation, Reason reason) const;
    /// Moves the whole prop so that this one of its bodies gets the pose.
    void TeleportGameEntity(
        Rigidbody* entityRigidbody, Vec3 rigidbodyPosition, Quat rigidbodyRotation, Reason reason) const;
    /// For a body that is no prop.
    void TeleportSingleRigidbody(Rigidbody* rigidbody, Vec3 position, Quat rotation) const;

    /// The nearest position at which a box, whose centre is relative to that position, is in nothing.
    Vec3 GetSafeTeleportPosition(const Bounds& localBounds, Vec3 position, Quat orientation) const;
    Vec3 GetSafeTeleportPosition(
        const Bounds& localBounds, LayerMask safeCheckMask, Vec3 position, Quat orientation) const;
    /// Where a waypoint must go for the box that moves with it to be in nothing.
    Vec3 GetSafeTeleportPosition(
        const Bounds& worldBounds, const Transform* waypoint, Vec3 waypointPosition, Quat orientation) const;

    /// Without a search: the waypoint gets the pose, and all bodies keep theirs relative to it.
    static void InstantMoveGameEntity(GameEntity* gameEntity, Transform* waypoint, Vec3 waypointPosition,
        Quat waypointRotation, Reason reason);
    // Lift a thing out of the way of its own search. Nothing brings it down but the move that follows.
    static void PositionTeleportEntityFarAwayToPreventSelfIntersection(GameEntity* entity);
    static void PositionTeleportRigidbodyFarAwayToPreventSelfIntersection(Rigidbody* rigidbody);

    void DrawGizmos() const { cameraBoundsChecker.DrawGizmos(); }

    DESCRIBE(GameEntityTeleporter, DataAsset,
        (defaultSafeCheckMask, boxCastDirs, boxCastIdealOffset, cameraBoundsChecker,
            bonusBoxCastOffsetIfFailedCheck, logInfo))
};

}
