/*
 * Turns the attacher's events into picks and drops of game entities, and takes held things along
 * through teleports and doors. The private PickedGameEntity(value) changes the held entity and
 * raises the events in a fixed order. On a teleport a held body that is still active is dropped,
 * then brought after the player at the end of the frame. On a room change OnRoomOut lets go of
 * what can't be placed, and OnRoomIn moves the rest into the new room. Two small components at the
 * end read a picker, to give its load as a number and to size the grab sphere.
 */
#include "game/player/hands/PlayerObjectPicker.h"
#include "engine/physics/Collider.h"
#include "framework/values/NumberSync.h"
#include "framework/wiring/Bodies.h"
#include "framework/wiring/Messenger.h"
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/GameEntityTeleporter.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/locomotion/walker/StickyWalker.h"
#include "game/player/PlayerFinder.h"
#include "game/player/PlayerTeleporter.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/player/hands/RigidbodyAttacherAttachTrigger.h"
#include "game/player/limbs/HandCarry.h"
#include "game/player/limbs/RigidbodyAttractToDir.h"
#include "game/props/BoundaryManager.h"

namespace game {

Player* PlayerObjectPicker::MyPlayer() const { return playerGetter.GetComponentInParent(this); }

// A component below the picker itself wins; failing that, the search starts from the parent of the
// hand's body, so it may sit beside the hand.
RigidbodyAttractToDir* PlayerObjectPicker::AttractToDir() const
{
    if (RigidbodyAttractToDir* own = attractToDirGetter.GetComponentInChildren(this))
        return own;
    const Rigidbody* hand = attacher ? attacher->jointConnectedBody.Get() : nullptr;
    return hand ? attractToDirGetter.GetComponentInChildren(hand->transform->Parent()) : nullptr;
}

Ref<GameEntity> PlayerObjectPicker::HandGameEntity() const
{
    return attacher ? handEntityGetter.GetComponent(attacher->jointConnectedBody) : nullptr;
}

bool PlayerObjectPicker::HasDirAction() const
{
    return AttractToDir() && AttractToDir()->ScreenDirInput() != Vec2::Zero;
}

bool PlayerObjectPicker::HasAction() const
{
    return (attachTrigger &&
               attachTrigger->CurrentAction() != RigidbodyAttacherAttachTrigger::ActionType::Idle) ||
        HasDirAction();
}

// Leaves pickedGameEntity alone: that changes when the attacher raises Detached, which reaches
// OnDetached only while this is enabled.
void PlayerObjectPicker::Drop()
{
    if (attacher)
        attacher->Detach();
}

void PlayerObjectPicker::PickedGameEntity(GameEntity* value)
{
    if (pickedGameEntity == value)
        return;
    // The field changes before anyone is told, since PlayerObjectsPicker rebuilds its list from it
    // inside the handlers. Going from A to B gives Dropped and OnDropped for A, then Picked and
    // OnPicked for B.
    const Ref<GameEntity> picked = value, dropped = std::exchange(pickedGameEntity, picked);
    if (dropped)
        Dropped.Raise(this, dropped);
    // Tested again, as listeners of the event can run any code and the entity may be gone.
    if (dropped)
        dropped->PlayerInteractions().OnDropped(this);
    if (picked)
        Picked.Raise(this, picked);
    if (picked)
        picked->PlayerInteractions().OnPicked(this);
}

void PlayerObjectPicker::OnEnable()
{
    if (attacher) {
        attacher->Attached.Add(this, &PlayerObjectPicker::OnAttached);
        attacher->Detached.Add(this, &PlayerObjectPicker::OnDetached);
        // A hand that is switched on may have taken hold again before this could listen.
        OnAttached(attacher, PickedRigidbody());
    }
    const StickyWalker* walker = MyPlayer() ? MyPlayer()->Walker() : nullptr;
    // Kept, so that OnDisable unsubscribes from this very crawler even if the player has another
    // walker by then.
    if ((crawler = walker ? walker->Crawler() : nullptr))
        crawler->Teleported.Add(this, &PlayerObjectPicker::OnTeleported);
    Messenger::AddListener("room_out", {this, &PlayerObjectPicker::OnRoomOut});
    Messenger::AddListener("room_in", {this, &PlayerObjectPicker::OnRoomIn});
}

void PlayerObjectPicker::OnDisable()
{
    if (attacher) {
        attacher->Attached.Remove(this, &PlayerObjectPicker::OnAttached);
        attacher->Detached.Remove(this, &PlayerObjectPicker::OnDetached);
    }
    if (crawler)
        crawler->Teleported.Remove(this, &PlayerObjectPicker::OnTeleported);
    Messenger::RemoveListener("room_out", {this, &PlayerObjectPicker::OnRoomOut});
    Messenger::RemoveListener("room_in", {this, &PlayerObjectPicker::OnRoomIn});
    StopRoutine("BringAlong");
}

void PlayerObjectPicker::OnAttached(RigidbodyAttacher*, Rigidbody* body)
{
    // A body without an entity leaves pickedGameEntity empty, though PickedRigidbody() still
    // returns it.
    PickedGameEntity(GameEntity::GetFrom(body));
}
void PlayerObjectPicker::OnDetached(RigidbodyAttacher*, Rigidbody*) { PickedGameEntity(nullptr); }

void PlayerObjectPicker::OnTeleported(Crawler*, Vec3, Quat)
{
    // Taken before Drop(), after which the attacher can't be asked for it.
    const Ref<Rigidbody> body = PickedRigidbody();
    // What was in the room that he has just left comes along when he has arrived.
    if (!body || !body->object->ActiveInHierarchy())
        return;
    Drop();
    StartRoutine("BringAlong", BringAlong(body));
}

// Takes the Ref by value, for the routine runs on after OnTeleported has returned. The body may be
// destroyed during the wait, hence the test after it. Without a current room it keeps its parent,
// but is still teleported to the player.
Routine PlayerObjectPicker::BringAlong(Ref<Rigidbody> body)
{
    co_await FrameEnd();
    if (!body)
        co_return;
    if (Room* room = RoomStorage::Instance() ? RoomStorage::Instance()->CurrentRoom() : nullptr) {
        if (GameEntity* entity = GameEntity::GetFrom(body))
            entity->MoveToRoom(room);
        else if (body->transform->Parent() != room->ContentRoot())
            body->object->SetParent(room->ContentRoot());
    }
    if (BoundaryManager* boundaries = BoundaryManager::Instance())
        boundaries->TeleportPropBack(body, BoundaryManager::PropTeleportPositionType::Player);
}

void PlayerObjectPicker::OnRoomOut()
{
    // A held body without an entity is dropped here too. What is placeable stays in the hand until
    // OnRoomIn.
    if (!pickedGameEntity || !pickedGameEntity->IsPlaceable())
        Drop();
}

/// He arrives with his arms stretched out before him, and what he carries would be before his face.
static void LayArmAside(const PlayerObjectPicker& hand)
{
    // In the man's own frame: out to the side, a little up and somewhat back. For a left arm x is
    // negated.
    constexpr Vec3 aside{1, 0.2f, -0.4f};
    const Player& man = *hand.MyPlayer();
    std::vector<Rigidbody*> arm;
    Ref<Joint> joint;
    Rigidbody* part = hand.attacher->jointConnectedBody;
    // Climbs from the hand's body joint by joint to the chest. Bones are only gathered here, so a
    // chain that breaks off leaves the arm unmoved. At the end joint is the one at the chest, the
    // shoulder.
    do {
        joint = part ? part->Get<Joint>() : nullptr;
        if (!joint) // Another figure may have simpler arms.
            return;
        arm.push_back(part);
        part = joint->ConnectedBody();
    } while (part != man.Body()->chestRigidbody);
    const Vec3 shoulder = joint->AnchorWorld(), outward = shoulder - man.Body()->headRigidbody->Position();
    const float side = Sign(Dot(outward, man.Rotation() * Vec3::Right));
    // One turn about the shoulder for the whole arm keeps its pose; it is measured from the hand,
    // the first bone gathered.
    const Quat turn =
        Quat::FromTo(arm[0]->Position() - shoulder, man.Rotation() * Vec3{side * aside.x, aside.y, aside.z});
    for (Rigidbody* bone : arm)
        TeleportPositionAndRotation(
            bone, shoulder + turn * (bone->Position() - shoulder), turn * bone->Rotation());
}

/// What the hand holds is still in the room that he has left. He arrives stretched out, and holds it off his
/// body.
static void CarryInto(Room& room, GameEntity& held, const PlayerObjectPicker& hand)
{
    // Reads the palm where the arm is now, so LayArmAside has to come first. The caller has
    // checked that the joint exists.
    const Joint& joint = *hand.attacher->AttachJoint();
    const Player& man = *hand.MyPlayer();
    const Vec3 grip = joint.AnchorWorld(), palm = joint.ConnectedAnchorWorld();
    const Vec3 now = hand.PickedRigidbody()->WorldCentreOfMass() - grip,
               off = palm - man.Position() + man.Rotation() * Vec3::Forward * 0.5f;
    const auto yaw = [](Vec3 way) { return std::atan2(way.x, way.z) / Radians; };
    // Only the heading changes, so the thing doesn't tip over. If its middle lies along z from the
    // grip, at 0 degrees, and off points along x, at 90, it is turned by 90.
    const Quat turn = Quat::Euler(0, yaw(off) - yaw(now), 0);

    // It must be there before it is switched on, or it would push and stick to what stands where it was.
    Transform* root = held.transform;
    const auto move = [&](Vec3 position, Quat rotation) {
        GameEntityTeleporter::InstantMoveGameEntity(
            &held, root, position, rotation, TeleportReason::Placement);
    };
    move(palm + turn * (root->Position() - grip), turn * root->Rotation());
    // Read after the first move, so that the search for a free spot starts from the new place. The
    // second move shifts the thing by as much as its middle has to give way.
    const Bounds bounds = held.GetBoundsSafely();
    const Vec3 free = GameEntityTeleporter::Instance()->GetSafeTeleportPosition(
        {{}, bounds.extents}, man.Teleporter()->safeCheckMask, bounds.center, {});
    move(root->Position() + free - bounds.center, root->Rotation());
    held.MoveToRoom(&room);
}

void PlayerObjectPicker::OnRoomIn(const AnyValue& room)
{
    Room* entered = room.As<Room>();
    // Where the held entity sits now, which is the new room already if the other hand has brought
    // it.
    const Room* left = pickedGameEntity ? pickedGameEntity->GetAbove<Room>().Get() : nullptr;
    // A dream ends with all that is in it.
    const bool isDoor = entered && left && !entered->IsAdditive() && !left->IsAdditive();
    // isDoor implies an entity, since left comes from it, so the next test may follow the pointer.
    if (!isDoor || !pickedGameEntity->IsPlaceable() || !attacher->AttachJoint())
        return Drop();
    // Of two hands on one prop the first has brought it.
    if (!pickedGameEntity->object->ActiveInHierarchy()) {
        // With one hand on a light thing the count is 1 and the arm swings aside; with two it is 2
        // and the arms stay, as they share the thing.
        if (MyPlayer()->ObjectsPicker()->GetPickedPickersAmountFor(pickedGameEntity) < 2 &&
            !HandCarry::IsHeavy(*pickedGameEntity))
            LayArmAside(*this);
        CarryInto(*entered, *pickedGameEntity, *this);
    }
    // Or the hand would be drawn to where it was in the room that he has left.
    if (RigidbodyAttractToDir* pull = AttractToDir())
        pull->OverrideIdleAttractorPosition(pull->Attractor()->AttractPoint());
    attacher->DrawNear();
}

/// Whether a hand holds something, or how heavy that is, as a number.
class PlayerObjectPickerNumberSync : public NumberBehaviourSyncBase
{
public:
    enum class NumberType
    {
        HasPicked = 0,
        PickedMass = 1
    };
    Ref<PlayerObjectPicker> objectPicker; ///< None: the player's of that type.
    PlayerFinder playerFinder;
    PlayerObjectPickerType objectPickerType = PlayerObjectPickerType::HandRight;
    NumberType numberType = NumberType::HasPicked;

