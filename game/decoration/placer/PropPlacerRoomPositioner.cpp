#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "engine/rendering/Camera.h"
#include "game/camera/CameraFocusBoundsStorage.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/decoration/placer/PropPlacerPositioner.h"

namespace game {

/// For a room that is seen from outside, where a sweep from the camera would end at the front of its walls:
/// keeps the thing inside the camera's focus box, at the free place on the line of sight that is nearest to
/// what is pointed at. Where there is none, it doesn't fit.
class PropPlacerRoomPositioner : public PropPlacerSweepTestPositioner, public IPropPlacerObjectCanPlace
{
public:
    LayerMask obstacleMask{~0u};
    float searchStep = 0.08f; ///< Narrower gaps may be missed.

    PropPlacerObject::CheckResult CheckCanPlace() override { return {fits, fits ? "" : "No room here."}; }

private:
    Vec3 GetSafePosition(Vec3 raycastPoint, const Camera& camera) override;
    Vec3 GetPositionInTheOpen(const Camera& camera) override;
    Bounds PlacesInside(Bounds room) const;
    bool IsFreeAt(Vec3 place);

    bool fits = true;

    DESCRIBE(PropPlacerRoomPositioner, PropPlacerSweepTestPositioner, (obstacleMask, searchStep))
};

namespace {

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
    fits = true;
    const std::vector<Bounds>& rooms = CameraFocusBoundsStorage::AllBounds();
    if (rooms.empty())
        return PropPlacerSweepTestPositioner::GetSafePosition(raycastPoint, camera);

    transform->Rotation(propPlacer->transform->Rotation());
    Physics::SyncTransforms();
    const Bounds places = PlacesInside(rooms.front());
    const Ray ray = camera.ViewportRay(propPlacer->ViewportPoint());
    const Stretch inside = StretchInside(places, ray, raycastDistance);
    if (inside.from > inside.to) {
        const Vec3 edge = NearestToRay(places, ray, raycastDistance);
        fits = IsFreeAt(edge);
        return edge;
    }

    const float pointedAt = Clamp(Distance(ray.origin, raycastPoint), inside.from, inside.to);
    for (float along = pointedAt; along >= inside.from; along -= searchStep)
        if (IsFreeAt(ray.Point(along))) {
            const float rest = pointedAt - along;
            const Hit contact = rest > 0 ? Get<Rigidbody>()->Sweep(ray.direction, rest) : Hit();
            return ray.Point(along + contact.distance);
        }
    fits = false;
    return ray.Point(pointedAt);
}

Bounds PropPlacerRoomPositioner::PlacesInside(Bounds room) const
{
    if (!copies.empty()) {
        Bounds thing = copies.front()->Bounds();
        for (const Collider* copy : copies)
            thing.Unite(copy->Bounds());
        room.center -= thing.center - transform->Position();
        room.extents -= thing.extents;
    }
    constexpr float gapToWalls = 0.002f;
    room.extents = Max(room.extents - Vec3{gapToWalls, gapToWalls, gapToWalls}, Vec3());
    return room;
}

bool PropPlacerRoomPositioner::IsFreeAt(Vec3 place)
{
    transform->Position(place);
    Physics::SyncTransforms();
    std::array<Collider*, 1> obstacle;
    return std::ranges::none_of(copies, [&](const Collider* copy) {
        return Physics::OverlapInto(obstacle, copy->WorldShape(), {obstacleMask}) > 0;
    });
}

}
