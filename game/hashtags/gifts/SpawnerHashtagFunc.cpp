/*
 * Spawns copies of a template in timed rounds for as long as the game director is in one of the
 * chosen states. Every change of state goes through UpdateActive to Active, which either starts
 * LoopSpawnObjects or stops it and dismisses the copies made so far. A separate routine makes a
 * few copies as soon as the hashtag is given. Both routines use SpawnObject, which remembers each
 * copy for the later dismissal.
 */
#include "engine/maths/Curve.h"
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/values/NumberStack.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/entities/GameEntity.h"
#include "game/entities/TemplateSpawnerPlacerAroundGameEntity.h"
#include "game/flow/GameDirector.h"
#include "game/hashtags/HashtagFunction.h"
#include "game/props/MessageSender.h"

namespace game {

/// Makes a prop give off copies of something from time to time.
class SpawnerHashtagFunc : public HashtagFuncForSingle
{
public:
    // With a director present, an empty list means that it is never active.
    std::vector<GameDirectorStateType> activeDirectorStateTypes{GameDirectorStateType::DoMission};
    // The curves are read at the number of hashtags, so that each further hashtag can change how
    // often, how soon and how many.
    Curve spawnTimesByTagAmount{{1, 1}}; ///< Each time that it becomes active.
    Curve spawnDelayByTagAmount{{1, 15}};
    NumberScaler spawnDelayScaler;
    Curve countPerSpawnByTagAmount{{1, 1}};
    int countWhenGiven = 0; ///< At once, for whoever gives the hashtag to see what it does.
    NumberScaler countPerSpawnScaler;
    Ref<TemplateSpawner> templateSpawner;
    Ref<TemplateSpawnerPlacerAroundGameEntity> aroundEntityPlacer;
    // What becomes of the copies when it stops.
    bool autoDestructOnInactive = true;
    Ref<MessageSender> messageSenderForInstancesOnInActive;
    Ref<NumberBehaviour> syncEntityUnitSize; ///< Is told the size of the prop before each copy.

    float SpawnDelay() const { return ByAmount(spawnDelayByTagAmount) * spawnDelayScaler.Value(); }
    int SpawnTimes() const { return RoundToInt(ByAmount(spawnTimesByTagAmount)); }
    int CountPerSpawn() const
    {
        return RoundToInt(ByAmount(countPerSpawnByTagAmount) * countPerSpawnScaler.Value());
    }

    bool Active() const { return active; }
    // Acts only on a change. When the director passes from one listed state to another, the loop
    // therefore goes on without losing the time it has waited, and the copies stay.
    void Active(bool value)
    {
        if (std::exchange(active, value) == value)
            return;
        StopRoutine("LoopSpawnObjects");
        if (active && object->ActiveInHierarchy())
            StartRoutine("LoopSpawnObjects", LoopSpawnObjects());
        else
            DismissInstances();
    }
    // Without a director it counts as active, whatever the list says.
    void UpdateActive()
    {
        Active(!GameDirector::Instance() ||
            std::ranges::count(activeDirectorStateTypes, GameDirector::InstanceCurrentStateType()));
    }

    void SpawnObject()
    {
        // The size is measured anew for each copy, and has to be passed on before Spawn for the
        // copy to be made with it.
        if (syncEntityUnitSize && MyEntity())
            syncEntityUnitSize->SetValue(
                BoundsUtility::GetUnitSize(MyEntity()->PhysicsInfo().GetColliderBounds(true)));
        if (aroundEntityPlacer)
            aroundEntityPlacer->Actor(MyEntity());
        if (SceneObject* instance = templateSpawner ? templateSpawner->Spawn() : nullptr) {
            // Copies that are gone by now are dropped from the list, which would otherwise grow
            // with every spawn.
            std::erase(instanceSceneObjects, nullptr);
            instanceSceneObjects.push_back(instance);
            if (logInfo)
                Log::Info(this, "Spawn object: {0}", *instance);
        }
    }

    void OnEnable() override
    {
        HashtagFuncForSingle::OnEnable();
        // The director is remembered so that OnDisable unsubscribes from the same one it
        // subscribed to here.
        director = GameDirector::Instance();
        if (director)
            director->FiniteStateMachine().StateChange.Add(
                this, &SpawnerHashtagFunc::HandleGameDirectorStateChanged);
        UpdateActive();
    }
    void OnDisable() override
    {
        HashtagFuncForSingle::OnDisable();
        if (director && director->GoFsm())
            director->FiniteStateMachine().StateChange.Remove(
                this, &SpawnerHashtagFunc::HandleGameDirectorStateChanged);
        // Ends the loop and dismisses the copies. It also resets the flag, without which the next
        // OnEnable would see no change and start no loop.
        Active(false);
    }

protected:
    void OnGiven() override { RestartRoutine("SpawnWhenGiven", SpawnWhenGiven()); }

private:
    float ByAmount(const Curve& curve) const { return curve.Evaluate(float(TagAmount())); }
    void HandleGameDirectorStateChanged(int, int) { UpdateActive(); }

    Routine SpawnWhenGiven()
    {
        // The flag is looked at only after this frame, and again before each copy, so nothing is
        // given off if the spawner is inactive by then.
        co_await NextFrame();
        for (int i = 0; i < countWhenGiven && active; ++i)
            SpawnObject();
    }

    // Delay, count and number of rounds are read again as it runs, so a change in the hashtags
    // takes effect in the middle of a wait. With a delay of 15 and a random value of 0.4 it starts
    // at 6 and spawns first after 9 seconds, then after 15 each time.
    Routine LoopSpawnObjects()
    {
        // So that several props don't keep step.
        float elapsed = Random::Value() * SpawnDelay();
        for (int emits = 0; emits < SpawnTimes(); ++emits) {
            // The wait comes before the test, so at least one frame passes in each round even if
            // the delay is 0.
            do {
                co_await NextFrame();
                elapsed += Time::Delta();
            } while (elapsed < SpawnDelay());
            for (int i = 0; i < CountPerSpawn(); ++i)
                SpawnObject();
            elapsed = 0;
        }
    }

    void DismissInstances()
    {
        // The list is emptied before any copy is touched, so each one is dismissed once. Copies
        // that aren't to be destroyed live on, but are no longer tracked here.
        for (const Ref<SceneObject>& instance : std::exchange(instanceSceneObjects, {})) {
            if (instance && autoDestructOnInactive)
                Destroy(instance);
            if (instance && messageSenderForInstancesOnInActive &&
                !messageSenderForInstancesOnInActive->methodName.empty())
                messageSenderForInstancesOnInActive->SendTo(instance->transform);
        }
    }

    Ref<GameDirector> director;
    std::vector<Ref<SceneObject>> instanceSceneObjects;
    bool active = false;

    DESCRIBE(SpawnerHashtagFunc, HashtagFuncForSingle,
        (activeDirectorStateTypes, spawnTimesByTagAmount, spawnDelayByTagAmount, spawnDelayScaler,
            countPerSpawnByTagAmount, countWhenGiven, countPerSpawnScaler, templateSpawner,
            aroundEntityPlacer, autoDestructOnInactive, messageSenderForInstancesOnInActive,
            syncEntityUnitSize),
        ((void(bool))Active, UpdateActive, SpawnObject, CountPerSpawn))
};

}
