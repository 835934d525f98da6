/*
 * A prop that enters the trigger is looked up for its consume unit and, after a delay, handed to
 * it and counted. The unit has the prop dropped, switches off its behaviours, frees its bodies
 * from their joints and gathers its parts under a scaling root. When that root has finished its
 * transition, the whole prop is destroyed. The trigger compares its count with the maximum in each
 * frame, apart from the eating itself.
 */
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/physics/Rigidbody.h"
#include "framework/motion/transitions/TransformTransitions.h"
#include "framework/ui/displays/TextureDisplayer.h"
#include "game/common/graphics/RendererBoundsInfo.h"
#include "game/common/physics/RigidbodyPropertyStacker.h"
#include "game/entities/GameEntity.h"
#include "game/entities/skins/UgcPartDisplayers.h"
#include "game/entities/skins/UgcSkinDisplayer.h"
#include "game/hashtags/HashtagContainer.h"

namespace game {

/// Lets the prop above it be swallowed: it becomes a lifeless shell, shrinks and goes.
class GameEntityConsumeUnit : public Component
{
public:
    BoundEvent<> onBeConsumed;
    float delayToDestroy = 0.1f;
    Ref<GameEntity> myGameEntity;                 ///< None: the one above it.
    Ref<ScaleTransitionManager> consumeScaleRoot; ///< Shrinks by coming in. Without it the shell stays.

    bool IsConsuming() const { return isConsuming; }
    void IsConsuming(bool value)
    {
        // A second true does nothing, so a prop is consumed once. False only resets the flag and
        // doesn't bring the shell back to life.
        if (std::exchange(isConsuming, value) == value || !value)
            return;
        if (myGameEntity) {
            // Dropped while its behaviours are still on, since BeConsume switches them off.
            myGameEntity->Drop();
            BeConsume();
        }
        onBeConsumed.Raise();
    }

    void BeConsume()
    {
        if (!myGameEntity)
            return;
        entityRoot = myGameEntity->transform;
        StopBehaviours();
        LoosenBodies();
        for (HashtagContainer* hashtags : entityRoot->GetAllBelow<HashtagContainer>())
            Destroy(hashtags);
        if (consumeScaleRoot)
            Shrink();
    }

    // What was being swallowed when the room went off is gone when he comes back.
    void OnEnable() override
    {
        // Only BeConsume sets entityRoot, so a prop that was never swallowed passes here unharmed.
        if (entityRoot && consumeScaleRoot)
            Destroy(entityRoot->object);
    }
    void OnStart() override
    {
        if (!myGameEntity)
            myGameEntity = GetAbove<GameEntity>();
    }

private:
    static bool KeepsTheLook(Component* component)
    {
        // These go on drawing the prop while it shrinks. The unit itself stays on to see the end
        // of it.
        return CastTo<TextureDisplayer>(component) || CastTo<UgcSkinTextureDisplayer>(component) ||
            CastTo<UgcSkinDisplayer>(component) || CastTo<GameEntityConsumeUnit>(component);
    }

    void StopBehaviours() const
    {
        const std::vector<Component*> all = entityRoot->GetAllBelow<Component>();
        // Held as Refs, because switching one component off may destroy another that is still to
        // come, and a plain pointer to it would dangle. What lies below the unit's own object is
        // spared.
        for (Component* component : std::vector<Ref<Component>>(all.begin(), all.end()))
            if (component && component->Type().isBehaviour && !component->object->IsBelow(object) &&
                !KeepsTheLook(component))
                component->Enabled(false);
    }
    void LoosenBodies()
    {
        constexpr float shellDamping = 2;
        const std::vector<Rigidbody*> bodies = entityRoot->GetAllBelow<Rigidbody>();
        // The bodies are held still while their joints are removed, so that no joint can jerk
        // them. Only then are they let go, slowed by damping and with gravity on.
        for (Rigidbody* body : bodies)
            body->Kinematic(true);
        for (Joint* joint : entityRoot->GetAllBelow<Joint>())
            Destroy(joint);
        for (Rigidbody* body : bodies) {
            body->LinearDamping(shellDamping);
            body->Kinematic(false);
            RigidbodyPropertyStacker::SetUseGravityFor(body, true, this);
        }
    }
    void Shrink()
    {
        // Moved to the middle before the parts are hung below it: they shrink toward their centre,
        // and the move doesn't drag them along.
        consumeScaleRoot->transform->Position(myGameEntity->RendererBoundsInfo().GetBounds().center);
        for (SceneObject* part : entityRoot->object->Children())
            if (!consumeScaleRoot->object->IsBelow(part) && part != object)
                part->SetParent(consumeScaleRoot->object);
        // Added before the start, so that a transition which ends at once is noticed too.
        consumeScaleRoot->TransitionInCompleted.Add(this, &GameEntityConsumeUnit::OnShrunk);
        consumeScaleRoot->TransitionIn();
    }
    void OnShrunk(TransitionManager* shrinking, bool, TransitionManager::StateTypes)
    {
        // Removed first, so that another transition of the same root can't order the destruction
        // twice.
        shrinking->TransitionInCompleted.Remove(this, &GameEntityConsumeUnit::OnShrunk);
        if (entityRoot)
            Destroy(entityRoot->object, delayToDestroy);
    }

    Ref<Transform> entityRoot;
    bool isConsuming = false;

    DESCRIBE(GameEntityConsumeUnit, Component, (onBeConsumed, delayToDestroy, myGameEntity, consumeScaleRoot),
        ((void(bool))IsConsuming, BeConsume))
};

/// A mouth, a bin or a hole: it swallows the props that have a unit for it, and counts them.
class GameEntityConsumeTrigger : public Component
{
public:
    BoundEvent<> onConsumeMaxCountReached;
    GameEntityEvent onConsume;
    int maxConsumeCount = 999; ///< It goes on eating beyond that.
    float delayToConsume = 0.5f;
    int currentConsumeCount = 0;

    void Consume(GameEntityConsumeUnit* unit)
    {
        // A prop with several colliders can enter several times. The first wait to end marks the
        // unit, and the others stop here, so it counts once. It also ends here if the unit was
        // destroyed during the wait.
        if (!unit || unit->IsConsuming())
            return;
        unit->IsConsuming(true);
        ++currentConsumeCount;
        onConsume.Raise(unit->myGameEntity);
    }

    void OnFrame() override
    {
        // Only reaching the maximum raises the event: with 3, the third prop does and the fourth
        // doesn't. If the count is set back below 3, it can be reached again.
        const bool wasFull = std::exchange(isReachMax, currentConsumeCount >= maxConsumeCount);
        if (isReachMax && !wasFull)
            onConsumeMaxCountReached.Raise();
    }
    void OnTriggerEnter(Collider* other) override
    {
        if (const GameEntity* entity = GameEntity::GetFrom(other))
            if (const Ref<GameEntityConsumeUnit> unit = entity->GetBelow<GameEntityConsumeUnit>())
                StartRoutine("ConsumeLater", ConsumeLater(unit));
    }

private:
    Routine ConsumeLater(Ref<GameEntityConsumeUnit> unit)
    {
        // Leaving the trigger during this wait doesn't save the prop.
        co_await Seconds(delayToConsume);
        Consume(unit);
    }

    bool isReachMax = false;

    DESCRIBE(GameEntityConsumeTrigger, Component,
        (onConsumeMaxCountReached, onConsume, maxConsumeCount, delayToConsume, currentConsumeCount),
        (Consume))
};

}
