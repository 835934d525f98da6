#include "game/camera/GameCameraClearStart.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "framework/values/ScreenNumberSync.h"
#include "framework/wiring/Messenger.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/camera/GameCameraMovement.h"
#include "game/common/ui/ScreenRects.h"
#include "game/entities/GameEntity.h"
#include "game/flow/GameDirector.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/missions/kinds/MissionPlaceObject.h"
#include "game/player/Player.h"
#include "game/player/Players.h"
#include "game/player/body/PlayerWaypointStorage.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

namespace {

constexpr float skin = 0.15f; ///< What he lies on doesn't hide him.

void Turn(const GameCameraMovement::RotationAxisSetting& axis, float angle)
{
    axis.axisTransform->LocalEulers(axis.eulerAngleAxis * angle);
}

/// What it is about, as far as that is in this room.
std::vector<GameEntity*> ThingsOfCard()
{
    std::vector<GameEntity*> things;
    const StoryMission* card = GameMissionController::MissionInScene();
    if (card && !card->HasCompleted())
        for (const auto& objective : card->KeyObjectives())
            if (GameEntity* thing = objective ? objective->AchieverEntity() : nullptr;
                thing && thing->object->ActiveInHierarchy() && !Players::IsPlayerEntity(thing))
                things.push_back(thing);
    return things;
}

/// And the rings into which something is to be put.
std::vector<Bounds> PlacesOfCard()
{
    std::vector<Bounds> places;
    for (GameEntity* thing : ThingsOfCard())
        places.push_back(thing->GetCachedBoundsSafely());
    if (const StoryMission* card = GameMissionController::MissionInScene())
        for (const Mission* line : card->Missions())
            if (const auto* put = line->As<MissionPlaceObject>(); put && put->Destination())
                if (GameEntity* ring = put->Destination()->MyEntity();
                    ring && ring->object->ActiveInHierarchy())
                    places.push_back(ring->GetBoundsSafely());
    return places;
}

}

GameCameraClearStart* GameCameraClearStart::Instance()
{
    const GameCameraMovement* movement = GameCameraMovement::Instance();
    return movement ? movement->Get<GameCameraClearStart>().Get() : nullptr;
}

void GameCameraClearStart::OnCreate()
{
    usualYaw = Movement().yawAxisSetting.defaultAngle;
    usualPitch = Movement().pitchAxisSetting.defaultAngle;
}

void GameCameraClearStart::OnEnable()
{
    Messenger::AddListener(RoomStorage::MessageRoomIn, {this, &GameCameraClearStart::OnRoomIn});
}

void GameCameraClearStart::OnDisable()
{
    Messenger::RemoveListener(RoomStorage::MessageRoomIn, {this, &GameCameraClearStart::OnRoomIn});
}

void GameCameraClearStart::OnFrame()
{
    const bool isPlaying = GameDirector::InstanceCurrentStateType() == GameDirectorStateType::DoMission;
    if (isPlaying && !std::exchange(wasPlaying, isPlaying))
        LookPastFurniture();
    wasPlaying = isPlaying;
}

void GameCameraClearStart::OnRoomIn() { RestartRoutine("Enter", Enter()); }

/// He has to arrive first, and the view after him.
Routine GameCameraClearStart::Enter()
{
    for (int i = 0; i < 4; ++i)
        co_await NextFrame();
    if (!LookPastFurniture())
        co_return;
    Movement().yawAxisSetting.InstantFollow();
    Movement().pitchAxisSetting.InstantFollow();
}

/// Whether that takes another view than before.
bool GameCameraClearStart::LookPastFurniture()
{
    const Player* man = Player::Instance();
    auto &yaw = Movement().yawAxisSetting, &pitch = Movement().pitchAxisSetting;
    if (!man || !man->WaypointStorage() || !view || !RoomStorage::CurrentRoomInScene() || !yaw.hasAngleRange)
        return false;
    const Vec2 before{yaw.defaultAngle, pitch.defaultAngle};
    const float shownYaw = yaw.smoothAngle.Value(), shownPitch = pitch.smoothAngle.Value();
    Vec2 best;
    float least = Unlimited;
    for (const float up : pitches)
        for (const float aside : yaws) {
            yaw.defaultAngle = usualYaw + aside;
            pitch.defaultAngle = usualPitch + up;
            Turn(yaw, yaw.TargetAngle());
            Turn(pitch, pitch.TargetAngle());
            const float cost = std::max(ShareOfHimHidden(*man) - mayBeHidden, 0.0f) +
                std::max(ShareOfThingsHidden() - mayBeHidden, 0.0f) + (std::abs(aside) + up) * 0.004f;
            if (cost < least) {
                least = cost;
                best = {aside, up};
            }
        }
    yaw.defaultAngle = usualYaw + best.x;
    pitch.defaultAngle = usualPitch + best.y;
    Turn(yaw, shownYaw);
    Turn(pitch, shownPitch);
    return before.x != yaw.defaultAngle || before.y != pitch.defaultAngle;
}

