/*
 * Judges whether a prop or the player is in a given room, and sets up such missions from a design.
 * Progress is all or nothing and is read from RoomStorage, which also gives the design the number
 * of rooms to choose from. Given a list of earlier missions, CheckConfliction looks first for
 * another room asked of the same thing, then for place, pick and offset missions that would tie it
 * to another room. The player counts as one thing, whichever of his parts an objective names. Room
 * indices start at 0 in the code and at 1 in the texts.
 */
#include "game/entities/GameEntity.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/missions/Wording.h"
#include "game/missions/kinds/MissionOffsetBetween.h"
#include "game/missions/kinds/MissionPickObject.h"
#include "game/missions/kinds/MissionPlaceObject.h"
#include "game/missions/objectives/GameEntityObjectiveDesign.h"
#include "game/player/Players.h"

namespace game {

namespace {

using Objective = std::shared_ptr<GameEntityObjective>;

// It goes by the achiever of the moment, so an objective that is null or has no achiever is not
// the player's.
bool IsOfPlayer(const Objective& objective)
{
    const GameEntity* achiever = AchieverOf(objective);
    return achiever && Players::IsPlayerEntity(achiever);
}

}

/// Asks to bring a prop into a room, or to go there.
class MissionInRoom : public Mission
{
public:
    Objective objective = NewObjective();
    int roomIndex = 0;
    // {1} is the room's number.
    LocalizedText defaultDescriptionFormat;
    LocalizedText playerEntityDescriptionFormat;
    bool logInfo = false;

    bool ObjectiveIsPlayerEntity() const { return IsOfPlayer(objective); }
    const LocalizedText& GetDescriptionFormat(bool objectiveIsPlayerEntity) const
    {
        return objectiveIsPlayerEntity ? playerEntityDescriptionFormat : defaultDescriptionFormat;
    }
    // Both texts become the same, so the wording no longer depends on whose entity the objective
    // names.
    void OverrideDescriptionFormat(const LocalizedText& text)
    {
        defaultDescriptionFormat = playerEntityDescriptionFormat = text;
    }

    bool IsAccumulativeProgress() const override { return false; }
    std::string Description() const override
    {
        return Filled(GetDescriptionFormat(ObjectiveIsPlayerEntity()), TitleOf(objective), roomIndex + 1);
    }
    std::vector<LocalizedText> GetAllLocalizedTexts() const override
    {
        return {defaultDescriptionFormat, playerEntityDescriptionFormat};
    }

protected:
    float CalculateMissionCompleteProgress() override;
    GameEntityObjectives GetObjectives() const override { return {objective}; }
    bool CheckConfliction(const List& prevMissions) override;

private:
    /// Whether that prop is wherever this mission's prop is: it is the same, or both are parts of him.
    bool GoesAlong(const Objective& other) const
    {
        return ObjectiveIsPlayerEntity() ? IsOfPlayer(other) : NameOneProp(objective, other);
    }
    template<class Test>
    const MissionInRoom* FindForOtherRoom(const List& missions, const Test& isAbout) const
    {
        // Missions for the same room are passed over, since one prop can satisfy them together.
        return FindMission<MissionInRoom>(missions, [&](const MissionInRoom& other) {
            return other.roomIndex != roomIndex && isAbout(other.objective);
        });
    }
    bool ConflictsWith(const MissionPlaceObject& place) const;
    bool ConflictsWith(const MissionPickObject& pick, const List& prevMissions) const;
    bool ConflictsWith(const MissionOffsetBetween& offset, const List& prevMissions) const;

