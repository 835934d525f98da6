/*
 * Judges photographs and close-ups by casting rays from the camera at what they should show. Watch
 * hooks Look onto Camera::BeforeDrawing and has to be called before each card, as it clears the
 * last photo, which Look compares with. Of the cameras about to draw, Look heeds only a mission's
 * tripod or the dream lens; it tallies the face and the placeable and fixed things that the card's
 * objectives name, and stores the result as the latest and under its card. Sum adds those tallies
 * up. JudgeCloseUp stands apart and measures how much of a close-up looks into the house.
 */
#include "tests/pilots/PhotoAlbum.h"
#include "engine/core/Transform.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/shapes/ShapeData.h"
#include "engine/system/Reset.h"
#include "engine/text/Format.h"
#include "framework/wiring/Transforms.h"
#include "game/camera/CameraFocusBoundsStorage.h"
#include "game/camera/sight/OutOfPicture.h"
#include "game/camera/sight/Scenery.h"
#include "game/entities/GameEntity.h"
#include "game/entities/looks/GameEntityHashtagStatesAnimator.h"
#include "game/entities/looks/KnownByFront.h"
#include "game/flow/TempGameData.h"
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/stories/Story.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/photos/PhotoComposer.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

namespace {

const ResetAtStart forgetPhotos{[] { PhotoAlbum::Instance() = {}; }};

constexpr float photoWidth = 1.33f;
constexpr float enough = 0.2f; ///< A mug behind a hand is still a mug.

Transform* FaceOf(const SceneObject* part)
{
    // The search goes depth first, and a "Head" that isn't directly below a "Skull" doesn't count.
    if (part->Name() == "Head" && part->Parent() && part->Parent()->Name() == "Skull")
        return part->transform;
    for (int i = 0; i < part->ChildCount(); ++i)
        if (Transform* face = FaceOf(part->Child(i)))
            return face;
    return nullptr;
}

/// As a share of the picture's height, and by how much the edge cuts it.
std::string SizeOfHead(const Player& man, const Camera& lens)
{
    constexpr float radius = 0.17f;
    float least = 1, most = 0, beyond = 0;
    for (const Vec3 ball : man.GetBelow<PlayerHeadYawToCamera>()->FaceToward(lens.transform->Position()).bulk)
        for (const Vec3 side : {Vec3::Right, Vec3::Left, Vec3::Up, Vec3::Down}) {
            // Four points on the rim of each ball, turned with the lens, give its outline as the
            // picture sees it.
            const Vec3 spot = lens.WorldToViewport(ball + lens.transform->Rotation() * side * radius);
            least = std::min(least, spot.y);
            most = std::max(most, spot.y);
            // Times the aspect, the sideways distance is in picture heights too: half of 1.33 is
            // 0.665, so a point at 0.7 is cut by 0.035.
            beyond = std::max({beyond, std::abs(spot.y - 0.5f) - 0.5f,
                std::abs(spot.x - 0.5f) * lens.Aspect() - photoWidth / 2});
        }
    return Strings::Format(", his head {0:p0} high", most - least) +
        (beyond > 0.01f ? Strings::Format(" CUT by {0:p0}", beyond) : "");
}

bool IsInPicture(const Camera& camera, float width, Vec3 point)
{
    // Offsets are in picture heights and must stay a hundredth inside the edge. With an aspect of
    // 1.78 and a width of 1.33, x = 0.85 gives 0.62 of the allowed 0.65 and is in; 0.9 gives 0.71
    // and is out.
    const Vec3 at = camera.WorldToViewport(point);
    return at.z > 0 && std::abs(at.y - 0.5f) < 0.49f &&
        std::abs(at.x - 0.5f) * camera.Aspect() < 0.49f * width;
}

}

PhotoAlbum& PhotoAlbum::Instance()
{
    static PhotoAlbum album;
    return album;
}

void PhotoAlbum::Watch()
{
    // Removed first, so that Look isn't hooked in twice when Watch is called for the next card.
    Camera::BeforeDrawing.Remove(&PhotoAlbum::Look);
    Camera::BeforeDrawing.Add(&PhotoAlbum::Look);
    latest.reset();
}

PhotoAlbum::Photo PhotoAlbum::Sum() const
{
    Photo sum;
    for (const auto& [card, photo] : photos)
        for (const auto part : {&Photo::face, &Photo::cast, &Photo::fixtures}) {
            (sum.*part).seen += (photo.*part).seen;
            (sum.*part).all += (photo.*part).all;
        }
    return sum;
}

