#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Camera.h"
#include "framework/languages/LocalizedText.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/camera/CameraFocusBoundsStorage.h"
#include "game/camera/sight/Scenery.h"
#include "game/camera/sight/ScreenSpace.h"
#include "game/decoration/placer/KeptClear.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/decoration/placer/PropPlacerPositioner.h"
#include "game/entities/GameEntity.h"
#include "game/entities/PropMount.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/player/Player.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

/// For a room that is seen from outside, where a sweep from the camera would end at the front of its walls:
/// keeps the thing inside the camera's focus box, at the free place on the line of sight that is nearest to
/// what is pointed at. From there it comes down to stand, or goes to the wall or ceiling that it belongs on,
/// while the placer stays on the line of sight. Where there is no place, it doesn't fit.
/// Keys and sticks lead what stands over the floor, and onto what is in its way; what hangs from the ceiling,
/// likewise.
class PropPlacerRoomPositioner : public PropPlacerSweepTestPositioner, public IPropPlacerObjectCanPlace
{
public:
    LayerMask obstacleMask{~0u};
    float searchStep = 0.08f; ///< Narrower gaps may be missed.
    /// Who has one of these stuck on stays in the air.
    std::vector<Ref<Hashtag>> holdingHashtags;
    Ref<Merchandise> smallest; ///< Where this has no place, nothing has.
    /// Why it doesn't fit.
    LocalizedText isBlocked{"Something is in the way."}, isBlockedBy{"In the way: {0}."},
        hasNoPlace{"There is no room for it in here."}, wouldTopple{"It would topple."},
        isKeptClear{"This spot stays free."};
    /// The thing that is in the way, or none. It may be as small as a sock.
    TransformEvent obstacleChanged;

    PropPlacerObject::CheckResult CheckCanPlace() override
    {
        refusal = fits ? std::string() : WhyNot();
        ShowObstacle();
        return {fits, refusal};
    }

    Vec3 Steer(Vec2 step, const Camera& camera) override;

private:
    struct Pose
    {
        Vec3 position;
        Quat rotation;
    };

    Vec3 GetSafePosition(Vec3 raycastPoint, const Camera& camera) override;
    Vec3 GetPositionInTheOpen(const Camera& camera) override;
    void HandleTargetChanged(MerchandiseOrGameEntity* changed) override;
    Vec3 PlaceByPointer(Vec3 raycastPoint, const Camera& camera);
    /// Whoever has just bought it begins neither with a refusal nor with a search, if there is room for it
    /// anywhere.
    Vec3 OfferFreePlace(Vec3 otherwise);
    /// Near where it is pointed, or else farther off; where none is perfect, the best.
    std::optional<Vec3> FindPlaceAnywhere();
    /// Of the place that the thing has now: how much of it neither the room nor a panel hides. Next to
    /// nothing where somebody needs the room, or in the fire.
    float Merit() const;
    bool HasRoomForSmallest();
    Vec3 FindFreePlace(Vec3 raycastPoint, const Ray& ray, const Bounds& room);
    /// At that place of the floor, on or from the highest thing that holds it.
    void StandAt(Vec3 place, const Bounds& room);
    /// On the floor, in whatever is there.
    void ShowWhereItDoesNotFit(Vec3 place, const Bounds& places);
    Bounds BoxAroundCopies() const;
    /// He shoves an empty box aside, large as it is.
    bool IsBulky() const;
    Bounds PlacesInside(Bounds room) const;
    bool IsFreeAt(Vec3 place);
    std::string WhyNot() const;
    void ShowObstacle();
    bool IsHeldByHashtag() const;
    /// Tells whether it would stay there. What is bulky doesn't on toys or on him.
    bool ComesToStandFrom(Vec3 place);
    /// After it has come down so far: whether its feet are held on all sides of its middle.
    bool IsSteady(float fall) const;
    void FindObstacle();
    static bool IsInTheWay(const Bounds& thing);
    void HangOnWall(const Ray& ray, const Bounds& room);
    /// Rather than an open door.
    bool IsWall(const Bounds& area);
    void ShowThingAt(Vec3 placer, const Pose& pose) const;

    bool fits = true;
    const LocalizedText* reason = &isBlocked;
    Ref<Collider> obstacle;
    Ref<Transform> shownObstacle;
    Ref<Room> room, roomWithoutPlace;
    std::string refusal;
    Vec3 way; ///< In which the thing goes until it touches something. None: it stays.
    bool isForWall = false, triesSmallest = false;
    Pose rest;

