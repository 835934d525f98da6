/*
 * Marks every active candidate of the role being cast in up to three ways: a material effect, a
 * see-through shadow and a UI agent. Events of the preparer, the prop placer and the room storage
 * drive it. Show reads the preparer's current role afresh, and Clean takes all marks off again.
 * Between the two, seenThrough remembers which props got the see-through effect, because the role
 * and its candidates may have changed by the time Clean runs.
 */
#include "game/stories/preparer/GameMissionPreparerCandidatesDisplayer.h"
#include "framework/motion/spawning/AgentsSpawner.h"
#include "framework/wiring/Messenger.h"
#include "game/common/effects/BonusMaterialFxController.h"
#include "game/common/graphics/SeeThroughEffect.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/entities/GameEntity.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/missions/objectives/GameEntityObjectiveDesign.h"
#include "game/shop/merchandise/Merchandise.h"
#include "game/stories/preparer/GameMissionPreparer.h"

namespace game {

static constexpr std::string_view seeThroughLayer = "candidate";

void GameMissionPreparerCandidatesDisplayer::OnEnable()
{
    using Self = GameMissionPreparerCandidatesDisplayer;
    if (GameMissionPreparer* preparer = Get<GameMissionPreparer>()) {
        preparer->onPlaceNoteHashtagStarted.Add(this, &Self::Show);
        preparer->onPlaceNoteHashtagFinished.Add(this, &Self::Clean);
    }
    // Marks go away while a placement is being confirmed. A refusal brings them back through Show,
    // since the role is then still open.
    if (PropPlacer* placer = PropPlacer::Instance()) {
        placer->onConfirmStart.Add(this, &Self::OnConfirmStart);
        placer->onConfirmed.Add(this, &Self::OnConfirmed);
    }
    Messenger::AddListener(RoomStorage::MessageRoomIn, {this, &Self::OnRoomIn});
}

void GameMissionPreparerCandidatesDisplayer::OnDisable()
{
    using Self = GameMissionPreparerCandidatesDisplayer;
    if (GameMissionPreparer* preparer = Get<GameMissionPreparer>()) {
        preparer->onPlaceNoteHashtagStarted.Remove(this, &Self::Show);
        preparer->onPlaceNoteHashtagFinished.Remove(this, &Self::Clean);
    }
    if (PropPlacer* placer = PropPlacer::Instance()) {
        placer->onConfirmStart.Remove(this, &Self::OnConfirmStart);
        placer->onConfirmed.Remove(this, &Self::OnConfirmed);
    }
    Messenger::RemoveListener(RoomStorage::MessageRoomIn, {this, &Self::OnRoomIn});
    // Once disabled, no event would reach Clean any more, so marks still on would stay on the
    // props.
    Clean();
}

void GameMissionPreparerCandidatesDisplayer::OnRoomIn()
{
    // Show replaces seenThrough without undoing the old marks. Without Clean first, a prop that is
    // no longer active would keep its see-through effect.
    Clean();
    Show();
}

void GameMissionPreparerCandidatesDisplayer::Show()
{
    const GameMissionPreparer* preparer = Get<GameMissionPreparer>();
    const GameMissionPreparer::Info info = preparer ? preparer->PreparingInfo() : nullptr;
    if (!info)
        return Clean();
    if (logInfo)
        Log::Info(this, "Candidate Merchs = {0}",
            info->objectiveDesign->GetCandidateMerchandisesForSoleRequiredStoryHashtag());

    GameMissionPreparer::Entities shown;
    // With five candidates of which two are inactive, three are marked.
    for (GameEntity* entity : info->CandidateEntities()) {
        if (!entity || !entity->object->ActiveInHierarchy())
            continue;
        if (materialFx)
            materialFx->AddFxTo(entity);
        if (SeeThroughEffect* effect = entity->SeeThroughEffect())
            effect->SetEffectToShadow(seeThroughLayer);
        shown.push_back(entity);
        if (logInfo)
            Log::Info(this, "Display hint for candidate: {0}", entity);
    }
    // The spawner gets the whole list, not just what is new. Clean passes an empty one to be rid
    // of all agents.
    if (entityUiAgentsSpawner)
        entityUiAgentsSpawner->SpawnOnlyDifference<GameEntity>(shown);
    seenThrough = std::move(shown);
}

void GameMissionPreparerCandidatesDisplayer::Clean()
{
    if (materialFx)
        materialFx->StopFxs();
    // The member is emptied before the loop, so a second Clean has nothing left to undo. A prop
    // may be gone by now, hence the null check.
    for (GameEntity* entity : std::exchange(seenThrough, {}))
        if (SeeThroughEffect* effect = entity ? entity->SeeThroughEffect() : nullptr)
            effect->RemoveEffect(seeThroughLayer);
    if (entityUiAgentsSpawner)
        entityUiAgentsSpawner->SpawnOnlyDifference<GameEntity>(GameMissionPreparer::Entities());
}

}
