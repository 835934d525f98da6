#include "game/missions/actions/PropActions.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/camera/CameraFocusBoundsStorage.h"
#include "game/camera/GameCameraClearStart.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityDataSaver.h"
#include "game/entities/GameEntityDynamicHashtagsSaveData.h"
#include "game/entities/GameEntityTeleporter.h"
#include "game/entities/identity/GameEntityIdentifier.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/HashtagFunction.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/missions/Wording.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

namespace {

GameEntityAction::Result Made(GameEntity* entity, const LocalizedText& hint)
{
    GameEntityAction::Result result{true, {entity}, {}};
    if (hint.IsValid())
        result.hintsForNewGameEntities.push_back(hint);
    return result;
}

std::string TitleAt(const GameEntityAction::Records& records, size_t index)
{
    return index < records.size() && records[index] ? records[index]->TitleAutoAppendCharacterName() : "";
}

/// As close to the usual place as it can be, but where the player sees it as soon as the card begins: in the
/// open and beside him, not behind furniture, off the edge of the picture or under a button. It is on the
/// floor, or else on the thing on which it was to be.
Vec3 InView(GameEntity* place, Vec3 usual, const Merchandise& gift)
{
    const GameCameraClearStart* look = GameCameraClearStart::Instance();
    const std::optional<Bounds> room = CameraFocusBoundsStorage::WholeBounds();
    if (!look || !room || (place && !place->object->ActiveInHierarchy()))
        return usual;
    constexpr int steps = 8;
    constexpr float gap = 0.03f, fromWalls = 0.3f, rug = 0.1f;
    const Vec3 size = gift.TemplateMeshRendererBounds().Size();
    const Bounds around = place ? place->GetCachedBoundsSafely() : *room;
    const float margin = place ? 0 : fromWalls;
    const Vec3 reach = Max(around.extents - Vec3{size.x / 2 + margin, 0, size.z / 2 + margin}, Vec3{});
    const float above = place ? around.Max().y + gap : room->Min().y + 2 * rug;
    Vec3 best = usual;
    float least = Unlimited;
    for (int i = 0; i <= steps * steps; ++i) {
        const auto part = [](int step) { return 2 * static_cast<float>(step) / (steps - 1) - 1; };
        const Vec3 spot =
            i == steps * steps ? usual : around.center + Scale(reach, {part(i % steps), 0, part(i / steps)});
        const Hit ground = Physics::Raycast({spot.x, above, spot.z}, Vec3::Down, 9);
        if (!ground || (place && GameEntity::GetFrom(ground.collider.Get()) != place))
            continue;
        const Bounds box{ground.point + Vec3::Up * (size.y / 2 + gap), size / 2};
        const float cost = look->CostOf(box) + (Physics::AnyInBox(box.center, box.Size()) ? 1 : 0) +
            0.1f * Distance(box.center, usual);
        if (cost < least) {
            least = cost;
            best = ground.point;
        }
    }
    return best;
}

/// Free of it and of all else, and where both can be seen. On top of its twin it would slip down and lean on
/// it, and both would look like one.
Vec3 FootBeside(GameEntity& twin)
{
    const GameCameraClearStart* look = GameCameraClearStart::Instance();
    const std::optional<Bounds> room = CameraFocusBoundsStorage::WholeBounds();
    const Bounds own = twin.GetBoundsSafely();
    const float width = std::max(own.extents.x, own.extents.z) * 2;
    constexpr float gap = 0.2f, fromWalls = 0.1f;
    constexpr int ways = 16, distances = 3;
    Vec3 best = BoundsUtility::GetTopCenter(own);
    float least = Unlimited;
    for (int i = 0; i < ways * distances; ++i) {
        const float away = width + gap + 0.3f * static_cast<float>(i / ways);
        const Vec3 centre =
            own.center + Quat::Euler(0, 360.0f / ways * static_cast<float>(i % ways), 0) * Vec3::Right * away;
        const Hit ground = Physics::Raycast(centre, Vec3::Down, 9);
        if (!ground)
            continue;
        const Bounds place{
            ground.point + Vec3::Up * (own.extents.y + gap / 2), {width / 2, own.extents.y, width / 2}};
        const bool isInRoom = !room ||
            (place.Min().x > room->Min().x + fromWalls && place.Max().x < room->Max().x - fromWalls &&
                place.Min().z > room->Min().z + fromWalls && place.Max().z < room->Max().z - fromWalls);
        const float cost = (isInRoom ? 0 : 4) + (Physics::AnyInBox(place.center, place.Size()) ? 2 : 0) +
            (look ? look->CostOf(place) : 0) + Distance(place.center, own.center);
        if (cost < least) {
            least = cost;
            best = ground.point;
        }
    }
    return best;
}

void SetupHashtagsByEntities(GameEntity& entity, const GameEntityAction::Entities& options)
{
    for (const auto& occurrence : HashtagInstanceList(entity.HashtagContainer()->HashtagInstances()))
        if (auto* hashtag = dynamic_cast<IHashtagSetupByEntities*>(occurrence->Hashtag())) {
            std::shared_ptr<SaveData> data = occurrence->Data();
            hashtag->SetupByEntities(options, data);
            occurrence->Data(std::move(data));
        }
    for (HashtagFunction* function : std::vector(entity.HashtagFunctions()))
        if (auto* interested = dynamic_cast<IHashtagFunctionSetupByEntities*>(function))
            interested->SetupByEntities(options);
}

}

