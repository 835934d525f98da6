#pragma once
#include "game/Game.h"

namespace engine {
class Collider;
}

namespace game {

/// Remembers where he last was in its room, but for its ways out.
class RoomWaypointPlayerHistory : public Component
{
public:
    /// None until he has been here.
    Transform* LastPlayerWaypoint() const { return lastPlayerWaypoint; }

    /// Put down there, he would be out of the room before he can do anything.
    bool IsByWayOut(Vec3 place) const;

    void OnEnable() override;
    void OnFrame() override;

private:
    Ref<Transform> lastPlayerWaypoint;
    std::vector<Ref<Collider>> waysOut;

    DESCRIBE(RoomWaypointPlayerHistory, Component, (), (LastPlayerWaypoint))
};

/// The places at which he may arrive in its room.
class RoomWaypoints : public Component
{
public:
    using Requires = Classes<RoomWaypointPlayerHistory>;
    static constexpr const char* WaypointTag = "Respawn";

    Ref<Transform> defaultWaypoint; ///< None: the room's own origin.

    Transform* DefaultWaypoint() const { return defaultWaypoint ? defaultWaypoint.Get() : transform; }
    /// Among the active objects with the tag; the default one for no name or an unknown one.
    Transform* GetWaypointByName(const std::string& waypointName) const;

    /// By which he last came in.
    const std::string& ActiveSpawnWaypointName() const { return activeSpawnWaypointName; }
    void ActiveSpawnWaypointName(const std::string& value) { activeSpawnWaypointName = value; }
    Transform* ActiveSpawnWaypoint() const { return GetWaypointByName(activeSpawnWaypointName); }

    RoomWaypointPlayerHistory* PlayerHistoryWaypoint() const
    {
        return object->GetOrAdd<RoomWaypointPlayerHistory>();
    }
    Transform* LastPlayerWaypoint() const { return PlayerHistoryWaypoint()->LastPlayerWaypoint(); }

private:
    std::string activeSpawnWaypointName;

    DESCRIBE(RoomWaypoints, Component, (defaultWaypoint),
        ((void(const std::string&))ActiveSpawnWaypointName, ActiveSpawnWaypoint, PlayerHistoryWaypoint,
            LastPlayerWaypoint))
};

}
