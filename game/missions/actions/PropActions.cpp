#include "game/missions/actions/PropActions.h"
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
#include "game/player/Player.h"
#include "game/player/PlayerEntities.h"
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

/// Behind him in his bed nobody would see a small gift: there it lies before his feet.
Vec3 InViewOn(GameEntity* place, Vec3 top, const Merchandise& gift)
{
    constexpr float reach = 0.5f, edge = 0.35f, small = 0.7f;
    GameEntity* head = Player::Instance() ? Player::Instance()->Entities().Head() : nullptr;
    if (!place || !head || gift.TemplateMeshRendererBounds().Size().y > small)
        return top;
    const Bounds box = place->GetCachedBoundsSafely();
    const Vec3 face = head->GetCachedBoundsSafely().center;
    if (box.extents.z < reach || Distance(box.ClosestPoint(face), face) > reach)
        return top;
    return {top.x + std::copysign(box.extents.x / 2, top.x - face.x), top.y, box.Min().z + edge};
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
    GameEntityTeleporter::Instance()->TeleportGameEntity(
        copy, GetSpawnPositionFrom(optionEntities, 0), TeleportReason::Placement);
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
        InViewOn(gameEntity, GetSpawnPositionFrom(gameEntity), *merchandise), true);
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
