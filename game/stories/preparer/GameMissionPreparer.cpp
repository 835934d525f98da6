/*
 * Casts the roles of a story mission onto props in the house, one after another, then starts the
 * mission. Prepare runs DoPrepare as a routine, which turns the design's objectives into infos and
 * hands Cast the rest of that list from each role on, so that roles still to come have a say in
 * who is left. preparingInfo is the role in hand; OnFrame reads it to step the placer between
 * candidates and rooms while Cast waits for the player. The choices gathered in chosenEntities are
 * kept from later roles, and after the start they tell which mission lines were done too early.
 */
#include "game/stories/preparer/GameMissionPreparer.h"
#include "engine/rendering/Camera.h"
#include "framework/input/Vinput.h"
#include "framework/input/VinputAction.h"
#include "framework/wiring/commands/RoutineCommandBehavior.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/decoration/tools/DecoToolAddHashtag.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityDynamicHashtagsSaveData.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/flow/GameDirector.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/NoteHashtag.h"
#include "game/hashtags/buttons/ButtonHashtagFunc.h"
#include "game/house/rooms/Room.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/house/rooms/RoomTransitionEffect.h"
#include "game/missions/actions/PropActions.h"
#include "game/missions/objectives/GameEntityObjectiveDesign.h"
#include "game/player/Players.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/actings/StoryMissionActingsController.h"
#include "game/stories/designs/StoryMissionDesign.h"
#include "game/stories/play/GameMissionController.h"
#include "game/stories/play/StoryMission.h"
#include "game/stories/preparer/GameMissionPreparerCandidatesDisplayer.h"