    DESCRIBE(MissionInRoom, Mission,
        (objective, roomIndex, defaultDescriptionFormat, playerEntityDescriptionFormat, logInfo),
        (ObjectiveIsPlayerEntity))
};

float MissionInRoom::CalculateMissionCompleteProgress()
{
    const RoomStorage* house = RoomStorage::Instance();
    // Where there is nothing to measure, the mission counts as complete: in a house of 3 rooms, a
    // roomIndex of -1 or 3 gives 1.
    if (!house || !objective || roomIndex < 0 || roomIndex >= std::ssize(house->Rooms()))
        return 1;
    // The comparison turns into 1 or 0. For the player the house's current room decides, not the
    // room that owns his entity.
    if (ObjectiveIsPlayerEntity())
        return house->CurrentRoomIndex() == roomIndex;
    GameEntity* target = objective->AchieverEntity();
    // An objective without an achiever, or a prop in no room, gives 0, whereas a missing objective
    // gave 1 above.
    return target && target->OwnerRoom() && house->GetRoomIndex(target->OwnerRoom()) == roomIndex;
}

bool MissionInRoom::CheckConfliction(const List& prevMissions)
{
    // The direct clash needs no third mission: the same prop is asked into room 1 here and into
    // room 2 there.
    if (const auto* rival =
            FindForOtherRoom(prevMissions, [this](const Objective& other) { return GoesAlong(other); }))
    {
        if (logInfo)
            Log::Info(this, "{0} conflict with prev {1} {2}: different {3} = {4}", *this, "MissionInRoom",
                rival, "roomIndex", roomIndex);
        return true;
    }
    // For pick and offset missions the clash comes from a further MissionInRoom in the list, so
    // these overloads need the whole list and not just the mission found.
    auto conflictsGivenOthers = [&](const auto& prev) { return ConflictsWith(prev, prevMissions); };
    return FindMission<MissionPlaceObject>(
               prevMissions, [this](const auto& prev) { return ConflictsWith(prev); }) ||
        FindMission<MissionPickObject>(prevMissions, conflictsGivenOthers) ||
        FindMission<MissionOffsetBetween>(prevMissions, conflictsGivenOthers);
}

// A prop can't be in room 1 and also be placed at a destination in room 2.
bool MissionInRoom::ConflictsWith(const MissionPlaceObject& place) const
{
    const RoomStorage* house = RoomStorage::Instance();
    const Room* room = house && place.Destination() ? Room::FindOwnerRoom(place.Destination()) : nullptr;
    // The order matters: room is only set if there is a house, so the house can be used once room
    // has been tested. A destination in no room, or in this mission's own room, is no conflict.
    if (!room || house->GetRoomIndex(room) == roomIndex || !GoesAlong(place.placeObjective))
        return false;
    if (logInfo)
        Log::Info(this,
            ObjectiveIsPlayerEntity()
                ? "{0} conflict with prev {1} {2}: dest in different room {3} && both target player entities "
                  "{4}, {5}"
                : "{0} conflict with prev {1} {2}: dest in different room {3} && same objectives: {4}",
            *this, "MissionPlaceObject", place, room, objective, place.placeObjective);
    return true;
}

// Picking a prop takes the player to it, so both must be in one room. It works both ways: this
// mission sends the player to room 1 while an earlier one wants the picked prop in room 2, or this
// mission wants the picked prop in room 1 while an earlier one sends the player to room 2.
bool MissionInRoom::ConflictsWith(const MissionPickObject& pick, const List& prevMissions) const
{
    const MissionInRoom* rival = FindForOtherRoom(prevMissions, [&](const Objective& other) {
        return ObjectiveIsPlayerEntity() ? NameOneProp(other, pick.pickObjective)
                                         : NameOneProp(objective, pick.pickObjective) && IsOfPlayer(other);
    });
    if (logInfo && rival)
        Log::Info(this,
            "{0} conflict with prev Pick & InRoom mission {1} {2}: player has to be in different room {3}",
            *this, pick, rival, rival->roomIndex);
    return rival;
}

// The two ends of an offset are taken to need the same room, so an earlier mission that wants the
// other end in a different room is a conflict.
bool MissionInRoom::ConflictsWith(const MissionOffsetBetween& offset, const List& prevMissions) const
{
    const bool isX = GoesAlong(offset.xTarget.objective), isY = GoesAlong(offset.yTarget.objective);
    // If neither end is this mission's prop, the offset doesn't concern it; if both are, no other
    // end is left to be elsewhere.
    if (isX == isY)
        return false;
    const Objective& otherEnd = isX ? offset.yTarget.objective : offset.xTarget.objective;
    const MissionInRoom* rival =
        FindForOtherRoom(prevMissions, [&](const Objective& other) { return NameOneProp(other, otherEnd); });
    if (logInfo && rival)
        Log::Info(this,
            "{0} conflict with prev Offset & InRoom mission {1} {2}: {3} has to be in different room {4}",
            *this, offset, rival, otherEnd, rival->roomIndex);
    return rival;
}

class MissionInRoomDesign : public MissionKindDesign<MissionInRoom>
{
public:
    std::shared_ptr<GameEntityObjectiveDesign> objectiveDesign = NewObjectiveDesign();
    bool autoChooseRoom = false; ///< Any that the prop is not in.
    int roomIndex = 0;
    LocalizedText autoRoomDescription;
    LocalizedText autoRoomPlayerEntityDescription;
    LocalizedText overrideDescriptionFormat;

