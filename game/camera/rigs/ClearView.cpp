#include "game/camera/rigs/ClearView.h"
#include "engine/core/RectTransform.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Renderer.h"
#include "engine/system/Screen.h"
#include "engine/ui/canvas/Canvas.h"
#include "framework/values/ScreenNumberSync.h"
#include "game/camera/CameraFocusBoundsStorage.h"
#include "game/camera/sight/MustSee.h"
#include "game/common/ui/ScreenRects.h"
#include "game/entities/GameEntity.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/body/PlayerBody.h"

namespace game {

namespace {

constexpr float pictureWidth = 1.33f; ///< For a height of 1: that of photos, and of what lies beside them.
constexpr float inner = 0.85f;        ///< The share of the picture that isn't its edge.
constexpr float hardly = 0.1f;        ///< Of a prop or a face.
constexpr float capRadius = 0.17f;

/// Whether a prop is a part of him, and not the one that he is known by.
bool IsBodyOf(const Player* man, const GameEntity& prop) { return man && man->Entities().Head() != &prop; }

bool IsWithin(const Rect& area, const Rect& place)
{
    return area.Contains(place.Min()) && area.Contains(place.Max());
}

}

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

void ClearView::OnAfterFrame()
{
    GameEntitiesFocusCameraRig& rig = Rig();
    if (rig.Weight() <= 0) {
        isShown = isWithoutHim = false;
        return;
    }
    area = FreeArea();
    if (const Player* man = gaze ? nullptr : Player::Instance())
        gaze = man->GetBelow<PlayerHeadYawToCamera>();
    const float shownDistance = rig.distance;
    rig.distanceRange = usualRange;
    rig.Focus();
    const bool wasWithoutHim = isWithoutHim;
    Search();
    TakeStand(stand);
    const bool isCut = isShown && isWithoutHim != wasWithoutHim; // He would vanish before one's eyes.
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

/// When there is something else to show, and from time to time, as things move.
void ClearView::Search()
{
    const std::vector<Ref<GameEntity>>& shown = Rig().gameEntities;
    const bool isNew = !isShown || !std::ranges::equal(subjects, shown, Ref<GameEntity>::SameIdentity());
    if (!isNew && Time::Now() < nextSearch && !HasLostFace())
        return;
    subjects = shown;
    nextSearch = Time::Now() + searchInterval;
    if (isNew)
        isWithoutHim = false;
    if (isNew && forPhoto)
        FrameForPhoto();
    else if (isNew || HasGrown() || SightFrom(stand).Clearness() < enough || HasLostFace() ||
        HiddenOfOtherFaces() > framedHidden + hardly)
        stand = BestStand(!isNew);
    if (IsSpoiltByHim())
        LeaveHimOut();
    framedDistance = Rig().targetDistance;
    TakeStand(stand);
    framedLoss = LossOfFaces();
    framedHidden = HiddenOfOtherFaces();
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

void ClearView::LeaveHimOut()
{
    GameEntitiesFocusCameraRig& rig = Rig();
    isWithoutHim = true;
    std::erase(rig.gameEntities, PlayerEntities::HisHead());
    subjects = rig.gameEntities;
    rig.Focus();
    stand = BestStand(false);
}

/// Whether he hides what the view is about, or shows anything but his face.
bool ClearView::IsSpoiltByHim() const
{
    const Player* man = Player::Instance();
    GameEntity* head = PlayerEntities::HisHead();
    if (!IsPartlyCovered() || forPhoto || isWithoutHim || !gaze || !man || !man->Body() || !head ||
        subjects.empty() || !subjects.front() || subjects.front()->GetAbove<Player>())
        return false;
    constexpr float mostHidden = 0.25f, mostOfFaceHidden = 0.3f, leastTurned = 0.15f, limb = 0.03f;
    TakeStand(stand);
    const Vec3 lens = Lens();
    const auto isInPicture = [this](Vec3 way) { return IsInPicture(way); };
    const auto isHidden = [&](GameEntity* thing) {
        const auto share = [&](Scenery::Man manner) {
            return Scenery::ShareSeen(*thing, lens, isInPicture, 5, manner);
        };
        return thing && !thing->GetAbove<Player>() &&
            share(Scenery::Man::ShownThrough) < (1 - mostHidden) * share(Scenery::Man::Absent);
    };
    constexpr float mostOverturned = 0.5f;
    if (std::ranges::any_of(subjects, isHidden) || Overturned() > mostOverturned)
        return true;
    constexpr float length = 0.35f; // Of what one sees first where he lies feet foremost.
    const MustSee& trunk = MustSee::Of(MustSee::Limb).back();
    const Vec3 nose = MustSee::Of(MustSee::HisFace).front().box.center;
    const bool isFeetForemost = Distance(lens, trunk.box.center) + length < Distance(lens, nose);
    const std::optional<Rect> face = PlaceOf(MustSee::Of(MustSee::HisFace).front().box);
    const std::optional<Vec2> middle = SpotOf(trunk.box.center - lens);
    if (!isFeetForemost && face && IsWithin(area, *face) && middle && RoomArea().Contains(*middle) &&
        Scenery::ShareOfFaceCovered(*head, lens, isInPicture) <= mostOfFaceHidden &&
        Scenery::ShareTurned(*gaze, lens) >= leastTurned)
        return false;
    constexpr Rect screen{-limb, -limb, 1 + 2 * limb, 1 + 2 * limb};
    const Bounds cap{gaze->FaceToward(lens).bulk[1], Vec3::One * capRadius};
    if (const std::optional<Rect> place = PlaceOf(cap); place && screen.Overlaps(*place))
        return true; // Though the middle of his head is beyond the edge.
    return std::ranges::any_of(man->Body()->ChildRigidbodies(), [&](const Rigidbody* part) {
        const std::optional<Vec2> spot = SpotOf(part->Position() - lens);
        return spot && screen.Contains(*spot);
    });
}

/// What the picture is about, since it was framed.
bool ClearView::HasGrown() const { return Rig().targetDistance > framedDistance * 1.1f; }

/// As he has moved since, or the paper has grown over it.
bool ClearView::HasLostFace() const
{
    constexpr float clearly = 0.2f;
    TakeStand(stand);
    return LossOfFaces() > framedLoss + clearly;
}

// His body may stand out of the picture a little, as may a bed: he would be lost in it. What can't be seen
// from anywhere leaves the room to the rest.
void ClearView::FrameForPhoto()
{
    GameEntitiesFocusCameraRig& rig = Rig();
    constexpr float large = 1;
    rig.weights.assign(subjects.size(), 1);
    for (size_t i = 0; i < subjects.size(); ++i)
        if (GameEntity* prop = subjects[i])
            rig.weights[i] = IsBodyOf(prop->GetAbove<Player>(), *prop)
                ? 0.5f
                : Clamp(large / prop->GetCachedBoundsSafely().extents.Length(), 0.4f, 1);
    rig.Focus();
    stand = BestStand(false);
    TakeStand(stand);
    const Vec3 lens = Lens();
    bool isAnyHidden = false;
    for (size_t i = 0; i < subjects.size(); ++i)
        if (GameEntity* prop = subjects[i];
            prop && !prop->GetAbove<Player>() && ShareSeen(*prop, lens) < hardly) {
            rig.weights[i] = 0;
            isAnyHidden = true;
        }
    if (!isAnyHidden)
        return;
    rig.Focus();
    stand = BestStand(false);
}

void ClearView::TakeStand(const Stand& from) const
{
    GameEntitiesFocusCameraRig& rig = Rig();
    const float limit = from.Detour() > 0 ? maxPitchOnDetour : maxPitch;
    rig.distance = rig.targetDistance * from.nearness;
    rig.yaw = from.yaw;
    const float pitch = std::atan2(height + from.rise - rig.targetPosition.y, rig.distance) * Degrees;
    rig.pitch = from.isSteep ? steepPitch : Clamp(pitch, -limit, limit);
    rig.viewportFocusPoint = usualFocusPoint;
    if (!IsPartlyCovered())
        return;
    SlideIndoors();
    rig.viewportFocusPoint = rig.viewportFocusPoint + from.lean;
}

/// The paper tells a line at a time, and each makes it taller.
Rect ClearView::FreeArea() const
{
    if (!paper || !paper->object->ActiveInHierarchy())
        return freeArea;
    const float top = ScreenRectOf(*paper).Max().y / static_cast<float>(Screen::Height());
    return Rect::FromMinMax({freeArea.x, Clamp(top, freeArea.y, freeArea.Center().y)}, freeArea.Max());
}

/// What one sees of the room above the paper, also where no props are put.
Rect ClearView::OpenArea() const
{
    const Rect& room = RoomArea();
    return Rect::FromMinMax({room.x, std::max(room.y, area.y)}, room.Max());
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
    const float height = 2 * std::tan(rig.FieldOfView() / 2 * Radians) * rig.distance;
    const Vec2 margin =
        Vec2{reach.x / ScreenNumberSync::AspectRatio(), reach.y} / height + Vec2::One * elbowRoom;
    return Rect::FromMinMax(
        Min(usualFocusPoint, area.Min() + margin), Max(usualFocusPoint, area.Max() - margin));
}

/// Has the picture end where the room does, as far as the props stay in its free part.
void ClearView::SlideIndoors() const
{
    GameEntitiesFocusCameraRig& rig = Rig();
    const std::optional<Bounds> room = CameraFocusBoundsStorage::WholeBounds();
    if (!room || Lens().z >= room->Min().z)
        return;
    const Vec2 min = RoomArea().Min(), max = RoomArea().Max();
    Bounds seen{EntryAt(min, *room), Vec3::Zero};
    for (const Vec2 corner : {max, Vec2{min.x, max.y}, Vec2{max.x, min.y}})
        seen.Unite(EntryAt(corner, *room));
    const float height = 2 * std::tan(rig.FieldOfView() / 2 * Radians) * rig.distance;
    const auto way = [&](float Vec3::*axis) {
        const float low = room->Min().*axis - seen.Min().*axis, high = room->Max().*axis - seen.Max().*axis;
        return (low > high ? (low + high) / 2 : Clamp(0.0f, low, high)) / height;
    };
    const Rect range = FocusRange();
    const Vec2 slid = usualFocusPoint - Vec2{way(&Vec3::x) / ScreenNumberSync::AspectRatio(), way(&Vec3::y)};
    rig.viewportFocusPoint = Max(range.Min(), Min(slid, range.Max()));
}

/// For his face to be in the free part as well, and best with the rest of him, if there is room for that
/// beside the props and no less of the house is seen.
Vec2 ClearView::LeanTowardHim() const
{
    const Player* man = IsPartlyCovered() && !forPhoto && !isWithoutHim ? Player::Instance() : nullptr;
    GameEntity* head = man ? man->Entities().Head() : nullptr;
    const std::optional<Vec2> face =
        head ? SpotOf(head->GetCachedBoundsSafely().center - Lens()) : std::nullopt;
    if (!face)
        return {};
    constexpr Vec2 cheek{0.055f, 0.1f}; // He may yet turn over.
    constexpr float bubble = 0.08f;     // What a prop says is above it.
    Vec2& focus = Rig().viewportFocusPoint;
    const float top = std::min(area.Max().y - cheek.y, face->y - HeightOfCapAbove(RoomArea().Max().y));
    const Rect range = FocusRange();
    const Vec2 forFace = Max(area.Min() + cheek, Min(*face, {area.Max().x - cheek.x, top})) - *face;
    const float room = std::min(face->x - area.x - cheek.x, focus.x - range.x) + forFace.x;
    const Vec2 forBody = forFace - Vec2{Clamp(BodyBeyond() + forFace.x, 0, std::max(room, 0.0f)), 0};
    if (forBody == Vec2::Zero)
        return {};
    const float indoors = ShareIndoors();
    const auto isFine = [&](Vec2 lean) {
        const Vec2 leaning = focus + lean;
        if (leaning.y > usualFocusPoint.y + bubble || Max(range.Min(), Min(leaning, range.Max())) != leaning)
            return false;
        const Vec2 before = std::exchange(focus, leaning);
        const bool isWorse = ShareIndoors() < indoors;
        focus = before;
        return !isWorse;
    };
    return isFine(forBody) ? forBody : isFine(forFace) ? forFace : Vec2::Zero;
}

/// By how much of the screen's width his trunk is behind what covers its right side, such as the photograph.
float ClearView::BodyBeyond() const
{
    const std::vector<MustSee>& limbs = MustSee::Of(MustSee::Limb);
    const std::optional<Vec2> trunk = limbs.empty() ? std::nullopt : SpotOf(limbs.back().box.center - Lens());
    constexpr float belly = 0.06f;
    return trunk ? trunk->x + belly - RoomArea().Max().x : -1;
}

/// By how much of the screen's height his cap reaches above a line; less than 0 where it stays below.
float ClearView::HeightOfCapAbove(float line) const
{
    const std::optional<Rect> cap =
        gaze ? PlaceOf({gaze->FaceToward(Lens()).bulk[1], Vec3::One * capRadius}) : std::nullopt;
    return cap ? cap->Max().y - line : -1;
}

/// Stays where it is unless another place is clearly better.
ClearView::Stand ClearView::BestStand(bool mayStay) const
{
    Stand best = stand;
    float bestScore = mayStay ? Score(stand, -Unlimited) + 0.3f : -Unlimited;
    for (Stand candidate : Stands()) {
        if (bestScore >= worthOfSight - candidate.Detour())
            break;
        TakeStand(candidate);
        candidate.lean = LeanTowardHim();
        if (const float score = Score(candidate, bestScore); score > bestScore) {
            best = candidate;
            bestScore = score;
        }
    }
    return best;
}

/// To see them at all is worth any detour. What can't reach the best so far isn't looked at closely.
float ClearView::Score(const Stand& from, float toBeat) const
{
    TakeStand(from);
    const float cost =
        from.Detour() + (1 - ShareIndoors()) * 2.5f + (Crowding() + Flatness()) * 1.5f + LossOfFaces();
    if (worthOfSight - cost <= toBeat)
        return toBeat;
    const float clearness = SightFrom(from, (toBeat + cost) / worthOfSight * enough).Clearness();
    float score = worthOfSight * std::min(clearness / enough, 1.0f) - cost;
    for (const auto loss : {&ClearView::CutOfHim, &ClearView::Overturned, &ClearView::HiddenOfHisFace,
             &ClearView::CutOfOthers, &ClearView::HiddenOfOtherFaces, &ClearView::Looming})
        if (score > toBeat)
            score -= (this->*loss)();
    return std::max(score, toBeat);
}

/// By how much something covers his face, such as the pot on a table, or its leg.
float ClearView::HiddenOfHisFace() const
{
    constexpr float worth = 0.7f;
    GameEntity* head =
        IsPartlyCovered() && !forPhoto && gaze && !isWithoutHim ? PlayerEntities::HisHead() : nullptr;
    return head && IsInPicture(head->GetCachedBoundsSafely().center - Lens())
        ? worth * Scenery::ShareOfFaceCovered(*head, Lens())
        : 0;
}

/// How much of the faces of the card's other things is covered: a marrow that grew hid half the sun.
float ClearView::HiddenOfOtherFaces() const
{
    if (!IsPartlyCovered() || forPhoto)
        return 0;
    float hidden = 0;
    for (const MustSee& face : MustSee::Of(MustSee::Face))
        if (std::ranges::count(MustSee::Of(MustSee::Wanted), face.whose, &MustSee::whose) > 0 &&
            !std::ranges::count(subjects, face.whose, &Ref<GameEntity>::Get) &&
            OpenArea().Contains(SpotOf(face.box.center - Lens()).value_or(Vec2{-1, -1})))
            hidden += Scenery::ShareOfFaceCovered(*face.whose, Lens());
    return hidden;
}

/// Whatever else the words name is seen whole or not at all, rather than cut by the photograph or a table.
float ClearView::CutOfOthers() const
{
    if (!IsPartlyCovered() || forPhoto)
        return 0;
    constexpr float worth = 0.8f;
    float cut = 0;
    for (const MustSee& named : MustSee::Of(MustSee::Wanted)) {
        const std::optional<Rect> place = PlaceOf(named.box);
        if (!place || std::ranges::count(subjects, named.whose, &Ref<GameEntity>::Get))
            continue;
        const float free = ScreenRects::SharedArea(*place, OpenArea()) / ScreenRects::Area(*place);
        if (free > hardly)
            cut = std::max({cut, 4 * free * (1 - free), 1 - ShareSeen(*named.whose, Lens(), false)});
    }
    return worth * cut;
}

/// Which share of his trunk, hands and feet is covered, where his face is seen: he would end at the
/// photograph.
float ClearView::CutOfHim() const
{
    constexpr float worth = 0.5f;
    const std::vector<MustSee>& limbs = MustSee::Of(MustSee::Limb);
    const auto isOpen = [this](const MustSee& one) {
        const std::optional<Vec2> spot = SpotOf(one.box.center - Lens());
        return spot && OpenArea().Contains(*spot);
    };
    if (!IsPartlyCovered() || forPhoto || isWithoutHim || limbs.empty() ||
        !isOpen(MustSee::Of(MustSee::HisFace).front()))
        return 0;
    return worth *
        (1 - static_cast<float>(std::ranges::count_if(limbs, isOpen)) / static_cast<float>(limbs.size()));
}

/// How far his face stands on its head for a lens that looks down on it. From the front it just hangs.
float ClearView::Overturned() const
{
    if (!IsPartlyCovered() || forPhoto || !gaze || isWithoutHim)
        return 0;
    const GameEntitiesFocusCameraRig& rig = Rig();
    const auto [leftEye, rightEye, brow, nose, mouth] = gaze->FaceToward(Lens()).features;
    if (!IsInPicture(nose - Lens()))
        return 0;
    const float upright = Dot((brow - mouth).Normalized(), rig.CameraRotation() * Vec3::Up);
    return std::max(-upright, 0.0f) * std::sin(std::max(rig.pitch, 0.0f) * Radians);
}

/// How much of the free part is taken by things much nearer than what the view is about, such as a teapot on
/// the next table.
float ClearView::Looming() const
{
    if (!IsPartlyCovered() || forPhoto)
        return 0;
    constexpr int columns = 6, rows = 4;
    constexpr float worth = 1.5f, near = 0.65f, rug = 0.1f;
    const std::optional<Bounds> room = CameraFocusBoundsStorage::WholeBounds();
    const float floor = room ? room->Min().y + rug : -Unlimited;
    const Vec3 lens = Lens();
    const float length = Rig().distance * near;
    const auto isInTheWay = [&](const Component* part, Vec3 point) {
        return part && point.y > floor && !(isWithoutHim && part->GetAbove<Player>()) &&
            std::ranges::count(subjects, GameEntity::GetFrom(part), &Ref<GameEntity>::Get) == 0;
    };
    int taken = 0;
    for (int i = 0; i < columns * rows; ++i) {
        const Vec3 way = WayTo(ScreenRects::MiddleOfCell(RoomArea(), i, columns, rows));
        const Hit hit = Physics::Raycast(lens, way, length);
        const auto drawn = hit ? Scenery::Sight() : Scenery::FirstAlong({lens, way.Normalized()}, length);
        taken += isInTheWay(hit.collider.Get(), hit.point) || isInTheWay(drawn.renderer, drawn.point);
    }
    return worth * static_cast<float>(taken) / (columns * rows);
}

/// By how much a prop leaves too little room around it, such as one that stands right before the lens.
float ClearView::Crowding() const
{
    const GameEntitiesFocusCameraRig& rig = Rig();
    const Vec3 lens = Lens();
    float largest = 0;
    for (GameEntity* prop : subjects)
        if (prop) {
            const Bounds& box = prop->GetCachedBoundsSafely();
            largest = std::max(largest, box.extents.Length() / std::max(Distance(box.center, lens), 0.01f));
        }
    const float most = forPhoto ? 0.4f : Unlimited; // Rather a large aunt than none.
    return Clamp(largest / std::tan(rig.FieldOfView() / 2 * Radians) - roomy, 0, most);
}

/// Whether a plate is seen from its edge: how much lower than half its length the flattest prop looks.
float ClearView::Flatness() const
{
    float flattest = 0.5f;
    const Vec3 lens = Lens();
    for (GameEntity* prop : subjects)
        if (prop) {
            const Bounds& box = prop->GetCachedBoundsSafely();
            const Vec3 up = Quat::Look(box.center - lens) * Vec3::Up, size = box.extents;
            flattest = std::min(flattest,
                Dot(size, {std::abs(up.x), std::abs(up.y), std::abs(up.z)}) /
                    std::max({size.x, size.y, size.z, 0.01f}));
        }
    return 0.5f - flattest;
}

/// Where much of the picture is covered, it is worth a small detour to have his face beside what it is about,
/// and a longer one to have no face cut by what covers it, nor the back of his cap in its place.
float ClearView::LossOfFaces() const
{
    if (!IsPartlyCovered() || forPhoto)
        return 0;
    constexpr float withoutHim = 0.3f, turnedAway = 0.7f, cutHim = 0.9f, cutOther = 0.5f, small = 0.06f,
                    cutCap = 4; // By share of the screen's height.
    float loss = 0;
    for (const MustSee::Kind kind : {MustSee::HisFace, MustSee::Face})
        for (const MustSee& face : MustSee::Of(kind)) {
            if (kind == MustSee::HisFace && isWithoutHim)
                continue;
            const std::optional<Rect> place = PlaceOf(face.box);
            const bool isHis = kind == MustSee::HisFace;
            if (!place || !Rect{0, 0, 1, 1}.Contains(place->Center()))
                loss += isHis ? withoutHim : 0;
            else if (!IsWithin(area, *place))
                loss += isHis ? cutHim : place->height > small ? cutOther : 0;
            else if (isHis && gaze)
                loss += turnedAway * (1 - Scenery::ShareTurned(*gaze, Lens())) +
                    cutCap * std::max(HeightOfCapAbove(RoomArea().Max().y), 0.0f);
        }
    return loss;
}

/// How much of the picture, as far as it isn't covered, looks into the room through its open side, and not
/// past its walls or over its roof, nor out of it again.
float ClearView::ShareIndoors() const
{
    const std::optional<Bounds> room = CameraFocusBoundsStorage::WholeBounds();
    if (!room)
        return 1;
    constexpr int columns = 8, rows = 5;
    const Vec3 lens = Lens();
    const bool isIndoors = lens.z >= room->Min().z;
    int inside = 0;
    for (int i = 0; i < columns * rows; ++i) {
        const Vec3 way = WayTo(ScreenRects::MiddleOfCell(RoomArea(), i, columns, rows));
        const Vec3 at = lens + way * ((room->Min().z - lens.z) / way.z);
        const bool isThrough = isIndoors == (way.z < 0) && at.x > room->Min().x && at.x < room->Max().x &&
            at.y > room->Min().y && at.y < room->Max().y;
        inside += isThrough != isIndoors;
    }
    return static_cast<float>(inside) / (columns * rows);
}

/// Where the open side of the room, or what continues it, is seen at a spot of the picture.
Vec3 ClearView::EntryAt(Vec2 spot, const Bounds& room) const
{
    const Vec3 lens = Lens(), way = WayTo(spot);
    return lens + way * ((room.Min().z - lens.z) / std::max(way.z, 1e-3f));
}

Vec3 ClearView::WayTo(Vec2 spot) const
{
    const GameEntitiesFocusCameraRig& rig = Rig();
    const float slope = std::tan(rig.FieldOfView() / 2 * Radians);
    return rig.CameraRotation() *
        Vec3{(spot.x * 2 - 1) * slope * ScreenNumberSync::AspectRatio(), (spot.y * 2 - 1) * slope, 1};
}

Vec3 ClearView::Lens() const
{
    const GameEntitiesFocusCameraRig& rig = Rig();
    return rig.CameraPosition() - rig.FocusPosition() + rig.targetPosition;
}

/// Which share of the props is seen; below 0 where no camera can stand. What can't be clearer than that isn't
/// looked at to the end.
ClearView::Sight ClearView::SightFrom(const Stand& from, float toBeat) const
{
    TakeStand(from);
    const Vec3 lens = Lens();
    Sight sight;
    sight.isPossible = IsInRoom(lens) && !Physics::AnyInSphere(lens, 0.3f);
    for (int i = 0; i < std::ssize(subjects) && sight.isPossible && sight.AtBest() > toBeat; ++i)
        if (GameEntity* prop = subjects[i];
            prop && prop->object->ActiveInHierarchy() && Rig().GetWeightAt(i) > 0) {
            const Player* wearer = prop->GetAbove<Player>();
            if (forPhoto && IsBodyOf(wearer, *prop))
                continue;
            const PlayerHeadYawToCamera* gaze = wearer && !IsBodyOf(wearer, *prop)
                ? wearer->GetBelow<PlayerHeadYawToCamera>().Get()
                : nullptr;
            const float share = gaze
                ? Scenery::ShareOfHisFace(*prop, *gaze, lens, [this](Vec3 way) { return IsInPicture(way); })
                : ShareSeen(*prop, lens);
            // Of a thing that is half hidden, little is recognised.
            sight.least = std::min(sight.least, gaze ? share : share * share);
            const float weight = i == 0 ? 3 : 1; // What the words are about.
            sight.sum += share * weight;
            sight.weights += weight;
        }
    return sight;
}

std::optional<Vec2> ClearView::SpotOf(Vec3 way) const
{
    const GameEntitiesFocusCameraRig& rig = Rig();
    const Vec3 ahead = rig.CameraRotation().Inverse() * way;
    if (ahead.z <= 0)
        return std::nullopt;
    const Vec2 at = ahead.XY() / (ahead.z * std::tan(rig.FieldOfView() / 2 * Radians));
    return (Vec2{at.x / ScreenNumberSync::AspectRatio(), at.y} + Vec2{1, 1}) / 2;
}

/// On the screen, if it lies ahead.
std::optional<Rect> ClearView::PlaceOf(const Bounds& face) const
{
    const GameEntitiesFocusCameraRig& rig = Rig();
    const Vec3 way = face.center - Lens();
    const std::optional<Vec2> spot = SpotOf(way);
    if (!spot)
        return std::nullopt;
    const Vec3 size = face.Transformed(Affine::From(Vec3::Zero, rig.CameraRotation()).Inverse()).extents /
        (way.Length() * std::tan(rig.FieldOfView() / 2 * Radians) * 2);
    const Vec2 reach{size.x / ScreenNumberSync::AspectRatio(), size.y};
    return Rect::FromMinMax(*spot - reach, *spot + reach);
}

bool ClearView::IsInPicture(Vec3 way) const
{
    const std::optional<Vec2> spot = SpotOf(way);
    if (!spot || IsPartlyCovered())
        return spot && area.Contains(*spot);
    const Vec2 aside = *spot * 2 - Vec2{1, 1};
    return std::abs(aside.x) * ScreenNumberSync::AspectRatio() < inner * pictureWidth &&
        std::abs(aside.y) < inner;
}

float ClearView::ShareSeen(GameEntity& prop, Vec3 lens, bool isCutByFrame) const
{
    using enum Scenery::Man;
    constexpr int raysAcross = 5;
    return Scenery::ShareSeen(
        prop, lens, [&](Vec3 way) { return !isCutByFrame || IsInPicture(way); }, raysAcross,
        forPhoto           ? Solid
            : isWithoutHim ? Absent
                           : ShownThrough);
}

/// Or before it, as rooms are open toward the usual view.
bool ClearView::IsInRoom(Vec3 lens) const
{
    const std::optional<Bounds> room = CameraFocusBoundsStorage::WholeBounds();
    if (!room)
        return true;
    const Vec3 min = room->Min() + Vec3::One * wallMargin, max = room->Max() - Vec3::One * wallMargin;
    return lens.x > min.x && lens.x < max.x && lens.y > min.y && lens.y < max.y && lens.z < max.z;
}

}
