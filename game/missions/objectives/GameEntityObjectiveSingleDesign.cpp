/*
 * Turns one level of an objective design into scored candidates, appended to a list that the
 * caller owns. A hashtag level builds requirements from combinations of its hashtags, keeps those
 * that the house can meet, and then tests the props in storage against them; a merchandise level
 * tests the props directly. A source level looks for no prop and adds one objective that points at
 * another mission. Scores drop for props with a story and rise for props just cast in the mission
 * preparer, if one is in the scene.
 */
#include "game/missions/objectives/GameEntityObjectiveSingleDesign.h"
#include "framework/wiring/Lists.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/NoteHashtag.h"
#include "game/missions/objectives/GameEntityObjectiveDesign.h"
#include "game/stories/preparer/GameMissionPreparer.h"

namespace game {

namespace {

using Logic = GameEntityRequirementLogicType;

// The story discount multiplies whatever the caller worked out. A base of 1 doubled for a just
// cast prop arrives as 2 and leaves as 0.2 if the prop has a story, so it still ranks below an
// uncast prop without one, at 1.
ScoredObjective Scored(GameEntity& entity, float score)
{
    if (entity.HasStory())
        score *= GameEntityObjectiveDesign::ScoreMultiplierForEntityWithStory;
    return {score, std::make_shared<GameEntityObjective>(&entity)};
}

bool WasJustCast(const GameEntity* entity)
{
    // Outside a preparer scene nothing counts as just cast. The role isn't looked at here, unlike
    // in KeepJustCast, so a prop chosen for another role gets the bonus as well.
    const GameMissionPreparer* preparer = GameMissionPreparer::InScene();
    return preparer && std::ranges::count(preparer->ChosenEntities(), entity, &Ref<GameEntity>::Get) > 0;
}

/// Props keep the roles that they had in earlier cards, and might leave more to do than whom the player has
/// just chosen.
void KeepJustCast(ScoredObjectives& candidates, const Hashtag* role)
{
    const GameMissionPreparer* preparer = GameMissionPreparer::InScene();
    // The lambda dereferences preparer unchecked, so it may run only after the null test in the
    // condition below.
    const auto isOther = [&](const ScoredObjective& candidate) {
        return !preparer->HasJustCast(candidate.objective->AchieverEntity(), role);
    };
    // If no candidate was just cast for the role, the list stays as it is, because erasing would
    // leave nothing. An empty list also passes all_of and is left alone. Otherwise the whole list
    // is filtered, including entries that were in it before this level.
    if (role && preparer && !std::ranges::all_of(candidates, isOther))
        std::erase_if(candidates, isOther);
}

}

GameEntityHashtagRequirement GameEntityHashtagObjectiveDesign::CreateEmptyHashtagRequirement() const
{
    GameEntityHashtagRequirement requirement;
    requirement.logicType = LogicType;
    requirement.compareMethod = CompareMethod;
    requirement.onlyPlaceables = OnlyPlaceables;
    return requirement;
}

// Gives one broad requirement and leaves ChoiceCount out of it: 2 of {A, B, C} becomes Any over
// all three. Under None the logic is kept and the hashtags stay empty.
std::shared_ptr<GameEntityRequirement> GameEntityHashtagObjectiveDesign::BasicRequirement() const
{
    auto requirement = std::make_shared<GameEntityHashtagRequirement>(CreateEmptyHashtagRequirement());
    if (LogicType != Logic::None) {
        requirement->logicType = Logic::Any;
        requirement->hashtags = choiceHashtags;
    }
    return requirement;
}

// Builds a requirement for each combination of ChoiceCount hashtags and keeps those that the house
// meets. With {A, B, C} and a count of 2 it tries AB, AC and BC.
std::vector<GameEntityHashtagRequirement> GameEntityHashtagObjectiveDesign::CreateAllValidRequirements() const
{
    HashtagList candidates = choiceHashtags;
    std::erase(candidates, nullptr);
    // With one hashtag to a requirement, the test below does this anyway.
    if (LogicType != Logic::None && ChoiceCount > 1) {
        // Hashtags that no prop carries are dropped before combining, which keeps the number of
        // combinations down. If only A and B are present, just AB is left to try. None is exempt,
        // as there an absent hashtag is no reason to discard a requirement.
        const HashtagList present = GetAllUniqueHashtagsInHouse(OnlyPlaceables);
        std::erase_if(candidates, [&](const Hashtag* hashtag) {
            return !HashtagContainer::HashtagsContains(present, hashtag, CompareMethod);
        });
    }
    std::vector<GameEntityHashtagRequirement> valid;
    for (HashtagList& combination : GetKCombinations(candidates, ChoiceCount, Ref<Hashtag>::Order())) {
        GameEntityHashtagRequirement requirement = CreateEmptyHashtagRequirement();
        requirement.hashtags = std::move(combination);
        if (requirement.HasMetForHouse())
            valid.push_back(std::move(requirement));
    }
    return valid;
}

void GameEntityHashtagObjectiveDesign::FillAllValidObjectives(
    ScoredObjectives& validObjectives, float baseScore) const
{
    for (const GameEntityHashtagRequirement& requirement : CreateAllValidRequirements())
        for (GameEntity* entity : GameEntityStorage::All()) {
            // A prop may meet several requirements, or be listed already when the call begins. It
            // is added once, and the entry that came first keeps its score.
            auto isThisOne = [&](const ScoredObjective& listed) {
                return listed.objective->AchieverEntity() == entity;
            };
            if (!entity || !requirement.HasMetForProp(entity) ||
                std::ranges::any_of(validObjectives, isThisOne))
                continue;
            // A base of 0.5 becomes 1 for a just cast prop, before Scored applies the story
            // discount.
            const float bonus =
                WasJustCast(entity) ? GameEntityObjectiveDesign::ScoreMultiplierForChosenEntityInPreparer : 1;
            validObjectives.push_back(Scored(*entity, baseScore * bonus));
        }
}

// Hashtags come out in the order in which they are first met, each once. Null entities, entities
// without a container and null hashtags are passed over.
HashtagList GameEntityHashtagObjectiveDesign::GetAllUniqueHashtagsInHouse(bool onlyPlaceables)
{
    HashtagList unique;
    for (GameEntity* entity : GameEntityStorage::All())
        if (entity && entity->HashtagContainer() && (!onlyPlaceables || entity->IsPlaceable()))
            for (Hashtag* hashtag : entity->HashtagContainer()->Hashtags())
                if (hashtag && std::find(unique.begin(), unique.end(), hashtag) == unique.end())
                    unique.push_back(hashtag);
    return unique;
}

std::string GameEntityHashtagObjectiveDesign::ToString() const
{
    std::vector<std::string> names;
    // A null hashtag still adds an empty name, so the size tests below count the entries of
    // choiceHashtags.
    for (const Hashtag* hashtag : choiceHashtags)
        names.push_back(hashtag ? hashtag->Name() : "");
    if (names.empty())
        return "(Instance) EMPTY";
    if (names.size() == 1 && ChoiceCount == 1)
        return Strings::Format("(Instance) {0} {1}", LogicType == Logic::None ? "None " : "", names[0]);
    return Strings::Format("(Instance) {0} {1} in {2}", LogicType, ChoiceCount, names);
}

// There are no combinations to build here, so the story discount is the only thing that sets the
// scores of these props apart.
void GameEntityMerchandiseObjectiveDesign::FillAllValidObjectives(
    ScoredObjectives& validObjectives, float baseScore) const
{
    for (GameEntity* entity : GameEntityStorage::All())
        if (entity && merchRequirement.HasMetForProp(entity))
            validObjectives.push_back(Scored(*entity, baseScore));
}

// Relies on the defaults of the hashtag design, Any with a count of 1, so a NoteHashtag passed
// here is found again by SoleRequiredStoryHashtag(). A null one is dropped when the requirements
// are built.
GameEntityObjectiveSingleDesign GameEntityObjectiveSingleDesign::OfHashtag(Hashtag* hashtag)
{
    GameEntityObjectiveSingleDesign level;
    level.designType = DesignType::Hashtag;
    level.hashtagDesign.choiceHashtags = {hashtag};
    return level;
}

GameEntityObjectiveSingleDesign GameEntityObjectiveSingleDesign::OfMerchandise(
    GameEntityMerchandiseRequirement requirement)
{
    GameEntityObjectiveSingleDesign level;
    level.designType = DesignType::Merch;
    level.merchDesign.merchRequirement = std::move(requirement);
    return level;
}

GameEntityObjectiveSingleDesign GameEntityObjectiveSingleDesign::OfSource(
    int depthAbove, int indexAhead, int objectiveIndex)
{
    // The type isn't set because SourceMission is the default of a new level.
    GameEntityObjectiveSingleDesign level;
    level.sourceMissionDepthAbove = depthAbove;
    level.sourceMissionIndexAhead = indexAhead;
    level.objectiveIndexInSource = objectiveIndex;
    return level;
}

NoteHashtag* GameEntityObjectiveSingleDesign::SoleRequiredStoryHashtag() const
{
    const HashtagList& hashtags = hashtagDesign.choiceHashtags;
    // The size test also makes the hashtags[0] below valid. A count of 1 among several hashtags is
    // a choice and not a sole role, so it gives null.
    const bool asksForOne =
        hashtagDesign.LogicType != Logic::None && hashtagDesign.ChoiceCount == 1 && hashtags.size() == 1;
    return asksForOne && hashtags[0] ? hashtags[0]->As<NoteHashtag>() : nullptr;
}

std::shared_ptr<GameEntityRequirement> GameEntityObjectiveSingleDesign::BasicRequirement() const
{
    if (designType == DesignType::Merch)
        return std::make_shared<GameEntityMerchandiseRequirement>(merchDesign.merchRequirement);
    return designType == DesignType::Hashtag ? hashtagDesign.BasicRequirement() : nullptr;
}

void GameEntityObjectiveSingleDesign::FillAllValidObjectives(
    ScoredObjectives& validObjectives, float score) const
{
    if (designType == DesignType::Merch)
        merchDesign.FillAllValidObjectives(validObjectives, score);
    else if (designType == DesignType::Hashtag) {
        hashtagDesign.FillAllValidObjectives(validObjectives, score);
        // Runs after the fill, since it has to see the new candidates to know whether one was just
        // cast for the role. Without a sole role it does nothing.
        KeepJustCast(validObjectives, SoleRequiredStoryHashtag());
    } else
        validObjectives.push_back({1,
            std::make_shared<GameEntityObjective>(
                sourceMissionDepthAbove, sourceMissionIndexAhead, objectiveIndexInSource)});
}

}
