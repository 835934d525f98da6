/*
 * Takes a held target through to a placed prop. Setting the target makes HandleTargetChanged hand
 * a copy to the active placer object, and OnFrame then turns and moves the placer and notes what
 * that object allows. Place looks and checks afresh, lets the active object put the prop down, and
 * either completes at once or stays confirming until ConfirmWithResult is called. A no asks for an
 * undo and, if that works, takes the target back with its cancel settings. Those settings belong
 * to one placement and end with ForgetPlacement, while isPlacing keeps event handlers from
 * starting Place or Cancel inside another.
 */
#include "game/decoration/placer/PropPlacer.h"

#include "engine/physics/Physics.h"
#include "engine/rendering/Camera.h"
#include "engine/system/Reset.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/Singletons.h"
#include "framework/wiring/maths/MathAddons.h"
#include "game/decoration/placer/PropPlacerPositioner.h"
#include "game/decoration/tools/DecoToolForGameEntity.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityPropPlacerInteractions.h"
#include "game/entities/sensing/GameEntityScreenPointDetector.h"
#include "game/house/rooms/RoomStorage.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

static ObjectInstanceFinder<PropPlacer> finder;
static const ResetAtStart forget{[] { finder.Refresh(); }};

static Vec2 Flat(Vec3 point) { return {point.x, point.y}; }

bool PropPlacer::PlacerObjectCategory::IsValidFor(const MerchandiseOrGameEntity& merchOrEntity) const
{
    // Counts the merchandise of a prop that is being moved too, so that it gets the same placer
    // object as when it was new. A target without merchandise fits no category.
    const Merchandise* merchandise = merchOrEntity.MerchandiseIncludingEntityOwned();
    return merchandise && std::ranges::any_of(gameEntityTemplates, [&](const GameEntity* model) {
        return model && merchandise->IsTemplateSameAs(model);
    });
}

PropPlacer* PropPlacer::Instance() { return finder.Instance(); }

PropPlacerObject* PropPlacer::ActivePropPlacerObject()
{
    // The first category that fits wins, so their order matters when two of them share a template.
    // If that one has no placer object, the default is used and later categories aren't tried.
    const auto category = std::ranges::find_if(
        placerObjectCategories, [&](const PlacerObjectCategory& each) { return each.IsValidFor(target); });
    if (category != placerObjectCategories.end() && category->placerObject)
        return category->placerObject;
    // Made on first need and kept, so that later calls give the same object and comparisons with
    // it hold.
    if (!defaultPlacerObject)
        defaultPlacerObject = object->Add<PropPlacerPreviewObject>();
    return defaultPlacerObject;
}

int PropPlacer::ActivePropPlacerObjectId()
{
    // Asked for first, since this may create the default object with which the loop compares.
    const PropPlacerObject* active = ActivePropPlacerObject();
    // Counted from 1: the object of the third category gives 3. If two categories share an object,
    // the lower number is given.
    for (int i = 0; active != defaultPlacerObject && i < std::ssize(placerObjectCategories); ++i)
        if (placerObjectCategories[i].placerObject == active)
            return i + 1;
    return 0;
}

GameEntity* PropPlacer::LastPlacedEntity() const
{
    return lastPropPlacerObject ? lastPropPlacerObject->LastPlacedEntity() : nullptr;
}

void PropPlacer::DisableCancelForCurrentTarget(bool value)
{
    // Only a held target can be locked against cancelling, so the target has to be set first.
    // Unlocking is accepted at any time.
    if (value && !IsPreviewing())
        Log::Warning(this, "Cannot disable cancel action, current target is null!");
    else
        disableCancelForCurrentTarget = value;
}

void PropPlacer::ViewportPoint(Vec2 value)
{
    // Keeps the value within the valid rectangle, then within the picture. With min 0.1 and size
    // 0.8, 0.95 becomes 0.9 and 0.02 becomes 0.1. Clamping to 0 and 1 comes last, so a rectangle
    // that reaches past the picture can't lead the point out of it.
    const auto within = [](float x, float min, float size) {
        return Clamp01(std::max(min, std::min(x, min + size)));
    };
    const Rect& valid = validViewportRect;
    viewportPoint = {within(value.x, valid.x, valid.width), within(value.y, valid.y, valid.height)};
}

void PropPlacer::LockPositionEntity(GameEntity* value) { lockPositionEntity = value; }

void PropPlacer::MoveToScreenPosition(Vec2 screenPoint)
{
    if (const Camera* camera = Camera::Main())
        MoveToViewportPoint(Flat(camera->ScreenToViewport({screenPoint.x, screenPoint.y, 0})));
}