namespace game {

namespace {

using PrepareInfo = GameMissionPreparer::StoryHashtagPrepareInfo;

/// A role that was cast faster than this needs no pause after it.
constexpr float noticeablePlacingTime = 0.2f;

// An entity without merchandise is turned away first, or it would match a null entry in the list.
bool IsMadeOfAny(const GameEntity& entity, const std::vector<Ref<Merchandise>>& merchandises)
{
    return entity.Merchandise() &&
        std::ranges::count(merchandises, entity.Merchandise(), &Ref<Merchandise>::Get);
}

bool IsPlacing() { return PropPlacer::Instance() && PropPlacer::Instance()->IsWorking(); }

DecoToolAddHashtag* StickerOf(const GameEntity* tool)
{
    return tool ? tool->Get<DecoToolAddHashtag>().Get() : nullptr;
}

// Needs a PropPlacer in the scene, which callers check beforehand. Null when the hand is empty or
// holds something other than a sticker.
DecoToolAddHashtag* StickerInHand()
{
    const PropPlacerObject* hand = PropPlacer::Instance()->ActivePropPlacerObject();
    return StickerOf(hand ? hand->PlacingEntity() : nullptr);
}

/// What the sticker is on while he is asked whether it stays, else what it points at.
GameEntity* StickerTarget()
{
    // During confirmation the sticker counts as the last placed entity, so it has to be looked up
    // there and not in the hand.
    const PropPlacer& placer = *PropPlacer::Instance();
    if (placer.IsConfirming()) {
        const DecoToolAddHashtag* stuck = StickerOf(placer.LastPlacedEntity());
        return stuck ? stuck->ToolTargetEntity() : nullptr;
    }
    const DecoToolAddHashtag* held = StickerInHand();
    return held ? held->DetectedEntity() : nullptr;
}

// The tags go both to the live container and to the save data. TakeOff has to mirror this, or a
// withdrawn role would remain in one of the two.
void StickOn(GameEntity& entity, const Merchandise& sticker)
{
    entity.HashtagContainer()->AddHashtags(sticker.Hashtags());
    entity.DynamicHashtagsSaveData().AddRange(sticker.Hashtags());
}

void TakeOff(GameEntity& entity, const Merchandise& sticker)
{
    entity.HashtagContainer()->RemoveHashtags(sticker.Hashtags());
    entity.DynamicHashtagsSaveData().RemoveRange(sticker.Hashtags());
}

// Puts the button of the chosen prop in the state the role asks for. No entity, no button or a
// hashtag that is no NoteHashtag leaves everything as it is.
void SetButtonForRole(GameEntity* entity, const Hashtag* hashtag)
{
    using Interaction = NoteHashtag::PrepareMissionOptions::ButtonInteraction;
    const NoteHashtag* role = hashtag->As<NoteHashtag>();
    ButtonHashtagFunc* button = entity ? entity->TryGetHashtagFunction<ButtonHashtagFunc>() : nullptr;
    if (!role || !button)
        return;
    switch (role->prepareMissionOptions.buttonInteraction) {
    case Interaction::On:
        return button->TurnOn();
    case Interaction::Off:
        return button->TurnOff();
    case Interaction::Switch:
        return button->SwitchButtonState();
    case Interaction::None:
        return;
    }
}

/// The view takes him along, and whoever saw him in bed a moment ago would take him for two.
Routine ShowHimOnlyIn(Ref<Room> room)
{
    // Has no end of its own: DoPrepare stops it and then makes him visible again.
    for (;; co_await NextFrame())
        Players::IsVisible(RoomStorage::CurrentRoomInScene() == room);
}

// Being done is held in several places: the override, its countdown, the progress and the
// completed flag. All four are reset together, so that none is left to tell of the earlier
// completion.
void ForgetProgress(Mission& line)
{
    line.ClearOverrideProgress();
    line.overrideCompleteCountDown.TimeElapsed(0);
    line.Progress(0);
    line.HasCompleted(false);
}

bool IsPressed(const VinputActionAsset* action)
{
    return action && Vinput::GetButtonDown(action->vinputName);
}

}

// The merchandise is a copy that MakeInfo made for this info alone, so it goes when the last
// holder lets go of the info.
PrepareInfo::~StoryHashtagPrepareInfo()
{
    if (merchForStoryHashtag)
        DestroyNow(merchForStoryHashtag);
}

const GameMissionPreparer::Entities& PrepareInfo::CandidateEntitiesInCurrentRoom()
{
    const RoomStorage* rooms = RoomStorage::Instance();
    if (!rooms)
        return candidateEntities;
    // The list is refilled when the room differs from the one it was made for.
    // ValidatePrepareInfosCandidates sets currentRoom to null to force this after it has changed
    // candidateEntities.
    if (rooms->CurrentRoom() != currentRoom) {
        currentRoom = rooms->CurrentRoom();
        candidateEntitiesInCurrentRoom = candidateEntities;
        // Here a prop counts as present when it is active in the hierarchy; CheckRoomHasCandidate
        // goes by OwnerRoom instead, which also works for rooms he is not in.
        std::erase_if(candidateEntitiesInCurrentRoom,
            [](const GameEntity* entity) { return !entity || !entity->object->ActiveInHierarchy(); });
    }
    return candidateEntitiesInCurrentRoom;
}

// The order of candidateEntities decides which room is found. Candidates that are gone or belong
// to no room are passed over.
Room* PrepareInfo::FindRoomWithCandidates() const
{
    for (GameEntity* entity : candidateEntities)
        if (Room* room = entity ? entity->OwnerRoom() : nullptr)
            return room;
    return nullptr;
}

bool PrepareInfo::CheckRoomHasCandidate(const Room* room) const
{
    // Without the test for null, a candidate that belongs to no room would match a null room.
    return room && std::ranges::any_of(candidateEntities, [room](GameEntity* entity) {
        return entity && entity->OwnerRoom() == room;
    });
}

GameMissionPreparer* GameMissionPreparer::InScene()
{
    const GameDirector* director = GameDirector::Instance();
    return director ? director->Preparer() : nullptr;
}

std::vector<GameMissionPreparer::Info> GameMissionPreparer::GetStoryHashtagPrepareInfosFrom(
    StoryMissionDesign* design) const
{
    if (!design)
        return {};
    // Static key objectives come first and the others follow without repeats: keys A, B and
    // objectives B, C give A, B, C. Roles are cast in this order.
    GameEntityObjectiveDesigns objectives = design->StaticKeyObjectiveDesigns();
    for (const auto& objective : design->ObjectiveDesigns())
        if (std::ranges::count(objectives, objective) == 0)
            objectives.push_back(objective);

    std::vector<Info> infos;
    for (const auto& objective : objectives)
        if (Info info = MakeInfo(objective))
            infos.push_back(std::move(info));
    return infos;
}

GameMissionPreparer::Info GameMissionPreparer::MakeInfo(
    const std::shared_ptr<GameEntityObjectiveDesign>& objectiveDesign) const
{
    // Null at any point below means that the objective has nothing to cast: it names no sole role,
    // the role is cast already, or there is no template for the sticker.
    NoteHashtag* role = objectiveDesign ? objectiveDesign->SoleRequiredStoryHashtag() : nullptr;
    if (!role)
        return nullptr;
    const Info info = std::make_shared<PrepareInfo>();
    info->objectiveDesign = objectiveDesign;
    info->soleRequiredStoryHashtag = role;
    // IsCast below asks this requirement whether something in the house has the tag, so it must be
    // complete before that call.
    info->hashtagRequirement = std::make_shared<GameEntityHashtagRequirement>();
    info->hashtagRequirement->hashtags = {role};
    info->hashtagRequirement->logicType = GameEntityRequirementLogicType::Any;
    if (IsCast(*info))
        return nullptr;
    if (logInfo)
        Log::Info(this, "Found need-to-prepare SoleRequiredStoryHashtag: {0}", role);
    if (!storyHashtagMerchTemplate)
        return nullptr;

    // The list is copied, so the role's own bonus list stays untouched. The role goes in front,
    // which makes a list of one mean that there is no bonus; OfferSticker relies on that count.
    HashtagList hashtags = role->bonusHashtagsOnPrepareMission;
    hashtags.insert(hashtags.begin(), role);
    info->merchForStoryHashtag = Copy(storyHashtagMerchTemplate.Get());
    info->merchForStoryHashtag->SetTitle(LocalizedText(role->Title()));
    info->merchForStoryHashtag->SetBonusHashtags(std::move(hashtags));
    if (logInfo)
        Log::Info(this, "Created temp merch for this tag: {0}", info->merchForStoryHashtag);

    // May leave the list empty. The role is kept all the same, as FindCandidates can widen the
    // choice later.
    const auto merchandises = objectiveDesign->GetCandidateMerchandisesForSoleRequiredStoryHashtag();
    for (GameEntity* entity : GameEntityStorage::All())
        if (CanBeCandidate(entity) && IsMadeOfAny(*entity, merchandises))
            info->candidateEntities.push_back(entity);
    return info;
}

bool GameMissionPreparer::CanBeCandidate(GameEntity* entity) const
{
    return entity && entity->IsPlaceable() && !(ignoreEntityWithStoryAsCandidate && entity->HasStory());
}

bool GameMissionPreparer::IsCast(const PrepareInfo& info) const
{
    // A fresh info has no chosen entity, so for MakeInfo the house decides. In Cast this ends the
    // loop once a choice is made. With duplicates allowed, a tag already in the house does not
    // count.
    return info.ChosenEntity || (!allowDuplicatedStoryHashtags && info.hashtagRequirement->HasMetForHouse());
}

// Strikes props that are gone or already chosen, then reserves each prop that is some role's sole
// candidate by taking it from the other roles. With A{x}, B{x,y} and C{y,z}, the first pass takes
// x from B, the second takes y from C, and the third finds nothing to remove and ends it: A{x},
// B{y}, C{z}.
void GameMissionPreparer::ValidatePrepareInfosCandidates(std::span<const Info> infos) const
{
    for (const Info& info : infos) {
        std::erase_if(info->candidateEntities, [this](const Ref<GameEntity>& entity) {
            return !entity || std::ranges::count(chosenEntities, entity);
        });
        info->currentRoom = nullptr;
    }
    // Starts at 1 to get the first pass. Every further pass needs a removal in the one before, and
    // the lists are finite, so it comes to an end.
    for (int removals = 1; removals > 0;) {
        std::vector<int> owners;
        for (int i = 0; i < std::ssize(infos); ++i)
            if (infos[i]->candidateEntities.size() == 1)
                owners.push_back(i);
        removals = 0;
        for (const int owner : owners)
            removals += TryToRemoveSoleEntityFromPrepareInfos(infos, owner);
    }
}

int GameMissionPreparer::TryToRemoveSoleEntityFromPrepareInfos(std::span<const Info> infos, int owner) const
{
    // Owners are gathered before anything is removed, so an earlier owner may have emptied this
    // list. With A{x} and B{x}, A takes x from B, and B arrives here with nothing.
    if (infos[owner]->candidateEntities.empty())
        return 0;
    const Ref<GameEntity> sole = infos[owner]->candidateEntities.front();
    int removals = 0;
    const auto removeFrom = [&](int other, const char* direction) {
        if (std::erase(infos[other]->candidateEntities, sole) == 0)
            return;
        ++removals;
        if (logInfo)
            Log::Info(this, "Sole candidate entity {0} at info {1} removed from info {2} in {3} validating.",
                sole, owner, other, direction);
    };
    for (int other = owner + 1; other < std::ssize(infos); ++other)
        removeFrom(other, "forward");
    for (int other = owner - 1; other >= 0; --other)
        removeFrom(other, "backward");
    return removals;
}

// Clears what an earlier run left behind before the routine restarts, so that nobody sees its role
// and its withdrawal does not end the new run.
void GameMissionPreparer::Prepare()
{
    preparingInfo = nullptr;
    hasWithdrawn = false;
    RestartRoutine("DoPrepare", DoPrepare());
}

void GameMissionPreparer::Withdraw()
{
    PropPlacer* placer = PropPlacer::Instance();
    if (!preparingInfo || !placer || !placer->IsPreviewing())
        return;
    // Set before the placer is cancelled, so that Cast already finds it when placing ends.
    // Cancelling is allowed again first, because OfferSticker may have disabled it for this
    // target.
    hasWithdrawn = true;
    placer->DisableCancelForCurrentTarget(false);
    placer->Cancel();
}

Routine GameMissionPreparer::DoPrepare()
{
    if (const Ref<StoryMissionDesign> design = GameMissionController::DesignInScene()) {
        // Must be empty before the first role is cast, as ValidatePrepareInfosCandidates strikes
        // whatever is in chosenEntities, and choices of the last run would be missing from this
        // one.
        chosenEntities.clear();
        chosenRoles.clear();
        const std::vector<Info> infos = GetStoryHashtagPrepareInfosFrom(design);
        if (!infos.empty()) {
            if (logInfo)
                Log::Info(this, "Start preparing {0}. {1} story hashtags to prepare.", design, infos.size());
            if (openingCommand)
                openingCommand->Execute();
            // The command is tested again on every check, since it may be unset or go away during
            // the wait.
            co_await While([this] { return openingCommand && openingCommand->IsExecuting(); });
        }
        // The room is read after the opening command is through, in case that has changed it.
        if (!infos.empty())
            StartRoutine("ShowHimOnlyIn", ShowHimOnlyIn(RoomStorage::CurrentRoomInScene()));
        // With three roles, the second call gets roles two and three. The spans stay valid over
        // the waits because infos lives in this routine until it ends.
        for (size_t i = 0; i < infos.size() && !hasWithdrawn; ++i)
            co_await Cast(std::span(infos).subspan(i));
        StopRoutine("ShowHimOnlyIn");
        // The routine may have been stopped while he was hidden in another room.
        if (!infos.empty())
            Players::IsVisible(true);
        // After a withdrawal the mission does not start, and the roles cast so far lose their
        // tags. The role that was in hand has no ChosenEntity by then, as Cast cleared it. The
        // infos are still held here, so their merchandise still exists.
        if (!hasWithdrawn)
            co_await StartMission();
        else
            for (const Info& info : infos)
                if (info->ChosenEntity)
                    TakeOff(*info->ChosenEntity, *info->merchForStoryHashtag);
    }
    // Raised when the mission has started, but also after a withdrawal and when there was no
    // design or no mission to start.
    onFinished.Raise();
}

// Casts the first of these roles; the others are those still to come.
Routine GameMissionPreparer::Cast(std::span<const Info> infos)
{
    const Info info = infos.front();
    // Offers the role again until it is cast, he withdraws or the placer is gone.
    while (PropPlacer::Instance() && !IsCast(*info) && !hasWithdrawn) {
        // Has to be set before OfferSticker, whose test for candidates in the current room goes
        // through preparingInfo.
        preparingInfo = info;
        const bool isForcedFree = !FindCandidates(infos);
        // Even the free choice found nothing. The role stays uncast and DoPrepare goes on with the
        // next.
        if (info->candidateEntities.empty()) {
            Log::Warning(this, "No prop can take {0}.", info->soleRequiredStoryHashtag);
            preparingInfo = nullptr;
            co_return;
        }
        // The placer takes no part in this case, so the tags are put on here.
        if (autoChooseSingleCandidate && info->candidateEntities.size() == 1) {
            info->ChosenEntity = info->candidateEntities.front();
            StickOn(*info->ChosenEntity, *info->merchForStoryHashtag);
        } else {
            co_await OfferSticker(info);
        }
        AnnounceChoice(*info, isForcedFree);

        const float start = Time::Now();
        co_await WatchPlacing(info);
        // WatchPlacing notes whatever the sticker points at. Left in place, that prop would be
        // recorded by NoteChoice and would lose tags it was not given when DoPrepare cleans up.
        if (hasWithdrawn)
            info->ChosenEntity = nullptr; // It was only pointed at.
        NoteChoice(*info);
        onPlaceNoteHashtagFinished.Raise();
        preparingInfo = nullptr;
        UnlockPropPlacerPositionEntity();
        // The pause is for a player who has just placed something and has another role to come;
        // with one info left there is none. When nothing was chosen, a frame must pass instead, or
        // the loop could run on without ever yielding.
        if (Time::Now() - start > noticeablePlacingTime && infos.size() > 1)
            co_await Seconds(interval);
        else if (!info->ChosenEntity)
            co_await NextFrame();
    }
}

// Returns false when the role had no candidate left and the choice was opened to every prop that
// can be one.
bool GameMissionPreparer::FindCandidates(std::span<const Info> infos) const
{
    PrepareInfo& info = *infos.front();
    ValidatePrepareInfosCandidates(infos);
    if (!info.candidateEntities.empty())
        return true;
    for (GameEntity* entity : GameEntityStorage::All())
        if (CanBeCandidate(entity))
            info.candidateEntities.push_back(entity);
    // The wider list takes in props already cast and those that a later role cannot do without, so
    // it has to be sifted again. It may end up empty, which Cast handles.
    ValidatePrepareInfosCandidates(infos);
    if (logInfo)
        Log::Info(this, "Has to use free choice for no candiate for preparing info hashtag: {0}",
            info.soleRequiredStoryHashtag);
    return false;
}

// Puts the role's sticker in his hand and brings him to a room with a candidate. The placer is not
// tested here because Cast does so right before the call.
Routine GameMissionPreparer::OfferSticker(Info info)
{
    PropPlacer* placer = PropPlacer::Instance();
    placer->Target().Merchandise(info->merchForStoryHashtag);
    // Or he could stick it on others before he is there.
    if (DecoToolAddHashtag* sticker = StickerInHand())
        sticker->validEntities = info->candidateEntities;
    placer->DisableCancelForCurrentTarget(disableCancel);
    if (PropPlacerObject* hand = placer->ActivePropPlacerObject()) {
        // Fewer than two tags means the role alone. Otherwise an override from an earlier role has
        // to be cleared, or this one would skip its confirmation too.
        if (skipConfirmIfNoBonusHashtags && info->merchForStoryHashtag->Hashtags().size() < 2)
            hand->OverrideNeedConfirmForCurrentObject(0);
        else
            hand->ClearOverridedNeedConfirm();
    }

    const Ref<RoomStorage> rooms = RoomStorage::Instance();
    // He is moved when the current room has nobody to offer. No room is found if none of the
    // candidates belongs to one, and then he stays where he is.
    if (Room* room = rooms && !CurrentRoomHasCandidates() ? info->FindRoomWithCandidates() : nullptr) {
        RoomTransitionEffect::SetEffectType(RoomTransitionEffectType::Fast);
        rooms->StartRoom(room);
        co_await While([&] { return rooms && rooms->IsChangingRoom(); });
    }
    lockedCandidateChoiceIndex = 0;
    // LockToCandidate indexes into the list of this room, so it must not be empty. That also
    // covers the case where the room change brought him nowhere useful.
    if (CurrentRoomHasCandidates() && CandidatesNavAllowed()) {
        SetLockedCandidateChoiceIndexToNearest();
        LockToCandidate();
    }
}

void GameMissionPreparer::AnnounceChoice(PrepareInfo& info, bool isForcedFree)
{
    const bool isFreeByDesign = info.objectiveDesign->ForceFreeChoiceInPrepare();
    // Free choice can be forced by a lack of candidates or wanted by the design, but the extra
    // freedom below is granted for the design's sake alone.
    info.IsFreeChoice = isForcedFree || isFreeByDesign;
    info.MoreFreedomEnabled = isFreeByDesign && info.objectiveDesign->HasMoreFreedomInFreeMode();
    // Candidates are not pointed out when any prop will do, nor when the single one was chosen
    // without him and the placer is idle.
    if (candidatesDisplayer)
        candidatesDisplayer->Enabled(!info.IsFreeChoice && IsPlacing());
    if (logInfo)
        Log::Info(this, "Free choice = {0}, More Freedom = {1}", info.IsFreeChoice, info.MoreFreedomEnabled);
    // Raised last, so that listeners find the flags above already set.
    onPlaceNoteHashtagStarted.Raise();
}

Routine GameMissionPreparer::WatchPlacing(Info info)
{
    bool wasConfirming = false;
    // Returns at once if the placer is idle, as after an automatic choice. That keeps the measured
    // time short and spares the pause in Cast.
    while (IsPlacing()) {
        // Repeated each frame, because the hand may have been empty in OfferSticker or may hold
        // another sticker by now.
        if (DecoToolAddHashtag* sticker = StickerInHand())
            sticker->validEntities = info->candidateEntities;
        // Pointing at nothing keeps the last target, so the choice is not lost when the sticker
        // leaves the hand.
        if (GameEntity* target = StickerTarget())
            info->ChosenEntity = target;
        co_await NextFrame();
        const bool isConfirming = PropPlacer::Instance() && PropPlacer::Instance()->IsConfirming();
        // Acts on the change from not confirming to confirming: for no, yes, yes, no, yes the
        // button is set at the second and the fifth step. exchange stores the new state whether or
        // not it acts.
        if (!std::exchange(wasConfirming, isConfirming) && isConfirming)
            SetButtonForRole(info->ChosenEntity, info->soleRequiredStoryHashtag);
    }
}

void GameMissionPreparer::NoteChoice(PrepareInfo& info)
{
    if (!info.ChosenEntity)
        return;
    // Both lists grow together, so that an index means the same choice in each; HasJustCast
    // depends on it.
    chosenEntities.push_back(info.ChosenEntity);
    chosenRoles.push_back(info.soleRequiredStoryHashtag);
    const auto usual = info.objectiveDesign->GetNotFreeCandidateMerchandisesForSoleRequiredStoryHashtag();
    // If the design names no usual merchandise, whoever was chosen counts as standard.
    info.ChosenEntityIsStandardCandidate = usual.empty() || IsMadeOfAny(*info.ChosenEntity, usual);
    if (logInfo)
        Log::Info(this, "Chosen entity = {0}, isStandardCandidate = {1}", info.ChosenEntity,
            info.ChosenEntityIsStandardCandidate);
}

Routine GameMissionPreparer::StartMission()
{
    GameMissionController* controller = GameMissionController::Instance();
    if (!controller)
        co_return;
    if (controller->ClearLeftBehind()) // Before any line can be about it.
        co_await NextFrame();
    controller->PlayCurrentStoryMissionDesign();
    co_await NextFrame();
    const Ref<StoryMission> mission = GameMissionController::MissionInScene();
    if (!mission || mission->HasCompleted())
        co_return;
    // The lines rest while the opening actings play, so that they make no progress during them.
    mission->SetAllMissionsEnabled(false);
    mission->ActingsController()->PlayMissionStartActings();
    co_await While([&] { return mission && mission->ActingsController()->IsPlaying(); });
    // The mission may have gone during the wait.
    if (!mission)
        co_return;
    // In their one frame before the actings, children may have taken a prop that wasn't there yet for done.
    for (Mission* child : mission->Missions())
        if (child)
            ForgetProgress(*child);
    // Progress is wiped while everything is still disabled; the other way round, lines could go on
    // from what they had wrongly counted.
    mission->Progress(0);
    mission->SetAllMissionsEnabled(true);
    // Filled before the first check, which strikes from it the props of the current room. The rest
    // are left for LookInOtherRooms.
    unseenEntities = chosenEntities;
    co_await SetAsideWhatIsDone(mission);
    // A routine of its own, so that onFinished need not wait until he has been in all the other
    // rooms.
    RestartRoutine("LookInOtherRooms", LookInOtherRooms(mission));
}

Routine GameMissionPreparer::LookInOtherRooms(Ref<StoryMission> mission)
{
    Ref<Room> room = RoomStorage::CurrentRoomInScene();
    // Ends by itself once every cast prop has been seen. A room change during the wait inside is
    // noticed afterwards, as the room is compared with the last one handled.
    for (; mission && !mission->HasCompleted() && !unseenEntities.empty(); co_await NextFrame())
        if (Room* now = RoomStorage::CurrentRoomInScene(); now != room) {
            room = now;
            co_await SetAsideWhatIsDone(mission);
        }
}

// Lying there since the last time, or since the room was furnished, it would win the card before he has
// begun.
Routine GameMissionPreparer::SetAsideWhatIsDone(Ref<StoryMission> mission)
{
    constexpr float timeToMeasure = 0.25f;
    // A prop that no longer exists counts as here, so that it is struck from the list and does not
    // keep the routine going.
    const auto isHere = [](const Ref<GameEntity>& thing) {
        return !thing || thing->object->ActiveInHierarchy();
    };
    if (std::ranges::none_of(unseenEntities, isHere))
        co_return;
    std::erase_if(unseenEntities, isHere);
    // The lines get this long to take note of the props before their progress is read.
    co_await Seconds(timeToMeasure);
    if (Mission* line = mission ? LastOfLinesDone(*mission) : nullptr) {
        const GameEntityObjectives& named = line->Objectives();
        // LastOfLinesDone has made sure that both achievers exist. The first prop is moved with
        // regard to the middle of the last one, and the line then starts from nothing.
        SetAside(*named.front()->AchieverEntity(), named.back()->AchieverEntity()->GetBoundsSafely().center);
        ForgetProgress(*line);
    }
}

Mission* GameMissionPreparer::LastOfLinesDone(const StoryMission& mission) const
{
    const auto isCast = [this](const auto& objective) {
        return objective &&
            std::ranges::count(chosenEntities, objective->AchieverEntity(), &Ref<GameEntity>::Get) > 0;
    };
    Mission* last = nullptr;
    for (Mission* line : mission.Missions())
        if (line && std::ranges::any_of(line->Objectives(), isCast)) {
            if (line->Progress() < 1)
                return nullptr;
            last = line;
        }
    // SetAsideWhatIsDone moves the first prop and uses the bounds of the last, so the first must
    // be cast and placeable and the last must exist.
    const bool canBeUndone = last && isCast(last->Objectives().front()) &&
        last->Objectives().back()->AchieverEntity() &&
        last->Objectives().front()->AchieverEntity()->IsPlaceable();
    return canBeUndone ? last : nullptr;
}

bool GameMissionPreparer::HasJustCast(const GameEntity* entity, const Hashtag* role) const
{
    // Entity and role must match at the same index: a prop cast in one role does not count for
    // another.
    for (size_t i = 0; i < chosenEntities.size(); ++i)
        if (entity && chosenEntities[i] == entity && chosenRoles[i] == role)
            return true;
    return false;
}

bool GameMissionPreparer::CurrentRoomHasCandidates() const
{
    return preparingInfo && !preparingInfo->CandidateEntitiesInCurrentRoom().empty();
}

bool GameMissionPreparer::CandidatesNavEnabled() const
{
    const InputMethod method = InputMethodDetector::CurrentInput();
    // Joystick and touch have it in any case, the keyboard by setting, and other input methods not
    // at all. Whether there are candidates plays no part.
    return HasFeature(method, InputMethodFeature::IsJoystick) || method == InputMethod::Touch ||
        (candidatesNavByKeyboard && method == InputMethod::Keyboard);
}

bool GameMissionPreparer::CandidatesNavAllowed() const
{
    return !RoomStorage::Instance() || !RoomStorage::Instance()->IsChangingRoom();
}

void GameMissionPreparer::OnFrame()
{
    if (!CandidatesNavAllowed()) {
        // Remembered until the change is over and the new room turns out to have candidates; then
        // the first frame locks on to one.
        isArriving = preparingInfo != nullptr;
        return UnlockPropPlacerPositionEntity();
    }
    if (!CurrentRoomHasCandidates() || !PropPlacer::Instance())
        return;
    const Entities& candidates = preparingInfo->CandidateEntitiesInCurrentRoom();
    const int count = static_cast<int>(candidates.size());
    if (std::exchange(isArriving, false)) {
        // Coming backwards he enters at the end: in a room with four candidates he starts at index
        // 3, otherwise at 0. Both flags are used up here, so the next arrival starts afresh.
        lockedCandidateChoiceIndex = std::exchange(arrivesFromBehind, false) ? count - 1 : 0;
        return LockToCandidate();
    }
    const bool back = IsPressed(prevChoiceVinputAction), on = IsPressed(nextChoiceVinputAction);
    if (!CandidatesNavEnabled() || (!back && !on))
        return;
    // Goes by the prop the placer is really locked to and not by the stored index, as the lock may
    // have been released meanwhile.
    const auto locked =
        std::ranges::find(candidates, PropPlacer::Instance()->LockPositionEntity(), &Ref<GameEntity>::Get);
    if (locked != candidates.end()) {
        // on - back is 1, -1, or 0 when both are pressed, which stays on the same candidate and so
        // cannot ask for another room.
        const int next = static_cast<int>(locked - candidates.begin()) + on - back;
        const bool leaves = candidatesNavThroughRooms && (next < 0 || next >= count);
        // If no other room has a candidate, the step wraps round in this one instead.
        if (leaves && GoToRoomToward(on - back)) {
            arrivesFromBehind = back;
            return onCandidatesNavTriggered.Raise();
        }
        // Adding count keeps the remainder from going negative: with three candidates, -1 becomes
        // 2 and 3 becomes 0.
        lockedCandidateChoiceIndex = (next + count) % count;
    } else {
        SetLockedCandidateChoiceIndexToNearest();
    }
    LockToCandidate();
    onCandidatesNavTriggered.Raise();
}

// Goes through the other rooms in the direction of way, 1 or -1, and round the end, and gives the
// first with a candidate or null.
Room* GameMissionPreparer::NextRoom(int way) const
{
    const RoomStorage* house = RoomStorage::Instance();
    if (!house || !preparingInfo)
        return nullptr;
    const RoomStorage::List& rooms = house->StaticRooms();
    const int count = static_cast<int>(rooms.size());
    // count + way keeps the sum from going negative when way is -1: with five rooms, from index 1,
    // the steps reach 0, 4, 3 and 2. Stopping short of count leaves out the current room.
    for (int steps = 1; steps < count; ++steps)
        if (Room* room = rooms[(house->CurrentRoomIndex() + steps * (count + way)) % count];
            preparingInfo->CheckRoomHasCandidate(room))
            return room;
    return nullptr;
}

bool GameMissionPreparer::GoToRoomToward(int way)
{
    // No second change is started while one is under way.
    Room* room = CandidatesNavAllowed() ? NextRoom(way) : nullptr;
    if (room) {
        RoomTransitionEffect::SetEffectType(RoomTransitionEffectType::Fast);
        RoomStorage::Instance()->StartRoom(room);
    }
    return room;
}

// Picks the candidate whose middle is closest to the placer's point on the screen. Index 0 stands
// if there is no camera or placer. preparingInfo must be set.
void GameMissionPreparer::SetLockedCandidateChoiceIndexToNearest()
{
    lockedCandidateChoiceIndex = 0;
    const Camera* camera = Camera::Main();
    const PropPlacer* placer = PropPlacer::Instance();
    if (!camera || !placer)
        return;
    const Entities& candidates = preparingInfo->CandidateEntitiesInCurrentRoom();
    float least = std::numeric_limits<float>::max();
    for (int i = 0; i < std::ssize(candidates); ++i) {
        if (!candidates[i])
            continue;
        const Vec3 seen = camera->WorldToViewport(candidates[i]->GetCachedBoundsSafely().center);
        if (const float distance = Distance(Vec2{seen.x, seen.y}, placer->ViewportPoint()); distance < least)
        {
            least = distance;
            lockedCandidateChoiceIndex = i;
        }
    }
}

// The current room must have candidates and the index must lie within them; callers see to both
// first.
void GameMissionPreparer::LockToCandidate()
{
    if (PropPlacer* placer = PropPlacer::Instance())
        placer->LockPositionEntity(
            preparingInfo->CandidateEntitiesInCurrentRoom()[lockedCandidateChoiceIndex]);
}

void GameMissionPreparer::UnlockPropPlacerPositionEntity()
{
    PropPlacer* placer = PropPlacer::Instance();
    // Without a lock nothing happens, so OnFrame can call this on every frame of a room change.
    if (!placer || !placer->LockPositionEntity())
        return;
    placer->LockPositionEntity(nullptr);
    lockedCandidateChoiceIndex = 0;
}

}
