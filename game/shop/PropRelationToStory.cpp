#include "game/shop/PropRelationToStory.h"

#include "framework/Logging.h"
#include "framework/motion/spawning/AgentsSpawner.h"
#include "game/entities/GameEntity.h"
#include "game/flow/TempGameData.h"
#include "game/missions/objectives/GameEntityRequirement.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/Story.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/designs/StoryMissionDesignStorage.h"

namespace game {

std::vector<Ref<StoryMissionDesign>> PropRelationToStory::RelatedDesigns(
    const MerchandiseOrGameEntity& prop, RelationType relationType)
{
    Story* story = TempGameData::CurrentStory();
    const StoryMissionDesignStorage* deck = story->MissionDesignStorage();
    if (!deck || prop.IsEmpty())
        return {};
    std::vector<Ref<StoryMissionDesign>> related;
    for (StoryMissionDesign* design : deck->missionDesigns) {
        if (!design || !design->locker.GetIsUnlockedInStory(story) || !design->BasicRequirement())
            continue;
        const GameEntityRequirement& requirement = *design->BasicRequirement();
        const bool mustUnlock = relationType == RelationType::MakeMissionPlayable;
        const bool isLacking = mustUnlock && !requirement.HasMetForHouse();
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
    std::vector designs = RelatedDesigns(target, relationType);
    for (const StoryMissionDesign* design : designs)
        LogDetail(this, "{0} is related ({1}) to mission design: {2}", target, relationType, design);
    designs.resize(std::min<size_t>(designs.size(), std::max(maxMissionDesignsCount, 0)));
    relatedMissionDesignAgentsSpawner->Spawn<StoryMissionDesign>(designs);
}

void PropRelationToStory::SetTargetOnNextFrame(GameEntity* entity)
{
    StartRoutine("SetTargetLater", SetTargetLater(entity));
}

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

}
