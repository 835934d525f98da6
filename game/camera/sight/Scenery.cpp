/*
 * Tells what a lens at some place would see, and what is in the way. Colliders, met by rays of the
 * physics, and the meshes that are drawn are asked side by side, as either may lack what the other
 * has. The meshes come from a list that Pieces gathers once a frame. IsSeen judges a single point
 * or a thing, and the shares of faces and props count how many of several sample points pass such
 * tests. FindAllBefore names the things in the way instead, and FirstAlong finds the nearest mesh.
 */
#include "game/camera/sight/Scenery.h"
#include "engine/meshes/Mesh.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/physics/Physics.h"
#include "engine/physics/shapes/CollisionMesh.h"
#include "engine/physics/shapes/Shape.h"
#include "engine/rendering/Renderers.h"
#include "engine/system/Reset.h"
#include "game/camera/sight/MustSee.h"
#include "game/camera/sight/OutOfPicture.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/looks/KnownByFront.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/face/PlayerHeadYawToCamera.h"

namespace game {

namespace {

constexpr int firstSeeThrough = 2500; ///< Among render queues.

// The box is that of the moment when the list was gathered. The renderer may go later in the same
// frame, so whoever walks the list checks it first.
struct Piece
{
    Ref<const MeshRenderer> renderer;
    Bounds box;
};
int lastLook = -1; ///< The frame.
// No frame has the number -1, so the next call of Pieces has to gather anew.
const ResetAtStart lookAnew{[] { lastLook = -1; }};

// Needs a mesh, for which its callers check. Materials beyond the number of submeshes are ignored:
// with one submesh and two materials the first alone decides. A single see-through part makes the
// whole not solid, and without materials it isn't solid either.
bool IsSolid(const MeshRenderer& renderer)
{
    // What is drawn over the whole of it, such as a shimmer, leaves it solid.
    const size_t parts =
        std::min(renderer.materials.size(), static_cast<size_t>(renderer.Mesh()->SubMeshCount()));
    return renderer.shadowCasting != ShadowCasting::ShadowsOnly && parts > 0 &&
        std::ranges::all_of(std::span(renderer.materials).first(parts), [](const Material* material) {
            return material && material->RenderQueue() < firstSeeThrough &&
                material->blend == Blend::Opaque && material->cull != Cull::Front;
        });
}

const std::vector<Piece>& Pieces()
{
    static std::vector<Piece> pieces;
    // Stores this frame and compares the one before it in one go, so that the first call in a
    // frame gathers and later ones get the same list.
    if (std::exchange(lastLook, Time::FrameCount()) == Time::FrameCount())
        return pieces;
    pieces.clear();
    for (const Renderer* renderer : Renderers::All())
        if (const MeshRenderer* drawn = renderer->As<MeshRenderer>();
            drawn && drawn->Mesh() && IsSolid(*drawn))
            pieces.push_back({drawn, drawn->Bounds()});
    return pieces;
}

// Tests the triangles as they are placed in the world, whatever collider the thing has. The hit is
// filled for the caller, who looks at the box of the piece first to spare this for most of them.
bool Meets(const MeshRenderer& piece, const Ray& ray, float length, ShapeHit& hit, bool bothSides = false)
{
    const Transform& place = *piece.transform;
    const auto mesh = CollisionMesh::Of(*piece.Mesh());
    return Shape::Mesh(*mesh, place.Position(), place.Rotation(), place.WorldScale())
        .Raycast(ray.origin, ray.direction, length, hit, bothSides);
}

/// Visits what is drawn before a point, as far as it counts, until a visit says that it is enough.
bool AnyDrawnBefore(Vec3 point, Vec3 lens, const auto& counts, const auto& visit)
{
    const Vec3 way = (point - lens).Normalized();
    const float length = Distance(point, lens);
    const BoxSeeker seeker(lens, way);
    ShapeHit hit;
    // Goes through the list in its own order, not by distance. The shadow mode is asked again
    // because a thing may have been set aside after the list was gathered, and the test of the
    // mesh comes after the cheaper ones.
    return std::ranges::any_of(Pieces(), [&](const Piece& piece) {
        return seeker.Enter(piece.box.Min(), piece.box.Max(), length) <= length && piece.renderer &&
            piece.renderer->shadowCasting != ShadowCasting::ShadowsOnly && counts(*piece.renderer) &&
            Meets(*piece.renderer, {lens, way}, length, hit) && visit(*piece.renderer);
    });
}
bool IsBehindDrawn(Vec3 point, Vec3 lens, const auto& counts)
{
    // The shadow mode alone doesn't tell what stands aside: OutOfPicture::Draw gives it back while
    // the thing is still held. Such a piece doesn't end the search, so that one behind it can
    // still count.
    return AnyDrawnBefore(
        point, lens, counts, [](const Component& part) { return !OutOfPicture::Holds(part); });
}

/// What a ray meets in the picture. Says where it ends.
auto MeetAll(auto& hits, Vec3 lens, Vec3 way, float length)
{
    const auto end = hits.begin() + Physics::RaycastInto(hits, lens, way, length);
    // Keeps the order of what remains, on which ShareSeen relies. What lies past the returned end
    // is left over and must not be read.
    return std::remove_if(
        hits.begin(), end, [](const Hit& hit) { return OutOfPicture::Holds(*hit.collider); });
}

/// Whether something is of a thing; all that he is and wears is one.
bool IsPartOf(const GameEntity* thing, const Player* wearer, const Component& part)
{
    // With a wearer the thing itself no longer matters. With neither, nothing is part of it, so
    // that everything counts as foreign.
    return wearer ? part.GetAbove<Player>().Get() == wearer : thing && GameEntity::GetFrom(&part) == thing;
}

/// His pompom hangs from his head, but clear of his face in pictures.
bool IsPompom(const Collider& part, const Player& man)
{
    const Ref<Joint> joint = part.Get<Joint>();
    return joint && man.Body() && joint->ConnectedBody() == man.Body()->headRigidbody;
}

/// His sleeves and fingers are thicker than their colliders, which a ray would pass.
bool IsBehindLimb(Vec3 point, const GameEntity* head, const Player& man, Vec3 lens)
{
    // The cast ends two radii before the point, or the ball would touch the very skin on which the
    // point lies: for a point 2 away it goes 1.92.
    constexpr float sleeve = 0.04f;
    std::array<Hit, 16> hits;
    const auto end = hits.begin() +
        Physics::SphereCastInto(
            hits, lens, sleeve, (point - lens).Normalized(), Distance(lens, point) - 2 * sleeve);
    return std::any_of(hits.begin(), end, [&](const Hit& hit) {
        // With a head given, his own face is meant, which its own collider must not cover. Without
        // one, his head hides things like the rest of him.
        return hit.collider->GetAbove<Player>().Get() == &man &&
            !(head && GameEntity::GetFrom(hit.collider.Get()) == head) && !IsPompom(*hit.collider, man);
    });
}

/// Which no ray meets, as it bends.
bool IsBehindCap(const Ray& ray, float distance)
{
    constexpr float radius = 0.2f;
    constexpr Vec3 middle{0, 0.33f, -0.1f};
    const Player* man = Player::Instance();
    const Rigidbody* head = man && man->Body() ? man->Body()->headRigidbody.Get() : nullptr;
    if (!head)
        return false;
    const Vec3 cap = head->transform->PointToWorld(middle);
    // How far along the ray it comes nearest to the middle of the cap, which needs a direction of
    // length 1. The cap counts if that is ahead, before the given distance, and passes within the
    // radius.
    const float along = Dot(cap - ray.origin, ray.direction);
    return along > 0 && along < distance && Distance(cap, ray.Point(along)) < radius;
}

/// The thing that something is part of, or the toy of the room; none for the room itself, nor for what hangs
/// together with its walls.
SceneObject* WholeOf(const Component& part)
{
    if (const GameEntity* thing = GameEntity::GetFrom(&part))
        return thing->object;
    constexpr float small = 1.2f; // Such as a hatch, or a nursery block in a dream.
    const auto isSmall = [](const MeshRenderer& drawn) { return drawn.Bounds().extents.Length() <= small; };
    const Room* room = RoomStorage::CurrentRoomInScene();
    const auto* drawn = part.As<MeshRenderer>();
    // A collider without an entity ends here too, as it is no mesh renderer: toys of the room are
    // found through what is drawn.
    if (!room || !drawn || !isSmall(*drawn))
        return nullptr;
    SceneObject* whole = part.object;
    // Climbs to the direct child of the room, or to nothing where the part isn't in the current
    // room.
    while (whole && whole->Parent() != room->object)
        whole = whole->Parent();
    // One large mesh anywhere below it is enough to make it part of the house.
    bool isToy = whole;
    if (whole)
        whole->EachBelow<MeshRenderer>([&](const MeshRenderer& other) { isToy &= isSmall(other); });
    return isToy ? whole : nullptr;
}

/// Visits the ways from a lens to points all over a box: so many across, and as many up and down.
void EachWayTo(const Bounds& box, Vec3 lens, int across, const auto& visit)
{
    // Looking along the line to the middle gives axes across the view, so that the points spread
    // over what the lens sees of the box.
    const Quat look = Quat::Look(box.center - lens);
    const Vec3 right = look * Vec3::Right, up = look * Vec3::Up;
    // 0.6 of the half width of the box as seen from there, as points near its corners would mostly
    // miss what is in it. A cube with extents of 1, turned by 45 degrees, is 1.41 wide to either
    // side, which gives 0.85.
    const auto reach = [&](Vec3 side) {
        return 0.6f * Dot(box.extents, {std::abs(side.x), std::abs(side.y), std::abs(side.z)});
    };
    // From -1 to 1: three across give -1, 0 and 1, and so nine rays. It takes at least two, or
    // this would divide by zero.
    const auto at = [&](int ray) { return static_cast<float>(ray) / static_cast<float>(across - 1) * 2 - 1; };
    for (int i = 0; i < across * across; ++i)
        visit(
            box.center + right * (reach(right) * at(i % across)) + up * (reach(up) * at(i / across)) - lens);
}

/// Which share of the face of a thing is in the picture with nothing before it, nor he; 1 without any.
float ShareOfFace(GameEntity& thing, Vec3 lens, const Scenery::InPicture& isInPicture,
    const std::function<bool(Vec3 point)>& isBehindHead)
{
    const Ref<KnownByFront> front = thing.Get<KnownByFront>();
    const Quat turn = front ? front->TurnFor(lens) : Quat::Identity; // It will look there.
    const Vec3 middle = thing.GetCachedBoundsSafely().center;
    int all = 0, seen = 0;
    for (const MustSee& face : MustSee::Of(MustSee::Face))
        if (face.whose == &thing) {
            // The face is moved around the middle to where it will be once the thing has turned,
            // and judged there.
            const Vec3 place = middle + turn * (face.box.center - middle);
            // Negative where the face points away from the lens, so that the thing's own body is
            // before it.
            const bool isOnBack = Dot(place - middle, lens - place) < 0;
            ++all;
            seen += !isOnBack && isInPicture(place - lens) && Scenery::IsSeen(place, &thing, lens) &&
                !isBehindHead(place);
        }
    return all > 0 ? static_cast<float>(seen) / static_cast<float>(all) : 1;
}

}

Scenery::Sight Scenery::FirstAlong(const Ray& ray, float length, float largest)
{
    // Each hit shortens the distance, so that a later piece must be nearer to replace it. Where
    // nothing is met, the renderer stays none and the distance is the whole length.
    Sight first{nullptr, {}, length};
    const BoxSeeker seeker(ray.origin, ray.direction);
    ShapeHit hit;
    for (const Piece& piece : Pieces())
        if (seeker.Enter(piece.box.Min(), piece.box.Max(), first.distance) <= first.distance &&
            piece.renderer && piece.renderer->shadowCasting != ShadowCasting::ShadowsOnly &&
            piece.box.extents.Length() <= largest &&
            Meets(*piece.renderer, ray, first.distance, hit,
                piece.renderer->materials.front()->cull == Cull::Off))
            first = {piece.renderer, hit.point, hit.distance};
    return first;
}

float Scenery::Clutter(
    const Eye& eye, float depth, const std::function<bool(const MeshRenderer& before)>& isMeant)
{
    constexpr float largestFurniture = 2.2f;
    // Larger pieces, such as long walls, are looked through. Only the first piece on each way
    // counts: what lies behind him or behind something meant adds nothing.
    return eye.ShareOf({0, 0, 1, 1}, [&](Vec3 way) {
        const MeshRenderer* before =
            FirstAlong({eye.position, way.Normalized()}, way.Length() * depth, largestFurniture).renderer;
        return before && !before->GetAbove<Player>() && !isMeant(*before);
    });
}

bool Scenery::IsBehindHim(const Ray& ray, float distance)
{
    if (IsBehindCap(ray, distance))
        return true;
    std::array<Hit, 12> hits;
    // Ends slightly early, so that a surface at that very distance isn't taken for something
    // before it.
    const auto end = hits.begin() + Physics::RaycastInto(hits, ray.origin, ray.direction, distance - 0.01f);
    return std::any_of(
        hits.begin(), end, [](const Hit& hit) { return hit.collider->GetAbove<Player>().Get(); });
}

std::optional<Vec3> Scenery::SurfaceOf(const GameEntity& thing, Vec3 from, Vec3 to)
{
    const Ray ray{from, (to - from).Normalized()};
    float length = Distance(from, to);
    std::optional<Vec3> first;
    thing.object->EachBelow<MeshRenderer>([&](const MeshRenderer& part) {
        // Shortened with each hit, so that the one nearest to the start remains, in whatever order
        // the parts are visited. None where no solid mesh lies between the two points.
        if (ShapeHit hit; part.Mesh() && IsSolid(part) && Meets(part, ray, length, hit)) {
            first = hit.point;
            length = hit.distance;
        }
    });
    return first;
}

// For something that he wears, all of him counts as its own, so his arm before his face doesn't
// hide it here; ShareOfFaceCovered adds IsBehindLimb for that. Without a thing, whatever is met
// hides the point.
bool Scenery::IsSeen(Vec3 point, const GameEntity* thing, Vec3 lens)
{
    constexpr float skin = 0.03f; // What it lies on isn't before it.
    const Player* wearer = thing ? thing->GetAbove<Player>().Get() : nullptr;
    const auto isOther = [&](const Component& part) { return !IsPartOf(thing, wearer, part); };
    std::array<Hit, 16> hits;
    // A point nearer than the skin leaves a ray of length 0 rather than a negative one.
    const auto end = MeetAll(hits, lens, point - lens, std::max(Distance(lens, point) - skin, 0.0f));
    return std::none_of(hits.begin(), end, [&](const Hit& hit) { return isOther(*hit.collider); }) &&
        !IsBehindDrawn(point, lens, isOther);
}

bool Scenery::IsSeen(GameEntity& thing, Vec3 lens)
{
    if (thing.PlayerInteractions().HasPicked())
        return true;
    const Bounds box = thing.GetCachedBoundsSafely();
    // Two more points beside the middle, by the narrower of its horizontal extents: 0.5 and 0.2
    // give 0.12 to either side. One free ray of the three is enough.
    const Vec3 side =
        Quat::Look(box.center - lens) * Vec3::Right * (std::min(box.extents.x, box.extents.z) * 0.6f);
    return std::ranges::any_of(std::array{Vec3::Zero, side, -side}, [&](Vec3 aside) {
        const Vec3 way = box.center + aside - lens;
        const Hit hit = Physics::Raycast(lens, way, way.Length());
        // A ray that meets nothing counts as free, as the middle of a box may lie where the thing
        // has no collider.
        return !hit.collider || GameEntity::GetFrom(hit.collider.Get()) == &thing;
    });
}

// Adds to what is already found, without duplicates, so that one list can serve several points.
// The answer is for this point alone: it is true even if what is before it was in the list
// already.
bool Scenery::FindAllBefore(Vec3 point, const GameEntity& prop, Vec3 lens, std::vector<SceneObject*>& found)
{
    bool isAny = false;
    const auto add = [&](const Component& part) {
        SceneObject* whole = part.GetAbove<Player>() ? nullptr : WholeOf(part);
        if (!whole || whole == prop.object)
            return;
        isAny = true;
        if (!std::ranges::count(found, whole))
            found.push_back(whole);
    };
    std::array<Hit, 16> hits; // Pillows bend, so that no mesh tells where they are.
    for (const Hit& hit :
        std::span(hits).first(Physics::RaycastInto(hits, lens, point - lens, Distance(point, lens))))
        add(*hit.collider);
    const auto isAnything = [](const Component&) { return true; };
    AnyDrawnBefore(point, lens, isAnything, [&](const Component& part) {
        add(part);
        // Never enough, so that all pieces before the point are visited and not just the first.
        return false;
    });
    return isAny;
}

float Scenery::ShareTurned(const PlayerHeadYawToCamera& gaze, Vec3 lens, float from)
{
    constexpr float threeQuarters = 30;
    const PlayerHeadYawToCamera::Face face = gaze.FaceToward(lens);
    const float aside = Angle(face.ahead, lens - face.features.front());
    // Full up to 30 degrees and nothing from the given angle on, which has to be greater than 30.
    // With 90, a face turned 60 degrees aside gets (90 - 60) / 60 = 0.5.
    return Clamp01((from - aside) / (from - threeQuarters));
}

float Scenery::Uprightness(const PlayerHeadYawToCamera& gaze, Vec3 lens, Vec3 up)
{
    const PlayerHeadYawToCamera::Face face = gaze.FaceToward(lens);
    // 1 where the line from the first to the second runs along up, 0.5 where it lies level, and 0
    // where it is upside down. Up has to be of length 1.
    return (1 + Dot((face.bulk[1] - face.bulk[0]).Normalized(), up)) / 2;
}

float Scenery::ShareOfHisFace(
    const GameEntity& head, const PlayerHeadYawToCamera& gaze, Vec3 lens, const InPicture& isInPicture)
{
    const float turned = ShareTurned(gaze, lens);
    // The many rays for the clearness are spared where he is turned away, as the product would be
    // 0 anyway.
    return turned > 0 ? turned * ClearnessOfFace(head, lens, isInPicture) : 0;
}

float Scenery::ClearnessOfFace(const GameEntity& whose, Vec3 lens, const InPicture& isInPicture)
{
    // Falls quickly: with a third covered (1 - 2/3) squared leaves 0.11, and from one half on
    // nothing is left.
    const float free = std::max(1 - 2 * ShareOfFaceCovered(whose, lens, isInPicture), 0.0f);
    return free * free;
}

std::optional<Bounds> Scenery::FaceOf(const GameEntity& thing, Vec3 lens)
{
    // Such a thing is judged by where its face will be once it has turned to this lens, others by
    // where it is now.
    if (const Ref<KnownByFront> front = thing.Get<KnownByFront>())
        return front->Face(front->TurnFor(lens));
    return MustSee::FaceOf(thing);
}

std::vector<Vec3> Scenery::SpotsOfFace(const GameEntity& whose, Vec3 lens)
{
    if (&whose == PlayerEntities::HisHead()) {
        const Ref<PlayerHeadYawToCamera> gaze = whose.GetAbove<Player>()->GetBelow<PlayerHeadYawToCamera>();
        const auto face = gaze ? gaze->FaceToward(lens) : PlayerHeadYawToCamera::Face{};
        return {face.skin.begin(), face.skin.end()};
    }
    const std::optional<Bounds> face = FaceOf(whose, lens);
    if (!face)
        return {};
    // Nine points in a plane that faces the lens, kept within 0.7 of the extents, as a box reaches
    // beyond a round face at its corners.
    const Quat look = Quat::Look(face->center - lens);
    std::vector<Vec3> spots;
    for (const float side : {-0.7f, 0.0f, 0.7f})
        for (const float height : {-0.7f, 0.0f, 0.7f})
            spots.push_back(face->center + look * Vec3{side * face->extents.x, height * face->extents.y, 0});
    return spots;
}

float Scenery::ShareOfFaceCovered(const GameEntity& whose, Vec3 lens, const InPicture& isInPicture)
{
    const std::vector<Vec3> spots = SpotsOfFace(whose, lens);
    const GameEntity* head = PlayerEntities::HisHead();
    const Player* man = head ? head->GetAbove<Player>().Get() : nullptr;
    // A spot is hidden if it is outside the picture, behind something else or behind a limb of
    // his. The last is asked for foreign faces too, as a sleeve is thicker than its collider.
    const auto hidden = std::ranges::count_if(spots, [&](Vec3 spot) {
        return !isInPicture(spot - lens) || !IsSeen(spot, &whose, lens) ||
            (man && IsBehindLimb(spot, &whose == head ? head : nullptr, *man, lens));
    });
    // Without a face nothing is covered, so that ClearnessOfFace gives 1 for such a thing.
    return spots.empty() ? 0 : static_cast<float>(hidden) / static_cast<float>(spots.size());
}

float Scenery::ShareSeen(GameEntity& prop, Vec3 lens, const InPicture& isInPicture, int raysAcross)
{
    constexpr float faceless = 0.6f; // What is seen of it counts for so much.
    const Bounds box = prop.GetCachedBoundsSafely();
    const Player* wearer = prop.GetAbove<Player>();
    // None for what he wears himself: his head then isn't taken for something in the way.
    const Player* man = wearer ? nullptr : Player::Instance();
    const Ref<PlayerHeadYawToCamera> gaze = man ? man->GetBelow<PlayerHeadYawToCamera>() : nullptr;
    const auto face = gaze ? std::optional(gaze->FaceToward(lens)) : std::nullopt;
    const auto isBehindHead = [&](Vec3 point) { return face && face->Hides(point, lens); };
    // Far enough to reach the back of the box from wherever the ray passes through it.
    const float length = Distance(lens, box.center) + box.extents.Length();
    float met = 0, seen = 0;
    EachWayTo(box, lens, raysAcross, [&](Vec3 way) {
        std::array<Hit, 12> hits;
        const auto end = MeetAll(hits, lens, way, length);
        const auto own = std::find_if(
            hits.begin(), end, [&](const Hit& hit) { return IsPartOf(&prop, wearer, *hit.collider); });
        // Only rays that meet the prop at all are counted, so that the gaps between the legs of a
        // table don't make it seem hidden. It is seen where its own hit comes before all others.
        met += own != end;
        seen += own != end && own == hits.begin() && isInPicture(way) && !isBehindHead(own->point) &&
            !IsBehindDrawn(
                own->point, lens, [&](const Component& part) { return !IsPartOf(&prop, wearer, part); });
    });
    // With 16 rays that meet it and 12 that see it, this gives 0.75, but 0.45 if its face is
    // hidden. A thing without a face keeps the full 0.75, as ShareOfFace is 1 then. Asking for
    // some seen first also keeps met from being 0 in the division.
    return seen > 0 ? seen / met * Lerp(faceless, 1, ShareOfFace(prop, lens, isInPicture, isBehindHead)) : 0;
}

}
