/*
 * Three causes of lost hit points: the killer's nearness, its blows and weight, and being picked
 * up. A damager decides for itself when it hurts, then goes through ApplyDamage, which stamps the
 * time of the hit and leaves the loss of the point to the life function, its actor. Killer, prop
 * and cool-down settings are read from that actor at the moment of use, so a damager without an
 * actor hurts nothing. IsDamaging speaks of the cause alone, whatever the cool-down, because the
 * restorer asks it whether healing has to wait.
 */
#include "game/hashtags/life/LifeHashtagDamager.h"
#include "engine/physics/Contact.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPlayerInteractions.h"
#include "game/entities/GameEntityScaler.h"
#include "game/entities/sensing/GameEntityCollisionDetector.h"
#include "game/entities/sensing/GameEntityTrigger.h"
#include "game/player/PlayerTrigger.h"
#include "game/player/Players.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

void LifeHashtagDamager::ApplyDamage()
{
    if (!actor)
        return;
    // Stamped before the actor is told: its Damaged and Killed listeners run inside that call and
    // so find the cool-down already begun.
    lastHitTime = Time::Now();
    actor->ApplyDamage();
}

/// Hurts a prop again and again while its killer is close: so things are eaten.
class LifeHashtagTriggerDamager : public LifeHashtagDamager
{
public:
    enum class TriggerType
    {
        None = 0,
        Player = 1,
        Entity = 2
    };
    static constexpr int PlayerTriggerLayer = 12, EntityTriggerLayer = 2;

    Ref<SphereCollider> triggerCollider;
    float triggerRadiusOffset = 0.2f; ///< Beyond the prop.

    bool IsDamaging() const override
    {
        if (activeTriggerType == TriggerType::Player)
            return playerTrigger && playerTrigger->HasPlayer();
        // Under None there is no trigger of either kind, so this gives false. For an entity, one
        // match in the trigger is enough, as any count above zero turns into true.
        return gameEntityTrigger && KilerEntity() &&
            std::ranges::count(
                gameEntityTrigger->GameEntitiesInTrigger(), KilerEntity(), &Ref<GameEntity>::Get);
    }

    TriggerType ActiveTriggerType() const { return activeTriggerType; }
    void ActiveTriggerType(TriggerType value)
    {
        // Setting the same type again keeps the present trigger. That is why
        // UpdateActiveTriggerType goes through None first when it needs a new one.
        if (std::exchange(activeTriggerType, value) == value)
            return;
        Destroy(std::exchange(playerTrigger, nullptr));
        Destroy(std::exchange(gameEntityTrigger, nullptr));
        if (value == TriggerType::Player) {
            object->Layer(PlayerTriggerLayer);
            playerTrigger = object->Add<PlayerTrigger>();
            playerTrigger->ignoreExhausted = playerTrigger->ignoreFainted = true;
        } else if (value == TriggerType::Entity) {
            object->Layer(EntityTriggerLayer);
            gameEntityTrigger = object->Add<GameEntityTrigger>();
            gameEntityTrigger->onlyPlaceables = false;
        }
    }

    void UpdateActiveTriggerType()
    {
        lastKillerEntity = KilerEntity();
        // Anew, as another part of his body may be the one that counts now.
        ActiveTriggerType(TriggerType::None);
        // Without a killer the player takes its place. A killer that is itself a player entity
        // narrows the player trigger to the body part with its merchandise; anything else is
        // looked for by the entity trigger.
        const bool isPlayer = !lastKillerEntity || Players::IsPlayerEntity(lastKillerEntity);
        ActiveTriggerType(isPlayer ? TriggerType::Player : TriggerType::Entity);
        if (isPlayer && lastKillerEntity)
            playerTrigger->bodyPartRequirement.Merchandises({lastKillerEntity->merchandise});
        // Who is inside already comes in once more for the new listener.
        if (triggerCollider) {
            // The collider stays off until a physics step has passed: OnPhysicsStep notes the step
            // and the next OnFrame switches it on. Off and on between two steps could go unnoticed
            // by the physics, and then nobody would enter anew.
            triggerCollider->Enabled(false);
            isColliderResting = true;
        }
    }

