// Components that stand for one thing of the game, their actor: to show it, drive it or bind scenes to it.
//
//     class StoryCover : public AgentBehaviour<Story>
//     {
//         void OnActorChanged(Ref<Story> previous) override;
//         DESCRIBE(StoryCover, AgentBehaviour<Story>, ())
//     };
//
// An actor that is a shared record is named by its pointer: `AgentBehaviour<std::shared_ptr<Ending>>`.
#pragma once
#include "framework/wiring/agents/Held.h"

namespace framework {

/// Says which actor is meant where a component has several: `card.Actor(Of<Story>())`.
template<class T>
struct Of
{
};

/// A component that has an actor of some type. One class may have actors of several types.
template<class T>
class IAgent
{
public:
    virtual Held<T> Actor(Of<T>) const = 0;
    virtual void Actor(Held<T> value) = 0;

    /// Gives the actor to every such agent on the object and below it. Those that are made meanwhile keep
    /// their own.
    static void SetActorToChildren(
        SceneObject* root, Held<T> actor, bool includeInactive = false, const IAgent* except = nullptr)
    {
        if (!root)
            return;
        std::vector<Ref<IAgent>> agents;
        root->EachBelow<IAgent>([&](IAgent& agent) { agents.emplace_back(&agent); }, includeInactive);
        for (const Ref<IAgent>& agent : agents)
            if (agent && agent != except)
                agent->Actor(actor);
    }

protected:
    ~IAgent() = default;
};

/// Base of all agents that have just one actor, with a fallback that they may find themselves. Agents that
/// are something else besides name that as the second base.
template<class T, class Base = Component>
class AgentBehaviour : public Base, public IAgent<T>
{
public:
    Held<T> actor;

    /// With the agent and its previous actor.
    Event<AgentBehaviour*, Held<T>> ActorChanged;

    Held<T> Actor() const { return actor ? actor : DefaultActor(); }
    Held<T> Actor(Of<T>) const final { return Actor(); }
    void Actor(Held<T> value) final
    {
        if (IsSame(value, actor))
            return;
        std::swap(actor, value);
        OnActorChanged(std::move(value));
    }
    AnyRef ActorAsObject() const { return Actor(); }
    /// None if it is something else than an actor.
    void ActorAsObject(const AnyRef& value) { Actor(As(value, std::type_identity<T>())); }
    void SetActorAsObject(EngineObject* value) { ActorAsObject(value); }

    /// Hands the own actor on to all other such agents on the object and below it.
    void SetActorToChildren(bool includeInactive)
    {
        IAgent<T>::SetActorToChildren(this->object, Actor(), includeInactive, this);
    }
    void SetActorToChildren() { SetActorToChildren(false); }
    static void SetActorToChildren(SceneObject* root, Held<T> actor, bool includeInactive = false)
    {
        IAgent<T>::SetActorToChildren(root, std::move(actor), includeInactive);
    }

protected:
    /// What it stands for while nobody gave it an actor.
    virtual Held<T> DefaultActor() const { return {}; }
    /// The place to move subscriptions and to refresh what is shown; call the base first.
    virtual void OnActorChanged(Held<T> previous) { ActorChanged.Raise(this, std::move(previous)); }

private:
    template<class Thing>
    static Held<T> As(const AnyRef& value, std::type_identity<Thing>)
    {
        return value.As<Thing>();
    }
    template<class Thing>
    static Held<T> As(const AnyRef& value, std::type_identity<std::shared_ptr<Thing>>)
    {
        return value.As<Thing>();
    }

    DESCRIBE(AgentBehaviour, Base, (actor),
        ((void(Held<T>))Actor, (void(const AnyRef&))ActorAsObject, SetActorAsObject,
            (void())SetActorToChildren, (void(bool))SetActorToChildren))
};

/// Base of agents that show something of their actor, anew whenever they appear or get another one.
template<class T>
class AgentInfoSyncBase : public AgentBehaviour<T>
{
public:
    virtual void SyncInfo() = 0;

    void OnEnable() override { SyncInfo(); }

protected:
    void OnActorChanged(Held<T> previous) override
    {
        AgentBehaviour<T>::OnActorChanged(std::move(previous));
        if (this->EnabledAndActive())
            SyncInfo();
    }

    DESCRIBE(AgentInfoSyncBase, AgentBehaviour<T>, (), (SyncInfo))
};

}
