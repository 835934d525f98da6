/*
 * Carries out one thing that the story does to props: it finds the props that its sources mean,
 * does the deed through the action of its design, and turns to the rooms where it shows. DoAction
 * looks before and after the deed, DoFromAfar is the deed alone and ShowOutcome the look alone, so
 * that a hurried caller can put off the look. They share lastResult, which the deed fills and the
 * look reads. The descriptions put the same sources into words, from the records of a design or
 * from the props of a running mission.
 */
#include "game/stories/actings/StoryMissionAction.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/house/rooms/RoomTransitionEffect.h"
#include "game/missions/objectives/GameEntityObjectiveDesign.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/shop/merchandise/MerchandiseOrGameEntity.h"
#include "game/stories/actings/StoryMissionActingsController.h"
#include "game/stories/play/StoryMission.h"

namespace game {

namespace {

using Record = std::shared_ptr<GameEntityObjectiveDesignRecord>;

// How long the view rests on a room after changing to it, in the unit of Time::Now.
constexpr float lookAroundTime = 1;

Record RecordOf(const MerchandiseOrGameEntity& achiever)
{
    // An empty achiever still gets a record, only one with nothing in it, so that lists of records
    // keep a place for it.
    return std::make_shared<GameEntityObjectiveDesignRecord>(
        achiever.IsEmpty() ? nullptr : std::make_shared<MerchandiseOrGameEntity>(achiever), nullptr);
}

/// With the part that it plays in the mission, if it has one.
Record RecordOf(GameEntity* entity, const StoryMission* mission)
{
    // The first objective achieved by this very entity wins.
    if (entity && mission)
        for (const auto& objective : mission->KeyObjectives())
            if (objective && objective->AchieverEntity() == entity)
                return std::make_shared<GameEntityObjectiveDesignRecord>(objective);
    // With one argument this is the overload above, reached by converting the pointer to a
    // MerchandiseOrGameEntity.
    return RecordOf(entity);
}

// Takes Refs by value, since it sleeps and can't rely on what its caller holds. It ends at once,
// without the look around, if the entity has no room or its room is the current one.
Routine BringIntoView(Ref<GameEntity> entity, Ref<StoryMission> mission)
{
    Room* room = entity ? entity->OwnerRoom() : nullptr;
    const Ref<RoomStorage> rooms = RoomStorage::Instance();
    if (!room || !rooms || room == rooms->CurrentRoom())
        co_return;
    // Must come before StartRoom, so that this change of room already uses it.
    RoomTransitionEffect::SetEffectType(RoomTransitionEffectType::Fast);
    rooms->StartRoom(room);
    // A skip doesn't shorten the change itself, only the look afterwards. The storage is checked
    // again on each turn, as it may be gone by then.
    co_await While([&] { return rooms && rooms->IsChangingRoom(); });
    const float end = Time::Now() + lookAroundTime;
    co_await While(
        [&] { return Time::Now() < end && !(mission && mission->ActingsController()->IsWaitSkipped()); });
}

}

GameEntity* StoryMissionActionEntitySource::GetGameEntity(StoryMission* storyMission) const
{
    // The index isn't checked here but left to KeyAchieverAt.
    if (sourceType == SourceType::KeyObjective)
        return storyMission ? storyMission->KeyAchieverAt(keyObjectiveIndex) : nullptr;
    if (!merchandise)
        return nullptr;
    // The search answers from the last scan, which may be older than the prop.
    GameEntityStorage::All();
    return GameEntityStorage::FindByMerchandise(merchandise, true);
}

Record StoryMissionActionEntitySource::GetObjectiveDesignRecordIn(
    const GameEntityObjectiveDesignRecords& keyObjectiveDesignRecords) const
{
    if (sourceType == SourceType::Merchandise)
        return RecordOf(merchandise.Get());
    // With three records, indices 0 to 2 can hit. An index of -1 or 3, or a null entry, gives an
    // empty record instead of null, so callers can add the result to their list unchecked.
    const bool isThere = keyObjectiveIndex >= 0 &&
        keyObjectiveIndex < std::ssize(keyObjectiveDesignRecords) &&
        keyObjectiveDesignRecords[keyObjectiveIndex];
    return isThere ? keyObjectiveDesignRecords[keyObjectiveIndex] : RecordOf(MerchandiseOrGameEntity());
}

std::string StoryMissionActionEntitySource::ToString() const
{
    if (sourceType == SourceType::KeyObjective)
        return Strings::Format("k{0}", keyObjectiveIndex);
    return merchandise ? merchandise->Name() : "null";
}

void StoryMissionActionEntitySource::OnBeforeSerialize()
{
    // A prop chosen before the source was switched to a key objective would otherwise be saved
    // along, though nothing reads it any more.
    if (sourceType != SourceType::KeyObjective || !merchandise)
        return;
    merchandise = nullptr;
    Log::Info({}, "Auto clear {0}: {1}", "merchandise", merchandise);
}

std::vector<Ref<Merchandise>> StoryMissionAction::AllMerchandisesMayGive() const
{
    return actionDesign.AllMerchandisesMayGive();
}

std::vector<Ref<GameEntity>> StoryMissionAction::GetTargetGameEntitiesFromMission(
    StoryMission* storyMission) const
{
    // What isn't found stays in the list as null, because the place tells the target from its
    // options. If the first of two sources finds nothing, the second doesn't move up to become the
    // target.
    std::vector<Ref<GameEntity>> entities;
    for (const StoryMissionActionEntitySource& source : entitySources)
        entities.push_back(source.GetGameEntity(storyMission));
    return entities;
}

bool StoryMissionAction::CanDoTo(StoryMission* storyMission)
{
    GameEntity* target = nullptr;
    GameEntityAction::Entities options;
    GameEntityAction::GetActionParamsFromEntityList(
        GetTargetGameEntitiesFromMission(storyMission), target, options);
    return Action() && Action()->CanDoTo(target, options);
}

Routine StoryMissionAction::DoAction(Ref<StoryMission> storyMission)
{
    // Cleared first for two reasons: without an action no old result remains, and ShowOutcome,
    // finding nothing made, goes to the room of the target before the deed.
    lastResult = {};
    if (!Action())
        co_return;
    co_await ShowOutcome(storyMission);
    DoFromAfar(storyMission);
    // A copy, since the loop sleeps between props. Props in the room already in view cost no time.
    const GameEntityAction::Entities made = lastResult.newGameEntities;
    for (size_t i = 0; i < made.size(); ++i)
        co_await BringIntoView(made[i], storyMission);
}

// Serves both before a deed, when there is no result and the target is shown, and after a hurried
// one, when the last prop made comes first. A Teleport with two targets shows the second, at index
// 1; with a single target it shows that one.
Routine StoryMissionAction::ShowOutcome(Ref<StoryMission> storyMission)
{
    const GameEntityAction::Entities targets = GetTargetGameEntitiesFromMission(storyMission);
    // What is sent to another thing is seen where it arrives.
    const bool isSent =
        ActionDesignType() == GameEntityActionDesign::ActionType::Teleport && targets.size() > 1;
    const GameEntityAction::Entities& made = lastResult.newGameEntities;
    const Ref<GameEntity> target = targets.empty() ? nullptr : targets[isSent ? 1 : 0];
    co_await BringIntoView(made.empty() ? target : made.back(), storyMission);
}

void StoryMissionAction::DoFromAfar(StoryMission* storyMission)
{
    if (!Action())
        return;
    GameEntity* target = nullptr;
    GameEntityAction::Entities options;
    // The targets are looked up again at the moment of the deed, as they may have changed while
    // DoAction was showing the room.
    GameEntityAction::GetActionParamsFromEntityList(
        GetTargetGameEntitiesFromMission(storyMission), target, options);
    lastResult = Action()->DoTo(target, options);
    const auto& hints = lastResult.hintsForNewGameEntities;
    // Hints belong to props by index. With three props and two hints, the third gets an empty
    // text. Without a mission the deed is still done, but no objective is added.
    for (size_t i = 0; i < lastResult.newGameEntities.size(); ++i)
        if (GameEntity* made = lastResult.newGameEntities[i]; made && storyMission)
            storyMission->AddOtherKeyObjective(
                std::make_shared<GameEntityObjective>(made, i < hints.size() ? hints[i] : LocalizedText()));
}

std::string StoryMissionAction::GetDescriptionFor(
    const GameEntityObjectiveDesignRecords& keyObjectiveDesignRecords, bool formatTextParams)
{
    if (doMethod != DoMethod::Normal || !Action())
        return {};
    GameEntityObjectiveDesignRecords records;
    for (const StoryMissionActionEntitySource& source : entitySources)
        records.push_back(source.GetObjectiveDesignRecordIn(keyObjectiveDesignRecords));
    return Action()->GetDescriptionFor(records, formatTextParams);
}

std::string StoryMissionAction::GetDescriptionFor(StoryMission* storyMission, bool formatTextParams)
{
    if (doMethod != DoMethod::Normal || !Action())
        return {};
    // One record for each source, in the same order, so the target stays in front. Here they come
    // from the props themselves, with their objectives where they have one.
    GameEntityObjectiveDesignRecords records;
    for (GameEntity* entity : GetTargetGameEntitiesFromMission(storyMission))
        records.push_back(RecordOf(entity, storyMission));
    return Action()->GetDescriptionFor(records, formatTextParams);
}

std::shared_ptr<GameEntityObjectiveDesign> StoryMissionAction::GetDynamicKeyObjectiveDesign()
{
    auto& design = cachedDynamicKeyObjectiveDesign;
    switch (ActionDesignType()) {
    case GameEntityActionDesign::ActionType::GiveMerchandise:
        // Built again only when the merchandise has changed, so that asking repeatedly gives the
        // same object.
        if (!design || MerchandiseToGive() != cachedDynamicKeyObjectiveDesignMerchandise) {
            cachedDynamicKeyObjectiveDesignMerchandise = MerchandiseToGive();
            design = std::make_shared<GameEntityObjectiveDesign>(MerchandiseToGive(), HintOfActionDesign());
        }
        return design;
    case GameEntityActionDesign::ActionType::Duplicate:
        if (!design)
            design = std::make_shared<GameEntityObjectiveDesign>(
                std::make_shared<GameEntityObjective>(), HintOfActionDesign());
        return design;
    default:
        return nullptr;
    }
}

std::string StoryMissionAction::ToString() const
{
    // Brackets mark off the sources only where there are several.
    return Strings::Format(entitySources.size() > 1 ? "[{0}] {1}" : "{0} {1}", entitySources, actionDesign);
}

}
