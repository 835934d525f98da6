/*
 * Finds the room that a component belongs to, leaves entering to the room storage, and raises
 * `InfoChanged` when the audio is replaced or, while the room is enabled, when the story changes.
 */
#include "game/house/rooms/Room.h"

#include "game/flow/TempGameData.h"
#include "game/house/rooms/RoomAudio.h"
#include "game/house/rooms/RoomBrightnessSensor.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/house/rooms/RoomWaypoints.h"
#include "game/stories/Story.h"

namespace game {

Room* Room::FindOwnerRoom(const Component* component)
{
    if (!component)
        return nullptr;
    // An inactive object with no room above it falls through to the current room as well.
    if (!component->object->ActiveInHierarchy())
        if (Room* above = component->GetAbove<Room>())
            return above;
    return RoomStorage::CurrentRoomInScene();
}

RoomWaypoints* Room::Waypoints() const { return object->GetOrAdd<RoomWaypoints>(); }

RoomBrightnessSensor* Room::BrightnessSensor() const { return Get<RoomBrightnessSensor>(); }

void Room::Audio(RoomAudio* value)
{
    // Setting the same audio again raises nothing, so listeners hear only of real changes.
    if (value == roomAudio)
        return;
    roomAudio = value;
    OnInfoChanged();
}

void Room::EnterAtSpawnWaypoint(const std::string& spawnWaypointName)
{
    if (RoomStorage* storage = RoomStorage::Instance())
        storage->StartRoom(this, spawnWaypointName);
}

void Room::DestroyContents()
{
    for (SceneObject* child : object->Children())
        Destroy(child);
}

void Room::OnEnable()
{
    storyChanges = TempGameData::CurrentStory()->Changed.Add([this](auto...) { OnInfoChanged(); });
}

void Room::OnDisable() { storyChanges.reset(); }

}