    DESCRIBE(PropPlacerRoomPositioner, PropPlacerSweepTestPositioner,
        (obstacleMask, searchStep, holdingHashtags, smallest, isBlocked, isBlockedBy, hasNoPlace, wouldTopple,
            isKeptClear, obstacleChanged))
};

namespace {

/// Just bought.
bool IsNew(const MerchandiseOrGameEntity& thing)
{
    return thing.Type() == MerchandiseOrGameEntity::ContentType::Merchandise;
}

/// A piece of a ray, by distances along it.
struct Stretch
{
    float from, to;
};

/// The slab test. It is empty, with `from` beyond `to`, for a ray that misses.
Stretch StretchInside(const Bounds& box, const Ray& ray, float length)
{
    Stretch inside{0, length};
    for (int axis = 0; axis < 3; ++axis) {
        const float speed = ray.direction[axis] == 0 ? 1e-9f : ray.direction[axis];
        const float a = (box.Min()[axis] - ray.origin[axis]) / speed,
                    b = (box.Max()[axis] - ray.origin[axis]) / speed;
        inside = {std::max(inside.from, std::min(a, b)), std::min(inside.to, std::max(a, b))};
    }
    return inside;
}

/// The point of the box that seems nearest to the ray from where that begins, by ternary search.
Vec3 NearestToRay(const Bounds& box, const Ray& ray, float length)
{
    constexpr int rounds = 36;
    const auto seenGap = [&](float along) { return box.DistanceSquared(ray.Point(along)) / (along * along); };
    Stretch left{0, length};
    for (int round = 0; round < rounds; ++round) {
        const float third = (left.to - left.from) / 3;
        if (seenGap(left.from + third) < seenGap(left.to - third))
            left.to -= third;
        else
            left.from += third;
    }
    return box.ClosestPoint(ray.Point(left.from));
}

}

Vec3 PropPlacerRoomPositioner::GetPositionInTheOpen(const Camera& camera)
{
    return GetSafePosition(camera.ViewportRay(propPlacer->ViewportPoint()).Point(raycastDistance), camera);
}

Vec3 PropPlacerRoomPositioner::GetSafePosition(Vec3 raycastPoint, const Camera& camera)
{
    Room* here = RoomStorage::CurrentRoomInScene();
    if (!Same(std::exchange(room, here), room))
        isOffering = IsNew(propPlacer->Target());
    const Vec3 place = PlaceByPointer(raycastPoint, camera);
    if (!isOffering || (fits && Merit() == 1))
        return place;
    isOffering = false; // While it looks about.
    const Vec3 offered = OfferFreePlace(place);
    isOffering = fits && Merit() == 1; // A panel may yet come up there.
    return offered;
}

Vec3 PropPlacerRoomPositioner::OfferFreePlace(Vec3 otherwise)
{
    const Vec2 before = propPlacer->ViewportPoint();
    if (const auto place = FindPlaceAnywhere())
        return *place;
    roomWithoutPlace = room;
    isRoomFull = smallest && !HasRoomForSmallest();
    propPlacer->ViewportPoint(before);
    GetPosition();
    return otherwise;
}

std::optional<Vec3> PropPlacerRoomPositioner::FindPlaceAnywhere()
{
    constexpr int columns = 13, rows = 9;
    const Rect& picture = propPlacer->validViewportRect;
    std::array<Vec2, columns * rows> points;
    for (int i = 0; i < columns * rows; ++i)
        points[i] = {picture.x + picture.width * (i % columns + 0.5f) / columns,
            picture.y + picture.height * (i / columns + 0.5f) / rows};
    // What hangs is best seen on the back wall, however low it was pointed.
    const Vec2 from = isForWall ? picture.Center() : propPlacer->ViewportPoint();
    std::ranges::sort(points, {}, [from](Vec2 point) { return Distance(point, from); });
    float most = -1;
    Vec2 best;
    for (const Vec2 point : points) {
        propPlacer->ViewportPoint(point);
        const Vec3 place = GetPosition();
        const float merit = fits ? Merit() : -1;
        if (merit == 1)
            return place;
        if (merit > most) {
            most = merit;
            best = point;
        }
    }
    if (most < 0)
        return std::nullopt;
    propPlacer->ViewportPoint(best);
    return GetPosition();
}

