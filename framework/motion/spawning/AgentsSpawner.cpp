/*
 * Spawns agents through the template spawner beside it, records them, and gets rid of unwanted
 * ones by a chosen method: destroying, a transition out, or a message. Spawning and despawning
 * raise no events themselves. Listeners hear of a new count only through the separate step that
 * compares it with the last one told.
 */
#include "framework/motion/spawning/AgentsSpawner.h"
#include "framework/motion/transitions/DestroyWhenTransitionOutCompleted.h"
#include "framework/wiring/Transforms.h"

namespace framework {

void AgentsSpawner::DestroyMethod::Destroy(SceneObject* object) const
{
    if (!object)
        return;
    switch (method) {
    case MethodType::Destroy:
        // The delay applies to this method only.
        engine::Destroy(object, delay);
        break;
    case MethodType::TransitionOut:
        if (const Ref<TransitionManager> transition = object->Get<TransitionManager>()) {
            // The reference is tested again after this call, since going out may already have
            // destroyed the component.
            transition->TransitionOut();
            // What is out already is inactive, and would never start a component that is added to it.
            if (destroyAfterOut && transition && transition->IsStateOut())
                engine::Destroy(object);
            else if (destroyAfterOut && transition)
                object->Add<DestroyWhenTransitionOutCompleted>();
        } else
            Log::Warning(
                object, "{0} has no TransitionManager, cannot destroy it by method {1}.", *object, method);
        break;
    case MethodType::SendMessage: {
        // An empty name means the object itself. A name that isn't found gives null, and the
        // message then goes to the object too, after a warning.
        const Transform* target = messageTargetName.empty()
            ? object->transform
            : FindChildDeep(object->transform, messageTargetName);
        if (!target)
            Log::Warning(object, "{0} has no child named {1}, send message to root instead.", *object,
                messageTargetName);
        Send(target ? target->object : object, message);
    }
    }
}

void AgentsSpawner::Despawn(const std::vector<Ref<SceneObject>>& unwanted) const
{
    // The list of agents is not changed here.
    for (const Ref<SceneObject>& object : unwanted)
        destroyMethod.Destroy(object);
}

SceneObject* AgentsSpawner::SpawnOne()
{
    const Ref<TemplateSpawner> spawner = Get<TemplateSpawner>();
    // Without a spawner the result is null, and nothing is added to the list.
    SceneObject* instance = spawner ? spawner->Spawn() : nullptr;
    if (instance)
        agentSceneObjects.push_back(instance);
    return instance;
}

void AgentsSpawner::TellCount()
{
    const int count = static_cast<int>(agentSceneObjects.size());
    // Only the number is compared, so one agent replaced by another between two calls tells
    // nobody.
    if (count == lastAgentsCount)
        return;
    onAgentsCountChanged.Raise(count);
    onHasAgentChanged.Raise(count > 0);
    lastAgentsCount = count;
}

}
