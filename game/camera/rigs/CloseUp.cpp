#include "game/camera/rigs/CloseUp.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Renderer.h"
#include "framework/values/ScreenNumberSync.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/camera/CameraFocusBoundsStorage.h"
#include "game/camera/sight/MustSee.h"
#include "game/camera/sight/Subjects.h"
#include "game/common/ui/ScreenRects.h"
#include "game/entities/GameEntity.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/face/PlayerHeadYawToCamera.h"

namespace game {

namespace {

constexpr float hardly = 0.1f; ///< Of a thing.

bool IsWithin(const Rect& area, const Rect& place)
{
    return area.Contains(place.Min()) && area.Contains(place.Max());
}

}

bool CloseUp::HoldsBoth(GameEntity& thing, GameEntity& other, float leeway)
{
    constexpr float widest = 2.2f, touching = 0.5f;
    const Bounds box = thing.GetCachedBoundsSafely(), next = other.GetCachedBoundsSafely();
    Bounds both = box;
    both.Unite(next);
    return both.Size().Length() < std::min(widest, 1.3f + box.Size().Length()) + leeway ||
        BoundsUtility::Distance(box, next) < touching + leeway;
}

Vec3 CloseUp::Lens() const { return rig->CameraPosition() - rig->FocusPosition() + rig->targetPosition; }

Vec3 CloseUp::WayTo(Vec2 spot) const
{
    const float slope = std::tan(rig->FieldOfView() / 2 * Radians);
    return rig->CameraRotation() *
        Vec3{(spot.x * 2 - 1) * slope * ScreenNumberSync::AspectRatio(), (spot.y * 2 - 1) * slope, 1};
}

std::optional<Vec2> CloseUp::SpotAlong(Vec3 way) const
{
    const Vec3 ahead = rig->CameraRotation().Inverse() * way;
    if (ahead.z <= 0)
        return std::nullopt;
    const Vec2 at = ahead.XY() / (ahead.z * std::tan(rig->FieldOfView() / 2 * Radians));
    return (Vec2{at.x / ScreenNumberSync::AspectRatio(), at.y} + Vec2{1, 1}) / 2;
}

std::optional<Rect> CloseUp::PlaceOf(const Bounds& box) const
{
    const std::optional<Vec2> spot = SpotOf(box.center);
    if (!spot)
        return std::nullopt;
    const Vec3 size = box.Transformed(Affine::From(Vec3::Zero, rig->CameraRotation()).Inverse()).extents /
        (Distance(box.center, Lens()) * std::tan(rig->FieldOfView() / 2 * Radians) * 2);
    const Vec2 reach{size.x / ScreenNumberSync::AspectRatio(), size.y};
    return Rect::FromMinMax(*spot - reach, *spot + reach);
}

std::optional<Rect> CloseUp::PlaceOfCap() const
{
    constexpr float radius = 0.17f;
    return gaze ? PlaceOf({gaze->FaceToward(Lens()).bulk[1], Vec3::One * radius}) : std::nullopt;
}

/// Where it will be drawn: for another lens it was elsewhere.
Bounds CloseUp::HisFace() const
{
    constexpr float withBrim = 0.16f, ahead = 0.35f;
    const PlayerHeadYawToCamera::Face face = gaze->FaceToward(Lens());
    return {Lerp(face.bulk[0], face.features[3], ahead), Vec3::One * withBrim};
}

float CloseUp::CapBeyond() const
{
    const std::optional<Rect> cap = PlaceOfCap();
    return cap ? cap->Max().y - room.Max().y : -1;
}

float CloseUp::TrunkBeyond() const
{
    constexpr float belly = 0.06f;
    const std::vector<MustSee>& limbs = MustSee::Of(MustSee::Limb);
    const std::optional<Vec2> trunk = limbs.empty() ? std::nullopt : SpotOf(limbs.back().box.center);
    return trunk ? trunk->x + belly - room.Max().x : -1;
}

bool CloseUp::Shows(Vec3 way) const
{
    const std::optional<Vec2> spot = SpotAlong(way);
    return spot && free.Contains(*spot);
}

bool CloseUp::IsAbout(const GameEntity* thing) const
{
    return std::ranges::count(subjects, thing, &Ref<GameEntity>::Get) > 0;
}

float CloseUp::ShareSeen(GameEntity& thing, Scenery::Man manner, bool isCutByFrame) const
{
    constexpr int raysAcross = 5;
    return Scenery::ShareSeen(
        thing, Lens(), [&](Vec3 way) { return !isCutByFrame || Shows(way); }, raysAcross, manner);
}

float CloseUp::Worth(float detour, float toBeat) const
{
    constexpr float worthOfRoom = 2.5f, worthOfShape = 1.5f;
    const float cost = detour + (1 - ShareIndoors()) * worthOfRoom +
        (Crowding() + Flatness()) * worthOfShape + LossOfFaces();
    if (best - cost <= toBeat)
        return toBeat;
    const float clearness = Clearness((toBeat + cost) / best * enough);
    float worth = best * std::min(clearness / enough, 1.0f) - cost;
    if (isOfResult)
        for (const auto loss :
            {&CloseUp::CutOfHim, &CloseUp::Overturned, &CloseUp::HiddenOfHisFace, &CloseUp::CutOfOthers,
                &CloseUp::HiddenOfOtherFaces, &CloseUp::Looming, &CloseUp::HiddenOfHisBody})
            if (worth > toBeat)
                worth -= (this->*loss)();
    return std::max(worth, toBeat);
}

/// Which share of the subjects is seen, of which the worst counts for as much as all; below 0 where no camera
/// can stand. What can't be clearer than `toBeat` isn't looked at to the end.
float CloseUp::Clearness(float toBeat) const
{
    const Vec3 lens = Lens();
    if (!CameraFocusBoundsStorage::HasRoomForLens(lens) || Physics::AnyInSphere(lens, 0.3f))
        return -1;
    float least = 1, sum = 0, weights = 0;
    for (int i = 0; i < std::ssize(subjects) && (least + 1) / 2 > toBeat; ++i) {
        GameEntity* thing = subjects[i];
        if (!thing || !thing->object->ActiveInHierarchy() || rig->GetWeightAt(i) <= 0)
            continue;
        const bool isHisHead = gaze && thing == PlayerEntities::HisHead();
        const float share = isHisHead
            ? Scenery::ShareOfHisFace(*thing, *gaze, lens, [this](Vec3 way) { return Shows(way); })
            : ShareSeen(*thing, Manner());
        least = std::min(least, isHisHead ? share : share * share); // Little is known of half a thing.
        const float weight = i == 0 ? 3 : 1;
        sum += share * weight;
        weights += weight;
    }
    return weights > 0 ? (least + sum / weights) / 2 : 1;
}

float CloseUp::ShareIndoors() const
{
    const std::optional<Bounds> house = CameraFocusBoundsStorage::WholeBounds();
    if (!house)
        return 1;
    constexpr int columns = 8, rows = 5;
    const Vec3 lens = Lens();
    int inside = 0;
    for (int i = 0; i < columns * rows; ++i)
        inside += CameraFocusBoundsStorage::IsSeenAlong(
            WayTo(ScreenRects::MiddleOfCell(room, i, columns, rows)), lens, *house);
    return static_cast<float>(inside) / (columns * rows);
}

/// By how much a subject leaves too little room around it, such as one that stands right before the lens.
float CloseUp::Crowding() const
{
    const Vec3 lens = Lens();
    float largest = 0;
    for (GameEntity* thing : subjects)
        if (thing) {
            const Bounds& box = thing->GetCachedBoundsSafely();
            largest = std::max(largest, box.extents.Length() / std::max(Distance(box.center, lens), 0.01f));
        }
    return std::max(largest / std::tan(rig->FieldOfView() / 2 * Radians) - roomy, 0.0f);
}

/// Whether a plate is seen from its edge: how much lower than half its length the flattest subject looks.
float CloseUp::Flatness() const
{
    constexpr float half = 0.5f;
    float flattest = half;
    const Vec3 lens = Lens();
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

float CloseUp::LossOfFaces() const
{
    if (!isOfResult)
        return 0;
    constexpr float cut = 0.5f, small = 0.06f;
    float loss = isWithoutHim ? 0 : LossOfHisFace();
    for (const MustSee& face : MustSee::Of(MustSee::Face)) {
        const std::optional<Rect> place = PlaceOf(face.box);
        if (place && Rect{0, 0, 1, 1}.Contains(place->Center()) && !IsWithin(free, *place) &&
            place->height > small)
            loss += cut;
    }
    return loss;
}

/// It is worth a small detour to have it beside what the view is about, and a longer one not to have it cut,
/// nor the back of his cap in its place.
float CloseUp::LossOfHisFace() const
{
    constexpr float without = 0.3f, turnedAway = 0.7f, cut = 0.9f, cutCap = 4; // By share of the height.
    const std::vector<MustSee>& face = MustSee::Of(MustSee::HisFace);
    if (face.empty() || !gaze)
        return 0;
    const std::optional<Rect> place = PlaceOf(face.front().box);
    if (!place || !Rect{0, 0, 1, 1}.Contains(place->Center()))
        return without;
    if (!IsWithin(free, *place))
        return cut;
    return turnedAway * (1 - Scenery::ShareTurned(*gaze, Lens())) + cutCap * std::max(CapBeyond(), 0.0f);
}

/// Which share of his trunk, hands and feet is covered, where his face is seen: he would end at the
/// photograph.
float CloseUp::CutOfHim() const
{
    constexpr float worth = 0.5f;
    const std::vector<MustSee>& limbs = MustSee::Of(MustSee::Limb);
    const auto isOpen = [this](const MustSee& one) {
        const std::optional<Vec2> spot = SpotOf(one.box.center);
        return spot && open.Contains(*spot);
    };
    if (!HasHim() || limbs.empty() || !isOpen(MustSee::Of(MustSee::HisFace).front()))
        return 0;
    return worth *
        (1 - static_cast<float>(std::ranges::count_if(limbs, isOpen)) / static_cast<float>(limbs.size()));
}

/// How far his face stands on its head for a lens that looks down on it. From the front it just hangs.
float CloseUp::Overturned() const
{
    if (!HasHim())
        return 0;
    const auto [leftEye, rightEye, brow, nose, mouth] = gaze->FaceToward(Lens()).features;
    if (!Shows(nose - Lens()))
        return 0;
    const float upright = Dot((brow - mouth).Normalized(), rig->CameraRotation() * Vec3::Up);
    return std::max(-upright, 0.0f) * std::sin(std::max(rig->pitch, 0.0f) * Radians);
}

/// By how much something covers his face, such as the pot on a table, or its leg.
float CloseUp::HiddenOfHisFace() const
{
    constexpr float worth = 0.7f;
    GameEntity* head = HasHim() ? PlayerEntities::HisHead() : nullptr;
    return head && Shows(head->GetCachedBoundsSafely().center - Lens())
        ? worth * Scenery::ShareOfFaceCovered(*head, Lens())
        : 0;
}

/// Such as by the end of a shelf beside which he hangs: from a little above it wouldn't seem to go through
/// him.
float CloseUp::HiddenOfHisBody() const
{
    constexpr float worth = 1.4f; // Of all of it.
    if (!HasHim() || !PlayerEntities::HisHead() || !Shows(HisFace().center - Lens()))
        return 0;
    const auto& parts = Player::Instance()->Body()->ChildRigidbodies();
    const auto isHidden = [lens = Lens()](const Rigidbody* part) {
        return !Scenery::IsSeen(part->WorldCentreOfMass(), PlayerEntities::HisHead(), lens);
    };
    return worth * static_cast<float>(std::ranges::count_if(parts, isHidden)) /
        static_cast<float>(parts.size());
}

float CloseUp::HiddenOfOtherFaces() const
{
    if (!isOfResult)
        return 0;
    float hidden = 0;
    for (const MustSee& face : MustSee::Of(MustSee::Face))
        if (face.whose && Subjects::IsWanted(*face.whose) && !IsAbout(face.whose) &&
            open.Contains(SpotOf(face.box.center).value_or(Vec2{-1, -1})))
            hidden += Scenery::ShareOfFaceCovered(*face.whose, Lens());
    return hidden;
}

/// Whatever else the words name is seen whole or not at all, rather than cut by the photograph or a table.
float CloseUp::CutOfOthers() const
{
    constexpr float worth = 0.8f;
    float cut = 0;
    for (const MustSee& named : MustSee::Of(MustSee::Wanted)) {
        const std::optional<Rect> place = PlaceOf(named.box);
        if (!place || IsAbout(named.whose))
            continue;
        const float shown = ScreenRects::SharedArea(*place, open) / ScreenRects::Area(*place);
        if (shown > hardly)
            cut = std::max({cut, 4 * shown * (1 - shown), 1 - ShareSeen(*named.whose, Manner(), false)});
    }
    return worth * cut;
}

/// How much of the picture is taken by things much nearer than what it is about, such as a teapot on the next
/// table.
float CloseUp::Looming() const
{
    constexpr int columns = 6, rows = 4;
    constexpr float worth = 1.5f, near = 0.65f, rug = 0.1f;
    const std::optional<Bounds> house = CameraFocusBoundsStorage::WholeBounds();
    const float floor = house ? house->Min().y + rug : -Unlimited;
    const Vec3 lens = Lens();
    const float length = rig->distance * near;
    const auto isInTheWay = [&](const Component* part, Vec3 point) {
        return part && point.y > floor && !(isWithoutHim && part->GetAbove<Player>()) &&
            !IsAbout(GameEntity::GetFrom(part));
    };
    int taken = 0;
    for (int i = 0; i < columns * rows; ++i) {
        const Vec3 way = WayTo(ScreenRects::MiddleOfCell(room, i, columns, rows));
        const Hit hit = Physics::Raycast(lens, way, length);
        const auto drawn = hit ? Scenery::Sight() : Scenery::FirstAlong({lens, way.Normalized()}, length);
        taken += isInTheWay(hit.collider.Get(), hit.point) || isInTheWay(drawn.renderer, drawn.point);
    }
    return worth * static_cast<float>(taken) / (columns * rows);
}

bool CloseUp::IsSpoiltByHim() const
{
    constexpr float mostHidden = 0.25f, mostOverturned = 0.5f;
    const auto isHiddenByHim = [&](GameEntity* thing) {
        return thing && !thing->GetAbove<Player>() &&
            ShareSeen(*thing, Scenery::Man::ShownThrough) <
            (1 - mostHidden) * ShareSeen(*thing, Scenery::Man::Absent);
    };
    const bool isAboutThing = !subjects.empty() && subjects.front() && !subjects.front()->GetAbove<Player>();
    return isOfResult && HasHim() && isAboutThing &&
        (std::ranges::any_of(subjects, isHiddenByHim) || Overturned() > mostOverturned ||
            (!ShowsHisFace() && ShowsAnyOfHim()));
}

/// With his trunk behind it, and not his feet before it.
bool CloseUp::ShowsHisFace() const
{
    constexpr float mostHidden = 0.3f, leastTurned = 0.15f, feetForemost = 0.35f;
    const Vec3 lens = Lens(), trunk = MustSee::Of(MustSee::Limb).back().box.center;
    const Bounds face = HisFace();
    const std::optional<Rect> place = PlaceOf(face);
    const std::optional<Vec2> middle = SpotOf(trunk);
    return Distance(lens, trunk) + feetForemost >= Distance(lens, face.center) && place &&
        IsWithin(free, *place) && middle && room.Contains(*middle) &&
        Scenery::ShareOfFaceCovered(
            *PlayerEntities::HisHead(), lens, [this](Vec3 way) { return Shows(way); }) <= mostHidden &&
        Scenery::ShareTurned(*gaze, lens) >= leastTurned;
}

/// Also where the middle of his head is beyond the edge.
bool CloseUp::ShowsAnyOfHim() const
{
    constexpr float limb = 0.03f;
    constexpr Rect screen{-limb, -limb, 1 + 2 * limb, 1 + 2 * limb};
    const std::optional<Rect> cap = PlaceOfCap();
    return (cap && screen.Overlaps(*cap)) ||
        std::ranges::any_of(Player::Instance()->Body()->ChildRigidbodies(), [&](const Rigidbody* part) {
            const std::optional<Vec2> spot = SpotOf(part->Position());
            return spot && screen.Contains(*spot);
        });
}

}
