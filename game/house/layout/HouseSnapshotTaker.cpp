/*
 * Records the savable props in memory and later puts them back where they were. A revert resets a
 * prop at once if its size is unchanged; props of another size, and props without a record, are
 * switched off and handed to a routine that brings them back one after another. The reverting flag
 * goes up when a revert starts and comes down when that routine ends, or at once if nothing was
 * delayed. The records outlast a revert, so one snapshot can serve several times.
 */
#include "game/house/layout/HouseSnapshotTaker.h"

#include "engine/physics/Rigidbody.h"
#include "framework/values/StoredNumbers.h"
#include "framework/wiring/maths/BoundsUtility.h"
#include "game/common/graphics/RendererBoundsInfo.h"
#include "game/entities/GameEntity.h"
#include "game/entities/GameEntityScaler.h"
#include "game/entities/GameEntityTeleporter.h"
#include "game/entities/identity/GameEntityStorage.h"
#include "game/hashtags/holding/AttacherHashtagFunc.h"
#include "game/house/layout/HouseSaverDataProp.h"
#include "game/house/rooms/Room.h"

namespace game {

namespace {

std::vector<Ref<GameEntity>> SavableProps()
{
    // A vector of its own, so that erasing from it leaves the storage's list as it is.
    std::vector props = GameEntityStorage::All();
    std::erase_if(props, [](const GameEntity* prop) { return !prop || !prop->CanBeSaved(); });
    return props;
}

std::string NamesOf(const std::vector<Ref<GameEntity>>& props)
{
    std::vector<std::string> names;
    for (const GameEntity* prop : props)
        names.push_back(prop->Name());
    return Strings::Join(names, ", ");
}

std::shared_ptr<HouseSaverDataProp> RecordOf(GameEntity* prop)
{
    const auto record = std::make_shared<HouseSaverDataProp>();
    record->SaveFor(prop);
    record->PropGameEntity(prop);
    return record;
}

// The pose is that of the first body, not of the prop's root, so both ways of moving are given
// that body to go by.
void TeleportTo(GameEntity& prop, const HouseSaverDataTransform& pose)
{
    const auto& bodies = prop.PhysicsInfo().Rigidbodies();
    if (bodies.empty() || !bodies.front())
        return Log::Warning(&prop, "{0} has no rigidbody, cannot teleport!", prop);
    Rigidbody* first = bodies.front();
    const Quat rotation = Quat::Euler(pose.eulerAngles);
    // In a room that isn't shown the search would go round the things of the one that is.
    if (prop.object->ActiveInHierarchy())
        GameEntityTeleporter::Instance()->TeleportGameEntity(
            first, pose.position, rotation, TeleportReason::Placement);
    else
        GameEntityTeleporter::InstantMoveGameEntity(
            &prop, first->transform, pose.position, rotation, TeleportReason::Placement);
}

/// Gives the point for the next one.
Vec3 StackOn(Vec3 point, GameEntity& prop)
{
    constexpr float gap = 0.1f;
    const Bounds bounds = prop.RendererBoundsInfo().GetBounds();
    // Puts the bottom centre of the bounds on `point`. For a prop 2 high and a point at height 5,
    // the next point is at 5 + 2 + 0.1 = 7.1.
    prop.transform->Position(prop.transform->Position() + point - BoundsUtility::GetBottomCenter(bounds));
    return point + Vec3::Up * (bounds.Size().y + gap);
}

}

void HouseSnapshotTaker::IsReverting(bool value)
{
    isReverting = value;
    BoolBehaviour::Set(syncIsReverting, value);
}

void HouseSnapshotTaker::TakeSnapshot()
{
    // Drops an older snapshot. A house without props leaves an empty list, which still counts as a
    // snapshot.
    propDatas.emplace();
    for (GameEntity* prop : SavableProps()) {
        propDatas->push_back(RecordOf(prop));
        if (logInfo)
            Log::Info(this, "Save prop data for {0}.", prop);
    }
    if (logInfo)
        Log::Info(this, "{0} prop datas saved as snapshot.", propDatas->size());
}

void HouseSnapshotTaker::RevertToSnapshot(bool ignoreScaleChange)
{
    if (!propDatas)
        return Log::Warning(this, "Snapshot is null, cannot revert!");
    IsReverting(true);

    constexpr float sameScale = 1e-4f;
    // Starts with all savable props and loses each that has a record, so what remains after the
    // loop is new.
    std::vector newProps = SavableProps();
    Records delayed;
    for (const auto& record : Records(*propDatas)) {
        GameEntity* prop = record->PropGameEntity();
        if (!prop)
            continue;
        std::erase(newProps, prop);
        if (auto* attacher = prop->TryGetHashtagFunction<AttacherHashtagFunc>()) {
            attacher->DetachAll();
            if (logInfo)
                Log::Info(this, "{0}.{1}.{2}", prop, "AttacherHashtagFunc", "DetachAll");
        }
        // A recorded size of 1 against 1.5 now delays the prop, while a difference of 0.00005
        // doesn't. A delayed prop gets its recorded room here and its pose later, but keeps its
        // present size.
        if (!ignoreScaleChange &&
            std::abs(record->uniformScale - prop->Scaler().GetUniformScale()) >= sameScale) {
            if (const Transform* room = record->RoomTransform())
                prop->MoveToRoom(room->Get<Room>());
            delayed.push_back(record);
            Log::Info(this, "Delay teleport {0} (scale changed)", prop);
        } else {
            record->ResetFor(prop);
            Log::Info(this, "Reset for {0}", prop);
        }
    }
    if (logInfo && !newProps.empty())
        Log::Info(this, "Found {0} entities without save data: {1}", newProps.size(), NamesOf(newProps));
    for (GameEntity* prop : newProps) {
        // Recorded only now, so its target is the place where it stands at this moment.
        delayed.push_back(RecordOf(prop));
        Log::Info(this, "Delay teleport {0} (no save data)", prop);
    }
    if (delayed.empty())
        return IsReverting(false);

    if (logInfo)
        Log::Info(this, "Start delay teleporting {0} props.", delayed.size());
    // All go off before the first comes back, so that none is in the way of another that returns
    // earlier.
    for (const auto& record : delayed)
        if (GameEntity* prop = record->PropGameEntity())
            prop->object->Active(false);
    StartRoutine("TeleportOneByOne", TeleportOneByOne(std::move(delayed)));
}

// Takes the records by value, as the routine outlives the call that starts it.
Routine HouseSnapshotTaker::TeleportOneByOne(Records records)
{
    co_await PhysicsStep();
    Vec3 spawnPoint{5, 5, 5};
    for (const auto& record : records) {
        // Gives physics a step to take in the prop placed before, so that the next one finds room
        // beside it.
        co_await PhysicsStep();
        const Ref<GameEntity> prop = record->PropGameEntity();
        if (!prop)
            continue;
        const SceneObject* parent = prop->object->Parent();
        prop->object->Active(true);
        // Only a prop without a parent, or below an inactive parent with no room above, is
        // stacked. One in a room that isn't shown still goes to its saved pose.
        if (!parent || !(parent->ActiveInHierarchy() || prop->GetAbove<Room>())) {
            if (logInfo)
                Log::Info(this, "Inactive {0} will be set to a high spawn position based on renderer bounds.",
                    prop);
            spawnPoint = StackOn(spawnPoint, *prop);
            continue;
        }
        const HouseSaverDataTransform pose = record->GetTransformDataByIndex(0);
        TeleportTo(*prop, pose);
        if (logInfo)
            Log::Info(this, "Teleport {0} to saved: targetPos = {1:f1}, targetRot = {2:f1}", prop,
                pose.position, pose.eulerAngles);
        if (prop->PhysicsInfo().Rigidbodies().size() > 1) {
            co_await PhysicsStep();
            // The prop may have been destroyed during the step, which is why it is held by a `Ref`
            // and checked again.
            if (prop)
                prop->SetPositionAndRotationByChildRigidbody();
        }
    }
    co_await PhysicsStep();
    IsReverting(false);
}

}
