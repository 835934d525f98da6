/*
 * Hides treasures in props of the house by giving randomly drawn ones a hashtag, and keeps count
 * of those found and collected. Enabling draws the hiding places, and disabling takes the hashtags
 * and uncollected treasures away again. In between, messages from the treasure hashtag's function
 * add spawned treasures to treasuresToCollect and take collected ones out. SyncTreasureCount works
 * out both counters from that list and treasureEntities.
 */
#include "game/house/HouseTreasureSpawner.h"

#include "framework/saves/random/WeightedRandomizer.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/Messenger.h"
#include "game/entities/GameEntity.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/flow/GameDirector.h"
#include "game/flow/TempGameData.h"
#include "game/hashtags/Hashtag.h"
#include "game/hashtags/HashtagContainer.h"
#include "game/hashtags/gifts/TreasureHashtagFunc.h"
#include "game/hashtags/life/LifeHashtagFunc.h"
#include "game/stories/Story.h"

namespace game {

/// What may be eaten up before he has slept on it hides one only if there is nothing else.
static float WeightOf(GameEntity& entity)
{
    // The weight is tiny but not zero, so such a prop can still be drawn. Beside ten others it has
    // about a millionth of the total weight.
    return entity.TryGetHashtagFunction<LifeHashtagFunc>() ? 0.00001f : 1;
}

static void ShowCount(IntBehaviour* number, int count, int total)
{
    if (!number)
        return;
    // The limits go first, so that the new value is set within the new range and not the old one.
    // The maximum is also where TotalTreasuresCount reads its result.
    number->MinValue(0);
    number->MaxValue(total);
    number->Value(count);
}

HouseTreasureSpawner* HouseTreasureSpawner::Instance()
{
    const GameDirector* director = GameDirector::Instance();
    return director ? director->TreasureSpawner() : nullptr;
}

int HouseTreasureSpawner::TotalTreasuresCount() const
{
    return syncFoundCount ? syncFoundCount->MaxValue() : 0;
}

int HouseTreasureSpawner::FoundTreasuresCount() const { return syncFoundCount ? syncFoundCount->Value() : 0; }

int HouseTreasureSpawner::CollectedTreasuresCount() const
{
    return syncCollectedCount ? syncCollectedCount->Value() : 0;
}

const std::vector<Ref<GameEntity>>& HouseTreasureSpawner::GetAllTargetEntities() const
{
    return includeInactiveEntites ? GameEntityStorage::All() : GameEntityStorage::ActiveAll();
}

void HouseTreasureSpawner::SpawnTreasures()
{
    // Both lists are dropped here without undoing anything, so hashtags and treasures still out
    // must have gone through RemoveTreasures before.
    treasureEntities.clear();
    if (treasureHashtag)
        HideTreasures();
    treasuresToCollect.clear();
    SyncTreasureCount();
}

void HouseTreasureSpawner::HideTreasures()
{
    // The save data must be in the settings before the randomizer is built from them.
    if (randomizerUseStorySaveData)
        randomizerMemorySettings.saveData = TempGameData::CurrentStory()->Saver().Data();
    WeightedRandomizer<Ref<GameEntity>> candidates(randomizerMemorySettings);
    for (const Ref<GameEntity>& entity : GetAllTargetEntities())
        if (entity && entity->isPlaceable)
            candidates.Add(entity, WeightOf(*entity), std::to_string(entity->PropId()));

    // The curve turns the number of candidates into a number of treasures. A result of 2.7 gives 2
    // with the floor setting and 3 without, and a minimum of 4 raises either to 4.
    const float byCurve = treasureCountByItemCount.Evaluate(static_cast<float>(candidates.Count()));
    const int count =
        std::max(RoundToInt(treasureCountFloorToInt ? std::floor(byCurve) : byCurve), minTreasureCount);
    if (logInfo)
        Log::Info(this, "Valid entities count = {0}, treasure float = {1:f1}, min = {2}, result = {3}",
            candidates.Count(), byCurve, minTreasureCount, count);
    for (int i = 0; i < count; ++i) {
        const Ref<GameEntity> entity = candidates.GetRandomElement();
        // The minimum may ask for more treasures than there are props. The draw then ends early,
        // and the total is what was really hidden.
        if (!entity)
            return;
        entity->HashtagContainer()->AddHashtag(treasureHashtag);
        // Taken out of the draw, so no prop is chosen twice.
        candidates.Remove(entity);
        treasureEntities.push_back(entity);
        if (logInfo)
            Log::Info(this, "Add treasure ({0}) to {1}", treasureHashtag, entity);
    }
}

void HouseTreasureSpawner::RemoveTreasures()
{
    // Each list is emptied before its loop runs, so whatever the removal sets off finds no old
    // entries in it.
    for (const Ref<GameEntity>& entity : std::exchange(treasureEntities, {}))
        if (entity && treasureHashtag)
            entity->HashtagContainer()->SetSelfTagAmount(treasureHashtag, 0);
    for (SceneObject* treasure : std::exchange(treasuresToCollect, {}))
        Destroy(treasure);
    // With both lists empty, the counters go back to 0 of 0.
    SyncTreasureCount();
}

bool HouseTreasureSpawner::StillHides(GameEntity& entity) const
{
    // The function knows whether its treasure has come out, so it is asked first. Without a
    // function, the prop counts as hiding for as long as it carries the hashtag.
    if (const auto* function = entity.TryGetHashtagFunction<TreasureHashtagFunc>())
        return !function->HasSpawned();
    return entity.HashtagContainer()->GetTagAmount(treasureHashtag) > 0;
}

const TreasureHashtagFunc* HouseTreasureSpawner::TreasureIn(const GameEntity* thing) const
{
    // Gives null for a prop that was not drawn, for one whose treasure is already out, and for one
    // that has the hashtag but no function.
    for (GameEntity* entity : treasureEntities)
        if (entity && entity == thing && StillHides(*entity))
            return entity->TryGetHashtagFunction<TreasureHashtagFunc>();
    return nullptr;
}

void HouseTreasureSpawner::SyncTreasureCount()
{
    const int total = static_cast<int>(treasureEntities.size());
    int found = total;
    // Starts from all and takes one off for each prop that still hides its treasure. A prop that
    // no longer exists is not taken off, so it counts as found.
    for (GameEntity* entity : treasureEntities)
        found -= entity && StillHides(*entity);
    // Treasures destroyed without a message are dropped here, or they would hold the collected
    // count down for good.
    std::erase_if(treasuresToCollect, [](const SceneObject* treasure) { return !treasure; });
    ShowCount(syncFoundCount, found, total);
    // Of 5 hiding places with 2 still closed, 3 are found. If 1 treasure still lies about, 2 are
    // collected.
    ShowCount(syncCollectedCount, found - static_cast<int>(treasuresToCollect.size()), total);
}

void HouseTreasureSpawner::OnEnable()
{
    SpawnTreasures();
    Messenger::AddListener(
        TreasureHashtagFunc::MessageTreasureSpawned, {this, &HouseTreasureSpawner::OnTreasureSpawned});
    Messenger::AddListener(
        TreasureHashtagFunc::MessageTreasureCollected, {this, &HouseTreasureSpawner::OnTreasureCollected});
}

void HouseTreasureSpawner::OnDisable()
{
    RemoveTreasures();
    Messenger::RemoveListener(
        TreasureHashtagFunc::MessageTreasureSpawned, {this, &HouseTreasureSpawner::OnTreasureSpawned});
    Messenger::RemoveListener(
        TreasureHashtagFunc::MessageTreasureCollected, {this, &HouseTreasureSpawner::OnTreasureCollected});
    // A minimum set for one round then doesn't carry over to the next enabling.
    if (resetMinTreasureCountOnDisable)
        minTreasureCount = 0;
}

void HouseTreasureSpawner::OnTreasureSpawned(const AnyValue& data)
{
    const auto* function = data.As<TreasureHashtagFunc>();
    if (!function)
        return Log::Warning(
            this, "{0}.data is not {1}. data = {2}", "OnTreasureSpawned", "TreasureHashtagFunc", data);
    for (const Ref<SceneObject>& treasure : function->SpawnedTreasures())
        if (treasure && std::ranges::count(treasuresToCollect, treasure) == 0) {
            treasuresToCollect.push_back(treasure);
            if (logInfo)
                Log::Info(this, "Add {0} to list {1}", treasure, "treasuresToCollect");
        }
}

void HouseTreasureSpawner::OnTreasureCollected(const AnyValue& data)
{
    SceneObject* treasure = data.As<SceneObject>();
    if (!treasure)
        Log::Warning(this, "{0}.data is not GO. data = {1}", "OnTreasureCollected", data);
    else if (std::erase(treasuresToCollect, treasure) == 0)
        Log::Info(this, "Collected treasure {0} is not in list {1}.", treasure, "treasuresToCollect");
    else if (logInfo)
        Log::Info(this, "Remove {0} from list {1}", treasure, "treasuresToCollect");
}

}
