#pragma once
#include "framework/wiring/agents/Agent.h"
#include "game/entities/GameEntity.h"

namespace game {

class Hashtag;

/// Toolbox: Lets scenes give a prop hashtags and take them away. No save keeps these.
class GameEntityAgent : public AgentBehaviour<GameEntity>
{
public:
    void AddHashtag(Hashtag* hashtag);
    void RemoveHashtag(Hashtag* hashtag);

    DESCRIBE(GameEntityAgent, AgentBehaviour<GameEntity>, (), (AddHashtag, RemoveHashtag))
};

}
