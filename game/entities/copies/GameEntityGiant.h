#pragma once
#include "framework/wiring/Events.h"
#include "game/entities/GameEntity.h"

namespace framework {
class ScaleTransitionWidget;
class WidgetTransitionManager;
}

namespace game {

class MerchandiseOrGameEntity;
class CameraPointOfInterestBuilder;
class GameEntityClearModifier;
class GameEntityDummy;
class GameEntityScaleModifier;

/// Builds a huge, immovable copy of a prop as the set piece of a dream.
class GameEntityGiant : public Component
{
public:
    TransformEvent onInstanceJustSpawned, onCleanDone, onInstanceUpdateDone; ///< With the copy.
    Ref<Merchandise> targetMerchandise;
    Ref<GameEntity> targetEntity;
    /// Carries the copy, and enlarges it by a `WidgetTransitionManager` with a `ScaleTransitionWidget` whose
    /// `scaleOut` is 1.
    Ref<Transform> scaleRoot;
    Ref<SceneObject> cameraBounds; ///< Gets the giant's size.
    Ref<PhysicsMaterial> hardPhysicMaterial;
    bool isMassByScale = false;
    float mass = 1;
    Interpolation rigidInterpolationType = Interpolation::None;
    bool isKeepDistanceWithPlayer = true;
    float distanceWithPlayer = 1.5f; ///< The z in the world at which its front ends.
    bool eularYFollowScaleRoot = true;
    bool buildInterestPointForInstance = true;
    Ref<CameraPointOfInterestBuilder> cameraInterestPointBuilder; ///< None: one below.
    bool copyFromEntity = false;                                  ///< Rather than from the merchandise.
    bool notCopyRotationFromEntity = false;
    bool noCollider = false;
    bool notCastShadow = false;
    Ref<GameEntityClearModifier> clearModifier; ///< None: the one beside it. Likewise the next two.
    Ref<GameEntityScaleModifier> scaleModifier;
    Ref<GameEntityDummy> entityDummy;
    bool isDebugNewBounds = false;

    GameEntity* TargetEntity() const { return targetEntity; }
    /// Also takes its merchandise. None is ignored.
    void TargetEntity(GameEntity* value);
    Merchandise* TargetMerchandise() const { return targetMerchandise; }
    void TargetMerchandise(Merchandise* value);
    void SetTargetMerchandiseByGameEntity(GameEntity* gameEntity);

    /// An entity as it is now, or else a merchandise as it is sold.
    void CopyFrom(const MerchandiseOrGameEntity& prop);
    /// Builds the giant anew.
    void UpdateInstance();
    Ref<SceneObject> GiantInstance() const { return giant ? giant->object : nullptr; }
    Ref<GameEntity> GiantGameEntity() const { return giant; }
    /// Made if there is none.
    GameEntityDummy* EntityDummy();

    // How the last one was built, for whoever tunes it.
    Ref<framework::WidgetTransitionManager> ScaleTran() const;
    Ref<framework::ScaleTransitionWidget> ScaleWidget() const;
    std::string BoundsOriginal() const { return ToText(boundsOriginal); }
    std::string BoundsScaled() const { return ToText(boundsScaled); }
    float CurrentScaleRatio() const { return currentScaleRatio; }
    float BoundsFrontPointZ() const { return boundsScaled.Min().z; }
    float CorrectionOffsetZ() const { return distanceWithPlayer - BoundsFrontPointZ(); }

    void OnCreate() override;
    void OnFrame() override;

private:
    GameEntity* MakeCopy();
    void Strip();
    void AddMeshColliders() const;
    void ShowMostDetail() const;
    void Turn() const;
    void StandOnScaleRoot() const;
    void Enlarge();
    void SwitchOffShadows() const;
    void KeepDistance() const;
    Routine BecomeBody();
    void Transit(bool isIn) const;

    Ref<GameEntity> giant;
    Bounds boundsOriginal, boundsScaled;
    float currentScaleRatio = 1;

    DESCRIBE(GameEntityGiant, Component,
        (onInstanceJustSpawned, onCleanDone, onInstanceUpdateDone, targetMerchandise, targetEntity, scaleRoot,
            cameraBounds, hardPhysicMaterial, isMassByScale, mass, rigidInterpolationType,
            isKeepDistanceWithPlayer, distanceWithPlayer, eularYFollowScaleRoot,
            buildInterestPointForInstance, cameraInterestPointBuilder, copyFromEntity,
            notCopyRotationFromEntity, noCollider, notCastShadow, clearModifier, scaleModifier, entityDummy,
            isDebugNewBounds),
        ((void(GameEntity*))TargetEntity, (void(Merchandise*))TargetMerchandise,
            SetTargetMerchandiseByGameEntity, UpdateInstance, GiantInstance, GiantGameEntity, ScaleTran,
            ScaleWidget, BoundsOriginal, BoundsScaled, CurrentScaleRatio, BoundsFrontPointZ,
            CorrectionOffsetZ))
};

}
