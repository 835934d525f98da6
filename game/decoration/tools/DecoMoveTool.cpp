/*
 * Moves a prop that is already placed by handing it back to the placer together with what stands
 * on it. Using the tool only takes a snapshot and leaves a helper object behind. In the helper's
 * OnStart the placer is asked to make way, sweeps gather the stack, and the prop becomes the
 * placer's target with the stack parented to it. A cancel goes back to the snapshot, so that has
 * to be taken before the helper starts to work.
 */
#include "game/decoration/tools/DecoMoveTool.h"

#include "engine/physics/Rigidbody.h"
#include "framework/wiring/Messenger.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "framework/wiring/maths/MathAddons.h"
#include "game/decoration/placer/PropPlacer.h"
#include "game/entities/GameEntity.h"
#include "game/house/layout/HouseSnapshotTaker.h"
#include "game/shop/merchandise/Merchandise.h"

namespace game {

bool DecoMoveTool::UseToolTo(GameEntity* entity)
{
    const PropPlacer* placer = PropPlacer::Instance();
    if (!placer)
        return true;
    // The tool's own object is destroyed once its placing is completed, so the handover lives on
    // an object of its own. OnStart reads both fields, so they have to be set before it runs.
    auto* handOver = SceneObject::Make("DecoMoveToolPlacer")->Add<DecoMoveToolPlacer>();
    handOver->gameEntity = entity;
    handOver->settings = settings;
    if (HouseSnapshotTaker* snapshots = placer->HouseSnapshotTaker())
        snapshots->TakeSnapshot();
    return true;
}

void DecoMoveTool::CancelDecoMoveTool(MerchandiseOrGameEntity* target)
{
    // Without a target or its entity nothing is reverted, and the snapshot is kept.
    if (!target || !target->GameEntity())
        return Log::Warning({}, "{0} is not valid for target {1}", "CancelDecoMoveTool", target);
    PropPlacerObject::PlaceGameEntityInRoom(target->GameEntity());
    const PropPlacer* placer = PropPlacer::Instance();
    if (HouseSnapshotTaker* snapshots = placer ? placer->HouseSnapshotTaker() : nullptr) {
        snapshots->RevertToSnapshot();
        snapshots->ClearSnapshot();
    }
}

DecoMoveToolPlacer::Entities DecoMoveToolPlacer::GetStackEntities() const
{
    // It is in the list meanwhile, so that nothing that stands on it can carry it in turn.
    Entities stack{gameEntity};
    CheckStackEntitiesFor(gameEntity, stack);
    // The prop was put in first, so it is the first entry that goes: table, lamp, book becomes
    // lamp, book.
    stack.erase(stack.begin());
    return stack;
}

// Works depth first: each body is swept along each direction of each setting. A find goes into the
// shared list before the recursion, so a prop that touches two others is carried once, and the
// search ends even where props touch in a ring.
void DecoMoveToolPlacer::CheckStackEntitiesFor(GameEntity* targetEntity, Entities& stackEntities) const
{
    if (!targetEntity)
        return;
    // In a recursion this is the box of the carried prop, so a cup is measured against its tray
    // and not against the table below.
    const Bounds base = targetEntity->PhysicsInfo().GetColliderBounds(true);
    for (Rigidbody* body : targetEntity->PhysicsInfo().Rigidbodies())
        for (const Sweep& sweep : settings.sweepTestSettings)
            for (const Vec3 direction : sweep.directions)
                for (const Ref<GameEntity>& candidate :
                    body ? SweepFor(*targetEntity, *body, sweep, direction) : Entities()) {
                    if (std::ranges::count(stackEntities, candidate) > 0 ||
                        !ComesAlong(*candidate, base, sweep, direction))
                        continue;
                    stackEntities.push_back(candidate);
                    if (sweep.allowRecursion)
                        CheckStackEntitiesFor(candidate, stackEntities);
                }
}

DecoMoveToolPlacer::Entities DecoMoveToolPlacer::SweepFor(
    GameEntity& entity, Rigidbody& body, const Sweep& sweep, Vec3 direction) const
{
    // What touches it already is only met from a little further back.
    const float back = sweep.maxDistance * 0.1f;
    const Vec3 place = body.Position();
    // With a maxDistance of 0.1 the body starts 0.01 back and sweeps 0.11, so it still reaches 0.1
    // beyond its real place.
    body.Position(place - direction * back);
    const std::vector<Hit> hits = body.SweepAll(direction, sweep.maxDistance + back);
    body.Position(place);
    if (settings.logInfo)
        Log::Info(this, "{0} sweep test for {1} in {2} with dir {3:f1}. Result: {4} hits.", sweep.name, body,
            entity, direction, hits.size());

    Entities met;
    for (size_t i = 0; i < hits.size(); ++i) {
        const Ref<GameEntity> other = GameEntity::GetFrom(hits[i].body.Get());
        // A fixture, or a part of him, would be torn from its place.
        if (!other || other == &entity || !other->isPlaceable || std::ranges::count(met, other) > 0)
            continue;
        met.push_back(other);
        if (settings.logInfo)
            Log::Info(this, " - {0} found stack entity {1} from No.{2} hit.rigidbody: {3}", entity, other, i,
                hits[i].body);
    }
    return met;
}

bool DecoMoveToolPlacer::ComesAlong(
    GameEntity& candidate, const Bounds& base, const Sweep& sweep, Vec3 direction) const
{
    if (!sweep.hashtagRequirement.IsEmpty() && !sweep.hashtagRequirement.HasMetForProp(&candidate)) {
        if (settings.logInfo)
            Log::Info(this, " - <color=red>{0} is not valid for hashtag requirement: {1}</color>", candidate,
                sweep.hashtagRequirement);
        return false;
    }
    const Bounds box = candidate.PhysicsInfo().GetColliderBounds(true);
    // The zone is the base stretched along the direction by twice the candidate's size, while its
    // opposite side stays put. With a base from 0 to 1 in height, a candidate 0.5 high and the
    // direction up, reach is 1 and the zone runs from 0 to 2.
    const Vec3 reach = Scale(direction, box.Size()) * 2;
    const Bounds zone = Bounds::FromSize(base.center + reach / 2, base.Size() + Max(reach, -reach));
    if (sweep.stackBoundsMinOverlapPercent <= 0 || !zone.Overlaps(box))
        return true;
    float shared = 1;
    for (int axis = 0; axis < 3; ++axis)
        shared *= GetIntersectLength(zone.Max()[axis], zone.Min()[axis], box.Max()[axis], box.Min()[axis]);
    const float volume = BoundsUtility::GetVolume(box);
    // A cube of side 1 that hangs 0.3 over one edge shares 0.7 of its volume and passes a minimum
    // of 0.6; at 0.5 over the edge it stays behind.
    const bool liesOnIt = shared >= sweep.stackBoundsMinOverlapPercent * volume;
    if (settings.logInfo && !liesOnIt)
        Log::Info(this,
            " - <color=red>{0} is not valid for stackBoundsOverlapPercent: {1}, min = {2}</color>", candidate,
            shared / volume, sweep.stackBoundsMinOverlapPercent);
    return liesOnIt;
}

void DecoMoveToolPlacer::OnStart()
{
    if (PropPlacer* placer = PropPlacer::Instance(); placer && gameEntity && placer->TryToMakeWay())
        HandOver(*placer);
    // The helper goes in either case, whether the prop was handed over or the placer did not make
    // way.
    Destroy(object);
}

void DecoMoveToolPlacer::HandOver(PropPlacer& placer)
{
    // Gathered before the placer takes the prop, while the stack is still where the sweeps can
    // meet it.
    stackedEntities = GetStackEntities();
    placer.MoveToGameEntity(gameEntity);
    // Its root would take the load along if it went to its bodies only afterwards.
    gameEntity->SetPositionAndRotationByChildRigidbody();
    for (const GameEntity* carried : stackedEntities)
        carried->object->SetParent(gameEntity->object);
    placer.Target().GameEntity(gameEntity);
    placer.DisableCancelForCurrentTarget(!settings.canCancel);
    if (settings.canCancel)
        placer.HandleCancel(DecoMoveTool::CancelDecoMoveTool);
    TurnLikeEntity(placer);
    placer.FreezePositionForFrames(1);
    if (settings.skipConfirmForMovingObject)
        placer.ActivePropPlacerObject()->OverrideNeedConfirmForCurrentObject(0);
    // Sent last, so that listeners find StackedEntities filled and the prop already set as the
    // target.
    Messenger::Broadcast(MessagePlaced, this, MessengerMode::DONT_REQUIRE_LISTENER);
}

void DecoMoveToolPlacer::TurnLikeEntity(PropPlacer& placer) const
{
    const Quat rotation = gameEntity->transform->Rotation();
    const Merchandise* merchandise = gameEntity->Merchandise();
    // Only one tilt is carried over, and the other is set to 0: roll if the merchandise asks for
    // it, otherwise pitch, which also holds for a prop without merchandise.
    const bool byRoll = merchandise && merchandise->propPlacerInfo.secondaryRotationByRoll;
    placer.YawAngle(MathAddons::GetYawAngleFromRotation(rotation));
    placer.PitchAngle(byRoll ? 0 : MathAddons::GetPitchAngleFromRotation(rotation));
    placer.RollAngle(byRoll ? MathAddons::GetRollAngleFromRotation(rotation) : 0);
    if (settings.logInfo)
        Log::Info(this, "Get yaw pitch roll from {0:f1}. yaw = {1}, pitch = {2}, roll = {3}",
            rotation.Eulers(), placer.YawAngle(), placer.PitchAngle(), placer.RollAngle());
    placer.SetRotationByYawPitchRoll();
}

}