bool PhotoAlbum::ShowsFace(const Camera& camera, float width)
{
    const Player* man = Player::Instance();
    const Transform* face = man ? FaceOf(man->object) : nullptr;
    if (!face)
        return false;
    const Vec3 lens = camera.transform->Position();
    if (Angle(face->Forward(), lens - face->PointToWorld({0, 0.15f, 0})) > 75)
        return false;
    int seen = 0;
    // Eyes, nose, mouth and brow.
    for (const Vec3 feature : {Vec3{-0.07f, 0.17f, 0.2f}, {0.07f, 0.17f, 0.2f}, {0, 0.13f, 0.25f},
             {0, 0.05f, 0.2f}, {0, 0.22f, 0.2f}})
    {
        const Vec3 point = face->PointToWorld(feature);
        // The ray ends 0.03 short of the feature, so that what lies right at it isn't taken for
        // something in front.
        const std::vector<Hit> hits = Physics::RaycastAll(lens, point - lens, Distance(lens, point) - 0.03f);
        const auto isBefore = [](const Hit& hit) {
            return hit.collider->Name() != "head" && hit.collider->Name() != "Nightcap" &&
                !OutOfPicture::Holds(*hit.collider);
        };
        constexpr float sleeve = 0.04f; // So much thicker than the arm in it.
        // The wider cast counts only what belongs to the player himself, such as an arm before his
        // face. It stops two radii short, so that the ball doesn't reach the feature.
        const std::vector<Hit> nearHits = Physics::SphereCastAll(
            lens, sleeve, (point - lens).Normalized(), Distance(lens, point) - 2 * sleeve);
        const bool isFree = std::ranges::none_of(hits, isBefore) &&
            std::ranges::none_of(
                nearHits, [&](const Hit& hit) { return isBefore(hit) && hit.collider->GetAbove<Player>(); });
        seen += isFree && IsInPicture(camera, width, point) &&
            Scenery::IsSeen(point, man->GetBelow<GameEntity>(), lens);
    }
    // Three of five: a hand over nose and mouth leaves both eyes and the brow, which is enough.
    return seen >= 3;
}

float PhotoAlbum::ShareShown(const Camera& camera, float width, const GameEntity& thing)
{
    const Vec3 lens = camera.transform->Position();
    const Bounds box = const_cast<GameEntity&>(thing).GetBoundsSafely();
    const Quat look = Quat::Look(box.center - lens);
    constexpr int side = 15;
    int met = 0, seen = 0;
    for (int i = 0; i < side * side; ++i) {
        // The middles of 15 cells, from -0.93 to 0.93 with 0 for n = 7. Times half the box's
        // diagonal they span it however it is turned.
        const auto at = [](int n) { return (static_cast<float>(n) + 0.5f) / side * 2 - 1; };
        const Vec3 way =
            box.center + look * (Vec3{at(i % side), at(i / side), 0} * box.extents.Length()) - lens;
        const std::vector<Hit> hits =
            Physics::RaycastAll(lens, way, Distance(lens, box.center) + box.extents.Length());
        const auto own = std::ranges::find_if(
            hits, [&](const Hit& hit) { return GameEntity::GetFrom(hit.collider.Get()) == &thing; });
        // Only rays that meet the thing count in the share, so gaps in its shape cost nothing. It
        // is seen where its hit comes first in the list: 10 of 40 give 0.25, which is enough.
        met += own != hits.end();
        seen += own != hits.end() && own == hits.begin() && IsInPicture(camera, width, own->point) &&
            Scenery::IsSeen(own->point, &thing, lens);
    }
    return met > 0 ? static_cast<float>(seen) / static_cast<float>(met) : 0;
}

