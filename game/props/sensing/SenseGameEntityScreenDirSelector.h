/*
 * Holds the settings, input and result of a choice by screen direction. DirInput is merely stored,
 * and the SelectGameEntity of the next frame reads it, so the result follows the input without a
 * further call. Enabling chooses at once, which spares readers a frame with an old result. A value
 * set through SelectedGameEntity lasts only until the next selection.
 */
#pragma once
#include "framework/values/Ranges.h"
#include "game/props/sensing/SenseGameEntity.h"

namespace engine {
class Camera;
}

namespace game {

/// Toolbox: Chooses among what a sensor senses by a direction on the screen, weighing the angle against the
/// distance.
class SenseGameEntityScreenDirSelector : public Component
{
public:
    enum class TargetPositionType
    {
        ClosestPoint = 0,
        // The middle of the entity's collider bounds; this choice also brings in the angle cap
        // below.
        BoundsCenter = 1
    };
    /// What lies off the direction counts as farther away.
    struct DirAngleDistanceScaler
    {
        ClampRangeFloat dirAngleRange{{15, 90}};
        Curve sqrDistanceScaleByDirAngleProgress{{0, 1}, {1, 25}};
        // Applies beyond the range's maximum and is finite, so such a target can still win when
        // there is nothing better.
        float largerAngleSqrDistanceScale = 999999;

        float GetSqrDistanceScale(float angle) const;

        DESCRIBE(DirAngleDistanceScaler, void,
            (dirAngleRange, sqrDistanceScaleByDirAngleProgress, largerAngleSqrDistanceScale))
    };

    Ref<SenseGameEntity> senseGameEntity;
    Ref<Transform> centerWaypoint;
    TargetPositionType targetPositionType = TargetPositionType::BoundsCenter;
    // In degrees, and without effect for ClosestPoint.
    float maxDirAngleIfCenterInsideTargetBounds = 90;
    // At 0.9, an input of (0.6, 0.6), about 0.85 long, selects nothing.
    float minDirInputToSelectTarget = 0.9f;
    DirAngleDistanceScaler dirAngleDistanceScaler;
    // A negative value favours the preferred entity: 40 degrees off counts as 35.
    float preferedEntityDirAngleOffset = -5;
    bool logInfo = false;

    GameEntity* SelectedGameEntity() const { return selectedGameEntity; }
    void SelectedGameEntity(GameEntity* value);
    Vec2 DirInput() const { return dirInput; }
    void DirInput(Vec2 value) { dirInput = value; }
    virtual void SelectGameEntity();

    void OnEnable() override
    {
        selectedGameEntity = nullptr;
        SelectGameEntity();
    }
    void OnFrame() override { SelectGameEntity(); }

private:
    /// The less the better; unlimited for what lies in no direction.
    float Score(const SenseGameEntity::DistanceInfo& info, const Camera& camera) const;

    Ref<GameEntity> selectedGameEntity;
    Vec2 dirInput;

    DESCRIBE(SenseGameEntityScreenDirSelector, Component,
        (senseGameEntity, centerWaypoint, targetPositionType, maxDirAngleIfCenterInsideTargetBounds,
            minDirInputToSelectTarget, dirAngleDistanceScaler, preferedEntityDirAngleOffset, logInfo),
        (SelectGameEntity, (void(Vec2))DirInput, (void(GameEntity*))SelectedGameEntity))
};
DESCRIBE_ENUM(SenseGameEntityScreenDirSelector::TargetPositionType, ClosestPoint, BoundsCenter)

}