void PropPlacer::MoveToViewportPoint(Vec2 point)
{
    ViewportPoint(point);
    // A lock would pull the placer back to its prop in the next UpdatePosition.
    lockPositionEntity = nullptr;
    // Tells UpdatePosition to keep this point instead of working it out from where the placer
    // stands.
    viewportPointModifiedOutside = true;
    if (positioner)
        positioner->isOffering = false;
}

void PropPlacer::MoveToGameEntity(GameEntity* entity, Vec3 normalizedPivot)
{
    if (!entity)
        return Log::Warning(this, "GameEntity is null, cannot move to it!");
    const Bounds bounds = entity->GetBoundsSafely();
    // A pivot of 0 is the middle. With a middle at height 1 and a half height of 0.5, a pivot of 1
    // upwards gives 1.5.
    transform->Position(bounds.center + Scale(normalizedPivot, bounds.extents));
    // The point in the picture has to follow the new place, or the two would disagree until the
    // next update.
    if (const Camera* camera = Camera::Main())
        ViewportPoint(Flat(camera->WorldToViewport(transform->Position())));
    viewportPointModifiedOutside = true;
}

void PropPlacer::YawAngle(float value) { angles.y = MathAddons::FormatAngleInDegree(value); }

void PropPlacer::PitchAngle(float value) { angles.x = MathAddons::FormatAngleInDegree(value); }

void PropPlacer::RollAngle(float value) { angles.z = MathAddons::FormatAngleInDegree(value); }

float PropPlacer::Snapped(float angle) const
{
    // With steps of 15, 50 becomes 45. A half goes to the even step in the usual rounding mode:
    // 22.5 and 37.5 both become 30. Zero is caught first, as it would be divided by.
    return snapAngle == 0 ? angle : snapAngle * std::nearbyint(angle / snapAngle);
}

void PropPlacer::ResetRotation()
{
    angles = {};
    YawAngle(defaultYawAngle);
    // Taken over silently, so that OnFrame doesn't report the reset as a turn.
    lastSnappedAngles = SnappedAngles();
}

void PropPlacer::SetRotationByYawPitchRoll()
{
    // Only the transform gets the snapped angles. The stored ones stay exact, so small turns add
    // up: with steps of 15, two turns of 5 from 0 make 10, which shows as 15.
    const Vec3 snapped = SnappedAngles();
    transform->Rotation(MathAddons::RotationFromYawPitchRoll(snapped.y, snapped.x, snapped.z));
}

void PropPlacer::OnCreate()
{
    ResetRotation();
    // From here on, setting the target is enough to bring the placer objects up to date.
    target.Changed.Add(this, &PropPlacer::HandleTargetChanged);
}

void PropPlacer::HandleTargetChanged(MerchandiseOrGameEntity*)
{
    // The old holders are emptied before the active one gets its copy, so the placer leaves the
    // target with one object only. An emptied target clears the active one in the same way.
    PropPlacerObject* active = ActivePropPlacerObject();
    if (defaultPlacerObject && defaultPlacerObject != active)
        defaultPlacerObject->Target().SetToNull();
    for (const PlacerObjectCategory& category : placerObjectCategories)
        if (category.placerObject && category.placerObject != active)
            category.placerObject->Target().SetToNull();
    active->Target().CopyFrom(target);
}

void PropPlacer::OnFrame()
{
    // Whoever has pressed on his way out of the room wouldn't see what he is asked about.
    if (const RoomStorage* rooms = RoomStorage::Instance(); isConfirming && rooms && rooms->IsChangingRoom())
        ConfirmWithResult(false);
    if (IsWorking())
        SetRotationByYawPitchRoll();
    // One frame is used up in each call. Calls to FreezePositionForFrames add up, so 2 and then 3
    // hold it for five frames.
    if (freezePositionFrameCount > 0)
        --freezePositionFrameCount;
    else
        UpdatePosition();
    // Hands the moves made above to the physics before the checks below ask what is in the way.
    if (IsWorking())
        Physics::SyncTransforms();

    // Raised once even if several angles have changed. The last angles are updated after it, so a
    // handler can still read the ones from before the turn.
    if (SnappedAngles() != lastSnappedAngles) {
        snappedAngleChanged.Raise();
        lastSnappedAngles = SnappedAngles();
    }
    const PropPlacerObject* active = ActivePropPlacerObject();
    // Kept for displays. Place and Interact don't rely on these but check again.
    canPlace = active->CheckCanPlace().success;
    canInteract = active->CheckCanInteract().success;
    const Merchandise* merchandise = target.MerchandiseIncludingEntityOwned();
    canRotate = merchandise && merchandise->propPlacerInfo.canRotate;
}