float PropPlacerRoomPositioner::Merit() const
{
    const Camera* camera = Camera::Main();
    if (!camera || copies.empty())
        return 1;
    constexpr std::array<Vec2, 5> points{{{0, 0}, {-0.7f, 0}, {0.7f, 0}, {0, -0.7f}, {0, 0.7f}}};
    constexpr std::array<Vec2, 4> corners{{{-1, -1}, {-1, 1}, {1, -1}, {1, 1}}};
    Bounds thing = BoxAroundCopies();
    thing.center += rest.position - transform->Position();
    const Vec3 lens = camera->transform->Position();
    const Quat look = Quat::Look(thing.center - lens);
    const GameEntity* shown = propPlacer->ActivePropPlacerObject()->PlacingEntity();
    const auto placeOf = [&](Vec2 point) {
        return thing.center + Scale(thing.extents, look * Vec3{point.x, point.y, 0});
    };
    const auto liesOpen = [&](Vec2 point) {
        const Vec3 place = placeOf(point);
        const Vec2 pixel = camera->WorldToScreen(place).XY();
        return propPlacer->validViewportRect.Contains(camera->WorldToViewport(place).XY()) &&
            ScreenSpace::IsFree({pixel.x, pixel.y, 0, 0});
    };
    const auto isSeen = [&](Vec2 point) {
        return liesOpen(point) && Scenery::IsSeen(placeOf(point), shown, lens);
    };
    const auto seen = std::ranges::count_if(points, isSeen) + std::ranges::count_if(corners, liesOpen);
    constexpr float lastResort = 0.01f;
    const bool isInTheWay = way == Vec3::Down && !isForWall && IsInTheWay(thing);
    return static_cast<float>(seen) / (points.size() + corners.size()) * (isInTheWay ? lastResort : 1);
}

bool PropPlacerRoomPositioner::HasRoomForSmallest()
{
    MerchandiseOrGameEntity thing;
    thing.Merchandise(smallest);
    TakeShapeOf(thing);
    triesSmallest = true;
    const bool hasRoom = FindPlaceAnywhere().has_value();
    triesSmallest = false;
    UpdateColliders();
    return hasRoom;
}

Vec3 PropPlacerRoomPositioner::PlaceByPointer(Vec3 raycastPoint, const Camera& camera)
{
    fits = true;
    const std::vector<Bounds>& rooms = CameraFocusBoundsStorage::AllBounds();
    if (rooms.empty())
        return PropPlacerSweepTestPositioner::GetSafePosition(raycastPoint, camera);

    const GameEntity* thing = triesSmallest ? nullptr : propPlacer->ActivePropPlacerObject()->PlacingEntity();
    const PropMount* mount = thing ? thing->Get<PropMount>() : nullptr;
    const bool stays = copies.empty() || IsHeldByHashtag();
    way = stays ? Vec3::Zero : mount && mount->IsForCeiling() ? Vec3::Up : Vec3::Down;

    transform->Rotation(propPlacer->transform->Rotation());
    Physics::SyncTransforms();
    const Ray ray = camera.ViewportRay(propPlacer->ViewportPoint());
    isForWall = mount && !stays && !mount->IsForCeiling();
    if (isForWall) {
        HangOnWall(ray, rooms.front());
        ShowThingAt(raycastPoint, rest);
        return raycastPoint;
    }
    if (isSteered)
        StandAt(rest.position, rooms.front());
    const Vec3 place = isSteered ? rest.position : FindFreePlace(raycastPoint, ray, rooms.front());
    ShowThingAt(place, rest);
    return place;
}

Vec3 PropPlacerRoomPositioner::FindFreePlace(Vec3 raycastPoint, const Ray& ray, const Bounds& room)
{
    const Bounds places = PlacesInside(room);
    const auto comesFrom = [&](float along) {
        const Vec3 place = places.ClosestPoint(ray.Point(along));
        return IsFreeAt(place) && ComesToStandFrom(place);
    };
    const Stretch inside = StretchInside(room, ray, raycastDistance);
    if (inside.from > inside.to) {
        const Vec3 edge = NearestToRay(places, ray, raycastDistance);
        fits = IsFreeAt(edge) && ComesToStandFrom(edge);
        if (!fits)
            ShowWhereItDoesNotFit(edge, places);
        // Where it is pointed at, as a gamepad goes on from there.
        return ray.Point(Dot(edge - ray.origin, ray.direction));
    }

    const float pointedAt = Clamp(Distance(ray.origin, raycastPoint), inside.from, inside.to);
    float along = pointedAt;
    while (along >= inside.from && !comesFrom(along))
        along -= searchStep;
    fits = along >= inside.from;
    if (!fits) {
        comesFrom(pointedAt); // What is wrong there is what he is told.
        ShowWhereItDoesNotFit(places.ClosestPoint(ray.Point(pointedAt)), places);
    }
    if (!fits || along == pointedAt)
        return ray.Point(pointedAt);

    // The last step was too long, by so much.
    for (float rest = searchStep / 2; rest > 0.01f; rest /= 2)
        along += comesFrom(along + rest) ? rest : 0;
    comesFrom(along);
    return ray.Point(along);
}

