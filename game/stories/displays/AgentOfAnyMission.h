#pragma once
#include "framework/wiring/agents/Agent.h"
#include "game/missions/Mission.h"

namespace game {

/// An agent of missions of the class T that mission displays can bind too: given another kind, it has none.
template<class T, class Base = Component>
class AgentOfAnyMission : public AgentBehaviour<T, Base>, public IAgent<Mission>
{
    using Agent = AgentBehaviour<T, Base>;

public:
    using Agent::Actor;

    Ref<Mission> Actor(Of<Mission>) const final { return Agent::Actor(); }
    void Actor(Ref<Mission> value) final { Agent::Actor(Ref<T>(value ? value->As<T>() : nullptr)); }

    DESCRIBE(AgentOfAnyMission, Agent, ())
};

}
