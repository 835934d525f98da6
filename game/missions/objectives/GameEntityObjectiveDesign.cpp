/*
 * Turns a designer's description of a prop into the objectives that a mission can be given. Apart
 * from predefined objectives, each design type is first brought into one form, a list of levels by
 * priority. CreateAllValidObjectives walks through that list and lets each level add what it
 * finds, with scores that change from level to level; the design choices come from its result.
 * Requirements, candidate merchandise and roles are read from the same levels, and titles from
 * both. Generated levels are made on first use and reused while they are held.
 */
#include "game/missions/objectives/GameEntityObjectiveDesign.h"
#include "game/entities/GameEntity.h"
#include "game/flow/TempGameData.h"
#include "game/hashtags/AutoHashtagsSetter.h"
#include "game/hashtags/NoteHashtag.h"
#include "game/missions/Wording.h"
#include "game/player/Players.h"
#include "game/shop/merchandise/AllMerchandiseStorage.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/shop/merchandise/MerchandiseGroup.h"
#include "game/stories/Story.h"
#include "game/stories/designs/StoryMissionDesign.h"

namespace game {

using Level = GameEntityObjectiveSingleDesign;
using enum GameEntityObjectiveDesignType;

MerchandiseGroup* GameEntityObjectiveDesign::MerchChoices::MerchGroup() const
{
    // A group set directly wins over the id, and the dictionary is asked only when there is an id
    // and no group.
    const auto* byId =
        merchGroup || merchGroupId == MerchGroupId::None ? nullptr : EnumIdMerchGroupDict::Instance();
    return byId ? byId->Find(merchGroupId).Get() : merchGroup.Get();
}

GameEntityMerchandiseRequirement GameEntityObjectiveDesign::MerchChoices::Requirement() const
{
    // A group replaces the single merchandises and ids altogether; they aren't merged.
    if (MerchandiseGroup* group = MerchGroup())
        return GameEntityMerchandiseRequirement(group);
    Merchandises all = merchandises;
    const EnumIdMerchDict* byId = EnumIdMerchDict::Instance();
    // Without a dictionary an id still adds a null entry, so the list has one entry for each id
    // either way.
    for (MerchId id : merchIds)
        all.push_back(byId ? byId->Find(id) : nullptr);
    return GameEntityMerchandiseRequirement(std::move(all));
}

void GameEntityObjectiveDesign::MerchChoices::OnBeforeSerialize()
{
    // Keeps only what Requirement would use: a group or its id drives out the single entries, and
    // a group drives out the id.
    if (!merchGroup && merchGroupId == MerchGroupId::None)
        return;
    merchandises.clear();
    merchIds.clear();
    if (merchGroup)
        merchGroupId = MerchGroupId::None;
}

GameEntityObjectiveDesign::GameEntityObjectiveDesign(Merchandise* merchandise, LocalizedText hint)
    : designType(RandomMerch), hint(std::move(hint))
{
    merchChoices.merchandises = {merchandise};
}

GameEntityObjectiveDesign::GameEntityObjectiveDesign(Level level, LocalizedText hint)
    : GameEntityObjectiveDesign(Levels{std::move(level)}, std::move(hint))
{}

GameEntityObjectiveDesign::GameEntityObjectiveDesign(Levels levels, LocalizedText hint)
    : hint(std::move(hint)), designsByPriority(std::move(levels))
{}

GameEntityObjectiveDesign::GameEntityObjectiveDesign(const std::shared_ptr<GameEntityObjective>& predefined)
    : GameEntityObjectiveDesign(predefined, predefined ? predefined->hint : LocalizedText())
{}

// A null objective goes into the list as well; CreateAllValidObjectives passes over it.
GameEntityObjectiveDesign::GameEntityObjectiveDesign(
    const std::shared_ptr<GameEntityObjective>& predefined, LocalizedText hint)
    : GameEntityObjectiveDesign(GameEntityObjectives{predefined}, std::move(hint))
{}

GameEntityObjectiveDesign::GameEntityObjectiveDesign(GameEntityObjectives predefined, LocalizedText hint)
    : hint(std::move(hint)), predefinedObjectives(std::move(predefined))
{}

const GameEntityObjectiveDesign::Levels& GameEntityObjectiveDesign::DesignsByPriority() const
{
    // Levels made by hand are returned as they are, so changes to them show at once, unlike those
    // generated below.
    if (designType == PriorityDeisgns)
        return designsByPriority;
    if (!generatedDesignsByPriority)
        generatedDesignsByPriority = GenerateLevels();
    return *generatedDesignsByPriority;
}

GameEntityObjectiveDesign::Levels GameEntityObjectiveDesign::GenerateLevels() const
{
    if (designType == SourceMission) {
        const auto& [type, indexAhead, index] = sourceMissionDesign;
        const bool isParent = type == SourceMissionDesign::SourceType::ParentStoryMission;
        // For a parent, one step up and no sibling; otherwise no step up and `indexAhead` siblings
        // back.
        return {isParent ? Level::OfSource(1, 0, index) : Level::OfSource(0, indexAhead, index)};
    }
    Levels levels;
    // The order is the priority: the role's hashtag, then the merchandise, and last, if the lock
    // is off, anything placeable.
    if (designType == Note)
        levels.push_back(Level::OfHashtag(noteHashtag));
    levels.push_back(Level::OfMerchandise(merchChoices.Requirement()));
    if (designType == Note && disableMerchLock)
        levels.push_back(Level::OfHashtag(AutoHashtagsSetter::Instance()->hashtagForAnyPlaceable));
    return levels;
}

ScoredObjectives GameEntityObjectiveDesign::CreateAllValidObjectives() const
{
    ScoredObjectives found;
    float score = 1;
    for (const Level& level : DesignsByPriority()) {
        const size_t before = found.size();
        level.FillAllValidObjectives(found, score);
        // A level without results doesn't change the score, so the first one that finds something
        // still gets 1.
        if (found.size() == before)
            continue;
        // With the lock on, the first level that finds something ends the search. With it off,
        // later levels add theirs at the multiplied score, but not once a level tied to a story
        // hashtag has found its props.
        if (!disableMerchLock || level.SoleRequiredStoryHashtag())
            break;
        score *= ScoreMultiplierPerPriorityLevel;
    }
    const LocalizedText& sharedHint = Hint();
    for (ScoredObjective& scored : found)
        scored.objective->SetHint(sharedHint);
    // Added after the hints were set, so they keep their own. They always score 1, and also come
    // along when the levels have found props.
    for (const auto& predefined : predefinedObjectives)
        if (predefined)
            found.push_back({1, predefined});
    return found;
}

MissionDesignChoices GameEntityObjectiveDesign::GetAllValidDesignChoiceOfObjectives() const
{
    MissionDesignChoices choices;
    for (const auto& [score, objective] : CreateAllValidObjectives())
        choices.push_back(std::make_shared<MissionDesignChoiceOfObjective>(objective, score));
    return choices;
}

std::shared_ptr<GameEntityRequirement> GameEntityObjectiveDesign::BasicRequirement() const
{
    // Meeting one level is enough, whatever its priority.
    auto any = std::make_shared<GameEntityRequirementList>(GameEntityRequirementLogicType::Any);
    for (const Level& level : DesignsByPriority())
        any->Add(level.BasicRequirement());
    return any;
}

NoteHashtag* GameEntityObjectiveDesign::SoleRequiredStoryHashtag() const
{
    // The first level by priority that has a role decides.
    for (const Level& level : DesignsByPriority())
        if (NoteHashtag* role = level.SoleRequiredStoryHashtag())
            return role;
    return nullptr;
}

GameEntityObjectiveDesign::Merchandises
GameEntityObjectiveDesign::GetCandidateMerchandisesForSoleRequiredStoryHashtag() const
{
    // Without a role there is nothing to cast, so there are no candidates, even if the levels name
    // merchandise.
    if (!SoleRequiredStoryHashtag())
        return {};
    if (ForceFreeChoiceInPrepare())
        return TempGameData::CurrentStory()->IdMerchRsc().Objects();
    return GetNotFreeCandidateMerchandisesForSoleRequiredStoryHashtag();
}

GameEntityObjectiveDesign::Merchandises
GameEntityObjectiveDesign::GetNotFreeCandidateMerchandisesForSoleRequiredStoryHashtag() const
{
    Merchandises candidates;
    const Levels& levels = DesignsByPriority();
    // In a Note design level 0 is the role itself, and the merchandise for it begins at 1. A
    // merchandise named in two levels is listed twice.
    for (size_t i = 1; i < levels.size(); ++i)
        if (const auto& requirement = levels[i].merchDesign.merchRequirement; !requirement.IsEmpty())
            std::ranges::copy(requirement.Merchandises(), std::back_inserter(candidates));
    return candidates;
}

bool GameEntityObjectiveDesign::ForceFreeChoiceInPrepare() const
{
    // The current story is asked only for FreeInFreeMode, so the other types don't need one here.
    return prepareChoiceType == PrepareChoiceType::Free ||
        (prepareChoiceType == PrepareChoiceType::FreeInFreeMode &&
            TempGameData::CurrentStory()->IsCompleted());
}

bool GameEntityObjectiveDesign::HasMoreFreedomInFreeMode() const
{
    return prepareChoiceType == PrepareChoiceType::FreeInFreeMode &&
        (designType == PriorityDeisgns || designType == Note);
}

bool GameEntityObjectiveDesign::HasPlayerMerchandise() const
{
    return std::ranges::any_of(DesignsByPriority(), [](const Level& level) {
        return std::ranges::any_of(
            level.merchDesign.merchRequirement.Merchandises(), Players::IsPlayerMerchandise);
    });
}

bool GameEntityObjectiveDesign::IsSourceMissionDesign() const
{
    // Asks the levels and not designType, because a level made by hand can follow a source mission
    // too.
    return std::ranges::count(DesignsByPriority(), Level::DesignType::SourceMission, &Level::designType) > 0;
}

std::shared_ptr<GameEntityObjectiveDesign> GameEntityObjectiveDesign::FindSourceMissionObjectiveDesignIn(
    StoryMissionDesign* storyMissionDesign, int myDesignIndex) const
{
    const auto& [type, indexAhead, index] = sourceMissionDesign;
    if (!storyMissionDesign || index < 0)
        return nullptr;
    // For a sibling, design 3 with 1 ahead looks at child 2.
    MissionDesign* source = type == SourceMissionDesign::SourceType::ParentStoryMission
        ? storyMissionDesign
        : storyMissionDesign->GetChildDesignAt(myDesignIndex - indexAhead);
    if (!source)
        return nullptr;
    GameEntityObjectiveDesigns designs = source->ObjectiveDesigns();
    // The dynamic key objectives of a card are numbered after its own designs: with 2 of its own,
    // index 2 is the first dynamic one. They are fetched only when the index reaches that far.
    if (auto* card = source->As<StoryMissionDesign>(); card && index >= std::ssize(designs))
        std::ranges::move(
            card->GetDynamicKeyObjectiveDesigns(TempGameData::CurrentStory()), std::back_inserter(designs));
    return index < std::ssize(designs) ? designs[index] : nullptr;
}

const LocalizedText& GameEntityObjectiveDesign::Hint() const
{
    const NoteHashtag* role = SoleRequiredStoryHashtag();
    // The title of a role takes precedence over the design's own hint.
    return role ? role->title : hint;
}

std::string GameEntityObjectiveDesign::FindTitle() const
{
    if (NoteHashtag* role = SoleRequiredStoryHashtag()) {
        ScoredObjectives cast;
        // Looks only at props that have the role's hashtag now, not at the merchandise that might
        // be cast for it.
        Level::OfHashtag(role).FillAllValidObjectives(cast, 1);
        if (cast.empty())
            return role->Title();
        // The highest score wins, and at a tie the first one found.
        return FormatEntityTitle(
            std::ranges::max(cast, {}, &ScoredObjective::score).objective->instance->Title());
    }
    const ScoredObjectives found = CreateAllValidObjectives();
    // A prop is named only if it is the sole candidate. With several or none, the text falls back
    // to the merchandise of the first level.
    if (const GameEntity* only = found.size() == 1 ? found[0].objective->AchieverEntity() : nullptr)
        return FormatEntityTitle(only->Title());
    const Levels& levels = DesignsByPriority();
    const bool namesMerchandise = !levels.empty() && !levels[0].merchDesign.merchRequirement.IsEmpty();
    return FormatEntityTitle(
        namesMerchandise ? levels[0].merchDesign.merchRequirement.ToStringForStory() : "");
}

std::string GameEntityObjectiveDesign::ToStringForStory() const
{
    const std::string title = FindTitle();
    // Needed where there is no hint: FormatEntityTitle fills the gap only inside a hint and
    // otherwise returns an empty title as it is.
    return title.empty() ? "___" : title;
}

std::string GameEntityObjectiveDesign::FormatEntityTitle(const std::string& entityTitle) const
{
    return Hint().ToString().empty() ? entityTitle
                                     : Filled(Hint(), entityTitle.empty() ? "___" : entityTitle);
}

void GameEntityObjectiveDesign::OnBeforeSerialize()
{
    // Clears the fields that the chosen type doesn't use, so that leftovers of another type aren't
    // saved.
    if (designType != Note)
        noteHashtag = nullptr;
    if (designType == PriorityDeisgns || designType == SourceMission)
        merchChoices = {};
    // Only a design with levels made by hand keeps its hint here.
    if (designType != PriorityDeisgns) {
        designsByPriority.clear();
        hint = {};
    }
}

}