Vec3 PropPlacerRoomPositioner::Steer(Vec2 step, const Camera& camera)
{
    const std::vector<Bounds>& rooms = CameraFocusBoundsStorage::AllBounds();
    isOffering = false;
    if (!isSteered)
        GetPosition();                                // Which is where it sets out from.
    if (isForWall && !std::exchange(isSteered, true)) // The pointer may be far below what hangs there.
        propPlacer->transform->Position(propPlacer->ActivePropPlacerObject()->Bounds().center);
    if (rooms.empty() || way == Vec3::Zero || isForWall)
        return PropPlacerSweepTestPositioner::Steer(step, camera);
    const Vec3 right = camera.transform->Right(), away = Cross(right, Vec3::Up);
    const Rect& picture = propPlacer->validViewportRect;
    const auto seenOuterSide = [&, halfWidth = BoxAroundCopies().extents.x] {
        const float x = camera.WorldToViewport(rest.position).x - picture.Center().x;
        return camera.WorldToViewport(rest.position + right * std::copysign(halfWidth, x)).XY();
    };
    const Pose before = rest;
    const Vec2 seenBefore = seenOuterSide();
    StandAt(before.position + right * step.x + away * step.y, rooms.front());
    const Vec2 seen = seenOuterSide();
    if (!picture.Contains(seen) && Distance(seen, picture.Center()) > Distance(seenBefore, picture.Center()))
        rest = before; // Nobody would find it out there.
    isSteered = true;
    return rest.position;
}

void PropPlacerRoomPositioner::HandleTargetChanged(MerchandiseOrGameEntity* changed)
{
    PropPlacerSweepTestPositioner::HandleTargetChanged(changed);
    fits = true; // Until it has been looked.
    ShowObstacle();
    isSteered = isRoomFull = false;
    roomWithoutPlace = nullptr;
    room = RoomStorage::CurrentRoomInScene();
    isOffering = IsNew(*changed);
}

void PropPlacerRoomPositioner::StandAt(Vec3 place, const Bounds& room)
{
    constexpr float table = 1, shelf = 2.7f, ceiling = Unlimited;
    const Bounds places = PlacesInside(room);
    place = places.ClosestPoint(place);
    const float floor = places.Min().y;
    const float reach = way == Vec3::Up ? ceiling : IsBulky() ? table : shelf;
    std::optional<Pose> shaky; // There one still sees it; further down it would be inside a cushion.
    fits = true;
    for (float y = std::min(floor + reach, places.Max().y);; y -= searchStep) {
        place.y = std::max(y, floor);
        if (IsFreeAt(place)) {
            if (ComesToStandFrom(place))
                return;
            if (reason == &wouldTopple && !IsBulky())
                shaky = shaky.value_or(rest);
        }
        if (y <= floor)
            break;
    }
    fits = false;
    if (shaky) {
        rest = *shaky;
        reason = &wouldTopple;
    } else {
        ShowWhereItDoesNotFit(place, places);
    }
}

void PropPlacerRoomPositioner::ShowWhereItDoesNotFit(Vec3 place, const Bounds& places)
{
    place.y = way == Vec3::Down ? places.Min().y : way == Vec3::Up ? places.Max().y : place.y;
    rest = {place, transform->Rotation()};
    if (reason == &isBlocked)
        FindObstacle();
}

void PropPlacerRoomPositioner::FindObstacle()
{
    transform->Position(rest.position);
    Physics::SyncTransforms();
    const auto height = [](const Collider* each) { return each->Bounds().Max().y; };
    std::array<Collider*, 8> found{};
    float highest = 0;
    for (const Collider* copy : copies)
        for (Collider* each :
            std::span(found).first(Physics::OverlapInto(found, copy->WorldShape(), {obstacleMask})))
            if (each->Body() && height(each) > highest) { // It could stand on the rug below that.
                highest = height(each);
                obstacle = each;
            }
}