void PropPlacer::UpdatePosition()
{
    // Comes first, and marks the point as set, so that the preview below doesn't replace it.
    if (lockPositionEntity)
        MoveToGameEntity(lockPositionEntity);
    if (IsPreviewing()) {
        if (const Camera* camera = Camera::Main(); camera && !viewportPointModifiedOutside)
            ViewportPoint(Flat(camera->WorldToViewport(transform->Position())));
        // Reading the mark also clears it, so it counts for one update. A point set from outside
        // ends steering; nothing here turns steering on again.
        const bool isPointed = std::exchange(viewportPointModifiedOutside, false);
        if (positioner) {
            positioner->isSteered &= !isPointed;
            // With a positioner, its answer replaces any place that was set before in this update.
            transform->Position(positioner->GetPosition());
        }
    } else if (isConfirming && LastPlacedEntity() && !LastPlacedEntity()->Get<DecoToolForGameEntity>()) {
        MoveToGameEntity(LastPlacedEntity()); // A tool's picture hangs beside the point that it shows.
    }
}

/// What was found out in the last frame may have been about another thing, or before something came there.
void PropPlacer::LookAnew()
{
    // A frozen placer stays where it is even when a button is pressed.
    if (freezePositionFrameCount == 0)
        UpdatePosition();
    // After the move, so that the tool looks from the place that was just worked out.
    if (const DecoToolForGameEntity* tool = DecoToolForGameEntity::InHand(); tool && tool->entityDetector)
        tool->entityDetector->Detect();
}

void PropPlacer::Place()
{
    if (isPlacing)
        return;
    LookAnew();
    // Held for the whole call, because clearing the target below may make another object the
    // active one.
    const Ref<PropPlacerObject> active = ActivePropPlacerObject();
    const PropPlacerObject::CheckResult check = active->CheckCanPlace();
    const Ref<GameEntity> placed = check.success ? active->Place() : nullptr;
    // A failed check and a placing that yields nothing end alike: the target stays in hand and can
    // be tried again.
    if (!placed) {
        PlaceCheckFailed.Raise(this, active);
        if (logInfo)
            Log::Info(this, "Cannot place. message = {0}", check.message);
        return;
    }

    isPlacing = true;
    lastPropPlacerObject = active;
    // Asked before any handler runs and while the target is still set, so that the prop and the
    // placer act on the same answer.
    const bool needConfirm = active->NeedConfirm();
    Placed.Raise(this, active);
    // Tested again, since a handler of Placed may have destroyed the prop.
    if (placed)
        placed->PropPlacerInteractions().OnPlaced(needConfirm);
    needConfirm ? StartConfirmation() : HandlePropPlaceCompleted();
    // Emptied only now, so the handlers above still find what was placed. Since isPlacing is set,
    // they can't cancel it meanwhile.
    target.SetToNull();
    isPlacing = false;
    // A tool that failed has ended its confirmation already, and has given back what it cost.
    if (!isConfirming)
        ForgetPlacement();
}

void PropPlacer::StartConfirmation()
{
    // Set before anyone is told, so that the prop can answer from within its message. If it does,
    // the question is over and onConfirmStart isn't raised.
    isConfirming = true;
    if (const GameEntity* placed = LastPlacedEntity())
        Send(placed->object, "HandleConfirmStart");
    if (isConfirming)
        onConfirmStart.Raise(LastPlacedEntity() ? LastPlacedEntity()->transform : transform);
}

void PropPlacer::HandlePropPlaceCompleted()
{
    const Ref<GameEntity> placed = LastPlacedEntity();
    // Forgotten before the handlers run, so that they don't meet the text or the cancel handler of
    // a finished placement.
    ForgetPlacement();
    PlaceCompleted.Raise(this, lastPropPlacerObject);
    if (placed)
        placed->PropPlacerInteractions().OnPlaceConfirmed(true);
    if (placed)
        Send(placed->object, "HandlePlaceCompleted");
}

void PropPlacer::ForgetPlacement()
{
    handleCancel = nullptr;
    confirmText.clear();
    disableCancelForCurrentTarget = false;
}

