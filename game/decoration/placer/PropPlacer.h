#pragma once
#include "game/decoration/placer/PropPlacerObject.h"

namespace game {

class HouseSnapshotTaker;
class PropPlacerPositioner;

/// The hand with which the player puts things into the house. It holds a target, is where that would go, and
/// places it, asks whether he means it, or gives it back.
///
/// To begin, set the `Target`, then `DisableCancelForCurrentTarget` and `HandleCancel`.
class PropPlacer : public Component
{
public:
    using CancelHandler = std::function<void(MerchandiseOrGameEntity*)>;

    /// Who places the things of some templates.
    struct PlacerObjectCategory
    {
        std::vector<Ref<GameEntity>> gameEntityTemplates;
        Ref<PropPlacerObject> placerObject;

        bool IsValidFor(const MerchandiseOrGameEntity& merchOrEntity) const;

        DESCRIBE(PlacerObjectCategory, void, (gameEntityTemplates, placerObject))
    };

    Rect validViewportRect{0, 0, 1, 1};
    Ref<PropPlacerPositioner> positioner;
    float defaultYawAngle = 90;
    float snapAngle = 15; ///< 0: it turns freely.
    Ref<PropPlacerObject> defaultPlacerObject;
    std::vector<PlacerObjectCategory> placerObjectCategories;
    Ref<game::HouseSnapshotTaker> houseSnapshotTaker;
    BoundEvent<Transform*> onConfirmStart;
    BoundEvent<> onPreviewCancel;
    BoundEvent<bool> onConfirmed;
    BoundEvent<> snappedAngleChanged;
    bool logInfo = false;

    /// A placement is completed at once, or when it has been confirmed.
    Event<PropPlacer*, PropPlacerObject*> Placed, PlaceCompleted, PlaceCheckFailed;

    static PropPlacer* Instance();

    MerchandiseOrGameEntity& Target() { return target; }
    const MerchandiseOrGameEntity& Target() const { return target; }
    bool IsPreviewing() const { return !target.IsEmpty(); }
    bool IsConfirming() const { return isConfirming; }
    bool IsWorking() const { return IsPreviewing() || isConfirming; }
    // As of the last frame.
    bool CanPlace() const { return canPlace; }
    bool CanInteract() const { return canInteract; }
    bool CanRotate() const { return canRotate; }

    PropPlacerObject* ActivePropPlacerObject();
    /// 0 for the default one, else the number of its category.
    int ActivePropPlacerObjectId();
    GameEntity* LastPlacedEntity() const;
    game::HouseSnapshotTaker* HouseSnapshotTaker() const { return houseSnapshotTaker; }

    // These belong to the current placement.
    bool DisableCancelForCurrentTarget() const { return disableCancelForCurrentTarget; }
    void DisableCancelForCurrentTarget(bool value);
    const CancelHandler& HandleCancel() const { return handleCancel; }
    void HandleCancel(CancelHandler value) { handleCancel = std::move(value); }
    const std::string& ConfirmText() const { return confirmText; }
    void ConfirmText(const std::string& value) { confirmText = value; }

    /// The point of the picture under which it is.
    Vec2 ViewportPoint() const { return viewportPoint; }
    void ViewportPoint(Vec2 value);
    /// While there is one, it stays on that prop and tools work on it.
    GameEntity* LockPositionEntity() const { return lockPositionEntity; }
    void LockPositionEntity(GameEntity* value);
    void MoveToScreenPosition(Vec2 screenPoint);
    void MoveToViewportPoint(Vec2 point);
    void MoveToGameEntity(GameEntity* entity) { MoveToGameEntity(entity, {}); }
    /// The pivot runs from -1 to 1 through its bounds.
    void MoveToGameEntity(GameEntity* entity, Vec3 normalizedPivot);
    void FreezePositionForFrames(int count) { freezePositionFrameCount += count; }
    void ResetPosition() { transform->Position({}); }

