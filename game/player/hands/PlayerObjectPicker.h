#pragma once
#include "framework/wiring/Getters.h"
#include "game/player/hands/RigidbodyAttacher.h"

namespace game {

class Crawler;
class GameEntity;
class Player;
class RigidbodyAttacherAttachTrigger;
class RigidbodyAttractToDir;

enum class PlayerObjectPickerType
{
    HandRight = 0,
    HandLeft = 1
};
DESCRIBE_ENUM(PlayerObjectPickerType, HandRight, HandLeft)

/// One hand as a holder of props: it tells what it picks and drops, and takes it along into other rooms.
class PlayerObjectPicker : public Component
{
public:
    using GameEntityPickEventHandler = Event<PlayerObjectPicker*, GameEntity*>;

    Ref<RigidbodyAttacher> attacher;
    Ref<RigidbodyAttacherAttachTrigger> attachTrigger;

    GameEntityPickEventHandler Picked, Dropped;
    // Those of the attacher.
    RigidbodyAttacher::RigidbodyEventHandler& RigidbodyAttached() const { return attacher->Attached; }
    RigidbodyAttacher::RigidbodyEventHandler& RigidbodyDetached() const { return attacher->Detached; }

    GameEntity* PickedGameEntity() const { return pickedGameEntity; }
    /// Also one that belongs to no entity.
    Rigidbody* PickedRigidbody() const { return attacher ? attacher->AttachedRigidbody() : nullptr; }
    Ref<RigidbodyAttacherAttachTrigger> AttachTrigger() const { return attachTrigger; }
    RigidbodyAttractToDir* AttractToDir() const;
    Ref<GameEntity> HandGameEntity() const;
    Player* MyPlayer() const;
    /// The player steers the hand.
    bool HasDirAction() const;
    /// He steers it, or grabs with it.
    bool HasAction() const;

    void Drop();

    void OnEnable() override;
    void OnDisable() override;

private:
    void PickedGameEntity(GameEntity* value);
    void OnAttached(RigidbodyAttacher*, Rigidbody* body);
    void OnDetached(RigidbodyAttacher*, Rigidbody*);
    void OnTeleported(Crawler*, Vec3, Quat);
    void OnRoomOut();
    void OnRoomIn(const AnyValue& room);
    Routine BringAlong(Ref<Rigidbody> body);

    mutable ComponentGetter<Player> playerGetter;
    mutable ComponentGetter<RigidbodyAttractToDir> attractToDirGetter;
    mutable ComponentGetter<GameEntity> handEntityGetter;
    Ref<Crawler> crawler;
    Ref<GameEntity> pickedGameEntity;

    DESCRIBE(PlayerObjectPicker, Component, (attacher, attachTrigger),
        (Drop, HasAction, HasDirAction, (void(GameEntity*))PickedGameEntity, PickedRigidbody, AttractToDir,
            HandGameEntity))
};

}
