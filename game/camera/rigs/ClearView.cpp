#include "game/camera/rigs/ClearView.h"
#include "engine/core/RectTransform.h"
#include "engine/physics/Physics.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "framework/values/ScreenNumberSync.h"
#include "game/camera/CameraFocusBoundsStorage.h"
#include "game/camera/sight/MustSee.h"
#include "game/camera/sight/Scenery.h"
#include "game/common/ui/ScreenRects.h"
#include "game/entities/GameEntity.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/stories/photos/GamePhotoStorage.h"

namespace game {

static constexpr float best = 4; ///< What it is worth to see all subjects.

/// The shortest detour first.
const std::vector<ClearView::Stand>& ClearView::Stands()
{
    static const std::vector<Stand> stands = [] {
        std::vector<Stand> all;
        for (const float nearness : {1.0f, 0.7f, 0.5f, 0.35f})
            for (const float rise : {0.0f, 0.8f, 1.6f, 3.0f, -0.8f, -1.5f})
                for (const float yaw : {0, 14, -14, 28, -28, 42, -42, 60, -60, 80, -80})
                    all.push_back({yaw, rise, nearness});
        for (const float nearness : {0.7f, 0.6f, 0.5f})
            for (const float yaw : {0, 28, -28})
                all.push_back({yaw, 0, nearness, true});
        std::ranges::stable_sort(all, {}, &Stand::Detour);
        return all;
    }();
    return stands;
}

void ClearView::OnCreate()
{
    usualRange = Rig().distanceRange;
    usualFocusPoint = Rig().viewportFocusPoint;
}

void ClearView::OnAfterFrame()
{
    GameEntitiesFocusCameraRig& rig = Rig();
    if (rig.Weight() <= 0) {
        isShown = false;
        return;
    }
    if (const Player* man = gaze ? nullptr : Player::Instance())
        gaze = man->GetBelow<PlayerHeadYawToCamera>();
    MeasureScreen();
    const float shownDistance = rig.distance;
    rig.distanceRange = usualRange;
    rig.Focus();
    Search();
    TurnRound(isShown ? turnTime : 0);
    rig.distanceRange = {{std::min(usualRange.min, rig.distance), rig.distance}};
    rig.distance = shownDistance; // It follows softly.
    isShown = true;
}

/// The paper tells a line at a time, and each makes it taller. Where nothing covers the screen, the props are
/// to be well inside a photograph.
void ClearView::MeasureScreen()
{
    constexpr float inner = 0.85f;
    room = roomArea.width > 0 ? roomArea : freeArea;
    free = freeArea;
    if (paper && paper->object->ActiveInHierarchy()) {
        const float top = ScreenRectOf(*paper).Max().y / static_cast<float>(Screen::Height());
        free = Rect::FromMinMax({freeArea.x, Clamp(top, freeArea.y, freeArea.Center().y)}, freeArea.Max());
    }
    if (!IsPartlyCovered())
        free =
            ScreenRects::Around({0.5f, 0.5f}, {photoAspect * inner / ScreenNumberSync::AspectRatio(), inner});
}

/// When there is something else to show, or less of it is seen than was, as things move. Then the rig stands
/// in the best place.
void ClearView::Search()
{
    constexpr float clearly = 0.15f;
    const std::vector<Ref<GameEntity>>& shown = Rig().gameEntities;
    const bool isNew = !isShown || !std::ranges::equal(subjects, shown, Ref<GameEntity>::SameIdentity());
    TakeStand(stand);
    if (!isNew && Time::Now() < nextSearch)
        return;
    nextSearch = Time::Now() + searchInterval;
    subjects = shown;
    const bool looksAgain = std::exchange(isFirstLook, isNew); // Until the next step some have old bounds.
    if (!isNew && !looksAgain && Clearness() > foundClearness - clearly)
        return;
    TakeBestStand(!isNew && !looksAgain);
    foundClearness = Clearness();
}

/// Stays where it is unless another place is clearly better.
void ClearView::TakeBestStand(bool mayStay)
{
    constexpr float reluctance = 0.3f;
    float most = mayStay ? Worth(stand.Detour(), -Unlimited) + reluctance : -Unlimited;
    for (const Stand& candidate : Stands()) {
        if (most >= best - candidate.Detour())
            break;
        TakeStand(candidate);
        if (const float worth = Worth(candidate.Detour(), most); worth > most) {
            stand = candidate;
            most = worth;
        }
    }
    TakeStand(stand);
}

void ClearView::TakeStand(const Stand& from) const
{
    constexpr float steepPitch = 75;
    GameEntitiesFocusCameraRig& rig = Rig();
    const float limit = from.Detour() > 0 ? maxPitchOnDetour : maxPitch;
    rig.distance = rig.targetDistance * from.nearness;
    rig.yaw = from.yaw;
    const float pitch = std::atan2(height + from.rise - rig.targetPosition.y, rig.distance) * Degrees;
    rig.pitch = from.isSteep ? steepPitch : Clamp(pitch, -limit, limit);
    rig.viewportFocusPoint = usualFocusPoint;
    if (IsPartlyCovered())
        rig.viewportFocusPoint = FocusPointIndoors();
}

void ClearView::TurnRound(float time)
{
    GameEntitiesFocusCameraRig& rig = Rig();
    smoothYaw.followSmoothTime = smoothPitch.followSmoothTime = smoothFocusPoint.followSmoothTime = time;
    smoothYaw.FollowToTargetValue(rig.yaw);
    smoothPitch.FollowToTargetValue(rig.pitch);
    smoothFocusPoint.FollowToTargetValue({rig.viewportFocusPoint.x, rig.viewportFocusPoint.y, 0});
    rig.yaw = smoothYaw.Value();
    rig.pitch = smoothPitch.Value();
    rig.viewportFocusPoint = smoothFocusPoint.Value().XY();
}

/// Where the middle of the props may be seen for all of them to be in the free part.
Rect ClearView::FocusRange() const
{
    const GameEntitiesFocusCameraRig& rig = Rig();
    Bounds props{rig.targetPosition, Vec3::Zero};
    for (GameEntity* prop : subjects)
        if (prop)
            props.Unite(prop->GetCachedBoundsSafely());
    const Vec3 reach = props.Transformed(Affine::From(Vec3::Zero, rig.CameraRotation()).Inverse()).extents;
    constexpr float elbowRoom = 0.05f; // Between them and what covers the rest.
    const float height = 2 * View().slope.y * rig.distance;
    const Vec2 margin =
        Vec2{reach.x / ScreenNumberSync::AspectRatio(), reach.y} / height + Vec2::One * elbowRoom;
    const Vec2 middle = free.Center();
    return Rect::FromMinMax(Min(middle, free.Min() + margin), Max(middle, free.Max() - margin));
}

/// Has the picture end where the room does, as far as the props stay in its free part.
Vec2 ClearView::FocusPointIndoors() const
{
    const GameEntitiesFocusCameraRig& rig = Rig();
    const std::optional<Bounds> house = CameraFocusBoundsStorage::WholeBounds();
    const Eye eye = View();
    const Vec3 lens = eye.position;
    if (!house || lens.z >= house->Min().z)
        return ScreenRects::Within(FocusRange(), usualFocusPoint);
    const auto entryAt = [&](Vec2 spot) { // Through its open side, or what continues that.
        const Vec3 way = eye.WayTo(spot);
        return lens + way * ((house->Min().z - lens.z) / std::max(way.z, 1e-3f));
    };
    const Vec2 min = room.Min(), max = room.Max();
    Bounds seen{entryAt(min), Vec3::Zero};
    for (const Vec2 corner : {max, Vec2{min.x, max.y}, Vec2{max.x, min.y}})
        seen.Unite(entryAt(corner));
    const float height = 2 * eye.slope.y * rig.distance;
    const auto way = [&](float Vec3::*axis) {
        const float low = house->Min().*axis - seen.Min().*axis, high = house->Max().*axis - seen.Max().*axis;
        return (low > high ? (low + high) / 2 : Clamp(0.0f, low, high)) / height;
    };
    return ScreenRects::Within(
        FocusRange(), usualFocusPoint - Vec2{way(&Vec3::x) / ScreenNumberSync::AspectRatio(), way(&Vec3::y)});
}

Eye ClearView::View() const
{
    Eye eye = Rig().Sight();
    eye.position += Rig().targetPosition - Rig().FocusPosition();
    return eye;
}

/// For such a detour. What can't reach `toBeat` isn't looked at closely, and worth no more than that.
float ClearView::Worth(float detour, float toBeat) const
{
    constexpr float worthOfRoom = 2.5f, worthOfShape = 1.5f;
    const float cost = detour + ShareWasted() * worthOfRoom + (Crowding() + Flatness()) * worthOfShape;
    if (best - cost <= toBeat)
        return toBeat;
    return std::max(best * Clearness((toBeat + cost) / best) - cost, toBeat);
}

/// Which share of the subjects is seen, of which the first counts twice; below 0 where no camera can
/// stand. What can't be clearer than `toBeat` isn't looked at to the end.
float ClearView::Clearness(float toBeat) const
{
    constexpr int raysAcross = 5;
    const Eye eye = View();
    const Vec3 lens = eye.position;
    if (!CameraFocusBoundsStorage::HasRoomForLens(lens) || Physics::AnyInSphere(lens, 0.3f))
        return -1;
    const auto isShown = [&](Vec3 way) { return eye.Shows(way, free); };
    const float all = static_cast<float>(subjects.size()) + 1;
    float seen = all;
    for (int i = 0; i < std::ssize(subjects) && seen / all > toBeat; ++i) {
        GameEntity* thing = subjects[i];
        if (!thing || !thing->object->ActiveInHierarchy())
            continue;
        const float share = gaze && thing == PlayerEntities::HisHead()
            ? ShareOfHim()
            : Scenery::ShareSeen(*thing, lens, isShown, raysAcross);
        seen -= (i == 0 ? 2 : 1) * (1 - share);
    }
    return seen / all;
}

/// Above all his face, be it from aside rather than the back of his cap; but with too little of the rest he
/// would seem to end at the photograph, or to have a board through his belly.
float ClearView::ShareOfHim() const
{
    constexpr float headAlone = 0.4f, fromBehind = 110;
    const std::vector<MustSee>& limbs = MustSee::Of(MustSee::Limb);
    const Eye eye = View();
    const Vec3 lens = eye.position, side = eye.look * Vec3::Right * 0.15f;
    const auto isShown = [&](Vec3 way) { return eye.Shows(way, free); };
    const auto isSeen = [&](const MustSee& limb) {
        const Vec3 way = limb.box.center - lens;
        return isShown(way + side) && isShown(way - side) &&
            Scenery::IsSeen(limb.box.center, limb.whose, lens);
    };
    const float rest = static_cast<float>(std::ranges::count_if(limbs, isSeen)) /
        static_cast<float>(std::max<size_t>(limbs.size(), 1));
    const float turned = Scenery::ShareTurned(*gaze, lens, fromBehind);
    return Lerp(headAlone, 1, rest) * turned * turned *
        Scenery::ClearnessOfFace(*PlayerEntities::HisHead(), lens, isShown);
}

/// How much of what shows the room looks past it, or at something much nearer than what the view is about,
/// such as a teapot on the next table.
float ClearView::ShareWasted() const
{
    constexpr float near = 0.65f, rug = 0.1f;
    const std::optional<Bounds> house = CameraFocusBoundsStorage::WholeBounds();
    const Eye eye = View();
    const float length = Rig().distance * near;
    return eye.ShareOf(room, [&](Vec3 way) {
        const Hit hit = Physics::Raycast(eye.position, way, length);
        const GameEntity* before = GameEntity::GetFrom(hit.collider.Get());
        return (house && !CameraFocusBoundsStorage::IsSeenAlong(way, eye.position, *house)) ||
            (hit && hit.point.y > (house ? house->Min().y + rug : -Unlimited) &&
                !std::ranges::count(subjects, before, &Ref<GameEntity>::Get));
    });
}

/// By how much a subject leaves too little room around it, such as one that stands right before the lens.
float ClearView::Crowding() const
{
    const Eye eye = View();
    float largest = 0;
    for (GameEntity* thing : subjects)
        if (thing) {
            const Bounds& box = thing->GetCachedBoundsSafely();
            largest =
                std::max(largest, box.extents.Length() / std::max(Distance(box.center, eye.position), 0.01f));
        }
    return std::max(largest / eye.slope.y - roomy, 0.0f);
}

/// Whether a plate is seen from its edge: how much lower than half its length the flattest subject looks.
float ClearView::Flatness() const
{
    constexpr float half = 0.5f;
    float flattest = half;
    const Vec3 lens = View().position;
    for (GameEntity* thing : subjects)
        if (thing) {
            const Bounds& box = thing->GetCachedBoundsSafely();
            const Vec3 up = Quat::Look(box.center - lens) * Vec3::Up, size = box.extents;
            flattest = std::min(flattest,
                Dot(size, {std::abs(up.x), std::abs(up.y), std::abs(up.z)}) /
                    std::max({size.x, size.y, size.z, 0.01f}));
        }
    return half - flattest;
}

}
