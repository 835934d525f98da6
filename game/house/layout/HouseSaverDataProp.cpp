/*
 * Holds one prop as a record: its id, room, uniform scale, other save data and the pose of each
 * moving part. `Initialize` makes the prop from its merchandise, `Mend` replaces numbers that
 * can't be used, and `ResetFor` puts the record onto the entity; `SaveFor` goes the other way.
 */
#include "game/house/layout/HouseSaverDataProp.h"

#include "framework/wiring/Bodies.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityDataSaver.h"
#include "game/entities/GameEntityScaler.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

/// Not so a number that is none.
static bool IsWithin(Vec3 numbers, float limit)
{
    return std::abs(numbers.x) <= limit && std::abs(numbers.y) <= limit && std::abs(numbers.z) <= limit;
}

/// Where it has bodies, they are what moves.
static std::vector<Transform*> PartsOf(GameEntity& entity)
{
    std::vector<Transform*> parts;
    // The order has to be the same at saving and at resetting, as poses are matched to parts by
    // index. With no bodies the entity's own transform is the one part, so the list is never
    // empty.
    for (const Rigidbody* body : entity.PhysicsInfo().Rigidbodies())
        if (body)
            parts.push_back(body->transform);
    if (parts.empty())
        parts.push_back(entity.transform);
    return parts;
}

void HouseSaverDataTransform::SaveFor(const Transform* transform)
{
    if (!transform)
        return;
    // What differs only by the rounding of a load stays, so that a house that nobody touched saves the same.
    constexpr float rounding = 1e-5f;
    const Quat stored = Quat::Euler(eulerAngles);
    // A stored number that is none fails `IsWithin` too and is replaced.
    if (!IsWithin(transform->Position() - position, rounding))
        position = transform->Position();
    // Directions are compared instead of angles, since one rotation has several triples: a stored
    // yaw of -10 may read back as 350, which points the same way and so leaves the record alone.
    if (!IsWithin(transform->Forward() - stored * Vec3::Forward, rounding) ||
        !IsWithin(transform->Up() - stored * Vec3::Up, rounding))
        eulerAngles = transform->Eulers();
}

void HouseSaverDataTransform::ResetFor(Transform* transform) const
{
    if (!transform)
        return;
    if (Rigidbody* body = transform->Get<Rigidbody>())
        TeleportPositionAndRotation(body, position, Quat::Euler(eulerAngles));
    else
        transform->PositionAndRotation(position, Quat::Euler(eulerAngles));
}

void HouseSaverDataProp::PropGameEntity(GameEntity* value) { propGameEntity = value; }

const std::shared_ptr<SaveData>& HouseSaverDataProp::OtherData()
{
    if (!otherData)
        otherData = std::make_shared<SaveData>();
    return otherData;
}

Transform* HouseSaverDataProp::RoomTransform() const
{
    const RoomStorage* storage = RoomStorage::Instance();
    if (!storage)
        return nullptr;
    // The named room comes first, then the current one, then the first in the list; null is left
    // for a scene without storage or rooms.
    if (const Room* named = storage->FindRoom(roomName))
        return named->transform;
    const Room* room = storage->CurrentRoom();
    if (!room && !storage->Rooms().empty())
        room = storage->Rooms().front();
    Log::Warning(storage, "({0}) failed to find Room with name {1}! CurrentWave {2} will be used.", *this,
        roomName, room);
    return room ? room->transform : nullptr;
}

HouseSaverDataTransform HouseSaverDataProp::GetTransformDataByIndex(int index) const
{
    const auto& poses = childRigidbodyTransformDatas;
    // An index past the end takes the last pose: with 2 poses, part 2 gets pose 1.
    return poses.empty() ? HouseSaverDataTransform()
                         : poses[Clamp(index, 0, static_cast<int>(poses.size()) - 1)];
}

void HouseSaverDataProp::SaveFor(GameEntity* entity)
{
    if (!entity)
        return;
    // Comes before `SetBy`, so that the id is settled when it is copied.
    GameEntityIdentifierManager::ValidatePropId(entity);
    id.SetBy(entity);
    otherData = entity->DataSaver().Data();
    uniformScale = entity->Scaler().GetUniformScale();
    const Room* room = entity->GetAbove<Room>();
    roomName = room ? room->Name() : std::string();

    const std::vector<Transform*> parts = PartsOf(*entity);
    // Resized, not cleared: the poses already there are what `SaveFor` compares with to leave
    // unchanged numbers as they are.
    childRigidbodyTransformDatas.resize(parts.size());
    for (size_t i = 0; i < parts.size(); ++i)
        childRigidbodyTransformDatas[i].SaveFor(parts[i]);
}

void HouseSaverDataProp::ResetFor(GameEntity* entity)
{
    if (!entity)
        return;
    entity->DataSaver().SetSaveData(OtherData());
    if (Transform* room = RoomTransform(); entity->transform->Parent() != room) {
        entity->object->SetParent(room);
        GameEntityStorage::MarkInactiveRoomsDirty();
    }
    entity->Scaler().SetUniformScale(uniformScale);
    if (childRigidbodyTransformDatas.empty())
        return;
    // Poses come last, so that a change of parent or scale can't shift parts that were already
    // placed.
    int index = 0;
    for (Transform* part : PartsOf(*entity))
        GetTransformDataByIndex(index++).ResetFor(part);
}

void HouseSaverDataProp::Initialize()
{
    Merchandise* merchandise = IsValid() ? id.FindMerchandise() : nullptr;
    if (!merchandise)
        return;
    if (propGameEntity)
        Destroy(propGameEntity->object);
    propGameEntity = merchandise->InstantiateTemplate();
    if (!propGameEntity)
        return;
    if (id.PropIdIsValid()) {
        propGameEntity->PropId(id.pid);
    } else {
        // The new id goes back into the record, so that record and prop agree.
        GameEntityIdentifierManager::SetNewPropId(propGameEntity);
        id.pid = propGameEntity->PropId();
    }
}

void HouseSaverDataProp::Mend()
{
    constexpr float farthest = 1000, mostDegrees = 1e5f, smallestScale = 0.001f, largestScale = 100;
    // Written as a negated range, so that a scale that isn't a number fails as well. A scale of 0
    // or 250 becomes 1.
    if (!(uniformScale >= smallestScale && uniformScale <= largestScale)) {
        Log::Warning(
            LogContext(id.merch), "No prop has the scale {0}; it gets its usual size.", uniformScale);
        uniformScale = 1;
    }
    for (const HouseSaverDataTransform& pose : childRigidbodyTransformDatas)
        if (!IsWithin(pose.position, farthest) || !IsWithin(pose.eulerAngles, mostDegrees)) {
            Log::Warning(LogContext(id.merch), "No prop can stand at {0}; it gets another place.", pose);
            // One bad pose drops them all, and `HouseSaver::ShowProps` then places the prop by its
            // room. The loop can't go on after the clear, which ends its iterators.
            childRigidbodyTransformDatas.clear();
            return;
        }
}

std::string HouseSaverDataProp::ToString() const
{
    return Strings::Format("{0}id = {1}, room = {2}\nrigidbodyTs ({3}) = {4}\notherData = {5}",
        IsValid() ? "" : "<color=red>Invalid</color> ", id, roomName, childRigidbodyTransformDatas.size(),
        childRigidbodyTransformDatas, otherData);
}

}
