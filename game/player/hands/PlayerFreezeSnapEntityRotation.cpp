/*
 * When the player drops a prop, the second component adds the first to it with a copy of its
 * settings. That one freezes the rotation of the prop's heaviest body, turns it upright over the
 * set duration if it leans little enough, and then disables itself. Its OnDisable lifts the freeze
 * and destroys it, so each way of ending cleans up alike.
 */
#include "framework/saves/SavableAssets.h"
#include "framework/wiring/objects/ObjectPhysicsInfo.h"
#include "game/common/physics/RigidbodyPropertyStacker.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/player/Players.h"
#include "game/player/hands/PlayerObjectsPicker.h"

namespace game {

/// Sets a prop down neatly: for a moment it can't tumble, and if it is nearly square it is turned square.
class PlayerFreezeSnapEntityRotation : public Component
{
public:
    struct Settings
    {
        float duration = 1;
        float snapAngleThreshold = 30;
        Ref<SavableIntAsset> snapMaxMass; ///< What is heavier is only held still.
        bool logInfo = false;

        DESCRIBE(Settings, void, (duration, snapAngleThreshold, snapMaxMass, logInfo))
    };
    Settings settings;

    void OnStart() override
    {
        // Of several on one prop the highest Id stays. The others lift their own freezes as they
        // are disabled, so two routines don't turn the same body.
        for (PlayerFreezeSnapEntityRotation* other : GetAll<PlayerFreezeSnapEntityRotation>())
            if (other != this && other->Id() < Id())
                other->Enabled(false);
        entity = Get<GameEntity>();
        if ((freezeRigidbody = entity ? entity->PhysicsInfo().GetRigidbodyWithMaxMass() : nullptr))
            StartRoutine("FreezeAndSnap", FreezeAndSnap());
        else
            Destroy(this);
    }
    void OnDisable() override
    {
        // The exchange clears the field, so the freeze is lifted once at most, and not at all if
        // no body was found.
        if (Rigidbody* body = std::exchange(freezeRigidbody, nullptr))
            RigidbodyPropertyStacker::SetFreezeRotationFor(body, false, this);
        Destroy(this);
    }

private:
    std::optional<Quat> SnapRotation(Quat current) const
    {
        // Below 45 degrees at most one of the six pairs can fit, so their order matters just for
        // larger thresholds. At 30, a prop leaning by 20 is turned back by 20, and one leaning by
        // 40 gets no turn.
        for (const Vec3 axis : {Vec3::Up, Vec3::Right, Vec3::Forward})
            for (const Vec3 vertical : {Vec3::Up, Vec3::Down})
                if (Angle(current * axis, vertical) < settings.snapAngleThreshold)
                    return Quat::FromTo(current * axis, vertical) * current;
        return {};
    }
    bool MayBeTurned() const
    {
        // Asked again at every step, because the body may vanish or become kinematic while the
        // routine waits. Without a mass limit any weight is turned.
        return freezeRigidbody && !freezeRigidbody->Kinematic() &&
            (!entity || !settings.snapMaxMass ||
                entity->PhysicsInfo().TotalMass() <= settings.snapMaxMass->ValueAsFloat());
    }
    Routine FreezeAndSnap()
    {
        const Quat start = freezeRigidbody->Rotation();
        const std::optional<Quat> snap = SnapRotation(start);
        if (settings.logInfo)
            Log::Info(this, "{0} = {1}, {2} = {3:f1}", "hasSnapRotation", snap.has_value(), "snapRotation",
                snap.value_or(start).Eulers());
        RigidbodyPropertyStacker::SetFreezeRotationFor(freezeRigidbody, true, this);
        float elapsed = 0;
        while (elapsed < settings.duration) {
            co_await PhysicsStep();
            elapsed += Time::PhysicsStep();
            // Goes from the first rotation, not the present one, so the turn is even: with a
            // duration of 1 it is half done at 0.5 s. The last step may overshoot the duration,
            // hence the clamp.
            if (snap && MayBeTurned())
                freezeRigidbody->Rotation(Slerp(start, *snap, Clamp01(elapsed / settings.duration)));
        }
        // Leads to OnDisable, which does the cleaning up; a duration of 0 gets here without a
        // turn.
        Enabled(false);
    }

    Ref<GameEntity> entity;
    Ref<Rigidbody> freezeRigidbody;

    DESCRIBE(PlayerFreezeSnapEntityRotation, Component, (settings))
};

/// Has whatever the player drops set down neatly.
class PlayerFreezeSnapEntityRotationOnDrop : public Component
{
public:
    PlayerFreezeSnapEntityRotation::Settings settings;
    Ref<PlayerObjectsPicker> playerObjectsPicker;

    void OnEnable() override
    {
        if (playerObjectsPicker)
            playerObjectsPicker->Dropped.Add(
                this, &PlayerFreezeSnapEntityRotationOnDrop::HandleEntityDropped);
    }
    void OnDisable() override
    {
        // Has to name the same object and method as the Add in OnEnable to undo it.
        if (playerObjectsPicker)
            playerObjectsPicker->Dropped.Remove(
                this, &PlayerFreezeSnapEntityRotationOnDrop::HandleEntityDropped);
    }

private:
    void HandleEntityDropped(PlayerObjectPicker*, GameEntity* gameEntity)
    {
        // The settings must be in place before the new component's OnStart, whose routine reads
        // them. A dropped player is left alone.
        if (gameEntity && gameEntity->object->ActiveInHierarchy() &&
            gameEntity->PlayerInteractions().HasPicked() && !Players::IsPlayerEntity(gameEntity))
            gameEntity->object->Add<PlayerFreezeSnapEntityRotation>()->settings = settings;
    }

    DESCRIBE(PlayerFreezeSnapEntityRotationOnDrop, Component, (settings, playerObjectsPicker))
};

}
