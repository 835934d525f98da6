#pragma once
#include "framework/languages/LocalizedText.h"
#include "game/Game.h"
#include "game/camera/GameCameraSetupByRoom.h"

namespace game {

class RoomAudio;
class RoomBrightnessSensor;
class RoomWaypoints;
class Story;

/// One room of the house, with all that stands in it below it. Only the room that he is in is active.
class Room : public Component
{
public:
    LocalizedText title;
    Ref<RoomAudio> roomAudio;
    GameCameraSetupByRoom::Settings gameCameraSettings;
    Ref<Transform> contentRoot; ///< Where its props live; none: the room itself.
    /// Of a room that was fetched from another scene, and goes when it is left.
    std::string overrideSceneName;

    /// What is shown of the room, or heard, may be another now.
    Event<Room*> InfoChanged;

    /// The current room for whatever is active, else the room above it.
    static Room* FindOwnerRoom(const Component* component);

    RoomWaypoints* Waypoints() const;
    /// None if it has none.
    RoomBrightnessSensor* BrightnessSensor() const;
    Transform* ContentRoot() const { return contentRoot ? contentRoot.Get() : transform; }
    bool IsContentsDestroyed() const { return ContentRoot()->object->ChildCount() == 0; }

    RoomAudio* Audio() const { return roomAudio; }
    void Audio(RoomAudio* value);

    bool IsAdditive() const { return !overrideSceneName.empty(); }
    const std::string& OverrideSceneName() const { return overrideSceneName; }
    void OverrideSceneName(const std::string& value) { overrideSceneName = value; }

    void StartRoom() { EnterAtSpawnWaypoint({}); }
    void StartWave() { StartRoom(); }
    void EnterAtSpawnWaypoint(const std::string& spawnWaypointName);
    void DestroyContents();
    void OnInfoChanged() { InfoChanged.Raise(this); }

    void OnEnable() override;
    void OnDisable() override;

private:
    EventToken storyChanges;

    DESCRIBE(Room, Component, (title, roomAudio, gameCameraSettings, contentRoot, overrideSceneName),
        (StartRoom, StartWave, EnterAtSpawnWaypoint, DestroyContents, OnInfoChanged, (void(RoomAudio*))Audio,
            Waypoints, BrightnessSensor, IsContentsDestroyed, IsAdditive))
};

using RoomEvent = BoundEvent<Room*>;

}
