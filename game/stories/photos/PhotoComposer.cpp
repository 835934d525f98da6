#include "game/stories/photos/PhotoComposer.h"
#include "engine/physics/Physics.h"
#include "engine/rendering/Renderer.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/camera/CameraFocusBoundsStorage.h"
#include "game/camera/sight/MustSee.h"
#include "game/camera/sight/OutOfPicture.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityScaler.h"
#include "game/entities/looks/KnownByFront.h"
#include "game/hashtags/HashtagStates.h"
#include "game/hashtags/looks/PartHashtagPart.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/missions/kinds/MissionObjectDir.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/stories/photos/GamePhotoStorage.h"

namespace game {

namespace {

constexpr float inner = 0.9f;      ///< The share of the picture that isn't its edge.
constexpr float nearlyAll = 0.97f; ///< Where things may lie.
constexpr float smallHead = 0.37f; ///< In a picture from afar.

Rect MiddleOfPicture(float share) { return ScreenRects::Around({0.5f, 0.5f}, {share, share}); }
float ShareInside(Rect place, float share)
{
    return ScreenRects::SharedArea(place, MiddleOfPicture(share)) / std::max(ScreenRects::Area(place), 1e-6f);
}
/// A share of the picture's height, whether it stands or lies.
float LengthOf(Rect place) { return std::max(place.width * photoAspect, place.height); }
bool IsFramed(Vec3 way, const Eye& eye) { return eye.Shows(way, MiddleOfPicture(inner)); }

/// And hasn't been eaten: what is left of it shrinks away.
bool IsThere(GameEntity& thing)
{
    constexpr float crumb = 0.05f, rest = 0.5f;
    const bool isDead = thing.HashtagStates().HasLife() && thing.HashtagStates().LifeProgress() <= 0;
    return thing.object->ActiveInHierarchy() && thing.GetCachedBoundsSafely().extents.Length() > crumb &&
        !(isDead && thing.Scaler().GetUniformScale() < rest);
}

constexpr float large = 0.8f; ///< Of such things, like a bed, it is enough to see a part.

/// A mug with eyes is still a mug from behind, but what he can't turn in his hands looks on.
bool HasFace(const GameEntity& prop)
{
    return prop.Get<KnownByFront>() || (!prop.IsPlaceable() && MustSee::FaceOf(prop));
}

/// Of a large thing, the part that is nearest to him, or that with its own face.
Bounds CoreOf(GameEntity& prop, Vec3 face)
{
    const Bounds box = prop.GetCachedBoundsSafely();
    Vec3 extents = box.extents * std::min(large / std::max(box.extents.Length(), 0.01f), 1.0f);
    if (const std::optional<Bounds> own = HasFace(prop) ? MustSee::FaceOf(prop) : std::nullopt) {
        face = own->center;
        extents = Min(Max(extents, own->extents), box.extents);
    }
    const Vec3 play = box.extents - extents;
    return {Max(box.center - play, Min(box.center + play, face)), extents};
}

/// Beside what he was after.
float WeightOf(GameEntity& prop)
{
    constexpr float somebody = 1.8f, thing = 1, fixture = 0.7f, furniture = 0.45f;
    const float size = prop.GetCachedBoundsSafely().extents.Length();
    if (HasFace(prop)) // The larger it is, the smaller he becomes beside it.
        return prop.IsPlaceable() ? somebody : std::max(somebody, size);
    if (prop.IsPlaceable())
        return thing;
    return size < large ? fixture : furniture;
}

/// At which an eye that looks along Z has all of a level edge below its picture. Seen from aside, the edge
/// rises to one corner.
float HeightAbove(Vec3 from, Vec3 to, Vec2 slope, Vec2 eye)
{
    constexpr float parallel = 0.01f;
    const Vec3 along = to - from;
    float height = -Unlimited;
    for (const float side : {-slope.x, slope.x}) {
        const float share =
            (eye.x + side * (from.z - eye.y) - from.x) / std::max(along.x - side * along.z, parallel);
        const Vec3 lowest = from + along * Clamp(share, 0, 1);
        height = std::max(height, lowest.y + slope.y * (lowest.z - eye.y));
    }
    return height;
}

bool IsOfHim(const std::shared_ptr<GameEntityObjective>& objective)
{
    const GameEntity* thing = objective ? objective->AchieverEntity() : nullptr;
    return thing && thing->GetAbove<Player>();
}

/// Before he clings to the ceiling, that is: the words will tell that he stayed there.
bool AsksForOtherPose(const Mission* line)
{
    return line && line->As<MissionObjectDir>() && line->Progress() < 1 &&
        std::ranges::all_of(line->Objectives(), IsOfHim);
}

/// Such as high above his aunt. What is done once and for all says nothing of where he is by now.
bool IsWhereToldToBe(const Mission& line)
{
    const auto ofHim = std::ranges::count_if(line.Objectives(), IsOfHim);
    return line.Progress() >= 1 && !line.CanHideIfCompleted() && ofHim > 0 &&
        ofHim < std::ssize(line.Objectives());
}

}

float PhotoComposer::Worth() const
{
    constexpr float untrue = 0.2f;
    const bool isToPose = Actor() && std::ranges::any_of(Actor()->Missions(), AsksForOtherPose);
    return WorthOfSight() * (isToPose ? untrue : 1);
}

float PhotoComposer::WorthOfSight() const
{
    constexpr float perMetre = 0.3f, farthest = 3, whole = 10, covered = 0.8f, without = 0.84f;
    if (isWhole)
        return whole * (isFree ? 1 : covered) * (showsOthers ? 1 : without) * WorthOfPlace();
    if (!head || things.empty() || !things.front().prop)
        return worth;
    const float gap = std::sqrt(
        things.front().prop->GetCachedBoundsSafely().DistanceSquared(head->GetCachedBoundsSafely().center));
    return worth - perMetre * std::min(gap, farthest);
}

float PhotoComposer::WorthOfPlace() const
{
    constexpr float eaten = 0.6f, afar = 0.8f, afarWithOthers = 0.93f, inPlace = 1.1f, inPlaceAfar = 1.02f,
                    elsewhere = 0.92f;
    if (things.empty())
        return eaten;
    if (IsAsTold())
        return isFromAfar ? inPlaceAfar : inPlace;
    if (isFromAfar) { // To hold them all.
        const bool isWithOthers = showsOthers && std::any_of(things.begin() + 1, things.end(), IsSomebody);
        return isWithOthers ? afarWithOthers : afar;
    }
    if (showsFixture)
        return inPlace;
    return NamesAny([](GameEntity& thing) { return !thing.IsPlaceable(); }) ? elsewhere : 1;
}

/// In its own lines, not in what the card before has left to do.
bool PhotoComposer::NamesAny(const std::function<bool(GameEntity& thing)>& test) const
{
    const StoryMission* card = Actor();
    if (!card)
        return false;
    const GameEntityObjectives leftOver = card->LowPriorityObjectives();
    return std::ranges::any_of(card->Missions(), [&](const Mission* line) {
        return line && std::ranges::any_of(line->Objectives(), [&](const auto& objective) {
            GameEntity* thing = objective ? objective->AchieverEntity() : nullptr;
            return thing && !thing->GetAbove<Player>() && !std::ranges::count(leftOver, objective) &&
                test(*thing);
        });
    });
}

bool PhotoComposer::IsAsTold() const
{
    const StoryMission* card = Actor();
    return card && std::ranges::any_of(card->Missions(), [](const Mission* line) {
        return line && IsWhereToldToBe(*line);
    });
}

void PhotoComposer::OnEnable()
{
    views.clear();
    things.clear();
    isWhole = showsFixture = false;
    worth = mostFound = 0;
    step = Step::Propose;
}

void PhotoComposer::OnAfterFrame()
{
    const size_t known = things.size();
    Gather();
    if (!head || !lens)
        return;
    OutOfPicture aside;
    ClearAbove(aside);
    switch (step) {
    case Step::Propose:
        Propose();
        step = Step::Look;
        break;
    case Step::Look:
        constexpr float stillThere = 0.85f; // Things fly about, and he turns away little by little.
        worth = WorthOf(EyeOf(best), true);
        if (things.size() != known || worth < mostFound * stillThere) {
            Propose();
            worth = WorthOf(EyeOf(best), true);
        }
        Look();
    }
    const Eye eye = EyeOf(best);
    lens->transform->PositionAndRotation(eye.position, eye.look);
    isWhole = ShowsBoth(eye);
    isFree = isWhole && IsFree(eye);
    showsFixture = isWhole && ShowsFixture(eye);
    showsOthers = isWhole && ShowsOthers(eye);
    isFromAfar = LengthOf(eye.AreaOf(HeadBox())) < smallHead;
    aside.PutBack();
}

void PhotoComposer::ClearAbove(OutOfPicture& aside) const
{
    constexpr float height = 1.2f, width = 0.5f;
    const Vec3 over = head->GetCachedBoundsSafely().center + Vec3::Up * (height / 2);
    for (const Collider* collider : Physics::OverlapBox(over, {width, height, width}))
        if (GameEntity* thing = GameEntity::GetFrom(collider); thing && !OutOfPicture::Holds(*thing))
            aside.AddPileOf(*thing, Get<GameEntitiesFocusCameraRig>()->gameEntities);
    aside.Draw();
}

void PhotoComposer::Look()
{
    for (int i = 0; i < looksPerFrame && !views.empty() && views.back().promise > worth; ++i) {
        const View view = views.back();
        views.pop_back();
        if (const float value = WorthOf(EyeOf(view), true, worth); value > worth) {
            best = view;
            worth = value;
        }
    }
    mostFound = std::max(mostFound, worth);
}

void PhotoComposer::Gather()
{
    const Player* man = Player::Instance();
    head = man ? man->Entities().Head() : nullptr;
    if (!head)
        return;
    gaze = man->GetBelow<PlayerHeadYawToCamera>();
    hip = man->Body()->ChildRigidbodies().front()->Position();
    limbs.clear();
    for (GameEntity* part : man->Entities().All())
        if (part && part != head && part->object->ActiveInHierarchy())
            limbs.push_back(part->GetCachedBoundsSafely());
    things.clear();
    for (GameEntity* prop : Get<GameEntitiesFocusCameraRig>()->gameEntities)
        if (prop && !prop->GetAbove<Player>() && IsThere(*prop))
            things.push_back({prop, things.empty() ? 2.5f : WeightOf(*prop)});
}

void PhotoComposer::Propose()
{
    constexpr size_t mostFramed = 2;
    views.clear();
    for (const float yaw : {0, 14, -14, 28, -28, 42, -42, 56, -56, 70, -70, 84, -84, 100, -100})
        for (const float pitch : {8, -8, 20, -25, 34, 50, 68})
            for (unsigned framed = 0; framed < 1u << std::min<size_t>(things.size(), mostFramed); ++framed)
                for (const float margin : {0.2f, 0.05f, -0.15f}) {
                    View view{yaw, pitch, framed, margin};
                    const Eye eye = EyeOf(view);
                    view.promise = WorthOf(eye, false);
                    views.push_back(view);
                }
    std::ranges::stable_sort(views, {}, &View::promise);
    if (std::exchange(mostFound, 0) == 0)
        best = views.back();
}

/// With room for what he wears on it.
Bounds PhotoComposer::HeadBox() const
{
    constexpr float hat = 0.2f;
    Bounds box = head->GetCachedBoundsSafely();
    box.Grow(hat);
    return box;
}

/// Where his head and his cap will be once he looks into the lens.
Bounds PhotoComposer::PosedHeadBox(Vec3 lens) const
{
    constexpr float radius = 0.17f;
    if (!gaze)
        return HeadBox();
    const PlayerHeadYawToCamera::Face face = gaze->FaceToward(lens);
    Bounds box{face.bulk.front(), Vec3::Zero};
    for (const Vec3 part : face.bulk)
        box.Unite({part, Vec3::Zero});
    box.Grow(2 * radius);
    return box;
}

/// As near as can be with all that is framed inside the margin.
Eye PhotoComposer::EyeOf(const View& view) const
{
    constexpr float nearest = 2.2f;
    const Quat look = Quat::Euler(view.pitch, view.yaw, 0), toPicture = look.Inverse();
    const Vec3 face = head->GetCachedBoundsSafely().center;
    Eye eye{face, look, Get<GameEntitiesFocusCameraRig>()->FieldOfView(), photoAspect};
    const Vec2 slope = eye.slope * (1 - view.margin);
    // Each point asks for a place right, left, above and below of which, moved back, it is in the picture.
    float right = -Unlimited, left = -Unlimited, up = -Unlimited, down = -Unlimited;
    const auto include = [&](Vec3 point) {
        const Vec3 at = toPicture * (point - face);
        right = std::max(right, at.x - slope.x * at.z);
        left = std::max(left, -at.x - slope.x * at.z);
        up = std::max(up, at.y - slope.y * at.z);
        down = std::max(down, -at.y - slope.y * at.z);
    };
    constexpr float usual = 3;
    for (const Bounds& box : {HeadBox(), PosedHeadBox(face + look * Vec3::Back * usual)})
        std::ranges::for_each(BoundsUtility::GetCornerPoints(box), include);
    for (const Bounds& limb : limbs)
        std::ranges::for_each(BoundsUtility::GetCornerPoints(limb), include);
    for (size_t i = 0; i < things.size(); ++i)
        if (view.framed >> i & 1)
            std::ranges::for_each(BoundsUtility::GetCornerPoints(CoreOf(*things[i].prop, face)), include);
    const float distance = std::max({(right + left) / (2 * slope.x), (up + down) / (2 * slope.y), nearest});
    const float aside = (right - left) / 2;
    eye.position += look * Vec3{aside, (up - down) / 2, -distance};
    // Seen through the open side, he lies low in the picture, where the cut edge of the house would be.
    if (const std::optional<Bounds> house = CameraFocusBoundsStorage::WholeBounds();
        house && eye.position.z < house->Min().z)
    {
        const Vec3 min = house->Min(), from = toPicture * (min - face),
                   to = toPicture * (Vec3{house->Max().x, min.y, min.z} - face);
        const float wanted = HeightAbove(from, to, eye.slope, {aside, -distance}),
                    most = slope.y * distance - down;
        eye.position += look * Vec3::Up * std::max(std::min(wanted, most) - (up - down) / 2, 0.0f);
    }
    return eye;
}

PhotoComposer::Likeness PhotoComposer::LikenessOf(const Eye& eye, bool isLookedAt) const
{
    constexpr float largeMan = 0.7f, largeHead = 0.42f;
    const Rect headArea = eye.AreaOf(isLookedAt ? PosedHeadBox(eye.position) : HeadBox());
    Rect body = headArea;
    float limbsInside = 0;
    for (const Bounds& limb : limbs) {
        const Rect area = eye.AreaOf(limb);
        body = ScreenRects::United(body, area);
        if (!isLookedAt || Scenery::IsSeen(limb.center, head, eye.position))
            limbsInside += ShareInside(area, nearlyAll);
    }
    const float size = std::min({LengthOf(body) / largeMan, LengthOf(headArea) / largeHead, 1.0f});
    const float headInside = ShareInside(headArea, inner);
    float known = headInside * headInside * WithTrunk(eye);
    if (gaze)
        known *= Uprightness(eye) * (isLookedAt ? ShareOfHisFace(eye) : PromiseOfFace(eye));
    return {size,
        size * size * (2.5f * known + limbsInside / static_cast<float>(std::max<size_t>(limbs.size(), 1)))};
}

float PhotoComposer::WorthOf(const Eye& eye, bool isLookedAt, float toBeat) const
{
    constexpr float largeThing = 0.15f, tooLarge = 0.75f, usualPitch = 10, enough = 0.3f;
    if (!CameraFocusBoundsStorage::HasRoomForLens(eye.position) ||
        (isLookedAt && Physics::AnyInSphere(eye.position, 0.3f)))
        return -Unlimited;

    const Vec3 ahead = eye.look * Vec3::Forward;
    const float aside = std::abs(std::atan2(ahead.x, ahead.z)) * Degrees,
                pitch = -std::asin(Clamp(ahead.y, -1, 1)) * Degrees;
    float value = -aside / 250 - std::abs(pitch - usualPitch) / 90 - 6 * ShareOutdoors(eye);
    if (isLookedAt)
        value -= CutFaces(eye);
    const Likeness he = LikenessOf(eye, isLookedAt);
    value += he.worth;

    std::vector<float> shares;
    float most = value;
    for (const Thing& thing : things) {
        const Rect area = eye.AreaOf(CoreOf(*thing.prop, head->GetCachedBoundsSafely().center));
        const float inside = ShareInside(area, nearlyAll);
        shares.push_back(inside * inside * std::min(LengthOf(area) / largeThing, 1.0f));
        most += thing.weight * shares.back() + (&thing == &things.front() ? 1 : 0);
        value -= thing.weight * std::max(LengthOf(area) - tooLarge, 0.0f);
    }
    if (isLookedAt && most <= toBeat)
        return most; // At best: the rest takes longest.
    for (size_t i = 0; i < things.size(); ++i) {
        if (isLookedAt && shares[i] > 0)
            shares[i] *= ShareSeen(*things[i].prop, eye);
        // Where he is small, not even half a bed makes up for it.
        const bool isFurniture = !things[i].prop->IsPlaceable() && !HasFace(*things[i].prop);
        value += things[i].weight * shares[i] * (isFurniture ? he.size : 1);
        if (i == 0)
            value += std::min(shares[i] / enough, 1.0f); // Rather small with it than large without.
    }
    return isLookedAt && value > toBeat ? value - 5 * Clutter(eye) : value;
}

/// Without a ray: there are too many places for one from each, and too few frames to look from all that turn
/// out to be behind his arm.
float PhotoComposer::PromiseOfFace(const Eye& eye) const
{
    constexpr float thickness = 0.14f, behindLimb = 0.4f;
    const Vec3 way = gaze->FaceToward(eye.position).features[3] - eye.position, ahead = way.Normalized();
    const bool isBehindLimb = std::ranges::any_of(limbs, [&](const Bounds& limb) {
        const Vec3 at = limb.center - eye.position;
        const float depth = Dot(at, ahead);
        return depth < way.Length() - thickness && Distance(at, ahead * depth) < thickness;
    });
    return Scenery::ShareTurned(*gaze, eye.position) * (isBehindLimb ? behindLimb : 1);
}

/// What his face is worth for that: with his trunk right behind his head, he would seem to be a head that
/// floats on two arms.
float PhotoComposer::WithTrunk(const Eye& eye) const
{
    constexpr float headAlone = 0.7f, beside = 0.45f;
    const Vec3 at = hip - eye.position;
    const Vec3 ahead = (head->GetCachedBoundsSafely().center - eye.position).Normalized();
    return Lerp(headAlone, 1, Clamp01((at - ahead * Dot(at, ahead)).Length() / beside));
}

/// It is harder to read upside down.
float PhotoComposer::Uprightness(const Eye& eye) const
{
    constexpr float upsideDown = 0.6f;
    return Lerp(upsideDown, 1, Scenery::Uprightness(*gaze, eye.position, eye.look * Vec3::Up));
}

float PhotoComposer::ShareOfHisFace(const Eye& eye) const
{
    return Scenery::ShareOfHisFace(*head, *gaze, eye.position, [&](Vec3 way) { return IsFramed(way, eye); });
}

bool PhotoComposer::ShowsBoth(const Eye& eye) const
{
    constexpr float enough = 0.4f, speck = 0.2f; // Without his eyes it isn't a face.
    const float size = LengthOf(eye.AreaOf(HeadBox()));
    const bool hasCutHim = size < smallHead && !IsFramed(hip - eye.position, eye); // With all that room.
    return gaze && size > speck && !hasCutHim && ShareOfHisFace(eye) >= enough &&
        (things.empty() || ShareSeen(*things.front().prop, eye) >= enough);
}

bool PhotoComposer::IsFree(const Eye& eye) const
{
    constexpr float most = 0.75f;
    return Uprightness(eye) >= most && Scenery::ClearnessOfFace(*head, eye.position) >= most &&
        (things.empty() || ShareSeen(*things.front().prop, eye) >= most);
}

bool PhotoComposer::ShowsFixture(const Eye& eye) const
{
    constexpr float enough = 0.4f;
    return std::ranges::any_of(things, [&](const Thing& thing) {
        return thing.prop != things.front().prop && !thing.prop->IsPlaceable() &&
            ShareSeen(*thing.prop, eye) >= enough;
    });
}

bool PhotoComposer::IsSomebody(const Thing& thing) { return thing.prop && HasFace(*thing.prop); }

/// Whatever else the card names, such as the slug that he meets with an umbrella, or the marrow that he tucks
/// in; but of the house only what is small and at hand.
bool PhotoComposer::ShowsOthers(const Eye& eye) const
{
    constexpr float enough = 0.4f, ofFaceless = 0.6f, atHand = 0.8f;
    const auto isElsewhere = [](GameEntity& thing) {
        const bool hasFace =
            thing.Get<KnownByFront>() || (!thing.IsPlaceable() && thing.GetBelow<PartHashtagPiece>());
        return hasFace && thing.OwnerRoom() != RoomStorage::CurrentRoomInScene();
    };
    const auto isOfHouse = [&](GameEntity& thing) {
        const Bounds box = thing.GetCachedBoundsSafely();
        return !thing.IsPlaceable() && (box.extents.Length() > large || Distance(box.center, hip) > atHand);
    };
    return !NamesAny(isElsewhere) && std::ranges::all_of(things, [&](const Thing& thing) {
        return IsSomebody(thing) ? ShareSeen(*thing.prop, eye) >= enough
                                 : isOfHouse(*thing.prop) || ShareSeen(*thing.prop, eye) >= ofFaceless;
    });
}

float PhotoComposer::ShareSeen(GameEntity& prop, const Eye& eye) const
{
    const auto isFramed = [&](Vec3 way) { return IsFramed(way, eye); };
    constexpr float part = 0.4f;
    const float share = Scenery::ShareSeen(prop, eye.position, isFramed);
    const float hidden =
        1 - (prop.GetCachedBoundsSafely().extents.Length() > large ? std::min(share / part, 1.0f) : share);
    if (!HasFace(prop))
        return (1 - hidden * hidden) * Broadness(prop, eye); // A mug behind a hand is still a mug.
    return (1 - hidden) * ShareOfHead(prop, eye) * Scenery::ClearnessOfFace(prop, eye.position);
}

/// From its edge, a biscuit is only a line: how wide it is there for its length, beside what it could be.
float PhotoComposer::Broadness(GameEntity& prop, const Eye& eye) const
{
    constexpr float enough = 0.45f;
    const Bounds box = prop.GetCachedBoundsSafely();
    std::array sides{box.extents.x, box.extents.y, box.extents.z};
    std::ranges::sort(sides);
    const Rect area = eye.AreaOf(box);
    const auto [width, length] = std::minmax({area.width * photoAspect, area.height});
    return Clamp01(width / std::max(length, 0.01f) / (sides[1] / std::max(sides[2], 0.01f) * enough));
}

/// How whole it is in the picture, and not cut through the eyes. What is only stuck on doesn't turn to the
/// lens.
float PhotoComposer::ShareOfHead(GameEntity& prop, const Eye& eye) const
{
    constexpr float profile = 85, threeQuarters = 50;
    Bounds head = *Scenery::FaceOf(prop, eye.position);
    float turned = 1;
    if (prop.Get<KnownByFront>())
        head.extents *= 1.5f;
    else
        turned = Clamp01(
            (profile - Angle(head.center - prop.GetCachedBoundsSafely().center, eye.position - head.center)) /
            (profile - threeQuarters));
    const float inside = ShareInside(eye.AreaOf(head), inner);
    return inside * inside * turned;
}

/// Nobody is there by half a face.
float PhotoComposer::CutFaces(const Eye& eye) const
{
    constexpr float each = 0.5f, withHead = 1.6f, whole = 0.97f;
    return each *
        static_cast<float>(std::ranges::count_if(MustSee::Of(MustSee::Face), [&](const MustSee& face) {
            const float inside = ShareInside(eye.AreaOf({face.box.center, face.box.extents * withHead}), 1);
            return inside > 0 && inside < whole;
        }));
}

/// How much of the picture is filled by what stands before him and isn't a prop of the card: the foot of the
/// bed that it names tells nothing.
float PhotoComposer::Clutter(const Eye& eye) const
{
    constexpr float foreground = 0.75f;
    const float depth = Distance(HeadBox().center, eye.position) * foreground;
    return Scenery::Clutter(eye, depth, [&](const MeshRenderer& before) {
        const GameEntity* owner = GameEntity::GetFrom(&before);
        return std::ranges::any_of(
            things, [owner](const Thing& thing) { return thing.prop == owner && thing.prop->IsPlaceable(); });
    });
}

/// How much of the picture looks past the walls of the house, or out of its open side.
float PhotoComposer::ShareOutdoors(const Eye& eye) const
{
    const std::optional<Bounds> house = CameraFocusBoundsStorage::WholeBounds();
    return house
        ? eye.ShareOf({0, 0, 1, 1},
              [&](Vec3 way) { return !CameraFocusBoundsStorage::IsSeenAlong(way, eye.position, *house); })
        : 0;
}

}