void PropPlacer::ConfirmWithResult(bool ok)
{
    if (!isConfirming)
        return Log::Warning(this, "Not confirming, cannot confirm with result {0}", ok);
    // Lowered before the event, so that a second answer from a handler is only logged.
    isConfirming = false;
    onConfirmed.Raise(ok);
    confirmText.clear();
    if (ok)
        return HandlePropPlaceCompleted();

    if (const Ref<GameEntity> placed = LastPlacedEntity()) {
        // The prop hears of the no before the undo, while it is still there to react.
        placed->PropPlacerInteractions().OnPlaceConfirmed(false);
        Send(placed->object, "HandleConfirmCanceled");
    }
    const bool isUndone = lastPropPlacerObject && lastPropPlacerObject->UndoPlace();
    // The thing is in hand again, so its cancel handler and cancel lock are kept. Without an undo
    // nothing is left to give back, and they go.
    if (isUndone)
        target.CopyFrom(lastPropPlacerObject->Target());
    else
        ForgetPlacement();
    if (logInfo)
        Log::Info(this, "Undo success = {0}", isUndone);
}

void PropPlacer::Cancel()
{
    if (!IsPreviewing() || disableCancelForCurrentTarget || isPlacing)
        return;
    // Keeps a handler from placing the very thing that is being given back.
    isPlacing = true;
    // Taken out before it is called, so that it can't run twice. It gets the target while that is
    // still filled; without a handler, the target is just cleared.
    if (const CancelHandler giveBack = std::exchange(handleCancel, nullptr))
        giveBack(&target);
    onPreviewCancel.Raise();
    target.SetToNull();
    ForgetPlacement();
    isPlacing = false;
}

bool PropPlacer::TryToMakeWay()
{
    Cancel();
    // Still busy if cancelling is disabled, a question is open, or a placement is under way.
    if (IsWorking() || isPlacing)
        return false;
    // Cancel returns early when nothing is held, so settings made without a target are dropped
    // here.
    ForgetPlacement();
    return true;
}

void PropPlacer::Interact()
{
    LookAnew();
    PropPlacerObject* active = ActivePropPlacerObject();
    if (const PropPlacerObject::CheckResult check = active->CheckCanInteract(); check.success)
        active->Interact();
    else if (logInfo)
        Log::Info(this, "Cannot interact. message = {0}", check.message);
}

static Merchandise* GiveBack(const MerchandiseOrGameEntity* target, std::string_view handlerName)
{
    // A prop that is merely being moved doesn't count as merchandise here, so it isn't added to
    // the stock. The null result then also keeps the caller from refunding it.
    Merchandise* merchandise = target ? target->Merchandise() : nullptr;
    if (merchandise)
        merchandise->Amount(merchandise->Amount() + 1);
    else
        Log::Warning({}, "CancelHandler {0} is not valid for target {1}.", handlerName, target);
    return merchandise;
}

void PropPlacerSharedCancelHandlers::RestoreMerchandiseAmount(MerchandiseOrGameEntity* target)
{
    GiveBack(target, "RestoreMerchandiseAmount");
}

void PropPlacerSharedCancelHandlers::RestoreMerchandiseAmountAndRefund(MerchandiseOrGameEntity* target)
{
    if (Merchandise* merchandise = GiveBack(target, "RestoreMerchandiseAmountAndRefund"))
        merchandise->Refund();
}

/// Lets any part of a scene drive the placer.
class PropPlacerAgent : public Component
{
public:
    static PropPlacer* Placer() { return PropPlacer::Instance(); }

    /// For free, unless the placer holds a merchandise already.
    void SetMerchandise(Merchandise* merchandise)
    {
        // Asked in this order because TryToMakeWay cancels what is held: a merchandise in hand is
        // kept, while a prop that was being moved is put back first.
        if (Placer() && !Placer()->Target().Merchandise() && Placer()->TryToMakeWay())
            Placer()->Target().Merchandise(merchandise);
    }

    void Place() { Call(&PropPlacer::Place); }
    void Interact() { Call(&PropPlacer::Interact); }
    void Cancel() { Call(&PropPlacer::Cancel); }
    void ConfirmWithResult(bool ok) { Call(&PropPlacer::ConfirmWithResult, ok); }
    void MoveToScreenPosition(Vec2 screenPoint) { Call(&PropPlacer::MoveToScreenPosition, screenPoint); }

    void SetConfirmText(const std::string& text)
    {
        if (Placer())
            Placer()->ConfirmText(text);
    }

private:
    template<class... Arguments>
    static void Call(void (PropPlacer::*operation)(Arguments...), Arguments... arguments)
    {
        // Without a placer in the scene, a call does nothing.
        if (Placer())
            (Placer()->*operation)(arguments...);
    }

    DESCRIBE(PropPlacerAgent, Component, (),
        (SetMerchandise, Place, Interact, Cancel, ConfirmWithResult, MoveToScreenPosition, SetConfirmText))
};

}
