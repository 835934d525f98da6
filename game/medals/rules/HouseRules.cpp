/*
 * Turns what stands in the house, and what is done with the decorating tools, into points. A count
 * of placed props goes in a fixed order: NeedToCount, then Reset, then CountProp for each prop
 * with the index of its room, and UpdateMedals last with the total. The other three rules answer
 * single events and carry nothing from one to the next.
 */
#include "game/medals/rules/HouseRules.h"
#include "game/decoration/tools/DecoMoveTool.h"
#include "game/decoration/tools/DecoToolInteractions.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/flow/TempGameData.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/shop/merchandise/MerchandiseGroup.h"
#include "game/stories/Story.h"

namespace game {

// Compares with the figures of the last call and then replaces them, so a change is reported once.
// With 5 active and 8 in all stored, finding 4 and 8 gives true; asked again at once, it gives
// false. The stored values begin as 0, 0 and null, so the first call reports a change as soon as
// there is an entity or a room.
bool PropPlacedCountMedalUpdater::HouseChangeChecker::CheckHasChanged()
{
    const int active = static_cast<int>(GameEntityStorage::ActiveAll().size());
    const int all = static_cast<int>(GameEntityStorage::All().size());
    const Ref<Room> room = RoomStorage::CurrentRoomInScene();
    const bool hasChanged = active != activeEntitiesCount || all != allEntitiesCount || room != currentRoom;
    if (logInfo)
        Log::Info({},
            "house changed = {0}: activeEntitiesCount {1}/{2}, allEntitiesCount {3}/{4}, currentRoom {5}/{6}",
            hasChanged, active, activeEntitiesCount, all, allEntitiesCount, room, currentRoom);
    // Stored after the log, which prints the new figures beside the old ones.
    activeEntitiesCount = active;
    allEntitiesCount = all;
    currentRoom = room;
    return hasChanged;
}

void PropPlacedCountMedalUpdater::Reset()
{
    const EnumIdMerchGroupDict* groups = EnumIdMerchGroupDict::Instance();
    propCounter = 0;
    // Looked up afresh for each count. Without the dictionary both groups are null, and a null
    // group filters nothing, so placeable props of any merchandise then count.
    validMerchGroup = groups ? groups->Find(validMerchGroupId) : nullptr;
    invalidMerchGroup = groups ? groups->Find(invalidMerchGroupId) : nullptr;
    if (logInfo)
        Log::Info({}, "{0}, merch group = {1}", "Reset", validMerchGroup);
}

void PropPlacedCountMedalUpdater::CountProp(GameEntity* entity, int roomIndex)
{
    if (!entity || !entity->IsPlaceable() ||
        !CheckValueInRange(true, roomIndexRange, roomIndex, "roomIndex") ||
        !CheckMerchGroup(validMerchGroup, entity->Merchandise(), true, "validMerchGroup"))
        return;
    // An empty group shuts nothing out. It is skipped here to spare the warning in
    // CheckMerchGroup, which is true only of the group that a prop must belong to.
    if (invalidMerchGroup && !invalidMerchGroup->AllMerchandises().empty() &&
        !CheckMerchGroup(invalidMerchGroup, entity->Merchandise(), false, "invalidMerchGroup"))
        return;
    ++propCounter;
    if (logInfo)
        Log::Info({}, "Count valid entity {0}, counter = {1}", *entity, propCounter);
}

// The flag checkContains sets the direction: true wants the merchandise in the group, false wants
// it outside. For a group of chair and lamp, a lamp passes with true and fails with false. An
// empty group has no members, so with true it fails every prop and the counter stays at 0.
bool PropPlacedCountMedalUpdater::CheckMerchGroup(const MerchandiseGroup* group, Merchandise* merchandise,
    bool checkContains, const char* propertyName) const
{
    if (!group)
        return true;
    const std::vector<Ref<Merchandise>>& members = group->AllMerchandises();
    if (members.empty())
        Log::Warning(group,
            "{0} has no merchs inside. {1} will always FAIL. "
            "如果物品组在当前故事中不适用，请优先考虑通过storyNames在标定适用的故事范围，"
            "否则物品组在其他故事中的检测结果可能会不符合设计预期。",
            *group, "CheckMerchGroup");
    if ((std::find(members.begin(), members.end(), merchandise) != members.end()) == checkContains)
        return true;
    if (logInfo)
        Log::Info({}, "Failed {0} check: {1} not in group {2}", propertyName, Ref<Merchandise>(merchandise),
            *group);
    return false;
}

void NewHousePresetMedalsUpdater::OnNewHouseDecoFinished()
{
    if (!HasLockedMedal())
        return;
    // A preset is inferred from the lack of any decorating by hand in the current story, hence the
    // negation.
    const bool usedPreset = !TempGameData::CurrentStory()->HasPlayedManualDeco();
    if (logInfo)
        Log::Info({}, "New house use preset = {0}", usedPreset);
    if (CheckFlagRequirement(usePreset, usedPreset, "usePreset"))
        MedalsChangeProgressPointsBy(1);
}

void DecoInteractionMedalsUpdater::OnInteracted(DecoToolInteractions* interactions)
{
    const Ref<DecoToolInteractions> source = interactions;
    if (logInfo)
        Log::Info({}, "{0} by {1}", "OnInteracted", source);
    if (!HasLockedMedal())
        return;
    // Without ids each poke gives a point, even on the same prop, and no detected entity is
    // needed.
    if (!pointsByUniqueIds)
        return MedalsChangeProgressPointsBy(1);
    // The prop is known only to the tool that detected it. If the source, the tool, the entity or
    // its merchandise is null, there is no id, so a warning is logged and no point given.
    const Ref<DecoToolForGameEntity> tool = source ? source->Get<DecoToolForGameEntity>() : nullptr;
    const GameEntity* poked = tool ? tool->DetectedEntity() : nullptr;
    if (poked && poked->Merchandise())
        MedalsAddProgressPointByUniqueId(poked->Merchandise()->Name());
    else
        Log::Warning(source, "Failed to get entity id from {0}", source);
}

void DecoMoveToolMedalsUpdater::OnDecoMoveToolPlaced(const DecoMoveToolPlacer* placer)
{
    if (!HasLockedMedal() || !placer || pointsSource != PointsSource::StackedEntitiesCount)
        return;
    const int count = static_cast<int>(placer->StackedEntities().size());
    if (logInfo)
        Log::Info({}, "stacked count = {0}", count);
    // The largest stack counts, not the sum: placing props with 3, 5 and then 2 things on them
    // leaves 5.
    MedalsSetProgressPointsKeepMax(count);
}

}
