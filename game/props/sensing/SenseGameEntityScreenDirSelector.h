#pragma once
#include "framework/values/Ranges.h"
#include "game/props/sensing/SenseGameEntity.h"

namespace engine {
class Camera;
}

namespace game {

/// Chooses among what a sensor senses by a direction on the screen, weighing the angle against the distance.
class SenseGameEntityScreenDirSelector : public Component
{
public:
    enum class TargetPositionType
    {
        ClosestPoint = 0,
        BoundsCenter = 1
    };
    /// What lies off the direction counts as farther away.
    struct DirAngleDistanceScaler
    {
        ClampRangeFloat dirAngleRange{{15, 90}};
        Curve sqrDistanceScaleByDirAngleProgress{{0, 1}, {1, 25}};
        float largerAngleSqrDistanceScale = 999999;

        float GetSqrDistanceScale(float angle) const;

        DESCRIBE(DirAngleDistanceScaler, void,
            (dirAngleRange, sqrDistanceScaleByDirAngleProgress, largerAngleSqrDistanceScale))
    };

    Ref<SenseGameEntity> senseGameEntity;
    Ref<Transform> centerWaypoint;
    /// A direction may also be meant from there, but counts as a little off then: from the man, not his hand.
    Ref<Transform> otherCenterWaypoint;
    float otherCenterDirAngleOffset = 10;
    float worldDirAngleOffset = 0; ///< Likewise for a direction that is meant along the ground.
    float keysDirAngle = 0; ///< Keys know eight directions only: each means all that lies so far off it.
    TargetPositionType targetPositionType = TargetPositionType::BoundsCenter;
    float maxDirAngleIfCenterInsideTargetBounds = 90;
    float minDirInputToSelectTarget = 0.9f;
    DirAngleDistanceScaler dirAngleDistanceScaler;
    float preferedEntityDirAngleOffset = -5;
    /// Turned by less than that, or for less than the delay, the direction goes on meaning the same, wherever
    /// the centre has got to meanwhile. 0: it may mean another in every frame.
    float minTurnToSelectAnew = 0;
    float selectAnewDelay = 0.12f; ///< Two keys hardly ever come up at once.
    /// What is so near is about to be grabbed. Only a push away from it means another, as the way to its
    /// middle turns a lot in the last moment.
    float distanceToKeep = 0;
    /// Added to all distances, or what touches the centre would lie in any direction.
    float distanceOffset = 0;
    float pickedEntitySqrDistanceScale = 1; ///< Of what a hand holds already.
    // Furniture counts as so much farther away, and what the card needs as so much nearer.
    float fixedEntityDistanceOffset = 0, neededEntityDistanceBonus = 0;
    float neededEntityMaxDistance = Unlimited; ///< Nor does it count as farther than that.
    float refusedEntitySqrDistanceScale = 1;   ///< Of what he was just made to let go of at once.
    bool logInfo = false;

    GameEntity* SelectedGameEntity() const { return selectedGameEntity; }
    void SelectedGameEntity(GameEntity* value);
    Vec2 DirInput() const { return dirInput; }
    void DirInput(Vec2 value) { dirInput = value; }
    /// Where the direction leads in the room: what lies there is meant as well. Zero: only the screen counts.
    void WorldDirInput(Vec3 value) { worldDirInput = value; }
    void SelectGameEntity();
    /// The player didn't mean it. For some seconds other things go first.
    void Refuse(GameEntity& thing);
    bool HasRefused(const GameEntity* thing) const;

    void OnEnable() override
    {
        pushTime = Time::Now();
        selectedGameEntity = nullptr;
        SelectGameEntity();
    }
    void OnFrame() override { SelectGameEntity(); }

private:
    void SelectAnew();
    bool MeansTheSame();
    float AngleTo(Vec3 target, Vec3 centre, const Camera& camera) const;
    /// The less the better; unlimited for what lies in no direction.
    float Score(const SenseGameEntity::DistanceInfo& info, const Camera& camera) const;

    Ref<GameEntity> selectedGameEntity;
    Vec2 dirInput;
    Vec3 worldDirInput;
    Vec2 selectDir; ///< The direction that chose.
    float lastSelectDirTime = 0;
    float pushTime = 0; ///< When it began. Nor do two keys go down at once.
    std::vector<std::pair<Ref<GameEntity>, float>> refused; ///< And until when.

    DESCRIBE(SenseGameEntityScreenDirSelector, Component,
        (senseGameEntity, centerWaypoint, otherCenterWaypoint, otherCenterDirAngleOffset, worldDirAngleOffset,
            keysDirAngle, targetPositionType, maxDirAngleIfCenterInsideTargetBounds,
            minDirInputToSelectTarget, dirAngleDistanceScaler, preferedEntityDirAngleOffset,
            minTurnToSelectAnew, selectAnewDelay, distanceToKeep, distanceOffset,
            pickedEntitySqrDistanceScale, fixedEntityDistanceOffset, neededEntityDistanceBonus,
            neededEntityMaxDistance, refusedEntitySqrDistanceScale, logInfo),
        (SelectGameEntity, (void(Vec2))DirInput))
};
DESCRIBE_ENUM(SenseGameEntityScreenDirSelector::TargetPositionType, ClosestPoint, BoundsCenter)

}
