/*
 * Looks for a place on the ground near the man where a prop could be put, so that the lens sees
 * all of it and it neither hides his face nor touches his cap. `SpotBesideHim` tries rings of
 * points around him, drops each that fails one of the tests above it, and keeps the cheapest.
 * Nothing is moved here: the caller gets a point of the ground, not the middle of the prop. The
 * last three functions judge a prop where it is now: whether it lies far off, is hardly seen, or
 * covers his face.
 */
#include "game/camera/sight/SpotBesideHim.h"
#include "engine/physics/Physics.h"
#include "game/camera/CameraFocusBoundsStorage.h"
#include "game/camera/sight/HisSkin.h"
#include "game/camera/sight/OutOfPicture.h"
#include "game/entities/GameEntity.h"
#include "game/entities/looks/GameEntityHashtagStatesAnimator.h"
#include "game/entities/looks/KnownByFront.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/face/PlayerHeadYawToCamera.h"

namespace game {

namespace {

/// But for him.
bool BearsAnything(GameEntity& thing)
{
    return std::ranges::any_of(
        OutOfPicture::ThingsOn(thing), [](const GameEntity* other) { return !other->GetAbove<Player>(); });
}

// `largest` limits half the diagonal of its box, not an edge: half extents of 0.3, 0.4 and 0 make
// 0.5.
bool MayMove(GameEntity& thing, float largest)
{
    return thing.IsPlaceable() && !thing.GetAbove<Player>() &&
        thing.GetCachedBoundsSafely().extents.Length() <= largest && !BearsAnything(thing);
}

/// Whoever has a face will stand there, though he may lie now.
Vec3 ExtentsThere(GameEntity& thing)
{
    Vec3 extents = thing.GetCachedBoundsSafely().extents;
    const Vec3 up = thing.transform->Up();
    // It lies if its up points more along x or z than along y. Then its height changes places with
    // the side that its up points along: lying along x, extents of (0.5, 0.2, 0.2) become (0.2,
    // 0.5, 0.2).
    if (thing.Get<KnownByFront>() && std::abs(up.y) < std::max(std::abs(up.x), std::abs(up.z)))
        std::swap(extents.y, std::abs(up.x) > std::abs(up.z) ? extents.x : extents.z);
    return extents;
}

/// What stands aside for the picture bears nothing in it, and takes no room; nor does the thing itself, which
/// would be put on its own top.
bool IsThere(const Collider& other, const GameEntity& thing)
{
    return !OutOfPicture::Holds(other) && GameEntity::GetFrom(&other) != &thing;
}
// Looks through what doesn't count, such as the thing itself, which a single ray would stop at. It
// takes the first hit that does, and so needs them in order from the top. Where there is none, the
// `Hit` is empty, which callers have to test.
Hit GroundBelow(const GameEntity& thing, Vec3 point, float reach)
{
    const std::vector<Hit> hits = Physics::RaycastAll(point, Vec3::Down, reach);
    const auto ground =
        std::ranges::find_if(hits, [&](const Hit& hit) { return IsThere(*hit.collider, thing); });
    return ground != hits.end() ? *ground : Hit();
}
// `size` is that of the whole box, so half extents have to be doubled for it.
bool HasRoom(const GameEntity& thing, Vec3 middle, Vec3 size)
{
    return std::ranges::none_of(
        Physics::OverlapBox(middle, size), [&](const Collider* other) { return IsThere(*other, thing); });
}

/// Not on a rail, though that is level.
bool HasGroundAllRound(const GameEntity& thing, Vec3 foot, Vec3 extents)
{
    // Asks at four points halfway out to the corners. Each ray starts 0.08 above the foot and goes
    // 0.16 down, so that the ground may be up to 0.08 higher or lower there, but not missing.
    constexpr float inner = 0.5f, step = 0.08f;
    return std::ranges::all_of(
        std::array{Vec3{1, 0, 1}, Vec3{1, 0, -1}, Vec3{-1, 0, 1}, Vec3{-1, 0, -1}}, [&](Vec3 corner) {
            const Vec3 above = foot + Scale(corner, extents) * inner + Vec3::Up * step;
            return GroundBelow(thing, above, 2 * step).collider.Get() != nullptr;
        });
}

/// Over the sill of its open side, it would fall out.
bool IsInRoom(Vec3 middle, Vec3 extents)
{
    // Shrunk by the thing's own extents, so that its sides stay in the room and not only its
    // middle. Its height isn't taken off. Without known bounds any place will do.
    const std::optional<Bounds> room = CameraFocusBoundsStorage::WholeBounds();
    return !room || Bounds{room->center, room->extents - Vec3{extents.x, 0, extents.z}}.Contains(middle);
}

/// With room around it, so that it doesn't touch his face in the picture.
bool IsBeforeFace(Vec3 middle, float radius, const PlayerHeadYawToCamera::Face& face, Vec3 lens)
{
    // Takes the thing for a ball, and finds where each line from the lens to his skin passes
    // nearest to it. With a spot of skin 3 away and a radius of 0.2, a middle at depth 2 and 0.1
    // off the line is in the way; at depth 3.5 it is behind the face and doesn't matter.
    return std::ranges::any_of(face.skin, [&](Vec3 spot) {
        const Vec3 way = (spot - lens).Normalized();
        const float depth = Dot(middle - lens, way);
        return depth < Distance(spot, lens) && Distance(middle, lens + way * depth) < radius;
    });
}

/// That would be crushed against it.
bool IsAtCap(const Bounds& box, const PlayerHeadYawToCamera& gaze, const PlayerHeadYawToCamera::Face& face)
{
    constexpr float radius = 0.18f, pompom = 0.2f;
    // Measured from the nearest point of the box, so that a long thing is caught by its end too.
    // The tip of the cap is asked only where there is one.
    const auto touches = [&](Vec3 middle) { return Distance(box.ClosestPoint(middle), middle) < radius; };
    return std::ranges::any_of(face.bulk, touches) ||
        (gaze.capTip && touches(gaze.capTip->Position() + gaze.capTip->Up() * pompom));
}

/// All round it, as far as it reaches there: below a flat crab is the floor.
bool IsWhollySeen(const GameEntity& thing, Vec3 middle, Vec3 extents, Vec3 lens,
    const Scenery::InPicture& isInPicture, const HisSkin* skin)
{
    // Turns right and up into those of the picture, so that the four outer points lie around the
    // middle as the lens sees it.
    const Quat look = Quat::Look(middle - lens);
    const auto reach = [&](Vec3 way) {
        // How far an ellipsoid with these extents reaches that way, less a fifth. With extents of
        // (0.3, 0.1, 0.3) that is 0.24 to the side, but only 0.08 straight up.
        return 0.8f / Vec3{way.x / extents.x, way.y / extents.y, way.z / extents.z}.Length();
    };
    return std::ranges::all_of(
        std::array{Vec3::Zero, Vec3::Right, Vec3::Left, Vec3::Up, Vec3::Down}, [&](Vec3 side) {
            const Vec3 point = side == Vec3::Zero ? middle : middle + look * side * reach(look * side);
            // `IsSeen` leaves him out, so whether he is before the point has to be asked on its
            // own. Without a `skin` that last test is skipped.
            return isInPicture(point - lens) && Scenery::IsSeen(point, &thing, lens) &&
                !Scenery::IsBehindHim({lens, (point - lens).Normalized()}, Distance(lens, point)) &&
                !(skin && skin->Hides(point));
        });
}

}

// None if he or his gaze is missing, if the thing may not move, or if no point passes. `atRest`
// stands in for the extents worked out from how it lies now.
std::optional<Vec3> SpotBesideHim(GameEntity& thing, Vec3 lens, const Scenery::InPicture& isInPicture,
    float largest, std::optional<Vec3> atRest, const HisSkin* skin)
{
    constexpr float above = 0.6f, reach = 2, level = 0.95f, gap = 0.02f;
    const Player* man = Player::Instance();
    const Ref<PlayerHeadYawToCamera> gaze = man ? man->GetBelow<PlayerHeadYawToCamera>() : nullptr;
    const Bounds box = thing.GetCachedBoundsSafely();
    if (!gaze || !MayMove(thing, largest))
        return std::nullopt;
    const auto face = gaze->FaceToward(lens);
    const Vec3 extents = atRest ? *atRest : ExtentsThere(thing);
    const float radius = std::max({extents.x, extents.y, extents.z});
    std::optional<Vec3> best;
    float least = Unlimited;
    // Six rings of 18 points each, from the nearest on.
    for (const float beside : {0.35f, 0.5f, 0.65f, 0.8f, 1.0f, 1.25f})
        for (int angle = 0; angle < 360; angle += 20) {
            // What is larger than `smallThing` is set farther off by the difference, so that its
            // near side doesn't come closer to him.
            const float away = beside + std::max(radius - smallThing, 0.0f);
            const Vec3 aside = Quat::Euler(0, static_cast<float>(angle), 0) * Vec3::Forward * away;
            const Hit ground = GroundBelow(thing, face.features[3] + aside + Vec3::Up * above, reach);
            // Prefers what is near to him and about as high as the thing stands now: 0.5 away on
            // the same level is better than 0.35 away but 0.3 higher, which costs 0.65.
            const float cost = away + std::abs(ground.point.y - box.Min().y);
            // Lifted by a small gap, or the ground that it stands on would count as being in its
            // room.
            const Vec3 middle = ground.point + Vec3::Up * (extents.y + gap);
            // `ground` has to be tested first, as the collider is used further on. The costly
            // tests come last, and what can't beat the best so far never gets to them. A level of
            // 0.95 allows a slope of about 18 degrees.
            if (!ground || ground.normal.y < level || cost >= least || ground.collider->GetAbove<Player>() ||
                !IsInRoom(middle, extents) || !HasGroundAllRound(thing, ground.point, extents) ||
                !HasRoom(thing, middle, extents * 2) || IsBeforeFace(middle, radius, face, lens) ||
                IsAtCap({middle, extents}, *gaze, face) ||
                !IsWhollySeen(thing, middle, extents, lens, isInPicture, skin))
                continue;
            // At equal cost the earlier point stays, as the test above drops it.
            best = ground.point;
            least = cost;
        }
    return best;
}

// Says no when there is no head to measure from. The distance is from the middle of the thing's
// box to the head.
bool LiesFarFromHim(GameEntity& thing)
{
    constexpr float far = 2.2f;
    const GameEntity* head = PlayerEntities::HisHead();
    return head && Distance(thing.GetCachedBoundsSafely().center, head->transform->Position()) > far &&
        MayMove(thing, somebody) && thing.GetBelow<GameEntityHashtagStatesAnimator>();
}

bool IsHardlySeen(GameEntity& thing, Vec3 lens)
{
    constexpr float hardly = 0.35f;
    constexpr int raysAcross = 5;
    // Any place counts as in the picture, so that only what stands before the thing lowers its
    // share, not the edge of the picture. Five rays across rather than the usual three also find
    // narrow things in the way.
    return Scenery::ShareSeen(thing, lens, Scenery::IsAnywhere, raysAcross, Scenery::Man::ShownThrough) <
        hardly;
}

// It has to stand before at least three spots of his face; one or two are let pass. His head never
// covers itself, and without a head or spots the answer is no.
bool CoversHisFace(const GameEntity& thing, Vec3 lens)
{
    constexpr int many = 3;
    const GameEntity* head = PlayerEntities::HisHead();
    if (!head || head == &thing)
        return false;
    std::vector<SceneObject*> before;
    return std::ranges::count_if(Scenery::SpotsOfFace(*head, lens), [&](Vec3 spot) {
        // `FindAllBefore` adds to the list, so that without this a thing found before one spot
        // would count for all later ones.
        before.clear();
        Scenery::FindAllBefore(spot, *head, lens, before);
        return std::ranges::count(before, thing.object) > 0;
    }) >= many;
}

}
