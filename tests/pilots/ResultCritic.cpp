#include "tests/pilots/ResultCritic.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/camera/rigs/GameEntitiesFocusCameraRig.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/looks/PartHashtag.h"
#include "game/player/Player.h"
#include "game/stories/actings/StoryMissionAction.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

namespace {

GameEntitiesFocusCameraRig* RigOf(std::string_view name)
{
    for (GameEntitiesFocusCameraRig* rig : Scenes::FindAll<GameEntitiesFocusCameraRig>())
        if (rig->Name() == name)
            return rig;
    return nullptr;
}

/// How much of a prop a camera shows, of what it would if nothing were in the way; by rays all over its
/// picture.
float ShareSeen(const Camera& camera, const GameEntity& prop)
{
    const Player* wearer = prop.GetAbove<Player>();
    const auto isPartOfIt = [&](const Hit& hit) {
        return wearer ? hit.collider->GetAbove<Player>().Get() == wearer
                      : GameEntity::GetFrom(hit.collider.Get()) == &prop;
    };
    constexpr int columns = 120, rows = 68;
    int met = 0, seen = 0;
    for (int i = 0; i < columns * rows; ++i) {
        const auto at = [](int n, int count) {
            return (static_cast<float>(n) + 0.5f) / static_cast<float>(count);
        };
        const Ray ray = camera.ViewportRay({at(i % columns, columns), at(i / columns, rows)});
        const std::vector<Hit> hits = Physics::RaycastAll(ray.origin, ray.direction, 30);
        const auto own = std::ranges::find_if(hits, isPartOfIt);
        met += own != hits.end();
        seen += own != hits.end() && own == hits.begin();
    }
    return met > 0 ? static_cast<float>(seen) / static_cast<float>(met) : 0;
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
            deed = {!made.empty()      ? made.front()
                    : !targets.empty() ? targets.front()
                                       : nullptr,
                dynamic_cast<PartHashtag*>(action->HashtagToAdd()) != nullptr};
            framesSinceDeed = 0;
        });
}

bool ResultCritic::Watch()
{
    constexpr int shutter = 12, atRest = 40;
    if (++frames == shutter)
        JudgePhoto();
    if (!deed || ++framesSinceDeed < atRest)
        return false;
    JudgeCloseUp();
    deed.reset();
    return true;
}

void ResultCritic::JudgePhoto()
{
    const GameEntitiesFocusCameraRig* tripod = RigOf("Tripod");
    if (!tripod || !tripod->previewCamera) {
        complaints += "there is no photo\n";
        return;
    }
    for (const GameEntity* subject : tripod->gameEntities)
        if (const float seen = subject ? ShareSeen(*tripod->previewCamera, *subject) : 0; seen < 0.15f)
            complaints += Strings::Format("the photo shows {0:p0} of {1}\n", seen, Ref(subject));
}

void ResultCritic::JudgeCloseUp()
{
    const GameEntity* prop = deed->prop;
    if (!prop || !prop->object->ActiveInHierarchy())
        return;
    const Camera& camera = *Camera::Main();
    if (const float seen = ShareSeen(camera, *prop); seen < 0.15f)
        complaints += Strings::Format("the close-up shows {0:p0} of {1}\n", seen, *prop);
    if (const float aside = Angle(prop->transform->Forward(), -camera.transform->Forward());
        deed->gaveFace && aside > 60 && !prop->GetAbove<Player>())
        complaints += Strings::Format("{0} looks {1:f0} degrees away from the player\n", *prop, aside);
}

}