bool PropPlacerRoomPositioner::IsHeldByHashtag() const
{
    GameEntity* thing = propPlacer->Target().GameEntity();
    const HashtagContainer* hashtags = thing ? thing->HashtagContainer() : nullptr;
    return hashtags && std::ranges::any_of(holdingHashtags, [&](const Hashtag* each) {
        return hashtags->GetTagAmount(each) > std::ranges::count(hashtags->defaultHashtags, each);
    });
}

bool PropPlacerRoomPositioner::ComesToStandFrom(Vec3 place)
{
    rest = {place, transform->Rotation()};
    if (way == Vec3::Zero)
        return true;
    reason = &wouldTopple;
    transform->Position(place);
    const std::vector<Hit> hits = Get<Rigidbody>()->SweepAll(way, raycastDistance);
    // What it touches only with its side doesn't hold it.
    const auto ground =
        std::ranges::find_if(hits, [this](const Hit& hit) { return Dot(hit.normal, way) < -0.3f; });
    if (ground == hits.end())
        return false;
    rest.position += way * ground->distance;
    const bool stands = way == Vec3::Down;
    if (stands && !IsBulky())
        return IsSteady(ground->distance);
    Bounds thing = BoxAroundCopies();
    thing.center += way * ground->distance;
    const Vec3 middle = thing.center + way * thing.extents.y;
    const bool isFloor = ground->collider->object->Layer() == 0;
    const bool isFirm = isFloor &&
        (stands ? IsSteady(ground->distance)
                : Physics::AnyInBox(middle, Vec3::One * 0.1f, {}, {obstacleMask}));
    obstacle = ground->collider;
    reason = !isFloor ? &isBlocked : !isFirm ? &wouldTopple : &isKeptClear;
    return isFirm && (way == Vec3::Up || !IsInTheWay(thing));
}

bool PropPlacerRoomPositioner::IsSteady(float fall) const
{
    constexpr int columns = 7;
    constexpr float footHeight = 0.15f, evenness = 0.05f, rug = 0.035f, enough = 0.5f;
    const Bounds thing = BoxAroundCopies();
    const Vec3 cell = thing.Size() / columns;
    const float slack = std::max(thing.Size().x, thing.Size().z) * evenness;
    std::array<float, 8> feetReach, heldReach; // To each side.
    feetReach.fill(-Unlimited);
    heldReach.fill(-Unlimited);
    for (int i = 0; i < columns * columns; ++i) {
        const Vec3 low = thing.Min() + Vec3{cell.x * (i % columns), 0, cell.z * (i / columns)};
        const Bounds part = Bounds::FromMinMax(low, low + Vec3{cell.x, thing.Size().y * footHeight, cell.z});
        const auto foot =
            std::ranges::find_if(copies, [&](const Collider* copy) { return copy->Bounds().Overlaps(part); });
        if (foot == copies.end())
            continue;
        const Bounds own = (*foot)->Bounds();
        const Bounds sole = Bounds::FromMinMax(Max(part.Min(), own.Min()), Min(part.Max(), own.Max()));
        const auto touches = [&, bottom = thing.Min().y - fall](float depth, LayerMask mask) {
            const Vec3 middle{sole.center.x, bottom - depth / 2, sole.center.z};
            return Physics::AnyInBox(middle, {sole.extents.x, depth, sole.extents.z}, {}, {mask});
        };
        const bool isHeld = touches(slack, obstacleMask) || touches(rug, LayerMask{1}); // Half on it will do.
        for (size_t side = 0; side < feetReach.size(); ++side) {
            const float angle = static_cast<float>(side) * 45 * Radians;
            const float reach = Dot(sole.center - thing.center, {std::sin(angle), 0, std::cos(angle)});
            feetReach[side] = std::max(feetReach[side], reach);
            if (isHeld)
                heldReach[side] = std::max(heldReach[side], reach);
        }
    }
    for (size_t side = 0; side < feetReach.size(); ++side)
        if (heldReach[side] < std::min(feetReach[side], feetReach[side] * enough) - 0.001f)
            return false;
    return true;
}

bool PropPlacerRoomPositioner::IsInTheWay(const Bounds& thing)
{
    const Room* room = RoomStorage::CurrentRoomInScene();
    return room && std::ranges::any_of(room->GetAllBelow<KeptClear>(), [&](const KeptClear* place) {
        return place->Box().Overlaps(thing);
    });
}

bool PropPlacerRoomPositioner::IsBulky() const
{
    constexpr float volume = 0.16f, shovedMass = 3;
    GameEntity* thing = propPlacer->ActivePropPlacerObject()->PlacingEntity();
    return BoundsUtility::GetVolume(BoxAroundCopies()) > volume &&
        !(thing && thing->PhysicsInfo().TotalMass() < shovedMass);
}

