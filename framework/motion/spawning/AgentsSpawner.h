#pragma once
#include "framework/motion/spawning/TemplateSpawner.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/agents/Agent.h"

namespace framework {

/// Keeps an object for each thing of a list, such as the rows of a menu: copies of the template of the
/// spawner beside it, each with its thing as the actor.
class AgentsSpawner : public Component
{
public:
    using Requires = Classes<TemplateSpawner>;

    /// How an object goes that is no longer wanted.
    struct DestroyMethod
    {
        enum class MethodType
        {
            Destroy,
            TransitionOut,
            SendMessage
        };

        MethodType method = MethodType::Destroy;
        float delay = 0; ///< Of `Destroy`, in seconds.
        bool destroyAfterOut = true;
        std::string messageTargetName; ///< The object of that name in it; empty: itself.
        std::string message;

        void Destroy(SceneObject* object) const;

        DESCRIBE(DestroyMethod, void, (method, delay, destroyAfterOut, messageTargetName, message))
    };

    DestroyMethod destroyMethod;
    bool setActorIncludeInactive = false;
    IntEvent onAgentsCountChanged;
    BoolEvent onHasAgentChanged;

    /// New objects for all, as in `spawner->Spawn<Story>(stories)`.
    template<class T, class List>
    void Spawn(const List& actors)
    {
        SpawnFor<T>({std::begin(actors), std::end(actors)}, false);
    }
    /// Objects whose actor is still wanted stay where they are.
    template<class T, class List>
    void SpawnOnlyDifference(const List& actors)
    {
        SpawnFor<T>({std::begin(actors), std::end(actors)}, true);
    }

    /// In the order in which they were spawned.
    const std::vector<Ref<SceneObject>>& AgentSceneObjects() const { return agentSceneObjects; }

private:
    template<class T>
    void SpawnFor(std::vector<Held<T>> wanted, bool keepsWanted);
    void Despawn(const std::vector<Ref<SceneObject>>& unwanted) const;
    SceneObject* SpawnOne();
    void TellCount();

    std::vector<Ref<SceneObject>> agentSceneObjects;
    int lastAgentsCount = -1;

    DESCRIBE(AgentsSpawner, Component,
        (destroyMethod, setActorIncludeInactive, onAgentsCountChanged, onHasAgentChanged),
        (AgentSceneObjects))
};
DESCRIBE_ENUM(AgentsSpawner::DestroyMethod::MethodType, Destroy, TransitionOut, SendMessage)

template<class T>
void AgentsSpawner::SpawnFor(std::vector<Held<T>> wanted, bool keepsWanted)
{
    auto isWanted = [&](SceneObject& object) {
        const Ref<IAgent<T>> agent = object.Get<IAgent<T>>();
        const auto found =
            agent ? std::find(wanted.begin(), wanted.end(), agent->Actor(Of<T>())) : wanted.end();
        if (found == wanted.end())
            return false;
        wanted.erase(found);
        return true;
    };
    std::vector<Ref<SceneObject>> kept, unwanted;
    for (const Ref<SceneObject>& object : agentSceneObjects)
        if (object)
            (keepsWanted && isWanted(*object) ? kept : unwanted).push_back(object);
    agentSceneObjects = std::move(kept);
    Despawn(unwanted);
    for (const Held<T>& actor : wanted)
        if (SceneObject* instance = SpawnOne())
            IAgent<T>::SetActorToChildren(instance, actor, setActorIncludeInactive);
    TellCount();
}

}