    void UpdateColliderSize()
    {
        GameEntity* entity = MyEntity();
        if (!entity || !triggerCollider)
            return;
        const float scale = entity->Scaler().GetUniformScale(), ownScale = transform->WorldScale().x;
        // Half the diagonal of the bounds, so the sphere reaches the corners: extents of 3, 4 and
        // 0 give 5. The fallback takes the entity's scale out again, so a cached length of 10 at
        // scale 2 also gives 5; a scale of 0 divides by 1 instead.
        const float radius = entity->merchandise
            ? entity->merchandise->TemplateMeshRendererBounds().extents.Length()
            : entity->GetCachedBoundsSafely().extents.Length() / (scale != 0 ? scale : 1);
        // The radius is in local units, so the offset is divided by the world scale to stay the
        // same distance in the world: 0.2 at scale 2 is added as 0.1.
        triggerCollider->Radius(radius + triggerRadiusOffset / (ownScale > 0 ? ownScale : 1));
    }

    void OnEnable() override { UpdateColliderSize(); }
    void OnStart() override { UpdateActiveTriggerType(); }
    void OnPhysicsStep() override { hasSteppedSinceRest = isColliderResting; }
    void OnFrame() override
    {
        // Before a step has passed, the first test fails and the resting flag stays set for a
        // later frame. This comes before the killer check, which may put the collider to rest once
        // more.
        if (std::exchange(hasSteppedSinceRest, false) && std::exchange(isColliderResting, false))
            triggerCollider->Enabled(true);
        // If the old and the new killer both compare as null, the first test sees no change. The
        // second one then catches an entity trigger left without a killer and turns it over to the
        // player.
        if (KilerEntity() != lastKillerEntity || (activeTriggerType == TriggerType::Entity && !KilerEntity()))
            UpdateActiveTriggerType();
        // Nearness hurts again as soon as the cool-down allows: with an interval of 0.5, a hit at
        // second 10 is followed by one in the first frame from 10.5 on.
        if (CanHit() && IsDamaging())
            ApplyDamage();
    }

private:
    TriggerType activeTriggerType = TriggerType::None;
    Ref<GameEntityTrigger> gameEntityTrigger;
    Ref<PlayerTrigger> playerTrigger;
    Ref<GameEntity> lastKillerEntity;
    bool isColliderResting = false, hasSteppedSinceRest = false;

    DESCRIBE(LifeHashtagTriggerDamager, LifeHashtagDamager, (triggerCollider, triggerRadiusOffset),
        (UpdateColliderSize, UpdateActiveTriggerType))
};

/// Hurts a prop when its killer hits it, and again while the player leans on it with that.
class LifeHashtagCollisionDamager : public LifeHashtagDamager
{
public:
    Ref<GameEntityCollisionDetector> collisionDetector;

    bool IsDamaging() const override { return leanedOn > 0 || lastValidCollisionFrame == Time::FrameCount(); }

    bool IsColliderBelongsToKiller(const Collider* collider) const
    {
        if (!collider)
            return false;
        GameEntity* killer = KilerEntity();
        // What he holds hits with all his weight, so any part of him does.
        if ((!killer || killer->PlayerInteractions().HasPicked()) && collider->GetAbove<Player>())
            return true;
        // Pointers are compared, so just the killer's own solid colliders match, not those of an
        // equal prop.
        return killer &&
            std::ranges::count(
                killer->PhysicsInfo().CollidersExcludingTriggers(), collider, &Ref<Collider>::Get) > 0;
    }