    using NumberBehaviourSyncBase::MaxValueAsFloat, NumberBehaviourSyncBase::MinValueAsFloat;
    float MaxValueAsFloat() const override { return numberType == NumberType::PickedMass ? 999999 : 1; }

    void OnEnable() override
    {
        NumberBehaviourSyncBase::OnEnable();
        if (const Player* player = playerFinder.Find(transform);
            !objectPicker && player && player->ObjectsPicker())
            objectPicker = player->ObjectsPicker()->FindPickerByType(objectPickerType);
    }

protected:
    float SyncValue() const override
    {
        const Rigidbody* body = objectPicker ? objectPicker->PickedRigidbody() : nullptr;
        // An empty hand gives 0 for either type.
        if (!body || numberType == NumberType::HasPicked)
            return body ? 1 : 0;
        GameEntity* entity = objectPicker->PickedGameEntity();
        return entity ? entity->PhysicsInfo().TotalMass() : body->Mass();
    }

private:
    DESCRIBE(PlayerObjectPickerNumberSync, NumberBehaviourSyncBase,
        (objectPicker, playerFinder, objectPickerType, numberType))
};
DESCRIBE_ENUM(PlayerObjectPickerNumberSync::NumberType, HasPicked, PickedMass)

/// Lets a grown hand grab from farther away, and any hand keep what it is about to grab.
class PlayerObjectPickerTriggerSizeScaler : public Component
{
public:
    Ref<PlayerObjectPicker> playerObjectPicker;
    Ref<GameEntity> handEntity;
    Ref<SphereCollider> triggerSphereCollider;
    float defaultRadius = 0.25f;
    float attachingBonusRadius = 0.1f;

    void OnFrame() override
    {
        if (!triggerSphereCollider)
            return;
        const RigidbodyAttacherAttachTrigger* trigger =
            playerObjectPicker ? playerObjectPicker->AttachTrigger() : nullptr;
        // A hand of scale 2 that is attaching gets 0.25 * 2 + 0.1 = 0.6: the bonus doesn't grow
        // with the hand. Only x of the scale is read.
        const float radius = defaultRadius * (handEntity ? handEntity->transform->LocalScale().x : 1) +
            (trigger && trigger->AttachingRigidbody() ? attachingBonusRadius : 0);
        if (radius != triggerSphereCollider->Radius())
            triggerSphereCollider->Radius(radius);
    }

private:
    DESCRIBE(PlayerObjectPickerTriggerSizeScaler, Component,
        (playerObjectPicker, handEntity, triggerSphereCollider, defaultRadius, attachingBonusRadius))
};

}