bool PropPlacerRoomPositioner::IsWall(const Bounds& area)
{
    constexpr float size = 0.02f;
    reason = &isKeptClear;
    for (const float side : {-1.0f, 0.0f, 1.0f})
        for (const float up : {-1.0f, 0.0f, 1.0f})
            if (!Physics::AnyInBox(area.center + Scale(area.extents, {side, up, side}), Vec3::One * size, {},
                    {obstacleMask}))
                return false;
    return true;
}

void PropPlacerRoomPositioner::HangOnWall(const Ray& ray, const Bounds& room)
{
    float nearest = Unlimited;
    Bounds behind;
    for (const Vec3 wall : {Vec3::Forward, Vec3::Left, Vec3::Right}) {
        const Quat rotation = Quat::Look(-wall);
        transform->Rotation(rotation);
        Physics::SyncTransforms();
        const Vec3 middle = BoxAroundCopies().center - transform->Position();
        const Bounds places = PlacesInside(room);
        const Vec3 flat = Vec3::One - Max(wall, -wall);
        const Bounds onWall{
            places.center + Scale(places.extents, wall) + middle, Scale(places.extents, flat)};
        const Vec3 place = NearestToRay(onWall, ray, raycastDistance);
        const Vec3 seen = place - ray.origin;
        const float gap = Cross(ray.direction, seen).Length() / seen.Length();
        if (gap < nearest - 0.001f) {
            constexpr float depth = 0.1f, most = 0.7f; // Of its size: the frame of a door would hold it.
            nearest = gap;
            rest = {place - middle, rotation};
            const Vec3 half = BoxAroundCopies().extents;
            behind = {place + Scale(wall, half + Vec3::One * depth), Scale(half, flat) * most};
        }
    }
    transform->Rotation(rest.rotation);
    fits = IsFreeAt(rest.position) && IsWall(behind);
}

void PropPlacerRoomPositioner::ShowThingAt(Vec3 placer, const Pose& pose) const
{
    const Quat back = propPlacer->transform->Rotation().Inverse();
    propPlacer->ActivePropPlacerObject()->transform->LocalPositionAndRotation(
        back * (pose.position - placer), back * pose.rotation);
}

Bounds PropPlacerRoomPositioner::BoxAroundCopies() const
{
    Bounds thing = copies.front()->Bounds();
    for (const Collider* copy : copies)
        thing.Unite(copy->Bounds());
    return thing;
}

Bounds PropPlacerRoomPositioner::PlacesInside(Bounds room) const
{
    if (!copies.empty()) {
        const Bounds thing = BoxAroundCopies();
        room.center -= thing.center - transform->Position();
        room.extents -= thing.extents;
    }
    constexpr float gap = 0.002f, skirting = 0.1f; // A rug would vanish below that.
    const float gapToWalls = way == Vec3::Down && !isForWall ? skirting : gap;
    room.extents = Max(room.extents - Vec3{gapToWalls, gap, gapToWalls}, Vec3());
    return room;
}

bool PropPlacerRoomPositioner::IsFreeAt(Vec3 place)
{
    transform->Position(place);
    Physics::SyncTransforms();
    reason = &isBlocked;
    std::array<Collider*, 1> found{};
    const bool isFree = std::ranges::none_of(copies, [&](const Collider* copy) {
        return Physics::OverlapInto(found, copy->WorldShape(), {obstacleMask}) > 0;
    });
    obstacle = isFree ? nullptr : found[0];
    return isFree;
}

std::string PropPlacerRoomPositioner::WhyNot() const
{
    if (reason != &isBlocked)
        return reason->ToString();
    if (roomWithoutPlace && roomWithoutPlace == room)
        return hasNoPlace.ToString();
    const GameEntity* thing = obstacle ? obstacle->GetAbove<GameEntity>().Get() : nullptr;
    const bool hasName = thing && thing->Merchandise() && !thing->GetAbove<Player>();
    return hasName ? Strings::Format(isBlockedBy.ToString(), thing->Title()) : isBlocked.ToString();
}

void PropPlacerRoomPositioner::ShowObstacle()
{
    const bool isThing = !fits && reason == &isBlocked && obstacle && obstacle->Body();
    const Ref<Transform> now = isThing ? obstacle->transform : nullptr;
    if (!Same(std::exchange(shownObstacle, now), now))
        obstacleChanged.Raise(now);
}

}
