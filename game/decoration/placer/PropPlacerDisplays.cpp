// What scenes may show of the placer: its numbers, its target, its place and its effects.
#include "engine/rendering/Camera.h"
#include "framework/languages/LocalizedText.h"
#include "framework/values/NumberSync.h"
#include "framework/wiring/Events.h"
#include "framework/wiring/Transforms.h"
#include "framework/wiring/agents/Agent.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/decoration/tools/DecoToolForGameEntity.h"
#include "game/entities/GameEntity.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

/// What the placer is doing, or may do.
class PropPlacerNumberSync : public NumberBehaviourSyncBase
{
public:
    enum class NumberType
    {
        IsWorking = 0,
        IsPreviewing = 1,
        IsConfirming = 2,
        IsPlacingMerchandise = 3,
        ActivePropPlacerObjectId = 4,
        CanPlace = 5,
        CanCancel = 6,
        CanInteract = 7,
        CanRotate = 8
    };

    NumberType numberType = NumberType::IsWorking;

    float MaxValueAsFloat() const override
    {
        // All types but one are yes or no. With three categories the object's number runs from 0,
        // the default, to 3.
        if (numberType != NumberType::ActivePropPlacerObjectId)
            return 1;
        const PropPlacer* placer = PropPlacer::Instance();
        return placer ? static_cast<float>(placer->placerObjectCategories.size()) : 0;
    }

private:
    float SyncValue() const override
    {
        using enum NumberType;
        PropPlacer* placer = PropPlacer::Instance();
        // With no placer, nothing forbids cancelling, so CanCancel gives 1 and all else 0.
        if (!placer)
            return numberType == CanCancel;
        switch (numberType) {
        case IsWorking:
            return placer->IsWorking();
        case IsPreviewing:
            return placer->IsPreviewing();
        case IsConfirming:
            return placer->IsConfirming();
        case IsPlacingMerchandise:
            // A prop that is being moved doesn't count, even if it has a merchandise of its own.
            return placer->Target().Merchandise() != nullptr;
        case ActivePropPlacerObjectId:
            return static_cast<float>(placer->ActivePropPlacerObjectId());
        case CanPlace:
            return placer->CanPlace();
        case CanCancel:
            return !placer->DisableCancelForCurrentTarget();
        case CanInteract:
            return placer->CanInteract();
        case CanRotate:
            return placer->CanRotate();
        }
        // Reached only by a number that names no type.
        return 0;
    }

    DESCRIBE(PropPlacerNumberSync, NumberBehaviourSyncBase, (numberType))
};
DESCRIBE_ENUM(PropPlacerNumberSync::NumberType, IsWorking, IsPreviewing, IsConfirming, IsPlacingMerchandise,
    ActivePropPlacerObjectId, CanPlace, CanCancel, CanInteract, CanRotate)

/// Tells, in every frame, the question that the placer asks, and why it can't put the thing down.
class PropPlacerInfoSync : public Component
{
public:
    StringEvent confirmText;
    StringEvent refusal; ///< Not while it can.
    // For a tool that points at no prop.
    LocalizedText nothingThere, staysAsItIs;

    void OnEnable() override { OnFrame(); }
    void OnFrame() override
    {
        PropPlacer* placer = PropPlacer::Instance();
        // Raised without a placer too, as empty text, so that an old question doesn't stay on
        // display.
        confirmText.Raise(placer ? placer->ConfirmText() : std::string());
        if (!placer || !placer->IsPreviewing())
            return;
        // Asked again rather than read from CanPlace, which holds only yes or no and not the
        // reason.
        const auto check = placer->ActivePropPlacerObject()->CheckCanPlace();
        // No empty refusal is raised, so listeners keep the last text and have to be hidden by
        // other means, such as the CanPlace number.
        if (check.success)
            return;
        const DecoToolForGameEntity* tool = DecoToolForGameEntity::InHand();
        const bool isNotValid = check.message == DecoToolForGameEntity::notValid;
        // The check's own message is used without a tool, or when a tool has found a prop and the
        // reason isn't notValid. Otherwise the reason notValid, or a tool for which PointsAtNoProp
        // holds, gives staysAsItIs, and a tool that has merely found nothing gives nothingThere.
        if (!tool || (tool->DetectedEntity() && !isNotValid))
            refusal.Raise(std::string(check.message));
        else
            refusal.Raise((isNotValid || tool->PointsAtNoProp() ? staysAsItIs : nothingThere).ToString());
    }

