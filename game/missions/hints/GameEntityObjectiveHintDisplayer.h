#pragma once
#include "framework/wiring/agents/Agent.h"
#include "game/missions/hints/GameEntityHintDisplayer.h"
#include "game/missions/objectives/GameEntityObjective.h"

namespace game {

/// The label over a prop that a mission is about.
class GameEntityObjectiveHintDisplayer
    : public AgentBehaviour<std::shared_ptr<GameEntityObjective>, GameEntityHintDisplayer>
{
public:
    bool displayTitleForPlaceableInstance = true; ///< Where the objective has no hint.
    bool displayTitleForFixture = false;          ///< The same for what can't be moved about.

    /// Further objectives that name the same prop; each adds a line.
    void SetOtherSameObjetives(GameEntityObjectives value) { otherSameObjectives = std::move(value); }
    std::string GetHintTextFromObjective(const GameEntityObjective* objective) const;

    GameEntity* TargetGameEntity() const override { return actor ? actor->AchieverEntity() : nullptr; }
    std::string GetHintText() const override;
    bool GetShouldDisplay() const override;

protected:
    size_t DigestOfText() const override;
    void OnActorChanged(std::shared_ptr<GameEntityObjective> previous) override;

private:
    GameEntityObjectives otherSameObjectives;

    DESCRIBE(GameEntityObjectiveHintDisplayer, AgentBehaviour,
        (displayTitleForPlaceableInstance, displayTitleForFixture))
};

}