    // The base is constructed before these fields, so it may only keep their addresses here and
    // must not read through them yet.
    MissionInRoomDesign() : MissionKindDesign(&overrideDescriptionFormat, {&objectiveDesign}) {}

    bool ObjectiveDesignIsPlayerEntity() const
    {
        return objectiveDesign && objectiveDesign->HasPlayerMerchandise();
    }
    std::vector<std::string> GetBonusToStringForStoryTextParams() const override
    {
        // An automatic room is chosen only when a mission is set up, so the story text gets a
        // placeholder instead of a number.
        return {autoChooseRoom ? "_" : ToText(roomIndex + 1)};
    }

    void OnBeforeSerialize()
    {
        // Switching the automatic choice off and then serializing loses both of its texts.
        if (!autoChooseRoom)
            autoRoomDescription = autoRoomPlayerEntityDescription = {};
    }

protected:
    const LocalizedText& DefaultFormat(const MissionInRoom& kind) const override
    {
        // The validity of autoRoomDescription decides for both automatic texts; the player's own
        // one is not tested.
        if (autoChooseRoom && autoRoomDescription.IsValid())
            return ObjectiveDesignIsPlayerEntity() ? autoRoomPlayerEntityDescription : autoRoomDescription;
        return kind.GetDescriptionFormat(ObjectiveDesignIsPlayerEntity());
    }
    void SetupMissionByDesignChoice(
        MissionInRoom& mission, const MissionDesignChoice& choice, bool forDesignTest) override
    {
        const Objective objective = ChosenObjective(mission, choice);
        if (!objective)
            return;
        if (overrideDescriptionFormat.IsValid())
            mission.OverrideDescriptionFormat(overrideDescriptionFormat);
        // The objective is tied to its mission before its achiever is asked for, as the choice of
        // room depends on that achiever.
        objective->InitializeByMission(&mission);
        // A design test passes no target, so an automatic choice then draws from all rooms and not
        // just from the others.
        mission.roomIndex = ChooseRoom(forDesignTest ? nullptr : objective->AchieverEntity());
        mission.objective = objective;
    }

private:
    int ChooseRoom(GameEntity* target) const
    {
        const RoomStorage* house = RoomStorage::Instance();
        const int count = house ? static_cast<int>(house->Rooms().size()) : 0;
        // This also keeps the code below from clamping to a negative maximum or dividing by 0.
        if (count <= 1)
            return 0;
        if (!autoChooseRoom)
            return Clamp(roomIndex, 0, count - 1);
        const int present = target ? house->GetRoomIndex(target->OwnerRoom()) : -1;
        if (present < 0)
            return Random::Range(0, count);
        // Stepping on by at least 1 and less than count can't come back to the present room. With
        // 4 rooms and the prop in room 2, steps of 1, 2 and 3 lead to rooms 3, 0 and 1.
        const int other = (present + Random::Range(1, count)) % count;
        if (logInfo)
            Log::Info(this, "Auto choose room index = {0}. Ref = {1} (Room = {2})", other, target,
                target->OwnerRoom());
        return other;
    }

    DESCRIBE(MissionInRoomDesign, MissionKindDesign,
        (objectiveDesign, autoChooseRoom, roomIndex, autoRoomDescription, autoRoomPlayerEntityDescription,
            overrideDescriptionFormat),
        (ObjectiveDesignIsPlayerEntity))
};

}
