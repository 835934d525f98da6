/*
 * Holds the settings and state of a treasure hidden in a prop. Two flags steer it: isTouched picks
 * the interval between twinkles, and hasSpawned ends the twinkling and bars a second spawning.
 * Touching alone spawns nothing here; SpawnTreasure has to be called for that.
 */
#pragma once
#include "engine/maths/Curve.h"
#include "game/hashtags/HashtagFunction.h"

namespace framework {
class TemplateSpawner;
}

namespace game {

class BonusMaterialFxController;
class GameEntityWaypoint;
class MissionOffsetBetween;
class TemplateSpawnerPlacerAroundGameEntity;

/// Hides a treasure in a prop, which twinkles the faster the nearer the player's head comes.
class TreasureHashtagFunc : public HashtagFuncForSingle
{
public:
    static constexpr const char* MessageTreasureSpawned = "treasure_spawned"; ///< Carries the function.
    static constexpr const char* MessageTreasureCollected = "treasure_collected";

    // Seconds between two checks, and so the finest step in which a wait can end.
    float updateInterval = 0.1f;
    Ref<MissionOffsetBetween> missionTouch; ///< Tells whether his head lies on it.
    // By default 1 second at a distance of 0.5 and 10 seconds at 3, measured from the rim of the
    // prop and not from its centre.
    Curve flashIntervalByDistance{{0.5f, 1}, {3, 10}};
    // Being shorter than updateInterval, it makes every check start a twinkle.
    float flashIntervalOnTouched = 0.01f;
    Ref<GameEntityWaypoint> headEntityWaypoint;
    bool spawnAroundEntity = true; ///< Else around his head.
    bool autoRemoveHashtag = true;
    float autoRemoveDelay = 1;
    BoundEvent<> onFxAdded; ///< At each twinkle.

    BonusMaterialFxController* MaterialFxController() const;
    TemplateSpawner* Spawner() const;
    TemplateSpawnerPlacerAroundGameEntity* SpawnerPlacerAroundEntity() const;

    bool HasSpawned() const { return hasSpawned; }
    // Setting it to true ends further twinkles without giving up anything; setting it to false
    // lets the prop twinkle and SpawnTreasure work once more.
    void HasSpawned(bool value) { hasSpawned = value; }
    // Empty until SpawnTreasure has run with a spawner. A further spawning replaces the list.
    const std::vector<Ref<SceneObject>>& SpawnedTreasures() const { return spawnedTreasures; }
    bool IsTouched() const { return isTouched; }
    void IsTouched(bool value);
    float GetCurrentFlashInterval() const;
    float GetDistanceToPlayer() const;

    /// Gives up one treasure for each hashtag, once.
    void SpawnTreasure();

    void OnEnable() override;
    void OnAfterFrame() override;
    void OnDisable() override;

private:
    Routine LoopUpdate();
    void RemoveMyHashtag();

    std::vector<Ref<SceneObject>> spawnedTreasures;
    bool isTouched = false;
    bool hasSpawned = false;

    DESCRIBE(TreasureHashtagFunc, HashtagFuncForSingle,
        (updateInterval, missionTouch, flashIntervalByDistance, flashIntervalOnTouched, headEntityWaypoint,
            spawnAroundEntity, autoRemoveHashtag, autoRemoveDelay, onFxAdded),
        ((void(bool))HasSpawned, (void(bool))IsTouched, SpawnTreasure, RemoveMyHashtag, MaterialFxController,
            GetCurrentFlashInterval, GetDistanceToPlayer))
};

}
