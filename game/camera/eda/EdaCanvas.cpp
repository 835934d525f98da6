/*
 * Finds spots on the surfaces inside the camera's focus boxes and puts generated objects on them.
 * A rebuild gathers the masks, casts a grid of rays through each box and keeps the hits that are
 * neither masked nor obstructed, noting which of them stand on level ground. GenerateFor then
 * filters and weighs a copy of these points and draws from it by chance. The list of masks is
 * shared by both halves: placed objects add theirs to it, so that later calls can keep away from
 * them.
 */
#include "game/camera/eda/EdaCanvas.h"
#include "engine/physics/Collider.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/DebugLines.h"
#include "framework/saves/random/WeightedRandomizer.h"
#include "framework/wiring/Singletons.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/camera/CameraFocusBoundsStorage.h"
#include "game/camera/eda/EdaGenerator.h"
#include "game/entities/GameEntityTeleporter.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/player/Player.h"

namespace game {

namespace {

// Only a threshold for a warning: by the time it is compared, the rays have been cast.
constexpr int mostRaysPerBox = 10000;
/// What is left of the weight of a spot in the mask of another thing, or before or behind it.
constexpr float whereItIsCrowded = 1e-4f;
/// Floor and walls lie exactly on the faces of a box: rays begin so far inside it, and end so far beyond.
constexpr float faceTolerance = 0.01f;

/// How far a ray that ends at a point of a box has come through it.
float WayInside(const Bounds& box, Vec3 end, Vec3 direction)
{
    // For each axis along which the ray moves, this takes the way back from its end to the face it
    // came in by; the shortest is the face it passed last on its way in. In a box from 0 to 4, a
    // ray straight down that ends at height 0 has come 4. An end that lies before the entry face
    // gives a negative way, which TryToAddCameraBoundsPoint drops.
    float way = Unlimited;
    for (int axis = 0; axis < 3; ++axis)
        if (std::abs(direction[axis]) > 1e-6f)
            way = std::min(
                way, (end[axis] - (direction[axis] > 0 ? box.Min() : box.Max())[axis]) / direction[axis]);
    return way;
}

/// Whether things at these places would hide each other from the player.
bool AreInLine(Vec3 one, Vec3 other)
{
    constexpr float width = 0.9f;
    const Camera* camera = Camera::Main();
    if (!camera)
        return false;
    const Vec3 eye = camera->transform->Position();
    // Measures how far the other thing is from the line of sight through the first, so it doesn't
    // matter which of them is nearer to the camera.
    return ProjectOnPlane(other - eye, (one - eye).Normalized()).Length() < width;
}

/// Spots by chance on the floor of the first focus box.
std::vector<EdaPoint> FakeGroundedPoints(const EdaGenerator& generator)
{
    const std::vector<Bounds>& boxes = CameraFocusBoundsStorage::AllBounds();
    Bounds box = boxes.empty() ? Bounds{Vec3::Up, {3, 3, 1}} : boxes.front();
    // The negative growth draws the box in on X and Z and leaves its height, so that spots keep
    // off its edges.
    box.Grow(Vec3{1, 0, 1} * (-1.5f * generator.edaCanvasUnitSize));
    std::vector<EdaPoint> points;
    // A height share of 0 puts each spot on the bottom of the box. They are marked as grounded
    // without any ray or mask being asked.
    for (int i = 0; i < generator.amount; ++i)
        points.push_back(
            {box.Min() + Scale(box.Size(), {Random::Value(), 0, Random::Value()}), Vec3::Up, true});
    Log::Info(
        {}, "Has no grounded EdaPoint. Auto generate fake grounded points using camera bounds: {0}", box);
    return points;
}

}

bool EdaMask::Intersects(const Bounds& bounds) const
{
    // Turning the extents into the mask's space can make components negative, and a box with
    // negative extents would overlap nothing properly; the larger of each component and its
    // opposite is its absolute value.
    const Vec3 half = transform->VectorToLocal(bounds.extents);
    return Bounds{transform->PointToLocal(bounds.center), Max(half, -half)}.Overlaps(
        Bounds::FromSize(center, size));
}

void EdaMask::OnDrawGuides(bool isPicked)
{
    const DebugLines::In own(transform->ToWorld());
    if (isPicked)
        DebugLines::Box(Bounds::FromSize(center, size), Color::Red);
}

EdaCanvas* EdaCanvas::Instance()
{
    static ObjectInstanceFinder<EdaCanvas> instanceFinder{"EDA Canvas"};
    return instanceFinder.Instance();
}

void EdaCanvas::Rebuild()
{
    // The masks have to be there first, as TryToAddPoint turns away the spots they cover.
    RefreshEdaMasks();
    edaPoints.clear();
    AddEdaPointsByAllCameraBounds();
    if (logInfo)
        Log::Info(this, "Rebuild at frame {0}, unitSize = {1}, raycastMethod = {2}", Time::FrameCount(),
            UnitSize(), cameraFocusBoundsRaycastMethod);
}

/// Spots on the ground are green, those on props red, and those on a prop that stands well yellow.
void EdaCanvas::OnDrawGuides(bool isPicked)
{
    if (!isPicked)
        return;
    for (const EdaPoint& point : edaPoints) {
        // A point that is neither on a prop nor grounded, such as one on a wall, comes out blue.
        const Color color{point.onPlaceable ? 1.0f : 0, point.isGrounded ? 1.0f : 0,
            point.onPlaceable || point.isGrounded ? 0 : 1.0f};
        const Bounds box = point.GetUnitBounds(UnitSize());
        DebugLines::Box(box, color);
        DebugLines::FillBox(box, color.WithAlpha(0.1f));
        DebugLines::Ray(point.position, point.up * UnitSize(), color);
    }
    for (const Ref<EdaMask>& mask : edaMasks)
        if (mask)
            mask->OnDrawGuides(true);
}

void EdaCanvas::LogInfo() const
{
    const auto isBoth = [](const EdaPoint& point) { return point.isGrounded && point.onPlaceable; };
    Log::Info(this, "{0} EDA Points. grounded = {1}, onPlaceable = {2}, groundedOnPlaceable = {3}",
        edaPoints.size(), std::ranges::count(edaPoints, true, &EdaPoint::isGrounded),
        std::ranges::count(edaPoints, true, &EdaPoint::onPlaceable),
        std::ranges::count_if(edaPoints, isBoth));
}

std::vector<SceneObject*> EdaCanvas::GenerateFor(const EdaGenerator& generator)
{
    if (!generator.HasGenerateTarget())
        return {};
    // Without a rebuild the generator's canvas settings go unused, and the points and masks
    // gathered so far serve again, including the masks of objects placed by earlier calls.
    if (generator.rebuildEdaCanvas) {
        UnitSize(generator.edaCanvasUnitSize);
        cameraFocusBoundsCenterOffset = generator.cameraFocusBoundsCenterOffset;
        cameraFocusBoundsExtentsOffset = generator.cameraFocusBoundsExtentsOffset;
        cameraFocusBoundsRaycastMethod = generator.cameraFocusBoundsRaycastMethod;
        Rebuild();
    }
    const Room* room = RoomStorage::CurrentRoomInScene();
    const Ref<Transform> parent = generator.instanceParent ? generator.instanceParent.Get()
        : room                                             ? room->transform
                                                           : transform;

    // A copy, so that what is filtered out for this generator is still there for the next one that
    // doesn't rebuild.
    std::vector<EdaPoint> points = edaPoints;
    if (generator.onlyGroundedEdaPoints) {
        std::erase_if(points, [](const EdaPoint& point) { return !point.isGrounded; });
        if (points.empty())
            points = FakeGroundedPoints(generator);
    }
    if (const Player* man = Player::Instance())
        std::erase_if(points, [&](const EdaPoint& point) {
            return Distance(point.position, man->Position()) < generator.distanceFromHim;
        });
    // The elements are indices into points, which takes one weight per point in the same order;
    // from here on points must not be changed.
    WeightedRandomizer<int> choice;
    for (const float weight : generator.Weigh(points, *transform))
        choice.Add(choice.Count(), weight);

    // Weights are shrunk and not zeroed, so that a crowded room still gets its things when nothing
    // better is left. A weight of 2 falls to 0.0002 by one mask, and to 0.00000002 by a second.
    const auto keepOff = [&](const EdaMask& mask) {
        for (int i = 0; i < std::ssize(points); ++i)
            if (choice.GetWeightOf(i) > 0 &&
                (mask.Intersects(points[i].GetUnitBounds(UnitSize())) ||
                    AreInLine(mask.transform->Position(), points[i].position)))
                choice.SetWeightOf(i, choice.GetWeightOf(i) * whereItIsCrowded);
    };
    if (generator.keepApart)
        for (const Ref<EdaMask>& mask : edaMasks)
            if (mask)
                keepOff(*mask);

    std::vector<SceneObject*> made;
    while (choice.Count() > 0 && std::ssize(made) < generator.amount) {
        const int chosen = choice.GetRandomElement();
        // Taken out before the next draw, so no point is used twice.
        choice.Remove(chosen);
        // A failed instantiation leaves a null in the result and still counts towards the amount,
        // so callers have to expect null entries.
        made.push_back(InstantiateAtEdaPoint(generator, points[chosen], parent));
        if (generator.keepApart && made.back())
            made.back()->EachBelow<EdaMask>(keepOff);
    }
    // Ray casts and box checks that follow in this frame have to meet the new things where they
    // now stand.
    Physics::SyncTransforms();
    if (logInfo)
        Log::Info(this, "<color=yellow>Generate {0}: Target/Generated = {1}/{2}</color>",
            generator.GenerateTargetName(), generator.amount, made.size());
    return made;
}

SceneObject* EdaCanvas::InstantiateAtEdaPoint(
    const EdaGenerator& generator, const EdaPoint& point, Transform* instanceParent)
{
    SceneObject* made = generator.InstantiateGenerateTarget();
    if (!made)
        return nullptr;
    made->SetParent(instanceParent);
    made->transform->PositionAndRotation(point.position, Quat::FromTo(Vec3::Up, point.up));
    // Switched on only after it has its parent and place, so that whatever wakes up with it finds
    // itself in the right spot.
    made->Active(true);
    made->EachBelow<EdaMask>([this](EdaMask& mask) { edaMasks.push_back(&mask); });
    if (GameEntity* entity = made->Get<GameEntity>())
        GameEntityTeleporter::Instance()->TeleportGameEntity(
            entity, point.position, TeleportReason::Placement);
    return made;
}

void EdaCanvas::RefreshEdaMasks()
{
    edaMasks.clear();
    for (const SceneObject* tagged : Scenes::WithTag("EDA Mask"))
        for (EdaMask* mask : tagged->GetAll<EdaMask>())
            edaMasks.push_back(mask);
}

void EdaCanvas::AddEdaPointsByAllCameraBounds()
{
    std::vector<Bounds> boxes;
    // The tagged object marks the bottom of its box: with a height of 4 the centre lies 2 above
    // it. Objects scaled to zero count as switched off.
    for (const SceneObject* tagged : Scenes::WithTag("CameraFocusBounds"))
        if (const Vec3 size = tagged->transform->LocalScale(); size != Vec3::Zero)
            boxes.push_back(Bounds::FromSize(tagged->transform->Position() + Vec3::Up * (size.y / 2), size));
    for (const Bounds& box : boxes) {
        // A negative offset could turn the extents inside out, so they stop at zero.
        const int rays = AddEdaPointsForBounds({box.center + cameraFocusBoundsCenterOffset,
            Max(box.extents + cameraFocusBoundsExtentsOffset, Vec3::Zero)});
        if (logInfo)
            Log::Info(this, "Found {0} camera bounds. camBoundsHitCount = {1}", boxes.size(), rays);
        if (rays > mostRaysPerBox)
            Log::Warning(this,
                "EDA rebuild made {0} raycast for {1} camera bounds! Please "
                "consider optimizing the EDA settings or bounds size.",
                rays, boxes.size());
    }
}

int EdaCanvas::AddEdaPointsForBounds(const Bounds& camBounds)
{
    constexpr int x = 0, y = 1, z = 2;
    int rays = 0;
    const auto addFace = [&](int aAxis, int bAxis, int axis, float side) {
        rays += AddEdaPointsForBoundsPlane(camBounds, camBounds.Size().Length(), aAxis, bAxis, axis,
            camBounds.center[axis] + Sign(side) * camBounds.extents[axis]);
    };
    // The rays start out from the top and the four sides here, but not from the bottom, as they
    // all converge on a point below the floor.
    if (cameraFocusBoundsRaycastMethod == EdaRaycastMethod::TopSpherical) {
        addFace(x, z, y, 1);
        addFace(x, y, z, -1);
        addFace(x, y, z, 1);
        addFace(z, y, x, -1);
        addFace(z, y, x, 1);
    } else {
        // With parallel rays the grid lies on the faces they leave through, chosen by the signs of
        // the direction: one that points down and towards +Z ends on the bottom and on the +Z
        // face.
        const Vec3 forward = transform->Forward();
        addFace(x, z, y, forward.y);
        addFace(x, y, z, forward.z);
        addFace(z, y, x, forward.x);
    }
    return rays;
}

int EdaCanvas::AddEdaPointsForBoundsPlane(
    const Bounds& camBounds, float hitDistance, int aAxis, int bAxis, int constAxis, float constAxisValue)
{
    const ClampRangeFloat a = GetAxisValueRangeForBounds(camBounds, aAxis),
                          b = GetAxisValueRangeForBounds(camBounds, bAxis);
    // A whole height below the centre, and so half a height below the floor: a box 4 high that
    // stands on 0 has it at -2. Rays from the sides therefore slope downwards too.
    const Vec3 focalPoint = camBounds.center - Vec3::Up * camBounds.Size().y;
    const Plane floor = Plane::Through(BoundsUtility::GetBottomCenter(camBounds), Vec3::Up);
    int rays = 0;
    Vec3 point;
    point[constAxis] = constAxisValue;
    // The unit size has to be above 0, or these loops would not advance.
    for (point[aAxis] = a.min; point[aAxis] < a.max; point[aAxis] += UnitSize())
        for (point[bAxis] = b.min; point[bAxis] < b.max; point[bAxis] += UnitSize(), ++rays) {
            Vec3 end = point, direction = transform->Forward();
            if (cameraFocusBoundsRaycastMethod == EdaRaycastMethod::TopSpherical) {
                direction = (focalPoint - point).Normalized();
                const std::optional<float> way = floor.Meet({point, direction});
                // The ray is to end where it meets the floor, and not at the face where its grid
                // point lies.
                end = way ? point + direction * *way : focalPoint;
            }
            // From further off it would find spots on the roof, and none under it.
            TryToAddCameraBoundsPoint(
                end, direction, std::min(hitDistance, WayInside(camBounds, end, direction)));
        }
    return rays;
}

ClampRangeFloat EdaCanvas::GetAxisValueRangeForBounds(const Bounds& bounds, int axis) const
{
    // The last unit is left out, so that a spot's box doesn't reach past the edge. From 0 to 6
    // with a unit of 1 the loops visit 0 to 4; a box no wider than one unit gets no rays.
    return {{bounds.Min()[axis], bounds.Max()[axis] - UnitSize()}};
}

void EdaCanvas::TryToAddCameraBoundsPoint(Vec3 pointInBound, Vec3 raycastDir, float hitDistance)
{
    if (hitDistance <= faceTolerance)
        return;
    // For a way of 4 the ray starts 3.99 before the end point and, being 4 long, stops 0.01 behind
    // it.
    const Vec3 start = pointInBound - raycastDir * (hitDistance - faceTolerance);
    if (const Hit hit = Physics::Raycast(start, raycastDir, hitDistance, {obstacleMask}))
        TryToAddPoint({hit.point, hit.normal, false, IsHitOnPlaceable(hit)});
}

bool EdaCanvas::IsHitOnPlaceable(const Hit& hit)
{
    return hit.collider && hit.collider->object->HasTag("Pickup");
}

void EdaCanvas::TryToAddPoint(EdaPoint point)
{
    const float unit = UnitSize();
    const Bounds box = point.GetUnitBounds(unit);
    if (std::ranges::any_of(edaMasks, [&box](const EdaMask* mask) { return mask && mask->Intersects(box); }))
        return;
    const auto old = std::ranges::find_if(
        edaPoints, [&](const EdaPoint& other) { return other.IntersectWith(point, unit, unit * 0.05f); });
    if (old != edaPoints.end()) {
        // Of two spots that overlap, the grounded one found earlier stays, unless only the new one
        // lies on a prop. One that isn't grounded gives way to any newcomer.
        if (old->isGrounded && (old->onPlaceable || !point.onPlaceable))
            return;
        edaPoints.erase(old);
    }
    if (Physics::AnyInBox(box.center, box.Size() * obstacleCheckBoxSizeScale,
            Quat::FromTo(Vec3::Up, point.up), {obstacleMask}))
        return;
    // Comes last because it costs up to five more rays and may move the point, which the checks
    // above have judged where it was hit.
    TestGround(point);
    edaPoints.push_back(point);
}

void EdaCanvas::TestGround(EdaPoint& point) const
{
    const Bounds box = point.GetUnitBounds(UnitSize());
    bool isOnPlaceable = false;
    // The middle and four points near the corners all need something beneath them, at most 0.1
    // below the box. A single miss, as at the edge of a table, leaves the point as it was, not
    // grounded.
    for (const Vec3 corner : {Vec3{}, Vec3{1, 0, 1}, Vec3{1, 0, -1}, Vec3{-1, 0, 1}, Vec3{-1, 0, -1}}) {
        const Vec3 start = box.center + Scale(corner, box.extents) * 0.95f;
        const Hit hit = Physics::Raycast(start, Vec3::Down, box.extents.y + 0.1f, {obstacleMask});
        if (!hit)
            return;
        isOnPlaceable |= IsHitOnPlaceable(hit);
    }
    // A spot found on a wall moves down to the bottom of its box and is set upright; one on a
    // level floor keeps the exact point that was hit. One of the five probes on a prop is enough
    // to count as standing on it.
    point = {point.up == Vec3::Up ? point.position : BoundsUtility::GetBottomCenter(box), Vec3::Up, true,
        isOnPlaceable};
}

}
