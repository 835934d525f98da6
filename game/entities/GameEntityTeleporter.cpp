/*
 * Moves props and single bodies to a free place near a wanted one. The thing is first lifted far
 * up, so that the search does not meet the thing itself, and its box is measured there. If the
 * wanted place is taken, boxes are swept towards it from several sides, and the shortest way back
 * wins, with a handicap for places outside the camera's areas. At last the root and all bodies are
 * carried along as one rigid whole, and a prop raises its event.
 */
#include "game/entities/GameEntityTeleporter.h"
#include "engine/physics/Joint.h"
#include "engine/rendering/DebugLines.h"
#include "framework/wiring/Bodies.h"
#include "framework/wiring/Loaders.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "framework/wiring/maths/MathAddons.h"
#include "game/camera/CameraFocusBoundsStorage.h"
#include "game/common/graphics/RendererBoundsInfo.h"

namespace game {

namespace {

// Both the height to which things are lifted and the length of a sweep, so what a hit's distance
// lacks of it is the shift away from the wanted place.
constexpr float farAway = 100;
constexpr float skin = 0.01f; ///< So far a box may be in something and still count as free.
// Half sizes never go below this, so that a flat or empty box still has some volume to query with.
constexpr Vec3 thinnest = Vec3::One * 0.001f;

struct Pose
{
    Vec3 position;
    Quat rotation;

    static Pose Of(const Transform& transform) { return {transform.Position(), transform.Rotation()}; }
    /// Where it is once it has been carried along from one pose to another.
    Pose Carried(const Pose& from, const Pose& to) const
    {
        // The turn that leads from one rotation to the other also swings the offset around the
        // waypoint: after half a turn about the vertical, a body that was 1 to the right of it is
        // 1 to the left.
        const Quat turn = to.rotation * from.rotation.Inverse();
        return {to.position + turn * (position - from.position), (turn * rotation).Normalized()};
    }
};

// All poses are read before anything moves, as bodies go along with the root and with each other.
std::vector<std::pair<Rigidbody*, Pose>> PosesOfBodies(GameEntity& entity)
{
    std::vector<std::pair<Rigidbody*, Pose>> poses;
    for (const Ref<Rigidbody>& body : entity.PhysicsInfo().Rigidbodies())
        if (body)
            poses.emplace_back(body, Pose::Of(*body->transform));
    return poses;
}

void Carry(GameEntity& entity, Transform& waypoint, const Pose& to)
{
    const Pose from = Pose::Of(waypoint);
    const auto bodies = PosesOfBodies(entity);
    // The root comes along even where it has no body, as the hashtags' functions hang on it.
    const Pose root = Pose::Of(*entity.transform).Carried(from, to);
    entity.transform->PositionAndRotation(root.position, root.rotation);
    waypoint.PositionAndRotation(to.position, to.rotation);
    // Each body is set from the pose that it had at the start, so one that has already come along
    // with the root or the waypoint is not moved twice.
    for (const auto& [body, before] : bodies) {
        const Pose after = before.Carried(from, to);
        TeleportPositionAndRotation(body, after.position, after.rotation);
    }
}

/// What tells how it lies: a root without a body stays as it is while the thing tumbles.
Transform& Trunk(GameEntity& entity)
{
    // A body on the root itself decides, however heavy the others are. Otherwise the heaviest
    // does, and the root only where there is no body.
    const Rigidbody* heaviest =
        entity.Get<Rigidbody>() ? nullptr : entity.PhysicsInfo().GetRigidbodyWithMaxMass();
    return heaviest ? *heaviest->transform : *entity.transform;
}

/// Upright, and turned to the nearest of so many degrees.
void StandUp(GameEntity& entity, float degrees)
{
    Transform& trunk = Trunk(entity);
    // In steps of 90, a yaw of 130 becomes 90 and one of 140 becomes 180. In steps of 1, hardly
    // more than the tilt is lost.
    const float yaw = std::round(trunk.Eulers().y / degrees) * degrees;
    Carry(entity, trunk, {trunk.Position(), Quat::Euler(0, yaw, 0)});
}

void MoveBody(Rigidbody& body, Vec3 position)
{
    // Set on the body and on its transform, so that both agree before the box is measured and the
    // search begins.
    body.Position(position);
    body.transform->Position(position);
}

/// A box that looks for a place.
struct Probe
{
    Vec3 centre, extents;
    Quat orientation;
    QueryOptions options;

