#pragma once
#include "framework/wiring/Getters.h"
#include "game/Game.h"
#include "game/player/PlayerEntities.h"
#include "game/player/body/PlayerAnatomyOfEntities.h"
#include "game/player/vitals/PlayerTouchedTreasuresCounter.h"

namespace game {

class HashtagContainer;
class PlayerAction;
class PlayerActionDash;
class PlayerActionShock;
class PlayerBody;
class PlayerBounds;
class PlayerBuffs;
class PlayerCaterpillarRig;
class PlayerEnergy;
class PlayerFaceController;
class PlayerFainter;
class PlayerFeetController;
class PlayerFocusStrengthManager;
class PlayerObjectsPicker;
class PlayerScore;
class PlayerSleeper;
class PlayerTeleporter;
class PlayerWaypointStorage;
class SeeThroughEffect;
class StickyWalker;
class SurfaceDetectorsGroup;

/// What may be true of a player, also several at once. Who keeps a setting for each takes the first that
/// holds.
enum class PlayerStateTypes
{
    Idle = 0,
    Charging = 1,
    Dashing = 2,
    Sideward = 3,
    Turning = 4,
    Invincible = 10,
    Refreshing = 11,
    Fainted = 12
};
DESCRIBE_ENUM(PlayerStateTypes, Idle, Charging, Dashing, Sideward, Turning, Invincible, Refreshing, Fainted)

/// The tired man, as a whole: where his parts are to be had, what he is up to, and the switches that take him
/// out of the game and back.
class Player : public Component
{
public:
    using Objects = std::vector<Ref<SceneObject>>;

    BoundEvent<> onKill;
    // What the switches below switch.
    Objects inputs, physicsSceneObjects, rendererSceneObjects, voiceSceneObjects;

    Event<Player*> InvincibleStateChanged, PlayerStateIdleChanged;

    /// The first one of the scene, on an object with the tag "Player".
    static Player* Instance();
    /// His number among all players, by which input knows him; -1 for one who isn't in the game.
    int Id() const;

    // His parts; none if he lacks them.
    StickyWalker* Walker() const;
    PlayerBody* Body() const;
    PlayerCaterpillarRig* CaterpillarRig() const;
    PlayerEnergy* Energy() const;
    PlayerActionDash* DashAction() const;
    PlayerActionShock* ShockAction() const;
    PlayerFocusStrengthManager* FocusStrengthManager() const;
    SurfaceDetectorsGroup* BodySurfaceDetector() const;
    PlayerFainter* Fainter() const;
    PlayerSleeper* Sleeper() const;
    PlayerScore* Score() const;
    PlayerBuffs* Buffs() const;
    PlayerFaceController* Face() const;
    PlayerObjectsPicker* ObjectsPicker() const;
    PlayerFeetController* FeetController() const;
    PlayerWaypointStorage* WaypointStorage() const;
    game::SeeThroughEffect* SeeThroughEffect() const;
    /// Those he was made with.
    const std::vector<Ref<PlayerAction>>& Actions() const;
    // These are added when he lacks them.
    PlayerBounds* Bounds() const;
    PlayerTeleporter* Teleporter() const;
    HashtagContainer* HashtagRoot() const;
    /// His head, hip, hands and feet as things of the house.
    PlayerEntities& Entities() const;
    PlayerAnatomyOfEntities AnatomyOfEntities() const { return {}; }
    PlayerTouchedTreasuresCounter& TouchedTreasureCounter() { return touchedTreasuresCounter; }

    /// Where the top of his head touches the ground.
    Vec3 Position() const;
    Quat Rotation() const;

    bool InState(PlayerStateTypes state) const;
    bool IsIdle() const { return isIdle; }
    /// Idle, and neither hands nor feet are busy.
    bool IsRelaxed() const { return isIdle && !IsUsingHandsOrFeet(); }
    bool IsUsingHandsOrFeet() const;
    /// Relaxed, or asleep on the spot.
    bool IsHoldingStill() const;
    bool IsCharging() const { return isCharging; }
    /// Of the action that he is charging; negative for one that charges backwards.
    float ChargeProgress() const { return chargeProgress; }
    bool IsDashing() const;
    bool IsDoingAction() const;
    bool IsExhausted() const;
    bool IsFainted() const;

    bool Controllable() const;
    void Controllable(bool value);
    bool IsPhysical() const;
    void IsPhysical(bool value);
    bool IsVisible() const;
    void IsVisible(bool value);
    bool MuteVoice() const;
    void MuteVoice(bool value);

    bool IsDead() const { return isDead; }
    void IsDead(bool value) { isDead = value; }
    void Kill();
    bool IsInvincible() const { return isInvincible; }
    void IsInvincible(bool value);
    void InvincibleForTime(float seconds);
    void StopInvincible() { IsInvincible(false); }
    bool IsRefreshing() const { return isRefreshing; }
    void RefreshingForTime(float seconds);
    void StopRefreshing() { isRefreshing = false; }
    /// Stops all that he does and wishes to do.
    void ClearMovement();

    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    friend class PlayerDummy;
    /// From now on he is nobody's player, though his object lasts to the end of the frame.
    void Withdraw();
    template<class T>
    T* Part(Ref<T>& known) const;
    void UpdateCharge();
    void UpdateIdle();

    mutable Ref<StickyWalker> walker;
    mutable Ref<PlayerBody> body;
    mutable Ref<PlayerCaterpillarRig> caterpillarRig;
    mutable Ref<PlayerEnergy> energy;
    mutable Ref<PlayerActionDash> dashAction;
    mutable Ref<PlayerActionShock> shockAction;
    mutable Ref<PlayerFainter> fainter;
    mutable Ref<PlayerBuffs> buffs;
    mutable Ref<PlayerFaceController> face;
    mutable Ref<PlayerObjectsPicker> objectsPicker;
    mutable Ref<PlayerFeetController> feetController;
    mutable Ref<PlayerWaypointStorage> waypointStorage;
    mutable std::optional<PlayerEntities> entities;
    mutable ComponentsGetter<PlayerAction> actions;
    PlayerTouchedTreasuresCounter touchedTreasuresCounter;

    bool isDead = false, isInvincible = false, isRefreshing = false;
    bool isIdle = false, isCharging = false;
    float chargeProgress = 0;

    DESCRIBE(Player, Component,
        (onKill, inputs, physicsSceneObjects, rendererSceneObjects, voiceSceneObjects),
        ((void(bool))Controllable, (void(bool))IsPhysical, (void(bool))IsVisible, (void(bool))MuteVoice,
            (void(bool))IsDead, Kill, (void(bool))IsInvincible, InvincibleForTime, StopInvincible,
            RefreshingForTime, StopRefreshing, ClearMovement, IsIdle, IsCharging, ChargeProgress, IsDashing,
            (Vec3() const)Position, Id, Walker, Body, CaterpillarRig, Energy, DashAction, ShockAction,
            FocusStrengthManager, BodySurfaceDetector, Fainter, Sleeper, Score, Buffs, Face, ObjectsPicker,
            FeetController, WaypointStorage, SeeThroughEffect, Actions, Bounds, Teleporter, HashtagRoot,
            Rotation, IsRelaxed, IsHoldingStill, IsDoingAction, IsExhausted, IsFainted, IsRefreshing))
};

}
