/*
 * Holds the settings and the count of a mission about bumping props together. Starting it launches
 * the listening routine, whose handler raises the count, and progress is that count's share of the
 * target. The description is filled from the same target, so text and progress agree.
 */
#pragma once
#include "framework/motion/spawning/TemplateSpawner.h"
#include "game/entities/sensing/GameEntityCollisionDetector.h"
#include "game/missions/Wording.h"
#include "game/missions/kinds/MissionKindDesign.h"

namespace game {

/// Asks to bump one prop on another so many times.
class MissionCollision : public Mission
{
public:
    std::shared_ptr<GameEntityObjective> colliderObjective = NewObjective();  ///< What hits.
    std::shared_ptr<GameEntityObjective> collisionObjective = NewObjective(); ///< What is hit.
    LocalizedText descriptionFormat;                                          ///< {2} is the number of hits.
    int targetCollisionCount = 10;
    Ref<GameEntityCollisionDetectorSettings> entityCollisionDetectorSettings;
    // In seconds, measured from the last hit that counted; it keeps one bump with several contacts
    // from counting more than once.
    float minCollisionInterval = 0.3f;
    Ref<TemplateSpawner> collisionFxSpawner;
    bool logInfo = false;

    void SetCollisionFx(SceneObject* effect)
    {
        // Without a spawner the effect is dropped silently, and hits show none.
        if (collisionFxSpawner)
            collisionFxSpawner->Template(effect);
    }

    bool IsAccumulativeProgress() const override { return true; }
    bool CanConflictWithOtherMissions() const override { return false; }
    std::string Description() const override
    {
        return Filled(
            descriptionFormat, TitleOf(colliderObjective), TitleOf(collisionObjective), targetCollisionCount);
    }
    std::vector<LocalizedText> GetAllLocalizedTexts() const override { return {descriptionFormat}; }

    void OnStart() override { StartRoutine("Listen", ListenOncePlayBegins()); }

protected:
    float CalculateMissionCompleteProgress() override
    {
        // Three hits of ten give 0.3.
        return InverseLerp(0, targetCollisionCount, collisionCount);
    }
    GameEntityObjectives GetObjectives() const override { return {colliderObjective, collisionObjective}; }

private:
    Routine ListenOncePlayBegins();
    void HandleCollisionDetected(const Contact& collision);

    // Far enough back that the first hit isn't held off by the interval, even at time 0.
    float lastCollisionTime = -999;
    int collisionCount = 0;

    DESCRIBE(MissionCollision, Mission,
        (colliderObjective, collisionObjective, descriptionFormat, targetCollisionCount,
            entityCollisionDetectorSettings, minCollisionInterval, collisionFxSpawner, logInfo))
};

}