    void OnEnable() override
    {
        if (!collisionDetector)
            return;
        // The detector learns its prop and gets its listener before it is enabled, so that no
        // contact is reported too early.
        collisionDetector->Actor(MyEntity());
        collisionDetector->CollisionDetected.Add(this, &LifeHashtagCollisionDamager::HandleCollisionDetected);
        collisionDetector->Enabled(true);
    }
    void OnFrame() override
    {
        const float interval = DamageSettings() ? DamageSettings()->minDamageInterval : 0;
        // A single frame without touch sets the time back to 0. With an interval of 0.5 and frames
        // of 0.25 the sum goes 0.25, 0.5, 0.75, and the third frame is the first to exceed it. The
        // sum isn't reset by a hit; from there on the cool-down in CanHit sets the pace.
        leanedOn = IsLeanedOn() ? leanedOn + Time::Delta() : 0;
        if (leanedOn > interval && CanHit())
            ApplyDamage();
    }
    void OnDisable() override
    {
        leanedOn = 0;
        if (!collisionDetector)
            return;
        collisionDetector->CollisionDetected.Remove(
            this, &LifeHashtagCollisionDamager::HandleCollisionDetected);
        collisionDetector->Enabled(false);
    }

private:
    void HandleCollisionDetected(const Contact& collision)
    {
        if (!IsColliderBelongsToKiller(collision.other))
            return;
        // Noted even when the cool-down forbids a hit, so that IsDamaging is true for this frame
        // and the restorer sees the blow.
        lastValidCollisionFrame = Time::FrameCount();
        if (CanHit())
            ApplyDamage();
    }
    /// What nobody holds only lies there.
    bool IsLeanedOn() const
    {
        constexpr float touching = 0.01f;
        if (!MyEntity())
            return false;
        // A killer that isn't held doesn't count by its own colliders, however close it lies; the
        // player's colliders still can, if the killer test accepts them.
        const bool isHeld = KilerEntity() && KilerEntity()->PlayerInteractions().HasPicked();
        for (const Collider* own : MyEntity()->PhysicsInfo().CollidersExcludingTriggers()) {
            const Shape shape = own->WorldShape();
            const Bounds box = shape.Bounds();
            std::array<Collider*, 32> near;
            // A coarse search in the sphere round the box, for at most 32 neighbours, comes first;
            // the exact distance between shapes is then measured just for those that belong to the
            // killer.
            const int count = Physics::OverlapInto(near, Shape::Sphere(box.center, box.extents.Length()));
            if (std::any_of(near.begin(), near.begin() + count, [&](const Collider* other) {
                    return IsColliderBelongsToKiller(other) && (isHeld || other->GetAbove<Player>()) &&
                        shape.IsWithin(other->WorldShape(), touching);
                }))
                return true;
        }
        return false;
    }

    float leanedOn = 0; ///< So many seconds on end.
    int lastValidCollisionFrame = -1;

    DESCRIBE(LifeHashtagCollisionDamager, LifeHashtagDamager, (collisionDetector))
};

/// Hurts a prop when it is picked up.
class LifeHashtagPickDamager : public LifeHashtagDamager
{
public:
    // True for as long as the prop is held, though the pick itself costs one point at most.
    bool IsDamaging() const override { return MyEntity() && MyEntity()->PlayerInteractions().HasPicked(); }

    void OnEnable() override
    {
        if (MyEntity())
            MyEntity()->PlayerInteractions().Picked.Add(this, &LifeHashtagPickDamager::HandlePicked);
    }
    void OnDisable() override
    {
        if (MyEntity())
            MyEntity()->PlayerInteractions().Picked.Remove(this, &LifeHashtagPickDamager::HandlePicked);
    }

private:
    void HandlePicked(GameEntity*, PlayerObjectPicker*)
    {
        // Life isn't tested here, because the life function ignores a hit once no points are left.
        if (DamageCoolDownCompleted())
            ApplyDamage();
    }

    DESCRIBE(LifeHashtagPickDamager, LifeHashtagDamager, ())
};

}
