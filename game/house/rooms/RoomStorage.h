#pragma once
#include "game/Game.h"

namespace game {

class Room;

/// Keeps the rooms below it, knows which one he is in, and takes him from one to the next. A change that is
/// asked for during another is refused.
class RoomStorage : public Component
{
public:
    using List = std::vector<Ref<Room>>;

    // Both carry the room.
    static constexpr const char* MessageRoomIn = "room_in";
    static constexpr const char* MessageRoomOut = "room_out";

    float newRoomInvincibleTime = 15;
    bool rechargeEnergyOnNewRoom = true;
    bool logInfo = false;

    static RoomStorage* Instance();
    static Room* CurrentRoomInScene();

    Room* CurrentRoom() const;
    /// -1 until the first room is entered.
    int CurrentRoomIndex() const { return currentRoomIndex; }
    void CurrentRoomIndex(int value) { currentRoomIndex = value; }
    /// From when he begins to leave until the next room is in full view.
    bool IsChangingRoom() const { return isChangingRoom; }
    void IsChangingRoom(bool value) { isChangingRoom = value; }

    const List& Rooms() const;
    /// Without those that were fetched from other scenes.
    const List& StaticRooms() const;
    /// -1 for a stranger.
    int GetRoomIndex(const Room* room) const;
    /// The first of that name, or none.
    Room* FindRoom(std::string_view roomName) const;
    void ReloadChildRooms() { rooms.reset(); }

    // Without a waypoint he comes back to where he last was in that room.
    void StartRoom(int roomIndex) { StartRoom(roomIndex, {}); }
    void StartRoom(int roomIndex, const std::string& spawnWaypointName);
    void StartRoom(Room* room) { StartRoom(room, {}); }
    void StartRoom(Room* room, const std::string& spawnWaypointName)
    {
        StartRoom(GetRoomIndex(room), spawnWaypointName);
    }
    void StartRoom(const std::string& roomName) { StartRoom(roomName, {}); }
    void StartRoom(const std::string& roomName, const std::string& spawnWaypointName)
    {
        StartRoom(FindRoom(roomName), spawnWaypointName);
    }
    void StartNextRoom() { StartRoomWithOffset(1); }
    void StartRoomWithOffset(int offset) { StartRoomWithOffset(offset, {}); }
    void StartRoomWithOffset(int offset, const std::string& spawnWaypointName)
    {
        StartRoom(currentRoomIndex + offset, spawnWaypointName);
    }
    void StartNextRoomLooped() { StartRoomWithOffsetLooped(1); }
    void StartRoomWithOffsetLooped(int offset);
    /// Fetches the room of another scene and enters it.
    void StartAdditiveRoom(const std::string& sceneName);

    // The steps of a change, for those who want to wait for them.
    Routine StartAdditiveRoomRoutine(std::string sceneName, bool waitForEnterRoomEffect);
    Routine DoStartRoomAtIndex(int roomIndex, std::string spawnWaypointName);
    Routine ExitCurrentRoom();
    void EnterRoomAtIndex(int roomIndex, const std::string& spawnWaypointName);
    Routine ClearIsChangingRoomAfterEnterRoomEffect();

private:
    Room* AdoptRoomOf(const std::string& sceneName);

    mutable std::optional<List> rooms, staticRooms;
    int currentRoomIndex = -1;
    bool isChangingRoom = false;

    DESCRIBE(RoomStorage, Component, (newRoomInvincibleTime, rechargeEnergyOnNewRoom, logInfo),
        ((void(int))StartRoom, (void(Room*))StartRoom, (void(const std::string&))StartRoom, StartNextRoom,
            (void(int))StartRoomWithOffset, StartNextRoomLooped, StartRoomWithOffsetLooped, StartAdditiveRoom,
            ReloadChildRooms, CurrentRoom, (int() const)CurrentRoomIndex, (bool() const)IsChangingRoom))
};

}