    DESCRIBE(PropPlacerInfoSync, Component, (confirmText, refusal, nothingThere, staysAsItIs))
};

/// Tells which prop the placer is working on.
class PropPlacerTargetGameEntitySync : public Component
{
public:
    bool syncDecoToolDetectedEntity = true; ///< In place of a tool, the prop that it points at.
    bool syncLastPlacedEntity = true;
    GameEntityEvent onGameEntityChanged;
    BoolEvent onHasGameEntityChanged;

    GameEntity* TargetGameEntity() const { return targetGameEntity; }
    void TargetGameEntity(GameEntity* value)
    {
        if (Same(targetGameEntity, Ref(value)))
            return;
        // Stored before the events, so that a handler which reads it, or sets the same value
        // again, meets the new state.
        targetGameEntity = value;
        onGameEntityChanged.Raise(value);
        onHasGameEntityChanged.Raise(value != nullptr);
    }

    // Looks anew in every frame, so a value set from outside lasts only until the next one while
    // this is enabled.
    void OnFrame() override { TargetGameEntity(Find()); }
    // Listeners are told that there is no prop, so that they don't hold on to one that is no
    // longer followed.
    void OnDisable() override { TargetGameEntity(nullptr); }

private:
    GameEntity* Find() const
    {
        PropPlacer* placer = PropPlacer::Instance();
        if (!placer)
            return nullptr;
        GameEntity* entity = placer->ActivePropPlacerObject()->PlacingEntity();
        // The prop placed last is still reported after its placement is completed, until something
        // else is being placed.
        if (!entity && syncLastPlacedEntity)
            entity = placer->LastPlacedEntity();
        // With the option off, the tool itself is reported like any other prop.
        const DecoToolForGameEntity* tool =
            entity && syncDecoToolDetectedEntity ? entity->Get<DecoToolForGameEntity>() : nullptr;
        if (!tool)
            return entity;
        // The prop that the tool has as its target goes before the one it points at. If it has
        // neither, the result is null, not the tool.
        return tool->ToolTargetEntity() ? tool->ToolTargetEntity() : tool->DetectedEntity();
    }

    Ref<GameEntity> targetGameEntity;

    DESCRIBE(PropPlacerTargetGameEntitySync, Component,
        (syncDecoToolDetectedEntity, syncLastPlacedEntity, onGameEntityChanged, onHasGameEntityChanged),
        ((void(GameEntity*))TargetGameEntity))
};

/// Tells which merchandise the placer holds.
class PropPlacerTargetMerchandiseSync : public Component
{
public:
    bool includeEntityOwned = false; ///< Also that of a prop that is being moved.
    bool ofWhatIsPointedAt = false;  ///< In place of a tool that is used without a question.
    MerchandiseEvent onMerchandiseChanged;

    Merchandise* TargetMerchandise() const { return targetMerchandise; }
    void TargetMerchandise(Merchandise* value)
    {
        // Handlers hear only of changes, although the value is set in every frame.
        if (value == targetMerchandise)
            return;
        targetMerchandise = value;
        onMerchandiseChanged.Raise(value);
    }

    void OnEnable() override { OnFrame(); }
    void OnFrame() override
    {
        PropPlacer* placer = PropPlacer::Instance();
        const DecoToolForGameEntity* tool = ofWhatIsPointedAt ? DecoToolForGameEntity::InHand() : nullptr;
        if (tool && tool->DetectedEntity() && !placer->ActivePropPlacerObject()->NeedConfirm())
            return TargetMerchandise(tool->DetectedEntity()->Merchandise());
        // An empty target takes the place of a missing placer, so that losing the placer is
        // reported as having no merchandise.
        const MerchandiseOrGameEntity target = placer ? placer->Target() : MerchandiseOrGameEntity();
        TargetMerchandise(
            includeEntityOwned ? target.MerchandiseIncludingEntityOwned() : target.Merchandise());
    }

private:
    Ref<Merchandise> targetMerchandise;

    DESCRIBE(PropPlacerTargetMerchandiseSync, Component,
        (includeEntityOwned, ofWhatIsPointedAt, onMerchandiseChanged),
        ((void(Merchandise*))TargetMerchandise))
};

/// Follows the placer, or a point of what it holds.
class PropPlacerWaypoint : public Component
{
public:
    enum class WaypointType
    {
        Placer = 0,
        PlacerObject = 1
    };

