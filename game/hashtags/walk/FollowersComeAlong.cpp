/*
 * Lets props that chase the player follow him from room to room. When a room goes out during a
 * mission, the chasers near him are noted; when the next comes in, each is set down beside the
 * door he came through and handed to that room. The list of followers is all that links the two
 * messages, so the first must come before the second.
 */
#include "framework/wiring/Messenger.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/GameEntityTeleporter.h"
#include "game/entities/looks/KnownByFront.h"
#include "game/flow/GameDirector.h"
#include "game/hashtags/walk/WalkHashtagFunc.h"
#include "game/hashtags/walk/WalkHashtagSettings.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/house/rooms/RoomWaypoints.h"
#include "game/player/Player.h"

namespace game {

/// Whoever runs after him comes through doors, too, at his heels. What has no face is furniture, and stays in
/// its room.
class FollowersComeAlong : public Component
{
public:
    void OnEnable() override
    {
        Messenger::AddListener(RoomStorage::MessageRoomOut, {this, &FollowersComeAlong::OnRoomOut});
        Messenger::AddListener(RoomStorage::MessageRoomIn, {this, &FollowersComeAlong::OnRoomIn});
    }
    void OnDisable() override
    {
        Messenger::RemoveListener(RoomStorage::MessageRoomOut, {this, &FollowersComeAlong::OnRoomOut});
        Messenger::RemoveListener(RoomStorage::MessageRoomIn, {this, &FollowersComeAlong::OnRoomIn});
    }

private:
    void OnRoomOut()
    {
        // Drops whoever was noted at an earlier leaving, even if the checks below then end this
        // one.
        followers.clear();
        const Room* room = RoomStorage::CurrentRoomInScene();
        if (!room || GameDirector::InstanceCurrentStateType() != GameDirectorStateType::DoMission)
            return;
        for (WalkHashtagFunc* walk : room->GetAllBelow<WalkHashtagFunc>())
            if (walk->MyEntity() && IsAfterHim(*walk))
                followers.emplace_back(walk->MyEntity());
    }

    // He must be within the prop's sense radius, widened by lead. A radius of 0.4 and a
    // propRadiusToSenseRadius of 1.5 give 1.5 * 0.4 * 1.5 = 0.9. A prop that has fainted or can't
    // walk stays behind.
    static bool IsAfterHim(WalkHashtagFunc& walk)
    {
        constexpr float lead = 1.5f; // He is faster.
        const Player* man = Player::Instance();
        GameEntity& thing = *walk.MyEntity();
        const auto& behaviour = walk.Settings()->walkBehaviour;
        const WalkHashtagStateType state = thing.HashtagStates().WalkStateType();
        const bool isUp = state == WalkHashtagStateType::Walk || state == WalkHashtagStateType::Stand;
        const float radius = thing.GetSizeRadius();
        return man && isUp && thing.Get<KnownByFront>() &&
            behaviour.AiTypeFor(radius) == WalkHashtagAiType::Chase &&
            Distance(thing.GetBoundsSafely().center, man->Position()) <
            lead * radius * behaviour.propRadiusToSenseRadius;
    }

    void OnRoomIn(const AnyValue& room)
    {
        Room* entered = room.As<Room>();
        // The exchange empties the list before anything is moved, so nobody is brought twice. A
        // prop in his hands is left out, as is one that already belongs to the room.
        for (GameEntity* thing : std::exchange(followers, {}))
            // Neither into a dream, nor where he only looks in.
            if (entered && !entered->IsAdditive() && !entered->Waypoints()->ActiveSpawnWaypointName().empty())
                if (thing && !thing->PlayerInteractions().HasPicked() && thing->OwnerRoom() != entered)
                    BringInto(*entered, *thing);
    }

    static void BringInto(Room& room, GameEntity& thing)
    {
        const Transform& door = *room.Waypoints()->ActiveSpawnWaypoint();
        // In the door's own axes: 0.9 to the side and 0.6 behind the point where he appears.
        const Vec3 heel = door.PointToWorld({0.9f, 0, -0.6f});
        // It must be there before it is switched on, or it would push what stands where it was.
        const Bounds box = thing.GetBoundsSafely();
        // The box is given relative to the prop's foot, raised by half its height, so the answer
        // is a place for the foot.
        const Vec3 free = GameEntityTeleporter::Instance()->GetSafeTeleportPosition(
            {{0, box.extents.y, 0}, box.extents}, heel, {});
        // The transform needn't sit at the foot. Moving it by free - foot keeps its offset: with
        // the foot at height 0, the transform at 0.2 and free at height 1, it ends at 1.2.
        const Vec3 foot = box.center - Vec3::Up * box.extents.y;
        GameEntityTeleporter::InstantMoveGameEntity(&thing, thing.transform,
            thing.transform->Position() + free - foot, thing.transform->Rotation(),
            TeleportReason::Placement);
        thing.MoveToRoom(&room);
    }

    std::vector<Ref<GameEntity>> followers;

    DESCRIBE(FollowersComeAlong, Component, ())
};

}
