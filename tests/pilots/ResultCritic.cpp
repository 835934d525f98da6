#include "tests/pilots/ResultCritic.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/entities/GameEntity.h"
#include "game/entities/looks/GameEntityHashtagStatesAnimator.h"
#include "game/entities/looks/KnownByFront.h"
#include "game/player/Player.h"
#include "game/player/face/PlayerHeadYawToCamera.h"
#include "game/stories/actings/StoryMissionAction.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"
#include "tests/pilots/PhotoAlbum.h"

namespace game {

namespace {

constexpr float enough = 0.1f; ///< What he hugs is mostly hidden, but a wall of furniture hides all.
constexpr Rect freeArea{0.12f, 0.26f, 0.505f, 0.61f}; ///< Between the edge, gauges, photograph and paper.

/// How much of a prop is in the free part of a camera's picture, with nothing before it; by rays all over the
/// picture and as far again around it. Whatever else belongs in the picture may stand before it.
float ShareSeen(const Camera& camera, GameEntity& prop, const std::vector<Ref<GameEntity>>& alsoShown)
{
    const Player* wearer = prop.GetAbove<Player>();
    const auto isPartOfIt = [&](const Hit& hit) {
        return wearer ? hit.collider->GetAbove<Player>().Get() == wearer
                      : GameEntity::GetFrom(hit.collider.Get()) == &prop;
    };
    const auto hidesIt = [&](const Hit& hit) {
        const GameEntity* other = GameEntity::GetFrom(hit.collider.Get());
        return !isPartOfIt(hit) && (!other || std::ranges::find(alsoShown, other) == alsoShown.end());
    };
    constexpr int columns = 160, rows = 90;
    int met = 0, seen = 0;
    for (int i = 0; i < columns * rows; ++i) {
        const auto at = [](int n, int count) {
            return (static_cast<float>(n) + 0.5f) / static_cast<float>(count) * 2 - 0.5f;
        };
        const Vec2 point{at(i % columns, columns), at(i / columns, rows)};
        const Ray ray = camera.ViewportRay(point);
        const std::vector<Hit> hits = Physics::RaycastAll(ray.origin, ray.direction, 30);
        const auto own = std::ranges::find_if(hits, isPartOfIt);
        met += own != hits.end();
        seen += own != hits.end() && std::none_of(hits.begin(), own, hidesIt) && freeArea.Contains(point);
    }
    return met > 0 ? static_cast<float>(seen) / static_cast<float>(met) : 0;
}

/// How many of his eyes are in that part, as he is drawn.
long EyesInFreeArea(const Camera& camera)
{
    const Transform& head = *Player::Instance()->GetBelow<PlayerHeadYawToCamera>()->headBone;
    return std::ranges::count_if(std::array{-0.07f, 0.07f}, [&](float eye) {
        return freeArea.Contains(camera.WorldToViewport(head.PointToWorld({eye, 0.17f, 0.2f})).XY());
    });
}

/// Whether that part shows him face to the player, as he is drawn.
bool ShowsFace(Camera& camera)
{
    Camera::BeforeDrawing.Raise(&camera); // He poses.
    const bool isShown = EyesInFreeArea(camera) == 2 && PhotoAlbum::ShowsFace(camera, camera.Aspect());
    Camera::AfterDrawing.Raise(&camera);
    return isShown;
}

}

ResultCritic::ResultCritic()
{
    listening = GameMissionController::MissionInScene()->ActingsController()->ActionCompleted.Add(
        [this](StoryMissionActingsController* controller, const auto& action, const auto& result) {
            if (action->doMethod == StoryMissionAction::DoMethod::Instant)
                return;
            const auto targets = action->GetTargetGameEntitiesFromMission(controller->MyMission());
            const auto& made = result.newGameEntities;
            deed = !made.empty() ? made.front() : !targets.empty() ? targets.front() : nullptr;
            framesSinceDeed = 0;
            changed.push_back(*deed);
        });
}

bool ResultCritic::Watch()
{
    constexpr int shutter = 12, atRest = 40, tooLate = 75;
    if (++frames == shutter)
        JudgePhoto();
    constexpr float still = 0.004f;
    const Vec3 place = Camera::Main()->transform->Position();
    const bool isMoving = Distance(std::exchange(lens, place), place) > still;
    if (!deed || ++framesSinceDeed < atRest)
        return false;
    // He may still move, and the camera with him.
    if (framesSinceDeed < tooLate && (isMoving || !ShowsProp() || !CloseUpFault().empty()))
        return false;
    // In a full house something may stand before one of thirty: whoever counts pages says how many are too
    // many.
    if (!ShowsProp()) {
        PhotoAlbum::Instance().JudgePage(false);
        std::printf("the close-up hides %s\n", (*deed)->Name().c_str());
    }
    complaints += CloseUpFault();
    if (std::getenv("PICTURES") && *deed) {
        GameEntity& prop = **deed;
        const Camera& camera = *Camera::Main();
        const Vec3 at = camera.WorldToViewport(prop.GetBoundsSafely().center);
        std::printf("the close-up shows %.0f %% of %s, at %.2f %.2f, from %.1f m\n",
            100 * ShareSeen(camera, prop, changed), prop.Name().c_str(), at.x, at.y, at.z);
    }
    PhotoAlbum::Instance().JudgeCloseUp(*Camera::Main());
    deed.reset();
    return true;
}

void ResultCritic::JudgeSubject()
{
    GameEntity* prop =
        changed.empty() ? GameMissionController::MissionInScene()->KeyAchieverAt(0) : changed.back().Get();
    const bool isShown = (prop && ShareSeen(*Camera::Main(), *prop, changed) >= enough) ||
        (changed.empty() && ShowsFace(*Camera::Main()));
    PhotoAlbum::Instance().JudgePage(isShown);
    if (!isShown)
        std::printf("the page is read beside a view without %s\n", prop ? prop->Name().c_str() : "his face");
}

void ResultCritic::JudgePhoto()
{
    const std::optional<PhotoAlbum::Photo>& photo = PhotoAlbum::Instance().Latest();
    if (!photo)
        complaints += "there is no photo\n";
    else if (!photo->isOfDream && !photo->isOfHim && photo->cast.seen + photo->fixtures.seen == 0)
        complaints += "the photo shows nothing of what it is about\n";
    else if (photo->showsBack)
        complaints += "the photo shows a thing from behind that is known by its front\n";
}

bool ResultCritic::ShowsProp() const
{
    GameEntity* prop = *deed;
    return !prop || !prop->object->ActiveInHierarchy() ||
        ShareSeen(*Camera::Main(), *prop, changed) >= enough;
}

std::string ResultCritic::CloseUpFault() const
{
    GameEntity* prop = *deed;
    if (!prop || !prop->object->ActiveInHierarchy())
        return {};
    Camera& camera = *Camera::Main();
    const auto look = prop->GetBelow<GameEntityHashtagStatesAnimator>();
    Camera::BeforeDrawing.Raise(&camera); // He looks into the lens, as does what has a face.
    const float aside = Angle((look ? look->transform : prop->transform)->Forward(),
        camera.transform->Position() - prop->GetBoundsSafely().center);
    Camera::AfterDrawing.Raise(&camera);
    if (prop->Get<KnownByFront>() && aside > 60 && !prop->GetAbove<Player>())
        return Strings::Format("{0} looks {1:f0} degrees away from the player\n", *prop, aside);
    return {};
}

}
