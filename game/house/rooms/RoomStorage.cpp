/*
 * Runs the change from one room to another and keeps the list of rooms it is based on. A change
 * raises a flag, announces the exit, waits until the effect covers the view, switches the room
 * off, then switches the next one on, places the players and announces the entry. The flag falls
 * once the view is clear again, and requests made until then are dropped with a warning. A room
 * from another scene takes the same path, but is first loaded and moved below this object. The
 * list is built when needed and must be reset whenever rooms come or go, since the current room is
 * remembered by index.
 */
#include "game/house/rooms/RoomStorage.h"

#include "framework/wiring/Messenger.h"
#include "framework/wiring/Singletons.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomTransitionEffect.h"
#include "game/house/rooms/RoomWaypoints.h"
#include "game/player/Player.h"
#include "game/player/PlayerTeleporter.h"
#include "game/player/Players.h"
#include "game/player/vitals/PlayerEnergy.h"

namespace game {

namespace {

ObjectInstanceFinder<RoomStorage> finder;
const ResetAtStart forget{[] { finder.Refresh(); }};

// Puts the players where they last were in the room, unless a spawn waypoint was asked for by name
// or one of the checks below rules that place out. In those cases the active spawn waypoint is
// used, which has to exist.
void PlacePlayers(const RoomWaypoints& waypoints)
{
    constexpr float gapBetweenPlayers = 0.6f;
    const Transform* last =
        waypoints.ActiveSpawnWaypointName().empty() ? waypoints.LastPlayerWaypoint() : nullptr;
    // What stands there now may leave him no other place than the way out.
    if (const PlayerTeleporter* teleporter = Player::Instance() ? Player::Instance()->Teleporter() : nullptr;
        last && teleporter &&
        waypoints.PlayerHistoryWaypoint()->IsByWayOut(
            teleporter->GetSafeTeleportPosition(last->Position(), last->Rotation())))
        last = nullptr;
    // Whoever comes back to a room doesn't expect him on its wall or ceiling.
    if (constexpr float steepest = 0.7f; last && last->Up().y < steepest)
        last = nullptr;
    const Transform* target = last ? last : waypoints.ActiveSpawnWaypoint();
    Vec3 position = target->Position();
    // Goes through a copy, so that teleporting may change the list of players without breaking the
    // loop.
    for (const Ref<Player>& player : std::vector(Players::Instances())) {
        if (player && player->Teleporter())
            player->Teleporter()->TeleportTo(position, target->Rotation());
        // The players stand in a row along the world's right, whichever way the target faces: the
        // third is 1.2 from the first. A player without a teleporter still takes up his gap.
        position += Vec3::Right * gapBetweenPlayers;
    }
}

void RechargePlayers()
{
    constexpr float moreThanEnough = 1000;
    for (const Ref<Player>& player : Players::Instances())
        if (player && player->Energy())
            player->Energy()->ChangeEnergyBy(moreThanEnough, false);
}

// Looks at direct children and no deeper, in their order below the parent.
Room* FirstRoomRightBelow(const SceneObject& parent)
{
    for (SceneObject* child : parent.Children())
        if (Room* room = child->Get<Room>())
            return room;
    return nullptr;
}

}

RoomStorage* RoomStorage::Instance() { return finder.Instance(); }

Room* RoomStorage::CurrentRoomInScene()
{
    const RoomStorage* storage = Instance();
    return storage ? storage->CurrentRoom() : nullptr;
}

Room* RoomStorage::CurrentRoom() const
{
    return currentRoomIndex >= 0 && currentRoomIndex < std::ssize(Rooms()) ? Rooms()[currentRoomIndex]
                                                                           : nullptr;
}

// The list is kept until ReloadChildRooms drops it, and a reference to it is not to be held beyond
// that.
const RoomStorage::List& RoomStorage::Rooms() const
{
    if (!rooms) {
        rooms.emplace();
        // A destroyed room can still hang below this object for a while. Without the test it would
        // return to the list right after ExitCurrentRoom dropped it, and shift the index of those
        // behind it.
        for (Room* room : GetAllBelow<Room>(true))
            if (!room->object->IsDying())
                rooms->push_back(room);
    }
    return *rooms;
}

// Has a cache of its own that ReloadChildRooms leaves alone, as fetched rooms are filtered out and
// their coming and going makes no difference here.
const RoomStorage::List& RoomStorage::StaticRooms() const
{
    if (!staticRooms) {
        staticRooms = Rooms();
        std::erase_if(*staticRooms, [](const Room* room) { return !room || room->IsAdditive(); });
    }
    return *staticRooms;
}

int RoomStorage::GetRoomIndex(const Room* room) const
{
    for (int i = 0; room && i < std::ssize(Rooms()); ++i)
        if (Rooms()[i] == room)
            return i;
    return -1;
}

Room* RoomStorage::FindRoom(std::string_view roomName) const
{
    for (Room* room : Rooms())
        if (room && room->Name() == roomName)
            return room;
    return nullptr;
}

void RoomStorage::StartRoom(int roomIndex, const std::string& spawnWaypointName)
{
    StartRoutine("DoStartRoomAtIndex", DoStartRoomAtIndex(roomIndex, spawnWaypointName));
}

void RoomStorage::StartRoomWithOffsetLooped(int offset)
{
    // The remainder of a negative number is negative in C++, hence the second step. With five
    // rooms, going on from room 4 gives 5 % 5 = 0, and going back from room 0 gives -1, then 4.
    // Without rooms there is nothing to divide by.
    const int count = static_cast<int>(Rooms().size()), target = currentRoomIndex + offset;
    StartRoom(count > 0 ? (target % count + count) % count : target);
}

void RoomStorage::StartAdditiveRoom(const std::string& sceneName)
{
    StartRoutine("StartAdditiveRoomRoutine", StartAdditiveRoomRoutine(sceneName, true));
}

// Takes the name by value, because the routine goes on after the caller's string may be gone.
Routine RoomStorage::DoStartRoomAtIndex(int roomIndex, std::string spawnWaypointName)
{
    if (isChangingRoom) {
        Log::Warning(this, "{0} (index = {1}, waypoint = {2}) failed: {3} == true", "DoStartRoomAtIndex",
            roomIndex, spawnWaypointName, "IsChangingRoom");
        co_return;
    }
    // Is set before the first wait, so that a request made during the exit is already refused.
    isChangingRoom = true;
    // Leaving a fetched room takes it out of the list, and those behind it move up.
    const Ref<Room> target = roomIndex >= 0 && roomIndex < std::ssize(Rooms()) ? Rooms()[roomIndex] : nullptr;
    co_await ExitCurrentRoom();
    // If a fetched room at index 1 is left for the room at index 2, that one is now at 1. A target
    // that was not found keeps the index asked for, which is clamped on entry.
    if (const int indexNow = GetRoomIndex(target); indexNow >= 0)
        roomIndex = indexNow;
    EnterRoomAtIndex(roomIndex, spawnWaypointName);
    co_await ClearIsChangingRoomAfterEnterRoomEffect();
}

Routine RoomStorage::ExitCurrentRoom()
{
    // Held as a Ref and tested again after the wait, since the room may be destroyed in the
    // meantime.
    const Ref<Room> room = CurrentRoom();
    if (!room)
        co_return;
    if (logInfo)
        Log::Info(this, "Exit room {0}", room);
    // Goes out before the wait, because it makes the effect start to cover. The room is switched
    // off after the time this takes, so it doesn't vanish in plain sight.
    Messenger::Broadcast(MessageRoomOut, room, MessengerMode::DONT_REQUIRE_LISTENER);
    const RoomTransitionEffect* effect = RoomTransitionEffect::Instance();
    co_await RealSeconds(effect ? effect->ExitRoomTime() : 0);
    if (!room)
        co_return;
    room->object->Active(false);
    if (room->IsAdditive()) {
        Destroy(room->object);
        ReloadChildRooms();
    }
}

void RoomStorage::EnterRoomAtIndex(int roomIndex, const std::string& spawnWaypointName)
{
    if (logInfo)
        Log::Info(this, "Enter room at index {0}. Spawn Waypoint Name = {1}", roomIndex, spawnWaypointName);
    // Protects the players without a time limit while they are moved. The timed protection further
    // down takes over.
    Players::IsInvincible(true);
    const int count = static_cast<int>(Rooms().size());
    // With four rooms, 9 becomes 3 and -2 becomes 0. Without any rooms no index is valid, and
    // CurrentRoom gives null.
    currentRoomIndex = roomIndex < 0 ? 0 : std::min(roomIndex, count - 1);
    if (roomIndex < 0 || roomIndex >= count)
        Log::Warning(this, "Room index is invalid: {0}. Clamped to {1}", roomIndex, currentRoomIndex);

    if (const Room* room = CurrentRoom()) {
        // Has to be set before PlacePlayers, which reads it to choose between the last place and a
        // spawn waypoint.
        room->Waypoints()->ActiveSpawnWaypointName(spawnWaypointName);
        room->object->Active(true);
        PlacePlayers(*room->Waypoints());
    } else {
        Log::Warning(this, "Current room is null for room index {0}. Cannot enter.", currentRoomIndex);
    }
    Players::ClearMovement();
    if (rechargeEnergyOnNewRoom)
        RechargePlayers();
    Players::InvincibleForTime(newRoomInvincibleTime);
    // Comes last, so listeners find the index set and the players in place. It is sent even
    // without a room, as the effect would otherwise stay covered.
    Messenger::Broadcast(MessageRoomIn, CurrentRoom(), MessengerMode::DONT_REQUIRE_LISTENER);
}

Routine RoomStorage::ClearIsChangingRoomAfterEnterRoomEffect()
{
    const RoomTransitionEffect* effect = RoomTransitionEffect::Instance();
    co_await RealSeconds(effect ? effect->EnterRoomTime() : 0);
    isChangingRoom = false;
}

Routine RoomStorage::StartAdditiveRoomRoutine(std::string sceneName, bool waitForEnterRoomEffect)
{
    if (isChangingRoom) {
        Log::Warning(
            this, "StartAdditiveRoomRoutine (scene = {0}) failed: IsChangingRoom == true", sceneName);
        co_return;
    }
    isChangingRoom = true;
    co_await ExitCurrentRoom();
    if (logInfo)
        Log::Info(this, "Load additive room from scene {0}", sceneName);
    co_await Scenes::LoadAsync(sceneName, LoadMode::Additive);
    const Room* room = AdoptRoomOf(sceneName);
    // If no room could be fetched, the index just left is entered again, because leaving doesn't
    // change it.
    EnterRoomAtIndex(room ? GetRoomIndex(room) : currentRoomIndex, {});
    // Runs as a routine of its own, so the flag is cleared even if the caller doesn't want to wait
    // for it.
    const RoutineHandle uncovering =
        StartRoutine("ClearIsChangingRoom", ClearIsChangingRoomAfterEnterRoomEffect());
    if (waitForEnterRoomEffect)
        co_await uncovering;
}

Room* RoomStorage::AdoptRoomOf(const std::string& sceneName)
{
    const Scene scene = Scenes::ByName(sceneName);
    Room* room = nullptr;
    for (SceneObject* root : scene.Roots()) {
        // Keeps the fetched scene out of sight while the room is taken from it. What isn't adopted
        // goes with the scene when that is unloaded.
        root->Active(false);
        if (root->Get<RoomStorage>())
            room = FirstRoomRightBelow(*root);
    }
    if (room) {
        // The room itself has to be switched off, not just its root, or it would show as soon as
        // it hangs below this object. It must also be moved before the unload, which would take it
        // along.
        room->object->Active(false);
        room->object->SetParent(object);
        room->object->SiblingIndex(currentRoomIndex + 1);
        room->OverrideSceneName(sceneName);
        // Without this the caller would look for the new room in the old list and get -1.
        ReloadChildRooms();
    } else {
        Log::Warning(this, "Failed to load additive scene!");
    }
    if (scene)
        Scenes::Unload(scene);
    return room;
}

}