void PhotoAlbum::JudgeCloseUp(const Camera& camera)
{
    const std::vector<Bounds>& boxes = CameraFocusBoundsStorage::AllBounds();
    if (boxes.empty())
        return;
    Bounds room = boxes.front();
    for (const Bounds& box : boxes)
        room.Unite(box);
    constexpr int side = 20;
    constexpr Rect free{0, 0.27f, 0.62f, 0.6f}; // Paper, photograph and numbers lie over the rest.
    int inside = 0;
    for (int i = 0; i < side * side; ++i) {
        const auto at = [](int n) { return (static_cast<float>(n) + 0.5f) / side; };
        const Ray ray =
            camera.ViewportRay({free.x + free.width * at(i % side), free.y + free.height * at(i / side)});
        // A ray that misses the united box gives no finite distance. Of the 400 rays 360 must
        // enter it for a good close-up.
        inside += std::isfinite(BoxSeeker(ray.origin, ray.direction).Enter(room.Min(), room.Max(), 60));
    }
    const float share = static_cast<float>(inside) / (side * side);
    closeUps.Count(share >= 0.9f);
    if (std::getenv("PICTURES"))
        std::printf("the close-up of %s looks into the house by %.0f %%, of which 90 are enough\n",
            GameMissionController::DesignInScene()->Name().c_str(), share * 100);
}

void PhotoAlbum::Look(Camera* lens)
{
    StoryMission* card = GameMissionController::MissionInScene();
    const SceneObject* tripod = lens->object->Parent();
    const bool isOfMission = tripod && tripod->Name() == "Tripod" && tripod->Parent()->Name() != "Snapshot";
    const bool isOfDream = lens->Name() == "Dream lens";
    if (!card || !(isOfMission || isOfDream))
        return;
    const auto rig = tripod ? tripod->Get<PhotoComposer>() : nullptr;
    Photo photo;
    photo.isOfDream = isOfDream;
    photo.worth = rig ? rig->Worth() : 99;
    std::optional<Photo>& latest = Instance().latest;
    constexpr float aboutAsMuch = 0.95f;
    if (latest && photo.worth < latest->worth * aboutAsMuch) { // The film keeps the other.
        if (std::getenv("PICTURES"))
            std::printf("a later photo is worth %.1f beside %.1f\n", photo.worth, latest->worth);
        return;
    }
    // The better worth is carried on, or small losses would add up: after 10 comes 9.6, and 9.2
    // would pass beside 9.6 but not beside 10.
    if (latest)
        photo.worth = std::max(photo.worth, latest->worth);
    photo.face.Count(ShowsFace(*lens, photoWidth));
    const Player* man = Player::Instance();
    photo.isOfHim =
        photo.face.seen || (man && ShareShown(*lens, photoWidth, *man->GetBelow<GameEntity>()) >= enough);
    std::string told = photo.face.seen ? "his face" : "NO FACE";
    std::vector<const GameEntity*> named;
    const GameEntityObjectives leftOver = card->LowPriorityObjectives(); // By the card before.
    for (const Mission* line : card->Missions())
        for (const auto& objective : line->Objectives()) {
            // A thing that two objectives name is tallied once; what belongs to the player is left
            // out, and in a dream everything is.
            GameEntity* thing = objective ? objective->AchieverEntity() : nullptr;
            if (!thing || isOfDream || thing->GetAbove<Player>() || std::ranges::count(named, thing) ||
                std::ranges::count(leftOver, objective))
                continue;
            named.push_back(thing);
            const float share = ShareShown(*lens, photoWidth, *thing);
            (thing->IsPlaceable() ? photo.cast : photo.fixtures).Count(share >= enough);
            // Turned more than 60 degrees from the lens, a thing known by its front still counts
            // as shown, but marks the photo.
            const bool isFromBehind = share >= enough && thing->Get<KnownByFront>() &&
                Angle(thing->GetBelow<GameEntityHashtagStatesAnimator>()->transform->Forward(),
                    lens->transform->Position() - thing->GetBoundsSafely().center) > 60;
            photo.showsBack |= isFromBehind;
            told += Strings::Format(share >= enough ? ", {0}" : ", NO {0}", thing->Name()) +
                Strings::Format(isFromBehind ? " {0:p0} FROM BEHIND" : " {0:p0}", share);
        }
    if (std::getenv("PICTURES") && man) {
        told += SizeOfHead(*man, *lens);
        std::printf("the photo of %s is worth %.1f and shows %s\n",
            GameMissionController::DesignInScene()->Name().c_str(), photo.worth, told.c_str());
    }
    latest = photo;
    // Story and card name together make the key. A second try replaces the first, even with a
    // photo worth less, since Watch has cleared the latest.
    Instance()
        .photos[TempGameData::CurrentStory()->Name() + " " + GameMissionController::DesignInScene()->Name()] =
        photo;
}

}
