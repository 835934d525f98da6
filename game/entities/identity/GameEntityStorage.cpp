/*
 * Keeps lists of the props in the scene, so that the house need not be searched at each request.
 * All and ActiveAll let ScanIfDue refresh the one shared registry before they return its lists.
 * Active props are gathered at most once a frame unless the lists are marked dirty; those in
 * inactive rooms only after such a mark or a change of the current room. The Find functions differ
 * only in the test that they pass to Registry::Find.
 */
#include "game/entities/identity/GameEntityStorage.h"
#include "engine/core/SceneData.h"
#include "engine/system/Reset.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityIdentifier.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/player/Players.h"
#include "game/shop/merchandise/Merchandise.h"
#include <unordered_set>

namespace game {

namespace {

struct Registry
{
    std::vector<Ref<GameEntity>> all, activeAll, inactiveAll;
    // No frame has this number, so the first scan is due at once.
    int frameCountForActiveEntitiesCache = -1;
    Ref<Room> currentRoomForInactiveEntitiesCache;
    bool areInactiveRoomsDirty = true;
    std::unordered_set<uint32_t> warnedOf; ///< By their ids, as the house is gone through again and again.

    void ScanIfDue()
    {
        const Ref<Room> currentRoom = RoomStorage::CurrentRoomInScene();
        // Adds to a mark that MarkInactiveRoomsDirty may have set, and does not overwrite it.
        areInactiveRoomsDirty |= !Same(currentRoom, currentRoomForInactiveEntitiesCache);
        // A prop that appears after the scan of this frame is listed in the next one, unless
        // something marks the lists dirty.
        if (frameCountForActiveEntitiesCache == Time::FrameCount() && !areInactiveRoomsDirty)
            return;
        frameCountForActiveEntitiesCache = Time::FrameCount();
        currentRoomForInactiveEntitiesCache = currentRoom;
        GatherActive();
        if (std::exchange(areInactiveRoomsDirty, false))
            GatherInactive();
        // Active props come first, so a search through both kinds prefers them.
        all.assign(activeAll.begin(), activeAll.end());
        all.insert(all.end(), inactiveAll.begin(), inactiveAll.end());
    }

    void GatherActive()
    {
        activeAll.clear();
        for (const SceneObject* object : Census::WithTag(Tags::NumberOf(GameEntity::propTag))) {
            if (!object->ActiveInHierarchy())
                continue;
            if (const Ref<GameEntity> entity = object->Get<GameEntity>())
                activeAll.push_back(entity);
            else if (warnedOf.insert(object->Id()).second)
                Log::Warning(object, "{0} has 'Prop' tag, but it's not a GameEntity.", *object);
        }
        // What the players hold is added as it is, without a look at its tag or whether it is
        // active.
        for (const Ref<Player>& player : Players::Instances())
            if (player)
                activeAll.insert(
                    activeAll.end(), player->Entities().All().begin(), player->Entities().All().end());
    }

    // Goes by the room and not by the prop: one that is switched off in an active room is not
    // gathered here, and GatherActive passes over it too.
    void GatherInactive()
    {
        inactiveAll.clear();
        if (RoomStorage* storage = RoomStorage::Instance())
            for (const Ref<Room>& room : storage->Rooms())
                if (room && !room->object->ActiveInHierarchy())
                    room->object->EachBelow<GameEntity>(
                        [&](GameEntity& entity) { AddInactive(entity); }, true);
    }

    void AddInactive(GameEntity& entity)
    {
        if (entity.object->HasTag(GameEntity::propTag))
            inactiveAll.push_back(&entity);
        else if (warnedOf.insert(entity.Id()).second)
            Log::Warning(&entity,
                "{0} is a GameEntity in inactive room, but has no 'Prop' tag. It will be ignored by {1}",
                entity, "GameEntityStorage");
    }

    // The first match wins. Entries can have become empty since the scan and are skipped.
    template<class Test>
    GameEntity* Find(bool includeInactive, const Test& isIt) const
    {
        for (const Ref<GameEntity>& entity : includeInactive ? all : activeAll)
            if (entity && isIt(*entity))
                return entity;
        return nullptr;
    }
};

Registry registry;
// Puts back an empty registry, whose initial values make the next scan a full one.
const ResetAtStart reset{[] { registry = {}; }};

}

// The list is the registry's own and is refilled by later scans, so whoever needs it for longer
// has to copy it.
const std::vector<Ref<GameEntity>>& GameEntityStorage::All()
{
    registry.ScanIfDue();
    return registry.all;
}

const std::vector<Ref<GameEntity>>& GameEntityStorage::ActiveAll()
{
    registry.ScanIfDue();
    return registry.activeAll;
}

// Only sets the mark; the next scan does the work, even within a frame that was already scanned.
void GameEntityStorage::MarkInactiveRoomsDirty() { registry.areInactiveRoomsDirty = true; }

// Without a valid id the name decides. With one, the merchandise has to agree as well: id 7 saved
// as a chair gives null if prop 7 is now a lamp, with no second search by name. A prop without
// merchandise is accepted on its id alone.
GameEntity* GameEntityStorage::FindByIdentifier(const GameEntityIdentifier& identifier, bool includeInactive)
{
    if (!identifier.PropIdIsValid())
        return FindByMerchandiseName(identifier.merch, includeInactive);
    GameEntity* found = FindByPropId(identifier.pid, includeInactive);
    const bool isAnotherProp =
        found && found->Merchandise() && found->Merchandise()->Name() != identifier.merch;
    return isAnotherProp ? nullptr : found;
}

GameEntity* GameEntityStorage::FindByPropId(int propId, bool includeInactive)
{
    // Props without an id carry this very value, so the first of them would match.
    if (propId == GameEntityIdentifier::InvalidPropId)
        return nullptr;
    return registry.Find(
        includeInactive, [&](const GameEntity& entity) { return entity.PropId() == propId; });
}

GameEntity* GameEntityStorage::FindByMerchandiseName(std::string_view name, bool includeInactive)
{
    if (name.empty())
        return nullptr;
    return registry.Find(includeInactive, [&](const GameEntity& entity) {
        return entity.Merchandise() && entity.Merchandise()->Name() == name;
    });
}

GameEntity* GameEntityStorage::FindByMerchandise(const Merchandise* merchandise, bool includeInactive)
{
    // Otherwise null would match the first prop that has no merchandise.
    if (!merchandise)
        return nullptr;
    return registry.Find(
        includeInactive, [&](const GameEntity& entity) { return entity.Merchandise() == merchandise; });
}

}