    bool IsFreeAt(Vec3 place) const
    {
        // Half sizes of 0.5 shrink to 0.49 and are doubled to a full size of 0.98, so a box that
        // merely rests on a floor is free.
        return !Physics::AnyInBox(place, Max(extents - Vec3::One * skin, thinnest) * 2, orientation, options);
    }
    // Starts a skin further out than the shift is reckoned from. The place thus ends 0.01 inside
    // what the sweep met, which is just what the test for a free place lets pass.
    Vec3 StartFor(Vec3 direction) const { return centre - direction * (farAway + skin); }
    /// Of all that it meets on its way in from far away, the last before which it is free. The first alone
    /// would be the roof or the outside of a wall.
    Hit Sweep(Vec3 direction) const
    {
        const Vec3 start = StartFor(direction);
        const std::vector<Hit> hits =
            Physics::BoxCastAll(start, extents * 2, orientation, direction, farAway, options);
        // Searching from the back needs the hits in order from near to far. If a sweep downwards
        // meets a roof at 95, a table at 98 and a floor at 99, and the table fills the place on
        // the floor, the answer is the hit at 98.
        const auto last = std::find_if(hits.rbegin(), hits.rend(),
            [&](const Hit& hit) { return IsFreeAt(start + direction * hit.distance); });
        return last == hits.rend() ? Hit() : *last;
    }
};

void ShowSweep(size_t number, const Probe& probe, Vec3 direction, const Hit& hit, float compared)
{
    Log::Info(hit.collider->object,
        "No.{0} safe position box cast hit {1}, dir = {2:0.0}, point = {3:f2}, distance = {4}, "
        "offset = {5}, offsetForCompare = {6}, rigidbody = {7}",
        number, HierarchyName(hit.collider->transform), direction, hit.point, hit.distance,
        farAway - hit.distance, compared, hit.body);
    DebugLines::Line(probe.StartFor(direction), hit.point, Color{1, 1, 0, 1});
}

void ShowResult(Vec3 target, Vec3 shift)
{
    for (Vec3 axis : {Vec3::Up, Vec3::Down, Vec3::Left, Vec3::Right, Vec3::Forward, Vec3::Back})
        DebugLines::Ray(target + shift, axis, Color{0, 1, 0, 1});
    Log::Info({}, "Best safe position = {0:f2} (targetPos = {1:f2}), offset = {2}, offsetVector = {3:0.00}",
        target + shift, target, shift.Length(), shift);
}

}

bool CameraBoundsChecker::CheckIsInCameraBounds(Bounds& boundsToCheck, Quat orientation) const
{
    // Turns the caller's own box, so hand over one that is not needed afterwards. Where there are
    // no areas, every box passes.
    boundsToCheck = BoundsUtility::RotateBounds(boundsToCheck, orientation);
    const std::vector<Bounds>& areas = CameraFocusBoundsStorage::AllBounds();
    return areas.empty() || std::ranges::any_of(areas, [&](const Bounds& area) {
        return GetModifiedBounds(area).Overlaps(boundsToCheck);
    });
}

Bounds CameraBoundsChecker::GetModifiedBounds(Bounds bounds) const
{
    bounds.Grow(boundsSizeOffset);
    // The two corners move separately after the growing, so an area can be stretched to one side:
    // a maximum offset of (0, 1, 0) raises only its top.
    return Bounds::FromMinMax(bounds.Min() + boundsMinOffset, bounds.Max() + boundsMaxOffset);
}

void CameraBoundsChecker::DrawGizmos() const
{
    if (enabled)
        for (const Bounds& area : CameraFocusBoundsStorage::AllBounds())
            DebugLines::Box(GetModifiedBounds(area), Color{0.5f, 0.5f, 0.5f, 1});
}

GameEntityTeleporter* GameEntityTeleporter::Instance()
{
    static DataAssetResourcesLoader<GameEntityTeleporter> loader{"game_entity_teleporter"};
    return loader.Object();
}

void GameEntityTeleporter::TeleportGameEntity(
    GameEntity* gameEntity, Vec3 targetBottomPosition, Reason reason) const
{
    TeleportGameEntity(gameEntity, targetBottomPosition, Quat::Identity, reason);
}

void GameEntityTeleporter::TeleportGameEntity(
    GameEntity* gameEntity, Vec3 targetBottomPosition, Quat orientation, Reason reason) const
{
    if (!gameEntity)
        return;
    PositionTeleportEntityFarAwayToPreventSelfIntersection(gameEntity);
    Transform* root = gameEntity->transform;
    bool fits = true;
    // Measures the prop anew at each call, as it may have been stood up since the last one.
    const auto search = [&] {
        const Bounds bounds = gameEntity->GetBoundsSafely();
        // Turns the wanted bottom into a wanted root. With the lifted root at 100.5 and its bottom
        // at 100, a bottom wanted at 2 puts the root at 2.5; the height of the lift cancels out.
        const Vec3 target =
            targetBottomPosition + (root->Position() - BoundsUtility::GetBottomCenter(bounds));
        const Vec3 found = GetSafeTeleportPosition(bounds, root, target, orientation);
        Bounds place{bounds.center + found - root->Position(), bounds.extents};
        // A target that needed no shift is accepted even outside the camera's areas.
        fits = found == target || !cameraBoundsChecker.enabled ||
            cameraBoundsChecker.CheckIsInCameraBounds(place, orientation);
        return found;
    };
    Vec3 safe = search();
    // A bed that has tumbled may be too tall for the attic, and would end on the roof. Square to the walls it
    // needs least room.
    for (const float degrees : {1.0f, 90.0f})
        if (!fits) {
            // The first round levels the prop and nearly keeps its heading, and the second squares
            // it to quarter turns. The prop itself is turned, so the second builds on the first.
            StandUp(*gameEntity, degrees);
            safe = search();
        }
    if (!fits) {
        // There is at least one area here, since without any the check would have passed. The
        // place found from its floor is taken whether it fits or not.
        targetBottomPosition = BoundsUtility::GetBottomCenter(CameraFocusBoundsStorage::AllBounds().front());
        safe = search();
    }
    // The root's rotation is read only now, so that it includes any standing up, and the wanted
    // orientation comes on top.
    InstantMoveGameEntity(gameEntity, root, safe, root->Rotation() * orientation, reason);
    if (logInfo)
        Log::Info(gameEntity, "Teleport {0} to {1:f1} (targetBottomPos = {2:f1}).", *gameEntity, safe,
            targetBottomPosition);
}

void GameEntityTeleporter::TeleportGameEntity(
    Rigidbody* entityRigidbody, Vec3 rigidbodyPosition, Quat rigidbodyRotation, Reason reason) const
{
    GameEntity* entity = GameEntity::GetFrom(entityRigidbody);
    if (!entity) {
        Log::Warning(entityRigidbody, "Cannot get GameEntity from {0}!", Ref(entityRigidbody));
        return;
    }
    PositionTeleportEntityFarAwayToPreventSelfIntersection(entity);
    Transform* waypoint = entityRigidbody->transform;
    // The box was measured as the prop lies now, so the search needs only the turn from there to
    // the wanted rotation. The move itself gets the wanted rotation in full.
    const Quat orientation = MathAddons::QuaternionFromToRotation(waypoint->Rotation(), rigidbodyRotation);
    const Vec3 safe =
        GetSafeTeleportPosition(entity->GetBoundsSafely(), waypoint, rigidbodyPosition, orientation);
    InstantMoveGameEntity(entity, waypoint, safe, rigidbodyRotation, reason);
    if (logInfo)
        Log::Info(entity,
            "Teleport {0} by {1} ({2}) to {3:f1} (targetPos = {4:f1}, targetRot = {5:f1}), "
            "orientation = {6:f1}.",
            *entity, "entityRigidbody", *entityRigidbody, safe, rigidbodyPosition, rigidbodyRotation.Eulers(),
            orientation.Eulers());
}

void GameEntityTeleporter::TeleportSingleRigidbody(Rigidbody* rigidbody, Vec3 position, Quat rotation) const
{
    if (!rigidbody)
        return;
    PositionTeleportRigidbodyFarAwayToPreventSelfIntersection(rigidbody);
    const Quat orientation = MathAddons::QuaternionFromToRotation(rigidbody->Rotation(), rotation);
    Bounds bounds = ObjectPhysicsInfo(rigidbody->transform).GetColliderBounds(true);
    // No size means that there was no collider to measure, so the renderers give the box.
    if (bounds.Size() == Vec3::Zero)
        bounds = RendererBoundsInfo(rigidbody->transform).GetBounds();
    TeleportPositionAndRotation(
        rigidbody, GetSafeTeleportPosition(bounds, rigidbody->transform, position, orientation), rotation);
    if (rigidbody->Get<Joint>())
        Log::Warning(rigidbody, "{0} has Joint, teleport may cause physics glitch!", *rigidbody);
}

Vec3 GameEntityTeleporter::GetSafeTeleportPosition(
    const Bounds& localBounds, Vec3 position, Quat orientation) const
{
    return GetSafeTeleportPosition(localBounds, defaultSafeCheckMask, position, orientation);
}

Vec3 GameEntityTeleporter::GetSafeTeleportPosition(
    const Bounds& localBounds, LayerMask safeCheckMask, Vec3 position, Quat orientation) const
{
    const Probe probe{position + orientation * localBounds.center, Max(localBounds.extents, thinnest),
        orientation, {.mask = safeCheckMask}};
    if (probe.IsFreeAt(probe.centre))
        return position;

    float best = Unlimited;
    Vec3 bestShift;
    const auto tryWay = [&](size_t i, Vec3 way) {
        const Vec3 direction = way.Normalized();
        const Hit hit = direction == Vec3::Zero ? Hit() : probe.Sweep(direction);
        // Either nothing was met on this way, or nowhere along it was there room.
        if (!hit)
            return;
        // A sweep downwards that hits at 97 gives 3, and the shift against its direction is 3
        // upwards.
        float compared = farAway - hit.distance;
        const Vec3 shift = direction * -compared;
        Bounds place{probe.centre + shift, probe.extents};
        if (cameraBoundsChecker.enabled && !cameraBoundsChecker.CheckIsInCameraBounds(place, orientation)) {
            // A handicap and no ban: if it were 50, a place outside at a distance of 2 would count
            // as 52 and lose to one inside at 10, but still win where there is no other.
            compared += bonusBoxCastOffsetIfFailedCheck;
            if (logInfo)
                Log::Info({}, "No.{0} failed camera bounds check. offsetForCompare + {1} = {2}", i,
                    bonusBoxCastOffsetIfFailedCheck, compared);
        }
        if (compared < best)
            std::tie(best, bestShift) = std::pair(compared, shift);
        if (logInfo && best > boxCastIdealOffset)
            ShowSweep(i, probe, direction, hit, compared);
    };
    size_t tried = 0;
    // Stops at the first way that is short enough, so the order of the directions decides between
    // several good ones.
    for (; tried < boxCastDirs.size() && best > boxCastIdealOffset; ++tried)
        tryWay(tried, boxCastDirs[tried]);
    // In a furnished corner all of those may end outside. The way from the middle of the room is left.
    if (cameraBoundsChecker.enabled && best != Unlimited && best > bonusBoxCastOffsetIfFailedCheck)
        for (const Bounds& area : CameraFocusBoundsStorage::AllBounds())
            tryWay(tried++, probe.centre - area.center);

    // The caller gets a position in this case too, and only the log tells the difference.
    if (best == Unlimited)
        Log::Info("Failed to find a safe position by box cast.");
    else if (logInfo)
        ShowResult(position, bestShift);
    return position + bestShift;
}

Vec3 GameEntityTeleporter::GetSafeTeleportPosition(
    const Bounds& worldBounds, const Transform* waypoint, Vec3 waypointPosition, Quat orientation) const
{
    if (!waypoint)
        return waypointPosition;
    const Pose from = Pose::Of(*waypoint), to{waypointPosition, from.rotation * orientation};
    // Where the centre of the box comes to lie when the waypoint goes exactly where it is wanted,
    // as the two seldom coincide.
    const Vec3 centre = Pose{worldBounds.center, {}}.Carried(from, to).position;
    // The search runs for the centre, and only its shift is passed on: if the centre should be at
    // height 1 and is free at 3, the waypoint goes 2 higher than asked.
    return waypointPosition +
        (GetSafeTeleportPosition({{}, worldBounds.extents}, centre, orientation) - centre);
}

void GameEntityTeleporter::InstantMoveGameEntity(
    GameEntity* gameEntity, Transform* waypoint, Vec3 waypointPosition, Quat waypointRotation, Reason reason)
{
    if (!gameEntity || !waypoint)
        return;
    Carry(*gameEntity, *waypoint, {waypointPosition, waypointRotation});
    gameEntity->OnTeleported(reason);
}

void GameEntityTeleporter::PositionTeleportEntityFarAwayToPreventSelfIntersection(GameEntity* entity)
{
    if (!entity)
        return;
    const auto bodies = PosesOfBodies(*entity);
    entity->transform->Position(entity->transform->Position() + Vec3::Up * farAway);
    // Uses the heights from before the root was lifted. A body below the root has gone up by 100
    // with it, and another 100 on top of that would make 200.
    for (const auto& [body, before] : bodies)
        MoveBody(*body, before.position + Vec3::Up * farAway);
}

void GameEntityTeleporter::PositionTeleportRigidbodyFarAwayToPreventSelfIntersection(Rigidbody* rigidbody)
{
    if (rigidbody)
        MoveBody(*rigidbody, rigidbody->transform->Position() + Vec3::Up * farAway);
}

/// Toolbox: Shows developers the areas in which the teleporter prefers to put things.
class GameEntityTeleporterGizmosDrawer : public Component
{
public:
    void OnAfterFrame() override
    {
        if (DebugLines::areShown)
            GameEntityTeleporter::Instance()->DrawGizmos();
    }

    DESCRIBE(GameEntityTeleporterGizmosDrawer, Component, ())
};

}