float GameCameraClearStart::ShareOfHimHidden(const Player& man) const
{
    using enum PlayerWaypointType;
    constexpr std::pair<PlayerWaypointType, float> parts[] = {
        {Head, 3}, {Chest, 2}, {HandRight, 1}, {HandLeft, 1}, {FootRight, 1}, {FootLeft, 1}};
    const Vec3 lens = view->CameraPosition();
    float hidden = 0, all = 0;
    for (const auto& [part, weight] : parts) {
        const Vec3 way = man.WaypointStorage()->GetWaypoint(part)->Position() - lens;
        const std::vector<Hit> hits = Physics::RaycastAll(lens, way, std::max(way.Length() - skin, 0.0f));
        all += weight;
        if (std::ranges::any_of(hits, [&](const Hit& hit) { return !hit.collider->GetAbove<Player>(); }))
            hidden += weight;
    }
    return hidden / all;
}

float GameCameraClearStart::ShareOfThingsHidden() const
{
    const std::vector<GameEntity*> things = ThingsOfCard();
    float hidden = 0;
    for (GameEntity* thing : things)
        hidden += 1 - ShareSeen(thing->GetCachedBoundsSafely(), thing);
    return things.empty() ? 0 : hidden / static_cast<float>(things.size());
}

Vec2 GameCameraClearStart::ViewportPoint(Vec3 point) const
{
    const Vec3 local = view->InverseTransformPoint(point);
    const float halfHeight = std::tan(view->FieldOfView() / 2 * Radians) * std::max(local.z, 0.01f);
    return {
        0.5f + local.x / halfHeight / ScreenNumberSync::AspectRatio() / 2, 0.5f + local.y / halfHeight / 2};
}

float GameCameraClearStart::ShareSeen(const Bounds& box, const GameEntity* thing) const
{
    if (!view)
        return 1;
    constexpr float inner = 0.7f; ///< Few things fill their boxes.
    const Vec3 lens = view->CameraPosition();
    const auto isSeen = [&](Vec3 point) {
        const Vec3 way = point - lens;
        const Vec2 at = ViewportPoint(point);
        const std::vector<Hit> hits = Physics::RaycastAll(lens, way, way.Length());
        return at.x > 0.02f && at.x < 0.98f && at.y > 0.02f && at.y < 0.98f &&
            std::ranges::all_of(hits, [thing](const Hit& hit) {
                return thing && GameEntity::GetFrom(hit.collider.Get()) == thing;
            });
    };
    const auto corners = BoundsUtility::GetCornerPoints({box.center, box.extents * inner});
    return static_cast<float>(isSeen(box.center) + std::ranges::count_if(corners, isSeen)) / 9;
}

Rect GameCameraClearStart::ViewportRect(const Bounds& box) const
{
    Vec2 low{Unlimited, Unlimited}, high = -low;
    for (const Vec3 corner : BoundsUtility::GetCornerPoints(box)) {
        const Vec2 at = ViewportPoint(corner);
        low = Min(low, at);
        high = Max(high, at);
    }
    return Rect::FromMinMax(low, high);
}

float GameCameraClearStart::CostOf(const Bounds& gift) const
{
    const Player* man = Player::Instance();
    if (!view || !man || !man->WaypointStorage())
        return 0;
    using enum PlayerWaypointType;
    constexpr Vec3 limb = Vec3::One * 0.2f, cap = Vec3::Up * 0.4f;
    Bounds him{man->WaypointStorage()->GetWaypoint(Head)->Position(), limb};
    him.Unite({him.center + cap, limb});
    for (const PlayerWaypointType part : {Chest, HandRight, HandLeft, FootRight, FootLeft})
        him.Unite({man->WaypointStorage()->GetWaypoint(part)->Position(), limb});
    const Rect place = ViewportRect(gift);
    const auto shared = [&](const Bounds& other) {
        const Rect seen = ViewportRect(other);
        return ScreenRects::SharedArea(place, seen) /
            std::min(ScreenRects::Area(place), ScreenRects::Area(seen));
    };
    float crowded = shared(him);
    for (const Bounds& other : PlacesOfCard())
        crowded = std::max(crowded, shared(other));
    const Vec2 away = Max(Max(openArea.Min() - place.Center(), place.Center() - openArea.Max()), Vec2());
    return 2 * (1 - ShareSeen(gift)) + 2 * away.Length() + 1.5f * crowded;
}

}