GameEntityAction::Result GameEntityActionDestroy::DoTo(GameEntity* gameEntity, const Entities&)
{
    if (!gameEntity)
        return {};
    Destroy(gameEntity->object);
    if (logInfo)
        Log::Info(this, "{0} destroyed {1}", *this, gameEntity);
    return {true, {}, {}};
}

GameEntityAction::Result GameEntityActionDuplicate::DoTo(
    GameEntity* gameEntity, const Entities& optionEntities)
{
    if (!gameEntity) {
        Log::Warning(this, "Duplicate source is null.");
        return {};
    }
    const bool isOntoItself = !optionEntities.empty() && optionEntities.front() == gameEntity &&
        gameEntity->object->ActiveInHierarchy();
    const Vec3 place = isOntoItself ? FootBeside(*gameEntity) : GetSpawnPositionFrom(optionEntities, 0);
    GameEntity* copy = gameEntity->Clone();
    if (logInfo)
        Log::Info(this, "Duplicated entity {0}: {1}", gameEntity, copy);
    if (!copy)
        return {};
    GameEntityIdentifierManager::SetNewPropId(copy);
    for (Hashtag* category : categoryOfHashtagsToRemove)
        copy->DynamicHashtagsSaveData().RemoveCategoryOfHashtag(category);
    if (logInfo) {
        copy->LogSaveData();
        gameEntity->LogSaveData();
    }
    const Room* room = RoomStorage::CurrentRoomInScene();
    copy->object->SetParent(room ? room->ContentRoot()->object : gameEntity->object->Parent());
    GameEntityTeleporter::Instance()->TeleportGameEntity(copy, place, TeleportReason::Placement);
    return Made(copy, hint);
}

std::vector<std::string> GameEntityActionDuplicate::GetDescriptionBonusTextParams(
    const Records& records) const
{
    const bool hasHint = hint.IsValid() && !records.empty() && records[0];
    return {
        hasHint ? Filled(hint, records[0]->AchieverBaseTitle()) : TitleAt(records, 0), TitleAt(records, 1)};
}

GameEntityAction::Result GameEntityActionGiveMerchandise::DoTo(
    GameEntity* gameEntity, const Entities& optionEntities)
{
    if (!merchandise || !merchandise->HasTemplate()) {
        Log::Warning(this, "Merchandise ({0}) is not valid to give.", merchandise);
        return {};
    }
    GameEntity* gift = merchandise->InstantiateTemplateAt(
        InView(gameEntity, GetSpawnPositionFrom(gameEntity), *merchandise), true);
    if (logInfo)
        Log::Info(this, "Spawned given merchandise {0}: {1}", merchandise, gift);
    if (!gift)
        return {};
    gift->Initialize();
    if (!optionEntities.empty())
        SetupHashtagsByEntities(*gift, optionEntities);
    return Made(gift, hint);
}

std::vector<std::string> GameEntityActionGiveMerchandise::GetDescriptionBonusTextParams(const Records&) const
{
    const std::string title = merchandise ? merchandise->Title() : "";
    return {hint.ToString().empty() ? title : Filled(hint, title)};
}

GameEntityAction::Result GameEntityActionTeleport::DoTo(
    GameEntity* gameEntity, const Entities& optionEntities)
{
    if (!gameEntity)
        return {};
    GameEntity* place = optionEntities.empty() ? nullptr : optionEntities.front().Get();
    if (place && place->object->ActiveInHierarchy() && !gameEntity->object->ActiveInHierarchy())
        gameEntity->MoveToRoom(place->OwnerRoom());
    GameEntityTeleporter::Instance()->TeleportGameEntity(
        gameEntity, GetSpawnPositionFrom(optionEntities, 0), TeleportReason::Placement);
    return {true, {}, {}};
}

std::vector<std::string> GameEntityActionTeleport::GetDescriptionBonusTextParams(const Records& records) const
{
    return {TitleAt(records, 1)};
}

}
