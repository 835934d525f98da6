/*
 * Turns what happens in play into medal points. Listen hooks the handlers to the director, the
 * players, the prop placer, the messages and the mission preparer, and unhooks them again. Some
 * handlers pass the event on to lists of rules, which decide about their own medals; others keep
 * running counts here and hand them to medals directly. Counts for one sleep or one event start
 * again at zero, while the medals keep the best result reached.
 */
#include "game/medals/MedalsUpdaterInGame.h"
#include "engine/physics/Rigidbody.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/decoration/tools/DecoMoveTool.h"
#include "game/decoration/tools/DecoToolInteractions.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/flow/GameDirector.h"
#include "game/flow/TempGameData.h"
#include "game/hashtags/gifts/TreasureHashtagFunc.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/player/PlayerMessage.h"
#include "game/player/Players.h"
#include "game/player/body/PlayerBody.h"
#include "game/player/hands/PlayerObjectsPicker.h"
#include "game/player/limbs/PlayerFeetController.h"
#include "game/player/vitals/PlayerEnergy.h"
#include "game/props/ChangeRoomTrigger.h"
#include "game/stories/Story.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/records/StoryPlayRecord.h"
#include "game/stories/records/StoryPlayRecordStorage.h"

namespace game {

using Self = MedalsUpdaterInGame;

// Empty if the player, the body or the head is missing, so callers need only test the result.
static std::optional<Vec3> HeadPositionOf(const Player* player)
{
    const PlayerBody* body = player ? player->Body() : nullptr;
    if (!body || !body->headRigidbody)
        return {};
    return body->headRigidbody->Position();
}

void MedalsUpdaterInGame::OnEnable()
{
    Listen(true);
    // Gives the first physics step something to compare with.
    lastPlayerHeadPosition = HeadPositionOf(Player::Instance());
}

// Adding and removing share this one list, so that what is hooked up is also what gets unhooked. A
// new event belongs here, not in OnEnable.
void MedalsUpdaterInGame::Listen(bool listens)
{
    const auto change = [&](auto& event, auto handler) {
        listens ? event.Add(this, handler) : event.Remove(this, handler);
    };
    if (const GameDirector* director = GameDirector::Instance())
        change(director->FiniteStateMachine().StateChange, &Self::OnDirectorStateChanged);
    for (const Ref<Player>& player : Players::Instances()) {
        if (!player)
            continue;
        if (PlayerObjectsPicker* hands = player->ObjectsPicker())
            change(hands->Picked, &Self::OnPicked);
        if (PlayerFeetController* feet = player->FeetController())
            change(feet->KickHitFxSpawned, &Self::OnKicked);
        // Energy may lack this value, so it is tested apart from the energy itself.
        if (const PlayerEnergy* energy = player->Energy(); energy && energy->isExhausted)
            change(energy->isExhausted->ValueAsFloatChanged, &Self::OnExhaustedChanged);
    }
    if (PropPlacer* placer = PropPlacer::Instance())
        change(placer->PlaceCompleted, &Self::HandlePropPlaceCompleted);
    ListenToMessages(listens);
    if (GameMissionPreparer* preparer = GameMissionPreparer::InScene())
        change(preparer->onPlaceNoteHashtagFinished, &Self::OnRoleCast);
}

void MedalsUpdaterInGame::ListenToMessages(bool listens)
{
    for (MessageCountMedalUpdater& rule : messageCountMedalUpdaters)
        listens ? rule.AddMessageListener(*object) : rule.RemoveMessageListener();
    // Picks the function once, so each message below is named a single time for both directions. A
    // listener is given as this object plus a method, the same pair when adding and when removing.
    const auto change = listens ? &Messenger::AddListener : &Messenger::RemoveListener;
    change(PlayerMessage::Teleported, {this, &Self::OnTeleported});
    change(TreasureHashtagFunc::MessageTreasureSpawned, {this, &Self::OnTreasureSpawned});
    change(TreasureHashtagFunc::MessageTreasureCollected, {this, &Self::OnTreasureCollected});
    change(ChangeRoomTrigger::MessageChangeRoom, {this, &Self::OnChangeRoom});
    // This message is optional; without it, OnMissionWinResultShown is not hooked up here.
    if (missionWinResultShownMessage)
        change(*missionWinResultShownMessage, {this, &Self::OnMissionWinResultShown});
    change(DecoToolInteractions::MessageInteracted, {this, &Self::OnDecoToolInteractionsInteracted});
    change(DecoMoveToolPlacer::MessagePlaced, {this, &Self::OnDecoMoveToolPlacerPlaced});
}

void MedalsUpdaterInGame::OnDirectorStateChanged(int, int)
{
    // The phase is asked of the director; the two numbers that come with the event are not used.
    const GameDirectorStateType phase = GameDirector::InstanceCurrentStateType();
    // A new mission starts its own treasure count, while the medals keep the best one so far.
    if (phase == GameDirectorStateType::DoMission)
        collectTreasureCountInSingleEvent = 0;
    if (phase == GameDirectorStateType::MissionSelect && TempGameData::CurrentStory()->Points().Time() == 0)
        for (NewHousePresetMedalsUpdater& rule : newHousePresetMedalsUpdaters)
            rule.OnNewHouseDecoFinished();
    if (phase == GameDirectorStateType::PrepareMission)
        for (MissionPropChoiceMedalUpdater& rule : missionPropChoiceMedalUpdaters)
            rule.OnMissionPrepareStarted();
    // Unlike the rules above, these hear of every change, whatever the phase.
    for (MessageCountMedalUpdater& rule : messageCountMedalUpdaters)
        rule.OnGameDirectorStateChanged();
}

void MedalsUpdaterInGame::OnPicked(PlayerObjectPicker*, GameEntity* entity)
{
    // These rules are not told which thing was picked, only that something was; the count rules
    // after them get the entity.
    for (PickPropGestureMedalUpdater& rule : pickPropGestureMedalUpdaters)
        rule.Update();
    for (PropCountMedalUpdater& rule : pickPropCountMedalUpdaters)
        rule.TryToAdd(entity);
}

void MedalsUpdaterInGame::OnKicked(
    AddForceToSenseGameEntityHitFxs*, const std::vector<Ref<GameEntity>>& entities)
{
    for (KickPropCountMedalUpdater& rule : kickPropCountMedalUpdaters)
        rule.TryToAddRange(entities);
}

void MedalsUpdaterInGame::OnChangeRoom()
{
    for (ChangeRoomMedalUpdater& rule : changeRoomMedalUpdaters)
        rule.OnRoomChanged();
}

void MedalsUpdaterInGame::OnExhaustedChanged(NumberBehaviour*, float)
{
    // Only a change that leaves the player exhausted starts a new sleep. On waking, the counts
    // stay as they are until the next one.
    if (!Player::Instance() || !Player::Instance()->IsExhausted())
        return;
    foundTreasureCountInSingleSleep = 0;
    fallHeightInSingleSleep = 0;
}

void MedalsUpdaterInGame::OnTeleported()
{
    fallHeightInSingleSleep = 0;
    // The next physics step finds no earlier position and only stores the new one; measuring
    // resumes with the step after it.
    lastPlayerHeadPosition.reset(); // Being put somewhere lower is no fall.
}

void MedalsUpdaterInGame::OnPhysicsStep()
{
    const Player* player = Player::Instance();
    // Stored on every step, even while awake, so that the first step of a sleep is compared with
    // the step just before it and not with some older place.
    const std::optional<Vec3> before = std::exchange(lastPlayerHeadPosition, HeadPositionOf(player));
    // The player needs no null test of its own: a head position was just read from it, or the
    // second test has already returned.
    if (!before || !lastPlayerHeadPosition || !player->IsExhausted() || !player->Controllable())
        return;
    const float drop = before->y - lastPlayerHeadPosition->y;
    // Rising takes nothing back. Falling 0.6, rising 0.5 and falling 0.7 adds up to 1.3, which
    // gives 1 point.
    if (drop <= 0)
        return;
    fallHeightInSingleSleep += drop;
    const int points = FloorToInt(fallHeightInSingleSleep);
    if (logInfo)
        Log::Info(this, "Sleep fall: height = {0}, points = {1}", fallHeightInSingleSleep, points);
    // The total of this sleep is passed, not the drop of this step. A medal that already has 5
    // points from an earlier sleep stays at 5 until a total goes beyond it.
    ForEachMedal(fallInSingleSleepMedals, &Medal::SetProgressPointsKeepMax, points);
}

void MedalsUpdaterInGame::OnTreasureSpawned()
{
    // The count goes up once per treasure, before the medals are gone through, so all of them get
    // the same number.
    ForEachMedal(foundTreasureInSingleSleepMedals, &Medal::SetProgressPointsKeepMax,
        ++foundTreasureCountInSingleSleep);
}

void MedalsUpdaterInGame::OnTreasureCollected()
{
    // Only treasures collected during a mission count towards the best single event. The medals
    // further down add one for each treasure, in any phase.
    if (GameDirector::InstanceCurrentStateType() == GameDirectorStateType::DoMission)
        ForEachMedal(collectTreasureInSingleEventMedals, &Medal::SetProgressPointsKeepMax,
            ++collectTreasureCountInSingleEvent);
    ForEachMedal(collectTreasureMedals, &Medal::ChangeProgressPointsBy, 1);
}

void MedalsUpdaterInGame::OnRoleCast()
{
    const GameMissionPreparer* preparer = GameMissionPreparer::InScene();
    // A preparation that was withdrawn from counts as no choice.
    if (preparer && !preparer->HasWithdrawn())
        for (MissionPropChoiceMedalUpdater& rule : missionPropChoiceMedalUpdaters)
            rule.OnMissionPrepareChoiceChosen(preparer->PreparingInfo().get());
}

void MedalsUpdaterInGame::OnMissionWinResultShown()
{
    const GameMissionController* controller = GameMissionController::Instance();
    if (!controller || !controller->Win())
        return;
    // These come before the look at the records, as they need only the win itself; the rules
    // further down need a last record.
    for (MissionPropChoiceMedalUpdater& rule : missionPropChoiceMedalUpdaters)
        rule.OnMissionWin();
    StoryPlayRecordStorage& records = TempGameData::CurrentStory()->PlayRecordStorage();
    const std::shared_ptr<StoryPlayRecord> last = records.LastRecord();
    if (logInfo)
        Log::Info(this, "Mission win and has valid last record = {0}", last != nullptr);
    if (!last)
        return;
    for (CompleteMissionMedalUpdater& rule : completeMissionMedalUpdaters)
        rule.OnMissionWinResultShown(last.get());
    for (MissionRecordsMedalUpdater& rule : missionRecordsMedalUpdaters)
        rule.OnMissionWinResultShown(&records);
}

void MedalsUpdaterInGame::HandlePropPlaceCompleted(PropPlacer* placer, PropPlacerObject*)
{
    const GameEntity* placed = placer ? placer->LastPlacedEntity() : nullptr;
    if (!placed || !placed->IsPlaceable())
        return;
    // Only rules that still need counting are gathered, so the walk over all entities is spared
    // once none is left. The pointers lead into the member list, which must not change size while
    // they are in use.
    std::vector<PropPlacedCountMedalUpdater*> rules;
    for (PropPlacedCountMedalUpdater& rule : propPlacedCountMedalUpdaters)
        if (rule.NeedToCount())
            rules.push_back(&rule);
    if (logInfo)
        Log::Info(this, "{0} is placable. Update {1} {2}", "HandlePropPlaceCompleted",
            static_cast<int>(rules.size()), "PropPlacedCountMedalUpdater");
    if (rules.empty())
        return;
    GameEntityStorage::MarkInactiveRoomsDirty(); // This frame's scan may be older than the prop.
    // Asked only after the rooms are marked, and only when some rule needs the answer. If the
    // house has not changed, the earlier counts stand.
    if (!propPlacedCountMedalUpdaterHouseChangeChecker.CheckHasChanged())
        return;

    const RoomStorage* rooms = RoomStorage::Instance();
    for (PropPlacedCountMedalUpdater* rule : rules) {
        // Each rule counts the whole house afresh instead of adding the placed prop, so props
        // since removed drop out. Its medals are updated only after the last entity, when the
        // count is complete.
        rule->Reset();
        for (const Ref<GameEntity>& entity : GameEntityStorage::All())
            if (entity && entity->IsPlaceable())
                rule->CountProp(entity, rooms ? rooms->GetRoomIndex(entity->OwnerRoom()) : -1);
        rule->UpdateMedals();
    }
}

void MedalsUpdaterInGame::OnDecoToolInteractionsInteracted(const AnyValue& data)
{
    if (logInfo)
        Log::Info(this, "{0} data = {1}", "OnDecoToolInteractionsInteracted", data);
    // The message carries its data untyped; the type asked for here must match what the sender
    // puts in.
    for (DecoInteractionMedalsUpdater& rule : decoInteractionMedalsUpdaters)
        rule.OnInteracted(data.As<DecoToolInteractions>());
}

void MedalsUpdaterInGame::OnDecoMoveToolPlacerPlaced(const AnyValue& data)
{
    if (logInfo)
        Log::Info(this, "{0} data = {1}", "OnDecoMoveToolPlacerPlaced", data);
    for (DecoMoveToolMedalsUpdater& rule : decoMoveToolMedalsUpdaters)
        rule.OnDecoMoveToolPlaced(data.As<DecoMoveToolPlacer>());
}

}
