#include "game/camera/rigs/ClearView.h"
#include "engine/core/RectTransform.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "framework/values/ScreenNumberSync.h"
#include "game/camera/CameraFocusBoundsStorage.h"
#include "game/camera/sight/MustSee.h"
#include "game/common/ui/ScreenRects.h"
#include "game/entities/GameEntity.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/stories/photos/GamePhotoStorage.h"

namespace game {

/// The shortest detour first.
const std::vector<ClearView::Stand>& ClearView::Stands()
{
    static const std::vector<Stand> stands = [] {
        std::vector<Stand> all;
        for (const float nearness : {1.0f, 0.7f, 0.5f, 0.35f})
            for (const float rise : {0.0f, 0.8f, 1.6f, -0.8f, -1.5f})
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
    picture.rig = Get<GameEntitiesFocusCameraRig>();
}

void ClearView::OnAfterFrame()
{
    GameEntitiesFocusCameraRig& rig = Rig();
    if (rig.Weight() <= 0) {
        isShown = picture.isWithoutHim = false;
        return;
    }
    MeasureScreen();
    if (const Player* man = picture.gaze ? nullptr : Player::Instance())
        picture.gaze = man->GetBelow<PlayerHeadYawToCamera>();
    const float shownDistance = rig.distance;
    rig.distanceRange = usualRange;
    rig.Focus();
    const bool wasWithoutHim = picture.isWithoutHim;
    Search();
    const bool isCut = isShown && picture.isWithoutHim != wasWithoutHim; // He would vanish before one's eyes.
    if (isCut) {
        rig.smoothPosition.Value(rig.targetPosition);
        rig.smoothDistance.Value(rig.distance);
    }
    TurnRound(isShown && !isCut ? turnTime : 0);
    rig.distanceRange = {{std::min(usualRange.min, rig.distance), rig.distance}};
    if (!isCut)
        rig.distance = shownDistance; // It follows softly.
    isShown = true;
}

/// The paper tells a line at a time, and each makes it taller. Where nothing covers the screen, the props are
/// to be well inside a photograph.
void ClearView::MeasureScreen()
{
    constexpr float inner = 0.85f;
    picture.roomy = roomy;
    picture.isOfResult = IsPartlyCovered() && !ofHimAlone;
    picture.room = roomArea.width > 0 ? roomArea : freeArea;
    picture.free = freeArea;
    if (paper && paper->object->ActiveInHierarchy()) {
        const float top = ScreenRectOf(*paper).Max().y / static_cast<float>(Screen::Height());
        picture.free =
            Rect::FromMinMax({freeArea.x, Clamp(top, freeArea.y, freeArea.Center().y)}, freeArea.Max());
    }
    picture.open =
        Rect::FromMinMax({picture.room.x, std::max(picture.room.y, picture.free.y)}, picture.room.Max());
    if (!IsPartlyCovered())
        picture.free =
            ScreenRects::Around({0.5f, 0.5f}, {photoAspect * inner / ScreenNumberSync::AspectRatio(), inner});
}

/// When there is something else to show, and from time to time, as things move. Then the rig stands in the
/// best place.
void ClearView::Search()
{
    constexpr float farther = 1.1f, clearly = 0.1f;
    const std::vector<Ref<GameEntity>>& shown = Rig().gameEntities;
    const bool isNew =
        !isShown || !std::ranges::equal(picture.subjects, shown, Ref<GameEntity>::SameIdentity());
    TakeStand(stand);
    if (!isNew && Time::Now() < nextSearch && !HasLostFace())
        return;
    nextSearch = Time::Now() + searchInterval;
    if (isNew) {
        picture.subjects = shown;
        picture.isWithoutHim = false;
    }
    if (isNew || Rig().targetDistance > framedDistance * farther || !picture.IsClear() || HasLostFace() ||
        picture.HiddenOfOtherFaces() > framedHidden + clearly)
        TakeBestStand(!isNew);
    if (picture.IsSpoiltByHim())
        LeaveHimOut();
    framedDistance = Rig().targetDistance;
    framedLoss = picture.LossOfFaces();
    framedHidden = picture.HiddenOfOtherFaces();
}

/// As he has moved since, or the paper has grown over it.
bool ClearView::HasLostFace() const
{
    constexpr float clearly = 0.2f;
    return picture.LossOfFaces() > framedLoss + clearly;
}

void ClearView::LeaveHimOut()
{
    GameEntitiesFocusCameraRig& rig = Rig();
    picture.isWithoutHim = true;
    std::erase(rig.gameEntities, PlayerEntities::HisHead());
    picture.subjects = rig.gameEntities;
    rig.Focus();
    TakeBestStand(false);
}

/// Stays where it is unless another place is clearly better.
void ClearView::TakeBestStand(bool mayStay)
{
    constexpr float reluctance = 0.3f;
    float most = mayStay ? picture.Worth(stand.Detour(), -Unlimited) + reluctance : -Unlimited;
    for (Stand candidate : Stands()) {
        if (most >= CloseUp::best - candidate.Detour())
            break;
        TakeStand(candidate);
        candidate.lean = LeanTowardHim();
        TakeStand(candidate);
        if (const float worth = picture.Worth(candidate.Detour(), most); worth > most) {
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
        rig.viewportFocusPoint = FocusPointIndoors() + from.lean;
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
    for (GameEntity* prop : picture.subjects)
        if (prop)
            props.Unite(prop->GetCachedBoundsSafely());
    const Vec3 reach = props.Transformed(Affine::From(Vec3::Zero, rig.CameraRotation()).Inverse()).extents;
    constexpr float elbowRoom = 0.05f; // Between them and what covers the rest.
    const float height = 2 * std::tan(rig.FieldOfView() / 2 * Radians) * rig.distance;
    const Vec2 margin =
        Vec2{reach.x / ScreenNumberSync::AspectRatio(), reach.y} / height + Vec2::One * elbowRoom;
    return Rect::FromMinMax(
        Min(usualFocusPoint, picture.free.Min() + margin), Max(usualFocusPoint, picture.free.Max() - margin));
}

/// Has the picture end where the room does, as far as the props stay in its free part.
Vec2 ClearView::FocusPointIndoors() const
{
    const GameEntitiesFocusCameraRig& rig = Rig();
    const std::optional<Bounds> house = CameraFocusBoundsStorage::WholeBounds();
    const Vec3 lens = picture.Lens();
    if (!house || lens.z >= house->Min().z)
        return usualFocusPoint;
    const auto entryAt = [&](Vec2 spot) { // Through its open side, or what continues that.
        const Vec3 way = picture.WayTo(spot);
        return lens + way * ((house->Min().z - lens.z) / std::max(way.z, 1e-3f));
    };
    const Vec2 min = picture.room.Min(), max = picture.room.Max();
    Bounds seen{entryAt(min), Vec3::Zero};
    for (const Vec2 corner : {max, Vec2{min.x, max.y}, Vec2{max.x, min.y}})
        seen.Unite(entryAt(corner));
    const float height = 2 * std::tan(rig.FieldOfView() / 2 * Radians) * rig.distance;
    const auto way = [&](float Vec3::*axis) {
        const float low = house->Min().*axis - seen.Min().*axis, high = house->Max().*axis - seen.Max().*axis;
        return (low > high ? (low + high) / 2 : Clamp(0.0f, low, high)) / height;
    };
    return ScreenRects::Within(
        FocusRange(), usualFocusPoint - Vec2{way(&Vec3::x) / ScreenNumberSync::AspectRatio(), way(&Vec3::y)});
}

/// For his face to be in the free part as well, and best with the rest of him, if there is room for that
/// beside the props and no less of the house is seen.
Vec2 ClearView::LeanTowardHim() const
{
    GameEntity* head = picture.isOfResult && !picture.isWithoutHim ? PlayerEntities::HisHead() : nullptr;
    const std::optional<Vec2> face =
        head ? picture.SpotOf(head->GetCachedBoundsSafely().center) : std::nullopt;
    if (!face)
        return {};
    constexpr Vec2 cheek{0.055f, 0.1f}; // He may yet turn over.
    constexpr float bubble = 0.08f;     // What a prop says is above it.
    const Rect free = picture.free, range = FocusRange();
    Vec2& focus = Rig().viewportFocusPoint;
    const float top = std::min(free.Max().y - cheek.y, face->y - picture.CapBeyond());
    const Vec2 forFace = Max(free.Min() + cheek, Min(*face, {free.Max().x - cheek.x, top})) - *face;
    const float play = std::min(face->x - free.x - cheek.x, focus.x - range.x) + forFace.x;
    const Vec2 forBody = forFace - Vec2{Clamp(picture.TrunkBeyond() + forFace.x, 0, std::max(play, 0.0f)), 0};
    if (forBody == Vec2::Zero)
        return {};
    const float indoors = picture.ShareIndoors();
    const auto isFine = [&](Vec2 lean) {
        const Vec2 leaning = focus + lean;
        if (leaning.y > usualFocusPoint.y + bubble || ScreenRects::Within(range, leaning) != leaning)
            return false;
        const Vec2 before = std::exchange(focus, leaning);
        const bool isWorse = picture.ShareIndoors() < indoors;
        focus = before;
        return !isWorse;
    };
    return isFine(forBody) ? forBody : isFine(forFace) ? forFace : Vec2::Zero;
}

}
