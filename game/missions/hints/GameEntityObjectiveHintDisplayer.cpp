/*
 * Builds the text of a mission label from its own objective and from others naming the same prop,
 * one line each. The base label asks for this text only when the digest of those objectives
 * changes.
 */
#include "game/missions/hints/GameEntityObjectiveHintDisplayer.h"
#include "game/entities/GameEntity.h"
#include "game/hashtags/life/LifeHashtagFunc.h"
#include "game/missions/Wording.h"

namespace game {

std::string GameEntityObjectiveHintDisplayer::GetHintTextFromObjective(
    const GameEntityObjective* objective) const
{
    // Only an objective that points to an actual instance gives text; others yield an empty line,
    // which the caller leaves out for further objectives.
    if (!objective || objective->ObjectiveType() != GameEntityObjective::Type::Instance ||
        !objective->instance)
        return {};
    const std::string hint = objective->HintText();
    const GameEntity& target = *objective->instance;
    const bool showsTitle = target.IsPlaceable() ? displayTitleForPlaceableInstance : displayTitleForFixture;
    return hint.empty() && showsTitle ? target.Title() : hint;
}

std::string GameEntityObjectiveHintDisplayer::GetHintText() const
{
    std::string text = GetHintTextFromObjective(actor.get());
    for (const auto& other : otherSameObjectives)
        if (const std::string line = GetHintTextFromObjective(other.get()); !line.empty())
            text += "\n" + line;
    return text;
}

size_t GameEntityObjectiveHintDisplayer::DigestOfText() const
{
    size_t digest = Digest(actor.get());
    // Folding in each objective in turn makes an added, removed or reordered one refresh the text.
    for (const auto& other : otherSameObjectives)
        digest = Digest(digest, other.get());
    return digest;
}

bool GameEntityObjectiveHintDisplayer::GetShouldDisplay() const
{
    GameEntity* target = TargetGameEntity();
    // The later tests dereference target and actor, so they count on HasPerished turning down a
    // null target.
    return !LifeHashtagFunc::HasPerished(target) && target->object->ActiveInHierarchy() &&
        actor->ObjectiveType() == GameEntityObjective::Type::Instance;
}

void GameEntityObjectiveHintDisplayer::OnActorChanged(std::shared_ptr<GameEntityObjective> previous)
{
    AgentBehaviour::OnActorChanged(std::move(previous));
    UpdateDisplay();
}

}