    WaypointType waypointType = WaypointType::Placer;
    Vec3 pivotByBoundsExtends; ///< From the middle, in half heights.
    bool convertBoundsToCameraSpace = false;

    // Runs after the frame's updates, so that it follows where the placer has got to in this frame
    // and not in the last.
    void OnAfterFrame() override
    {
        PropPlacer* placer = PropPlacer::Instance();
        if (!placer)
            return;
        if (waypointType == WaypointType::Placer)
            return CopyPositionRotation(transform, placer->transform);
        const Bounds bounds = placer->ActivePropPlacerObject()->Bounds();
        // Measured along the camera's axes, so that a pivot of 1 upwards means the top as seen in
        // the picture, and then brought back into the world. Without a main camera the world's
        // axes are used.
        if (const Camera* camera = Camera::Main(); camera && convertBoundsToCameraSpace)
            transform->Position(camera->transform->PointToWorld(
                PivotOf(BoundsUtility::WorldToLocal(bounds, camera->transform))));
        else
            transform->Position(PivotOf(bounds));
    }

private:
    Vec3 PivotOf(const Bounds& bounds) const
    {
        // The half height is the unit for all three axes. For a prop 4 wide and 2 high, a pivot of
        // 1 sideways moves the point by 1, which is only halfway to its side.
        return bounds.center + pivotByBoundsExtends * bounds.extents.y;
    }

    DESCRIBE(PropPlacerWaypoint, Component, (waypointType, pivotByBoundsExtends, convertBoundsToCameraSpace))
};
DESCRIBE_ENUM(PropPlacerWaypoint::WaypointType, Placer, PlacerObject)

/// Lets an effect appear when a prop is put down, confirmed or refused.
class PropPlacerEffectController : public Component
{
public:
    Ref<PropPlacer> propPlacer;
    Ref<SceneObject> previewObjPlacedFx, previewObjConfirmedFx, placeCheckFailedFx;

    /// At the prop that was placed last, and with that as its actor.
    SceneObject* SpawnEffect(SceneObject* effect)
    {
        // Effects are optional: one that isn't set is simply skipped.
        if (!effect || !propPlacer)
            return nullptr;
        GameEntity* placed = propPlacer->LastPlacedEntity();
        if (placed && !placed->object->ActiveInHierarchy())
            placed = nullptr; // It lies in a room that he has left.
        // Without a usable prop the effect appears at the placer, as it does when a first placing
        // is refused.
        const SceneObject* anchor = placed ? placed->object : propPlacer->object;
        // Placed beside the anchor, under the same parent, and not as its child, so it doesn't
        // move along with the prop.
        SceneObject* instance = Instantiate(effect, anchor->transform->Position(), Quat(), anchor->Parent());
        if (placed)
            IAgent<GameEntity>::SetActorToChildren(instance, placed);
        return instance;
    }

    void OnEnable() override
    {
        if (!propPlacer)
            return;
        // Only the preview object's props get this effect; those of other placer objects are
        // passed over.
        subscriptions[0] = propPlacer->Placed.Add([this](PropPlacer*, PropPlacerObject* by) {
            if (by->As<PropPlacerPreviewObject>())
                SpawnEffect(previewObjPlacedFx);
        });
        subscriptions[1] = propPlacer->PlaceCompleted.Add([this](PropPlacer*, PropPlacerObject* by) {
            // A prop placed without a question completes in the same call as Placed and has had
            // its effect there, so this one is kept for confirmed props. The object is tested for
            // null because the placer hands over a reference it kept since the placing.
            if (by && by->As<PropPlacerPreviewObject>() && by->NeedConfirm())
                SpawnEffect(previewObjConfirmedFx);
        });
        subscriptions[2] = propPlacer->PlaceCheckFailed.Add(
            [this](PropPlacer*, PropPlacerObject*) { SpawnEffect(placeCheckFailedFx); });
    }

    // Letting go of the tokens ends the subscriptions, whose handlers hold a pointer to this
    // component. OnEnable makes new ones.
    void OnDisable() override { subscriptions = {}; }

private:
    std::array<EventToken, 3> subscriptions;

    DESCRIBE(PropPlacerEffectController, Component,
        (propPlacer, previewObjPlacedFx, previewObjConfirmedFx, placeCheckFailedFx), (SpawnEffect))
};

}