    // Degrees, from -180 to 180.
    float YawAngle() const { return angles.y; }
    void YawAngle(float value);
    float PitchAngle() const { return angles.x; }
    void PitchAngle(float value);
    float RollAngle() const { return angles.z; }
    void RollAngle(float value);
    float YawAngleSnapped() const { return Snapped(angles.y); }
    void YawAngleSnapped(float value) { YawAngle(Snapped(value)); }
    float PitchAngleSnapped() const { return Snapped(angles.x); }
    void PitchAngleSnapped(float value) { PitchAngle(Snapped(value)); }
    float RollAngleSnapped() const { return Snapped(angles.z); }
    void RollAngleSnapped(float value) { RollAngle(Snapped(value)); }
    float LastYawAngleSnapped() const { return lastSnappedAngles.y; }
    float LastPitchAngleSnapped() const { return lastSnappedAngles.x; }
    float LastRollAngleSnapped() const { return lastSnappedAngles.z; }
    void ResetRotation();
    void SetRotationByYawPitchRoll();

    void Place();
    /// After a no he holds the thing again.
    void ConfirmWithResult(bool ok);
    void Cancel();
    /// Puts back what it holds; gives whether it is free for something else now.
    bool TryToMakeWay();
    void Interact();

    void OnCreate() override;
    void OnFrame() override;

private:
    float Snapped(float angle) const;
    Vec3 SnappedAngles() const { return {PitchAngleSnapped(), YawAngleSnapped(), RollAngleSnapped()}; }
    void UpdatePosition();
    void LookAnew();
    void HandleTargetChanged(MerchandiseOrGameEntity*);
    void StartConfirmation();
    void HandlePropPlaceCompleted();
    void ForgetPlacement();

    MerchandiseOrGameEntity target;
    CancelHandler handleCancel;
    std::string confirmText;
    Ref<PropPlacerObject> lastPropPlacerObject;
    Ref<GameEntity> lockPositionEntity;
    Vec3 angles, lastSnappedAngles; ///< Pitch, yaw and roll.
    Vec2 viewportPoint{0.5f, 0.5f};
    int freezePositionFrameCount = 0;
    bool viewportPointModifiedOutside = false;
    bool disableCancelForCurrentTarget = false;
    bool isConfirming = false;
    /// Or putting back: the target is about to be cleared, whatever handlers make of it.
    bool isPlacing = false;
    bool canPlace = false, canInteract = false, canRotate = false;

    DESCRIBE(PropPlacer, Component,
        (validViewportRect, positioner, defaultYawAngle, snapAngle, defaultPlacerObject,
            placerObjectCategories, houseSnapshotTaker, onConfirmStart, onPreviewCancel, onConfirmed,
            snappedAngleChanged, logInfo),
        (Place, ConfirmWithResult, Cancel, Interact, ResetPosition, ResetRotation, MoveToScreenPosition,
            MoveToViewportPoint, (void(GameEntity*))MoveToGameEntity, FreezePositionForFrames,
            (void(const std::string&))ConfirmText, (void(bool))DisableCancelForCurrentTarget, IsPreviewing,
            IsConfirming, IsWorking, CanPlace, CanInteract, CanRotate, LastPlacedEntity,
            (Vec2() const)ViewportPoint, (void(GameEntity*))LockPositionEntity, (float() const)YawAngle,
            (float() const)PitchAngle, (float() const)RollAngle, (float() const)YawAngleSnapped,
            (float() const)PitchAngleSnapped, (float() const)RollAngleSnapped, LastYawAngleSnapped))
};

/// What becomes of a merchandise that is put back.
class PropPlacerSharedCancelHandlers
{
public:
    /// It is owned again.
    static void RestoreMerchandiseAmount(MerchandiseOrGameEntity* target);
    /// It was never bought.
    static void RestoreMerchandiseAmountAndRefund(MerchandiseOrGameEntity* target);
};

}
