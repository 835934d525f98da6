/*
 * Counts how often one prop bumps into another. A routine waits for play to begin, then puts a
 * detector on the mission's object and points it at the prop that is to be hit. The detector
 * reports each contact to a handler, which sifts out wrong hitters and hits that follow too soon,
 * and then raises the count that progress is made from. The design class supplies both objectives,
 * the number of hits and the effect.
 */
#include "game/missions/kinds/MissionCollision.h"
#include "engine/physics/Contact.h"
#include "game/entities/GameEntity.h"
#include "game/flow/GameDirector.h"
#include "game/missions/kinds/MissionObjectMovement.h"

namespace game {

Routine MissionCollision::ListenOncePlayBegins()
{
    // The prop is looked up after this wait and not before it, so the detector gets the one that
    // holds the objective once play has begun.
    while (GameDirector::InstanceCurrentStateType() != GameDirectorStateType::DoMission)
        co_await NextFrame();
    GameEntity* target = AchieverOf(collisionObjective);
    // With no prop there is no detector, so the count stays at 0.
    if (!target) {
        Log::Warning(this, "{0} failed to initialize detector, collision mission won't work.", *this);
        co_return;
    }
    auto* detector = object->Add<GameEntityCollisionDetector>();
    detector->Settings(entityCollisionDetectorSettings);
    detector->Actor(target);
    detector->CollisionDetected.Add(this, &MissionCollision::HandleCollisionDetected);
}

// Nobody sees which of his hands is the right one.
static bool IsMeant(GameEntity* hitter, GameEntity* named)
{
    constexpr auto handOf = &MissionObjectMovement::FindPlayerObjectPickerByHandEntity;
    // With a hand named, either hand will do; any other prop must be the very one named.
    return hitter == named || (handOf(hitter) && handOf(named));
}

void MissionCollision::HandleCollisionDetected(const Contact& collision)
{
    const float elapsed = Time::Now() - lastCollisionTime;
    GameEntity* hitter = GameEntity::GetFrom(collision.other.Get());
    // An ignored contact leaves the last time as it was. With an interval of 0.3, after a hit at
    // 5.0 one at 5.2 is dropped, but one at 5.35 counts, as it is measured from 5.0. The hitter is
    // checked for null first, or it would equal an objective that has no prop.
    if (!Enabled() || elapsed < minCollisionInterval || !hitter ||
        !IsMeant(hitter, AchieverOf(colliderObjective)))
        return;
    if (logInfo)
        Log::Info(this, "Valid collision of {0}. Speed = {1:f2}, time elapsed = {2:f2}", hitter,
            collision.relativeVelocity.Length(), elapsed);
    ++collisionCount;
    lastCollisionTime = Time::Now();
    // The effect is optional and the hit counts without it. It appears at the first contact point,
    // or at the middle of the hitter if the contact brings no points.
    if (SceneObject* effect = collisionFxSpawner ? collisionFxSpawner->Spawn() : nullptr)
        effect->transform->Position(collision.points.empty()
                ? hitter->PhysicsInfo().GetCachedColliderBounds(true).center
                : collision.points[0].point);
}

class MissionCollisionDesign : public MissionKindDesign<MissionCollision>
{
public:
    std::shared_ptr<GameEntityObjectiveDesign> colliderObjectiveDesign = NewObjectiveDesign();
    std::shared_ptr<GameEntityObjectiveDesign> collisionObjectiveDesign = NewObjectiveDesign();
    int targetCollisionCount = 10;
    Ref<SceneObject> collisionFx;
    LocalizedText overrideDescriptionFormat;

    MissionCollisionDesign()
        : MissionKindDesign(&overrideDescriptionFormat, {&colliderObjectiveDesign, &collisionObjectiveDesign})
    {}

    std::vector<std::string> GetBonusToStringForStoryTextParams() const override
    {
        return {ToText(targetCollisionCount)};
    }

protected:
    const LocalizedText& DefaultFormat(const MissionCollision& kind) const override
    {
        return kind.descriptionFormat;
    }
    void SetupMissionByDesignChoice(
        MissionCollision& mission, const MissionDesignChoice& choice, bool) override
    {
        const auto* pair = dynamic_cast<const MissionDesignChoiceOfObjectives*>(&choice);
        if (!pair)
            return WarnOfFailedSetup(mission, choice);
        // The order follows the constructor's list: first what hits, then what is hit.
        mission.colliderObjective = pair->GetObjectiveAt(0);
        mission.collisionObjective = pair->GetObjectiveAt(1);
        mission.targetCollisionCount = targetCollisionCount;
        mission.descriptionFormat = DescriptionFormat();
        if (collisionFx)
            mission.SetCollisionFx(collisionFx);
    }

    DESCRIBE(MissionCollisionDesign, MissionKindDesign,
        (colliderObjectiveDesign, collisionObjectiveDesign, targetCollisionCount, collisionFx,
            overrideDescriptionFormat))
};

}
