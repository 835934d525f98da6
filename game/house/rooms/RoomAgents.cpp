// What scenes use to go to rooms, to find them and to list them.
#include "framework/motion/spawning/AgentsSpawner.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/Messenger.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomAudio.h"
#include "game/house/rooms/RoomBookmark.h"
#include "game/house/rooms/RoomStorage.h"

namespace game {

/// Toolbox: Goes to a bookmark, and lasts until he is there.
class GotoRoomCommand : public RoutineCommandBehavior
{
public:
    RoomBookmark roomBookmark = RoomBookmark::CreateWaveOffsetBookmark(1);
    bool waitForEnterComplete = true;

    void OnEnable() override
    {
        // Comes before the base's `OnEnable`, so that a command that starts there can't miss the
        // message. `OnDisable` undoes both in reverse order.
        Messenger::AddListener(RoomStorage::MessageRoomIn, {this, &GotoRoomCommand::OnWaveIn});
        RoutineCommandBehavior::OnEnable();
    }

    void OnDisable() override
    {
        RoutineCommandBehavior::OnDisable();
        Messenger::RemoveListener(RoomStorage::MessageRoomIn, {this, &GotoRoomCommand::OnWaveIn});
    }

private:
    Routine RoutineCommand() override
    {
        // Read before `Goto`, as the message may come during that call. If the count goes from 3
        // to 4 there, the loop below ends without waiting a frame.
        const int timesBefore = roomInTimes;
        roomBookmark.Goto();
        // With a `NewScene` bookmark the command is over at once, whatever `waitForEnterComplete`
        // says.
        if (!waitForEnterComplete || roomBookmark.bookmarkType == RoomBookmark::BookmarkType::NewScene)
            co_return;
        // Any arrival ends the wait, whichever room it is in. So does the loss of the storage, or
        // the command could wait for ever.
        while (RoomStorage::Instance() && roomInTimes == timesBefore)
            co_await NextFrame();
    }

    void OnWaveIn() { ++roomInTimes; }

    // Only ever compared with an earlier value, so it needs no reset between runs.
    int roomInTimes = 0;

    DESCRIBE(GotoRoomCommand, RoutineCommandBehavior, (roomBookmark, waitForEnterComplete))
};

/// Lets scenes go to a room by its place in the house.
class RoomStorageAgent : public Component
{
public:
    RoomTransitionEffectType roomTransitionEffectType = RoomTransitionEffectType::BlackScreen;

    // The effect belongs to no single agent, so each start sets it anew, or one chosen elsewhere
    // could still hold.
    void SetupRoomTransitionEffect() { RoomTransitionEffect::SetEffectType(roomTransitionEffectType); }
    void StartRoom(int roomIndex) { Start(&RoomStorage::StartRoom, roomIndex); }
    void StartWave(int waveIndex) { StartRoom(waveIndex); }
    void StartRoomWithOffset(int offset) { Start(&RoomStorage::StartRoomWithOffset, offset); }
    void StartWaveWithOffset(int offset) { StartRoomWithOffset(offset); }
    void StartRoomWithOffsetLooped(int offset) { Start(&RoomStorage::StartRoomWithOffsetLooped, offset); }

private:
    // The type of `start` picks the overload of `StartRoom` that takes an index. Without a storage
    // nothing happens, and the transition effect stays as it was.
    void Start(void (RoomStorage::*start)(int), int where)
    {
        if (RoomStorage* storage = RoomStorage::Instance()) {
            SetupRoomTransitionEffect();
            (storage->*start)(where);
        }
    }

    DESCRIBE(RoomStorageAgent, Component, (roomTransitionEffectType),
        (SetupRoomTransitionEffect, StartRoom, StartWave, StartRoomWithOffset, StartWaveWithOffset,
            StartRoomWithOffsetLooped))
};

/// Lets scenes go to its room, by default the current one, or change the music there.
class RoomAgent : public AgentBehaviour<Room>
{
public:
    RoomTransitionEffectType roomTransitionEffectType = RoomTransitionEffectType::BlackScreen;

    void SetupRoomTransitionEffect() { RoomTransitionEffect::SetEffectType(roomTransitionEffectType); }

    void StartRoom()
    {
        // The effect is set only if there is a room to go to, and before the start that is to use
        // it.
        if (Room* room = Actor()) {
            SetupRoomTransitionEffect();
            room->StartRoom();
        }
    }

    void ChangeMusic(AudioClipSettingAsset* musicAudioAsset)
    {
        if (Room* room = Actor())
            room->Audio(RoomAudio::Create(musicAudioAsset));
    }

    void ChangeMusicBySelection() {}

private:
    Ref<Room> DefaultActor() const override { return RoomStorage::CurrentRoomInScene(); }

    DESCRIBE(RoomAgent, AgentBehaviour<Room>, (roomTransitionEffectType),
        (SetupRoomTransitionEffect, StartRoom, ChangeMusic, ChangeMusicBySelection))
};

/// Tells scenes of each other room that he comes into.
class RoomFinder : public Component
{
public:
    enum class FindMethods
    {
        CurrentRoom = 0
    };

    FindMethods findMethod = FindMethods::CurrentRoom;
    RoomEvent onFound;
    TransformEvent onFoundRoomTransform;

    Room* RoomFound() const { return roomFound; }
    void RoomFound(Room* value)
    {
        if (value == roomFound)
            return;
        // Stored before the events are raised, so that a listener that asks `RoomFound` gets the
        // new room. Null is a value like others: going from a room to none raises both events,
        // with null.
        roomFound = value;
        onFound.Raise(value);
        onFoundRoomTransform.Raise(value ? value->transform : nullptr);
    }

    void FindGameWave() { RoomFound(RoomStorage::CurrentRoomInScene()); }

    void OnEnable() override
    {
        // Looks at once, as he may have come in before this was listening. The room found is kept
        // while disabled, so enabling again in the same room raises nothing.
        FindGameWave();
        Messenger::AddListener(RoomStorage::MessageRoomIn, {this, &RoomFinder::FindGameWave});
    }

    void OnDisable() override
    {
        Messenger::RemoveListener(RoomStorage::MessageRoomIn, {this, &RoomFinder::FindGameWave});
    }

private:
    Ref<Room> roomFound;

    DESCRIBE(RoomFinder, Component, (findMethod, onFound, onFoundRoomTransform),
        ((void(Room*))RoomFound, FindGameWave))
};
DESCRIBE_ENUM(RoomFinder::FindMethods, CurrentRoom)

/// Keeps an object for each room, such as the buttons of a plan of the house.
class RoomAgentsSpawner : public Component
{
public:
    using Requires = Classes<AgentsSpawner>;

    bool includeAdditiveRoom = false;

    void Spawn()
    {
        // Stays empty without a storage, and the spawner is then still called with the empty list.
        RoomStorage::List rooms;
        if (const RoomStorage* storage = RoomStorage::Instance())
            rooms = includeAdditiveRoom ? storage->Rooms() : storage->StaticRooms();
        if (AgentsSpawner* spawner = Get<AgentsSpawner>())
            spawner->SpawnOnlyDifference<Room>(rooms);
    }

    // Nothing here listens for changes to the list of rooms, so one that changes while this is
    // enabled needs another call of `Spawn`.
    void OnEnable() override { Spawn(); }

    DESCRIBE(RoomAgentsSpawner, Component, (includeAdditiveRoom), (Spawn))
};

}
