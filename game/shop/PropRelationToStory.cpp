/*
 * Finds the mission cards of the current story that a prop would help with, and shows them as
 * spawned agents or as text. RelatedDesigns does the choosing for both: PropRelationToStory calls
 * it when enabled and at each change of its target, then hands the cut list to the spawner, while
 * PropUsesInfoSync puts the card descriptions into a format. Both need a current story once they
 * ask for cards.
 */
#include "game/shop/PropRelationToStory.h"

#include "framework/languages/TranslatedInfoSync.h"
#include "framework/motion/spawning/AgentsSpawner.h"
#include "game/entities/GameEntity.h"
#include "game/flow/TempGameData.h"
#include "game/missions/objectives/GameEntityRequirement.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/Story.h"
#include "game/stories/StoryTextFormatter.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignPlayHistory.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"

namespace game {

std::vector<Ref<StoryMissionDesign>> PropRelationToStory::RelatedDesigns(
    const MerchandiseOrGameEntity& prop, RelationType relationType, bool onlyUnplayed)
{
    Story* story = TempGameData::CurrentStory();
    const StoryMissionDesignStorage* deck = story->MissionDesignStorage();
    if (!deck || prop.IsEmpty())
        return {};
    std::vector<Ref<StoryMissionDesign>> related;
    for (StoryMissionDesign* design : deck->missionDesigns) {
        if (!design || !design->locker.GetIsUnlockedInStory(story) || !design->BasicRequirement())
            continue;
        if (onlyUnplayed && design->GetPlayHistoryOfStory(story)->Count() > 0)
            continue;
        const GameEntityRequirement& requirement = *design->BasicRequirement();
        const bool mustUnlock = relationType == RelationType::MakeMissionPlayable;
        const bool isLacking = mustUnlock && !requirement.HasMetForHouse();
        // For MakeMissionPlayable a card goes on to the prop test if the house doesn't meet its
        // requirement yet, or if it does but the card still isn't playable. For CanBeUsedInMission
        // the prop test alone decides.
        if ((isLacking || !mustUnlock || !design->Playable()) &&
            requirement.CanPropHelpToMeet(&prop, isLacking))
            related.push_back(design);
    }
    return related;
}

Ref<Merchandise> PropRelationToStory::Actor(Of<Merchandise>) const { return TargetMerchandise(); }

void PropRelationToStory::UpdateRelation()
{
    if (!relatedMissionDesignAgentsSpawner)
        return;
    std::vector designs = RelatedDesigns(target, relationType, onlyUnplayed);
    for (const StoryMissionDesign* design : designs)
        if (logInfo)
            Log::Info(this, "{0} is related ({1}) to mission design: {2}", target, relationType, design);
    // A negative count is raised to 0 before it turns unsigned, where -1 would be huge. With 5
    // cards and a count of 3 the first 3 stay; the log above, if on, has told all 5.
    designs.resize(std::min<size_t>(designs.size(), std::max(maxMissionDesignsCount, 0)));
    relatedMissionDesignAgentsSpawner->Spawn<StoryMissionDesign>(designs);
}

void PropRelationToStory::SetTargetOnNextFrame(GameEntity* entity)
{
    StartRoutine("SetTargetLater", SetTargetLater(entity));
}

// Takes the Ref by value, since the coroutine must hold it over the wait for the next frame.
Routine PropRelationToStory::SetTargetLater(Ref<GameEntity> entity)
{
    co_await NextFrame();
    target.GameEntity(entity);
}

void PropRelationToStory::OnEnable()
{
    UpdateRelation();
    targetChanges = target.Changed.Add([this](MerchandiseOrGameEntity*) { UpdateRelation(); });
}

/// Says what a thing is called, and which cards it would be good for.
class PropUsesInfoSync : public TranslatedInfoSync<Merchandise>
{
public:
    std::vector<LocalizedText> formats; ///< By the number of cards told; {0} is the thing.
    StringEvent text;

    void SyncInfo() override
    {
        if (!actor || formats.empty())
            return text.Raise(std::string());
        MerchandiseOrGameEntity thing;
        thing.Merchandise(actor);
        auto uses = PropRelationToStory::RelatedDesigns(
            thing, PropRelationToStory::RelationType::CanBeUsedInMission, true);
        // The format is picked by the number of cards, so 3 formats allow 0 to 2 cards. The check
        // for empty formats above keeps size() - 1 from wrapping around.
        uses.resize(std::min(uses.size(), formats.size() - 1));
        std::vector<FormatArgument> names{actor->BaseTitle()};
        for (const StoryMissionDesign* card : uses)
            names.emplace_back(StoryTextFormatter::Format(card->Description(), "", 0, false));
        text.Raise(Strings::Format(formats[uses.size()].ToString(), names));
    }

    DESCRIBE(PropUsesInfoSync, TranslatedInfoSync, (formats, text))
};

}
