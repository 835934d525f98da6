/*
 * Runs a routine that tests players, props and collectables in turn against a list of boundaries
 * and sends back what lies outside. Each round first gathers the list, since the tests read
 * nothing else. A player is judged by his head and goes to the spawn waypoint. Props and
 * collectables are judged by the centre of mass of their bodies and go near the room's waypoint,
 * at a point drawn into the camera's focus areas. The teleport methods also work without the
 * routine, for callers that find out by themselves that something has left.
 */
#include "game/props/BoundaryManager.h"
#include "engine/core/Census.h"
#include "engine/core/SceneData.h"
#include "engine/physics/Rigidbody.h"
#include "framework/wiring/Singletons.h"
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "game/camera/CameraFocusBoundsStorage.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/GameEntityTeleporter.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/house/rooms/RoomWaypoints.h"
#include "game/player/PlayerTeleporter.h"
#include "game/player/Players.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/hands/PlayerObjectsPicker.h"

namespace game {

// Null if the player, his body or the head is missing, so callers need to test only the result.
static Rigidbody* HeadOf(const Player* player)
{
    return player && player->Body() ? player->Body()->headRigidbody.Get() : nullptr;
}

static Vec3 RoomPosition()
{
    const Room* room = RoomStorage::CurrentRoomInScene();
    if (!room)
        return {};
    // A room without waypoints gives its own position.
    return (room->Waypoints() ? room->Waypoints()->DefaultWaypoint() : room->transform)->Position();
}

/// The nearest place that is well inside one of the areas on which the camera focuses.
static Vec3 IntoView(Vec3 position)
{
    std::optional<Vec3> nearest;
    for (const Bounds& area : CameraFocusBoundsStorage::AllBounds()) {
        // Takes half a unit off each side, but lets no axis fall below 2: a width of 10 becomes 9,
        // one of 2.5 becomes 2. With a width of 10 around x = 0, a position at x = 20 is thus
        // brought to x = 4.5.
        const Vec3 size = Max(area.Size() - Vec3::One, Vec3::One * 2);
        const Vec3 inside = Bounds::FromSize(area.center, size).ClosestPoint(position);
        // A position already within a shrunk area has distance 0 there and comes back unchanged.
        if (!nearest || (inside - position).LengthSquared() < (*nearest - position).LengthSquared())
            nearest = inside;
    }
    // Without focus areas the position stands as it is.
    return nearest.value_or(position);
}

BoundaryManager* BoundaryManager::Instance()
{
    static ObjectInstanceFinder<BoundaryManager> instanceFinder;
    return instanceFinder.Instance();
}

void BoundaryManager::UpdateAllBoundaries()
{
    allBoundaries.clear();
    const int tag = Tags::Find("Boundary");
    // If the tag is unknown the list stays empty, and then no place counts as outside.
    if (tag < 0)
        return;
    for (const SceneObject* tagged : Census::WithTag(tag))
        if (Ref<Boundary> boundary = tagged->Get<Boundary>(); boundary && tagged->ActiveInHierarchy())
            allBoundaries.push_back(boundary);
}

bool BoundaryManager::IsOutOfAnyBoundary(Vec3 position) const
{
    return std::ranges::any_of(allBoundaries, [position](const Boundary* boundary) {
        // The list may be up to a round old, so each boundary is tested again here: one that is
        // gone or switched off since then no longer counts.
        return boundary && boundary->EnabledAndActive() && boundary->IsOutOfBoundary(position);
    });
}

void BoundaryManager::TeleportPlayerBack(Player* player)
{
    if (!player)
        return;
    // Goes over a copy, because TeleportPropBack drops what is held, which could change the hands'
    // own list during the loop.
    if (const PlayerObjectsPicker* hands = player->ObjectsPicker())
        for (GameEntity* held : std::vector(hands->PickedGameEntities()))
            if (held && !held->PhysicsInfo().Rigidbodies().empty())
                TeleportPropBack(held->PhysicsInfo().Rigidbodies().front(), PropTeleportPositionType::Room);
    player->Teleporter()->TeleportToSpawnWaypoint();
    onPlayerTeleported.Raise(player);
}

void BoundaryManager::TeleportPropBack(Rigidbody* rigidbody, PropTeleportPositionType positionType)
{
    if (!rigidbody)
        return;
    GameEntity* entity = GameEntity::GetFrom(rigidbody);
    const Vec3 target = GetPropTeleportPosition(entity, positionType);
    if (!entity) {
        GameEntityTeleporter::Instance()->TeleportSingleRigidbody(rigidbody, target, Quat());
    } else {
        // Let go before the move, so that no hand still holds the prop when it is put elsewhere.
        if (entity->PlayerInteractions().HasPicked())
            entity->Drop();
        GameEntityTeleporter::Instance()->TeleportGameEntity(entity, target, TeleportReason::OutOfBounds);
    }
    onPropTeleported.Raise();
}

void BoundaryManager::TeleportCollectableBack(Rigidbody* rigidbody, PropTeleportPositionType positionType)
{
    if (!rigidbody)
        return;
    // Turned before the move, because the teleport of a whole entity is given no rotation.
    // Transform and body are both set so that they agree.
    rigidbody->transform->Rotation(Quat());
    rigidbody->Rotation(Quat());
    TeleportPropBack(rigidbody, positionType);
}

Vec3 BoundaryManager::GetPropTeleportPosition(GameEntity* entity, PropTeleportPositionType positionType) const
{
    // Without a head to go by, the Player type falls back to the room's position.
    const Rigidbody* head =
        positionType == PropTeleportPositionType::Player ? HeadOf(Player::Instance()) : nullptr;
    // The offset is added before the point is drawn into view, so it can't push the prop out
    // again. It is random: by default y grows by 2 to 3, x and z by at most 0.5 either way, and
    // two calls for one prop may differ.
    return IntoView(
        (head ? head->Position() : RoomPosition()) + GetTeleportSettingFor(entity).GetTeleportOffset());
}

auto BoundaryManager::GetTeleportSettingFor(GameEntity* entity) const -> const PropTeleportSetting&
{
    // The first setting that fits wins, so their order matters. A body without an entity gets the
    // default.
    for (const PropTeleportSettingWithRequirement& setting : propSpecialTeleportSettings)
        if (entity && setting.HasMetFor(entity))
            return setting;
    return propDefaultTeleportSetting;
}

Routine BoundaryManager::CheckLoop()
{
    // With an interval of 0.25 a round takes about 0.75 seconds, or 0.5 when there are no
    // collectables, as their wait is then left out. A new boundary counts from the next round on.
    for (;;) {
        UpdateAllBoundaries();
        CheckPlayers();
        co_await Seconds(checkInterval);
        CheckProps();
        co_await Seconds(checkInterval);
        if (CheckCollectables())
            co_await Seconds(checkInterval);
    }
}

void BoundaryManager::CheckPlayers()
{
    // The size is read anew at each step, so the index stays within the list even if a listener of
    // the teleport changes it.
    for (size_t i = 0; i < Players::Instances().size(); ++i) {
        const Ref<Player> player = Players::Instances()[i];
        const Rigidbody* head = HeadOf(player);
        if (!head || player->IsDead() || !player->IsPhysical() ||
            !IsOutOfAnyBoundary(head->WorldCentreOfMass()))
            continue;
        TeleportPlayerBack(player);
        if (logInfo)
            Log::Info(this, "Player {0} is teleported back by boundary.", player);
    }
}

void BoundaryManager::CheckProps()
{
    // Held as references in a list of its own; a prop that has gone by the time its turn comes is
    // skipped.
    checkedProps = GameEntityStorage::ActiveAll();
    for (const Ref<GameEntity>& prop : checkedProps) {
        if (!prop)
            continue;
        const auto& bodies = prop->PhysicsInfo().Rigidbodies();
        // The crumbs of a dream, which no hand takes, are loose too.
        const bool isLoose = prop->isPlaceable ||
            (bodies.size() == 1 && bodies[0] && !bodies[0]->Kinematic() && !prop->GetAbove<Player>());
        // A prop that isn't placeable is passed over if it has two bodies, a kinematic one, or a
        // player above it.
        if (!isLoose)
            continue;
        // One body outside is enough, as TeleportPropBack moves the whole entity.
        const auto found = std::ranges::find_if(bodies,
            [this](const Rigidbody* body) { return body && IsOutOfAnyBoundary(body->WorldCentreOfMass()); });
        if (found == bodies.end())
            continue;
        const Ref<Rigidbody> outside = *found;
        TeleportPropBack(outside, PropTeleportPositionType::Room);
        if (logInfo)
            Log::Info(this, "Prop {0} is teleported back by boundary. Out of boundary rigidbody = {1}", prop,
                outside);
    }
}

bool BoundaryManager::CheckCollectables()
{
    const std::vector<SceneObject*> collectables = Scenes::WithTag(CollectableTag);
    for (const Ref<SceneObject> collectable : collectables) {
        Rigidbody* body = collectable->Get<Rigidbody>();
        if (!body) {
            // Comes again in each round for as long as the object keeps its tag and has no body.
            Log::Warning(this,
                "Cannot get rigidbody from collectable {0}. Boundary teleport won't work for it.",
                collectable);
        } else if (IsOutOfAnyBoundary(body->WorldCentreOfMass())) {
            TeleportCollectableBack(body, PropTeleportPositionType::Room);
            if (logInfo)
                Log::Info(
                    this, "{0} tagged {1} is teleported back by boundary.", collectable, CollectableTag);
        }
    }
    return !collectables.empty();
}

}
